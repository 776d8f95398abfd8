// Messages about heroes: recruiting, growth, talents, posts and skins.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

// --- New heroes
enum E_HeroRecruit { RecruitCredits = 0, RecruitHonor = 1, RecruitFree = 2 };
enum E_HeroDraw { DrawLimited = 0, DrawLottery = 2 };

void RequestHeroInfo();

struct MSG_REQUEST_CREATEHERO {
    Head<MSG_REQUEST_CREATEHERO, 1502, 1538> head;
    uint32_t sequence;
    uint32_t kind;
    uint8_t count, spare[3];
};
static_assert(sizeof(MSG_REQUEST_CREATEHERO) == 16);

bool RequestCreateHero(E_HeroRecruit kind, uint8_t count);
// Recruits heroes as `RequestCreateHero` does, but they are put into the bag as items.
bool RequestCreateHeroEx(E_HeroRecruit kind, uint8_t count);
// Buy a hero for keepsakes. `RequestExchangeHeroChipEx` puts him into the bag as an item.
void RequestExchangeHeroChip(uint16_t kind);
void RequestExchangeHeroChipEx(uint16_t kind);

struct MSG_REQUEST_BATCHEXCHANGEHEROCHIP {
    Head<MSG_REQUEST_BATCHEXCHANGEHEROCHIP, 1548> head;
    uint32_t sequence;
    uint32_t asItems;
    int32_t kind, count;
};
static_assert(sizeof(MSG_REQUEST_BATCHEXCHANGEHEROCHIP) == 20);

void RequestBatchExchangeHeroChip(bool asItems, uint16_t kind, int32_t count);
void RequestHeroManualExchange(uint16_t kind);  // swaps pieces from the manual for this hero's keepsake
void RequestHeroACInfo();
// Draws from one of the two offers in RecruitRecords.h.
bool RequestHeroACGet(E_HeroDraw draw, bool asItems);

// --- Growth

struct MSG_REQUEST_UPGRADEHERO {
    Head<MSG_REQUEST_UPGRADEHERO, 1506> head;
    uint32_t sequence;
    uint32_t hero, count, materials[5];
};
static_assert(sizeof(MSG_REQUEST_UPGRADEHERO) == 36);

// `materials` are at most five other heroes, who are used up.
void RequestUpgradeHero(uint32_t hero, const std::vector<uint32_t>& materials);
// If the request is sent, also notifies `StarRequested`.
void RequestUpgradeHeroStar(uint32_t hero);
struct HeroAwakeMaterials {
    uint8_t chips = 0;  // how many heroes are replaced by keepsakes
    std::vector<uint8_t> heroes;
    ItemInfo item;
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
bool RequestHeroTopLvUpgrade(uint32_t hero);
void RequestUseConsumeItem(uint32_t hero, const std::vector<ItemInfo>& items);  // not used

// --- Talents
enum E_TalentRefresh { TalentPaid = 0, TalentKeep = 1, TalentFree = 2 };

struct MSG_REQUEST_REFRESHHEROTALENT {
    Head<MSG_REQUEST_REFRESHHEROTALENT, 1520> head;
    uint32_t sequence;
    uint32_t kind, hero;
};
static_assert(sizeof(MSG_REQUEST_REFRESHHEROTALENT) == 16);

bool RequestRefreshHeroTalent(uint32_t hero, E_TalentRefresh kind);
bool RequestUpgradeHeroTalent(uint8_t hero);
enum E_TalentSkill { TalentOpenSecond = 0, TalentExchange = 1 };

struct MSG_REQUEST_ACTIVATE_TALENT {
    Head<MSG_REQUEST_ACTIVATE_TALENT, 1557> head;
    uint32_t sequence;
    uint32_t hero, kind;
};
static_assert(sizeof(MSG_REQUEST_ACTIVATE_TALENT) == 16);

bool RequestActiveTalentSkill(uint32_t hero, E_TalentSkill kind);

// --- Recovery and posts
void RequestReviveHero(uint32_t hero);

struct MSG_REQUEST_BUILDINGBINDHERO {
    Head<MSG_REQUEST_BUILDINGBINDHERO, 1335> head;
    uint32_t sequence;
    uint16_t building, spare;
    uint8_t count, heroes[3];
};
static_assert(sizeof(MSG_REQUEST_BUILDINGBINDHERO) == 16);

// `heroes` are at most three.
void RequestBuildingBindHero(uint16_t building, const std::vector<uint8_t>& heroes);

// --- Skins and guardians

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
void RequestHeroSkinUpgrade(uint16_t skin);
void RequestProtectorActivate(uint8_t camp);

struct MSG_REQUEST_PROTECTOR_UPGRADE {
    Head<MSG_REQUEST_PROTECTOR_UPGRADE, 4204> head;
    uint32_t sequence;
    uint16_t camp;
    uint8_t withSparks, spare;  // 1: sparks replace missing coins or dew
};
static_assert(sizeof(MSG_REQUEST_PROTECTOR_UPGRADE) == 12);

bool RequestProtectorUpgrade(uint16_t camp, bool withSparks);

struct MSG_REQUEST_PROTECTOR_LINEUP {
    Head<MSG_REQUEST_PROTECTOR_LINEUP, 4207> head;
    uint32_t sequence;
    int32_t camp, heroes[16];  // `camp`: the battle's game state, such as `StateCampBoss`
};
static_assert(sizeof(MSG_REQUEST_PROTECTOR_LINEUP) == 76);

// Sends the line-up for a battle.
void RequestProtectorLineup(int32_t camp, const std::vector<int32_t>& heroes);

struct MSG_RESP_HEROSKIN_EXCHANGE {
    enum Result : uint8_t { Bought = 0, TooPoor = 1 };
    Head<MSG_RESP_HEROSKIN_EXCHANGE, 3353> head;
    uint8_t spare[3], result;
};

struct MSG_RESP_NEW_HEROSKINUP {
    Head<MSG_RESP_NEW_HEROSKINUP, 2165> head;
    uint16_t skin;
    uint8_t result, level;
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

struct MSG_RESP_PROTECTORS_INFO {
    Head<MSG_RESP_PROTECTORS_INFO, 4201> head;
    uint16_t levels[3];
    uint8_t absent[20];  // a bit for each mode in which there are no guardians
    uint8_t spare[38];
};
static_assert(sizeof(MSG_RESP_PROTECTORS_INFO) == 68);

struct MSG_RESP_PROTECTOR_UPGRADE {  // 4203: answers the request to wake the guardians; 4205: to upgrade one
    Head<MSG_RESP_PROTECTOR_UPGRADE, 4203, 4205> head;
    uint8_t race;
    uint8_t result;
};

struct MSG_RESP_HEROSKIN_INFO {
    Head<MSG_RESP_HEROSKIN_INFO, 3351> head;
    int16_t count;
    uint8_t spare[18];
    MSG_RESP_HEROSKIN_TEMP skins[125];
};

struct MSG_RESP_UPDATE_HEROSKIN {
    enum Action : uint8_t { Added = 0, Lost = 2 };
    Head<MSG_RESP_UPDATE_HEROSKIN, 3356> head;
    uint8_t action, count;
    uint16_t spare;
    MSG_RESP_HEROSKIN_TEMP skins[127];
};

struct MSG_RESP_UPGRADE_HEROEXP {
    Head<MSG_RESP_UPGRADE_HEROEXP, 2503> head;
    uint32_t hero, exp, peakExp;
};

struct MSG_RESP_UPGRADE_HEROSKILLEXP {
    Head<MSG_RESP_UPGRADE_HEROSKILLEXP, 2507> head;
    uint32_t hero, exp;
};

struct MSG_RESP_MOSTERAWARDHEROEXP {
    Head<MSG_RESP_MOSTERAWARDHEROEXP, 1522> head;
    int32_t count;
    struct {
        uint32_t hero, exp, peakExp;
    } heroes[84];
};

struct MSG_RESP_UPGRADEHEROSTAR {
    Head<MSG_RESP_UPGRADEHEROSTAR, 1509> head;
    uint32_t hero;
    uint16_t kind, spare;
    uint32_t count, materials[252];
};

struct MSG_RESP_HERO_AWAKE {
    Head<MSG_RESP_HERO_AWAKE, 1545> head;
    uint8_t result, hero, spare, count, materials[255];
};

struct MSG_RESP_REFRESHHEROTALENT2 {
    // The first three have the numbers of `E_TalentRefresh`.
    enum Result : uint32_t { Offered = 0, Kept = 1, OfferedFree = 2, Refused = 3 };
    Head<MSG_RESP_REFRESHHEROTALENT2, 1521> head;
    uint32_t result, hero;
    uint16_t talent;
    uint8_t flag, spare;  // `flag`: with `OfferedFree`, not 0 means that it was refused
    int32_t nextFree;     // with `OfferedFree`: seconds until the next free talent
};

struct MSG_RESP_HERO_TALENT_LEVEL_UP {
    enum Result : uint8_t { Learned = 0, TooPoor = 3 };
    Head<MSG_RESP_HERO_TALENT_LEVEL_UP, 1543> head;
    uint8_t result, hero;
    uint16_t talent;
};

#pragma pack(push, 1)
struct MSG_RESP_ACTIVATE_TALENT2 {
    enum Result : uint8_t { Done = 0, Refused = 1 };
    Head<MSG_RESP_ACTIVATE_TALENT2, 1558> head;
    uint32_t hero;
    uint16_t talent, talent2;
    uint8_t kind, result;
};

struct MSG_RESP_ADDHEROGRID {
    Head<MSG_RESP_ADDHEROGRID, 1513> head;
    uint8_t places;
};
#pragma pack(pop)

struct MSG_RESP_HEROMANUAL_EXCHANGE {
    // `NoRoom`: the bag has no room for the hero's keepsake. The sample server sends it if the player has too
    // few pieces.
    enum Result : uint8_t { Done = 0, NoRoom = 1, TooManyHeroes = 2 };
    Head<MSG_RESP_HEROMANUAL_EXCHANGE, 1555> head;
    uint8_t result;
};

struct MSG_RESP_USE_HEROSKIN {
    Head<MSG_RESP_USE_HEROSKIN, 3355> head;
    uint8_t refused, failed;  // both 0: the request was granted
};

struct MSG_RESP_UPDATE_HEROIDVIASKIN {
    Head<MSG_RESP_UPDATE_HEROIDVIASKIN, 3357> head;
    uint8_t count, spare;
    struct {
        uint16_t hero, kind;
    } heroes[250];
};

struct MSG_RESP_EXCHANGEHEROCHIP {
    Head<MSG_RESP_EXCHANGEHEROCHIP, 1511> head;
    uint32_t id, kind;
    uint16_t talent;
};

struct MSG_RESP_TAKEHERO {
    Head<MSG_RESP_TAKEHERO, 1517> head;
    uint32_t kind;
    uint16_t talent, spare;
    uint32_t id;
};

struct MSG_REQUEST_SETHEROBASE {
    Head<MSG_REQUEST_SETHEROBASE, 1504> head;
    uint32_t sequence;
    int32_t building, hero;
};

struct MSG_REQUEST_SETHEROTOTEMBASE {
    Head<MSG_REQUEST_SETHEROTOTEMBASE, 1550> head;
    uint32_t sequence;
    int32_t building, hero;
    uint8_t slot, spare[3];
};

struct MSG_RESP_SETHEROBASE {  // 1505: for hero porches; 1551: for carved posts
    Head<MSG_RESP_SETHEROBASE, 1505, 1551> head;
    int32_t building, hero;
};

struct MSG_RESP_RELIVEHERO {
    Head<MSG_RESP_RELIVEHERO, 1519> head;
    uint32_t hero;
};

struct MSG_RESP_HERO_AUTORELIVE {
    // `Over`: the loading screen can close.
    enum Result : uint8_t { Revived = 0, Over = 1 };
    Head<MSG_RESP_HERO_AUTORELIVE, 1067> head;
    uint16_t spare;
    uint8_t result, count;
    uint16_t heroes[255];
};

struct MSG_REQUEST_HALLOW_EQUIPBYHERO {
    Head<MSG_REQUEST_HALLOW_EQUIPBYHERO, 2908> head;
    uint32_t sequence;
    uint8_t values[3], spare;  // from the alert `AlertTakeRelic`, which no screen shows at present
};

struct MSG_RESP_EXTEND_HERO_INFOEX2 {
    Head<MSG_RESP_EXTEND_HERO_INFOEX2, 1561> head;
    uint8_t spare4[4];
    int64_t userId;
    uint8_t count;
    struct {
        uint8_t hero, hallow, spare[10];
    } heroes[83];
};

struct MSG_RESP_HEROEXTENDINFO2 {
    Head<MSG_RESP_HEROEXTENDINFO2, 1547> head;
    uint8_t spare[12];
    uint8_t count;
    struct {
        uint8_t hero, hallow, spare[10];
    } heroes[83];
};
static_assert(offsetof(MSG_RESP_HEROEXTENDINFO2, heroes) == 17);

struct MSG_RESP_CHOOSEPLAYERHEROINFO {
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
    uint16_t levels[3];
};

struct HeroChips {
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
