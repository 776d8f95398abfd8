// The display of the main city, as everybody below it knows it: the numbers and icons at its edge, and the
// buttons of the chosen building. GameFrame is what the player sees of it. While it isn't there, nothing
// happens.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// Whose number a badge shows.
enum E_GameFrame_TipType {
    TipMail = 1,
    TipAchievements = 2,
    TipRewards = 3,
    TipRooms = 6,
    TipNewInvitation = 7,
    TipChat = 8,
};

// An icon at the edge that comes and goes with an event.
struct CityIcon {
    bool shown = false;
    std::string picture = {};  // empty: that of the layout
    std::string time = {};     // two units at most: the next icon stands near
    bool news = false;
    bool grey = false;  // it isn't the time for it
};

// How long an icon is there. What lasts stands nearest to the edge, and keeps its place when others come and go.
enum CityStay : uint8_t { StaysAlways, StaysForDays, ComesAndGoes };

// A feature's own way in: an icon at the screen's edge, below what the player has. The town lays them out by itself.
struct EdgeIcon {
    std::string name;  // of its control in GameFrame, by which guides and taps find it
    std::string picture;
    std::function<void()> open;
    std::function<CityIcon()> state;
    std::vector<int> glints = {};  // effects that make it want to be seen
    CityStay stay = ComesAndGoes;
};

namespace City {

// --- What a feature adds from its front door: its own icon, a count for a badge (several add up), and the
// state of its entry in a menu.
//
//     City::addIcon({.name = "SoupCanvas",
//                 .picture = "ui/res/main/parcel.png",
//                 .open = [] { Screens::show("SoupFrame"); },
//                 .state = [] { return CityIcon{.shown = soup->isHot(), .news = soup->isForMe()}; }});
void addIcon(EdgeIcon door);
void addCounter(E_GameFrame_TipType tip, std::function<int()> count);
void setIconState(const std::string& control, std::function<CityIcon()> state);

// --- What has changed
void recount(E_GameFrame_TipType tip, int count = -1);  // below 0: whoever counts is asked
void refresh();                          // icons and times; they look by themselves once a second
void refreshBar(bool animated = false);  // what can be done with the chosen building
void foldMenus();
void refreshMarks();  // over the houses and signs of the hill

}  // namespace City
