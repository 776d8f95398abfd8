// The slots of bag, shops and rewards.
#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_CustomCache.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "tests/support/ScreenTest.h"

using namespace engine;

namespace {

class ItemSlotTest : public ScreenTest {
protected:
    ItemSlotTest() : m_frame(D_UI::Instance()->CreateFrame("Slots", 1024, 768)) {
        constexpr int itemTable = 30;
        TableRegistry& tables = *StaticDB::Instance();
        tables.load(itemTable);
        CItemMgr::Instance()->setCount({Hourglass15, 10});
        m_frame->SetVisible(true);
    }

    // Creates a slot as layouts do, from its own file and with its own class.
    template <class T>
    T* slot(const std::string& file) {
        constexpr int width = 120, height = 156;
        auto layout = std::unique_ptr<D_Frame>(D_Frame::createWithFile("ui/" + file));
        auto* slot =
            dynamic_cast<T*>(D_CustomCache::Instance()->GetCustom(file, layout.get(), width, height));
        EXPECT_TRUE(slot) << file;
        m_frame->Append(slot, file);
        return slot;
    }
    // Returns the names of the visible controls, each followed by a space.
    static std::string shown(D_Canvas* slot) {
        std::string names;
        for (D_Control* control : slot->controls())
            if (control->isVisible()) names += control->GetName() + " ";
        return names;
    }

    std::unique_ptr<D_Frame> m_frame;
};

}  // namespace

TEST_F(ItemSlotTest, a_bag_slot_shows_the_parts_that_its_flags_name) {
    auto* item = slot<D_ItemCanvas>("ItemCanvas.xml");
    item->SetItem(Hourglass15);
    EXPECT_EQ(shown(item), "Quality ImgIcon LabelBk LabelNum ");
    EXPECT_EQ(item->Find<D_Label>("LabelNum")->GetText(), "10");
    EXPECT_EQ(item->Find<D_Image>("Quality")->GetImage().name, "ui/res/bag/blue_quality.png");
    item->SetItem(Hourglass15, D_ItemCanvas::Icon);
    EXPECT_EQ(shown(item), "ImgIcon ");
    constexpr uint16_t unknownItem = 9998;
    item->SetItem(unknownItem);
    EXPECT_EQ(shown(item), "ImgIcon ");
    constexpr uint16_t noItem = 0;
    item->SetItem(noItem);
    EXPECT_EQ(shown(item), "");
}

TEST_F(ItemSlotTest, a_grey_slot_gets_its_colours_back_with_the_next_item) {
    auto* item = slot<D_ItemCanvas>("ItemCanvas.xml");
    item->SetGray(true);  // an empty slot has nothing to colour

    uint16_t inscription = 1;
    while (!gearTables().GetConsumeItemInfo(inscription)) ++inscription;
    item->SetItem(inscription);
    item->SetGray(true);
    EXPECT_TRUE(item->Find<D_Image>("LvlImg")->IsGray());
    item->SetItem(inscription);
    EXPECT_FALSE(item->Find<D_Image>("LvlImg")->IsGray());
}

TEST_F(ItemSlotTest, a_price_that_is_too_high_is_red) {
    playerItemShops->RespShopItemInfo({.count = 1, .goods = {{.id = Hourglass15}}});
    auto* good = slot<D_ShopItemCanvas>("ShopItemCanvas.xml");
    auto* price = good->Find<D_Label>("LabelNum");

    GetMainPlayer()->SetMeritWealth(49);
    good->SetItemIndex(PropsShop, 0);
    EXPECT_EQ(price->GetText(), "50");
    EXPECT_EQ(price->GetColor(), Red);
    GetMainPlayer()->SetMeritWealth(50);
    good->SetItemIndex(PropsShop, 0);
    EXPECT_NE(price->GetColor(), Red);
    EXPECT_TRUE(good->GetControl("ImgCoin")->IsVisibleEx());
}

TEST_F(ItemSlotTest, an_item_that_is_sold_out_is_grey_and_has_no_price) {
    playerItemShops->RespShopItemInfo({.count = 1, .goods = {{.id = Hourglass15, .bought = 1}}});
    auto* good = slot<D_ShopItemCanvas>("ShopItemCanvas.xml");
    good->SetItemIndex(PropsShop, 0);
    constexpr uint32_t textSold = 42076;
    EXPECT_EQ(good->Find<D_Label>("LabelNum")->GetText(), GetTextInfo(textSold));
    EXPECT_FALSE(good->GetControl("ImgCoin")->isVisible());
    EXPECT_TRUE(good->Find<D_Image>("ImgIcon")->IsGray());

    constexpr int beforeFirst = -1, afterLast = 1;
    for (int index : {beforeFirst, afterLast}) {
        good->SetItemIndex(PropsShop, index);
        EXPECT_EQ(shown(good), "") << "nothing is for sale there";
    }
}

TEST_F(ItemSlotTest, the_slot_of_a_reward_shows_no_count) {
    auto* reward = slot<D_RewardItemCanvas>("RewardItemCanvas.xml");
    reward->SetItem(Hourglass15);
    EXPECT_EQ(shown(reward->Find<D_Canvas>("ItemCanvs")), "Quality ImgIcon ");
}
