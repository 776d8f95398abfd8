// The page of advice: groups of things that make the player stronger. One group begins with what can be done
// at this moment; features set the conditions for it:
//     GrowthPage::readyWhen(Texts::DrawEggs, [=] { return hasLoft() && canDraw(); });
#pragma once

#include <map>
#include <vector>

#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Activity/GuideEntries.h"

class D_ListBox;
struct T_GuideHelpTypeInfo;

class GrowthPage : public RewardPage {
public:
    // The group `ReadyNow` has the entry with this name while `isReady` returns true. The group's entries are
    // ordered by the ids of their names.
    static void readyWhen(uint32_t name, std::function<bool()> isReady);

    void attach(CashRewardFrame& screen) override;
    void screenOpens(bool anew) override;
    void open() override;
    void choose(int group) override { m_group = group; }
    void refresh() override;
    bool hasNews() const override;

    void Server_RespBattleNum(const MSG_RESP_PLAYERBATTLENUMINFO& message);

private:
    // Whether something in a group is ready, or can still be tried today. The menu marks such groups.
    bool isMarked(const T_GuideHelpTypeInfo& group) const;
    bool hasTries(const T_GuideHelpInfo& entry) const;
    void showMenu();
    void turnTo(int group);     // chooses the group, and shows it from its top
    void showGroup(int group);  // lists the group's entries
    void showEntry(D_Canvas* item, const T_GuideHelpInfo& entry, bool isReady);
    void showTries(D_Canvas* item, const T_GuideHelpInfo& entry) const;
    void go(const T_GuideHelpInfo& entry);  // opens the screen to which the entry leads

    CashRewardFrame* m_screen = nullptr;
    D_ListBox *m_menu = nullptr, *m_list = nullptr;
    GuideTip m_tip;
    int m_group = FirstGroup;
    struct Shown {
        const T_GuideHelpInfo* entry;
        bool isReady;  // it can be done now
        bool operator==(const Shown&) const = default;
    };
    std::vector<Shown> m_shown;  // the entries in the list
    // By the id of the entry's name: the tries that are left, or a state (see `isState` in GrowthPage.cpp).
    std::map<int, int> m_tries;
};
