// Rooms in which up to four players gather for a battle: a team dungeon or a team defence. Simulated players
// can take the free seats.
#pragma once

#include <concepts>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "server/Account.h"
#include "server/Translations.h"

struct TeamStage;

namespace sample {

// A message that has only a head.
struct Notice {
    MsgHead head;
};
inline Notice notice(uint16_t id) { return {{sizeof(Notice), id}}; }

enum TeamGame : uint8_t { TeamDungeons = 0, TeamDefences = 1, TeamGames = 2 };

struct TeamRoom {
    int32_t id = 0;
    uint8_t game = 0;    // TeamGame
    uint16_t stage = 0;  // id in the table of the game's stages
    int64_t master = 0;  // leads the room; 0: the battle begins by itself
    struct Seat {
        int64_t userId = 0;
        uint8_t area = 0,  // the start area on the map
            rotation = 0;  // in team defences: by how many quarter turns the player's layout is turned
    };
    std::vector<Seat> seats;
    struct Guest {
        int64_t userId = 0;
        double when = 0;
    };
    std::vector<Guest> guests;  // enter the room at `when`
    std::vector<Guest> losers;  // members who have lost; the others are told at `when`
    double begins = 0;          // when the battle will begin; 0: not set
    bool fights = false;
    // The members' prizes after a victory. They are drawn when the battle begins.
    struct Prize {
        int64_t userId = 0;
        uint16_t item = 0, count = 0;
        auto fields() { return std::tie(userId, item, count); }
    };
    std::vector<Prize> prizes;
    uint32_t seed = 0;  // seed of the battle; random, so that players can't choose heroes to fit it
    std::vector<int64_t> sentAway;  // players who can't return until the master invites them
    auto fields() {
        return std::tie(id, game, stage, master, seats, guests, losers, begins, fights, prizes, seed,
                        sentAway);
    }

    static constexpr size_t Most = 4;
    Seat* find(int64_t userId);
    bool admits(int64_t userId) const;  // whether he may enter, if a seat is free
    uint8_t freeArea() const;           // a free start area of the stage; 0 if it has none
};

// The player's tries, and which stages have already given him their first reward.
struct TeamTries {
    struct {
        uint8_t left = 3;
        double next = 0;  // when the player gets one more try
        uint32_t firstRewards = 0;
    } of[TeamGames];
};

// What differs between team dungeons and team defences.
struct TeamGameRules {
    uint16_t ticket;  // item that gives one more try
    struct {          // ids of requests
        uint16_t leaveQueue, leave, inviteClub, inviteFriend, sendAway, countDown;
    } requests;
    // Ids of messages to games:
    uint16_t leaves,        // a member leaves
        counts,             // the countdown runs
        begins,             // the battle begins
        entries,            // how many tries the player has left
        queue,              // answer to a player who wants to enter the queue
        invitation,         // invitation to a room
        result,             // end of the battle
        reward;             // answer when the player takes his reward
    uint16_t sentAway = 0;  // answer to the master who has removed a player; 0: none
    const TeamStage* (*stage)(uint16_t id);
    bool (*firstRewardWaits)(uint32_t taken, uint16_t stage);
    int most,                                                       // tries return up to this number
        secondsEach;                                                // seconds until one more try returns
    void (*arrived)(World& world, TeamRoom& room, int64_t userId);  // informs all members
    void (*begun)(World& world, const TeamRoom& room) = nullptr;
    // The loot that a victory would still give a player whose game has ended. Only the first call returns it.
    std::vector<Goods> (*spoils)(Account& me) = nullptr;
};
void addTeamGame(TeamGame game, const TeamGameRules& rules);
const TeamGameRules& rulesOf(uint8_t game);

TeamRoom* roomOf(Account& me, TeamGame game);
TeamRoom* waitingRoomOf(Account& me, TeamGame game);  // his room; null once its battle has begun
TeamRoom* findRoom(World& world, int32_t id);
// Takes one of the player's tries for the battle of his room. Call it before the battle is sent: it also sets
// the seed, which is the same for all members.
void setOutWith(Account& me, const TeamRoom& room);
// Opens a new room for the player, who leaves his old one.
TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage, bool asMaster);
void joinRoom(World& world, TeamRoom& room, int64_t userId);
void changeRoom(Account& me, TeamGame game, int32_t room);
// Moves the player to another start area. Null if it is taken, if the stage doesn't have it, or if he isn't in
// a room that waits for its battle.
TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area);
void leaveRoom(Account& me, TeamGame game);
void removeFrom(World& world, TeamRoom& room, int64_t userId);
void queueForRoom(Account& me, TeamGame game, uint16_t stage);
void inviteFriend(Account& me, TeamGame game, int64_t userId);
void countDown(Account& me, TeamGame game);
// Ends the player's part in the battle of his room, and sends him the result. Does nothing if he hasn't begun
// that battle.
void finishTogether(Account& me, TeamGame game, bool won);

// --- TeamPrizes.cpp

uint16_t triesUsed(Account& me, TeamGame game);
void tellTries(Account& me, TeamGame game);
bool hasTry(Account& me, TeamGame game);
void addTries(Account& me, TeamGame game, int count);
// Records that the player has begun the battle of a room. Then he can get his share of a victory even if his
// game ends before the battle.
void beginShare(Account& me, const TeamRoom& room);
bool hasShare(Account& me, const TeamRoom& room);
void markInterrupted(Account& me, const TeamRoom& room);
void giveUpShare(Account& me);
// Sends the player the result of his battle. After a victory it contains the members' prizes, and whether he
// can take the reward for a first victory.
void endShare(Account& me, TeamRoom& room, bool won);

// Sends a message to all members but `except`. If it contains names, `make` creates it for each member, in
// his language.
template <std::invocable Make>
void tellRoom(World& world, const TeamRoom& room, Make make, int64_t except = 0) {
    for (const TeamRoom::Seat& seat : room.seats)
        if (Account* member = seat.userId == except ? nullptr : world.find(seat.userId)) {
            const LanguageScope him(member->language);
            member->send(make());
        }
}
template <MessageRecord Record>
requires(!std::invocable<Record>) void tellRoom(World& world, const TeamRoom& room, const Record& m,
                                                int64_t except = 0) {
    tellRoom(
        world, room, [&]() -> const Record& { return m; }, except);
}

}  // namespace sample
