// Guides: which one begins, where a touch goes on, and that nobody is ever caught in one.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Ways.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Host.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

constexpr int16_t GuideReport = 1021;
constexpr int64_t everything = INT64_MAX;  // with those of features that come later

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
        Screens::add("GuideFrameFestival", [real = real] { return real; });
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
    BaseFrame* real = Screens::get("GuideFrameFestival");  // whose place it takes
};

TEST_F(GuidesTest, an_older_mask_counts_once) {
    steps->SetGuide(0, 5);
    EXPECT_TRUE(steps->IsGuideFinish(Guide::Training) && steps->IsGuideFinish(Guide::HeroAltar));
    EXPECT_EQ(firstReported(), 5);  // more follow: Tilda has learned a lot
    EXPECT_TRUE(steps->IsGuideFinish(0));
    steps->ResetAll();
    EXPECT_FALSE(steps->IsGuideFinish(0));
}

TEST_F(GuidesTest, a_new_feature_brings_its_own) {
    constexpr Guide mine{62};  // the last one that there is room for
    guide::add({.guide = mine, .steps = {{.text = 45249}}, .begins = [] { return guide::nowIf(true); }});
    steps->SetGuide(everything & ~guideBit(mine), 0);
    steps->PushGuideDelayCheck(mine);
    ASSERT_TRUE(until([&] { return steps->IsRunning(mine); }));
    read();
    touch(500, 400);
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported() & guideBit(mine), guideBit(mine));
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
    touch(500, 400);  // nothing to point at
    EXPECT_TRUE(guide->IsShow());
    EXPECT_TRUE(until([&] { return !guide->IsShow(); }));
    EXPECT_FALSE(steps->IsRunning());
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, what_a_step_points_at_comes_late) {
    GameFrame::Instance()->ShowControl("CanvasShop", false);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    read();
    EXPECT_FALSE(PlayerGuide::Instance()->hasFocus());
    GameFrame::Instance()->ShowControl("CanvasShop", true);
    EXPECT_TRUE(until([] { return PlayerGuide::Instance()->hasFocus(); }));
    EXPECT_EQ(guide->step(), 1);
}

TEST_F(GuidesTest, what_disappears_while_it_points_there_is_let_go) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    frame(30);
    EXPECT_TRUE(guide->IsShow());
    GameFrame::Instance()->ShowControl("CanvasShop", false);
    frame(30);
    EXPECT_FALSE(guide->IsShow() || steps->IsRunning());
    EXPECT_FALSE(steps->IsGuideFinish(Guide::Festival));
    GameFrame::Instance()->ShowControl("CanvasShop", true);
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

TEST_F(GuidesTest, it_waits_beneath_the_question_of_the_back_key) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    const auto isSeen = [] { return PlayerGuide::Instance()->touchLayer()->isVisible(); };
    const int step = guide->step();
    for (const char* answer : {"CancelCanvs", "CloseImg"}) {
        Stage::Instance()->keyBackClicked();
        read();
        EXPECT_TRUE(ExitFrame::Instance()->IsShow() && !isSeen());
        touch(60, 60);  // where it points
        tap(ExitFrame::Instance(), answer);
        read();
        EXPECT_TRUE(!ExitFrame::Instance()->IsShow() && isSeen());
        EXPECT_TRUE(guide->IsShow() && steps->IsRunning(Guide::Festival));
        EXPECT_EQ(guide->step(), step);
    }
    touch(60, 60);
    EXPECT_GT(guide->step(), step);
}

TEST_F(GuidesTest, a_lost_link_takes_it_away) {
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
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

TEST_F(GuidesTest, after_each_the_player_has_some_minutes_of_his_own) {
    constexpr Guide next{62};
    guide::add({.guide = next, .steps = {{.text = 45249}}, .begins = [] { return guide::nowIf(true); }});
    steps->SetGuide(everything & ~guideBit(next) & ~guideBit(Guide::Festival), 0);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::Festival));
    guide->Close();
    steps->PushGuideDelayCheck(next);
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    for (int i = 0; i < 100; ++i) {  // the link is cut when much more passes at once
        engine::Time::step(2'000.0);
        frame();
    }
    EXPECT_TRUE(until([&] { return steps->IsRunning(next); }));
}

TEST_F(GuidesTest, who_knows_it_already_sees_nothing) {
    guide->answer = GuideBegin::Learned;
    EXPECT_FALSE(steps->CheckGuideByFormShow(Guide::Festival));
    EXPECT_EQ(reported(), everything);
}

TEST_F(GuidesTest, captions_go_by_themselves) {
    BaseFrame* explained = Screens::get("BagFrame");
    explained->Show();
    Screens::show("GuideFrameStaticHelp", {.tab = HelpRacing});
    EXPECT_TRUE(explained->IsShow());
    EXPECT_TRUE(control<D_Canvas>(GuideFrameStaticHelp::Instance(), "CanvasRacing")->isVisible());
    EXPECT_FALSE(control<D_Canvas>(GuideFrameStaticHelp::Instance(), "CanvasPet")->isVisible());
    frame(85);
    EXPECT_TRUE(GuideFrameStaticHelp::Instance()->IsShow());
    frame(10);
    EXPECT_FALSE(GuideFrameStaticHelp::Instance()->IsShow() || steps->IsRunning());
    explained->Close();
}

// What comes later, each at the stage where it begins.
struct LaterGuidesTest : GameTest {
    LaterGuidesTest() {
        sample::longestWait = 86'400;  // the Notice Board hangs all day
        enterMainCity();
    }
    ~LaterGuidesTest() override {
        sample::longestWait = wait;
        steps->ResetAll();
        while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
    }
    void touch(Point at) {
        for (int phase : {0, 2}) {
            hostTouch(phase, 0, at.x, 768 - at.y);
            frame();
        }
    }
    // By touches alone, to its end; how many steps it had.
    int walk(Guide guide) {
        steps->SetGuide(everything & ~guideBit(guide), 0);
        if (!steps->CheckGuideByFormShow(guide)) return 0;
        IGuideFrame* frame = Guides::get(guide);
        int last = frame->step();
        for (int touches = 0; touches < 40 && frame->IsShow(); ++touches) {
            last = std::max(last, frame->step());
            this->frame(40);
            const Rect bright = PlayerGuide::Instance()->focus();
            touch(bright.size.width > 0 ? Point{bright.midX(), bright.midY()} : Point{500, 380});
        }
        EXPECT_FALSE(frame->IsShow()) << frame->step();
        EXPECT_TRUE(steps->IsGuideFinish(guide));
        return last;
    }
    StepManager* steps = StepManager::Instance();
    const double wait = sample::longestWait;
};

TEST_F(LaterGuidesTest, after_a_walk_to_the_notice_board_the_town_is_there_again) {
    constexpr int board = 12;
    const NormalMap& hill = *SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    const auto sees = [&](const INode* node) { return hill.GetViewRect().contains(node->getPosition()); };
    ASSERT_GT(walk(Guide::RewardTask), 0);
    EXPECT_TRUE(sees(player->GetCityCenter()->GetNode()));
    EXPECT_FALSE(sees(hill.GetMapNode(board)));
}

TEST_F(LaterGuidesTest, touches_alone_lead_to_their_end) {
    struct Case {
        Guide guide;
        int steps;
        const char* screen = nullptr;  // that offers it
    };
    const auto walkAll = [this](const std::vector<Case>& cases) {
        for (const Case& c : cases) {
            while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
            player->SetBattlePower(9'000);  // what she learns on the way counts, too
            if (c.screen) Screens::show(c.screen);
            EXPECT_EQ(walk(c.guide), c.steps) << Guides::screenName(c.guide);
        }
    };
    walkAll({{Guide::RewardTask, 7},
             {Guide::SevenDay, 2},
             {Guide::CampActive, 9},
             {Guide::JoinConsortia, 5},
             {Guide::HeroClip, 2, "HeroClipFrame"},
             {Guide::Nobility, 3},
             {Guide::HeroTopLevel, 8},
             {Guide::Best3, 3, "Best3RacingFrame"}});
    // Two houses that she has had for long.
    constexpr uint16_t smithy = 78, post = 76;
    for (uint16_t house : {smithy, post})
        player->DestroyBuilding(player->GetBuildingByBaseId(house)->GetID());
    walkAll({{Guide::SoulArms, 4}, {Guide::BuildingTotem, 5}});
    // This one leads into another world.
    GetPuzzlePlayer()->SetExp(0);
    walkAll({{Guide::SandTable, 7}});
    game->SetGameState(StateMainCity);

    constexpr int32_t club = 1;
    RequestJoinConsortia(club);
    ASSERT_TRUE(until([] { return Guild::record().guildId == club; }));
    walkAll({{Guide::ConsortiaActivity, 6},
             {Guide::ConsortiaBoss, 1, "ConsortiaBossFrame"},
             {Guide::MyConsortia, 3, "MyConsortiaFrame"}});
    ASSERT_TRUE(Ways::go(Door::House, BtnGuildDomain));
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDomain; }));
    walkAll({{Guide::ConsortiaBuff, 1, "ConsortiaResearchFrame"}});
}

TEST_F(LaterGuidesTest, the_way_to_a_first_club_waits_for_the_players_own_record) {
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

TEST_F(LaterGuidesTest, a_new_moot_is_explained_again) {
    constexpr uint16_t moot = 80;
    steps->SetGuide(everything, 0);
    Player_Camp::CheckCampGuide();
    EXPECT_TRUE(steps->IsGuideFinish(guideBit(Guide::CampDungeon) | guideBit(Guide::CampActive)));
    player->DestroyBuilding(player->GetBuildingByBaseId(moot)->GetID());
    Player_Camp::CheckCampGuide();
    EXPECT_FALSE(steps->IsGuideFinish(Guide::CampDungeon) || steps->IsGuideFinish(Guide::CampActive));
}

// Somebody who only touches where he is told to.
struct FollowerTest : GameTest {
    explicit FollowerTest(int64_t who) {
        server.guest = who;
        frame(2);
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
        tapHand();
    }
    void tapHand() {
        const Rect bright = PlayerGuide::Instance()->focus();
        touch(bright.size.width > 0 ? Point{bright.midX(), bright.midY()} : Point{500, 380});
    }
    bool finished(Guide guide) { return steps->IsGuideFinish(guide); }
    StepManager* steps = StepManager::Instance();
};

struct FirstHourTest : FollowerTest {
    FirstHourTest() : FollowerTest(sample::Newcomer) {}
};

TEST_F(FirstHourTest, a_story_comes_first) {
    BaseFrame* story = Screens::get("GuideFrameCartoon");
    const auto words = [&] { return textOf(story, "LabelBottomTip"); };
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
    bool fought = false, wentAway = false;
    size_t bell = 0;  // what was asked for until it stood
    for (int taps = 0; taps < 400 && !finished(Guide::HeroSite); ++taps) {
        followHand();
        fought |= game->GetState() == StateDungeon;
        if (!finished(Guide::HeroAltar)) bell = server.requests.size();
        // Whoever goes away in the middle comes back to the same place.
        if (!wentAway && steps->IsRunning(Guide::HeroSite) && player->GetCityCenter()->GetLvl() == 2) {
            wentAway = true;
            EXPECT_TRUE(steps->Pause());
            EXPECT_FALSE(steps->IsRunning());
            g_bDoCheckNotify = true;
        }
    }
    std::vector<int> asked;
    for (size_t i = bell; i < server.requests.size(); ++i)
        if (const int id = server.requests[i].id; id == 1300 || id == 1311 || id == 1504) asked.push_back(id);
    EXPECT_EQ(asked, (std::vector{1300, 1311, 1300, 1311, 1504}));  // the lamp, the porch, and who sits there
    EXPECT_TRUE(fought && finished(Guide::FirstBattle) && finished(Guide::FirstBattleEnd));
    EXPECT_TRUE(finished(Guide::HeroAltar) && player->IsBuilt(2) && player->IsBuilt(15));
    EXPECT_EQ(player->GetCityCenter()->GetLvl(), 2);
    EXPECT_TRUE(player->GetHeroList().begin()->second->site);

    // On to the first soldiers and the Fog Road.
    for (int taps = 0; taps < 40 && !finished(Guide::DungenSub); ++taps) followHand();
    EXPECT_TRUE(finished(Guide::Barracks) && finished(Guide::DungenSub));

    // Alone now: a hero, all his soldiers, and home with what they have found.
    ASSERT_TRUE(until([&] { return game->GetState() == StateDungeon; }));
    const int coins = player->GetMoney();
    constexpr Point grass{400, 160}, soldiers{85, 63}, done{512, 73};
    for (int taps = 0; taps < 200 && game->GetState() == StateDungeon; ++taps) {
        touch(taps == 1 ? soldiers : taps < 20 ? grass : done);
        frame(30);
    }
    EXPECT_GT(player->GetMoney(), coins);
    // What he has done counts, and has made his town stronger.
    constexpr uint8_t trained = 6, stars = 7;
    EXPECT_GE(playerAchievements->GetAchievementTask(trained)->progress, 16u);
    EXPECT_GT(playerAchievements->GetAchievementTask(stars)->progress, 0u);
    EXPECT_GT(player->GetBattlePower(), 300u);
    for (int taps = 0; taps < 10 && !Screens::isShown("CreateRoleFrame"); ++taps) followHand();
    EXPECT_TRUE(Screens::isShown("CreateRoleFrame") && finished(Guide::Name));
    touch({500, 380});  // beside the window
    EXPECT_FALSE(player->GetPickedObject());
}

TEST_F(FirstHourTest, soldiers_may_be_ready_before_he_hurries_them) {
    const double wait = std::exchange(sample::longestWait, 2.);
    steps->ResetAll();
    steps->SetGuide(everything & ~(guideBit(Guide::Barracks) | guideBit(Guide::DungenSub)), 0);
    steps->FinishGuide(Guide::HeroSite);  // without a porch
    while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
    ASSERT_TRUE(steps->IsRunning(Guide::Barracks));
    const IGuideFrame* guide = Guides::get(Guide::Barracks);
    const auto pointsAtHurry = [&] { return guide->step() == 6; };
    const auto pointsAtBill = [&] { return guide->step() == 7; };
    for (int taps = 0; taps < 12 && guide->IsShow() && (frame(40), !pointsAtHurry()); ++taps) tapHand();
    // The hand waits for whoever reads slowly.
    ASSERT_TRUE(until([&] { return !player->GetTrainedSoldiers().empty(); }));
    EXPECT_TRUE(guide->IsShow() && pointsAtHurry());
    for (int taps = 0; taps < 4 && guide->IsShow() && !pointsAtBill(); ++taps) followHand();
    EXPECT_TRUE(pointsAtBill());
    EXPECT_TRUE(until([&] { return finished(Guide::Barracks); }));  // nobody has paid
    EXPECT_FALSE(Screens::isShown("PayAlertFrame"));
    sample::longestWait = wait;
}

// One feature after the other shows itself, and he follows wherever he is led.
struct Tour : FollowerTest {
    explicit Tour(int64_t who) : FollowerTest(who) {}
    static IGuideFrame* running() {
        for (int guide = 0; guide < int(Guide::Count); ++guide)
            if (IGuideFrame* frame = Guides::get(Guide(guide)); frame && frame->IsShow()) return frame;
        return nullptr;
    }
    static void closeWindows() {
        while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
    }
    void comeHome() {
        if (game->GetState() == StateCampDungeon) {
            defeat(CampDefender);
            ASSERT_TRUE(until([] { return Screens::isShown("CampBattleReportFrame"); }));
            tap(Screens::get("CampBattleReportFrame"), "ExitBtn");
        } else if (game->GetState() != StateMainCity) {
            game->SetGameState(StateMainCity);
        }
    }
    // Until nobody has anything more to tell.
    void follow() {
        for (int taps = 0, idle = 0; taps < 600 && idle < 8; ++taps) {
            frame(40);
            if (IGuideFrame* guide = running()) {
                idle = 0;
                seen[guide->guide()] = std::max(seen[guide->guide()], guide->step());
                tapHand();
                continue;
            }
            // What the last one has begun would keep the next one away, and so would the player's own minutes.
            ++idle;
            comeHome();
            if (StepManager::Instance()->isResting()) engine::Time::step(3 * 60'000);
            if (auto* ok = dynamic_cast<D_Control*>(guide::placingButton()())) {
                EXPECT_TRUE(ok->IsTouchEnable());  // there is room where it was put
                touch(ok->toWorld({ok->getContentSize().width / 2, ok->getContentSize().height / 2}));
            }
            SceneManager::GetInstance()->GetSelfScene()->CancelTestAddBuilding();
            closeWindows();
        }
    }
    // At least: what needs no wait shows a step less.
    void expectSeen(const std::map<Guide, int>& guides) {
        for (auto [guide, steps] : guides) {
            EXPECT_GE(seen[guide], steps) << Guides::screenName(guide);
            EXPECT_TRUE(finished(guide)) << Guides::screenName(guide);
        }
    }
    // All the others are known already.
    void only(Guide guide) {
        steps->Pause();
        steps->SetGuide(everything & ~guideBit(guide), 0);
        closeWindows();
    }
    std::map<Guide, int> seen;  // how many steps each had
};

struct TourTest : Tour {
    TourTest() : Tour(sample::Learner) {}
};

TEST_F(TourTest, taps_alone_lead_through_all_features) {
    follow();
    expectSeen({{Guide::SevenDay, 2},
                {Guide::BuildingPet, 5},
                {Guide::BuildingConsortia, 5},
                {Guide::JoinConsortia, 5},
                {Guide::Goblin, 3},
                {Guide::Racing, 24},
                {Guide::DefensiveBattle, 7},
                {Guide::HeroFate, 15},
                {Guide::TeamDungeon, 7},
                {Guide::HeroBattle, 7},
                {Guide::WorldBoss, 2},
                {Guide::League, 6},
                {Guide::MultiPve, 2},
                {Guide::HeroChampionship, 19},
                {Guide::Best3Start, 3},
                {Guide::Best3Team, 1},
                {Guide::HeroTotem, 6},
                {Guide::PetEgg, 14}});
    EXPECT_EQ(playerRacing->defence.count, 1);                        // somebody waits on the green now
    EXPECT_TRUE(server.count(3402) == 1 && server.count(3414) == 1);  // one egg, in one nest

    // The egg has hatched by now.
    ASSERT_TRUE(until([] { return Player_Pet::Instance()->GetHatchSlotStatus(0) == HatchReady; }));
    Screens::show("PetHatcheryFrame");
    tap(Screens::get("PetHatcheryFrame"), "HeroMainCanvs.ItemCanvas1.EggCanvas");
    BaseFrame* opened = Screens::get("PetGetFrame");
    ASSERT_TRUE(until([&] {
        return opened->IsShow() && control<D_Control>(opened, "BottomCanvas.ExitBtn")->IsVisibleEx();
    }));
    tap(opened, "BottomCanvas.ExitBtn");
    follow();
    expectSeen({{Guide::Pet, 9}});
    EXPECT_TRUE(player->GetPossessionHeroByPetId(player->GetPetList().begin()->first));
}

// Who has come further.
struct LaterTourTest : Tour {
    LaterTourTest() : Tour(sample::Climber) {}
};

TEST_F(LaterTourTest, taps_alone_lead_to_the_last_features) {
    follow();
    expectSeen({{Guide::BuildingTotem, 5},
                {Guide::BuildingCamp, 5},
                {Guide::CampDungeon, 6},
                {Guide::CampActive, 9},
                {Guide::SandTable, 7},
                {Guide::TowerEvolution, 4}});
}

TEST_F(LaterTourTest, heroes_show_what_they_can_become) {
    only(Guide::HeroAwake);
    Screens::show("HeroFrame");
    follow();
    only(Guide::HeroPosy);
    HeroFrame::Instance()->ShowHeroPosy();
    follow();
    expectSeen({{Guide::HeroAwake, 5}, {Guide::HeroPosy, 9}});
}

TEST_F(LaterTourTest, who_is_shown_how_to_wake_a_hero_can_do_it) {
    constexpr uint16_t sleeper = 525;
    steps->SetGuide(everything, 0);
    closeWindows();
    Hero* hero = nullptr;
    for (auto [id, one] : player->GetHeroList())
        if (one->GetBaseID() == sleeper) hero = one;
    ASSERT_TRUE(hero);
    EXPECT_FALSE(Player_SoulArms::Instance()->IsSoulArmsOpen());
    auto* screen = HeroAwakeFrame::Instance();
    screen->Show(hero);
    tap(screen, "HeroAwakeCanvs.TermCanvs.HeroCanvs");
    tap(control<D_ListBox>(screen, "CanvasPopChooseHero.HeroListBox")->Data(0)->Find("HeroCanvs"));
    tap(screen, "CanvasPopChooseHero.RtnTermCanvs");
    tap(screen, "HeroAwakeCanvs.TermCanvs.AwakeCanvs");
    tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    EXPECT_TRUE(until([&] { return hero->GetBaseID() == sleeper + 1; }));
    EXPECT_TRUE(Player_SoulArms::Instance()->IsSoulArmsOpen());
}

TEST_F(TourTest, screens_explain_themselves) {
    constexpr uint16_t tower = 8;
    const int32_t building = player->GetBuildingByBaseId(tower)->GetID();
    struct Case {
        Guide guide;
        const char* screen;
        int steps;
    };
    for (const Case& c :
         {Case{Guide::Training, "TrainingFrame", 3}, Case{Guide::HeroTower, "HeroTowerFrame", 2},
          Case{Guide::HeroDevour, "HeroFrame", 11}, Case{Guide::HeroPromotion, "HeroFrame", 5}}) {
        only(c.guide);
        Screens::show(c.screen, {.building = building});
        follow();
        expectSeen({{c.guide, c.steps}});
    }
    EXPECT_EQ(player->GetSoldierLevel(1), 2);
}

TEST_F(TourTest, who_learns_already_is_shown_how_to_hurry) {
    sample::longestWait = 3'600;
    send(request(1411, 1));
    ASSERT_TRUE(until([&] { return player->soldierUpgrade.soldier == 1; }));
    only(Guide::Training);
    Screens::show("TrainingFrame");
    follow();
    EXPECT_EQ(player->GetSoldierLevel(1), 2);
}

TEST_F(TourTest, a_page_that_opens_by_itself_is_no_trap) {
    only(Guide::HeroPromotion);
    uint32_t baker = 0;
    for (auto [id, hero] : player->GetHeroList())
        if (hero->GetLvl() == 20) baker = uint32_t(id);
    ASSERT_TRUE(baker);
    Screens::show("HeroFrame");
    HeroFrame::Instance()->ShowHeroInfo(player->GetHeroById(baker));
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    tap(HeroFrame::Instance(), "CloseImg");
    EXPECT_TRUE(until([] { return !HeroFrame::Instance()->IsShow(); }));
}

TEST_F(TourTest, a_filter_hides_only_some_of_those_it_could_be_about) {
    constexpr uint32_t ready = 20;
    steps->Pause();
    steps->SetGuide(everything, 0);
    closeWindows();
    Hero *hidden = nullptr, *atPorch = nullptr;  // who would come first, and who is left
    for (auto [id, hero] : player->GetHeroList())
        if (hidden)
            atPorch = hero;
        else if (hero->GetLvl() == ready)
            hidden = hero;
    ASSERT_TRUE(atPorch);
    atPorch->SetLvl(ready);
    for (auto [id, hero] : player->GetHeroList()) hero->site = hero == atPorch ? 1 : 0;
    Screens::show("HeroFrame");
    tap(HeroFrame::Instance(), "HeroCanvasTab_1.CanvasTab");
    tap(HeroFrame::Instance(), "HeroCanvasTab_1.ListCanvas.Item_1");
    steps->SetGuide(everything & ~guideBit(Guide::HeroPromotion), 0);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroPromotion));
    EXPECT_TRUE(steps->IsRunning(Guide::HeroPromotion));
    follow();
    expectSeen({{Guide::HeroPromotion, 5}});
}

TEST_F(TourTest, a_slow_answer_ends_the_way_to_the_porch_all_the_same) {
    constexpr uint16_t porch = 15;
    player->GetCityCenter()->SetLvl(2);
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;
    only(Guide::HeroSite);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroSite));
    for (int taps = 0; taps < 10 && running() && running()->step() < 17; ++taps) followHand();
    ASSERT_TRUE(running());
    frame(10);
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;  // nobody has heard of it yet
    followHand();
    EXPECT_TRUE(steps->IsRunning(Guide::HeroSite) && !Screens::isShown("HeroSiteFrame"));
    Building* place = player->GetBuildingByBaseId(porch);
    player->GetHeroList().begin()->second->site = place->GetID();
    HeroNews::stationed(place);
    EXPECT_TRUE(finished(Guide::HeroSite));
}

TEST_F(TourTest, a_signpost_needs_neither_aim_nor_a_name) {
    only(Guide::TeamDungeon);
    player->SetName("");
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::TeamDungeon));
    followHand();
    ASSERT_EQ(running()->step(), 2);
    frame(40);
    touch({30, 740});  // far from the post
    EXPECT_EQ(running()->step(), 3);
    follow();
    expectSeen({{Guide::TeamDungeon, 7}});
}

TEST_F(TourTest, who_cannot_pay_for_a_second_chapter_is_led_on) {
    only(Guide::HeroFate);
    player->SetHeroClip(0);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroFate));
    follow();
    expectSeen({{Guide::HeroFate, 15}});
}

TEST_F(TourTest, the_strong_are_spared) {
    player->SetBattlePower(10'000);
    for (Guide guide : {Guide::Racing, Guide::TeamDungeon, Guide::WorldBoss, Guide::MultiPve, Guide::League,
                        Guide::HeroChampionship}) {
        only(guide);
        EXPECT_FALSE(steps->CheckGuideByFormShow(guide)) << Guides::screenName(guide);
        EXPECT_TRUE(finished(guide)) << Guides::screenName(guide);
    }
}

}  // namespace
