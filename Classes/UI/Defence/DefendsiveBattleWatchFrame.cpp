#include "Classes/UI/Defence/DefendsiveBattleWatchFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Platform/base/Helpers.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Boxes = 3;  // the game opens one of them at random

// Turns a control over: shows its front, which shrinks to a line, and then the back.
void turnOver(D_Control* front, D_Control* back) {
    constexpr float seconds = 0.15f;  // for each side
    for (D_Control* side : {front, back}) {
        side->stopActions();
        side->setScale(1);
        side->setVisible(side == front);
    }
    front->run(Sequence::create({ScaleTo::create(seconds, 0, 1), Call::create(bind(front, [front, back] {
                                     front->setVisible(false);
                                     back->setVisible(true);
                                     back->setScaleX(0);
                                     back->run(ScaleTo::create(seconds, 1, 1));
                                 }))}));
}

}  // namespace

void DefendsiveBattleWatchFrame::_initData() {
    WatchFrame::_initData();
    m_continued = false;
    m_speed = 1;
    m_totals.clear();
    m_boxKind = Nothing;
    show("CanvasBox", false);
    if (isPlaying()) prepare();
}

std::string DefendsiveBattleWatchFrame::battleName() const {
    return Player::GetDefensiveBattleName(playerDefence->currentNight);
}

void DefendsiveBattleWatchFrame::requestAttackers() {
    show("CanvasBox", false);
    m_boxKind = Nothing;
    SetStatus(WatchBattle);
    m_course.speed->set(m_speed);
    ResquestInstanceInfo(playerDefence->currentNight, m_continued);
}

void DefendsiveBattleWatchFrame::RequestFinishBattle() {
    if (status() == WatchBattle) m_speed = m_course.speed->factor();
    WatchFrame::RequestFinishBattle();
}

// --- Results from the server

void DefendsiveBattleWatchFrame::RespInstanceStatus(const MSG_RESP_INSTANCE_STATUS& m) {
    constexpr uint8_t lost = 0, won = 1;  // other results are ignored
    if (!isPlaying() || status() != WatchWaitingStatus) return;
    if (m.won == lost) return report(DefensiveBattleReportFrame::Lost);
    if (m.won != won) return;
    m_continued = true;
    const bool hasBox = m.box == 1;
    if (!hasBox) return SetStatus(WatchBattleDelay);
    SetStatus(WatchWaitReward);
    RequestInstanceReward(uint8_t(randomBetweenInt(Boxes, 0)));
}

void DefendsiveBattleWatchFrame::RespInstanceReward(const MSG_RESP_INSTANCE_REWARD& m) {
    if (!isPlaying() || status() != WatchWaitReward) return;
    m_boxKind = m.kind;
    m_boxAmount = m.amount;
    m_totals[m.kind] += m.amount;
    if (m.amount2) m_totals[m.kind2] += m.amount2;
    SetStatus(WatchBattleDelay);
}

void DefendsiveBattleWatchFrame::BattleDelayEnd() {
    if (m_boxKind == Nothing)
        TryStartNextBattle();
    else
        ShowReward();
}

void DefendsiveBattleWatchFrame::ShowReward() {
    SetStatus(WatchReward);
    const T_DefensiveBattleRewardInfo* row =
        defenceTables().GetDefensiveBattleRewardInfo(uint16_t(m_boxKind));
    show("CanvasBox", true);
    setText("CanvasBox.CanvasReward.LabelRewardNum", formatText("+%d", m_boxAmount));
    setText("CanvasBox.CanvasReward.LabelReward", row ? GetTextInfo(uint32_t(row->TextId)) : "");
    if (row) setPicture("CanvasBox.CanvasReward.Img", row->Image);
    turnOver(get("CanvasBox.CanvasBox"), get("CanvasBox.CanvasReward"));
}

void DefendsiveBattleWatchFrame::ShowRewardDone() {
    show("CanvasBox", false);
    // The defence ends after `lastNight`, even if the table of levels has more nights.
    if (playerDefence->currentNight == Defence::lastNight())
        report(DefensiveBattleReportFrame::Won);
    else
        TryStartNextBattle();
}

// --- The next night

void DefendsiveBattleWatchFrame::TryStartNextBattle() {
    const uint16_t night = playerDefence->currentNight;
    const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByBattleID(night);
    if (!level || night >= level->EndID) return report(DefensiveBattleReportFrame::Won);
    playerDefence->currentNight = uint16_t(night + 1);
    prepare();
}

void DefendsiveBattleWatchFrame::report(DefensiveBattleReportFrame::Mode result) {
    finish();
    DefensiveBattleReportFrame::Instance()->Show(result, m_totals);
}
