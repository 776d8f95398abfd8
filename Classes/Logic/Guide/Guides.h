// The guides that each player sees once, by their bit in the mask that the server stores.
//
// When a feature is installed, it adds the screen of its guide by name, like any other:
//     Screens::add("GuideFrameBarracks", [] { return GuideFrameBarracks::Instance(); });
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Building;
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
    SpellFirecracker,  // these three have no screen: the bit says that the spell's notice was shown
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
    // Later guides are named by their features in GuideSteps.h, so that a new one doesn't recompile all users
    // of this file.
    Count = 63,   // as many as the mask has bits
    None = 0xFF,  // help screens
};

constexpr int64_t guideBit(Guide guide) { return guide == Guide::None ? 0 : int64_t(1) << int(guide); }

// A guide. `StepManager` decides which guide runs.
class GuidePlay {
public:
    virtual ~GuidePlay() = default;
    virtual Guide guide() const = 0;
    virtual bool IsShow() const = 0;
    // Begins the guide if its time has come, and returns whether it has. Finishes it if there is nothing to
    // teach.
    virtual bool CheckBegin() = 0;
    // Called after changes in the game: the current step may be done.
    virtual void CheckStep() = 0;
    virtual bool IsFinish() = 0;
    // Closes the guide. It starts again from the beginning later.
    virtual void Pause() = 0;
    // If the guide points at a window's close button, closes the window as a tap would.
    virtual void tapCloseButton() {}
    // Sets the building that the guide is about, if there are several of its kind.
    virtual void SetBuilding(Building*) {}
};

namespace Guides {

std::string screenName(Guide guide);
// Null if the guide doesn't exist.
GuidePlay* find(Guide guide);
IGuideFrame* get(Guide guide);  // the same guide, with the functions of its screen

}  // namespace Guides
