// The guide through the game's features: groups at the left, their entries at the right, each with its awards
// and a button that leads there.
#pragma once

#include <map>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/GuideEntries.h"

class D_ListBox;

class HelpFrame : public FormBase {
public:
    HelpFrame() : FormBase("HelpFrame.xml") {}
    static HelpFrame* Instance() { return single<HelpFrame>(); }

    void Show() override;
    void ShowType(uint8_t group);
    void ShowFor(const ScreenTarget& target) override;
    // How many attempts are left today.
    void Server_RespBattleNum(const Message& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void fillEntry(D_Canvas* item, const T_GuideHelpInfo& entry);
    void _selType(int group);
    void _setFrameTab(int tab);
    void _reflashNum();
    void _menuClickEvt(D_Control* row);
    void _tabBtnClick(D_Control* tab);

    D_ListBox* m_menu = nullptr;
    D_ListBox* m_lists[4] = {};
    D_Canvas* m_tabs[2] = {};
    GuideTip m_tip;
    int m_tab = 1;
    std::map<int, int> m_attempts;  // by entry name
    std::vector<D_Canvas*> m_counts;
};
