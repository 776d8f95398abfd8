// Draws a building's range on the ground around it, and an inner ring for its `Defense_Range2`.
#pragma once

#include "engine/scene/Node.h"

class Building;
class PlayerBase;

class EllipseBase : public engine::Node {
public:
    // Makes the ellipses of a building; null if it has no range. The owner's heroes can extend the range, and
    // the building's skin can replace it.
    static EllipseBase* GetEllipseBase(const Building& building, PlayerBase& owner);
    // Shows ellipses with these widths in cells; 0: none.
    void SetBuildingInfo(int outer, int inner);
    // Moves the ellipses by this distance.
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }
};
