/*
 * Shows one of two rankings, each on its own page with its own board, and the player's own row
 * with it. `_initData` forgets the player's entry and opens the board of the chosen tab; the
 * board's callback requests pages with `RequestPlayerRank`, and a page that arrives goes to
 * `AppendItem`. That method hands the rows to the board, with `fill` for the details, and picks
 * out the player's own entry if the page holds it. `showOwn` then draws his row from `m_ownRank`
 * and `m_own`.
 */
#include "Classes/UI/Camp/CampRankFrame.h"

#include "Classes/Data/Goods.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

// The icons in a row of the ranking by floors, and the rows of ResTip.xml with the texts that explain them.
enum : int { TipOfFloor = 47, TipOfTime = 48 };
constexpr std::pair<const char*, int> icons[] = {{"FloorImg", TipOfFloor}, {"TimeImg", TipOfTime}};
// By `E_CampRankFrameTab`.
constexpr RankType types[] = {RankCampDungeon, RankCampBoss};
constexpr const char* pages[] = {"CanvasDungeon", "CanvsBoss"};
// Both arrays are indexed by tab, so each needs 2 entries, as `Boss` is 1.
static_assert(std::size(types) == CampRankFrame::Boss + 1 && std::size(pages) == CampRankFrame::Boss + 1);
enum : uint32_t { TextAgain = 125623, TextOwn = 125624, TextNotRanked = 125653 };

// "02:05.4"
std::string durationText(int32_t milliseconds) {
    // Cuts to whole tenths and doesn't round: 125,480 ms gives 1254 tenths and 125 seconds, so
    // "02:05.4". Negative times count as 0, and the minutes run on past an hour: 3,600,000 ms
    // gives "60:00.0".
    const int tenths = std::max(milliseconds, 0) / 100, seconds = tenths / 10;
    return formatText("%02d:%02d.%01d", seconds / 60, seconds % 60, tenths % 10);
}

}  // namespace

void CampRankFrame::Show(E_CampRankFrameTab tab) {
    m_tab = tab;
    Show();
}

void CampRankFrame::ShowFor(const ScreenTarget& target) { Show(target.tab == Boss ? Boss : Dungeon); }

void CampRankFrame::_initUI() {
    FormBase::_initUI();
    // Each callback captures its tab by value, so a board requests pages of its own ranking
    // whichever tab is open.
    for (int tab = Dungeon; tab <= Boss; ++tab)
        m_boards[tab].attach(this, pages[tab], EntranceCamp,
                             [tab](int page) { RequestPlayerRank(page, types[tab]); });
    onClick("BackImg", [] { Screens::show("CampBossFrame"); });
    onClick("CanvasDungeon.SelfInfoCanvs.ChallengeCanvs", [this] {
        Close();
        playerCamp->AttackCampDungeon(m_own.floor());
    });
}

void CampRankFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Ranking));
    setText("CanvasDungeon.SelfInfoCanvs.TipLabel", TextOwn);
    setText("CanvasDungeon.SelfInfoCanvs.ChallengeCanvs.Label", TextAgain);
    setText("CanvsBoss.SelfInfoCanvs.TipLabel", TextNotRanked);
}

void CampRankFrame::_initData() {
    FormBase::_initData();
    // One window serves both rankings, so an entry found in the other one must be cleared before
    // `showOwn`. Until a page with the player arrives, he is shown as not ranked.
    m_ownRank = 0;
    m_own = {};
    for (int tab = Dungeon; tab <= Boss; ++tab) show(pages[tab], tab == m_tab);
    show("BackImg", m_tab == Boss);
    showOwn();
    m_boards[m_tab].open();
}

void CampRankFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    // A page can arrive when the window has no layout or after the other tab was opened. It is
    // dropped then, since its numbers mean something else in the other ranking.
    if (!layout() || page.type != types[m_tab]) return;
    const auto entries = Message::entries(page.entries, page.count);
    std::vector<RankedPlayer> players;
    for (int i = 0; i < int(entries.size()); ++i) {
        const auto& entry = entries[size_t(i)];
        players.push_back({.userId = entry.user,
                           .name = text(entry.name),
                           .points = entry.extra,  // the damage to the boss; `fill` replaces it for floors
                           .guild = text(entry.guild),
                           .banner = entry.guildMark});
        // Pages without the player leave an entry found earlier as it is, so his row stays while
        // more of the list arrives.
        if (entry.user != ownId()) continue;
        m_ownRank = page.rank(i);
        m_own = entry;
    }
    m_boards[m_tab].show(page.page, page.total, players,
                         [&](D_Canvas* row, int i) { fill(row, page.rank(i), entries[size_t(i)]); });
    showOwn();
}

// For the floors, shows how far the player has come, and how fast. For the boss, shows how often he was
// defeated, and the reward.
void CampRankFrame::fill(D_Canvas* row, int rank, const MSG_RESP_RANKINFO::Entry& entry) {
    if (m_tab == Dungeon) {
        row->SetText("PointsLabel", std::to_string(entry.floor()));
        row->SetText("TimeNumLabel", durationText(entry.floorTime()));
        for (auto [icon, tip] : icons) {
            row->Find(icon)->setTag(tip);
            // A row can be filled more than once, as the player's own row is by each `showOwn`, so
            // the old handlers go before a new one is added.
            row->Find(icon)->RemoveAllEvent();
            onClick(row->Find(icon), &CampRankFrame::_IconClick, Silent);
        }
        return;
    }
    row->SetPicture("BossImg", floorSilhouette(playerCamp->bossRace()));
    row->SetText("BossLabel", timesText(entry.bossDefeats()));
    // Rank 0 means not ranked and isn't looked up. In that case, and for a rank without a reward,
    // `showRewards` gets an empty list.
    const std::vector<Goods>* rewards = rank ? dungeonTables().GetCBRankReward(rank) : nullptr;
    showRewards(row, rewards ? *rewards : std::vector<Goods>(), this);
}

void CampRankFrame::showOwn() {
    auto* own = get<D_Canvas>(std::string(pages[m_tab]) + ".SelfInfoCanvs");
    const bool ranked = m_ownRank > 0;
    // Comes before `fill`, which for floors replaces the points written here with the number of
    // the floor.
    showRank(own, {.rank = m_ownRank, .name = ownName(), .points = m_own.extra, .isOwn = true});
    fill(own, m_ownRank, m_own);
    const std::vector<const char*> ofFloors{"FloorImg", "TimeImg", "TimeNumLabel"},
        ofBoss{"BossImg", "BossLabel"};
    // Without a rank, `fill` has worked from an empty entry, so what it wrote is hidden and the
    // tip is shown instead. The parts differ by tab, and just those of the open page are touched.
    for (const char* part : {"RankLabel", "PointsLabel"}) own->Show(part, ranked);
    for (const char* part : m_tab == Dungeon ? ofFloors : ofBoss) own->Show(part, ranked);
    // The button attacks the floor in `m_own`, so it needs a rank, which shows that the entry has
    // arrived, as well as a floor that may be challenged.
    if (m_tab == Dungeon)
        own->Show("ChallengeCanvs", ranked && playerCamp->IsCampDungeonCanChallenge(m_own.floor()));
    own->Show("TipLabel", !ranked);
}
