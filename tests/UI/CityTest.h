// The player in his town, whose screen is shown.
#pragma once

#include <string>
#include <vector>

#include "Classes/Logic/Object/Building.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "tests/support/GameTest.h"

struct CityTest : GameTest {
    CityTest() { enterMainCity(); }

    // Returns the player's first building of a `HouseKind` or `HouseType`; null: none.
    template <class Kind>
    Building* first(Kind kind) {
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(kind)) return building;
        return nullptr;
    }
    // Selects a building, and waits until its buttons have appeared. Null: selects none.
    void choose(Building* building) {
        player->PickUpGameObject(building);
        seconds(1);
    }
    // Returns a text in the town's screen.
    std::string textOf(const std::string& path) { return control<D_Label>(city, path)->GetText(); }

    GameFrame* city = GameFrame::Instance();
};
