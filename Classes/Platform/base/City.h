// The town's display, for code that doesn't know `GameFrame`, which implements it: numbers and icons at the
// edge of the screen, and the buttons of the chosen building.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// The badges with a number.
enum E_GameFrame_TipType {
    TipMail = 1,
    TipAchievements = 2,
    TipRewards = 3,  // what the player can take in `CashRewardFrame`
    // The chat's button has one number for invitations and messages. `addCounter` takes `TipRooms`; all three
    // refresh it.
    TipRooms = 6,
    TipNewInvitation = 7,
    TipChat = 8,
};

// The state of an icon at the screen's edge, or of an entry in a menu.
struct CityIcon {
    bool shown = false;
    std::string picture = {};  // empty: the one in the layout
    std::string time = {};     // mostly the time that is left
    bool news = false;         // whether the icon has a mark, since something waits for the player
    bool grey = false;         // it can't be used at this time
};

// How long an icon is shown. Lasting ones come first, so that they keep their place when others appear or
// vanish.
enum CityStay : uint8_t { StaysAlways, StaysForDays, ComesAndGoes };

// A feature's icon at the screen's edge, below the player's resources. The town arranges the icons by itself.
struct EdgeIcon {
    std::string name;  // name of its control in GameFrame, by which guides and taps find it
    std::string picture;
    std::function<void()> open;
    std::function<CityIcon()> state;
    std::vector<int> glints = {};  // effects that draw attention to it
    CityStay stay = ComesAndGoes;
};

namespace City {

// --- Called by install functions: add an icon, a counter for a badge (several add up), and the state of an
// entry in a menu
//
//     City::addIcon({.name = "SoupCanvas",
//                    .picture = "ui/res/main/parcel.png",
//                    .open = [] { Screens::show("SoupFrame"); },
//                    .state = [] { return CityIcon{.shown = soup->isHot(), .news = soup->isForMe()}; }});
void addIcon(EdgeIcon icon);
void addCounter(E_GameFrame_TipType tip, std::function<int()> count);
// The entries of the attack menu that have a state. A further entry also needs code in CityIcons.cpp that
// shows it.
inline constexpr const char* WorldBossEntry = "ShowAttackMoreBtnCanvas.WorldBossCanvas";
inline constexpr const char* CoopEntry = "MultiPveCanvas";
void setIconState(const std::string& entry, std::function<CityIcon()> state);

// --- What has changed
// `count`: for achievements and rewards. Below 0, and for the other badges, the counters are called.
void recount(E_GameFrame_TipType tip, int count = -1);
void refresh();                          // icons and times, which are also updated once a second
void refreshBar(bool animated = false);  // the buttons of the chosen building
void foldMenus();
void refreshMarks();  // the marks over the town's buildings and signposts

}  // namespace City
