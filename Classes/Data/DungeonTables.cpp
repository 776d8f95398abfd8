#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "engine/base/FormatText.h"

namespace {

// Ids of tables in StaticDB.
constexpr int dungeonTable = 10, campTable = 73, campBossTable = 74;
enum : uint32_t { TextHard = 34374, TextHardest = 34531, TextDifficultyAndName = 994314 };

std::string withDifficulty(uint32_t difficulty, int32_t name) {
    return engine::formatText(GetTextInfo(TextDifficultyAndName), GetTextInfo(difficulty),
                              GetTextInfo(uint32_t(name)));
}

// Removes the first part of a list, up to a semicolon, and returns it.
std::string takePart(std::string_view& list) {
    const std::string part(list.substr(0, list.find(';')));
    list.remove_prefix(std::min(part.size() + 1, list.size()));
    return part;
}

// Reads pairs of a stage and the stars that the player needs there.
std::map<uint16_t, int32_t> readLimits(const char* list) {
    std::map<uint16_t, int32_t> limits;
    for (const auto& [stage, stars] : groups<2>(list, Count::Exactly))
        if (uint16_t(stage)) limits[uint16_t(stage)] = stars;
    return limits;
}

// Reads the gifts for stars, separated by semicolons: "8,1,200,0,5" is, for 8 stars, 200 ribbons (kind 1) and
// 5 keepsakes (kind 0).
std::vector<T_EctypeStarReward> readStarRewards(std::string_view list) {
    std::vector<T_EctypeStarReward> rewards;
    while (!list.empty()) {
        const std::vector<int32_t> values = numbers(takePart(list).c_str());
        if (values.empty()) continue;
        T_EctypeStarReward& reward = rewards.emplace_back();
        reward.stars = uint8_t(values[0]);
        for (size_t i = 1; i + 1 < values.size(); i += 2) {
            const int32_t kind = values[i], count = values[i + 1];
            if (count) reward.items.push_back({.id = uint16_t(kind), .count = uint16_t(count)});
        }
    }
    return rewards;
}

// Reads the first rewards for a stage of the camp dungeon: groups of type, amount and, for items, the item's
// id.
std::vector<RewardResInfo> readFirstRewards(const char* list) {
    return groups<3>(list, Count::Any, [](const auto& n) {
        const auto [type, amount, item] = n;
        return type == CostItem ? RewardResInfo{.type = CostItem, .id = uint16_t(item), .amount = amount}
                                : RewardResInfo{.type = uint16_t(type), .amount = amount};
    });
}

// Reads the later rewards for a stage of the camp dungeon, in three parts separated by semicolons: ids of
// items, how many the player gets of each, and a resource with its amount.
std::vector<RewardResInfo> readLaterRewards(std::string_view list) {
    std::vector<RewardResInfo> rewards;
    const std::string items = takePart(list), ofEach = takePart(list), resources = takePart(list);
    const auto amount = int32_t(parseNumber(ofEach.c_str()));
    for (uint16_t item : numbers<uint16_t>(items.c_str()))
        rewards.push_back({.type = CostItem, .id = item, .amount = amount});
    for (const auto& [resource, sum] : groups<2>(resources.c_str(), Count::AtLeast))
        rewards.push_back({.type = uint16_t(resource), .amount = sum});
    return rewards;
}

// Returns the value with the highest key up to `reached`, or null.
template <class T>
const T* lastReached(const std::map<int32_t, T>& byKey, int32_t reached) {
    auto after = byKey.upper_bound(reached);
    return after == byKey.begin() ? nullptr : &std::prev(after)->second;
}

}  // namespace

std::string T_DungenInfo::GetName() const {
    const int difficulty = int8_t(Type);  // so types from 128 on count as normal
    if (difficulty < Hard) return GetTextInfo(uint32_t(TextID));
    return withDifficulty(difficulty < Harder ? TextHard : TextHardest, TextID);
}

bool T_DungenInfo::isOpenWith(const std::map<uint16_t, uint8_t>& stars) const {
    const auto isMet = [&stars](const auto& limit) {
        const auto& [stage, needed] = limit;
        const auto passed = stars.find(stage);
        return passed != stars.end() && passed->second >= needed;
    };
    return std::ranges::all_of(limits, isMet) || std::ranges::any_of(anyOfLimits, isMet);
}

// The player reads "hard" on the tab `DungeonsElite`, and "hardest" on `DungeonsHard`.
std::string T_DungenGroup::GetName() const {
    if (Group == DungeonsElite) return withDifficulty(TextHard, NameID);
    if (Group == DungeonsHard) return withDifficulty(TextHardest, NameID);
    return GetTextInfo(uint32_t(NameID));
}

std::string T_CampDungeonInfo::GetName() const {
    const std::string& name = GetTextInfo(uint32_t(NameText));
    return Id ? nameAndStep(name, NameId) : name;
}

DungeonTables::DungeonTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(dungeonTable, "qz_data/Dungen.xml",
                           [this](const Row& root) { return loadDungeons(root); });
    registry.registerTable(campTable, "qz_data/CampDungen.xml",
                           [this](const Row& root) { return loadCamps(root); });
    registry.registerTable(campBossTable, "qz_data/CampBoss.xml",
                           [this](const Row& root) { return loadCampBoss(root); });
}

bool DungeonTables::loadDungeons(const Row& root) {
    root.read({{"CD", &m_cooldown},
               {"Cash", &m_attemptPrice},
               {"DungenNum", &m_attempts},
               {"AddCount", &m_attemptsOfItem}});
    for (Row chapter : root) {
        T_DungenGroup group{.Group = chapter.u8("Group"),
                            .KindID = chapter.u16("KindID"),
                            .NameID = chapter.i32("NameID"),
                            .Icon = chapter.text("Icon"),
                            .starRewards = readStarRewards(chapter.text("StageItems")),
                            .Ground = chapter.u16("Ground")};
        for (Row row : chapter) {
            T_DungenInfo dungeon;
            row.read({{"ID", &dungeon.ID},
                      {"Type", &dungeon.Type},
                      {"TextID", &dungeon.TextID},
                      {"Crystal", &dungeon.Crystal},
                      {"Gold", &dungeon.Gold},
                      {"Honor", &dungeon.Honor},
                      {"HeroChip", &dungeon.HeroChip},
                      {"CleanExp", &dungeon.CleanExp}});
            dungeon.KindID = group.KindID;
            dungeon.limits = readLimits(row.text("LimitID"));
            dungeon.anyOfLimits = readLimits(row.text("LimitID1"));
            const T_DungenInfo& stage = m_dungeons.add(dungeon.ID, std::move(dungeon));
            if (stage.ID) group.stages.push_back(&stage);
        }
        m_groups.add(group.KindID, std::move(group));
    }
    return true;
}

bool DungeonTables::loadCamps(const Row& root) {
    for (Row row : root) {
        T_CampDungeonInfo dungeon;
        row.read({{"Id", &dungeon.Id},
                  {"NameId", &dungeon.NameId},
                  {"NameText", &dungeon.NameText},
                  {"CampType", &dungeon.CampType},
                  {"MonsterCamp", &dungeon.MonsterCamp},
                  {"UpHp", &dungeon.UpHp},
                  {"UpAdd", &dungeon.UpAdd}});
        dungeon.firstRewards = readFirstRewards(row.text("RewardId1"));
        dungeon.rewards = readLaterRewards(row.text("RewardId2"));
        m_lastCamp = std::max(m_lastCamp, dungeon.Id);
        m_camps.add(dungeon.Id, std::move(dungeon));
    }
    return true;
}

bool DungeonTables::loadCampBoss(const Row& root) {
    root.read({{"Number", &m_bossAttempts}});
    m_bossAttemptPrices = numbers(root.text("NumPrice"));
    m_buffs = groups<2>(root.text("MagicId"), Count::AtLeast,
                        [](const auto& n) { return T_CampBossBuff{.id = n[0], .price = n[1]}; });
    m_bosses.clear();
    for (Row list = root.child("BOSS").child("List"); list; list = list.next("List"))
        for (Row row = list.child("List"); row; row = row.next("List"))
            m_bosses.add(row.i32("BOSS"), {.BOSS = row.i32("BOSS"), .TextId = row.i32("TextId")});

    auto readRewards = [&](Rewards& rewards, const char* element, const char* key, const char* list) {
        rewards.clear();
        for (Row row = root.child(element).child("List"); row; row = row.next("List"))
            rewards[row.i32(key)] = groups<3>(row.text(list), Count::Exactly, [](const auto& n) {
                Goods goods = Goods::of16(n);
                if (goods.type != RewardItem) goods.id = 0;
                return goods;
            });
    };
    readRewards(m_battleRewards, "RewardA", "Level", "Reward1");
    readRewards(m_rankRewards, "RewardB", "Rank", "Reward2");
    return true;
}

const T_DungenInfo* DungeonTables::GetDungenInfo(uint16_t id) {
    m_registry.load(dungeonTable);
    return m_dungeons.find(id);
}

const T_DungenGroup* DungeonTables::GetDungenGroup(uint16_t kind) {
    m_registry.load(dungeonTable);
    return m_groups.find(kind);
}

int32_t DungeonTables::GetDungenNum() {
    m_registry.load(dungeonTable);
    return m_attempts;
}

int32_t DungeonTables::GetDungenRefreshPrice() {
    m_registry.load(dungeonTable);
    return m_attemptPrice;
}

int32_t DungeonTables::GetDungenAddCount() {
    m_registry.load(dungeonTable);
    return m_attemptsOfItem;
}

uint16_t DungeonTables::GetDungensSum(int32_t difficulty) {
    m_registry.load(dungeonTable);
    size_t sum = 0;
    for (const auto& [kind, group] : m_groups)
        if (group->Group == difficulty) sum += group->stages.size();
    return uint16_t(sum);
}

int32_t DungeonTables::GetCampBuffBuyNumPrice(int32_t purchase) const {
    constexpr int32_t withoutTable = 3000;  // credits
    if (m_bossAttemptPrices.empty()) return withoutTable;
    const bool isListed = purchase >= 0 && size_t(purchase) < m_bossAttemptPrices.size();
    return isListed ? m_bossAttemptPrices[size_t(purchase)] : m_bossAttemptPrices.back();
}

const T_CampBossBuff* DungeonTables::GetCampBossBuffPrice(int32_t buff) const {
    for (const T_CampBossBuff& row : m_buffs)
        if (row.id == buff) return &row;
    return nullptr;
}

const std::vector<TypeResInfo>* DungeonTables::GetCBBattleReward(int32_t level) const {
    return lastReached(m_battleRewards, level);
}
const std::vector<TypeResInfo>* DungeonTables::GetCBRankReward(int32_t rank) const {
    return lastReached(m_rankRewards, rank);
}
