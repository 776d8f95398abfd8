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
    float rises;
};
constexpr Room rooms[] = {
    {.size = {300, 76}, .rises = 310}, {.size = {210, 30}, .rises = 30}, {.size = {150, 30}, .rises = 62}};
static_assert(std::size(rooms) == OfSoldier + 1);  // `OfSoldier` is the last kind

constexpr float Pace = 520;  // speed of bars that give way, in map units a second
constexpr Size HeadSize{110, 100};
constexpr float FaceAbove = 115;  // height above the hero's feet

struct Bars {
    INode* node;
    LateNode* group;
    D_ProgressEx* health;
    Kind kind;
    Point place;  // the middle of the lower edge
    Rect box() const {
        const Size size = rooms[kind].size;
        return {place - Point{size.width / 2, 0}, size};
    }
};

struct Taken {
    const INode* by;
    Rect place;
};

std::optional<Bars> barsOf(INode* unit) {
    auto* group =
        unit && !unit->hidden ? static_cast<LateNode*>(unit->findChild(HealthBar::GroupTag)) : nullptr;
    auto* health = group ? static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag)) : nullptr;
    if (!health || !health->isVisible()) return {};
    const Kind kind = group->findChild(HealthBar::LevelTag) ? OfHero
                      : unit->GetMoveState()                ? OfSoldier
                                                            : OfHouse;
    Point tip = unit->GetTipPoint();
    // Bars of heroes and of small buildings, such as hedges, are placed lower.
    constexpr float aboveHat = 25, ofHedge = 0.2f;
    if (kind == OfHero && !unit->GetNodeInfo()->isBoss()) tip.y -= aboveHat;
    if (kind == OfHouse && unit->GetNodeInfo()->base.baseWidth <= 2) tip.y *= ofHedge;
    return Bars{unit, group, health, kind, unit->drawnAt() + tip * unit->getScale()};
}

// Lets a bar pulse while its unit has less than a quarter of its health.
void beat(D_ProgressEx& health, float time) {
    constexpr float nearly = 0.25f, swells = 0.18f, perSecond = 1.6f, pi = std::numbers::pi_v<float>;
    const bool falls = float(health.GetCurrentValue()) < nearly * float(health.GetMaximum());
    health.setScale(falls ? 1 + swells * std::max(0.f, std::sin(2 * pi * perSecond * time)) : 1);
}

// Moves the bars up until they cover nothing in `taken`. If that is too far, they stay where they were.
void rise(Bars& bars, const std::vector<Taken>& taken) {
    const float from = bars.place.y;
    const auto isHit = [&](const Taken& other) {
        return other.by != bars.node && other.place.intersects(bars.box());
    };
    for (auto other = taken.begin(); (other = std::ranges::find_if(taken, isHit)) != taken.end();) {
        bars.place.y = other->place.maxY() + 1;
        if (bars.place.y > from + rooms[bars.kind].rises) return void(bars.place.y = from);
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
        const Point face = unit->drawnAt() + Point{0, FaceAbove};
        taken.push_back({unit, {face - Point{HeadSize.width / 2, HeadSize.height / 2}, HeadSize}});
    }
    // Within each kind from the front, which is lower on the map, to the back.
    std::ranges::stable_sort(all, {}, [](const Bars& bars) { return std::pair(bars.kind, bars.place.y); });
    for (Bars& bars : all) {
        rise(bars, taken);
        taken.push_back({bars.node, bars.box()});
        if (bars.kind != OfSoldier) bars.group->waitFor(m_layer);
        beat(*bars.health, m_time);
        const float scale = bars.node->getScale(), now = bars.group->getPositionY(), most = Pace * dt / scale;
        const float wanted = (bars.place.y - bars.node->drawnAt().y) / scale;
        bars.group->setPositionY(now + std::clamp(wanted - now, -most, most));
    }
    m_taken.clear();
    const auto soldiers = std::ranges::count(all, OfSoldier, &Bars::kind);  // they are at the end of `taken`
    for (size_t i = 0; i + size_t(soldiers) < taken.size(); ++i) m_taken.push_back(taken[i].place);
}

void BarRows::clear() {
    m_taken.clear();
    m_houses.clear();
    if (m_layer) m_layer->remove();
}
