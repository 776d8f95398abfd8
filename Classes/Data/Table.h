// A table of rows, in ascending order of their ids.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

enum class Duplicates { FirstStays, LastWins };  // which row is used if two have the same id

// The part of `Table` that doesn't depend on the type of its rows. So it is compiled once, and not in each of
// the hundreds of files that read tables.
class TableRows {
protected:
    using Rows = std::map<int64_t, void*>;
    explicit TableRows(Duplicates duplicates);
    TableRows(const TableRows&) = delete;
    TableRows& operator=(const TableRows&) = delete;
    ~TableRows();

    // Adds a row, and returns the one that has the id afterwards.
    void* put(int64_t id, void* row);
    void* get(int64_t id) const;
    void retire();

    Rows m_rows;
    void (*m_destroy)(void*) = nullptr;

private:
    Duplicates m_duplicates;
    std::vector<void*> m_replaced;
};

// Rows stay at their place in memory as long as the table exists, even replaced ones, since other objects
// have pointers to them.
template <class T, class Id = uint16_t>
class Table : TableRows {
public:
    explicit Table(Duplicates duplicates = Duplicates::LastWins) : TableRows(duplicates) {}

    T& add(Id id, T row) {
        m_destroy = [](void* old) { delete static_cast<T*>(old); };
        return *static_cast<T*>(put(id, new T(std::move(row))));
    }

    const T* find(Id id) const { return static_cast<const T*>(get(id)); }
    T* find(Id id) { return static_cast<T*>(get(id)); }
    // Removes all rows, but keeps them in memory.
    void clear() { retire(); }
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
