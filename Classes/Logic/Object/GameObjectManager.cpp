#include "Classes/Logic/Object/GameObjectManager.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/Goblin.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/Soldier.h"
#include "engine/base/Log.h"

// Makes an object, but doesn't set its kind. Null if the tables don't have this kind.
static GameObject* make(E_GameObjectType type, uint16_t baseId) {
    switch (type) {
        case ObjectBuilding: return buildingTables().GetBuildInfo(baseId) ? new Building : nullptr;
        case ObjectSoldier: return soldierTables().GetSoldierInfo(baseId) ? new Soldier : nullptr;
        case ObjectHero: return heroTables().GetHeroInfo(baseId) ? new Hero : nullptr;
        case ObjectGoblin: return goblinTable().GetGoblinEventInfo(baseId) ? new Goblin : nullptr;
        case ObjectMagic: return new Magic;
        case ObjectCorpse:
        case ObjectCreature:
        case ObjectSandTableField:
        case ObjectUnchartedField: break;  // these kinds aren't created here
    }
    return nullptr;
}

GameObjectManager* GameObjectManager::Instance() {
    // Never deleted, since objects may still exist when the program ends.
    static auto* manager = new GameObjectManager;
    return manager;
}

GameObject* GameObjectManager::CreateObject(E_GameObjectType type, uint16_t baseId) {
    GameObject* object = make(type, baseId);
    if (!object) return nullptr;
    object->SetBaseID(baseId);
    m_objects.insert(object);
    return object;
}

bool GameObjectManager::DestoryObject(GameObject* object) {
    if (!m_objects.erase(object)) return false;
    delete object;
    return true;
}

void GameObjectManager::PrintObjLog(int start) const {
    int position = 0;
    for (const GameObject* object : m_objects)
        if (position++ >= start)
            engine::log("\t\t\ttype:%d\t\tbaseID:%d\t\tID:%d\t\t", object->GetType(), object->GetBaseID(),
                        object->GetID());
}
