// Which file each static table comes from, and who reads it: on first use, or one a frame while the game
// loads.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Classes/Data/Row.h"

// Read updated copies in the writable folder before what ships.
extern bool g_bLoadDBFormTmp;

class TableRegistry {
public:
    // Gets the file's root element. False: not loaded, so the next use tries again.
    using Loader = std::function<bool(const Row& root)>;
    void registerTable(int id, const std::string& file, Loader loader);
    // For a table that isn't made of one file, or has another source where its file is missing.
    void registerSource(int id, std::function<bool()> read);

    // Makes sure that a table has been read, and says whether it has. Ids without a table count as read.
    bool load(int id);
    size_t tableCount() const { return m_tables.size(); }
    std::string fileOf(int id) const;  // empty for an id without one

    // Reads the table of the counter's number and moves the counter on; true when it has passed the last id.
    // A table that can't be read is named in the log: the counter passes over it, or stays, as the caller
    // wants.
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
