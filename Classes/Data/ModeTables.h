// Tables of game modes: dungeons, defence, fights between players, and teams.
//
// Functions that aren't const read their table when it is first needed. Const functions don't: they find
// nothing until the loading screen has read the table. Functions that return a pointer return null for an
// unknown id.
#pragma once

#include <map>
#include <vector>

#include "Classes/Data/Modes.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class DungeonTables {
public:
    explicit DungeonTables(TableRegistry& registry);

    const T_DungenInfo* GetDungenInfo(uint16_t id);
    const T_DungenGroup* GetDungenGroup(uint16_t kind);
    const Table<T_DungenGroup>& dungeonGroups() const { return m_groups; }
    int32_t GetDungenNum();           // the most attempts that a player can have, without those from pets
    int32_t GetDungenAddCount();      // attempts that one item adds
    int32_t GetDungenRefreshPrice();  // the price in credits of further attempts
    // Returns the number of stages with this difficulty (`T_DungenGroup::Group`).
    uint16_t GetDungensSum(int32_t difficulty);

    const T_CampDungeonInfo* GetCampDungeonInfo(int32_t id) const { return m_camps.find(uint16_t(id)); }
    uint16_t lastCampDungeon() const { return m_lastCamp; }

    const T_CampBossInfo* GetCampBossInfo(int32_t id) const { return m_bosses.find(id); }
    int32_t campBossAttempts() const { return m_bossAttempts; }  // free attempts per day
    // Returns how many further attempts can be bought.
    int32_t campBossPurchases() const { return int32_t(m_bossAttemptPrices.size()); }
    // Returns the price in credits of a further attempt. `purchase`: how many were bought before.
    int32_t GetCampBuffBuyNumPrice(int32_t purchase) const;
    const T_CampBossBuff* GetCampBossBuffPrice(int32_t buff) const;  // `buff`: the id of its spell
    const std::vector<T_CampBossBuff>& campBossBuffs() const { return m_buffs; }
    // Return the entry with the highest key that `level` or `rank` reaches, or null. Types are
    // `E_RewardType`.
    const std::vector<TypeResInfo>* GetCBBattleReward(int32_t level) const;
    const std::vector<TypeResInfo>* GetCBRankReward(int32_t rank) const;

private:
    bool loadDungeons(const Row& root);
    bool loadCamps(const Row& root);
    bool loadCampBoss(const Row& root);

    TableRegistry& m_registry;
    int32_t m_cooldown = 0;  // isn't used
    int32_t m_attempts = 0, m_attemptsOfItem = 0, m_attemptPrice = 0;
    Table<T_DungenInfo> m_dungeons;
    Table<T_DungenGroup> m_groups;

    Table<T_CampDungeonInfo> m_camps;
    uint16_t m_lastCamp = 0;

    Table<T_CampBossInfo, int32_t> m_bosses;
    int32_t m_bossAttempts = 0;
    std::vector<int32_t> m_bossAttemptPrices;  // of the first purchase, the second, and so on
    std::vector<T_CampBossBuff> m_buffs;
    using Rewards = std::map<int32_t, std::vector<TypeResInfo>>;
    Rewards m_battleRewards, m_rankRewards;  // by the boss's level, and by rank
};

DungeonTables& dungeonTables();

// Battles in the player's own town: nights of monsters, and invasions by heroes.
class DefenceTables {
public:
    explicit DefenceTables(TableRegistry& registry);

    struct Limits {
        int32_t DungenNum = 0;    // attempts
        int32_t CD = 0;           // seconds until the player gets a new attempt
        int32_t MaxBattleID = 0;  // the last night; not used for invasions
        int32_t Refresh = 0;      // price in credits of other invaders; not used for nights
    };
    const Limits& defensiveBattleLimits() const { return m_defence; }
    const Limits& heroBattleLimits() const { return m_invasion; }
    int32_t GetDefensiveBattleCountRefreshTime() const { return m_defence.CD; }

    const T_DefensiveBattleRewardInfo* GetDefensiveBattleRewardInfo(uint16_t id) const {
        return m_rewards.find(id);
    }
    const T_DefensiveBattleInfo* GetDefensiveBattleInfoByLevel(uint16_t level) const {
        return m_levels.find(level);
    }
    const T_DefensiveBattleInfo* GetDefensiveBattleInfoByBattleID(uint16_t battle) const;
    // Fills `levels` with the numbers of all levels.
    void GetBattleLevelVec(std::vector<uint16_t>& levels) const;

    const Table<T_HeroBattleInfo>& heroBattles() const { return m_invasions; }
    // `hero`: the invading hero; `stage`: the invasion's level.
    int32_t GetHeroBattleNeedPower(int32_t stage) const;                    // battle power
    int32_t GetHeroBattleHeroNumByHero(int32_t hero, int32_t stage) const;  // how many heroes invade
    // Returns the rewards by their type.
    std::map<uint16_t, HeroBattleRewardGroup> GetHeroBattleHeroRewardByHero(int32_t hero,
                                                                            int32_t stage) const;

private:
    bool loadDefence(const Row& root);
    bool loadInvasions(const Row& root);
    const T_HeroBattleSubInfo* invasion(int32_t hero, int32_t stage) const;

    Limits m_defence, m_invasion;
    Table<T_DefensiveBattleRewardInfo> m_rewards;
    Table<T_DefensiveBattleInfo> m_levels;
    Table<T_HeroBattleInfo> m_invasions;
};

DefenceTables& defenceTables();

class ArenaTables {
public:
    explicit ArenaTables(TableRegistry& registry);

    // --- Best of three
    const Best3Limits& best3Limits() const { return m_best3Limits; }
    int GetBest3Level(uint32_t score) const;  // from 0, as the ids of levels
    const T_Best3_Level* GetBest3LvlInfo(uint8_t level) const { return m_best3Levels.find(level); }
    // Returns credits; 0 if the rank gets nothing.
    int32_t GetBest3CreditReward(uint8_t level, uint32_t rank) const;
    // Returns the cell where a hero enters the battle.
    const T_Positon* GetBest3BattlePos(uint8_t id) const { return m_best3Positions.find(id); }

    // --- Championship
    const ChampionshipRules& championshipRules() const { return m_rules; }
    const ChampionshipMap* GetChampionshipMapItem(uint8_t map);  // `map`: a `ChampionshipMap::MapId`
    // Returns the segment with exactly these points, or null.
    const ChampionshipSegment* GetChampionshipSegmentItem(int32_t points);
    // `list`: a `ChampionshipMap::Typ`.
    const T_ChampionshipHero* GetChampionshipHero(uint8_t list, uint16_t hero) const;
    // Return the values of the first hero in list 1; 0 if the list is empty.
    uint8_t GetChampionshipHeroMaxLevle() const;
    uint8_t GetChampionshipHeroSkillLevle() const;
    const T_ChampionshipTalent* GetChampionshipTalent(uint16_t talent) const {
        return m_talents.find(talent);
    }
    const T_ChampionshipPosy* GetChampionshipPosy(uint16_t id) const { return m_posies.find(id); }
    // Returns the verse that has these lines.
    const T_ChampionshipPosy* GetChampionshipPosyFromPosyArray(
        const uint16_t (&lines)[T_ChampionshipPosy::Lines]) const;

    // --- Racing
    const RacingConfig& GetRacingConfig() const { return m_racing; }
    // Return the entry for a rank: rewards of the day and of the season, and ribbons for each race. Null for
    // rank 0.
    const RacingReward* GetRacingAward(int32_t rank);
    const RacingReward* GetRacingSeasonAward(int32_t rank);
    const RacingEachPrize* GetRacingEachPrize(int32_t rank);

private:
    bool loadBest3(const Row& root);
    bool loadChampionship(const Row& root);
    bool loadRacing(const Row& root);

    TableRegistry& m_registry;
    Best3Limits m_best3Limits;
    Table<T_Best3_Level, uint8_t> m_best3Levels;
    Table<T_Positon, uint8_t> m_best3Positions;
    ChampionshipRules m_rules;
    Table<ChampionshipMap> m_maps;
    std::vector<ChampionshipSegment> m_segments;
    Table<T_ChampionshipHero> m_heroes[2];  // lists 1 and 2
    Table<T_ChampionshipTalent> m_talents;
    Table<T_ChampionshipPosy> m_posies;
    RacingConfig m_racing;
    std::vector<RacingReward> m_seasonAwards, m_awards;
    std::vector<RacingEachPrize> m_eachPrizes;
};

ArenaTables& arenaTables();

class TeamTables {
public:
    explicit TeamTables(TableRegistry& registry);

    // --- Team defence
    int32_t GetTeamDefendGroupNum();
    const T_TeamDefendGroup* GetTeamDefendGroupInfo(int32_t group);
    const T_TeamDefendInfo* GetTeamDefendInfo(int32_t stage);
    uint16_t GetTeamDefendGroupId(int32_t stage);  // 1 for an unknown stage
    const T_TeamDefendBuildingLvlUp* GetTeamDefendBuildingLvlUp(int32_t building, int32_t level);
    const Table<T_TeamDefendBuilding>& teamDefendBuildings();  // the buildings in a member's layout

    // --- Team dungeons
    int32_t GetTeamDungeonGroupNum() const { return int32_t(m_dungeonGroups.size()); }
    const T_TeamDungeonInfo* GetTeamDungeonInfo(int32_t stage) const {
        return m_dungeons.find(uint16_t(stage));
    }
    const T_TeamDungeonGroup* GetTeamDungeonGroupInfo(int32_t kind) const {
        return m_dungeonGroups.find(uint16_t(kind));
    }

    // --- Team defence and team dungeons
    // The server stores in a mask which first rewards a player has taken. These return the bit of a stage, or
    // 0 for an unknown stage; and whether the stage's reward waits for a player with the mask `claimed`.
    int32_t GetTeamDefendFirstRewardFlag(uint16_t stage) const;
    bool CanGetTeamDefendFirstReward(uint32_t claimed, uint16_t stage) const;
    int32_t GetTeamDungeonFirstRewardFlag(uint16_t stage) const;
    bool CanGetTeamDungeonFirstReward(uint32_t claimed, uint16_t stage) const;

    struct Limits {
        int32_t number = 0;    // how many attempts a player can have
        int32_t cooldown = 0;  // seconds from one added attempt to the next
    };
    const Limits& teamDefendLimits() const { return m_defendLimits; }
    const Limits& teamDungeonLimits() const { return m_dungeonLimits; }

    // --- Co-operative battles
    std::vector<T_MultiPveMagic> GetMultiPveMagicIds();
    int32_t GetMultiPveMagicCd(int32_t spell);  // seconds
    // Returns the price in credits to turn a further card. `index`: how many are turned.
    int32_t GetMultiPveReportCardConsume(int32_t index);
    T_MultiPveShortCut GetMultiPveShortCut();
    // What golden or plain chests can contain, without duplicates.
    const std::vector<T_MultiPveReward>& multiPveRewards(bool golden) const {
        return golden ? m_goldenRewards : m_plainRewards;
    }
    // Whether the list contains a reward of this kind with this id.
    static bool bMultiPveRewardInfoExist(const std::vector<T_MultiPveReward>& list, int32_t kind, int32_t id);
    int32_t multiPveTime() const { return m_pveTime; }            // seconds of a battle
    int32_t multiPveGoldChest() const { return m_pveGoldChest; }  // golden chests per day

private:
    bool loadDefend(const Row& root);
    bool loadDungeons(const Row& root);
    bool loadPve(const Row& root);

    TableRegistry& m_registry;
    Limits m_defendLimits, m_dungeonLimits;
    Table<T_TeamDefendGroup> m_defendGroups;
    Table<T_TeamDefendInfo> m_defends;
    Table<T_TeamDefendBuilding> m_buildings;
    Table<T_TeamDungeonGroup> m_dungeonGroups;
    Table<T_TeamDungeonInfo> m_dungeons;
    std::vector<T_MultiPveMagic> m_pveSpells;
    T_MultiPveShortCut m_shortcuts;
    std::vector<int32_t> m_cardCosts;
    std::vector<T_MultiPveReward> m_goldenRewards, m_plainRewards;
    int32_t m_pveTime = 0, m_pveGoldChest = 0;
};

TeamTables& teamTables();
