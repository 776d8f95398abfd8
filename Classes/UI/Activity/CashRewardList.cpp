#include "Classes/UI/Activity/CashRewardList.h"

#include <algorithm>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

using engine::formatText;

namespace {

using enum CashRewards::Task;
enum : uint32_t { TextInviteAgain = 34149, TextInvite = 34150, TextInvitation = 34151, TextShare = 37206 };

constexpr int RewardSound = 6;
constexpr uint32_t PowerToRate = 500, PowerForOtherGames = 300;  // battle power from which tasks are shown

// Editions that show other tasks, by `g_GameID`.
constexpr uint32_t OtherOfferWall = 4071153305, Videos = 4071183305, NoInvitations = 4071153315,
                   OfferWallOnly = 4071183309;
constexpr uint32_t NoStorePages[] = {4071183302, 4071153302, 4071133302, OfferWallOnly};
bool hasStorePages() { return !std::ranges::count(NoStorePages, g_GameID); }

const auto& shownByServer() { return GameLogic::Instance()->serverConfig().shown; }
PlatformImpl& device() { return *PlatformImpl::getInstance(); }
void report(CashRewards::Task task) { cashRewards->CompletedCashReward(task); }
void openPage(const std::string& address) { device().OpenGrowserSkip(address); }
void openStore() { device().BrowerToMarket(device().GetAppPackageName()); }
// Closes this screen, and opens another one.
void openInstead(const char* screen, const ScreenTarget& target = {}) {
    CashRewardFrame::Instance()->Close();
    Screens::show(screen, target);
}

enum class Pays {
    InList,     // once the task is done, its button takes the reward
    OnItsPage,  // once the task is done, its button still calls `open`, which leads to the reward
    Elsewhere   // what `open` shows pays rewards of its own, so the task is never listed as done
};

// A small task: when it is listed, and what its button does.
struct OutsideTask {
    CashRewards::Task id;
    Pays pays = Pays::InList;
    const char* progress = "0/1";  // shown until the task is done
    Goods reward = {};             // empty: sparks; the table of small rewards has their number
    uint32_t buttonAgain = 0;      // the button's text once the reward was taken; 0: the task leaves the list
    bool (*isShown)() = [] { return true; };
    bool (*countsAsDone)() = [] { return false; };  // whether it counts as done without a tap of the player
    void (*open)();
};

constexpr OutsideTask outsideTasks[] = {
    {.id = Praise,
     .isShown = hasStorePages,
     .open =
         [] {
             report(Praise);
             if (isSimplifiedChinese())
                 openPage(buildText("makerSite") + "/praise");
             else
                 openStore();
         }},
    {.id = RateInStore,
     .isShown = [] { return hasStorePages() && shownByServer().rating && ownBattlePower() >= PowerToRate; },
     .countsAsDone = isSimplifiedChinese,
     .open =
         [] {
             report(RateInStore);
             openStore();
         }},
    {.id = BuySparks, .open = [] { Screens::show("ShopFrame", {.tab = ShopSparks}); }},
    {.id = OfferWall,
     .pays = Pays::Elsewhere,
     .progress = "",
     .isShown = [] { return clientConfig().offerWall && (hasStorePages() || g_GameID == OfferWallOnly); },
     .open =
         [] {
             if (g_GameID == OtherOfferWall)
                 device().SupersonicOffer(ownId());
             else
                 device().TapjoyLink(ownId(), 0);
             report(OfferWall);
         }},
    {.id = SeeEvents,
     .pays = Pays::Elsewhere,
     .open =
         [] {
             report(SeeEvents);
             openInstead("NewActivityFrame");
         }},
    {.id = ReadNews,
     .open =
         [] {
             report(ReadNews);
             openPage(clientConfig().facebook);
         }},
    {.id = LinkAccount,
     .isShown = hasStorePages,
     .countsAsDone = [] { return !isSimplifiedChinese() && AuthManager::Instance()->isBound; },
     .open =
         [] {
             constexpr int accounts = 1;  // a tab of `SettingFrame`
             if (!isSimplifiedChinese()) return openInstead("SettingFrame", {.tab = accounts});
             openPage(buildText("makerSite") + "/follow");
             report(LinkAccount);
         }},
    {.id = InviteFriends,
     .buttonAgain = TextInviteAgain,
     .isShown = [] { return hasStorePages() && g_GameID != NoInvitations; },
     .open =
         [] {
             report(InviteFriends);
             device().InviteFriend(GetTextInfo(TextInvite), GetTextInfo(TextInvitation));
         }},
    {.id = Rate,
     .isShown = [] { return false; },  // never
     .open =
         [] {
             report(Rate);
             cashRewards->GainCashReward(Rate);
             device().BrowserToJump(device().GetScoreURL());
         }},
    {.id = VideoOffers,
     .pays = Pays::OnItsPage,
     .isShown = [] { return shownByServer().videoOffers && g_GameID == Videos; },
     .open = [] { device().TapjoyOffer(ownId()); }},
    {.id = OtherGames,
     .pays = Pays::Elsewhere,
     .isShown =
         [] {
             return shownByServer().promotion && ownBattlePower() >= PowerForOtherGames &&
                    engine::exists(InfoFeeds::Instance()->promotion.picture);
         },
     .open =
         [] {
             report(OtherGames);
             openInstead("AppPromotionFrame");
         }},
    {.id = BringBackFriends,
     .pays = Pays::OnItsPage,
     .reward = {RewardItem, SurpriseParcel, 1},
     .isShown = [] { return cashRewards->invitation().has_value(); },
     .open =
         [] {
             if (cashRewards->GetRewardStatus(BringBackFriends) == CashRewards::Done)
                 return openPage(clientConfig().shareAwards);
             device().InviteOldFriend(GetTextInfo(TextInvite), cashRewards->invitation().value_or(""));
         }},
    {.id = FollowPictures,
     .isShown = IsInstagrameOpen,
     .open =
         [] {
             report(FollowPictures);
             openPage(clientConfig().instagram);
         }},
};

static_assert(hasRowForEach(outsideTasks, &OutsideTask::id, 0, TaskCount - 1));

}  // namespace

void CashRewardList::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    m_list = screen.get<D_ListBox>("CanvasMain_1.CashRewardListBox");
}

int CashRewardList::waiting() const {
    int count = 0;
    for (const OutsideTask& task : outsideTasks)
        if (task.pays != Pays::Elsewhere && cashRewards->GetRewardStatus(task.id) == CashRewards::Done)
            ++count;
    for (const auto& [id, task] : playerAchievements->activeTasks()) {
        const auto* about = playerAchievements->GetActiveTaskCommentInfo(id);
        const bool counts = about && about->kind != TaskWithoutReward && about->kind != TaskTwice;
        if (counts && task.isClaimable()) ++count;
    }
    for (const ExtendTaskInfo& goal : taskTables().hiddenTasks()) {
        const AchievementTask* task = playerAchievements->GetAchievementTask(uint8_t(goal.KindID));
        if (task && task->isClaimable()) ++count;
    }
    return count;
}

void CashRewardList::refresh() {
    m_limited.clear();
    m_firstToTake = -1;
    refillInPlace(m_list, [this] {
        m_list->RemoveAll();
        // The task that opens the current events comes first, whatever its number.
        addOutsideTask(SeeEvents);
        addTasksOfTheDay();
        for (int id = 0; id < TaskCount; ++id)
            if (id != SeeEvents) addOutsideTask(id);
        addHiddenGoals();
    });
    update();
    if (std::exchange(m_opens, false)) scrollTo(m_list, std::max(m_firstToTake, 0));
}

// Shows how long some goals still pay more than usual.
void CashRewardList::update() {
    constexpr uint32_t day = 86'400;
    for (auto [item, goal] : m_limited) {
        const auto* rebate = playerAchievements->GetRebateachievementInfo(goal);
        const uint32_t left = rebate ? rebate->secondsLeft : 0;
        const std::string time = FormateTime(left, left > day ? FormateDays : FormateSeconds);
        item->SetText("TimeLabel", left ? formatText(GetTextInfo(Texts::TimeLeft), time) : "");
    }
}

D_Canvas* CashRewardList::add(const Row& row) {
    if (m_firstToTake < 0 && row.button == Texts::Take && row.enabled && !row.done)
        m_firstToTake = m_list->Count();
    auto* item = m_list->Append()->Find<D_Canvas>("ItemCanvas");
    item->SetPicture("Img", row.picture);
    item->SetText("LabelComment", row.comment);
    item->SetText("CompletedLabel", row.progress);
    item->SetText("TimeLabel", "");
    item->Show("Reward", row.reward.amount > 0);
    if (row.reward.amount > 0) showReward(item->Find<D_Canvas>("Reward"), row.reward, m_screen);
    item->Show("OkBkg", row.done);
    item->Show("RewardCanvs", !row.done && row.button);
    if (row.button) item->SetText("RewardCanvs.Label", row.button);
    const auto tapped = [this, row, reward = item->Find("Reward")] {
        if (row.paid)
            m_screen->flights.prepare({{reward, row.reward}},
                                      [paid = row.paid, before = row.paid()] { return paid() > before; });
        row.tapped();
    };
    onTap(item->Find("RewardCanvs"), m_screen, tapped, RewardSound);
    item->Enable("RewardCanvs", row.enabled);
    return item;
}

// --- The tasks of the day

using About = MSG_RESP_ACTIVETASKCOMMENT_TEMP;

namespace {
struct TaskOfTheDay {
    const About* about;
    const AchievementTask* task;
};
}  // namespace

// The tasks that aren't hidden, and whose rewards weren't taken yet, in the server's order. Tasks of the kind
// `TaskTwice` are listed from a progress of 2 on.
static std::vector<TaskOfTheDay> openTasks() {
    std::vector<TaskOfTheDay> tasks;
    for (const auto& [id, task] : playerAchievements->activeTasks()) {
        const About* about = playerAchievements->GetActiveTaskCommentInfo(id);
        if (about && about->hidden != 1 && !task.isDone() && (about->kind != TaskTwice || task.progress > 1))
            tasks.push_back({about, &task});
    }
    std::ranges::stable_sort(tasks, {}, [](const TaskOfTheDay& open) { return open.about->order; });
    return tasks;
}

// The message has amounts of several resources. The first one that is set counts.
static Goods rewardOf(const About& task) {
    const Goods rewards[] = {{.type = RewardCredits, .amount = task.credits},
                             {.type = RewardHonor, .amount = task.honor},
                             {.type = RewardKeepsakes, .amount = task.heroChips},
                             {.type = RewardRedEssence, .amount = task.redEssence},
                             {.type = RewardBlueEssence, .amount = task.blueEssence}};
    const auto paid = std::ranges::find_if(rewards, [](const Goods& reward) { return reward.amount; });
    return paid == std::end(rewards) ? Goods{} : *paid;
}

void CashRewardList::addTasksOfTheDay() {
    for (auto [about, task] : openTasks()) {
        Row row{.picture = "ui/res/main/letter.png", .comment = text(about->text)};
        if (about->kind == TaskWithoutReward || about->kind == TaskDoubleProduction) {
            add(row);  // without a button
            continue;
        }
        // The button takes the reward, completes the task, or leads to the place where it can be done.
        const bool takes = task->isClaimable();
        const bool completes = !takes && about->kind == TaskReportedByClient;
        const bool leads = !takes && !completes && Shortcuts::isOpen(From::Daily, task->id);
        row.reward = rewardOf(*about);
        row.button = completes || leads ? Texts::GoThere : Texts::Take;
        row.enabled = takes || completes || leads;
        row.progress = formatText("%d/%d", std::min(int(task->progress), about->target), about->target);
        if (takes)
            row.paid = [id = task->id] {
                const AchievementTask* now = playerAchievements->GetActiveTask(id);
                return now ? now->achieved() : 0;
            };
        row.tapped = [id = int32_t(task->id), completes, leads, screen = m_screen] {
            if (leads)
                Shortcuts::go(From::Daily, id, {}, screen);
            else if (completes)
                RequesCompleteActiveTask(id);
            else
                RequestGainActiveTaskAward(id);
        };
        add(row);
    }
}

// --- Hidden goals

static constexpr int ShareGoal = 28;  // asks the player to share something outside the game
// Goals whose target is multiplied by the player's battle power.
static bool growsWithPower(int goal) { return goal == 23 || goal == 24; }
// Goals that leave the list once their rewards were taken; the others stay, with a tick.
static bool leavesOnceDone(int goal) { return goal == 25 || goal == 26 || goal == 37; }

// The level of a goal that the player has to reach next; null if there is none.
static const TaskLevelInfo* nextLevel(uint8_t goal) {
    const AchievementTask* task = playerAchievements->GetAchievementTask(goal);
    return task ? taskTables().GetTaskLevelInfo(goal, uint8_t(task->level + 1)) : nullptr;
}

// The list shows no rewards of thanks.
static Goods shownReward(const TaskLevelInfo& level) {
    const Goods reward = level.reward();
    return reward.type == RewardMerit ? Goods() : reward;
}

static std::vector<const ExtendTaskInfo*> hiddenGoals() {
    std::vector<const ExtendTaskInfo*> goals;
    for (const ExtendTaskInfo& goal : taskTables().hiddenTasks()) goals.push_back(&goal);
    std::ranges::stable_sort(
        goals, {}, [](const ExtendTaskInfo* goal) { return std::pair(goal->OrderID, goal->KindID); });
    return goals;
}

void CashRewardList::addHiddenGoals() {
    for (const ExtendTaskInfo* goal : hiddenGoals()) {
        const auto id = uint8_t(goal->KindID);
        const AchievementTask* task = playerAchievements->GetAchievementTask(id);
        const TaskLevelInfo* level = nextLevel(id);
        if (!level || (task->isDone() && leavesOnceDone(id))) continue;
        Row row{.picture = goal->ImageIcon,
                .comment = GetTextInfo(uint32_t(level->TextId)),
                .reward = shownReward(*level)};
        const int64_t times = growsWithPower(id) ? ownBattlePower() : 1;
        const int64_t target = level->Num * times;
        row.progress = formatText("%d/%d", std::min<int64_t>(task->progress, target), target);
        const bool shares = id == ShareGoal && !task->isDone() && !task->isClaimable();
        row.button = shares ? TextShare : Texts::Take;
        row.done = task->isDone();
        row.enabled = shares || task->isClaimable();
        row.paid = [id] {
            const AchievementTask* now = playerAchievements->GetAchievementTask(id);
            return now ? now->achieved() : 0;
        };
        row.tapped = [this, id] { takeGoal(id); };
        D_Canvas* item = add(row);
        if (!playerAchievements->GetRebateachievementInfo(id)) continue;
        m_limited.emplace_back(item, id);
        item->Show("CompletedLabel", false);
        if (level->RewardType != TaskPaysSeveral) continue;
        item->Find("Reward")->RemoveAllEvent();
        onTap(item->Find("Reward"), m_screen, [this, id] { showRebate(id); });
    }
}

// Lists all that a goal pays during the time in which it pays more.
void CashRewardList::showRebate(uint8_t goal) {
    const auto* rebate = playerAchievements->GetRebateachievementInfo(goal);
    if (!rebate) return;
    std::vector<Goods> rewards;
    for (const auto& reward : Message::entries(rebate->rewards, rebate->rewardCount))
        rewards.push_back({reward.type, reward.id, reward.amount});
    m_screen->SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(rewards);
}

void CashRewardList::takeGoal(uint8_t id) {
    const AchievementTask* task = playerAchievements->GetAchievementTask(id);
    // Until this goal is reached, its button reads "Share", and does nothing.
    if (id == ShareGoal && task && !task->isClaimable()) return;
    const TaskLevelInfo* level = nextLevel(id);
    if (!level) return;
    const CItemMgr* bag = CItemMgr::Instance();
    if (const auto* rebate = playerAchievements->GetRebateachievementInfo(id)) {
        for (const auto& reward : Message::entries(rebate->rewards, rebate->rewardCount))
            if (reward.type == RewardItem && bag->CheckItemIsFull(reward.id, reward.amount, m_screen)) return;
    } else if (level->SkillID) {
        constexpr int heroes = 1;
        if (bag->judgeHeroIsFull(heroes, m_screen)) return;
    } else if (level->ItemID > 0 && bag->CheckItemIsFull(uint16_t(level->ItemID), level->ItemNum, m_screen)) {
        return;
    }
    playerAchievements->GainAchievementAward(id);
}

// --- Outside the game

void CashRewardList::addOutsideTask(int id) {
    const OutsideTask& task = outsideTasks[id];
    const T_CashRewardInfo* info = homeTables().GetCashRewardInfo(uint8_t(id));
    CashRewards::Status status = cashRewards->GetRewardStatus(id);
    const bool again = status == CashRewards::Taken;
    if (!info || (again && !task.buttonAgain) || !task.isShown()) return;
    if (status == CashRewards::Open && task.countsAsDone()) {
        cashRewards->tellDone(id);
        status = CashRewards::Done;
    }
    const bool done = status != CashRewards::Open && task.pays != Pays::Elsewhere;
    std::string progress = status == CashRewards::Open ? task.progress : "";
    if (done) progress = "1/1";
    uint32_t button = done ? Texts::Take : Texts::GoThere;
    if (again) button = task.buttonAgain;
    Goods reward = task.reward;
    if (!reward.amount) reward = {.type = RewardCredits, .amount = info->Cash};
    if (again) reward.amount = 0;
    add({.picture = info->ImageIcon,
         .comment = GetTextInfo(uint32_t(info->NameID)),
         .progress = progress,
         .reward = reward,
         .button = button,
         .tapped =
             [&task, status] {
                 // The server may not know yet that this task is done.
                 if (task.countsAsDone() && cashRewards->GetRewardStatus(task.id) == CashRewards::Open)
                     report(task.id);
                 if (status == CashRewards::Done && task.pays == Pays::InList)
                     cashRewards->GainCashReward(task.id);
                 else
                     task.open();
             },
         .paid = [id] { return int(cashRewards->GetRewardStatus(id) == CashRewards::Taken); }});
}
