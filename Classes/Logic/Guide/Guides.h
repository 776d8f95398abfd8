// The guides that lead a player through something once, by their bit in the mask that the server keeps.
//
// The screen of each is added by its name from its feature's front door, like any other:
//     Screens::add("GuideFrameBarracks", [] { return GuideFrameBarracks::Instance(); });
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class IGuideFrame;

enum class Guide : uint8_t {
    Training,
    Magic,
    HeroAltar,
    HeroSite,
    DungenSub,
    CampActive,
    BuildingConsortia,
    MyConsortia,
    ConsortiaBuff,
    ConsortiaBoss,
    RewardTask,
    CampDungeon,
    BuildingCamp,
    HeroClip,
    Battle,
    SpellFirecracker,  // these three have no screen: the spell's unlock notice was shown
    SpellHail,
    SpellKettle,
    MainTask,
    DefensiveBattle,
    HeroDevour,
    HeroTower,
    TowerEvolution,
    BuildingPet,
    SoulArms,
    SevenDay,
    HeroFate,
    Goblin,
    MultiPve,
    Festival,
    Cartoon,
    FirstBattle,
    FirstBattleEnd,
    Barracks,
    Name,
    PetEgg,
    Pet,
    JoinConsortia,
    ConsortiaActivity,
    Nobility,
    Racing,
    TeamDungeon,
    HeroBattle,
    WorldBoss,
    League,
    HeroChampionship,
    Best3Start,
    Best3Team,
    Best3,
    SandTable,
    HeroPosy,
    BuildingTotem,
    HeroTotem,
    HeroPromotion,
    HeroAwake,
    HeroTopLevel,
    Count,
    None = 0xFF,  // help screens
};

constexpr int64_t guideBit(Guide guide) { return guide == Guide::None ? 0 : int64_t(1) << int(guide); }

namespace Guides {

std::string screenName(Guide guide);
// Null for a guide that nobody has built yet.
IGuideFrame* get(Guide guide);

}  // namespace Guides
