// Messages about the camp dungeon (Folk paths on the screen), and about its boss.
#pragma once

#include <span>
#include <vector>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/Message.h"

struct CampGift {   // a reward for a floor
    uint16_t kind;  // an E_CostType
    uint16_t item;  // only for `CostItem`
    int32_t amount;
    Goods reward() const { return rewardOf(CostKinds, {.type = kind, .id = item, .amount = amount}); }
};
struct CampBossGift {
    uint16_t kind;  // an E_RewardType
    uint16_t id, amount;
    Goods reward() const { return {.type = kind, .id = id, .amount = amount}; }
};
static_assert(sizeof(CampGift) == 8 && sizeof(CampBossGift) == 6);
constexpr int MostCampGifts = 5;  // most gifts in a message

// Returns the gifts of a message as rewards with an `E_RewardType`.
template <class Gift>
std::vector<Goods> rewardsOf(std::span<const Gift> gifts) {
    std::vector<Goods> rewards;
    for (const Gift& gift : gifts) rewards.push_back(gift.reward());
    return rewards;
}

// --- The floors

struct MSG_RESP_UPDATE_CAMPDUNGEON {
    Head<MSG_RESP_UPDATE_CAMPDUNGEON, 1822> head;
    uint16_t floor;  // the first floor that the player hasn't cleared
    uint16_t count;  // how many gifts wait for the player today
    CampGift gifts[MostCampGifts];
};

struct MSG_RESP_CAMP_DUNGEON_DAY_REWARD {
    Head<MSG_RESP_CAMP_DUNGEON_DAY_REWARD, 1824> head;
    uint8_t spare[41];
    uint8_t result;  // 0: the player has got the gifts
};

// --- The boss

// What a player buys or returns for his attacks on the boss.
enum CampBossPurchase : uint8_t { BuyCampAttempt = 0, BuyCampBuff = 1, ReturnCampBuff = 2 };

struct MSG_RESP_CAMP_BOSS_SEASON_INFO {
    enum State : int8_t {
        Unknown = -1,  // no season has arrived yet
        Open = 0,
        Podium = 1,           // the season is over: the client shows its three best players
        PodiumWithRanks = 2,  // as `Podium`, with the whole ranking
        Shut = 3,             // there is no boss to see
        Resting = 4           // the season isn't over, but the boss can't be fought
    };
    Head<MSG_RESP_CAMP_BOSS_SEASON_INFO, 1864> head;
    uint32_t seconds;  // until the state changes
    uint8_t spare[8];
    uint32_t tipNumber;  // the player's rank in the last season, for which `gifts` are the reward
    uint32_t rank;       // the player's rank in this season; 0: none
    uint32_t boss;       // the hero who is the boss
    uint32_t heroBonus;  // in percent; 100: no bonus
    uint32_t buff;       // a spell; 0: none
    uint8_t level;       // the boss's level, in steps of ten levels
    uint8_t state;       // a `State`
    uint8_t spare2;
    uint8_t race;              // the boss's race, from 0
    uint8_t attempts, bought;  // attempts that are left, and those bought today
    uint8_t giftCount, heroCount;
    uint16_t heroes[10];  // families of heroes who are stronger against the boss
    CampBossGift gifts[MostCampGifts];
    uint16_t raceBonus;  // in percent; 100: no bonus
    uint16_t spare3;
    uint16_t levels;  // how many values `level` can have
    uint32_t spare4;
};
static_assert(sizeof(MSG_RESP_CAMP_BOSS_SEASON_INFO) == 104 &&
              offsetof(MSG_RESP_CAMP_BOSS_SEASON_INFO, raceBonus) == 94);

struct MSG_RESP_CAMP_BOSS_BUY_INFO {  // 1866: the reward for the last season's rank; 1868: a purchase
    enum Result : uint8_t { Done = 0, Refused = 1 };  // `Refused` in message 1866: there is no reward
    Head<MSG_RESP_CAMP_BOSS_BUY_INFO, 1866, 1868> head;
    uint8_t result, kind;  // `kind`: a CampBossPurchase
};

// New values for the fields of the same names in MSG_RESP_CAMP_BOSS_SEASON_INFO.
struct MSG_RESP_CAMP_BOSS_SYN_INFO {
    Head<MSG_RESP_CAMP_BOSS_SYN_INFO, 1869> head;
    uint32_t buff;
    uint8_t attempts, bought, level;
};

struct MSG_RESP_CAMP_BOSS_BATTLE_RESULT {
    Head<MSG_RESP_CAMP_BOSS_BATTLE_RESULT, 1874> head;
    enum : uint8_t { Paid = 1 };  // for `result`: the player gets the gifts
    uint8_t result, count;
    uint8_t spare[18];
    CampBossGift gifts[MostCampGifts];
};
static_assert(offsetof(MSG_RESP_CAMP_BOSS_BATTLE_RESULT, gifts) == 24);

struct MSG_REQUEST_CAMPBOSSBUYINFO {
    Head<MSG_REQUEST_CAMPBOSSBUYINFO, 1867> head;
    uint32_t sequence;
    uint32_t id;   // the buff's spell; 0 for an attempt
    uint8_t kind;  // a CampBossPurchase
    uint8_t spare[3];
};

struct MSG_REQUEST_ATTACKCAMPBOSSHP {
    Head<MSG_REQUEST_ATTACKCAMPBOSSHP, 1872> head;
    uint32_t sequence;
    int64_t spare;
    int64_t damage;
    int32_t boss;  // id of the boss's unit in the battle
    int32_t spare2;
};
static_assert(sizeof(MSG_REQUEST_CAMPBOSSBUYINFO) == 16 && sizeof(MSG_REQUEST_ATTACKCAMPBOSSHP) == 32);

// --- Requests

void RequestCampDungeonInfo(uint16_t floor);  // starts the battle on this floor; 0: at the entrance
// Takes the day's gifts. `card` is an item that multiplies them, or -1.
void RequestCampDungeonDayReward(int32_t card);
void RequestUpdateCampDungeon();  // the answer is MSG_RESP_UPDATE_CAMPDUNGEON

void RequestCampBossSeasonInfo();
void RequestCampBossRankReward();  // takes the reward for the last season
// `buff`: the id of the spell that is bought or returned; 0 for an attempt.
void RequestCampBossBuyInfo(uint32_t buff, CampBossPurchase kind);
void RequestCampBossBattle();
void RequestAttackCampBossHp(int64_t damage, int32_t boss);  // reports the damage of a battle
