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

// In seconds: until an invited simulated player enters, and until the other members see that a player has
// lost.
constexpr double GuestComes = 2, LossIsSeen = 3;

struct TeamRoomList {  // in World::sharedData()
    std::vector<TeamRoom> all;
    int32_t last = 0;  // id of the newest room
    auto fields() { return std::tie(all, last); }
};

std::array<TeamGameRules, std::size(AllTeamGames)>& allRules() {
    static std::array<TeamGameRules, std::size(AllTeamGames)> rules;
    return rules;
}

// Lets a simulated player enter after some seconds, unless other guests will take the last seats.
void expect(TeamRoom& room, int64_t userId, double inSeconds) {
    if (userId && room.seats.size() + room.guests.size() < TeamSize && !room.find(userId))
        room.guests.push_back({.userId = userId, .when = now() + seconds(inSeconds)});
}

void tellHasLeft(World& world, const TeamRoom& room, int64_t userId) {
    MSG_RESP_ROOM_USER left{.userId = userId};
    left.head.id = rulesOf(room.game).leaves;
    tellRoom(world, room, left);
}

// Removes a member from his seat, and tells the others. His prize stays.
void removeMember(World& world, TeamRoom& room, int64_t userId) {
    if (!room.find(userId)) return;
    tellHasLeft(world, room, userId);
    std::erase_if(room.seats, [=](const TeamRoom::Seat& seat) { return seat.userId == userId; });
    if (room.leader != userId || room.seats.empty()) return;
    // The next leader is a real player, if there is one: simulated players don't start battles.
    const auto next = std::ranges::find_if(
        room.seats, [&](const TeamRoom::Seat& seat) { return isPlaying(world, seat.userId); });
    room.leader = (next == room.seats.end() ? room.seats.front() : *next).userId;
    if (room.fights) return;
    // Games learn who leads only when a member enters. So they are told once more that the online members
    // have entered.
    for (const TeamRoom::Seat& seat : room.seats)
        if (isPlaying(world, seat.userId)) rulesOf(room.game).arrived(world, room, seat.userId);
}

// Removes a member who leaves for good. His prize is lost, too.
void removeWithPrize(World& world, TeamRoom& room, int64_t userId) {
    removeMember(world, room, userId);
    std::erase_if(room.prizes, [=](const TeamRoom::Prize& prize) { return prize.userId == userId; });
}

// Removes a member whose game has ended, though the others may still fight.
void removeInterrupted(World& world, TeamRoom& room, Account& me) {
    removeMember(world, room, me.userId);
    markInterrupted(me, room);
}

// Removes members who have been offline for too long.
void removeOffline(World& world, TeamRoom& room) {
    for (const TeamRoom::Seat& seat : std::vector(room.seats))  // a copy, since seats are removed
        if (Account* member = world.find(seat.userId); member && isGone(*member))
            removeInterrupted(world, room, *member);
}

// Whether none of the room's players `isPlaying` any more.
bool isEmpty(World& world, const TeamRoom& room) {
    return std::none_of(room.seats.begin(), room.seats.end(),
                        [&](const TeamRoom::Seat& seat) { return isPlaying(world, seat.userId); });
}

void deleteEmptyRooms(World& world) {
    std::erase_if(teamRooms(world), [&](const TeamRoom& room) { return isEmpty(world, room); });
}

void drawPrizes(TeamRoom& room) {
    const TeamStage* stage = rulesOf(room.game).stage(room.stage);
    if (!stage || stage->rewards.empty()) return;
    for (const TeamRoom::Seat& seat : room.seats) {
        const ItemInfo& item = stage->rewards[size_t(engine::randomInt()) % stage->rewards.size()];
        room.prizes.push_back({.userId = seat.userId, .item = item.id, .count = item.count});
    }
}

void beginBattle(World& world, TeamRoom& room) {
    const TeamGameRules& rules = rulesOf(room.game);
    room.fights = true;
    room.begins = 0;
    room.seed = uint32_t(engine::randomInt());
    room.guests.clear();
    drawPrizes(room);
    tellRoom(world, room, notice(rules.begins));
    if (rules.begun) rules.begun(world, room);
}

// Removes members who have left, lets guests enter, and begins the battle when it is due.
void keepRoom(World& world, TeamRoom& room) {
    removeOffline(world, room);
    if (!room.losers.empty() && now() >= room.losers.front().when) {
        tellHasLeft(world, room, room.losers.front().userId);
        room.losers.erase(room.losers.begin());
    }
    if (room.fights) return;
    if (!room.guests.empty() && now() >= room.guests.front().when) {
        const int64_t guest = room.guests.front().userId;
        room.guests.erase(room.guests.begin());
        joinRoom(world, room, guest);
    }
    if (room.begins && now() >= room.begins) beginBattle(world, room);
}

void passTime(Account& me) {
    seatWaiting(me);
    for (TeamGame game : AllTeamGames)
        if (TeamRoom* room = roomOf(me, game)) keepRoom(me.world, *room);
}

}  // namespace

const TeamGameRules& rulesOf(TeamGame game) { return allRules()[game]; }

std::vector<TeamRoom>& teamRooms(World& world) { return world.sharedData().get<TeamRoomList>().all; }

bool isPlaying(World& world, int64_t userId) {
    const Account* user = world.find(userId);
    return user && user->isReachable();
}

int64_t guestFor(const TeamRoom& room) {
    for (const PlayerStart& simulated : World::simulatedPlayers()) {
        const auto isHe = [&](const auto& seat) { return seat.userId == simulated.userId; };
        if (std::ranges::none_of(room.seats, isHe) && std::ranges::none_of(room.guests, isHe) &&
            room.admits(simulated.userId))
            return simulated.userId;
    }
    return 0;
}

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
    for (TeamRoom& room : teamRooms(me.world))
        if (room.game == game && room.find(me.userId)) return &room;
    return nullptr;
}

TeamRoom* waitingRoomOf(Account& me, TeamGame game) {
    TeamRoom* room = roomOf(me, game);
    return room && !room->fights ? room : nullptr;
}

TeamRoom* findRoom(World& world, int32_t id) {
    for (TeamRoom& room : teamRooms(world))
        if (room.id == id && !isEmpty(world, room)) return &room;
    return nullptr;
}

void setOutWith(Account& me, const TeamRoom& room) {
    addTries(me, room.game, -1);
    beginShare(me, room);
    me.get<Raid>().seed = room.seed;
}

TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage) {
    leaveRoom(me, game);
    leaveQueue(me);
    deleteEmptyRooms(me.world);
    TeamRoomList& list = me.world.sharedData().get<TeamRoomList>();
    TeamRoom& room = list.all.emplace_back();
    room.id = ++list.last;
    room.game = game;
    room.stage = stage;
    room.leader = me.userId;
    room.seats.push_back({.userId = me.userId, .area = room.freeArea()});
    return room;
}

void joinRoom(World& world, TeamRoom& room, int64_t userId) {
    if (room.isFull() || room.find(userId)) return;
    room.seats.push_back({.userId = userId, .area = room.freeArea()});
    rulesOf(room.game).arrived(world, room, userId);
}

void changeRoom(Account& me, TeamGame game, int32_t id) {
    leaveRoom(me, game);
    if (TeamRoom* room = findRoom(me.world, id)) joinRoom(me.world, *room, me.userId);
}

TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area) {
    TeamRoom* room = waitingRoomOf(me, game);
    const TeamStage* stage = room ? rulesOf(game).stage(room->stage) : nullptr;
    if (!stage || !stage->positions.contains(area) ||
        std::ranges::count(room->seats, area, &TeamRoom::Seat::area))
        return nullptr;
    room->find(me.userId)->area = area;
    return room;
}

// Returns the room that the player leads; null if he leads none, or if its battle has begun.
static TeamRoom* ledRoomOf(Account& me, TeamGame game) {
    TeamRoom* room = waitingRoomOf(me, game);
    return room && room->leader == me.userId ? room : nullptr;
}

static void sendAway(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = ledRoomOf(me, game);
    if (!room || userId == me.userId || !room->find(userId)) return;
    room->sentAway.push_back(userId);
    removeWithPrize(me.world, *room, userId);
    if (const uint16_t done = rulesOf(game).sentAway) me.send(notice(done));
}

void leaveRoom(Account& me, TeamGame game) {
    if (TeamRoom* room = roomOf(me, game)) {
        if (!room->fights) avoidLeader(me, room->leader);
        removeWithPrize(me.world, *room, me.userId);
        giveUpShare(me);  // players who leave the room get no prize
    }
    deleteEmptyRooms(me.world);
}

static void sendInvitation(Account& me, const TeamRoom& room, Account& to) {
    if (!mayAsk(me, to)) return;
    RoomInvitation m{};
    m.head.id = rulesOf(room.game).invitation;
    const LanguageScope him(to.language);
    setText(m.name, me.get<Profile>().name);
    m.id = room.id;
    m.stage = room.stage;
    m.battlePower = int32_t(me.get<Profile>().battlePower());
    to.send(m);
}

void inviteFriend(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = ledRoomOf(me, game);
    Account* user = me.world.find(userId);
    if (!room || !user) return;
    std::erase(room->sentAway, userId);
    if (user->isReachable()) return sendInvitation(me, *room, *user);
    if (isOnline(*user)) expect(*room, userId, GuestComes);  // a simulated player enters after some seconds
}

static void inviteClub(Account& me, TeamGame game) {
    TeamRoom* room = ledRoomOf(me, game);
    const Club* club = clubOf(me);
    if (!room || !club) return;
    for (const ClubMember& member : club->members)
        if (Account* user = me.world.find(member.userId);
            user->isReachable() && !room->find(member.userId) && room->admits(member.userId))
            sendInvitation(me, *room, *user);
    for (int guest = 1; guest <= 2; ++guest) expect(*room, guestFor(*room), GuestComes * guest);
}

void countDown(Account& me, TeamGame game) {
    TeamRoom* room = ledRoomOf(me, game);
    if (!room || room->begins) return;
    room->begins = now() + seconds(CountdownSeconds);
    MSG_RESP_ROOM_READY m{.seconds = uint8_t(CountdownSeconds)};
    m.head.id = rulesOf(game).countdown;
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
        room->losers.push_back({.userId = me.userId, .when = now() + seconds(LossIsSeen)});
    }
    deleteEmptyRooms(me.world);
}

void addTeamGame(TeamGame game, const TeamGameRules& rules) {
    allRules()[game] = rules;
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
        for (TeamGame game : AllTeamGames)
            if (TeamRoom* room = roomOf(me, game)) removeInterrupted(me.world, *room, me);
        deleteEmptyRooms(me.world);
    });
    on(+[](Account& me, const MSG_REQUEST_ROOM_BATTLE_AUTO& m) {
        // `persons`: how many players are in the queue. Only this one is counted.
        me.send(MSG_RESP_ROOM_BATTLE_AUTO{.on = m.on, .persons = m.on});
    });
    eachStep(passTime);
}

}  // namespace sample
