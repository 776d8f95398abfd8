// What members and their guild can buy in the domain: goods of the shop, and buffs.
#include <cstring>
#include <string>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/GuildDomain/GuildShop.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Purse.h"
#include "tests/UI/GuildDomainTest.h"

namespace {

struct GuildDomainShopTest : GuildDomainTest {
    void choose(int good) {
        constexpr int perShelf = 4;
        auto* shelves = control<D_ListBox>(shop, "ListBoxItem");
        for (int i = 0; i < shelves->Count() * perShelf; ++i) {
            const std::string cell = "CanvasItem_" + std::to_string(i % perShelf + 1);
            D_Control* ware = shelves->Data(i / perShelf)->Find(cell);
            if (ware->getTag() == good) tap(ware);
        }
    }

    ConsortiaShopFrame* shop = ConsortiaShopFrame::Instance();
};

TEST_F(GuildDomainShopTest, the_shop_sells_only_what_fits_into_the_bag_up_to_a_daily_limit) {
    constexpr uint16_t itsGood = 12;  // id of the good that sells `Hourglass60`
    constexpr int dailyLimit = 3, room = 100;
    sample::Account& me = server.account();
    const auto has = [this](int count) {
        return until([=] { return CItemMgr::Instance()->GetItemNumByID(Hourglass60) == count; });
    };
    go();
    sample::earn(me, sample::GuildWealth, 1'000);
    sample::put(me, Hourglass60, 20'000);  // more than fit into the bag
    const int stack = sample::countOf(me, Hourglass60);
    ASSERT_TRUE(has(stack));
    shop->Show();
    choose(itsGood);
    const auto buysAll = [&] {
        tap(shop, "InfoCanvas.SellCanvas");
        if (!shop->get("CanvasPop")->isVisible()) return false;
        tap(shop, "CanvasPop.CanvasCount.tomaxBtn");
        tap(shop, "CanvasPop.ComfirmBtn");
        return true;
    };
    EXPECT_FALSE(buysAll());
    sample::take(me, Hourglass60, room);
    ASSERT_TRUE(has(stack - room));
    EXPECT_TRUE(buysAll());
    EXPECT_TRUE(has(stack - room + dailyLimit));
    EXPECT_TRUE(until([=, this] { return textOf(shop, "InfoCanvas.LimitBuyLabel") == "3/3"; }));
    EXPECT_FALSE(buysAll());
    shop->Close();
    comeHome();
}

TEST_F(GuildDomainShopTest, the_shop_shows_where_a_ware_is_used_and_what_is_missing) {
    constexpr int crest = 32;
    go();
    shop->Show();
    const auto note = [&] { return textOf(shop, "InfoCanvas.LimitLabel2"); };
    const auto missing = [&] { return textOf(shop, "InfoCanvas.MissingLabel"); };
    EXPECT_EQ(note(), "");  // the first ware, a keepsake, needs no note
    EXPECT_EQ(missing(), "");
    choose(crest);
    EXPECT_EQ(note(), "Heirloom Smithy");
    EXPECT_EQ(missing(), "Needs a club shop of level 3.");
    shop->Close();
    comeHome();
}

TEST_F(GuildDomainTest, a_new_count_of_purchases_replaces_the_old_one) {
    constexpr uint16_t good = 7;
    MSG_RESP_GUILD_SHOP_DB m{};
    m.count = 1;
    for (uint16_t times : {3, 4}) {
        m.goods[0] = {.good = good, .times = times};
        receive(m);
    }
    EXPECT_EQ(playerGuildPurchases->GetGuildShopItemBuyNum(good), 4);
}

// --- Buffs. They run for some time, in seconds.

constexpr int32_t SomeTime = 600;

TEST_F(GuildDomainTest, only_two_buffs_can_be_active) {
    constexpr int32_t oneBuff = 1, another = 6;
    constexpr int thirdRow = 2;
    MSG_RESP_DOMAIN_BUFFERINFO m{};
    m.buffs[0] = {.id = oneBuff, .seconds = SomeTime};
    m.buffs[1] = {.id = another, .seconds = SomeTime};
    m.count = 2;
    go();
    player->SetConsortiaWealth(10'000);
    // Returns whether the buff at this place shows how long it still works.
    const auto isActive = [](const std::string& place) {
        auto* time = control<D_Label>(CD_MainFrame::Instance(), "MagicCanvs." + place + ".TimeLabel");
        return time->GetText().find(':') != std::string::npos;
    };
    EXPECT_FALSE(isActive("MagicCanvs1") || isActive("MagicCanvs2"));
    receive(m);
    EXPECT_TRUE(until([&] { return isActive("MagicCanvs1") && isActive("MagicCanvs2"); }));
    ConsortiaResearchFrame::Instance()->Show();
    frame(WindowOpens);
    const int asked = server.count(Requests::LendBuff);
    tap(control<D_ListBox>(ConsortiaResearchFrame::Instance(), "CanvasMain.ListBoxMagicInfo")
            ->Data(thirdRow)
            ->Find("CanvasItem"));
    frame(WindowOpens);
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::LendBuff), asked);
    ConsortiaResearchFrame::Instance()->Close();
}

TEST_F(GuildDomainTest, a_bought_buff_is_still_active_after_a_new_login) {
    constexpr int32_t buff = 1;
    const auto isActive = [=] { return playerDomain->GetDomainBuffSurplusTime(buff).has_value(); };
    sample::earn(server.account(), sample::GuildWealth, 10'000);
    RequestDomainBuyBuffer(buff, BuyDomainBuff);
    ASSERT_TRUE(until(isActive));
    server.mayResume = false;
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    pressOk();
    ASSERT_TRUE(until([this] { return game->GetState() != StateMainCity; }));
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(isActive());
}

TEST_F(GuildDomainTest, an_upgraded_buff_keeps_its_remaining_time) {
    const T_BuffInfo *low = guildTables().GetBuffInfo(1), *high = guildTables().GetBuffInfo(2);
    ASSERT_TRUE(low && high && low->GroupID == high->GroupID);
    MSG_RESP_DOMAIN_BUFFERINFO m{};
    m.buffs[0] = {.id = low->ID, .seconds = SomeTime};
    m.count = 1;
    receive(m);
    playerDomain->_upgradeDomainBuff(high->ID);
    EXPECT_FALSE(playerDomain->GetDomainBuffSurplusTime(low->ID));
    EXPECT_NEAR(playerDomain->GetDomainBuffSurplusTime(high->ID).value_or(0), SomeTime, 1);
}

TEST_F(GuildDomainTest, a_full_list_of_buffs_stays_as_it_is) {
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.buffCount = uint8_t(std::size(guild.buffs)); });
    const MSG_RESP_CONSORTIAMYSELF before = Guild::record();
    playerDomain->_upgradeDomainBuff(1);
    EXPECT_EQ(std::memcmp(&before, &Guild::record(), sizeof before), 0);
}

}  // namespace
