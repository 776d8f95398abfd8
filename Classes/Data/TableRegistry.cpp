#include "Classes/Data/TableRegistry.h"

#include "Classes/Data/Tinyxml_loader.h"
#include "engine/base/Log.h"

bool g_bLoadDBFormTmp = false;

std::unique_ptr<DataFile> readNewest(const std::string& file) {
    constexpr bool noticeMissing = false;  // most files have no updated copy
    if (g_bLoadDBFormTmp)
        if (auto updated = Tinyxml_loader::LoadTiXmlCodumentOnTmp(file, noticeMissing)) {
            if (!updated->Error()) return updated;
            engine::log("the update of %s is damaged: %s", file.c_str(), updated->ErrorStr());
        }
    auto document = Tinyxml_loader::LoadTiXmlCodument(file);
    if (!document || !document->Error()) return document;
    engine::log("%s is damaged: %s", file.c_str(), document->ErrorStr());
    return nullptr;
}

void TableRegistry::registerTable(int id, const std::string& file, Loader loader) {
    Entry& entry = m_tables[id];
    entry.file = file;
    entry.loader = std::move(loader);
    entry.loaded = false;
}

void TableRegistry::registerSource(int id, std::function<bool()> read) {
    m_tables[id].source = std::move(read);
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
    if (entry.loaded) return true;
    const auto document = entry.file.empty() ? nullptr : readNewest(entry.file);
    if (document)
        entry.loaded = entry.loader(Row(document));
    else if (entry.source)
        entry.loaded = entry.source();
    return entry.loaded;
}

bool TableRegistry::step(int32_t& counter, OnMissing onMissing) {
    if (counter > lastTable()) return true;
    bool loaded = load(counter);
    if (!loaded) engine::log("table %d can't be read: %s", counter, fileOf(counter).c_str());
    if (loaded || onMissing == PassOver) ++counter;
    return counter > lastTable();
}
