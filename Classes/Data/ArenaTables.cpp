#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Ids of tables in StaticDB.
constexpr int best3Table = 41, best3PositionTable = 42;
constexpr int championshipTable = 58, championshipHeroTable = 59;
constexpr int racingTable = 15;

// Returns the last row whose threshold isn't above `rank`, or null. The rows are in ascending order.
template <class T>
const T* reached(const std::vector<T>& rows, int32_t T::*threshold, int32_t rank) {
    const T* found = nullptr;
    for (const T& row : rows) {
        if (row.*threshold > rank) break;
        found = &row;
    }
    return found;
}

ChampionshipRules::Choices choicesIn(const char* list) {
    const auto [count, locked, price] = exactly<3>(list);
    return {.count = count, .locked = locked, .price = price};
}

T_ChampionshipHero readHero(const Row& row) {
    return {.Level = row.u8("Level"), .SkillLevel = row.u8("SkillLevel"), .HeroId = row.u16("HeroId")};
}

// Returns the first hero of a list; if it is empty, one whose values are 0.
T_ChampionshipHero firstOf(const Table<T_ChampionshipHero>& list) {
    if (list.empty()) return {};
    const auto [id, hero] = *list.begin();
    return *hero;
}

T_ChampionshipPosy readPosy(const Row& row) {
    T_ChampionshipPosy posy{.LimitNum = row.u8("LimitNum"),
                            .ID = row.u8("ID"),
                            .EquipmentText1 = row.i32("EquipmentText1"),
                            .EquipmentText2 = row.i32("EquipmentText2")};
    const auto lines = exactly<T_ChampionshipPosy::Lines>(row.text("Equipment"));
    std::ranges::copy(lines, posy.Equipment);
    return posy;
}

void addAwards(std::vector<RacingReward>& awards, const Row& group) {
    for (Row row : group)
        awards.push_back({.RankPrizeId = row.i32("RankPrizeId"),
                          .items = groups<2>(row.text("RankPrize"), Count::Exactly, [](const auto& n) {
                              return RacingRewardItem{.id = n[0], .count = n[1]};
                          })});
}

void addPrizes(std::vector<RacingEachPrize>& prizes, const Row& group) {
    for (Row row : group)
        for (const auto& [atStake, won, lost] : groups<3>(row.text("EachPrize"), Count::Exactly))
            prizes.push_back({.EachId = row.i32("EachId"), .atStake = atStake, .won = won, .lost = lost});
}

}  // namespace

ArenaTables::ArenaTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(best3Table, "qz_data/BestOfThree.xml",
                           [this](const Row& root) { return loadBest3(root); });
    registry.registerTable(best3PositionTable, "qz_data/BestOfThreePosition.xml", [this](const Row& root) {
        for (Row row : root)
            m_best3Positions.add(row.u8("Id"), {.PosX = row.u32("PosX"), .PosY = row.u32("PosY")});
        return true;
    });
    registry.registerTable(championshipTable, "qz_data/Championship.xml", [this](const Row& root) {
        m_rules.HeroNum = choicesIn(root.text("HeroNum"));
        m_rules.TalentNum = choicesIn(root.text("TalentNum"));
        m_rules.EquipmentNum = choicesIn(root.text("EquipmentNum"));
        for (Row row = root.child("Map"); row; row = row.next("Map"))
            m_maps.add(row.u16("ID"), {.Typ = row.u8("Typ"),
                                       .ID = row.u16("ID"),
                                       .MapId = row.u16("MapId"),
                                       .HeroNum = row.u16("HeroNum"),
                                       .PointNum = row.u16("PointNum"),
                                       .Text = row.i32("Text")});
        return true;
    });
    registry.registerTable(championshipHeroTable, "qz_data/ChampionshipHero.xml",
                           [this](const Row& root) { return loadChampionship(root); });
    registry.registerTable(racingTable, "qz_data/RankingNew.xml",
                           [this](const Row& root) { return loadRacing(root); });
}

// --- Best of three

bool ArenaTables::loadBest3(const Row& root) {
    Row config = root.child("Config");
    m_best3Limits = {.RefreshNumberMax = config.u8("RefreshNumberMax"),
                     .BattleNumberMax = config.u8("BattleNumberMax"),
                     .BattleTime = config.u8("BattleTime")};  // only 8 bits of the number are used
    for (Row row = root.child("Level"); row; row = row.next("Level")) {
        T_Best3_Level level{.Addition = row.u8("Addition"),
                            .Id = row.u16("Id"),
                            .MaxScore = row.i32("MaxScore"),
                            .Icon = row.text("Icon"),
                            .Rewards = {}};
        for (Row band : row)
            level.Rewards.push_back({.HighRank = band.u16("HighRank"),
                                     .LowRank = band.u16("LowRank"),
                                     .Credit = band.i32("Credit")});
        m_best3Levels.add(uint8_t(level.Id), std::move(level));
    }
    return true;
}

int ArenaTables::GetBest3Level(uint32_t score) const {
    int position = 0;
    for (const auto& [id, level] : m_best3Levels) {
        if (level->MaxScore == 0 || int64_t(level->MaxScore) > int64_t(score)) return position;
        ++position;
    }
    return 0;  // the table lacks the last level, whose `MaxScore` is 0
}

int32_t ArenaTables::GetBest3CreditReward(uint8_t level, uint32_t rank) const {
    if (const T_Best3_Level* row = GetBest3LvlInfo(level))
        for (const T_Best3_Reward& band : row->Rewards)
            if (band.HighRank <= rank && (rank <= band.LowRank || band.LowRank == 0)) return band.Credit;
    return 0;
}

// --- Championship

bool ArenaTables::loadChampionship(const Row& root) {
    Row costs = root.child();  // the first element, whatever its name
    m_rules.CashNum = costs.i32("CashNum");
    m_rules.FreeNum = costs.u8("FreeNum");
    m_rules.PayNum = costs.u8("PayNum");
    constexpr size_t forLoss = 0, forVictory = 2;  // places in `HeroChip`, whose second number isn't used
    std::vector<int32_t> chips = numbers(costs.text("HeroChip"));
    chips.resize(forVictory + 1);
    m_rules.HeroChip = chips[forLoss];
    m_rules.HeroChipMax = chips[forVictory];

    for (Row row : root) {
        std::string_view kind = row.element();
        if (kind == "Segment")
            m_segments.push_back({.SegmentId = row.u16("SegmentId"),
                                  .StarNum = row.u16("StarNum"),
                                  .points = row.u16("points"),
                                  .Value = row.u16("Value"),
                                  .SegmentText = row.i32("SegmentText")});
        if (kind == "Hero") m_heroes[0].add(row.u16("HeroId"), readHero(row));
        if (kind == "SecondHero") m_heroes[1].add(row.u16("HeroId"), readHero(row));
        if (kind == "Talent")
            m_talents.add(row.u16("Talent"), {.LimitNum = row.u8("LimitNum"),
                                              .Talent = row.u16("Talent"),
                                              .TalentText1 = row.i32("TalentText1"),
                                              .TalentText2 = row.i32("TalentText2")});
        if (kind == "Equipment") m_posies.add(row.u8("ID"), readPosy(row));
    }
    return true;
}

const ChampionshipMap* ArenaTables::GetChampionshipMapItem(uint8_t map) {
    m_registry.load(championshipTable);
    for (const auto& [id, row] : m_maps)
        if (row->MapId == map) return row;
    return nullptr;
}

const ChampionshipSegment* ArenaTables::GetChampionshipSegmentItem(int32_t points) {
    m_registry.load(championshipHeroTable);
    for (const ChampionshipSegment& segment : m_segments)
        if (segment.points == points) return &segment;
    return nullptr;
}

const T_ChampionshipHero* ArenaTables::GetChampionshipHero(uint8_t list, uint16_t hero) const {
    return list == 1 || list == 2 ? m_heroes[list - 1].find(hero) : nullptr;
}

uint8_t ArenaTables::GetChampionshipHeroMaxLevle() const { return firstOf(m_heroes[0]).Level; }
uint8_t ArenaTables::GetChampionshipHeroSkillLevle() const { return firstOf(m_heroes[0]).SkillLevel; }

const T_ChampionshipPosy* ArenaTables::GetChampionshipPosyFromPosyArray(
    const uint16_t (&lines)[T_ChampionshipPosy::Lines]) const {
    for (const auto& [id, posy] : m_posies)
        if (std::ranges::equal(lines, posy->Equipment)) return posy;
    return nullptr;
}

// --- Racing

bool ArenaTables::loadRacing(const Row& root) {
    root.read({{"FreeRefresh", &m_racing.FreeRefresh},
               {"PayRefresh", &m_racing.PayRefresh},
               {"PayRefreshPrice", &m_racing.PayRefreshPrice},
               {"MaxNum", &m_racing.MaxNum},
               {"AddTime", &m_racing.AddTime},
               {"ItemAddMax", &m_racing.ItemAddMax},
               {"StartingTime", &m_racing.StartingTime},
               {"EndTime", &m_racing.EndTime}});
    enum Type { SeasonAwards = 1, Awards = 2, EachPrizes = 3 };
    for (Row group : root) {
        const int32_t type = group.i32("Type");
        if (type == SeasonAwards) addAwards(m_seasonAwards, group);
        if (type == Awards) addAwards(m_awards, group);
        if (type == EachPrizes) addPrizes(m_eachPrizes, group);
    }
    return true;
}

const RacingReward* ArenaTables::GetRacingAward(int32_t rank) {
    m_registry.load(racingTable);
    return reached(m_awards, &RacingReward::RankPrizeId, rank);
}
const RacingReward* ArenaTables::GetRacingSeasonAward(int32_t rank) {
    m_registry.load(racingTable);
    return reached(m_seasonAwards, &RacingReward::RankPrizeId, rank);
}
const RacingEachPrize* ArenaTables::GetRacingEachPrize(int32_t rank) {
    m_registry.load(racingTable);
    return reached(m_eachPrizes, &RacingEachPrize::EachId, rank);
}
