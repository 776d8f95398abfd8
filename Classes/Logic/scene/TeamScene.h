// The room of team defence: four by four places, each for one player's layout. Together they are the base
// that is defended.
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

    // --- Who stands on a place
    using BaseScene::AddBuilding;
    bool AddBuilding(int place, Building* building);  // as its record says; false where it doesn't fit
    void RemoveBuilding(int place, Building* building);
    void AddNode(int place, INode* node, NodeData* record, int layer, float speed);
    void RemoveNode(int place, INode* node);
    void RemoveArea(int place);
    // By so many quarters.
    void RotateArea(int place, int turns);
    // In the base that the whole room makes.
    std::map<Building*, engine::Point> GetAllBuildin() const;

    // --- Marks
    void SetSelectedArea(int place);               // none for a place that isn't there
    void SetAreaEnabled(int place, bool enabled);  // those where somebody may stand have a floor

private:
    INode* wallAt(int place, int column, int row) const;
    void joinWall(INode* piece);
    void joinNeighbours(const INode* node);

    std::map<int, std::vector<engine::Ptr<INode>>> m_places;
    std::map<int, engine::Weak<INode>> m_blocks;
    int m_blockNode = 0;
    engine::Ptr<NodeBase> m_selection;
};
