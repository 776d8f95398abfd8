#include "Classes/Logic/scene/map/AreaBase.h"

#include "engine/base/FormatText.h"

using namespace engine;

AreaBase::AreaBase(const MapGrid& grid, const AreaInfo& area) : m_grid(grid), m_area(area) {
    constexpr int capacity = 29;  // the batch can hold more pictures
    init(formatText("map/MapBase%d.png.pvr.ccz", area.MapBaseType), capacity);
    setPosition(area.PositionX, area.PositionY);
}

// Plates consist of tiles, which cover 2 × 2 cells each.
static constexpr int CellsOfTile = 2, LargestPlate = 6;  // `LargestPlate`: tiles on each side

// Whether buildings with this id stand on grass: plants and mousetraps.
static bool isOnGrass(int nodeId) {
    constexpr int firstPlant = 101, lastPlant = 219, firstTrap = 51, lastTrap = 60;
    return (nodeId >= firstPlant && nodeId <= lastPlant) || (nodeId >= firstTrap && nodeId <= lastTrap);
}

// Returns the part of the picture that shows a plate with `tiles` tiles on each side. The paved plates are
// one below the other, from 1 tile to `LargestPlate`. At the right of those with 2 and with 3 tiles are grass
// plates of the same size.
Rect AreaBase::pictureOf(int nodeId, int tiles) const {
    const float width = CellsOfTile * m_area.CellWidth / m_area.MapBaseScale;
    const float height = CellsOfTile * m_area.CellHeight / m_area.MapBaseScale;
    if (isOnGrass(nodeId) && tiles == 2)
        return {std::trunc(2 * width), std::trunc(height), std::trunc(2 * width), std::trunc(2 * height)};
    if (isOnGrass(nodeId) && tiles == 3)
        return {std::trunc(3 * width), std::trunc(3 * height), std::trunc(3 * width), std::trunc(3 * height)};
    float top = 0;
    for (int i = 1; i < tiles; ++i) top = std::trunc(top + height * i);
    return {0, top, std::trunc(width * tiles), std::trunc(height * tiles)};
}

void AreaBase::AddBase(const INode* node, int nodeId, const CellBlock& covered, int road) {
    const int tiles = covered.width / CellsOfTile;
    if (road == 0 || tiles < 1 || tiles > LargestPlate || m_plates.contains(node)) return;
    Sprite* plate = Sprite::create(getTexture(), pictureOf(nodeId, tiles));
    plate->setAnchor({0.5f, 1});
    plate->setDiamond(true);
    plate->setScale(m_area.MapBaseScale);
    plate->setPosition(
        m_grid.GetMapPositionByCell(m_area.Id, covered.column, covered.row, CellPoint::TopCorner) -
        getPosition());
    addChild(plate);
    m_plates[node] = Ptr<Node>(plate);
}

void AreaBase::RemoveBase(const INode* node) {
    auto plate = m_plates.find(node);
    if (plate == m_plates.end()) return;
    plate->second->remove();
    m_plates.erase(plate);
}
