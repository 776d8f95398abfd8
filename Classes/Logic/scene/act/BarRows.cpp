#include "Classes/Logic/scene/act/BarRows.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Widgets/D_ProgressEx.h"

using namespace engine;

namespace {

constexpr float Pace = 520;       // map units a second, so that none jumps
constexpr Size Room{184, 52};     // of a hero's health and rage, above his head; in map units
constexpr Size Face{104, 62};     // half of it
constexpr float FaceAbove = 115;  // his feet

constexpr Size Head{110, 100};

Rect around(Point middle, Size size) { return {middle - Point{size.width / 2, size.height / 2}, size}; }

struct Bars {
    INode* node;
    LateNode* group;
    D_ProgressEx* health;
    Point place;
    bool hurt;
    float height() const { return (place.y - node->drawnAt().y) / node->getScale(); }
    bool covers(const Bars& other, float height = 1) const {
        return std::abs(place.x - other.place.x) < Room.width &&
               std::abs(place.y - other.place.y) < Room.height * height;
    }
};

struct Group {
    LateNode* node = nullptr;
    D_ProgressEx* health = nullptr;
};
Group groupOf(const INode* unit) {
    auto* group =
        unit && !unit->hidden ? static_cast<LateNode*>(unit->findChild(HealthBar::GroupTag)) : nullptr;
    return {group, group ? static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag)) : nullptr};
}

std::optional<Bars> barsOf(INode* fighter) {
    const auto [group, health] = groupOf(fighter);
    if (!health || !group->findChild(HealthBar::LevelTag)) return {};
    // Close to his hat: a hero's picture has room above for what he swings.
    constexpr float roomAbove = 25;
    Point tip = fighter->GetTipPoint();
    if (!fighter->GetNodeInfo()->isBoss()) tip.y -= roomAbove;
    tip = fighter->drawnAt() + tip * fighter->getScale();
    constexpr float seen = 0.97f;  // less is no line on his bar
    const bool hurt = float(health->GetCurrentValue()) < seen * float(health->GetMaximum());
    return Bars{fighter, group, health, tip, hurt};
}

// It is seen for some seconds after each blow.
std::optional<Bars> barOf(INode* house) {
    const auto [group, health] = groupOf(house);
    if (!health || !health->isVisible()) return {};
    // The picture of a hedge has room above it.
    const float full = house->GetNodeInfo()->base.baseWidth > 2 ? 1 : 0.2f;
    const Point tip = house->GetTipPoint() * house->getScale();
    return Bars{house, group, health, house->getPosition() + Point{tip.x, tip.y * full}, true};
}

Point faceOf(const INode& hero) { return hero.drawnAt() + Point{0, FaceAbove}; }

// The bar of one who is about to fall beats.
void beat(D_ProgressEx& health, float time) {
    constexpr float nearly = 0.25f, swells = 0.18f, perSecond = 1.6f, pi = std::numbers::pi_v<float>;
    const bool falls = float(health.GetCurrentValue()) < nearly * float(health.GetMaximum());
    health.setScale(falls ? 1 + swells * std::max(0.f, std::sin(2 * pi * perSecond * time)) : 1);
}

// So high that it lies neither upon the bars below nor upon anybody's face.
void rise(Bars& bars, const std::vector<Bars>& below, const std::vector<Point>& faces) {
    constexpr float most = 2 * Room.height, nearly = 0.99f;
    const float highest = bars.place.y + most;
    // Higher up it may meet one that has had to rise itself.
    for (float from = -1; from != bars.place.y && bars.place.y < highest;) {
        from = bars.place.y;
        for (const Bars& other : below)
            if (bars.covers(other, nearly)) bars.place.y = other.place.y + Room.height;
        for (const Point at : faces)
            if (std::abs(bars.place.x - at.x) < Face.width && std::abs(bars.place.y - at.y) < Face.height &&
                at != faceOf(*bars.node))
                bars.place.y = at.y + Face.height;
    }
}

}  // namespace

void BarRows::layOver(NormalMap& map) {
    constexpr int aboveNumbers = 2;
    Node* content = map.GetContentNode();
    if (m_layer && m_layer->getParent() == content) return;
    auto* layer = autoreleased(new LateLayer);
    content->addChild(layer, aboveNumbers);
    m_layer = Weak<LateLayer>(layer);
}

void BarRows::step(NormalMap& map, const std::vector<INode*>& fighters, float dt) {
    layOver(map);
    m_time += dt;
    std::vector<Bars> hurt, whole;
    std::vector<Point> faces;
    for (INode* fighter : fighters)
        if (const auto bars = barsOf(fighter)) {
            bars->group->waitFor(m_layer);
            (bars->hurt ? hurt : whole).push_back(*bars);
            // A boss is so large that whoever stands before him has his bars on him.
            if (!fighter->GetNodeInfo()->isBoss()) faces.push_back(faceOf(*fighter));
        }
    // Levels are read before the fight; one's own are written on their cards.
    for (const auto* group : {&hurt, &whole})
        for (const Bars& bars : *group)
            bars.group->findChild(HealthBar::LevelTag)
                ->setVisible(hurt.empty() && !SideRings::isOwn(bars.node));
    // From the front, which is below, to the back; those of houses give way to all others.
    std::ranges::stable_sort(hurt, {}, [](const Bars& bars) { return bars.place.y; });
    std::erase_if(m_houses, [](const auto& house) { return !house; });
    for (const auto& house : m_houses)
        if (const auto bar = barOf(house)) {
            bar->group->waitFor(m_layer);
            hurt.push_back(*bar);
        }
    std::vector<Bars> seen;
    for (Bars bars : hurt) {
        const float place = bars.place.y;
        rise(bars, seen, faces);
        // That of a house is seen close to its roof, or would hang in the air as if it were somebody's.
        const bool isHouse = !bars.group->findChild(HealthBar::LevelTag);
        if (isHouse && bars.place.y > place + Room.height / 4) {
            bars.group->setVisible(false);
            continue;
        }
        seen.push_back(bars);
        const float scale = bars.node->getScale(), now = bars.group->getPositionY();
        const float wanted = bars.height();
        bars.group->setVisible(true);
        beat(*bars.health, m_time);
        bars.group->setPositionY(now + std::clamp(wanted - now, -Pace * dt / scale, Pace * dt / scale));
    }
    for (const Bars& bars : whole) {
        bars.group->setPositionY(bars.height());
        const auto meets = [&](const Bars& other) { return other.node != bars.node && bars.covers(other); };
        bars.group->setVisible(std::ranges::none_of(seen, meets) && std::ranges::none_of(whole, meets));
    }
    m_taken.clear();
    for (const auto* group : {&seen, &whole})
        for (const Bars& bars : *group)
            if (bars.group->isVisible())
                m_taken.push_back(around(bars.place + Point{0, Room.height / 2}, Room));
    for (const Point at : faces) m_taken.push_back(around(at, Head));
}

void BarRows::clear() {
    m_taken.clear();
    m_houses.clear();
    if (m_layer) m_layer->remove();
}
