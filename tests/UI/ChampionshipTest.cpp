// The heroes' championship: from the line-up through a match to its result.
#include <limits>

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
#include "server/Clock.h"
#include "tests/support/GameTest.h"
#include "tests/support/Moment.h"

namespace {

using Editor = HeroChampionshipEditFrame;
using Season = MSG_RESP_HERO_CHAMPIONSHIP_INFO;

struct ChampionshipTest : GameTest {
    using enum Player_HeroChampionship::Pool;

    ChampionshipTest() {
        enterMainCity();
        home->Show();
        EXPECT_TRUE(until([&] { return playerChampionship->IsHeroChampionshipOpen(); }));
    }
    ~ChampionshipTest() override {
        SceneBattleProcessor::Instance()->EndBattle();  // some tests end during a match
        battle->Close();
        editor->Close();
        home->Close();
        InterludeBattleFrame::Instance()->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
        engine::Time::setCalendar(testMoment());
    }

    // --- The editor
    void openEditor() {
        tap(home, "CanvasMain.BtnFormation");
        ASSERT_EQ(game->GetState(), StateChampionshipLineup);
        ASSERT_TRUE(editor->IsShow());
    }
    // Taps one of the player's squares, which are numbered from 1.
    void tapSquare(int number) {
        const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
        editor->SendHero({}, ground->GetCellTypeInfoByCamp(MapSide::Right, number));
    }
    void swapHeroes(int square, int other) {
        tapSquare(square);
        tapSquare(other);
    }
    // Opens the editor, and places the first heroes of its list on these squares.
    void placeHeroes(std::initializer_list<int> squares) {
        openEditor();
        int entry = 0;
        for (int square : squares) {
            editor->tapEntry(Heroes, entry++);
            tapSquare(square);
        }
    }
    // Places three heroes, and gives the first one an inscription.
    void placeTeam() {
        placeHeroes({2, 5, 7});
        editor->equip(Inscriptions, 0);
        editor->tapEntry(Inscriptions, 1);
    }
    void save() { tap(editor, "CanvasCenter.CanvasSave"); }
    void saveAndLeave() {
        save();
        tap(editor, "CanvasBack");
    }
    const T_ChampionshipTeamInfo& saved() { return CHeroTeamMgr::Instance()->GetHeroChampionshipEdit(); }

    // --- Matches
    // Searches for an opponent, and waits until the heroes of both sides enter.
    void findMatch() {
        tap(home, "CanvasMain.BtnBattle");
        EXPECT_TRUE(InterludeBattleFrame::Instance()->IsShow());
        ASSERT_TRUE(until([&] { return game->GetState() == StateChampionship; }));
    }
    void awaitFight() {
        ASSERT_TRUE(until([&] { return battle->status() == HeroChampionshipBattleFrame::Fight; }));
    }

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
    const uint16_t firstTalent = playerChampionship->pool(Talents)[0];
    const int limit = arenaTables().GetChampionshipTalent(firstTalent)->LimitNum;
    for (int place = 0; place < 3; ++place) {
        editor->equip(Talents, place);
        editor->tapEntry(Talents, 0);
    }
    save();
    ASSERT_EQ(saved().count, 3);
    int given = 0;
    for (const ChampionshipFighter& hero : saved().entries) given += hero.talent != 0;
    EXPECT_EQ(given, limit);
    EXPECT_EQ(UserLocalData::Instance()->GetHeroChampionship().fighters[0], saved().entries[0]);
}

TEST_F(ChampionshipTest, leaving_the_editor_asks_about_unsaved_positions) {
    auto* question = FormationAlertFrame::Instance();
    placeTeam();
    save();
    swapHeroes(2, 5);
    tap(editor, "CanvasBack");
    EXPECT_TRUE(editor->IsShow());
    ASSERT_TRUE(question->IsShow());
    question->Close();
    swapHeroes(2, 5);  // returns the heroes to their saved positions
    tap(editor, "CanvasBack");
    EXPECT_FALSE(editor->IsShow());
    EXPECT_TRUE(home->IsShow());
}

TEST_F(ChampionshipTest, a_search_sends_the_lineup) {
    placeTeam();
    saveAndLeave();
    findMatch();
    const auto sent = server.last<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE>();
    EXPECT_EQ(sent.head.length, 184);  // bytes
    EXPECT_EQ(sent.user.count, 3);
    EXPECT_EQ(sent.user.heroes[1].cell, 5);
    EXPECT_NE(sent.user.heroes[0].posys[0], 0);
}

TEST_F(ChampionshipTest, all_squares_are_in_view_during_a_match) {
    placeTeam();
    saveAndLeave();
    findMatch();
    awaitFight();
    const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    const engine::Rect window{{}, engine::Director::winSize()};
    for (auto side : {MapSide::Left, MapSide::Right})
        for (int number = 1; number <= 9; ++number)
            EXPECT_TRUE(window.contains(ground->GetCellPosition(side, number))) << int(side) << ' ' << number;
}

TEST_F(ChampionshipTest, a_match_ends_when_one_side_is_defeated_and_costs_an_attempt) {
    placeTeam();
    saveAndLeave();
    const int attempts = playerChampionship->info().attempts;
    const int64_t day = sample::today();
    findMatch();
    awaitFight();
    const SceneBattleProcessor* fight = SceneBattleProcessor::Instance();
    bool attackersLive = false, defendersLive = false;  // who lives when the fight ends; the player attacks
    EXPECT_TRUE(until([&] {
        if (!fight->IsEnd()) {
            attackersLive = fight->policy.GetObjectNum(CampAttacker);
            defendersLive = fight->policy.GetObjectNum(CampDefender);
        }
        return battle->status() == HeroChampionshipBattleFrame::Ended;
    }));
    EXPECT_TRUE(!attackersLive || !defendersLive);
    EXPECT_TRUE(isHidden(battle, "CanvasReport.Pane.LabelErrorTip"));
    const auto* victory = control<D_Control>(battle, "CanvasReport.Head.CanvasPlay");
    EXPECT_EQ(victory->isVisible(), attackersLive);
    tap(battle, "CanvasReport.BtnExit");
    if (sample::today() != day)
        return;  // a new day has begun, which resets the attempts and maybe the season
    EXPECT_TRUE(until([&] { return playerChampionship->info().attempts == attempts - 1; }));
    EXPECT_GT(playerChampionship->info().segment, 0);
}

TEST_F(ChampionshipTest, an_open_report_waits_for_a_late_result) {
    placeHeroes({2});
    saveAndLeave();
    findMatch();
    double& pausedUntil = server.links[player->GetUserId()].pausedUntil;
    pausedUntil = std::numeric_limits<double>::infinity();
    awaitFight();
    tap(battle, "BtnOutWatch");
    frame(10);
    const auto* noReportYet = control<D_Control>(battle, "CanvasReport.Pane.LabelErrorTip");
    EXPECT_TRUE(noReportYet->IsVisibleEx());
    pausedUntil = 0;
    EXPECT_TRUE(until([&] { return !noReportYet->isVisible(); }));
}

TEST_F(ChampionshipTest, a_new_season_deletes_the_lineup_even_during_a_search_for_a_match) {
    constexpr int64_t week = 7 * sample::Day;  // how long a season lasts
    placeHeroes({2});
    saveAndLeave();
    const int lastMap = playerChampionship->info().map;
    const int64_t nextSeason = (engine::Time::calendar() / week + 1) * week;
    engine::Time::setCalendar(nextSeason - 2);  // the next season begins before an opponent is found
    tap(home, "CanvasMain.BtnBattle");
    ASSERT_TRUE(until([&] { return server.count(Requests::FindChampionshipRival) == 1; }));
    EXPECT_TRUE(until([&] { return !InterludeBattleFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(saved().count, 0);

    // The new season has another map, and all attempts.
    EXPECT_TRUE(home->IsShow());
    EXPECT_TRUE(until([&] { return playerChampionship->info().map != lastMap; }));
    EXPECT_EQ(playerChampionship->info().attempts, arenaTables().championshipRules().FreeNum);
}

TEST_F(ChampionshipTest, a_new_season_deletes_the_lineup_even_on_the_same_map) {
    placeHeroes({2});
    save();
    Season season = playerChampionship->info();
    receive(season);
    EXPECT_EQ(saved().count, 1);
    season.season += 2;  // season after season, two maps take turns
    receive(season);
    EXPECT_EQ(saved().count, 0);
}

TEST_F(ChampionshipTest, the_last_heroes_of_a_pool_can_be_unlocked_with_sparks) {
    openEditor();
    // Two heroes are locked, and they are unlocked in the order of the list.
    const int last = int(playerChampionship->pool(Heroes).size()) - 1;
    EXPECT_FALSE(playerChampionship->isLocked(Heroes, last - 2));
    EXPECT_TRUE(playerChampionship->isLocked(Heroes, last - 1));
    const int32_t sparks = player->GetCredit();
    editor->tapEntry(Heroes, last);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([&] { return playerChampionship->info().boughtHeroes == 1; }));
    EXPECT_EQ(player->GetCredit(), sparks - Player_HeroChampionship::unlockPrice(Heroes));
    EXPECT_FALSE(playerChampionship->isLocked(Heroes, last - 1));
    EXPECT_TRUE(playerChampionship->isLocked(Heroes, last));
}

TEST_F(ChampionshipTest, lists_that_claim_too_many_entries_are_cut) {
    Season season = playerChampionship->info();
    season.heroCount = season.talentCount = season.posyCount = 255;
    receive(season);
    EXPECT_EQ(playerChampionship->pool(Heroes).size(), 20u);
    openEditor();  // the editor leaves out the empty entries
}

TEST_F(ChampionshipTest, the_editor_closes_when_lineups_cant_be_changed_any_more) {
    openEditor();
    Season season = playerChampionship->info();
    season.phase = Season::Fixed;
    receive(season);
    EXPECT_FALSE(editor->IsShow());
    EXPECT_TRUE(home->IsShow());

    // A phase that only newer servers have changes nothing.
    constexpr uint8_t unknownPhase = 7;
    season.phase = unknownPhase;
    receive(season);
    EXPECT_EQ(playerChampionship->status(), Player_HeroChampionship::Fixed);
}

TEST_F(ChampionshipTest, the_ranking_shows_one_page_at_a_time) {
    tap(home, "CanvasMain.LeftCanvas.PlayerInfoCanvs.RankImg");
    HeroChampionshipRankFrame* ranks = HeroChampionshipRankFrame::Instance();
    ASSERT_TRUE(until([&] { return ranks->IsShow(); }));
    MSG_RESP_CHAMPIONSHIP_RANKINFO lastPage{};
    lastPage.total = 25, lastPage.page = 2, lastPage.count = 5;
    receive(lastPage);
    EXPECT_EQ(control<D_ListBox>(ranks, "RankList")->Count(), 5);
    EXPECT_TRUE(isHidden(ranks, "SelfInfoCanvs"));
    tap(ranks, "CloseImg");
    EXPECT_TRUE(home->IsShow());
}
