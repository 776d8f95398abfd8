// The guide through the game's features: on its two pages groups at the left, and of the chosen one the
// entries at the right, each with its awards and a button that leads there.
#pragma once

#include <map>

#include "Classes/UI/Activity/GuideEntries.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;

class HelpFrame : public FormBase {
public:
    HelpFrame() : FormBase("HelpFrame.xml") {}
    static HelpFrame* Instance() { return single<HelpFrame>(); }

    void Show() override;
    void ShowType(uint8_t group);
    void ShowFor(const ScreenTarget& target) override;
    // How many attempts are left today.
    void Server_RespBattleNum(const MSG_RESP_PLAYERBATTLENUMINFO& message);

protected:
    void _initUI() override;
    void _setText() override;

private:
    void turnTo(int page);
    void _selType(int group);
    void fillEntry(D_Canvas* item, const T_GuideHelpInfo& entry);
    void _reflashNum();

    D_ListBox *m_menu = nullptr, *m_list = nullptr;
    TabStrip m_tabs;
    GuideTip m_tip;
    std::map<int, int> m_attempts;  // by entry name
    std::vector<D_Canvas*> m_counts;
};
