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
        ladder->Show();
    }
    ~NobilityTest() override {
        basket->Close(false);
        ladder->Close(false);
    }
    // Returns the first rank from `rank` on that has a basket.
    int basketFrom(int rank) {
        while (!Player_Power::Instance()->GetNobilityGift(rank)) ++rank;
        return rank;
    }

    NobilityFrame* ladder = NobilityFrame::Instance();
    NobilityInfoPopFrame* basket = NobilityInfoPopFrame::Instance();
};

}  // namespace

TEST_F(NobilityTest, the_daily_box_can_be_opened_once) {
    EXPECT_EQ(control<D_ListBox>(ladder, "CanvsMain.NobilityListBox")->Count(),
              int(itemTables().nobility().size()));
    EXPECT_TRUE(isHidden(ladder, "CanvsMain.ImgGetBox"));
    const int32_t sparks = player->GetCredit();
    tap(ladder, "CanvsMain.ImgBox");
    tap(ladder, "CanvsMain.ImgBox");
    EXPECT_TRUE(until([&] { return player->GetCredit() > sparks; }));
    EXPECT_EQ(server.count(Requests::OpenNobilityBox), 1);
    EXPECT_TRUE(until([&] { return isShown(ladder, "CanvsMain.ImgGetBox"); }));
}

TEST_F(NobilityTest, a_basket_can_be_bought_once_and_needs_its_rank) {
    const int rank = basketFrom(1);
    const uint32_t power = player->GetBattlePower();
    player->SetBattlePower(0);
    basket->ShowGift(rank);
    tap(basket, "CanvasGift.ComfirmBtn");
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());

    player->SetBattlePower(power);
    const int32_t sparks = player->GetCredit(),
                  price = Player_Power::Instance()->GetNobilityGift(rank)->Price;
    player->SetCredit(price - 1);
    basket->ShowGift(rank);
    tap(basket, "CanvasGift.ComfirmBtn");
    EXPECT_NE(alert(), 0);
    AlertFrame::Instance()->Close();

    player->SetCredit(sparks);
    frame(30);
    tap(basket, "CanvasGift.ComfirmBtn");
    payNow();
    EXPECT_TRUE(until([&] { return Player_Power::Instance()->IsNobilityGiftPurchased(rank); }));
    EXPECT_EQ(player->GetCredit(), sparks - price);
    EXPECT_FALSE(Player_Power::Instance()->IsNobilityGiftPurchased(rank + 1));
    D_Canvas* row = control<D_ListBox>(ladder, "CanvsMain.NobilityListBox")->Data(rank);
    EXPECT_TRUE(row->Find("GiftCanvas.Check")->IsVisibleEx());
    basket->ShowGift(rank);
    EXPECT_TRUE(isHidden(basket, "CanvasGift.ComfirmBtn"));
}
