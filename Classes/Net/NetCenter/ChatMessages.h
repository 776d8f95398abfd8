// What is said between players, in words, pictures, heroes and voices.
#pragma once

#include "Classes/Net/Message.h"

// A hero whom somebody shows to others.
struct SOCIAL_HEROINFO {
    uint16_t hero;
    uint8_t level, skillLevel;
    uint16_t talent;
    uint8_t inscriptionLevel, spare7;
    uint16_t inscriptions[4];
    uint16_t soulArmsSkill;
    uint8_t soulArmsLevel, refineCount;
    uint16_t refines[6];
    uint16_t shareId;
    uint8_t fateLevel, protectorLevel;
    uint16_t peakLevel, spare38;
    uint32_t skinBonuses[7];
};
static_assert(sizeof(SOCIAL_HEROINFO) == 68);

enum class ChatContent : uint8_t {
    Words = 0,
    Emoji = 1,  // the text is its number
    Hero = 2,   // the text is the number under which he is shown
};

struct MSG_REQUEST_SOCIAL_CHAT {  // 1121, both ways
    enum Channel : uint8_t {
        Board = 0,  // texts by their numbers
        Private = 1,
        OwnGuild = 2,
        GuildSeeksMembers = 3,
        TeamDungeon = 5,
        TeamDefend = 6,
        World = 7,
        PanelOpened = 100,
    };

    MsgHead head;
    uint32_t sequence;
    int64_t sender, target;  // of a guild that seeks members: its banner, and the power that it asks for
    int32_t guild;
    uint8_t channel;
    ChatContent kind;
    char name[32], text[64];
    uint8_t spare[2];
};
static_assert(sizeof(MSG_REQUEST_SOCIAL_CHAT) == 128 && offsetof(MSG_REQUEST_SOCIAL_CHAT, text) == 62);

struct MSG_REQUEST_SOCIAL_CHAT_CS : MSG_REQUEST_SOCIAL_CHAT {  // 1123: in the room where a team gathers
    SOCIAL_HEROINFO hero;
};
static_assert(sizeof(MSG_REQUEST_SOCIAL_CHAT_CS) == 200);

// --- The world and the board, of which the client fetches the newest

struct MSG_RESP_GETWORLDCHAT_TEMP {
    int64_t sender;
    uint32_t time;
    uint8_t isSystem;
    ChatContent kind;
    uint16_t shareId;
    char name[32], text[64];
};
static_assert(sizeof(MSG_RESP_GETWORLDCHAT_TEMP) == 112);

struct MSG_RESP_GETWORLDCHAT {
    Head<MSG_RESP_GETWORLDCHAT, 1014> head;
    int32_t channel, count;
    uint8_t spare[4];
    MSG_RESP_GETWORLDCHAT_TEMP items[9];  // the newest first
};
static_assert(sizeof(MSG_RESP_GETWORLDCHAT) == 1024);

struct MSG_RESP_WORLDCHAT {  // what has come of a post
    Head<MSG_RESP_WORLDCHAT, 1064> head;
    int32_t channel;
    uint8_t spare[8];
    uint8_t result;
};

struct MSG_RESP_CHAT_STATUS {
    Head<MSG_RESP_CHAT_STATUS, 1137> head;
    uint8_t isBanned;  // 1: from the world and the board
};

struct MSG_RESP_BLOCKCHATUSER {  // their lines disappear
    Head<MSG_RESP_BLOCKCHATUSER, 1135> head;
    uint16_t channel, count;
    int64_t users[127];
};
static_assert(sizeof(MSG_RESP_BLOCKCHATUSER) == 1024);

struct MSG_RESP_CONSORTIA_CHATINFO {  // a long line of the guild
    Head<MSG_RESP_CONSORTIA_CHATINFO, 1063> head;
    uint8_t spare4[4];
    int64_t sender;
    uint8_t spare16[8];
    char name[32], text[512];
    ChatContent kind;
    uint8_t spare569[7];
};
static_assert(sizeof(MSG_RESP_CONSORTIA_CHATINFO) == 576);

// --- Heroes who are shown

struct MSG_RESP_SOCIAL_CHAT_HEROINFO {
    enum Scope : uint8_t { ToFriend = 1 };  // else to the guild

    Head<MSG_RESP_SOCIAL_CHAT_HEROINFO, 1122> head;
    uint16_t shareId;
    uint8_t scope, spare7;
    int64_t owner;
    SOCIAL_HEROINFO hero;
    uint8_t spare84[4];
};
static_assert(sizeof(MSG_RESP_SOCIAL_CHAT_HEROINFO) == 88);

struct MSG_RESP_GETWORLDCHAT_HEROINFO {
    Head<MSG_RESP_GETWORLDCHAT_HEROINFO, 1124> head;
    int32_t count;
    SOCIAL_HEROINFO heroes[14];
};

// --- Voices: a clip comes in pieces, of which the first begins with the speaker's name

enum class VoiceChannel : uint8_t { Private = 0, OwnGuild = 1, TeamDungeon = 2, TeamDefend = 3 };

struct VoicePiece {
    MsgHead head;
    uint32_t sequence;
    int64_t sender, target;  // a friend or a guild
    uint16_t used;
    uint8_t count, number;  // the number counts from 1
    VoiceChannel channel;
    uint8_t seconds;  // of the whole clip
    uint8_t spare30[2];
};
struct MSG_REQUEST_VOICECHAT : VoicePiece {  // 1048, both ways
    char data[984];
};
static_assert(sizeof(MSG_REQUEST_VOICECHAT) == 1016);

struct MSG_REQUEST_VOICECHATEX : VoicePiece {  // 1052 to a room, 1053 from there
    uint8_t spare32[32];
    char data[824];
};
static_assert(sizeof(MSG_REQUEST_VOICECHATEX) == 888);

void RequestChat(uint8_t channel, const std::string& text, int64_t target = -1,
                 ChatContent kind = ChatContent::Words);
// The newest lines of the board or the world.
void RequestGetWorldChat(int32_t channel);

struct MsgNoticeInfo {
    uint8_t spare0[12];
    uint32_t start, end;  // by the server's clock
    uint32_t id;
    uint8_t spare24[12];
    uint32_t interval;  // seconds from one play to the next
    int32_t playsLeft;  // below 0: until its time is over
    uint32_t lastPlay;  // 0: never
    uint8_t spare48[64];
    char text[512];
};
static_assert(sizeof(MsgNoticeInfo) == 624 && offsetof(MsgNoticeInfo, text) == 112);

struct MSG_ZDOP_DO_SEND_NOTICE_REQ {
    Head<MSG_ZDOP_DO_SEND_NOTICE_REQ, 5014> head;
    uint32_t spare4;
    MsgNoticeInfo notice;
};

struct MSG_ZDOP_DO_DEL_NOTICE_REQ {
    Head<MSG_ZDOP_DO_DEL_NOTICE_REQ, 5018> head;
    uint8_t spare4[12];
    uint32_t notice;
};
