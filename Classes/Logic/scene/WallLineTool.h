// Lays lines of walls in the layout editors: four arrows stand around a wall piece, and dragging one of them
// away from it lays as many pieces as the store still has.
#pragma once

#include <array>
#include <vector>

#include "Classes/Logic/scene/SelfScene.h"

// What an editor keeps of what isn't on its map.
class WallStore {
public:
    // Walls only, in the order in which they are laid: those of this kind and level first.
    virtual std::vector<Building*> storedWalls(int kind, int level) const = 0;
    // They stand on the map now.
    virtual void wallsLaid(const std::vector<Building*>& walls) = 0;

protected:
    ~WallStore() = default;
};

// Whose base is laid out, and what else he keeps.
class LayoutOwner : public WallStore {
public:
    virtual PlayerBase& player() = 0;
    // Taps on buildings send them back.
    virtual bool IsRemoving() const { return false; }
    // Puts one of those that the player has chosen on a cell. False when none is chosen.
    virtual bool placeChosen(int column, int row) = 0;
    // Back from the map.
    virtual void RemoveBuilding(Building* building) = 0;
};

class WallLineTool {
public:
    WallLineTool(SelfScene& scene, WallStore& store) : m_scene(scene), m_store(store) {}

    // Nothing appears when the store has no walls.
    void ShowWallButton(INode* wall);
    void HideWallButton();

    // Points on the map. A drag begins on one of the arrows.
    void OnTouchDown(int x, int y);
    void OnTouchMove(int x, int y);
    void OnTouchUp();

private:
    void HideTestWall();

    SelfScene& m_scene;
    WallStore& m_store;
    std::array<engine::Ptr<INode>, 4> m_arrows;
    bool m_dragging = false;
    int m_kind = 0, m_level = 0, m_column = 0, m_row = 0;  // of the piece in the middle
    engine::Point m_middle;
    std::vector<Building*> m_laid;  // by this drag, so far
};
