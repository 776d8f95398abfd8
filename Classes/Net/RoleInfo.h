// The values of a player and his town: the player's own right after the login, another player's before a
// visit or an attack.
#pragma once

#include "Classes/Net/Message.h"

// An invasion by three heroes, and which of them are already beaten.
struct HeroInvadeData {
    uint8_t spare;
    uint8_t beaten[3];
    uint16_t heroes[3];
};
static_assert(sizeof(HeroInvadeData) == 10);

// Whether the player's battles are recorded, and whether he can watch replays of raids and races.
enum RoleFlag : uint16_t { RecordsBattles = 2, ReplaysRaids = 4, ReplaysRaces = 8 };

#pragma pack(push, 1)
struct MSG_RESP_ROLEINFO {
    Head<MSG_RESP_ROLEINFO, 507> head;
    uint32_t spare4;
    int64_t userId;
    uint64_t spare16;
    char name[32];  // cut to 31 bytes
    uint32_t spare56;
    int32_t credit;
    int32_t money;
    int32_t honor;
    int32_t crystal;
    uint32_t exp;
    uint32_t muteTime;    // not used
    uint32_t logoutTime;  // not used
    uint8_t spare88[4];
    uint16_t plunderScale;  // in 1/10,000: the part of another player's resources that can be robbed
    uint16_t flags;         // see `RoleFlag`
    uint8_t refuseGift;     // only in the partner's edition: whether the player refuses presents from friends
    uint8_t level;          // counts from 0
    uint8_t ban;            // 0: may play; otherwise banned, and above 1 the number of the reason
    uint8_t spare99;
    uint32_t battlePower;
    uint8_t shopStatus;        // a bit for each basket that was bought
    uint8_t buildingQueueMax;  // builders
    uint8_t heroGrids;         // places for heroes, without those of the Calling Bell and of VIP levels
    uint8_t racingUsed;        // races used today
    uint8_t spare108[4];
    int32_t heroClip;         // keepsakes
    uint32_t protectTime;     // seconds left
    uint16_t deadSoldiers;    // not used
    uint8_t dungeonAttempts;  // left
    uint8_t spare123;
    uint32_t dungeonRefreshTime;  // seconds until there is a new attempt
    uint32_t honorRecruits;       // heroes drawn for ribbons so far, which sets the next price
    uint8_t spare132[8];
    uint8_t praise;  // only in the partner's edition: a `ChoosePlayer::Praise`
    uint8_t spare141[3];
    uint32_t clock;  // the server's time, in seconds since 1970
    uint32_t spare148;
    int32_t cashReward;  // as `mask` in MSG_RESP_GAINCASHAWARD
    uint32_t spare156[3];
    int32_t guildWealth;  // the player's pledges
    uint8_t spare172[30];
    uint8_t socialMails;  // races against friends that the player has accepted today
    uint8_t spare203;
    uint32_t spare204;
    int32_t guideStep;  // an earlier form of `guides`
    uint8_t spare212[4];
    uint8_t nobilityAwardTaken;  // 1: today's reward of the rank is taken
    uint8_t spare217;
    uint8_t presentationKind;  // a `MSG_RESP_PRESENTATIONNOTIFY::Kind`
    uint8_t mayResume;         // a lost connection may be resumed
    uint8_t spare220[4];
    int32_t presentation;  // the value of a gift of which the player is told; 0: none
    uint8_t spare228[7];
    uint8_t goodsMails;  // parcels
    uint8_t spare236[53];
    uint8_t itemUseLimit;  // 1: a Done Stamp was used for the current reward tasks
    uint8_t leagueWins;
    uint8_t leagueAttempts;  // searches for another opponent that are left
    uint8_t spare292[4];
    int32_t leaguePoints;
    uint8_t spare300[8];
    int32_t merit;          // thanks
    uint8_t shopRefreshes;  // of the item shop today, paid in credits
    uint8_t spare313[2];
    uint8_t itemUseTimes;  // New Task Slips used today
    uint8_t spare316[20];
    uint32_t clock2;  // as `clock`, for the chat and web services
    uint8_t spare340[4];
    uint32_t blueEssence;
    uint32_t redEssence;
    uint8_t spare352;
    uint8_t teamDefendUpgrade;  // the building for team defence that is being upgraded; 0: none
    uint8_t spare354[6];
    uint32_t teamDefendUpgradeTime;
    struct {
        uint8_t kind, level;
    } teamDefendLevels[6];
    uint32_t score;       // the player's receipts, a currency
    uint8_t hallows[25];  // the list ends at the first 0
    uint8_t spare405[18];
    uint8_t domainBuffer;  // how many buffs of the guild's domain follow
    uint8_t domainBuffers[32];
    uint8_t spare456[4];
    uint16_t bagCells;         // bought
    uint16_t cashGood34;       // megaphones bought today
    uint32_t recruitFreeTime;  // seconds until a hero can be drawn for free
    uint8_t spare468[8];
    uint8_t guildCheckedIn;
    uint8_t spare477;
    uint16_t pendingTalent;  // drawn, but not accepted yet
    uint8_t spare480[8];
    uint64_t nobilityGifts;    // a bit for each rank whose gift package was bought
    uint32_t recycledMerit;    // thanks that the player gets for returning all relics
    uint32_t talentFreeTime;   // seconds until a talent can be drawn for free
    uint32_t recycled2;        // not used
    uint16_t camp;             // the next floor of the camp dungeons
    uint16_t campRewardCount;  // `CampGift` records in `campRewards`
    uint8_t campRewards[40];
    int64_t guides;     // a bit for each finished guide
    uint8_t agreement;  // not 0: the player has to accept the user agreement; 1: it has changed
    uint8_t spare561[3];
    uint8_t heroInvasion;  // not used
    uint8_t spare565[3];
    HeroInvadeData heroInvasions[2];  // the normal one, the hard one
    uint8_t spare588[8];
    uint32_t teamDungeonReward;  // first rewards that were taken: TeamTables::GetTeamDungeonFirstRewardFlag
    uint32_t teamDefendReward;   // first rewards of team defence that were taken
    uint8_t spare604[6];
    uint16_t guildHeroDonations;  // left
    uint32_t guildPoints;         // see `T_Consortia_Good_Info::points`
    uint32_t guildDonationTime;   // seconds until all donations are back
    uint32_t guildDaily;          // keepsakes donated to the guild today
    uint16_t guildDefendReward;   // the highest level whose first reward was taken
    uint8_t spare626[6];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_ROLEINFO) == 632);

// Fields after gaps, which are easily misplaced by a byte.
static_assert(
    offsetof(MSG_RESP_ROLEINFO, plunderScale) == 92 && offsetof(MSG_RESP_ROLEINFO, ban) == 98 &&
    offsetof(MSG_RESP_ROLEINFO, heroClip) == 112 && offsetof(MSG_RESP_ROLEINFO, clock) == 144 &&
    offsetof(MSG_RESP_ROLEINFO, guideStep) == 208 && offsetof(MSG_RESP_ROLEINFO, mayResume) == 219 &&
    offsetof(MSG_RESP_ROLEINFO, presentation) == 224 && offsetof(MSG_RESP_ROLEINFO, goodsMails) == 235 &&
    offsetof(MSG_RESP_ROLEINFO, itemUseLimit) == 289 && offsetof(MSG_RESP_ROLEINFO, merit) == 308 &&
    offsetof(MSG_RESP_ROLEINFO, clock2) == 336 && offsetof(MSG_RESP_ROLEINFO, teamDefendUpgradeTime) == 360 &&
    offsetof(MSG_RESP_ROLEINFO, score) == 376 && offsetof(MSG_RESP_ROLEINFO, domainBuffer) == 423 &&
    offsetof(MSG_RESP_ROLEINFO, bagCells) == 460 && offsetof(MSG_RESP_ROLEINFO, guildCheckedIn) == 476 &&
    offsetof(MSG_RESP_ROLEINFO, nobilityGifts) == 488 && offsetof(MSG_RESP_ROLEINFO, camp) == 508 &&
    offsetof(MSG_RESP_ROLEINFO, guides) == 552 && offsetof(MSG_RESP_ROLEINFO, heroInvasions) == 568 &&
    offsetof(MSG_RESP_ROLEINFO, teamDungeonReward) == 596 &&
    offsetof(MSG_RESP_ROLEINFO, guildHeroDonations) == 610 &&
    offsetof(MSG_RESP_ROLEINFO, guildDefendReward) == 624);
