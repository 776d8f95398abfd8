// Keeps a fight in the picture: the map glides after the attackers, and to where they meet those who defend
// themselves against them. Whoever moves the map himself is left alone for a while.
//
//     m_camera.follow(*SceneArenaProcessor::Instance(), seconds);   from the screen's Update
#pragma once

#include <optional>

#include "engine/base/Geometry.h"

class Battle;
class GameBattlePlayer;
class NormalMap;

class FightCamera {
public:
    void reset() { *this = {}; }
    // covered: the part of the window, from below, in which nothing of the map is to be seen.
    void follow(Battle& battle, float seconds, float covered = 0);
    void follow(const GameBattlePlayer& replay, float seconds);
    // The battle itself shows something elsewhere, such as those who arrive: a glance, and back to the fight.
    static void glance() { s_glances = true; }
    // The nearest place from which a view of this size shows the land, and only a little of the fog around it.
    static engine::Point onLand(const NormalMap& map, engine::Point middle, engine::Size view);

private:
    const NormalMap* looksAgain(float seconds);  // nothing most of the time
    void show(std::optional<engine::Point> fight, float covered);

    static inline bool s_glances = false;
    float m_waited = 0;
    bool m_glides = false;
    int m_patience = 0;                    // seconds for which the player looks where he likes
    std::optional<engine::Point> m_rests;  // where the view was left
};
