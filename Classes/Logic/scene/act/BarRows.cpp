#include "Classes/Logic/scene/act/BarRows.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Widgets/D_ProgressEx.h"

using namespace engine;

namespace {

// In the order in which bars are placed: later ones make room for earlier ones.
enum Kind { OfHero, OfHouse, OfSoldier };

// The size of a unit's bars on the map, and how far they may be moved up before it is unclear whose they are.
struct Room {
    Size size;
    float mostRise;
};
Room roomOf(Kind kind) {
    switch (kind) {
        case OfHero: return {.size = {300, 76}, .mostRise = 310};
        case OfHouse: return {.size = {210, 30}, .mostRise = 30};
        case OfSoldier: break;
    }
    return {.size = {150, 30}, .mostRise = 62};
}

struct Bars {
    INode* node;  // the unit with these bars
    LateNode* group;
    D_ProgressEx* health;
    Kind kind;
    Point place;  // the middle of the lower edge
    Rect box() const {
        const Size size = roomOf(kind).size;
        return {place - Point{size.width / 2, 0}, size};
    }
};

// An area that other units' bars shouldn't cover.
struct Taken {
    const INode* by;
    Rect area;
};

// Returns the area of a hero's face.
Rect faceOf(const INode& hero) {
    constexpr Size size{110, 100};
    constexpr float aboveFeet = 115;  // height of the face's middle above the feet
    const Point middle = hero.drawnAt() + Point{0, aboveFeet};
    return {middle - Point{size.width / 2, size.height / 2}, size};
}

// Finds out the kind of a unit: only heroes have a level, and buildings can't move.
Kind kindOf(const INode& unit, const Node& group) {
    if (group.findChild(HealthBar::LevelTag)) return OfHero;
    return unit.GetMoveState() ? OfSoldier : OfHouse;
}

// Returns the unit's bars at their usual place, where they are if no other bars are near. Returns nothing if
// the unit shows no bars.
std::optional<Bars> barsOf(INode* unit) {
    auto* group =
        unit && !unit->hidden ? static_cast<LateNode*>(unit->findChild(HealthBar::GroupTag)) : nullptr;
    auto* health = group ? static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag)) : nullptr;
    if (!health || !health->isVisible()) return {};
    const Kind kind = kindOf(*unit, *group);
    Point tip = unit->GetTipPoint();
    // Bars of heroes and of small buildings, such as hedges, are placed lower.
    constexpr float heightOfHat = 25, partForHedge = 0.2f;
    constexpr int hedge = 2;  // cells
    if (kind == OfHero && !unit->GetNodeInfo()->isBoss()) tip.y -= heightOfHat;
    if (kind == OfHouse && unit->GetNodeInfo()->base.baseWidth <= hedge) tip.y *= partForHedge;
    return Bars{.node = unit,
                .group = group,
                .health = health,
                .kind = kind,
                .place = unit->drawnAt() + tip * unit->getScale()};
}

// Lets a bar pulse while its unit has less than a quarter of its health.
void pulse(D_ProgressEx& health, float time) {
    constexpr float quarter = 0.25f, growth = 0.18f, perSecond = 1.6f, pi = std::numbers::pi_v<float>;
    const bool isWeak = float(health.GetCurrentValue()) < quarter * float(health.GetMaximum());
    health.setScale(isWeak ? 1 + growth * std::max(0.f, std::sin(2 * pi * perSecond * time)) : 1);
}

// Returns the first area of another unit that these bars cover; null: none.
const Taken* coveredBy(const Bars& bars, const std::vector<Taken>& taken) {
    const auto found = std::ranges::find_if(taken, [&](const Taken& other) {
        return other.by != bars.node && other.area.intersects(bars.box());
    });
    return found == taken.end() ? nullptr : &*found;
}

// Moves the bars up until they cover nothing in `taken`. If that is too far, they stay where they were.
void rise(Bars& bars, const std::vector<Taken>& taken) {
    const float from = bars.place.y, highest = from + roomOf(bars.kind).mostRise;
    while (const Taken* other = coveredBy(bars, taken)) {
        bars.place.y = other->area.maxY() + 1;
        if (bars.place.y > highest) {
            bars.place.y = from;
            return;
        }
    }
}

// Moves a group of bars towards its new place, so that it doesn't jump. A group that has just appeared is
// placed there at once.
void moveGroup(const Bars& bars, float dt, bool wasShown) {
    constexpr float pace = 520;  // map units a second
    const float scale = bars.node->getScale(), now = bars.group->getPositionY(), most = pace * dt / scale;
    const float wanted = (bars.place.y - bars.node->drawnAt().y) / scale;
    bars.group->setPositionY(wasShown ? now + std::clamp(wanted - now, -most, most) : wanted);
}

}  // namespace

// Adds the layer of the bars to the map if the map doesn't have it yet.
void BarRows::addLayer(NormalMap& map) {
    constexpr int aboveNumbers = 2;
    Node* content = map.GetContentNode();
    if (m_layer && m_layer->getParent() == content) return;
    auto* layer = autoreleased(new LateLayer);
    content->addChild(layer, aboveNumbers);
    m_layer = layer;
}

void BarRows::step(NormalMap& map, const std::vector<INode*>& fighters, float dt) {
    addLayer(map);
    m_time += dt;
    m_taken.clear();
    std::erase_if(m_houses, [](const auto& house) { return !house; });
    std::vector<INode*> units = fighters;
    units.insert(units.end(), m_houses.begin(), m_houses.end());
    std::vector<Bars> all;
    std::vector<Taken> taken;
    for (INode* unit : units) {
        const auto bars = barsOf(unit);
        if (!bars) continue;
        all.push_back(*bars);
        // Bosses' faces aren't kept free: they are so large that the bars of units in front of them are drawn
        // there.
        if (bars->kind != OfHero || unit->GetNodeInfo()->isBoss()) continue;
        taken.push_back({unit, faceOf(*unit)});
        m_taken.push_back(taken.back().area);
    }
    // Within each kind from the front, which is lower on the map, to the back.
    std::ranges::stable_sort(all, {}, [](const Bars& bars) { return std::pair(bars.kind, bars.place.y); });
    std::vector<const Node*> shown;
    for (Bars& bars : all) {
        rise(bars, taken);
        taken.push_back({bars.node, bars.box()});
        if (bars.kind != OfSoldier) {
            m_taken.push_back(bars.box());
            bars.group->waitFor(m_layer);
        }
        pulse(*bars.health, m_time);
        moveGroup(bars, dt, std::ranges::find(m_shown, bars.group) != m_shown.end());
        shown.push_back(bars.group);
    }
    m_shown = std::move(shown);
}

void BarRows::clear() {
    m_taken.clear();
    m_shown.clear();
    m_houses.clear();
    if (m_layer) m_layer->remove();
}
