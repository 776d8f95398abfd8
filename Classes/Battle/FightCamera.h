// Keeps a fight in the picture. When it begins, and when somebody comes to it, all that it is about is seen: whoever
// defends himself sees his lamp and who comes, everybody else the whole place and who is there. Nothing on the screen
// lies over it, and if it doesn't fit, the map is further away. From then on the map glides after the attackers, and to
// where they meet those who defend themselves against them. Whoever moves the map himself is left alone for a while.
//
//     m_camera.follow(*SceneArenaProcessor::Instance(), seconds);   from the screen's Update
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"

class Battle;
class GameBattlePlayer;
class NormalMap;

class FightCamera {
public:
    // The first view of a fight on a base; also when those come who attack it.
    static void begin(float seconds = 0);
    static void greet(float seconds);  // who comes now, unless others fight already
    static void beginSoon();  // once its screen is there, and everybody who waits
    static void showTown();
    // What lies over the map, in the window. Screens say it.
    static inline std::function<std::vector<engine::Rect>()> boards = [] {
        return std::vector<engine::Rect>();
    };

    void reset() { *this = {}; }
    void follow(Battle& battle, float seconds);
    void follow(const GameBattlePlayer& replay, float seconds);

private:
    struct Fight;
    static Fight fightOf(Battle& battle);
    static Fight fightOf(const GameBattlePlayer& replay);
    bool looksAgain(float seconds);
    void follow(const Fight& fight);
    void followRace(const Fight& fight);
    enum Moment { PlaceSeen, AttackSeen, Fights };
    static bool look(const Fight& fight, Moment moment, float seconds);  // whether the map moves

    static inline bool s_glances = false;  // the camera has moved by itself, and not the player
    static inline float s_zoom = 0;        // to which it has gone; another one is the player's
    float m_race = 0;                      // zoom at which a race between two sides began
    float m_waited = 0;
    bool m_glides = false;
    int m_patience = 0;                    // seconds for which the player looks where he likes
    std::optional<engine::Point> m_rests;  // where the view was left
};
