/*
 * Shows a ranking page by page, with a tab for each activity, and keeps the page that arrived last
 * for each of them. `choose` opens a tab: it shows the kept page at once and has the pager request
 * a fresh one. The answer comes in through `AppendItem`, which stores it and redraws only the open
 * tab. `showPage` uses `fill` for the rows, and `showOwn` uses it for the player's own line, so
 * both follow the same rules for texts and rewards.
 */
#include "Classes/UI/WorldBoss/WorldBossRankFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextDamage = 110057,
    TextPoints = 110058,
    TextGiven = 110059,
    TextNone = 110124,
    TextCounted = 110125,
    TextNobody = 993213
};
// The texts for a player's result, by activity.
constexpr uint32_t resultTexts[WBActivities] = {TextDamage, TextPoints, TextGiven, Texts::DamageDone};

}  // namespace

void WorldBossRankFrame::Show(FormBase* caller, int activity) {
    // Drops the pages of the last visit, so each tab begins with the loading text and the player's
    // own page.
    m_pages.clear();
    Show();
    m_caller = caller;
    choose(activity);
}

void WorldBossRankFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) {
        // A tap on the open tab requests nothing. `choose` sets `m_activity` before it selects the
        // tab, so a report of that selection would end here too.
        if (tab != m_activity) choose(tab);
    });
    m_pager.attach(this, get<D_Canvas>("PageCanvs"),
                   [this](int page) { RequestWorldBossRank(m_activity, page); });
    m_pager.keepArrowsEnabled();
}

void WorldBossRankFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Ranking));
    for (int tab = 0; tab < WBActivities; ++tab) m_tabs.setText(tab, worldBossActivityName(tab));
    setText("EmptyTip.Label", TextNone);
    setText("Nobody.Label", TextNobody);
    setText("SelfInfoCanvs.CalculateLabel", TextCounted);
}

void WorldBossRankFrame::choose(int activity) {
    m_activity = activity;
    m_tabs.select(activity);
    // Comes before `forget`, because it tells the pager that the kept page was answered.
    showPage();
    // A known page is requested again, since the ranks may have changed.
    m_pager.forget();
    // A tab opened for the first time starts at the page with the player's rank. Later it returns
    // to the page that arrived last: if that was page 3, page 3 is requested.
    if (const auto known = m_pages.find(activity); known != m_pages.end())
        m_pager.ask(known->second.page);
    else
        m_pager.requestOwnPage();
}

void WorldBossRankFrame::AppendItem(const MSG_RESP_WORLDBOSS_RANKINFO& page) {
    // Drops an answer that comes before the layout exists, or whose activity has no tab.
    if (!layout() || page.activity >= uint32_t(WBActivities)) return;
    m_pages[int(page.activity)] = page;
    if (int(page.activity) == m_activity) showPage();
}

void WorldBossRankFrame::showPage() {
    auto* list = get<D_ListBox>("RankList");
    list->RemoveAll();
    const auto known = m_pages.find(m_activity);
    show("LabelLoading", known == m_pages.end());
    if (known == m_pages.end()) {
        for (const char* part : {"SelfInfoCanvs", "EmptyTip", "Nobody"}) show(part, false);
        return;
    }
    const MSG_RESP_WORLDBOSS_RANKINFO& m = known->second;
    m_pager.answered(m.page, m.pages());
    const auto entries = Message::entries(m.entries, m.count);
    list->Build(int(entries.size()));
    int own = -1;  // the player's row; -1: he isn't on this page
    for (int i = 0; i < int(entries.size()); ++i) {
        const auto& entry = entries[size_t(i)];
        // The rank follows from the position, as pages and rows count from 0 and ranks from 1.
        // With 10 entries a page, the first row of page 2 would have rank 21. An `ownRank` of 0
        // therefore matches no row.
        const int rank = m.page * m.EntriesAPage + i + 1;
        if (rank == m.ownRank) own = i;
        fill(list->Data(i)->Find<D_Canvas>("ItemCanvs"), {.rank = rank,
                                                          .name = text(entry.name),
                                                          .value = entry.value,
                                                          .rewardRank = entry.rank,
                                                          .kills = entry.kills,
                                                          .isOwn = i == own});
    }
    showOwn(m);
    show("Nobody", entries.empty());
    // Must follow `showOwn`, which shows this tip for a player without a rank. In an empty list,
    // the text that nobody is ranked is enough.
    if (entries.empty()) show("EmptyTip", false);
    makeRoomForOwn(get(m.ownRank ? "SelfInfoCanvs" : "EmptyTip"), list, own);
}

// Shows the player's own rank, or that it is still being counted, or that he has none.
void WorldBossRankFrame::showOwn(const MSG_RESP_WORLDBOSS_RANKINFO& m) {
    // `ownRank` holds three cases: a positive rank, the special value `StillCounted`, or no rank.
    const bool isStillCounted = m.ownRank == m.StillCounted, isRanked = m.ownRank > 0;
    show("EmptyTip", !isRanked && !isStillCounted);
    show("SelfInfoCanvs", isRanked || isStillCounted);
    if (!isRanked && !isStillCounted) return;
    auto* own = get<D_Canvas>("SelfInfoCanvs");
    fill(own, {.rank = m.ownRank,
               .name = ownName(),
               .value = m.ownValue,
               .rewardRank = m.ownRank,
               .kills = m.ownKills,
               .isOwn = true});
    own->Show("RankLabel", isRanked);
    own->Show("CalculateLabel", isStillCounted);
    // Has to come after `fill`, which has just shown rewards for the special value; the empty list
    // replaces them.
    if (isStillCounted) showWorldBossRewards(own, {}, this);  // his reward isn't known yet
}

void WorldBossRankFrame::fill(D_Canvas* canvas, const Row& row) {
    showRank(canvas, {.rank = row.rank, .name = row.name, .points = row.value, .isOwn = row.isOwn});
    canvas->SetText("PointsLabel",
                    engine::formatText(GetTextInfo(resultTexts[m_activity]), amountText(row.value)));
    canvas->Show("BossLabel", m_activity == WBLeader);
    canvas->SetText("BossLabel", timesText(row.kills));
    // Donations are rewarded by amount, the other activities by rank. A player in rank 3 who gave
    // 500 is looked up with 500 for `WBDonation`, and with 3 elsewhere.
    const int64_t rewarded = m_activity == WBDonation ? row.value : row.rewardRank;
    showWorldBossRewards(canvas, WorldBossMgr::GetReward(m_activity, rewarded), this);
}
