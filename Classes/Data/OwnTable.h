// A table that only one feature uses. It is read when it is first needed. If its file is missing, the table
// keeps the values of a new `T`, and the next use tries again.
//
//     static OwnTable<SoupTable> table("qz_data/Soup.xml", [](const Row& root, SoupTable& soup) {
//         soup.price = root.i32("Price");
//     });
//     const SoupTable& soupTable() { return *table; }
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Data/TableRegistry.h"

// All such tables. They are defined outside of functions, so that a test can read each.
TableRegistry& ownTables();

template <class T>
class OwnTable {
public:
    OwnTable(const std::string& file, std::function<void(const Row& root, T& table)> read)
        : m_id(ownTables().lastTable() + 1) {
        m_tables.push_back(std::make_unique<T>());
        ownTables().registerTable(m_id, file, [this, read = std::move(read)](const Row& root) {
            m_tables.push_back(std::make_unique<T>());
            read(root, *m_tables.back());
            return true;
        });
    }
    OwnTable(const OwnTable&) = delete;
    OwnTable& operator=(const OwnTable&) = delete;

    const T& operator*() {
        ownTables().load(m_id);
        return *m_tables.back();
    }

private:
    const int m_id;  // in `ownTables`
    // The table as it was read last, after older ones, since other objects may have pointers to their rows.
    std::vector<std::unique_ptr<T>> m_tables;
};
