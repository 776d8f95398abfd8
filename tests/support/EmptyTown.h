// The player's town without any buildings, with the game's own tables. Tests add the buildings that they
// need.
#pragma once

#include "Classes/Logic/Object/GameObjectManager.h"
#include "tests/support/GameTest.h"

struct EmptyTown : GameTest {
    EmptyTown() {
        constexpr int64_t anyPlayer = 5;
        player->Init();
        player->SetUserId(anyPlayer);
    }
    ~EmptyTown() override { player->Init(); }

    // Adds a building. `kind` is one of `Houses`; `stored` is what it holds, such as the coins in a mill.
    Building* build(uint16_t kind, int id, uint8_t level = 1, float stored = 0) {
        constexpr bool addToScene = false;  // these tests show no map
        auto building =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
        building->SetID(id);
        building->SetLvl(level);
        building->SetStored(stored);
        EXPECT_TRUE(player->_addBuilding(building, addToScene));
        return building;
    }
};
