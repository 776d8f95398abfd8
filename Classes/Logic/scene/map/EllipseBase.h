// How far a tower reaches, drawn on the ground around it; and the ring in which enemies are too near for it.
#pragma once

#include "engine/scene/Node.h"

class Building;
class PlayerBase;

class EllipseBase : public engine::Node {
public:
    // Null for a building that reaches nowhere. The owner's heroes and skins add to it.
    static EllipseBase* GetEllipseBase(const Building& building, PlayerBase& owner);
    // Diameters in cells; 0 leaves the inner one out.
    void SetBuildingInfo(int outer, int inner);
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }
};
