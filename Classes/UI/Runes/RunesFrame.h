// The window of the player's runes: all, or those of one level.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/UI/Bag/AmountPop.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ItemCanvas;
class D_ListBox;

class RunesFrame : public FormBase, public Refreshable {
public:
    RunesFrame() : FormBase("Runes.xml") {}
    static RunesFrame* Instance() { return single<RunesFrame>(); }

    void goShow();   // opens the window, as `Show` does
    void newShow();  // called when the player gets or loses runes; refreshes the open window
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _setItemLvl(int level);  // lists only runes of this level; 0: of all levels
    void _initListBox();          // fills the list
    void _updateTab();            // shows how many kinds of runes are listed, and of which level
    std::vector<D_ItemCanvas*> cells() const;
    void select(uint16_t rune);
    void _confirmSelectItem();  // shows the details of the selected rune
    void showNewCount();        // shows how many kinds of runes are new
    void forgetNew();           // marks the player's runes as seen

    D_ListBox* m_list = nullptr;
    D_Canvas* m_details = nullptr;
    InnerPop m_levelMenu;
    AmountPop m_amount;             // asks how many runes to sell
    int m_level = 0;                // the level of the runes that are listed; 0: all levels
    uint16_t m_selected = 0;        // id of the selected rune; 0: none
    std::vector<uint16_t> m_runes;  // ids of the runes, in the order of the list
};
