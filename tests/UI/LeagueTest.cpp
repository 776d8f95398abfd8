// The league: its stages, their rewards, and the choice of heroes.
#include <limits>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/League/LeagueFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Raid.h"
#include "server/World.h"
#include "tests/support/GameTest.h"

namespace {

const std::string TownsPage = "CanvsMain.CanvasPage_1.", LineupPage = "CanvsMain.CanvasPage_1_2.",
                  StartButton = LineupPage + "CanvsTop.CanvasRight.CanvasStart";

struct LeagueTest : GameTest {
    LeagueTest() {
        enterMainCity();
        UserLocalData::Instance()->heroes(LocalLeague) = {};
    }
    ~LeagueTest() override {
        screen->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    void openHeroes() { tap(screen, TownsPage + "ButtomCanvas.SelectHero"); }
    D_Canvas* listed(int place) {
        return control<D_ListBox>(screen, LineupPage + "CanvsBottom.HeroListBox")->Data(place);
    }
    void choose(int place) { tap(listed(place)->Find("HeroCanvs")); }
    // Opens the league, chooses the first heroes of the list, and attacks the next town.
    void setOut(int heroes = 1) {
        screen->Show();
        openHeroes();
        for (int place = 0; place < heroes; ++place) choose(place);
        tap(screen, StartButton);
    }
    void awaitTown() {
        ASSERT_TRUE(until([this] { return battle->GetStatus() == BattlePrepares; }));
    }
    // Sends the next hero to a point at the edge of the town's map.
    void sendHero(float x = 1200) {
        float y = 2560;
        EXPECT_EQ(battle->SendSoldier(x, y), SelectHero);
    }

    LeagueFrame* screen = LeagueFrame::Instance();
    BattleFrame* battle = BattleFrame::Instance();
    BattleReportFrame* report = BattleReportFrame::Instance();
};

TEST_F(LeagueTest, rewards_grow_with_power_and_stage) {
    const struct {
        uint32_t power;
        uint8_t wins;
        int honor, points;
    } cases[] = {{0, 0, 52, 19},         {10'000, 0, 118, 26},    {10'000, 9, 205, 45},
                 {100'000, 0, 2130, 85}, {100'000, 9, 3705, 148}, {1'000'000, 0, 9000, 240}};
    for (const auto& one : cases) {
        player->SetBattlePower(one.power);
        player->leagueWins = one.wins;
        EXPECT_EQ(League::GetLeagueRewardHonor(), one.honor) << one.power;
        EXPECT_EQ(League::GetLeagueRewardIntegral(), one.points) << one.power;
    }
}

TEST_F(LeagueTest, a_refused_result_earns_no_points) {
    MSG_RESP_FINISHBATTLE m{.head = {}, .result = 100, .leaguePoints = 30};
    g_BattleType = BattleLeague;
    const auto points = player->leaguePoints;
    const auto wins = player->leagueWins;
    m.refused = 1;
    receive(m);
    EXPECT_EQ(player->leaguePoints, points);
    EXPECT_EQ(player->leagueWins, wins);
    AlertFrame::Instance()->Close();
    m.refused = 0;
    receive(m);
    EXPECT_EQ(player->leaguePoints, points + 30);
    EXPECT_EQ(player->leagueWins, wins + 1);
}

TEST_F(LeagueTest, a_league_victory_counts_even_if_its_result_arrives_during_a_raid) {
    setOut();
    awaitTown();
    battle->SetStatus(BattleRuns);
    leaveWithoutResult(battle);
    player->AttackPlayer(sample::FirstSimulated);
    awaitTown();
    const auto points = player->leaguePoints;
    const auto wins = player->leagueWins;
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 100, .leaguePoints = 30});
    EXPECT_EQ(player->leaguePoints, points + 30);
    EXPECT_EQ(player->leagueWins, wins + 1);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
}

TEST_F(LeagueTest, the_report_of_a_defeat_with_a_reward_shows_the_damage) {
    setOut();
    awaitTown();
    sendHero();
    server.answer(Requests::FinishBattle, [](const auto&) {});
    player->FinishAttack();
    ASSERT_TRUE(until([this] { return server.count(Requests::FinishBattle) == 1; }));
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 5, .honor = 1});
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    const std::string title = "CanvasCenter.CanvasTitle_5.";
    EXPECT_EQ(control<D_Label>(report, title + "LabelDamage")->GetText(), "5%");
    EXPECT_EQ(control<D_Label>(report, title + "LabelTitle")->GetText(), "");
}

TEST_F(LeagueTest, after_the_question_about_a_reset_the_league_is_shown_again) {
    auto* question = AlertFrame::Instance();
    sample::put(server.account(), LeagueEraser, 2);
    ASSERT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(LeagueEraser) > 0; }));
    player->leagueWins = 3;
    screen->Show();
    // Since the server is slow, the player taps once more.
    double& pausedUntil = server.links[player->GetUserId()].pausedUntil;
    pausedUntil = std::numeric_limits<double>::infinity();
    for (const char* answer : {"CanvasMain.CloseImg", "CanvasMain.SubMitCanvas", "CanvasMain.SubMitCanvas"}) {
        SCOPED_TRACE(answer);
        tap(screen, TownsPage + "ButtomCanvas.Reset");
        ASSERT_TRUE(question->IsShow());
        tap(question, answer);
        EXPECT_TRUE(screen->IsShow());
        frame(30);
    }
    pausedUntil = 0;
    EXPECT_TRUE(until([&] { return !player->leagueWins; }));
    frame(30);
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(LeagueEraser), 1);
}

TEST_F(LeagueTest, at_most_fifteen_heroes_are_sent) {
    server.answer(Requests::FindLeagueRival, [](const auto&) {});
    RequestLeaguePlayer(1, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16});
    ASSERT_TRUE(until([&] { return server.count(Requests::ChooseHeroes) == 1; }));
    const auto sent = server.last<MSG_REQUEST_PROTECTOR_LINEUP>();
    EXPECT_EQ(sent.heroes[14], 15);
    EXPECT_EQ(sent.heroes[15], 0);
}

TEST_F(LeagueTest, loading_ends_if_no_opponent_is_found) {
    server.answer(Requests::FindLeagueRival, [](const auto&) {});
    setOut();
    EXPECT_TRUE(player->GetBattleRequest());
    MSG_RESP_LEAGUEPLAYER nobody{};
    nobody.opponent = nobody.Nobody;
    receive(nobody);
    EXPECT_FALSE(player->GetBattleRequest());
    EXPECT_TRUE(until([&] { return !InterludeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(LeagueTest, a_town_is_attacked_with_the_chosen_heroes) {
    setOut(4);
    EXPECT_TRUE(screen->IsShow()) << "the town flashes before the loading screen covers it";
    ASSERT_TRUE(until([&] { return game->GetState() == StateLeague; }));
    EXPECT_FALSE(screen->IsShow());
    EXPECT_EQ(player->GetBattleHeroes().size(), 4u);
    awaitTown();
    for (float x : {1200.f, 1300.f, 1400.f, 1500.f}) sendHero(x);
    sample::handleOwnLoss(server.account(), {.kind = LostHero, .id = uint32_t(League::lineup()[0])});
    player->FinishAttack();
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_EQ(control<D_ListBox>(report, "CanvasLeft.ListBoxBattle")->Count(), 1) << "lists the dead hero";
    report->Close();
    game->SetGameState(StateMainCity);
    EXPECT_TRUE(screen->IsShow());
}

TEST_F(LeagueTest, dead_heroes_cant_be_chosen_before_a_reset) {
    screen->Show();
    for (const auto& [id, hero] : player->GetHeroList()) hero->fallenInLeague = true;
    openHeroes();
    choose(0);
    EXPECT_FALSE(control<D_Control>(screen, StartButton)->IsTouchEnable()) << "no hero is chosen";
    receive(MSG_RESP_LEAGUE_RESET{.refused = 0});
    tap(screen, "BackImg");
    openHeroes();
    EXPECT_FALSE(listed(0)->Find<D_Image>("HeroCanvs.IconImg")->IsGray());
}

}  // namespace
