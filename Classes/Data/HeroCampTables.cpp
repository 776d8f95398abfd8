#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Ids of tables in StaticDB.
constexpr int campTable = 4, drawTable = 9, clipTable = 8;

T_HeroCampLvlInfo readLevel(const Row& row) {
    T_HeroCampLvlInfo info;
    row.read({{"aLv", &info.aLv},
              {"Attack", &info.Attack},
              {"HP", &info.HP},
              {"Tenacity", &info.Tenacity},
              {"Hit_DMG", &info.Hit_DMG},
              {"Dodge", &info.Dodge},
              {"Roquet", &info.Roquet},
              {"Crit", &info.Crit},
              {"RepressText", &info.RepressText}});
    const auto repress = exactly<3>(row.text("RepressLv"));
    info.RepressLv = {.level = repress[0], .raceBonus = repress[1], .raceResist = repress[2]};
    const auto skill = exactly<2>(row.text("CaSkill"));
    info.CaSkill = {.level = skill[0], .skill = skill[1]};
    // An item has three numbers: type, id and amount. A resource has two: type and amount.
    detail::eachGroup<3>(row.text("Resources"), ';', [&](const auto& n, size_t count) {
        if (count == 3 && n[0] == CostItem)
            info.Resources.push_back({.type = n[0], .id = n[1], .amount = n[2]});
        else if (count >= 2)
            info.Resources.push_back({.type = n[0], .amount = n[1]});
        return true;
    });
    return info;
}

}  // namespace

HeroCampTables::HeroCampTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(campTable, "qz_data/Camp.xml",
                           [this](const Row& root) { return loadCamps(root); });
    registry.registerTable(drawTable, "qz_data/HeroHonorLottery.xml", [this](const Row& root) {
        m_maxHonor = 0;
        for (Row row : root) {
            m_drawHonor[row.u8("Number")] = row.i32("Honor");
            m_maxHonor = std::max(m_maxHonor, row.i32("Honor"));
        }
        return true;
    });
    registry.registerTable(clipTable, "qz_data/ExchangeChip.xml", [this](const Row& root) {
        for (Row group : root) {
            T_HeroClipExChangeInfo exchange{.KindID = group.u8("KindID")};
            for (Row row : group) {
                exchange.HeroChipNum[row.u16("ID")] = row.i32("HeroChipNum");
                exchange.heroes.push_back({row.u16("ID"), row.i32("Recommend") != 0});
            }
            m_clips.add(exchange.KindID, std::move(exchange));
        }
        return true;
    });
}

bool HeroCampTables::loadCamps(const Row& root) {
    m_campPower = root.i32("CaStar");
    m_championship = root.i32("Championship");
    for (Row row : root) {
        T_HeroCamp camp;
        row.read({{"TypeId", &camp.TypeId},
                  {"NameID", &camp.NameID},
                  {"CaHeroText", &camp.CaHeroText},
                  {"CaMP", &camp.CaMP},
                  {"CaRe", &camp.CaRe},
                  {"EffectId", &camp.EffectId},
                  {"Icon_s", &camp.Icon_s},
                  {"Icon_a", &camp.Icon_a}});
        for (Row level : row) {
            camp.Levels.push_back(readLevel(level));
            camp.Levels.back().level = uint16_t(camp.Levels.size());
        }
        m_camps.add(camp.TypeId, std::move(camp));
    }
    return true;
}

int32_t HeroCampTables::campPower() {
    m_registry.load(campTable);
    return m_campPower;
}

const T_HeroCamp* HeroCampTables::GetHeroCampInfo(uint16_t type) {
    m_registry.load(campTable);
    return m_camps.find(type);
}

const T_HeroCampLvlInfo* HeroCampTables::GetHeroCampLvlInfo(uint16_t type, uint16_t level) {
    const T_HeroCamp* camp = GetHeroCampInfo(type);
    return camp ? levelRow(camp->Levels, level) : nullptr;
}

bool HeroCampTables::GetHeroProtectorAttrValue(uint32_t (&values)[HeroBonusCount + 1], int32_t type,
                                               uint8_t level) {
    std::fill(std::begin(values), std::end(values), 0u);
    const T_HeroCampLvlInfo* row = type ? GetHeroCampLvlInfo(uint16_t(type), level) : nullptr;
    if (!row) return false;
    values[BonusHP] = uint32_t(row->HP);
    values[BonusAttack] = uint32_t(row->Attack);
    values[BonusTenacity] = uint32_t(row->Tenacity);
    values[BonusHitDamage] = uint32_t(row->Hit_DMG);
    values[BonusDodge] = uint32_t(row->Dodge);
    values[BonusRoquet] = uint32_t(row->Roquet);
    values[BonusCritical] = uint32_t(row->Crit);
    values[HeroBonusCount] =
        uint32_t((row->RepressLv.raceBonus & 0xff) << 8 | (row->RepressLv.raceResist & 0xff));
    return true;
}

int32_t HeroCampTables::GetHeroDrawHonor(int32_t draw) const {
    auto honor = m_drawHonor.find(uint8_t(draw));
    return honor == m_drawHonor.end() ? -1 : honor->second;
}

uint32_t HeroCampTables::GetHeroClipNum(uint16_t hero) const {
    for (const auto& [kind, exchange] : m_clips)
        if (auto price = exchange->HeroChipNum.find(hero); price != exchange->HeroChipNum.end())
            return uint32_t(price->second);
    return 0;
}

const Table<T_HeroManualInfo>& HeroCampTables::GetHeroManual() {
    if (!m_manual.empty()) return m_manual;
    auto document = readNewest("qz_data/HeroManual.xml");
    T_HeroManualInfo page;  // for a missing attribute, `read` keeps the value of the row before
    for (Row row : Row(document)) {
        row.read({{"Id", &page.Id},
                  {"LegendID", &page.LegendID},
                  {"ExchangeNum", &page.ExchangeNum},
                  {"Item", &page.Item}});
        page.FromID = numbers(row.text("FromID"));
        m_manual.add(page.Id, page);
    }
    return m_manual;
}
