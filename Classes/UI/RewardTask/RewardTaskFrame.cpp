#include "Classes/UI/RewardTask/RewardTaskFrame.h"

#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/RewardTask/DraughtFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int BoardSound = 1044, GlowEffect = 23;
constexpr size_t Places = 10;
constexpr int KeepsakesForGuild = 10902;  // `TaskId` of a task `ForGuild`
enum : uint32_t {
    TextTitle = 8100004,
    TextNoBoard = 34367,
    TextToCollect = 40097,
    TextUnknownTip = 42088,
    TextDone = 37215,
    TextAtOnce = 40062,
    TextNoSparks = 40099,
    TextUsedUp = 40085,
    TextNeedsPower = 40600,
    TextMilestone = 40086,
    TextLeft = 40081,
    TextMilestones = 40096
};

void say(uint32_t text, int value) { ::say(formatText(GetTextInfo(text), value)); }

// For sparks, the player can finish tasks at once, and end pauses. Both are possible equally often in a day,
// and have the same prices.
int mostUses() { return rewardTaskTables().rewardTaskUsesMax(RewardTaskTables::QuickFinish); }
int priceAfter(int uses) { return rewardTaskTables().GetRTQuickFinishCost(uses + 1); }

// Whether the player gives coins, dew or keepsakes for the task.
bool takesGifts(const T_RewardTaskInfo& task) {
    return task.MakeId == RewardTasks::TakesResources || task.TaskId == KeepsakesForGuild;
}

std::string progressText(uint32_t progress, int needed) {
    constexpr int inThousands = 100'000;  // this and larger amounts are shown in thousands
    return needed >= inThousands ? formatText("%dk/%dk", progress / 1000, needed / 1000)
                                 : amountText(progress) + "/" + amountText(needed);
}

}  // namespace

std::vector<Goods> rewardsOf(const T_RewardTaskInfo& task) {
    std::vector<Goods> rewards;
    const auto add = [&](const Goods& reward) {
        if (reward.amount > 0) rewards.push_back(reward);
    };
    add({.type = RewardCredits, .amount = task.Cash});
    add({.type = RewardCrystal, .amount = rewardTasks->amount(task.Crystal)});
    add({.type = RewardMoney, .amount = rewardTasks->amount(task.Gold)});
    add({.type = RewardKeepsakes, .amount = rewardTasks->amount(task.HeroChip)});
    add({.type = RewardHonor, .amount = rewardTasks->amount(task.Honor)});
    if (task.HeroID) add({.type = RewardHero, .id = task.HeroID, .amount = task.HeroNum});
    if (task.ItemID) add({.type = RewardItem, .id = task.ItemID, .amount = task.ItemNum});
    constexpr size_t shown = 2;
    if (rewards.size() > shown) rewards.resize(shown);
    return rewards;
}

Goods rewardForTimeLeft(const T_RewardTaskCompleteInfo& board) {
    const auto amount = [&](const std::string& text) {
        const TaskFactors factors{.perTask = board.QuestNum == 1, .forRemainingTime = true};
        return std::max(rewardTasks->amount(text, factors), 1);
    };
    if (board.ItemID) return {.type = RewardItem, .id = board.ItemID, .amount = amount(board.ItemNum)};
    if (!board.HeroChip.empty()) return {.type = RewardKeepsakes, .amount = amount(board.HeroChip)};
    return {.type = RewardHonor, .amount = amount(board.Honor)};
}

// --- Opening

void RewardTaskFrame::Show() {
    if (rewardTasks->state() == RewardTasks::NoBoard) return say(TextNoBoard);
    FormBase::Show();
}

void RewardTaskFrame::OnMapBulletinBoardClick() {
    constexpr int levelForTasks = 3;
    AudioManager::Instance()->PlayEffect(BoardSound);
    AlertFrame* alert = AlertFrame::Instance();
    const Building* lamp = GetMainPlayer()->GetCityCenter();
    if (!lamp || lamp->GetLvl() < levelForTasks) return alert->Show(AlertLampTooSmall);
    if (rewardTasks->state() == RewardTasks::NoBoard) return alert->Show(AlertFirstTaskBoard);
    if (rewardTasks->CanUseRefreshCDCard())
        offerNextBoard();
    else
        Show();
}

void RewardTaskFrame::offerNextBoard() {
    AlertFrame* alert = AlertFrame::Instance();
    const int refreshes = rewardTasks->refreshes;
    const bool isForSale = rewardTaskTables().rewardTaskUsesMax(RewardTaskTables::ClearCooldown);
    if (!isForSale) return alert->Show(AlertTasksPause, {rewardTasks->countdown()});
    if (refreshes >= mostUses()) return alert->Show(AlertNoNewTasks, {refreshes});
    PayAlertFrame::Instance()->DoPay(PayCredits, priceAfter(refreshes), PayRefreshRewardTasks, {refreshes});
}

void RewardTaskFrame::_initUI() {
    FormBase::_initUI();
    find(m_info, "CanvasMain_1.InfoCanvs");
    for (size_t i = 0; i < Places; ++i) {
        m_cells.push_back(get<D_Canvas>(formatText("CanvasMain_1.Tasks.CanvasItem_%d", int(i) + 1)));
        onTap(m_cells[i], this, [this, i] { _taskClick(i); });
    }
    m_left.attach(get<D_Label>("CanvasMain_1.AllCanvas.TimeCanvas.TimeLabel"));
    onClick("CanvasMain_1.InfoCanvs.GoCanvas", &RewardTaskFrame::_goClick);
    onClick("CanvasMain_1.InfoCanvs.NeedCanvas", &RewardTaskFrame::_finishClick);
    onClick("CanvasMain_1.InfoCanvs.GetCanvas", &RewardTaskFrame::_getClick);
    onClick("CanvasMain_1.AllCanvas.FinishCanvas", &RewardTaskFrame::_milestoneClick);
}

void RewardTaskFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain_1.AllCanvas.TimeCanvas.SurplusLabel", TextLeft);
    setText("CanvasMain_1.AllCanvas.GiftLabel", TextMilestones);
    setText("CanvasMain_1.AllCanvas.FinishCanvas.Label", Texts::CollectReward);
}

void RewardTaskFrame::_initData() {
    FormBase::_initData();
    RequestGoSendGetTask(rewardTaskTables().rewardTaskVersion());
    RefreshAllMatter();
}

void RewardTaskFrame::onTimeOver() {
    if (!IsShow()) return;
    Close();
    m_selected = 0;
    constexpr bool takenDown = false;
    if (rewardTasks->state() != RewardTasks::NoBoard)
        AlertFrame::Instance()->Show(AlertTasksGone, {takenDown});
}

// --- The board

void RewardTaskFrame::RefreshAllMatter() {
    if (!IsShow()) return;
    if (rewardTasks->CanUseRefreshCDCard()) {
        Close();
        m_selected = 0;
        return AlertFrame::Instance()->Show(AlertTasksPause, {rewardTasks->countdown()});
    }
    m_left.start(rewardTasks->countdown(), [this] { onTimeOver(); });
    const auto& tasks = rewardTasks->tasks();
    if (!tasks.contains(m_selected)) m_selected = tasks.empty() ? 0 : tasks.begin()->first;
    // First the tasks, then the next place, which is still closed. Further places are hidden.
    size_t place = 0;
    for (const auto& [id, task] : tasks)
        if (place < m_cells.size()) showTask(m_cells[place++], task);
    if (place < m_cells.size()) {
        showClosed(m_cells[place], int(place));
        ++place;
    }
    for (; place < m_cells.size(); ++place) m_cells[place]->setVisible(false);
    showMilestones();
    showSelected();
}

void RewardTaskFrame::showTask(D_Canvas* cell, const ExtBattleTask& task) {
    const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(task.id);
    cell->setVisible(true);
    cell->setTag(task.id);
    cell->Show("SelectBk", task.id == m_selected);
    cell->Show("ImgOK", task.done && !task.collected);
    cell->Show("Closed", false);
    cell->Show("ImgIcon");
    cell->SetPicture("ImgIcon", row ? formatText("icon/task/%s.png", row->ImageIcon) : "ui/res/task/1.png");
    if (task.done)
        cell->SetText("LabelName", task.collected ? Texts::Collected : TextToCollect);
    else
        cell->SetText("LabelName",
                      row ? progressText(task.progress, rewardTasks->needed(*row)) : GetTextInfo(Texts::Bag));
}

// Shows a place with the battle power that opens it.
void RewardTaskFrame::showClosed(D_Canvas* cell, int place) {
    const int power = rewardTaskTables().GetRTOpenPower(uint8_t(place));
    cell->setVisible(power > 0);
    cell->Show("SelectBk", false);
    cell->Show("ImgOK", false);
    cell->Show("ImgIcon", false);
    cell->Show("Closed");
    cell->SetText("Closed.OpenLabel", Texts::BattlePower);
    cell->SetText("LabelName", amountText(power));
}

void RewardTaskFrame::showMilestones() {
    const auto& board = rewardTasks->milestone();
    const T_RewardTaskCompleteInfo* row =
        board ? rewardTaskTables().GetRewardTaskCompleteInfo(board->id) : nullptr;
    D_Canvas* all = get<D_Canvas>("CanvasMain_1.AllCanvas");
    const std::vector<Goods> rewards = row ? rewardTasks->milestoneRewards(*row) : std::vector<Goods>();
    const auto steps = row ? RewardTasks::milestoneSteps(*row) : std::array<int, 3>();
    for (int i = 0; i < int(steps.size()); ++i) {
        auto* gift = all->Find<D_Canvas>(formatText("Gift_%d", i + 1));
        const bool exists = row && i < row->RewardNum && size_t(i) < rewards.size();
        gift->setVisible(exists);
        if (!exists) continue;
        const int needed = steps[size_t(i)];
        const bool reached = i < board->done, collected = i < board->collected;
        auto* reward = gift->Find<D_Canvas>("Reward");
        showReward(reward, rewards[size_t(i)], this);
        reward->SetGray(!reached);
        if (!reached) {
            reward->RemoveAllEvent();
            onTap(reward, this, [needed] { say(TextMilestone, needed); });
        }
        gift->Show("ImgOK", collected);
        if (collected)
            gift->SetText("FinishLabel", Texts::Collected);
        else if (reached)
            gift->SetText("FinishLabel", TextToCollect);
        else
            gift->SetText("FinishLabel", formatText("%d/%d", rewardTasks->collectedTasks(), needed));
    }
    const bool canCollect = board && board->done > board->collected;
    enable("CanvasMain_1.AllCanvas.FinishCanvas", canCollect);
    m_milestoneGlow.stop();
    if (canCollect) m_milestoneGlow.play(GlowEffect, get("CanvasMain_1.AllCanvas.FinishCanvas"));
}

void RewardTaskFrame::_taskClick(size_t place) {
    const auto& tasks = rewardTasks->tasks();
    if (place >= tasks.size()) return say(TextNeedsPower, rewardTaskTables().GetRTOpenPower(uint8_t(place)));
    m_selected = std::next(tasks.begin(), long(place))->first;
    RefreshAllMatter();
}

// --- The chosen task

void RewardTaskFrame::showSelected() {
    ExtBattleTask task;
    const bool hasTask = rewardTasks->GetNormalRewardTask(m_selected, task);
    m_info->setVisible(hasTask);
    if (!hasTask) return;
    const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(m_selected);
    const int needed = row ? rewardTasks->needed(*row) : 0;
    m_info->SetText("NameLabel", row ? uint32_t(row->NameID) : Texts::Bag);
    std::string progress;
    if (row)
        progress =
            task.done ? GetTextInfo(TextDone) : formatText("(%s)", progressText(task.progress, needed));
    m_info->SetText("NumLabel", progress);
    m_info->SetText("MinuteLabel", row ? formatText(GetTextInfo(uint32_t(row->TextId)), needed)
                                       : GetTextInfo(TextUnknownTip));
    constexpr int stars = 3;
    for (int star = 1; star <= stars; ++star)
        m_info->Show(formatText("Star_%d", star), row && star <= row->QuestLevel);
    showRewards(m_info->Find<D_Canvas>("Rewards"), row ? rewardsOf(*row) : std::vector<Goods>(), this);
    showButtons(task, row);
}

void RewardTaskFrame::showButtons(const ExtBattleTask& task, const T_RewardTaskInfo* row) {
    m_getGlow.stop();
    m_info->Show("GetCanvas", task.done);
    m_info->Show("GoCanvas", row && !task.done);
    m_info->Show("NeedCanvas", row && !task.done);
    m_info->Enable("GetCanvas", !task.collected);
    m_info->SetText("GetCanvas.Label", task.collected ? Texts::Collected : Texts::CollectReward);
    if (task.done && !task.collected) m_getGlow.play(GlowEffect, m_info->Find("GetCanvas"));
    if (!row) return;
    m_info->SetText("GoCanvas.Label", takesGifts(*row) ? Texts::Give : Texts::LetsGo);
    // Once the player has paid as often as he can, he can still use Done Stamps.
    const int used = rewardTasks->quickFinishes, most = mostUses();
    const int stamps = used >= most && row->UseCash ? playerItemUse->CanUseItem(DoneStamp) : 0;
    const T_ItemInfo* stamp = stamps ? itemTables().GetItemDBInfo(DoneStamp) : nullptr;
    // A grey button can be tapped, too: it shows why it is grey.
    m_info->Find("NeedCanvas")->SetGray(!row->UseCash || (used >= most && !stamp));
    m_info->SetText("NeedCanvas.Label",
                    stamp ? nameAndCount(GetTextInfo(uint32_t(stamp->NameId)), stamps)
                          : nameAndCount(GetTextInfo(TextAtOnce), std::max(most - used, 0), most));
}

void RewardTaskFrame::_getClick(D_Control*) {
    if (rewardTaskTables().GetRewardTaskInfo(m_selected))
        return RewardAlertFrame::Instance()->goShow(m_selected);
    RequestGainbattletaskaward(m_selected);  // collects the reward at once, since the tables lack this task
}

void RewardTaskFrame::_milestoneClick(D_Control*) {
    if (const auto& board = rewardTasks->milestone()) RewardAlertFrame::Instance()->goShow(board->id);
}

void RewardTaskFrame::_goClick(D_Control*) {
    ExtBattleTask task;
    const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(m_selected);
    if (!row || !rewardTasks->GetNormalRewardTask(m_selected, task)) return;
    if (GameLogic::Instance()->GetState() != StateMainCity) return;
    if (takesGifts(*row)) return askToDonate(*row, task);
    if (row->MakeId == RewardTasks::TakesSoldiers) return DraughtFrame::Instance()->GoShow(m_selected);
    Shortcuts::go(From::RewardTask, row->MakeId, {}, this);
}

void RewardTaskFrame::askToDonate(const T_RewardTaskInfo& row, const ExtBattleTask& task) {
    constexpr int secondsToWait = 3;  // seconds until the player can tap OK
    const Player* player = GetMainPlayer();
    const int needed = rewardTasks->needed(row);
    if (needed < 0) return;
    if (row.MakeId == RewardTasks::ForGuild) {
        if (!Shortcuts::isOpen(From::RewardTask, row.MakeId)) {
            Shortcuts::go(From::RewardTask, row.MakeId);
            return;
        }
        const int missing = needed - int(task.progress);
        const bool isEnough = player->GetHeroClip() >= missing;
        return AlertFrame::Instance()->Show(isEnough ? AlertGiveKeepsakes : AlertTooFewKeepsakes,
                                            {row.TaskId, missing, row.TextId}, this);
    }
    const bool takesCoins = row.TaskType == RewardTasks::TakesCoins;
    const auto held = takesCoins ? player->GetMoney() : player->GetCrystal();
    if (held >= needed)
        return AlertFrame::Instance()->Show(AlertDonateToTask, {row.TaskId, needed, row.TextId}, this);
    PayAlertFrame::Instance()->DoPay(takesCoins ? PayMoney : PayCrystal, needed, PayDonateToTask,
                                     {row.TaskId, needed, row.TextId, secondsToWait}, this);
}

void RewardTaskFrame::_finishClick(D_Control*) {
    const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(m_selected);
    if (!row) return;
    if (!row->UseCash) return say(TextNoSparks);
    const int used = std::max(rewardTasks->quickFinishes, 0);
    if (used >= mostUses()) {
        if (playerItemUse->CanUseItem(DoneStamp))
            return FunctionHelp::WantToDo(HelpUseItem, {m_selected, DoneStamp}, this);
        return say(TextUsedUp, used);
    }
    PayAlertFrame::Instance()->DoPay(PayCredits, priceAfter(used), PayFinishRewardTask, {m_selected, used},
                                     this);
}

void RewardTaskFrame::DoQuickFinishTask(uint16_t task) {
    RequestSpeedbattletask(task);
    RewardAlertFrame::Instance()->goShow(task);
}

void RewardTaskFrame::DoDonateResource(uint16_t task) {
    RequestDonateresourcetask(task);
    RewardAlertFrame::Instance()->goShow(task);
}
