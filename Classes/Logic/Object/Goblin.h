// A goblin, which players see as a pedlar: he waits in the town with an offer.
#pragma once

#include "Classes/Logic/Object/GameObject.h"

struct GoblinEventInfo;
struct T_GoblinEvent;

class Goblin : public GameObject {
public:
    Goblin() : GameObject(ObjectGoblin) { SetID(-1); }

    void SetBaseID(uint16_t id) override;
    const T_GoblinEvent* GetEventInfo() const { return m_row; }
    // False for unknown kinds of events: such a goblin can't be used.
    bool SetEventData(const GoblinEventInfo& event);

    int32_t building = -1;  // id of his tent; -1: he has none
    uint8_t state = 0;      // sent by the server; the game doesn't use it

private:
    const T_GoblinEvent* m_row = nullptr;
};
