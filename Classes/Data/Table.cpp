#include "Classes/Data/Table.h"

TableRows::TableRows(Duplicates duplicates, Destroy destroy) : m_duplicates(duplicates), m_destroy(destroy) {}

TableRows::~TableRows() {
    clear();
    for (void* row : m_removed) m_destroy(row);
}

void* TableRows::put(int64_t id, void* row) {
    void*& current = m_rows[id];  // null for a new id
    if (current && m_duplicates == Duplicates::FirstStays) {
        m_destroy(row);
        return current;
    }
    if (current) m_removed.push_back(current);
    current = row;
    return row;
}

void* TableRows::get(int64_t id) const {
    auto row = m_rows.find(id);
    return row == m_rows.end() ? nullptr : row->second;
}

void TableRows::clear() {
    for (const auto& [id, row] : m_rows) m_removed.push_back(row);
    m_rows.clear();
}
