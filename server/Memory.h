// What an account keeps, as bytes. A plain struct is copied as it is; one with texts or lists names its
// fields:
//
//     struct Mail {
//         std::vector<Report> reports;
//         int32_t lastId = 0;
//         auto fields() { return std::tie(reports, lastId); }
//     };
#pragma once

#include <cstring>
#include <map>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

namespace sample {

// Writes values to bytes, or reads them from there in the same order.
class Memory {
public:
    Memory() = default;
    explicit Memory(std::string written) : bytes(std::move(written)), m_reads(true) {}

    std::string bytes;
    // Each read value was there, as long as it is today, and nothing is left.
    bool isWhole() const { return m_whole && (!m_reads || m_at == bytes.size()); }

    template <class T>
    void keep(T& value) {
        if constexpr (requires { value.fields(); }) {
            std::apply([&](auto&... field) { (keep(field), ...); }, value.fields());
        } else {
            static_assert(std::is_trivially_copyable_v<T>, "name its fields(): it isn't plain");
            uint16_t size = sizeof(T);
            copy(&size, sizeof size);
            if (size != sizeof(T)) m_whole = false;
                // What lies between the fields is chance, and would count as a change.
#if __has_builtin(__builtin_clear_padding)
            if (!m_reads) __builtin_clear_padding(&value);
#endif
            copy(&value, sizeof value);
        }
    }
    void keep(std::string& text) {
        text.resize(count(text.size()));
        copy(text.data(), text.size());
    }
    template <class T>
    void keep(std::vector<T>& list) {
        list.resize(count(list.size()));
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
    // Each entry takes a byte at least, so damaged bytes promise no endless list.
    size_t count(size_t current) {
        auto size = uint32_t(current);
        copy(&size, sizeof size);
        if (m_reads && size > bytes.size() - m_at) m_whole = false;
        return m_whole ? size : 0;
    }
    void copy(void* value, size_t size) {
        if (!m_reads) {
            bytes.append(static_cast<const char*>(value), size);
        } else if (m_whole && size <= bytes.size() - m_at) {
            std::memcpy(value, bytes.data() + m_at, size);
            m_at += size;
        } else {
            m_whole = false;
        }
    }

    bool m_reads = false, m_whole = true;
    size_t m_at = 0;
};

}  // namespace sample
