// One soldier: in the town he stands around his barracks, in a battle he fights. His function is defined in
// GameObject.cpp.
#pragma once

#include "Classes/Logic/Object/Creature.h"

struct T_SoldierInfo;

class Soldier : public Creature {
public:
    Soldier() : Creature(ObjectSoldier) {}

    void SetBaseID(uint16_t id) override;
    const T_SoldierInfo* GetSoldierInfo() const { return m_row; }

private:
    const T_SoldierInfo* m_row = nullptr;
};
