#include "Classes/UI/HeroBattle/HeroBattleWatchFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/UI/Defence/NightRewards.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextHeroAndLevel = 994321 };
const std::string Panel = "ResultCanvas.", Box = Panel + "Pane.CanvasBox1";  // `Box` has the rewards

}  // namespace

void HeroBattleWatchFrame::_initUI() {
    WatchFrame::_initUI();
    for (const char* exit : {"BtnReturnHome", "FailBtnCavas.FailBtnReturnHome"})
        onClick(Panel + exit, [this] { ReturnHome(); });
    onClick(Panel + "FailBtnCavas.BtnStrong", [this] {
        ReturnHome();  // also opens the window of invaders, which is closed again here
        Screens::close("HeroBattleFrame");
        BattleFinale::openAdvice();
    });
}

void HeroBattleWatchFrame::_setText() {
    WatchFrame::_setText();
    for (const char* exit : {"BtnReturnHome.Label", "FailBtnCavas.FailBtnReturnHome.Label"})
        setText(Panel + exit, Texts::Leave);
    setText(Panel + "FailBtnCavas.BtnStrong.Label", Texts::GetBetter);
}

void HeroBattleWatchFrame::_initData() {
    WatchFrame::_initData();
    m_invadersRequested = false;
    m_reward = {};
    show("ResultCanvas", false);
    enable("CanvasCenter.BtnEndBattle");
    if (isPlaying()) prepare();
}

void HeroBattleWatchFrame::Close(bool animated) {
    m_result.stop();
    WatchFrame::Close(animated);
}

std::string HeroBattleWatchFrame::battleName() const {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(playerHeroBattle->hero);
    return formatText(GetTextInfo(TextHeroAndLevel),
                      hero ? GetTextInfo(uint32_t(hero->NameID)) : std::string(),
                      HeroBattle::shown(playerHeroBattle->level));
}

// Requests the attackers. The player can look at the map until they arrive.
void HeroBattleWatchFrame::requestAttackers() {
    show("ResultCanvas", false);
    if (!std::exchange(m_invadersRequested, true)) RequestHeroBattleHero();
}

void HeroBattleWatchFrame::BattleBegin(int attackers) {
    // The player may have given up before the attackers arrived.
    if (!isPlaying() || status() != WatchPrepare) return;
    WatchFrame::BattleBegin(attackers);
    SetStatus(WatchBattle);
}

// --- Answers of the server

void HeroBattleWatchFrame::RespHeroBattleResult(const MSG_RESP_HERO_INVADE_RESULT& m) {
    if (!isPlaying() || status() != WatchWaitingStatus) return;
    if (m.won > 1) return;  // an unknown result
    if (!m.won) {
        showResult(false);
        return finish();
    }
    const int32_t cleared = std::max<int32_t>(playerHeroBattle->cleared, playerHeroBattle->level);
    playerHeroBattle->cleared = std::min(cleared, HeroBattle::levels());
    SetStatus(WatchWaitReward);
    RequestHeroBattleReward();
}

void HeroBattleWatchFrame::RespHeroBattleReward(const MSG_RESP_HERO_INVADE_REWARD& m) {
    if (!isPlaying() || status() != WatchWaitReward) return;
    if (m.refused) {  // there is no reward, but the invader is beaten all the same
        showResult(true);
        show(Box, false);
        gather();
        return finish();
    }
    m_reward = m;
    SetStatus(WatchBattleDelay);
}

void HeroBattleWatchFrame::showResult(bool won) {
    show("ResultCanvas", true);
    show(Panel + "FailBtnCavas", !won);
    show(Panel + "BtnReturnHome", won);
    show(Box, won);
    showOwnLosses(get<D_Canvas>(Panel + "Pane.Losses"));
    enable("CanvasCenter.BtnEndBattle", false);
    gather();
    BattleFinale::show(m_result, get<D_Canvas>(Panel + "EffectCanvas"),
                       {.won = won, .light = BattleFinale::NightLight});
}

void HeroBattleWatchFrame::gather() {
    BattleFinale::gather(get<D_Canvas>(Panel + "EffectCanvas"), get<D_Canvas>(Panel + "Pane"),
                         {get(Panel + "BtnReturnHome"), get(Panel + "FailBtnCavas")});
}

void HeroBattleWatchFrame::ShowReward() {
    SetStatus(WatchReward);
    showResult(true);
    const auto fillCell = [this](int place, const Goods& reward) {
        showNightReward(get<D_Canvas>(formatText("%s.Reward_%d", Box, place)), reward, this);
        setText(formatText("%s.Name_%d", Box, place), rewardName(nightGoods(reward)));
    };
    // The first reward has no id: if it is an item or a hero, its id is in `amount`.
    fillCell(1, {.type = m_reward.kind, .amount = m_reward.amount});
    const bool hasSecond = m_reward.kind2 == NightHeroSoul;
    for (const char* part : {".Reward_2", ".Name_2"}) show(Box + part, hasSecond);
    if (hasSecond) fillCell(2, {.type = m_reward.kind2, .id = m_reward.id2, .amount = m_reward.amount2});
    centerRewards(get<D_Canvas>(Box));
}

void HeroBattleWatchFrame::ReturnHome() {
    if (GameLogic::Instance()->GetState() != StateHeroInvasion) return;
    m_result.stop();
    playerHeroBattle->hero = playerHeroBattle->level = 0;
    WatchFrame::ReturnHome();
    Screens::show("HeroBattleFrame");
}
