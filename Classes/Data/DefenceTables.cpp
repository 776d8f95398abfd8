#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TableRegistry.h"
#include "engine/base/Utf8.h"

namespace {

// Ids of tables in StaticDB.
constexpr int defenceTable = 17, invasionTable = 31;
constexpr size_t longestLevelName = 5;  // characters
constexpr int32_t itemRewardType = 7;   // `NightThing` of Defence.h: `amount` is the item's id

// Reads which heroes an invader brings, and the rewards for beating them.
T_HeroBattleSubInfo readInvasion(const Row& row) {
    T_HeroBattleSubInfo invasion{.Id = row.i32("Id")};
    invasion.rewards = groups<3>(row.text("Reward"), Count::Exactly, [](const auto& n) {
        return T_HeroBattleRewardInfo{.type = n[0], .amount = n[1], .chance = n[2]};
    });
    const auto withIds = groups<4>(row.text("Reward1"), Count::Exactly, [](const auto& n) {
        return T_HeroBattleRewardInfo{.type = n[0], .id = n[1], .amount = n[2], .chance = n[3]};
    });
    invasion.rewards.insert(invasion.rewards.end(), withIds.begin(), withIds.end());
    // The numbers are slot, kind, level, skill level and talent. The game only needs kind and level.
    invasion.heroes = groups<5>(row.text("Hero"), Count::Exactly, [](const auto& n) {
        return T_HeroBattleHeroInfo{.kind = n[1], .level = n[2]};
    });
    return invasion;
}

}  // namespace

DefenceTables::DefenceTables(TableRegistry& registry) {
    registry.registerTable(defenceTable, "qz_data/DefensiveBattle.xml",
                           [this](const Row& root) { return loadDefence(root); });
    registry.registerTable(invasionTable, "qz_data/HeroInvade.xml",
                           [this](const Row& root) { return loadInvasions(root); });
}

bool DefenceTables::loadDefence(const Row& root) {
    root.read({{"DungenNum", &m_defence.DungenNum},
               {"CD", &m_defence.CD},
               {"MaxBattleID", &m_defence.MaxBattleID}});
    enum Kind { Rewards = 0, Levels = 1 };
    int32_t kind = Rewards;  // a group without this attribute has that of the group before
    for (Row group : root) {
        group.read({{"KindID", &kind}});
        for (Row row : group) {
            if (kind == Rewards)
                m_rewards.add(row.u16("ID"),
                              {.ID = row.u16("ID"), .TextId = row.i32("TextId"), .Image = row.text("Image")});
            if (kind == Levels)
                m_levels.add(
                    row.u16("Level"),
                    {.Level = row.u16("Level"),
                     .BeginID = row.u16("BeginID"),
                     .EndID = row.u16("EndID"),
                     .LevelName = std::string(engine::cutText(row.text("LevelName"), longestLevelName))});
        }
    }
    return true;
}

bool DefenceTables::loadInvasions(const Row& root) {
    root.read(
        {{"DungenNum", &m_invasion.DungenNum}, {"CD", &m_invasion.CD}, {"Refresh", &m_invasion.Refresh}});
    for (Row stage : root) {
        T_HeroBattleInfo info{.Id = stage.u16("Id"), .NeedPower = stage.i32("NeedPower")};
        for (Row row : stage) info.invasions.push_back(readInvasion(row));
        m_invasions.add(info.Id, std::move(info));
    }
    return true;
}

const T_DefensiveBattleInfo* DefenceTables::GetDefensiveBattleInfoByBattleID(uint16_t battle) const {
    for (const auto& [id, level] : m_levels)
        if (level->BeginID <= battle && battle <= level->EndID) return level;
    return nullptr;
}

void DefenceTables::GetBattleLevelVec(std::vector<uint16_t>& levels) const {
    levels.clear();
    for (const auto& [id, level] : m_levels) levels.push_back(id);
}

int32_t DefenceTables::GetHeroBattleNeedPower(int32_t stage) const {
    const T_HeroBattleInfo* info = m_invasions.find(uint16_t(stage));
    return info ? info->NeedPower : 0;
}

const T_HeroBattleSubInfo* DefenceTables::invasion(int32_t hero, int32_t stage) const {
    const T_HeroBattleInfo* info = m_invasions.find(uint16_t(stage));
    if (!info) return nullptr;
    for (const T_HeroBattleSubInfo& sub : info->invasions)
        if (sub.Id == hero) return &sub;
    return nullptr;
}

int32_t DefenceTables::GetHeroBattleHeroNumByHero(int32_t hero, int32_t stage) const {
    const T_HeroBattleSubInfo* sub = invasion(hero, stage);
    return sub ? int32_t(sub->heroes.size()) : 0;
}

std::map<uint16_t, HeroBattleRewardGroup> DefenceTables::GetHeroBattleHeroRewardByHero(int32_t hero,
                                                                                       int32_t stage) const {
    std::map<uint16_t, HeroBattleRewardGroup> byType;
    if (const T_HeroBattleSubInfo* sub = invasion(hero, stage))
        for (const T_HeroBattleRewardInfo& reward : sub->rewards) {
            const auto type = uint16_t(reward.type);
            HeroBattleRewardGroup& group = byType[type];
            group.rewards.push_back(reward);
            group.values[type == itemRewardType ? reward.amount : type] = reward.amount;
        }
    return byType;
}
