// Guides: which one begins, where a touch goes on, and that nobody is ever caught in one.
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/Stage.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/scene/Host.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

constexpr int16_t GuideReport = 1021;
constexpr int64_t everything = (int64_t(1) << 56) - 1;

// Points at a button of the town, says a word, waits, and ends.
struct TestGuide : IGuideFrame {
    TestGuide()
        : IGuideFrame(Guide::Festival,
                      {{.target = guide::control("GameFrame", "CanvasShop.ShopCanvs")},
                       {.text = 45249},
                       {.act = [this] { return arrived ? GuideTurn::show() : GuideTurn::stay(); }},
                       {.target = [] { return nullptr; }}}) {}
    static TestGuide* Instance() { return single<TestGuide>(); }
    GuideBegin begins() override { return answer; }
    GuideBegin answer = GuideBegin::Now;
    bool arrived = false;
};

struct GuidesTest : GameTest {
    GuidesTest() {
        enterMainCity();
        Screens::add("GuideFrameFestival", [] { return TestGuide::Instance(); });
        steps->SetGuide(everything & ~guideBit(Guide::Festival), 0);
        server.requests.clear();
    }
    ~GuidesTest() override {
        steps->ResetAll();
        guide->answer = GuideBegin::Now;
        guide->arrived = false;
        Screens::add("GuideFrameFestival", [] { return nullptr; });
    }

    // The masks that the server has been told.
    std::vector<int64_t> reports() {
        frame(40);
        std::vector<int64_t> masks;
        for (const auto& request : server.requests)
            if (request.id == GuideReport) {
                masks.emplace_back();
                std::memcpy(&masks.back(), request.bytes.data() + 16, sizeof masks.back());
            }
        return masks;
    }
    // -1 without one.
    int64_t reported() {
        const auto masks = reports();
        return masks.empty() ? -1 : masks.back();
    }
    int64_t firstReported() {
        const auto masks = reports();
        return masks.empty() ? -1 : masks.front();
    }
    void touch(float x, float y) {
        for (int phase : {0, 2}) {
            hostTouch(phase, 0, x, 768 - y);
            frame();
        }
    }
    void read() { frame(40); }  // until a text's lock is over

    StepManager* steps = StepManager::Instance();
    TestGuide* guide = TestGuide::Instance();
};

TEST_F(GuidesTest, an_older_mask_counts_once) {
    steps->SetGuide(0, 5);
    EXPECT_TRUE(steps->IsGuideFinish(Guide::Training) && steps->IsGuideFinish(Guide::HeroAltar));
    EXPECT_EQ(firstReported(), 5);  // more follow: Tilda has learned a lot
    EXPECT_TRUE(steps->IsGuideFinish(0));
    steps->ResetAll();
    EXPECT_FALSE(steps->IsGuideFinish(0));
}

TEST_F(GuidesTest, a_touch_near_the_hand_goes_on_and_reaches_nothing_below) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    D_Control* shop = guide::controlOf("GameFrame", "CanvasShop.ShopCanvs");
    const Size size = shop->getContentSize();
    const Point middle = shop->toWorld({size.width / 2, size.height / 2});
    EXPECT_TRUE(PlayerGuide::Instance()->focus().contains(middle));

    EXPECT_EQ(guide->step(), 1);
    touch(middle.x + size.width * 0.62f, middle.y);
    EXPECT_EQ(guide->step(), 1);
    touch(middle.x + size.width * 0.58f, middle.y);
    EXPECT_EQ(guide->step(), 2);
    EXPECT_FALSE(Screens::isShown("ShopFrame"));

    // A text wants to be read first.
    touch(500, 400);
    EXPECT_EQ(guide->step(), 2);
}

TEST_F(GuidesTest, what_a_step_points_at_is_gone) {
    guide->arrived = true;
    steps->CheckGuideByFormShow(Guide::Festival);
    GameFrame::Instance()->ShowControl("CanvasShop", true);
    touch(60, 60);
    read();
    touch(500, 400);  // the text
    read();
    touch(500, 400);  // nothing to point at: over
    EXPECT_FALSE(guide->IsShow());
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, nobody_waits_for_ever) {
    steps->CheckGuideByFormShow(Guide::Festival);
    touch(60, 60);
    for (int i = 0; i < 12 && guide->IsShow(); ++i) {
        read();
        touch(500, 400);
    }
    EXPECT_FALSE(guide->IsShow());
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));  // not again today
    touch(60, 60);
    EXPECT_TRUE(until([] { return Screens::isShown("ShopFrame"); }));
}

TEST_F(GuidesTest, the_back_key_and_a_lost_link_take_it_away) {
    steps->CheckGuideByFormShow(Guide::Festival);
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(guide->IsShow());
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    ExitFrame::Instance()->Close();

    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    EXPECT_EQ(guide->step(), 1);
    steps->ResetAll();
    EXPECT_FALSE(guide->IsShow() || PlayerGuide::Instance()->isShown() || steps->IsRunning());
}

TEST_F(GuidesTest, a_queued_guide_waits_for_an_idle_city) {
    Screens::show("SettingFrame");
    steps->PushGuideDelayCheck(Guide::Festival);
    steps->PushGuideDelayCheck(Guide::Festival);
    frame(5);
    EXPECT_FALSE(guide->IsShow());
    Screens::close("SettingFrame", false);
    EXPECT_TRUE(until([this] { return guide->IsShow(); }));

    guide->Close();
    EXPECT_EQ(reported(), everything);
    server.requests.clear();
    steps->FinishGuide(Guide::Festival);
    EXPECT_EQ(reported(), -1);
}

TEST_F(GuidesTest, who_knows_it_already_sees_nothing) {
    guide->answer = GuideBegin::Learned;
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, captions_go_by_themselves) {
    Screens::show("GuideFrameStaticHelp", {.tab = HelpRacing});
    EXPECT_TRUE(control<D_Canvas>(GuideFrameStaticHelp::Instance(), "CanvasRacing")->isVisible());
    EXPECT_FALSE(control<D_Canvas>(GuideFrameStaticHelp::Instance(), "CanvasPet")->isVisible());
    frame(85);
    EXPECT_TRUE(GuideFrameStaticHelp::Instance()->IsShow());
    frame(10);
    EXPECT_FALSE(GuideFrameStaticHelp::Instance()->IsShow() || steps->IsRunning());
}

// Somebody who plays for the first time, and only touches where he is told to.
struct FirstHourTest : GameTest {
    FirstHourTest() {
        server.guest = sample::Newcomer;
        enterMainCity();
    }
    void touch(Point at) {
        for (int phase : {0, 2}) {
            hostTouch(phase, 0, at.x, 768 - at.y);
            frame();
        }
    }
    void followHand() {
        frame(40);
        const Rect bright = PlayerGuide::Instance()->focus();
        touch(bright.size.width > 0 ? Point{bright.midX(), bright.midY()} : Point{500, 380});
    }
    bool finished(Guide guide) { return steps->IsGuideFinish(guide); }
    StepManager* steps = StepManager::Instance();
};

TEST_F(FirstHourTest, a_story_comes_first) {
    BaseFrame* story = Screens::get("GuideFrameCartoon");
    const auto words = [&] { return control<D_Label>(story, "LabelBottomTip")->GetText(); };
    ASSERT_TRUE(until([&] { return story->IsShow(); }));
    EXPECT_EQ(words(), GetTextInfo(45231));
    touch({500, 380});  // too early
    for (uint32_t page = 45232; page <= 45235; ++page) {
        frame(60);
        touch({500, 380});
        frame(30);
        EXPECT_EQ(words(), GetTextInfo(page));
    }
    frame(60);
    touch({500, 380});
    EXPECT_TRUE(until([&] { return !story->IsShow(); }));
    EXPECT_TRUE(finished(Guide::Cartoon));
    EXPECT_TRUE(steps->IsRunning());  // the next one
}

TEST_F(FirstHourTest, taps_alone_lead_to_a_town) {
    bool fought = false;
    for (int taps = 0; taps < 400 && !finished(Guide::HeroSite); ++taps) {
        followHand();
        fought |= game->GetState() == StateDungeon;
    }
    EXPECT_TRUE(fought && finished(Guide::FirstBattle) && finished(Guide::FirstBattleEnd));
    EXPECT_TRUE(finished(Guide::HeroAltar) && player->IsBuilt(2) && player->IsBuilt(15));
    EXPECT_EQ(player->GetCityCenter()->GetLvl(), 2);
    EXPECT_TRUE(player->GetHeroList().begin()->second->site);

    // On to the first soldiers and the Fog Road.
    for (int taps = 0; taps < 40 && !finished(Guide::DungenSub); ++taps) followHand();
    EXPECT_TRUE(finished(Guide::Barracks) && finished(Guide::DungenSub));
}

}  // namespace
