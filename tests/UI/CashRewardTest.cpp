// Rewards for actions outside of the game, such as reading the news. Each is paid once.
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Achievements.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"

namespace {

using Kind = CashRewards::Task;
using enum CashRewards::Task;

struct CashRewardTest : GameTest {
    CashRewardTest() {
        enterMainCity();
        Screens::show("CashRewardFrame", {.tab = TaskListTab});
    }
    ~CashRewardTest() override { Screens::close("CashRewardFrame", false); }

    // Returns the row of a reward, by its kind or by the id of its text. Null if the reward isn't listed.
    D_Canvas* row(Kind kind) { return row(uint32_t(homeTables().GetCashRewardInfo(uint8_t(kind))->NameID)); }
    D_Canvas* row(uint32_t text) {
        const std::string name = GetTextInfo(text);
        auto* list = control<D_ListBox>(CashRewardFrame::Instance(), "CanvasMain_1.CashRewardListBox");
        for (int i = 0; i < list->Count(); ++i) {
            auto* item = list->Data(i)->Find<D_Canvas>("ItemCanvas");
            if (item->Find<D_Label>("LabelComment")->GetText() != name) continue;
            list->AdjustViewAtIndex(i);
            return item;
        }
        return nullptr;
    }
    std::string buttonText(Kind kind) { return row(kind)->Find<D_Label>("RewardCanvs.Label")->GetText(); }
    void press(Kind kind) { tap(row(kind)->Find("RewardCanvs")); }
    static auto status(Kind kind) { return cashRewards->GetRewardStatus(kind); }
    // Bits for a reward in the server's message: whether it is reached, and whether it was taken.
    static constexpr int32_t doneBit(Kind kind) { return 1 << kind; }
    static constexpr int32_t takenBit(Kind kind) { return 1 << (kind + CashRewards::MaskTasks); }
};

}  // namespace

TEST_F(CashRewardTest, reading_the_news_is_rewarded_once) {
    ASSERT_TRUE(row(ReadNews));
    press(ReadNews);
    ASSERT_TRUE(until([] { return status(ReadNews) == CashRewards::Done; }));
    EXPECT_EQ(buttonText(ReadNews), GetTextInfo(Texts::Take));
    constexpr int reward = 5;
    const int sparks = player->GetCredit();
    press(ReadNews);
    ASSERT_TRUE(until([] { return status(ReadNews) == CashRewards::Taken; }));
    EXPECT_FALSE(row(ReadNews));
    EXPECT_TRUE(until([&] { return player->GetCredit() == sparks + reward; }));
    // The list reuses its rows. Only tasks that pay more for a limited time may show a time.
    Screens::close("CashRewardFrame", false);
    Screens::show("CashRewardFrame", {.tab = TaskListTab});
    for (Kind kind : {SeeEvents, InviteFriends})
        EXPECT_EQ(row(kind)->Find<D_Label>("TimeLabel")->GetText(), "") << kind;
}

TEST_F(CashRewardTest, inviting_friends_stays_listed_after_its_reward_was_taken) {
    receive(sample::answer(1906, doneBit(OfferWall) | takenBit(OfferWall) | takenBit(InviteFriends)));
    EXPECT_EQ(status(OfferWall), CashRewards::Taken) << "though it is done, too";
    ASSERT_TRUE(row(InviteFriends));
    constexpr uint32_t inviteAgain = 34149;
    EXPECT_EQ(buttonText(InviteFriends), GetTextInfo(inviteAgain));
}

TEST_F(CashRewardTest, inviting_old_friends_is_rewarded_only_while_the_servers_offer_it) {
    ASSERT_TRUE(until([] { return cashRewards->invitation().has_value(); }));
    ASSERT_TRUE(row(BringBackFriends));
    press(BringBackFriends);
    EXPECT_EQ(status(BringBackFriends), CashRewards::Open);
    javaEvents().friendsInvited();
    EXPECT_TRUE(until([] { return status(BringBackFriends) == CashRewards::Done; }));
    cashRewards->setInvitation({});
    EXPECT_FALSE(row(BringBackFriends));
}

TEST_F(CashRewardTest, linking_the_account_begins_in_the_settings) {
    ASSERT_TRUE(row(LinkAccount));
    press(LinkAccount);
    EXPECT_TRUE(isShown(Screens::get("SettingFrame"), "AccountBindCanvas.ItemCanvas3"));
    Screens::close("SettingFrame", false);
}

TEST_F(CashRewardTest, a_completed_task_is_reported_once) {
    const int told = server.count(Requests::TakeCashReward);
    cashRewards->tellDone(ReadNews);
    cashRewards->tellDone(ReadNews);
    frame(20);
    EXPECT_EQ(server.count(Requests::TakeCashReward), told + 1);
}

TEST_F(CashRewardTest, the_reward_of_the_welcome_task_can_be_taken_on_this_page) {
    using sample::AchievementIds::Welcome;
    constexpr uint32_t timeLeft = 40081;  // id of a text
    constexpr int raids = 3, reward = 5;  // what the achievement needs and pays
    const auto text = uint32_t(taskTables().GetTaskLevelInfo(Welcome, 1)->TextId);
    ASSERT_TRUE(row(text));
    EXPECT_TRUE(row(text)->Find<D_Label>("TimeLabel")->GetText().starts_with(GetTextInfo(timeLeft)));
    tap(row(text)->Find("Reward"));
    EXPECT_TRUE(ItemInfoPopFrame::Instance()->IsShow());
    ItemInfoPopFrame::Instance()->Close();
    sample::did(*server.world.find(player->GetUserId()), sample::Deed::Raid, raids);
    ASSERT_TRUE(until([] { return playerAchievements->GetAchievementTask(Welcome)->isClaimable(); }));
    const int sparks = player->GetCredit();
    tap(row(text)->Find("RewardCanvs"));
    EXPECT_TRUE(until([&] { return player->GetCredit() == sparks + reward; }));
    EXPECT_TRUE(until([&] { return !row(text); }));
}
