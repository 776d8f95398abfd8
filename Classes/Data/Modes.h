// Records of game modes: dungeons, camps, defence, invasions, best of three, championship, racing and team
// modes.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

struct T_Positon {
    uint32_t PosX = 0, PosY = 0;  // map cells
};

// --- Dungeons and camps

// A stage of a dungeon.
struct T_DungenInfo {
    uint16_t ID = 0;
    uint16_t KindID = 0;  // its chapter
    enum Difficulty : uint8_t { Normal = 0, Hard = 2, Harder = 4, Elite = 6 };
    uint8_t Type = 0;  // a `Difficulty`, plus 1 if the stage has a better reward
    int32_t TextID = 0;
    // What a victory gives.
    uint32_t Crystal = 0, Gold = 0, Honor = 0;
    uint32_t HeroChip = 0;  // the most keepsakes
    uint32_t CleanExp = 0;  // experience from a sweep
    // Stages, with the stars that the player needs there. He can attack if he has all of `limits`, or one of
    // `anyOfLimits`.
    std::map<uint16_t, int32_t> limits, anyOfLimits;
    // Whether a player with these stars, by stage, can attack. Without `limits` every player can.
    bool isOpenWith(const std::map<uint16_t, uint8_t>& stars) const;
    std::string GetName() const;
};

struct T_EctypeStarReward {
    uint8_t stars = 0;  // that the player needs in the whole chapter
    enum Kind : uint16_t { Keepsakes = 0, Ribbons = 1, Sparks = 2 };
    std::vector<ItemInfo> items;  // `id`: a `Kind`, not an item
};

// A chapter of the dungeons.
struct T_DungenGroup {
    uint8_t Group = 0;  // difficulty: an `E_DungenGroupTab` (ScreenTabs.h)
    uint16_t KindID = 0;
    int32_t NameID = 0;
    std::string Icon;
    std::vector<const T_DungenInfo*> stages;
    std::vector<T_EctypeStarReward> starRewards;
    uint16_t Ground = 0;  // the map on which its battles are shown; 0: that of all dungeons
    std::string GetName() const;
};

struct T_CampDungeonInfo {
    uint8_t CampType = 0;  // the race of the monsters
    uint16_t Id = 0;
    uint16_t MonsterCamp = 0;      // the level of the monsters' guardian
    uint16_t UpHp = 0, UpAdd = 0;  // percent more HP and attack for the monsters
    int32_t NameId = 0;            // the number after the name
    int32_t NameText = 0;
    std::vector<RewardResInfo> firstRewards, rewards;  // their types are `E_CostType`
    std::string GetName() const;
};

struct T_CampBossInfo {
    int32_t BOSS = 0;    // id of the hero who fights as the boss
    int32_t TextId = 0;  // its story
};

// A spell that the player can buy for his attacks on the camp boss.
struct T_CampBossBuff {
    int32_t id = 0;     // of the spell
    int32_t price = 0;  // credits
};

// --- Defensive battles, hero invasions

// A kind of reward that the box of a defended night can have.
struct T_DefensiveBattleRewardInfo {
    uint16_t ID = 0;
    int32_t TextId = 0;
    std::string Image;
};

struct T_DefensiveBattleInfo {
    uint16_t Level = 0;
    uint16_t BeginID = 0, EndID = 0;  // the first and the last battle of this level
    std::string LevelName;
};

struct T_HeroBattleRewardInfo {
    int32_t type = 0;  // an `E_NightReward` (Defence.h)
    int32_t id = 0;    // of an item; 0: its id is in `amount`
    int32_t amount = 0;
    int32_t chance = 0;  // weight among all rewards
};

struct T_HeroBattleHeroInfo {
    int32_t kind = 0, level = 0;
};

struct T_HeroBattleSubInfo {
    int32_t Id = 0;  // the invading hero
    std::vector<T_HeroBattleRewardInfo> rewards;
    std::vector<T_HeroBattleHeroInfo> heroes;
};

struct T_HeroBattleInfo {
    uint16_t Id = 0;  // the level, from 1
    int32_t NeedPower = 0;
    std::vector<T_HeroBattleSubInfo> invasions;
};

// The rewards of one type.
struct HeroBattleRewardGroup {
    std::vector<T_HeroBattleRewardInfo> rewards;
    // The last `amount` of this type, with the type as its key. For items, all amounts, each with itself as
    // its key, since an amount can be an item's id.
    std::map<int32_t, int32_t> values;
};

// --- Best of three, championship, racing

struct T_Best3_Reward {
    uint16_t HighRank = 0, LowRank = 0;  // the ranks that get it; `LowRank` 0: all from `HighRank` on
    int32_t Credit = 0;
};

struct T_Best3_Level {
    uint8_t Addition = 0;  // percent more receipts
    uint16_t Id = 0;       // from 0
    int32_t MaxScore = 0;  // the score at which the next level begins; 0: this is the last one
    std::string Icon;
    std::vector<T_Best3_Reward> Rewards;
};

struct Best3Limits {
    // How often a player can look for other opponents, and fight, in a day.
    uint8_t RefreshNumberMax = 0, BattleNumberMax = 0;
    uint16_t BattleTime = 0;  // seconds of a battle
};

struct ChampionshipMap {
    uint8_t Typ = 0;  // the list of heroes, 1 or 2
    uint16_t ID = 0;
    uint16_t MapId = 0;
    uint16_t HeroNum = 0;   // heroes in a line-up
    uint16_t PointNum = 0;  // isn't used
    int32_t Text = 0;       // its name
};

// A step in the championship's ranking.
struct ChampionshipSegment {
    uint16_t SegmentId = 0, StarNum = 0;
    uint16_t points = 0;  // of the players on this step
    uint16_t Value = 0;   // the daily reward: receipts
    int32_t SegmentText = 0;
};

struct T_ChampionshipHero {
    uint8_t Level = 0, SkillLevel = 0;
    uint16_t HeroId = 0;
};

struct T_ChampionshipTalent {
    uint8_t LimitNum = 0;  // how many heroes of a line-up can have it
    uint16_t Talent = 0;
    int32_t TalentText1 = 0, TalentText2 = 0;  // name and description
};

// A verse.
struct T_ChampionshipPosy {
    static constexpr size_t Lines = 4;

    uint8_t LimitNum = 0;  // how many heroes of a line-up can have it
    uint16_t ID = 0;
    int32_t EquipmentText1 = 0, EquipmentText2 = 0;  // name and description
    uint16_t Equipment[Lines] = {};                  // its lines
};

struct ChampionshipRules {
    struct Choices {
        int32_t count = 0;   // how many heroes, talents or verses a season offers
        int32_t locked = 0;  // how many of them, the last ones, have to be bought
        int32_t price = 0;   // credits for each of these

        // Returns how many of `offered` choices a player can use who has bought `bought` of the locked ones.
        int32_t usable(int32_t offered, int32_t bought) const {
            return std::max(offered - std::max(locked - bought, 0), 0);
        }
    };
    Choices HeroNum, TalentNum, EquipmentNum;
    int32_t CashNum = 0;                    // credits for a further attempt
    int32_t HeroChip = 0, HeroChipMax = 0;  // keepsakes for a loss, and for a victory
    uint8_t FreeNum = 0, PayNum = 0;        // attempts a day: free ones, and those that can be bought
};

struct RacingConfig {
    int32_t FreeRefresh = 0, PayRefresh = 0;          // aren't used
    int32_t PayRefreshPrice = 0;                      // credits for other opponents
    int32_t MaxNum = 0, AddTime = 0, ItemAddMax = 0;  // aren't used
    int32_t StartingTime = 0, EndTime = 0;            // minutes of the day between which there are no races
};

struct RacingRewardItem {
    enum Id : int32_t { Ribbons = 0, Receipts = 1 };
    int32_t id = 0, count = 0;  // `id`: an `Id`
};

struct RacingReward {
    int32_t RankPrizeId = 0;  // the first rank that gets these items; the next entry's rank gets others
    std::vector<RacingRewardItem> items;
};

struct RacingEachPrize {
    int32_t EachId = 0;         // the first rank with these ribbons; the next entry's rank has others
    int32_t atStake = 0;        // ribbons that can be robbed
    int32_t won = 0, lost = 0;  // ribbons for a victory and for a loss
};

// --- Team modes

// A stage of team defence or of team dungeons.
struct TeamStage {
    uint16_t Id = 0;
    int32_t NameID = 0;
    int32_t BattlePower = 0;  // what each member needs
    int32_t MapID = 0;
    int32_t DoubleCash = 0;  // credits to get the reward twice

    // How the stage looks on the wheel where players choose it (StageLobby.cpp).
    int32_t EffectId = 0;    // its animation
    int32_t MapEffecId = 0;  // the ground
    // Two textures of the animation, each with its replacement.
    int32_t ShadeIndex = 0, MonsterEffectId = 0;
    int32_t ShadeIndex2 = 0, MonsterEffectId2 = 0;

    std::string SmallMapRes;        // a picture of the map, for the room where the team meets
    std::set<int32_t> bosses;       // heroes who are bosses
    std::set<int32_t> positions;    // positions to defend, or to attack from
    Goods firstReward;              // type 0 is an item, 1 pieces of a hero's keepsake
    std::vector<ItemInfo> rewards;  // possible rewards
};
using T_TeamDefendInfo = TeamStage;

struct T_TeamDungeonInfo : TeamStage {
    int16_t group = 0;  // id of its `T_TeamDungeonGroup`, minus 1
};

template <class Stage>
struct TeamGroup {
    uint16_t id = 0;
    std::vector<Stage> stages;
};
using T_TeamDefendGroup = TeamGroup<T_TeamDefendInfo>;
using T_TeamDungeonGroup = TeamGroup<T_TeamDungeonInfo>;

struct T_TeamDefendBuildingLvlUp {
    uint16_t Lv = 0;
    int32_t coins = 0, dew = 0, ribbons = 0;  // what this level costs
};

struct T_TeamDefendBuilding {
    uint16_t Id = 0;
    uint16_t LimitNumber = 0;  // how many a layout can have; 0: any number
    std::vector<T_TeamDefendBuildingLvlUp> Levels;
};

// A spell for battles with other players.
struct T_MultiPveMagic {
    int32_t MagicID = 0;
    int32_t MagicCD = 0;  // seconds until it can be cast again
};

// What players can send during the battle.
struct T_MultiPveShortCut {
    std::vector<int32_t> EmojiID, ShortcutID;  // emojis, and ready-made texts
};

struct T_MultiPveReward {
    int32_t kind = 0;  // an `E_RewardType`
    int32_t id = 0, amount = 0;
    int32_t rarity = 0;  // 1 for rare ones
};
