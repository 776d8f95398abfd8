// Building blocks for the steps of guides: what they point at, say and do. Targets are found by name or id
// when their step begins, since buildings are removed, lists rebuilt and screens closed.
#pragma once

#include <climits>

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
// `shelfWith`: the shop's shelf on which `building` is offered. `cardOf`: the building's card there.
GuideTarget shelfWith(uint16_t building);
GuideTarget cardOf(uint16_t building);
// A cell of the map that is shown.
std::function<engine::Point()> cell(int column, int row);
// The button that builds the building that is being placed.
GuideTarget placingButton();

// --- Steps with a text
// A text beside a part of a screen, in the panel at the side. `WithHand`: a hand points at that part, and the
// player must touch it.
constexpr bool WithHand = true;
GuideStep beside(int text, const char* screen, const char* part, bool hand = false);
// Like `beside`, with the portrait of the previous step.
GuideStep say(int text, const char* screen, const char* part, bool hand = false);
// Adds an action that runs before the step.
GuideStep after(GuideAction act, GuideStep step);
GuideStep named(int name, GuideStep step);

// --- What to do
GuideAction open(const char* screen);
// Taps a control, mostly the one that the previous step has pointed at. If it isn't there, the guide ends.
GuideAction press(std::string screen, std::string path);
GuideAction press(GuideTarget target);
GuideAction choose(uint16_t building);  // selects a building, which shows its buttons
GuideAction deselectBuilding();
void openAttackMenu();
GuideAction openShop();
GuideAction openShelfWith(uint16_t building);
// Closes the shop and begins to place a building. `otherwise`: what the guide does if it can't be built.
enum class Otherwise : uint8_t { End, Wait };
GuideAction place(uint16_t building, Otherwise otherwise = Otherwise::End);
GuideAction confirmPlacing();  // builds the placed building, and waits for the server
GuideAction end();

// --- Questions and helpers
bool isMainCity();
bool isQuietCity();  // in the town, no window is open, and no building is being placed
Building* buildingOf(uint16_t kind);
// Moves the camera to a building as `building()` does, for one of several of a kind. Returns null for null.
engine::Node* nodeOf(const Building* building);
engine::Node* nodeInView(INode* node);  // moves the camera to a figure in the town, such as a signpost
// If a step has moved the camera to a signpost or another figure, moves it back to the Great Lamp, unless
// the town is quiet.
void returnCamera();
void selectBuilding(Building* building);
D_Control* controlOf(const std::string& screen, const std::string& path);

bool isExperienced();  // whether the player's battle power is that of an experienced player
GuideBegin nowIf(bool due);

// Runs `act` if the screen is still open; else the guide ends.
template <class Act>
GuideAction on(const char* screen, Act act) {
    return [=] {
        if (!Screens::isShown(screen)) return GuideTurn::end();
        act();
        return GuideTurn::show();
    };
}

void lockHomeMap(bool locked);

// --- Modes that begin at a signpost on the hill
struct Entrance {
    HillSign signpost;
    HillArea area;
    HillChoice choice;  // opens `screen`
    const char* screen;
};
// A text, the signpost, its choice, and then the steps `inside` the screen that opens.
std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside);
std::function<int(int)> followSignpost(const Entrance& way);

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
void add(PlainGuide guide);
void offerAtHome(Guide guide, bool beforeOthers = false);

}  // namespace guide
