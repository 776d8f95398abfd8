// A table that only one feature uses. It is read when it is first needed. If its file is missing, the table
// keeps the values of a new `T`, and the next use tries again.
//
//     const SoupTable& soupTable() {
//         static OwnTable<SoupTable> table("qz_data/Soup.xml", [](const Row& root, SoupTable& soup) {
//             soup.price = root.i32("Price");
//         });
//         return *table;
//     }
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "Classes/Data/TableRegistry.h"

template <class T>
class OwnTable {
public:
    OwnTable(const std::string& file, std::function<void(const Row& root, T& table)> read) {
        m_registry.registerTable(OnlyTable, file, [this, read = std::move(read)](const Row& root) {
            read(root, m_table);
            return true;
        });
    }
    OwnTable(const OwnTable&) = delete;
    OwnTable& operator=(const OwnTable&) = delete;

    const T& operator*() {
        m_registry.load(OnlyTable);
        return m_table;
    }

private:
    static constexpr int OnlyTable = 0;  // its id in the registry

    TableRegistry m_registry;
    T m_table;
};
