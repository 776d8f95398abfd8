// The workshop for the lines of verses and for runes, with a page for each way to make some
// (WorkshopPages.h).
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Runes/WorkshopPages.h"

// The pages, in the order of the tabs.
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
    void ChangeTab(E_ComposeHeroPosyFrameTab tab);  // does nothing while the window is closed

    void itemsChanged();  // called when something was made, except by melting
    void Refresh() override;
    void MeltingRefresh(uint16_t made);  // called when two lines were melted into the line `made`
    // Before good lines are melted, the player is asked. The first function is called if he agrees, the
    // second when the question has closed, whatever he answered.
    void MeltingAgreed() { m_melting.agreed(); }
    void MeltingSetSelectedItem();

    // Asks the player how many to make, and calls `make` with the number. `price`: red ink for each one.
    void askHowMany(int most, int price, std::function<void(int count)> make);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    WorkshopPage& page(int tab);
    void showTab();      // shows the page of `m_tab`
    void _SetRefresh();  // lets all pages forget what the player has chosen

    E_ComposeHeroPosyFrameTab m_tab = ComposeTabLines;
    TabStrip m_tabs;
    LinesPage m_lines;
    RunesPage m_runes;
    ExchangePage m_exchange;
    MeltingPage m_melting;

    InnerPop m_howMany;  // asks how many to make
    CountStepper m_count;
    int m_price = 0;  // `m_price` and `m_make`: see `askHowMany`
    std::function<void(int)> m_make;
};
