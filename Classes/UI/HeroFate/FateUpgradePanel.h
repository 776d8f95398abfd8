// One family's fate: what it gives now and next, what the next level takes, and who of the family's cards and
// their substitutes is given for it. A window of its own shows it, and the hero screen has it as a page.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/PlaceBehind.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_ListBox;
struct T_HeroFateInfo;
struct T_HeroFateLvInfo;

class FateUpgradePanel {
public:
    // payAction: what the payment window calls back with, see PaidActions.
    void attach(BaseFrame* host, const std::string& canvas, int payAction);
    void setText();
    // The family's head may have to be drawn anew.
    void onShown(std::function<void()> shown) { m_shown = std::move(shown); }
    void onSent(std::function<void()> sent) { m_sent = std::move(sent); }

    // False for a family that has no fate or that nobody has met yet. keep: whom the player has chosen for this one.
    bool show(uint16_t mark, bool keep = false);
    uint16_t mark() const { return m_mark; }
    // The player's bag or purse has changed.
    void refresh();
    void forgetRequest() { m_lock.release(); }

    void DoReqUpgrade(bool credits);
    // False when the family can't be shown any more.
    bool RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    // Everything that the next level takes is there.
    bool isReady() const { return getUpgradeCostStatus() == FateReady; }

private:
    enum E_HFUpgradeFrameTab { AttributesTab = 0, ChoiceTab = 1 };
    enum ERROR_FATE_UPGRADE {
        FateReady = 0,
        FateAtEnd = 1,
        FateOfMapShort = 2,
        FateMoneyShort = 3,
        FateCrystalShort = 4,
        FateNeedsMore = 5
    };
    struct ChooseObj {
        uint16_t item = 0;
        uint8_t chosen = 0;  // in heroes, also for substitutes
    };

    const SingleHeroFateInfo* fate() const;
    const T_HeroFateInfo* family() const;
    const T_HeroFateLvInfo* level() const;  // the present one
    int chosen() const;
    int lacking() const;
    int available(size_t choice) const;
    int ratio() const;

    void _changeTab(E_HFUpgradeFrameTab tab);
    void _initHeroChooseCanvas();
    void showChoices();
    void choose(size_t choice);
    void _refreshAttrCanvas();
    void spreadValues(bool wholePage);
    void _refreshBottomCanvas();
    ERROR_FATE_UPGRADE getUpgradeCostStatus() const;
    void _enableUpgradeBtn(ERROR_FATE_UPGRADE status);
    void upgrade();
    int32_t costOf(int kind) const;
    void buy(uint16_t item, int count) const;

    BaseFrame* m_host = nullptr;
    D_Canvas *m_canvas = nullptr, *m_bottom = nullptr, *m_attributes = nullptr, *m_choosing = nullptr;
    D_ListBox* m_list = nullptr;
    int m_payAction = 0;
    std::function<void()> m_shown, m_sent;

    uint16_t m_mark = 0;
    std::vector<ChooseObj> m_choices;
    E_HFUpgradeFrameTab m_tab = AttributesTab;
    RequestLock m_lock{[this] {
                           if (m_bottom && fate() && family()) _refreshBottomCanvas();
                       },
                       RequestLock::Pays};
    // Where names, present and next values stand in the layout.
    std::array<std::array<LayoutPosition, 3>, 8> m_places;
    LayoutPosition m_seal;  // of the present level
};
