#include "Classes/Data/StaticDB_Consortia.h"

#include <algorithm>
#include <array>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/Newest.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/FormatText.h"

namespace {

TypeResInfo goods(const char* list) { return Goods::of16(exactly<3>(list)); }

// `steps`: the total experience at which each level ends, from level 1. A 0 ends the list, since no level
// follows.

// Returns the experience at which this level ends.
uint32_t stepOf(const std::vector<uint32_t>& steps, uint8_t level) {
    if (steps.empty() || level == 0) return 0;
    return steps[std::min<size_t>(level, steps.size()) - 1];
}

int levelOf(const std::vector<uint32_t>& steps, uint32_t experience) {
    int level = 1;
    for (uint32_t step : steps) {
        if (step == 0) break;
        if (experience >= step) ++level;
    }
    return level;
}

// Returns one of the donations of a quality; `band` has the values that all of them share.
GuildDonateSingleConfig readDonation(const Row& row, const Row& band, int quality) {
    return {.ID = row.u16("ID"),
            .SkillExp = band.u16("SkillExp"),
            .LvExp = band.u16("LvExp"),
            .Integral = band.u16("Integral"),
            .quality = quality,
            .Demand = goods(row.text("Demand"))};
}

}  // namespace

StaticDB_Consortia* StaticDB_Consortia::Instance() {
    static Newest<StaticDB_Consortia> db;
    return db.get();
}

StaticDB_Consortia::StaticDB_Consortia() {
    registerTable(Homes, "qz_data/ConsortiaHomes.xml", [this](const Row& root) { return loadHomes(root); });
    registerTable(Donate, "qz_data/Donate.xml", [this](const Row& root) { return loadDonate(root); });
    registerTable(Defends, "qz_data/ConsortiaDefend.xml",
                  [this](const Row& root) { return loadDefends(root); });
}

bool StaticDB_Consortia::loadHomes(const Row& root) {
    for (Row row : root) {
        T_BuildInfo building = BuildingTables::readBuilding(row, LastHomeBuilding);
        // Guild buildings cost only the guild's wealth, and don't evolve.
        building.Conditions.clear();
        for (T_BuildLvlInfo& level : building.Levels) {
            level.Upgrade_Crystal = level.Upgrade_Honor = level.Upgrade_Point = 0;
            level.UpgradeItemId = level.UpgradeItemNum = 0;
            level.Evolution.clear();
        }
        uint16_t id = building.Id;
        StaticDB::Instance()->AddBuildInfo(id, std::move(building));
    }
    return true;
}

bool StaticDB_Consortia::loadDonate(const Row& root) {
    Row levels = root.child("Level");
    for (int i = 0, count = levels.i32("Num"); i < count; ++i) {
        Row level = levels.child(engine::formatText("List%d", i).c_str());
        if (!level) break;  // fewer than announced
        m_levels.push_back(level.u32("Exp"));
    }
    for (Row level : root.child("SkillLevel")) m_skillLevels.push_back(level.u32("Exp"));

    Row donate = root.child("Donate");
    donationLimit = donate.i32("Num");
    donationCooldown = donate.i32("CD");
    constexpr const char* qualities[GuildDonateSingleConfig::Qualities] = {"Green", "Blue", "Purple"};
    for (Row cycle = donate.child("Cycle"); cycle; cycle = cycle.next("Cycle"))
        for (int quality = 0; quality < GuildDonateSingleConfig::Qualities; ++quality) {
            Row band = cycle.child(qualities[quality]);
            for (Row row = band.child("List"); row; row = row.next("List"))
                m_donations.add(row.u16("ID"), readDonation(row, band, quality));
        }
    Row advanced = donate.child("Advanced");
    promotionExp = advanced.i32("LvExp");
    promotionReward = goods(advanced.text("Reward"));
    for (Row row = advanced.child("List"); row; row = row.next("List"))
        m_stars.add(row.u16("NeedLvl"), {.NeedLvl = row.u16("NeedLvl"),
                                         .NeedExp = row.i32("NeedExp"),
                                         .Demand = goods(row.text("Demand"))});
    return true;
}

bool StaticDB_Consortia::loadDefends(const Row& root) {
    for (Row row = root.child("Battle"); row; row = row.next())
        m_defends.add(row.u16("Id"), {.Id = row.u16("Id"),
                                      .Reward = groups<3>(row.text("Reward"), Count::Exactly, Goods::of16),
                                      .Everyday1 = goods(row.text("Everyday1"))});
    return true;
}

void StaticDB_Consortia::Clear() {
    m_guildHeroes.clear();
    m_defends.clear();
    defendBattles = 0;
}

void StaticDB_Consortia::AddGuideHeroInfo(const T_HeroInfo* hero) { m_guildHeroes[hero->Id] = hero; }

const T_HeroInfo* StaticDB_Consortia::GetGuideHeroInfo(uint16_t id) const {
    auto hero = m_guildHeroes.find(id);
    return hero == m_guildHeroes.end() ? nullptr : hero->second;
}

// All guild heroes have the same steps, so that most of these functions needn't know which hero is meant.

uint8_t StaticDB_Consortia::GetHeroLevel(uint16_t id, uint32_t experience) {
    if (m_levels.empty()) load(Donate);
    const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(id);
    return hero ? uint8_t(std::min(levelOf(m_levels, experience), hero->MaxLvl)) : uint8_t(0);
}

uint8_t StaticDB_Consortia::GetHeroSkillLevel(uint16_t, uint32_t experience) {
    if (m_skillLevels.empty()) load(Donate);
    return uint8_t(std::min(levelOf(m_skillLevels, experience), int(m_skillLevels.size())));
}

uint32_t StaticDB_Consortia::GetHeroUpgradeExp(uint16_t, uint8_t level) const {
    return stepOf(m_levels, level);
}
uint32_t StaticDB_Consortia::GetHeroSkillUpgradeExp(uint16_t, uint8_t level) const {
    return stepOf(m_skillLevels, level);
}

uint32_t StaticDB_Consortia::GetHeroMaxSkillExp(uint16_t) const {
    // The last entry is 0, since no level follows.
    return m_skillLevels.size() < 2 ? 0 : m_skillLevels[m_skillLevels.size() - 2];
}
