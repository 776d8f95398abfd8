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
    static constexpr size_t Most = 30, MostBlocked = 30;  // friends, and blocked players

    // The friends. Those who are online come first; the order is updated when the server sends who is online.
    const std::vector<FriendChatUserInfo>& list() const { return m_friends; }
    const std::vector<MSG_RESP_RECENTCONTACT_TEMP>& blackList() const { return m_blocked; }
    const std::map<int64_t, FriendApplication>& applications() const { return m_applications; }
    const std::map<int32_t, MSG_RESP_CONSORTIAINVITE>& guildInvitations() const { return m_invitations; }
    const FriendChatUserInfo* GetFriendChatUserInfo(int64_t userId) const;      // null: he is no friend
    const MSG_RESP_RECENTCONTACT_TEMP* GetBlackUserInfo(int64_t userId) const;  // null: he isn't blocked
    bool IsOnline(int64_t userId) const;  // false also for players of whom nothing is known
    void setOnline(int64_t userId, bool online) { m_online[userId] = online; }

    // If the change isn't possible, these two show a message and return false. Else they send a request.
    bool Addfriend(FriendOperation operation, int64_t userId);
    bool AddBlackList(int64_t userId, bool block);  // `block` false: no longer blocks the player
    bool FriendSizeIsMax() const;  // if the player has the most friends, shows a message and returns true
    void answerApplication(int64_t userId, bool accept);
    void answerGuild(int32_t guildId, bool accept);
    void clearGuildInvitations();
    // Attacks a friend for practice: nobody loses anything. `entrance`: an `E_ChoosePlayerEntrance`.
    // `revive`: the player's dead heroes are revived first, for sparks.
    void PlayerFriend(int64_t userId, int entrance, bool revive);
    // Shows the guild's flag over a visited town if its owner is a friend.
    void showGuildFlag(int64_t userId) const;
    // Requests the applications and the blocked players, unless they have already arrived.
    void load();
    static inline Signal<> loading;         // sent by `load`, so that the chat requests its contacts
    static inline Signal<int64_t> blocked;  // a player is blocked

    void clear(bool newUser);  // see PerAccount.h
    // Registers a function that is called when the lists of friends or blocked players have changed, or when
    // others are online than before.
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
    std::map<int32_t, MSG_RESP_CONSORTIAINVITE> m_invitations;  // by guild
    bool m_knowsBlocked = false, m_knowsApplications = false;   // these lists have arrived
};

extern PerAccount<Friends> playerFriends;
