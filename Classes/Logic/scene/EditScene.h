// The map on which the player edits the layout of a town. Buildings that aren't on the map are in the owner's
// store.
#pragma once

#include <utility>

#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/WallLineTool.h"

class EditScene : public SelfScene {
public:
    EditScene();  // edits the layouts of the player's town
    explicit EditScene(LayoutOwner& owner);
    void SetMap(engine::Ptr<NormalMap> map) override;

    // Moves a building from the store to a cell. If it doesn't fit there, it is shown in red until the player
    // has moved it. If he does something else instead, it returns to the store.
    void TestAddNode(Building* building, int column, int row);
    void NodeMoveEnd(bool withEffects = false) override;
    void MapTouched(int area, int x, int y, INode* node) override;
    void BuildingTouched(INode* node) override;
    void ResetAll() override;
    // Returns the ids of buildings whose cells weren't free, and clears the list.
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
    engine::Weak<INode> m_pending;  // a building from the store that isn't on free cells yet
};
