// Two taps while the servers are slow: only one request is sent, and the player gets its result.
#include <limits>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Net/Changes.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/UI/PropRoom/PropRoomFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Time.h"
#include "server/Guild.h"
#include "server/PropRoom.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

namespace {

struct TappedTwiceTest : GameTest {
    TappedTwiceTest() { enterMainCity(); }
    ~TappedTwiceTest() override { Screens::closeAll(); }

    // The server handles requests at once, but sends its answers only after `answerAgain`.
    void delayAnswers() { pausedUntil() = std::numeric_limits<double>::infinity(); }
    void answerAgain() { pausedUntil() = 0; }
    double& pausedUntil() { return server.links[player->GetUserId()].pausedUntil; }

    // Opens the list of resources that the player has missed. Each row has a button to collect them.
    D_ListBox* openMissed() {
        Screens::show("CashRewardFrame", {.tab = RecoveryTab});
        auto* missed = control<D_ListBox>(CashRewardFrame::Instance(), "CanvasResRecovery.ResListBox");
        EXPECT_TRUE(until([=] { return missed->Count() > 2; }));
        frame(30);
        return missed;
    }
    static const D_Control* collectButton(const D_ListBox* missed, int row) {
        return missed->Data(row)->Find("ItemCanvas.PecentHalf");
    }

    // Returns the sequence numbers of all requests from index `request` on.
    std::vector<uint32_t> numbersSince(size_t request) const {
        std::vector<uint32_t> numbers;
        for (; request < server.requests.size(); ++request) {
            MSG_REQUEST_PLAIN asked{};
            std::memcpy(&asked, server.requests[request].bytes.data(), sizeof asked);
            numbers.push_back(asked.sequence);
        }
        return numbers;
    }
};

TEST_F(TappedTwiceTest, a_request_that_changes_something_is_not_repeated_before_its_answer) {
    frame(30);  // until the requests of the town have been sent
    const size_t first = server.requests.size();
    const struct {
        uint16_t number;
        Change change;
    } changes[] = {{Requests::TakeParcel, {}},
                   {Requests::TakeTaskReward, {1904}},
                   {Requests::TakeCampGifts, {.alone = true}}};
    for (const auto& [number, change] : changes) {
        SCOPED_TRACE(number);
        server.answer(number, [](const SampleServer::Request&) {});
        // Tries to send the request, and returns how many the server has got so far.
        const auto asked = [&, number = number, change = change,
                            before = server.count(number)](int32_t what) {
            sendOnce(request(number, what), change);
            frame(2);
            return server.count(number) - before;
        };
        EXPECT_EQ(asked(1), 1);
        EXPECT_EQ(asked(1), 1) << "twice";
        const int both = change.alone ? 1 : 2;
        EXPECT_EQ(asked(2), both) << "something else";
        handleAnswer(change.answer ? change.answer : uint16_t(number + 1), [] {});
        EXPECT_EQ(asked(1), both) << "the answer has overtaken the second tap";
        engine::Time::step(200);
        EXPECT_EQ(asked(1), both) << "a quick third tap";
        engine::Time::step(1'000);
        EXPECT_EQ(asked(1), both + 1) << "once more";
        if (!change.alone && !change.answer) {
            EXPECT_EQ(asked(2), both + 1) << "its own answer is late";
        }
        engine::Time::step(6'000);
        EXPECT_EQ(asked(1), both + 2) << "the answer is lost";
    }
    // Sequence numbers have no gaps, so that a server can name the last request that it knows.
    const std::vector<uint32_t> numbers = numbersSince(first);
    for (size_t i = 1; i < numbers.size(); ++i) ASSERT_EQ(numbers[i], numbers[i - 1] + 1) << i;
}

TEST_F(TappedTwiceTest, a_second_tap_during_a_slow_answer_sends_nothing) {
    const struct Case {
        uint16_t request;
        std::function<D_Control*()> open;  // opens a screen, and returns its button
        std::function<bool()> isDone;
    } cases[] = {
        {Requests::TakeParcel,
         [this] {
             EmailFrame::Instance()->Show();
             until([] { return playerMail->parcels().size() == 4; });
             tap(EmailFrame::Instance(), "CanvasTab_3");
             return control<D_ListBox>(EmailFrame::Instance(), "GoodsCanvas.CanvasMain.GoodsListBox")
                 ->Data(0)
                 ->Find("ItemCanvas.RewardCanvs");
         },
         [] { return playerMail->parcels().size() == 3; }},
        {Requests::ReadReport,
         [this] {
             Screens::show("EmailFrame");
             tap(EmailFrame::Instance(), "CanvasTab_1");
             auto* reports =
                 control<D_ListBox>(EmailFrame::Instance(), "EMailCanvss.CanvasMain.BattleListBox");
             until([=] { return reports->Count() > 0; });
             return reports->Data(0)->Find("ItemCanvas.ReportCanvas");
         },
         [] { return Screens::isShown("BattleReportFrame"); }},
        {Requests::FoundClub,
         [] {
             auto* clubs = MyConsortiaFrame::Instance();
             clubs->Show();
             clubs->ChangeTab(GuildTabCreate);
             control<D_EditBox>(clubs, "CanvsCreate.NameEdit")->SetText("Ladle Lovers");
             return control<D_Control>(clubs, "CanvsCreate.CanvasOk");
         },
         [] { return Guild::isLeader(); }},
        {Requests::TakeFromChestHouse,
         [this] {
             RequestConsortiaCheckIn();  // a member who checks in leaves a gift
             until([] { return playerGuild->checkedIn(); });
             auto* house = ConsortiaWelfareHouseFrame::Instance();
             house->ShowType(WelfareTabRedPackets);
             auto* gifts = control<D_ListBox>(house, "CanvsSnatch.GiftListBox");
             until([=] { return gifts->Count() > 0; });
             return gifts->Data(0)->Find("ItemCanvs.SnatchCanvs");
         },
         [sparks = player->GetCredit(), this] { return player->GetCredit() > sparks; }},
        {Requests::CookSpell,
         [this] {
             server.account().get<sample::Spells>().held.clear();
             playerSpells->RequestMagicInfo();
             until([] { return playerSpells->held().empty(); });
             PropRoomFrame::Instance()->Show();
             return control<D_ListBox>(PropRoomFrame::Instance(), "CanvasMain.CanvasMagic.ListBoxMagicInfo")
                 ->Data(0)
                 ->Find("CanvasItem");
         },
         [] { return !playerSpells->held().empty(); }},
    };
    for (const auto& [request, open, isDone] : cases) {
        SCOPED_TRACE(request);
        D_Control* button = open();
        frame(10);
        const int before = server.count(request);
        delayAnswers();
        for (int taps = 0; taps < 2; ++taps) {
            tap(button);
            frame(30);
            EXPECT_TRUE(isPale(button));  // shows the player that his tap counts
        }
        answerAgain();
        EXPECT_TRUE(until(isDone));
        frame(10);
        EXPECT_FALSE(isPale(button));
        EXPECT_EQ(server.count(request), before + 1);
        Screens::closeAll();
    }
}

TEST_F(TappedTwiceTest, the_button_that_opened_a_window_is_pale_if_that_closes_before_a_slow_answer) {
    Building* cellar = player->GetBuildingByBaseId(Houses::CoinCellar);
    player->PickUpGameObject(cellar);
    frame(30);
    auto* upgrade = control<D_Control>(GameFrame::Instance(), "ButtomCanvas.UpgradeBtn");
    tap(upgrade);
    frame(30);
    delayAnswers();
    tap(BuildUpgradeFrame::Instance(), "CanvasMain.CanvasUpgrade.UpgradeBtn");
    frame(30);
    EXPECT_TRUE(isPale(upgrade));
    answerAgain();
    ASSERT_TRUE(until([=] { return !cellar->IsIdle(); }));
    frame(2);
    EXPECT_FALSE(isPale(upgrade));
}

// The first tap removes a row from the list, and the next row moves up under the finger.
TEST_F(TappedTwiceTest, quick_taps_collect_only_one_row) {
    D_ListBox* missed = openMissed();
    const int before = missed->Count();
    constexpr int inHaste = 15;  // frames between the taps
    doubleTap(collectButton(missed, 0), inHaste);
    frame(60);
    EXPECT_EQ(missed->Count(), before - 1);
    EXPECT_EQ(server.count(Requests::RecoverResources), 1);
}

TEST_F(TappedTwiceTest, a_tap_that_is_held_until_the_next_row_has_moved_up_does_not_collect_it) {
    D_ListBox* missed = openMissed();
    const int before = missed->Count();
    const engine::Point at = middleOf(collectButton(missed, 0));
    const auto press = [&] {
        down(at);
        frame(4);
    };
    const auto lift = [&] {
        up(at);
        frame(4);
    };
    delayAnswers();
    press();
    lift();
    press();
    answerAgain();
    ASSERT_TRUE(until([=] { return missed->Count() == before - 1; }));
    lift();
    press();  // a third tap
    lift();
    frame(60);
    EXPECT_EQ(server.count(Requests::RecoverResources), 1);
}

TEST_F(TappedTwiceTest, a_second_thumb_does_not_collect_the_row_that_has_moved_up) {
    D_ListBox* missed = openMissed();
    const int before = missed->Count();
    const auto tapRow = [&](int row) {
        const int thumb = row;
        const engine::Point at = middleOf(collectButton(missed, row));
        down(at, thumb);
        frame();
        up(at, thumb);
        frame();
    };
    tapRow(0);
    ASSERT_TRUE(until([=] { return missed->Count() == before - 1; }));
    tapRow(1);
    frame(30);
    EXPECT_EQ(server.count(Requests::RecoverResources), 1);
    tapRow(1);
    EXPECT_TRUE(until([=] { return missed->Count() == before - 2; })) << "he has paused";
}

constexpr int Slowly = 10;  // frames between the taps: the slowest double tap

TEST_F(TappedTwiceTest, quick_taps_answer_only_one_invitation) {
    ASSERT_TRUE(until([] { return playerFriends->applications().size() == 2; }));
    auto* friends = InvitationNotifysFrame::Instance();
    friends->Show();
    auto* invitations = control<D_ListBox>(friends, "CanvasInvitation.InvitationListBox");
    const int before = invitations->Count();
    frame(30);
    tapQuickly(invitations->Data(0)->Find("ItemCanvas.NoCanvs"), 3, Slowly);
    frame(30);
    EXPECT_EQ(invitations->Count(), before - 1);
    EXPECT_FALSE(isPale(invitations->Data(0)));  // the next one doesn't wait for an answer
}

TEST_F(TappedTwiceTest, quick_taps_answer_only_one_application_for_the_club) {
    constexpr uint8_t banner = 37;
    constexpr int32_t neededPower = 500;
    RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
    ASSERT_TRUE(until([] { return Guild::isLeader(); }));
    auto& waiting = sample::clubOf(server.account())->applicants;
    for (int64_t number = 60; number < 64; ++number) waiting.push_back(sample::FirstVillager + number);
    auto* club = MyConsortiaFrame::Instance();
    club->Show();
    club->ChangeTab(GuildTabReview);
    auto* applicants = control<D_ListBox>(club, "CanvsPresent.CanvsReview.ReviewListBox");
    for (const char* answer : {"RefuseCanvs", "AgreeCanvs"}) {
        SCOPED_TRACE(answer);
        ASSERT_TRUE(until([&] { return applicants->Count() == int(waiting.size()); }));
        const size_t before = waiting.size();
        tapQuickly(applicants->Data(0)->Find(std::string("ItemCanvs.") + answer), 3, Slowly);
        frame(30);
        EXPECT_EQ(waiting.size(), before - 1);
    }
}

// The next question opens in the same window, with its button in the same place.
TEST_F(TappedTwiceTest, a_double_tap_does_not_answer_the_next_question) {
    Alerts::ok(AlertOwnText, [](const AlertArgs&) { Alerts::ask(AlertSellSpell); });
    Alerts::ask(AlertOwnText);
    frame(30);
    doubleTap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    frame(10);
    EXPECT_EQ(alert(), AlertSellSpell);
    Alerts::ok(AlertOwnText, {});
}

// The window shrinks while it closes: the second tap misses its close button, and the third one would hit the
// screen behind it.
TEST_F(TappedTwiceTest, three_taps_on_a_close_button_open_nothing_behind_the_window) {
    Screens::show("WorldBossFrame");
    BaseFrame* window = Screens::get("WorldBossActivityOneFrame");
    tap(Screens::get("WorldBossFrame"), "BossCanvas.CanvasBossActivity2");
    ASSERT_TRUE(until([=] { return window->IsShow(); }));
    frame(30);
    const auto* cross = control<D_Control>(window, "CloseImg");
    const engine::Size size = cross->getContentSize();
    const engine::Point corner = cross->toWorld({size.width, size.height});
    for (int taps = 0; taps < 3; ++taps) {
        down(corner);
        frame(2);
        up(corner);
        frame(3);
    }
    frame(10);
    EXPECT_FALSE(window->IsShow());
    EXPECT_FALSE(Screens::isShown("WorldBossHelpFrame"));
}

}  // namespace
