// The heroes' championship: from the line-up through a match to its result.
#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/UI/Championship/HeroChampionshipBattleFrame.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "Classes/UI/Championship/HeroChampionshipRankFrame.h"
#include "Classes/UI/Championship/InterludeBattleFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"

namespace {

using Editor = HeroChampionshipEditFrame;

struct ChampionshipTest : GameTest {
    ChampionshipTest() {
        enterMainCity();
        home->Show();
        EXPECT_TRUE(until([&] { return playerChampionship->IsHeroChampionshipOpen(); }));
    }
    ~ChampionshipTest() override {
        battle->Close();
        editor->Close();
        home->Close();
        InterludeBattleFrame::Instance()->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    const CellTypeInfo* square(int number) {
        return SceneManager::GetInstance()
            ->FindScene<ArenaScene>(SceneKind::Territory)
            ->GetCellTypeInfoByCamp(MapSide::Right, number);
    }
    void placeHero(int entry, int number) {
        editor->tapEntry(Editor::Heroes, entry);
        editor->SendHero({}, square(number));
    }
    void openEditor() {
        tap(home, "CanvasMain.BtnFormation");
        ASSERT_EQ(game->GetState(), StateChampionshipLineup);
        ASSERT_TRUE(editor->IsShow());
    }
    // Places three heroes, and gives the first one an inscription.
    void placeTeam() {
        openEditor();
        placeHero(0, 2);
        placeHero(1, 5);
        placeHero(2, 7);
        editor->equip(Editor::Inscriptions, 0);
        editor->tapEntry(Editor::Inscriptions, 1);
    }
    static int64_t today() { return engine::Time::calendar() / sample::Day; }
    const T_ChampionshipTeamInfo& saved() { return CHeroTeamMgr::Instance()->GetHeroChampionshipEdit(); }

    HeroChampionshipFrame* home = HeroChampionshipFrame::Instance();
    Editor* editor = Editor::Instance();
    HeroChampionshipBattleFrame* battle = HeroChampionshipBattleFrame::Instance();
};

}  // namespace

TEST_F(ChampionshipTest, starting_a_match_without_a_lineup_opens_the_editor) {
    CHeroTeamMgr::Instance()->EmptyHeroChampionshipEdit();
    tap(home, "CanvasMain.BtnBattle");
    EXPECT_TRUE(editor->IsShow());
    EXPECT_EQ(server.count(Requests::FindChampionshipRival), 0);
}

TEST_F(ChampionshipTest, a_talent_is_given_no_more_often_than_its_limit) {
    placeTeam();
    EXPECT_EQ(control<D_ListBox>(editor, "CanvasRight.ListBoxTeam")->Count(),
              playerChampionship->ground()->HeroNum);
    const int limit =
        arenaTables()
            .GetChampionshipTalent(playerChampionship->pool(Player_HeroChampionship::Talents)[0])
            ->LimitNum;
    for (int place = 0; place < 3; ++place) {
        editor->equip(Editor::Talents, place);
        editor->tapEntry(Editor::Talents, 0);
    }
    tap(editor, "CanvasCenter.CanvasSave");
    ASSERT_EQ(saved().count, 3);
    int given = 0;
    for (const ChampionshipFighter& entry : saved().entries) given += entry.talent != 0;
    EXPECT_EQ(given, limit);
    EXPECT_EQ(UserLocalData::Instance()->GetHeroChampionship().fighters[0], saved().entries[0]);
}

TEST_F(ChampionshipTest, leaving_the_editor_asks_about_unsaved_positions) {
    placeTeam();
    tap(editor, "CanvasCenter.CanvasSave");
    editor->SendHero({}, square(2));
    editor->SendHero({}, square(5));
    tap(editor, "CanvasBack");
    EXPECT_TRUE(editor->IsShow());
    ASSERT_TRUE(FormationAlertFrame::Instance()->IsShow());
    FormationAlertFrame::Instance()->Close();
    editor->SendHero({}, square(2));
    editor->SendHero({}, square(5));
    tap(editor, "CanvasBack");
    EXPECT_FALSE(editor->IsShow());
    EXPECT_TRUE(home->IsShow());
}

TEST_F(ChampionshipTest, a_match_ends_when_one_side_is_defeated_and_costs_an_attempt) {
    placeTeam();
    tap(editor, "CanvasCenter.CanvasSave");
    tap(editor, "CanvasBack");
    const int tries = playerChampionship->info().attempts;
    const int64_t day = today();
    tap(home, "CanvasMain.BtnBattle");
    EXPECT_TRUE(InterludeBattleFrame::Instance()->IsShow());
    ASSERT_TRUE(until([&] { return game->GetState() == StateChampionship; }));
    const auto sent = lastRequest<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE>();
    EXPECT_EQ(sent.head.length, 184);
    EXPECT_EQ(sent.user.count, 3);
    EXPECT_EQ(sent.user.heroes[1].cell, 5);
    EXPECT_NE(sent.user.heroes[0].posys[0], 0);

    SceneBattleProcessor* fight = SceneBattleProcessor::Instance();
    int attackers = 0, defenders = 0;
    ASSERT_TRUE(until([&] { return battle->status() == HeroChampionshipBattleFrame::Fight; }));
    const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    const engine::Rect window{{}, engine::Director::winSize()};
    for (auto side : {MapSide::Left, MapSide::Right})
        for (int number = 1; number <= 9; ++number)
            EXPECT_TRUE(window.contains(ground->GetCellPosition(side, number))) << int(side) << ' ' << number;
    EXPECT_TRUE(until([&] {
        if (!fight->IsEnd()) {
            attackers = fight->policy.GetObjectNum(CampAttacker);
            defenders = fight->policy.GetObjectNum(CampDefender);
        }
        return battle->status() == HeroChampionshipBattleFrame::Ended;
    }));
    EXPECT_TRUE(!attackers || !defenders);
    EXPECT_TRUE(isHidden(battle, "CanvasReport.Pane.LabelErrorTip"));
    EXPECT_EQ(control<D_Control>(battle, "CanvasReport.Head.CanvasPlay")->isVisible(), attackers > 0);
    tap(battle, "CanvasReport.BtnExit");
    if (today() != day) return;  // a new day has begun, which resets the attempts and maybe the season
    EXPECT_TRUE(until([&] { return playerChampionship->info().attempts == tries - 1; }));
    EXPECT_GT(playerChampionship->info().segment, 0);
}

TEST_F(ChampionshipTest, an_open_report_waits_for_a_late_result) {
    openEditor();
    placeHero(0, 2);
    tap(editor, "CanvasCenter.CanvasSave");
    tap(editor, "CanvasBack");
    tap(home, "CanvasMain.BtnBattle");
    ASSERT_TRUE(until([&] { return game->GetState() == StateChampionship; }));
    server.links[player->GetUserId()].pausedUntil = 1e18;
    ASSERT_TRUE(until([&] { return battle->status() == HeroChampionshipBattleFrame::Fight; }));
    tap(battle, "BtnOutWatch");
    frame(10);
    const auto* counting = control<D_Control>(battle, "CanvasReport.Pane.LabelErrorTip");
    EXPECT_TRUE(counting->IsVisibleEx());
    server.links[player->GetUserId()].pausedUntil = 0;
    EXPECT_TRUE(until([&] { return !counting->isVisible(); }));
}

TEST_F(ChampionshipTest, a_new_season_deletes_the_lineup_even_during_a_search_for_a_match) {
    constexpr int64_t week = 7 * sample::Day;
    const int64_t now = engine::Time::calendar();
    openEditor();
    placeHero(0, 2);
    tap(editor, "CanvasCenter.CanvasSave");
    tap(editor, "CanvasBack");
    const int ground = playerChampionship->info().map;
    engine::Time::setCalendar((now / week + 1) * week - 2);
    tap(home, "CanvasMain.BtnBattle");
    ASSERT_TRUE(until([&] { return server.count(Requests::FindChampionshipRival) == 1; }));
    EXPECT_TRUE(until([&] { return !InterludeBattleFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(saved().count, 0);

    // The new season has another map, and all attempts.
    EXPECT_TRUE(home->IsShow());
    EXPECT_TRUE(until([&] { return playerChampionship->info().map != ground; }));
    EXPECT_EQ(playerChampionship->info().attempts, arenaTables().championshipRules().FreeNum);
    engine::Time::setCalendar(now);
}

TEST_F(ChampionshipTest, a_new_season_deletes_the_lineup_even_on_the_same_map) {
    openEditor();
    placeHero(0, 2);
    tap(editor, "CanvasCenter.CanvasSave");
    MSG_RESP_HERO_CHAMPIONSHIP_INFO season = playerChampionship->info();
    receive(season);
    EXPECT_EQ(saved().count, 1);
    season.season += 2;
    receive(season);
    EXPECT_EQ(saved().count, 0);
}

TEST_F(ChampionshipTest, the_last_heroes_of_a_pool_can_be_unlocked_with_sparks) {
    openEditor();
    const int count = int(playerChampionship->pool(Player_HeroChampionship::Heroes).size());
    EXPECT_TRUE(playerChampionship->isLocked(Player_HeroChampionship::Heroes, count - 2));
    EXPECT_FALSE(playerChampionship->isLocked(Player_HeroChampionship::Heroes, count - 3));
    const int32_t sparks = player->GetCredit();
    editor->tapEntry(Editor::Heroes, count - 1);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([&] { return playerChampionship->info().boughtHeroes == 1; }));
    EXPECT_EQ(player->GetCredit(),
              sparks - Player_HeroChampionship::unlockPrice(Player_HeroChampionship::Heroes));
    EXPECT_FALSE(playerChampionship->isLocked(Player_HeroChampionship::Heroes, count - 2));
    EXPECT_TRUE(playerChampionship->isLocked(Player_HeroChampionship::Heroes, count - 1));
}

TEST_F(ChampionshipTest, lists_that_claim_too_many_entries_are_cut) {
    MSG_RESP_HERO_CHAMPIONSHIP_INFO season = playerChampionship->info();
    season.heroCount = season.talentCount = season.posyCount = 255;
    receive(season);
    EXPECT_EQ(playerChampionship->pool(Player_HeroChampionship::Heroes).size(), 20u);

    // In the phase `Fixed` line-ups can't be changed, so that the editor closes.
    openEditor();
    season.phase = season.Fixed;
    receive(season);
    EXPECT_FALSE(editor->IsShow());
    EXPECT_TRUE(home->IsShow());
    season.phase = 7;
    receive(season);
    EXPECT_EQ(playerChampionship->status(), Player_HeroChampionship::Fixed);
}

TEST_F(ChampionshipTest, the_ranking_shows_one_page_at_a_time) {
    tap(home, "CanvasMain.LeftCanvas.PlayerInfoCanvs.RankImg");
    HeroChampionshipRankFrame* ranks = HeroChampionshipRankFrame::Instance();
    ASSERT_TRUE(until([&] { return ranks->IsShow(); }));
    MSG_RESP_CHAMPIONSHIP_RANKINFO page{};
    page.total = 25, page.page = 2, page.count = 5;
    receive(page);
    EXPECT_EQ(control<D_ListBox>(ranks, "RankList")->Count(), 5);
    EXPECT_TRUE(isHidden(ranks, "SelfInfoCanvs"));
    tap(ranks, "CloseImg");
    EXPECT_TRUE(home->IsShow());
}
