#include "Classes/UI/RewardTask/RewardAlertFrame.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"

namespace {
enum : uint32_t { TextForTask = 40067, TextWellDone = 40088, TextForTime = 40066, TextInTime = 40089 };
}  // namespace

void RewardAlertFrame::goShow(uint16_t task) {
    m_task = task;
    m_forTime = m_last = false;
    m_title = TextForTask;
    m_words = TextWellDone;
    m_rewards.clear();
    if (const T_RewardTaskCompleteInfo* board = rewardTaskTables().GetRewardTaskCompleteInfo(task))
        chooseBoardReward(*board);
    else if (const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(task))
        m_rewards = rewardsOf(*row);
    else
        return;
    Show();
}

void RewardAlertFrame::chooseBoardReward(const T_RewardTaskCompleteInfo& board) {
    if (board.MakeId == RewardTasks::ForTimeLeft) {
        m_title = TextForTime;
        m_words = TextInTime;
        m_rewards = {rewardForTimeLeft(board)};
        m_forTime = true;
        return;
    }
    // The rewards of all steps that the player has reached, and not collected yet.
    const ExtBattleTask steps = rewardTasks->milestone().value_or(ExtBattleTask{});
    const std::vector<Goods> all = rewardTasks->milestoneRewards(board);
    if (steps.done <= all.size())
        for (size_t i = steps.collected; i < steps.done; ++i) m_rewards.push_back(all[i]);
    m_last = steps.done == board.RewardNum;
}

void RewardAlertFrame::ShowCBReward(const MSG_RESP_CONSORTIA_BATTLE_REWARD& m) {
    m_task = 0;
    m_title = Texts::Reward;
    m_words = TextWellDone;
    m_rewards = {{.type = RewardHonor, .amount = int32_t(m.honor)},
                 {.type = RewardScore, .amount = int32_t(m.score)}};
    Show();
}

void RewardAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", [this] { collect(); });
}

void RewardAlertFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void RewardAlertFrame::_initData() {
    FormBase::_initData();
    SetTitle(GetTextInfo(m_title));
    setText("NameLabel", m_words);
    auto* rewards = get<D_Canvas>("CanvasMain.Rewards");
    showRewards(rewards, m_rewards, this);
    centerRewards(rewards);
}

bool RewardAlertFrame::hasRoom() const {
    const CItemMgr* items = CItemMgr::Instance();
    FormBase* board = RewardTaskFrame::Instance();
    std::vector<ItemInfo> things;
    for (const Goods& reward : m_rewards) {
        if (reward.type == RewardHero && items->judgeHeroIsFull(reward.amount, board)) return false;
        if (reward.type == RewardItem) things.push_back({uint16_t(reward.id), uint16_t(reward.amount)});
    }
    return things.empty() || !items->CheckBunchItemsIsFull(things, board);
}

void RewardAlertFrame::collect() {
    if (m_task) {
        if (!hasRoom()) return;
        RequestGainbattletaskaward(m_task);
    }
    Close(true);
    back(Collected);
}

void RewardAlertFrame::back(Ending ending) {
    if (!m_task) return Screens::showAgain("ConsortiaActivityFrame");
    const bool isBoardFinished = m_forTime || (m_last && ending == Collected);
    if (!isBoardFinished) RewardTaskFrame::Instance()->ShowFrame();
}

void RewardAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    back(Declined);
}
