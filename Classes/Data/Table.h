// The rows of a table by their ids, in ascending order.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

enum class Duplicates { FirstStays, LastWins };  // what happens to a row whose id is there already

// What all tables do alike, whatever their rows are: compiled once, not in each of the hundreds of files that
// read tables.
class TableRows {
protected:
    using Rows = std::map<int64_t, void*>;
    explicit TableRows(Duplicates twice) : m_twice(twice) {}
    TableRows(const TableRows&) = delete;
    TableRows& operator=(const TableRows&) = delete;
    ~TableRows();

    // The row that holds the id afterwards.
    void* put(int64_t id, void* row);
    void* get(int64_t id) const;
    void retire();

    Rows m_rows;
    void (*m_destroy)(void*) = nullptr;

private:
    Duplicates m_twice;
    std::vector<void*> m_replaced;
};

// Rows stay where they are until the program ends, also replaced ones: records of the game point at them.
template <class T, class Id = uint16_t>
class Table : TableRows {
public:
    explicit Table(Duplicates twice = Duplicates::LastWins) : TableRows(twice) {}

    T& add(Id id, T row) {
        m_destroy = [](void* old) { delete static_cast<T*>(old); };
        return *static_cast<T*>(put(id, new T(std::move(row))));
    }

    const T* find(Id id) const { return static_cast<const T*>(get(id)); }
    T* find(Id id) { return static_cast<T*>(get(id)); }
    // The rows go, but not from memory.
    void clear() { retire(); }
    size_t size() const { return m_rows.size(); }
    bool empty() const { return m_rows.empty(); }

    // Pairs of id and row pointer.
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

// Levels count from 1. Null outside.
template <class T>
const T* levelRow(const std::vector<T>& levels, int level) {
    return level >= 1 && size_t(level) <= levels.size() ? &levels[size_t(level) - 1] : nullptr;
}
