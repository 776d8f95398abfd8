// Messages about pets and their eggs.
#pragma once

#include <vector>

#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

// --- Pets

// All pets of a player.
struct MSG_RESP_PETINFO {
    Head<MSG_RESP_PETINFO, 3405> head;
    int16_t count;
    int16_t spare;
    int64_t userId;
    MSG_RESP_PETINFO_TEMP pets[50];
};
static_assert(sizeof(MSG_RESP_PETINFO) == 1016);

// The player has a new pet, or one of his pets has changed.
struct MSG_RESP_UPDATE_PETINFO {
    Head<MSG_RESP_UPDATE_PETINFO, 3406> head;
    MSG_RESP_PETINFO_TEMP pet;
};

struct MSG_REQUEST_PETUPGRADE {
    Head<MSG_REQUEST_PETUPGRADE, 3409> head;
    uint32_t sequence;
    uint16_t pet;
    uint8_t paid, spare;
};
static_assert(sizeof(MSG_REQUEST_PETUPGRADE) == 12);

struct MSG_RESP_PET_UPGRADE {
    Head<MSG_RESP_PET_UPGRADE, 3412> head;
    uint8_t result, spare[3];  // `result` 0: upgraded
    MSG_RESP_PETINFO_TEMP pet;
};

// Upgrades the pet for cards and dew. `paid`: sparks replace the missing dew.
void RequestPetUpGrade(uint16_t pet, bool paid = false);

struct MSG_REQUEST_PETSKILLUPGRADE {
    Head<MSG_REQUEST_PETSKILLUPGRADE, 3410> head;
    uint32_t sequence;
    uint32_t pet, count, heroes[5];
};
static_assert(sizeof(MSG_REQUEST_PETSKILLUPGRADE) == 36);

struct MSG_RESP_PET_SKILL_UPGRADE {
    Head<MSG_RESP_PET_SKILL_UPGRADE, 3411> head;
    uint32_t count;
    uint32_t heroes[5];        // the heroes who were used up
    uint8_t result, spare[3];  // `result` 0: the pet has learned from them
    MSG_RESP_PETINFO_TEMP pet;
};
static_assert(sizeof(MSG_RESP_PET_SKILL_UPGRADE) == 52);

// Improves the pet's skill. `heroes`, at most five, are used up.
void RequestPetSkillUpGrade(uint16_t pet, const std::vector<uint32_t>& heroes);

// The pet has learned from books.
struct MSG_RESP_UPGRADE_PETSKILLEXP {
    Head<MSG_RESP_UPGRADE_PETSKILLEXP, 3429> head;
    uint16_t pet, spare6;
    uint32_t skillExp;
};

struct MSG_REQUEST_PETPOSSESSIONHERO {
    Head<MSG_REQUEST_PETPOSSESSIONHERO, 3416> head;
    uint32_t sequence;
    uint32_t pet;
    uint8_t hero, spare[3];
};
static_assert(sizeof(MSG_REQUEST_PETPOSSESSIONHERO) == 16);

struct MSG_RESP_PET_POSSESSION_HERO {
    Head<MSG_RESP_PET_POSSESSION_HERO, 3417> head;
    uint8_t result;  // 0: the pet follows the hero
    uint8_t count;
    uint16_t spare;
    MSG_RESP_PETINFO_TEMP pets[50];  // the pets that now follow another hero than before, or no hero
};

// Lets the pet follow this hero; 0: it no longer follows any hero.
void RequestPetPossessionHero(uint16_t pet, uint8_t hero);

// --- Eggs. Their types are those of `E_PetEggTypeID`.

// The draws that are left, and the player's eggs that aren't in a nest. Screens use this record, too.
struct MSG_RESP_PET_GASHAPON_AND_EGG_INFO {
    Head<MSG_RESP_PET_GASHAPON_AND_EGG_INFO, 3401> head;
    uint32_t spare4;
    int64_t userId;      // 0: not loaded yet
    uint16_t draws;      // left today
    uint16_t tasks;      // finished tasks that gave draws
    uint32_t credits;    // sparks that the player has spent today
    uint32_t resetTime;  // seconds until there are new draws
    int16_t eggCount;
    struct Egg {
        uint16_t type, count;
    } eggs[5];
    uint8_t spare[6];
};
static_assert(sizeof(MSG_RESP_PET_GASHAPON_AND_EGG_INFO) == 56);

void RequestPetGashaponInfo();

// The player has more or fewer eggs of one type.
struct MSG_RESP_UPDATE_PETEGGINFO {
    Head<MSG_RESP_UPDATE_PETEGGINFO, 3404> head;
    MSG_RESP_PET_GASHAPON_AND_EGG_INFO::Egg egg;
};

struct MSG_RESP_PET_GASHAPON {
    Head<MSG_RESP_PET_GASHAPON, 3403> head;
    uint8_t result, count;  // `result` 0: an egg was drawn
    struct Egg {
        uint16_t type, spare;
        uint8_t flag, spare5;  // `flag` 0: this egg is shown behind the door
    } eggs[5];
};
static_assert(sizeof(MSG_RESP_PET_GASHAPON) == 36);

void RequestPetGashapon();  // draws an egg

struct MSG_REQUEST_PETOPENEGG {
    Head<MSG_REQUEST_PETOPENEGG, 3407> head;
    uint32_t sequence;
    int16_t slot;
    uint16_t type;
    uint8_t paid, spare[3];
};
static_assert(sizeof(MSG_REQUEST_PETOPENEGG) == 16);

struct MSG_RESP_PET_OPEN_EGG {
    Head<MSG_RESP_PET_OPEN_EGG, 3408> head;
    uint16_t type;
    uint8_t result, count;  // `result` 0: the egg was opened
    struct Pet {
        uint16_t id, count;
    } pets[250];
};

// Opens the egg in a nest, or with `NoHatchSlot` an egg of this type that isn't in a nest. `paid`: sparks
// replace the time until it has hatched. Returns false if the last request hasn't been answered yet.
constexpr int NoHatchSlot = -1;
bool RequestPetOpenEgg(int slot, int type, bool paid);

// --- The three nests. Their eggs hatch one after the other.

struct MSG_RESP_PET_EGG_HATCH_INFO {
    Head<MSG_RESP_PET_EGG_HATCH_INFO, 3415> head;
    uint8_t result;     // 0: valid
    uint8_t helpAsked;  // 1: the player has asked his guild to help with the egg that hatches now
    uint16_t slots[3];  // types of eggs; 0: empty
    uint32_t spare12;
    int16_t hatching;  // eggs before this slot are ready; an egg in it hatches now. -1: no eggs
    uint16_t spare18;
    uint32_t seconds;  // until the egg in the slot `hatching` has hatched
};
static_assert(sizeof(MSG_RESP_PET_EGG_HATCH_INFO) == 24);

void RequestPetEggHatchInfo();
void RequestPetEggHatch(int type);  // puts an egg of this type into a nest

// --- Members of a guild help each other's eggs to hatch sooner

// Informs the guild that a member needs help with an egg, and answers his own request.
#pragma pack(push, 1)
struct MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP {
    enum Result : uint8_t { GuildAsked = 0, NoEggHatches = 1, AskedAlready = 2 };
    Head<MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP, 3419> head;
    uint32_t spare4;
    int64_t userId;  // the player who receives this message
    int64_t asking;  // the member who needs help
    uint32_t spare24;
    uint8_t slot, type;  // the nest and the type of his egg
    uint8_t result;
    char name[32];  // the member's
    uint8_t spare63;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP) == 64);

void RequestPetEggPublishSpeedHelp();  // asks the guild for help

// A member's egg.
struct ConsortiaPetEggHelpInfo {
    int64_t userId;
    uint8_t slot;    // has to be sent with the help
    uint8_t type;    // 0: no egg
    uint8_t helps;   // how often members have helped
    uint8_t helped;  // 1: this player has already helped
    char name[32];
    uint32_t spare;
};
static_assert(sizeof(ConsortiaPetEggHelpInfo) == 48);

// Eggs for which members of the guild have requested help; a long list is sent in parts.
struct MSG_RESP_PET_EGG_SPEEDHELPINFO {
    Head<MSG_RESP_PET_EGG_SPEEDHELPINFO, 3425> head;
    uint8_t count;
    uint8_t last;  // 1: this was the last part
    uint16_t spare;
    ConsortiaPetEggHelpInfo eggs[20];
};

void RequestPetEggSpeedHelpInfo();

struct MSG_REQUEST_PETEGGSPEEDHELP {
    Head<MSG_REQUEST_PETEGGSPEEDHELP, 3420> head;
    uint32_t spare4;
    int64_t userId, member;
    uint32_t sequence;
    uint8_t slot, spare[3];
};
static_assert(sizeof(MSG_REQUEST_PETEGGSPEEDHELP) == 32);

// The result of the player's help.
struct MSG_RESP_PET_EGG_SELFHELPSPEED {
    Head<MSG_RESP_PET_EGG_SELFHELPSPEED, 3422> head;
    uint8_t spare4[12];
    uint8_t count, spare17[7];
    struct Egg {
        int64_t userId;
        uint8_t spare[2];
        uint8_t done;  // 1: the egg needs no more help
        uint8_t helps;
        uint32_t spare12;
    } eggs[62];
};
static_assert(offsetof(MSG_RESP_PET_EGG_SELFHELPSPEED, eggs) == 24);

// Helps with the egg in this nest of a member. With `EverybodysEggs` in place of the member, helps with all.
constexpr int64_t EverybodysEggs = -1;
void RequestPetEggSpeedHelp(int64_t member, uint8_t slot = 0);

// A member has helped the player's egg.
struct MSG_RESP_PET_EGG_HELPSPEED {
    Head<MSG_RESP_PET_EGG_HELPSPEED, 3423> head;
    uint8_t helps, spare[3];  // `helps`: how often members have helped
};
