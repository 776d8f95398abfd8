// Builds lines of walls in the layout editors. Four arrows are shown around a wall piece. Dragging one of
// them away adds pieces from the store.
#pragma once

#include <array>
#include <vector>

#include "Classes/Logic/scene/SelfScene.h"

// An editor's store of buildings that aren't on the map.
class WallStore {
public:
    // Returns the walls in the order in which they will be used: those of this kind and level first.
    virtual std::vector<Building*> storedWalls(int kind, int level) const = 0;
    // Called when these walls were placed on the map.
    virtual void wallsLaid(const std::vector<Building*>& walls) = 0;

protected:
    ~WallStore() = default;
};

// The owner of a layout that is edited, with his store.
class LayoutOwner : public WallStore {
public:
    virtual PlayerBase& player() = 0;
    // True while taps on buildings move them to the store.
    virtual bool IsRemoving() const { return false; }
    // Places the building that the player has chosen in the store. False if none is chosen.
    virtual bool placeChosen(int column, int row) = 0;
    // Moves a building from the map to the store. If it belongs to the selected line of walls, moves the
    // whole line.
    virtual void RemoveBuilding(Building* building) = 0;
};

class WallLineTool {
public:
    WallLineTool(SelfScene& scene, WallStore& store) : m_scene(scene), m_store(store) {}

    // Shows the arrows around a wall, if the store has walls.
    void ShowWallButton(INode* wall);
    void HideWallButton();

    // x and y are points of the map. A drag has to begin on one of the arrows.
    void OnTouchDown(int x, int y);
    void OnTouchMove(int x, int y);
    void OnTouchUp();

private:
    void HideTestWall();  // removes the walls that this drag has placed so far

    SelfScene& m_scene;
    WallStore& m_store;
    std::array<engine::Ptr<INode>, 4> m_arrows;
    bool m_dragging = false;
    int m_kind = 0, m_level = 0, m_column = 0, m_row = 0;  // values of the piece between the arrows
    engine::Point m_middle;         // the middle of the piece between the arrows, on the map
    std::vector<Building*> m_laid;  // walls that this drag has placed so far
};
