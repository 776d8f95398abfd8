#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {
// Ids of tables in StaticDB.
constexpr int fateTable = 68, mapTable = 67;
}  // namespace

HeroFateTables::HeroFateTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(fateTable, "qz_data/HeroFate.xml",
                           [this](const Row& root) { return loadFates(root); });
    registry.registerTable(mapTable, "qz_data/MapFate.xml",
                           [this](const Row& root) { return loadMaps(root); });
}

bool HeroFateTables::loadFates(const Row& root) {
    m_fates.clear();
    m_levels.clear();
    m_heroMax = root.u16("HeroMax");
    uint8_t highest = 0;  // the fate's highest level; without "Maxlv" it is that of the fate before
    for (Row fate = root.child("Fate"); fate; fate = fate.next("Fate")) {
        uint8_t type = fate.u8("Type");
        fate.read({{"Maxlv", &highest}});
        for (Row row = fate.child("Hero"); row; row = row.next("Hero")) {
            auto [item, count] = exactly<2>(row.text("ItemNeed"));
            m_fates[row.u8("Map")][row.u16("HeroMark")] = {
                .Type = type,
                .Map = row.u8("Map"),
                .HeroMark = row.u16("HeroMark"),
                .Image_A = row.text("Image_A"),
                .Image_B = row.text("Image_B"),
                .ItemNeed = {.id = uint16_t(item), .count = uint16_t(count)}};
        }
        std::vector<T_HeroFateLvInfo>& levels = m_levels[type];
        levels.clear();
        T_HeroFateLvInfo info;
        for (Row row = fate.child("Lv"); row; row = row.next("Lv")) {
            // Two values go on from the row before: a row without "Lv" has the same level, and power adds up.
            info = {.Lv = info.Lv, .power = info.power + row.i32("GS")};
            row.read(
                {{"Lv", &info.Lv}, {"Type", &info.Type}, {"Data", &info.Data}, {"HeroNO", &info.HeroNO}});
            if (info.Lv > highest) break;
            // The last level needs no points for a next one, whatever the file says.
            if (info.Lv != highest) info.Fate = row.i32("Fate");
            for (const char* need : {"NeedOne", "NeedTwo"})
                for (const Goods& cost :
                     groups<3>(row.text(need), Count::Exactly, [](const auto& n) { return Goods::of16(n); }))
                    info.costs.push_back(cost);
            levels.push_back(info);
        }
    }
    return true;
}

bool HeroFateTables::loadMaps(const Row& root) {
    m_maps.clear();
    for (uint8_t map : numbers<uint8_t>(root.text("Mapopen"))) m_openMaps.insert(map);
    for (Row row : root) {
        T_HeroFateMapInfo map{.ID = row.u8("ID"), .NameId = row.i32("NameId"), .Image = row.text("Image")};
        std::vector<int32_t> needs = numbers(row.text("NeedNo")), stories = numbers(row.text("StoryId"));
        auto items = groups<2>(row.text("GiveItem"), Count::AtLeast, [](const auto& n) {
            return ItemInfo{uint16_t(n[0]), uint16_t(n[1])};
        });
        // There is a chapter for each entry of `needs`, even if the other lists are shorter.
        stories.resize(needs.size());
        items.resize(needs.size());
        for (size_t i = 0; i < needs.size(); ++i)
            map.chapters.push_back({.NeedNo = needs[i], .StoryId = stories[i], .GiveItem = items[i]});
        m_maps.add(map.ID, std::move(map));
    }
    return true;
}

const T_HeroFateInfo* HeroFateTables::GetHeroFateInfo(uint16_t mark) {
    if (mark == 0) return nullptr;
    m_registry.load(fateTable);
    for (const auto& [map, families] : m_fates)
        if (auto family = families.find(mark); family != families.end()) return &family->second;
    return nullptr;
}

const std::map<uint16_t, T_HeroFateInfo>* HeroFateTables::GetHeroFateByMap(uint8_t map) {
    m_registry.load(fateTable);
    auto families = m_fates.find(map);
    return families == m_fates.end() ? nullptr : &families->second;
}

const T_HeroFateLvInfo* HeroFateTables::GetHeroFateLvInfoByType(uint8_t type, uint8_t level) {
    m_registry.load(fateTable);
    auto levels = m_levels.find(type);
    return levels == m_levels.end() ? nullptr : levelRow(levels->second, level);
}

const std::vector<T_HeroFateLvInfo>* HeroFateTables::GetHeroFateLvVec(uint16_t mark) {
    const T_HeroFateInfo* fate = GetHeroFateInfo(mark);
    auto levels = fate ? m_levels.find(fate->Type) : m_levels.end();
    return levels == m_levels.end() ? nullptr : &levels->second;
}

bool HeroFateTables::IsHeroFateMapOpen(uint8_t map) {
    m_registry.load(mapTable);
    return m_openMaps.contains(map);
}
