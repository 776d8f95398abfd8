#include "Classes/UI/Uncharted/UNC_AlertFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextRank = 36025,
    TextDown = 122003,
    TextResetTip = 122005,
    TextBest = 122006,
    TextScoreNow = 122007,
    TextSeason = 122018,
    TextScore = 122019,
    TextFreeReset = 122028
};

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }
int resetPrice() { return StaticDB_Uncharted::Instance()->GetMightLim()->PayRefreshPrice; }  // in sparks

}  // namespace

void UNC_AlertFrame::Show(E_UNC_AlertFrameTab tab) {
    m_tab = tab;
    openOrUpdate();
}

void UNC_AlertFrame::_initUI() {
    FormBase::_initUI();
    m_okPlace = get("SubMitCanvas");
    onClick("SubMitCanvas", [this] { accept(); });
    onClick("ResetCanvas.ResetConfirm", [this] { reset(); });
    onClick("RankCanvas", [] {
        if (UnchartedPlayer::Instance()->IsOperateable()) Screens::show("UNC_RankFrame");
    });
}

void UNC_AlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::OneMoment));
    setText("SubMitCanvas.Label", Texts::Ok);
    setText("RankCanvas.Label", Texts::Ranking);
    setText("ResetCanvas.TipLabel", TextResetTip);
    setText("RewardCanvas.SeasonLabel", TextSeason);
    setText("RewardCanvas.RewardLabel", Texts::WhatYouWin);
}

void UNC_AlertFrame::_initData() {
    FormBase::_initData();
    show("SubMitCanvas", m_tab != FloorReset);
    show("InfoCanvs", m_tab == NextFloor || m_tab == SeasonStatus);
    show("ResetCanvas", m_tab == FloorReset);
    show("RewardCanvas", m_tab == RewardOfSeason);
    switch (m_tab) {
        case NextFloor: setText("InfoCanvs.TipLabel", TextDown); break;
        case FloorReset: showReset(); break;
        case RewardOfSeason: showReward(); break;
        case SeasonStatus: break;  // `Update` writes its text
    }
    Update();
}

// Shows the reward for a season that is over.
void UNC_AlertFrame::showReward() {
    const auto& result = lands().reward();
    setText("RewardCanvas.ScoreLabel", formatText(GetTextInfo(TextScore), result.score));
    setText("RewardCanvas.RankLabel", formatText(GetTextInfo(TextRank), result.rank));
    std::vector<SeasonReward> rewards;
    for (const auto& entry : Message::entries(result.rewards, result.count))
        rewards.push_back({.type = entry.type, .amount = entry.amount});
    showSeasonRewards(get<D_Canvas>("RewardCanvas"), rewards, this);
}

void UNC_AlertFrame::showReset() {
    const auto& info = lands().info();
    const std::string button = "ResetCanvas.ResetConfirm";
    setText("ResetCanvas.TopLabel", formatText(GetTextInfo(TextBest), info.reference));
    setText("ResetCanvas.CurLabel", formatText(GetTextInfo(TextScoreNow), info.score));
    show(button + ".Price", !info.freeResets);
    constexpr float besidePrice = 8, alone = 66;
    placeFromStart(get(button + ".Label"), info.freeResets ? alone : besidePrice);
    if (info.freeResets) {
        setText(button + ".Label", formatText(GetTextInfo(TextFreeReset), int(info.freeResets)));
    } else {
        setText(button + ".Label", Texts::StartAgain);
        showPrice(get<D_Canvas>(button + ".Price"), {.type = RewardCredits, .amount = resetPrice()});
    }
}

void UNC_AlertFrame::Update() {
    if (!IsShow()) return;
    const bool hasRanking = isAboutSeason() && lands().IsRankActive();
    show("RankCanvas", hasRanking);
    constexpr float aside = 130;  // the ranking's button needs half of the OK button's row
    get("SubMitCanvas")->setPositionX(m_okPlace.x() - (hasRanking ? onwards(uiScaled(aside)) : 0));
    if (m_tab == RewardOfSeason) setText("RewardCanvas.StatusLabel", lands().GetErrorStatusTime());
    if (m_tab == SeasonStatus) setText("InfoCanvs.TipLabel", lands().GetErrorStatusTime());
}

// --- Answers

void UNC_AlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    goHomeIfClosed();
}

void UNC_AlertFrame::accept() {
    Close();
    if (m_tab == NextFloor) lands().UnchartedRefresh(UnchartedDown);
    goHomeIfClosed();
}

// If the player has read that no season runs, he returns to his town.
void UNC_AlertFrame::goHomeIfClosed() {
    if (isAboutSeason() && !lands().IsActive()) UnchartedPlayer::Instance()->ReturnHome();
}

void UNC_AlertFrame::reset() {
    Close();
    if (lands().info().freeResets) return lands().UnchartedRefresh(UnchartedFree);
    if (ownCredit() < resetPrice()) return say(Texts::NeedSparks);
    lands().UnchartedRefresh(UnchartedPaid);
}
