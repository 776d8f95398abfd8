#include "Classes/Logic/scene/map/NodeBase.h"

#include <cmath>
#include <numbers>

#include "engine/base/FormatText.h"

using namespace engine;

NodeBase::NodeBase(const std::string& picture) {
    constexpr int manyTiles = 30;
    init(picture, manyTiles);
}

void NodeBase::SetBaseInfo(const AreaInfo& area, int fullWidth, int fullHeight, bool enabled) {
    m_area = area;
    m_across = fullWidth / 2;
    m_down = fullHeight / 2;
    m_enabled = enabled;
    ShowBase();
}

void NodeBase::SetBaseEnable(bool enabled) {
    if (std::exchange(m_enabled, enabled) != enabled) ShowBase();
}

void NodeBase::ShowBase() {
    removeChildren();
    const float width = m_area.CellWidth, height = m_area.CellHeight;
    // The file has two tiles; the lower one is red.
    const Rect picture(0, m_enabled ? 0 : 2 * height + 9, 2 * width + 2, 2 * height + 2);
    for (int row = 0; row < m_down; ++row)
        for (int column = 0; column < m_across; ++column) {
            Sprite* tile = Sprite::create(getTexture(), picture);
            tile->setDiamond(true);
            tile->setPosition((column - row) * width, -(column + row + 1) * height);
            addChild(tile);
        }
}

void ChosenLine::SetSize(int fullWidth, int fullHeight, float halfCellWidth, float halfCellHeight) {
    removeChildren();
    const Point column = Point{halfCellWidth, -halfCellHeight} * float(fullWidth);
    const Point row = Point{-halfCellWidth, -halfCellHeight} * float(fullHeight);
    constexpr float thick = 5;  // thick enough to be seen from far away
    const Point corners[] = {{}, column, column + row, row};
    for (int i = 0; i < 4; ++i) {
        const Point from = corners[i], way = corners[(i + 1) % 4] - from;
        Sprite* side = Sprite::create("map/ChosenLine.png.pvr.ccz");
        side->setPosition(from + way * 0.5f);
        side->setScale(std::hypot(way.x, way.y) / side->getContentSize().width, thick);
        side->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        addChild(side);
    }
}

MoveArrowTip* MoveArrowTip::GetMoveArrowTip(int fullWidth, int fullHeight, float halfCellWidth,
                                            float halfCellHeight) {
    auto* tip = autoreleased(new MoveArrowTip);
    tip->SetSize(fullWidth, fullHeight, halfCellWidth, halfCellHeight);
    return tip;
}

void MoveArrowTip::SetSize(int fullWidth, int fullHeight, float halfCellWidth, float halfCellHeight) {
    removeChildren();
    // Half the length of each side.
    const Point column = Point{halfCellWidth, -halfCellHeight} * float(fullWidth / 2);
    const Point row = Point{-halfCellWidth, -halfCellHeight} * float(fullHeight / 2);
    constexpr float large = 1.5f, fromEdge = 0.7f;  // `fromEdge` is in cells
    const Point right{2 * halfCellWidth * fromEdge, 0}, up{0, 2 * halfCellHeight * fromEdge};
    const Point arrows[] = {row - right + up, column + right + up, row * 2 + column - right - up,
                            column * 2 + row + right - up};
    for (int i = 0; i < 4; ++i) {
        Sprite* arrow = Sprite::create(formatText("map/ArrowTip%d.png.pvr.ccz", i + 1));
        arrow->setPosition(arrows[i]);
        arrow->setScale(large);
        addChild(arrow);
    }
}
