// The guides that lead a player through something once, by their bit in the mask that the server keeps.
//
// The screen of each is added by its name from its feature's front door, like any other:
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
    // What comes after these is named by its feature, so that nobody else is compiled again: GuideSteps.h.
    Count = 63,   // as many as the mask has bits
    None = 0xFF,  // help screens
};

constexpr int64_t guideBit(Guide guide) { return guide == Guide::None ? 0 : int64_t(1) << int(guide); }

// A guide for whoever decides which one runs.
class GuidePlay {
public:
    virtual ~GuidePlay() = default;
    virtual Guide guide() const = 0;
    virtual bool IsShow() const = 0;
    // Whether it has begun. Finishes it when there is nothing to teach.
    virtual bool CheckBegin() = 0;
    // The game has moved on: perhaps that was the next step.
    virtual void CheckStep() = 0;
    virtual bool IsFinish() = 0;
    // Off the screen; it begins anew another time.
    virtual void Pause() = 0;
    // As if he had tapped the cross that it points at; nothing when it doesn't.
    virtual void tapCloseButton() {}
    // For guides about one of several buildings.
    virtual void SetBuilding(Building*) {}
};

namespace Guides {

std::string screenName(Guide guide);
// Null for a guide that nobody has built yet.
GuidePlay* find(Guide guide);
IGuideFrame* get(Guide guide);  // the same as a screen

}  // namespace Guides
