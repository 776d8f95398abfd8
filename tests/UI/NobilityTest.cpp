// Ranks by battle power: the daily box, and the basket that some ranks can buy.
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Nobility/NobilityFrame.h"
#include "Classes/UI/Nobility/NobilityInfoPopFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

struct NobilityTest : GameTest {
    NobilityTest() {
        enterMainCity();
        ranks->Show();
    }
    ~NobilityTest() override {
        basket->Close(false);
        ranks->Close(false);
    }
    // Ranks count from 0, and all players have the first one.
    int firstRankWithBasket() {
        int rank = 1;
        while (!Player_Power::Instance()->GetNobilityGift(rank)) ++rank;
        return rank;
    }
    // Opens the basket of a rank, and taps the button with its price.
    void buyBasketOf(int rank) {
        basket->ShowGift(rank);
        seconds(1);  // a pause, since a price ignores quick taps
        tap(basket, "CanvasGift.ComfirmBtn");
    }

    NobilityFrame* ranks = NobilityFrame::Instance();
    NobilityInfoPopFrame* basket = NobilityInfoPopFrame::Instance();
};

}  // namespace

TEST_F(NobilityTest, the_daily_box_can_be_opened_once) {
    EXPECT_EQ(control<D_ListBox>(ranks, "CanvsMain.NobilityListBox")->Count(),
              int(itemTables().nobility().size()));
    EXPECT_TRUE(isHidden(ranks, "CanvsMain.ImgGetBox"));
    const int32_t sparks = player->GetCredit();
    tap(ranks, "CanvsMain.ImgBox");
    tap(ranks, "CanvsMain.ImgBox");
    EXPECT_TRUE(until([&] { return player->GetCredit() > sparks; }));
    EXPECT_EQ(server.count(Requests::OpenNobilityBox), 1);
    EXPECT_TRUE(until([&] { return isShown(ranks, "CanvsMain.ImgGetBox"); }));
}

TEST_F(NobilityTest, a_basket_needs_its_rank) {
    player->SetBattlePower(0);
    buyBasketOf(firstRankWithBasket());
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());  // the message names the battle power that is needed
}

TEST_F(NobilityTest, a_basket_can_be_bought_once_with_enough_sparks) {
    const Player_Power& power = *Player_Power::Instance();
    const int rank = firstRankWithBasket();
    const int32_t sparks = player->GetCredit(), price = power.GetNobilityGift(rank)->Price;
    player->SetCredit(price - 1);
    buyBasketOf(rank);
    EXPECT_EQ(alert(), AlertNoSparks);
    AlertFrame::Instance()->Close();

    player->SetCredit(sparks);
    buyBasketOf(rank);
    payNow();
    EXPECT_TRUE(until([&] { return power.IsNobilityGiftPurchased(rank); }));
    EXPECT_EQ(player->GetCredit(), sparks - price);
    EXPECT_FALSE(power.IsNobilityGiftPurchased(rank + 1));
    D_Canvas* row = control<D_ListBox>(ranks, "CanvsMain.NobilityListBox")->Data(rank);
    EXPECT_TRUE(row->Find("GiftCanvas.Check")->IsVisibleEx());
    basket->ShowGift(rank);
    EXPECT_TRUE(isHidden(basket, "CanvasGift.ComfirmBtn"));
}
