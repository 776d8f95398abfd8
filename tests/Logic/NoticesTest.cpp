// The notices that a player gets in his town, and their order.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/Ask.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/NoticeVersionFrame.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/support/GameTest.h"

namespace {

enum : uint32_t { TextSparksArrived = 5, TextCoinsForYou = 31343 };

struct NoticesTest : GameTest {
    std::string alertText() {
        auto* label = control<D_Label>(AlertFrame::Instance(), "CanvasMain.TipLabel");
        return label ? label->GetText() : "";
    }
    template <MessageRecord Record>
    void send(const Record& record) {
        server.send({reinterpret_cast<const char*>(&record), sizeof record});
        frame(3);
    }
    // Taps the place that the Enter key stands for on a desktop.
    static void pressEnter() {
        constexpr bool yes = true;
        constexpr int finger = 0;
        const auto place = placeOfAnswer(yes);
        ASSERT_TRUE(place);
        using engine::TouchDispatcher;
        for (int phase : {TouchDispatcher::Down, TouchDispatcher::Up})
            engine::hostTouch(phase, finger, place->x, place->y);
    }
};

TEST_F(NoticesTest, notices_are_shown_one_at_a_time_the_most_urgent_first) {
    server.update = "<bulletin_content>The soup is back.</bulletin_content>";
    player->noticeVersion = 0;
    login();
    // The first notice in the town is the news from the configuration.
    ASSERT_TRUE(until([] { return AnnounceFrame::Instance()->IsShow(); }));
    EXPECT_EQ(AnnounceFrame::Instance()->type(), AnnounceBulletin);

    // Notices that arrive meanwhile wait. There is none about hidden gifts and unknown heroes.
    using Gift = MSG_RESP_PRESENTATIONNOTIFY;
    constexpr uint32_t unknownHero = 65'000;
    constexpr int coins = 300, sparks = 550;
    send(Gift{.kind = Gift::Coins, .value = coins});
    send(Gift{.kind = Gift::Unseen, .value = 300});
    send(Gift{.kind = Gift::HeroKeepsakes, .value = 5, .hero = unknownHero});
    send(MSG_RESP_CHARGESUCCEED{.sparks = sparks});
    send(MSG_RESP_BATTLEEMAILNOTICE{.count = 3, .attacks = {{.name = "Otto Lid"}}});
    player->noticeVersion = 1;
    EXPECT_EQ(alert(), 0);

    tap(AnnounceFrame::Instance(), "FrameCanvs.FuncBtn");
    ASSERT_TRUE(until([] { return NoticeVersionFrame::Instance()->IsShow(); }));
    tap(NoticeVersionFrame::Instance(), "CanvasInfo.CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([] { return BattleNoticeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(alert(), 0);
    frame(20);
    pressEnter();
    ASSERT_TRUE(until([] { return alert() == AlertOwnText; }));
    EXPECT_TRUE(until([this] { return server.count(Requests::AcceptNotice) == 1; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(TextCoinsForYou), coins));
    pressOk();
    ASSERT_TRUE(until([] { return alert() == AlertSparksArrived; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(TextSparksArrived), sparks));
    pressOk();
    frame(20);
    EXPECT_EQ(alert(), 0);
}

TEST_F(NoticesTest, rewards_that_arrive_in_a_battle_are_shown_in_the_town) {
    enterMainCity();
    GetRewardFrame* won = GetRewardFrame::Instance();
    game->SetGameState(StateRaid);
    won->Show({.rewards = {{RewardItem, Hourglass60, 1}}});
    frame(10);
    EXPECT_FALSE(won->IsShow());
    game->SetGameState(StateMainCity);
    EXPECT_TRUE(until([=] { return won->IsShow(); }));
    won->Close();
}

TEST_F(NoticesTest, scrolling_notices_take_turns) {
    constexpr uint32_t start = 100, end = 1'000, interval = 60;  // in the server's time
    constexpr uint32_t market = 0, lamp = 7, never = 8, late = 9;
    constexpr int none = -1;
    ScrollingNotices& notices = *scrollingNotices;
    notices = {};
    const auto announce = [](uint32_t id, int plays, const char* text) {
        MSG_ZDOP_DO_SEND_NOTICE_REQ m{
            .notice = {.start = start, .end = end, .id = id, .interval = interval, .playsLeft = plays}};
        setText(m.notice.text, text);
        receive(m);
    };
    const auto playing = [&] { return notices.PickNoticeInfo() ? int(notices.PickNoticeInfo()->id) : none; };
    const auto playingAt = [&](uint32_t time) {
        player->SetServerTime(time, time);
        notices._noticeUpdate();
        return playing();
    };
    const auto isShown = [] {
        return MsgInfoFrame::Instance()->layout()->GetControl("BulletinCanvas")->isVisible();
    };

    player->SetServerTime(0, 0);  // the server's time isn't known yet
    announce(market, 2, "Market day!");
    announce(lamp, 1, "The lamp is cleaned tonight.");
    announce(never, 0, "Never");
    EXPECT_EQ(playing(), none);
    constexpr uint32_t begins = 200;
    EXPECT_EQ(playingAt(begins), int(market));
    EXPECT_TRUE(isShown());

    notices.NoticeInfoPlayEnd(market);
    EXPECT_EQ(playing(), int(lamp));
    notices.NoticeInfoPlayEnd(lamp);
    EXPECT_EQ(playing(), none);
    EXPECT_EQ(playingAt(begins + interval - 1), none);
    EXPECT_EQ(playingAt(begins + interval), int(market));

    // A notice disappears when the server withdraws it, or when its time is over.
    receive(MSG_ZDOP_DO_DEL_NOTICE_REQ{.notice = market});
    EXPECT_EQ(playing(), none);
    EXPECT_FALSE(isShown());
    announce(late, 5, "Late news");
    EXPECT_EQ(playing(), int(late));
    EXPECT_EQ(playingAt(end + 1), none);
    EXPECT_FALSE(isShown());
}

}  // namespace
