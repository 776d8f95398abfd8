#include "Classes/UI/Uncharted/UNC_RankFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

void UNC_RankFrame::_initUI() {
    FormBase::_initUI();
    m_pager.attach(this, get<D_Canvas>("PageCanvs"), [this](int page) {
        show("LabelLoading");
        RequestPlayerRank(page, RankUncharted);
    });
    m_pager.keepArrowsEnabled();
}

void UNC_RankFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Ranking));
}

void UNC_RankFrame::_initData() {
    FormBase::_initData();
    get<D_ListBox>("MainListBox")->RemoveAll();
    m_ownRank = 0;
    m_ownScore = Player_Uncharted::Instance()->info().score;
    showOwn();
    m_pager.forget();
    m_pager.requestOwnPage();
}

void UNC_RankFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    if (!layout()) return;
    show("LabelLoading", false);
    m_pager.answered(page.page, page.pages());
    const auto entries = Message::entries(page.entries, page.count);
    constexpr int notOnPage = -1;
    int ownRow = notOnPage;
    auto* list = get<D_ListBox>("MainListBox");
    list->Build(int(entries.size()));
    for (int i = 0; i < int(entries.size()); ++i) {
        const auto& entry = entries[size_t(i)];
        const auto score = uint32_t(entry.first);
        const RankRow row{
            .rank = page.rank(i), .name = text(entry.name), .points = score, .isOwn = entry.user == ownId()};
        if (row.isOwn) {
            ownRow = i;
            m_ownRank = row.rank;
            m_ownScore = score;
        }
        showRow(list->Data(i)->Find<D_Canvas>("ItemCanvs"), row);
    }
    showOwn();
    show("SelfInfoCanvs");
    makeRoomForOwn(get("SelfInfoCanvs"), list, ownRow);
}

void UNC_RankFrame::showRow(D_Canvas* canvas, const RankRow& row) {
    showRank(canvas, row);
    const auto rewards = StaticDB_Uncharted::Instance()->GetSectionReward(uint32_t(row.points));
    showSeasonRewards(canvas, rewards, this);
}

void UNC_RankFrame::showOwn() {
    auto* own = get<D_Canvas>("SelfInfoCanvs");
    showRow(own, {.rank = m_ownRank, .name = ownName(), .points = m_ownScore, .isOwn = true});
    own->Show("RankLabel", m_ownRank > 0);
}
