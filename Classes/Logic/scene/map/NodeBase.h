// The marks around a building that is being moved: tiles under it, green where it fits, else red, and arrows
// at its four sides. Their position is the top corner of the cells that it covers.
#pragma once

#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/render/SpriteBatch.h"

class NodeBase : public engine::SpriteBatch {
public:
    explicit NodeBase(const std::string& picture = "map/MoveBase.png.pvr.ccz");
    // Sizes in cells, the road included.
    void SetBaseInfo(const AreaInfo& area, int fullWidth, int fullHeight, bool enabled);
    void SetBaseEnable(bool enabled);
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }

private:
    void ShowBase();

    AreaInfo m_area;
    int m_across = 0, m_down = 0;
    bool m_enabled = false;
};

// A golden line around the cells of the selected building.
class ChosenLine : public engine::Node {
public:
    void SetSize(int fullWidth, int fullHeight, float halfCellWidth, float halfCellHeight);
};

class MoveArrowTip : public engine::Node {
public:
    static MoveArrowTip* GetMoveArrowTip(int fullWidth, int fullHeight, float halfCellWidth,
                                         float halfCellHeight);
    void SetSize(int fullWidth, int fullHeight, float halfCellWidth, float halfCellHeight);
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }
};
