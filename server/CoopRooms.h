// The rooms in which two players fight a dungeon, as the server stores them. Coop.cpp is about joining and
// leaving, CoopBattles.cpp about the rounds, and CoopPrizes.cpp about the prizes.
// Points in time are in milliseconds, as from `now()` in Clock.h.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Classes/Battle/CoopField.h"
#include "server/Account.h"
#include "server/TeamRooms.h"

namespace sample {

struct CoopRoom {
    CoopRoom();
    ~CoopRoom();

    struct Member {
        int64_t user = 0;  // 0: the seat is free
        CoopTeam team{};
        bool ready = false;   // wants the battle to begin
        bool loaded = false;  // has loaded the first round; stays true until he returns from the report
        std::vector<CoopReward> rewards{};
        int turned = 0;  // how many of `rewards` he has turned over as cards
    };
    int32_t id = 0;
    std::array<Member, 2> members;  // the first one leads
    std::vector<int64_t> invited;   // players who may join the room
    double teammateComes = 0;       // when a simulated teammate gets ready; 0: none is about to

    enum Phase : uint8_t {
        Preparing,  // no battle runs
        Loading,    // the first round begins when both clients have loaded it, or at `nextRound`
        Fighting,
        Resting,  // the next round begins at `nextRound`
    };
    Phase phase = Preparing;
    double nextRound = 0;

    // Values of the battle that runs, or of the last one.
    CoopTeams teams;
    int roundsWon = 0;
    int earlierFrames = 0;          // frames of the rounds that have ended
    int teammateSent = 0;           // how many heroes of a simulated teammate have been sent
    std::set<uint16_t> usedHeroes;  // heroes who were sent in any round, and those of a player who has left
    std::map<int, CoopField::Checksums> checksums;  // by round, from 1, for the rounds that have ended
    MSG_RESP_MPVE_INFO info{};                      // the message that has announced the latest round
    struct Round;                                   // the simulation: see CoopBattles.cpp
    std::unique_ptr<Round> round;                   // the latest round; null until the first round begins

    bool runs() const { return phase != Preparing; }
    Member& leader() { return members[0]; }
    Member& partner() { return members[1]; }
    // `user` has to be one of the members: `self` returns him, `other` his teammate or the free seat.
    Member& self(int64_t user) { return members[members[0].user == user ? 0 : 1]; }
    Member& other(int64_t user) { return members[members[0].user == user ? 1 : 0]; }
};

CoopRoom* coopRoomOf(Account& me);  // the room in which the player is; null: none

// Sends a record to a member, unless he is simulated or the seat is free.
template <class Record>
void tellMember(World& world, const CoopRoom::Member& member, const Record& m) {
    Account* player = member.user && !isSimulated(member.user) ? world.find(member.user) : nullptr;
    if (player) player->send(m);
}
template <class Record>
void tellRoom(World& world, const CoopRoom& room, const Record& m) {
    for (const CoopRoom::Member& member : room.members) tellMember(world, member, m);
}

// --- CoopBattles.cpp

// Returns the power of a member's team, as his teammate sees it.
int32_t powerOf(World& world, const CoopRoom::Member& member);
// Sends both teams and the first round, which the clients then load.
void startCoopBattle(World& world, CoopRoom& room);
// Begins the first round if both clients have loaded it.
void startWhenBothLoaded(World& world, CoopRoom& room);
// Called in each step: begins the next round if it is due, or plays the frames that are due.
void playCoopBattle(World& world, CoopRoom& room);

// --- CoopPrizes.cpp

// Gives each player a golden chest if he has any left today: six prizes, of which he turns some over. Else he
// gets one small prize at once.
void payCoopPrizes(World& world, CoopRoom& room);
// If the player hasn't turned over a card of his golden chest, gives him the first one, which is free. Has to
// be called before his data in the room is deleted or replaced.
void takeCoopPrize(World& world, CoopRoom::Member& member);

}  // namespace sample
