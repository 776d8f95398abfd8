// Rooms where up to four players gather for a battle: for dungeons, or to defend together. Neighbours take the
// seats that no other player wants.
#pragma once

#include <concepts>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "server/Account.h"
#include "server/Translations.h"

struct TeamStage;

namespace sample {

// A message that says no more than its number.
struct Notice {
    MsgHead head;
};
inline Notice notice(uint16_t id) { return {{sizeof(Notice), id}}; }

enum TeamGame : uint8_t { TeamDungeons = 0, TeamDefences = 1, TeamGames = 2 };

struct TeamRoom {
    int32_t id = 0;
    uint8_t game = 0;
    uint16_t stage = 0;
    int64_t master = 0;  // 0: the servers begin when all are there
    struct Seat {
        int64_t userId = 0;
        uint8_t area = 0, rotation = 0;
    };
    std::vector<Seat> seats;
    struct Guest {
        int64_t userId = 0;
        double when = 0;
    };
    std::vector<Guest> guests;  // on their way
    std::vector<Guest> losers;  // whose fight is over; when the others hear of it, unless theirs is over, too
    double begins = 0;          // 0: nobody counts
    bool fights = false;
    // Who finds what after a victory. It is drawn when the fight begins: all see the same, whoever is out first.
    struct Prize {
        int64_t userId = 0;
        uint16_t item = 0, count = 0;
        auto fields() { return std::tie(userId, item, count); }
    };
    std::vector<Prize> prizes;
    uint32_t seed = 0;              // of the fight; drawn then, too: nobody can choose his heroes by it
    std::vector<int64_t> sentAway;  // by whoever leads, until he asks them in
    auto fields() {
        return std::tie(id, game, stage, master, seats, guests, losers, begins, fights, prizes, seed,
                        sentAway);
    }

    static constexpr size_t Most = 4;
    Seat* find(int64_t userId);
    bool admits(int64_t userId) const;  // while there is a place
    uint8_t freeArea() const;  // of those that its stage offers
};

// What is left of the day, and what has been won for the first time.
struct TeamTries {
    struct {
        uint8_t left = 3;
        double next = 0;
        uint32_t firstRewards = 0;
    } of[TeamGames];
};

// How the two games differ.
struct TeamGameRules {
    uint16_t ticket;  // for one more try
    struct {
        uint16_t leaveQueue, leave, inviteClub, inviteFriend, sendAway, countDown;
    } requests;
    uint16_t leaves, counts, begins, entries, queue, invitation, result, reward;  // messages
    uint16_t sentAway = 0;  // told to whoever has done it; 0: nothing is
    const TeamStage* (*stage)(uint16_t id);
    bool (*firstRewardWaits)(uint32_t taken, uint16_t stage);
    int most, secondsEach;                                          // tries
    void (*arrived)(World& world, TeamRoom& room, int64_t userId);  // tells everybody
    void (*begun)(World& world, const TeamRoom& room) = nullptr;
    // What a victory would still bring whoever isn't there any more. It is told once.
    std::vector<Goods> (*spoils)(Account& me) = nullptr;
};
void addTeamGame(TeamGame game, const TeamGameRules& rules);
const TeamGameRules& rulesOf(uint8_t game);

TeamRoom* roomOf(Account& me, TeamGame game);
TeamRoom* waitingRoomOf(
    Account& me, TeamGame game);  // before they set out: from then on everybody stays who and where he is
TeamRoom* findRoom(World& world, int32_t id);
// He fights there, with one of his tries. Before the battle is sent: in everybody's game it goes alike.
void setOutWith(Account& me, const TeamRoom& room);
// Whoever was in another one leaves it.
TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage, bool asMaster);
void joinRoom(World& world, TeamRoom& room, int64_t userId);
void changeRoom(Account& me, TeamGame game, int32_t room);
// Null when it isn't free there, or none of the stage's.
TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area);
void leaveRoom(Account& me, TeamGame game);
void removeFrom(World& world, TeamRoom& room, int64_t userId);
void queueForRoom(Account& me, TeamGame game, uint16_t stage);
void inviteFriend(Account& me, TeamGame game, int64_t userId);
void countDown(Account& me, TeamGame game);
// His battle is over. Nothing happens where he hasn't fought.
void finishTogether(Account& me, TeamGame game, bool won);

// --- TeamPrizes.cpp

uint16_t triesUsed(Account& me, TeamGame game);
void tellTries(Account& me, TeamGame game);
bool hasTry(Account& me, TeamGame game);
void addTries(Account& me, TeamGame game, int count);
// Who has set out with a room shares what it wins, also when his game ends before the fight does.
void beginShare(Account& me, const TeamRoom& room);
bool hasShare(Account& me, const TeamRoom& room);
void missTheEnd(Account& me, const TeamRoom& room);
void giveUpShare(Account& me);
// He sees the end himself: boxes for everybody, or what the first victory brings.
void endShare(Account& me, TeamRoom& room, bool won);

// What names anybody is made for each of them, in his own words.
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
