// The workshop for the lines of verses and for runes: makes a better line from four equal ones, a better rune
// from equal ones (RuneUpgrade.cpp), a rune from a whole verse (RuneExchange.cpp), and a random line from two
// others (PosyMelting.cpp).
#pragma once

#include <array>
#include <set>
#include <vector>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
struct T_EquipmentLvlInfo;

enum E_ComposeHeroPosyFrameTab {
    ComposeTabLines = 0,
    ComposeTabRunes = 1,
    ComposeTabExchange = 2,
    ComposeTabMelting = 3,
};

class ComposeHeroPosyFrame : public FormBase, public Refreshable {
public:
    ComposeHeroPosyFrame() : FormBase("ComposeHeroPosy.xml") {}
    static ComposeHeroPosyFrame* Instance() { return single<ComposeHeroPosyFrame>(); }

    void Show() override { Show(nullptr); }
    void ShowFor(const ScreenTarget& target) override;
    // `caller` is shown again by the back button; null: there is none.
    void Show(FormBase* caller);
    void ChangeTab(E_ComposeHeroPosyFrameTab tab);
    // Called when something was made.
    void itemsChanged();  // clears the choices, which may be used up
    void Refresh() override;
    void MeltingRefresh(uint16_t made);
    // The player is asked before good lines are melted. `MeltingAgreed` is called if he agrees, and
    // `MeltingSetSelectedItem` whenever the question closes: it restores the chosen lines.
    void MeltingAgreed();
    void MeltingSetSelectedItem();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using Rows = std::vector<const T_EquipmentLvlInfo*>;
    void showTab();
    void _SetRefresh() { m_dirty = {true, true, true, true}; }
    bool takeDirty(E_ComposeHeroPosyFrameTab tab);
    void filterBy(const std::string& path, int count, int& level, void (ComposeHeroPosyFrame::*list)());
    void showFilter(const std::string& path, int count, int level);
    void fill(D_ListBox* list, const Rows& rows, int enough, void (ComposeHeroPosyFrame::*select)(uint16_t));
    void showLines(const std::string& top, int count, int shown);
    // Disables a button for two seconds after a request, then calls `redraw`.
    void coolDown(const std::string& button, void (ComposeHeroPosyFrame::*redraw)());
    bool isCooling(const std::string& button) const;
    // Asks how many to make, at the price `each`, and calls `make`.
    void askHowMany(int most, int each, std::function<void(int count)> make);

    // --- Lines
    void _initPosyItemList();
    void _selPosyItem(uint16_t id);
    void _PosyInitInfo();
    const T_EquipmentLvlInfo* composed() const;
    // How many can be made; `tell`: if none, a message says why.
    int _ReflashMaxNum_PosyUpgrade(bool tell) const;
    void composeClick();

    // --- Melting, whose list also serves the exchange
    void initMelting();
    void _InitMeltingPosyItemList();
    void _MeltingselPosyItem(uint16_t id);
    void _MeltinginitInfo();
    void _MeltingShowNewPosy(int id);  // `id`: the new line; 0: it isn't known yet; -1: none
    void meltClick();
    void melt();

    // --- Runes
    void initRunes();
    void _InitRuneUpgradeItemList();
    void _RunesSelPosyItem(uint16_t id);
    void _RunesInitInfo();
    int _ReflashMaxNum_RunesUpgrade(bool tell) const;
    void upgradeClick();

    // --- Exchange
    void initExchange();
    void _ExchangeSelPosyItem(uint16_t id);
    void _ExchangeInitInfo();
    int _ReflashMaxNum_Exchange() const;
    bool hasRoomForRune() const;
    void exchangeClick();
    void _ShowExchangeInfoPop();
    void exchange();

    E_ComposeHeroPosyFrameTab m_tab = ComposeTabLines;
    TabStrip m_tabs;
    std::array<bool, 4> m_dirty{};  // tabs that must be filled again when they open
    Effects m_made;

    InnerPop m_howMany, m_exchangePop;
    CountStepper m_count, m_exchangeCount;
    int m_perPiece = 0;  // the price of one piece, in red ink
    std::function<void(int)> m_make;

    uint16_t m_line = 0;  // id of the chosen line; four equal lines make a better one
    // The level whose lines or runes each tab lists; 0: all levels.
    int m_lineLevel = 0, m_meltLevel = 0, m_runeLevel = 0, m_exchangeLevel = 0;
    std::array<uint16_t, 2> m_melt{},  // the lines that are chosen for melting
        m_asked{};                     // the lines about which the player was asked
    std::set<int> m_fullLevels;        // levels with a line of which no more fit into the bag
    uint16_t m_rune = 0, m_exchange = 0;
};

// Returns the next level of a line or rune; null for the highest.
const T_EquipmentLvlInfo* nextLevel(const T_EquipmentLvlInfo* row);
