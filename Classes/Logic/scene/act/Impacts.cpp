#include "Classes/Logic/scene/act/Impacts.h"

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/Shine.h"

using namespace engine;

namespace {

constexpr int Crumbs = 21023;
constexpr float Seconds = 0.22f, SecondsOfHouses = 0.4f;
// When the light of a hit has faded, a unit that doesn't shake isn't lit again for `Rests` times as long as
// the light lasted, since otherwise it would stay white.
constexpr float Rests = 3;
constexpr size_t Most = 20;  // most hits shown at the same time

bool isHouse(const INode* unit) {
    const auto* object = static_cast<const GameObject*>(unit->GetData());
    return object && object->GetType() == ObjectBuilding;
}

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
    if (unit->hidden || m_impacts.size() >= Most ||
        std::ranges::any_of(m_impacts, [=](const Impact& impact) { return impact.unit.get() == unit; }))
        return false;
    Impact impact{Weak<INode>(unit), {}, isHouse(unit) && unit->flightMode != FlightTurret};
    lightUp(unit, impact.lights);
    if (isHouse(unit)) dropCrumbs(unit, at);
    show(impact);
    m_impacts.push_back(std::move(impact));
    return true;
}

void Impacts::show(const Impact& impact) {
    constexpr float bright = 100, ofHouses = 60, degrees = 1.3f, swings = 18;
    const float left = std::max(0.f, 1 - impact.passed);
    for (const auto& light : impact.lights)
        if (light) light->setOpacity(uint8_t((impact.shakes ? ofHouses : bright) * left));
    if (impact.shakes && impact.unit)
        impact.unit->setRotation(degrees * left * std::sin(swings * impact.passed));
}

void Impacts::step(float dt) {
    for (Impact& impact : m_impacts) {
        impact.passed += dt / (impact.shakes ? SecondsOfHouses : Seconds);
        show(impact);
    }
    std::erase_if(m_impacts, [](const Impact& impact) {
        if (impact.passed < (impact.shakes ? 1 : 1 + Rests)) return false;
        for (const auto& light : impact.lights)
            if (light) light->remove();
        return true;
    });
}

void Impacts::clear() {
    for (Impact& impact : m_impacts) impact.passed = 1 + Rests;
    step(0);
}
