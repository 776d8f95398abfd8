// Shows a described battle on the map of a town, for tools and tests.
#pragma once

#include "Classes/Battle/show/BattleShow.h"
#include "engine/scene/Node.h"
#include "tools/scenario/Scenario.h"

class BaseScene;
class GameObject;
class NormalMap;

class Battlefield : public engine::Node {
public:
    Battlefield(Scenario& scenario, uint32_t seed);
    ~Battlefield() override;

    // Runs one frame of the battle. The map is updated by itself.
    void step();
    const SceneBattleProcessor& battle() const { return m_battle; }
    NormalMap& map() const;

private:
    GameObject* figure(const CBaseObject& unit);

    Scenario& m_scenario;
    SceneBattleProcessor m_battle;
    BattleShow m_show;
    BaseScene* m_scene;
    std::vector<GameObject*> m_objects;
};
