// Packs for a limited time: each is announced once, sold once, and removed in time.
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Gifts/LimPackAlertFrame.h"
#include "Classes/UI/Gifts/LimPackFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t Pack = 9, Another = 10;  // ids that the sample server doesn't use
constexpr int Reserve = 5;                  // in the game, offers end so many seconds earlier
constexpr int LongTime = 100;               // seconds

struct LimitedPackTest : GameTest {
    LimitedPackTest() {
        enterMainCity();
        EXPECT_TRUE(until([] { return limitedPacks->isActive(); }));
    }
    ~LimitedPackTest() override {
        for (const char* name : {"PayAlertFrame", "LimPackAlertFrame", "LimPackFrame"})
            Screens::close(name, false);
    }
};

// Announces a pack with one option, which is paid with sparks.
MSG_RESP_TRIGGERGIFT_UPDATE announcement(uint16_t id, uint32_t seconds = LongTime) {
    MSG_RESP_TRIGGERGIFT_UPDATE m{.banner = 1};
    m.gift.id = id;
    m.gift.seconds = seconds;
    m.gift.popsUp = m.gift.optionCount = 1;
    m.gift.options[0].credits = 80;
    m.gift.options[0].index = 1;
    m.gift.options[0].mode = TriggerGiftSubInfo::ForSparks;
    return m;
}

}  // namespace

TEST_F(LimitedPackTest, a_new_pack_is_announced_once_but_not_right_after_a_battle_report) {
    auto* popUp = LimPackAlertFrame::Instance();
    receive(announcement(Pack));
    limitedPacks->holdPopUp();
    playerNotices->CheckNotify();
    EXPECT_FALSE(popUp->IsShow());
    playerNotices->CheckNotify();
    EXPECT_TRUE(popUp->IsShow());
    EXPECT_NEAR(limitedPacks->timeLeft(), LongTime - Reserve, 2);
    popUp->Close();
    playerNotices->CheckNotify();
    EXPECT_FALSE(popUp->IsShow());
}

TEST_F(LimitedPackTest, a_refresh_does_not_scroll_the_list_of_packs) {
    constexpr uint16_t many = 12;  // more packs than the list can show at once
    for (uint16_t i = 0; i < many; ++i) receive(announcement(uint16_t(Pack + i)));
    LimPackFrame::Instance()->Show();
    auto* packs = control<D_ListBox>(LimPackFrame::Instance(), "CanvasMain.CanvasLeft.GiftListBox");
    packs->AdjustViewAtIndex(many / 2);
    const float offset = packs->GetViewOffset().y;
    LimPackFrame::Instance()->Refresh();
    EXPECT_FLOAT_EQ(packs->GetViewOffset().y, offset);
    packs->AdjustViewAtIndex(0);
    EXPECT_NE(packs->GetViewOffset().y, offset);
}

TEST_F(LimitedPackTest, no_pack_is_announced_right_after_the_report_of_a_defence_or_sweep) {
    auto* popUp = LimPackAlertFrame::Instance();
    auto* night = DefensiveBattleReportFrame::Instance();
    const std::pair<const char*, std::function<void()>> results[] = {
        {"a night",
         [&] {
             night->Show(night->Won, {{NightExperience, 100}, {NightCoins, 100}});
         }},
        {"a sweep of nights",
         [this] {
             DefensiveBattleFrame::Instance()->requestClean(1);
             receive(MSG_RESP_INSTANCE_CLEAN{.battle = 1});
         }},
        {"a sweep of the road",
         [this] {
             SweepDungen(1);
             receive(MSG_RESP_ECTYPE_CLEAN{.dungeon = 1});
         }},
    };
    for (uint16_t id = Pack; const auto& [name, show] : results) {
        receive(announcement(id++));
        show();
        BaseFrame* report = night;
        if (!night->IsShow()) report = BattleReportFrame::Instance();
        EXPECT_TRUE(report->IsShow()) << name;
        report->Close();
        playerNotices->CheckNotify();
        EXPECT_FALSE(popUp->IsShow()) << name;
        playerNotices->CheckNotify();
        EXPECT_TRUE(popUp->IsShow()) << name;
        popUp->Close();
    }
}

TEST_F(LimitedPackTest, each_pack_expires_at_its_own_time) {
    const size_t others = limitedPacks->packs().size();  // the packs of the sample server
    receive(announcement(Pack, 10 + Reserve));
    receive(announcement(Another, 20 + Reserve));
    receive(announcement(Pack, 30 + Reserve));  // replaces the first announcement
    EXPECT_EQ(limitedPacks->packs().size(), others + 2);
    limitedPacks->_UpdateLimPackTime(21);
    EXPECT_TRUE(limitedPacks->LimPackIsTimeOut(Another));
    ASSERT_FALSE(limitedPacks->LimPackIsTimeOut(Pack));
    EXPECT_NEAR(limitedPacks->timeLeft(), 30 - 21, 1);
    EXPECT_EQ(limitedPacks->packs().size(), others + 1);
    LimPackFrame::Instance()->Show();
    constexpr float manyDays = 1e6f;
    limitedPacks->_UpdateLimPackTime(manyDays);
    EXPECT_FALSE(limitedPacks->isActive());
    EXPECT_FALSE(LimPackFrame::Instance()->IsShow());
}

// If the player cancels a purchase, the store sends no message. So the button can be tapped again after three
// seconds.
TEST_F(LimitedPackTest, a_pack_can_be_bought_after_a_cancelled_purchase) {
    auto m = announcement(Pack);
    m.gift.options[0].mode = TriggerGiftSubInfo::ForMoney;
    m.gift.options[0].currency = CurrencyUSD;
    m.gift.options[0].product = 4711;
    receive(m);
    auto* screen = LimPackAlertFrame::Instance();
    screen->Show();
    auto* button = control<D_Control>(screen, "CanvasMain.CanvasContent.FirstCanvas.Btn");
    tap(button);
    EXPECT_FALSE(button->IsTouchEnable());
    seconds(4);
    EXPECT_TRUE(button->IsTouchEnable());
    receive(MSG_RESP_TRIGGERGIFT_BUY{.gift = Pack, .option = 1, .result = MSG_RESP_TRIGGERGIFT_BUY::Sold});
    seconds(4);
    EXPECT_FALSE(button->IsTouchEnable());
}

TEST_F(LimitedPackTest, a_pack_for_sparks_needs_a_confirmation_and_is_paid_once) {
    auto* screen = LimPackFrame::Instance();
    screen->Show();
    const TriggerGiftInfo pack = limitedPacks->packs()[0];
    const TriggerGiftSubInfo& option = pack.options[0];
    const int left = player->GetCredit() - option.credits;
    auto* options = control<D_ListBox>(screen, "CanvasMain.CanvasContent.FirstCanvas.TaskListBox");
    tap(options->Data(0)->GetControl("ItemCanvas.Btn_1"));
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::BuyLimitedPack), 0);
    payNow();
    ASSERT_TRUE(until([] { return limitedPacks->packs()[0].options[0].bought; }));
    EXPECT_EQ(player->GetCredit(), left);
    RequestTriggerGiftBuy(pack.id, option.index);
    frame(30);  // the server refuses the request
    EXPECT_EQ(player->GetCredit(), left);
}
