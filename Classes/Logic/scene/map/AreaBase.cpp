#include "Classes/Logic/scene/map/AreaBase.h"

#include "engine/base/FormatText.h"

using namespace engine;

AreaBase::AreaBase(const MapGrid& grid, const AreaInfo& area) : m_grid(grid), m_area(area) {
    constexpr int manyPlates = 29;
    init(formatText("map/MapBase%d.png.pvr.ccz", area.MapBaseType), manyPlates);
    setPosition(area.PositionX, area.PositionY);
}

// Whether buildings with this id stand on grass: wild ones and mousetraps.
static bool isOnGrass(int building) {
    constexpr int firstPlant = 101, lastPlant = 219, firstTrap = 51, lastTrap = 60;
    return (building >= firstPlant && building <= lastPlant) ||
           (building >= firstTrap && building <= lastTrap);
}

// Returns the part of the picture with a plate. It has paved plates of 1 to 6 tiles a side, one below the
// other, and beside them two of grass.
Rect AreaBase::pictureOf(int building, int tiles) const {
    const float width = 2 * m_area.CellWidth / m_area.MapBaseScale;
    const float height = 2 * m_area.CellHeight / m_area.MapBaseScale;
    if (isOnGrass(building) && tiles == 2)
        return {std::trunc(2 * width), std::trunc(height), std::trunc(2 * width), std::trunc(2 * height)};
    if (isOnGrass(building) && tiles == 3)
        return {std::trunc(3 * width), std::trunc(3 * height), std::trunc(3 * width), std::trunc(3 * height)};
    float top = 0;
    for (int i = 1; i < tiles; ++i) top = std::trunc(top + height * i);
    return {0, top, std::trunc(width * tiles), std::trunc(height * tiles)};
}

void AreaBase::AddBase(const INode* node, int building, const CellBlock& covered, int road) {
    constexpr int largest = 6;
    const int tiles = covered.width / 2;
    if (road == 0 || tiles < 1 || tiles > largest || m_plates.count(node)) return;
    Sprite* plate = Sprite::create(getTexture(), pictureOf(building, tiles));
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
