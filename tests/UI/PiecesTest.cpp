// Parts that many screens have: click sounds, tabs, effects, counters, pages and rewards.
#include <optional>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/HelpFrame.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/UI/WishingWell/WishingWellFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "tests/UI/Clicks.h"
#include "tests/support/GameTest.h"

namespace {

struct PiecesTest : ScreenTest {
    ~PiecesTest() override { window->Close(); }

    // Runs frames until a window that closes with an animation has disappeared.
    static void untilClosed() { frames(15); }

    BaseFrame* window = Screens::get("PlayerMoneyFrame");
};

// The ranking has most of these parts: tabs, a long list, a menu for each row, and pages that are requested
// one by one.
struct RankingTest : GameTest {
    RankingTest() { enterMainCity(); }
    ~RankingTest() override { ranking->Close(); }

    // Opens the ranking of players by their battle power, and returns the list with its first page.
    D_ListBox* openList() {
        ranking->Show(RankFrame::Power);
        auto* rows = control<D_ListBox>(ranking, "RankCanvas.RankList");
        EXPECT_TRUE(until([=] { return rows->Count() == Pager::RowsAPage; }));
        return rows;
    }

    RankFrame* ranking = RankFrame::Instance();
};

}  // namespace

TEST_F(RankingTest, a_tap_makes_a_click_sound_and_a_drag_does_not) {
    const D_ListBox* rows = openList();
    const auto* menu = control<D_Control>(ranking, "RankCanvas.PersonMenu");
    D_Control* row = rows->Data(1)->Find("ItemCanvs");
    frame(10);
    Clicks clicks;

    // The finger moves up and down, and is lifted at the point where it has touched the screen.
    const engine::Point at = row->toWorld({20, 20});
    down(at);
    for (int i = 1; i <= 5; ++i) {
        move(at + engine::Point{0, float(i) * 3});
        move(at + engine::Point{0, float(i) * 10});
    }
    move(at);
    up(at);
    EXPECT_FALSE(menu->isVisible());
    EXPECT_TRUE(clicks.heard.empty());

    tap(row);
    EXPECT_TRUE(menu->IsVisibleEx());
    EXPECT_EQ(clicks.heard, std::vector<int>{Tap});
    tap(ranking, "RankCanvas.MenuShade");

    // In the ranking, an icon that only opens a hint makes no sound. The player's own row is shown only on
    // pages that don't list him.
    clicks.heard.clear();
    tap(ranking, "RankCanvas.RankList.1.ItemCanvs.StarCanvas.ImgStar_1");
    EXPECT_TRUE(isHidden(ranking, "RankCanvas.SelfInfoCanvs"));
    EXPECT_TRUE(ResTipInfoPopFrame::Instance()->IsShow());
    EXPECT_TRUE(clicks.heard.empty());
}

TEST_F(RankingTest, only_players_without_protection_can_be_attacked) {
    const D_ListBox* rows = openList();
    constexpr int open = 0, isProtected = 1;  // rows
    MSG_RESP_RANKINFO page{.head = {}, .type = RankPower, .total = 2, .count = 2};
    page.entries[open].user = sample::Pim;
    page.entries[isProtected].user = sample::FirstSimulated;
    page.entries[isProtected].isSafe = 1;
    receive(page);
    const auto canAttack = [=](int row) {
        return rows->Data(row)->Find("ItemCanvs.AtkCanvs")->IsTouchEnable();
    };
    EXPECT_TRUE(canAttack(open));
    EXPECT_FALSE(canAttack(isProtected));
}

TEST_F(RankingTest, a_list_that_is_scrolled_to_its_last_row_leaves_no_gap) {
    D_ListBox* rows = openList();
    const float top = rows->table()->minOffset().y;
    for (bool animated : {false, true}) {
        scrollTo(rows, Pager::RowsAPage - 1, animated);
        frames(60);
        EXPECT_FLOAT_EQ(rows->GetViewOffset().y, 0);  // counted from the last row
        scrollTo(rows, 0, animated);
        frames(60);
        EXPECT_FLOAT_EQ(rows->GetViewOffset().y, top);
    }
}

TEST_F(RankingTest, only_one_page_is_requested_at_a_time) {
    std::vector<int> asked;
    server.answer(numberOf<MSG_REQUEST_RANKCONSORTIA>, [&](const SampleServer::Request& request) {
        MSG_REQUEST_RANKCONSORTIA m;
        std::memcpy(&m, request.bytes.data(), sizeof m);
        asked.push_back(m.page);
    });
    const std::string page = "ConsortiaWealthCanvas.PageCanvs.";
    const auto mayTurn = [&](const char* button) {
        return control<D_Control>(ranking, page + button)->IsTouchEnable();
    };
    // `clubs`: how many guilds there are on all pages.
    const auto answer = [](int32_t number, int32_t clubs) {
        MSG_RESP_RANKCONSORTIA m{};
        m.kind = MSG_REQUEST_RANKCONSORTIA::ByWealth;
        m.page = number;
        m.total = clubs;
        m.count = 1;
        receive(m);
    };
    ranking->Show(RankFrame::GuildWealth);
    ASSERT_TRUE(until([&] { return asked.size() == 1; }));
    EXPECT_FALSE(mayTurn("NextBtn"));
    answer(0, 35);
    tap(ranking, page + "LastBtn");
    tap(ranking, page + "NextBtn");  // ignored, since the last page hasn't arrived yet
    ASSERT_TRUE(until([&] { return asked.size() == 2; }));
    answer(3, 35);
    const auto* rows = control<D_ListBox>(ranking, "ConsortiaWealthCanvas.RankList");
    EXPECT_EQ(rows->Data(0)->Find<D_Label>("ItemCanvs.RankLabel")->GetText(), "31");
    EXPECT_FALSE(mayTurn("NextBtn"));
    EXPECT_TRUE(mayTurn("PreBtn"));
    answer(3, 25);  // there are fewer guilds now, and one page less
    EXPECT_TRUE(until([&] { return asked.size() == 3; }));
    EXPECT_THAT(asked, testing::ElementsAre(0, 3, 2));
}

TEST_F(GameTest, a_screen_with_a_damaged_layout_can_be_closed) {
    // The layout is incomplete, as if an update had been interrupted.
    const std::vector<std::string> paths = engine::searchPaths();
    std::filesystem::create_directories(folder / "ui");
    engine::writeFile(folder / "ui/PlayerMoney.xml", "<Layout Name=");
    engine::addSearchPath(folder.string(), true);
    PlayerMoneyFrame broken;
    broken.Show();
    engine::setSearchPaths(paths);
    EXPECT_TRUE(broken.IsShow());
    EXPECT_TRUE(FrameManager::Instance()->IsShowPop());
    frames(10);
    tap({300, 468});  // a tap at any place
    EXPECT_FALSE(broken.IsShow());
}

TEST_F(PiecesTest, the_dark_background_stays_until_the_last_window_closes) {
    BaseFrame* friends = Screens::get("InviteFriendFrame");
    for (bool animated : {false, true}) {
        SCOPED_TRACE(animated);
        window->Show();
        friends->Show();
        EXPECT_TRUE(ShadeFrame::Instance()->IsShow());
        friends->Close(animated);
        untilClosed();
        EXPECT_TRUE(ShadeFrame::Instance()->IsShow());
        window->Close(animated);
        untilClosed();
        EXPECT_FALSE(ShadeFrame::Instance()->IsShow());
    }
}

TEST_F(PiecesTest, effects_end_with_their_owner) {
    constexpr int glow = 32, unknown = -5;
    window->Show();
    std::optional<Effects> effects(std::in_place);
    const int handle = effects->add(glow, window->layout()->GetRoot());
    EXPECT_EQ(effects->add(unknown, window->layout()->GetRoot()), -1);
    EXPECT_TRUE(effects->isPlaying());
    effects.reset();
    EXPECT_FALSE(UIEffectPlayer::GetInstance()->IsPlaying(handle));
}

TEST_F(PiecesTest, a_countdown_calls_its_handler_once) {
    window->Show();
    auto* label = control<D_Label>(window, "TitleLabel");
    engine::Ptr<Countdown> countdown = engine::Ptr<Countdown>::adopt(new Countdown);
    countdown->attach(label);
    int over = 0;
    countdown->start(90'000, [&] { ++over; });
    EXPECT_EQ(label->GetText(), "1d1h");
    countdown->start(3, [&] { ++over; });
    EXPECT_EQ(label->GetText(), "00:00:03");
    seconds(5);
    EXPECT_EQ(over, 1);
    EXPECT_FALSE(label->isVisible());
    label->setVisible(true);  // for the next test, which gets the same window
}

TEST_F(PiecesTest, a_counting_number_reaches_any_target) {
    window->Show();
    auto* label = control<D_Label>(window, "TitleLabel");
    engine::Ptr<CountingLabel> number = engine::Ptr<CountingLabel>::adopt(new CountingLabel);
    number->attach(label);
    int arrived = 0;
    for (int target : {INT32_MAX, INT32_MIN, 3}) {
        number->runTo(target, [&] { ++arrived; });
        seconds(2);
        EXPECT_EQ(number->value(), target);
    }
    EXPECT_EQ(arrived, 3);

    // The number pulses while it counts, and doesn't jump back to its size at the end.
    float before = label->getScaleX(), largest = before;
    number->runTo(1'000);
    for (int i = 0; i < 60; ++i, before = label->getScaleX()) {
        frames();
        EXPECT_NEAR(label->getScaleX(), before, 0.02f);
        largest = std::max(largest, before);
    }
    EXPECT_GT(largest, 1.05f);
    EXPECT_EQ(before, 1);
}

TEST_F(PiecesTest, the_servers_reward_kinds_are_converted_to_the_games_and_back) {
    const struct {
        RewardKinds kinds;
        // `theirs`: the number that tables and messages use. It is written out, so that the test notices a
        // change.
        int theirs, ours;
    } cases[] = {{ResourceKinds, 7, RewardBlueEssence},
                 {ResourceKinds, 8, RewardRedEssence},
                 {ResourceKinds, 3, RewardCredits},
                 {ResourceKinds, 51, RewardPledges},
                 {ItemListKinds, 5, RewardHero},
                 {ItemListKinds, 6, RewardItem},
                 {ItemListKinds, 15, RewardCredits},
                 {ItemListKinds, 12, RewardPetEgg},
                 {ResourceKinds, 0, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(rewardOf(c.kinds, {.type = c.theirs}).type, c.ours) << c.theirs;
        if (c.ours) {
            EXPECT_EQ(listedKind(c.kinds, c.ours), c.theirs);
        }
    }
}

TEST_F(PiecesTest, the_close_button_closes_the_help) {
    HelpFrame* help = HelpFrame::Instance();
    help->Show();
    tap(help, "CloseImg");
    untilClosed();
    EXPECT_FALSE(help->IsShow());
}

TEST_F(PiecesTest, the_help_of_a_game_mode_leads_back_to_its_screen) {
    auto* help = EventHelpFrame::Instance();
    WishingWellFrame* mode = WishingWellFrame::Instance();
    mode->Show();
    help->Show(mode, EventHelpWishingWell);
    EXPECT_FALSE(mode->IsShow());
    constexpr uint32_t inTheWell = 116007;
    EXPECT_EQ(textOf(help, "HelpCanvs.RewardIntroCanvs.SelectNameLabel"), GetTextInfo(inTheWell));
    EXPECT_TRUE(isHidden(help, "HelpCanvs.RuleCanvs.UpSignImg"));
    tap(help, "BackImg");
    untilClosed();
    EXPECT_TRUE(mode->IsShow());
    mode->Close();
    help->Show(nullptr, EventHelpFlame);
    EXPECT_TRUE(isHidden(help, "BackImg"));
}
