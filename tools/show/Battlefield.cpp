/*
 * Joins a simulated battle to a drawn scene. The constructor creates the scene, installs callbacks
 * in both directions and only then starts the scenario, which asks for a drawn object per unit
 * through figure. A spell goes from the scenario to MagicPlayer, whose listeners report its
 * landing and its end back to the battle's magic. After that, each call of step moves the battle
 * on until it has ended.
 */
#include "tools/show/Battlefield.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"

namespace {
constexpr int HomeHill = 7;
}

Battlefield::Battlefield(Scenario& scenario, uint32_t seed)
    : m_scenario(scenario), m_battle(scenario.rows, *AStarWalk::Instance()) {
    m_scene = static_cast<BaseScene*>(SceneManager::GetInstance()->GetScene(SceneKind::Battle, HomeHill));
    GameLogic::Instance()->SetGameState(StateRaid);
    addChild(&map());
    map().CameraMoveTo(map().GetMapWidth() / 2, map().GetMapHeight() / 2, 0);

    scenario.figure = [this](const CBaseObject& unit) { return figure(unit); };
    scenario.spell = [](int skill, battle::Point at) {
        // A skill number is split into its hundreds and its last digit: 1203 gives 12 and 3. The
        // tens digit is dropped, so 1213 gives the same pair. The preload below must split it the
        // same way.
        MagicPlayer::GetInstance()->AddMagic(skill / 100, skill % 10, {at.x, at.y});
    };
    for (int skill : scenario.spells()) MagicPlayer::GetInstance()->preload(skill / 100, skill % 10);
    MagicPlayer::listeners.lands = [this](INode* node, int skill) {
        m_battle.magic.CastMagicFromPlayer(node, uint16_t(skill),
                                           {node->getPositionX(), node->getPositionY()});
    };
    MagicPlayer::listeners.ends = [this](INode* node, int) { m_battle.magic.StopMagicFromPlayer(node); };
    m_battle.views.add(&m_show);
    scenario.start(m_battle, seed);
}

Battlefield::~Battlefield() {
    GameLogic::Instance()->SetGameState(StateUpdate);  // this state has no map of its own
    SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
    // Both listeners hold a pointer to this object, so they must not outlive it.
    MagicPlayer::listeners = {};
    for (GameObject* object : m_objects) GameObjectManager::Instance()->DestoryObject(object);
}

NormalMap& Battlefield::map() const { return *m_scene->map(); }

void Battlefield::step() {
    if (!m_battle.IsEnd()) m_scenario.step(m_battle);
}

GameObject* Battlefield::figure(const CBaseObject& unit) {
    auto* objects = GameObjectManager::Instance();
    auto* player = ActionPlayer::GetInstance();
    const E_GameObjectType type = unit.is(UnitType::Building) ? ObjectBuilding
                                  : unit.is(UnitType::Hero)   ? ObjectHero
                                                              : ObjectSoldier;
    GameObject* object = objects->CreateObject(type, unit.staticId);
    // Objects that could not be created stay out of m_objects, so the destructor meets no null
    // there.
    if (!object) return nullptr;
    m_objects.push_back(object);
    if (type == ObjectBuilding) {
        auto* building = static_cast<Building*>(object);
        // A building described with level 0 is shown at level 1, while heroes and soldiers keep
        // their level as given.
        building->SetLvl(uint8_t(std::max<int>(unit.level, 1)));
        building->SetPos(uint16_t(unit.x), uint16_t(unit.y));
        m_scene->AddBuilding(building);
        // Buildings are placed by the scene and end here. Only heroes and soldiers take the unit's
        // ID and get a node with a standing action.
        return building;
    }
    object->SetID(unit.objectId);
    if (type == ObjectHero) static_cast<Hero*>(object)->SetLvl(unit.level);
    INode* node = type == ObjectHero ? player->GetHeroNode(static_cast<Hero*>(object), true)
                                     : player->GetSoldierNode(static_cast<Soldier*>(object), unit.level);
    node->setPosition(float(unit.x), float(unit.y));
    map().AddNode(node, object);
    player->PlayAction(node, ActionStand, unit.direction);
    return object;
}
