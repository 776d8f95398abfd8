// The uncharted lands with the sample server: the player enters them, walks over their first floor, and goes
// down to the next ones.
#pragma once

#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "server/Bag.h"
#include "tests/support/GameTest.h"

struct UnchartedTest : GameTest {
    UnchartedTest() {
        enterMainCity();
        lands->Clear();
        constexpr uint32_t enough = 1'000'000;
        player->SetBattlePower(enough);
    }
    ~UnchartedTest() override {
        game->SetGameState(StateMainCity);
        lands->Clear();
    }

    // Enters the map. If `status` isn't `Running`, the server then sends this status.
    void enter(uint8_t status = Player_Uncharted::Running) {
        EXPECT_TRUE(lands->GoToUncharted());
        EXPECT_TRUE(until([this] { return lands->IsActive(); }));
        if (status != Player_Uncharted::Running) {
            MSG_RESP_UNCHARTED_INFO m{};
            m.season = PauseSeconds;
            m.status = status;
            receive(m);
        }
        EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    }
    // Returns the first cell with a field of this kind; -1: there is none.
    int find(UnchartedField::Kind kind) const {
        for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
            if (const UnchartedField* field = moor->GetField(cell); field && field->kind() == kind)
                return cell;
        return -1;
    }
    void goTo(int cell) {
        moor->PickUpMapCell(cell);
        moor->MoveTo(cell);
        EXPECT_FALSE(moor->CanMsgExcute());
        EXPECT_TRUE(until([this] { return moor->CanMsgExcute(); }));
        EXPECT_EQ(moor->GetHeroCellID(), cell);
    }
    // Restores the stamina by eating some snacks.
    void rest() {
        constexpr int snacks = 5;
        sample::put(server.account(), TrailSnack, snacks);
        playerItemUse->BatchUseItem(TrailSnack, snacks);
        frame(ForAnswer);
    }
    void goDown() {
        const int floor = lands->floor();
        rest();
        goTo(find(UnchartedField::Exit));
        lands->UnchartedRefresh(UnchartedDown);
        EXPECT_TRUE(until([=, this] { return lands->floor() > floor && isMapReady(); }));
    }
    bool isMapReady() const { return !clouds->IsShow() && moor->IsOperateable(); }

    static constexpr uint32_t PauseSeconds = 1'000;  // how long until the next season begins
    // The server can answer within this number of frames.
    static constexpr int ForAnswer = 10;
    Player_Uncharted* lands = Player_Uncharted::Instance();  // has the season and the floor
    UnchartedPlayer* moor = UnchartedPlayer::Instance();     // has the map, and the hero on it
    InterludeCloudFrame* clouds = InterludeCloudFrame::Instance();
};
