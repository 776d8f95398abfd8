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

// `id`, `positions`: the names of these attributes, which differ between the tables.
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
    first.resize(3);  // a missing amount is 0
    s.firstReward = {.type = uint16_t(first[0]), .id = first[1], .amount = first[2]};
}

T_TeamDefendBuildingLvlUp readLevel(const Row& row) {
    T_TeamDefendBuildingLvlUp level{.Lv = row.u16("Lv")};
    for (const auto& [kind, amount] : groups<2>(row.text("Need"), Count::Exactly)) {
        if (kind == CostMoney) level.coins = amount;
        if (kind == CostCrystal) level.dew = amount;
        if (kind == CostHonor) level.ribbons = amount;
    }
    return level;
}

// Returns bit number `index`, or 0 if `index` is negative or isn't below `count`.
int32_t bitOf(int index, int count) { return index >= 0 && index < count ? 1 << index : 0; }

// Whether the stage's reward is still to be claimed: `flag` is its bit; 0: the stage has none.
bool isUnclaimed(int32_t flag, uint32_t claimed) { return flag && !(claimed & uint32_t(flag)); }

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
    for (Row list : root) {
        const int32_t kind = list.i32("KindID");
        if (kind == Stages) {
            T_TeamDefendGroup group{.id = list.u16("GroupId")};
            for (Row row : list) {
                T_TeamDefendInfo stage;
                readStage(row, "Id", "DefendPos", stage);
                group.stages.push_back(stage);
                m_defends.add(stage.Id, std::move(stage));
            }
            m_defendGroups.add(group.id, std::move(group));
        }
        if (kind == Buildings)
            for (Row row : list) {
                T_TeamDefendBuilding building{.Id = row.u16("Id"), .LimitNumber = row.u16("LimitNumber")};
                for (Row level : row) building.Levels.push_back(readLevel(level));
                m_buildings.add(building.Id, std::move(building));
            }
    }
    return true;
}

bool TeamTables::loadDungeons(const Row& root) {
    m_dungeonLimits = {.number = root.i32("DungeonNum"), .cooldown = root.i32("CD")};
    for (Row list : root) {
        T_TeamDungeonGroup group{.id = list.u16("KindID")};
        for (Row row : list) {
            T_TeamDungeonInfo stage;
            readStage(row, "ID", "AttackPos", stage);
            stage.group = int16_t(group.id - 1);
            group.stages.push_back(stage);
            m_dungeons.add(stage.Id, std::move(stage));
        }
        m_dungeonGroups.add(group.id, std::move(group));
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

    // Returns the rewards of all battles without duplicates, sorted by their kinds.
    auto readRewards = [&](const char* attribute) {
        std::vector<T_MultiPveReward> rewards;
        for (Row list = root.child("Battle").child("List"); list; list = list.next("List"))
            for (Row row = list.child("List"); row; row = row.next("List"))
                for (const auto& [kind, id, amount, unused, rarity] :
                     groups<5>(row.text(attribute), Count::Exactly))
                    if (!bMultiPveRewardInfoExist(rewards, kind, id))
                        rewards.push_back({.kind = kind, .id = id, .amount = amount, .rarity = rarity});
        std::ranges::stable_sort(rewards, {}, &T_MultiPveReward::kind);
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

// --- Team defence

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

int32_t TeamTables::GetTeamDefendFirstRewardFlag(uint16_t stage) const {
    constexpr int firstStage = 2001, stages = 8;
    return bitOf(stage - firstStage, stages);
}

bool TeamTables::CanGetTeamDefendFirstReward(uint32_t claimed, uint16_t stage) const {
    return isUnclaimed(GetTeamDefendFirstRewardFlag(stage), claimed);
}

// --- Team dungeons

// Stages of the first group have the four lowest bits, those of the second group the next four.
int32_t TeamTables::GetTeamDungeonFirstRewardFlag(uint16_t stage) const {
    constexpr int firstGroup = 1001, secondGroup = 2001, stages = 4;  // ids of the first stages
    const int32_t inFirstGroup = bitOf(stage - firstGroup, stages);
    return inFirstGroup ? inFirstGroup : bitOf(stage - secondGroup, stages) << stages;
}

bool TeamTables::CanGetTeamDungeonFirstReward(uint32_t claimed, uint16_t stage) const {
    return isUnclaimed(GetTeamDungeonFirstRewardFlag(stage), claimed);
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
