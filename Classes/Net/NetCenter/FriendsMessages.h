// Messages about friends and other players.
#pragma once

#include <vector>

#include "Classes/Net/Message.h"

struct FriendChatUserInfo {  // a friend
    char name[32], guildName[32];
    int64_t userId;
    int32_t battlePower, guildId;  // `guildId` -1: he is in no guild
};
static_assert(sizeof(FriendChatUserInfo) == 80);

struct MSG_RESP_RECENTCONTACT_TEMP {  // a contact of the chat, or a blocked player
    int64_t userId;
    int32_t battlePower;
    uint8_t online, spare13[3];  // `online` 1: he is online
    char name[32];
};
static_assert(sizeof(MSG_RESP_RECENTCONTACT_TEMP) == 48);

// A long list arrives in several messages.
struct MSG_RESP_FRIENDLIST {
    enum Mode : uint8_t { JustAdded = 2 };  // in other modes, these players have been friends before

    Head<MSG_RESP_FRIENDLIST, 1205> head;
    uint8_t count, mode, spare6[10];
    FriendChatUserInfo friends[10];
    uint8_t banners[10];  // of the friends' guilds
};
static_assert(offsetof(MSG_RESP_FRIENDLIST, banners) == 816);

enum : int32_t { StatusOfFriends = 0, StatusOfListed = 3 };
struct MSG_REQUEST_FRIENDSTATUS {  // requests who is online
    Head<MSG_REQUEST_FRIENDSTATUS, 1208> head;
    uint32_t sequence;
    int32_t mode;  // `StatusOfFriends`, or `StatusOfListed` for the players in `users`
    int32_t count;
    uint8_t spare16[8];
    int64_t users[30];
};
struct MSG_REQUEST_RECENTCONTACT {  // requests the names and battle power of these players
    Head<MSG_REQUEST_RECENTCONTACT, 1227> head;
    uint32_t sequence;
    int32_t count;
    uint8_t spare12[12];
    int64_t users[30];
};
static_assert(sizeof(MSG_REQUEST_FRIENDSTATUS) == 264 && sizeof(MSG_REQUEST_RECENTCONTACT) == 264);

// Whether a friend is online, and the hearts of today.
struct FriendStatus {
    enum Sent : uint8_t { MaySend = 0, HasSent = 1 };                   // the player's heart for the friend
    enum Received : uint8_t { Nothing = 0, Waits = 1, Collected = 2 };  // the friend's heart for the player
    static constexpr uint8_t Offline = 255;

    int64_t userId;
    uint8_t online, spare9;  // `Offline`, or another value if he is online
    uint8_t sent, received;  // a `Sent` and a `Received`
    uint32_t time;           // when he was last online, in the server's time
};
struct MSG_RESP_FRIENDSTATUS {
    Head<MSG_RESP_FRIENDSTATUS, 1209> head;
    int16_t result, count;
    uint8_t spare8[8];
    FriendStatus friends[30];
};
static_assert(sizeof(FriendStatus) == 16 && sizeof(MSG_RESP_FRIENDSTATUS) == 496);

enum FriendOperation : int32_t { Befriend = 0, EndFriendship = 1 };
enum ApplicantOperation : int32_t { AcceptApplicant = 0, RefuseApplicant = 1 };
enum BlockOperation : int32_t { BlockUser = 0, UnblockUser = 1 };
struct MSG_REQUEST_USER {
    MsgHead head;
    uint32_t sequence;
    int32_t operation;  // 1221: a `FriendOperation`; 1223: an `ApplicantOperation`; 1229: a `BlockOperation`
    uint8_t spare12[12];
    int64_t userId;
};
static_assert(sizeof(MSG_REQUEST_USER) == 32);

struct MSG_RESP_ADDFRIENDEX {
    // For `Befriend`. `Asked`: the other player gets the application.
    enum Result : int32_t { Asked = 0, NoRoom = 1, TheirListIsFull = 2, FriendsAlready = 3 };
    Head<MSG_RESP_ADDFRIENDEX, 1222> head;
    int32_t operation, result;  // `operation`: a `FriendOperation`
    uint8_t spare12[12];
    int64_t userId;
};

struct FriendApplication {
    char name[32];
    int64_t userId;
    int32_t battlePower, spare44;
};
struct MSG_RESP_GETAPPLYFRDLIST {
    Head<MSG_RESP_GETAPPLYFRDLIST, 1226> head;
    uint8_t spare4[12];
    int32_t count, spare20;
    FriendApplication users[20];
};
static_assert(sizeof(FriendApplication) == 48 && offsetof(MSG_RESP_GETAPPLYFRDLIST, users) == 24);

struct MSG_RESP_RECENTCONTACT {  // 1228: recent contacts; 1232: blocked players
    Head<MSG_RESP_RECENTCONTACT, 1228, 1232> head;
    int16_t count;
    uint8_t spare6[10];
    MSG_RESP_RECENTCONTACT_TEMP users[21];
};
static_assert(sizeof(MSG_RESP_RECENTCONTACT) == 1024);

struct MSG_RESP_ADDBLACKLIST {
    Head<MSG_RESP_ADDBLACKLIST, 1230> head;
    uint8_t result, spare5[3];                   // `result` 0: done
    int32_t unblocked, battlePower, spare16[2];  // `unblocked` 1: the player isn't blocked any more
    int64_t userId;
    char name[32];
};
static_assert(offsetof(MSG_RESP_ADDBLACKLIST, userId) == 24 && sizeof(MSG_RESP_ADDBLACKLIST) == 64);

enum class SearchBy : uint8_t { Id = 0, Name = 1 };
struct MSG_REQUEST_SEARCHUSER {
    Head<MSG_REQUEST_SEARCHUSER, 1119> head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
    SearchBy mode;
    char name[32];
    uint8_t spare57[7];
};
static_assert(sizeof(MSG_REQUEST_SEARCHUSER) == 64 && offsetof(MSG_REQUEST_SEARCHUSER, name) == 25);

struct MSG_RESP_SEARCHUSER {
    Head<MSG_RESP_SEARCHUSER, 1120> head;
    int32_t battlePower;
    uint8_t spare8[8];
    int64_t userId;
    char name[32];
    uint8_t result, spare57[7];  // 0: found
};
static_assert(sizeof(MSG_RESP_SEARCHUSER) == 64);

struct MSG_REQUEST_PLAYERFRIEND {
    Head<MSG_REQUEST_PLAYERFRIEND, 1243> head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
    uint8_t revive, spare25[7];  // `revive` 1: the player's dead heroes are revived first, for sparks
};
static_assert(sizeof(MSG_REQUEST_PLAYERFRIEND) == 32);

struct MSG_RESP_PLAYERFRIEND {
    Head<MSG_RESP_PLAYERFRIEND, 1244> head;
    uint8_t spare4[20];
    uint32_t reportId;  // id of the battle's video; 0: none
};

// --- Requests

// Requests who is online: of all friends, or for `StatusOfListed` of the players in `users`.
void RequestFriendStatus(int32_t mode, const std::vector<int64_t>& users = {});
void RequestRecentContact(const std::vector<int64_t>& users);

void RequestAddfriend(FriendOperation operation, int64_t userId);
void RequestDealAddFriendEXAuth(ApplicantOperation operation, int64_t userId);  // answers an application
void RequestAddBlackList(BlockOperation operation, int64_t userId);
void RequestGetApplyFriendList();
void RequestGetBlackList();

// Searches by `name` or by `userId`, as `mode` tells.
void RequestSearchUser(SearchBy mode, const std::string& name, int64_t userId);
void RequestPlayerFriend(int64_t userId, bool revive);  // a battle for practice
