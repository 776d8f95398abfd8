// Makes the records of what stands on maps, and is the only one to destroy them.
#pragma once

#include <cstddef>
#include <set>

#include "Classes/Logic/Object/GameObject.h"

class GameObjectManager {
public:
    static GameObjectManager* Instance();

    // Null for a type that isn't made here, or an id that the tables don't know. Object id and cell are the
    // caller's.
    GameObject* CreateObject(E_GameObjectType type, uint16_t baseId);
    // False, and nothing happens, for what wasn't made here or is gone already.
    bool DestoryObject(GameObject* object);

    // The record, or null for one that is gone: battles outlive those whom a server takes away.
    GameObject* living(GameObject* object) const { return m_objects.contains(object) ? object : nullptr; }

    size_t GetObjectCout() const { return m_objects.size(); }
    // Logs the living records from that position on.
    void PrintObjLog(int start) const;

private:
    std::set<GameObject*> m_objects;
};
