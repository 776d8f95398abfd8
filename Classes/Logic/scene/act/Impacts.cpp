#include "Classes/Logic/scene/act/Impacts.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/Shine.h"

using namespace engine;

namespace {

constexpr int Crumbs = 21023;                             // node id of the crumbs that fly around
constexpr float Seconds = 0.22f, SecondsOfHouses = 0.4f;  // how long a hit's light lasts
// When the light of a hit has faded, a unit that doesn't shake isn't lit again for `Rests` times as long,
// since otherwise it would stay white.
constexpr float Rests = 3;
constexpr size_t Most = 20;  // most hits shown at the same time

bool isHouse(const INode* unit) {
    const auto* object = static_cast<const GameObject*>(unit->GetData());
    return object && object->GetType() == ObjectBuilding;
}

// Adds a light to each visible picture of the unit.
void lightUp(INode* unit, std::vector<Weak<Shine>>& lights) {
    if (const auto* parts = unit->GetNodeList()) {
        for (INode* part : *parts) lightUp(part, lights);
        return;
    }
    Sprite* picture = unit->GetTextureBase();
    if (!picture || !picture->isVisible()) return;
    const auto light = Ptr<Shine>::adopt(new Shine);
    picture->addChild(light);
    lights.emplace_back(light.get());
}

void dropCrumbs(const INode* house, Point at) {
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    if (!map) return;
    INode* crumbs = map->PlayOnce(Crumbs, 0, at, LayerAsIs);
    crumbs->drawOrder = house->drawOrder + 1;
    map->ResetNodeLayer(crumbs, LayerAsIs);
}

}  // namespace

void Impacts::preload() { NodeManager::GetInstance()->preload(Crumbs); }

bool Impacts::show(INode* unit, Point at) {
    const bool isLit =
        std::ranges::any_of(m_impacts, [=](const Impact& impact) { return impact.unit.get() == unit; });
    if (unit->hidden || isLit || m_impacts.size() >= Most) return false;
    // A turret's rotation is the direction in which it aims.
    Impact impact{.unit = unit, .shakes = isHouse(unit) && unit->flightMode != FlightTurret};
    lightUp(unit, impact.lights);
    if (isHouse(unit)) dropCrumbs(unit, at);
    draw(impact);
    m_impacts.push_back(std::move(impact));
    return true;
}

void Impacts::draw(const Impact& impact) {
    constexpr float bright = 100, brightOnHouses = 60;  // opacity of the light at first, up to 255
    constexpr float degrees = 1.3f, swings = 18;        // how far and how fast a building shakes
    const float left = std::max(0.f, 1 - impact.progress);
    for (const auto& light : impact.lights)
        if (light) light->setOpacity(uint8_t((impact.shakes ? brightOnHouses : bright) * left));
    if (impact.shakes && impact.unit)
        impact.unit->setRotation(degrees * left * std::sin(swings * impact.progress));
}

void Impacts::step(float dt) {
    for (Impact& impact : m_impacts) {
        impact.progress += dt / (impact.shakes ? SecondsOfHouses : Seconds);
        draw(impact);
    }
    std::erase_if(m_impacts, [](const Impact& impact) {
        if (impact.progress < (impact.shakes ? 1 : 1 + Rests)) return false;
        for (const auto& light : impact.lights)
            if (light) light->remove();
        return true;
    });
}

void Impacts::clear() {
    for (Impact& impact : m_impacts) impact.progress = 1 + Rests;
    step(0);  // removes all hits, whose time is over now
}
