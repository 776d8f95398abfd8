// Draws a building's range on the ground around it, and an inner ring for its `Defense_Range2`.
#pragma once

#include "engine/scene/Node.h"

class Building;
class PlayerBase;

class EllipseBase : public engine::Node {
public:
    // Null for a building without a range. The owner's heroes can extend the range, and the building's skin
    // can replace it.
    static EllipseBase* GetEllipseBase(const Building& building, PlayerBase& owner);
    // Diameters in cells; 0: no inner ring.
    void SetBuildingInfo(int outer, int inner);
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }
};
