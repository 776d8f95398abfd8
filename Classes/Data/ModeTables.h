// Tables of game modes: dungeons, defence, fights between players, and teams.
#pragma once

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
    uint16_t GetDungensSum(int32_t difficulty) const;

    const T_CampDungeonInfo* GetCampDungeonInfo(int32_t id) const { return m_camps.find(uint16_t(id)); }
    uint16_t lastCampDungeon() const { return m_lastCamp; }
    const T_CampBossInfo* GetCampBossInfo(int32_t id) const { return m_bosses.find(id); }
    int32_t campBossAttempts() const { return m_bossNumber; }  // free attempts per day
    int32_t campBossPurchases() const { return int32_t(m_buffPrices.size()); }
    // Returns the price in credits of a further attempt. `purchase`: how many were bought, from 0.
    int32_t GetCampBuffBuyNumPrice(int32_t purchase) const;
    const T_CampBossBuff* GetCampBossBuffPrice(int32_t buff) const;
    const std::vector<T_CampBossBuff>& campBossBuffs() const { return m_buffs; }
    // Return the entry with the highest key that `level` or `rank` reaches.
    const std::vector<TypeResInfo>* GetCBBattleReward(int32_t level) const;
    const std::vector<TypeResInfo>* GetCBRankReward(int32_t rank) const;

private:
    bool loadDungeons(const Row& root);
    bool loadCamps(const Row& root);
    bool loadCampBoss(const Row& root);

    using Rewards = std::map<int32_t, std::vector<TypeResInfo>>;
    TableRegistry& m_registry;
    int32_t m_cooldown = 0, m_cash = 0, m_attempts = 0, m_attemptsOfItem = 0, m_bossNumber = 0;
    Table<T_DungenInfo> m_dungeons;
    Table<T_DungenGroup> m_groups;
    Table<T_CampDungeonInfo> m_camps;
    uint16_t m_lastCamp = 0;
    Table<T_CampBossInfo, int32_t> m_bosses;
    std::vector<T_CampBossBuff> m_buffs;
    std::vector<int32_t> m_buffPrices;
    Rewards m_battleRewards, m_rankRewards;  // by the boss's level, and by rank
};

DungeonTables& dungeonTables();

// Battles in the player's own town: nights of monsters, and invasions by heroes. No function reads the
// tables: they have to be loaded before.
class DefenceTables {
public:
    explicit DefenceTables(TableRegistry& registry);

    struct Limits {
        // `DungenNum`: attempts. `CD`: seconds until there is a new one. `MaxBattleID`: the last battle.
        // `Refresh`: credits for other heroes.
        int32_t DungenNum = 0, CD = 0, MaxBattleID = 0, Refresh = 0;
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
    void GetBattleLevelVec(std::vector<uint16_t>& levels) const;

    const Table<T_HeroBattleInfo>& heroBattles() const { return m_invasions; }
    // `hero`: the invading hero; `stage`: the invasion's level.
    int32_t GetHeroBattleNeedPower(int32_t stage) const;
    int32_t GetHeroBattleHeroNumByHero(int32_t hero, int32_t stage) const;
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

    // The best of three. These functions don't read the table: it has to be loaded before.
    const Best3Limits& best3Limits() const { return m_best3Limits; }
    int GetBest3Level(uint32_t score) const;  // counts from 0
    const T_Best3_Level* GetBest3LvlInfo(uint8_t level) const { return m_best3Levels.find(level); }
    // Returns 0 if the rank gets nothing.
    int32_t GetBest3CreditReward(uint8_t level, uint32_t rank) const;
    const T_Positon* GetBest3BattlePos(uint8_t id) const { return m_best3Positions.find(id); }

    const ChampionshipRules& championshipRules() const { return m_rules; }
    const ChampionshipMap* GetChampionshipMapItem(uint8_t map);
    // Returns the segment with exactly these points, or null.
    const ChampionshipSegment* GetChampionshipSegmentItem(int32_t points);
    // These functions don't read the table: it has to be loaded before. `list`: `ChampionshipMap::Typ`, 1 or
    // 2.
    const T_ChampionshipHero* GetChampionshipHero(uint8_t list, uint16_t hero) const;
    uint8_t GetChampionshipHeroMaxLevle() const;
    uint8_t GetChampionshipHeroSkillLevle() const;
    const T_ChampionshipTalent* GetChampionshipTalent(uint16_t talent) const {
        return m_talents.find(talent);
    }
    const T_ChampionshipPosy* GetChampionshipPosy(uint16_t id) const { return m_posies.find(id); }
    const T_ChampionshipPosy* GetChampionshipPosyFromPosyArray(const uint16_t (&ids)[4]) const;

    const RacingConfig& GetRacingConfig() const { return m_racing; }  // doesn't read the table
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
    Table<T_ChampionshipHero> m_heroes[2];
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

    int32_t GetTeamDefendGroupNum();
    const T_TeamDefendGroup* GetTeamDefendGroupInfo(int32_t group);
    const T_TeamDefendInfo* GetTeamDefendInfo(int32_t stage);
    uint16_t GetTeamDefendGroupId(int32_t stage);  // 1 for an unknown stage
    const T_TeamDefendBuildingLvlUp* GetTeamDefendBuildingLvlUp(int32_t building, int32_t level);
    const Table<T_TeamDefendBuilding>& teamDefendBuildings();  // the buildings in a member's layout
    // The server stores which first rewards a player has taken in a mask, with a bit for each stage.
    int32_t GetTeamDefendFirstRewardFlag(uint16_t stage) const;
    bool CanGetTeamDefendFirstReward(uint32_t claimed, uint16_t stage) const;

    // These functions don't read the table: it has to be loaded before.
    int32_t GetTeamDungeonGroupNum() const { return int32_t(m_dungeonGroups.size()); }
    const T_TeamDungeonInfo* GetTeamDungeonInfo(int32_t stage) const {
        return m_dungeons.find(uint16_t(stage));
    }
    const T_TeamDungeonGroup* GetTeamDungeonGroupInfo(int32_t kind) const {
        return m_dungeonGroups.find(uint16_t(kind));
    }
    int32_t GetTeamDungeonFirstRewardFlag(uint16_t stage) const;
    bool CanGetTeamDungeonFirstReward(uint32_t claimed, uint16_t stage) const;

    // `number`: how many attempts a player can have. `cooldown`: seconds from one added attempt to the next.
    struct Limits {
        int32_t number = 0, cooldown = 0;
    };
    const Limits& teamDefendLimits() const { return m_defendLimits; }
    const Limits& teamDungeonLimits() const { return m_dungeonLimits; }

    std::vector<T_MultiPveMagic> GetMultiPveMagicIds();
    // Returns seconds.
    int32_t GetMultiPveMagicCd(int32_t spell);
    // Returns the price in credits to turn a further card. `index`: how many are turned.
    int32_t GetMultiPveReportCardConsume(int32_t index);
    T_MultiPveShortCut GetMultiPveShortCut();
    // What golden or plain chests can contain, without duplicates.
    const std::vector<T_MultiPveReward>& multiPveRewards(bool golden) const {
        return golden ? m_goldenRewards : m_plainRewards;
    }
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
