// A table of rows, in ascending order of their ids.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

enum class Duplicates { FirstStays, LastWins };  // which row is used if two have the same id

// The part of `Table` that doesn't depend on the type of its rows. So it is compiled once, and not in each of
// the hundreds of files that read tables.
class TableRows {
protected:
    using Rows = std::map<int64_t, void*>;
    using Destroy = void (*)(void* row);
    TableRows(Duplicates duplicates, Destroy destroy);
    TableRows(const TableRows&) = delete;
    TableRows& operator=(const TableRows&) = delete;
    ~TableRows();

    // Takes over `row`, and returns the row that has the id now. With `FirstStays` that can be an older one;
    // then `row` is deleted.
    void* put(int64_t id, void* row);
    void* get(int64_t id) const;  // null for an unknown id
    void clear();

    Rows m_rows;

private:
    Duplicates m_duplicates;
    Destroy m_destroy;
    std::vector<void*> m_removed;  // rows that aren't in the table any more, but still in memory
};

// Rows stay at their place in memory as long as the table exists, even if they are replaced or removed, since
// other objects have pointers to them.
template <class T, class Id = uint16_t>
class Table : TableRows {
public:
    explicit Table(Duplicates duplicates = Duplicates::LastWins)
        : TableRows(duplicates, [](void* row) { delete static_cast<T*>(row); }) {}

    // Returns the row that has the id now: with `FirstStays` it can be an older one.
    T& add(Id id, T row) { return *static_cast<T*>(put(id, new T(std::move(row)))); }

    // Return null for an unknown id.
    const T* find(Id id) const { return static_cast<const T*>(get(id)); }
    T* find(Id id) { return static_cast<T*>(get(id)); }
    using TableRows::clear;  // removes all rows
    size_t size() const { return m_rows.size(); }
    bool empty() const { return m_rows.empty(); }

    // A loop over the table visits pairs of id and row.
    struct Entry {
        Id id;
        T* row;
    };
    class Iterator {
    public:
        explicit Iterator(Rows::const_iterator at) : m_at(at) {}
        Entry operator*() const { return {Id(m_at->first), static_cast<T*>(m_at->second)}; }
        Iterator& operator++() {
            ++m_at;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        Rows::const_iterator m_at;
    };
    Iterator begin() const { return Iterator(m_rows.begin()); }
    Iterator end() const { return Iterator(m_rows.end()); }
};

// Returns the row of a level, which counts from 1, or null.
template <class T>
const T* levelRow(const std::vector<T>& levels, int level) {
    return level >= 1 && size_t(level) <= levels.size() ? &levels[size_t(level) - 1] : nullptr;
}
