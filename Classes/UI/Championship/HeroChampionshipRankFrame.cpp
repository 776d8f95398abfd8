#include "Classes/UI/Championship/HeroChampionshipRankFrame.h"

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t { TextPlayers = 117038, TextNoClub = 113019 };

void fill(D_Canvas* row, const RankRow& rank, int32_t segment) {
    showRank(row, rank);
    row->SetText("PointsLabel", "");  // this ranking shows stars instead of points
    showChampionshipSegment(row, segment);
}

}  // namespace

void HeroChampionshipRankFrame::Show(FormBase* caller, const MSG_RESP_CHAMPIONSHIP_RANKINFO& page) {
    Show();
    m_caller = caller;
    RespChampionshipUserRank(page);
}

void HeroChampionshipRankFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) {
        if (tab == m_ranking) return;
        if (tab == RanksGuilds && !Guild::isMember()) return say(TextNoClub);
        choose(tab);
    });
    m_pager.attach(this, get<D_Canvas>("PageCanvs"),
                   [this](int page) { RequestHeroChampionshipUserRankInfo(m_ranking, page); });
    m_pager.keepArrowsEnabled();
}

void HeroChampionshipRankFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(RanksPlayers, TextPlayers);
    m_tabs.setText(RanksGuilds, Texts::Clubs);
}

void HeroChampionshipRankFrame::_initData() {
    FormBase::_initData();
    choose(RanksPlayers);
}

void HeroChampionshipRankFrame::choose(int ranking) {
    m_ranking = ranking;
    m_tabs.select(ranking);
    get<D_ListBox>("RankList")->RemoveAll();
    show("SelfInfoCanvs", false);
    m_pager.forget();
    m_pager.ask(0);
}

void HeroChampionshipRankFrame::RespChampionshipUserRank(const MSG_RESP_CHAMPIONSHIP_RANKINFO& page) {
    if (!layout()) return;
    auto* list = get<D_ListBox>("RankList");
    const auto entries = Message::entries(page.entries, page.count);
    m_pager.answered(page.page, page.pages());
    list->Build(int(entries.size()));
    show("SelfInfoCanvs", !entries.empty() && page.ownRank);
    if (page.ownRank)
        fill(get<D_Canvas>("SelfInfoCanvs"), {.rank = page.ownRank, .name = ownName(), .isOwn = true},
             page.ownSegment);
    constexpr int notOnThisPage = -1;
    int ownRow = notOnThisPage;
    for (int i = 0; i < int(entries.size()); ++i) {
        const auto& entry = entries[size_t(i)];
        const int rank = m_pager.rank(i);
        const bool isOwn = page.ownRank && rank == page.ownRank;
        if (isOwn) ownRow = i;
        fill(list->Data(i)->Find<D_Canvas>("ItemCanvs"),
             {.rank = rank, .name = text(entry.name), .isOwn = isOwn}, entry.segment);
    }
    makeRoomForOwn(get("SelfInfoCanvs"), list, ownRow);
}
