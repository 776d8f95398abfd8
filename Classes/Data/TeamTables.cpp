#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Ids of tables in StaticDB.
constexpr int defendTable = 40, dungeonTable = 32, pveTable = 70;

std::set<int32_t> numberSet(const char* list) {
    std::vector<int32_t> found = numbers(list);
    return {found.begin(), found.end()};
}

void readStage(const Row& row, const char* id, const char* positions, TeamStage& s) {
    row.read({{id, &s.Id},
              {"NameID", &s.NameID},
              {"BattlePower", &s.BattlePower},
              {"EffectId", &s.EffectId},
              {"MapEffecId", &s.MapEffecId},
              {"ShadeIndex", &s.ShadeIndex},
              {"MonsterEffectId", &s.MonsterEffectId},
              {"ShadeIndex2", &s.ShadeIndex2},
              {"MonsterEffectId2", &s.MonsterEffectId2},
              {"MapID", &s.MapID},
              {"SmallMapRes", &s.SmallMapRes},
              {"DoubleCash", &s.DoubleCash}});
    s.bosses = numberSet(row.text("BossHeroBaseId"));
    s.positions = numberSet(row.text(positions));
    s.rewards = groups<2>(row.text("Reward"), Count::AtLeast, [](const auto& n) {
        return ItemInfo{.id = uint16_t(n[0]), .count = uint16_t(n[1])};
    });
    std::vector<int32_t> first = numbers(row.text("FirstReward"));
    if (first.size() < 2) return;
    first.resize(3);
    s.firstReward = {.type = uint16_t(first[0]), .id = first[1], .amount = first[2]};
}

}  // namespace

TeamTables::TeamTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(defendTable, "qz_data/TeamDefend.xml",
                           [this](const Row& root) { return loadDefend(root); });
    registry.registerTable(dungeonTable, "qz_data/TeamDungeon.xml",
                           [this](const Row& root) { return loadDungeons(root); });
    registry.registerTable(pveTable, "qz_data/Teampve.xml",
                           [this](const Row& root) { return loadPve(root); });
}

bool TeamTables::loadDefend(const Row& root) {
    enum Kind { Stages = 1, Buildings = 2 };
    m_defendLimits = {.number = root.i32("Number"), .cooldown = root.i32("CD")};
    for (Row group : root) {
        if (group.i32("KindID") == Stages) {
            T_TeamDefendGroup stages{group.u16("GroupId"), {}};
            for (Row row : group) {
                T_TeamDefendInfo stage;
                readStage(row, "Id", "DefendPos", stage);
                stages.stages.push_back(stage);
                m_defends.add(stage.Id, std::move(stage));
            }
            m_defendGroups.add(stages.id, std::move(stages));
        }
        if (group.i32("KindID") == Buildings)
            for (Row row : group) {
                T_TeamDefendBuilding building{row.u16("Id"), row.u16("LimitNumber"), {}};
                for (Row level : row) {
                    T_TeamDefendBuildingLvlUp l{.Lv = level.u16("Lv")};
                    for (auto [kind, amount] :
                         groups<2>(level.text("Need"), Count::Exactly,
                                   [](const auto& n) { return std::pair(n[0], n[1]); })) {
                        if (kind == CostMoney) l.coins = amount;
                        if (kind == CostCrystal) l.dew = amount;
                        if (kind == CostHonor) l.ribbons = amount;
                    }
                    building.Levels.push_back(l);
                }
                m_buildings.add(building.Id, std::move(building));
            }
    }
    return true;
}

bool TeamTables::loadDungeons(const Row& root) {
    m_dungeonLimits = {.number = root.i32("DungeonNum"), .cooldown = root.i32("CD")};
    for (Row group : root) {
        T_TeamDungeonGroup stages{group.u16("KindID"), {}};
        for (Row row : group) {
            T_TeamDungeonInfo stage;
            readStage(row, "ID", "AttackPos", stage);
            stage.group = int16_t(stages.id - 1);
            stages.stages.push_back(stage);
            m_dungeons.add(stage.Id, std::move(stage));
        }
        m_dungeonGroups.add(stages.id, std::move(stages));
    }
    return true;
}

bool TeamTables::loadPve(const Row& root) {
    m_cardCosts = numbers(root.text("Consume"));
    m_pveTime = root.i32("Time");
    m_pveGoldChest = root.i32("GoldChest");
    m_pveSpells.clear();
    for (Row row = root.child("Magic").child("List"); row; row = row.next("List"))
        m_pveSpells.push_back({.MagicID = row.i32("MagicID"), .MagicCD = row.i32("MagicCD")});
    Row shortcuts = root.child("Shortcut").child("List");
    m_shortcuts = {.EmojiID = numbers(shortcuts.text("EmojiID")),
                   .ShortcutID = numbers(shortcuts.text("ShortcutID"))};

    auto readRewards = [&](const char* attribute) {
        std::vector<T_MultiPveReward> rewards;
        for (Row list = root.child("Battle").child("List"); list; list = list.next("List"))
            for (Row row = list.child("List"); row; row = row.next("List"))
                for (const auto& n :
                     groups<5>(row.text(attribute), Count::Exactly, [](const auto& n) { return n; }))
                    if (!bMultiPveRewardInfoExist(rewards, n[0], n[1]))
                        rewards.push_back({.kind = n[0], .id = n[1], .amount = n[2], .rarity = n[4]});
        std::stable_sort(rewards.begin(), rewards.end(),
                         [](const auto& a, const auto& b) { return a.kind < b.kind; });
        return rewards;
    };
    m_goldenRewards = readRewards("RewardA");
    m_plainRewards = readRewards("RewardB");
    return true;
}

bool TeamTables::bMultiPveRewardInfoExist(const std::vector<T_MultiPveReward>& list, int32_t kind,
                                          int32_t id) {
    return std::any_of(list.begin(), list.end(),
                       [=](const auto& reward) { return reward.kind == kind && reward.id == id; });
}

// --- Team defend

int32_t TeamTables::GetTeamDefendGroupNum() {
    m_registry.load(defendTable);
    return int32_t(m_defendGroups.size());
}

const T_TeamDefendGroup* TeamTables::GetTeamDefendGroupInfo(int32_t group) {
    m_registry.load(defendTable);
    return m_defendGroups.find(uint16_t(group));
}

const T_TeamDefendInfo* TeamTables::GetTeamDefendInfo(int32_t stage) {
    m_registry.load(defendTable);
    return m_defends.find(uint16_t(stage));
}

uint16_t TeamTables::GetTeamDefendGroupId(int32_t stage) {
    m_registry.load(defendTable);
    for (const auto& [id, group] : m_defendGroups)
        for (const T_TeamDefendInfo& info : group->stages)
            if (info.Id == stage) return id;
    return 1;
}

const T_TeamDefendBuildingLvlUp* TeamTables::GetTeamDefendBuildingLvlUp(int32_t id, int32_t level) {
    m_registry.load(defendTable);
    const T_TeamDefendBuilding* building = m_buildings.find(uint16_t(id));
    return building ? levelRow(building->Levels, level) : nullptr;
}

const Table<T_TeamDefendBuilding>& TeamTables::teamDefendBuildings() {
    m_registry.load(defendTable);
    return m_buildings;
}

// The eight stages have the lowest bits.
int32_t TeamTables::GetTeamDefendFirstRewardFlag(uint16_t stage) const {
    constexpr uint16_t first = 2001, last = 2008;
    return stage >= first && stage <= last ? 1 << (stage - first) : 0;
}

bool TeamTables::CanGetTeamDefendFirstReward(uint32_t claimed, uint16_t stage) const {
    auto flag = uint32_t(GetTeamDefendFirstRewardFlag(stage));
    return flag && !(claimed & flag);
}

// --- Team dungeons

// Stages of the first group have the four lowest bits, those of the second group the next four.
int32_t TeamTables::GetTeamDungeonFirstRewardFlag(uint16_t stage) const {
    constexpr int firstGroup = 1001, secondGroup = 2001, stages = 4;  // ids of the first stages
    if (stage >= firstGroup && stage < firstGroup + stages) return 1 << (stage - firstGroup);
    const bool isInSecond = stage >= secondGroup && stage < secondGroup + stages;
    return isInSecond ? 1 << (stages + stage - secondGroup) : 0;
}

bool TeamTables::CanGetTeamDungeonFirstReward(uint32_t claimed, uint16_t stage) const {
    auto flag = uint32_t(GetTeamDungeonFirstRewardFlag(stage));
    return flag && !(claimed & flag);
}

// --- Co-operative battles

std::vector<T_MultiPveMagic> TeamTables::GetMultiPveMagicIds() {
    m_registry.load(pveTable);
    return m_pveSpells;
}

int32_t TeamTables::GetMultiPveMagicCd(int32_t spell) {
    m_registry.load(pveTable);
    for (const T_MultiPveMagic& row : m_pveSpells)
        if (row.MagicID == spell) return row.MagicCD;
    return 0;
}

int32_t TeamTables::GetMultiPveReportCardConsume(int32_t index) {
    m_registry.load(pveTable);
    return index >= 0 && size_t(index) < m_cardCosts.size() ? m_cardCosts[size_t(index)] : 0;
}

T_MultiPveShortCut TeamTables::GetMultiPveShortCut() {
    m_registry.load(pveTable);
    return m_shortcuts;
}
