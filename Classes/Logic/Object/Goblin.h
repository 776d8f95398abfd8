// A pedlar's visit: an event that waits on the home map.
#pragma once

#include "Classes/Logic/Object/GameObject.h"

struct GoblinEventInfo;
struct T_GoblinEvent;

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
