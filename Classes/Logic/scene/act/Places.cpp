#include "Classes/Logic/scene/act/Places.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr float Flat = 2;  // the map is seen at an angle: distances look half as long in y as in x
constexpr float Impossible = 1e6f;

float far(Point way) { return Point{way.x, way.y * Flat}.length(); }

}  // namespace

// Soldiers are drawn smaller than elsewhere, and heroes larger, so that they are found in a crowd; largest on
// screens that aren't wide.
float sizeInFight(const NodeInfo& kind) {
    constexpr float soldiers = 0.86f;
    if (kind.isBoss()) return 1;
    if (kind.isSoldier()) return soldiers;
    const Size window = Director::winSize();
    return window.width < 1.5f * window.height ? 1.25f : 1.15f;
}

Places::Figure Places::figureOf(const INode& fighter) {
    const NodeInfo& kind = *fighter.GetNodeInfo();
    if (kind.isSoldier()) return {.half = 38, .height = 104, .legs = 48};
    if (kind.isBoss()) return {.half = 0.55f * float(kind.shadowSize), .height = 380, .legs = 110};
    const float size = sizeInFight(kind);
    return {
        .half = 78 * size, .height = 200 * size, .legs = 48 * size, .flies = fighter.layerKind == LayerAbove};
}

bool Places::isFree(Point at, const Figure& figure, float room) const {
    return std::ranges::none_of(m_taken, [&](const Taken& other) {
        const Point way = other.at - at;
        if (std::abs(way.x) >= room * (other.figure.half + figure.half)) return false;
        // The figure in front may hide the legs of the other.
        const Figure &front = way.y > 0 ? figure : other.figure, &behind = way.y > 0 ? other.figure : figure;
        return std::abs(way.y) < room * (front.height - (behind.flies ? 0 : behind.legs));
    });
}

bool Places::isInHouse(Point at, int widerThan) const {
    int area = -1;
    const Point cell = m_map.grid().GetCellPosition(int(at.x), int(at.y), &area);
    const INode* house = area < 0 ? nullptr : m_map.grid().GetNodeByCell(area, int(cell.x), int(cell.y));
    if (!house || house->hidden || !house->GetNodeInfo()) return false;
    const NodeBaseInfo& body = house->GetNodeInfo()->base;
    const float column = cell.x - float(house->column), row = cell.y - float(house->row);
    return body.baseWidth > widerThan && column >= 0 && row >= 0 && column < float(body.baseWidth) &&
           row < float(body.baseHeight);
}

float Places::hiddenByHouse(Point at, const Figure& figure) const {
    constexpr float roof = 190;  // height of a building, which hides the ground behind it
    constexpr int wall = 2;      // cells
    if (isInHouse(at)) return Impossible;
    float price = 0;
    for (const float part : {0.3f, 0.65f})
        if (isInHouse(at - Point{0, roof - part * figure.height}, wall)) price += figure.height;
    return price;
}

// Returns a penalty for places behind a wall or building, seen from the fighter's own position.
float Places::acrossWalls(Point home, Point at) const {
    constexpr float price = 300;
    for (const float part : {0.25f, 0.5f, 0.75f})
        if (isInHouse(home + (at - home) * part)) return price;
    return 0;
}

// Returns the best free place that it finds within `reach`, or nothing.
std::optional<Point> Places::nearest(const Wish& wish, const Figure& figure, float reach, float room) const {
    constexpr float pi = std::numbers::pi_v<float>;
    // For soldiers a place near their own position counts more than for heroes.
    const float ofHome = figure.half < 50 ? 1.2f : 0.7f;
    const float step = figure.half;
    std::optional<Point> best;
    float least = Impossible;
    const auto consider = [&](Point at) {
        const float price = ofHome * far(at - wish.home) + far(at - wish.drawn);
        if (price >= least || !isFree(at, figure, room)) return;
        const float all = price + hiddenByHouse(at, figure) + acrossWalls(wish.home, at);
        if (all < least) {
            least = all;
            best = at;
        }
    };
    for (const Point at : {wish.drawn, wish.had})
        if (far(at - wish.home) <= reach) consider(at);
    for (float ring = 0; ring <= reach && ofHome * ring < least; ring += step) {
        const int places = std::max(1, int(2 * pi * ring / step));
        for (int i = 0; i < places; ++i) {
            const float angle = 2 * pi * float(i) / float(places);
            consider(wish.home + Point{ring * std::cos(angle), ring * std::sin(angle) / Flat});
        }
    }
    return best;
}

Point Places::take(const INode& fighter, const Wish& wish) {
    constexpr float eases = 0.85f, bears = 0.4f;
    const Figure figure = figureOf(fighter);
    const bool isSoldier = fighter.GetNodeInfo()->isSoldier();
    float reach = isSoldier ? 400 : 480;
    const bool stays = wish.keeps && far(wish.had - wish.home) <= 1.5f * reach && !isInHouse(wish.had);
    // Soldiers accept a crowded place, and look for a better one only now and then.
    const bool bearable = stays && isSoldier && isFree(wish.had, figure, bears);
    std::optional<Point> place;
    if ((bearable && !wish.looksAround) || (stays && isFree(wish.had, figure, eases))) place = wish.had;
    if (!place) place = nearest(wish, figure, reach, 1);
    if (!place && bearable) place = wish.had;
    // In a dense crowd fighters are placed closer together, and further away.
    for (float room = 0.8f; !place && room > 0.3f; room -= 0.2f)
        place = nearest(wish, figure, reach *= 1.15f, room);
    m_taken.push_back({place.value_or(wish.had), figure});
    return m_taken.back().at;
}
