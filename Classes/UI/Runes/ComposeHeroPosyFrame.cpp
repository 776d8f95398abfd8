#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {

constexpr int Tabs = ComposeTabMelting + 1;

enum : uint32_t {
    TextTwoLinesMelt = 34734,
    TextFourLinesRise = 34735,
    TextMakeARune = 34978,
    TextVerseBecomesRune = 34982,
    TextRunesRise = 34983,
    TextRunes = 44411,
    TextMeltLines = 44413,
    TextVerseToRune = 44418,
    TextLines = 44421,
    TextHowMany = 44432
};

}  // namespace

void ComposeHeroPosyFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { ChangeTab(E_ComposeHeroPosyFrameTab(tab)); });
    onClick("BackImg", [this] { closeToCaller(); });
    m_howMany.attach(this, "PopCanvs_Upgrade", "ShadeBg");
    m_count.init(this, get<D_Canvas>("PopCanvs_Upgrade.CanvasMore"), [this] {
        setText("PopCanvs_Upgrade.OkCanvs.Num", std::to_string(int64_t(m_count.count()) * m_price));
    });
    onClick("PopCanvs_Upgrade.OkCanvs", [this] {
        m_howMany.hide();
        if (m_make) m_make(m_count.count());
    });
    for (int tab = 0; tab < Tabs; ++tab) page(tab).attach(*this);
}

void ComposeHeroPosyFrame::_setText() {
    FormBase::_setText();
    constexpr uint32_t names[] = {TextLines, TextRunes, TextVerseToRune, TextMeltLines};
    static_assert(std::size(names) == Tabs);
    for (int tab = 0; tab < Tabs; ++tab) m_tabs.setText(tab, names[tab]);
    const std::pair<const char*, uint32_t> texts[] = {
        {"MainCanvs.CanvsTop.TipLabel", TextFourLinesRise},
        {"MeltingMainCanvs.CanvsTop.TipLabel", TextTwoLinesMelt},
        {"MeltingMainCanvs.CanvsTop_Exchange.TipLabel", TextVerseBecomesRune},
        {"MeltingMainCanvs.CanvsTop_Exchange.ComposeCanvs.Txt", TextMakeARune},
        {"RuneUpgradeCanvs.CanvsTop.TipLabel", TextRunesRise},
        {"PopCanvs_Upgrade.TitleLabel", Texts::OneMoment},
        {"PopCanvs_Upgrade.Label", TextHowMany},
        {"PopCanvs_Exchange.TitleLabel", Texts::OneMoment},
        {"PopCanvs_Exchange.CanvasMain.OkCanvs.Txt", TextMakeARune}};
    for (auto [label, text] : texts) setText(label, text);
}

// --- Showing and closing

void ComposeHeroPosyFrame::ShowFor(const ScreenTarget& target) {
    Show(nullptr);
    ChangeTab(
        E_ComposeHeroPosyFrameTab(std::clamp(target.tab, int(ComposeTabLines), int(ComposeTabMelting))));
}

void ComposeHeroPosyFrame::Show(FormBase* caller) {
    m_caller = caller;
    m_tab = ComposeTabLines;
    openOrUpdate();
}

void ComposeHeroPosyFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    for (int tab = 0; tab < Tabs; ++tab) page(tab).reset();
    showTab();
}

void ComposeHeroPosyFrame::_doClose() {
    for (int tab = 0; tab < Tabs; ++tab) page(tab).stopEffect();
    FormBase::_doClose();
}

// --- Pages

WorkshopPage& ComposeHeroPosyFrame::page(int tab) {
    switch (E_ComposeHeroPosyFrameTab(tab)) {
        case ComposeTabLines: return m_lines;
        case ComposeTabRunes: return m_runes;
        case ComposeTabExchange: return m_exchange;
        case ComposeTabMelting: return m_melting;
    }
    return m_lines;
}

void ComposeHeroPosyFrame::ChangeTab(E_ComposeHeroPosyFrameTab tab) {
    if (tab == m_tab || !IsShow()) return;
    page(m_tab).stopEffect();
    m_tab = tab;
    showTab();
}

void ComposeHeroPosyFrame::showTab() {
    m_howMany.hide();
    m_exchange.hidePop();
    m_tabs.select(m_tab);
    const bool exchanges = m_tab == ComposeTabExchange, melts = m_tab == ComposeTabMelting;
    show("MainCanvs", m_tab == ComposeTabLines);
    show("RuneUpgradeCanvs", m_tab == ComposeTabRunes);
    show("MeltingMainCanvs", exchanges || melts);
    show("MeltingMainCanvs.CanvsTop", melts);
    show("MeltingMainCanvs.CanvsTop_Exchange", exchanges);
    page(m_tab).show();
}

void ComposeHeroPosyFrame::askHowMany(int most, int price, std::function<void(int)> make) {
    m_price = price;
    m_make = std::move(make);
    m_howMany.show();
    // A held button adds 10 lines, but 11 runes. It has to stay so, as all devices do the same.
    const int more = m_tab == ComposeTabRunes ? 11 : 10;
    constexpr int less = 5;
    m_count.setHoldStep(more, less);
    m_count.start(most);
}

// --- After something was made

void ComposeHeroPosyFrame::_SetRefresh() {
    for (int tab = 0; tab < Tabs; ++tab) page(tab).itemsChanged();
}

void ComposeHeroPosyFrame::itemsChanged() {
    _SetRefresh();
    Refresh();
}

void ComposeHeroPosyFrame::Refresh() {
    if (IsShow()) showTab();
}

void ComposeHeroPosyFrame::MeltingRefresh(uint16_t made) {
    m_melting.forgetAll();
    if (!IsShow()) return;
    _SetRefresh();
    if (m_tab == ComposeTabMelting)
        m_melting.showMade(made);
    else
        showTab();
}

void ComposeHeroPosyFrame::MeltingSetSelectedItem() {
    if (!layout()) return;
    m_melting.restoreChoice();
    Refresh();
}
