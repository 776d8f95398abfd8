#include "Classes/UI/GuildDomain/ConsortiaWelfareRankFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
constexpr uint32_t TextTitle = 115015, TextPoints = 115017;
}  // namespace

void ConsortiaWelfareRankFrame::Show(FormBase* caller) {
    m_caller = caller;
    FormBase::Show();
}

void ConsortiaWelfareRankFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { closeToCaller(); });
    m_pager.attach(this, get<D_Canvas>("PageCanvs"), RequestDomainChestRank);
}

void ConsortiaWelfareRankFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("PowerTitleLabel", TextPoints);
}

void ConsortiaWelfareRankFrame::_initData() {
    FormBase::_initData();
    show("ConsortiaInfoCanvs", false);
    get<D_ListBox>("MainListBox")->RemoveAll();
    m_pager.forget();
    m_pager.ask(0);
}

void ConsortiaWelfareRankFrame::RespTerritoryConsortiaRank(const MSG_RESP_DOMAIN_CHEST_RANK& m) {
    if (!layout()) return;
    const int total = m.valid ? m.total : 0;
    m_pager.answered(m.page, Pager::pagesFor(total));
    auto* own = get<D_Canvas>("ConsortiaInfoCanvs");
    own->setVisible(total && m.ownRank);
    showRank(own, {.rank = m.ownRank, .name = ownName(), .points = m.ownValue, .isOwn = true});
    const int rows = std::clamp(total - m_pager.page() * Pager::RowsAPage, 0, Pager::RowsAPage);
    auto* list = get<D_ListBox>("MainListBox");
    list->Build(rows);
    for (int i = 0; i < rows; ++i)
        showRank(list->Data(i)->Find<D_Canvas>("ItemCanvs"),
                 {.rank = m_pager.rank(i), .name = text(m.entries[i].name), .points = m.entries[i].value});
}
