// The rooms in which two players fight a dungeon, as the server stores them. Coop.cpp is about joining and
// leaving, CoopBattles.cpp about the rounds, and CoopPrizes.cpp about the prizes.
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
        int64_t user = 0;
        CoopTeam team{};
        bool ready = false, loaded = false;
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
    int passed = 0;           // rounds that the players have won
    int spent = 0;            // frames of the earlier rounds
    int teammateSent = 0;     // heroes of a simulated teammate who have been sent
    std::set<uint16_t> came;  // heroes who have been sent in any round, and those of a player who has left
    std::map<int, CoopField::Checksums> checksums;
    MSG_RESP_MPVE_INFO info{};  // what the players were sent about the latest round
    struct Round;
    std::unique_ptr<Round> round;  // null until the first one begins

    bool runs() const { return phase != Preparing; }
    Member& leader() { return members[0]; }
    Member& partner() { return members[1]; }  // without a `user` while the seat is free
    Member& self(int64_t user) { return members[members[0].user == user ? 0 : 1]; }
    Member& other(int64_t user) { return members[members[0].user == user ? 1 : 0]; }
};

CoopRoom* coopRoomOf(Account& me);

template <class Record>
void tellMember(World& world, const CoopRoom::Member& member, const Record& m) {
    Account* player = member.user && !isSimulated(member.user) ? world.find(member.user) : nullptr;
    if (player) player->send(m);
}
template <class Record>
void tellRoom(World& world, const CoopRoom& room, const Record& m) {
    for (const CoopRoom::Member& member : room.members) tellMember(world, member, m);
}

// --- Its battle

// Returns the power of a member, as his teammate sees it.
int32_t powerOf(World& world, const CoopRoom::Member& member);
// Sends both teams and the first round, which the clients then load.
void startCoopBattle(World& world, CoopRoom& room);
// Begins the first round if both clients have loaded it.
void startWhenBothLoaded(World& world, CoopRoom& room);
// Plays the frames that are due by now.
void playCoopBattle(World& world, CoopRoom& room);

// --- Its prizes

// Gives each player a golden chest if he has any left today: six prizes, of which he turns some over. Else he
// gets one small prize at once.
void payCoopPrizes(World& world, CoopRoom& room);
// If the player hasn't turned over a card of his golden chest, gives him the first one, which is free.
void takeCoopPrize(World& world, CoopRoom::Member& member);

}  // namespace sample
