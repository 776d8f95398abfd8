// Knows the file of each static table, and the function that reads it. Tables are read when they are first
// needed, or one in each frame while the game loads.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "Classes/Data/Row.h"

// Whether updated copies in the writable folder are read before the files that ship with the game.
// `VersionManager` sets it while an update is installed.
extern bool g_bLoadDBFormTmp;

// Reads a file that ships with the game, or if `g_bLoadDBFormTmp` is set, first its updated copy. Returns
// null if the file is missing or damaged. A damaged copy counts as missing, so that a broken update doesn't
// replace good data.
std::unique_ptr<DataFile> readNewest(const std::string& file);

class TableRegistry {
public:
    // Reads the table from the file's root element. If it returns false, the next use tries again.
    using Loader = std::function<bool(const Row& root)>;
    // `id`: any number that is free in this registry; `step` reads tables in the order of their ids. `file`:
    // relative to the folder of assets.
    void registerTable(int id, const std::string& file, Loader loader);
    // For a table that isn't read from a single file. If the table also has a file, `read` is called only
    // when the file is missing or damaged.
    void registerSource(int id, std::function<bool()> read);

    // Reads a table if necessary, and returns whether it has been read; true for unknown ids.
    bool load(int id);
    // Lets each table be read anew when it is next needed.
    void forget() {
        for (auto& [id, table] : m_tables) table.loaded = false;
    }
    size_t tableCount() const { return m_tables.size(); }
    int lastTable() const { return m_tables.empty() ? -1 : m_tables.rbegin()->first; }  // the highest id
    std::string fileOf(int id) const;  // empty if the table has no file

    // Reads table number `counter` and increases the counter. Returns true after the last table. A table that
    // can't be read is logged; then PassOver continues with the next one, while Stay tries it again in the
    // next call.
    enum OnMissing { PassOver, Stay };
    bool step(int32_t& counter, OnMissing onMissing);

private:
    struct Entry {
        std::string file;
        Loader loader;  // reads `file`
        // Set by `registerSource`. Called if there is no `file`, or if it is missing or damaged.
        std::function<bool()> source;
        bool loaded = false;
    };
    std::map<int, Entry> m_tables;
};
