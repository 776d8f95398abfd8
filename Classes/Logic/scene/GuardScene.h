// The map on which the player arranges his layout for team defence.
#pragma once

#include "Classes/Logic/scene/SelfScene.h"

class GuardScene : public SelfScene {
public:
    GuardScene();
    void SetMap(engine::Ptr<NormalMap> map) override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // Adds a building at a cell of the layout; column -1: on any free cells. False if its cells aren't free.
    // With `select` the player can drag it at once.
    bool AddBuilding(Building* building, bool select, int column, int row);
    // If the player is dragging a building, ends that move. Returns all buildings with their cells in the
    // layout.
    std::map<Building*, engine::Point> GetAllBuilding();
    // Turns the layout by a quarter. Buildings that don't fit any more are removed.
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
    // Shows the plate. `perSecond`: how much its opacity changes per second.
    void fadePlate(float perSecond);

    // Shows the whole area of the layout while a building is dragged.
    engine::Ptr<NodeBase> m_plate;
    float m_opacity = 0;    // from 0 to 255
    float m_fadeSpeed = 0;  // change of `m_opacity` per second
};
