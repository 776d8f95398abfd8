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

// `Building…`: the guides that lead to a new building.
enum class Guide : uint8_t {
    Training,
    Magic,       // no such guide exists
    HeroAltar,   // builds the Calling Bell, and shows how it summons a hero
    HeroSite,    // upgrades the Great Lamp, and builds a Hero Porch
    DungenSub,   // leads to the first dungeon
    CampActive,  // wakes a guardian at the Folk Moot
    BuildingConsortia,
    MyConsortia,
    ConsortiaBuff,
    ConsortiaBoss,
    RewardTask,  // the Notice Board
    CampDungeon,
    BuildingCamp,
    HeroClip,          // swapping keepsakes for heroes
    Battle,            // shows nothing: finished when the player enters a dungeon after `DungenSub`
    SpellFirecracker,  // these three are no guides: the bit says that the player was told about the spell
    SpellHail,
    SpellKettle,
    MainTask,
    DefensiveBattle,  // the nights on the hedge
    HeroDevour,       // lessons from another hero
    HeroTower,        // heroes who live in towers
    TowerEvolution,
    BuildingPet,
    SoulArms,
    SevenDay,
    HeroFate,
    Goblin,    // the Pedlar
    MultiPve,  // battles of two players as a team
    Festival,
    Cartoon,  // the story at the beginning
    FirstBattle,
    FirstBattleEnd,  // leads back to the town
    Barracks,
    Name,  // asks for the player's name
    PetEgg,
    Pet,
    JoinConsortia,
    ConsortiaActivity,
    Nobility,
    Racing,
    TeamDungeon,
    HeroBattle,  // heroes who invade the town
    WorldBoss,
    League,
    HeroChampionship,
    Best3Start,
    Best3Team,
    Best3,
    SandTable,
    HeroPosy,  // verses
    BuildingTotem,
    HeroTotem,
    HeroPromotion,  // a hero's next star
    HeroAwake,
    HeroTopLevel,  // peak levels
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
    // Whether the next guide may begin: this one has closed, or it is only a caption.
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

// The name of the guide's screen, or an empty text for values that aren't guides.
std::string screenName(Guide guide);
// Both return null if the guide doesn't exist. IGuideFrame.cpp defines them, since guides are screens.
GuidePlay* find(Guide guide);
IGuideFrame* get(Guide guide);  // the same guide, with the functions of its screen

}  // namespace Guides
