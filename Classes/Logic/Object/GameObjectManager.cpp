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

GameObjectManager* GameObjectManager::Instance() {
    // Never deleted, since objects may still exist when the program ends.
    static auto* manager = new GameObjectManager;
    return manager;
}

GameObject* GameObjectManager::CreateObject(E_GameObjectType type, uint16_t baseId) {
    GameObject* object = nullptr;
    if (type == ObjectBuilding && buildingTables().GetBuildInfo(baseId)) object = new Building;
    if (type == ObjectSoldier && soldierTables().GetSoldierInfo(baseId)) object = new Soldier;
    if (type == ObjectHero && heroTables().GetHeroInfo(baseId)) object = new Hero;
    if (type == ObjectGoblin && goblinTable().GetGoblinEventInfo(baseId)) object = new Goblin;
    if (type == ObjectMagic) object = new Magic;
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
