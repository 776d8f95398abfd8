// A straight line of wall pieces that is moved and turned as one. On the map it stands like a long building.
#pragma once

#include "Classes/Logic/scene/node/MixNode.h"

class WallNode : public MixNode {
public:
    static constexpr int Pitch = 2;  // cells from one piece to the next

    // Pieces of one line in any order, as they stand on the map.
    void AddWall(INode* piece);
    // After the last one: they become parts of the line, and the line stands where they stood.
    void Reorder();
    // The one about which the line turns.
    void SetCenterNode(const INode* piece);
    // By a quarter: what was on the right is at the top.
    void Rotate();
    // Tells the pieces which cells they are over now.
    void ResetWallPostion();
    // From the top.
    const std::vector<engine::Ptr<INode>>& GetWallList() const { return m_walls; }
    // Gives the pieces back.
    std::vector<engine::Ptr<INode>> takeApart();

private:
    void setFootprint();
    void layOut();

    std::vector<engine::Ptr<INode>> m_walls;
    NodeInfo m_own;
    bool m_vertical = false;  // along the rows
    int m_centre = 0;         // index
    engine::Point m_step;     // from one piece to the next
};
