// What the steps of guides point at and do. Everything is looked up by its name or id when its step comes:
// buildings are torn down, lists are rebuilt, screens close.
#pragma once

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/IGuideFrame.h"

class INode;

namespace guide {

// --- What to point at
// A control of a screen that is shown: control("GameFrame", "AttackCanvas.AttackImg").
GuideTarget control(std::string screen, std::string path);
// The same inside a row of a list: the first row whose control has the tag, or the first of all. Scrolled
// into sight. Several paths, parted by '|', are tried in turn.
constexpr int AnyTag = INT_MIN;
GuideTarget row(std::string screen, std::string list, std::string control, int tag = AnyTag);
GuideTarget row(std::string screen, std::string list, std::string control,
                std::function<bool(int tag)> isWanted);
// A building of the home hill by its kind, the highest level first; the camera goes there.
GuideTarget building(uint16_t kind);
// The shop's shelf where a building stands, and its card there.
GuideTarget shelfWith(uint16_t building);
GuideTarget cardOf(uint16_t building);
// A cell of the map that is shown.
std::function<engine::Point()> cell(int column, int row);
// "Build it here", on the house that is being placed.
GuideTarget placingButton();

// --- What to say
// At the left, beside a part of a screen.
GuideStep beside(int text, const char* screen, const char* part, bool hand = false);
// Likewise, by whoever has spoken before.
GuideStep say(int text, const char* screen, const char* part, bool hand = false);
// When this has been done.
GuideStep after(GuideAction act, GuideStep step);

// --- What to do
GuideAction open(const char* screen);
// As if the player had tapped the control that the step before pointed at.
GuideAction press(std::string screen, std::string path);
GuideAction press(GuideTarget target);
GuideAction choose(uint16_t building);  // taps it: its buttons come up
GuideAction deselectBuilding();
void openAttackMenu();
GuideAction openShop();
GuideAction openShelfWith(uint16_t building);
// Closes the shop and begins to place a building; the guide ends, or with a patient guide waits, when it
// can't be built.
GuideAction place(uint16_t building, bool patient = false);
GuideAction confirmPlacing();  // and waits for the server's word
GuideAction end();

// --- What to ask
bool isMainCity();
bool isQuietCity();  // and no window is open, nor is a house being placed
Building* buildingOf(uint16_t kind);
// What building() and choose() do, for one of several of a kind. Null: nothing.
engine::Node* nodeOf(const Building* building);
engine::Node* nodeInView(INode* node);  // anybody else on the home hill
// After a walk to a signpost the town is there again when the window over it closes.
void returnCamera();
void selectBuilding(Building* building);
D_Control* controlOf(const std::string& screen, const std::string& path);

bool isExperienced();  // by battle power: he finds his way alone
GuideBegin nowIf(bool due);

// The screen may have closed meanwhile: the guide ends then.
template <class Act>
GuideAction on(const char* screen, Act act) {
    return [=] {
        if (!Screens::isShown(screen)) return GuideTurn::end();
        return act(), GuideTurn::show();
    };
}

void lockHomeMap(bool locked);

// --- Modes that begin at a signpost on the hill
struct Entrance {
    int signpost;  // map node
    int area;
    int choice;  // what has to be tapped there
    const char* screen;
};
// Words, the signpost, the right one of its choices, and through that door. What the screen says follows.
std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside);
std::function<int(int)> followSignpost(const Entrance& way);

// --- Guides that are no more than that: their steps, and when they begin. From a feature's front door:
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
// It waits for a quiet moment from the day on which the feature's first answer offers it, and is told once:
//     StepManager::Instance()->PushGuideDelayCheck(SoupGuide);
// What nobody answers for, as a full cellar, is looked at whenever the player comes home: offerAtHome(SoupGuide).
struct PlainGuide {
    Guide guide;
    std::vector<GuideStep> steps;
    std::function<GuideBegin()> begins;
    std::function<int(int step)> follow = {};  // the game has moved on: where the guide is now
    bool onlyOnce = false;                     // who breaks it off has seen enough
};
void add(PlainGuide guide);
void offerAtHome(Guide guide, bool beforeOthers = false);

}  // namespace guide
