// The league: its stages, their rewards, and the choice of heroes.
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

struct LeagueTest : GameTest {
    LeagueTest() { enterMainCity(); }
    ~LeagueTest() override {
        screen->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    void openHeroes() {
        screen->Show();
        tap(screen, "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero");
    }
    void choose(int place) {
        auto* heroes = control<D_ListBox>(screen, "CanvsMain.CanvasPage_1_2.CanvsBottom.HeroListBox");
        tap(heroes->Data(place)->Find("HeroCanvs"));
    }
    void chooseFirst() { choose(0); }
    LeagueFrame* screen = LeagueFrame::Instance();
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
    constexpr uint8_t all = 100;
    MSG_RESP_FINISHBATTLE m{};
    m.result = all;
    m.leaguePoints = 30;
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
    UserLocalData::Instance()->heroes(LocalLeague) = {};
    openHeroes();
    chooseFirst();
    tap(screen, "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart");
    BattleFrame* battle = BattleFrame::Instance();
    ASSERT_TRUE(until([=] { return battle->GetStatus() == BattlePrepares; }));
    battle->SetStatus(BattleRuns);
    leaveWithoutResult(battle);
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([=] { return battle->GetStatus() == BattlePrepares; }));
    const auto points = player->leaguePoints;
    const auto wins = player->leagueWins;
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 100, .leaguePoints = 30});
    EXPECT_EQ(player->leaguePoints, points + 30);
    EXPECT_EQ(player->leagueWins, wins + 1);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
}

TEST_F(LeagueTest, the_report_of_a_defeat_with_a_reward_shows_the_damage) {
    UserLocalData::Instance()->heroes(LocalLeague) = {};
    openHeroes();
    chooseFirst();
    tap(screen, "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart");
    ASSERT_TRUE(until([] { return BattleFrame::Instance()->GetStatus() == BattlePrepares; }));
    float x = 1200, y = 2560;
    EXPECT_EQ(BattleFrame::Instance()->SendSoldier(x, y), SelectHero);
    server.answer(Requests::FinishBattle, [](const auto&) {});
    player->FinishAttack();
    ASSERT_TRUE(until([this] { return server.count(Requests::FinishBattle) == 1; }));
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 5, .honor = 1});
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    const std::string title = "CanvasCenter.CanvasTitle_5.";
    EXPECT_EQ(control<D_Label>(report, title + "LabelDamage")->GetText(), "5%");
    EXPECT_EQ(control<D_Label>(report, title + "LabelTitle")->GetText(), "");
}

TEST_F(LeagueTest, after_the_question_about_a_reset_the_league_is_shown_again) {
    auto* question = AlertFrame::Instance();
    sample::put(server.account(), LeagueEraser);
    ASSERT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(LeagueEraser) > 0; }));
    player->leagueWins = 3;
    screen->Show();
    for (const char* answer : {"CanvasMain.CloseImg", "CanvasMain.SubMitCanvas"}) {
        SCOPED_TRACE(answer);
        tap(screen, "CanvsMain.CanvasPage_1.ButtomCanvas.Reset");
        ASSERT_TRUE(question->IsShow());
        tap(question, answer);
        EXPECT_TRUE(screen->IsShow());
    }
    EXPECT_TRUE(until([&] { return !player->leagueWins; }));
}

TEST_F(LeagueTest, at_most_fifteen_heroes_are_sent_and_without_an_opponent_loading_ends) {
    server.answer(Requests::FindLeagueRival, [](const auto&) {});
    UserLocalData::Instance()->heroes(LocalLeague) = {};
    RequestLeaguePlayer(1, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16});
    ASSERT_TRUE(until([&] { return server.count(Requests::ChooseHeroes) == 1; }));
    const auto sent = lastRequest<MSG_REQUEST_PROTECTOR_LINEUP>();
    EXPECT_EQ(sent.heroes[14], 15);
    EXPECT_EQ(sent.heroes[15], 0);

    openHeroes();
    chooseFirst();
    tap(screen, "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart");
    EXPECT_TRUE(player->GetBattleRequest());
    MSG_RESP_LEAGUEPLAYER nobody{};
    nobody.opponent = nobody.Nobody;
    receive(nobody);
    EXPECT_FALSE(player->GetBattleRequest());
    EXPECT_TRUE(until([&] { return !InterludeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(LeagueTest, a_town_is_attacked_with_the_chosen_heroes) {
    UserLocalData::Instance()->heroes(LocalLeague) = {};
    openHeroes();
    for (int hero = 0; hero < 4; ++hero) choose(hero);
    tap(screen, "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart");
    ASSERT_TRUE(until([&] { return game->GetState() == StateLeague; }));
    EXPECT_EQ(player->GetBattleHeroes().size(), 4u);
    ASSERT_TRUE(until([&] { return BattleFrame::Instance()->GetStatus() == BattlePrepares; }));
    for (float edge : {1200.f, 1300.f, 1400.f, 1500.f}) {
        float y = 2560;
        EXPECT_EQ(BattleFrame::Instance()->SendSoldier(edge, y), SelectHero);
    }
    // Heroes who die in the league can't fight there again until tomorrow. The report lists them.
    auto* report = BattleReportFrame::Instance();
    sample::handleOwnLoss(server.account(), {.kind = LostHero, .id = uint32_t(League::lineup()[0])});
    player->FinishAttack();
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_EQ(control<D_ListBox>(report, "CanvasLeft.ListBoxBattle")->Count(), 1);
    report->Close();
    for (int32_t id : League::lineup()) player->GetHeroById(uint32_t(id))->fallenInLeague = true;
    game->SetGameState(StateMainCity);
    ASSERT_TRUE(screen->IsShow());
    tap(screen, "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero");
    chooseFirst();  // dead heroes can't be chosen
    EXPECT_EQ(control<D_Control>(screen, "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart")
                  ->IsTouchEnable(),
              false);
    // After a reset they can be chosen.
    receive(MSG_RESP_LEAGUE_RESET{{}, 0});
    tap(screen, "BackImg");
    tap(screen, "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero");
    auto* heroes = control<D_ListBox>(screen, "CanvsMain.CanvasPage_1_2.CanvsBottom.HeroListBox");
    EXPECT_FALSE(heroes->Data(0)->Find<D_Image>("HeroCanvs.IconImg")->IsGray());
}

}  // namespace
