// Finds paths for people in a town: around houses, and over walls with a jump.
#pragma once

#include <memory>
#include <vector>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Logic/Object/INode.h"

class BaseScene;

// Returns a random number from 0 to n - 1; 0 if n is below 1.
int randomBelow(int n);

class Paths {
public:
    // Reads which cells are covered now. Has to be called before the functions below.
    void read(BaseScene* scene);

    // Sends a unit to a point of the map. False if no path leads there. For `speedBonus` see
    // `UnitMoves::AddMovePoint`.
    bool appendPath(INode* who, engine::Point to, float speedBonus = 0);
    // Sends a unit to a random point of a cell. False if no path leads there. Flying units go straight.
    bool walkToCell(INode* who, engine::Point cell);
    // Sends a unit to about `distance` cells from a cell. Flying units go straight.
    void goNear(INode* who, engine::Point cell, int distance);

    engine::Point cellOf(const INode* who) const;

private:
    using Cells = std::vector<battle::GridPoint>;
    // Returns a path that ends `distance` cells from `toCell`; empty if there is none. If the unit is inside
    // a building, the path starts beside it. The first cell behind a wall is negated.
    Cells search(engine::Point fromCell, engine::Point toCell, int distance = 0);
    // The cell's middle on the map; negated if the cell is.
    engine::Point middleOf(battle::GridPoint cell) const;
    void send(INode* who, const Cells& way, engine::Point end, float speedBonus = 0);

    BaseScene* m_scene = nullptr;
    // Not the battle's path finder, since that one uses the battle's random numbers.
    std::unique_ptr<AStarWalk> m_finder;
    battle::Grid m_grid{};
};
