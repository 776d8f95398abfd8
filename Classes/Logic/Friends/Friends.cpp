#include "Classes/Logic/Friends/Friends.h"

#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<Friends> playerFriends{PlayerHub::Clear::Friends};

namespace {

enum : uint32_t {
    TextFriendAlready = 34118,
    TextTooManyFriends = 34119,
    TextTheirListIsFull = 34400,
    TextFriendsAlready = 34403,
    TextHasBeenAsked = 34410,
    TextNewFriend = 34411,
    TextBlockedAlready = 34705,
    TextTooManyBlocked = 34706,
    TextThatIsYou = 34869
};

Signal<> changed;

// Tells the player why something isn't possible. Returns false: it hasn't been done.
bool refuse(uint32_t text) {
    say(text);
    return false;
}

template <class List>
auto* findIn(List& list, int64_t userId) {
    const auto found = std::ranges::find_if(list, [=](const auto& user) { return user.userId == userId; });
    return found == list.end() ? nullptr : &*found;
}

}  // namespace

void Friends::onChange(std::function<void()> listener) { changed.listen(std::move(listener)); }

const FriendChatUserInfo* Friends::GetFriendChatUserInfo(int64_t userId) const {
    return findIn(m_friends, userId);
}
const MSG_RESP_RECENTCONTACT_TEMP* Friends::GetBlackUserInfo(int64_t userId) const {
    return findIn(m_blocked, userId);
}

bool Friends::IsOnline(int64_t userId) const {
    const auto known = m_online.find(userId);
    return known != m_online.end() && known->second;
}

// Unless another account logs in, keeps the invitations to guilds. All other data is deleted, and arrives
// anew.
void Friends::clear(bool newUser) {
    auto invitations = std::move(m_invitations);
    *this = {};
    if (!newUser) m_invitations = std::move(invitations);
}

void Friends::load() {
    if (!m_knowsApplications) RequestGetApplyFriendList();
    if (m_knowsBlocked) return;
    RequestGetBlackList();
    loading();
}

// --- Actions of the player

bool Friends::FriendSizeIsMax() const {
    if (m_friends.size() < Most) return false;
    say(TextTooManyFriends);
    return true;
}

bool Friends::Addfriend(FriendOperation operation, int64_t userId) {
    if (operation == Befriend) {
        if (userId == GetMainPlayer()->GetUserId()) return refuse(TextThatIsYou);
        if (GetFriendChatUserInfo(userId)) return refuse(TextFriendAlready);
        if (FriendSizeIsMax()) return false;
        if (GetBlackUserInfo(userId)) RequestAddBlackList(UnblockUser, userId);
    }
    RequestAddfriend(operation, userId);
    return true;
}

bool Friends::AddBlackList(int64_t userId, bool block) {
    if (block) {
        if (GetBlackUserInfo(userId)) return refuse(TextBlockedAlready);
        if (m_blocked.size() >= MostBlocked) return refuse(TextTooManyBlocked);
        if (GetFriendChatUserInfo(userId)) RequestAddfriend(EndFriendship, userId);
        if (m_applications.erase(userId)) NC::Notify(NC::FriendApplications);
    }
    RequestAddBlackList(block ? BlockUser : UnblockUser, userId);
    return true;
}

void Friends::answerApplication(int64_t userId, bool accept) {
    if (accept && FriendSizeIsMax()) return;
    RequestDealAddFriendEXAuth(accept ? AcceptApplicant : RefuseApplicant, userId);
    m_applications.erase(userId);
    NC::Notify(NC::FriendApplications);
}

void Friends::answerGuild(int32_t guildId, bool accept) {
    if (!m_invitations.erase(guildId)) return;
    RequestDealConsortiaInvite(guildId, accept);
    NC::Notify(NC::GuildInvitations);
}

// A member of a guild can't join another one.
void Friends::clearGuildInvitations() {
    if (m_invitations.empty()) return;
    m_invitations.clear();
    NC::Notify(NC::GuildInvitations);
}

void Friends::showGuildFlag(int64_t userId) const {
    const FriendChatUserInfo* known = GetFriendChatUserInfo(userId);
    if (!known) return;
    const auto banner = m_banners.find(userId);
    constexpr uint8_t noBanner = 0;
    ChoosePlayer::Instance()->SetGuildFlag(text(known->guildName),
                                           banner == m_banners.end() ? noBanner : banner->second);
}

void Friends::PlayerFriend(int64_t userId, int entrance, bool revive) {
    if (userId == GetMainPlayer()->GetUserId()) return;
    const Battles::Departure departure{
        .type = BattleFriend, .enemy = ChoosePlayer::Instance(), .backSeconds = 6, .entrance = entrance};
    if (Battles::setOut(departure)) RequestPlayerFriend(userId, revive);
}

// The battle with a friend may begin. The messages with his town follow.
void Friends::Server_RespPlayerFriend(const MSG_RESP_PLAYERFRIEND& m) {
    if (!Battles::answered(BattleFriend)) return;
    Interlude::show();
    Interlude::whenCovered([] {
        for (const char* screen : {"RankFrame", "EmailFrame", "InvitationNotifysFrame"})
            Screens::close(screen, false);
    });
    ChoosePlayer::Instance()->forBattle = true;
    BattleHub::get().reportId = m.reportId;
}

// --- Messages of the server

void Friends::Server_RespFriendList(const MSG_RESP_FRIENDLIST& m) {
    const auto added = Message::entries(m.friends, m.count);
    for (size_t i = 0; i < added.size(); ++i) {
        remove(added[i].userId);
        m_friends.push_back(added[i]);
        m_banners[added[i].userId] = m.banners[i];
        if (m.mode == m.JustAdded) say(TextNewFriend);
    }
    changed();
}

void Friends::Server_RespFriendStatus(const MSG_RESP_FRIENDSTATUS& m) {
    for (const FriendStatus& status : Message::entries(m.friends, m.count))
        m_online[status.userId] = status.online != FriendStatus::Offline;
    FriendLove& love = *playerFriendLove;
    love.Server_RespFriendStatus(m);
    // Friends who are online come first, the strongest at the top, then the others by when they were last
    // online. In both groups, friends with a heart to collect come first.
    const auto orderOf = [&](const FriendChatUserInfo& user) {
        const bool isOffline = !IsOnline(user.userId);
        const bool hasNoHeart = love.GetFrdReceiveLoveStatus(user.userId) != FriendStatus::Waits;
        const FriendStatus* status = love.GetFriendStatus(user.userId);
        const int64_t lastOnline = status ? status->time : 0;
        return std::tuple(isOffline, hasNoHeart, isOffline ? -lastOnline : -int64_t(user.battlePower));
    };
    std::ranges::stable_sort(m_friends, {}, orderOf);
    changed();
}

void Friends::remove(int64_t userId) {
    std::erase_if(m_friends, [=](const FriendChatUserInfo& user) { return user.userId == userId; });
}

void Friends::Server_RespAddFriendEX(const MSG_RESP_ADDFRIENDEX& m) {
    using Answer = MSG_RESP_ADDFRIENDEX;
    if (m.operation == Befriend) {
        switch (Answer::Result(m.result)) {
            case Answer::Asked: return say(TextHasBeenAsked);
            case Answer::NoRoom: return say(Texts::NoRoomLeft);
            case Answer::TheirListIsFull: return say(TextTheirListIsFull);
            case Answer::FriendsAlready: return say(TextFriendsAlready);
        }
        return;
    }
    if (m.result != 0) return;
    remove(m.userId);  // the friendship has ended
    changed();
}

void Friends::Server_RespGetApplyFriendList(const MSG_RESP_GETAPPLYFRDLIST& m) {
    m_knowsApplications = true;
    m_applications.clear();
    for (const FriendApplication& user : Message::entries(m.users, m.count))
        m_applications[user.userId] = user;
    NC::Notify(NC::FriendApplications);
}

void Friends::Server_RespConsortiaInviteNofity(const MSG_RESP_CONSORTIAINVITE& m) {
    m_invitations[m.guildId] = m;
    NC::Notify(NC::GuildInvitations);
}

// Stores a player as blocked. He is no friend any more.
void Friends::block(const MSG_RESP_RECENTCONTACT_TEMP& user) {
    if (!GetBlackUserInfo(user.userId)) m_blocked.push_back(user);
    remove(user.userId);
    blocked(user.userId);
}

void Friends::Server_RespGetBlackList(const MSG_RESP_RECENTCONTACT& m) {
    m_knowsBlocked = true;
    for (const MSG_RESP_RECENTCONTACT_TEMP& user : Message::entries(m.users, m.count)) block(user);
    changed();
}

void Friends::Server_RespAddBlackLis(const MSG_RESP_ADDBLACKLIST& m) {
    if (m.result != 0) return;
    if (m.unblocked) {
        std::erase_if(m_blocked, [&](const auto& user) { return user.userId == m.userId; });
    } else {
        MSG_RESP_RECENTCONTACT_TEMP user{.userId = m.userId, .battlePower = m.battlePower};
        std::copy(std::begin(m.name), std::end(m.name), user.name);
        block(user);
    }
    changed();
}

void InstallFriends() {
    Friends* friends = &*playerFriends;
    Messages::on(*friends, &Friends::Server_RespFriendList);
    Messages::on(*friends, &Friends::Server_RespFriendStatus);
    Messages::on(*friends, &Friends::Server_RespAddFriendEX);
    Messages::on(*friends, &Friends::Server_RespGetApplyFriendList);
    Messages::on(*friends, &Friends::Server_RespAddBlackLis);
    // Message 1232 lists blocked players. The chat's recent contacts arrive in the same record, with another
    // number.
    Messages::on(1232, *friends, &Friends::Server_RespGetBlackList);
    Messages::on(*friends, &Friends::Server_RespPlayerFriend);
    Messages::on(*friends, &Friends::Server_RespConsortiaInviteNofity);
    GuildNews::onMembership([=](bool member) {
        if (member) friends->clearGuildInvitations();
    });
    Alerts::text(AlertEndFriendship, [](int64_t /*user*/, bool blocks) {
        constexpr uint32_t textPart = 34402, textBlock = 991930;
        return GetTextInfo(blocks ? textBlock : textPart);
    });
    Alerts::ok(AlertEndFriendship, [=](int64_t user, bool blocks) {
        if (blocks)
            friends->AddBlackList(user, blocks);
        else
            friends->Addfriend(EndFriendship, user);
        constexpr bool showCallerAgain = true;
        return showCallerAgain;
    });
}
