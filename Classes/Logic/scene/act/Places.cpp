#include "Classes/Logic/scene/act/Places.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr float Flat = 2;  // the map is seen at an angle: distances look half as long in y as in x
constexpr float Impossible = 1e6f;

// Returns the length on the ground of a way on the screen.
float lengthOf(Point way) { return Point{way.x, way.y * Flat}.length(); }

}  // namespace

// Soldiers are drawn smaller than elsewhere, and heroes larger, so that they are found in a crowd; largest on
// screens that aren't wide.
float sizeInFight(const NodeInfo& kind) {
    constexpr float ofSoldier = 0.86f, ofHero = 1.15f, onNarrowScreen = 1.25f, narrow = 1.5f;
    if (kind.isBoss()) return 1;
    if (kind.isSoldier()) return ofSoldier;
    const Size window = Director::winSize();
    return window.width < narrow * window.height ? onNarrowScreen : ofHero;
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
        // The figure in front, which is lower on the map, may hide the legs of the other.
        const bool otherIsBehind = way.y > 0;
        const Figure &front = otherIsBehind ? figure : other.figure,
                     &behind = otherIsBehind ? other.figure : figure;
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

// Returns the penalty for a place behind a building: the more of two points of the figure are hidden, the
// higher.
float Places::penaltyBehindHouse(Point at, const Figure& figure) const {
    constexpr float roof = 190;  // height of a building, which hides the ground behind it
    constexpr int wall = 2;      // width of a wall in cells; walls are too low to hide a fighter
    if (isInHouse(at)) return Impossible;
    float penalty = 0;
    for (const float part : {0.3f, 0.65f})
        if (isInHouse(at - Point{0, roof - part * figure.height}, wall)) penalty += figure.height;
    return penalty;
}

// Returns a penalty if a wall or building is between the fighter's home and the place.
float Places::penaltyAcrossWalls(Point home, Point at) const {
    constexpr float penalty = 300;
    for (const float part : {0.25f, 0.5f, 0.75f})
        if (isInHouse(home + (at - home) * part)) return penalty;
    return 0;
}

// Returns the best free place that it finds within `reach`, or nothing. Tries `drawn` and `had`, and then
// rings around `home`, until these are further away than the best place so far.
std::optional<Point> Places::nearest(const Wish& wish, const Figure& figure, float reach, float room) const {
    constexpr float pi = std::numbers::pi_v<float>;
    // For soldiers a place near their home counts more than for heroes.
    constexpr float widestSoldier = 50;
    const float weightOfHome = figure.half < widestSoldier ? 1.2f : 0.7f;
    const float step = figure.half;
    std::optional<Point> best;
    float priceOfBest = Impossible;  // distance of the best place, with its penalties
    const auto consider = [&](Point at) {
        const float distance = weightOfHome * lengthOf(at - wish.home) + lengthOf(at - wish.drawn);
        if (distance >= priceOfBest || !isFree(at, figure, room)) return;
        const float price = distance + penaltyBehindHouse(at, figure) + penaltyAcrossWalls(wish.home, at);
        if (price < priceOfBest) {
            priceOfBest = price;
            best = at;
        }
    };
    for (const Point at : {wish.drawn, wish.had})
        if (lengthOf(at - wish.home) <= reach) consider(at);
    for (float ring = 0; ring <= reach && weightOfHome * ring < priceOfBest; ring += step) {
        const int places = std::max(1, int(2 * pi * ring / step));
        for (int i = 0; i < places; ++i) {
            const float angle = 2 * pi * float(i) / float(places);
            consider(wish.home + Point{ring * std::cos(angle), ring * std::sin(angle) / Flat});
        }
    }
    return best;
}

Point Places::take(const INode& fighter, const Wish& wish) {
    constexpr float usualRoom = 1, enoughToStay = 0.85f, enoughInCrowd = 0.4f;
    const Figure figure = figureOf(fighter);
    const bool isSoldier = fighter.GetNodeInfo()->isSoldier();
    float reach = isSoldier ? 400 : 480;
    const float farthest = 1.5f * reach;
    const bool mayStay = wish.keeps && lengthOf(wish.had - wish.home) <= farthest && !isInHouse(wish.had);
    // Soldiers accept a crowded place, and look for a better one only now and then.
    const bool acceptsCrowd = mayStay && isSoldier && isFree(wish.had, figure, enoughInCrowd);
    const bool stays =
        (acceptsCrowd && !wish.looksAround) || (mayStay && isFree(wish.had, figure, enoughToStay));
    std::optional<Point> place;
    if (stays) place = wish.had;
    if (!place) place = nearest(wish, figure, reach, usualRoom);
    if (!place && acceptsCrowd) place = wish.had;
    // In a dense crowd fighters are placed closer together, and further away.
    for (float room = 0.8f; !place && room > 0.3f; room -= 0.2f) {
        reach *= 1.15f;
        place = nearest(wish, figure, reach, room);
    }
    const Point at = place.value_or(wish.had);
    m_taken.push_back({at, figure});
    return at;
}
