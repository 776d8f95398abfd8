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
constexpr uint32_t hardText = 34374, hardestText = 34531, difficultyAndName = 994314;

std::string withDifficulty(uint32_t difficulty, int32_t name) {
    return engine::formatText(GetTextInfo(difficultyAndName), GetTextInfo(difficulty),
                              GetTextInfo(uint32_t(name)));
}

std::map<uint16_t, int32_t> readLimits(const char* list) {
    std::map<uint16_t, int32_t> limits;
    for (const auto& [id, limit] :
         groups<2>(list, Count::Exactly, [](const auto& n) { return std::pair(n[0], n[1]); }))
        if (uint16_t(id)) limits[uint16_t(id)] = limit;
    return limits;
}

// Reads rewards for stars, separated by semicolons: "3,1001,2,1002,1" is, for 3 stars, two of item 1001 and
// one of item 1002.
std::vector<T_EctypeStarReward> readStarRewards(std::string_view text) {
    std::vector<T_EctypeStarReward> rewards;
    while (!text.empty()) {
        size_t end = std::min(text.find(';'), text.size());
        std::vector<int32_t> n = numbers(std::string(text.substr(0, end)).c_str());
        text.remove_prefix(std::min(end + 1, text.size()));
        if (n.empty()) continue;
        T_EctypeStarReward reward{uint8_t(n[0]), {}};
        for (size_t i = 1; i + 1 < n.size(); i += 2)
            if (n[i + 1]) reward.items.push_back({uint16_t(n[i]), uint16_t(n[i + 1])});
        rewards.push_back(std::move(reward));
    }
    return rewards;
}

template <class T>
const T* lastReached(const std::map<int32_t, T>& byKey, int32_t value) {
    auto after = byKey.upper_bound(value);
    return after == byKey.begin() ? nullptr : &std::prev(after)->second;
}

}  // namespace

std::string T_DungenInfo::GetName() const {
    int difficulty = int8_t(Type);
    if (difficulty < Hard) return GetTextInfo(uint32_t(TextID));
    return withDifficulty(difficulty < Harder ? hardText : hardestText, TextID);
}

std::string T_DungenGroup::GetName() const {
    if (Group == DungeonsElite) return withDifficulty(hardText, NameID);
    if (Group == DungeonsHard) return withDifficulty(hardestText, NameID);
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
            T_DungenInfo d;
            row.read({{"ID", &d.ID},
                      {"Type", &d.Type},
                      {"TextID", &d.TextID},
                      {"Crystal", &d.Crystal},
                      {"Gold", &d.Gold},
                      {"Honor", &d.Honor},
                      {"HeroChip", &d.HeroChip},
                      {"CleanExp", &d.CleanExp}});
            d.KindID = group.KindID;
            d.limits = readLimits(row.text("LimitID"));
            d.anyOfLimits = readLimits(row.text("LimitID1"));
            const T_DungenInfo& stage = m_dungeons.add(d.ID, std::move(d));
            if (stage.ID) group.stages.push_back(&stage);
        }
        m_groups.add(group.KindID, std::move(group));
    }
    return true;
}

bool DungeonTables::loadCamps(const Row& root) {
    for (Row row : root) {
        T_CampDungeonInfo c;
        row.read({{"Id", &c.Id},
                  {"NameId", &c.NameId},
                  {"NameText", &c.NameText},
                  {"CampType", &c.CampType},
                  {"MonsterCamp", &c.MonsterCamp},
                  {"UpHp", &c.UpHp},
                  {"UpAdd", &c.UpAdd}});
        c.firstRewards = groups<3>(row.text("RewardId1"), Count::Any, [](const auto& n) {
            return n[0] == CostItem ? RewardResInfo{.type = CostItem, .id = uint16_t(n[2]), .amount = n[1]}
                                    : RewardResInfo{.type = uint16_t(n[0]), .amount = n[1]};
        });
        // `RewardId2` has three parts: item ids, the count for each item, and pairs of resource and amount.
        std::string_view rest = row.text("RewardId2");
        std::string parts[3];
        for (std::string& part : parts) {
            part = rest.substr(0, rest.find(';'));
            rest.remove_prefix(std::min(part.size() + 1, rest.size()));
        }
        int32_t each = int32_t(parseNumber(parts[1].c_str()));
        for (uint16_t item : numbers<uint16_t>(parts[0].c_str())) c.rewards.push_back({CostItem, item, each});
        for (const Goods& resource : groups<2>(parts[2].c_str(), Count::AtLeast, [](const auto& n) {
                 return RewardResInfo{.type = uint16_t(n[0]), .amount = n[1]};
             }))
            c.rewards.push_back(resource);
        m_lastCamp = std::max(m_lastCamp, c.Id);
        m_camps.add(c.Id, std::move(c));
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
            m_bosses.add(row.i32("BOSS"), {row.i32("BOSS"), row.i32("TextId")});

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

uint16_t DungeonTables::GetDungensSum(int32_t difficulty) const {
    size_t sum = 0;
    for (const auto& [kind, group] : m_groups)
        if (group->Group == difficulty) sum += group->stages.size();
    return uint16_t(sum);
}

int32_t DungeonTables::GetCampBuffBuyNumPrice(int32_t purchase) const {
    constexpr int32_t withoutTable = 3000;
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
