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
    const ChoosePlayer* host = ChoosePlayer::Instance();
    setText("NameLabel", host->GetName());
    setText("ForceCanvs.ForceLabel", std::to_string(player->GetBattlePower()));
    setText("ForceCanvs.NameLabel", player->GetName());
    for (int type :
         {MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged, CreditChanged, HonorChanged})
        UpdatePlayerInfoData(type, false);
    // The partner's edition also shows the host's rank and battle power.
    show("NameLabel", !IsVelmoraVersion());
    show("TargetNobilityCanvs", IsVelmoraVersion());
    setText("TargetNobilityCanvs.NameLabel", host->GetName());
    setText("TargetNobilityCanvs.LabelBattlePower", std::to_string(host->GetBattlePower()));
    if (const T_NobilityInfo* rank = host->GetNobilibyInfo()) {
        setPicture("TargetNobilityCanvs.ImageNobility", rank->Icon);
        setPicture("TargetNobilityCanvs.ImageNobilityNum", rank->Icon1);
    }
    showPraiseButton();
}

void VisitFrame::showPraiseButton() {
    constexpr uint16_t praiseTask = 28;
    // Players can praise towns only in the partner's edition.
    const int praise =
        IsVelmoraVersion() ? ChoosePlayer::Instance()->praise : uint8_t(ChoosePlayer::NoPraise);
    show("BtnLike", praise != ChoosePlayer::NoPraise);
    enable("BtnLike", praise == ChoosePlayer::MayPraise);
    // The number is only shown when the player can praise nobody else today: he has reached the limit.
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
