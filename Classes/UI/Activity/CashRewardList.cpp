#include "Classes/UI/Activity/CashRewardList.h"

#include <algorithm>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/RewardKinds.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Net/NetCenter/TaskMessages.h"
#include "Classes/Platform/PlatformImpl.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

// What a row asks for.
enum Kind {
    Praise = 0,
    RateInStore = 1,
    BuySparks = 2,
    OfferWall = 3,
    SeeEvents = 4,
    ReadNews = 5,
    LinkAccount = 6,
    InviteFriends = 7,
    Rate = 8,
    VideoOffers = 9,
    OtherGames = 10,
    BringBackFriends = 11,
    FollowPictures = 12,
    Kinds
};
enum : uint32_t {
    TextGo = 34048,
    TextTake = 34049,
    TextInviteAgain = 34149,
    TextInvite = 34150,
    TextInvitation = 34151
};

// Kinds of the tasks of the day.
enum { TaskWithoutReward = 10, TaskTwice = 13 };

constexpr uint32_t NoStorePages[] = {4071183302, 4071153302, 4071133302, 4071183309};
bool hasStorePages() { return !std::count(std::begin(NoStorePages), std::end(NoStorePages), g_GameID); }

bool isShown(int kind, CashRewards::Status status) {
    const auto& shown = GameLogic::Instance()->serverConfig().shown;
    const uint32_t power = GetMainPlayer()->GetBattlePower();
    if (status == CashRewards::Taken && kind != InviteFriends) return false;
    switch (kind) {
        case Praise:
        case LinkAccount: return hasStorePages();
        case RateInStore: return hasStorePages() && shown.rating && power >= 500;
        case OfferWall: return clientConfig().offerWall && (hasStorePages() || g_GameID == 4071183309);
        case InviteFriends: return hasStorePages() && g_GameID != 4071153315;
        case Rate: return false;
        case VideoOffers: return shown.videoOffers && g_GameID == 4071183305;
        case OtherGames: return shown.promotion && power >= 300;
        case BringBackFriends: return false;  // for those who have somebody to bring back
        case FollowPictures: return IsInstagrameOpen();
        default: return true;
    }
}

// These lead to what pays by itself.
bool paysElsewhere(int kind) { return kind == OfferWall || kind == SeeEvents || kind == OtherGames; }

}  // namespace

void CashRewardList::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    m_list = screen.get<D_ListBox>("CanvasMain_1.CashRewardListBox");
}

int CashRewardList::waiting() const {
    int count = 0;
    for (int kind = 0; kind < Kinds; ++kind)
        count += !paysElsewhere(kind) && cashRewards->GetRewardStatus(kind) == CashRewards::Done;
    for (const auto& [id, task] : playerAchievements->activeTasks()) {
        const auto* about = playerAchievements->GetActiveTaskCommentInfo(id);
        count += about && about->kind != TaskWithoutReward && about->kind != TaskTwice && task.isClaimable();
    }
    for (const ExtendTaskInfo& goal : StaticDB::Instance()->hiddenTasks()) {
        const AchievementTask* task = playerAchievements->GetAchievementTask(uint8_t(goal.KindID));
        count += task && task->isClaimable();
    }
    return count;
}

void CashRewardList::refresh() {
    m_list->RemoveAll();
    // What is on comes first, whatever its number.
    addCashReward(SeeEvents);
    addTasksOfTheDay();
    for (int kind = 0; kind < Kinds; ++kind)
        if (kind != SeeEvents) addCashReward(kind);
    addHiddenGoals();
    m_list->AdjustViewAtIndex(0);
}

void CashRewardList::add(const Row& row) {
    auto* item = m_list->Append()->Find<D_Canvas>("ItemCanvas");
    item->SetPicture("Img", row.picture);
    item->SetText("LabelComment", row.comment);
    item->SetText("CompletedLabel", row.progress);
    item->Show("Reward", row.reward.amount > 0);
    if (row.reward.amount > 0) showReward(item->Find<D_Canvas>("Reward"), row.reward, m_screen);
    item->Show("OkBkg", row.done);
    item->Show("RewardCanvs", !row.done && row.button);
    if (row.button) item->SetText("RewardCanvs.Label", row.button);
    onTap(item->Find("RewardCanvs"), m_screen, row.tapped);
    item->Enable("RewardCanvs", row.enabled);
}

// --- The tasks of the day
// --------------------------------------------------------------------------------------

void CashRewardList::addTasksOfTheDay() {
    using About = MSG_RESP_ACTIVETASKCOMMENT_TEMP;
    std::vector<std::pair<const About*, const AchievementTask*>> tasks;
    for (const auto& [id, task] : playerAchievements->activeTasks()) {
        const About* about = playerAchievements->GetActiveTaskCommentInfo(id);
        if (about && about->hidden != 1 && !task.isDone() && (about->kind != TaskTwice || task.progress > 1))
            tasks.emplace_back(about, &task);
    }
    std::stable_sort(tasks.begin(), tasks.end(),
                     [](auto& a, auto& b) { return a.first->order < b.first->order; });
    for (auto [about, task] : tasks) {
        Row row{.picture = "ui/res/task/1.png", .comment = text(about->text)};
        const bool silent = about->kind == TaskWithoutReward || about->kind == TaskDoubleProduction;
        if (!silent) {
            const Goods rewards[] = {{RewardCredits, 0, about->credits},
                                     {RewardHonor, 0, about->honor},
                                     {RewardKeepsakes, 0, about->heroChips},
                                     {RewardRedEssence, 0, about->redEssence},
                                     {RewardBlueEssence, 0, about->blueEssence}};
            for (const Goods& reward : rewards)
                if (reward.amount && !row.reward.amount) row.reward = reward;
            const bool goes = !task->isClaimable() && about->kind == TaskReportedByClient;
            row.button = goes ? TextGo : TextTake;
            row.enabled = goes || task->isClaimable();
            row.progress = formatText("%d/%d", std::min(int(task->progress), about->target), about->target);
            row.tapped = [id = int32_t(task->id), goes] {
                goes ? RequesCompleteActiveTask(id) : RequestGainActiveTaskAward(id);
            };
        }
        add(row);
    }
}

// --- Goals that nobody hears of before
// -------------------------------------------------------------------------

void CashRewardList::addHiddenGoals() {
    constexpr int byPower[] = {23, 24}, onlyOnce[] = {25, 26, 37};
    constexpr int32_t types[] = {0,           RewardCredits,  RewardRedEssence, RewardBlueEssence,
                                 RewardHonor, RewardKeepsakes};
    const auto is = [](const auto& list, int id) {
        return std::count(std::begin(list), std::end(list), id) > 0;
    };
    std::vector<const ExtendTaskInfo*> goals;
    for (const ExtendTaskInfo& goal : StaticDB::Instance()->hiddenTasks()) goals.push_back(&goal);
    std::stable_sort(goals.begin(), goals.end(), [](auto* a, auto* b) {
        return std::pair(a->OrderID, a->KindID) < std::pair(b->OrderID, b->KindID);
    });
    for (const ExtendTaskInfo* goal : goals) {
        const auto id = uint8_t(goal->KindID);
        const AchievementTask* task = playerAchievements->GetAchievementTask(id);
        const TaskLevelInfo* level =
            task ? StaticDB::Instance()->GetTaskLevelInfo(id, uint8_t(task->level + 1)) : nullptr;
        if (!level || (task->isDone() && is(onlyOnce, id))) continue;
        Row row{.picture = goal->ImageIcon, .comment = GetTextInfo(uint32_t(level->TextId))};
        if (level->ItemID > 0)
            row.reward = {RewardItem, level->ItemID, std::max(int(level->ItemNum), 1)};
        else if (level->RewardType > 0 && size_t(level->RewardType) < std::size(types))
            row.reward = {types[level->RewardType], 0, level->RewardNum};
        const int64_t times = is(byPower, id) ? GetMainPlayer()->GetBattlePower() : 1;
        const int64_t target = level->Num * times;
        row.progress = formatText("%d/%d", std::min<int64_t>(task->progress, target), target);
        row.button = TextTake;
        row.done = task->isDone();
        row.enabled = task->isClaimable();
        row.tapped = [this, id] { takeGoal(id); };
        add(row);
    }
}

void CashRewardList::takeGoal(uint8_t id) {
    const AchievementTask* task = playerAchievements->GetAchievementTask(id);
    const TaskLevelInfo* level =
        task ? StaticDB::Instance()->GetTaskLevelInfo(id, uint8_t(task->level + 1)) : nullptr;
    if (!level) return;
    if (level->ItemID > 0 &&
        CItemMgr::Instance()->CheckItemIsFull(uint16_t(level->ItemID), level->ItemNum, m_screen))
        return;
    playerAchievements->GainAchievementAward(id);
}

// --- Outside the game
// ------------------------------------------------------------------------------------------

void CashRewardList::addCashReward(int kind) {
    const T_CashRewardInfo* info = StaticDB::Instance()->GetCashRewardInfo(uint8_t(kind));
    const CashRewards::Status status = cashRewards->GetRewardStatus(kind);
    if (!info || !isShown(kind, status)) return;
    // Whoever has linked his account already needn't do it again.
    if (kind == LinkAccount && status == CashRewards::Open && AuthManager::Instance()->isBound)
        cashRewards->CompletedCashReward(kind);
    const bool done = status != CashRewards::Open && !paysElsewhere(kind);
    const bool again = kind == InviteFriends && status == CashRewards::Taken;
    add({.picture = info->ImageIcon,
         .comment = GetTextInfo(uint32_t(info->NameID)),
         .progress = done                                               ? "1/1"
                     : kind == OfferWall || status != CashRewards::Open ? ""
                                                                        : "0/1",
         .reward = {RewardCredits, 0, again ? 0 : info->Cash},
         .button = again  ? uint32_t(TextInviteAgain)
                   : done ? uint32_t(TextTake)
                          : uint32_t(TextGo),
         .tapped = [=, this] { take(kind, status); }});
}

void CashRewardList::take(int kind, CashRewards::Status status) {
    if (status == CashRewards::Done && !paysElsewhere(kind) && kind != VideoOffers)
        return cashRewards->GainCashReward(kind);
    leadOut(kind);
}

void CashRewardList::leadOut(int kind) {
    constexpr int sparks = 4, accounts = 1;  // tabs
    auto* platform = PlatformImpl::getInstance();
    const int64_t user = GetMainPlayer()->GetUserId();
    const auto report = [kind] { cashRewards->CompletedCashReward(kind); };
    switch (kind) {
        case Praise:
        case RateInStore:
        case Rate: report(); return platform->BrowerToMarket(platform->GetScoreURL());
        case BuySparks: return Screens::show("ShopFrame", {.tab = sparks});
        case OfferWall: report(); return platform->TapjoyLink(user, 0);
        case SeeEvents:
            report();
            m_screen->Close();
            return Screens::show("ActivityExFrame");
        case ReadNews: report(); return platform->OpenGrowserSkip(clientConfig().facebook);
        case LinkAccount: m_screen->Close(); return Screens::show("SettingFrame", {.tab = accounts});
        case InviteFriends:
            report();
            return platform->InviteFriend(GetTextInfo(TextInvite), GetTextInfo(TextInvitation));
        case VideoOffers: return platform->TapjoyOffer(user);
        case OtherGames:
            report();
            m_screen->Close();
            return Screens::show("AppPromotionFrame");
        case FollowPictures: report(); return platform->OpenGrowserSkip(clientConfig().instagram);
        default: return;
    }
}
