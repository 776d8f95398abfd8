// Changes between game states, such as a visit and the way back from it. GameTest.h starts the game and its
// servers.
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
    constexpr int players = 10;
    RankFrame* ranking = RankFrame::Instance();
    ranking->Show(RankFrame::Power);
    auto* rows = control<D_ListBox>(ranking, "RankCanvas.RankList");
    ASSERT_TRUE(until([=] { return rows->Count() == players; }));
    const int asked = server.count(RankingRequest);
    tap(ranking, "RankCanvas.RankList.1.ItemCanvs.ViewCanvs");
    ASSERT_TRUE(until([this] { return state() == StateVisit; }));
    EXPECT_FALSE(ranking->IsShow());
    tap(Screens::get("VisitFrame"), "CanvasExit");
    EXPECT_EQ(state(), StateMainCity);
    EXPECT_TRUE(ranking->IsShow());
    EXPECT_EQ(rows->Count(), players);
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

TEST_F(GameStateTest, the_scene_and_objects_of_a_battle_are_deleted_when_it_ends) {
    EXPECT_FALSE(game->SetGameState(StateMainCity));  // the game is already in this state
    EXPECT_FALSE(game->SetGameState(StateNone));
    game->SetGameState(StateRaid);
    EXPECT_EQ(game->GetPreviousState(), StateMainCity);
    EXPECT_EQ(game->GetBattlePlayer()->GetOwnerKind(), OwnerKind::Chosen);
    EXPECT_TRUE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));

    constexpr int firecracker = 3;
    auto* spell = GameObjectManager::Instance()->CreateObject(ObjectMagic, firecracker);
    const size_t objects = GameObjectManager::Instance()->GetObjectCout();
    game->PushNodeObjectCache(spell);
    game->SetGameState(StateMainCity);
    EXPECT_EQ(GameObjectManager::Instance()->GetObjectCout(), objects - 1);
    EXPECT_FALSE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));
}

TEST(GameStates, each_state_has_its_kind_of_battle_scene_and_enemy) {
    // Returns the names of the states for which `holds` is true.
    const auto states = [](auto holds) {
        std::string names;
        for (const GameStateInfo& state : game_states::table)
            if (holds(state)) names += (names.empty() ? "" : ", ") + std::string(state.name);
        return names;
    };
    EXPECT_EQ(states([](auto& s) { return s.battle == BattleKind::Scene; }),
              "raid, dungeon, guild boss, defensive battle, hero invasion, league, flame, team dungeon, "
              "sand table monster, sand table player, hard dungeon, sand table boss, team defend battle, "
              "best of three, guild battle, territory watch, world boss battle, world boss legion, "
              "championship, elite dungeon, uncharted monster, uncharted boss, co-op room, camp dungeon, "
              "friend battle, camp boss, guild defend");
    EXPECT_EQ(states([](auto& s) { return s.scene == SceneKind::Battle; }),
              "visit, raid, raid replay, dungeon, guild boss, defensive battle, hero invasion, league, "
              "team dungeon, hard dungeon, team defend battle, guild battle, world boss battle, "
              "world boss legion, elite dungeon, uncharted boss, co-op room, camp dungeon, friend battle, "
              "camp boss, guild defend");
    EXPECT_EQ(states([](auto& s) { return s.enemy == OwnerKind::Dungeon; }),
              "dungeon, guild boss, team dungeon, sand table monster, sand table player, hard dungeon, "
              "sand table boss, best of three, elite dungeon, uncharted monster, uncharted boss, "
              "co-op room, camp dungeon, camp boss");
    EXPECT_EQ(states([](auto& s) { return s.ticks == OwnerKind::Dungeon; }),
              "dungeon, guild boss, team dungeon, sand table monster, sand table player, hard dungeon, "
              "sand table boss, best of three, world boss legion, elite dungeon, uncharted monster, "
              "uncharted boss, co-op room, camp dungeon, camp boss");
    EXPECT_EQ(states([](auto& s) { return s.ticks == OwnerKind::Chosen; }),
              "raid, raid replay, defensive battle, hero invasion, league, team defend battle, "
              "guild battle, friend battle, guild defend");
    EXPECT_EQ(states([](auto& s) { return s.enteredEarly; }),
              "visit, raid, raid replay, defensive battle, hero invasion, league, guild battle, "
              "world boss battle");
    EXPECT_EQ(states([](auto& s) { return s.playerDefends; }),
              "defensive battle, hero invasion, team defend battle, world boss battle, guild defend");
    EXPECT_EQ(states([](auto& s) { return !s.ownCorpses; }),
              "arena, arena replay, friend racing, championship");
    EXPECT_EQ(states([](auto& s) { return s.pushed; }),
              "visit, guild boss, flame, team dungeon, team defend, team defend tabs, team defend battle, "
              "guild battle, territory, territory watch, co-op room, guild defend");
    EXPECT_EQ(states([](auto& s) { return s.clearsFestivalItems; }),
              "raid, raid replay, dungeon, guild boss, arena, racing set-up, arena replay, league, "
              "team dungeon, hard dungeon, team defend battle, guild battle, world boss legion, "
              "elite dungeon, uncharted boss, co-op room, camp dungeon, friend battle, camp boss, "
              "guild defend");
}

}  // namespace
