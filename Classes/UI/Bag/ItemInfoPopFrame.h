// What an item is, with its price where it is for sale; or what lies in a gift. Shown wherever its picture is
// tapped.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/UpperPart.h"

class D_ListBox;
struct T_Gift;

enum E_ItemInfoPopFrame {
    ItemInfoOwned = 1,
    ItemInfoGift = 2,       // its contents, if it may be looked into
    ItemInfoPropsShop = 3,  // values: shop, slot
};

// How to read a list.
enum ItemInfoTip : uint32_t {
    ItemInfoContents = 34787,  // all of it is there
    ItemInfoOneOf = 34936,
    ItemInfoOfDay = 34821,
};

class ItemInfoPopFrame : public BaseFrame {
public:
    ItemInfoPopFrame();
    static ItemInfoPopFrame* Instance() { return single<ItemInfoPopFrame>(); }

    // The number stands beside the picture, from 1 on.
    void Show(int kind, uint16_t item, int number, const std::vector<int32_t>& values);
    // With a button that sells it for that much. It closes first, and buys when the player has enough.
    void ShowForSale(uint16_t item, int number, const Goods& price, std::function<void()> buy);
    void Show(const std::vector<Goods>& rewards, ItemInfoTip tip = ItemInfoContents);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void showItem(uint16_t item, int number);
    void showContents(const T_Gift& gift);
    void showList(const std::vector<Goods>& rewards, ItemInfoTip tip);
    void sellGood(uint16_t item, int shop, int slot);
    void fit();

    D_ListBox* m_list = nullptr;
    UpperPart m_title, m_about;
    uint16_t m_item = 0;
    std::function<void()> m_buy;
};
