// The player's bag: all items or one kind, what an item is good for, and what can be done with it.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/UI/Bag/AmountPop.h"
#include "Classes/UI/Base/FormBase.h"

class D_ItemCanvas;
class D_ListBox;
struct T_ItemInfo;

// The tabs, from `BagThings` on in the order of the items' logic types. `BagNever`: the bag wasn't open yet.
enum E_BagFrameTab { BagNever = -2, BagAll = -1, BagThings = 1, BagParcels, BagInscriptions, BagKeepsakes };

class BagFrame : public FormBase {
public:
    BagFrame() : FormBase("Bag.xml") {}
    static BagFrame* Instance() { return single<BagFrame>(); }

    void Show() override { newShow(); }
    void ShowFrame() override;
    void goShow();  // opens the tab with all items
    void ShowFor(const ScreenTarget&) override { goShow(); }
    void newShow();          // opens as the player left it, with the current items
    void UpdateGrid();       // shows how many cells are used
    void RespAddItemGrid();  // the player has got more cells

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // `sort` is a subgroup of the tab's items; tab * 1000: all items of the tab.
    void changeTab(int tab, int sort);
    void updateTab();
    void list();
    std::vector<ItemInfo> calcOneTypeItem(int tab, int sort) const;
    // After the items, there are `empty` free cells; with `more` also a locked one, which sells cells.
    void fillCell(D_ItemCanvas* cell, size_t index, const std::vector<ItemInfo>& items, size_t empty,
                  bool more);
    void keepSelection();  // if the chosen item is used up, chooses one of a lower `ItemType`, if any
    void select(uint16_t item);
    void showDetails();
    void showNew();    // counts the new items at the tabs
    void forgetNew();  // the items of this tab no longer count as new
    void showSorts(bool shown);

    void _tabClick(D_Control* tab);
    void _sortClick(D_Control* entry);
    void _cellClick(D_Control* cell);
    void _moreCellsClick(D_Control*);
    void _viewClick(D_Control*);
    void _sellClick(D_Control*);
    void _goClick(D_Control*);
    void _sortsAwayClick(D_Control*) { showSorts(false); }
    void use(const T_ItemInfo& item);

    D_ListBox* m_list = nullptr;
    D_Canvas *m_details = nullptr, *m_sorts = nullptr;
    static constexpr int Tabs = BagKeepsakes + 1;
    D_Canvas* m_tabs[Tabs] = {};
    AmountPop m_amount;
    int m_tab = BagNever, m_sort = 0;
    uint16_t m_selected = 0;
    std::vector<ItemInfo> m_items;  // in the order of the list
    bool m_keepPlace = false;       // the list stays at its scroll position
};
