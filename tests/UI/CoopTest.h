// For tests of battles of two teammates against a dungeon.
#pragma once

#include <string>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Coop/MultiPveBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "tests/support/GameTest.h"

struct CoopTest : GameTest {
    // Numbers of messages without content.
    enum : uint16_t { RoomIsLeft = 4105, BattleBegins = 4111, InfoIsComplete = 4132 };
    // Buttons of `mode`: search for any teammate, and open a room for a friend.
    static constexpr char SearchButton[] = "CanvsMain.CanvasPageReward.CanvasAutoMatch",
                          RoomButton[] = "CanvsMain.CanvasPageReward.CanvasTeamMode";

    ~CoopTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{report, fightScreen, room, mode})
            screen->Close();
        if (game->GetState() == StateCoopRoom) GameStateMgr::Instance()->PopGameState(StateCoopRoom);
    }

    // Chooses the player's first `count` heroes who can fight.
    void chooseHeroes(size_t count = CoopTeam::Heroes) {
        HeroIds& heroes = UserLocalData::Instance()->heroes(LocalCoop);
        heroes.clear();
        for (auto [id, hero] : player->GetHeroList())
            if (heroes.size() < count && !hero->GetHeroInfo()->UnFight) heroes.push_back(int32_t(id));
    }
    // Enters the town, and opens the screen of the mode with a full team.
    void openMode() {
        enterMainCity();
        chooseHeroes();
        mode->Show(MultiBattleFrame::FromElsewhere);
    }
    // Enters a battle with a simulated teammate, from the screen of the mode.
    void beginBattle() {
        tap(mode, SearchButton);
        ASSERT_TRUE(until([&] { return game->GetState() == StateCoopRoom; }));
    }
    // Called in each frame: sends a hero every 40 frames. Fails if the game is ahead of the last frame that
    // the server has released.
    void fight() {
        constexpr int pause = 40, columns = 10, columnsApart = 5, firstColumn = 10, row = 5;
        const SceneBattleProcessor* kernel = SceneBattleProcessor::Instance();
        EXPECT_LE(battle->serverEnded() || battle->roundEnded() ? 0 : kernel->GetCurrFPS(),
                  std::max(battle->releasedFrame(), 0));
        if (!battle->mayPlace() || ++m_waited % pause) return;
        const int column = firstColumn + m_waited / pause % columns * columnsApart;
        battle::Point at = kernel->region.stage.GetMapPositionByCell(column, row, SceneStage::Centre);
        fightScreen->Deploy(at);
    }

    MultiBattleFrame* mode = MultiBattleFrame::Instance();
    InviteMultiPveFrame* room = InviteMultiPveFrame::Instance();
    MultiPveBattleFrame* fightScreen = MultiPveBattleFrame::Instance();
    MultiPveReportFrame* report = MultiPveReportFrame::Instance();
    CoopBattle* battle = CoopBattle::Instance();

private:
    int m_waited = 0;  // in how many frames a hero could have been sent
};
