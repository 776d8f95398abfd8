// How a battle ends on the screen that tells of it. All reports look alike: a head with a ribbon (base/ending.xml),
// one pane below it, then the way out.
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

// What shines behind the ribbon, by its number among the effects.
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
    int stars = 3;                      // of three; who has defended himself wins none
    bool hurt = false;                  // a Grumble seldom falls at once, and every blow counts
    std::optional<std::string> word{};  // on the ribbon; else the usual one
    float after = 0;                    // seconds: the field has it to itself first
};

// The head, the music, and whoever is left on the ground cheers.
void show(Effects& effects, D_Canvas* head, const Ending& ending, bool repeatsMusic = false);
// Without music and cheers, for a report that comes back from another window.
void shine(Effects& effects, D_Canvas* head, const Ending& ending);

// The pane becomes as high as those of its rows that say something, and head, pane and exits stand in the middle of
// the screen.
void gather(D_Canvas* head, D_Canvas* pane, std::initializer_list<D_Control*> exits);

// After a defeat: the page with ways to get stronger, at those that are open already.
void openAdvice();

}  // namespace BattleFinale
