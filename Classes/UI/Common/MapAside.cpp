#include "Classes/UI/Common/MapAside.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Widgets/D_Control.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// The part of the screen that a building and the path around it take.
Rect groundOf(const NormalMap& map, const INode& house) {
    const CellBlock block = NormalMap::blockOf(&house, house.column, house.row);
    const int column = block.column + block.width, row = block.row + block.height;
    const float left = map.GetScenePoint(block.column, row).x, right = map.GetScenePoint(column, block.row).x;
    const float top = map.GetScenePoint(block.column, block.row).y, bottom = map.GetScenePoint(column, row).y;
    return {left, bottom, right - left, top - bottom};
}

bool isBetween(float at, float a, float b) {
    constexpr float tolerance = 2;
    return at >= std::min(a, b) - tolerance && at <= std::max(a, b) + tolerance;
}

}  // namespace

// Scrolls up or to the side, whichever is shorter.
void MapAside::uncover(NormalMap* map, const INode& house, const D_Control& buttons) {
    const float arrows = uiScaled(30);  // space for the arrows around a building that can be dragged
    const Size size = buttons.getContentSize();
    const Point lowerLeft = buttons.toWorld({}), upperRight = buttons.toWorld({size.width, size.height});
    const Rect ground = groundOf(*map, house);
    // How far the building has to move until it is above, to the right or to the left (negative) of the
    // buttons.
    const float up = upperRight.y + arrows - ground.minY();
    const float right = upperRight.x + arrows - ground.minX(), left = lowerLeft.x - arrows - ground.maxX();
    if (up <= 0 || right <= 0 || left >= 0) return;  // the building isn't covered
    const float aside = right < -left ? right : left;
    const Point way = std::abs(aside) < up ? Point{aside, 0} : Point{0, up};

    const Rect view = map->GetViewRect();
    if (m_map != map || !isAside()) m_before = view;  // else `comeBack` returns to the first position
    m_map = map;
    m_after = view;
    m_after->origin = view.origin - way * (1 / map->GetZoomScale());
    glide(*map, *m_after);
}

void MapAside::comeBack() {
    if (isAside()) glide(*m_map, *m_before);
    m_before.reset();
}

// Whether the map is still where `uncover` has moved it. Also true while it is scrolling, or if it has
// stopped at its edge.
bool MapAside::isAside() const {
    if (!m_map || !m_before) return false;
    const Rect view = m_map->GetViewRect();
    return isBetween(view.size.width, m_before->size.width, m_after->size.width) &&
           isBetween(view.minX(), m_before->minX(), m_after->minX()) &&
           isBetween(view.minY(), m_before->minY(), m_after->minY());
}

void MapAside::glide(NormalMap& map, const Rect& view) {
    constexpr float seconds = 0.3f;
    map.CameraMoveTo(int(view.midX()), int(view.midY()), seconds);
}
