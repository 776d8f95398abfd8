// The queue of players who wait for a room: they get a seat in another player's room, or a new room with
// others who wait, and with simulated players.
#include <algorithm>

#include "server/Clock.h"
#include "server/TeamRooms.h"

namespace sample {

namespace {

struct TeamQueue {
    TeamGame game = TeamDungeons;
    uint16_t stage = 0;
    double ends = 0;          // when a new room is opened for the player; 0: he doesn't wait
    int64_t avoided = 0;      // leader of a room that he has left before its battle
    double avoidedUntil = 0;  // until then the player isn't put into that leader's rooms
};

// Returns another player's room with a free seat for a player who waits; null if there is none.
TeamRoom* roomForWaiting(Account& me) {
    const TeamQueue& queue = me.get<TeamQueue>();
    const auto room = std::ranges::find_if(teamRooms(me.world), [&](const TeamRoom& room) {
        const bool isAvoided = room.leader == queue.avoided && now() < queue.avoidedUntil;
        // A leader who has lost the connection may have closed his game, and would never start the battle.
        const Account* leader = me.world.find(room.leader);
        return room.game == queue.game && room.stage == queue.stage && room.admits(me.userId) &&
               !room.isFull() && leader && leader->online && !isAvoided;
    });
    return room == teamRooms(me.world).end() ? nullptr : &*room;
}

// Opens a room for a player who has waited long enough, and for others who wait for the same stage, up to
// four in all. Simulated players take the other seats. In a dungeon the last member leads, and a defence has
// no leader.
void openForWaiting(Account& me, const TeamQueue& queue) {
    TeamRoom& room = openRoom(me, queue.game, queue.stage);
    for (auto& [userId, other] : me.world.accounts()) {
        TeamQueue& theirs = other->get<TeamQueue>();
        if (!other->online || !theirs.ends || room.isFull() || theirs.game != queue.game ||
            theirs.stage != queue.stage)
            continue;
        theirs.ends = 0;
        room.seats.push_back({.userId = userId, .area = room.freeArea()});
    }
    const size_t players = room.seats.size();
    while (!room.isFull()) room.seats.push_back({.userId = guestFor(room), .area = room.freeArea()});
    room.leader = queue.game == TeamDungeons ? room.seats.back().userId : 0;
    for (size_t i = 0; i < players; ++i) rulesOf(room.game).arrived(me.world, room, room.seats[i].userId);
    constexpr double timeToLook = CountdownSeconds;  // seconds from the room's opening to its countdown
    room.begins = now() + seconds(timeToLook + CountdownSeconds);
}

}  // namespace

void queueForRoom(Account& me, TeamGame game, uint16_t stage) {
    leaveRoom(me, game);
    constexpr double patience = 3;  // seconds
    TeamQueue& queue = me.get<TeamQueue>();
    queue.game = game;
    queue.stage = stage;
    queue.ends = now() + seconds(patience);
    MSG_RESP_TEAM_QUEUE m{};
    m.head.id = rulesOf(game).queue;
    m.seats = TeamSize;
    m.userId = me.userId;
    m.persons = 1;
    me.send(m);
}

void leaveQueue(Account& me) { me.get<TeamQueue>().ends = 0; }

void avoidLeader(Account& me, int64_t leader) {
    constexpr double aWhile = ms(10 * Minute);
    TeamQueue& queue = me.get<TeamQueue>();
    queue.avoided = leader;
    queue.avoidedUntil = now() + aWhile;
}

void seatWaiting(Account& me) {
    TeamQueue& queue = me.get<TeamQueue>();
    if (!queue.ends) return;
    TeamRoom* room = roomForWaiting(me);
    if (!room && now() < queue.ends) return;
    queue.ends = 0;
    if (room)
        joinRoom(me.world, *room, me.userId);
    else
        openForWaiting(me, queue);
}

}  // namespace sample
