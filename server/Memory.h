// What an account keeps, as bytes. A plain struct is copied as it is; one with texts or lists names its
// fields:
//
//     struct Mail {
//         std::vector<Report> reports;
//         int32_t lastId = 0;
//         auto fields() { return std::tie(reports, lastId); }
//     };
//
// New fields stand at the end, of the struct as of its fields(): what was written before them is read, and they begin
// as they are written here. Whatever else changes takes a new struct: one that can't be read begins anew.
#pragma once

#include <algorithm>
#include <cstring>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

namespace sample {

// Writes values to bytes, or reads them from there in the same order.
class Memory {
public:
    Memory() : bytes(Lengths) {}
    explicit Memory(std::string written)
        : bytes(std::move(written)),
          m_reads(true),
          m_lengths(bytes.starts_with(Lengths)),
          m_end(bytes.size()) {
        if (m_lengths) m_at = Lengths.size();
    }

    std::string bytes;
    // Whether each read value made sense. Fields that weren't there yet have stayed as they were.
    bool isWhole() const { return m_whole; }
    // A newer server has written more than is known here.
    bool isLonger() const { return m_longer || (m_reads && m_at < bytes.size()); }

    template <class T>
    void keep(T& value) {
        if constexpr (requires { value.fields(); }) {
            const Part part = m_lengths ? begin() : Part{};
            std::apply([&](auto&... field) { ((hasEnded() ? void() : keep(field)), ...); }, value.fields());
            if (m_lengths) end(part);
        } else {
            static_assert(std::is_trivially_copyable_v<T>, "name its fields(): it isn't plain");
            const auto known = uint16_t(lengthOf<T>());
            uint16_t size = known;
            copy(&size, sizeof size);
            // A number has no end at which it could grow.
            if (std::is_scalar_v<T> && size != known) m_whole = false;
#if __has_builtin(__builtin_clear_padding)
            // What lies between the fields is chance, and would count as a change.
            if (!m_reads) __builtin_clear_padding(&value);
#endif
            copy(&value, std::min<size_t>(size, sizeof value));
            if (size > sizeof value) skip(size - sizeof value);
        }
    }
    void keep(std::string& text) {
        text.resize(count(text.size()));
        copy(text.data(), text.size());
    }
    template <class T>
    void keep(std::vector<T>& list) {
        const size_t size = count(list.size());
        if (m_reads) list.clear();  // or new fields would begin as those of who stood there
        list.resize(size);
        for (T& value : list) keep(value);
    }
    template <class Key, class T>
    void keep(std::map<Key, T>& map) {
        const size_t size = count(map.size());
        if (!m_reads) {
            for (auto& [key, value] : map) {
                Key copy = key;
                keep(copy), keep(value);
            }
            return;
        }
        map.clear();
        for (size_t i = 0; i < size; ++i) {
            Key key{};
            keep(key), keep(map[key]);
        }
    }

private:
    // Whatever begins so says how long each of its structs is. Before, no list was as long as these bytes say.
    static constexpr std::string_view Lengths = "\xff\xff\xff\xff";

    // Up to the end of its last field: what will lie in the gap behind it is new.
    template <class T>
    static size_t lengthOf() {
        static const size_t length = [] {
            alignas(T) unsigned char filled[sizeof(T)];
            std::memset(filled, 0xff, sizeof filled);
#if __has_builtin(__builtin_clear_padding)
            __builtin_clear_padding(reinterpret_cast<T*>(filled));
#endif
            size_t end = sizeof filled;
            while (end > 0 && !filled[end - 1]) --end;
            return end;
        }();
        return length;
    }

    struct Part {
        size_t at = 0, outerEnd = 0;
    };
    Part begin() {
        uint32_t length = 0;
        copy(&length, sizeof length);
        const Part part{m_reads ? m_at : bytes.size(), m_end};
        if (m_reads && length > m_end - m_at) m_whole = false;
        if (m_reads && m_whole) m_end = m_at + length;
        return part;
    }
    void end(const Part& part) {
        if (!m_reads) {
            const auto length = uint32_t(bytes.size() - part.at);
            std::memcpy(bytes.data() + part.at - sizeof length, &length, sizeof length);
        } else {
            if (m_whole) skip(m_end - m_at);
            m_end = part.outerEnd;
        }
    }
    bool hasEnded() const { return m_reads && m_at == m_end; }

    // Each entry takes a byte at least, so damaged bytes promise no endless list.
    size_t count(size_t current) {
        auto size = uint32_t(current);
        copy(&size, sizeof size);
        if (m_reads && size > m_end - m_at) m_whole = false;
        return m_whole ? size : 0;
    }
    void copy(void* value, size_t size) {
        if (!m_reads) {
            bytes.append(static_cast<const char*>(value), size);
        } else if (m_whole && size <= m_end - m_at) {
            std::memcpy(value, bytes.data() + m_at, size);
            m_at += size;
        } else {
            m_whole = false;
        }
    }
    void skip(size_t size) {
        if (size > m_end - m_at) m_whole = false;
        if (m_whole) m_at += size, m_longer |= size > 0;
    }

    bool m_reads = false, m_whole = true, m_longer = false;
    bool m_lengths = true;
    size_t m_at = 0, m_end = 0;
};

}  // namespace sample
