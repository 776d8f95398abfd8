// A straight line of wall pieces that is moved and turned as one. On the map it covers cells like a long
// building.
#pragma once

#include "Classes/Logic/scene/node/MixNode.h"

class WallNode : public MixNode {
public:
    static constexpr int Pitch = 2;  // cells from one piece to the next

    // Pictures of a piece, by its neighbours above and at the left.
    enum Look { Alone = 0, JoinedBoth = 1, JoinedUp = 2, JoinedLeft = 3 };
    // Some walls also have pictures for single pieces, ends and corners, whose status is higher by this number.
    static constexpr int AtEnd = 4;
    static constexpr Look look(bool up, bool left) {
        return up && left ? JoinedBoth : up ? JoinedUp : left ? JoinedLeft : Alone;
    }

    // Adds a piece. All must be in one line on the map; the order doesn't matter.
    void AddWall(INode* piece);
    // Call this after the last `AddWall`: makes the pieces parts of this node, which is placed where they
    // were.
    void Reorder();
    // Sets the piece around which the line turns.
    void SetCenterNode(const INode* piece);
    // Turns the line by a quarter, counter-clockwise.
    void Rotate();
    // Sets the cells of the pieces from the line's position.
    void placePieces();
    // The pieces, from the top of the map.
    const std::vector<engine::Ptr<INode>>& GetWallList() const { return m_walls; }
    // Returns the pieces, which are no parts of this node any more.
    std::vector<engine::Ptr<INode>> takeApart();

private:
    void setFootprint();
    void layOut();

    std::vector<engine::Ptr<INode>> m_walls;
    NodeInfo m_own;
    bool m_vertical = false;  // whether the line runs down a column
    int m_centre = 0;         // index of the piece around which the line turns
    engine::Point m_step;     // from one piece to the next
};
