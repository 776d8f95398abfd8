// Guides, numbered by their bits in the mask of finished guides that the server stores.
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
    SpellFirecracker,  // these three are no guides: the bit says that the player was told about the spell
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
    // Features declare later guides themselves, as GuideSteps.h explains, so that a new one doesn't recompile
    // all users of this file.
    Count = 63,   // the highest bit of the mask is its sign, and no guide has it
    None = 0xFF,  // captions and messages that are drawn like guides
};

constexpr int64_t guideBit(Guide guide) { return guide == Guide::None ? 0 : int64_t(1) << int(guide); }

// A guide. `StepManager` decides which guide runs.
class GuidePlay {
public:
    virtual ~GuidePlay() = default;
    virtual Guide guide() const = 0;
    virtual bool IsShow() const = 0;
    // Begins the guide if it is time for it, and returns whether it has begun. If there is nothing to teach,
    // marks the guide as finished.
    virtual bool CheckBegin() = 0;
    // Called after changes in the game: the current step may be done.
    virtual void CheckStep() = 0;
    virtual bool IsFinish() = 0;
    // Closes the guide before its end. Most guides start anew later; those that are shown only once count as
    // finished.
    virtual void Pause() = 0;
    // If the guide points at a window's close button, continues as after a tap on it.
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
