// Fighters stand where the battle has them, which is often the same place: here each is drawn in one of his own,
// walks there in formation with the others, and steps aside where somebody larger comes. Nothing but the picture
// moves.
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
    // He goes for this one next.
    void aim(const INode* fighter, INode* target);
    // Everybody is drawn where he stands again.
    void clear();
    // He is hit, gives way and comes back.
    void push(const INode* fighter, engine::Point way);
    // Each frame.
    void step(NormalMap& map, UnitMoves& moves, float dt);
    BarRows& bars() { return m_bars; }

private:
    struct Fighter {
        engine::Weak<INode> node;
        engine::Weak<INode> target{};
        engine::Point home{};            // where the battle will have him
        engine::Point place{};           // and where he will be drawn, seen from there
        engine::Point aside{};           // the same on his way, since others are on theirs
        engine::Point stands{}, jolt{};  // where he is drawn by now, and how a blow has moved him
        bool isNew = true, steps = false;
        void go(float far);  // as far towards where he will be drawn
    };
    Fighter* find(const INode* fighter);
    // Now and then: where each will be drawn.
    void arrange(const NormalMap& map);
    std::vector<Fighter*> byRank();
    static void takePlace(Fighter& fighter, Places& places, bool looksAround);
    static void chooseAside(Fighter& fighter, const Places& places, Places& onTheWay);
    // Each frame: he comes nearer to that.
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
