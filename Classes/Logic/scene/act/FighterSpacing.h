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
    // From now on, the fighter is drawn beside others. Nodes without a shadow aren't fighters.
    void join(INode* fighter);
    // Sets the fighter's next target.
    void aim(const INode* fighter, INode* target);
    // Draws all fighters at their positions and in their usual size again, and forgets them.
    void clear();
    // Draws a hit: the fighter is pushed a little in the direction of `way`, and comes back.
    void push(const INode* fighter, engine::Point way);
    // Called each frame.
    void step(NormalMap& map, UnitMoves& moves, float dt);
    BarRows& bars() { return m_bars; }

private:
    // Offsets are from the fighter's position to where it is drawn.
    struct Fighter {
        engine::Weak<INode> node;
        engine::Weak<INode> target;
        engine::Point home;          // the fighter's position at the end of its path
        engine::Point homeOffset;    // the fighter's offset when it is there
        engine::Point wantedOffset;  // the offset towards which `offset` changes now
        engine::Point offset;        // the present offset
        engine::Point jolt;          // how far a hit has pushed it, added to `offset`
        bool isNew = true;           // no offset was chosen yet
        bool stepsAside = false;  // whether the fighter only walks to its wanted offset, and not along a path
        void go(float far);       // moves `offset` by at most `far` towards `wantedOffset`
    };
    Fighter* find(const INode* fighter);  // null if the node hasn't joined
    // Called about ten times a second: chooses where each fighter will be drawn.
    void arrange(const NormalMap& map);
    std::vector<Fighter*> byRank();
    static void chooseHomeOffset(Fighter& fighter, Places& places, bool looksAround);
    static void chooseWantedOffset(Fighter& fighter, const Places& places, Places& onTheWay);
    // Called each frame: draw a fighter nearer to its wanted offset.
    static void walk(Fighter& fighter, UnitMoves& moves, float dt);
    static void walkAlong(Fighter& fighter, float dt);
    static void stepAside(Fighter& fighter, UnitMoves& moves, float dt);
    static void draw(Fighter& fighter, NormalMap& map, float dt);
    std::vector<SeeThrough::Fighter> seen() const;

    std::vector<Fighter> m_fighters;
    BarRows m_bars;
    SeeThrough m_houses;
    float m_untilNext = 0;  // seconds until the next `arrange`
    size_t m_turn = 0;      // number of calls of `arrange`
};
