// The guide to the game's features. Each of its two pages lists groups at the left, and at the right the
// entries of the chosen group, with their awards and a button that opens their screen.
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
    void ShowType(uint8_t group);                       // `group`: `T_GuideHelpTypeInfo::ID`
    void ShowFor(const ScreenTarget& target) override;  // `tab`: a group, as for `ShowType`
    // Called when the server has sent how many tries are left.
    void Server_RespBattleNum(const MSG_RESP_PLAYERBATTLENUMINFO& message);

protected:
    void _initUI() override;
    void _setText() override;

private:
    void turnTo(int page);     // lists the groups of the page, and chooses the first one
    void _selType(int group);  // lists the entries of the group
    void fillEntry(D_Canvas* item, const T_GuideHelpInfo& entry);
    void _reflashNum();  // shows how many tries are left

    D_ListBox *m_menu = nullptr, *m_list = nullptr;
    TabStrip m_tabs;
    GuideTip m_tip;
    std::map<int, int> m_tries;  // tries that are left, by the id of the entry's name
    // Where the listed entries show their tries. The tag is the id of the entry's name.
    std::vector<D_Canvas*> m_counts;
};
