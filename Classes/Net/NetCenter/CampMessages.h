// Messages about the camp dungeons (folk paths on the screen), and about the camp's boss.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/Message.h"

struct CampGift {   // a reward from a camp dungeon
    uint16_t kind;  // an E_CostType
    uint16_t item;
    int32_t amount;
};
struct CampBossGift {
    uint16_t kind;  // an E_RewardType
    uint16_t id, amount;
};
static_assert(sizeof(CampGift) == 8 && sizeof(CampBossGift) == 6);

struct MSG_RESP_UPDATE_CAMPDUNGEON {
    Head<MSG_RESP_UPDATE_CAMPDUNGEON, 1822> head;
    uint16_t floor, count;  // the next floor, and how many gifts wait for the player today
    CampGift gifts[5];
};

struct MSG_RESP_CAMP_DUNGEON_DAY_REWARD {
    Head<MSG_RESP_CAMP_DUNGEON_DAY_REWARD, 1824> head;
    uint8_t spare[41];
    uint8_t result;
};

struct MSG_RESP_CAMP_BOSS_SEASON_INFO {
    // `Unknown`: no season has arrived yet. `Resting`: the season isn't over, but the boss can't be fought.
    enum State : int8_t { Unknown = -1, Open = 0, Podium = 1, PodiumWithRanks = 2, Shut = 3, Resting = 4 };
    Head<MSG_RESP_CAMP_BOSS_SEASON_INFO, 1864> head;
    uint32_t seconds;  // left of this part of the season
    uint8_t spare[8];
    uint32_t tipNumber;  // the player's place, as the reward's title shows it
    uint32_t rank;       // 0: none
    uint32_t boss;
    uint32_t heroBonus;  // in percent; 100: no bonus
    uint32_t buff;       // 0: none
    uint8_t level;       // in steps of ten levels
    uint8_t state;
    uint8_t spare2;
    uint8_t race;              // counts from 0
    uint8_t attempts, bought;  // attempts that are left, and those bought today
    uint8_t giftCount, heroCount;
    uint16_t heroes[10];  // families of heroes who are stronger against the boss
    CampBossGift gifts[5];
    uint16_t raceBonus;  // in percent; 100: no bonus
    uint16_t spare3;
    uint16_t levels;  // how many levels the boss has
    uint32_t end;
};
static_assert(sizeof(MSG_RESP_CAMP_BOSS_SEASON_INFO) == 104 &&
              offsetof(MSG_RESP_CAMP_BOSS_SEASON_INFO, raceBonus) == 94);

struct MSG_RESP_CAMP_BOSS_BUY_INFO {  // 1866: the reward for the last season's rank; 1868: a purchase
    enum Result : uint8_t { Done = 0, Refused = 1 };  // `Refused` in message 1866: there is no reward
    Head<MSG_RESP_CAMP_BOSS_BUY_INFO, 1866, 1868> head;
    uint8_t result, kind;  // `kind`: a CampBossPurchase
};

struct MSG_RESP_CAMP_BOSS_SYN_INFO {
    Head<MSG_RESP_CAMP_BOSS_SYN_INFO, 1869> head;
    uint32_t buff;
    uint8_t attempts, bought, level;
};

struct MSG_RESP_CAMP_BOSS_BATTLE_RESULT {
    Head<MSG_RESP_CAMP_BOSS_BATTLE_RESULT, 1874> head;
    enum : uint8_t { Paid = 1 };
    uint8_t result, count;
    uint8_t spare[18];
    CampBossGift gifts[5];
};
static_assert(offsetof(MSG_RESP_CAMP_BOSS_BATTLE_RESULT, gifts) == 24);

struct MSG_REQUEST_CAMPBOSSBUYINFO {
    Head<MSG_REQUEST_CAMPBOSSBUYINFO, 1867> head;
    uint32_t sequence;
    uint32_t id;
    uint8_t kind;  // a CampBossPurchase
    uint8_t spare[3];
};

struct MSG_REQUEST_ATTACKCAMPBOSSHP {
    Head<MSG_REQUEST_ATTACKCAMPBOSSHP, 1872> head;
    uint32_t sequence;
    int64_t spare;
    int64_t damage;
    int32_t boss, spare2;
};
static_assert(sizeof(MSG_REQUEST_CAMPBOSSBUYINFO) == 16 && sizeof(MSG_REQUEST_ATTACKCAMPBOSSHP) == 32);

// Starts a camp dungeon; `floor` 0 is the beginning.
void RequestCampDungeonInfo(uint16_t floor);
// `card` is an item that multiplies the reward, or -1.
void RequestCampDungeonDayReward(int32_t card);
void RequestUpdateCampDungeon();
void RequestCampBossSeasonInfo();
void RequestCampBossRankReward();
enum CampBossPurchase : uint8_t { BuyCampAttempt = 0, BuyCampBuff = 1, ReturnCampBuff = 2 };
void RequestCampBossBuyInfo(uint32_t id, CampBossPurchase kind);
void RequestCampBossBattle();
void RequestAttackCampBossHp(int64_t damage, int32_t boss);
