// Records of game modes: dungeons, camps, defence, invasions, best of three, championship, racing and team
// modes.
#pragma once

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

struct T_DungenInfo {
    uint16_t ID = 0, KindID = 0;  // KindID: the chapter
    // `Type` is the difficulty of a stage: one of these numbers, plus 1 if the stage has a better reward.
    enum Difficulty : uint8_t { Normal = 0, Hard = 2, Harder = 4, Elite = 6 };
    uint8_t Type = 0;
    int32_t TextID = 0;
    // What a victory gives; `HeroChip` is the most keepsakes. `CleanExp`: experience from a sweep.
    uint32_t Crystal = 0, Gold = 0, Honor = 0, HeroChip = 0, CleanExp = 0;
    // Stages, with the stars that the player needs there. He can attack if he has all of `limits`, or one of
    // `anyOfLimits`.
    std::map<uint16_t, int32_t> limits, anyOfLimits;
    std::string GetName() const;
};

struct T_EctypeStarReward {
    uint8_t stars = 0;  // that the player needs in the whole chapter
    std::vector<ItemInfo> items;
};

struct T_DungenGroup {
    uint8_t Group = 0;  // difficulty, such as 0 normal, 1 hard, 2 hardest
    uint16_t KindID = 0;
    int32_t NameID = 0;
    std::string Icon;
    std::vector<const T_DungenInfo*> stages;
    std::vector<T_EctypeStarReward> starRewards;
    uint16_t Ground = 0;  // the map on which its battles are shown; 0: that of all dungeons
    std::string GetName() const;
};

struct T_CampDungeonInfo {
    // `CampType`: the race of the monsters.
    uint8_t CampType = 0;
    // `MonsterCamp`: the level of the monsters' guardian. `UpHp`, `UpAdd`: percent more HP and attack for the
    // monsters.
    uint16_t Id = 0, MonsterCamp = 0, UpHp = 0, UpAdd = 0;
    int32_t NameId = 0;  // the number after the name
    int32_t NameText = 0;
    std::vector<RewardResInfo> firstRewards, rewards;
    std::string GetName() const;
};

// `BOSS`: the hero that the boss is. `TextId`: its story.
struct T_CampBossInfo {
    int32_t BOSS = 0, TextId = 0;
};

// A spell that the player can buy for his attacks on the camp boss.
struct T_CampBossBuff {
    int32_t id = 0, price = 0;
};

// --- Defensive battles, hero invasions, goblins

// A kind of reward that the box of a defended night can have.
struct T_DefensiveBattleRewardInfo {
    uint16_t ID = 0;
    int32_t TextId = 0;
    std::string Image;
};

struct T_DefensiveBattleInfo {
    uint16_t Level = 0, BeginID = 0, EndID = 0;  // `BeginID` to `EndID`: the battles of this level
    std::string LevelName;
};

struct T_HeroBattleRewardInfo {
    // `type`: an `E_NightReward` (Defence.h). If an item has no `id`, its id is in `amount`. `chance`: weight
    // among all rewards.
    int32_t type = 0, id = 0, amount = 0, chance = 0;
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

// The rewards of one type. `values`: for items, each `amount` with itself as the key, since it can be the
// item's id; for other types, the last `amount` with the type as the key.
struct HeroBattleRewardGroup {
    std::vector<T_HeroBattleRewardInfo> rewards;
    std::map<int32_t, int32_t> values;
};

// --- Best of three, championship, racing

struct T_Best3_Reward {
    uint16_t HighRank = 0, LowRank = 0;  // `LowRank` 0: all ranks from `HighRank`
    int32_t Credit = 0;
};

struct T_Best3_Level {
    uint8_t Addition = 0;  // percent more receipts
    uint16_t Id = 0;
    int32_t MaxScore = 0;  // 0: no upper end
    std::string Icon;
    std::vector<T_Best3_Reward> Rewards;
};

struct Best3Limits {
    // `RefreshNumberMax`, `BattleNumberMax`: how often a player can look for other opponents, and fight, in a
    // day. `BattleTime`: seconds of a battle.
    uint8_t RefreshNumberMax = 0, BattleNumberMax = 0;
    uint16_t BattleTime = 0;
};

struct ChampionshipMap {
    // `Typ`: the list of heroes, 1 or 2. `HeroNum`: heroes in a line-up. `Text`: its name. `PointNum` isn't
    // used.
    uint8_t Typ = 0;
    uint16_t ID = 0, MapId = 0, HeroNum = 0, PointNum = 0;
    int32_t Text = 0;
};

// A step in the championship's ranking. Players have its `points`. `Value`: the daily reward.
struct ChampionshipSegment {
    uint16_t SegmentId = 0, StarNum = 0, points = 0, Value = 0;
    int32_t SegmentText = 0;
};

struct T_ChampionshipHero {
    uint8_t Level = 0, SkillLevel = 0;
    uint16_t HeroId = 0;
};

struct T_ChampionshipTalent {
    uint8_t LimitNum = 0;  // how many heroes of a line-up can have it
    uint16_t Talent = 0;
    int32_t TalentText1 = 0, TalentText2 = 0;
};

struct T_ChampionshipPosy {
    uint8_t LimitNum = 0;  // how many heroes of a line-up can have it
    uint16_t ID = 0;
    int32_t EquipmentText1 = 0, EquipmentText2 = 0;
    uint16_t Equipment[4] = {};  // the lines of the verse
};

struct ChampionshipRules {
    // `count`: how many heroes, talents or verses a season offers; the last `locked` of them have to be
    // bought, each for `price` credits.
    struct Choices {
        int32_t count = 0, locked = 0, price = 0;
    };
    Choices HeroNum, TalentNum, EquipmentNum;
    // `CashNum`: credits for a further attempt. `HeroChip`, `HeroChipMax`: keepsakes for a loss and for a
    // victory.
    int32_t CashNum = 0, HeroChip = 0, HeroChipMax = 0;
    uint8_t FreeNum = 0, PayNum = 0;  // attempts a day: free ones, and those that can be bought
};

struct RacingConfig {
    // `PayRefreshPrice`: credits for other opponents. The other values of this line aren't used.
    int32_t FreeRefresh = 0, PayRefresh = 0, PayRefreshPrice = 0, MaxNum = 0, AddTime = 0, ItemAddMax = 0;
    int32_t StartingTime = 0, EndTime = 0;  // minutes of the day between which there are no races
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
    int32_t EachId = 0;  // the first rank with these ribbons; the next entry's rank has others
    // Ribbons: `atStake` can be robbed, `won` and `lost` are for a victory and a loss.
    int32_t atStake = 0, won = 0, lost = 0;
};

// --- Team modes

// A stage of team defence or of team dungeons.
struct TeamStage {
    uint16_t Id = 0;
    // `BattlePower`: what each member needs. `DoubleCash`: credits to get the reward twice.
    int32_t NameID = 0, BattlePower = 0, MapID = 0, DoubleCash = 0;
    // How the stage looks on the wheel where players choose it (StageLobby.cpp). `EffectId`: its animation.
    // `MapEffecId`: the ground. The other values are two pairs of a texture in the animation and its
    // replacement.
    int32_t EffectId = 0, MapEffecId = 0, ShadeIndex = 0, MonsterEffectId = 0, ShadeIndex2 = 0,
            MonsterEffectId2 = 0;
    std::string SmallMapRes;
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
    uint16_t Id = 0, LimitNumber = 0;  // `LimitNumber`: how many a layout can have; 0: any number
    std::vector<T_TeamDefendBuildingLvlUp> Levels;
};

// A spell for battles with other players, and the seconds until it can be cast again.
struct T_MultiPveMagic {
    int32_t MagicID = 0, MagicCD = 0;
};

// Emojis and ready-made texts that players can send during the battle.
struct T_MultiPveShortCut {
    std::vector<int32_t> EmojiID, ShortcutID;
};

struct T_MultiPveReward {
    int32_t kind = 0, id = 0, amount = 0, rarity = 0;  // `kind`: an `E_RewardType`; `rarity`: 1 for rare ones
};
