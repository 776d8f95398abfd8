// The notices that a player gets in his town, and their order.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Net/NetMessage.h"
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
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

struct NoticesTest : GameTest {
    std::string alertText() {
        auto* label = control<D_Label>(AlertFrame::Instance(), "CanvasMain.TipLabel");
        return label ? label->GetText() : "";
    }
    void send(const Frame& message) {
        server.send(message.bytes);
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
    send(Frame(1039, 16).put(4, uint8_t(0)).put(8, 300));
    send(Frame(1039, 16).put(4, uint8_t(24)).put(8, 300));                // a kind that is never shown
    send(Frame(1039, 16).put(4, uint8_t(21)).put(8, 5).put(12, 65'000));  // an unknown hero
    send(Frame(1007, 8).put(4, 550));
    send(Frame(1114, 408).put(4, 3).put(8, "Otto Lid"));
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
    for (int phase : {0, 2}) engine::hostTouch(phase, 0, enter->x, enter->y);
    ASSERT_TRUE(until([] { return alert() == AlertOwnText; }));
    EXPECT_TRUE(until([this] { return server.count(Requests::AcceptNotice) == 1; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(31343), 300));
    pressOk();
    ASSERT_TRUE(until([] { return alert() == AlertSparksArrived; }));
    EXPECT_EQ(alertText(), engine::formatText(GetTextInfo(5), 550));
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
        Frame(5014, 632)
            .put(8 + 12, 100u)
            .put(8 + 16, 1000u)
            .put(8 + 20, id)
            .put(8 + 36, 60u)
            .put(8 + 40, plays)
            .put(8 + 112, text)
            .arrive();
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
    Frame(5018, 20).put(16, 0u).arrive();
    EXPECT_EQ(playing(), -1);
    EXPECT_FALSE(shown());
    announce(9, 5, "Late news");
    EXPECT_EQ(playing(), 9);
    player->SetServerTime(1001, 1001), notices._noticeUpdate();
    EXPECT_EQ(playing(), -1);
    EXPECT_FALSE(shown());
}

}  // namespace
