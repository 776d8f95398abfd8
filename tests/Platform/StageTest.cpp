// The main loop: start, lost connections, idle players, the speed of battles, and the back key.
#include <jni.h>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/HomeLayout/EditFrame.h"
#include "Classes/UI/Pets/PetAddHelpFrame.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/base/MainThread.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Host.h"
#include "tests/support/GameTest.h"

extern "C" void Java_com_InvokeHelper_PassVolume(JNIEnv*, jclass, jint);

namespace {

constexpr int Second = 30;              // frames
constexpr double HalfAMinute = 30'000;  // ms
constexpr double TooLong = 48'928;      // ms without a frame, after which the game logs in again

struct StageTest : GameTest {
    Stage* stage = Stage::Instance();

    ~StageTest() override { g_WeakNetSwitch = false; }

    bool inCity() {
        return until([this] { return game->GetState() == StateMainCity; });
    }
    // Lets time pass without frames.
    void sleep(double ms) { engine::hostSleep(ms); }
    void touchNothing(int halfMinutes) {
        for (int i = 0; i < halfMinutes; ++i) {
            sleep(HalfAMinute);
            frame(5);
        }
    }
    void pressBack(int frames = 20) {
        engine::hostKey(engine::KeyDispatcher::Back);
        frame(frames);
    }
    // Presses the back key. Returns false if it closes nothing: then the game asks whether to quit.
    bool closedByBackKey() {
        pressBack();
        const bool asks = ExitFrame::Instance()->IsShow();
        ExitFrame::Instance()->Close();
        return !asks;
    }
};

// Other events of Java wait until the game has started, and keep their order.
TEST_F(StageTest, the_game_starts_only_after_its_files_and_java_are_ready) {
    if (game->IsInited()) GTEST_SKIP() << "started by another test";
    std::vector<int> volumes;
    const auto listener = std::exchange(javaEvents().recordingVolume, [&](int v) { volumes.push_back(v); });
    engine::runOnMainThread([] { Java_com_InvokeHelper_PassVolume(nullptr, nullptr, 8); });
    Java_com_InvokeHelper_PassVolume(nullptr, nullptr, 7);
    frame(10);
    EXPECT_FALSE(game->IsInited());
    GameLogic::FilesReady();
    frame(10);
    EXPECT_FALSE(game->IsInited());
    EXPECT_EQ(game->GetState(), StateNone);
    EXPECT_TRUE(volumes.empty());
    GameLogic::HUBK_Inited();
    frame(2);
    EXPECT_TRUE(game->IsInited());
    EXPECT_EQ(game->GetState(), StateLogin);
    EXPECT_EQ(volumes, (std::vector{7, 8}));
    javaEvents().recordingVolume = listener;
}

TEST_F(StageTest, after_a_long_pause_the_game_logs_in_again) {
    enterMainCity();
    constexpr double margin = 78;  // ms, which the frames before and after the pause take
    sleep(TooLong - margin);
    frame();
    EXPECT_EQ(game->GetState(), StateMainCity);
    sleep(TooLong);
    frame();
    EXPECT_EQ(game->GetState(), StateLogin);
    EXPECT_EQ(alert(), 0);
    EXPECT_TRUE(inCity());
}

TEST_F(StageTest, a_purchase_is_not_repeated_in_a_tunnel_or_before_a_slow_answer) {
    enterMainCity();
    constexpr int32_t parcel = 1;
    const auto take = [] { return sendOnce(request(Requests::TakeParcel, parcel)); };
    EXPECT_TRUE(take());
    for (int i = 0; i < 6 * Second; ++i) frames();  // the server receives nothing
    EXPECT_FALSE(take());
    frame(Second);
    EXPECT_EQ(server.count(Requests::TakeParcel), 1);

    server.links[player->GetUserId()].delay = 6'000;  // ms
    RequestSpecialItemInfo();
    frame(3 * Second);
    EXPECT_TRUE(take());
    frame(5 * Second + 5);  // meanwhile the other request is answered
    EXPECT_FALSE(take());
}

TEST_F(StageTest, an_unanswered_keep_alive_ends_the_connection) {
    enterMainCity();
    g_WeakNetSwitch = false;
    ASSERT_TRUE(until([this] { return server.count(Requests::KeepAlive) > 0; }));  // sent by the town
    const int before = server.count(Requests::KeepAlive);
    frame(31 * Second);
    EXPECT_EQ(server.count(Requests::KeepAlive), before + 1);
    EXPECT_EQ(alert(), 0);

    // From now on the server doesn't answer.
    for (int i = 0; i < 30 * Second && alert() == 0; ++i) frames();
    EXPECT_EQ(alert(), 0);
    for (int i = 0; i < 12 * Second && alert() == 0; ++i) frames();
    EXPECT_EQ(alert(), AlertConnectionLost);
    EXPECT_EQ(game->GetState(), StateLogin);
    // The game doesn't connect again until the button of this alert is pressed.
    frame(100);
    EXPECT_EQ(game->GetConSrvStep(), ConnectNone);
    pressOk();
    EXPECT_TRUE(inCity());
}

TEST_F(StageTest, on_a_weak_network_the_game_reconnects_to_a_silent_server) {
    enterMainCity();
    g_WeakNetSwitch = true;
    for (int i = 0; i < 80 * Second && g_GameSrvConnetState == LinkUp; ++i) frames();
    EXPECT_EQ(g_GameSrvConnetState, LinkLost);
    EXPECT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(StageTest, a_player_who_touches_nothing_for_half_an_hour_is_logged_out) {
    enterMainCity();
    touchNothing(59);
    EXPECT_EQ(game->GetState(), StateMainCity);
    engine::hostTouch(engine::TouchDispatcher::Down, 0, 5, 5);
    engine::hostTouch(engine::TouchDispatcher::Up, 0, 5, 5);
    touchNothing(59);
    EXPECT_EQ(game->GetState(), StateMainCity);
    touchNothing(2);
    EXPECT_EQ(alert(), AlertIdle);
}

TEST_F(StageTest, a_battle_runs_no_more_steps_than_its_budget) {
    enterMainCity();
    int steps = 1;
    static int thoughts;  // static, since the listener stays after this test
    thoughts = 0;
    StageHub& hub = StageHub::get();
    hub.battle(BattleKind::Scene, {[&] { return steps; }, [&] { ++steps; }});
    hub.ai.listen([](float) { ++thoughts; });
    frame(Second);
    EXPECT_EQ(steps, 1);  // the town runs no battle

    game->SetGameState(StateDungeon);
    stage->SetBattleFrameCount(0);
    frame(Second);
    EXPECT_EQ(steps, 1);
    stage->SetBattleFrameCount(5);
    frame(Second);
    EXPECT_EQ(steps, 6);
    stage->ReSetBattleFrameCount();
    frame(Second);
    EXPECT_NEAR(steps, 36, 1);
    EXPECT_NEAR(thoughts, 20, 1);  // every sixth frame
    hub.battle(BattleKind::Scene, {});
    game->SetGameState(StateMainCity);
}

TEST_F(StageTest, a_busy_server_lets_the_player_try_again_after_a_countdown) {
    enterMainCity();
    AlertFrame::Instance()->Show(AlertWaitAndRetry);
    stage->StartReconnectCountdown(5);
    frame(4 * Second + Second / 2);
    EXPECT_EQ(textOf(AlertFrame::Instance(), "CanvasMain.SubMitCanvas.Label"), "OK (1)");
    pressOk();
    EXPECT_EQ(alert(), AlertWaitAndRetry);
    frame(Second + Second / 2);
    EXPECT_TRUE(AlertFrame::Instance()->layout()->GetControl("CanvasMain.SubMitCanvas"));
    pressOk();
    EXPECT_NE(alert(), AlertWaitAndRetry);
}

TEST_F(StageTest, the_back_key_asks_before_it_ends_the_game) {
    enterMainCity();
    AlertFrame::Instance()->Show(AlertNoSparks);
    pressBack(1);
    EXPECT_FALSE(ExitFrame::Instance()->IsShow());
    AlertFrame::Instance()->Close();
    frame(10);
    pressBack(1);
    EXPECT_TRUE(ExitFrame::Instance()->IsShow());
    ExitFrame::Instance()->Close();
}

TEST_F(StageTest, the_back_key_returns_to_the_same_window_as_the_close_button) {
    enterMainCity();
    PlayerMoneyFrame& caller = *PlayerMoneyFrame::Instance();
    const std::function<void()> windows[] = {
        [&] { HeroManualFrame::Instance()->Show(ManualAll, &caller); },
        [&] { ItemShopFrame::Instance()->Show(Best3Shop, &caller); },
        [&] { PetAddHelpFrame::Instance()->Show(&caller); },
        [&] { NormalHelpFrame::Instance()->Show(&caller, {}); },
    };
    for (const auto& open : windows) {
        SCOPED_TRACE(&open - windows);
        caller.Show();
        open();
        frame(20);
        ASSERT_FALSE(caller.IsShow());
        pressBack();
        EXPECT_TRUE(caller.IsShow());
        caller.Close();
    }
}

TEST_F(StageTest, the_back_key_folds_the_menus_of_the_town) {
    enterMainCity();
    GameFrame::Instance()->ShowAttack();
    ASSERT_TRUE(GameFrame::Instance()->isMenuOpen());
    EXPECT_TRUE(closedByBackKey());
    EXPECT_FALSE(GameFrame::Instance()->isMenuOpen());
}

TEST_F(StageTest, the_back_key_closes_the_foremost_window) {
    enterMainCity();
    // The first press closes the window with the prizes, the next one the window below.
    for (const char* window : {"FrdLoveDialFrame", "BagFrame"}) {
        SCOPED_TRACE(window);
        Screens::show(window);
        GetRewardFrame::Instance()->Show({.rewards = {{RewardCredits, 0, 5}}});
        ASSERT_TRUE(Screens::isShown(window) && GetRewardFrame::Instance()->IsShow());
        EXPECT_TRUE(closedByBackKey());
        EXPECT_FALSE(GetRewardFrame::Instance()->IsShow());
        EXPECT_TRUE(Screens::isShown(window));
        EXPECT_TRUE(closedByBackKey());
        EXPECT_FALSE(Screens::isShown(window));
    }
    // An item's description closes before the bag.
    Screens::show("BagFrame");
    ItemInfoPopFrame::Instance()->Show({{RewardCredits, 0, 5}});
    EXPECT_TRUE(closedByBackKey());
    EXPECT_FALSE(ItemInfoPopFrame::Instance()->IsShow());
    EXPECT_TRUE(Screens::isShown("BagFrame") && closedByBackKey());
    EXPECT_FALSE(closedByBackKey());
}

TEST_F(StageTest, the_back_key_closes_a_description_before_it_ends_what_the_player_builds) {
    enterMainCity();
    const auto closesDescription = [this](BaseFrame* display) {
        tap(display, "PlayerBaseInfo.AttrCanvs.MoneyCanvs.Image");
        EXPECT_TRUE(Screens::isShown("ResTipInfoPopFrame"));
        pressBack();
        return !Screens::isShown("ResTipInfoPopFrame");
    };
    SceneManager::GetInstance()->GetSelfScene()->TestAddBuilding(Houses::SlingerTower);
    EXPECT_TRUE(closesDescription(GameFrame::Instance()));
    EXPECT_TRUE(GameFrame::isPlacingBuilding());
    pressBack();
    EXPECT_FALSE(GameFrame::isPlacingBuilding());

    GetEditPlayer()->CreateEditMap();
    ASSERT_TRUE(until([this] { return game->GetState() == StateLayoutEdit; }));
    EXPECT_TRUE(closesDescription(EditFrame::Instance()));
    EXPECT_EQ(game->GetState(), StateLayoutEdit);
    pressBack();
    EXPECT_TRUE(inCity());
}

TEST_F(StageTest, the_back_key_closes_windows_in_the_guild_domain) {
    enterMainCity();
    game->SetGameState(StateGuildDomain);
    Screens::show("BagFrame");
    EXPECT_TRUE(closedByBackKey());
    EXPECT_FALSE(Screens::isShown("BagFrame"));
    EXPECT_FALSE(closedByBackKey());
    game->SetGameState(StateMainCity);
}

// Counts how often a change of maps was completed.
struct Replaced : engine::Ref {
    int count = 0;
    void done() { ++count; }
};

constexpr int FadeFrames = 40;  // the old map vanishes in 36 frames

TEST_F(StageTest, a_new_map_first_completes_the_previous_change_of_maps) {
    Replaced first, second, third;
    auto map = [] { return engine::Node::create(); };
    engine::Ptr<engine::Node> a = map(), b = map(), c = map();
    stage->SetMap(nullptr);
    stage->ReplaceMap(a, bind(&first, &Replaced::done));
    EXPECT_EQ(first.count, 1);
    stage->ReplaceMap(b, bind(&second, &Replaced::done));
    frames(10);
    EXPECT_EQ(second.count, 0);
    stage->ReplaceMap(c, bind(&third, &Replaced::done));  // while the previous map is still being replaced
    EXPECT_EQ(second.count, 1);
    EXPECT_FALSE(a->getParent());
    frames(FadeFrames);
    EXPECT_EQ(third.count, 1);
    EXPECT_EQ(stage->children(), (std::vector<engine::Node*>{c}));
    stage->SetMap(nullptr);
}

TEST_F(StageTest, a_replaced_map_is_complete_when_it_is_shown_again) {
    engine::Ptr<engine::Node> map = engine::Node::create(), other = engine::Node::create();
    const uint8_t pixel[4] = {};
    map->addChild(engine::Sprite::create(engine::Texture::create(*engine::Image::create(1, 1, 4, pixel))));
    stage->SetMap(map);
    frames(FadeFrames);
    const size_t whole = engine::Renderer::shared().quadCount();
    for (int wait : {FadeFrames, FadeFrames / 4}) {  // the second time, the old map is still vanishing
        stage->ReplaceMap(other, {});
        frames(wait);
        stage->SetMap(map);
        frames(FadeFrames);
        EXPECT_EQ(stage->children(), (std::vector<engine::Node*>{map}));
        EXPECT_EQ(engine::Renderer::shared().quadCount(), whole);
    }
    stage->SetMap(nullptr);
}

}  // namespace
