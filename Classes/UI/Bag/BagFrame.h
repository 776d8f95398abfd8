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
    void onBackKey() override;
    void goShow();  // opens the tab with all items
    void ShowFor(const ScreenTarget&) override { goShow(); }
    void newShow();          // opens as the player left it, with the current items
    void UpdateGrid();       // shows how many cells are used
    void RespAddItemGrid();  // called when the player has got more cells

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // `shelf` is the `SType` of the listed items, or `AllShelves`.
    void changeTab(int tab, int shelf);
    void updateTab();
    void list();
    std::vector<ItemInfo> calcOneTypeItem(int tab, int shelf) const;
    void fillCell(D_ItemCanvas* cell, int content);  // `content`: an item's id; 0: empty; -1: locked
    void keepSelection();                            // selects another item if the selected one is used up
    void select(uint16_t item);
    void showNew();                // counts the new items at the tabs
    void forgetNew();              // the items of this tab no longer count as new
    void showShelves(bool shown);  // the list in which the player chooses a shelf of the open tab

    void _tabClick(D_Control* tab);
    void _shelfClick(D_Control* entry);
    void _cellClick(D_Control* cell);
    void _moreCellsClick(D_Control*);
    void _shelvesAwayClick(D_Control*) { showShelves(false); }

    // --- The selected item (BagFrameDetails.cpp)
    void showDetails();
    void use(const T_ItemInfo& item);
    void _viewClick(D_Control*);  // shows what is in a parcel, or more about a line of a verse
    void _sellClick(D_Control*);
    void _goClick(D_Control*);  // uses the item, or opens the screen where it is used

    D_ListBox* m_list = nullptr;
    D_Canvas *m_details = nullptr, *m_shelves = nullptr;
    static constexpr int Tabs = BagKeepsakes + 1;
    D_Canvas* m_tabs[Tabs] = {};  // by `E_BagFrameTab`; the first one is for `BagAll`
    AmountPop m_amount;
    static constexpr int AllShelves = 0;
    int m_tab = BagNever, m_shelf = AllShelves;
    uint16_t m_selected = 0;        // the item whose details are shown; 0: none
    std::vector<ItemInfo> m_items;  // in the order of the list
    bool m_keepPlace = false;       // whether `list` keeps the scroll position
};
