// The workshop for the lines of verses and for runes, with a page for each way to make some
// (WorkshopPages.h).
#pragma once

#include <functional>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Runes/WorkshopPages.h"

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
    void itemsChanged();
    void Refresh() override;
    void MeltingRefresh(uint16_t made);
    // Before good lines are melted, the player is asked. The first function is called if he agrees, the
    // second when the question has closed, whatever he answered.
    void MeltingAgreed() { m_melting.agreed(); }
    void MeltingSetSelectedItem();

    // For the pages: asks how many to make, at the price `each`, and calls `make`.
    void askHowMany(int most, int each, std::function<void(int count)> make);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    WorkshopPage& page(int tab);
    void showTab();
    void _SetRefresh();

    E_ComposeHeroPosyFrameTab m_tab = ComposeTabLines;
    TabStrip m_tabs;
    LinesPage m_lines;
    RunesPage m_runes;
    ExchangePage m_exchange;
    MeltingPage m_melting;

    InnerPop m_howMany;
    CountStepper m_count;
    int m_perPiece = 0;  // the price of one piece, in red ink
    std::function<void(int)> m_make;
};
