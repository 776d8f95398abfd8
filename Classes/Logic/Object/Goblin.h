// A pedlar's visit: an event that waits on the home map.
#pragma once

#include "Classes/Logic/Object/GameObject.h"

struct T_GoblinEvent;

// As the server sends it.
struct GoblinEventInfo {
    int32_t building;  // his tent; -1: he is free
    uint8_t id;
    uint8_t state;
    uint16_t kind;
};
static_assert(sizeof(GoblinEventInfo) == 8);

class Goblin : public GameObject {
public:
    Goblin() : GameObject(ObjectGoblin) { SetID(-1); }

    void SetBaseID(uint16_t id) override;
    const T_GoblinEvent* GetEventInfo() const { return m_row; }
    // False for a kind of event that the tables don't know; such a goblin is of no use.
    bool SetEventData(const GoblinEventInfo& event);

    int32_t building = -1;
    uint8_t state = 0;

private:
    const T_GoblinEvent* m_row = nullptr;
};
