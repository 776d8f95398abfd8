// What the tables say of an item: what it is for, and how it is shown.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_HeroInfo;
struct T_ItemInfo;

// Items that rules of their own know.
enum E_Item : uint16_t {
    Hourglass5 = 16,  // takes 5 minutes off a work
    Hourglass15 = 17,
    Hourglass60 = 18,
    TrailSnack = 25,
    Megaphone = 34,
    ChampionshipTicket = 41,
    NamePlate = 44,
    ClubTicket = 50,
    TalentTea = 51,
    SweepTicket = 52,
    DoneStamp = 53,
    NewTaskSlip = 54,
    HeroPlaceItem = 55,
    DefenceTicket = 56,
    HeroBattleTicket = 57,
    StaminaItem = 86,
    StrongTea = 91,
    Best3Ticket = 92,
    BagOfCoins = 101,
    BagOfDew = 102,
    SurpriseParcel = 280,
    HerosTrunk = 302,
    MarketBasket = 303,
    FairTicket = 2028,
    OldPolish = 2029,
    FinePolish = 2201,
    ChestTicket = 2216,
    DoubleStamp = 2217,
    LeagueEraser = 2232,
    CallingCard = 2234,
};

// T_ItemInfo::ItemType, as far as rules ask for it.
enum E_ItemKind : int32_t {
    LevelBookKind = 0,
    SkillBookKind = 1,
    KeepsakesKind = 2,
    SparksKind = 7,
    HourglassKind = 16,  // takes time off a work
    FirstSkinKind = 17,
    LastSkinKind = 19,
    UnchartedStaminaKind = 25,
    NamePlateKind = 44,
    MorePlacesKind = 55,  // for heroes
    HeroSkinKind = 59,
    SandTableExpKind = 62,
    SandTableStaminaKind = 63,
    TalentKind = 71,
    PolishKind = 73,
    FestivalKind = 80,
    DoubleStampKind = 81,
    HeroKind = 101,  // calls a hero
    PetParcelKind = 108,
    PetEggKind = 1001,
};

// T_ItemInfo::GroupType.
enum E_ItemGroup : uint8_t {
    ThingGroup = 0,
    PetGroup = 1,
    ParcelGroup = 2,
    InscriptionGroup = 3,
    KeepsakeGroup = 4,
    RuneGroup = 5
};

enum enumITEM_LOGICTYPE {
    LogicThing = 10,
    LogicParcel = 11,
    LogicInscription = 12,
    LogicKeepsake = 13,
    LogicRune = 14,
    LogicOther = 15,
};
enumITEM_LOGICTYPE GetItemLogicType(uint16_t id);

bool IsPetItem(uint16_t id);
bool IsPetGift(uint16_t id);
bool CheckItemHaveHero(uint16_t id);  // gives a hero

// 0: things of kind 0; 1: those of kind 1, and all keepsakes.
void GetDBItemsByType(int kind, std::vector<const T_ItemInfo*>& items);

std::string GetItemDesc(uint16_t id, int count);
std::string GetSTypeIconRes(uint8_t sort);

// Items that stand for a hero. 0 or null: there is none.
uint16_t GetHeroPropMatchItemID(int hero);
const T_HeroInfo* GetItemMatchHeroDBInfo(uint16_t item);
