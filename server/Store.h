// Remembers the valley between two runs: every account's structs, as bytes, in one database file. Whatever a
// request changes is written as a whole before anybody hears of it, so a town and its purse always agree,
// whenever the servers are stopped.
#pragma once

#include <sqlite3.h>

#include <map>
#include <memory>
#include <string>

#include "server/World.h"

namespace sample {

class Store {
public:
    // Opens or makes it, and gives the accounts what is in it. A damaged file is put aside; one that can't be
    // read or written just now stays as it is, and this throws.
    Store(const std::string& file, World& world);
    ~Store();

    void save(World& world);
    static void forget(const std::string& file);  // the valley begins anew

private:
    struct Closer {
        void operator()(sqlite3* database) const { sqlite3_close(database); }
        void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;
    bool open(const std::string& file);
    bool isWhole();
    bool isDamaged() const;
    void putAside(const std::string& file);
    bool read();
    Statement prepare(const char* sql);
    bool run(const char* sql);

    std::unique_ptr<sqlite3, Closer> m_database;
    std::map<int64_t, std::map<std::string, std::string>> m_saved;
};

}  // namespace sample
