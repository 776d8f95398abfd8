// The Friendship Dial: disc and pointer stop at the prize that the servers have drawn.
#include <algorithm>
#include <cmath>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Friends/FrdLoveDialFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "tests/support/GameTest.h"

namespace {

struct FriendDialTest : GameTest {
    static constexpr int Slots = 8;

    FriendDialTest() {
        enterMainCity();
        until([] { return playerFriendLove->dial().rewardCount == Slots; });
        dial->Show();
        frame(30);  // the dial may request the prizes of a new day
    }

    struct Pointed {
        int slot;         // the prize to which it points, from 0 to 7
        float offMiddle;  // how far the pointer is from the middle of the slot, in degrees
    };
    Pointed pointed() {
        const float disc = control<D_Control>(dial, "CanvasDial.CanvasPan.CanvasReward")->getRotation();
        const float pointer = control<D_Control>(dial, "CanvasDial.CanvasPan.PointImg")->getRotation();
        const float angle = std::fmod(std::fmod(pointer - disc, 360.f) + 360, 360.f);
        constexpr float width = 360.f / Slots;
        return {int(angle / width), std::abs(std::fmod(angle, width) - width / 2)};
    }
    void expectPointerAt(int slot) {
        EXPECT_EQ(pointed().slot, slot);
        EXPECT_LT(pointed().offMiddle, 1.5f);
    }
    static void answer(uint8_t slot) {
        MSG_RESP_FRIEND_LOVE_TURN_DIAL m{};
        m.slot = slot;
        m.won = playerFriendLove->dial().rewards[slot];
        receive(m);
    }
    // Starts the dial. After some seconds, in which the sample servers don't run, the answer is the prize in
    // this slot.
    void spin(float secondsUntilAnswer, uint8_t slot) {
        tap(dial, "CanvasDial.StartBtn");
        ASSERT_EQ(dial->status(), dial->Spinning);
        seconds(secondsUntilAnswer);
        answer(slot);
        ASSERT_EQ(dial->status(), dial->SpinAnswered);
    }

    FrdLoveDialFrame* dial = FrdLoveDialFrame::Instance();
};

TEST_F(FriendDialTest, the_dial_shines_in_the_town_while_the_player_can_turn_it) {
    const auto looks = [] {
        return SceneManager::GetInstance()->GetSelfScene()->map()->GetMapNode(FriendshipDial)->GetStatus();
    };
    constexpr int plain = 0, shining = 1;
    EXPECT_EQ(looks(), shining);
    auto state = playerFriendLove->dial();
    state.points = uint8_t(FriendLove::GetFLOne() - 1);
    receive(state);
    EXPECT_EQ(looks(), plain);
}

TEST_F(FriendDialTest, the_dial_stops_if_no_answer_arrives) {
    server.answer(Requests::TurnDial, [](const auto&) {});
    const int asked = server.count(Requests::AskForDial);
    tap(dial, "CanvasDial.StartBtn");
    frame(600);  // longer than the 15 seconds for which the dial waits
    EXPECT_EQ(dial->status(), dial->StandBy);
    EXPECT_TRUE(control<D_Control>(dial, "CanvasDial.StartBtn")->IsTouchEnable());
    EXPECT_EQ(server.count(Requests::AskForDial), asked + 1) << "what is left of his points";
}

TEST_F(FriendDialTest, the_dial_needs_enough_points_and_space_for_the_prize) {
    auto state = playerFriendLove->dial();
    const auto turns = [&](uint8_t points, DialReward first) {
        state.points = points;
        state.rewards[0] = first;
        receive(state);
        tap(dial, "CanvasDial.StartBtn");
        return dial->status() == dial->Spinning;
    };
    const uint8_t price = FriendLove::GetFLOne();
    const DialReward hourglass{DialReward::Item, Hourglass5, 1};
    EXPECT_FALSE(turns(uint8_t(price - 1), hourglass));
    // A prize that doesn't fit into the bag would be lost, so that the dial doesn't start.
    EXPECT_FALSE(turns(price, {DialReward::Item, Hourglass5, 10'000}));
    EXPECT_EQ(playerFriendLove->dial().points, price);
    EXPECT_TRUE(turns(price, hourglass));
}

TEST_F(FriendDialTest, the_pointer_stops_at_the_prize_five_seconds_after_the_start) {
    constexpr uint8_t prize = 3;
    spin(0.5f, prize);
    seconds(4.3f);  // now 4.8 seconds after the start
    EXPECT_EQ(dial->status(), dial->Stopping);
    seconds(0.8f);  // now 5.6 seconds after the start
    EXPECT_EQ(dial->status(), dial->ShowPrize);
    expectPointerAt(prize);
    seconds(9);  // until the prize has been shown
    EXPECT_EQ(dial->status(), dial->StandBy);
}

TEST_F(FriendDialTest, a_tap_on_the_background_stops_the_dial_at_once_at_its_prize) {
    constexpr uint8_t prize = 6;
    spin(1, prize);
    tap(dial, "ImgBkg");
    seconds(0.4f);
    EXPECT_EQ(dial->status(), dial->ShowPrize);
    expectPointerAt(prize);
}

TEST_F(FriendDialTest, new_prizes_cost_sparks_and_have_a_daily_limit) {
    const auto before = playerFriendLove->dial();
    tap(dial, "CanvasDial.RefreshBtn");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([] { return playerFriendLove->dial().rerolls == 1; }));
    for (const DialReward& reward : playerFriendLove->dial().rewards)
        EXPECT_TRUE(reward.id == 0 || !std::ranges::count(before.rewards, reward)) << reward.id;
    EXPECT_TRUE(until([this] { return dial->status() == dial->StandBy; }));

    auto state = playerFriendLove->dial();
    state.rerolls = uint16_t(FriendLove::GetFLReGemNum());
    receive(state);
    tap(dial, "CanvasDial.RefreshBtn");
    EXPECT_EQ(alert(), AlertNoNewPrizes);
    pressOk();
    EXPECT_TRUE(dial->IsShow());
    tap(dial, "CanvasDial.RefreshBtn");

    // A new day closes the question, and brings new prizes.
    const int asked = server.count(Requests::AskForDial);
    PlayerHub::daily();
    EXPECT_EQ(alert(), 0);
    EXPECT_TRUE(until([&] {
        return server.count(Requests::AskForDial) == asked + 1 &&
               playerFriendLove->dial().rewardCount == Slots;
    }));
}

TEST_F(FriendDialTest, turning_the_dial_costs_points_and_wins_the_prize_at_the_pointer) {
    const int points = playerFriendLove->dial().points;
    EXPECT_TRUE(isShown(dial, "CanvasDial.CanvasPan.CanvasReward.Reward1.Item"));
    tap(dial, "CanvasDial.StartBtn");
    EXPECT_TRUE(until([this] { return dial->status() == dial->ShowPrize; }));
    EXPECT_EQ(playerFriendLove->dial().points, points - FriendLove::GetFLOne());
    EXPECT_EQ(pointed().slot, playerFriendLove->lastTurn().slot);
    EXPECT_EQ(playerFriendLove->lastTurn().won, playerFriendLove->dial().rewards[pointed().slot]);
}

}  // namespace
