// The uncharted map: how the player enters it, walks over a floor, and gets to the next one.
#include "tests/Logic/UnchartedTest.h"

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

// --- Entering

TEST_F(UnchartedTest, the_loading_clouds_open_over_the_uncharted_map_or_the_town) {
    enter();
    EXPECT_EQ(game->GetState(), StateUnchartedMap);
    EXPECT_TRUE(moor->IsOperateable());
    EXPECT_GE(find(UnchartedField::Monster), 0);
    EXPECT_GE(find(UnchartedField::Boss), 0);
    EXPECT_GE(find(UnchartedField::Exit), 0);
    moor->ReturnHome();
    EXPECT_EQ(moor->GetLoaderState(), UnchartedPlayer::Idle);

    // The game doesn't enter the map if it doesn't know the season's status.
    constexpr uint8_t unknownStatus = 4;
    enter(unknownStatus);
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(UnchartedTest, the_loading_clouds_open_again_if_an_answer_is_lost) {
    double& pausedUntil = server.links[player->GetUserId()].pausedUntil;
    pausedUntil = std::numeric_limits<double>::infinity();
    EXPECT_TRUE(lands->GoToUncharted());
    frame(2 * battle::FramesASecond);
    EXPECT_TRUE(clouds->IsShow());
    RequestLock::releaseAll();  // as a resumed connection does
    EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    pausedUntil = 0;
}

TEST_F(UnchartedTest, a_lost_connection_can_be_answered_over_the_loading_clouds) {
    server.mayResume = false;
    EXPECT_TRUE(lands->GoToUncharted());
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    EXPECT_TRUE(clouds->IsShow());
    pressOk();
    EXPECT_EQ(game->GetState(), StateLogin);
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
}

TEST_F(UnchartedTest, between_seasons_the_uncharted_map_is_empty) {
    enter(Player_Uncharted::Ranking);
    EXPECT_FALSE(lands->IsActive());
    EXPECT_TRUE(lands->IsRankActive());
    EXPECT_LT(find(UnchartedField::Monster), 0);
    EXPECT_LT(find(UnchartedField::Boss), 0);
    lands->Update(float(PauseSeconds));
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(UnchartedTest, a_player_on_the_uncharted_map_is_told_when_the_season_ends) {
    enter();
    receive(MSG_RESP_UNCHARTED_REFRESH{.result = UnchartedOver});
    EXPECT_FALSE(lands->IsActive());
    EXPECT_FALSE(lands->GetErrorStatusTime().empty());
    EXPECT_TRUE(until([] { return Screens::isShown("UNC_AlertFrame"); }));
}

// --- On a floor

TEST_F(UnchartedTest, a_chosen_path_is_kept_while_the_lineup_is_changed) {
    enter();
    auto* display = Screens::get("UNC_MainFrame");
    const auto offersWay = [=] { return isShown(display, "ButtomCanvas.MoveBtn"); };
    EXPECT_FALSE(offersWay());
    moor->PickUpMapCell(find(UnchartedField::Monster));
    EXPECT_TRUE(until(offersWay));

    auto* editor = Screens::get("HeroTeamFrame");
    tap(display, "TeamCanvas");
    ASSERT_TRUE(editor->IsShow());
    EXPECT_FALSE(offersWay());
    tap(editor, "BtnCanvas.BtnReset");
    tap(editor, "ListBoxHero.0.ItemCanvas");
    tap(editor, "HeroTeamListCanvas.HeroTeamListSubCanvas.HeroTeamCanvas_1.CellCanvas.Cell4.TouchArea");
    tap(editor, "BtnCanvas.BtnSave");
    tap(editor, "BtnClose");
    EXPECT_FALSE(editor->IsShow());
    frame(battle::FramesASecond);
    EXPECT_TRUE(offersWay());
}

TEST_F(UnchartedTest, beaten_monsters_disappear_from_their_field_and_their_window) {
    enter();
    const int camp = find(UnchartedField::Monster), before = moor->GetSp();
    goTo(camp);
    EXPECT_LT(moor->GetSp(), before);
    EXPECT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    EXPECT_TRUE(until([this] { return lands->GetMonsterLineUp().has_value(); }));

    MSG_RESP_UNCHARTED_SYNC_MAPINFO beaten{};
    beaten.kind = beaten.Changed;
    beaten.floor = 1;
    beaten.sp = 7;
    beaten.map = lands->info().map;
    beaten.map.monsterCount = 0;
    receive(beaten);
    EXPECT_EQ(moor->GetField(camp)->kind(), UnchartedField::Plain);
    EXPECT_EQ(moor->GetSp(), 7);
    EXPECT_FALSE(Screens::isShown("UNC_MonsterFrame"));
}

TEST_F(UnchartedTest, a_late_refusal_does_not_close_the_window_of_other_monsters) {
    enter();
    const int camp = find(UnchartedField::Monster), otherCell = camp + 1;
    server.answer(Requests::AskForMonsters, [](const auto&) {});
    lands->MyRequestUnchartedMonsterLineup(otherCell);
    goTo(camp);
    ASSERT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    UnchartedMonsters refused{};
    refused.result = UnchartedRefused;
    receive(refused);  // the answer to the request for the other cell
    EXPECT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    frame(ForAnswer);
    EXPECT_EQ(server.count(Requests::AskForMonsters), 2);
    receive(refused);
    EXPECT_FALSE(Screens::isShown("UNC_MonsterFrame"));
}

// When the walk begins, the server has already subtracted the stamina for the whole path.
TEST_F(UnchartedTest, stamina_that_arrives_during_a_walk_counts_after_it) {
    enter();
    const int camp = find(UnchartedField::Monster);
    moor->PickUpMapCell(camp);
    moor->MoveTo(camp);
    MSG_RESP_UNCHARTED_SYNC_MAPINFO rested{};
    rested.kind = rested.OnlySp;
    const int left = moor->GetSp();
    receive(rested);
    EXPECT_EQ(moor->GetSp(), left);
    EXPECT_TRUE(until([this] { return moor->CanMsgExcute(); }));
    EXPECT_EQ(moor->GetHeroCellID(), camp);
    rested.sp = 33;
    receive(rested);
    EXPECT_EQ(textOf(Screens::get("UNC_MainFrame"), "SpPropsCanvs.Label"), "33/60");
}

TEST_F(UnchartedTest, the_ranking_of_the_uncharted_map_has_entries) {
    enter();
    Screens::show("UNC_RankFrame");
    auto* list = control<D_ListBox>(Screens::get("UNC_RankFrame"), "MainListBox");
    ASSERT_TRUE(list);
    EXPECT_TRUE(until([list] { return list->Count() > 0; }));
}

// --- To other floors

TEST_F(UnchartedTest, only_the_exit_leads_to_the_next_floor) {
    enter();
    lands->UnchartedRefresh(UnchartedDown);  // refused, since the hero isn't at the exit
    EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    EXPECT_EQ(lands->floor(), 1);
    goTo(find(UnchartedField::Exit));
    EXPECT_TRUE(Screens::isShown("UNC_AlertFrame"));
    Screens::close("UNC_AlertFrame", false);
    lands->UnchartedRefresh(UnchartedDown);
    EXPECT_TRUE(until([this] { return isMapReady(); }));
    EXPECT_EQ(lands->floor(), 2);
    EXPECT_EQ(moor->GetHeroCellID(), 0);
}

TEST_F(UnchartedTest, the_old_floor_stays_as_it_is_until_the_loading_clouds_have_closed) {
    enter();
    const int camp = find(UnchartedField::Monster);
    lands->UnchartedRefresh(UnchartedFree);
    MSG_RESP_UNCHARTED_SYNC_MAPINFO anew{};
    anew.kind = anew.FreeReset;
    anew.floor = 1;
    anew.map = lands->info().map;
    anew.map.monsterCount = 0;
    receive(anew);
    ASSERT_TRUE(clouds->IsPlayingStart());
    EXPECT_EQ(moor->GetField(camp)->kind(), UnchartedField::Monster);
    EXPECT_TRUE(until([this] { return isMapReady(); }));
}

}  // namespace
