// Guides: which one starts, which taps continue it, and that no player gets stuck in one.
#include <algorithm>
#include <cstring>
#include <vector>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/Ask.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guide/FreeSpace.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "tests/UI/Clicks.h"
#include "tests/UI/GuideTest.h"

using namespace engine;

namespace {

constexpr size_t MaskInReport = 16;  // byte of `Requests::SaveGuides` at which the mask begins
constexpr uint32_t SomeText = 45249;
constexpr Guide Added{62};           // a guide of the tests, with the highest id that fits into the mask
constexpr Point ShopButton{60, 60};  // in the town

// A guide of four steps: points at a button of the town, shows a text, waits for `arrived`, and then has no
// target.
struct TestGuide : IGuideFrame {
    TestGuide()
        : IGuideFrame(Guide::Festival,
                      {{.target = [this] { return first(); }},
                       {.text = SomeText},
                       {.act = [this] { return arrived ? GuideTurn::show() : GuideTurn::stay(); }},
                       {.target = [] { return nullptr; }}}) {}
    static TestGuide* Instance() { return single<TestGuide>(); }
    GuideBegin begins() override { return answer; }
    GuideBegin answer = GuideBegin::Now;
    bool arrived = false;
    const GuideTarget shop = guide::shopButton();
    GuideTarget first = shop;  // the control to which the first step points
};

struct GuidesTest : GuideTest {
    GuidesTest() {
        enterMainCity();
        Screens::add("GuideFrameFestival", [] { return TestGuide::Instance(); });
        finishAllBut(Guide::Festival);
        server.requests.clear();
    }
    ~GuidesTest() override {
        steps->ResetAll();
        guide->answer = GuideBegin::Now;
        guide->arrived = false;
        guide->first = guide->shop;
        showShopButton(true);
        Screens::add("GuideFrameFestival", [real = real] { return real; });
    }

    // Offers the guide of the test. Returns whether it has begun.
    bool begin() { return steps->CheckGuideByFormShow(Guide::Festival); }
    static void showShopButton(bool shown) { GameFrame::Instance()->ShowControl("CanvasShop", shown); }

    // Returns the masks of finished guides that the server has received.
    std::vector<int64_t> reports() {
        frame(40);
        std::vector<int64_t> masks;
        for (const auto& request : server.requests)
            if (request.id == Requests::SaveGuides) {
                masks.emplace_back();
                std::memcpy(&masks.back(), request.bytes.data() + MaskInReport, sizeof masks.back());
            }
        return masks;
    }
    // Returns the last mask that the server has received; -1: none.
    int64_t reported() {
        const auto masks = reports();
        return masks.empty() ? -1 : masks.back();
    }

    TestGuide* guide = TestGuide::Instance();
    BaseFrame* real = Screens::get("GuideFrameFestival");  // the guide that the test replaces
};

// Guides jump to steps by their names.
TEST_F(GuidesTest, named_steps_are_numbered_in_their_order) {
    for (int guide = 0; guide < int(Guide::Count); ++guide) {
        const IGuideFrame* frame = Guides::get(Guide(guide));
        int last = 0;
        for (const GuideStep& step : frame ? frame->steps() : std::vector<GuideStep>()) {
            if (!step.name) continue;
            EXPECT_EQ(step.name, ++last) << Guides::screenName(Guide(guide));
        }
    }
}

// The map is zoomed out, which also makes its buildings smaller.
TEST_F(GuidesTest, the_light_on_a_building_matches_its_zoomed_size) {
    guide->first = guide::building(Houses::DrillYard);
    ASSERT_TRUE(begin());
    const Node* yard = guide->first();
    const Rect seen = yard->toWorldTransform().apply(Rect({}, yard->getContentSize()));
    EXPECT_LT(seen.size.width, yard->getContentSize().width * 0.9f);
    // The light is around the building's corner, and half as large again as the building. Only taps in it
    // count.
    const float light = PlayerGuide::Instance()->focus().size.width;
    EXPECT_NEAR(light, 1.5f * std::min(seen.size.width, seen.size.height), 1);
    tap({seen.origin.x + seen.size.width, seen.origin.y});  // too far from the corner
    EXPECT_EQ(guide->step(), 1);
    tap({seen.origin.x, seen.origin.y});
    EXPECT_EQ(guide->step(), 2);
}

TEST_F(GuidesTest, the_enter_key_continues_texts_but_presses_no_buttons) {
    ASSERT_TRUE(begin());
    read();
    constexpr bool yes = true;  // the Enter key, and not Escape
    EXPECT_FALSE(placeOfAnswer(yes));
    tapHand();
    read();
    ASSERT_EQ(guide->step(), 2);
    const auto fromTop = placeOfAnswer(yes);
    ASSERT_TRUE(fromTop);
    guide->arrived = true;
    tap({fromTop->x, Director::winSize().height - fromTop->y});
    EXPECT_EQ(guide->step(), 3);
}

TEST_F(GuidesTest, finished_guides_are_taken_over_from_an_old_mask) {
    constexpr int32_t older = 0b101;
    steps->SetGuide(0, older);
    EXPECT_TRUE(finished(Guide::Training) && finished(Guide::HeroAltar));
    const std::vector<int64_t> masks = reports();
    ASSERT_FALSE(masks.empty());
    // More masks follow, since the sample player has finished other guides.
    EXPECT_EQ(masks.front(), older);

    // After `ResetAll` there is no mask. Then not even an empty list of guides counts as finished.
    EXPECT_TRUE(steps->IsGuideFinish(0));
    steps->ResetAll();
    EXPECT_FALSE(steps->IsGuideFinish(0));
}

TEST_F(GuidesTest, a_feature_can_add_its_own_guide) {
    guide::add({.guide = Added, .steps = {{.text = SomeText}}, .begins = [] { return guide::nowIf(true); }});
    finishAllBut(Added);
    steps->PushGuideDelayCheck(Added);
    ASSERT_TRUE(until([&] { return steps->IsRunning(Added); }));
    read();
    tap(Anywhere);
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported() & guideBit(Added), guideBit(Added));
}

TEST_F(GuidesTest, a_tap_near_the_target_continues_the_guide_without_pressing_the_button) {
    ASSERT_TRUE(begin());
    const Node* shop = guide->shop();
    const Point middle = middleOf(shop);
    EXPECT_TRUE(PlayerGuide::Instance()->focus().contains(middle));

    // The target takes touches as if it were a fifth larger: up to 0.6 of its width from its middle.
    const float width = shop->getContentSize().width;
    EXPECT_EQ(guide->step(), 1);
    tap({middle.x + width * 0.62f, middle.y});
    EXPECT_EQ(guide->step(), 1);
    tap({middle.x + width * 0.58f, middle.y});
    EXPECT_EQ(guide->step(), 2);
    EXPECT_FALSE(Screens::isShown("ShopFrame"));

    // A text can't be tapped away at once.
    tap(Anywhere);
    EXPECT_EQ(guide->step(), 2);
}

TEST_F(GuidesTest, a_tap_on_the_target_sounds_once_even_if_the_guide_presses_the_button) {
    const std::vector<int> once{Tap};
    ASSERT_TRUE(begin());
    Clicks clicks;
    tap(Anywhere);
    EXPECT_TRUE(Clicks::heard.empty());
    tapHand();
    EXPECT_EQ(Clicks::heard, once);
    guide::press(guide->shop)();
    EXPECT_TRUE(Screens::isShown("ShopFrame"));
    EXPECT_EQ(Clicks::heard, once);
}

TEST_F(GuidesTest, the_mouse_wheel_does_not_scroll_the_target_away) {
    ShopFrame::Instance()->ShowBuilding(Houses::CallingBell);
    guide->first = guide::cardOf(Houses::CallingBell);
    ASSERT_TRUE(begin());
    frame(30);
    const Point card = middleOf(guide->first());
    const auto scrolls = [&] {
        const auto* cards = control<D_ListBox>(ShopFrame::Instance(), "SubCanvas.SubListBox");
        const Point before = cards->GetViewOffset();
        hostWheel(card.x, WindowHeight - card.y, -1);
        frame();
        return cards->GetViewOffset() != before;
    };
    EXPECT_FALSE(scrolls());
    tapHand();
    EXPECT_EQ(guide->step(), 2);
    steps->Pause();
    EXPECT_TRUE(scrolls()) << "without a guide";
}

TEST_F(GuidesTest, the_text_of_a_guide_does_not_cover_its_target) {
    const Node* button = guide->shop();
    const Rect shop = button->toWorldTransform().apply(Rect({}, button->getContentSize()));
    constexpr Size bubble{520, 190};
    EXPECT_FALSE(Rect(FreeSpace(shop).take(bubble, shop.origin), bubble).intersects(shop));
}

TEST_F(GuidesTest, a_guide_ends_if_its_target_never_appears) {
    guide->arrived = true;
    ASSERT_TRUE(begin());
    tap(ShopButton);
    read();
    tap(Anywhere);  // the text
    read();
    tap(Anywhere);  // the guide has nothing to point at
    EXPECT_TRUE(guide->IsShow());
    EXPECT_TRUE(until([&] { return !guide->IsShow(); }));
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported(), AllGuides);
}

TEST_F(GuidesTest, a_guide_waits_for_a_target_that_appears_late) {
    showShopButton(false);
    ASSERT_TRUE(begin());
    read();
    EXPECT_FALSE(PlayerGuide::Instance()->hasFocus());
    showShopButton(true);
    EXPECT_TRUE(until([] { return PlayerGuide::Instance()->hasFocus(); }));
    EXPECT_EQ(guide->step(), 1);
}

TEST_F(GuidesTest, a_guide_stops_if_its_target_disappears) {
    ASSERT_TRUE(begin());
    frame(30);
    EXPECT_TRUE(guide->IsShow());
    showShopButton(false);
    frame(30);
    EXPECT_FALSE(guide->IsShow() || steps->IsRunning());
    EXPECT_FALSE(finished(Guide::Festival));
}

TEST_F(GuidesTest, repeated_taps_end_a_guide_that_waits_too_long) {
    ASSERT_TRUE(begin());
    tap(ShopButton);
    const auto tapAgain = [this](int times) {
        for (int i = 0; i < times && guide->IsShow(); ++i) {
            read();
            tap(Anywhere);
        }
    };
    // While the connection is silent, the guide goes on waiting, since an answer may still arrive.
    constexpr double hour = 3'600'000;
    double& silentUntil = server.links[server.guest].pausedUntil;
    silentUntil = sample::now() + hour;
    tapAgain(7);
    EXPECT_TRUE(guide->IsShow());
    silentUntil = 0;
    tapAgain(5);
    EXPECT_FALSE(guide->IsShow());
    EXPECT_FALSE(finished(Guide::Festival));
    EXPECT_FALSE(begin());  // the guide doesn't begin again before the next login
    tap(ShopButton);
    EXPECT_TRUE(until([] { return Screens::isShown("ShopFrame"); }));
}

TEST_F(GuidesTest, over_a_loading_screen_the_dimming_fades_in) {
    PlayerGuide& guides = *PlayerGuide::Instance();
    const auto opacity = [&] {
        for (Node* child : guides.children())
            if (auto* dimmer = dynamic_cast<RenderTexture*>(child)) return int(dimmer->getOpacity());
        return -1;
    };
    Interlude::show();
    Interlude::hide();
    guides.showDimming();
    frame();
    EXPECT_LT(opacity(), 60);
    read();
    EXPECT_EQ(opacity(), 255);
    guides.hideDimming();
    guides.showDimming();
    EXPECT_EQ(opacity(), 255);
    guides.hideDimming();
}

TEST_F(GuidesTest, a_guide_is_hidden_while_a_question_is_open) {
    ASSERT_TRUE(begin());
    const auto isSeen = [] { return PlayerGuide::Instance()->touchLayer()->isVisible(); };
    const int step = guide->step();
    for (const char* answer : {"CancelCanvs", "CloseImg"}) {
        SCOPED_TRACE(answer);
        askPlayer(Texts::NotNow, [] {});
        read();
        EXPECT_TRUE(ExitFrame::Instance()->IsShow() && !isSeen());
        tap(ShopButton);  // where the guide points
        tap(ExitFrame::Instance(), answer);
        read();
        EXPECT_TRUE(!ExitFrame::Instance()->IsShow() && isSeen());
        EXPECT_TRUE(guide->IsShow() && steps->IsRunning(Guide::Festival));
        EXPECT_EQ(guide->step(), step);
    }
    tap(ShopButton);
    EXPECT_GT(guide->step(), step);
}

TEST_F(GuidesTest, the_guide_of_the_trunk_gives_the_player_a_hero) {
    constexpr Guide trunk{58};
    player->SetBattlePower(10'000);  // enough to start this guide
    finishAllBut(trunk);
    const size_t before = player->GetHeroList().size();
    ASSERT_TRUE(steps->CheckGuideByFormShow(trunk));
    read();
    tap(middleOf(guide::controlOf("GameFrame", "AttackCanvas.BagHouseBtnCanvas")));
    EXPECT_TRUE(until([&] { return player->GetHeroList().size() > before; }));
    EXPECT_TRUE(finished(trunk));
    GetRewardFrame* box = GetRewardFrame::Instance();
    ASSERT_TRUE(until([=] { return box->IsShow() && isShown(box, "ExitBtn"); }));
    tap(box, "ExitBtn");
    EXPECT_FALSE(Screens::isShown("BagFrame"));  // the guide began in the town, not in the bag
}

TEST_F(GuidesTest, the_back_key_continues_a_guide_only_if_it_points_at_a_close_button) {
    constexpr const char *bag = "BagFrame", *green = "ArenaFrame";  // a window, and a whole screen
    for (const auto& [screen, pointsThere] : {std::pair(bag, false), {bag, true}, {green, true}}) {
        SCOPED_TRACE(testing::Message() << screen << ' ' << pointsThere);
        Screens::show(screen);
        // An earlier race may have hidden the button.
        Screens::get(screen)->get("CloseImg")->setVisible(true);
        read();
        if (pointsThere) guide->first = guide::control(screen, "CloseImg");
        ASSERT_TRUE(begin());
        const int step = guide->step();
        Stage::Instance()->keyBackClicked();
        read();
        EXPECT_EQ(guide->step(), step + pointsThere) << screen;
        EXPECT_TRUE(steps->IsRunning() && Screens::isShown(screen) && !ExitFrame::Instance()->IsShow());
        steps->Pause();
    }
    Screens::close(green, false);
}

TEST_F(GuidesTest, a_guide_can_deselect_a_building) {
    Building* lamp = player->GetCityCenter();
    player->MoveNodeByBuilding(lamp);
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    EXPECT_TRUE(home->selected() && home->map()->selected());
    guide::deselectBuilding()();
    EXPECT_FALSE(home->selected() || home->map()->selected() || player->GetPickedObject());
}

TEST_F(GuidesTest, closing_the_front_window_cancels_the_guide) {
    constexpr const char* bag = "BagFrame";
    Screens::show(bag);
    read();
    ASSERT_TRUE(begin() && Screens::isShown(bag));
    const D_Control* cross = guide::controlOf(bag, "CloseImg");
    const Point middle = middleOf(cross);
    tap({middle.x - cross->getContentSize().width * 2, middle.y});  // beside it
    EXPECT_TRUE(steps->IsRunning(Guide::Festival) && Screens::isShown(bag));
    tap(middle);
    read();
    EXPECT_FALSE(steps->IsRunning() || Screens::isShown(bag));
    EXPECT_FALSE(finished(Guide::Festival));
    EXPECT_FALSE(begin());  // the guide doesn't begin again before the next login
}

TEST_F(GuidesTest, a_reset_after_a_lost_connection_closes_the_guide) {
    ASSERT_TRUE(begin());
    steps->ResetAll();
    EXPECT_FALSE(guide->IsShow() || PlayerGuide::Instance()->isShown() || steps->IsRunning());
}

TEST_F(GuidesTest, a_queued_guide_waits_until_other_windows_are_closed) {
    Screens::show("SettingFrame");
    for (int twice = 0; twice < 2; ++twice) steps->PushGuideDelayCheck(Guide::Festival);
    frame(5);
    EXPECT_FALSE(guide->IsShow());
    Screens::close("SettingFrame", false);
    EXPECT_TRUE(until([this] { return guide->IsShow(); }));

    guide->Close();
    EXPECT_EQ(reported(), AllGuides);
    server.requests.clear();
    steps->FinishGuide(Guide::Festival);  // this guide is already finished
    EXPECT_EQ(reported(), -1);
}

TEST_F(GuidesTest, the_next_guide_starts_only_after_some_minutes) {
    guide::add({.guide = Added, .steps = {{.text = SomeText}}, .begins = [] { return guide::nowIf(true); }});
    steps->SetGuide(AllGuides & ~guideBit(Added) & ~guideBit(Guide::Festival), 0);
    ASSERT_TRUE(begin());
    guide->Close();
    steps->PushGuideDelayCheck(Added);
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    // Lets more than three minutes pass, in short steps: a long step would cut the connection.
    for (int i = 0; i < 100; ++i) {
        engine::Time::step(2'000);
        frame();
    }
    EXPECT_TRUE(until([&] { return steps->IsRunning(Added); }));
}

TEST_F(GuidesTest, a_guide_that_is_not_needed_counts_as_finished) {
    guide->answer = GuideBegin::Learned;
    EXPECT_FALSE(begin());
    EXPECT_EQ(reported(), AllGuides);
}

TEST_F(GuidesTest, captions_close_after_some_seconds) {
    BaseFrame* explained = Screens::get("BagFrame");
    explained->Show();
    Screens::show("GuideFrameStaticHelp", {.tab = HelpRacing});
    EXPECT_TRUE(explained->IsShow());
    EXPECT_TRUE(isShown(GuideFrameStaticHelp::Instance(), "CanvasRacing"));
    EXPECT_TRUE(isHidden(GuideFrameStaticHelp::Instance(), "CanvasPet"));
    frame(85);  // three seconds have 90 frames
    EXPECT_TRUE(GuideFrameStaticHelp::Instance()->IsShow());
    frame(10);
    EXPECT_FALSE(GuideFrameStaticHelp::Instance()->IsShow() || steps->IsRunning());
    explained->Close();
}

}  // namespace
