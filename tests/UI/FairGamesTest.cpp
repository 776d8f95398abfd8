// The fair's games with screens of their own, as a new player finds them: turntable, bingo, eggs, chest and
// slot machine.
#include "tests/UI/ActivityTest.h"

#include <set>

#include "Classes/Logic/Activity/SlotMachine.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Activity/BingoFrame.h"
#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Activity/SlotMachineFrame.h"
#include "Classes/UI/Activity/SmashEggFrame.h"
#include "Classes/UI/Activity/TreasureFrame.h"
#include "Classes/UI/Activity/TruntableFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/base/FormatText.h"
#include "server/Activity.h"

namespace {

using engine::formatText;

const std::string SpinOnce = "FormCanvas.CenterCanvas.Go_1";  // a button of the turntable
const std::string Lever = "MainCanvas.GoBtn";                 // the lever of the slot machine
constexpr int Squares = 16, Prizes = 20;                      // how many a bingo card has

// Returns the answer to ten spins. The light stops at these cells.
MSG_RESP_AC_TRUNTABLE_BEGIN tenSpins(std::initializer_list<uint8_t> cells) {
    MSG_RESP_AC_TRUNTABLE_BEGIN m{};
    m.mark = sample::TurntableMark;
    m.spins = TenAtOnce;
    m.coins = 5;
    for (uint8_t cell : cells) m.cells[m.count++] = cell;
    return m;
}

MSG_RESP_AC_TAG_BINGO_INFO bingo() { return *activities->get<MSG_RESP_AC_TAG_BINGO_INFO>(sample::BingoMark); }
std::string square(int number) { return formatText("FormCanvas.Sign_%d", number); }

struct FairGamesTest : ActivityTest {
    bool canTap(BaseFrame* game, const std::string& button) {
        return control<D_Control>(game, button)->IsTouchEnable();
    }
    void openSlotMachine() {
        SlotMachine& machine = SlotMachine::Instance();
        // The last test's player has had the same id. Without this, the game would show his data.
        if (auto* last = machine.GetSlotMachineInfo()) last->user = 0;
        open();
        tap(page, "TopCanvs.Btn_4");
        ASSERT_TRUE(until([&] { return machine.GetSlotMachineInfo(); }));
    }
    // Drags the lever down, with a finger that begins near its upper end.
    void pullDown(const D_Control* lever) {
        constexpr int steps = 6;
        const engine::Point eachStep{0, -15};
        engine::Point finger = lever->toWorld({float(lever->Width()) / 2, 0.8f * float(lever->Height())});
        down(finger);
        frame();
        for (int step = 1; step <= steps; ++step) {
            finger = finger + eachStep;
            move(finger);
            frame();
        }
        up(finger);
    }
};

}  // namespace

// --- The turntable

TEST_F(FairGamesTest, the_turntable_costs_buttons_and_stops) {
    auto* game = TruntableFrame::Instance();
    openGame(TurntableMark);
    ASSERT_TRUE(game->IsShow());
    EXPECT_FALSE(page->IsShow());
    const int coins = activities->coins();
    tap(game, SpinOnce);
    EXPECT_FALSE(canTap(game, SpinOnce));
    ASSERT_TRUE(until([&] { return canTap(game, SpinOnce); }));
    EXPECT_LT(activities->coins(), coins);
}

TEST_F(FairGamesTest, the_turntable_shows_what_was_won) {
    auto* game = TruntableFrame::Instance();
    openGame(TurntableMark);
    // The cells 0 and 21 don't exist. The light stops all the same.
    receive(tenSpins({6, 0, 6, 21, 6}));
    ASSERT_TRUE(until([&] { return isShown(game, "FormCanvas.Item_6.Num"); }));
    EXPECT_EQ(textOf(game, "FormCanvas.Item_6.Num"), "x3");
    EXPECT_TRUE(canTap(game, SpinOnce));
}

TEST_F(FairGamesTest, an_answer_starts_the_turntable_even_if_it_was_closed_and_opened_meanwhile) {
    auto* game = TruntableFrame::Instance();
    openGame(TurntableMark);
    tap(game, "BackBtn");
    game->Show(TurntableMark);
    receive(tenSpins({6}));
    EXPECT_FALSE(canTap(game, SpinOnce));
    ASSERT_TRUE(until([&] { return canTap(game, SpinOnce); }));

    // The back key leads to the page of events, even if a reward for the spins hasn't been taken yet.
    ASSERT_GT(activities->get<MSG_RESP_AC_TAG_TRUNTABLE_INFO>(TurntableMark)->reachedCount, 0);
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(page->IsShow());
}

// --- Bingo

TEST_F(FairGamesTest, a_line_of_bingo_brings_a_prize) {
    auto* game = BingoFrame::Instance();
    sample::giveFairButtons(server.account(), 100);
    openGame(BingoMark);
    ASSERT_TRUE(game->IsShow());
    for (int number = 1; number <= 4; ++number) {
        doubleTap(game, square(number));
        ASSERT_TRUE(until([&] { return bingo().signedCount == number; }));
        EXPECT_EQ(server.count(Requests::SignSquare), number) << "paid twice";
        frame(15);  // the player looks at the square before he taps again
    }
    ASSERT_EQ(bingo().prizeCount, 2);  // at both ends of the row
    tap(game, "FormCanvas.Reward_7");
    ASSERT_TRUE(until([&] { return bingo().prizes[0].taken; }));
    EXPECT_TRUE(GetRewardFrame::Instance()->IsShow());
    EXPECT_TRUE(isShown(game, "FormCanvas.Reward_7.ImgTick"));
}

TEST_F(FairGamesTest, a_bingo_card_ignores_further_squares_and_prizes_once_it_is_full) {
    openGame(BingoMark);
    MSG_RESP_AC_BINGO_SIGN answer{};
    answer.mark = BingoMark;
    answer.prizeCount = Prizes;
    for (int pass = 0; pass < 2; ++pass) {
        for (int i = 0; i < Prizes; ++i) answer.prizes[i] = {.number = uint8_t(1 + pass * Prizes + i)};
        for (int i = 0; i < Squares; ++i) {
            answer.cell = uint8_t(1 + pass * Squares + i);
            receive(answer);
        }
        EXPECT_EQ(bingo().prizeCount, Prizes);
        EXPECT_EQ(bingo().signedCount, Squares);
    }
}

TEST_F(FairGamesTest, every_face_on_a_new_bingo_card_soon_moves) {
    openGame(BingoMark);
    std::set<int> moved;
    for (int i = 0; i < 24; ++i) {  // 0.8 seconds
        frame();
        for (int number = 1; number <= Squares; ++number) {
            const auto* face = control<D_Control>(BingoFrame::Instance(), square(number) + ".ImgSmile");
            if (face->getScaleX() != face->getScaleY()) moved.insert(number);
        }
    }
    EXPECT_EQ(int(moved.size()), Squares);
}

TEST_F(FairGamesTest, after_a_lost_answer_a_bingo_square_is_paid_only_once) {
    auto* game = BingoFrame::Instance();
    openGame(BingoMark);
    const int buttons = activities->coins();
    server.replaceMessage = [](std::string message) {
        const Message m({reinterpret_cast<const uint8_t*>(message.data()), message.size()});
        const bool isLost = m.id() == numberOf<MSG_RESP_AC_BINGO_SIGN>;
        return isLost ? std::vector<std::string>() : std::vector{message};
    };
    tap(game, square(3));
    frame(6 * FramesASecond);
    EXPECT_TRUE(isShown(game, square(3) + ".ImgSmile"));
    tap(game, square(3));
    EXPECT_TRUE(until([] { return bingo().signedCount == 1; }));
    server.replaceMessage = nullptr;
    EXPECT_TRUE(isShown(game, square(3) + ".ImgStar"));
    EXPECT_EQ(activities->coins(), buttons - bingo().price);
}

TEST_F(FairGamesTest, a_bingo_card_is_replaced_once_all_prizes_are_taken) {
    auto* game = BingoFrame::Instance();
    // One square isn't signed yet, and one prize isn't taken yet.
    constexpr int lastSquare = Squares, lastPrize = 10;
    const auto allBut = [](int last, int count) { return ((1u << count) - 1) & ~(1u << (last - 1)); };
    sample::Fair& fair = sample::fair(server.account());
    fair.squares = uint16_t(allBut(lastSquare, Squares));
    fair.prizesTaken = allBut(lastPrize, Prizes);
    openGame(BingoMark);
    tap(game, square(lastSquare));
    ASSERT_TRUE(until([] { return bingo().signedCount == Squares; }));
    const std::string prize = formatText("FormCanvas.Reward_%d", lastPrize);
    tap(game, prize);
    ASSERT_TRUE(until([] { return !bingo().signedCount && !bingo().prizeCount; }));
    EXPECT_EQ(bingo().status, ActivityDone);
    EXPECT_TRUE(isShown(game, square(lastSquare) + ".ImgSmile"));
    EXPECT_TRUE(isHidden(game, prize + ".ImgTick"));
}

// --- Eggs, and the chest

TEST_F(FairGamesTest, a_smashed_egg_is_replaced_by_a_new_one) {
    auto* game = SmashEggFrame::Instance();
    const std::string egg = "FormCanvas.EggCanvas_2", shell = egg + ".Img_1";
    openGame(EggMark);
    ASSERT_TRUE(game->IsShow());
    const int32_t before = newestParcel();
    tap(game, egg);
    EXPECT_FALSE(canTap(game, egg));
    // A change of the balance during the animation must not show the egg whole again.
    sample::giveFairButtons(server.account(), 3);
    ASSERT_TRUE(until([&] { return isShown(game, shell); }));
    ASSERT_TRUE(until([&] { return canTap(game, egg); }));
    EXPECT_TRUE(isHidden(game, shell));
    EXPECT_GT(newestParcel(), before);

    // An answer for another egg game also unlocks the eggs.
    tap(game, egg);
    MSG_RESP_AC_SMASHEGG_BEGIN other{};
    other.mark = EggMark + 1;
    receive(other);
    EXPECT_TRUE(canTap(game, egg));
}

TEST_F(FairGamesTest, the_first_draw_from_the_chest_is_free) {
    constexpr int price = 20;  // sparks
    auto* game = TreasureFrame::Instance();
    auto* won = GetRewardFrame::Instance();
    const std::string drawOnce = "FormCanvas.Canvas_X1.Box";
    openGame(ChestMark);
    ASSERT_TRUE(game->IsShow());
    const int sparks = player->GetCredit();
    tap(game, drawOnce);
    ASSERT_TRUE(until([&] { return won->IsShow(); }));
    EXPECT_EQ(player->GetCredit(), sparks);
    EXPECT_FALSE(game->IsShow());
    ASSERT_TRUE(until([&] { return isShown(won, "ExitBtn"); }));
    tap(won, "ExitBtn");
    ASSERT_TRUE(game->IsShow());
    tap(game, drawOnce);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([&] { return player->GetCredit() == sparks - price; }));

    // The button "Once more" is disabled until an answer arrives, even a refusal.
    ASSERT_TRUE(until([&] { return won->IsShow() && isShown(won, "AgainBtn"); }));
    server.answer(Requests::OpenTreasure, [](const auto&) {});  // sends no answer
    tap(won, "AgainBtn");
    EXPECT_FALSE(canTap(won, "AgainBtn"));
    MSG_RESP_AC_TREASURE_BEGIN refusal{};
    refusal.mark = ChestMark;
    refusal.result = OtherRefusal;
    receive(refusal);
    EXPECT_TRUE(canTap(won, "AgainBtn"));
}

// --- The slot machine

TEST_F(FairGamesTest, the_slot_machine_takes_a_coin_once_the_free_pulls_are_used) {
    auto* game = SlotMachineFrame::Instance();
    openSlotMachine();
    const auto& info = *SlotMachine::Instance().GetSlotMachineInfo();
    const int freePulls = info.freePulls, coins = info.coins;
    ASSERT_GT(freePulls, 0);
    for (int i = 0; i <= freePulls; ++i) {
        const uint32_t pulls = info.pulls;
        if (i == 0)
            pullDown(game->get(Lever));
        else
            doubleTap(game, Lever);
        ASSERT_TRUE(until([&] { return info.pulls == pulls + 1; }));
        frame(60);  // until the reels stand still
    }
    EXPECT_EQ(info.freePulls, 0);
    EXPECT_EQ(info.coins, coins - 1);
}

TEST_F(FairGamesTest, the_slot_machine_sells_coins) {
    auto* game = SlotMachineFrame::Instance();
    auto* question = PayAlertFrame::Instance();
    openSlotMachine();
    const auto& info = *SlotMachine::Instance().GetSlotMachineInfo();
    const int coins = info.coins, sparks = player->GetCredit();
    tap(game, "MainCanvas.BuyBtn");
    BaseFrame* shop = game->GetPopFrame();
    tap(shop, "PopFrame.CanvasCount.tomaxBtn");  // raises the amount from 1 to 11
    tap(shop, "PopFrame.BuyBtn");
    ASSERT_TRUE(question->IsShow());
    // If the player declines to pay, the window for the amount opens again with the same number.
    tap(question, "CloseImg");
    frame(10);
    ASSERT_TRUE(game->IsShow() && shop->IsShow());
    tap(shop, "PopFrame.BuyBtn");
    payNow();
    EXPECT_TRUE(until([&] { return info.coins == coins + 11; }));
    EXPECT_LT(player->GetCredit(), sparks);
    EXPECT_TRUE(game->IsShow() && !shop->IsShow());  // ready for the next pull
}

// --- All games

TEST_F(FairGamesTest, quick_taps_during_an_animation_do_not_start_a_second_game) {
    constexpr int slotMachine = 0;  // stands for the slot machine, which has no mark
    const struct {
        int mark;
        BaseFrame* game;
        std::string button;
        std::string next;  // the button for the next game; empty: `button`
        uint16_t request;
    } games[] = {{TurntableMark, TruntableFrame::Instance(), SpinOnce, "", Requests::SpinTurntable},
                 {EggMark, SmashEggFrame::Instance(), "FormCanvas.EggCanvas_2", "", Requests::SmashEgg},
                 {StallMark, LuckMallFrame::Instance(), "RightCanvas.BtnFree", "RightCanvas.Btn",
                  Requests::VisitStall},
                 {StallMark, LuckMallFrame::Instance(), "LeftCanvas.Btn", "", Requests::VisitStall},
                 {slotMachine, SlotMachineFrame::Instance(), Lever, "", Requests::PullLever}};
    constexpr int pause = 30;  // after these frames a tap doesn't belong to the previous ones
    sample::giveFairButtons(server.account(), 100);
    for (const auto& [mark, game, button, next, request] : games) {
        SCOPED_TRACE(button);
        if (mark == slotMachine)
            openSlotMachine();
        else
            openGame(mark);
        ASSERT_TRUE(game->IsShow());
        frame(pause);
        auto* again = control<D_Control>(game, next.empty() ? button : next);
        const int before = server.count(request);
        tapAhead(control<D_Control>(game, button), again);
        EXPECT_EQ(server.count(request), before + 1);
        frame(pause);
        tap(again);
        frame(pause);
        EXPECT_EQ(server.count(request), before + 2) << "he has paused, and means it";
        Screens::closeAll();
    }
}

TEST_F(FairGamesTest, after_a_lost_answer_a_game_can_be_tried_again) {
    const struct {
        int mark;
        BaseFrame* game;
        std::string button;
        uint16_t request;
    } games[] = {
        {TurntableMark, TruntableFrame::Instance(), SpinOnce, Requests::SpinTurntable},
        {EggMark, SmashEggFrame::Instance(), "FormCanvas.EggCanvas_1", Requests::SmashEgg},
        {StallMark, LuckMallFrame::Instance(), "LeftCanvas.Btn", Requests::VisitStall},
    };
    for (const auto& [mark, game, button, request] : games) {
        SCOPED_TRACE(request);
        openGame(mark);
        server.answer(request, [](const auto&) {});  // sends no answer
        for (int asked = 1; asked <= 2; ++asked) {
            tap(game, button);
            EXPECT_TRUE(until([&] { return server.count(request) == asked; }));
            EXPECT_FALSE(canTap(game, button)) << "while the answer may still come";
            frame(500);  // longer than the game waits for it
        }
        game->Close();
    }
}

// After a return to the login, late answers must not reach deleted data.
TEST_F(FairGamesTest, games_of_the_fair_survive_a_lost_connection) {
    server.mayResume = false;
    for (int mark : {TurntableMark, BingoMark, EggMark, ChestMark, StallMark, CardMark}) {
        SCOPED_TRACE(mark);
        if (mark == CardMark)
            chooseGame(mark);  // this game is played on the page
        else
            openGame(mark);
        server.hangUp();
        ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
        pressOk();
        receive(MSG_CHARGESERVER_UPDATE_ACCOINS{.coins = 7});
        ASSERT_TRUE(until([&] { return game->GetState() == StateMainCity; }));
        frame(60);  // time for the answers to the last requests of the login
    }
}
