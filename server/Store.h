// Saves all accounts in a database file: each of their structs as bytes. All changes of a step are written
// together before any player is told of them, so that the saved data is consistent whenever the servers are
// stopped.
#pragma once

#include <sqlite3.h>

#include <map>
#include <memory>
#include <string>

#include "server/World.h"

namespace sample {

class Store {
public:
    // Opens or creates the file, and loads the accounts from it. A damaged file is renamed, and a new one
    // begun. If the file can't be read or written for another reason, it stays as it is, and this throws.
    Store(const std::string& file, World& world);
    ~Store();

    void save(World& world);  // saves what has changed since the last call; throws if that fails
    static void forget(const std::string& file);  // deletes the file, so that all accounts start anew

private:
    struct Closer {
        void operator()(sqlite3* database) const { sqlite3_close(database); }
        void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;
    bool open(const std::string& file);  // makes the table if the file is new
    bool isWhole();
    bool isDamaged() const;
    void moveDamagedFile(const std::string& file);
    bool read();  // into `m_saved`
    Statement prepare(const char* sql);
    bool run(const char* sql);

    std::unique_ptr<sqlite3, Closer> m_database;
    // What the file contains: by account, the bytes of each struct by its name.
    std::map<int64_t, std::map<std::string, std::string>> m_saved;
};

}  // namespace sample
