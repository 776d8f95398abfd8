// Kinds of items: what they are for, and how they are shown.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_HeroInfo;
struct T_ItemInfo;

// Items that the code, the sample servers or the tests name. The tables of items are written in items.xml,
// gear.xml and heroes.xml of assets/tables.
enum E_Item : uint16_t {
    Hourglass5 = 16,  // shortens a building's work by 5 minutes
    Hourglass15 = 17,
    Hourglass60 = 18,
    TrailSnack = 25,
    Megaphone = 34,
    PinkPaintPot = 37,
    TealPaintPot = 38,
    ChampionshipTicket = 41,
    WishingPenny = 42,
    NamePlate = 44,
    TrickTicket = 45,
    FriendsTicket = 46,
    GrumbleTicket = 47,
    ContestTicket = 49,
    ClubTicket = 50,
    TalentTea = 51,
    SweepTicket = 52,
    DoneStamp = 53,
    NewTaskSlip = 54,
    HeroPlaceItem = 55,
    DefenceTicket = 56,
    HeroBattleTicket = 57,
    TeamTicket = 67,
    CopperKey = 71,
    SilverKey = 72,
    GoldKey = 73,
    FairToken = 80,
    StaminaItem = 86,
    TeamDefenceTicket = 87,
    StrongTea = 91,
    Best3Ticket = 92,
    BagOfCoins = 101,
    BagOfDew = 102,
    RibbonRoll = 103,
    KeepsakePouch = 104,
    ThankYouNotes = 105,
    BlueInkwell = 107,
    RedInkwell = 108,
    OldRecipe = 201,
    ThumbedBook = 202,
    MorningBell = 203,
    FamilyCrest = 204,
    LoosePage = 205,
    OldPhotograph = 206,
    BoltOfCloth = 207,
    SurpriseParcel = 280,
    WelcomeBasket = 301,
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

// Inscriptions with ids up to this one are lines of verses, higher ids are runes.
constexpr uint16_t LastLine = 4000;

// Values of T_ItemInfo::ItemType. Shortcuts.cpp names more, for items whose button opens a screen.
enum E_ItemKind : int32_t {
    LevelBookKind = 0,
    SkillBookKind = 1,
    // From here to `RedInkKind`: items that are turned into one of the player's resources.
    KeepsakesKind = 2,
    RibbonsKind = 3,
    CoinsKind = 4,
    DewKind = 5,
    ThanksKind = 6,
    SparksKind = 7,
    ReceiptsKind = 8,
    BlueInkKind = 60,
    RedInkKind = 61,

    HourglassKind = 16,  // shortens a building's work
    FirstSkinKind = 17,
    LastSkinKind = 19,
    UnchartedStaminaKind = 25,
    NamePlateKind = 44,
    MorePlacesKind = 55,  // gives room for more heroes
    HeroSkinKind = 59,
    SandTableExpKind = 62,
    SandTableStaminaKind = 63,
    TalentKind = 71,
    PolishKind = 73,
    FestivalKind = 80,
    DoubleStampKind = 81,
    HeroKind = 101,  // gives a hero
    PetParcelKind = 108,
    PetEggKind = 1001,

    // The tables have no items of these kinds. The player could use several such items at once.
    QuietKind = 28,  // no message follows the use
    CountedKind = 77,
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

// What an item counts as where screens treat groups differently: `GroupType`, but pet eggs are things and pet
// parcels are parcels. The tabs of the bag have the same order.
enum enumITEM_LOGICTYPE {
    LogicThing = 10,
    LogicParcel = 11,
    LogicInscription = 12,
    LogicKeepsake = 13,
    LogicRune = 14,
    LogicOther = 15,
};
enumITEM_LOGICTYPE GetItemLogicType(uint16_t id);

bool IsPetItem(uint16_t id);          // of the group `PetGroup`
bool IsPetGift(uint16_t id);          // a pet item that isn't an egg, such as a parcel with a pet
bool CheckItemHaveHero(uint16_t id);  // whether the item itself turns into a hero

// Items that teach heroes and pets: for levels `LevelBookKind`, for skills `SkillBookKind` and all
// keepsakes.
enum E_Lesson { LevelLessons = 0, SkillLessons = 1 };
void GetDBItemsByType(E_Lesson lesson, std::vector<const T_ItemInfo*>& items);

// Returns the item's description, with `count` times its `Data` in place of %d.
std::string GetItemDesc(uint16_t id, int count);
// Returns the picture for `T_ItemInfo::SType`; empty for 0.
std::string GetSTypeIconRes(uint8_t shelf);

// Return the item that stands for a hero (0 if there is none), and the hero for whom an item stands (or
// null).
uint16_t GetHeroPropMatchItemID(int hero);
const T_HeroInfo* GetItemMatchHeroDBInfo(uint16_t item);
