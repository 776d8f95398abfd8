// Types, kinds and ids of buildings.
#pragma once

#include "Classes/Data/Buildings.h"

enum class HouseType : uint8_t {
    Town = 0,
    Defence = 1,  // towers and walls
    Ornament = 2,
    Wild = 3,  // plants and rocks, which a builder can remove
    Trap = 4,  // mousetraps and Carved Posts
    Tent = 6,  // of a pedlar
};

// The kind of a building: type * 100 + subtype. Monsters and guilds have buildings of the same kinds with
// other ids. In a guild's domain `CallingBell` is the house of the guild's heroes, and `LuggageRoom` the
// shop.
enum class HouseKind : uint16_t {
    GreatLamp = 1,
    CallingBell = 2,
    DrillYard = 3,
    PennyMill = 4,
    DewPress = 5,
    CoinCellar = 6,
    DewCistern = 7,
    ContestGreen = 8,
    SpellKitchen = 9,
    HeroPorch = 10,
    DrillSchool = 11,
    ClubHouse = 13,
    LuggageRoom = 14,
    EggLoft = 15,
    // Only guilds' domains have these four.
    ClubHall = 16,
    TinkerRoom = 17,
    GameRoom = 18,
    ChestHouse = 19,

    Smithy = 20,
    FolkMoot = 21,
    SlingerTower = 101,
    BoltTower = 102,
    SoupTower = 103,
    HedgeWall = 104,
    ChimeTower = 105,
    Mousetrap = 401,
    CarvedPost = 406,
};

// The ids of buildings in a player's town: assets/tables/buildings.xml.
namespace Houses {
enum : uint16_t {
    GreatLamp = 1,
    CallingBell = 2,
    DrillYard = 3,
    PennyMill = 4,
    DewPress = 5,
    CoinCellar = 6,
    DewCistern = 7,
    SlingerTower = 8,
    BoltTower = 9,
    SoupTower = 10,
    ContestGreen = 11,
    SpellKitchen = 12,
    HeroPorch = 15,
    DrillSchool = 16,
    ChimeTower = 18,
    HedgeWall = 20,
    ClubHouse = 21,
    LuggageRoom = 25,
    Mousetrap = 51,
    CarvedPost = 76,
    EggLoft = 77,
    Smithy = 78,
    FolkMoot = 80,
};
}

// The ids of buildings in a guild's domain: assets/tables/guild.xml, where they count from 1.
namespace ClubHouses {
enum : uint16_t {
    ClubHall = 221,
    TinkerRoom = 222,
    GuidesParlour = 223,
    ChestHouse = 224,
    Flagpole = 225,
    ClubPorch = 226,
    ClubHedge = 227,
    GameRoom = 228,
    ClubShop = 229,
    ClubTower = 230,
};
}

inline HouseType typeOf(const T_BuildInfo& row) { return HouseType(row.Type); }
inline HouseKind kindOf(const T_BuildInfo& row) { return HouseKind(row.Type * 100 + row.SubType); }

// The mark of the set of skins (`T_BuildSkinTypeInfo::TypeMark`) that buildings have from the beginning.
constexpr uint8_t PlainLook = 1;
// Returns the level of the picture for a building of `level` with a skin of this set: each set has a hundred
// levels of its own.
constexpr int pictureLevel(int level, uint8_t mark) { return level + (mark - PlainLook) * 100; }

// Whether buildings of this type take part in battles. Others are only shown.
constexpr bool takesPart(HouseType house) {
    return house == HouseType::Town || house == HouseType::Defence || house == HouseType::Trap;
}
// Whether the soldiers or the hero in this building leave it when an enemy is near.
constexpr bool raisesAlarm(HouseKind house) {
    return house == HouseKind::DrillYard || house == HouseKind::HeroPorch;
}
// Returns the kind of bonuses that a crew gives to this tower, or -1 if the building has no crew.
constexpr int towerKind(HouseKind house) {
    switch (house) {
        case HouseKind::BoltTower: return 0;
        case HouseKind::ChimeTower: return 1;
        case HouseKind::SoupTower: return 2;
        default: return -1;
    }
}
