// Guides: which one starts, which taps continue it, and that no player gets stuck in one.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/Ask.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guide/FreeSpace.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"
#include "tests/support/LastStep.h"

using namespace engine;

namespace {

constexpr int16_t GuideReport = 1021;  // the request with the mask of finished guides
constexpr size_t MaskInReport = 16;    // byte at which the mask begins
constexpr uint32_t SomeText = 45249;
constexpr Guide Added{62};           // a guide of the tests, with the highest id that fits into the mask
constexpr Point ShopButton{60, 60};  // in the town
constexpr Point Anywhere{500, 400};  // a tap there continues a text
constexpr int64_t everything = INT64_MAX;  // all guides, including those that features add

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
    const GuideTarget shop = guide::control("GameFrame", "CanvasShop.ShopCanvs");
    GuideTarget first = shop;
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
        guide->first = guide->shop;
        Screens::add("GuideFrameFestival", [real = real] { return real; });
    }

    // Returns the masks of finished guides that the server has received.
    std::vector<int64_t> reports() {
        frame(40);
        std::vector<int64_t> masks;
        for (const auto& request : server.requests)
            if (request.id == GuideReport) {
                masks.emplace_back();
                std::memcpy(&masks.back(), request.bytes.data() + MaskInReport, sizeof masks.back());
            }
        return masks;
    }
    // Returns -1 if the server has received no mask.
    int64_t reported() {
        const auto masks = reports();
        return masks.empty() ? -1 : masks.back();
    }
    int64_t firstReported() {
        const auto masks = reports();
        return masks.empty() ? -1 : masks.front();
    }
    void read() { frame(40); }  // until a text can be tapped away

    StepManager* steps = StepManager::Instance();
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
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    const Node* yard = guide->first();
    const Rect seen = yard->toWorldTransform().apply(Rect({}, yard->getContentSize()));
    EXPECT_LT(seen.size.width, yard->getContentSize().width * 0.9f);
    const float light = PlayerGuide::Instance()->focus().size.width;
    EXPECT_NEAR(light, 1.5f * std::min(seen.size.width, seen.size.height), 1);
    tap({seen.origin.x + seen.size.width, seen.origin.y});
    EXPECT_EQ(guide->step(), 1);
    tap({seen.origin.x, seen.origin.y});
    EXPECT_EQ(guide->step(), 2);
}

TEST_F(GuidesTest, the_enter_key_continues_texts_but_presses_no_buttons) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    read();
    EXPECT_FALSE(placeOfAnswer(true));
    const Rect shop = PlayerGuide::Instance()->focus();
    tap({shop.midX(), shop.midY()});
    read();
    ASSERT_EQ(guide->step(), 2);
    const auto place = placeOfAnswer(true);
    ASSERT_TRUE(place);
    guide->arrived = true;
    tap({place->x, 768 - place->y});
    EXPECT_EQ(guide->step(), 3);
}

TEST_F(GuidesTest, finished_guides_are_taken_over_from_an_old_mask) {
    steps->SetGuide(0, 5);
    EXPECT_TRUE(steps->IsGuideFinish(Guide::Training) && steps->IsGuideFinish(Guide::HeroAltar));
    EXPECT_EQ(firstReported(), 5);  // more reports follow, since the sample player has finished other guides
    EXPECT_TRUE(steps->IsGuideFinish(0));
    steps->ResetAll();
    EXPECT_FALSE(steps->IsGuideFinish(0));
}

TEST_F(GuidesTest, a_feature_can_add_its_own_guide) {
    guide::add({.guide = Added, .steps = {{.text = SomeText}}, .begins = [] { return guide::nowIf(true); }});
    steps->SetGuide(everything & ~guideBit(Added), 0);
    steps->PushGuideDelayCheck(Added);
    ASSERT_TRUE(until([&] { return steps->IsRunning(Added); }));
    read();
    tap(Anywhere);
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported() & guideBit(Added), guideBit(Added));
}

TEST_F(GuidesTest, a_tap_near_the_target_continues_the_guide_without_pressing_the_button) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    D_Control* shop = guide::controlOf("GameFrame", "CanvasShop.ShopCanvs");
    const Size size = shop->getContentSize();
    const Point middle = shop->toWorld({size.width / 2, size.height / 2});
    EXPECT_TRUE(PlayerGuide::Instance()->focus().contains(middle));

    EXPECT_EQ(guide->step(), 1);
    tap({middle.x + size.width * 0.62f, middle.y});
    EXPECT_EQ(guide->step(), 1);
    tap({middle.x + size.width * 0.58f, middle.y});
    EXPECT_EQ(guide->step(), 2);
    EXPECT_FALSE(Screens::isShown("ShopFrame"));

    // A text can't be tapped away at once.
    tap(Anywhere);
    EXPECT_EQ(guide->step(), 2);
}

TEST_F(GuidesTest, the_text_of_a_guide_does_not_cover_its_target) {
    D_Control* control = guide::controlOf("GameFrame", "CanvasShop.ShopCanvs");
    const Rect shop = control->toWorldTransform().apply(Rect({}, control->getContentSize()));
    const Size bubble{520, 190};
    EXPECT_FALSE(Rect(FreeSpace(shop).take(bubble, shop.origin), bubble).intersects(shop));
}

TEST_F(GuidesTest, a_guide_ends_if_its_target_never_appears) {
    guide->arrived = true;
    steps->CheckGuideByFormShow(Guide::Festival);
    GameFrame::Instance()->ShowControl("CanvasShop", true);
    tap(ShopButton);
    read();
    tap(Anywhere);  // the text
    read();
    tap(Anywhere);  // the guide has nothing to point at
    EXPECT_TRUE(guide->IsShow());
    EXPECT_TRUE(until([&] { return !guide->IsShow(); }));
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, a_guide_waits_for_a_target_that_appears_late) {
    GameFrame::Instance()->ShowControl("CanvasShop", false);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    read();
    EXPECT_FALSE(PlayerGuide::Instance()->hasFocus());
    GameFrame::Instance()->ShowControl("CanvasShop", true);
    EXPECT_TRUE(until([] { return PlayerGuide::Instance()->hasFocus(); }));
    EXPECT_EQ(guide->step(), 1);
}

TEST_F(GuidesTest, a_guide_stops_if_its_target_disappears) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    frame(30);
    EXPECT_TRUE(guide->IsShow());
    GameFrame::Instance()->ShowControl("CanvasShop", false);
    frame(30);
    EXPECT_FALSE(guide->IsShow() || steps->IsRunning());
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    GameFrame::Instance()->ShowControl("CanvasShop", true);
}

TEST_F(GuidesTest, repeated_taps_end_a_guide_that_waits_too_long) {
    steps->CheckGuideByFormShow(Guide::Festival);
    tap(ShopButton);
    const auto tapOn = [this](int times) {
        for (int i = 0; i < times && guide->IsShow(); ++i) {
            read();
            tap(Anywhere);
        }
    };
    // While the connection is silent, the guide goes on waiting, since an answer may still arrive.
    double& pause = server.links[server.guest].pausedUntil;
    pause = sample::now() + 3'600'000;
    tapOn(7);
    EXPECT_TRUE(guide->IsShow());
    pause = 0;
    tapOn(5);
    EXPECT_FALSE(guide->IsShow());
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));  // not again today
    tap(ShopButton);
    EXPECT_TRUE(until([] { return Screens::isShown("ShopFrame"); }));
}

TEST_F(GuidesTest, a_guide_is_hidden_while_a_question_is_open) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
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
    steps->SetGuide(everything & ~guideBit(trunk), 0);
    const size_t before = player->GetHeroList().size();
    ASSERT_TRUE(steps->CheckGuideByFormShow(trunk));
    read();
    const D_Control* bag = guide::controlOf("GameFrame", "AttackCanvas.BagHouseBtnCanvas");
    const Size size = bag->getContentSize();
    const Point middle = bag->toWorld({size.width / 2, size.height / 2});
    tap({middle.x, middle.y});
    EXPECT_TRUE(until([&] { return player->GetHeroList().size() > before; }));
    EXPECT_TRUE(steps->IsGuideFinish(trunk));
    GetRewardFrame* box = GetRewardFrame::Instance();
    ASSERT_TRUE(until([=] { return box->IsShow() && isShown(box, "ExitBtn"); }));
    tap(box, "ExitBtn");
    EXPECT_FALSE(Screens::isShown("BagFrame"));  // the guide began in the town, not in the bag
}

TEST_F(GuidesTest, the_back_key_continues_a_guide_only_if_it_points_at_a_close_button) {
    constexpr const char *bag = "BagFrame", *green = "ArenaFrame";  // a window, and a whole screen
    for (const auto& [screen, wantsIt] : {std::pair(bag, false), {bag, true}, {green, true}}) {
        SCOPED_TRACE(testing::Message() << screen << ' ' << wantsIt);
        Screens::show(screen);
        // An earlier race may have hidden the button.
        Screens::get(screen)->get("CloseImg")->setVisible(true);
        read();
        if (wantsIt) guide->first = guide::control(screen, "CloseImg");
        ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
        const int step = guide->step();
        Stage::Instance()->keyBackClicked();
        read();
        EXPECT_EQ(guide->step(), step + wantsIt) << screen;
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
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival) && Screens::isShown(bag));
    const D_Control* cross = guide::controlOf(bag, "CloseImg");
    const Size size = cross->getContentSize();
    const Point middle = cross->toWorld({size.width / 2, size.height / 2});
    tap({middle.x - size.width * 2, middle.y});  // beside it
    EXPECT_TRUE(steps->IsRunning(Guide::Festival) && Screens::isShown(bag));
    tap({middle.x, middle.y});
    read();
    EXPECT_FALSE(steps->IsRunning() || Screens::isShown(bag));
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));  // not again today
}

TEST_F(GuidesTest, a_reset_after_a_lost_connection_closes_the_guide) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    steps->ResetAll();
    EXPECT_FALSE(guide->IsShow() || PlayerGuide::Instance()->isShown() || steps->IsRunning());
}

TEST_F(GuidesTest, a_queued_guide_waits_until_other_windows_are_closed) {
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

TEST_F(GuidesTest, the_next_guide_starts_only_after_some_minutes) {
    guide::add({.guide = Added, .steps = {{.text = SomeText}}, .begins = [] { return guide::nowIf(true); }});
    steps->SetGuide(everything & ~guideBit(Added) & ~guideBit(Guide::Festival), 0);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    guide->Close();
    steps->PushGuideDelayCheck(Added);
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    for (int i = 0; i < 100; ++i) {  // in short steps, since a long one would cut the connection
        engine::Time::step(2'000.0);
        frame();
    }
    EXPECT_TRUE(until([&] { return steps->IsRunning(Added); }));
}

TEST_F(GuidesTest, a_guide_that_is_not_needed_counts_as_finished) {
    guide->answer = GuideBegin::Learned;
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, captions_close_after_some_seconds) {
    BaseFrame* explained = Screens::get("BagFrame");
    explained->Show();
    Screens::show("GuideFrameStaticHelp", {.tab = HelpRacing});
    EXPECT_TRUE(explained->IsShow());
    EXPECT_TRUE(isShown(GuideFrameStaticHelp::Instance(), "CanvasRacing"));
    EXPECT_TRUE(isHidden(GuideFrameStaticHelp::Instance(), "CanvasPet"));
    frame(85);
    EXPECT_TRUE(GuideFrameStaticHelp::Instance()->IsShow());
    frame(10);
    EXPECT_FALSE(GuideFrameStaticHelp::Instance()->IsShow() || steps->IsRunning());
    explained->Close();
}

// The guides of later features.
struct LaterGuidesTest : GameTest {
    LaterGuidesTest() {
        sample::longestWait = 86'400;  // otherwise the Notice Board would close after some seconds
        enterMainCity();
    }
    ~LaterGuidesTest() override {
        sample::longestWait = wait;
        steps->ResetAll();
        while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
    }
    // Taps where the guide points until it ends. Returns its last step, or 0 if it doesn't start.
    int walk(Guide guide) {
        steps->SetGuide(everything & ~guideBit(guide), 0);
        if (!steps->CheckGuideByFormShow(guide)) return 0;
        IGuideFrame* frame = Guides::get(guide);
        int last = frame->step();
        for (int touches = 0; touches < 40 && frame->IsShow(); ++touches) {
            last = std::max(last, frame->step());
            this->frame(40);
            const Rect bright = PlayerGuide::Instance()->focus();
            tap(bright.size.width > 0 ? Point{bright.midX(), bright.midY()} : Anywhere);
        }
        EXPECT_FALSE(frame->IsShow()) << frame->step();
        EXPECT_TRUE(steps->IsGuideFinish(guide));
        return last;
    }
    StepManager* steps = StepManager::Instance();
    const double wait = sample::longestWait;
};

TEST_F(LaterGuidesTest, the_guide_of_the_notice_board_returns_the_camera_to_the_town) {
    const NormalMap& hill = *SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    const auto sees = [&](const INode* node) { return hill.GetViewRect().contains(node->getPosition()); };
    ASSERT_GT(walk(Guide::RewardTask), 0);
    EXPECT_TRUE(sees(player->GetCityCenter()->GetNode()));
    EXPECT_FALSE(sees(hill.GetMapNode(NoticeBoard)));
}

TEST_F(LaterGuidesTest, tapping_where_guides_point_finishes_them) {
    struct Case {
        Guide guide;
        const char* screen = nullptr;  // the screen that starts the guide
        int skipped = 0;               // steps at its end that the player doesn't need now
    };
    const auto walkAll = [this](const std::vector<Case>& cases) {
        for (const Case& c : cases) {
            while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
            player->SetBattlePower(9'000);  // earlier guides have changed it
            if (c.screen) Screens::show(c.screen);
            EXPECT_EQ(walk(c.guide), lastShownStep(c.guide) - c.skipped) << Guides::screenName(c.guide);
        }
    };
    // The last step of the Notice Board's guide is shown only if a reward waits there.
    Screens::show("RewardTaskFrame");
    frame(40);
    const auto* collect =
        control<D_Control>(Screens::get("RewardTaskFrame"), "CanvasMain_1.InfoCanvs.GetCanvas");
    const bool rewardWaits = collect->IsVisibleEx() && collect->IsTouchEnable();
    walkAll({{.guide = Guide::RewardTask, .skipped = !rewardWaits},
             {Guide::SevenDay},
             {Guide::CampActive},
             {Guide::JoinConsortia},
             {Guide::HeroClip, "HeroClipFrame"},
             {Guide::Nobility},
             {Guide::HeroTopLevel},
             {Guide::Best3, "Best3RacingFrame"}});
    // Removes two buildings, so that their guides can start.
    for (uint16_t house : {Houses::Smithy, Houses::CarvedPost})
        player->DestroyBuilding(player->GetBuildingByBaseId(house)->GetID());
    walkAll({{Guide::SoulArms}, {Guide::BuildingTotem}});
    // This guide leads to the Sand Table, which is a game state of its own.
    GetPuzzlePlayer()->SetExp(0);
    walkAll({{Guide::SandTable}});
    game->SetGameState(StateMainCity);

    constexpr int32_t club = 1;
    RequestJoinConsortia(club);
    ASSERT_TRUE(until([] { return Guild::record().guildId == club; }));
    walkAll({{Guide::ConsortiaActivity},
             {Guide::ConsortiaBoss, "ConsortiaBossFrame"},
             {Guide::MyConsortia, "MyConsortiaFrame"}});
    ASSERT_TRUE(Shortcuts::go(From::House, BtnGuildDomain));
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDomain; }));
    walkAll({{Guide::ConsortiaBuff, "ConsortiaResearchFrame"}});
}

TEST_F(LaterGuidesTest, strong_players_see_no_guides_for_beginners) {
    player->heroBattleAttempts = 1;
    for (Guide guide : {Guide::Racing, Guide::TeamDungeon, Guide::HeroBattle, Guide::WorldBoss, Guide::League,
                        Guide::MultiPve, Guide::Best3Start}) {
        player->SetBattlePower(10'000);
        EXPECT_EQ(walk(guide), 0) << Guides::screenName(guide);
    }
}

TEST_F(LaterGuidesTest, the_guide_to_guilds_waits_until_the_players_guild_is_known) {
    player->SetBattlePower(9'000);
    MSG_RESP_CONSORTIAMYSELF own = Guild::record();
    ASSERT_EQ(own.guildId, NoGuild);
    own.guildId = GuildNotKnownYet;
    receive(own);
    steps->SetGuide(everything & ~guideBit(Guide::JoinConsortia), 0);
    frame(60);
    EXPECT_FALSE(steps->IsRunning() || steps->IsGuideFinish(Guide::JoinConsortia));
    own.guildId = NoGuild;
    receive(own);
    EXPECT_TRUE(until([this] { return steps->IsRunning(Guide::JoinConsortia); }));
}

TEST_F(LaterGuidesTest, guides_of_the_folk_moot_can_start_again_after_its_removal) {
    steps->SetGuide(everything, 0);
    Player_Camp::CheckCampGuide();
    EXPECT_TRUE(steps->IsGuideFinish(guideBit(Guide::CampDungeon) | guideBit(Guide::CampActive)));
    player->DestroyBuilding(player->GetBuildingByBaseId(Houses::FolkMoot)->GetID());
    Player_Camp::CheckCampGuide();
    EXPECT_FALSE(steps->IsGuideFinish(Guide::CampDungeon) || steps->IsGuideFinish(Guide::CampActive));
}

}  // namespace
