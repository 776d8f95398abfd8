// What an item is, or what lies in a gift: shown wherever its picture is tapped.
#pragma once

#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_ListBox;

enum E_ItemInfoPopFrame {
    ItemInfoOwned = 1,
    ItemInfoGift = 2,  // its contents, if it may be looked into
};

class ItemInfoPopFrame : public BaseFrame {
public:
    ItemInfoPopFrame();
    static ItemInfoPopFrame* Instance() { return single<ItemInfoPopFrame>(); }
    // The number stands beside the picture, from 1 on.
    void Show(int kind, uint16_t item, int number, const std::vector<int32_t>& values);
    void Show(const std::vector<Reward>& rewards);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void showItem(uint16_t item, int number);
    void showList(const std::vector<Reward>& rewards);
    void _awayClick(D_Control*) { Close(); }
    void _viewClick(D_Control*);

    D_Canvas *m_info = nullptr, *m_contents = nullptr;
    D_ListBox* m_list = nullptr;
    uint16_t m_item = 0;
};
