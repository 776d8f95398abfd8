#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t RankingRequest = numberOf<MSG_REQUEST_RANKINFO>;

struct GameStateTest : GameTest {
    GameStateMgr* states = GameStateMgr::Instance();

    GameStateTest() {
        states->Init();
        game->SetGameState(StateMainCity);
    }
    ~GameStateTest() override { states->Init(); }
    int state() const { return game->GetState(); }
};

TEST_F(GameStateTest, the_windows_open_again_when_a_visit_ends) {
    enterMainCity();
    BaseFrame *town = Screens::get("GameFrame"), *window = Screens::get("AchievementFrame"),
              *news = Screens::get("MsgInfoFrame");
    window->Show();
    town->Show();  // opened last, so that it is in front of the window
    say("Soup!");
    ASSERT_TRUE(states->PushGameState(StateVisit));
    EXPECT_EQ(state(), StateVisit);
    EXPECT_FALSE(town->IsShow() || window->IsShow());
    EXPECT_TRUE(news->IsShow());
    EXPECT_FALSE(states->PushGameState(StateVisit));

    states->PopGameState(StateVisit);
    EXPECT_EQ(state(), StateMainCity);
    EXPECT_TRUE(town->IsShow() && window->IsShow());
    const auto& shown = FrameManager::Instance()->GetShownFrames();
    EXPECT_LT(std::ranges::find(shown, town), std::ranges::find(shown, window));
    EXPECT_EQ(states->depth(), 0u);
}

TEST_F(GameStateTest, leaving_a_visit_returns_to_the_ranking_as_it_was) {
    enterMainCity();
    RankFrame* ranking = RankFrame::Instance();
    ranking->Show(RankFrame::Power);
    auto* rows = control<D_ListBox>(ranking, "RankCanvas.RankList");
    ASSERT_TRUE(until([=] { return rows->Count() == 10; }));
    const int asked = server.count(RankingRequest);
    tap(ranking, "RankCanvas.RankList.1.ItemCanvs.ViewCanvs");
    ASSERT_TRUE(until([this] { return state() == StateVisit; }));
    EXPECT_FALSE(ranking->IsShow());
    tap(Screens::get("VisitFrame"), "CanvasExit");
    EXPECT_EQ(state(), StateMainCity);
    EXPECT_TRUE(ranking->IsShow());
    EXPECT_EQ(rows->Count(), 10);
    EXPECT_EQ(server.count(RankingRequest), asked);
    FrameManager::Instance()->CloseAllFrame();
    EXPECT_FALSE(ranking->IsShow());
}

TEST_F(GameStateTest, leaving_a_visit_leads_to_the_town_if_no_other_state_waits) {
    game->SetGameState(StateVisit);
    states->PopGameState(StateVisit);
    EXPECT_EQ(state(), StateMainCity);

    // Leaving a visit never returns to a battle.
    game->SetGameState(StateRaid);
    states->PushGameState(StateVisit);
    states->PopGameState(StateVisit);
    EXPECT_EQ(state(), StateMainCity);
}

TEST_F(GameStateTest, the_views_of_the_team_defence_replace_each_other) {
    states->PushGameState(StateTeamDefend);
    states->PushGameState(StateTeamDefendTabs);
    EXPECT_EQ(states->depth(), 1u);
    states->PushGameState(StateTeamDefendBattle);
    EXPECT_EQ(states->depth(), 2u);
    states->PopGameState(StateTeamDefendBattle);
    EXPECT_EQ(states->depth(), 1u);
    EXPECT_EQ(state(), StateTeamDefendBattle);  // the state changes when the player closes the report
}

TEST_F(GameStateTest, a_team_defence_can_start_after_two_modes_have_ended_at_once) {
    states->PushGameState(StateTerritory);
    states->PushGameState(StateTerritoryWatch);
    states->PopGameState(StateTerritoryWatch);
    ASSERT_EQ(state(), StateMainCity);
    for (int next : {StateTeamDefend, StateTeamDefendTabs, StateTeamDefendBattle})
        states->PushGameState(next);
    EXPECT_EQ(state(), StateTeamDefendBattle);
}

TEST_F(GameStateTest, a_switch_to_the_current_state_changes_nothing) {
    EXPECT_FALSE(game->SetGameState(StateMainCity));
    EXPECT_FALSE(game->SetGameState(StateNone));
    game->SetGameState(StateRaid);
    EXPECT_EQ(game->GetPreviousState(), StateMainCity);
    EXPECT_EQ(game->GetBattlePlayer()->GetOwnerKind(), OwnerKind::Chosen);
    EXPECT_TRUE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));

    auto* spell = GameObjectManager::Instance()->CreateObject(ObjectMagic, 3);
    const size_t objects = GameObjectManager::Instance()->GetObjectCout();
    game->PushNodeObjectCache(spell);
    game->SetGameState(StateMainCity);
    EXPECT_EQ(GameObjectManager::Instance()->GetObjectCout(), objects - 1);
    EXPECT_FALSE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));
}

TEST(GameStates, each_state_has_its_kind_of_battle_scene_and_enemy) {
    auto states = [](auto holds) {
        std::vector<int> all;
        for (int i = 0; i < 53; ++i)
            if (holds(gameState(i))) all.push_back(i);
        return all;
    };
    using V = std::vector<int>;
    EXPECT_EQ(states([](auto& s) { return s.battle == BattleKind::Scene; }),
              (V{7,  9,  10, 17, 20, 21, 22, 23, 24, 26, 27, 28, 32, 33,
                 34, 36, 37, 39, 41, 43, 44, 45, 47, 48, 50, 51, 52}));
    EXPECT_EQ(states([](auto& s) { return s.scene == SceneKind::Battle; }),
              (V{6, 7, 8, 9, 10, 17, 20, 21, 23, 27, 32, 34, 37, 39, 43, 45, 47, 48, 50, 51, 52}));
    EXPECT_EQ(states([](auto& s) { return s.enemy == OwnerKind::Dungeon; }),
              (V{9, 10, 23, 24, 26, 27, 28, 33, 43, 44, 45, 47, 48, 51}));
    EXPECT_EQ(states([](auto& s) { return s.ticks == OwnerKind::Dungeon; }),
              (V{9, 10, 23, 24, 26, 27, 28, 33, 39, 43, 44, 45, 47, 48, 51}));
    EXPECT_EQ(states([](auto& s) { return s.ticks == OwnerKind::Chosen; }),
              (V{7, 8, 17, 20, 21, 32, 34, 50, 52}));
    EXPECT_EQ(states([](auto& s) { return s.enteredEarly; }), (V{6, 7, 8, 17, 20, 21, 34, 37}));
    EXPECT_EQ(states([](auto& s) { return s.playerDefends; }), (V{17, 20, 32, 37, 52}));
    EXPECT_EQ(states([](auto& s) { return !s.ownCorpses; }), (V{11, 13, 18, 41}));
    EXPECT_EQ(states([](auto& s) { return s.pushed; }), (V{6, 10, 22, 23, 29, 31, 32, 34, 35, 36, 47, 52}));
    EXPECT_EQ(states([](auto& s) { return s.clearsFestivalItems; }),
              (V{7, 8, 9, 10, 11, 12, 13, 21, 23, 27, 32, 34, 39, 43, 45, 47, 48, 50, 51, 52}));
}

}  // namespace
