// Knows the file of each static table, and the function that reads it. Tables are read when they are first
// needed, or one in each frame while the game loads.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Classes/Data/Row.h"

// Whether updated copies in the writable folder are read before the files that ship with the game.
extern bool g_bLoadDBFormTmp;

class TableRegistry {
public:
    // Reads the table from the file's root element. If it returns false, the next use tries again.
    using Loader = std::function<bool(const Row& root)>;
    // `id`: any number that is free in this registry; `step` reads tables in the order of their ids. `file`:
    // relative to the folder of assets.
    void registerTable(int id, const std::string& file, Loader loader);
    // For a table that isn't read from a single file, or that has another source in case its file is missing.
    void registerSource(int id, std::function<bool()> read);

    // Reads a table if necessary, and returns whether it has been read; true for unknown ids.
    bool load(int id);
    size_t tableCount() const { return m_tables.size(); }
    std::string fileOf(int id) const;  // empty if the table has no file

    // Reads table number `counter` and increases the counter. Returns true after `lastId`. A table that can't
    // be read is logged; then PassOver continues with the next one, while Stay tries it again in the next
    // call.
    enum OnMissing { PassOver, Stay };
    bool step(int32_t& counter, int lastId, OnMissing onMissing);

private:
    struct Entry {
        std::string file;
        Loader loader;
        std::function<bool()> other;
        bool loaded = false;
    };
    std::map<int, Entry> m_tables;
};
