// The rows of a table by their ids, in ascending order.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

enum class Twice { FirstStays, LastWins };  // what happens to a row whose id is there already

// Rows stay where they are until the program ends, also replaced ones: records of the game point at them.
template <class T, class Id = uint16_t>
class Table {
public:
    explicit Table(Twice twice = Twice::LastWins) : m_twice(twice) {}

    // The row that holds the id afterwards.
    T& add(Id id, T row) { return add(id, std::make_unique<T>(std::move(row))); }
    T& add(Id id, std::unique_ptr<T> row) {
        auto& place = m_rows[id];
        if (place && m_twice == Twice::FirstStays) return *place;
        if (place) m_replaced.push_back(std::move(place));
        place = std::move(row);
        return *place;
    }

    const T* find(Id id) const { return const_cast<Table*>(this)->find(id); }
    T* find(Id id) {
        auto row = m_rows.find(id);
        return row == m_rows.end() ? nullptr : row->second.get();
    }
    // The rows go, but not from memory.
    void clear() {
        for (auto& [id, row] : m_rows) m_replaced.push_back(std::move(row));
        m_rows.clear();
    }
    size_t size() const { return m_rows.size(); }
    bool empty() const { return m_rows.empty(); }

    // Pairs of id and row pointer.
    auto begin() const { return m_rows.begin(); }
    auto end() const { return m_rows.end(); }

private:
    Twice m_twice;
    std::map<Id, std::unique_ptr<T>> m_rows;
    std::vector<std::unique_ptr<T>> m_replaced;
};

// Levels count from 1. Null outside.
template <class T>
const T* levelRow(const std::vector<T>& levels, int level) {
    return level >= 1 && size_t(level) <= levels.size() ? &levels[size_t(level) - 1] : nullptr;
}
