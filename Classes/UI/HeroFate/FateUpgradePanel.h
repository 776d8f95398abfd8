// A panel for the fate of one hero family: its values now and at the next level, the costs, and which cards
// of the family or substitutes for them are used up. It has a window of its own, and is a page of the hero
// screen.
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
    // `payAction`: the action in PaidActions that calls `DoReqUpgrade`.
    void attach(BaseFrame* host, const std::string& canvas, int payAction);
    void setText();  // sets the texts that are the same for all families
    // `shown` is called when the panel shows a family's values, so that its host can update the hero's
    // picture.
    void onShown(std::function<void()> shown) { m_shown = std::move(shown); }
    // `sent` is called when an upgrade was requested.
    void onSent(std::function<void()> sent) { m_sent = std::move(sent); }

    // `mark` is the family's number. Returns false if the family has no fate, or the player has had no hero
    // of it yet. `keepsChoice`: keeps the cards that he has chosen.
    bool show(uint16_t mark, bool keepsChoice = false);
    uint16_t mark() const { return m_mark; }
    // Called when the player's items or resources have changed.
    void refresh();
    void forgetRequest() { m_lock.release(); }

    void DoReqUpgrade(bool withSparks);  // `withSparks`: sparks replace missing coins or dew
    // Returns false if the family can't be shown any more.
    bool RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    // Whether the next level can be bought now, with the cards that are chosen.
    bool isReady() const { return getUpgradeCostStatus() == FateReady; }

private:
    enum E_HFUpgradeFrameTab { AttributesTab = 0, ChoiceTab = 1 };
    enum ERROR_FATE_UPGRADE {
        FateReady = 0,
        FateAtEnd = 1,
        FateOfMapShort = 2,  // the fates of the whole valley must be higher
        FateMoneyShort = 3,
        FateCrystalShort = 4,
        FateNeedsMore = 5  // heroes or other resources are missing
    };
    // Items that can replace heroes in the next upgrade.
    struct ChooseObj {
        uint16_t item = 0;
        uint8_t chosen = 0;  // number of heroes that these items replace
    };
    enum Choice : size_t { Substitutes = 0, Cards = 1 };     // places in `m_choices`
    static constexpr size_t SlotsInRow = 2;                  // slots in a row of the list of choices
    static constexpr int Values = Player_HeroFate::Bonuses;  // how many values a fate raises
    // The places of a value's name, of its current amount and of the next one in the layout.
    struct ValuePlaces {
        LayoutPosition name, now, next;
    };

    const SingleHeroFateInfo* fate() const;
    const T_HeroFateInfo* family() const;
    const T_HeroFateLvInfo* level() const;  // the current level
    const ChooseObj* cards() const { return m_choices.size() > Cards ? &m_choices[Cards] : nullptr; }
    int chosen() const;                  // how many heroes the chosen items replace
    int lacking() const;                 // how many more heroes the next level needs
    int available(size_t choice) const;  // how many heroes the player's items of this kind can replace
    int ratio() const;                   // how many substitutes replace one hero

    void _changeTab(E_HFUpgradeFrameTab tab);
    D_Canvas* slotOf(size_t choice) const;
    void _initHeroChooseCanvas();  // fills `m_choices`, and builds their list
    void showChoices();
    void choose(size_t choice);  // chooses as many of these items as needed; if some are chosen, removes them
    void _refreshAttrCanvas();   // shows the values, now and at the next level
    void spreadValues(bool wholePage);  // `wholePage`: also uses the space of the costs
    void _refreshBottomCanvas();        // shows the costs and the button
    void showCosts(const std::vector<Goods>& costs);
    void showNeededHeroes(int needed);
    ERROR_FATE_UPGRADE getUpgradeCostStatus() const;
    void _enableUpgradeBtn(ERROR_FATE_UPGRADE status);
    void upgrade();
    int32_t costOf(E_CostType kind) const;
    void buy(uint16_t item, int count) const;

    BaseFrame* m_host = nullptr;
    D_Canvas *m_canvas = nullptr, *m_bottom = nullptr, *m_attributes = nullptr, *m_choosing = nullptr;
    D_ListBox* m_list = nullptr;
    int m_payAction = 0;
    std::function<void()> m_shown, m_sent;

    uint16_t m_mark = 0;
    std::vector<ChooseObj> m_choices;  // the family may have no cards
    E_HFUpgradeFrameTab m_tab = AttributesTab;
    // Locked while an upgrade is requested.
    RequestLock m_lock{[this] {
                           if (m_bottom && fate() && family()) _refreshBottomCanvas();
                       },
                       RequestLock::Pays};
    std::array<ValuePlaces, Values> m_places;
    LayoutPosition m_seal;  // the place of the sign with the current level
};
