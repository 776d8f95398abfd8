#include "Classes/Logic/scene/act/Elbowroom.h"

#include <algorithm>
#include <limits>
#include <numbers>
#include <optional>
#include <span>

#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr float RoomOfShadow = 0.62f, RoomOfHero = 1.4f;  // in map units; heroes stand in rings
constexpr float Flat = 2;    // the ground is seen from above: half as deep as wide
constexpr float Pace = 520;  // map units a second, so that nobody jumps
constexpr float GoldenAngle = 2.4f;
// Around a boss, from before him to both sides; behind him nobody would be seen.
constexpr float Side = 1.8f, RowDepth = 70;

// Soldiers are a crowd, in which nobody is looked for.
constexpr float SizeOfSoldiers = 0.86f;
// They are found in any crowd. Where a screen isn't long, everybody is seen smaller.
float sizeOfHeroes() {
    const Size window = Director::winSize();
    return window.width < 1.5f * window.height ? 1.25f : 1.15f;
}

struct Body {
    Point place, aside;
    const NodeInfo& kind;
    int number;
    bool stands;
    bool hasPlace = false;  // around a boss
    int hiddenBy = 0;
    float room() const { return kind.shadowSize * (kind.isHero() ? RoomOfHero : RoomOfShadow); }
};
using Bodies = std::vector<Body*>;

float depth(Point way) { return Point{way.x, way.y * Flat}.length(); }

// 0: before him, towards us; growing to the right.
float angleOf(Point way) {
    constexpr float pi = std::numbers::pi_v<float>;
    const float angle = std::atan2(way.y * Flat, way.x) + pi / 2;
    return std::clamp(angle > pi ? angle - 2 * pi : angle, -Side, Side);
}

// As near to their wishes, which are sorted, as the gap between neighbours allows.
void spread(std::vector<float>& wishes, float gap) {
    struct Group {
        float sum;
        size_t count;
        float mean() const { return sum / float(count); }
    };
    std::vector<Group> groups;
    for (size_t i = 0; i < wishes.size(); ++i) {
        groups.push_back({wishes[i] - gap * float(i), 1});
        for (; groups.size() > 1 && groups.back().mean() < groups[groups.size() - 2].mean();) {
            const Group last = groups.back();
            groups.pop_back();
            groups.back().sum += last.sum;
            groups.back().count += last.count;
        }
    }
    size_t i = 0;
    for (const Group& group : groups)
        for (size_t k = 0; k < group.count; ++k, ++i) wishes[i] = group.mean() + gap * float(i);
    // The whole row stays where it is seen.
    const float over = std::max(0.f, wishes.back() - Side) + std::min(0.f, wishes.front() + Side);
    for (float& wish : wishes) wish -= over;
}

void surround(const Body& boss, Bodies fighters) {
    if (fighters.empty()) return;
    std::stable_sort(fighters.begin(), fighters.end(), [&](const Body* a, const Body* b) {
        return angleOf(a->place - boss.place) < angleOf(b->place - boss.place);
    });
    float widest = 0;
    for (const Body* fighter : fighters) widest = std::max(widest, fighter->room());
    const float first = boss.room() + widest, gap = 2 * widest / first;
    const size_t inRow = size_t(2 * Side / gap) + 1, rows = (fighters.size() + inRow - 1) / inRow;
    for (size_t row = 0; row < rows; ++row) {
        std::vector<float> angles;
        for (size_t i = row; i < fighters.size(); i += rows)
            angles.push_back(angleOf(fighters[i]->place - boss.place));
        spread(angles, gap);
        const float reach = first + RowDepth * float(row);
        for (size_t i = row, k = 0; i < fighters.size(); i += rows, ++k) {
            const Point at{reach * std::sin(angles[k]), -reach / Flat * std::cos(angles[k])};
            fighters[i]->aside = boss.place + at - fighters[i]->place;
        }
    }
}

// Two who would hide one another, unless they stand that far beside or behind each other. The first one gives way by
// so much of what is missing.
void part(Body& a, Body& b, Size wanted, int number, float firstGives = 0.5f) {
    Point way = b.place + b.aside - a.place - a.aside;
    if (std::abs(way.x) >= wanted.width || std::abs(way.y) >= wanted.height) return;
    const float flat = wanted.width / wanted.height;
    way.y *= flat;
    if (way.length() >= wanted.width) return;
    if (way.length() < 1) {  // the same place: each his own way out
        const float angle = GoldenAngle * float(number);
        way = {std::cos(angle), std::sin(angle)};
    }
    Point apart = way * (wanted.width / way.length() - 1);
    apart.y /= flat;
    a.aside = a.aside - apart * firstGives;
    b.aside = b.aside + apart * (1 - firstGives);
}

// Each as near to where the battle has him as lets all be seen. They begin where they were a moment ago, so that
// nobody jumps, also when one walks through a fight.
void partHeroes(const Bodies& heroes) {
    constexpr float staysAside = 0.9f;
    const Size wanted{252 * sizeOfHeroes(), 195 * sizeOfHeroes()};
    constexpr int rounds = 20;
    for (Body* hero : heroes)
        if (!hero->hasPlace) hero->aside = hero->aside * staysAside;
    for (int round = 0; round < rounds; ++round)
        for (size_t i = 0; i < heroes.size(); ++i)
            for (size_t k = i + 1; k < heroes.size(); ++k)
                part(*heroes[i], *heroes[k], wanted, heroes[i]->number + heroes[k]->number);
}

// Soldiers are a crowd: each face is seen, all of a hero, and nobody is far from his place. Those who walk in a
// row walk beside each other, too.
void loosen(Bodies soldiers, const Bodies& heroes) {
    constexpr float between = 88, strays = 24, most = 190;
    constexpr Size apart{between, between / Flat}, besideHeroes{118, 118 / Flat},
        beforeHeroes{165, 165 / Flat};
    constexpr int rounds = 3;
    for (Body* soldier : soldiers) {
        const float angle = GoldenAngle * float(soldier->number),
                    far = strays * float(1 + soldier->number % 2);
        soldier->aside = {far * std::cos(angle), far * std::sin(angle) / Flat};
    }
    std::ranges::stable_sort(soldiers, {}, [](const Body* soldier) { return soldier->place.x; });
    const auto others = [&](size_t i, auto&& meet) {
        for (size_t k = i + 1; k < soldiers.size(); ++k) {
            if (soldiers[k]->place.x - soldiers[i]->place.x > between + 2 * most) break;
            meet(*soldiers[k]);
        }
    };
    const auto clearHeroes = [&](Body& soldier) {
        for (Body* hero : heroes) {
            const bool hides = soldier.place.y + soldier.aside.y < hero->place.y + hero->aside.y;
            part(soldier, *hero, hides ? beforeHeroes : besideHeroes, soldier.number, 1);
        }
    };
    for (int round = 0; round < rounds; ++round)
        for (size_t i = 0; i < soldiers.size(); ++i) {
            Body& soldier = *soldiers[i];
            clearHeroes(soldier);
            others(i, [&](Body& other) { part(soldier, other, apart, soldier.number); });
        }
    for (Body* soldier : soldiers) {
        if (const float far = depth(soldier->aside); far > most)
            soldier->aside = soldier->aside * (most / far);
        // They would rather tread on each other's feet than hide a hero.
        clearHeroes(*soldier);
    }
    constexpr Size shoulders{60, 80};
    for (size_t i = 0; i < soldiers.size(); ++i)
        others(i, [&](Body& other) {
            const Point way = other.place + other.aside - soldiers[i]->place - soldiers[i]->aside;
            if (std::abs(way.x) < shoulders.width && std::abs(way.y) < shoulders.height)
                ++(way.y < 0 ? soldiers[i] : &other)->hiddenBy;
        });
}

// The further back in a crowd, the less of the evening's light; all of it is for heroes.
void shade(INode& fighter, int rows) {
    constexpr Color3 lights[] = {{}, {232, 229, 240}, {222, 217, 234}, {208, 202, 225}, {194, 187, 215}};
    Sprite* picture = fighter.GetTextureBase();
    const Color3 light = lights[std::clamp(rows, 0, 4)];
    if (picture && picture->getColor() != light) picture->setColor(light);
}

// A hero's health and rage, above his head.
constexpr Size BarRoom{184, 52};  // in map units
Point faceOf(const INode& hero) {
    constexpr float height = 115;
    return hero.drawnAt() + Point{0, height};
}
struct Bars {
    INode* node;
    LateNode* group;
    Point place;
    bool hurt;
    float height() const { return (place.y - node->drawnAt().y) / node->getScale(); }
    bool covers(const Bars& other, float height = 1) const {
        return std::abs(place.x - other.place.x) < BarRoom.width &&
               std::abs(place.y - other.place.y) < BarRoom.height * height;
    }
};

std::optional<Bars> barsOf(INode* fighter) {
    auto* group = fighter->hidden ? nullptr : static_cast<LateNode*>(fighter->findChild(HealthBar::GroupTag));
    if (!group || !group->findChild(HealthBar::LevelTag)) return {};
    const auto* health = static_cast<D_ProgressEx*>(group->findChild(HealthBar::HealthTag));
    if (!health) return {};
    // Close to his hat: a hero's picture has room above for what he swings.
    constexpr float roomAbove = 34;
    Point tip = fighter->GetTipPoint();
    if (!fighter->GetNodeInfo()->isBoss()) tip.y -= roomAbove;
    tip = fighter->drawnAt() + tip * fighter->getScale();
    constexpr float seen = 0.97f;  // less is no line on his bar
    const bool hurt = float(health->GetCurrentValue()) < seen * float(health->GetMaximum());
    return Bars{fighter, group, tip, hurt};
}

// So high that it lies neither upon the bars below nor upon anybody's face.
void rise(Bars& bars, std::span<const Bars> below, const std::vector<Point>& faces) {
    constexpr float most = 2 * BarRoom.height, nearly = 0.99f;
    constexpr Size face{104, 62};
    const float highest = bars.place.y + most;
    // Higher up it may meet one that has had to rise itself.
    for (float from = -1; from != bars.place.y && bars.place.y < highest;) {
        from = bars.place.y;
        for (const Bars& other : below)
            if (bars.covers(other, nearly)) bars.place.y = other.place.y + BarRoom.height;
        for (const Point at : faces)
            if (std::abs(bars.place.x - at.x) < face.width && std::abs(bars.place.y - at.y) < face.height &&
                at != faceOf(*bars.node))
                bars.place.y = at.y + face.height;
    }
}

}  // namespace

void Elbowroom::stackBars(float dt) {
    std::vector<Bars> hurt, whole;
    std::vector<Point> faces;
    for (const auto& fighter : m_fighters)
        if (const auto bars = barsOf(fighter.node)) {
            bars->group->waitFor(m_barsLayer);
            (bars->hurt ? hurt : whole).push_back(*bars);
            // A boss is so large that whoever stands before him has his bars on him.
            if (!fighter.node->GetNodeInfo()->isBoss()) faces.push_back(faceOf(*fighter.node));
        }
    // Levels are read before the fight; one's own are written on their cards.
    for (const auto* group : {&hurt, &whole})
        for (const Bars& bars : *group)
            bars.group->findChild(HealthBar::LevelTag)
                ->setVisible(hurt.empty() && !SideRings::isOwn(bars.node));
    // From the front, which is below, to the back.
    std::ranges::stable_sort(hurt, {}, [](const Bars& bars) { return bars.place.y; });
    for (size_t i = 0; i < hurt.size(); ++i) {
        Bars& bars = hurt[i];
        rise(bars, std::span(hurt).first(i), faces);
        const float scale = bars.node->getScale(), now = bars.group->getPositionY();
        const float wanted = bars.height();
        bars.group->setVisible(true);
        bars.group->setPositionY(now + std::clamp(wanted - now, -Pace * dt / scale, Pace * dt / scale));
    }
    for (const Bars& bars : whole) {
        bars.group->setPositionY(bars.height());
        const auto meets = [&](const Bars& other) { return other.node != bars.node && bars.covers(other); };
        bars.group->setVisible(std::ranges::none_of(hurt, meets) && std::ranges::none_of(whole, meets));
    }
    m_bars.clear();
    for (const auto* group : {&hurt, &whole})
        for (const Bars& bars : *group)
            if (bars.group->isVisible()) m_bars.push_back(bars.place);
    std::ranges::sort(m_bars, {}, &Point::y);
}

void Elbowroom::join(INode* fighter) {
    if (!fighter || !fighter->GetNodeInfo() || fighter->GetNodeInfo()->shadowSize <= 0) return;
    if (std::ranges::any_of(m_fighters, [=](const Fighter& one) { return one.node.get() == fighter; }))
        return;
    const float size = fighter->getScale();
    m_fighters.push_back({engine::Weak<INode>(fighter), m_joined++, size});
    const NodeInfo& kind = *fighter->GetNodeInfo();
    if (!kind.isBoss()) fighter->setScale(size * (kind.isHero() ? sizeOfHeroes() : SizeOfSoldiers));
}

void Elbowroom::clear() {
    for (const auto& fighter : m_fighters)
        if (fighter.node) {
            fighter.node->drawAside({});
            shade(*fighter.node, 0);
            if (fighter.node->getScale() != fighter.size) fighter.node->setScale(fighter.size);
        }
    m_fighters.clear();
    m_houses.clear();
    m_bars.clear();
    if (m_barsLayer) m_barsLayer->remove();
    m_joined = 0;
}

// Where each would best be seen.
void Elbowroom::arrange() {
    std::vector<Body> bodies;
    std::vector<Fighter*> fighters;
    for (Fighter& fighter : m_fighters) {
        const INode& node = *fighter.node;
        if (node.hidden || !node.getParent()) continue;
        bodies.push_back({node.getPosition(), {}, *node.GetNodeInfo(), fighter.number, !node.IsMoving()});
        if (bodies.back().kind.isHero()) bodies.back().aside = fighter.aside;
        fighters.push_back(&fighter);
    }

    Bodies free;
    for (Body& body : bodies)
        if (body.stands && !body.kind.isBoss()) free.push_back(&body);
    for (const Body& boss : bodies) {
        if (!boss.kind.isBoss()) continue;
        const auto near = std::stable_partition(free.begin(), free.end(), [&](const Body* fighter) {
            return depth(fighter->place - boss.place) > boss.room() + fighter->room();
        });
        surround(boss, {near, free.end()});
        for (Body* fighter : std::span(near, free.end())) fighter->hasPlace = true;
        free.erase(near, free.end());
    }

    Bodies soldiers, heroes;
    for (Body& body : bodies) {
        if (body.kind.isSoldier() && !body.hasPlace) soldiers.push_back(&body);
        if (body.kind.isHero()) heroes.push_back(&body);
    }
    partHeroes(heroes);
    loosen(std::move(soldiers), heroes);

    for (size_t i = 0; i < bodies.size(); ++i) {
        Fighter& fighter = *fighters[i];
        fighter.aside = bodies[i].aside;
        // Not at once: they pass each other all the time.
        fighter.shade += std::clamp(bodies[i].hiddenBy - fighter.shade, -1, 1);
        shade(*fighter.node, fighter.shade + bodies[i].kind.isSoldier());
    }
}

void Elbowroom::aim(const INode* fighter, INode* target) {
    const auto aims = std::ranges::find_if(m_fighters, [=](auto& one) { return one.node.get() == fighter; });
    if (aims != m_fighters.end()) aims->target = target;
}

// Whom no house may hide: heroes wherever they are, and all who strike.
std::vector<SeeThrough::Fighter> Elbowroom::seen() const {
    std::vector<SeeThrough::Fighter> seen;
    for (const Fighter& fighter : m_fighters) {
        INode& node = *fighter.node;
        const bool strikes = fighter.target && !fighter.target->hidden && !node.IsMoving();
        if (!node.hidden && (strikes || !node.GetNodeInfo()->isSoldier())) seen.push_back({&node, strikes});
    }
    return seen;
}

void Elbowroom::layBarsOver(NormalMap& map) {
    constexpr int aboveNumbers = 2;
    Node* content = map.GetContentNode();
    if (!m_barsLayer || m_barsLayer->getParent() != content) {
        auto* layer = autoreleased(new LateLayer);
        content->addChild(layer, aboveNumbers);
        m_barsLayer = Weak<LateLayer>(layer);
    }
}

void Elbowroom::push(const INode* fighter, Point way) {
    constexpr float far = 26;
    const auto pushed =
        std::ranges::find_if(m_fighters, [=](auto& one) { return one.node.get() == fighter; });
    if (pushed == m_fighters.end() || fighter->hidden || way == Point()) return;
    // Who is hit by many stands his ground.
    if ((pushed->node->aside() - pushed->aside).length() > far / 2) return;
    pushed->node->drawAside(pushed->node->aside() + way * (far / way.length()));
}

void Elbowroom::step(NormalMap& map, float dt) {
    constexpr float between = 0.1f;  // seconds
    std::erase_if(m_fighters, [](const Fighter& fighter) { return !fighter.node; });
    layBarsOver(map);
    if ((m_untilNext -= dt) <= 0) {
        m_untilNext = between;
        arrange();
        m_houses.look(map, seen(), m_barsLayer);
    }
    m_houses.step(dt);
    for (const Fighter& fighter : m_fighters) {
        const Point before = fighter.node->aside();
        Point way = fighter.aside - before;
        // Nobody sees less, and each step is sorted into the map.
        constexpr float least = 4;
        if (way.length() < (fighter.aside == Point() ? 0.01f : least) || fighter.node->hidden ||
            !fighter.node->getParent())
            continue;
        if (const float most = Pace * dt; way.length() > most) way = way * (most / way.length());
        fighter.node->drawAside(before + way);
        map.PlaceNode(fighter.node);
    }
    stackBars(dt);
}
