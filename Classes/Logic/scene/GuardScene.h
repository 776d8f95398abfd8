// Where the player arranges the base that he brings into team defence.
#pragma once

#include "Classes/Logic/scene/SelfScene.h"

class GuardScene : public SelfScene {
public:
    GuardScene();
    void SetMap(engine::Ptr<NormalMap> map) override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // Column -1: wherever there is room. False when there is none.
    bool AddBuilding(Building* building, bool select, int column, int row);
    // Where they stand in the layout.
    std::map<Building*, engine::Point> GetAllBuilding();
    // By a quarter. What doesn't fit any more leaves the map.
    void RotateMap();
    void NodeMoveEnd(bool withEffects = false) override;

protected:
    PlayerBase& owner() const override;
    void OnFrame(float dt) override;
    bool OnMapTouchDown(int, int) override { return true; }
    void OnMoveBegin(INode* node) override;
    void OnMoveEnd(INode* node, bool finished, bool& changed) override;
    void OnNodeMoving(INode* node, bool fits) override;

private:
    void fadePlate(float perSecond);

    // Shows all free ground while a building is in the air.
    engine::Ptr<NodeBase> m_plate;
    float m_opacity = 0, m_fades = 0;  // by so much a second
};
