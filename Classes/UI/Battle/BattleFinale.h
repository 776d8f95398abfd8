// Shows how a battle has ended. Reports share these parts: a head with a ribbon (base/ending.xml), one pane
// below it, and buttons to leave.
//
//     BattleFinale::show(m_shine, get<D_Canvas>("Head"), {.won = won});
//     BattleFinale::gather(get<D_Canvas>("Head"), get<D_Canvas>("Pane"), {get("ExitBtn")});
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

class D_Canvas;
class D_Control;
class Effects;

namespace BattleFinale {

// The light behind the ribbon, by the number of its effect.
enum Light {
    RaidLight = 8,
    FriendLight = 48,
    GuardLight = 71,
    PointsLight = 80,
    FortLight = 99,
    NightLight = 246
};

struct Ending {
    bool won = false;
    Light light = RaidLight;
    int stars = 3;                      // up to three; none are shown after a defeat
    bool hurt = false;                  // the damage is shown as a success, without stars
    std::optional<std::string> word{};  // the text on the ribbon, if it isn't the usual one
    float after = 0;                    // seconds until the effects begin, if the report appears later
    bool wasAttacked = false;           // the report follows the replay of an attack on the player
};

// Shows the head, and plays the music. If the battle's map is still open, the winners cheer. `effects`
// belongs to the report, and plays the light and the stars.
void show(Effects& effects, D_Canvas* head, const Ending& ending);
// Shows the head, without music and cheers.
void shine(Effects& effects, D_Canvas* head, const Ending& ending);

// Makes the pane as high as its rows that aren't empty, and centres head, pane and exits on the screen.
void gather(D_Canvas* head, D_Canvas* pane, std::initializer_list<D_Control*> exits);

// How long the player sees the winners cheer before the report appears; 0 during guides, which point at the
// report at once.
float joySeconds();
// Moves a report that covers the screen up from below after `after` seconds; 0: shows it at once. Its dark
// background `Night` fades in meanwhile, and has to be three times as high as the screen.
void slideIn(D_Canvas* report, float after);

// After a defeat: opens the page with ways to get stronger, on the group of those that are possible now.
void openAdvice();

}  // namespace BattleFinale
