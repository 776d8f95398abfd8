#include "Classes/UI/Battle/VisitFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "engine/base/FormatText.h"

void VisitFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    bindStores("SelfMoneyCanvs", "SelfCrystalCanvs");
    onClick("CanvasExit", &VisitFrame::_btnClick);
    onClick("BtnLike", [this] { praise(); });
}

void VisitFrame::_initData() {
    PlayerInfoFrame::_initData();
    const Player* player = GetMainPlayer();
    setText("NameLabel", ChoosePlayer::Instance()->GetName());
    setText("ForceCanvs.ForceLabel", std::to_string(player->GetBattlePower()));
    setText("ForceCanvs.NameLabel", player->GetName());
    for (int type :
         {MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged, CreditChanged, HonorChanged})
        UpdatePlayerInfoData(type, false);
    // Players can praise towns only in the partner's edition.
    const bool partner = IsVelmoraVersion();
    const ChoosePlayer* host = ChoosePlayer::Instance();
    show("NameLabel", !partner);
    show("TargetNobilityCanvs", partner);
    setText("TargetNobilityCanvs.NameLabel", host->GetName());
    setText("TargetNobilityCanvs.LabelBattlePower", std::to_string(host->GetBattlePower()));
    if (const T_NobilityInfo* rank = host->GetNobilibyInfo()) {
        setPicture("TargetNobilityCanvs.ImageNobility", rank->Icon);
        setPicture("TargetNobilityCanvs.ImageNobilityNum", rank->Icon1);
    }
    showPraise(partner ? int(host->praise) : 0);
}

void VisitFrame::showPraise(int praise) {
    constexpr uint16_t praiseTask = 28;
    show("BtnLike", praise != ChoosePlayer::NoPraise);
    enable("BtnLike", praise == ChoosePlayer::MayPraise);
    show("BtnLike.LabelLikeNum", praise == ChoosePlayer::PraisedEnough);
    if (const TaskLevelInfo* task = taskTables().GetTaskLevelInfo(praiseTask, 1))
        setText("BtnLike.LabelLikeNum", engine::formatText("%d/%d", task->Num, task->Num));
}

void VisitFrame::praise() {
    const int64_t host = ChoosePlayer::Instance()->GetUserId();
    RequestAddFriendPraise(host);
    enable("BtnLike", false);
    VelmoraPromptFrame::Instance()->Show(MSG_REQUEST_NOTIFYFRIEND::Likes, {host});
}

void VisitFrame::_btnClick(D_Control*) {
    ChoosePlayer::Instance()->ResetAll();
    GameStateMgr::Instance()->PopGameState(StateVisit);
}
