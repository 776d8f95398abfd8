#include "Classes/Data/Table.h"

TableRows::TableRows(Duplicates duplicates) : m_duplicates(duplicates) {}

TableRows::~TableRows() {
    retire();
    for (void* row : m_replaced) m_destroy(row);
}

void* TableRows::put(int64_t id, void* row) {
    void*& place = m_rows[id];
    if (place && m_duplicates == Duplicates::FirstStays) {
        m_destroy(row);
        return place;
    }
    if (place) m_replaced.push_back(place);
    return place = row;
}

void* TableRows::get(int64_t id) const {
    auto row = m_rows.find(id);
    return row == m_rows.end() ? nullptr : row->second;
}

void TableRows::retire() {
    for (const auto& [id, row] : m_rows) m_replaced.push_back(row);
    m_rows.clear();
}
