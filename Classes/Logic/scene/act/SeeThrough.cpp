#include "Classes/Logic/scene/act/SeeThrough.h"

#include <algorithm>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/render/SolidPicture.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr float Faint = 0.45f, Seconds = 0.2f;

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

bool isHouse(const INode* node) {
    constexpr int wall = 2;  // cells
    return Building::of(node) && node->isVisible() && node->GetNodeInfo() &&
           node->GetNodeInfo()->base.baseWidth > wall;
}

struct Hidden {
    Point at;  // on the map
    int drawOrder;
    int counts;
};

// Most of a hero, or a crowd of soldiers.
bool hidesFight(INode* house, const std::vector<Hidden>& fighting) {
    constexpr int enough = 3;
    const float reach = 60 * float(house->GetNodeInfo()->base.baseWidth), height = reach + 200;
    int hidden = 0;
    for (const Hidden& fighter : fighting) {
        const Point way = fighter.at - house->getPosition();
        if (fighter.drawOrder >= house->drawOrder || std::abs(way.x) > reach || way.y < -reach ||
            way.y > height)
            continue;
        const Point world = house->getParent()->toWorld(fighter.at);
        if (anyPicture(house, [=](const Sprite& picture) {
                return isSolidAt(picture, picture.toWorldTransform().inverse().apply(world));
            }))
            hidden += fighter.counts;
        if (hidden >= enough) return true;
    }
    return false;
}

}  // namespace

void SeeThrough::look(NormalMap& map, const std::vector<const INode*>& fighting) {
    constexpr int heroShadow = 80;
    constexpr Point chest{0, 50}, ofHero[] = {{-40, 90}, {0, 60}, {0, 130}, {40, 90}};
    constexpr int ofCrowd = 8;  // one stands for so many soldiers: each look at a picture takes its time
    int soldiers = 0;
    std::vector<Hidden> bodies;
    for (const INode* fighter : fighting) {
        const Point feet = fighter->drawnAt();
        if (fighter->GetNodeInfo()->shadowSize < heroShadow) {
            if (soldiers++ % ofCrowd == 0) bodies.push_back({feet + chest, fighter->drawOrder, 2});
        } else {
            for (const Point part : ofHero) bodies.push_back({feet + part, fighter->drawOrder, 2});
        }
    }
    for (House& house : m_houses) house.hides = false;
    map.ForeachNode([&](INode* node) {
        if (!isHouse(node) || !hidesFight(node, bodies)) return;
        const auto known =
            std::ranges::find_if(m_houses, [=](auto& house) { return house.node.get() == node; });
        if (known == m_houses.end())
            m_houses.push_back({Weak<INode>(node)});
        else
            known->hides = true;
    });
}

void SeeThrough::step(float dt) {
    for (House& house : m_houses) {
        const float most = (1 - Faint) * dt / Seconds, wanted = house.hides ? Faint : 1;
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
