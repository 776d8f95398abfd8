#include "Classes/UI/MainCity/GameFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

GameFrame* GameFrame::Instance() {
    static GameFrame frame;
    return &frame;
}

void GameFrame::Show() {
    NOT_BUILT("GameFrame::Show");
    m_shown = true;
}

void GameFrame::Close() { m_shown = false; }
void GameFrame::Update(float) {}
void GameFrame::UpdatePlayerInfoData(int, bool) { NOT_BUILT("GameFrame::UpdatePlayerInfoData"); }
void GameFrame::SetPlayerName(const char*) { NOT_BUILT("GameFrame::SetPlayerName"); }
void GameFrame::SetLumoxaRound(bool) { NOT_BUILT("GameFrame::SetLumoxaRound"); }
void GameFrame::UpdateVipIcon() { NOT_BUILT("GameFrame::UpdateVipIcon"); }
void GameFrame::UpdateNobilityIcon() { NOT_BUILT("GameFrame::UpdateNobilityIcon"); }
void GameFrame::ReflashTip(int, int) { NOT_BUILT("GameFrame::ReflashTip"); }
void GameFrame::RefreshTipBtn(bool) { NOT_BUILT("GameFrame::RefreshTipBtn"); }
void GameFrame::ClearTip(int) { NOT_BUILT("GameFrame::ClearTip"); }
void GameFrame::UnExpandAll() { NOT_BUILT("GameFrame::UnExpandAll"); }
void GameFrame::ResetControl() { NOT_BUILT("GameFrame::ResetControl"); }
void GameFrame::ResetAll() { NOT_BUILT("GameFrame::ResetAll"); }
void GameFrame::CheckPlayAchievementTask() { NOT_BUILT("GameFrame::CheckPlayAchievementTask"); }
void GameFrame::RefreshHeroManual() { NOT_BUILT("GameFrame::RefreshHeroManual"); }
void GameFrame::NobilityUpLevel(int) { NOT_BUILT("GameFrame::NobilityUpLevel"); }
