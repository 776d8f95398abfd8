// In a battle many fighters have the same position. This class draws them beside each other, lets them walk
// in formation, and moves them aside when a larger unit comes. It changes only how they are drawn, not
// their positions.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/act/BarRows.h"
#include "Classes/Logic/scene/act/SeeThrough.h"

class NormalMap;
class Places;
class UnitMoves;

class FighterSpacing {
public:
    void join(INode* fighter);
    // Sets the fighter's next target.
    void aim(const INode* fighter, INode* target);
    // Draws all fighters at their positions and in their usual size again, and forgets them.
    void clear();
    // Draws a hit: the fighter is pushed a little, and comes back.
    void push(const INode* fighter, engine::Point way);
    // Called each frame.
    void step(NormalMap& map, UnitMoves& moves, float dt);
    BarRows& bars() { return m_bars; }

private:
    struct Fighter {
        engine::Weak<INode> node;
        engine::Weak<INode> target{};
        engine::Point home{};            // the fighter's position at the end of its path
        engine::Point place{};           // offset from `home` at which it will be drawn
        engine::Point aside{};           // offset from its present position towards which it is drawn now
        engine::Point stands{}, jolt{};  // present offset, and how far a hit has pushed it
        bool isNew = true, steps = false;
        void go(float far);  // moves `stands` by at most `far` towards `aside`
    };
    Fighter* find(const INode* fighter);
    // Called about ten times a second: chooses where each fighter will be drawn.
    void arrange(const NormalMap& map);
    std::vector<Fighter*> byRank();
    static void takePlace(Fighter& fighter, Places& places, bool looksAround);
    static void chooseAside(Fighter& fighter, const Places& places, Places& onTheWay);
    // Called each frame: draw a fighter nearer to `aside`.
    static void walk(Fighter& fighter, UnitMoves& moves, float dt);
    static void walkAlong(Fighter& fighter, float dt);
    static void stepAside(Fighter& fighter, UnitMoves& moves, float dt);
    static void draw(Fighter& fighter, NormalMap& map, float dt);
    std::vector<SeeThrough::Fighter> seen() const;

    std::vector<Fighter> m_fighters;
    BarRows m_bars;
    SeeThrough m_houses;
    float m_untilNext = 0;
    size_t m_turn = 0;
};
