// Building blocks for the steps of guides: what they point at, what they do, and texts. Targets are found by
// name or id when their step begins, since buildings are removed, lists rebuilt and screens closed.
#pragma once

#include <climits>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/IGuideFrame.h"

class INode;

namespace guide {

// --- What to point at
// A control of a screen that is shown: control("GameFrame", "AttackCanvas.AttackImg").
GuideTarget control(std::string screen, std::string path);
// A control inside a row of a list: in the first row where it is visible and has the tag. The list scrolls to
// it. Several paths, separated by '|', are tried in turn.
constexpr int AnyTag = INT_MIN;
GuideTarget row(std::string screen, std::string list, std::string control, int tag = AnyTag);
GuideTarget row(std::string screen, std::string list, std::string control,
                std::function<bool(int tag)> isWanted);
// A building of the town by its kind; if there are several, that with the highest level. The camera moves
// there.
GuideTarget building(uint16_t kind);
GuideTarget shopButton();  // the town's button that opens the shop
// `shelfWith`: the shop's shelf on which `building` is offered. `cardOf`: the building's card there.
GuideTarget shelfWith(uint16_t building);
GuideTarget cardOf(uint16_t building);
// The position of a cell on the map that is shown, for `GuideStep::spot`.
std::function<engine::Point()> cell(int column, int row);
// The button that builds the building that is being placed.
GuideTarget placingButton();

// --- Steps with a text
// A text in the panel at the side, beside the control `part` of a screen. `WithHand`: a hand points at that
// control, and the player must touch it.
constexpr bool WithHand = true;
GuideStep beside(int text, const char* screen, const char* part, bool hand = false);
// Like `beside`, with the portrait of the previous step.
GuideStep say(int text, const char* screen, const char* part, bool hand = false);
GuideStep after(GuideAction act, GuideStep step);  // adds an action that runs before the step is shown
GuideStep named(int name, GuideStep step);         // sets `GuideStep::name`

// --- What to do
GuideAction open(const char* screen);  // opens a screen
// Taps a control, mostly the one that the previous step has pointed at. If it isn't there, the guide ends.
GuideAction press(std::string screen, std::string path);
GuideAction press(GuideTarget target);
GuideAction choose(uint16_t building);  // selects a building, which shows its buttons
GuideAction deselectBuilding();
void openAttackMenu();  // unfolds the town's menu with the modes for fights
GuideAction openShop();
GuideAction openShelfWith(uint16_t building);  // opens the shop on the shelf that has the building
// Closes the shop and begins to place a building. `otherwise`: what the guide does if it can't be built.
enum class Otherwise : uint8_t { End, Wait };
GuideAction place(uint16_t building, Otherwise otherwise = Otherwise::End);
GuideAction confirmPlacing();          // builds the placed building, and waits for the server
GuideAction hurry(uint16_t building);  // finishes the work on a building for sparks, and waits for the server
GuideAction end();                     // closes the guide

// --- Questions and helpers
bool isMainCity();
bool isQuietCity();                   // in the town, no window is open, and no building is being placed
Building* buildingOf(uint16_t kind);  // the player's building of this kind with the highest level, or null
int lampLevel();                      // the level of the player's Great Lamp; 0: his town isn't known yet
// Both move the camera to the building or figure, and return what a guide can point at, or null if they are
// given null. `nodeOf` is for one of several buildings of the same kind (for others, see `building`),
// `nodeInView` for other figures in the town, such as a signpost.
engine::Node* nodeOf(const Building* building);
engine::Node* nodeInView(INode* node);
// If a step has moved the camera to a signpost or another figure, moves it back to the Great Lamp, unless
// the town is quiet.
void returnCamera();
void selectBuilding(Building* building);  // null: selects none
void selectSilently(Building* building);  // the same without a sound: the player has tapped something else
// Returns the control, even if it is hidden. Null: the screen isn't shown, or lacks the control.
D_Control* controlOf(const std::string& screen, const std::string& path);

bool isExperienced();        // whether the player's battle power is that of an experienced player
GuideBegin nowIf(bool due);  // `GuideBegin::Now`, or else `Later`

// Runs `act` if the screen is still open; else the guide ends.
template <class Act>
GuideAction on(const char* screen, Act act) {
    return [=] {
        if (!Screens::isShown(screen)) return GuideTurn::end();
        act();
        return GuideTurn::show();
    };
}

void lockHomeMap(bool locked);  // while locked, the town's map neither moves nor zooms

// --- Modes that begin at a signpost on the hill
struct Entrance {
    HillSign signpost;
    HillArea area;
    HillChoice choice;  // opens `screen`
    const char* screen;
};
// Steps that show a text, point at the signpost and then at its choice, followed by the steps `inside` the
// screen that opens: at least one, without names.
std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside);
// For `PlainGuide::follow`, since the player may tap the signpost and its choice by himself.
std::function<int(int reached)> followSignpost(const Entrance& way);

// --- Guides that consist of their steps and when they begin. In a feature's install function:
//
//     constexpr Guide SoupGuide{59};  // in the model's header; docs/id-ranges.md has the next one
//
//     void InstallSoupGuide() {
//         add({.guide = SoupGuide,
//              .steps = {{.text = TextSmell, .target = control("GameFrame", "SoupCanvas"), .hand = true},
//                        {.act = open("SoupFrame"), .text = TextEat, .target = control("SoupFrame", "Pot")}},
//              .begins = [] { return nowIf(isQuietCity()); }});
//     }
//
// The guide waits for a quiet moment after it was offered, which the feature does once, when its first answer
// arrives:
//     StepManager::Instance()->PushGuideDelayCheck(SoupGuide);
// If no message says when it is time, as for full stores, offer it whenever the player returns to the town:
// offerAtHome(SoupGuide).
struct PlainGuide {
    Guide guide;
    std::vector<GuideStep> steps;
    std::function<GuideBegin()> begins;
    // Called after changes in the game, since players do steps by themselves: returns the name of the step
    // with which to go on, or 0. A step that the guide has already reached changes nothing. `reached` is what
    // `IGuideFrame::reached` returns.
    std::function<int(int reached)> follow = {};
    bool onlyOnce = false;  // the guide is finished even if the player closes it early
};
void add(PlainGuide plan);
// `beforeOthers`: see `StepManager::PushGuideDelayCheck`.
void offerAtHome(Guide guide, bool beforeOthers = false);

}  // namespace guide
