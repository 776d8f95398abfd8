// The hill on which the player tries out another arrangement of a base. What isn't on it lies in the store of
// its owner.
#pragma once

#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/WallLineTool.h"

class EditScene : public SelfScene {
public:
    EditScene();  // of his town
    explicit EditScene(LayoutOwner& owner);
    void SetMap(engine::Ptr<NormalMap> map) override;

    // From the store to a cell. Where it doesn't fit it waits, red, until the player has moved it or turns to
    // something else, which sends it back.
    void TestAddNode(Building* building, int column, int row);
    void NodeMoveEnd(bool withEffects) override;
    void MapTouched(int area, int x, int y, INode* node) override;
    void BuildingTouched(INode* node) override;
    void ResetAll() override;
    // Buildings whose cells weren't free, since the last time.
    std::vector<int32_t> takeMisplaced() { return std::exchange(m_misplaced, {}); }

protected:
    PlayerBase& owner() const override;
    void OnMoveEnd(INode* node, bool finished, bool& changed) override;
    bool OnMapTouchDown(int x, int y) override;

private:
    bool OnTouchMove(int x, int y);
    bool OnTouchUp(int x, int y);
    void OnMapEnter(NormalMap* map);

    LayoutOwner& m_owner;
    WallLineTool m_walls;
    engine::Weak<INode> m_pending;
};
