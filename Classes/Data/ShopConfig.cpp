#include "Classes/Data/ShopConfig.h"

#include <array>
#include <cstdlib>
#include <utility>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Returns the first three numbers of a list; 0 for missing ones.
std::array<int32_t, 3> triple(const char* list) {
    std::vector<int32_t> values;
    CPublic::GetIntValue(values, list);
    values.resize(3);
    return {values[0], values[1], values[2]};
}

std::vector<float> numbers(const Row& row, const char* name) {
    std::vector<float> result;
    std::vector<std::string> parts;
    SplitStdString(row.text(name), ",", parts);
    for (const std::string& part : parts) result.push_back(std::strtof(part.c_str(), nullptr));
    return result;
}

// Reads what all tabs have, whatever they sell.
void readTab(const Row& tab, T_ShopData& shelf) {
    tab.read({{"Type", &shelf.Type}, {"NameId", &shelf.NameId}, {"Img1", &shelf.Img1}});
}

// Reads an article that isn't a building. Returns false if it can't be sold. Each article with gems takes the
// next product of the platform's store: `product` is its index in `cashShopOrder`.
bool readEntry(const Row& row, T_PayData& entry, size_t& product) {
    row.read({{"Icon", &entry.Icon}, {"NameId2", &entry.NameId2}, {"TextId", &entry.TextId}});
    if (row.has("Buy_Gem")) {
        const std::vector<float> gem = numbers(row, "Buy_Gem");  // price, gems
        const std::vector<int32_t>& products = clientConfig().cashShopOrder;
        if (gem.size() < 2 || product >= products.size()) return false;
        entry.kind = T_PayData::Gems;
        entry.price = gem[0];
        entry.amount = gem[1];
        entry.id = products[product++];
    } else if (row.has("Buy_GiftBag")) {
        const std::vector<float> bag = numbers(row, "Buy_GiftBag");  // id, not used, price, amount
        if (bag.size() < 4) return false;
        entry.kind = T_PayData::GiftBag;
        entry.id = int32_t(bag[0]);
        entry.price = bag[2];
        entry.amount = bag[3];
    } else if (row.has("Buy_Protect")) {
        const std::vector<float> shield = numbers(row, "Buy_Protect");  // price, hours
        if (shield.size() < 2) return false;
        entry.kind = T_PayData::Shield;
        entry.price = shield[0];
        entry.amount = shield[1];
    } else if (row.has("Buy_Gold") || row.has("Buy_Crystal")) {
        entry.kind = row.has("Buy_Gold") ? T_PayData::Money : T_PayData::Crystal;
        entry.amount = row.f32(row.has("Buy_Gold") ? "Buy_Gold" : "Buy_Crystal");
    } else if (row.has("Buy_Famer")) {
        entry.kind = T_PayData::Builder;
    } else {
        return false;
    }
    return true;
}

}  // namespace

ShopConfig* ShopConfig::Instance() {
    static ShopConfig config;
    return &config;
}

void ShopConfig::load() {
    m_loaded = true;
    m_sceneSkins.clear();
    m_shelves.clear();
    m_guildTabs.clear();
    auto document = readNewest("qz_data/Shop_config.xml");
    const Row root(document);
    for (Row tab : root) readGuildTab(tab);
    // The first element isn't a tab itself, but contains those of the town's shop.
    size_t product = 0;
    for (Row tab : root.child()) {
        T_ShopData& shelf = m_shelves[tab.i32("Type")];
        readTab(tab, shelf);
        for (Row row : tab) {
            T_PayData entry;
            if (shelf.Type == ShopSkins)
                readSceneSkin(row);
            else if (row.has("Id"))
                shelf.buildings.push_back(row.u16("Id"));
            else if (readEntry(row, entry, product))
                shelf.entries.push_back(std::move(entry));
        }
    }
}

void ShopConfig::readGuildTab(const Row& tab) {
    const int type = tab.i32("Type");
    if (type != GuildHouses && type != GuildNiceThings) return;
    T_ShopData& shelf = m_guildTabs[type];
    readTab(tab, shelf);
    for (Row row : tab) {
        shelf.buildings.push_back(uint16_t(LastHomeBuilding + row.u16("Id")));
        shelf.entries.emplace_back().Icon = row.text("Icon");
    }
}

void ShopConfig::readSceneSkin(const Row& row) {
    T_SceneSkinData skin;
    row.read({{"SkinId", &skin.SkinId},
              {"Icon", &skin.Icon},
              {"SkinNameText", &skin.SkinNameText},
              {"TipText", &skin.TipText},
              {"SkinHaved", &skin.SkinHaved},
              {"SkinFree", &skin.SkinFree},
              {"SkinMusicPos", &skin.SkinMusicPos}});
    const auto price = triple(row.text("SkinPrice")), times = triple(row.text("SkinTimes"));
    skin.SkinPrice = {.spare = price[0], .item = price[1], .amount = price[2]};
    skin.SkinTimes = {.item = times[0], .amount = times[1], .days = times[2]};
    m_sceneSkins[skin.SkinId] = std::move(skin);
}

const std::map<int, T_ShopData>& ShopConfig::shelves() {
    if (!m_loaded) load();
    return m_shelves;
}

const std::map<int, T_ShopData>& ShopConfig::guildTabs() {
    if (!m_loaded) load();
    return m_guildTabs;
}

const T_ShopData* ShopConfig::GetShopData(int tab) {
    const auto found = shelves().find(tab);
    return found == m_shelves.end() ? nullptr : &found->second;
}

const std::map<int, T_SceneSkinData>& ShopConfig::sceneSkins() {
    if (!m_loaded) load();
    return m_sceneSkins;
}

const T_SceneSkinData* ShopConfig::GetSceneSkinData(int skin) {
    const auto found = sceneSkins().find(skin);
    return found == m_sceneSkins.end() ? nullptr : &found->second;
}
