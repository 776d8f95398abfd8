// The rooms in which two players fight one dungeon, as the server keeps them. Coop.cpp has who comes and goes,
// CoopBattles.cpp the rounds, and CoopPrizes.cpp what they bring.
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
        int turned = 0;  // cards
    };
    int32_t id = 0;
    std::array<Member, 2> members;  // the first leads
    std::vector<int64_t> invited;   // nobody else comes in
    bool runs = false;
    double neighbourComes = 0, nextRound = 0, began = 0;
    double waitsUntil = 0;  // for who hasn't loaded it yet
    int round = 0, released = 0, passed = 0, neighbourSent = 0;
    int spent = 0;          // frames of the rounds before
    int lastUnitFrame = 0;  // in which frame of this round somebody was last there
    CoopTeams teams;
    MSG_RESP_MPVE_INFO info{};
    std::vector<BattleOperationPlace> places;
    std::set<uint16_t> came;  // heroes of this round and those before
    std::map<int, CoopField::Checksums> checksums;
    struct Field;
    std::unique_ptr<Field> field;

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

// What a player sees of his own team, his partner sees, too.
int32_t powerOf(World& world, const CoopRoom::Member& member);
void startCoopBattle(World& world, CoopRoom& room);
void startWhenBothLoaded(World& world, CoopRoom& room);
// As far as the time has come.
void playCoopBattle(World& world, CoopRoom& room);

// --- What it brings

// While the day's golden chests last, each of them gets one: six prizes, of which he turns up some.
void payCoopPrizes(World& world, CoopRoom& room);
// Whoever goes without having turned up a card takes home the one that would have been free.
void takeCoopPrize(World& world, CoopRoom::Member& member);

}  // namespace sample
