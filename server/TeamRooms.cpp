// Members enter and leave rooms, and the battle begins. `keepRoom` does what is due in each step;
// `addTeamGame` connects the requests of a game with the functions here.
#include "server/TeamRooms.h"

#include <algorithm>
#include <array>

#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Invitations.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Mail.h"
#include "server/Raid.h"

namespace sample {

namespace {

constexpr double GuestComes = 2, QueueLasts = 3, ReadyLasts = 3, LossIsSeen = 3;  // seconds

struct TeamRoomList {  // in World::sharedData()
    std::vector<TeamRoom> all;
    int32_t last = 0;
    auto fields() { return std::tie(all, last); }
};

struct TeamQueue {
    uint8_t game = 0;
    uint16_t stage = 0;
    double ends = 0;       // 0: the player doesn't wait
    int64_t without = 0;   // master of a room that he has left before its battle
    double forgotten = 0;  // until when he isn't put into that master's rooms
};

std::array<TeamGameRules, TeamGames>& games() {
    static std::array<TeamGameRules, TeamGames> rules;
    return rules;
}

std::vector<TeamRoom>& rooms(World& world) { return world.sharedData().get<TeamRoomList>().all; }

bool isPlaying(World& world, int64_t userId) {
    const Account* user = world.find(userId);
    return user && user->online;
}

// A simulated player who isn't in the room yet; 0: none is left.
int64_t guestFor(const TeamRoom& room) {
    for (const PlayerStart& simulated : World::simulatedPlayers()) {
        const auto is = [&](const auto& one) { return one.userId == simulated.userId; };
        if (std::none_of(room.seats.begin(), room.seats.end(), is) &&
            std::none_of(room.guests.begin(), room.guests.end(), is) && room.admits(simulated.userId))
            return simulated.userId;
    }
    return 0;
}

void expect(TeamRoom& room, int64_t userId, double inSeconds) {
    if (userId && room.seats.size() + room.guests.size() < TeamRoom::Most && !room.find(userId))
        room.guests.push_back({userId, now() + seconds(inSeconds)});
}

void tellHasLeft(World& world, const TeamRoom& room, int64_t userId) {
    MSG_RESP_ROOM_USER left{.userId = userId};
    left.head.id = rulesOf(room.game).leaves;
    tellRoom(world, room, left);
}

// Removes a member from his seat. His prize stays.
void removeMember(World& world, TeamRoom& room, int64_t userId) {
    if (!room.find(userId)) return;
    tellHasLeft(world, room, userId);
    std::erase_if(room.seats, [=](const TeamRoom::Seat& seat) { return seat.userId == userId; });
    if (room.master != userId || room.seats.empty()) return;
    // The next master is a real player, if there is one: simulated players don't start battles.
    const auto next = std::ranges::find_if(
        room.seats, [&](const TeamRoom::Seat& seat) { return isPlaying(world, seat.userId); });
    room.master = (next == room.seats.end() ? room.seats.front() : *next).userId;
    if (room.fights) return;
    // Games are only told who the master is when a member enters, so those who are online enter again.
    for (const TeamRoom::Seat& seat : std::vector(room.seats))
        if (isPlaying(world, seat.userId)) rulesOf(room.game).arrived(world, room, seat.userId);
}

// Removes a member whose game has ended, though the others may still fight.
void removeInterrupted(World& world, TeamRoom& room, Account& me) {
    removeMember(world, room, me.userId);
    markInterrupted(me, room);
}

// Removes members who have been offline for too long.
void removeOffline(World& world, TeamRoom& room) {
    for (const TeamRoom::Seat& seat : std::vector(room.seats))
        if (Account* member = world.find(seat.userId); member && isGone(*member))
            removeInterrupted(world, room, *member);
}

// Deletes rooms in which no player is online.
void deleteEmptyRooms(World& world) {
    std::erase_if(rooms(world), [&](const TeamRoom& room) {
        return std::none_of(room.seats.begin(), room.seats.end(),
                            [&](const TeamRoom::Seat& seat) { return isPlaying(world, seat.userId); });
    });
}

void begin(Account& me, TeamRoom& room) {
    room.fights = true;
    room.begins = 0;
    room.seed = uint32_t(engine::randomInt());
    room.guests.clear();
    const TeamStage* stage = rulesOf(room.game).stage(room.stage);
    for (const TeamRoom::Seat& seat : room.seats) {
        if (!stage || stage->rewards.empty()) break;
        const ItemInfo& item = stage->rewards[size_t(engine::randomInt()) % stage->rewards.size()];
        room.prizes.push_back({seat.userId, uint16_t(item.id), uint16_t(item.count)});
    }
    const TeamRoom copy = room;
    tellRoom(me.world, copy, notice(rulesOf(copy.game).begins));
    if (rulesOf(copy.game).begun) rulesOf(copy.game).begun(me.world, copy);
}

// Finds another player's room with a free seat for a player who waits; null if there is none.
TeamRoom* openRoomFor(Account& me) {
    const TeamQueue& queue = me.get<TeamQueue>();
    const auto room = std::ranges::find_if(rooms(me.world), [&](const TeamRoom& room) {
        return room.game == queue.game && room.stage == queue.stage && room.admits(me.userId) &&
               room.seats.size() < TeamRoom::Most && isPlaying(me.world, room.master) &&
               (room.master != queue.without || now() >= queue.forgotten);
    });
    return room == rooms(me.world).end() ? nullptr : &*room;
}

// Opens a room for a player who has waited long enough, and for others who wait for the same stage, up to
// four in all. Simulated players take the other seats.
void openForWaiting(Account& me, const TeamQueue& queue) {
    TeamRoom& room = openRoom(me, TeamGame(queue.game), queue.stage, false);
    for (auto& [userId, other] : me.world.accounts()) {
        TeamQueue& theirs = other->get<TeamQueue>();
        if (!other->online || !theirs.ends || room.seats.size() == TeamRoom::Most ||
            theirs.game != queue.game || theirs.stage != queue.stage)
            continue;
        theirs.ends = 0;
        room.seats.push_back({userId, room.freeArea()});
    }
    const size_t players = room.seats.size();
    while (room.seats.size() < TeamRoom::Most) room.seats.push_back({guestFor(room), room.freeArea()});
    room.master = queue.game == TeamDungeons ? room.seats.back().userId : 0;
    for (size_t i = 0; i < players; ++i) rulesOf(room.game).arrived(me.world, room, room.seats[i].userId);
    room.begins = now() + seconds(2 * ReadyLasts);
}

void seat(Account& me) {
    TeamQueue& queue = me.get<TeamQueue>();
    if (!queue.ends) return;
    TeamRoom* room = openRoomFor(me);
    if (!room && now() < queue.ends) return;
    queue.ends = 0;
    if (room)
        joinRoom(me.world, *room, me.userId);
    else
        openForWaiting(me, queue);
}

// Removes members who have left, lets guests enter, and begins the battle when it is due.
void keepRoom(Account& me, TeamRoom& room) {
    removeOffline(me.world, room);
    if (!room.losers.empty() && now() >= room.losers.front().when) {
        tellHasLeft(me.world, room, room.losers.front().userId);
        room.losers.erase(room.losers.begin());
    }
    if (room.fights) return;
    if (!room.guests.empty() && now() >= room.guests.front().when) {
        const int64_t guest = room.guests.front().userId;
        room.guests.erase(room.guests.begin());
        joinRoom(me.world, room, guest);
    }
    if (room.begins && now() >= room.begins) begin(me, room);
}

void passTime(Account& me) {
    seat(me);
    for (int game = 0; game < TeamGames; ++game)
        if (TeamRoom* room = roomOf(me, TeamGame(game))) keepRoom(me, *room);
}

}  // namespace

const TeamGameRules& rulesOf(uint8_t game) { return games()[game]; }

TeamRoom::Seat* TeamRoom::find(int64_t userId) {
    const auto seat =
        std::find_if(seats.begin(), seats.end(), [=](const Seat& s) { return s.userId == userId; });
    return seat == seats.end() ? nullptr : &*seat;
}

bool TeamRoom::admits(int64_t userId) const { return !fights && !std::ranges::count(sentAway, userId); }

uint8_t TeamRoom::freeArea() const {
    if (const TeamStage* row = rulesOf(game).stage(stage))
        for (int32_t area : row->positions)
            if (std::none_of(seats.begin(), seats.end(), [=](const Seat& s) { return s.area == area; }))
                return uint8_t(area);
    return 0;
}

TeamRoom* roomOf(Account& me, TeamGame game) {
    for (TeamRoom& room : rooms(me.world))
        if (room.game == game && room.find(me.userId)) return &room;
    return nullptr;
}

TeamRoom* waitingRoomOf(Account& me, TeamGame game) {
    TeamRoom* room = roomOf(me, game);
    return room && !room->fights ? room : nullptr;
}

TeamRoom* findRoom(World& world, int32_t id) {
    for (TeamRoom& room : rooms(world))
        if (room.id == id) return &room;
    return nullptr;
}

void setOutWith(Account& me, const TeamRoom& room) {
    addTries(me, TeamGame(room.game), -1);
    beginShare(me, room);
    me.get<Raid>().seed = room.seed;
}

static void leaveQueue(Account& me) { me.get<TeamQueue>().ends = 0; }

TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage, bool asMaster) {
    leaveRoom(me, game);
    leaveQueue(me);
    deleteEmptyRooms(me.world);
    TeamRoomList& list = me.world.sharedData().get<TeamRoomList>();
    TeamRoom& room = list.all.emplace_back();
    room.id = ++list.last;
    room.game = game;
    room.stage = stage;
    room.master = asMaster ? me.userId : 0;
    room.seats.push_back({me.userId, room.freeArea()});
    return room;
}

void joinRoom(World& world, TeamRoom& room, int64_t userId) {
    if (room.seats.size() >= TeamRoom::Most || room.find(userId)) return;
    room.seats.push_back({userId, room.freeArea()});
    rulesOf(room.game).arrived(world, room, userId);
}

void changeRoom(Account& me, TeamGame game, int32_t id) {
    leaveRoom(me, game);
    if (TeamRoom* room = findRoom(me.world, id)) joinRoom(me.world, *room, me.userId);
}

TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area) {
    TeamRoom* room = waitingRoomOf(me, game);
    const TeamStage* stage = room ? games()[game].stage(room->stage) : nullptr;
    if (!stage || !stage->positions.contains(area) ||
        std::ranges::count(room->seats, area, &TeamRoom::Seat::area))
        return nullptr;
    room->find(me.userId)->area = area;
    return room;
}

void removeFrom(World& world, TeamRoom& room, int64_t userId) {
    removeMember(world, room, userId);
    std::erase_if(room.prizes, [=](const TeamRoom::Prize& prize) { return prize.userId == userId; });
}

static void sendAway(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = waitingRoomOf(me, game);
    if (!room || room->master != me.userId || userId == me.userId || !room->find(userId)) return;
    room->sentAway.push_back(userId);
    removeFrom(me.world, *room, userId);
    if (const uint16_t done = games()[game].sentAway) me.send(notice(done));
}

void leaveRoom(Account& me, TeamGame game) {
    if (TeamRoom* room = roomOf(me, game)) {
        constexpr double aWhile = ms(10 * Minute);
        TeamQueue& queue = me.get<TeamQueue>();
        if (!room->fights) queue.without = room->master, queue.forgotten = now() + aWhile;
        removeFrom(me.world, *room, me.userId);
        giveUpShare(me);  // players who leave the room get no prize
    }
    deleteEmptyRooms(me.world);
}

void queueForRoom(Account& me, TeamGame game, uint16_t stage) {
    leaveRoom(me, game);
    TeamQueue& queue = me.get<TeamQueue>();
    queue.game = game, queue.stage = stage;
    queue.ends = now() + seconds(QueueLasts);
    MSG_RESP_TEAM_QUEUE m{};
    m.head.id = games()[game].queue;
    m.places = TeamRoom::Most;
    m.userId = me.userId;
    m.persons = 1;
    me.send(m);
}

static void sendInvitation(Account& me, const TeamRoom& room, Account& to) {
    if (!mayAsk(me, to)) return;
    RoomInvitation m{};
    m.head.id = games()[room.game].invitation;
    const LanguageScope him(to.language);
    setText(m.name, me.get<Profile>().name);
    m.id = room.id;
    m.stage = room.stage;
    m.battlePower = int32_t(me.get<Profile>().battlePower());
    to.send(m);
}

void inviteFriend(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = waitingRoomOf(me, game);
    Account* user = me.world.find(userId);
    if (!room || !user || room->master != me.userId) return;
    std::erase(room->sentAway, userId);
    if (user->online) return sendInvitation(me, *room, *user);
    if (isOnline(*user)) expect(*room, userId, GuestComes);
}

static void inviteClub(Account& me, TeamGame game) {
    TeamRoom* room = waitingRoomOf(me, game);
    const Club* club = clubOf(me);
    if (!room || !club || room->master != me.userId) return;
    for (const ClubMember& member : club->members)
        if (Account* user = me.world.find(member.userId);
            user->online && !room->find(member.userId) && room->admits(member.userId))
            sendInvitation(me, *room, *user);
    for (int i = 0; i < 2; ++i) expect(*room, guestFor(*room), GuestComes * (i + 1));
}

void countDown(Account& me, TeamGame game) {
    TeamRoom* room = waitingRoomOf(me, game);
    if (!room || room->master != me.userId || room->begins) return;
    room->begins = now() + seconds(ReadyLasts);
    MSG_RESP_ROOM_READY m{.seconds = uint8_t(ReadyLasts)};
    m.head.id = games()[game].counts;
    tellRoom(me.world, *room, m);
}

void finishTogether(Account& me, TeamGame game, bool won) {
    TeamRoom* room = roomOf(me, game);
    if (!room || !hasShare(me, *room)) return;
    endShare(me, *room, won);
    std::erase_if(room->seats, [&](const TeamRoom::Seat& seat) { return seat.userId == me.userId; });
    // A defeated member gets no prize, even if the others win.
    if (!won) {
        std::erase_if(room->prizes, [&](const TeamRoom::Prize& prize) { return prize.userId == me.userId; });
        room->losers.push_back({me.userId, now() + seconds(LossIsSeen)});
    }
    deleteEmptyRooms(me.world);
}

void addTeamGame(TeamGame game, const TeamGameRules& rules) {
    games()[game] = rules;
    whenUsed(rules.ticket, [=](Account& me, int times) { addTries(me, game, times); });
    const auto& ask = rules.requests;
    on(ask.leaveQueue, leaveQueue);
    const auto onRequest = [=](uint16_t id, void (*answer)(Account&, TeamGame)) {
        on(id, [=](Account& me, const Message&) { answer(me, game); });
    };
    onRequest(ask.leave, leaveRoom);
    onRequest(ask.inviteClub, inviteClub);
    onRequest(ask.countDown, countDown);
    on(ask.inviteFriend, [=](Account& me, const Message& m) {
        inviteFriend(me, game, m.as<MSG_REQUEST_ROOM_INVITE>().userId);
    });
    on(ask.sendAway,
       [=](Account& me, const Message& m) { sendAway(me, game, m.as<MSG_REQUEST_ROOM_KICK>().userId); });
}

void InstallTeamRooms() {
    // At a new login, the player leaves the queue and the rooms of his last game.
    whileAway([](Account& me) {
        leaveQueue(me);
        for (int game = 0; game < TeamGames; ++game)
            if (TeamRoom* room = roomOf(me, TeamGame(game))) removeInterrupted(me.world, *room, me);
        deleteEmptyRooms(me.world);
    });
    on(+[](Account& me, const MSG_REQUEST_ROOM_BATTLE_AUTO& m) {
        me.send(MSG_RESP_ROOM_BATTLE_AUTO{.on = m.on, .persons = m.on});
    });
    eachStep(passTime);
}

}  // namespace sample
