// What the channels of the chat share. Begin reading in Chat.cpp, at `say`.
#pragma once

#include <tuple>
#include <vector>

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "server/Account.h"

namespace sample {

struct Club;

using Chat = MSG_REQUEST_SOCIAL_CHAT;
// The most lines that are stored in each public channel, for each guild, and for each player who is offline.
constexpr size_t KeptLines = 30;

// How far the player has read, and the replies of simulated players that are due.
struct Talks {
    // Lines up to these numbers aren't sent to the player again.
    int64_t readWorld = 0,  // from the chat with all players
        readBoard = 0,      // from the notice board
        heardInClub = 0;    // from his guild
    struct Reply {
        int64_t userId = 0;  // the simulated player who replies
        int32_t channel = Chat::Private;
        double when = 0;
    };
    std::vector<Reply> replies;
    uint32_t spoken = 0;  // rises with each use, to vary who replies and with which words
    auto fields() { return std::tie(readWorld, readBoard, heardInClub, replies, spoken); }
};

// --- PublicChat.cpp

// Handles a line of the player to the world, or a post on the board.
void sayToAll(Account& me, const Chat& m);

// --- GuildChat.cpp

void sayInClub(Account& me, const Chat& m);  // handles a line of the player to his guild
// Sends a line to the members of a guild, and stores it for those who are offline.
void tellClubTalk(World& world, const Club& club, const Chat& line, const SOCIAL_HEROINFO& hero = {});
// Sends the lines of the last day that the member hasn't received.
void sendGuildLines(Account& member, const Club& club);

// --- Chat.cpp: heroes that are shown with a line

// Returns the hero of `me` whom his line shows; `kind` 0: none.
SOCIAL_HEROINFO heroIn(Account& me, const Chat& m);
// Sends a hero; call it before you send the line that shows him. Does nothing if `hero.kind` is 0. The other
// parameters are explained at the record.
void showHero(Account& to, uint16_t shareId, MSG_RESP_SOCIAL_CHAT_HEROINFO::Scope scope, int64_t userId,
              const SOCIAL_HEROINFO& hero);
// Returns a line's text as a number: the id of a shown hero, or the kind of a guild's news.
int numberIn(const char (&said)[64]);

}  // namespace sample
