// The rooms in which two players prepare a battle against a dungeon. A player who searches for any teammate
// gets a simulated one.
#include "Classes/Net/NetCenter/InvitationRecords.h"
#include "server/BattlePower.h"
#include "server/CoopRooms.h"
#include "server/Feature.h"
#include "server/Friends.h"

namespace sample {

namespace {

// Numbers of messages that have no content, or share their record with others.
enum : uint16_t {
    TeammateLeft = 4103,
    YouLeft = 4105,
    TeammateRemoved = 4109,
    ModeState = 4140,
    RoomOpened = 4142,
    Reminder = 4146,
    RoomOpenedAgain = 4148,
};

// How long a simulated teammate takes to be ready, in seconds: after an invitation, and after a battle.
constexpr double ReadyAfterInvitation = 2, ReadyAfterBattle = 1;

using Rooms = std::map<int32_t, CoopRoom>;
struct CoopRooms {  // in World::sharedData()
    std::shared_ptr<Rooms> all = std::make_shared<Rooms>();
    auto fields() { return std::tie(); }  // isn't saved
};
Rooms& roomsOf(World& world) { return *world.sharedData().get<CoopRooms>().all; }

CoopRoom* findRoomOf(World& world, int64_t user) {
    for (auto& [id, room] : roomsOf(world))
        for (const CoopRoom::Member& member : room.members)
            if (member.user == user) return &room;
    return nullptr;
}

// Sends `reader` the name and the power of his teammate `subject`, unless that seat is free.
void introduce(World& world, const CoopRoom::Member& reader, const CoopRoom::Member& subject) {
    if (!subject.user) return;
    MSG_RESP_MPVE_OTHER_JOIN m{};
    m.user = subject.user;
    m.power = powerOf(world, subject);
    Account *from = world.find(subject.user), *to = world.find(reader.user);
    if (!from || !to) return;
    const LanguageScope him(to->language);
    setText(m.name, from->get<Profile>().name);
    tellMember(world, reader, m);
}

// Lets a player leave his room if he is in one. The room is deleted unless another real player stays.
void leaveRoom(World& world, int64_t user) {
    CoopRoom* room = findRoomOf(world, user);
    if (!room) return;
    takeCoopPrize(world, room->self(user));
    const CoopRoom::Member rest = room->other(user);  // a copy, since the seats change
    auto m = blank<MSG_RESP_MPVE_MEMBER>(TeammateLeft);
    m.user = user;
    m.isGone = 1;
    tellMember(world, rest, m);
    if (!rest.user || isSimulated(rest.user)) {
        roomsOf(world).erase(room->id);
        return;
    }
    // The player who stays leads the room now. In a battle, he fights on alone. The other player's heroes
    // remain on the map, and those who haven't entered count as used. So the battle waits neither for them
    // nor for his client.
    room->members = {rest, CoopRoom::Member{.loaded = true}};
    for (const RoomPlayerHero& hero : room->teams.heroes)
        if (hero.owner == user) room->usedHeroes.insert(hero.id);
    startWhenBothLoaded(world, *room);
}

// Opens a room that the player leads. He leaves the one in which he is.
CoopRoom& newRoom(Account& me, const CoopTeam& team) {
    leaveRoom(me.world, me.userId);
    Rooms& rooms = roomsOf(me.world);
    const int32_t id = rooms.empty() ? 1 : rooms.rbegin()->first + 1;
    CoopRoom& room = rooms[id];
    room.id = id;
    room.leader() = {me.userId, team};
    return room;
}

// Returns a simulated teammate from the stronger half, since the others would be of little help.
int64_t teammateFor(Account& me) {
    const auto simulated = World::simulatedPlayers().subspan(World::simulatedPlayers().size() / 2);
    return simulated[size_t(me.userId) % simulated.size()].userId;
}

void create(Account& me, const MSG_REQUEST_MPVE_CREATE_ROOM& request) {  // message 4141
    auto m = blank<MSG_RESP_MPVE_ROOM>(RoomOpened);
    m.leads = 1;
    m.room = newRoom(me, request.team).id;
    me.send(m);
}

// Opens a room with a simulated teammate, and begins the battle at once.
void joinAnybody(Account& me, const CoopTeam& team) {
    CoopRoom& room = newRoom(me, team);
    room.partner() = {.user = teammateFor(me), .ready = true};
    MSG_RESP_MPVE_JOIN m{};
    m.user = me.userId;
    m.room = room.id;
    m.leads = 1;
    me.send(m);
    introduce(me.world, room.leader(), room.partner());
    startCoopBattle(me.world, room);
}

void join(Account& me, const MSG_REQUEST_MPVE_JOIN& request) {  // message 4100
    if (!request.room) return joinAnybody(me, request.team);
    MSG_RESP_MPVE_JOIN m{};
    m.user = me.userId;
    m.room = request.room;
    const auto found = roomsOf(me.world).find(request.room);
    if (found == roomsOf(me.world).end() || !isIn(found->second.invited, me.userId))
        m.result = m.Gone;
    else if (found->second.runs())
        m.result = m.InBattle;
    else if (found->second.partner().user || found->second.leader().user == me.userId)
        m.result = m.Full;
    me.send(m);
    if (m.result) return;
    leaveRoom(me.world, me.userId);  // a player can only be in one room
    CoopRoom& room = found->second;
    room.partner() = {me.userId, request.team};
    introduce(me.world, room.leader(), room.partner());
    introduce(me.world, room.partner(), room.leader());
}

void invite(Account& me, const MSG_REQUEST_MPVE_INVITE& request) {  // message 4121
    CoopRoom* room = coopRoomOf(me);
    Account* guest = me.world.find(request.invitee);
    MSG_RESP_MPVE_INVITE m{};
    m.user = request.invitee;
    const bool canCome = room && guest && (isSimulated(request.invitee) || guest->isReachable());
    m.result = canCome ? m.Sent : m.RoomGone;
    me.send(m);
    if (!canCome) return;
    if (isSimulated(request.invitee)) {
        if (room->partner().user) return;
        room->partner().user = request.invitee;
        room->teammateComes = now() + seconds(ReadyAfterInvitation);
        return;
    }
    if (!mayAsk(me, *guest)) return;
    CoopInvitation call{};
    call.userId = guest->userId;
    call.inviter = me.userId;
    const LanguageScope him(guest->language);
    setText(call.name, me.get<Profile>().name);
    call.id = room->id;
    call.battlePower = request.power;
    if (!isIn(room->invited, guest->userId)) room->invited.push_back(guest->userId);
    guest->send(call);
}

void sendReady(World& world, const CoopRoom& room, const CoopRoom::Member& member) {
    MSG_RESP_MPVE_READY m{};
    m.user = member.user;
    m.ready = member.ready;
    tellRoom(world, room, m);
}

void ready(Account& me, const MSG_REQUEST_MPVE_READY& request) {  // message 4106
    CoopRoom* room = coopRoomOf(me);
    if (!room || room->runs()) return;
    CoopRoom::Member& member = room->self(me.userId);
    member.ready = request.ready;
    const bool leads = &member == &room->leader();
    if (leads && !room->partner().ready) {
        MSG_RESP_MPVE_READY m{};
        m.user = me.userId;
        m.result = m.PartnerNotReady;
        return me.send(m);
    }
    sendReady(me.world, *room, member);
    if (leads) startCoopBattle(me.world, *room);
}

void changeTeam(Account& me, const MSG_REQUEST_MPVE_CHANGE_LINE& request) {  // message 4143
    CoopRoom* room = coopRoomOf(me);
    if (!room || room->runs()) return;
    room->self(me.userId).team = request.team;
    MSG_RESP_MPVE_CHANGE_LINE m{};
    m.user = int32_t(me.userId);
    m.power = powerOf(me.world, room->self(me.userId));
    tellMember(me.world, room->other(me.userId), m);
}

void kick(Account& me, const MSG_REQUEST_MPVE_KICK& request) {  // message 4108
    CoopRoom* room = coopRoomOf(me);
    if (!room || room->runs() || room->leader().user != me.userId || room->partner().user != request.other)
        return;
    auto m = blank<MSG_RESP_MPVE_MEMBER>(TeammateRemoved);
    m.user = request.other;
    tellRoom(me.world, *room, m);
    takeCoopPrize(me.world, room->partner());
    room->partner() = {};
    std::erase(room->invited, request.other);
}

void leave(Account& me, const MSG_REQUEST_MPVE_USER&) {  // message 4104
    leaveRoom(me.world, me.userId);
    me.send(notice(YouLeft));
}

void remind(Account& me, const MSG_REQUEST_MPVE_USER&) {  // message 4145
    if (CoopRoom* room = coopRoomOf(me)) tellMember(me.world, room->other(me.userId), notice(Reminder));
}

void chat(Account& me, const MSG_REQUEST_MPVE_QUICK_CHAT& request) {  // message 4136
    CoopRoom* room = coopRoomOf(me);
    if (!room) return;
    MSG_RESP_MPVE_QUICK_CHAT m{};
    m.user = me.userId;
    m.value = request.value;
    m.kind = request.kind;
    tellRoom(me.world, *room, m);
}

void restart(Account& me, const MSG_REQUEST_MPVE_ROOM_RESTART& request) {  // message 4147
    CoopRoom* room = coopRoomOf(me);
    auto m = blank<MSG_RESP_MPVE_ROOM>(RoomOpenedAgain);
    const int64_t partner = room ? room->other(me.userId).user : 0;
    if (!partner || !request.partner) {
        m.result = m.WithoutPartner;
        m.leads = 1;
        m.room = newRoom(me, request.team).id;
        return me.send(m);
    }
    takeCoopPrize(me.world, room->self(me.userId));
    room->self(me.userId) = {me.userId, request.team};
    m.leads = room->leader().user == me.userId;
    m.room = room->id;
    me.send(m);
    if (isSimulated(partner)) {
        room->teammateComes = now() + seconds(ReadyAfterBattle);
        return;
    }
    introduce(me.world, room->other(me.userId), room->self(me.userId));
    // False: the teammate is still reading the report.
    const bool isOtherBack = !room->other(me.userId).loaded;
    if (isOtherBack) introduce(me.world, room->self(me.userId), room->other(me.userId));
    // The guest may have got ready while the leader was still reading the report.
    if (room->partner().ready) sendReady(me.world, *room, room->partner());
}

void play(Account& me) {
    CoopRoom* room = coopRoomOf(me);
    if (!room) return;
    if (Account* partner = me.world.find(room->other(me.userId).user); partner && isGone(*partner))
        leaveRoom(me.world, partner->userId);  // `room` stays, since `me` is in it
    if (room->teammateComes && now() >= room->teammateComes) {
        room->teammateComes = 0;
        room->partner().ready = true;
        introduce(me.world, room->leader(), room->partner());
        sendReady(me.world, *room, room->partner());
    }
    playCoopBattle(me.world, *room);
}

// Whether a player may join such battles: once the mode is open for him, or earlier if another player has
// invited him.
bool mayJoin(Account& me) {
    return hasOpened<FeatureMultiPve>(me) || std::ranges::any_of(roomsOf(me.world), [&](const auto& room) {
               return isIn(room.second.invited, me.userId);
           });
}

}  // namespace

CoopRoom* coopRoomOf(Account& me) { return findRoomOf(me.world, me.userId); }

void InstallCoop() {
    onlyWhile(mayJoin, {numberOf<MSG_REQUEST_MPVE_JOIN>, numberOf<MSG_REQUEST_MPVE_CREATE_ROOM>,
                        numberOf<MSG_REQUEST_MPVE_ROOM_RESTART>});
    on(join);
    on(4104, leave);
    on(4106, ready);
    on(kick);
    on(invite);
    on(chat);
    on(create);
    on(changeTeam);
    on(4145, remind);
    on(restart);
    atLogin([](Account& me) {
        leaveRoom(me.world, me.userId);
        auto state = blank<MSG_RESP_MPVE_VALUE>(ModeState);
        state.value = 1;  // open
        me.send(state);
    });
    eachStep(play);
}

}  // namespace sample
