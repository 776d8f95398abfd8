// Keeps a fight in view. At the start, and when attackers come, it shows the base and all units, or in a
// defence as many of them as fit beside the controls. Then it follows the attackers to where they fight.
// After the player has moved the map, it waits for some seconds.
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
    // Shows a fight on a base from its start; also called when attackers come. The map moves for `seconds`;
    // 0: it jumps.
    static void begin(float seconds = 0);
    static void showAttackers(float seconds);  // shows new attackers, unless other attackers already fight
    static void beginSoon();                   // calls `begin` in the next frame, when the screen is open
    static void showTown();                    // shows the whole base at once, for instance behind a report
    // The parts of the window that controls cover. Screens set it.
    static inline std::function<std::vector<engine::Rect>()> boards = [] {
        return std::vector<engine::Rect>();
    };

    void reset() { *this = {}; }  // before another fight: forgets the last one
    // Call these in every frame: once a second the camera looks where the fight is. `seconds`: since the last
    // call.
    void follow(Battle& battle, float seconds);
    void follow(const GameBattlePlayer& replay, float seconds);

private:
    struct Fight;
    static Fight fightOf(Battle& battle);
    static Fight fightOf(const GameBattlePlayer& replay);
    bool isDue(float seconds);
    void follow(const Fight& fight);
    void followRace(const Fight& fight);  // for fights in which both sides attack
    enum Moment {
        PlaceSeen,   // the base is shown, before the attack
        AttackSeen,  // attackers have come to a base that the player defends
        Fights,      // the camera follows the fight
    };
    static bool look(const Fight& fight, Moment moment, float seconds);  // returns whether the map moves

    static inline bool s_justMoved = false;   // `begin` or `showTown` has moved the map since the last look
    static inline float s_zoom = 0;           // the zoom that the camera has set; any other is the player's
    float m_raceZoom = 0;                     // the zoom at which a race between two sides began; 0: no race
    float m_waited = 0;                       // seconds since the last look
    bool m_movedMap = false;                  // `follow` has moved the map since the last look
    int m_pause = 0;                          // seconds until the camera moves the map again
    std::optional<engine::Point> m_lastView;  // the view's position at the last look
};
