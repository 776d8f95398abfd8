// Describes an item, with its price if it is for sale, or lists rewards. Usually opens by a tap on a picture
// of the item.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/UpperPart.h"

class D_ListBox;
struct T_Gift;

enum E_ItemInfoPopFrame {
    ItemInfoOwned = 1,      // the item, and how many the player has
    ItemInfoGift = 2,       // the contents of a gift, if players may see them
    ItemInfoPropsShop = 3,  // an item that is for sale, with a button that buys it
};

// Where an item is for sale.
struct ItemInfoOffer {
    int shop = 0;  // `PropsShop` or `Best3Shop` (ItemShops.h)
    int slot = 0;  // the `index` of its `ShopItem`
};

// The text above a list.
enum ItemInfoTip : uint32_t {
    ItemInfoContents = 34787,  // the player gets all items of the list
    ItemInfoOneOf = 34936,     // the player gets one item of the list
    ItemInfoOfDay = 34821,     // rewards for a day of the first week
};

class ItemInfoPopFrame : public BaseFrame {
public:
    ItemInfoPopFrame();
    static ItemInfoPopFrame* Instance();

    // `number` is shown beside the picture if it is at least 1. Only `ItemInfoPropsShop` needs an `offer`.
    void Show(E_ItemInfoPopFrame kind, uint16_t item, int number = 0, ItemInfoOffer offer = {});
    void Show(const std::vector<Goods>& rewards, ItemInfoTip tip = ItemInfoContents);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void showItem(uint16_t item, int number);
    void showContents(const T_Gift& gift);
    void showList(const std::vector<Goods>& rewards, ItemInfoTip tip);
    void showOffer(uint16_t item, ItemInfoOffer offer);
    void fit();  // adapts the window's height to its contents

    D_ListBox* m_list = nullptr;
    UpperPart m_title, m_about;
    uint16_t m_item = 0;
    std::function<void()> m_buy;  // what the button with the price does
};
