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

struct TeamRoomList {  // in World::commons()
    std::vector<TeamRoom> all;
    int32_t last = 0;
    auto fields() { return std::tie(all, last); }
};

struct TeamQueue {
    uint8_t game = 0;
    uint16_t stage = 0;
    double ends = 0;       // 0: he doesn't wait
    int64_t without = 0;   // whose room he has left, since it didn't begin
    double forgotten = 0;  // when he would go there again
};

struct TeamWinnings {  // until they are claimed
    uint8_t game = 0, first = 0, open = 0;
    uint16_t stage = 0, item = 0, count = 0;
};

// Whose game ends amid a fight hasn't gone home: his heroes fight on, and what the team wins is his as well.
struct TeamShare {
    int32_t tornFrom = 0;  // that room
    TeamWinnings won;      // by the others, until he sees the end himself
    std::vector<Goods> spoils;
    int32_t fights = 0;  // in that room, for one of his tries
    auto fields() { return std::tie(tornFrom, won, spoils, fights); }
};

std::array<TeamGameRules, TeamGames>& games() {
    static std::array<TeamGameRules, TeamGames> rules;
    return rules;
}
const TeamGameRules& rulesOf(const TeamRoom& room) { return games()[room.game]; }

std::vector<TeamRoom>& rooms(World& world) { return world.commons().get<TeamRoomList>().all; }

bool isPlaying(World& world, int64_t userId) {
    const Account* user = world.find(userId);
    return user && user->online;
}

// Somebody of the neighbourhood who isn't there yet.
int64_t neighbourFor(const TeamRoom& room) {
    for (const Written& neighbour : World::neighbours()) {
        const auto is = [&](const auto& one) { return one.userId == neighbour.userId; };
        if (std::none_of(room.seats.begin(), room.seats.end(), is) &&
            std::none_of(room.guests.begin(), room.guests.end(), is) && room.admits(neighbour.userId))
            return neighbour.userId;
    }
    return 0;
}

void expect(TeamRoom& room, int64_t userId, double inSeconds) {
    if (userId && room.seats.size() + room.guests.size() < TeamRoom::Most && !room.find(userId))
        room.guests.push_back({userId, now() + seconds(inSeconds)});
}

void tellHasLeft(World& world, const TeamRoom& room, int64_t userId) {
    MSG_RESP_ROOM_USER left{{}, 0, {}, userId};
    left.head.id = rulesOf(room).leaves;
    tellRoom(world, room, left);
}

// His prize stays.
void unseat(World& world, TeamRoom& room, int64_t userId) {
    if (!room.find(userId)) return;
    tellHasLeft(world, room, userId);
    std::erase_if(room.seats, [=](const TeamRoom::Seat& seat) { return seat.userId == userId; });
    if (room.master != userId || room.seats.empty()) return;
    // A player, if there is one: neighbours wait for somebody who says "now".
    const auto next = std::ranges::find_if(
        room.seats, [&](const TeamRoom::Seat& seat) { return isPlaying(world, seat.userId); });
    room.master = (next == room.seats.end() ? room.seats.front() : *next).userId;
    if (room.fights) return;
    // Who leads is only told to whoever comes in: they all come in anew.
    for (const TeamRoom::Seat& seat : std::vector(room.seats))
        if (isPlaying(world, seat.userId)) rulesOf(room).arrived(world, room, seat.userId);
}

// He isn't there any more, while the others may still fight.
void tearFrom(World& world, TeamRoom& room, Account& me) {
    unseat(world, room, me.userId);
    TeamShare& share = me.get<TeamShare>();
    if (share.fights == room.id && !share.won.open) share.tornFrom = room.id;
}

// Whoever has left without a word.
void missGone(World& world, TeamRoom& room) {
    for (const TeamRoom::Seat& seat : std::vector(room.seats))
        if (Account* member = world.find(seat.userId); member && isGone(*member))
            tearFrom(world, room, *member);
}

// Rooms without any player are nobody's.
void tidy(World& world) {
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
    const TeamStage* stage = rulesOf(room).stage(room.stage);
    for (const TeamRoom::Seat& seat : room.seats) {
        if (!stage || stage->rewards.empty()) break;
        const ItemInfo& item = stage->rewards[size_t(engine::randomInt()) % stage->rewards.size()];
        room.prizes.push_back({seat.userId, uint16_t(item.id), uint16_t(item.count)});
    }
    const TeamRoom copy = room;
    tellRoom(me.world, copy, notice(rulesOf(copy).begins));
    if (rulesOf(copy).begun) rulesOf(copy).begun(me.world, copy);
}

// Another player has opened it, and not all of its places are taken.
TeamRoom* openRoomFor(Account& me) {
    const TeamQueue& queue = me.get<TeamQueue>();
    const auto room = std::ranges::find_if(rooms(me.world), [&](const TeamRoom& room) {
        return room.game == queue.game && room.stage == queue.stage && room.admits(me.userId) &&
               room.seats.size() < TeamRoom::Most && isPlaying(me.world, room.master) &&
               (room.master != queue.without || now() >= queue.forgotten);
    });
    return room == rooms(me.world).end() ? nullptr : &*room;
}

// Whoever has waited long enough plays with all who wait for the same, and with neighbours.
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
    while (room.seats.size() < TeamRoom::Most) room.seats.push_back({neighbourFor(room), room.freeArea()});
    room.master = queue.game == TeamDungeons ? room.seats.back().userId : 0;
    for (size_t i = 0; i < players; ++i) rulesOf(room).arrived(me.world, room, room.seats[i].userId);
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

void regainTries(Account& me, TeamGame game) {
    auto& tries = me.get<TeamTries>().of[game];
    const TeamGameRules& rules = games()[size_t(game)];
    const int more = tries.next ? regained(tries.next, rules.secondsEach, rules.most - tries.left) : 0;
    if (!more) return;
    tries.left = uint8_t(tries.left + more);
    if (tries.left >= rules.most) tries.next = 0;
    tellTries(me, game);
}

// Players come and go until it begins.
void keepRoom(Account& me, TeamRoom& room) {
    missGone(me.world, room);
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
    for (int game = 0; game < TeamGames; ++game) {
        regainTries(me, TeamGame(game));
        if (TeamRoom* room = roomOf(me, TeamGame(game))) keepRoom(me, *room);
    }
}

// Each stage has a prize for the first win alone.
Goods takeFirst(Account& me, TeamWinnings& won, const TeamStage& stage) {
    won.first = 0;
    uint32_t& taken = me.get<TeamTries>().of[won.game].firstRewards;
    for (uint32_t bit = 1; bit; bit <<= 1)  // the one that stands for this stage
        if (!games()[won.game].firstRewardWaits(bit, won.stage)) taken |= bit;
    return stage.firstReward.type == 0 ? Goods{RewardItem, stage.firstReward.id, stage.firstReward.amount}
                                       : Goods{};
}

// Whose game ended before he could take it finds it among his letters.
void sendUnclaimed(Account& me, std::vector<Goods> left = {}) {
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamStage* stage = games()[won.game].stage(won.stage);
    if (stage && won.first) left.push_back(takeFirst(me, won, *stage));
    if (stage && won.open) left.push_back({RewardItem, won.item, won.count});
    won = {};
    std::erase_if(
        left, [](const Goods& goods) { return !goods.amount || (goods.type == RewardItem && !goods.id); });
    if (!left.empty()) sendParcels(me, "You left this behind after your team's fight.", left);
}

// Before he fights elsewhere.
void keepSpoils(Account& me) {
    for (const TeamGameRules& rules : games())
        if (const auto left = rules.spoils ? rules.spoils(me) : std::vector<Goods>(); !left.empty())
            me.get<TeamShare>().spoils = left;
}

void sendShare(Account& me) {
    if (!me.get<TeamShare>().won.open) return;
    keepSpoils(me);
    sendUnclaimed(me);
    const TeamShare share = std::exchange(me.get<TeamShare>(), {});
    me.get<TeamWinnings>() = share.won;
    sendUnclaimed(me, games()[share.won.game].spoils ? share.spoils : std::vector<Goods>());
}

TeamWinnings winningsOf(Account& me, const TeamRoom& room) {
    const TeamGameRules& rules = rulesOf(room);
    TeamWinnings won{.game = room.game, .open = 1, .stage = room.stage};
    won.first = rules.firstRewardWaits(me.get<TeamTries>().of[room.game].firstRewards, room.stage);
    const auto prize = std::ranges::find(room.prizes, me.userId, &TeamRoom::Prize::userId);
    if (prize != room.prizes.end()) won.item = prize->item, won.count = prize->count;
    return won;
}

// Those who still fight will see the end themselves, unless their game ends before.
void shareVictory(World& world, TeamRoom& room, const Account& winner) {
    for (const TeamRoom::Prize& prize : room.prizes) {
        Account* member = isNeighbour(prize.userId) ? nullptr : world.find(prize.userId);
        if (!member || member == &winner) continue;
        TeamShare& share = member->get<TeamShare>();
        if (share.fights != room.id) continue;
        const bool isBack = share.tornFrom == room.id;
        if (isBack || room.find(prize.userId)) share.tornFrom = 0, share.won = winningsOf(*member, room);
        if (isBack) sendShare(*member);
    }
}

void claim(Account& me, const MSG_REQUEST_ROOM_REWARD& m) {  // 2642, 2745
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamGameRules& rules = games()[won.game];
    const TeamStage* stage = rules.stage(won.stage);
    auto& tries = me.get<TeamTries>().of[won.game];
    const bool first = !m.ordinary;
    MSG_RESP_ROOM_REWARD answer{{}, tries.firstRewards, 1, 1};
    answer.head.id = rules.reward;
    if (!stage || !won.open || first != bool(won.first)) return me.send(answer);
    answer.result = 0;
    if (first) {
        answer.done = 0;
        if (const Goods prize = takeFirst(me, won, *stage); prize.id)
            put(me, uint16_t(prize.id), prize.amount);
        answer.firstRewards = tries.firstRewards;
        return me.send(answer);
    }
    won.open = 0;
    if (won.item) put(me, won.item, won.count);
    if (m.second && won.item && pay(me, Sparks, stage->DoubleCash)) put(me, won.item, won.count);
    me.send(answer);
}

}  // namespace

TeamRoom::Seat* TeamRoom::find(int64_t userId) {
    const auto seat =
        std::find_if(seats.begin(), seats.end(), [=](const Seat& s) { return s.userId == userId; });
    return seat == seats.end() ? nullptr : &*seat;
}

bool TeamRoom::admits(int64_t userId) const { return !fights && !std::ranges::count(sentAway, userId); }

uint8_t TeamRoom::freeArea() const {
    if (const TeamStage* row = rulesOf(*this).stage(stage))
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

TeamRoom* gatheringOf(Account& me, TeamGame game) {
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
    me.get<TeamShare>() = {.fights = room.id};
    me.get<Raid>().seed = room.seed;
}

static void leaveQueue(Account& me) { me.get<TeamQueue>().ends = 0; }

TeamRoom& openRoom(Account& me, TeamGame game, uint16_t stage, bool asMaster) {
    leaveRoom(me, game);
    leaveQueue(me);
    tidy(me.world);
    TeamRoomList& list = me.world.commons().get<TeamRoomList>();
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
    rulesOf(room).arrived(world, room, userId);
}

void changeRoom(Account& me, TeamGame game, int32_t id) {
    leaveRoom(me, game);
    if (TeamRoom* room = findRoom(me.world, id)) joinRoom(me.world, *room, me.userId);
}

TeamRoom* takeArea(Account& me, TeamGame game, uint8_t area) {
    TeamRoom* room = gatheringOf(me, game);
    const TeamStage* stage = room ? games()[game].stage(room->stage) : nullptr;
    if (!stage || !stage->positions.contains(area) ||
        std::ranges::count(room->seats, area, &TeamRoom::Seat::area))
        return nullptr;
    room->find(me.userId)->area = area;
    return room;
}

void removeFrom(World& world, TeamRoom& room, int64_t userId) {
    unseat(world, room, userId);
    std::erase_if(room.prizes, [=](const TeamRoom::Prize& prize) { return prize.userId == userId; });
}

static void sendAway(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = gatheringOf(me, game);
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
        me.get<TeamShare>() = {};  // who goes home has had enough
    }
    tidy(me.world);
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
    const Addressing him(to.language);
    setText(m.name, me.get<Profile>().name);
    m.id = room.id;
    m.stage = room.stage;
    m.battlePower = int32_t(me.get<Profile>().battlePower());
    to.send(m);
}

void inviteFriend(Account& me, TeamGame game, int64_t userId) {
    TeamRoom* room = gatheringOf(me, game);
    Account* user = me.world.find(userId);
    if (!room || !user || room->master != me.userId) return;
    std::erase(room->sentAway, userId);
    if (user->online) return sendInvitation(me, *room, *user);
    if (isAtHome(*user)) expect(*room, userId, GuestComes);
}

static void inviteClub(Account& me, TeamGame game) {
    TeamRoom* room = gatheringOf(me, game);
    const Club* club = clubOf(me);
    if (!room || !club || room->master != me.userId) return;
    for (const ClubMember& member : club->members)
        if (Account* user = me.world.find(member.userId);
            user->online && !room->find(member.userId) && room->admits(member.userId))
            sendInvitation(me, *room, *user);
    for (int i = 0; i < 2; ++i) expect(*room, neighbourFor(*room), GuestComes * (i + 1));
}

void countDown(Account& me, TeamGame game) {
    TeamRoom* room = gatheringOf(me, game);
    if (!room || room->master != me.userId || room->begins) return;
    room->begins = now() + seconds(ReadyLasts);
    MSG_RESP_ROOM_READY m{{}, {}, uint8_t(ReadyLasts)};
    m.head.id = games()[game].counts;
    tellRoom(me.world, *room, m);
}

// --- Tries

// The game counts how many of eight are used up.
uint16_t triesUsed(Account& me, TeamGame game) {
    constexpr int all = 8;
    return uint16_t(all - std::min<int>(me.get<TeamTries>().of[game].left, all));
}

void tellTries(Account& me, TeamGame game) {
    const auto& tries = me.get<TeamTries>().of[game];
    const bool waits = tries.left < games()[game].most && tries.next;
    MSG_RESP_ROOM_ENTRIES m{{}, tries.left, {}, waits ? uint32_t(secondsUntil(tries.next)) : 0};
    m.head.id = games()[game].entries;
    me.send(m);
}

bool hasTry(Account& me, TeamGame game) { return me.get<TeamTries>().of[game].left > 0; }

void addTries(Account& me, TeamGame game, int count) {
    auto& tries = me.get<TeamTries>().of[game];
    const TeamGameRules& rules = games()[game];
    const bool wasFull = tries.left >= rules.most;
    tries.left = uint8_t(std::clamp(tries.left + count, 0, 99));
    if (tries.left >= rules.most)
        tries.next = 0;
    else if (wasFull || !tries.next)
        tries.next = now() + seconds(rules.secondsEach);
    tellTries(me, game);
}

void finishTogether(Account& me, TeamGame game, bool won) {
    TeamRoom* room = roomOf(me, game);
    if (!room || me.get<TeamShare>().fights != room->id) return;
    const TeamGameRules& rules = games()[game];
    MSG_RESP_ROOM_RESULT m{};
    m.head.id = rules.result;
    m.won = won;
    m.stage = room->stage;
    const TeamWinnings winnings =
        won ? winningsOf(me, *room) : TeamWinnings{.game = uint8_t(game), .stage = room->stage};
    m.isFirst = winnings.first;
    sendUnclaimed(me);
    me.get<TeamShare>() = {};
    if (won) shareVictory(me.world, *room, me);
    me.get<TeamWinnings>() = winnings;
    for (const TeamRoom::Prize& prize : room->prizes) {
        Account* member = won ? me.world.find(prize.userId) : nullptr;
        if (!member) continue;
        RoomPlayerReward& reward = m.rewards[m.count++];
        reward = {prize.userId, {}, prize.item, prize.count, 0};
        setText(reward.name, member->get<Profile>().name);
    }
    me.send(m);
    std::erase_if(room->seats, [&](const TeamRoom::Seat& seat) { return seat.userId == me.userId; });
    // Who has gone home early finds nothing, whatever becomes of the others.
    if (!won) {
        std::erase_if(room->prizes, [&](const TeamRoom::Prize& prize) { return prize.userId == me.userId; });
        room->losers.push_back({me.userId, now() + seconds(LossIsSeen)});
    }
    tidy(me.world);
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
    // Whose game has ended isn't there any more.
    whileAway([](Account& me) {
        keepSpoils(me);
        leaveQueue(me);
        for (int game = 0; game < TeamGames; ++game)
            if (TeamRoom* room = roomOf(me, TeamGame(game))) tearFrom(me.world, *room, me);
        tidy(me.world);
    });
    atLogin([](Account& me) {
        sendShare(me);
        sendUnclaimed(me);
        for (int game = 0; game < TeamGames; ++game) tellTries(me, TeamGame(game));
    });
    on(+[](Account& me, const MSG_REQUEST_ROOM_BATTLE_AUTO& m) {
        me.send(MSG_RESP_ROOM_BATTLE_AUTO{{}, {}, 0, m.on, 0, m.on});
    });
    on(2642, claim);
    on(2745, claim);
    eachStep(passTime);
}

}  // namespace sample
