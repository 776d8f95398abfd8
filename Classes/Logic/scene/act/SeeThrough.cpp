#include "Classes/Logic/scene/act/SeeThrough.h"

#include <algorithm>
#include <set>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr float Faint = 0.7f, Seconds = 0.2f, Stays = 1.5f;

template <class F>
bool anyPicture(INode* node, const F& is) {
    if (const auto* parts = node->GetNodeList())
        return std::ranges::any_of(*parts, [&](INode* part) { return anyPicture(part, is); });
    Sprite* picture = node->GetTextureBase();
    return picture && picture->isVisible() && is(*picture);
}

void showThrough(INode* house, float solid) {
    anyPicture(house, [=](Sprite& picture) {
        picture.setOpacity(uint8_t(255 * solid));
        return false;
    });
}

// Returns the largest picture of a building: its walls, without sails and flags.
Sprite* wallsOf(INode* house) {
    Sprite* walls = nullptr;
    const auto area = [](const Sprite& picture) {
        return picture.pictureBox().size.width * picture.pictureBox().size.height;
    };
    anyPicture(house, [&](Sprite& picture) {
        if (!walls || area(picture) > area(*walls)) walls = &picture;
        return false;
    });
    return walls;
}

bool isHouse(const INode* node) {
    constexpr int wall = 2;  // cells
    return Building::of(node) && node->isVisible() && node->GetNodeInfo() &&
           node->GetNodeInfo()->base.baseWidth > wall;
}

struct Part {
    const INode* fighter;
    Point at;                 // on the map
    int counts;               // how much it counts when hidden; 0 unless the fighter attacks
    INode* behind = nullptr;  // the building that hides this point
};

// Whether a building's picture covers a point. It is taken for an ellipse, since reading the picture's pixels
// would be too slow.
bool covers(const Sprite& picture, Point world) {
    const Rect& box = picture.pictureBox();
    const Point local = picture.toWorldTransform().inverse().apply(world);
    const float x = 2 * (local.x - box.minX()) / box.size.width - 1;
    const float y = 2 * (local.y - box.minY()) / box.size.height - 1;
    return x * x + y * y < 0.85f;
}

// Notes which parts a building hides. Returns whether it hides at least half of an attacking hero, or a crowd
// of attacking soldiers.
bool markHiddenParts(INode* house, std::vector<Part>& parts) {
    constexpr int enough = 3;
    const float reach = 60 * float(house->GetNodeInfo()->base.baseWidth), height = reach + 200;
    int hidden = 0;
    const Sprite* walls = wallsOf(house);
    if (!walls) return false;
    for (Part& part : parts) {
        const Point way = part.at - house->getPosition();
        if (part.fighter->drawOrder >= house->drawOrder || std::abs(way.x) > reach || way.y < -reach ||
            way.y > height)
            continue;
        if (!covers(*walls, house->getParent()->toWorld(part.at))) continue;
        part.behind = house;
        hidden += part.counts;
    }
    return hidden >= enough;
}

}  // namespace

void SeeThrough::look(NormalMap& map, const std::vector<Fighter>& fighters, LateLayer* layer) {
    constexpr Point chest{0, 50}, ofHero[] = {{-40, 90}, {0, 60}, {0, 130}, {40, 90}};
    constexpr int ofCrowd = 8;  // one of this many soldiers is checked
    const auto isLarge = [](const INode* node) { return !node->GetNodeInfo()->isSoldier(); };
    int soldiers = 0;
    std::vector<Part> parts;
    for (const auto [fighter, strikes] : fighters) {
        const Point feet = fighter->drawnAt();
        const int counts = strikes ? 2 : 0;
        if (isLarge(fighter))
            for (const Point part : ofHero) parts.push_back({fighter, feet + part, counts});
        else if (strikes && soldiers++ % ofCrowd == 0)
            parts.push_back({fighter, feet + chest, counts});
    }
    for (House& house : m_houses) house.hides = false;
    map.ForeachNode([&](INode* node) {
        if (!isHouse(node) || !markHiddenParts(node, parts) || Building::of(node)->isA(HouseKind::GreatLamp))
            return;
        const auto known =
            std::ranges::find_if(m_houses, [=](auto& house) { return house.node.get() == node; });
        if (known == m_houses.end())
            m_houses.push_back({Weak<INode>(node)});
        else
            known->hides = true;
    });
    for (const Fighter& fighter : fighters) {
        if (!isLarge(fighter.node)) continue;
        std::set<INode*> houses;
        for (const Part& part : parts)
            if (part.fighter == fighter.node && part.behind) houses.insert(part.behind);
        Outline::Pictures pictures;
        for (INode* house : houses) pictures.emplace_back(wallsOf(house));
        SideRings::showOver(fighter.node, std::move(pictures), layer);
    }
}

void SeeThrough::step(float dt) {
    for (House& house : m_houses) {
        // The building stays transparent for a while, so that units that walk by don't make it flicker.
        house.free = house.hides ? 0 : house.free + dt;
        const float most = (1 - Faint) * dt / Seconds, wanted = house.free < Stays ? Faint : 1;
        house.solid += std::clamp(wanted - house.solid, -most, most);
        if (house.node) showThrough(house.node, house.solid);
    }
    std::erase_if(m_houses, [](const House& house) { return !house.node || house.solid == 1; });
}

void SeeThrough::clear() {
    for (const House& house : m_houses)
        if (house.node) showThrough(house.node, 1);
    m_houses.clear();
}
