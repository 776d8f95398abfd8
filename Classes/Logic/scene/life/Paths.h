// Ways over a base for those who live there: around houses, and over walls with a jump.
#pragma once

#include <memory>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Logic/Object/INode.h"

class BaseScene;

class Paths {
public:
    // As the base is now.
    void read(BaseScene* scene);

    // Sends somebody to a point. False, and he stays, where no way leads there.
    bool appendPath(INode* who, engine::Point to, float speedBonus = 0);
    // The same to a cell, where he stops somewhere inside. Those who fly go straight.
    bool walkToCell(INode* who, engine::Point cell);
    // Near somebody: as far away as the distance says, in cells.
    void follow(INode* who, engine::Point cell, int distance);

    engine::Point cellOf(const INode* who) const;

private:
    using Cells = std::vector<battle::GridPoint>;
    // Empty where there is none. Out of a house it begins on the ground beside it.
    Cells search(engine::Point from, engine::Point to, int distance = 0);
    void send(INode* who, const Cells& way, engine::Point end, float speedBonus);

    BaseScene* m_scene = nullptr;
    // Its own: the battle's path finder draws the battle's random numbers.
    std::unique_ptr<AStarWalk> m_finder;
    battle::Grid m_grid{};
};
