// The heroes, soldiers and spells that the code, the sample servers or the tests name, by their ids in
// assets/tables/heroes.xml, soldiers.xml and spells.xml. Each further star raises a hero's id by 1.
#pragma once

#include <cstdint>

enum E_HeroKind : uint16_t {
    OldBodkin = 201,
    MartaRye = 211,
    FennRushlight = 241,
    Burl = 311,
    SomebodyElse = 441,  // replaces heroes that this edition doesn't have
    WispCaraway = 481,
    GrannyThistle = 491,
    StrawFellow = 503,   // only teaches, and can't fight
    GildedFellow = 504,  // only teaches, and can't fight
    TheMayor = 521,
    TamParcel = 731,
    AuntSixpence = 1081,
    // Grumbles. They gain no stars, so each kind has a single id.
    SoupGrumble = 571,
    SockGrumble = 572,
    SofaGrumble = 573,
    CupGrumble = 1201,
    ButtonGrumble = 1211,
};
constexpr uint16_t SmallGrumbles[] = {CupGrumble, ButtonGrumble},
                   LargeGrumbles[] = {SoupGrumble, SockGrumble, SofaGrumble};

enum E_SoldierKind : uint8_t { Panhead = 1, Pebbler = 2, RamTeam = 3, BigLadle = 5 };

enum E_SpellKind : uint16_t {
    HotPepper = 1,
    WarmSoup = 2,
    Firecracker = 3,
    Tailwind = 4,
    HailOfPeas = 6,
    RunawayKettle = 8,
};
