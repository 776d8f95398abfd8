// The window of the player's runes: all, or those of one level.
#pragma once

#include <vector>

#include "Classes/UI/Bag/AmountPop.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;

class RunesFrame : public FormBase, public Refreshable {
public:
    RunesFrame() : FormBase("Runes.xml") {}
    static RunesFrame* Instance() { return single<RunesFrame>(); }

    void goShow();   // opens the window, as `Show` does
    void newShow();  // called when the number of a rune has changed
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _setItemLvl(int level);
    void _initListBox();
    void _updateTab();  // shows how many runes are listed, and of which level
    void select(uint16_t rune);
    void _confirmSelectItem();  // shows the details of the chosen rune
    void showNew();             // shows how many kinds of runes are new
    void forgetNew();           // marks the player's runes as seen

    D_ListBox* m_list = nullptr;
    D_Canvas* m_details = nullptr;
    InnerPop m_levels;
    AmountPop m_amount;
    int m_level = 0;  // the level of the runes that are listed; 0: all levels
    uint16_t m_selected = 0;
    std::vector<uint16_t> m_runes;  // in the order of the list
};
