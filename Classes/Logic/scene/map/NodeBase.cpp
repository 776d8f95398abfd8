#include "Classes/Logic/scene/map/NodeBase.h"

#include <cmath>
#include <numbers>

#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// The ways on the map from a cell to the next cell in its row, and to the next cell in its column.
Point nextColumn(const AreaInfo& area) { return {area.CellWidth / 2.f, -area.CellHeight / 2.f}; }
Point nextRow(const AreaInfo& area) { return {-area.CellWidth / 2.f, -area.CellHeight / 2.f}; }

}  // namespace

NodeBase::NodeBase(const std::string& picture) {
    constexpr int capacity = 30;  // the batch can hold more pictures
    init(picture, capacity);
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
    // The picture has two tiles, each a little larger than 2 × 2 cells. The lower tile is red.
    constexpr float larger = 2, toNextTile = 9;
    const Rect picture(0, m_enabled ? 0 : 2 * height + toNextTile, 2 * width + larger, 2 * height + larger);
    for (int row = 0; row < m_down; ++row)
        for (int column = 0; column < m_across; ++column) {
            Sprite* tile = Sprite::create(getTexture(), picture);
            tile->setDiamond(true);
            tile->setPosition((column - row) * width, -(column + row + 1) * height);
            addChild(tile);
        }
}

void ChosenLine::SetSize(const AreaInfo& area, int fullWidth, int fullHeight) {
    removeChildren();
    constexpr float thick = 5;  // thick enough to be seen from far away
    const Point right = nextColumn(area) * float(fullWidth), left = nextRow(area) * float(fullHeight);
    const Point corners[] = {{}, right, right + left, left};
    for (int i = 0; i < 4; ++i) {
        const Point from = corners[i], way = corners[(i + 1) % 4] - from;
        Sprite* side = Sprite::create("map/ChosenLine.png.pvr.ccz");
        side->setPosition(from + way * 0.5f);
        side->setScale(std::hypot(way.x, way.y) / side->getContentSize().width, thick);
        side->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        addChild(side);
    }
}

void ChosenLine::SetFits(bool fits) {
    constexpr Color3 asItIs{255, 255, 255}, goldToRed{229, 85, 135};
    for (Node* side : children()) static_cast<Sprite*>(side)->setColor(fits ? asItIs : goldToRed);
}

MoveArrowTip* MoveArrowTip::GetMoveArrowTip(const AreaInfo& area, int fullWidth, int fullHeight) {
    auto* tip = autoreleased(new MoveArrowTip);
    tip->SetSize(area, fullWidth, fullHeight);
    return tip;
}

void MoveArrowTip::SetSize(const AreaInfo& area, int fullWidth, int fullHeight) {
    removeChildren();
    constexpr float large = 1.5f, fromEdge = 0.7f;  // `fromEdge` is in cells
    // The ways from a corner to the middle of the next side, and from there to the arrow beside it.
    const Point alongRow = nextColumn(area) * float(fullWidth / 2);
    const Point alongColumn = nextRow(area) * float(fullHeight / 2);
    const Point right{area.CellWidth * fromEdge, 0}, up{0, area.CellHeight * fromEdge};
    const Point upperLeft = alongColumn - right + up, upperRight = alongRow + right + up;
    const Point lowerLeft = alongColumn * 2 + alongRow - right - up;
    const Point lowerRight = alongRow * 2 + alongColumn + right - up;
    int number = 0;
    for (const Point at : {upperLeft, upperRight, lowerLeft, lowerRight}) {
        Sprite* arrow = Sprite::create(formatText("map/ArrowTip%d.png.pvr.ccz", ++number));
        arrow->setPosition(at);
        arrow->setScale(large);
        addChild(arrow);
    }
}
