// Rooms in which up to four players gather for a battle: a team dungeon or a team defence. Simulated players
// can take the free seats. Points in time are in milliseconds, as from `now()` in Clock.h.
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

enum TeamGame : uint8_t { TeamDungeons = 0, TeamDefences = 1 };
constexpr TeamGame AllTeamGames[] = {TeamDungeons, TeamDefences};

struct TeamRoom {
    int32_t id = 0;
    TeamGame game = TeamDungeons;
    uint16_t stage = 0;  // id in the table of the game's stages
    int64_t leader = 0;  // the member who leads; 0: the battle begins by itself
    struct Seat {
        int64_t userId = 0;
        // The cell from which he attacks a dungeon, or the part of the common base that he defends.
        uint8_t area = 0;
        uint8_t rotation = 0;  // in team defences: by how many quarter turns his layout is turned
    };
    std::vector<Seat> seats;  // the seats that are taken
    struct Due {
        int64_t userId = 0;
        double when = 0;
    };
    std::vector<Due> guests;  // simulated players who will enter the room
    std::vector<Due> losers;  // players who have lost the battle: the others will be told that they leave
    double begins = 0;        // when the battle will begin; 0: not set
    bool fights = false;      // whether the battle has begun
    // The members' prizes after a victory. They are drawn when the battle begins.
    struct Prize {
        int64_t userId = 0;
        uint16_t item = 0, count = 0;
        auto fields() { return std::tie(userId, item, count); }
    };
    std::vector<Prize> prizes;
    uint32_t seed = 0;  // seed of the battle; random, so that players can't choose heroes to fit it
    std::vector<int64_t> sentAway;  // players who can't return until the leader invites them
    auto fields() {
        return std::tie(id, game, stage, leader, seats, guests, losers, begins, fights, prizes, seed,
                        sentAway);
    }

    Seat* find(int64_t userId);  // null if the player isn't in the room
    bool isFull() const { return seats.size() >= TeamSize; }
    bool admits(int64_t userId) const;  // whether he may enter, if a seat is free
    uint8_t freeArea() const;           // the stage's first area that no member has; 0: none is free
};

// The player's tries, and which stages have already given him their first reward.
struct TeamTries {
    struct {
        uint8_t left = 3;
        double next = 0;            // when the player gets one more try; 0: he has all tries
        uint32_t firstRewards = 0;  // a bit for each stage, as the tables number them
    } of[std::size(AllTeamGames)];
};

// What differs between team dungeons and team defences.
struct TeamGameRules {
    uint16_t ticket;  // item that gives one more try
    struct {          // ids of requests
        uint16_t leaveQueue, leave, inviteClub, inviteFriend, sendAway, countDown;
    } requests;
    // Ids of messages to games:
    uint16_t leaves,        // a member leaves
        countdown,          // the countdown runs
        begins,             // the battle begins
        tries,              // tells the player how many tries he has left
        queue,              // answer to a player who wants to enter the queue
        invitation,         // invitation to a room
        result,             // end of the battle
        reward;             // answer when the player takes his reward
    uint16_t sentAway = 0;  // answer to the leader who has removed a player; 0: none

    // Returns null for an unknown id.
    const TeamStage* (*stage)(uint16_t id);
    // Whether the player can still get the first reward of a stage. `taken`: see `TeamTries::firstRewards`.
    bool (*firstRewardWaits)(uint32_t taken, uint16_t stage);
    int most,         // tries return up to this number
        secondsEach;  // seconds until one more try returns
    // Called when a player has entered: sends him the room, and tells the other members.
    void (*arrived)(World& world, TeamRoom& room, int64_t userId);
    // Called when the battle begins, if the servers send it without a request; null: the games request it.
    void (*begun)(World& world, const TeamRoom& room) = nullptr;
    // The loot that a victory would still give a player whose game has ended. Only the first call returns it.
    // Null: the game has no loot.
    std::vector<Goods> (*spoils)(Account& me) = nullptr;
};
// Called by the install function of each game.
void addTeamGame(TeamGame game, const TeamGameRules& rules);
const TeamGameRules& rulesOf(TeamGame game);

// --- Rooms

std::vector<TeamRoom>& teamRooms(World& world);  // the rooms of both games
// These three return null if there is no such room.
TeamRoom* roomOf(Account& me, TeamGame game);
TeamRoom* waitingRoomOf(Account& me, TeamGame game);  // also null once the battle has begun
TeamRoom* findRoom(World& world, int32_t id);         // also null if all its players have gone

// Whether the player's game is connected, or may still resume its connection.
bool isPlaying(World& world, int64_t userId);
// Returns a simulated player who isn't in the room yet; 0: none is left.
int64_t guestFor(const TeamRoom& room);

// Opens a new room, which the player leads. He leaves his old one.
TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage);
// Gives a player a seat, if one is free. He must have left his old room, as in `changeRoom`.
void joinRoom(World& world, TeamRoom& room, int64_t userId);
void changeRoom(Account& me, TeamGame game, int32_t room);
// Moves the player to another area. Returns null if the area is taken, if the stage doesn't have it, or if he
// isn't in a room that waits for its battle.
TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area);
void leaveRoom(Account& me, TeamGame game);

// --- What the leader of a room does

constexpr double CountdownSeconds = 3;
void inviteFriend(Account& me, TeamGame game, int64_t userId);
void countDown(Account& me, TeamGame game);  // begins the battle after the countdown

// --- The battle of a room

// Takes one of the player's tries for the battle of his room. Call it before the battle is sent: it also sets
// the seed, which is the same for all members.
void setOutWith(Account& me, const TeamRoom& room);
// Ends the player's part in the battle of his room, and sends him the result. Does nothing if he hasn't begun
// that battle.
void finishTogether(Account& me, TeamGame game, bool won);

// --- The queue (TeamQueue.cpp)

void queueForRoom(Account& me, TeamGame game, uint16_t stage);
void leaveQueue(Account& me);
void seatWaiting(Account& me);  // called in each step: gives the player a seat as soon as one is free
// For a while the queue doesn't put the player into this leader's rooms.
void avoidLeader(Account& me, int64_t leader);

// --- Prizes and tries (TeamPrizes.cpp)

uint16_t triesUsed(Account& me, TeamGame game);  // the number that `MSG_RESP_PLAYERBATTLENUMINFO` needs
void tellTries(Account& me, TeamGame game);      // sends the game how many tries the player has
bool hasTry(Account& me, TeamGame game);
void addTries(Account& me, TeamGame game, int count);  // a negative `count` uses them up

// A player has a share in a battle from its beginning, until he gets the result or leaves the room. With it
// he gets what the team wins even if his game ends before the battle.
void beginShare(Account& me, const TeamRoom& room);
bool hasShare(Account& me, const TeamRoom& room);
void markInterrupted(Account& me, const TeamRoom& room);  // called when his game has ended during the battle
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
