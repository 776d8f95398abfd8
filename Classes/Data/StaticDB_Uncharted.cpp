#include "Classes/Data/StaticDB_Uncharted.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/Newest.h"

StaticDB_Uncharted* StaticDB_Uncharted::Instance() {
    static Newest<StaticDB_Uncharted> db;
    return db.get();
}

StaticDB_Uncharted::StaticDB_Uncharted() {
    registerTable(Maps, "qz_data/UnchartedMap.xml", [this](const Row& root) { return loadMaps(root); });
    registerTable(Treasure, "qz_data/UnchartedTreasure.xml",
                  [this](const Row& root) { return loadTreasure(root); });
    registerTable(Positions, "qz_data/STL_MonsterXY.xml", [this](const Row& root) {
        uint8_t id = 0;  // a row without this attribute has that of the row before
        for (Row row : root) {
            row.read({{"Id", &id}});
            m_positions.add(id, {row.u32("PosX"), row.u32("PosY")});
        }
        return true;
    });
}

bool StaticDB_Uncharted::loadMaps(const Row& root) {
    // The fields of each ring around the centre. Rings are separated by ';', fields by ','.
    std::string_view areas = root.text("PlotNum");
    while (!areas.empty()) {
        std::string area(areas.substr(0, areas.find(';')));
        m_areas.push_back(numbers(area.c_str()));
        areas.remove_prefix(std::min(area.size() + 1, areas.size()));
    }
    for (Row map : root) {
        auto [place, isNew] = m_maps.try_emplace(map.u16("MapId"));
        if (!isNew) continue;
        for (Row row : map)
            place->second.try_emplace(
                row.u16("Id"),
                T_UNC_PLOT{.Id = row.u16("Id"), .Type = row.u8("Type"), .ImgId = row.i32("ImgId")});
    }
    return true;
}

bool StaticDB_Uncharted::loadTreasure(const Row& root) {
    UnchartedSettings& s = m_settings;
    root.read({{"MightLim", &s.MightLim},
               {"PayRefreshPrice", &s.PayRefreshPrice},
               {"AfLim", &s.AfLim},
               {"MovAf", &s.MovAf},
               {"AccAf", &s.AccAf},
               {"KilledAf", &s.KilledAf},
               {"AccBossAf", &s.AccBossAf},
               {"NumHero", &s.NumHero},
               {"MaxNum", &s.MaxNum},
               {"SpikeMax", &s.SpikeMax},
               {"AddAtt", &s.AddAtt},
               {"AddHp", &s.AddHp},
               {"AddAttBoss", &s.AddAttBoss},
               {"AddHpBoss", &s.AddHpBoss}});
    m_seasonRewards = groups<4>(root.text("RedeemRew"), Count::Exactly, [](const auto& n) {
        return SeasonRewardTemp{.type = n[0], .rate = n[1], .base = n[2], .most = n[3]};
    });
    std::erase_if(m_seasonRewards, [](const SeasonRewardTemp& reward) { return reward.rate <= 0; });

    Row groupList = root.child(), bossList = groupList.next();
    for (Row row : groupList) {
        const auto [heroLevel, skillLevel] = exactly<2>(row.text("BossLvl"));
        m_groups.add(row.u8("Id"),
                     {.Id = row.u8("Id"),
                      .heroLevel = uint8_t(heroLevel),
                      .skillLevel = uint8_t(skillLevel),
                      .KillGem = row.u16("KillGem"),
                      .BossInt = row.u16("BossInt"),
                      .BossItem = groups<2>(row.text("BossItem"), Count::AtLeast, [](const auto& n) {
                          return ItemInfo{.id = uint16_t(n[0]), .count = uint16_t(n[1])};
                      })});
    }
    for (Row row : bossList)
        m_bosses.add(row.u8("BossId"),
                     {.BossId = row.u8("BossId"),
                      .NameId = row.i32("NameId"),
                      .TextId = row.i32("TextId"),
                      .heroes = groups<4>(row.text("Hero"), Count::AtLeast, [](const auto& n) {
                          return T_UNC_BOSS_HERO{
                              .hero = uint16_t(n[0]), .talent = uint8_t(n[1]), .x = n[2], .y = n[3]};
                      })});
    return true;
}

const StaticDB_Uncharted::Plots* StaticDB_Uncharted::GetMap(uint16_t map) {
    load(Maps);
    auto found = m_maps.find(map);
    return found == m_maps.end() ? nullptr : &found->second;
}

uint8_t StaticDB_Uncharted::GetPlotArea(uint16_t plot) const {
    for (size_t area = 0; area < m_areas.size(); ++area)
        if (std::find(m_areas[area].begin(), m_areas[area].end(), plot) != m_areas[area].end())
            return uint8_t(area);
    return 0;
}

const UnchartedSettings* StaticDB_Uncharted::GetMightLim() {
    load(Treasure);
    return &m_settings;
}

const ItemInfo* StaticDB_Uncharted::GetBossReward(uint8_t id, uint16_t floor) const {
    const T_UNC_GROUP* group = GetGroupInfo(id);
    if (!group || group->BossItem.empty()) return nullptr;
    const ItemInfo* gift = levelRow(group->BossItem, floor);
    return gift ? gift : &group->BossItem.back();
}

std::vector<SeasonReward> StaticDB_Uncharted::GetSectionReward(uint32_t score) {
    load(Treasure);
    std::vector<SeasonReward> rewards;
    if (!score) return rewards;
    for (const SeasonRewardTemp& row : m_seasonRewards) {
        const int64_t amount = std::min<int64_t>(int64_t(row.rate) * score / 10'000 + row.base, row.most);
        if (amount) rewards.push_back({.type = uint16_t(row.type), .amount = int32_t(amount)});
    }
    return rewards;
}
