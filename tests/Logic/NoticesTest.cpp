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
};

TEST_F(NoticesTest, notices_are_shown_one_at_a_time_the_most_urgent_first) {
    server.update = "<bulletin_content>The soup is back.</bulletin_content>";
    player->noticeVersion = 0;
    login();
    // The first notice in the town is the news from the configuration.
    ASSERT_TRUE(until([] { return AnnounceFrame::Instance()->IsShow(); }));
    EXPECT_EQ(AnnounceFrame::Instance()->type(), AnnounceBulletin);

    // Notices that arrive meanwhile wait.
    using Gift = MSG_RESP_PRESENTATIONNOTIFY;
    constexpr uint32_t unknownHero = 65'000;
    send(Gift{.kind = Gift::Coins, .value = 300});
    send(Gift{.kind = Gift::Unseen, .value = 300});
    send(Gift{.kind = Gift::HeroKeepsakes, .value = 5, .hero = unknownHero});
    send(MSG_RESP_CHARGESUCCEED{.sparks = 550});
    send(MSG_RESP_BATTLEEMAILNOTICE{.count = 3, .attacks = {{.name = "Otto Lid"}}});
    player->noticeVersion = 1;
    EXPECT_EQ(alert(), 0);

    tap(AnnounceFrame::Instance(), "FrameCanvs.FuncBtn");
    ASSERT_TRUE(until([] { return NoticeVersionFrame::Instance()->IsShow(); }));
    tap(NoticeVersionFrame::Instance(), "CanvasInfo.CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([] { return BattleNoticeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(alert(), 0);
    frame(20);
    const auto enter = placeOfAnswer(true);
    ASSERT_TRUE(enter);
    using engine::TouchDispatcher;
    for (int phase : {TouchDispatcher::Down, TouchDispatcher::Up})
        engine::hostTouch(phase, 0, enter->x, enter->y);
    ASSERT_TRUE(until([] { return alert() == AlertOwnText; }));
    EXPECT_TRUE(until([this] { return server.count(Requests::AcceptNotice) == 1; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(TextCoinsForYou), 300));
    pressOk();
    ASSERT_TRUE(until([] { return alert() == AlertSparksArrived; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(TextSparksArrived), 550));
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
    ScrollingNotices& notices = *scrollingNotices;
    notices = {};
    auto announce = [](uint32_t id, int plays, const char* text) {
        MSG_ZDOP_DO_SEND_NOTICE_REQ m{
            .notice = {.start = 100, .end = 1000, .id = id, .interval = 60, .playsLeft = plays}};
        setText(m.notice.text, text);
        receive(m);
    };
    auto playing = [&] { return notices.PickNoticeInfo() ? int(notices.PickNoticeInfo()->id) : -1; };
    auto shown = [] { return MsgInfoFrame::Instance()->layout()->GetControl("BulletinCanvas")->isVisible(); };

    player->SetServerTime(0, 0);
    announce(0, 2, "Market day!");
    announce(7, 1, "The lamp is cleaned tonight.");
    announce(8, 0, "Never");
    EXPECT_EQ(playing(), -1);  // the server's time isn't known yet
    player->SetServerTime(200, 200);
    notices._noticeUpdate();
    EXPECT_EQ(playing(), 0);
    EXPECT_TRUE(shown());

    notices.NoticeInfoPlayEnd(0);
    EXPECT_EQ(playing(), 7);
    notices.NoticeInfoPlayEnd(7);
    EXPECT_EQ(playing(), -1);  // the first notice is shown again at 260
    player->SetServerTime(259, 259), notices._noticeUpdate();
    EXPECT_EQ(playing(), -1);
    player->SetServerTime(260, 260), notices._noticeUpdate();
    EXPECT_EQ(playing(), 0);

    // A notice disappears when the server withdraws it, or when its time is over.
    receive(MSG_ZDOP_DO_DEL_NOTICE_REQ{.notice = 0});
    EXPECT_EQ(playing(), -1);
    EXPECT_FALSE(shown());
    announce(9, 5, "Late news");
    EXPECT_EQ(playing(), 9);
    player->SetServerTime(1001, 1001), notices._noticeUpdate();
    EXPECT_EQ(playing(), -1);
    EXPECT_FALSE(shown());
}

}  // namespace
