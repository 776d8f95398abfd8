// The marks around a building that is selected or being moved: tiles under it, a line around it, and arrows
// at its four sides. Their position is the top corner of the cells that the building covers. `fullWidth` and
// `fullHeight` are the number of these cells, the road around the building included; `area` gives their size.
#pragma once

#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/render/SpriteBatch.h"

// The tiles under a building or a whole area, each two cells wide and high. With `enabled` false they are
// red: the building doesn't fit there.
class NodeBase : public engine::SpriteBatch {
public:
    explicit NodeBase(const std::string& picture = "map/MoveBase.png.pvr.ccz");
    void SetBaseInfo(const AreaInfo& area, int fullWidth, int fullHeight, bool enabled = true);
    void SetBaseEnable(bool enabled);
    // Moves the tiles by this distance from where they are.
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }

private:
    void ShowBase();

    AreaInfo m_area;
    int m_across = 0, m_down = 0;  // number of tiles along a row of cells, and along a column
    bool m_enabled = false;
};

// A line around the cells of the selected building: golden where the building fits, else red. Under a small
// building it hides most of the tiles, so that its colour has to show it, too.
class ChosenLine : public engine::Node {
public:
    void SetSize(const AreaInfo& area, int fullWidth, int fullHeight);  // the line is golden afterwards
    void SetFits(bool fits);
};

// The arrows, which show that the building can be dragged.
class MoveArrowTip : public engine::Node {
public:
    static MoveArrowTip* GetMoveArrowTip(const AreaInfo& area, int fullWidth, int fullHeight);
    void SetSize(const AreaInfo& area, int fullWidth, int fullHeight);
    // Moves the arrows by this distance.
    void setOffset(float dx, float dy) { setPosition(getPosition() + engine::Point{dx, dy}); }
};
