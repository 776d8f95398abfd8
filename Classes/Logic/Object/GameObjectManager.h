// Creates buildings, units and spells. Only this class may delete what it has created.
#pragma once

#include <cstddef>
#include <set>

#include "Classes/Logic/Object/GameObject.h"

class GameObjectManager {
public:
    static GameObjectManager* Instance();

    // Creates a building, soldier, hero, goblin or spell. The caller sets its id and cell. Null for other
    // types, and for an unknown building, soldier, hero or goblin.
    GameObject* CreateObject(E_GameObjectType type, uint16_t baseId);
    // Does nothing and returns false if the object wasn't created here, or was already deleted.
    bool DestoryObject(GameObject* object);

    // Returns the object, or null if it was deleted: a battle can outlast objects that the server removes.
    GameObject* living(GameObject* object) const { return m_objects.contains(object) ? object : nullptr; }

    size_t GetObjectCout() const { return m_objects.size(); }
    // Logs all objects from this position on.
    void PrintObjLog(int start) const;

private:
    std::set<GameObject*> m_objects;
};
