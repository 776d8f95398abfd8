// The heroes, soldiers and spells that the code, the sample servers or the tests name, by their ids in
// assets/tables/heroes.xml, soldiers.xml and spells.xml. Each further star raises a hero's id by 1.
#pragma once

#include <cstdint>

enum E_HeroKind : uint16_t {
    OldBodkin = 201,
    MartaRye = 211,
    FennRushlight = 241,
    Burl = 311,
    SomebodyElse = 441,
    WispCaraway = 481,
    GrannyThistle = 491,
    StrawFellow = 503,  // he and the next one only teach: they can't fight
    GildedFellow = 504,
    TheMayor = 521,
    TamParcel = 731,
    AuntSixpence = 1081,
    SoupGrumble = 571,
    SockGrumble = 572,
    SofaGrumble = 573,
    CupGrumble = 1201,
    ButtonGrumble = 1211,
};
constexpr uint16_t SmallGrumbles[] = {CupGrumble, ButtonGrumble},
                   LargeGrumbles[] = {SoupGrumble, SockGrumble, SofaGrumble};

enum E_SoldierKind : uint8_t { Panhead = 1, Pebbler = 2, RamTeam = 3, BigLadle = 5 };

enum E_SpellKind : uint16_t { Firecracker = 3, HailOfPeas = 6, RunawayKettle = 8 };
