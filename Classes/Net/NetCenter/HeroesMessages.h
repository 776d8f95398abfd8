// Messages about heroes: recruiting, growth, talents, posts, skins and guardians. Some answers are in
// RecruitRecords.h and HeroGrowthRecords.h.
//
// Without another comment, `hero` is the id of a player's hero, and `kind` that of a `T_HeroInfo`.
//
// The functions that return a bool return false if the request was refused, mostly because an equal one still
// waits for its answer.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

void RequestHeroInfo();  // not used

// --- New heroes

// What recruiting costs: sparks, ribbons, or nothing, which is possible from time to time for a single hero.
enum E_HeroRecruit { RecruitCredits = 0, RecruitHonor = 1, RecruitFree = 2 };

struct MSG_REQUEST_CREATEHERO {  // 1538: the heroes are put into the bag as items
    Head<MSG_REQUEST_CREATEHERO, 1502, 1538> head;
    uint32_t sequence;
    uint32_t kind;  // an `E_HeroRecruit`
    uint8_t count, spare[3];
};
static_assert(sizeof(MSG_REQUEST_CREATEHERO) == 16);

bool RequestCreateHero(E_HeroRecruit payment, uint8_t count);
// Recruits heroes as `RequestCreateHero` does, but they are put into the bag as items.
bool RequestCreateHeroEx(E_HeroRecruit payment, uint8_t count);

// The two special offers of the Calling Bell, whose state and answers are in RecruitRecords.h.
enum E_HeroDraw { DrawLimited = 0, DrawLottery = 2 };

void RequestHeroACInfo();  // requests the state of both offers
bool RequestHeroACGet(E_HeroDraw draw, bool asItems);

// Buy a hero for keepsakes. `RequestExchangeHeroChipEx` puts him into the bag as an item.
void RequestExchangeHeroChip(uint16_t kind);
void RequestExchangeHeroChipEx(uint16_t kind);

struct MSG_RESP_EXCHANGEHEROCHIP {  // the hero whom the player has bought
    Head<MSG_RESP_EXCHANGEHEROCHIP, 1511> head;
    uint32_t id, kind;
    uint16_t talent;
};

struct MSG_REQUEST_BATCHEXCHANGEHEROCHIP {
    Head<MSG_REQUEST_BATCHEXCHANGEHEROCHIP, 1548> head;
    uint32_t sequence;
    uint32_t asItems;
    int32_t kind, count;
};
static_assert(sizeof(MSG_REQUEST_BATCHEXCHANGEHEROCHIP) == 20);

// Buys `count` heroes of one kind for keepsakes.
void RequestBatchExchangeHeroChip(bool asItems, uint16_t kind, int32_t count);

struct MSG_RESP_TAKEHERO {  // a hero joins the player, who hasn't recruited him
    Head<MSG_RESP_TAKEHERO, 1517> head;
    uint32_t kind;
    uint16_t talent, spare;
    uint32_t id;
};

#pragma pack(push, 1)
struct MSG_RESP_ADDHEROGRID {
    Head<MSG_RESP_ADDHEROGRID, 1513> head;
    uint8_t places;  // how many places for heroes the player has bought in all
};
#pragma pack(pop)

// --- The manual

struct HeroChips {  // a player's pieces of a hero's keepsake; `hero` is his kind
    uint16_t hero, count;
};

struct MSG_RESP_HEROMANUALINFO {
    Head<MSG_RESP_HEROMANUALINFO, 1552> head;
    int16_t count;
    uint8_t spare[10];
    HeroChips chips[252];
};
static_assert(sizeof(MSG_RESP_HEROMANUALINFO) == MaxMessage);

struct MSG_RESP_UPDATE_HEROMANUAL {
    Head<MSG_RESP_UPDATE_HEROMANUAL, 1553> head;
    HeroChips chips;
};

void RequestHeroManualExchange(uint16_t kind);  // swaps pieces for this hero's keepsake

struct MSG_RESP_HEROMANUAL_EXCHANGE {
    // `NoRoom`: the bag has no room for the hero's keepsake. The sample server sends it if the player has too
    // few pieces.
    enum Result : uint8_t { Done = 0, NoRoom = 1, TooManyHeroes = 2 };
    Head<MSG_RESP_HEROMANUAL_EXCHANGE, 1555> head;
    uint8_t result;
};

// --- Growth. `materials`: the ids of the heroes who are used up

struct MSG_REQUEST_UPGRADEHERO {
    Head<MSG_REQUEST_UPGRADEHERO, 1506> head;
    uint32_t sequence;
    uint32_t hero, count, materials[5];
};
static_assert(sizeof(MSG_REQUEST_UPGRADEHERO) == 36);

// Lets up to five other heroes teach a hero. With more, nothing is sent.
void RequestUpgradeHero(uint32_t hero, const std::vector<uint32_t>& materials);

struct MSG_RESP_UPGRADE_HEROEXP {  // a hero has read books; `exp` and `peakExp` are his new totals
    Head<MSG_RESP_UPGRADE_HEROEXP, 2503> head;
    uint32_t hero, exp, peakExp;
};

struct MSG_RESP_UPGRADE_HEROSKILLEXP {
    Head<MSG_RESP_UPGRADE_HEROSKILLEXP, 2507> head;
    uint32_t hero, exp;
};

struct MSG_RESP_MOSTERAWARDHEROEXP {  // heroes have learned in a defence of the town
    Head<MSG_RESP_MOSTERAWARDHEROEXP, 1522> head;
    int32_t count;
    struct {
        uint32_t hero, exp, peakExp;
    } heroes[84];
};

void RequestUseConsumeItem(uint32_t hero, const std::vector<ItemInfo>& items);  // not used

// Promotes a hero, which gives him another star. If the request is sent, also notifies `StarRequested`.
void RequestUpgradeHeroStar(uint32_t hero);

struct MSG_RESP_UPGRADEHEROSTAR {
    Head<MSG_RESP_UPGRADEHEROSTAR, 1509> head;
    uint32_t hero;
    uint16_t kind, spare;
    uint32_t count, materials[252];
};

// What is used up for an awakening: heroes, keepsakes in place of some, and hero cards in place of others.
struct HeroAwakeMaterials {
    uint8_t chips = 0;  // how many heroes are replaced by keepsakes
    std::vector<uint8_t> heroes;
    ItemInfo item;  // hero cards, each of which replaces a hero
};

struct MSG_REQUEST_HERO_AWAKE {
    Head<MSG_REQUEST_HERO_AWAKE, 1544> head;
    uint32_t sequence;
    uint8_t hero, chips, count, heroes[10], spare;
    ItemInfo item;
    uint16_t spare26;
};
static_assert(sizeof(MSG_REQUEST_HERO_AWAKE) == 28);

bool RequestHeroAwake(uint8_t hero, const HeroAwakeMaterials& materials);

struct MSG_RESP_HERO_AWAKE {
    Head<MSG_RESP_HERO_AWAKE, 1545> head;
    uint8_t result, hero, spare, count, materials[255];  // `result` 0: the hero is awake
};

bool RequestHeroTopLvUpgrade(uint32_t hero);  // raises his peak level

// --- Talents

// `TalentKeep` gives the hero the talent that was drawn last.
enum E_TalentRefresh { TalentPaid = 0, TalentKeep = 1, TalentFree = 2 };

struct MSG_REQUEST_REFRESHHEROTALENT {
    Head<MSG_REQUEST_REFRESHHEROTALENT, 1520> head;
    uint32_t sequence;
    uint32_t kind, hero;  // `kind`: an `E_TalentRefresh`
};
static_assert(sizeof(MSG_REQUEST_REFRESHHEROTALENT) == 16);

bool RequestRefreshHeroTalent(uint32_t hero, E_TalentRefresh kind);

struct MSG_RESP_REFRESHHEROTALENT2 {
    // The first three have the numbers of `E_TalentRefresh`.
    enum Result : uint32_t { Offered = 0, Kept = 1, OfferedFree = 2, Refused = 3 };
    Head<MSG_RESP_REFRESHHEROTALENT2, 1521> head;
    uint32_t result, hero;
    uint16_t talent;
    uint8_t flag, spare;  // `flag`: with `OfferedFree`, not 0 means that it was refused
    int32_t nextFree;     // with `OfferedFree`: seconds until the next free talent
};

bool RequestUpgradeHeroTalent(uint8_t hero);  // raises the level of the talent that he has

struct MSG_RESP_HERO_TALENT_LEVEL_UP {
    enum Result : uint8_t { Learned = 0, TooPoor = 3 };
    Head<MSG_RESP_HERO_TALENT_LEVEL_UP, 1543> head;
    uint8_t result, hero;
    uint16_t talent;
};

// Unlocks a hero's second talent, or exchanges his two talents.
enum E_TalentSkill { TalentOpenSecond = 0, TalentExchange = 1 };

struct MSG_REQUEST_ACTIVATE_TALENT {
    Head<MSG_REQUEST_ACTIVATE_TALENT, 1557> head;
    uint32_t sequence;
    uint32_t hero, kind;  // `kind`: an `E_TalentSkill`, also in the answer
};
static_assert(sizeof(MSG_REQUEST_ACTIVATE_TALENT) == 16);

bool RequestActiveTalentSkill(uint32_t hero, E_TalentSkill kind);

#pragma pack(push, 1)
struct MSG_RESP_ACTIVATE_TALENT2 {
    enum Result : uint8_t { Done = 0, Refused = 1 };
    Head<MSG_RESP_ACTIVATE_TALENT2, 1558> head;
    uint32_t hero;
    uint16_t talent, talent2;
    uint8_t kind, result;
};
#pragma pack(pop)

// --- Recovery and posts

void RequestReviveHero(uint32_t hero);  // for sparks

struct MSG_RESP_RELIVEHERO {
    Head<MSG_RESP_RELIVEHERO, 1519> head;
    uint32_t hero;
};

struct MSG_RESP_HERO_AUTORELIVE {  // heroes were revived for a battle that the player begins
    // `Over`: the loading screen can close.
    enum Result : uint8_t { Revived = 0, Over = 1 };
    Head<MSG_RESP_HERO_AUTORELIVE, 1067> head;
    uint16_t spare;
    uint8_t result, count;
    uint16_t heroes[255];
};

struct MSG_REQUEST_BUILDINGBINDHERO {
    Head<MSG_REQUEST_BUILDINGBINDHERO, 1335> head;
    uint32_t sequence;
    uint16_t building, spare;
    uint8_t count, heroes[3];
};
static_assert(sizeof(MSG_REQUEST_BUILDINGBINDHERO) == 16);

// Sets the heroes in a tower, three at most. The answer is `MSG_RESP_BUILDINGBINDHERO`.
void RequestBuildingBindHero(uint16_t building, const std::vector<uint8_t>& heroes);

// Post a hero on a porch, or in a carved post; hero -1 removes the hero who is there.
struct MSG_REQUEST_SETHEROBASE {
    Head<MSG_REQUEST_SETHEROBASE, 1504> head;
    uint32_t sequence;
    int32_t building, hero;
};

struct MSG_REQUEST_SETHEROTOTEMBASE {
    Head<MSG_REQUEST_SETHEROTOTEMBASE, 1550> head;
    uint32_t sequence;
    int32_t building, hero;
    uint8_t slot, spare[3];  // `slot`: a carved post has only slot 1
};

struct MSG_RESP_SETHEROBASE {  // 1505: for hero porches; 1551: for carved posts
    Head<MSG_RESP_SETHEROBASE, 1505, 1551> head;
    int32_t building, hero;
};

// --- Skins

struct MSG_RESP_HEROSKIN_INFO {
    Head<MSG_RESP_HEROSKIN_INFO, 3351> head;
    int16_t count;
    uint8_t spare[18];
    MSG_RESP_HEROSKIN_TEMP skins[125];
};

struct MSG_RESP_UPDATE_HEROSKIN {
    enum Action : uint8_t { Added = 0, Lost = 2 };  // `Added`: also for a skin whose record has changed
    Head<MSG_RESP_UPDATE_HEROSKIN, 3356> head;
    uint8_t action, count;
    uint16_t spare;
    MSG_RESP_HEROSKIN_TEMP skins[127];
};

// The item that pays for a skin: the one that all skins share, or the skin's own.
enum SkinPayment : uint8_t { SharedSkinItem = 0, OwnSkinItem = 1 };

struct MSG_REQUEST_HEROSKIN_EXCHANGE {
    Head<MSG_REQUEST_HEROSKIN_EXCHANGE, 3352> head;
    uint32_t sequence;
    uint16_t skin;
    SkinPayment payment;
    uint8_t spare;
};
static_assert(sizeof(MSG_REQUEST_HEROSKIN_EXCHANGE) == 12);

void RequestHeroSkinExchange(uint16_t skin, SkinPayment payment);

struct MSG_RESP_HEROSKIN_EXCHANGE {
    enum Result : uint8_t { Bought = 0, TooPoor = 1 };
    Head<MSG_RESP_HEROSKIN_EXCHANGE, 3353> head;
    uint8_t spare[3], result;
};

struct MSG_REQUEST_USE_HEROSKIN {
    Head<MSG_REQUEST_USE_HEROSKIN, 3354> head;
    uint32_t sequence;
    uint8_t tryOn, spare;
    uint16_t skinOrItem, mark, spare14;
};
static_assert(sizeof(MSG_REQUEST_USE_HEROSKIN) == 16);

// Lets the heroes of the family `mark` wear the skin `skinOrItem`; 0: they get their own look again. With
// `tryOn`, `skinOrItem` is an item, which is used up to borrow a skin.
void RequestUseHeroSkin(uint16_t skinOrItem, bool tryOn, uint16_t mark);

struct MSG_RESP_USE_HEROSKIN {
    Head<MSG_RESP_USE_HEROSKIN, 3355> head;
    uint8_t refused, failed;  // both 0: the request was granted
};

struct MSG_RESP_UPDATE_HEROIDVIASKIN {  // a hero's kind depends on the skin that he wears
    Head<MSG_RESP_UPDATE_HEROIDVIASKIN, 3357> head;
    uint8_t count, spare;
    struct {
        uint16_t hero, kind;
    } heroes[250];
};

void RequestHeroSkinUpgrade(uint16_t skin);  // raises the skin's level

struct MSG_RESP_NEW_HEROSKINUP {  // also sent for a new skin
    Head<MSG_RESP_NEW_HEROSKINUP, 2165> head;
    uint16_t skin;
    uint8_t result, level;  // `result` 0: the skin has this level now
};

struct MSG_RESP_NEW_HEROSKINUP_INFO {
    Head<MSG_RESP_NEW_HEROSKINUP_INFO, 2166> head;
    uint16_t count;
    uint16_t last;  // 1: the last part of the list; now the heroes get the bonuses
    int64_t spare8;
    int64_t userId;
    struct {
        uint16_t skin;
        uint8_t level, spare;
    } skins[250];
};
static_assert(sizeof(MSG_RESP_NEW_HEROSKINUP_INFO) == MaxMessage);

// --- Guardians. Each race (1 to 3) has one

void RequestProtectorActivate(uint8_t race);  // wakes all guardians, whichever race is passed

struct MSG_REQUEST_PROTECTOR_UPGRADE {
    Head<MSG_REQUEST_PROTECTOR_UPGRADE, 4204> head;
    uint32_t sequence;
    uint16_t race;
    uint8_t withSparks, spare;  // 1: sparks replace missing coins or dew
};
static_assert(sizeof(MSG_REQUEST_PROTECTOR_UPGRADE) == 12);

bool RequestProtectorUpgrade(uint16_t race, bool withSparks);

struct MSG_RESP_PROTECTOR_UPGRADE {  // 4203: answers the request to wake the guardians; 4205: to upgrade one
    Head<MSG_RESP_PROTECTOR_UPGRADE, 4203, 4205> head;
    uint8_t race;
    uint8_t result;  // 0: done
};

struct MSG_RESP_PROTECTORS_INFO {
    Head<MSG_RESP_PROTECTORS_INFO, 4201> head;
    uint16_t levels[3];  // by race; 0: not woken yet
    uint8_t absent[20];  // a bit for each mode in which there are no guardians
    uint8_t spare[38];
};
static_assert(sizeof(MSG_RESP_PROTECTORS_INFO) == 68);

struct MSG_REQUEST_PROTECTOR_LINEUP {
    Head<MSG_REQUEST_PROTECTOR_LINEUP, 4207> head;
    uint32_t sequence;
    int32_t state, heroes[16];  // `state`: the game state of the battle, such as `StateCampBoss`
};
static_assert(sizeof(MSG_REQUEST_PROTECTOR_LINEUP) == 76);

// Sends the line-up for a battle, at most 16 heroes. Call it before the request that begins the battle.
void RequestProtectorLineup(int32_t state, const std::vector<int32_t>& heroes);

// --- Relics

struct MSG_REQUEST_HALLOW_EQUIPBYHERO {
    Head<MSG_REQUEST_HALLOW_EQUIPBYHERO, 2908> head;
    uint32_t sequence;
    uint8_t values[3], spare;  // from the alert `AlertTakeRelic`, which no screen shows at present
};

struct MSG_RESP_EXTEND_HERO_INFOEX2 {  // which relics the heroes wear
    Head<MSG_RESP_EXTEND_HERO_INFOEX2, 1561> head;
    uint8_t spare4[4];
    int64_t userId;
    uint8_t count;
    struct {
        uint8_t hero, hallow, spare[10];
    } heroes[83];
};

// --- Heroes of a player who is visited or attacked

struct MSG_RESP_HEROEXTENDINFO2 {  // which relics they wear
    Head<MSG_RESP_HEROEXTENDINFO2, 1547> head;
    uint8_t spare[12];
    uint8_t count;
    struct {
        uint8_t hero, hallow, spare[10];
    } heroes[83];
};
static_assert(offsetof(MSG_RESP_HEROEXTENDINFO2, heroes) == 17);

struct MSG_RESP_CHOOSEPLAYERHEROINFO {  // the fate level of each family, with one of its kinds
    Head<MSG_RESP_CHOOSEPLAYERHEROINFO, 3622> head;
    uint8_t spare4;
    uint8_t count;
    uint8_t spare6[10];
    struct {
        uint8_t spare, fate;
        uint16_t kind, spare4;
    } heroes[168];
};
static_assert(offsetof(MSG_RESP_CHOOSEPLAYERHEROINFO, heroes) == 16);

struct MSG_RESP_CHOOSEPROTECTORSINFO {
    Head<MSG_RESP_CHOOSEPROTECTORSINFO, 4206> head;
    uint8_t spare[20];
    uint16_t levels[3];  // of his guardians, by race
};
