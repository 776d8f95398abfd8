#include "server/Memory.h"

#include <string_view>

namespace sample {

// Data that begins with these bytes has the length of each struct with `fields` before it. Older data never
// begins so: there, the bytes would be a length, and nothing was that long.
static constexpr std::string_view Lengths = "\xff\xff\xff\xff";

Memory::Memory() : bytes(Lengths) {}

Memory::Memory(std::string written)
    : bytes(std::move(written)), m_reads(true), m_lengths(bytes.starts_with(Lengths)), m_end(bytes.size()) {
    if (m_lengths) m_at = Lengths.size();
}

void Memory::keep(std::string& text) {
    text.resize(count(text.size()));
    copy(text.data(), text.size());
}

Memory::Part Memory::begin() {
    uint32_t length = 0;
    copy(&length, sizeof length);
    const Part part{m_reads ? m_at : bytes.size(), m_end};
    if (m_reads && length > m_end - m_at) m_whole = false;
    if (m_reads && m_whole) m_end = m_at + length;
    return part;
}

void Memory::end(const Part& part) {
    if (!m_reads) {
        const auto length = uint32_t(bytes.size() - part.at);
        std::memcpy(bytes.data() + part.at - sizeof length, &length, sizeof length);
    } else {
        if (m_whole) skip(m_end - m_at);
        m_end = part.outerEnd;
    }
}

size_t Memory::count(size_t current) {
    auto size = uint32_t(current);
    copy(&size, sizeof size);
    if (m_reads && size > m_end - m_at) m_whole = false;
    return m_whole ? size : 0;
}

void Memory::copy(void* value, size_t size) {
    if (!m_reads) {
        bytes.append(static_cast<const char*>(value), size);
    } else if (m_whole && size <= m_end - m_at) {
        std::memcpy(value, bytes.data() + m_at, size);
        m_at += size;
    } else {
        m_whole = false;
    }
}

void Memory::skip(size_t size) {
    if (size > m_end - m_at) m_whole = false;
    if (!m_whole) return;
    m_at += size;
    m_longer |= size > 0;
}

}  // namespace sample
