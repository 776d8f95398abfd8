// Implements objects on maps, and the few functions that soldiers and goblins have of their own.
#include "Classes/Logic/Object/GameObject.h"

#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Object/Goblin.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"

GameObject::~GameObject() {
    if (INode* node = GetNode()) node->SetData(nullptr);
}

void Soldier::SetBaseID(uint16_t id) {
    GameObject::SetBaseID(id);
    m_row = soldierTables().GetSoldierInfo(id);
}

void Goblin::SetBaseID(uint16_t id) {
    GameObject::SetBaseID(id);
    m_row = goblinTable().GetGoblinEventInfo(id);
}

bool Goblin::SetEventData(const GoblinEventInfo& event) {
    SetID(event.id);
    SetBaseID(event.kind);
    if (!m_row) return false;
    building = event.building;
    state = event.state;
    return true;
}
