// Fighters stand where the battle has them, which is often the same place: here they are drawn beside each
// other, and around a boss instead of upon him. Their bars make room, too: in a crowd only those of the hurt
// are seen, one above the other. Who stands behind others is in their shade, and whom a house hides
// is found all the same. Nothing but the picture moves.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/act/LateLayer.h"
#include "Classes/Logic/scene/act/SeeThrough.h"

class NormalMap;

class Elbowroom {
public:
    void join(INode* fighter);
    // He goes for this one next.
    void aim(const INode* fighter, INode* target);
    // Everybody is drawn where he stands again.
    void clear();
    // He is hit, gives way and comes back.
    void push(const INode* fighter, engine::Point way);
    // Each frame.
    void step(NormalMap& map, float dt);
    // Where heroes' bars are seen on the map, from below.
    const std::vector<engine::Point>& bars() const { return m_bars; }

private:
    struct Fighter {
        engine::Weak<INode> node;
        int number;  // by which each has his own place in a crowd
        float size;  // his usual one
        engine::Weak<INode> target{};
        engine::Point aside{};
        int shade = 0;  // rows of others in front of him
    };
    void arrange();
    void stackBars(float dt);
    std::vector<SeeThrough::Fighter> seen() const;
    void layBarsOver(NormalMap& map);

    std::vector<Fighter> m_fighters;
    std::vector<engine::Point> m_bars;
    SeeThrough m_houses;
    engine::Weak<LateLayer> m_barsLayer;
    int m_joined = 0;
    float m_untilNext = 0;
};
