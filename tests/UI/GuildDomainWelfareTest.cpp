// What members get in the guild's domain: chests, gifts of other members, and a salary.
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/GuildDomainTest.h"

namespace {

constexpr int32_t AnHour = 3'600;

MSG_RESP_DOMAIN_REDPACKET listWithGift(bool isTaken) {
    MSG_RESP_DOMAIN_REDPACKET list{.count = 1};
    list.packets[0] = {.seconds = AnHour, .id = 1, .gift = 1, .shares = 3, .sender = "Pim", .taken = isTaken};
    return list;
}

TEST_F(GuildDomainTest, chests_and_gifts_count_as_news_until_they_are_taken) {
    auto* welfare = ConsortiaWelfareHouseFrame::Instance();
    const auto lookIn = [&] {
        const int answered = server.count(Requests::AskForClubChests);
        welfare->Show();
        ASSERT_TRUE(until([&] { return server.count(Requests::AskForClubChests) > answered; }));
        frame(10);
    };
    MSG_RESP_DOMAIN_BROADCAST came{};
    came.kind = came.ChestCame;
    came.chest = {.seconds = AnHour, .id = 1, .kind = 1};
    receive(came);
    EXPECT_TRUE(playerDomain->hasNews());
    lookIn();
    MSG_RESP_DOMAIN_GUILDCHEST waiting{};
    waiting.chests[waiting.count++] = came.chest;
    receive(waiting);
    welfare->Close();
    EXPECT_TRUE(playerDomain->hasNews());
    // Gifts that the player hasn't taken count as news, too.
    for (const bool giftWaits : {true, false}) {
        lookIn();
        MSG_RESP_DOMAIN_REDPACKET gifts = listWithGift(!giftWaits);
        gifts.last = 1;
        receive(gifts);
        EXPECT_EQ(control<D_Control>(welfare, "CanvasTab_2.ImgRoundStone")->isVisible(), giftWaits);
        welfare->Close();
        EXPECT_EQ(playerDomain->hasNews(), giftWaits);
    }
    // The answer about a taken chest arrives after the player has closed the window.
    receive(came);
    lookIn();
    receive(waiting);
    welfare->Close();
    EXPECT_TRUE(playerDomain->hasNews());
    MSG_RESP_DOMAIN_GAINWELFARE taken{};
    taken.kind = WelfareChests;
    receive(taken);
    EXPECT_FALSE(playerDomain->hasNews());
}

TEST_F(GuildDomainTest, a_new_member_learns_in_his_town_that_his_salary_waits) {
    EXPECT_TRUE(until([] { return playerDomain->salaryWaits(); }));
}

TEST_F(GuildDomainTest, the_salary_button_works_again_after_a_lost_answer) {
    auto* welfare = ConsortiaWelfareHouseFrame::Instance();
    welfare->ShowType(WelfareTabRedPackets);
    frame(20);
    // Receives an incomplete list of gifts. After a refresh, the next message replaces it.
    MSG_RESP_DOMAIN_REDPACKET page = listWithGift(false);
    receive(page);
    welfare->Refresh();
    page.last = 1;
    receive(page);
    EXPECT_EQ(control<D_ListBox>(welfare, "CanvsSnatch.GiftListBox")->Count(), 1);

    server.answer(Requests::TakeSalary, [](const SampleServer::Request&) {});
    MSG_RESP_GUILD_SALARY_INFO pay{};
    pay.open = 1;
    pay.amount = 5;
    welfare->ShowType(WelfareTabSalary);
    frame(10);
    receive(pay);
    tap(welfare, "CanvsSalary.GetSalaryCanvs");
    const auto* button = control<D_Control>(welfare, "CanvsSalary.GetSalaryCanvs");
    EXPECT_FALSE(button->IsTouchEnable());
    receive(pay);
    EXPECT_TRUE(button->IsTouchEnable());
    welfare->Close();
}

TEST_F(GuildDomainTest, a_taken_salary_is_no_news_even_if_the_window_was_closed_early) {
    auto* welfare = ConsortiaWelfareHouseFrame::Instance();
    welfare->ShowType(WelfareTabSalary);
    ASSERT_TRUE(until([] { return playerDomain->salaryWaits(); }));
    frame(10);
    tap(welfare, "CanvsSalary.GetSalaryCanvs");
    welfare->Close();
    EXPECT_TRUE(until([] { return !playerDomain->salaryWaits(); }));
}

TEST_F(GuildDomainTest, a_gift_can_be_taken_only_once) {
    RequestConsortiaCheckIn();  // the first members who check in each day leave a gift
    ASSERT_TRUE(until([] { return playerGuild->checkedIn(); }));
    auto* welfare = ConsortiaWelfareHouseFrame::Instance();
    welfare->ShowType(WelfareTabRedPackets);
    auto* gifts = control<D_ListBox>(welfare, "CanvsSnatch.GiftListBox");
    ASSERT_TRUE(until([&] { return gifts->Count() > 0; }));
    const int sparks = player->GetCredit(), asked = server.count(Requests::TakeFromChestHouse);
    tap(gifts->Data(0)->Find("ItemCanvs.SnatchCanvs"));
    EXPECT_TRUE(until([&] { return player->GetCredit() > sparks; }));
    frame(5);
    tap(gifts->Data(0)->Find("ItemCanvs.SnatchCanvs"));
    frame(5);
    EXPECT_EQ(server.count(Requests::TakeFromChestHouse), asked + 1);
    welfare->Close();
}

TEST_F(GuildDomainTest, gifts_with_ids_above_255_can_be_taken) {
    const int asked = server.count(Requests::TakeFromChestHouse);
    constexpr uint16_t gift = 300;
    RequestDomainGainWelfare(gift, WelfareRedPacket);
    ASSERT_TRUE(until([=, this] { return server.count(Requests::TakeFromChestHouse) > asked; }));
    EXPECT_EQ(server.last<DomainChoice>(Requests::TakeFromChestHouse).target, gift);
}

TEST_F(GuildDomainTest, the_list_of_who_took_a_gift_is_not_shown_for_another_gift) {
    constexpr int oneGift = 1, anotherGift = 2;
    auto* takers = ConsortiaWelfareRedRecordFrame::Instance();
    const auto list = [=] { return control<D_ListBox>(takers, "RedRecordListBox"); };
    server.answer(Requests::AskForTakers, [](const auto&) {});
    const auto answer = [this](uint8_t count) {
        MSG_RESP_DOMAIN_REDPACKET_RECORD m{};
        m.count = count;
        receive(m);
        frame(3);
    };
    takers->Show(nullptr, oneGift);
    takers->Close();
    takers->Show(nullptr, anotherGift);
    answer(3);
    EXPECT_EQ(list()->Count(), 0);
    answer(1);
    EXPECT_EQ(list()->Count(), 1);
    takers->Close();
}

}  // namespace
