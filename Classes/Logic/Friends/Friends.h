// The player's friends, the players he has blocked, who is online, and applications for friendship.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/GuildRecords.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Platform/base/Signal.h"

class Friends {
public:
    static constexpr size_t Most = 30, MostBlocked = 30;

    // Players who are online come first. The order is updated when the server sends who is online.
    const std::vector<FriendChatUserInfo>& list() const { return m_friends; }
    const std::vector<MSG_RESP_RECENTCONTACT_TEMP>& blackList() const { return m_blocked; }
    const std::map<int64_t, FriendApplication>& applications() const { return m_applications; }
    const std::map<int32_t, MSG_RESP_CONSORTIAINVITE>& guildInvitations() const { return m_guilds; }
    // Null for players who aren't in the list.
    const FriendChatUserInfo* GetFriendChatUserInfo(int64_t userId) const;
    const MSG_RESP_RECENTCONTACT_TEMP* GetBlackUserInfo(int64_t userId) const;
    bool IsOnline(int64_t userId) const;
    void setOnline(int64_t userId, bool online) { m_online[userId] = online; }

    // If the change isn't possible, these two show a message and return false. Else they send a request.
    bool Addfriend(FriendOperation operation, int64_t userId);
    bool AddBlackList(int64_t userId, bool block);
    bool FriendSizeIsMax() const;
    void answerApplication(int64_t userId, bool accept);
    void answerGuild(int32_t guildId, bool accept);
    void clearGuildInvitations();
    // Attacks a friend for practice: nobody loses anything.
    void PlayerFriend(int64_t userId, int entrance, bool revive);
    // Shows the guild's flag over a visited town if its owner is a friend.
    void showGuildFlag(int64_t userId) const;
    // Requests the applications and the blocked players, unless they have already arrived.
    void load();
    static inline Signal<> loading;         // sent by `load`: other lists of players are requested, too
    static inline Signal<int64_t> blocked;  // a player is blocked

    void clear(bool newUser);
    static void onChange(std::function<void()> changed);

    void Server_RespFriendList(const MSG_RESP_FRIENDLIST& message);
    void Server_RespFriendStatus(const MSG_RESP_FRIENDSTATUS& message);
    void Server_RespAddFriendEX(const MSG_RESP_ADDFRIENDEX& message);
    void Server_RespGetApplyFriendList(const MSG_RESP_GETAPPLYFRDLIST& message);
    void Server_RespGetBlackList(const MSG_RESP_RECENTCONTACT& message);
    void Server_RespAddBlackLis(const MSG_RESP_ADDBLACKLIST& message);
    void Server_RespConsortiaInviteNofity(const MSG_RESP_CONSORTIAINVITE& message);
    void Server_RespPlayerFriend(const MSG_RESP_PLAYERFRIEND& message);

private:
    void remove(int64_t userId);
    void block(const MSG_RESP_RECENTCONTACT_TEMP& user);

    std::vector<FriendChatUserInfo> m_friends;
    std::vector<MSG_RESP_RECENTCONTACT_TEMP> m_blocked;
    std::map<int64_t, uint8_t> m_banners;  // banners of the friends' guilds
    std::map<int64_t, bool> m_online;
    std::map<int64_t, FriendApplication> m_applications;
    std::map<int32_t, MSG_RESP_CONSORTIAINVITE> m_guilds;
    bool m_knowsBlocked = false, m_knowsApplications = false;
};

extern PerAccount<Friends> playerFriends;
