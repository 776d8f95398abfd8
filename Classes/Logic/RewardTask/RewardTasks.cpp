#include "Classes/Logic/RewardTask/RewardTasks.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/Helpers.h"

PerAccount<RewardTasks> rewardTasks{PlayerHub::Clear::RewardTasks};

namespace {
double number(const std::string& text) { return std::strtod(text.c_str(), nullptr); }
}  // namespace

int RewardTasks::countdown() const { return int(std::ceil(m_left)); }

bool RewardTasks::GetNormalRewardTask(uint16_t id, ExtBattleTask& task) const {
    const auto found = m_tasks.find(id);
    if (found == m_tasks.end()) return false;
    task = found->second;
    return true;
}

int RewardTasks::collectedTasks() const {
    return int(std::count_if(m_tasks.begin(), m_tasks.end(), [](auto& t) { return t.second.collected; }));
}

int RewardTasks::GetNeedNum(const std::string& rate, TaskFactors factors) const {
    constexpr float wholeBoard = 960;  // minutes
    constexpr float most = 2e9f;       // so that the result fits an int
    std::vector<std::string> parts, whatAndRate;
    SplitStdString(rate, ",", parts);
    if (parts.size() < 2) return -1;
    SplitStdString(parts[0], "%", whatAndRate);
    const double divisor = number(parts[1]);
    if (whatAndRate.size() < 2 || divisor < 1) return -1;
    float needed = float(number(whatAndRate[1]) / divisor) * float(m_scale);
    if (factors.perTask) needed *= float(m_tasks.size());
    if (factors.forRemainingTime) needed = needed * float(m_remaining) / 60 / wholeBoard;
    if (parts.size() > 2) needed += float(number(parts[2]));
    return std::max(int(std::ceil(std::min(needed, most))), 1);
}

int RewardTasks::needed(const T_RewardTaskInfo& task) const {
    return task.Condition_Rate.empty() ? task.Condition_Num : GetNeedNum(task.Condition_Rate);
}

int RewardTasks::amount(const std::string& text, TaskFactors factors) const {
    if (text.empty()) return 0;
    int plain = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, plain);
    const bool isNumber = error == std::errc() && rest == end;
    return isNumber ? plain : std::max(GetNeedNum(text, factors), 0);
}

std::array<int, 3> RewardTasks::milestoneSteps(const T_RewardTaskCompleteInfo& board) {
    return {board.FistReward, board.SecondReward, board.ThirdReward};
}

std::vector<Goods> RewardTasks::milestoneRewards(const T_RewardTaskCompleteInfo& board) const {
    std::vector<Goods> rewards;
    if (!board.Honor.empty()) rewards.push_back({.type = RewardHonor, .amount = amount(board.Honor)});
    if (board.ItemID)
        rewards.push_back(
            {RewardItem, board.ItemID, amount(board.ItemNum, {.perTask = board.QuestNum == 1})});
    if (board.ItemID2)
        rewards.push_back(
            {RewardItem, board.ItemID2, amount(board.ItemNum2, {.perTask = board.QuestNum2 == 1})});
    return rewards;
}

std::optional<BoardLook> RewardTasks::boardLook() const {
    if (m_state == NoBoard) return BoardClosed;
    if (m_state == Pausing) return m_left > 0 ? BoardPauses : BoardOpen;
    if (m_state != Running) return std::nullopt;
    const bool hasReward = (m_milestone && m_milestone->done > m_milestone->collected) ||
                           std::any_of(m_tasks.begin(), m_tasks.end(),
                                       [](auto& t) { return t.second.done && !t.second.collected; });
    return hasReward ? BoardHasReward : BoardOpen;
}

void RewardTasks::SetExtBattletaskInfo(const MSG_RESP_EXTBATTLETASKINFO& m) {
    const bool isKnown = m.state >= NoBoard && m.state <= Pausing;
    m_state = isKnown ? State(m.state) : Unknown;
    m_left = float(m.seconds);
    m_scale = m.scale;
    quickFinishes = m.quickFinishes;
    refreshes = m.refreshes;
    m_tasks.clear();
    m_milestone.reset();
    for (const ExtBattleTask& task : Message::entries(m.tasks, m.count)) {
        if (rewardTaskTables().IsExtPowerCompleteTask(task.id))
            m_milestone = task;
        else
            m_tasks[task.id] = task;
    }
}

uint16_t RewardTasks::UpdateBattleTaskInfo(const MSG_RESP_UPDATEBATTLETASKINFO& message) {
    const ExtBattleTask task = message.task;
    if (rewardTaskTables().IsExtPowerCompleteTask(task.id)) {
        m_milestone = task;
        return 0;
    }
    const bool wasCollected = std::exchange(m_tasks[task.id], task).collected;
    return !wasCollected && task.collected ? task.id : 0;
}

uint16_t RewardTasks::RemainTimeTaskAward(const MSG_RESP_REMAINTIMETASKAWARD& m) {
    m_remaining = m.remaining;
    return m.task;
}

void RewardTasks::update(float seconds) { m_left = std::max(m_left - seconds, 0.f); }
