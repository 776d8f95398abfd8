// The catalogue of wishes, for days on which the player can choose from all that suit his battle power.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
struct T_WishingWellItem;

class WishingWellSelectFrame : public FormBase {
public:
    WishingWellSelectFrame() : FormBase("WishingWellSelect.xml") {}
    static WishingWellSelectFrame* Instance() { return single<WishingWellSelectFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    static constexpr int Tabs = 4;
    using WishList = std::vector<const T_WishingWellItem*>;

    void groupWishes();
    void showTabs();
    void chooseTab(int tab);
    const WishList& shownWishes() const;  // the wishes of the chosen tab
    void choose(size_t index);            // `index`: in `shownWishes`
    void showInfo(const T_WishingWellItem& wish);
    void takeChosen();  // returns to the well with the chosen wish

    TabStrip m_tabs;
    D_ListBox* m_list = nullptr;
    std::map<int, WishList> m_groups;       // by `Type`; 0: all
    std::vector<int> m_shownGroups;         // by tab: a key of `m_groups`
    size_t m_chosen = 0;                    // index in `shownWishes`
    std::optional<engine::Point> m_offset;  // the list's scroll position when the window was closed
};
