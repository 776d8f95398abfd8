#include "Classes/UI/Battle/VisitFrame.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Widgets/D_Label.h"

void VisitFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    bindStores("SelfMoneyCanvs", "SelfCrystalCanvs");
    onClick("CanvasExit", &VisitFrame::_btnClick);
    // Only the partner's players praise towns.
    for (const char* partners : {"TargetNobilityCanvs", "BtnLike"})
        if (D_Control* control = optional(partners)) control->setVisible(false);
}

void VisitFrame::_initData() {
    PlayerInfoFrame::_initData();
    const Player* player = GetMainPlayer();
    const auto show = [this](const char* path, const std::string& text) {
        if (auto* label = optional<D_Label>(path)) label->SetText(text);
    };
    show("NameLabel", ChoosePlayer::Instance()->GetName());
    show("ForceCanvs.ForceLabel", std::to_string(player->GetBattlePower()));
    show("ForceCanvs.NameLabel", player->GetName());
    for (int type :
         {MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged, CreditChanged, HonorChanged})
        UpdatePlayerInfoData(type, false);
}

void VisitFrame::_btnClick(D_Control*) {
    ChoosePlayer::Instance()->ResetAll();
    GameStateMgr::Instance()->PopGameState(StateVisit);
}
