// The reports of raids, and the results from which the game makes them.
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/render/Sprite.h"
#include "server/Town.h"
#include "tests/Logic/RaidTest.h"

TEST_F(RaidTest, a_defeat_costs_the_honour_that_was_at_stake) {
    raid();
    const std::string stake = textOf(battle, "CanvasRightTop.DefeatHonorCanvas.LabelNum");
    EXPECT_TRUE(isShown(battle, "CanvasRightTop.DefeatHonorCanvas"));
    EXPECT_LT(std::stoi(stake), 0);
    const int honor = int(player->GetHonorPoint());
    send(Meadow);
    ASSERT_TRUE(endBattle());
    EXPECT_EQ(textOf(report, "CanvasWinFlag.ImageWinBkg.Word"), "Not this time");
    EXPECT_EQ(textOf(report, "CanvasCenter.CanvasRes.CanvasHonor.LabelNum"), stake);
    // The report leaves out what wasn't won.
    EXPECT_TRUE(isHidden(report, "CanvasCenter.CanvasRes.CanvasMoney"));
    frame(5);
    EXPECT_EQ(int(player->GetHonorPoint()), honor + std::stoi(stake));
}

TEST_F(RaidTest, it_gets_dark_slowly_after_a_defeat) {
    raid();
    // The ground's pictures are behind all others of the map.
    const engine::Node* ground = SceneManager::GetInstance()->GetCurMap()->GetContentNode();
    while (!ground->children().empty()) ground = ground->children().front();
    const auto light = [ground] { return int(static_cast<const engine::Sprite*>(ground)->getColor().r); };
    const int inDaylight = light();
    send(Meadow);
    ASSERT_TRUE(endBattle());
    EXPECT_NEAR(light(), inDaylight, 15);
    frame(12);
    EXPECT_LT(light(), inDaylight - 20);
    const int atDusk = light();
    frame(15);
    EXPECT_LT(light(), atDusk - 20);
}

// The text below an amount moves the amount up, but only in a report that shows it.
TEST_F(RaidTest, a_report_shows_the_loot_that_did_not_fit_into_the_stores) {
    raid();
    player->SetMoney(player->GetMaxMoney());
    player->SetCrystal(player->GetMaxCrystal());
    sendAll();
    ASSERT_TRUE(until([this] { return battle->leftBehind().money > 0 || attackers() == 0; }));
    ASSERT_GT(battle->leftBehind().money, 0);
    ASSERT_TRUE(endBattle());
    const std::string coins = "CanvasCenter.CanvasRes.CanvasMoney.";
    const auto* amount = control<D_Label>(report, coins + "LabelNum");
    const auto* noRoom = control<D_Label>(report, coins + "LabelNoRoom");
    EXPECT_TRUE(noRoom->IsVisibleEx());
    const float lifted = amount->getPositionY();
    report->Close();
    constexpr bool learned = false;
    constexpr int keepsakes = 0;
    report->ShowDungeonCleanInfo(*dungeonTables().GetDungenInfo(1), learned, keepsakes, [] {});
    EXPECT_FALSE(noRoom->isVisible());
    EXPECT_LT(amount->getPositionY(), lifted);
    report->Close();
}

TEST_F(RaidTest, a_report_shows_only_the_stored_part_of_a_bonus) {
    raid();
    constexpr int fifteenPercentMore = 5, room = 100;  // `fifteenPercentMore`: a buff of the guild
    raidOnServer().buffs[fifteenPercentMore] = 1;
    me.get<sample::Purse>()[sample::Coins] = sample::capacityFor(me, sample::Coins) - room;
    sendAll();
    ASSERT_TRUE(until([&] { return raidOnServer().money == room || attackers() == 0; }));
    ASSERT_TRUE(endBattle());
    const std::string resources = "CanvasCenter.CanvasRes.";
    // The two amounts add up to the 100 coins for which there was room.
    EXPECT_EQ(textOf(report, resources + "CanvasMoney.LabelNum"), "87");
    EXPECT_EQ(textOf(report, resources + "LabelMoneyAdd"), "+13");
    report->Close();
}

TEST_F(RaidTest, the_report_lists_the_losses_of_both_sides) {
    raid();
    const auto count = [this](const char* list) {
        const auto* rows = control<D_ListBox>(report, std::string(list) + ".ListBoxBattle");
        if (!rows->Count()) return 0;
        // Each row has two units, but the last one may have only one.
        const bool isFull = rows->Data(rows->Count() - 1)->Find("Fallen_2")->isVisible();
        return 2 * rows->Count() - !isFull;
    };
    const auto lists = [&](const char* units) {
        MSG_RESP_FINISHBATTLE m{};
        setText(m.units, units);
        report->Show(m);
        return std::pair(count("CanvasRight"), count("CanvasLeft"));
    };
    EXPECT_EQ(lists("1,3#211,20;2,5;3"), std::pair(2, 2));
    EXPECT_EQ(lists("12;9999,1;"), std::pair(0, 0));  // unknown units
    EXPECT_EQ(lists("1;2"), std::pair(0, 0));         // incomplete entries
    EXPECT_EQ(lists(";,;x#1;#;"), std::pair(0, 1));

    // In reports from the mail the player is the defender.
    MSG_RESP_READEMAIL mail{.units = "1,3#2,2#211,20;2,5;"};
    report->Show(mail);
    EXPECT_EQ(count("CanvasLeft"), 3);
    EXPECT_EQ(count("CanvasRight"), 1);
    report->Close();
}

// The result is a percentage. Its highest bit, 0x80: the Great Lamp has fallen.
TEST(Raid, stars_and_percentage_are_read_from_the_result) {
    constexpr struct {
        uint8_t result, stars, percent;
    } results[] = {{0xE4, 3, 100}, {0x5A, 2, 90}, {0xB2, 2, 50}, {0x32, 1, 50}, {0x31, 0, 49}, {0xB1, 0, 49}};
    for (auto [result, stars, percent] : results)
        EXPECT_EQ(Player::GetWinFlag(result), stars << 8 | percent) << int(result);
}

// --- The buttons

TEST_F(RaidTest, a_report_is_closed_only_by_its_buttons) {
    raid();
    send(Meadow);
    ASSERT_TRUE(endBattle());
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(report->IsShow());
    EXPECT_FALSE(Screens::isShown("ExitFrame"));
    tap(report, leaveButton());
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(game->GetState(), StateMainCity);
}

// While the server computes the result, an alert may open.
TEST_F(RaidTest, a_report_under_an_alert_gets_no_touches) {
    raid();
    send(Meadow);
    tap(battle, EndButton);
    AlertFrame::Instance()->Show(AlertNotNow);
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    const std::string leave = leaveButton();
    tap(control<D_Control>(report, leave));  // at its place, under the alert
    EXPECT_TRUE(report->IsShow());
    AlertFrame::Instance()->Close();
    frame(30);  // else this tap would count as a repetition
    tap(report, leave);
    EXPECT_FALSE(report->IsShow());
}

// Players of the partner's edition have these buttons instead of the plain exit.
TEST_F(RaidTest, a_victory_can_be_shared_from_the_report) {
    raid();
    send(Meadow);
    tap(battle, EndButton);
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 95});
    ASSERT_TRUE(report->IsShow());
    auto* exits = control<D_Control>(report, "VelmoraCanvs");
    EXPECT_EQ(exits->isVisible(), IsVelmoraVersion());
    exits->setVisible(true);
    VelmoraShareFrame* share = VelmoraShareFrame::Instance();
    tap(report, "VelmoraCanvs.CanvasShare");
    ASSERT_TRUE(share->IsShow());
    EXPECT_TRUE(report->IsShow());
    EXPECT_TRUE(exits->IsVisibleEx());  // hidden only in the picture that is shared
    EXPECT_NE(control<D_Image>(share, "CanvsMain.FrameCanvs.TextImg")->GetImage().name.find("share_text_2"),
              std::string::npos);
    const char* flaunt = "CanvsMain.ZQCanvs.FlauntCanvs";
    tap(share, flaunt);
    EXPECT_FALSE(control<D_Control>(share, flaunt)->IsTouchEnable());  // it can be tapped only once
    tap(share, "CanvsMain.CloseImg");
    frame(30);
    EXPECT_FALSE(share->IsShow());

    tap(report, "VelmoraCanvs.CanvasShare");
    EXPECT_TRUE(control<D_Control>(share, flaunt)->IsTouchEnable());
    report->Close();
    EXPECT_FALSE(share->IsShow());
}

TEST_F(RaidTest, a_refused_battle_leads_back_to_the_town) {
    raid();
    send(Meadow);
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .refused = 1});
    EXPECT_EQ(alert(), AlertBattleRefused);
    pressOk();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
    EXPECT_FALSE(report->IsShow());
}

// --- Results that come late or never

// The server sends no results here: the tests do.
struct RaidResultTest : RaidTest {
    RaidResultTest() {
        server.answer(Requests::FinishBattle, [](const auto&) {});
    }
    // Attacks a town, and requests the result.
    void fight() {
        raid();
        send(Meadow);
        const int before = server.count(Requests::FinishBattle);
        tap(battle, EndButton);
        EXPECT_TRUE(until([&] { return server.count(Requests::FinishBattle) == before + 1; }));
    }
};

TEST_F(RaidResultTest, a_result_that_comes_late_ends_no_other_raid) {
    fight();
    game->SetGameState(StateMainCity);
    raid();
    send(Meadow);
    receive(MSG_RESP_FINISHBATTLE{});
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    EXPECT_FALSE(report->IsShow());
}

// The server sends the results in order, without saying which battle they belong to.
TEST_F(RaidResultTest, each_result_is_shown_for_its_own_raid) {
    const MSG_RESP_FINISHBATTLE first{.head = {}, .result = 40, .money = 111},
        second{.head = {}, .result = 100, .money = 222};
    for (const bool firstIsLost : {false, true}) {
        SCOPED_TRACE(firstIsLost);
        fight();
        game->SetGameState(StateMainCity);  // the player returns before the first result arrives
        fight();
        if (!firstIsLost) receive(first);
        EXPECT_FALSE(report->IsShow());
        receive(second);
        if (firstIsLost) frame(100);
        ASSERT_TRUE(report->IsShow());
        EXPECT_EQ(textOf(report, "CanvasCenter.CanvasRes.CanvasMoney.LabelNum"), "222");
        tap(report, "ExitBtn");
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    raid();
    send(Meadow);
    receive(second);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
}
