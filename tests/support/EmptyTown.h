// The player's town without any buildings, with the game's own tables. Tests add the buildings that they
// need.
#pragma once

#include "Classes/Logic/Object/GameObjectManager.h"
#include "tests/support/GameTest.h"

struct EmptyTown : GameTest {
    EmptyTown() {
        player->Init();
        player->SetUserId(5);
    }
    ~EmptyTown() override { player->Init(); }

    Building* build(uint16_t kind, int id, uint8_t level = 1, float stored = 0) {
        auto building =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
        building->SetID(id);
        building->SetLvl(level);
        building->SetStored(stored);
        EXPECT_TRUE(player->_addBuilding(building, false));
        return building;
    }
};
