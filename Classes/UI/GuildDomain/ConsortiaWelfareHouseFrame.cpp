#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHelpFrame.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextBoxes = 115008, TextPay = 115074, TextGifts = 992510 };
}  // namespace

std::string welfareTimeText(int64_t seconds) {
    constexpr int units = 2;
    return seconds > 60 ? FormateTimeTrim(seconds, units) : FormateTime(seconds, FormateSeconds);
}

void ConsortiaWelfareHouseFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"},
                  {"CanvsBox", "CanvsSnatch", "CanvsSalary"});
    m_tabs.onChoose([this](int tab) { chooseTab(tab + 1); });
    for (const char* help : {"CanvsBox.InfoCanvs.HelpImg", "CanvsSnatch.HelpImg", "CanvsSalary.HelpImg"})
        onClick(help, [this] { ConsortiaWelfareHelpFrame::Instance()->Show(this, m_tab); });
    onClick("CanvsSalary.CanvsMeri.MeriImg", &ConsortiaWelfareHouseFrame::_IconClick, Silent);
    chests.attach();
    gifts.attach();
    pay.attach();
}

void ConsortiaWelfareHouseFrame::_setText() {
    FormBase::_setText();
    for (auto [tab, text] : {std::pair{WelfareTabBoxes, TextBoxes},
                             {WelfareTabRedPackets, TextGifts},
                             {WelfareTabSalary, TextPay}})
        m_tabs.setText(tab - 1, text);
    chests.setText();
    gifts.setText();
    pay.setText();
}

void ConsortiaWelfareHouseFrame::ShowType(int tab) {
    if (!IsShow()) Show();
    if (tab) ChangeTab(tab);
}

void ConsortiaWelfareHouseFrame::_initData() {
    FormBase::_initData();
    m_tab = 0;
    chests.clear();
    gifts.clear();
    pay.clear();
    Refresh();
    ChangeTab(WelfareTabBoxes);
}

void ConsortiaWelfareHouseFrame::Refresh() {
    RequestDomainWelfareInfo();
    gifts.ask();
    RequestDomainGuildSalaryInfo();
}

void ConsortiaWelfareHouseFrame::RespWorldServerDomainInfo() {
    if (IsShow()) gifts.ask();
}

void ConsortiaWelfareHouseFrame::Update(float seconds) {
    if (!IsShow()) return;
    const bool hadChests = !chests.isEmpty();
    chests.update(seconds, m_tab == WelfareTabBoxes);
    gifts.update(seconds, m_tab == WelfareTabRedPackets);
    if (m_tab == WelfareTabSalary) pay.UpdateSalaryData();
    if (hadChests && chests.isEmpty()) updateNews();
}

// The town's icon is updated even if the player has closed the window meanwhile.
void ConsortiaWelfareHouseFrame::RespDomainGainWelfare(const MSG_RESP_DOMAIN_GAINWELFARE& m) {
    if (m.result == m.Done) {
        if (m.kind == WelfareChests)
            chests.taken();
        else
            gifts.taken(m.packet);
        updateNews();
    }
    if (IsShow()) chests.enableButton();
}

// As long as a chest or gift waits, the town's icon stays, so that the player remembers it.
void ConsortiaWelfareHouseFrame::updateNews() const {
    if (chests.allTaken() && !gifts.anyWaits()) playerDomain->clearNews();
}

void ConsortiaWelfareHouseFrame::_doClose() {
    updateNews();
    FormBase::_doClose();
}

// --- Tabs

void ConsortiaWelfareHouseFrame::chooseTab(int tab) {
    if (tab == WelfareTabSalary && tab != m_tab) {
        if (!pay.hasSalary() && pay.closeWhileCounted()) return;
        RequestDomainGuildSalaryInfo();
    }
    ChangeTab(tab);
}

void ConsortiaWelfareHouseFrame::ChangeTab(int tab) {
    if (tab == m_tab || tab < WelfareTabBoxes || tab > WelfareTabSalary) return;
    m_tab = tab;
    m_tabs.select(tab - 1);
    chests.hideHint();
    if (tab == WelfareTabSalary) pay.UpdateSalaryData();
}

void ConsortiaWelfareHouseFrame::markTab(E_ConsortiaWelfareHouseFrameTab tab, bool waits) {
    show(engine::formatText("CanvasTab_%d.ImgRoundStone", int(tab)), waits);
}
