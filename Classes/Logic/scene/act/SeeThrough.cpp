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

// Calls `f` for each visible picture of a building.
template <class F>
void forEachPicture(INode* house, const F& f) {
    if (const auto* parts = house->GetNodeList()) {
        for (INode* part : *parts) forEachPicture(part, f);
        return;
    }
    Sprite* picture = house->GetTextureBase();
    if (picture && picture->isVisible()) f(*picture);
}

void setOpacity(INode* house, float opacity) {
    forEachPicture(house, [=](Sprite& picture) { picture.setOpacity(uint8_t(255 * opacity)); });
}

// Returns the largest picture of a building: its walls, without sails and flags. Null if none is visible.
Sprite* wallsOf(INode* house) {
    Sprite* walls = nullptr;
    const auto area = [](const Sprite& picture) {
        return picture.pictureBox().size.width * picture.pictureBox().size.height;
    };
    forEachPicture(house, [&](Sprite& picture) {
        if (!walls || area(picture) > area(*walls)) walls = &picture;
    });
    return walls;
}

// Whether the node is a building that is wider than walls.
bool isHouse(const INode* node) {
    constexpr int wall = 2;  // cells
    return Building::of(node) && node->isVisible() && node->GetNodeInfo() &&
           node->GetNodeInfo()->base.baseWidth > wall;
}

// A point of a fighter that the player should be able to see.
struct Part {
    const INode* fighter;
    Point at;                   // on the map
    bool attacks;               // whether the fighter attacks
    INode* hiddenBy = nullptr;  // the building in front of this point
};

// Whether a building's picture covers a point. It is taken for an ellipse, since reading the picture's pixels
// would be too slow.
bool covers(const Sprite& picture, Point world) {
    constexpr float ellipse = 0.85f;  // size of the ellipse; with 1 it would touch the edges of the picture
    const Rect& box = picture.pictureBox();
    const Point local = picture.toWorldTransform().inverse().apply(world);
    // From the picture's middle: -1 and 1 are its edges.
    const float x = 2 * (local.x - box.minX()) / box.size.width - 1;
    const float y = 2 * (local.y - box.minY()) / box.size.height - 1;
    return x * x + y * y < ellipse;
}

// Notes which parts a building hides. Returns whether it hides at least half of an attacking hero, or a crowd
// of attacking soldiers.
bool markHiddenParts(INode* house, std::vector<Part>& parts) {
    constexpr int enough = 2;  // how many parts of attackers a building has to hide to become transparent
    // `covers` is slow, so that parts far from the building are left out first.
    const float reach = 60 * float(house->GetNodeInfo()->base.baseWidth), height = reach + 200;
    const auto isNear = [&](Point at) {
        const Point way = at - house->getPosition();
        return std::abs(way.x) <= reach && way.y >= -reach && way.y <= height;
    };
    int hidden = 0;
    const Sprite* walls = wallsOf(house);
    if (!walls) return false;
    for (Part& part : parts) {
        const bool isInFront = part.fighter->drawOrder >= house->drawOrder;
        if (isInFront || !isNear(part.at)) continue;
        if (!covers(*walls, house->getParent()->toWorld(part.at))) continue;
        part.hiddenBy = house;
        hidden += part.attacks;
    }
    return hidden >= enough;
}

bool isSoldier(const INode* node) { return node->GetNodeInfo()->isSoldier(); }

// Returns four points of each hero, and one point of every eighth soldier that attacks.
std::vector<Part> partsOf(const std::vector<SeeThrough::Fighter>& fighters) {
    // Offsets of these points from the feet.
    constexpr Point ofSoldier{0, 50}, ofHero[] = {{-40, 90}, {0, 60}, {0, 130}, {40, 90}};
    constexpr int ofCrowd = 8;
    int soldiers = 0;
    std::vector<Part> parts;
    for (const auto [fighter, attacks] : fighters) {
        const Point feet = fighter->drawnAt();
        if (!isSoldier(fighter))
            for (const Point part : ofHero) parts.push_back({fighter, feet + part, attacks});
        else if (attacks && soldiers++ % ofCrowd == 0)
            parts.push_back({fighter, feet + ofSoldier, attacks});
    }
    return parts;
}

}  // namespace

void SeeThrough::look(NormalMap& map, const std::vector<Fighter>& fighters, LateLayer* layer) {
    std::vector<Part> parts = partsOf(fighters);
    for (House& house : m_houses) house.hides = false;
    map.ForeachNode([&](INode* node) {
        // The parts that the Great Lamp hides are marked, too, but it stays opaque.
        if (!isHouse(node) || !markHiddenParts(node, parts) || Building::of(node)->isA(HouseKind::GreatLamp))
            return;
        const auto known =
            std::ranges::find_if(m_houses, [=](auto& house) { return house.node.get() == node; });
        if (known == m_houses.end())
            m_houses.push_back({.node = node});
        else
            known->hides = true;
    });
    for (const Fighter& fighter : fighters) {
        if (isSoldier(fighter.node)) continue;
        std::set<INode*> houses;
        for (const Part& part : parts)
            if (part.fighter == fighter.node && part.hiddenBy) houses.insert(part.hiddenBy);
        Outline::Pictures pictures;
        for (INode* house : houses) pictures.emplace_back(wallsOf(house));
        SideRings::showOver(fighter.node, std::move(pictures), layer);
    }
}

void SeeThrough::step(float dt) {
    constexpr float faint = 0.7f, secondsToFade = 0.2f;
    // A building stays transparent for a while, so that units that walk by don't make it flicker.
    constexpr float staysFaint = 1.5f;  // seconds
    const float most = (1 - faint) * dt / secondsToFade;
    for (House& house : m_houses) {
        house.sinceHiding = house.hides ? 0 : house.sinceHiding + dt;
        const float wanted = house.sinceHiding < staysFaint ? faint : 1;
        house.opacity += std::clamp(wanted - house.opacity, -most, most);
        if (house.node) setOpacity(house.node, house.opacity);
    }
    std::erase_if(m_houses, [](const House& house) { return !house.node || house.opacity == 1; });
}

void SeeThrough::clear() {
    for (const House& house : m_houses)
        if (house.node) setOpacity(house.node, 1);
    m_houses.clear();
}
