// Messages of the chat: texts, emojis, heroes and voice clips. The last messages are about notices that run
// across the screen.
#pragma once

#include <array>

#include "Classes/Net/Message.h"

// A hero whom a player shows in the chat. Message.h explains fields that many records of heroes have.
struct SOCIAL_HEROINFO {
    uint16_t kind;  // 0: no hero is shown
    uint8_t level, skillLevel;
    uint16_t talent;
    uint8_t posyLevel, spare7;
    std::array<uint16_t, 4> posys;
    uint16_t soulArmsSkill;
    uint8_t soulArmsLevel, refineCount;  // level 0: he has no soul arms
    uint16_t refines[6];
    uint16_t shareId;  // by which lines of the world chat refer to this hero
    uint8_t fateLevel, protectorLevel;
    uint16_t peakLevel, spare38;
    std::array<uint32_t, 7> skin;
};
static_assert(sizeof(SOCIAL_HEROINFO) == 68);

enum class ChatContent : uint8_t {
    Words = 0,
    Emoji = 1,  // the text is the emoji's number
    Hero = 2,   // the text is the id of the sender's hero; another message contains his values
};

struct MSG_REQUEST_SOCIAL_CHAT {  // message 1121, in both directions
    enum Channel : uint8_t {
        Board = 0,  // the text is a post, as BoardComposer.h describes
        Private = 1,
        OwnGuild = 2,
        GuildSeeksMembers = 3,
        TeamDungeon = 5,
        TeamDefend = 6,
        World = 7,
        PanelOpened = 100,  // not a line: the player has opened the panel of the chat
    };

    MsgHead head;
    uint32_t sequence;
    // `target`: the receiver of a private line. When the server sends `GuildSeeksMembers`, `sender` is the
    // guild's banner, `target` the battle power that applicants need, and `name` the guild's name.
    int64_t sender, target;
    int32_t guild;    // the guild that seeks members; -1 for other channels
    uint8_t channel;  // a `Channel`
    ChatContent kind;
    char name[32], text[64];
    uint8_t spare[2];
};
static_assert(sizeof(MSG_REQUEST_SOCIAL_CHAT) == 128 && offsetof(MSG_REQUEST_SOCIAL_CHAT, text) == 62);

struct MSG_REQUEST_SOCIAL_CHAT_CS : MSG_REQUEST_SOCIAL_CHAT {  // 1123: a line in a team's room arrives
    SOCIAL_HEROINFO hero;
};
static_assert(sizeof(MSG_REQUEST_SOCIAL_CHAT_CS) == 200);

// --- World chat and board: the game requests their newest lines

struct MSG_RESP_GETWORLDCHAT_TEMP {
    int64_t sender;
    uint32_t time;     // when it was sent, in seconds; only the time of day is shown
    uint8_t isSystem;  // 1: a notice of the game
    ChatContent kind;
    uint16_t shareId;  // number of the hero whom the line shows
    char name[32], text[64];
};
static_assert(sizeof(MSG_RESP_GETWORLDCHAT_TEMP) == 112);

struct MSG_RESP_GETWORLDCHAT {
    Head<MSG_RESP_GETWORLDCHAT, 1014> head;
    int32_t channel, count;  // `channel`: `World` or `Board`
    uint8_t spare[4];
    MSG_RESP_GETWORLDCHAT_TEMP items[9];  // the newest first
};
static_assert(sizeof(MSG_RESP_GETWORLDCHAT) == 1024);

struct MSG_RESP_WORLDCHAT {  // whether a line was posted
    // `Refused`: in the world chat, since the player has no megaphone.
    enum Result : uint8_t { Posted = 0, Refused = 1, JustSaid = 2, Silenced = 3 };
    Head<MSG_RESP_WORLDCHAT, 1064> head;
    int32_t channel;
    uint8_t spare[8];
    uint8_t result;
};

struct MSG_RESP_CHAT_STATUS {
    Head<MSG_RESP_CHAT_STATUS, 1137> head;
    uint8_t isBanned;  // 1: the player may not write in the world chat and on the board
};

struct MSG_RESP_BLOCKCHATUSER {  // the world chat removes the lines of these players
    Head<MSG_RESP_BLOCKCHATUSER, 1135> head;
    uint16_t channel, count;
    int64_t users[127];
};
static_assert(sizeof(MSG_RESP_BLOCKCHATUSER) == 1024);

struct MSG_RESP_CONSORTIA_CHATINFO {  // a line of the guild's chat, with space for more text
    Head<MSG_RESP_CONSORTIA_CHATINFO, 1063> head;
    uint8_t spare4[4];
    int64_t sender;
    uint8_t spare16[8];
    char name[32], text[512];
    ChatContent kind;
    uint8_t spare569[7];
};
static_assert(sizeof(MSG_RESP_CONSORTIA_CHATINFO) == 576);

// --- Heroes shown in the chat. These messages arrive before the lines that show the heroes

struct MSG_RESP_SOCIAL_CHAT_HEROINFO {  // for a line to the guild, or a private one
    enum Scope : uint8_t { ToGuild = 0, ToFriend = 1 };

    Head<MSG_RESP_SOCIAL_CHAT_HEROINFO, 1122> head;
    uint16_t shareId;  // the number in the line's text
    uint8_t scope, spare7;
    int64_t userId;  // `ToGuild`: the sender of the line; `ToFriend`: its receiver
    SOCIAL_HEROINFO hero;
    uint8_t spare84[4];
};
static_assert(sizeof(MSG_RESP_SOCIAL_CHAT_HEROINFO) == 88);

struct MSG_RESP_GETWORLDCHAT_HEROINFO {  // for lines of the world chat
    Head<MSG_RESP_GETWORLDCHAT_HEROINFO, 1124> head;
    int32_t count;
    SOCIAL_HEROINFO heroes[14];
};

// --- Voice clips are sent in pieces. The first piece begins with the sender's name

enum class VoiceChannel : uint8_t { Private = 0, OwnGuild = 1, TeamDungeon = 2, TeamDefend = 3 };

struct VoicePiece {
    MsgHead head;
    uint32_t sequence;
    int64_t sender, target;  // `target`: a player or a guild; 0 for a team's room
    uint16_t used;           // how many bytes of `data` are used
    uint8_t count, number;   // `count`: how many pieces the clip has; `number`: which piece this is, from 1
    VoiceChannel channel;
    uint8_t seconds;  // of the whole clip
    uint8_t spare30[2];
};
struct MSG_REQUEST_VOICECHAT : VoicePiece {  // message 1048, in both directions
    char data[984];
};
static_assert(sizeof(MSG_REQUEST_VOICECHAT) == 1016);

struct MSG_REQUEST_VOICECHATEX : VoicePiece {  // 1052: to a team room; 1053: from a team room
    uint8_t spare32[32];
    char data[824];
};
static_assert(sizeof(MSG_REQUEST_VOICECHATEX) == 888);

// --- Notices that run across the screen

struct MsgNoticeInfo {
    uint8_t spare0[12];
    uint32_t start, end;  // in the server's time
    uint32_t id;
    uint8_t spare24[12];
    uint32_t interval;  // seconds from one showing to the next
    int32_t playsLeft;  // below 0: repeated until `end`
    uint32_t lastPlay;  // 0: not shown yet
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
    uint32_t notice;  // the `id` of the notice
};

// --- Requests

// Sends a line of the player. `target` is the receiver of a `Private` one; other channels don't use it.
void RequestChat(MSG_REQUEST_SOCIAL_CHAT::Channel channel, const std::string& text, int64_t target = 0,
                 ChatContent kind = ChatContent::Words);
// Requests the newest lines of a channel: `World` or `Board`.
void RequestGetWorldChat(MSG_REQUEST_SOCIAL_CHAT::Channel channel);
