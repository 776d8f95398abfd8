// What screens are made of: clicks, tabs, effects, counters, pages and rewards.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/KeepPlace.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/HelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/WishingWell/WishingWellFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Host.h"
#include "tests/support/ScreenTest.h"

namespace {

std::vector<int> heard;

struct PiecesTest : ScreenTest {
    PiecesTest() {
        heard.clear();
        g_playClick = [](int sound) { heard.push_back(sound); };
    }
    ~PiecesTest() override { g_playClick = before; }
    void (*before)(int) = g_playClick;
};

// A list of sixty rows, a button, and a button that makes no noise.
struct Clicks : FormBase {
    Clicks() : FormBase("lang.xml") {}
    void _initUI() override {
        FormBase::_initUI();
        find(rows, "LangListBox");
        for (int i = 0; i < 60; ++i) onClick(rows->Append(true)->Find("ItemCanvs"), &Clicks::rowClick);
        rows->AdjustViewAtIndex(0);
        onClick(
            "CloseCanvs", [this] { ++closed; }, Silent);
        // Nothing of this is in the layout.
        setText("Nowhere.Label", "x");
        show("Nowhere");
        enable("Nowhere.Button", false);
    }
    void rowClick(D_Control*) { ++taps; }
    D_ListBox* rows = nullptr;
    int taps = 0, closed = 0;
};

}  // namespace

TEST_F(PiecesTest, a_tap_clicks_and_a_drag_does_not) {
    Clicks screen;
    screen.Show();
    D_Control* row = screen.rows->Data(2)->Find("ItemCanvs");
    tap(row);
    EXPECT_EQ(screen.taps, 1);
    EXPECT_EQ(heard, std::vector<int>{Tap});

    const engine::Point at = row->toWorld({20, 20});
    engine::hostTouch(0, 0, at.x, 768 - at.y);
    for (int i = 1; i <= 5; ++i) {
        engine::hostTouch(1, 0, at.x, 768 - at.y - float(i) * 3);
        engine::hostTouch(1, 0, at.x, 768 - at.y - float(i) * 10);
    }
    engine::hostTouch(1, 0, at.x, 768 - at.y);
    engine::hostTouch(2, 0, at.x, 768 - at.y);
    EXPECT_EQ(screen.taps, 1);
    EXPECT_EQ(heard.size(), 1u);

    tap(&screen, "CloseCanvs");
    EXPECT_EQ(screen.closed, 1);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(PiecesTest, a_list_that_opens_at_its_last_row_is_full) {
    Clicks screen;
    screen.Show();
    const float top = screen.rows->GetViewOffset().y;
    for (bool animated : {false, true}) {
        scrollTo(screen.rows, 59, animated);
        frames(60);
        EXPECT_FLOAT_EQ(screen.rows->GetViewOffset().y, 0);  // counted from the last row
        scrollTo(screen.rows, 0, animated);
        frames(60);
        EXPECT_FLOAT_EQ(screen.rows->GetViewOffset().y, top);
    }
}

TEST_F(PiecesTest, a_damaged_layout_costs_one_screen_only) {
    TestForm broken("no such layout.xml");
    broken.Show();
    EXPECT_TRUE(broken.IsShow());
    EXPECT_TRUE(FrameManager::Instance()->IsShowPop());
    frames(10);
    for (int phase : {0, 2}) {
        engine::hostTouch(phase, 0, 300, 300);
        frames();
    }
    EXPECT_FALSE(broken.IsShow());
}

TEST_F(PiecesTest, the_game_stays_behind_the_shade_while_a_window_is_open) {
    BaseFrame *window = Screens::get("PlayerMoneyFrame"), *friends = Screens::get("InviteFriendFrame");
    for (bool animated : {false, true}) {
        window->Show();
        friends->Show();
        EXPECT_TRUE(ShadeFrame::Instance()->IsShow());
        friends->Close(animated);
        frames(15);
        EXPECT_TRUE(ShadeFrame::Instance()->IsShow());
        window->Close(animated);
        frames(15);
        EXPECT_FALSE(ShadeFrame::Instance()->IsShow());
    }
}

TEST_F(PiecesTest, effects_end_with_what_started_them) {
    BaseFrame* window = Screens::get("PlayerMoneyFrame");
    window->Show();
    int handle = -1;
    {
        Effects effects;
        handle = effects.add(32, window->layout()->GetRoot());
        EXPECT_EQ(effects.add(-5, window->layout()->GetRoot()), -1);
        EXPECT_TRUE(effects.isPlaying());
    }
    EXPECT_FALSE(UIEffectPlayer::GetInstance()->IsPlaying(handle));
    window->Close();
}

TEST_F(PiecesTest, one_page_is_asked_for_at_a_time) {
    TestForm window("EventHelp.xml");
    window.Show();
    auto* buttons = makeControl<D_Canvas>(420.f, 64.f);
    for (const char* name : {"FirstBtn", "PreBtn", "NextBtn", "LastBtn"})
        buttons->Append(makeControl<D_Canvas>(60.f, 60.f), name);
    buttons->Append(makeControl<D_Label>(60.f, 60.f), "PageLabel");
    Pager pager;
    std::vector<int> asked;
    pager.attach(&window, buttons, [&](int page) { asked.push_back(page); });
    pager.askOwn();
    pager.ask(1);
    pager.answered(0, 4);
    pager.ask(99);
    pager.answered(3, 4);
    EXPECT_EQ(asked, (std::vector{-1, 3}));
    EXPECT_EQ(pager.rank(2), 33);
    EXPECT_FALSE(buttons->GetControl("NextBtn")->IsTouchEnable());
    EXPECT_TRUE(buttons->GetControl("PreBtn")->IsTouchEnable());
    pager.answered(3, 3);  // the last page has emptied meanwhile
    EXPECT_EQ(asked.back(), 2);
}

TEST_F(PiecesTest, a_countdown_says_once_that_it_is_over) {
    TestForm window;
    window.Show();
    auto* label = makeControl<D_Label>(200.f, 40.f);
    window.layout()->Append(label, "Countdown");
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
}

TEST_F(PiecesTest, a_number_runs_to_its_end_however_far) {
    TestForm window;
    window.Show();
    auto* label = makeControl<D_Label>(200.f, 40.f);
    window.layout()->Append(label, "Number");
    engine::Ptr<CountingLabel> number = engine::Ptr<CountingLabel>::adopt(new CountingLabel);
    number->attach(label);
    int arrived = 0;
    for (int target : {INT32_MAX, INT32_MIN, 3}) {
        number->runTo(target, [&] { ++arrived; });
        seconds(2);
        EXPECT_EQ(number->value(), target);
    }
    EXPECT_EQ(arrived, 3);
}

TEST_F(PiecesTest, each_numbering_of_rewards_means_the_same_things) {
    const struct {
        const RewardKinds& kinds;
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
        EXPECT_EQ(rewardOf(c.kinds, {c.theirs, 0, 1}).type, c.ours) << c.theirs;
        if (c.ours) {
            EXPECT_EQ(listedKind(c.kinds, c.ours), c.theirs);
        }
    }
}

TEST_F(PiecesTest, the_help_closes_at_its_corner) {
    HelpFrame* help = HelpFrame::Instance();
    help->Show();
    tap(help, "CloseImg");
    frames(15);
    EXPECT_FALSE(help->IsShow());
}

TEST_F(PiecesTest, the_help_of_a_mode_leads_back_to_its_screen) {
    auto* help = EventHelpFrame::Instance();
    WishingWellFrame* mode = WishingWellFrame::Instance();
    mode->Show();
    help->Show(mode, EventHelpWishingWell);
    EXPECT_FALSE(mode->IsShow());
    const auto text = [=](const char* path) { return textOf(help, path); };
    EXPECT_EQ(text("HelpCanvs.RewardIntroCanvs.SelectNameLabel"), GetTextInfo(116007));
    EXPECT_FALSE(control<D_Control>(help, "HelpCanvs.RuleCanvs.UpSignImg")->isVisible());
    tap(help, "BackImg");
    frames(15);
    EXPECT_TRUE(mode->IsShow());
    mode->Close();
    help->Show(nullptr, EventHelpFlame);
    EXPECT_FALSE(control<D_Control>(help, "BackImg")->isVisible());
}
