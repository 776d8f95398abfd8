#include "Classes/UI/BestOfThree/Best3RacingFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/BestOfThree/Best3TeamFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextOneIsEmpty = 34344,
    TextTitle = 34477,
    TextShop = 34480,
    TextSeason = 34481,
    TextScore = 34484
};
constexpr int RewardEffect = 23, BadgeEffect = 33, HighBadgeEffect = 38;
constexpr float RefreshPause = 3;  // seconds
const std::string Left = "CanvasMain.CanvsTop.CanvasLeft.", Right = "CanvasMain.CanvsTop.CanvasRight.",
                  Own = "RankCanvas.SelfInfoCanvs.";

BestOfThree& model() { return *BestOfThree::Instance(); }

std::string levelIcon(int level) {
    const T_Best3_Level* row = arenaTables().GetBest3LvlInfo(uint8_t(level));
    return row ? row->Icon : "";
}

// The hero whose picture is shown; another one if this version doesn't know `kind`.
const T_HeroInfo* faceOf(uint16_t kind) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(kind);
    return hero ? hero : heroTables().GetHeroInfo(SomebodyElse);
}

}  // namespace

void Best3RacingFrame::Show() {
    openOrUpdate();
    StepManager* guides = StepManager::Instance();
    guides->Pause();
    guides->CheckGuideByFormShow(Guide::Best3);
}

void Best3RacingFrame::_initUI() {
    FormBase::_initUI();
    find(m_opponents, "CanvasMain.CanvasEnemy.ListBoxEnemy");
    m_battles.attach(this, Left + "CountCanvs", Best3Ticket);
    m_pager.attach(this, get<D_Canvas>("RankCanvas.PageCanvs"),
                   [](int page) { RequestBest3Ranking(uint32_t(page)); });
    onClick("HelpCanvas", [this] { EventHelpFrame::Instance()->Show(this, EventHelpBestOfThree); });
    onClick("BackImg", [this] { _changeTab(Home); });
    onClick(Right + "LvlCanvs", [this] { _changeTab(Levels); });
    onClick(Left + "Reward", [this] { ItemShopFrame::Instance()->Show(Best3Shop, this); });
    onClick(Left + "Ranklist", [this] { _changeTab(Ranking); });
    onClick(Left + "Team", [this] { Best3TeamFrame::Instance()->Show(Best3TeamFrame::Lineups, this); });
    for (const std::string& icon : {Left + "ScoreImg", Own + "CupImg", Own + "CashImg"})
        onClick(icon, &Best3RacingFrame::_IconClick);
    onClick("CanvasMain.RefreshCanvs", [this] {
        if (m_cooldown > 0 || !model().ReqBest3Refresh()) return;
        m_cooldown = RefreshPause;
        showRefresh();
    });
    onClick(Own + "GetCanvas", [] { RequestBest3Reward(); });
    onClick(
        "CanvasShade", [this] { _hidePopUI(); }, Silent);
    onClick("CanvasPop.CloseImg", [this] { _hidePopUI(); });
    onClick("CanvasPop.FightCanvas", [this] {
        const int64_t opponent = m_shownOpponent;  // `_hidePopUI` forgets it
        _hidePopUI();
        challenge(opponent);
    });
}

void Best3RacingFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText(Right + "TitleLabel", TextSeason);
    setText(Left + "LeftTimes", Texts::AttacksLeft);
    setText(Left + "ScoreTitle", TextScore);
    setText(Left + "Reward.LabelTitle", TextShop);
    setText(Left + "Ranklist.LabelTitle", Texts::Ranking);
    setText(Left + "Team.LabelTitle", Texts::Lineup);
    setText("CanvasPop.FightCanvas.Label", Texts::Fight);
    setText(Own + "TipLabel", Texts::ClimbHigher);
    setText(Own + "GetCanvas.Label", Texts::CollectReward);
}

void Best3RacingFrame::_initData() {
    FormBase::_initData();
    m_ranking = {};
    m_pager.forget();
    get<D_ListBox>("RankCanvas.RankList")->RemoveAll();
    _changeTab(m_tab);
}

void Best3RacingFrame::_changeTab(E_Best3RacingFrameTab tab) {
    m_tab = tab;
    show("CanvasMain", tab == Home);
    show("HelpCanvas", tab == Home);
    show("BackImg", tab != Home);
    show("RankCanvas", tab == Ranking);
    show("CanvasIntro", tab == Levels);
    _hidePopUI();
    switch (tab) {
        case Home:
            m_cooldown = 0;  // `Update` doesn't count it down after the season
            _updateRacingInfo();
            return _updateOpponentInfo();
        case Levels: return _initIntroUI();
        case Ranking: return openRanking();
    }
}

// Shows the page that has arrived last. If there is none yet, requests the player's page if he is among the best
// 100, otherwise the first one.
void Best3RacingFrame::openRanking() {
    const bool hasPage = m_ranking.total > 0;
    show("RankCanvas.LabelLoading", !hasPage);
    if (!hasPage) {
        constexpr uint32_t lastShown = 100;
        const uint32_t rank = model().info.rank;
        m_pager.ask(rank && rank <= lastShown ? int(rank - 1) / m_ranking.EntriesAPage : 0);
    }
    _updateRankingInfo();
    if (hasPage) _updateRankMemListBox();
}

void Best3RacingFrame::markReward(const std::string& control) {
    m_reward.stop();
    if (model().info.reward) m_reward.play(RewardEffect, get(control));
}

// --- The player's season

void Best3RacingFrame::_updateRacingInfo() {
    UpdateAddTimeBtn();
    setText(Left + "LabelNum", std::to_string(model().info.score));
    show(Left + "Ranklist.ImgCircular", model().info.reward);
    setPicture(Right + "LvlCanvs.LvlImg", levelIcon(arenaTables().GetBest3Level(model().info.score)));
    markReward(Left + "Ranklist");
    showRefresh();
    Update(0);
}

void Best3RacingFrame::UpdateAddTimeBtn() {
    if (!layout()) return;
    m_battles.show({.left = model().battlesLeft(), .most = arenaTables().best3Limits().BattleNumberMax});
}

void Best3RacingFrame::showRefresh() {
    constexpr engine::Color3 white{255, 255, 255}, blue{120, 190, 255};
    const bool rests = m_cooldown > 0;
    auto* label = get<D_Label>("CanvasMain.RefreshCanvs.CashFreeLabel");
    enable("CanvasMain.RefreshCanvs", !rests);
    label->SetColor(rests ? blue : white);
    label->SetText(
        rests ? std::to_string(int(std::ceil(m_cooldown)))
              : formatText("%d/%d", model().refreshesLeft(), arenaTables().best3Limits().RefreshNumberMax));
}

void Best3RacingFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_cooldown > 0) {
        m_cooldown = std::max(m_cooldown - seconds, 0.f);
        showRefresh();
    }
    if (m_tab != Home) return;
    constexpr bool roundUp = true;
    setText(Right + "TimeLabel", timeLeftText(int64_t(model().remaining), roundUp));
    if (m_badge.isPlaying()) return;
    constexpr int firstHighLevel = 2;
    m_badge.add(BadgeEffect, get(Right + "LvlCanvs.BkImg"));
    if (arenaTables().GetBest3Level(model().info.score) >= firstHighLevel)
        m_badge.add(HighBadgeEffect, get(Right + "LvlCanvs.LvlImg"));
}

// --- Opponents

void Best3RacingFrame::RefreshOpponent() {
    if (!shows(Home)) return;
    _updateRacingInfo();
    _updateOpponentInfo();
}

void Best3RacingFrame::_updateOpponentInfo() {
    const auto opponents = Message::entries(model().info.opponents, model().info.count);
    m_opponents->Build(int(opponents.size()));
    for (int i = 0; i < m_opponents->Count(); ++i) {
        const Best3Opponent& opponent = opponents[size_t(i)];
        auto* row = m_opponents->Data(i)->Find<D_Canvas>("CanvasItem");
        const T_HeroInfo* face = faceOf(opponent.hero);
        row->SetPicture("ImgHero", face ? face->Icon_s : "");
        row->SetText("LabelRank", std::to_string(opponent.score));
        row->SetText("LabelName", text(opponent.name));
        onTap(row, this, [this, user = opponent.userId] { challenge(user); });
    }
}

void Best3RacingFrame::challenge(int64_t opponent) {
    if (!model().battlesLeft()) return say(Texts::OftenEnough);
    if (model().GetBest3EmptyLineup() > 0) return say(TextOneIsEmpty);
    Best3TeamFrame::Instance()->Show(Best3TeamFrame::Order, this, opponent);
}

void Best3RacingFrame::RefreshOpponentLineup(const MSG_RESP_BEST3_OPPONENT_LINEUP& m) {
    if (!shows(Home)) return;
    if (m.result || m_shownOpponent) return _hidePopUI();
    m_shownOpponent = m.userId;
    m_opponents->SetEnabled(false);
    show("CanvasShade");
    show("CanvasPop");
    playBounce(get("CanvasPop"));
    const Best3Opponent* opponent = model().opponent(m.userId);
    setText("CanvasPop.TitleLabel", opponent ? text(opponent->name) : "");
    constexpr bool grey = false;
    auto* rows = get<D_ListBox>("CanvasPop.ListBoxTeam");
    rows->Build(int(m.lineups.size()));
    for (int row = 0; row < rows->Count(); ++row) {
        const Best3Lineup& lineup = m.lineups[size_t(row)];
        for (int i = 0; i < Best3Lineup::Most; ++i) {
            auto* cell = rows->Data(row)->Find<D_Canvas>(formatText("Item_%d", i));
            showNoHero(cell);
            if (i >= lineup.count) continue;
            const Best3Hero& hero = lineup.heroes[i];
            showHeroKind(cell, faceOf(hero.kind), grey);
            cell->Show("LvlLabel");
            cell->SetText("LvlLabel",
                          levelTextApart(heroTables().GetHeroLevel(hero.kind, int32_t(hero.exp))));
        }
    }
}

void Best3RacingFrame::_hidePopUI() {
    m_shownOpponent = 0;
    m_opponents->SetEnabled(true);
    show("CanvasShade", false);
    show("CanvasPop", false);
}

// --- The ranking

void Best3RacingFrame::AppendItem(const MSG_RESP_BEST3_RANKING& m) {
    m_ranking = m;
    m_pager.answered(int(m.page), m.pages());
    if (!shows(Ranking)) return;
    _updateRankingInfo();
    _updateRankMemListBox();
}

void Best3RacingFrame::_updateRankingInfo() {
    const MSG_RESP_BEST3_INFO& info = model().info;
    const bool hasReward = info.reward > 0;
    setPicture(Own + "LvlImg", levelIcon(info.level));
    setText(Own + "RankLabel", std::to_string(info.rank));
    setText(Own + "NumLabel", std::to_string(m_ranking.ownScore));
    show(Own + "TipLabel", !hasReward);
    show(Own + "GetCanvas", hasReward);
    get(Own + "GetCanvas")->SetTouchEnable(hasReward);
    markReward(Own + "GetCanvas");
    // The credits that the player can collect, or else those that his present rank will earn.
    int32_t credits = int32_t(info.reward);
    if (!hasReward && m_ranking.ownScore) credits = arenaTables().GetBest3CreditReward(info.level, info.rank);
    setText(Own + "CashLabel", std::to_string(credits));
}

void Best3RacingFrame::_updateRankMemListBox() {
    auto* list = get<D_ListBox>("RankCanvas.RankList");
    const int before = int(m_ranking.page) * m_ranking.EntriesAPage;  // ranks on earlier pages
    list->Build(std::clamp(int(m_ranking.total) - before, 0, m_ranking.EntriesAPage));
    show("RankCanvas.LabelLoading", false);
    for (int i = 0; i < list->Count(); ++i) {
        const auto& entry = m_ranking.entries[i];
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvs");
        const int rank = before + i + 1;
        showRank(row, {.rank = rank, .name = text(entry.name), .isOwn = uint32_t(rank) == model().info.rank});
        row->SetText("PointsLabel", "");  // this ranking has another label for the score
        row->SetText("ScoreLabel", std::to_string(entry.score));
        const int32_t credits =
            entry.score ? arenaTables().GetBest3CreditReward(m_ranking.level, uint32_t(rank)) : 0;
        row->SetText("CashLabel", std::to_string(credits));
    }
}

void Best3RacingFrame::NotifyGetReward() {
    if (!IsShow()) return;
    _updateRankingInfo();
    show(Left + "Ranklist.ImgCircular", false);
}

// --- All levels

void Best3RacingFrame::_initIntroUI() {
    auto* list = get<D_ListBox>("CanvasIntro.ListBoxLevel");
    int levels = 0;
    while (arenaTables().GetBest3LvlInfo(uint8_t(levels))) ++levels;
    list->Build(levels);
    int32_t from = 1;  // the score with which the level begins
    for (int i = 0; i < levels; ++i) {
        const T_Best3_Level& level = *arenaTables().GetBest3LvlInfo(uint8_t(i));
        auto* row = list->Data(i)->Find<D_Canvas>("CanvasRankItem");
        const auto [least, most] = std::ranges::minmax_element(level.Rewards, {}, &T_Best3_Reward::Credit);
        const bool pays = !level.Rewards.empty();
        row->SetPicture("ImgNobility", level.Icon);
        row->SetText("ScoreLabel", std::to_string(from));
        row->SetText("MoneyLabel", formatText("%d%%", level.Addition));
        row->SetText("CashLabel", formatText("%d~%d", pays ? least->Credit : 0, pays ? most->Credit : 0));
        from = level.MaxScore;
    }
}

void Best3RacingFrame::_doClose() {
    m_badge.stop();
    m_reward.stop();
    m_tab = Home;
    FormBase::_doClose();
}
