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

#include "Classes/Data/Newest.h"
#include "Classes/Data/TableRegistry.h"

template <class T>
class OwnTable {
public:
    OwnTable(const std::string& file, std::function<void(const Row& root, T& table)> read)
        : m_file(file), m_read(std::move(read)) {}

    const T& operator*() {
        Content& content = *m_newest.get();
        if (content.isRead) return content.table;
        if (const auto file = readNewest(m_file)) {
            m_read(Row(file), content.table);
            content.isRead = true;
        }
        return content.table;
    }

private:
    struct Content {
        T table;
        bool isRead = false;
    };

    std::string m_file;
    std::function<void(const Row& root, T& table)> m_read;
    Newest<Content> m_newest;
};
