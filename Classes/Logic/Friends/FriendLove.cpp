#include "Classes/Logic/Friends/FriendLove.h"

#include <algorithm>

#include "Classes/Data/Items.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"

PerAccount<FriendLove> playerFriendLove{PlayerHub::Clear::FriendLove};

namespace {

constexpr uint32_t TextRankTooLow = 34943, TextTooFewPoints = 34944;
constexpr int UnknownPlayer = -1;  // in place of a `FriendStatus::Sent` or `FriendStatus::Received`

struct Limits {
    int rank = 2,          // the lowest rank whose players may take part; ranks count from 1
        points = 30,       // the most points that a player can hold
        collected = 30,    // hearts that he can collect a day
        turn = 10,         // points for a turn of the dial
        rerollCost = 150,  // price in sparks for other rewards on the dial
        rerolls = 0;       // how often a day he can buy other rewards; 0: without a limit
};

void readLimits(const Row& root, Limits& limits) {
    root.read({{"FLStar", &limits.rank},
               {"FLMaxNum", &limits.points},
               {"FLNum", &limits.collected},
               {"FLOne", &limits.turn}});
    if (const std::vector<int32_t> reroll = numbers<int32_t>(root.text("ReGem")); !reroll.empty()) {
        limits.rerollCost = reroll[0];
        limits.rerolls = reroll.size() > 1 ? reroll[1] : 0;
    }
}

OwnTable<Limits> table("qz_data/FLove.xml", readLimits);
const Limits& limits() { return *table; }

constexpr bool OtherPrizes = true, SamePrizes = false;  // for `requestDial`
void requestDial(bool rerolls) {
    auto m = request<MSG_REQUEST_DIAL>(1234);
    m.rerolls = rerolls;
    rerolls ? sendOnce(m) : send(m);
}
bool requestTurn() { return sendOnce(request<MSG_REQUEST_DIAL>(1238)); }

// Only the operation decides whether the server reads `target` or `users`.
void RequestFriendLoveOperate(FriendLoveOperate operation, int64_t target,
                              const std::vector<int64_t>& users) {
    auto m = request<MSG_REQUEST_FRIENDLOVE>();
    m.target = target;
    m.count = uint8_t(std::min(users.size(), std::size(m.users)));
    std::copy_n(users.begin(), m.count, m.users);
    m.operation = operation;
    sendAnyway(m);
}

bool isFriend(int64_t userId) { return playerFriends->GetFriendChatUserInfo(userId); }

// Whether this device has stored that the player has done this today.
bool isDone(HeartsDone what, int64_t userId) {
    const std::vector<int64_t>& users = UserLocalData::Instance()->friendLove()[what];
    return std::ranges::find(users, userId) != users.end();
}
void saveDone() {
    UserLocalData::Instance()->SetChanged(LocalFriendLove);
    UserLocalData::Instance()->FlushData(LocalFriendLove);
}
void addDone(HeartsDone what, const std::vector<int64_t>& users) {
    bool changed = false;
    for (int64_t userId : users) {
        if (isDone(what, userId)) continue;
        UserLocalData::Instance()->friendLove()[what].push_back(userId);
        changed = true;
    }
    if (changed) saveDone();
}

Signal<DialNews> dialChanged;
Signal<const MSG_RESP_FRIEND_LOVE_OPERATE&> heartsChanged;

}  // namespace

int FriendLove::GetFLMaxNum() { return limits().points; }
int FriendLove::GetFLDayMaxNum() { return limits().collected; }
int FriendLove::GetFLOne() { return limits().turn; }
int FriendLove::GetFLReGemCost() { return limits().rerollCost; }
int FriendLove::GetFLReGemNum() { return limits().rerolls; }

bool FriendLove::CheckFLNeedNobility() {
    const T_NobilityInfo* rank = GetMainPlayer()->GetNobilibyInfo();
    if (rank && rank->index + 1 >= limits().rank) return true;
    say(TextRankTooLow);
    return false;
}

void FriendLove::onDial(std::function<void(DialNews)> changed) { dialChanged.listen(std::move(changed)); }
void FriendLove::onOperate(std::function<void(const MSG_RESP_FRIEND_LOVE_OPERATE&)> done) {
    heartsChanged.listen(std::move(done));
}

// --- Hearts

FriendStatus* FriendLove::find(int64_t userId) {
    return const_cast<FriendStatus*>(std::as_const(*this).GetFriendStatus(userId));
}

const FriendStatus* FriendLove::GetFriendStatus(int64_t userId) const {
    for (const FriendStatus& status : m_friends)
        if (status.userId == userId) return &status;
    return nullptr;
}

int FriendLove::GetFrdSendLoveStatus(int64_t userId) const {
    if (isDone(SentTo, userId)) return FriendStatus::HasSent;
    const FriendStatus* status = GetFriendStatus(userId);
    return status ? status->sent : UnknownPlayer;
}

int FriendLove::GetFrdReceiveLoveStatus(int64_t userId) const {
    if (isDone(CollectedFrom, userId)) return FriendStatus::Collected;
    const FriendStatus* status = GetFriendStatus(userId);
    return status ? status->received : UnknownPlayer;
}

int FriendLove::GetCanReceiveFrdLoveNum() const {
    const auto waiting = std::ranges::count_if(m_friends, [&](const FriendStatus& status) {
        return isFriend(status.userId) && GetFrdReceiveLoveStatus(status.userId) == FriendStatus::Waits;
    });
    return std::min(int(waiting), std::max(0, limits().collected - m_dial.collected));
}

void FriendLove::MyRequestFriendLoveOperate(int64_t userId, FriendLoveOperate operation) {
    FriendStatus* status = find(userId);
    if (!status && operation != FriendLoveOperate::SendToAll) return;
    constexpr int64_t all = -1, noTarget = 0;
    switch (operation) {
        case FriendLoveOperate::Send:
            status->sent = FriendStatus::HasSent;
            return RequestFriendLoveOperate(operation, noTarget, {userId});
        case FriendLoveOperate::Collect:
            status->received = FriendStatus::Collected;
            return RequestFriendLoveOperate(operation, userId, {});
        case FriendLoveOperate::SendToAll: return RequestFriendLoveOperate(operation, all, withoutHeart());
    }
}

// The friends to whom the player can still send a heart today.
std::vector<int64_t> FriendLove::withoutHeart() const {
    std::vector<int64_t> users;
    for (const FriendStatus& status : m_friends)
        if (isFriend(status.userId) && GetFrdSendLoveStatus(status.userId) == FriendStatus::MaySend)
            users.push_back(status.userId);
    return users;
}

void FriendLove::Server_RespFriendLoveOperate(const MSG_RESP_FRIEND_LOVE_OPERATE& m) {
    if (m.result != 0) return;
    m_dial.points = m.points;
    m_dial.collected = m.collected;
    std::vector<int64_t> done;
    for (int64_t userId : Message::entries(m.users, m.count)) {
        FriendStatus* status = find(userId);
        if (!status) continue;
        if (m.operation == FriendLoveOperate::Send) status->sent = FriendStatus::HasSent;
        if (m.operation == FriendLoveOperate::Collect) status->received = FriendStatus::Collected;
        done.push_back(userId);
    }
    // After `SendToAll`, the server also sends the states of all friends.
    if (m.operation == FriendLoveOperate::Send) addDone(SentTo, done);
    if (m.operation == FriendLoveOperate::Collect) {
        addDone(CollectedFrom, done);
        UpdateDialBuilding();
        dialChanged(DialNews::Hearts);
    }
    heartsChanged(m);
}

// Merges what the server and this device have stored about today.
void FriendLove::Server_RespFriendStatus(const MSG_RESP_FRIENDSTATUS& m) {
    if (m.result != 0) return;
    // The message may describe some players alone, such as his chat contacts. What is known about the other
    // friends is kept.
    const auto arrived = Message::entries(m.friends, m.count);
    std::erase_if(m_friends, [&](const FriendStatus& known) {
        const bool isReplaced =
            std::ranges::find(arrived, known.userId, &FriendStatus::userId) != arrived.end();
        return isReplaced || !isFriend(known.userId);
    });
    m_friends.insert(m_friends.begin(), arrived.begin(), arrived.end());
    std::vector<int64_t> sent, collected;
    // Only the new entries are saved as done today, since requests without an answer can still be refused.
    for (FriendStatus& status : std::span(m_friends).first(arrived.size())) {
        if (isDone(SentTo, status.userId)) status.sent = FriendStatus::HasSent;
        if (isDone(CollectedFrom, status.userId)) status.received = FriendStatus::Collected;
        if (status.sent == FriendStatus::HasSent) sent.push_back(status.userId);
        if (status.received == FriendStatus::Collected) collected.push_back(status.userId);
    }
    addDone(SentTo, sent);
    addDone(CollectedFrom, collected);
    NC::Notify(NC::Hearts);
}

// --- The dial

bool FriendLove::MyRequestFriendLoveTurnDial() {
    if (m_dial.points < limits().turn) {
        say(TextTooFewPoints);
        return false;
    }
    for (const DialReward& reward : Message::entries(m_dial.rewards, m_dial.rewardCount))
        if (reward.kind == DialReward::Item &&
            CItemMgr::Instance()->CheckItemIsFull(reward.id, reward.amount, nullptr))
            return false;
    if (!requestTurn()) return false;
    m_dial.points = uint8_t(m_dial.points - limits().turn);
    return true;
}

void FriendLove::reroll() { requestDial(OtherPrizes); }
void FriendLove::askDial() { requestDial(SamePrizes); }

void FriendLove::UpdateDialBuilding() const {
    if (GameLogic::Instance()->GetState() == StateMainCity)
        SceneManager::GetInstance()->GetSelfScene()->SetDialNodeStatus(m_dial.points >= limits().turn);
}

void FriendLove::Server_RespFrdLoveDialInfo(const MSG_RESP_FRDLOVE_DIAL_INFO& m) {
    m_dial = m;
    UpdateDialBuilding();
    dialChanged(DialNews::Prizes);
}

void FriendLove::Server_RespFriendLoveTurnDial(const MSG_RESP_FRIEND_LOVE_TURN_DIAL& m) {
    if (m.result != 0) return dialChanged(DialNews::Refused);
    m_turn = m;
    m_dial.points = m.points;
    m_dial.turns = m.turns;
    UpdateDialBuilding();
    // The player sees other prizes than the server has: the list is requested again.
    if (m.slot < std::size(m_dial.rewards) && m_dial.rewards[m.slot] != m.won) askDial();
    dialChanged(DialNews::Won);
}

// --- A new day

// Keeps the points and the hearts that haven't been collected.
void FriendLove::RefreshDailyData() {
    m_dial = {.points = m_dial.points};
    m_turn = {};
    for (FriendStatus& status : m_friends) {
        status.sent = FriendStatus::MaySend;
        if (status.received != FriendStatus::Waits) status.received = FriendStatus::Nothing;
    }
    LocalData_Users& done = UserLocalData::Instance()->friendLove();
    if (!done[SentTo].empty() || !done[CollectedFrom].empty()) {
        done = {};
        saveDone();
    }
    dialChanged(DialNews::NewDay);
    NC::Notify(NC::Hearts);
}

void InstallFriendLove() {
    FriendLove* love = &*playerFriendLove;
    Messages::on(*love, &FriendLove::Server_RespFrdLoveDialInfo);
    Messages::on(*love, &FriendLove::Server_RespFriendLoveOperate);
    Messages::on(*love, &FriendLove::Server_RespFriendLoveTurnDial);
    PlayerHub::on(PlayerHub::Daily::Friends, [=] { love->RefreshDailyData(); });
    // The points arrive at the login, before the town exists: then the dial is updated later.
    HomeNews::onRefreshSigns([=] { love->UpdateDialBuilding(); });
}
