// Fighters stand where the battle has them, which is often the same place: here they are drawn beside each
// other, and around a boss instead of upon him. Their bars make room, too: in a crowd only those of the hurt
// are seen, one above the other, and no soldier's lies on a hero's face. Nothing but the picture moves.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class NormalMap;

class Elbowroom {
public:
    void join(INode* fighter);
    // Everybody is drawn where he stands again.
    void clear();
    // Each frame.
    void step(NormalMap& map, float dt);

private:
    struct Fighter {
        engine::Weak<INode> node;
        int number;  // by which each has his own place in a crowd
        engine::Point aside;
    };
    void arrange();
    void stackBars(float dt, bool anew);
    // Soldiers' bars don't lie upon heroes' faces.
    void clearFaces(const std::vector<engine::Point>& faces);

    std::vector<Fighter> m_fighters;
    int m_joined = 0;
    float m_untilNext = 0;
};
