// The screen of team defence, with functions to plan a base, to open a room, and to begin the battle.
#pragma once

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "server/TeamRooms.h"
#include "tests/support/GameTest.h"

struct TeamDefendTest : GameTest {
    static constexpr uint16_t FirstStage = 2001;
    static constexpr int64_t Neighbour = sample::FirstSimulated;  // the first of several

    TeamDefendTest() {
        enterMainCity();
        Screens::show("TeamDefendFrame");
    }
    ~TeamDefendTest() override {
        screen->Close();
        GameStateMgr::Instance()->PopGameState(game->GetState());
    }

    // --- The plan
    void openEditor() {
        screen->ChangeTab(DefendEditor);
        town->clearMap();
    }
    // Returns null if no more buildings of this kind are allowed, or if there is no room.
    Building* lay(uint16_t kind, int x, int y) {
        return town->lay(kind, x, y) ? town->GetBuildingList().rbegin()->second : nullptr;
    }
    // Saves a plan of a porch with a hero and a tower with a crew.
    void savePlan() {
        openEditor();
        Building* porch = lay(Houses::HeroPorch, 1, 1);
        Building* tower = lay(Houses::BoltTower, 10, 1);
        ASSERT_TRUE(porch && tower);
        auto hero = town->GetHeroList().begin();
        town->station(*porch, hero->second);
        town->setCrew(*tower, {uint8_t((++hero)->first)});
        ASSERT_TRUE(town->SaveMap());
        screen->ChangeTab(DefendLobby);
    }

    // --- The room
    void openRoom() {
        savePlan();
        tap(screen, createButton);
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
    }
    void openRoomWithOthers() {
        openRoom();
        for (int i = 0; i < 3; ++i) screen->Invite(Neighbour + i);
        until([this] { return rooms->members().size() > 1; });
    }
    void beginBattle() {
        tap(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs");
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDefendBattle; }));
    }
    const TeamDefendBuilding& ownLayout() const { return rooms->member(player->GetUserId())->layout; }

    TeamDefendFrame* screen = TeamDefendFrame::Instance();
    TeamDefend* rooms = &*playerTeamDefend;
    GuardTown* town = GuardTown::Instance();
    const std::string createButton = "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.CreateCanvs";
};
