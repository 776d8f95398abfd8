#include "Classes/Data/TableRegistry.h"

#include "Classes/Data/Tinyxml_loader.h"
#include "engine/base/Log.h"

bool g_bLoadDBFormTmp = false;

void TableRegistry::registerTable(int id, const std::string& file, Loader loader) {
    Entry& entry = m_tables[id];
    entry.file = file;
    entry.loader = std::move(loader);
    entry.loaded = false;
}

void TableRegistry::registerSource(int id, std::function<bool()> read) {
    m_tables[id].other = std::move(read);
    m_tables[id].loaded = false;
}

std::string TableRegistry::fileOf(int id) const {
    auto table = m_tables.find(id);
    return table == m_tables.end() ? std::string() : table->second.file;
}

bool TableRegistry::load(int id) {
    auto found = m_tables.find(id);
    if (found == m_tables.end()) return true;
    Entry& entry = found->second;
    if (entry.loaded || entry.file.empty())
        return entry.loaded || (entry.loaded = entry.other && entry.other());

    // A damaged file is treated as missing. So a broken update doesn't replace the good table that ships with
    // the game.
    Tinyxml_loader::Document document;
    if (g_bLoadDBFormTmp) document = Tinyxml_loader::LoadTiXmlCodumentOnTmp(entry.file, false);
    if (!document || document->Error()) document = Tinyxml_loader::LoadTiXmlCodument(entry.file);
    if (document && document->Error()) {
        engine::log("table %s is damaged: %s", entry.file.c_str(), document->ErrorStr());
        document = nullptr;
    }
    if (document)
        entry.loaded = entry.loader(Row(document));
    else if (entry.other)
        entry.loaded = entry.other();
    return entry.loaded;
}

bool TableRegistry::step(int32_t& counter, int lastId, OnMissing onMissing) {
    if (counter > lastId) return true;
    bool loaded = load(counter);
    if (!loaded) engine::log("table %d can't be read: %s", counter, fileOf(counter).c_str());
    if (loaded || onMissing == PassOver) ++counter;
    return counter > lastId;
}
