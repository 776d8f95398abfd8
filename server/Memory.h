// Converts the structs of an account to bytes and back. A plain struct is copied as it is; one with strings
// or lists names its fields:
//
//     struct Mail {
//         std::vector<Report> reports;
//         int32_t lastId = 0;
//         auto fields() { return std::tie(reports, lastId); }
//     };
//
// Add new fields at the end of the struct, and of `fields`: older data can still be read, and the new fields
// keep their initial values. For any other change use a new struct, since data that doesn't fit is dropped.
#pragma once

#include <algorithm>
#include <cstddef>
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
    Memory();
    explicit Memory(std::string written);

    std::string bytes;
    // Whether all data could be read. Fields that aren't in it keep their values.
    bool isWhole() const { return m_whole; }
    // Whether the data has further fields, which a newer version of the servers has written.
    bool isLonger() const { return m_longer || (m_reads && m_at < bytes.size()); }

    // Writes a value; when reading, replaces it by the value that was written.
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
            // A single number can't have got further fields: another size is an error.
            if (std::is_scalar_v<T> && size != known) m_whole = false;
#if __has_builtin(__builtin_clear_padding)
            // Padding between the fields has random values, which would count as a change.
            if (!m_reads) __builtin_clear_padding(&value);
#endif
            copy(&value, std::min<size_t>(size, sizeof value));
            if (size > sizeof value) skip(size - sizeof value);
        }
    }
    void keep(std::string& text);
    template <class T>
    void keep(std::vector<T>& list) {
        const size_t size = count(list.size());
        if (m_reads) list.clear();  // else fields that aren't in the data would keep old values
        list.resize(size);
        for (T& value : list) keep(value);
    }
    template <class Key, class T>
    void keep(std::map<Key, T>& map) {
        const size_t size = count(map.size());
        if (!m_reads) {
            for (auto& [key, value] : map) {
                Key copy = key;
                keep(copy);
                keep(value);
            }
            return;
        }
        map.clear();
        for (size_t i = 0; i < size; ++i) {
            Key key{};
            keep(key);
            keep(map[key]);
        }
    }

private:
    // The length up to the end of the last field, without the padding behind it: a new field may be placed
    // there.
    template <class T>
    static size_t lengthOf() {
#if __has_builtin(__builtin_clear_padding)
        static const size_t length = [] {
            alignas(T) unsigned char filled[sizeof(T)];
            std::memset(filled, 0xff, sizeof filled);
            __builtin_clear_padding(reinterpret_cast<T*>(filled));
            size_t end = sizeof filled;
            while (end > 0 && !filled[end - 1]) --end;
            return end;
        }();
        return length;
#else
        struct Longer {
            [[no_unique_address]] T value;
            char next;  // the compiler places it in the padding, too
        };
        return offsetof(Longer, next);
#endif
    }

    // A struct while it is written or read: where it begins, and where the one around it ends.
    struct Part {
        size_t at = 0, outerEnd = 0;
    };
    Part begin();
    void end(const Part& part);
    bool hasEnded() const { return m_reads && m_at == m_end; }

    // Writes or reads how many entries follow. Each entry takes one byte or more, so a count beyond the rest
    // of the data is an error.
    size_t count(size_t current);
    void copy(void* value, size_t size);  // copies bytes between `value` and the data
    void skip(size_t size);               // skips a part of the data that is read

    bool m_reads = false, m_whole = true, m_longer = false;
    // Whether the length of each struct is written before it, so that new fields can be told from the next
    // struct. Only the oldest data has no lengths.
    bool m_lengths = true;
    // When reading: the next byte, and the end of the current struct.
    size_t m_at = 0, m_end = 0;
};

}  // namespace sample
