// Installs the screens of the Notice Board, and handles their messages.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Logic/Town/SoldierNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/RewardTask/DraughtFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/base/FormatText.h"

namespace {

// Shows on the board in the town whether it is closed, open, has a reward, or pauses.
void NoticeBrandEffect() {
    if (SelfScene* home = SceneManager::GetInstance()->GetSelfScene())
        if (const auto look = rewardTasks->boardLook()) home->SetBulletinBoardStatus(*look);
}

// Called when the server has sent a pause. While the pause lasts, closes the windows for donations, payments
// and rewards. If it is already over, closes the questions about the pause instead.
void closeQuestions() {
    AlertFrame* alert = AlertFrame::Instance();
    playerItemUse->SetItemUseLimit(DoneStamp, 0);  // for the next board, all stamps can be used again
    if (!rewardTasks->CanUseRefreshCDCard()) {
        if (alert->isOpenFor({AlertTasksPause})) alert->Close();
        for (uint16_t item : {DoneStamp, NewTaskSlip}) playerItemUse->CloseUseItemAlertFrame(item);
        return;
    }
    bool hasClosed = false;
    const auto close = [&](BaseFrame* screen, bool isAboutTasks) {
        if (!screen->IsShow() || !isAboutTasks) return;
        screen->Close();
        hasClosed = true;
    };
    close(alert, alert->isOpenFor({AlertDonateToTask}));
    PayAlertFrame* payment = PayAlertFrame::Instance();
    close(payment, payment->isOpenFor({PayFinishRewardTask, PayDonateToTask}));
    close(DraughtFrame::Instance(), true);
    close(RewardAlertFrame::Instance(), RewardAlertFrame::Instance()->isForTask());
    constexpr bool takenDown = true;
    if (hasClosed) alert->Show(AlertTasksGone, {takenDown});
}

// Starts the guide when the player gets his first board. If he has one when he logs in, the guide counts
// as done.
void explain(RewardTasks::State before) {
    if (rewardTasks->state() <= RewardTasks::NoBoard) return;
    if (before == RewardTasks::NoBoard) StepManager::Instance()->PushGuideDelayCheck(Guide::RewardTask);
    if (before == RewardTasks::Unknown) StepManager::Instance()->FinishGuide(Guide::RewardTask);
}

void RespExtBattletaskInfo(const MSG_RESP_EXTBATTLETASKINFO& message) {
    const RewardTasks::State before = rewardTasks->state();
    rewardTasks->SetExtBattletaskInfo(message);
    explain(before);
    if (rewardTasks->state() == RewardTasks::Pausing) closeQuestions();
    RewardTaskFrame::Instance()->RefreshAllMatter();
    NoticeBrandEffect();
}

void RespUpdateBattleTaskInfo(const MSG_RESP_UPDATEBATTLETASKINFO& message) {
    if (const uint16_t collected = rewardTasks->UpdateBattleTaskInfo(message))
        NC::Notify(NC::BoardTaskDone, engine::formatText("fb_content_id:%d", collected));
    RewardTaskFrame::Instance()->RefreshAllMatter();
    DraughtFrame::Instance()->Refresh();
    NoticeBrandEffect();
}

void installQuestions() {
    RewardTaskFrame* board = RewardTaskFrame::Instance();
    PaidActions::on(PayFinishRewardTask, [=](uint16_t task) { board->DoQuickFinishTask(task); });
    PaidActions::on(PayRefreshRewardTasks, [](const PaidArgs&) { RequestRefreshbattletask(); });
    PaidActions::on(PayDonateToTask, [=](uint16_t task) { board->DoDonateResource(task); });
    PaidActions::on(PayRewardTasks, [](const PaidArgs&) { RequestBattletaskguide(); });
    Alerts::ok(AlertDonateToTask, [=](uint16_t task) { board->DoDonateResource(task); });
    Alerts::ok(AlertTasksPause, [](const AlertArgs& a) {
        if (!playerItemUse->CheckUseItemValid(NewTaskSlip))
            FunctionHelp::WantToDo(HelpUseItem, NewTaskSlip, a.caller);
    });
    Alerts::ok(AlertFirstTaskBoard, [](const AlertArgs&) {
        if (GetMainPlayer()->GetMoney() >= RewardTasks::FirstBoardPrice) return RequestBattletaskguide();
        PayAlertFrame::Instance()->DoPay(PayMoney, RewardTasks::FirstBoardPrice, PayRewardTasks, {});
    });
}

// Says that the item can't be used now. Returns false, as a shortcut does that leads nowhere.
bool refuseItem() {
    constexpr uint32_t textNotNow = 42021;
    say(textNotNow);
    return false;
}

}  // namespace

void InstallRewardTasks() {
    Screens::add("RewardTaskFrame", [] { return RewardTaskFrame::Instance(); });
    Screens::add("RewardAlertFrame", [] { return RewardAlertFrame::Instance(); });
    Screens::add("DraughtFrame", [] { return DraughtFrame::Instance(); });
    SoldierNews::soldiersDonated.listen(
        [](uint16_t soldier, int count) { DraughtFrame::Instance()->onSoldiersTaken(soldier, count); });
    PlayerHub::on(PlayerHub::Tick::RewardTask, [](float seconds) {
        rewardTasks->update(seconds);
        NoticeBrandEffect();  // the town may have been loaded again since
    });
    Messages::on<MSG_RESP_EXTBATTLETASKINFO>(RespExtBattletaskInfo);
    Messages::on<MSG_RESP_UPDATEBATTLETASKINFO>(RespUpdateBattleTaskInfo);
    Messages::on<MSG_RESP_REMAINTIMETASKAWARD>([](auto& m) {
        const uint16_t award = rewardTasks->RemainTimeTaskAward(m);
        playerNotices->tell([=] { RewardAlertFrame::Instance()->goShow(award); });
    });
    installQuestions();
    CItemMgr::onCountChanged([](ItemInfo item) {
        if (item.id == DoneStamp) RewardTaskFrame::Instance()->RefreshAllMatter();
    });
    // Items in the bag: a stamp finishes a task while a board is open, a slip brings the next board during a
    // pause.
    Shortcuts::on("RewardTaskFrame::UseDoneStamp", [](const ScreenTarget&) {
        if (rewardTasks->CanUseRefreshCDCard()) return refuseItem();
        RewardTaskFrame::Instance()->Show();
        return true;
    });
    Shortcuts::on("RewardTaskFrame::UseNewTaskSlip", [](const ScreenTarget&) {
        if (!rewardTasks->CanUseRefreshCDCard()) return refuseItem();
        AlertFrame::Instance()->Show(AlertTasksPause, {rewardTasks->countdown()});
        return true;
    });
}
