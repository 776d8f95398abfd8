#include "Classes/UI/Defence/DefendsiveBattleWatchFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Defence/NightRewards.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr int Boxes = 3;
constexpr float Turn = 0.15f;
}  // namespace

void DefendsiveBattleWatchFrame::_initData() {
    WatchFrame::_initData();
    m_continued = false;
    m_pace = 1;
    m_totals.clear();
    m_kind = Nothing;
    show("CanvasBox", false);
    if (isPlaying()) prepare();
}

std::string DefendsiveBattleWatchFrame::battleName() const {
    return Player::GetDefensiveBattleName(playerDefence->battle);
}

void DefendsiveBattleWatchFrame::requestAttackers() {
    show("CanvasBox", false);
    m_kind = Nothing;
    SetStatus(WatchBattle);
    m_course.speed->set(m_pace);
    ResquestInstanceInfo(playerDefence->battle, m_continued);
}

void DefendsiveBattleWatchFrame::RequestFinishBattle() {
    if (status() == WatchBattle) m_pace = m_course.speed->factor();
    WatchFrame::RequestFinishBattle();
}

// --- Results from the server

void DefendsiveBattleWatchFrame::RespInstanceStatus(const MSG_RESP_INSTANCE_STATUS& m) {
    enum : uint8_t { lost = 0, won = 1 };
    if (!isPlaying() || status() != WatchWaitingStatus) return;
    if (m.won == lost) return report(Result::Lost);
    if (m.won != won) return;
    m_continued = true;
    if (m.box != 1) return SetStatus(WatchBattleDelay);
    SetStatus(WatchWaitReward);
    RequestInstanceReward(uint8_t(randomBetweenInt(Boxes, 0)));
}

void DefendsiveBattleWatchFrame::RespInstanceReward(const MSG_RESP_INSTANCE_REWARD& m) {
    if (!isPlaying() || status() != WatchWaitReward) return;
    m_kind = m.kind;
    m_amount = m.amount;
    m_totals[m.kind] += m.amount;
    if (m.amount2) m_totals[m.kind2] += m.amount2;
    SetStatus(WatchBattleDelay);
}

void DefendsiveBattleWatchFrame::BattleDelayEnd() { m_kind == Nothing ? TryStartNextBattle() : ShowReward(); }

void DefendsiveBattleWatchFrame::ShowReward() {
    SetStatus(WatchReward);
    const T_DefensiveBattleRewardInfo* row = defenceTables().GetDefensiveBattleRewardInfo(uint16_t(m_kind));
    show("CanvasBox", true);
    setText("CanvasBox.CanvasReward.LabelRewardNum", formatText("+%d", m_amount));
    setText("CanvasBox.CanvasReward.LabelReward", row ? GetTextInfo(uint32_t(row->TextId)) : "");
    if (row) setPicture("CanvasBox.CanvasReward.Img", row->Image);
    flip("CanvasBox.CanvasBox", "CanvasBox.CanvasReward");
}

// Turns a control over, so that `other` is visible: a box shows what is in it.
void DefendsiveBattleWatchFrame::flip(const std::string& side, const std::string& other) {
    D_Control *front = get(side), *back = get(other);
    for (D_Control* one : {front, back}) {
        one->stopActions();
        one->setScale(1);
        one->setVisible(one == front);
    }
    front->run(Sequence::create({ScaleTo::create(Turn, 0, 1), Call::create(bind(front, [front, back] {
                                     front->setVisible(false);
                                     back->setVisible(true);
                                     back->setScaleX(0);
                                     back->run(ScaleTo::create(Turn, 1, 1));
                                 }))}));
}

void DefendsiveBattleWatchFrame::ShowRewardDone() {
    show("CanvasBox", false);
    if (playerDefence->battle == Defence::lastNight())
        report(Result::Won);
    else
        TryStartNextBattle();
}

// --- The next night

void DefendsiveBattleWatchFrame::TryStartNextBattle() {
    const uint16_t night = playerDefence->battle;
    const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByBattleID(night);
    if (!level || night >= level->EndID) return report(Result::Won);
    playerDefence->battle = uint16_t(night + 1);
    prepare();
}

void DefendsiveBattleWatchFrame::report(Result result) {
    finish();
    DefensiveBattleReportFrame::Instance()->Show(
        result == Result::Lost ? DefensiveBattleReportFrame::Lost : DefensiveBattleReportFrame::Won,
        m_totals);
}
