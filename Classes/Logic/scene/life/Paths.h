// Finds paths for people in a town: around houses, and over walls with a jump.
#pragma once

#include <memory>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Logic/Object/INode.h"

class BaseScene;

class Paths {
public:
    // Reads which cells are covered now.
    void read(BaseScene* scene);

    // Sends a unit to a point. False if no path leads there.
    bool appendPath(INode* who, engine::Point to, float speedBonus = 0);
    // Sends a unit to a random point of a cell. Flying units go straight.
    bool walkToCell(INode* who, engine::Point cell);
    // Sends a unit to about `distance` cells from a cell.
    void goNear(INode* who, engine::Point cell, int distance);

    engine::Point cellOf(const INode* who) const;

private:
    using Cells = std::vector<battle::GridPoint>;
    // Returns a path; empty if there is none. If the unit is inside a building, the path starts beside it.
    Cells search(engine::Point fromCell, engine::Point toCell, int distance = 0);
    void send(INode* who, const Cells& way, engine::Point end, float speedBonus);

    BaseScene* m_scene = nullptr;
    // Not the battle's path finder, since that one uses the battle's random numbers.
    std::unique_ptr<AStarWalk> m_finder;
    battle::Grid m_grid{};
};
