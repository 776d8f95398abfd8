#include "Classes/Logic/Tasks/Achievements.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

PerAccount<Achievements> playerAchievements{PlayerHub::Clear::Achievements};

namespace {
constexpr uint8_t FirstMainTask = 100;  // lower ids are achievements
constexpr uint8_t ConnectAccount = 52;  // the achievement for a player who links his account

// Levels of achievements with an event of their own for statistics services.
struct Milestone {
    uint8_t task, level;  // `level`: as in `AchievementTask`, from 0
    NC::Event event;
};
constexpr Milestone milestones[] = {
    {0, 0, NC::LampOfFour},     {0, 1, NC::LampOfTwelve},    {12, 0, NC::SecondSoldier},
    {13, 2, NC::GroundCleared}, {18, 0, NC::KeepsakesFound}, {20, 0, NC::WeekSignedIn},
    {29, 0, NC::KeysFound},     {43, 0, NC::HeroesFought},   {51, 0, NC::PetRaised}};

Signal<> changed;

template <class T>
const T* find(const std::map<uint8_t, T>& table, uint8_t id) {
    auto found = table.find(id);
    return found == table.end() ? nullptr : &found->second;
}

// Whether the achievements' own screen shows this task. The others are listed with the rewards.
bool hasOwnScreen(uint8_t id) {
    const ExtendTaskInfo* row = taskTables().GetTaskInfo(id);
    return row && row->Hide == 0;
}

// Updates the number badges in the town. `achievements`: how many achievements have a reward; -1: counts
// them.
void refreshTips(int achievements = -1) {
    changed();
    City::recount(TipAchievements, achievements);
    City::recount(TipRewards);
}

// Reports a completed level to statistics services.
void report(const AchievementTask& task) {
    NC::Notify(NC::AchievementReached,
               engine::formatText("fb_content_id:%d&fb_level:%d", task.id, task.level));
    for (const Milestone& milestone : milestones)
        if (milestone.task == task.id && milestone.level == task.level) NC::Notify(milestone.event);
}

}  // namespace

void Achievements::onChange(std::function<void()> refresh) { changed.listen(std::move(refresh)); }

const AchievementTask* Achievements::GetAchievementTask(uint8_t id) const { return find(m_tasks, id); }
const AchievementTask* Achievements::GetActiveTask(uint8_t id) const { return find(m_active, id); }
const MSG_RESP_ACTIVETASKCOMMENT_TEMP* Achievements::GetActiveTaskCommentInfo(uint8_t id) const {
    return find(m_descriptions, id);
}
const MSG_RESP_REBATEACHIEVEMENT_INFO_TMP* Achievements::GetRebateachievementInfo(uint8_t id) const {
    return find(m_rebates, id);
}
const AchievementTask* Achievements::GetActiveTaskByMarkId(uint8_t kind) const {
    for (const auto& [id, description] : m_descriptions)
        if (description.kind == kind) return GetActiveTask(id);
    return nullptr;
}

int Achievements::GetAchievementsGainNum() const {
    return int(std::count_if(m_tasks.begin(), m_tasks.end(), [](const auto& entry) {
        return entry.second.isClaimable() && hasOwnScreen(entry.first);
    }));
}

void Achievements::GainAchievementAward(uint8_t id) {
    RequestGainAchieveAward(id);
    const AchievementTask* task = GetAchievementTask(id);
    if (id == ConnectAccount && task && task->level == 0) NC::Notify(NC::AccountConnected);
}

// --- Achievements

// Unlike `GetAchievementsGainNum`, the badge then also counts the main task and tasks that the achievements'
// screen doesn't show. It has to stay so, as all devices do the same.
void Achievements::Server_RespAchievementInfo(const MSG_RESP_ACHIEVEMENTINFO& m) {
    int claimable = 0;
    for (const AchievementTask& task : Message::entries(m.tasks, m.count)) {
        AchievementTask& known = task.id >= FirstMainTask ? m_mainTask : m_tasks[task.id];
        known = task;
        if (task.isClaimable()) ++claimable;
    }
    refreshTips(claimable);
}

void Achievements::Server_RespUpdateAchievementInfo(const MSG_RESP_UPDATEACHIEVEMENT& message) {
    const AchievementTask task = message.task;
    if (task.id >= FirstMainTask) {
        m_mainTask = task;
        return changed();
    }
    const AchievementTask before = std::exchange(m_tasks[task.id], task);
    const bool isNew = before.finished != task.finished || before.taken != task.taken;
    const bool hasReward = task.isClaimable() && hasOwnScreen(task.id);
    if (isNew && hasReward) reached(task.id);
    refreshTips();
    if (GameLogic::Instance()->GetState() == StateMainCity)
        SceneManager::GetInstance()->GetSelfScene()->UpdateCityCenterTip();
    if (hasReward && (isNew || before.level != task.level)) report(task);
}

void Achievements::Server_RespDeleteAchievement(const MSG_RESP_DELETEACHIEVEMENT& message) {
    if (m_tasks.erase(message.task)) refreshTips();
}

// --- Daily tasks

void Achievements::Server_RespActiveTaskInfo(const MSG_RESP_ACHIEVEMENTINFO& m) {
    m_active.clear();
    for (const AchievementTask& task : Message::entries(m.tasks, m.count)) m_active[task.id] = task;
    refreshTips();
}

void Achievements::Server_RespUpdateActiveTask(const MSG_RESP_UPDATEACHIEVEMENT& message) {
    const AchievementTask task = message.task;
    m_active[task.id] = task;
    refreshTips();
}

void Achievements::Server_RespActiveTaskComment(const MSG_RESP_ACTIVETASKCOMMENT& m) {
    for (const MSG_RESP_ACTIVETASKCOMMENT_TEMP& task : Message::entries(m.tasks, m.count)) {
        m_descriptions[task.id] = task;
        if (task.kind == TaskDoubleProduction) GetMainPlayer()->productionFactor = 2;
    }
    refreshTips();
}

// --- Goals with an extra reward for a limited time

void Achievements::Server_RespRebateachievementInfo(const MSG_RESP_REBATEACHIEVEMENT_INFO& m) {
    for (const MSG_RESP_REBATEACHIEVEMENT_INFO_TMP& task : Message::entries(m.tasks, m.count))
        m_rebates[task.id] = task;
    changed();
}

void Achievements::_updateRebateachievementInfo(float seconds) {
    // A tick of slightly less than a second counts as a whole second.
    const auto passed = uint32_t(seconds + 0.05f);
    for (auto& [id, task] : m_rebates) task.secondsLeft -= std::min(task.secondsLeft, passed);
}

// Tells the player why he hasn't got an extra reward.
static void RespRebatAchievement(const MSG_RESP_REBATEACHIEVEMENT_REWARD& m) {
    if (m.result == m.BagFull) return say(Texts::BagFull);
    if (m.result != m.CantCarryMore) return;
    if (const T_ItemInfo* item = itemTables().GetItemDBInfo(m.item))
        say(engine::formatText(GetTextInfo(Texts::CantCarryMore), GetTextInfo(uint32_t(item->NameId))));
}

void InstallAchievements() {
    Messages::on(1901, *playerAchievements, &Achievements::Server_RespAchievementInfo);
    Messages::on(1904, *playerAchievements, &Achievements::Server_RespUpdateAchievementInfo);
    Messages::on(1907, *playerAchievements, &Achievements::Server_RespActiveTaskInfo);
    Messages::on(1909, *playerAchievements, &Achievements::Server_RespUpdateActiveTask);
    Messages::on(*playerAchievements, &Achievements::Server_RespActiveTaskComment);
    Messages::on(*playerAchievements, &Achievements::Server_RespDeleteAchievement);
    Messages::on(*playerAchievements, &Achievements::Server_RespRebateachievementInfo);
    Messages::on<MSG_RESP_REBATEACHIEVEMENT_REWARD>(RespRebatAchievement);
    City::addCounter(TipAchievements, [] { return playerAchievements->GetAchievementsGainNum(); });
    PlayerHub::on(PlayerHub::Tick::Rebates,
                  [](float seconds) { playerAchievements->_updateRebateachievementInfo(seconds); });
    HomeNews::on(News::Achievements,
                 {.waits = [] { return playerAchievements->GetAchievementsGainNum() > 0; },
                  .open = [](Building*) { Screens::show("AchievementFrame"); }});
}
