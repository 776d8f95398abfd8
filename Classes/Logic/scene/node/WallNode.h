// A straight line of wall pieces that is moved and turned as one. On the map it covers cells like a long
// building.
#pragma once

#include "Classes/Logic/scene/node/MixNode.h"

class WallNode : public MixNode {
public:
    static constexpr int Pitch = 2;  // cells from one piece to the next

    // The statuses of a piece. They depend on whether there are pieces above it and at its left.
    enum Look { Alone = 0, JoinedBoth = 1, JoinedUp = 2, JoinedLeft = 3 };
    // Some walls also have pictures for single pieces, ends and corners. Their status is higher by this
    // number.
    static constexpr int AtEnd = 4;
    // `up`, `left`: whether there is a piece on that side.
    static constexpr Look look(bool up, bool left) {
        if (up && left) return JoinedBoth;
        if (up) return JoinedUp;
        return left ? JoinedLeft : Alone;
    }

    // Adds a piece. All must be in one line on the map; the order doesn't matter.
    void AddWall(INode* piece);
    // Call this after the last `AddWall`: makes the pieces parts of this node, which is placed where they
    // were.
    void Reorder();
    // Sets the piece around which the line turns.
    void SetCenterNode(const INode* piece);
    // Turns the line by a quarter, counter-clockwise. The pieces keep their cells until `placePieces` is
    // called.
    void Rotate();
    // Gives each piece the cells that it covers now in the line.
    void placePieces();
    // The pieces, from the top of the map.
    const std::vector<engine::Ptr<INode>>& GetWallList() const { return m_walls; }
    // Returns the pieces, which are no parts of this node any more.
    std::vector<engine::Ptr<INode>> takeApart();

private:
    void setFootprint();
    void layOut();

    std::vector<engine::Ptr<INode>> m_walls;
    NodeInfo m_own;           // the description of this node, with the footprint of the whole line
    bool m_vertical = false;  // whether the line runs down a column
    int m_centre = 0;         // index of the piece around which the line turns
    engine::Point m_step;     // from one piece to the next
};
