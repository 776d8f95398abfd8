#include "Classes/UI/Nobility/BattlePowerAddFrame.h"

#include <algorithm>

#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int AboveEverything = 9999;
constexpr int FirstPowerShown = 150;  // no message below this battle power
constexpr int RankUpEffect = 150, GroundEffect = 154;
constexpr float StaySeconds = 2.5f, LineSeconds = 3, RankSeconds = 0.4f;

}  // namespace

BattlePowerAddFrame::BattlePowerAddFrame() : BaseFrame("BattlePowerAdd.xml") { m_bCenter = true; }

void BattlePowerAddFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveEverything);
    find(m_info, "InfoCanvas");
    find(m_ground, "InfoCanvas.bgEffectImg");
    find(m_rankIcon, "InfoCanvas.ImageNobilityIconPlay");
    find(m_rankNumber, "InfoCanvas.ImageNobilityNum");
    find(m_powerLabel, "InfoCanvas.PowerLabel");
    m_power.attach(m_powerLabel);
    for (int i = 1; auto* line = optional<D_Label>("MsgInfoCanvas.TipLabel_" + std::to_string(i)); ++i) {
        m_lines.push_back(line);
        m_lineColor = line->GetColor();
    }
}

void BattlePowerAddFrame::_setText() {
    BaseFrame::_setText();
    m_info->Find<D_Label>("PowerTitleLabel")->SetTextId(Texts::BattlePower);
}

void BattlePowerAddFrame::_initData() {
    BaseFrame::_initData();
    for (D_Label* line : m_lines) line->SetText("");
    showRank(GetMainPlayer()->GetNobilibyInfo());
    m_power.stop();
    m_info->schedule(bind(this, &BattlePowerAddFrame::closeIfCovered));
}

bool BattlePowerAddFrame::mayShow() {
    const GameFrame* city = GameFrame::Instance();
    return !Screens::isWindowOpen() && !(city && city->isMenuOpen()) && !StepManager::Instance()->IsRunning();
}

// Closes the message when a window or menu opens. It isn't shown again afterwards, since the player has seen
// the gain.
void BattlePowerAddFrame::closeIfCovered(float) {
    if (IsShow() && !mayShow()) Close(false);
}

void BattlePowerAddFrame::showRank(const T_NobilityInfo* rank) {
    if (!rank) return;
    m_rankIcon->SetImage(ImgFile, rank->Icon);
    m_rankNumber->SetImage(ImgFile, rank->Icon1);
}

void BattlePowerAddFrame::SetBattlePower(int gain) {
    Player* player = GetMainPlayer();
    const int power = int(player->GetBattlePower());
    if (power < FirstPowerShown) return;
    const int state = GameLogic::Instance()->GetState();
    if (state != StateMainCity && state != StateSandTable) {
        player->pendingBattlePower = gain;  // replaces an earlier gain: only the last one is shown later
        return;
    }
    // The message would cover what the player reads: the gain is added to the next one.
    if (gain > 0 && !mayShow()) {
        const int64_t sum = std::max<int64_t>(player->pendingBattlePower, 0) + gain;
        player->pendingBattlePower = int(std::min<int64_t>(sum, power));  // a gain can't exceed the power
        return;
    }
    player->pendingBattlePower = 0;
    if (gain < 1) return;
    if (!IsShow()) {
        Show();
        m_power.set(power - gain);
    }
    m_target = power;

    if (!m_rankEffectPlays) {
        const T_NobilityInfo* before = itemTables().GetNobilityInfoByBattlePower(power - gain);
        const T_NobilityInfo* now = itemTables().GetNobilityInfoByBattlePower(power);
        showRank(before);
        if (before && now && now->Might > before->Might) playRankUp();
    }
    if (!m_groundEffect.isPlaying()) m_groundEffect.play(GroundEffect, m_ground);
    m_power.runTo(m_target);
    ShowMsg("+" + std::to_string(gain));
}

void BattlePowerAddFrame::playRankUp() {
    m_rankEffectPlays = true;
    m_rankEffect.play(RankUpEffect, m_rankIcon, [this](int) { _playEnd(); });
    m_rankIcon->run(Sequence::create(
        {FadeOut::create(RankSeconds), Call::create(bind(this, &BattlePowerAddFrame::_FadePlayCompleted))}));
    m_rankNumber->run(FadeOut::create(RankSeconds));
}

void BattlePowerAddFrame::_FadePlayCompleted() {
    showRank(itemTables().GetNobilityInfoByBattlePower(m_target));
    m_rankIcon->run(FadeIn::create(RankSeconds));
    m_rankNumber->run(FadeIn::create(RankSeconds));
    // If the effect can't be played, its end is never reported.
    if (m_rankEffect.isPlaying())
        closeLater();
    else
        _playEnd();
}

void BattlePowerAddFrame::_playEnd() {
    m_rankEffectPlays = false;
    closeLater();
}

void BattlePowerAddFrame::ShowMsg(const std::string& text) {
    if (!m_lines.empty()) {
        D_Label* line = m_lines.front();
        m_lines.pop_front();
        m_lines.push_back(line);
        line->SetText(text);
        line->StopFadeOut();
        line->SetColor(m_lineColor);
        line->FadeOut(LineSeconds);
        // The newest line is the lowest.
        float height = line->getFontContentSize().height, y = 0;
        for (auto it = m_lines.rbegin(); it != m_lines.rend(); ++it, y += height) (*it)->setPosition(0, y);
    }
    closeLater();
}

void BattlePowerAddFrame::closeLater() {
    m_info->stopActions();
    m_info->run(Sequence::create(
        {Delay::create(StaySeconds), Call::create(bind(this, &BattlePowerAddFrame::_CloseFun))}));
}

void BattlePowerAddFrame::_CloseFun() {
    if (m_rankEffectPlays) return;
    g_bDoCheckNotify = true;
    Close(false);
}

void BattlePowerAddFrame::Close(bool animated) {
    if (!IsShow()) return;
    m_info->unschedule(bind(this, &BattlePowerAddFrame::closeIfCovered));
    m_groundEffect.stop();
    m_rankEffect.stop();
    m_rankIcon->stopActions();
    m_rankNumber->stopActions();
    m_info->stopActions();
    m_rankEffectPlays = false;
    BaseFrame::Close(animated);
    // If a building is selected, but no menu or window is open, shows its buttons.
    GameFrame* city = GameFrame::Instance();
    if (city && GetMainPlayer()->GetPickedObject() && !city->isMenuOpen() && !Screens::isWindowOpen())
        city->RefreshTipBtn(GameFrame::AtOnce);
}
