// The map of team defence: four by four places, each for the layout of one player. Together they are the town
// that is defended. Places are numbered from 0, row by row.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/map/NodeBase.h"

class TeamScene : public BaseScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    void ResetAll() override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // --- Nodes on a place
    using BaseScene::AddBuilding;
    bool AddBuilding(int place, Building* building);  // at the cell of its record; false if it doesn't fit
    void RemoveBuilding(int place, Building* building);
    // Adds a unit at its present position; see `NormalMap::AddNode`.
    void AddNode(int place, INode* node, NodeData* record, int layer, float speed);
    void RemoveNode(int place, INode* node);
    void RemoveArea(int place);
    // Turns the layout on a place by `turns` quarters.
    void RotateArea(int place, int turns);
    // Returns all buildings with their cells in the whole town.
    std::map<Building*, engine::Point> GetAllBuildin() const;

    // --- Marks
    static constexpr int NoPlace = -1;
    void SetSelectedArea(int place);               // `NoPlace`, or any place that doesn't exist: none
    void SetAreaEnabled(int place, bool enabled);  // enabled places have a floor

private:
    INode* wallAt(int place, int column, int row) const;
    void joinWall(INode* piece);
    void joinNeighbours(const INode* node);

    std::map<int, std::vector<engine::Ptr<INode>>> m_places;  // the buildings and units on each place
    std::map<int, engine::Weak<INode>> m_blocks;              // floors of enabled places
    int m_blockNode = 0;                                      // id of the node that is the floor of a place
    engine::Ptr<NodeBase> m_selection;                        // marks the selected place
};
