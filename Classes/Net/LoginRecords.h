// Messages of the login. The login server sends the address of the game server, which then sends a key. After
// a lost connection the game logs in again with this key.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

#pragma pack(push, 1)

// --- Login server

struct MSG_REQUEST_LOGIN {
    Head<MSG_REQUEST_LOGIN, 502> head;
    uint32_t sequence;
    int64_t userId;
    char accessKey[128];  // from the account service
    int32_t version;      // version of the game, as `Version_StrToInt` returns it
    uint8_t spare[332];
};
static_assert(sizeof(MSG_REQUEST_LOGIN) == 480);

// Sent when the login is refused. If it is accepted, the next message is sent instead.
struct MSG_RESP_CLIENTLOGIN {
    enum Result : int32_t { UnknownAccount = 1 };

    Head<MSG_RESP_CLIENTLOGIN, 533> head;
    int32_t result;
};

struct MSG_RESP_LOGINSERVERVALIDATE {
    Head<MSG_RESP_LOGINSERVERVALIDATE, 504> head;
    // Where the game server is: `address` and `port`. The partner's edition resumes a lost connection at
    // `host` and `hostPort`.
    uint32_t port;
    uint8_t spare8[8];
    char address[32];
    char ticket[25];  // proves the login to the game server
    uint8_t spare73[64];
    char host[129];
    uint16_t hostPort;
    uint8_t spare268[260];
    char text[32];  // stored with the player, but not used
};
static_assert(sizeof(MSG_RESP_LOGINSERVERVALIDATE) == 560 &&
              offsetof(MSG_RESP_LOGINSERVERVALIDATE, hostPort) == 266);

// --- Game server

struct MSG_REQUEST_GAMELOGIN {
    Head<MSG_REQUEST_GAMELOGIN, 503> head;
    uint32_t sequence;
    int64_t userId;
    char ticket[25];  // the ticket that the login server has sent
    uint8_t spare[131];
    int32_t version;                  // as in `MSG_REQUEST_LOGIN`
    uint32_t gameId;                  // `g_GameID`
    int32_t clientSign, clientSign2;  // from the client's configuration
    uint32_t zero;                    // always 0
    // The player's account at the partner; empty in other editions.
    char openId[64], accessToken[256], payToken[256], pf[128], pfKey[128];
};
static_assert(sizeof(MSG_REQUEST_GAMELOGIN) == 1024 && offsetof(MSG_REQUEST_GAMELOGIN, version) == 172);

struct MSG_RESP_GAMESERVERLOGIN {
    enum Result : uint8_t { Accepted = 0, UnknownTicket = 1, Busy = 2, ClientRefused = 8 };

    Head<MSG_RESP_GAMESERVERLOGIN, 505> head;
    uint8_t result;  // a `Result`; other numbers: the player may try again
    uint8_t spare5[3];
    int64_t userId;
    char connectionKey[12];  // encrypts later requests, and proves who resumes the connection
};
static_assert(offsetof(MSG_RESP_GAMESERVERLOGIN, connectionKey) == 16);

struct MSG_REQUEST_LANGUAGE {
    Head<MSG_REQUEST_LANGUAGE, 1005> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t zero;      // always 0
    uint32_t language;  // `T_LangInfo::Id`
};
static_assert(sizeof(MSG_REQUEST_LANGUAGE) == 24);

// --- Resuming a lost connection

struct MSG_REQUEST_WEAKNET_LOGIN {
    Head<MSG_REQUEST_WEAKNET_LOGIN, 551> head;
    uint32_t unused;
    int64_t userId;
    char partnerId[64];      // id of the player's account at the partner; empty in other editions
    char connectionKey[12];  // from `MSG_RESP_GAMESERVERLOGIN`
    uint32_t end;            // always 0
};
static_assert(sizeof(MSG_REQUEST_WEAKNET_LOGIN) == 96);

struct MSG_RESP_WEAKNETLOGIN {
    enum Result : uint32_t { Accepted = 0 };

    Head<MSG_RESP_WEAKNETLOGIN, 552> head;
    uint32_t result;       // any other number than `Accepted`: a new login is necessary
    int32_t lastReceived;  // number of the last request that has reached the server
};

#pragma pack(pop)
