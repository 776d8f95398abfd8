// Team defence: the rooms, and the attackers of the players' common base. The players' layouts are in
// DefencePlans.cpp.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "server/DefencePlans.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr uint16_t FirstStage = 2001;  // ids of stages count from here

// The battle in which the player fights.
struct DefenceFight {
    int32_t room = 0;  // 0: none
};

// --- Rooms

// Numbers of records that several messages share.
constexpr int MemberInRoom = 2704, MemberInBattle = 2726,  // of MSG_RESP_TEAMDEFEND_OTHER
    RoomFound = 2703, RoomOpened = 2714;                   // of MSG_RESP_TEAMDEFEND_ROOM

// Returns a member's record, for the others in the room or in the battle.
MSG_RESP_TEAMDEFEND_OTHER introduce(World& world, const TeamRoom::Seat& seat,
                                    Number<MSG_RESP_TEAMDEFEND_OTHER> id) {
    auto m = blank<MSG_RESP_TEAMDEFEND_OTHER>(id);
    m.userId = seat.userId;
    if (Account* member = world.find(seat.userId)) {
        setText(m.name, member->get<Profile>().name);
        m.nobility = uint8_t(nobilityOf(*member));
        m.layout = planOf(*member);
        m.helpers = helpersOf(*member, m.layout);
    }
    m.area = seat.area;
    m.layout.rotation = seat.rotation;
    return m;
}

// Fills in the room that the player has entered, his area, and his layout.
template <class Record>
void describeRoom(Record& m, Account& me, const TeamRoom& room, uint8_t area) {
    m.room = room.id;
    m.area = area;
    m.stage = room.stage;
    m.layout = planOf(me);
    m.helpers = helpersOf(me, m.layout);
}

// Sends a new member the room with its members, and tells the others of him.
void welcome(World& world, TeamRoom& room, int64_t userId) {
    Account* newcomer = world.find(userId);
    if (!newcomer) return;
    const TeamRoom::Seat own = *room.find(userId);
    if (newcomer->isReachable() && room.leader) {
        MSG_RESP_TEAMDEFEND_AGREE m{};
        describeRoom(m, *newcomer, room, own.area);
        m.leader = room.leader;
        m.nobility = uint8_t(nobilityOf(*newcomer));
        newcomer->send(m);
    } else if (newcomer->isReachable()) {
        MSG_RESP_TEAMDEFEND_ROOM m{};
        m.head = {RoomFound};
        describeRoom(m, *newcomer, room, own.area);
        newcomer->send(m);
    }
    const LanguageScope him(newcomer->language);
    for (const TeamRoom::Seat& seat : room.seats)
        if (seat.userId != userId) newcomer->send(introduce(world, seat, MemberInRoom));
    tellRoom(
        world, room, [&] { return introduce(world, own, MemberInRoom); }, userId);
}

// Returns why the player may not enter this stage: a `MSG_RESP_TEAMDEFEND_ROOM::Result`; 0: he may.
uint8_t refusal(Account& me, uint16_t id) {
    using Answer = MSG_RESP_TEAMDEFEND_ROOM;
    const T_TeamDefendInfo* stage = tables().GetTeamDefendInfo(id);
    if (!stage) return Answer::NotOpen;
    if (int(me.get<Profile>().battlePower()) < stage->BattlePower) return Answer::TooWeak;
    if (!hasHouse(me.get<DefencePlan>().layout)) return Answer::NoPlan;
    return hasTry(me, TeamDefences) ? Answer::Entered : Answer::NoTry;
}

void create(Account& me, const MSG_REQUEST_TEAMDEFEND_ROOM& request) {  // message 2713
    bring(me, request.layout);
    MSG_RESP_TEAMDEFEND_ROOM m{};
    m.head = {RoomOpened};
    m.result = refusal(me, request.stage);
    if (!m.result) {
        const TeamRoom& room = openRoom(me, TeamDefences, request.stage);
        describeRoom(m, me, room, room.seats[0].area);
        m.nobility = uint8_t(nobilityOf(me));
    }
    me.send(m);
}

void join(Account& me, const MSG_REQUEST_TEAMDEFEND_ROOM& request) {  // message 2700
    bring(me, request.layout);
    const uint8_t result = refusal(me, request.stage);
    if (!result) return queueForRoom(me, TeamDefences, request.stage);
    me.send(MSG_RESP_TEAM_QUEUE{.head = {2701}, .result = result, .userId = me.userId});
}

void agree(Account& me, const MSG_REQUEST_TEAMDEFEND_AGREE& request) {  // message 2718
    using Answer = MSG_RESP_TEAMDEFEND_AGREE;
    // The refusals that can occur have the same numbers in both records.
    using Entry = MSG_RESP_TEAMDEFEND_ROOM;
    static_assert(int(Answer::TooWeak) == int(Entry::TooWeak) && int(Answer::NoPlan) == int(Entry::NoPlan) &&
                  int(Answer::NoTry) == int(Entry::NoTry));
    bring(me, request.layout);
    TeamRoom* room = findRoom(me.world, request.room);
    Answer refused{};
    if (!room || !room->admits(me.userId))
        refused.result = Answer::Gone;
    else if (room->isFull())
        refused.result = Answer::Full;
    else
        refused.result = refusal(me, room->stage);
    if (refused.result) return me.send(refused);
    changeRoom(me, TeamDefences, request.room);
}

void changePlan(Account& me, const MSG_REQUEST_TEAMDEFEND_CHANGE& request) {  // message 2705
    TeamRoom* room = waitingRoomOf(me, TeamDefences);
    if (!room || !hasHouse(request.layout)) return;
    bring(me, request.layout);
    MSG_RESP_TEAMDEFEND_CHANGE m{};
    m.userId = me.userId;
    m.layout = planOf(me);
    m.helpers = helpersOf(me, m.layout);
    m.layout.rotation = room->find(me.userId)->rotation;
    tellRoom(me.world, *room, m);
}

// Tells all members that the player has moved to another area (2708), or has turned his layout (2710).
void tellValue(Account& me, const TeamRoom& room, Number<MSG_RESP_ROOM_VALUE> id, uint8_t value) {
    auto m = blank<MSG_RESP_ROOM_VALUE>(id);
    m.userId = me.userId;
    m.value = value;
    tellRoom(me.world, room, m);
}

void move(Account& me, const MSG_REQUEST_TEAMDEFEND_VALUE& request) {  // message 2707
    if (const TeamRoom* room = takeArea(me, TeamDefences, request.value))
        tellValue(me, *room, 2708, request.value);
}

void turn(Account& me, const MSG_REQUEST_TEAMDEFEND_VALUE& request) {  // message 2709
    TeamRoom* room = waitingRoomOf(me, TeamDefences);
    if (!room) return;
    const uint8_t quarters = request.value % 4;
    room->find(me.userId)->rotation = quarters;
    tellValue(me, *room, 2710, quarters);
}

// --- The battle

// Returns the positions of a player's buildings in the common base. It has four by four areas, which share
// the paths between them.
MSG_RESP_TEAMDEFEND_PLACES placesOf(const TeamRoom::Seat& seat, const TeamDefendBuilding& plan) {
    constexpr int across = 4, garden = 24, path = 2;  // `garden`: the width of an area, with its paths
    constexpr int pitch = garden - 2 * path;          // distance from one area to the next
    MSG_RESP_TEAMDEFEND_PLACES m{};
    m.userId = seat.userId;
    for (size_t i = 0; i < plan.count; ++i) {
        const T_BuildInfo* kind = tables().GetBuildInfo(plan.houses[i].kind);
        const int width = kind ? kind->Lattice1 : 0;
        int x = plan.houses[i].x + path, y = plan.houses[i].y + path;
        for (int turns = 0; turns < seat.rotation; ++turns) {
            const int oldX = x;
            x = y;
            y = garden - width - oldX;
        }
        m.places[i] = {uint8_t(seat.area % across * pitch + x), uint8_t(seat.area / across * pitch + y)};
    }
    return m;
}

struct Attackers {
    MSG_RESP_TEAMDEFEND_HEROES heroes{};
    MSG_RESP_TEAMDEFEND_SOLDIERS soldiers{};
    Siege siege;  // the same units, which the server counts
};
// Five waves of soldiers, and a boss with the last one.
Attackers attackersAt(uint16_t stage) {
    constexpr uint16_t frames[] = {300, 900, 1800, 2700, 3900};  // 30 a second
    constexpr uint16_t bossId = 2000;                            // above the ids of the players' heroes
    constexpr int lowGates = 4;  // the first stages, the Low Gates, have weaker bosses
    const int number = stage - FirstStage + 1;
    const auto soldierLevel = uint8_t(std::min(1 + number / 2, 5));
    const uint16_t boss = number <= lowGates ? SmallGrumbles[number % 2] : LargeGrumbles[number % 3];
    Attackers all;
    auto& [heroes, soldiers, siege] = all;
    siege.begin();
    siege.heroes = {bossId};
    for (size_t i = 0; i < std::size(frames); ++i) {
        auto& wave = soldiers.waves[soldiers.count++];
        wave.frame = frames[i];
        wave.count = 2;  // number of groups
        wave.groups[0] = {.kind = Panhead, .level = soldierLevel, .count = uint16_t(6 + 2 * i)};
        wave.groups[1] = {.kind = i % 2 ? RamTeam : Pebbler, .level = soldierLevel, .count = uint16_t(3 + i)};
        siege.soldiers += wave.groups[0].count + wave.groups[1].count;
    }
    auto& last = heroes.waves[heroes.count++];
    last.frame = frames[std::size(frames) - 1];
    last.count = 1;
    last.groups[0] = {
        .firstId = bossId, .kind = boss, .level = uint8_t(5 + 5 * number), .skillLevel = 1, .count = 1};
    shorten(heroes, heroes.waves, heroes.count);
    shorten(soldiers, soldiers.waves, soldiers.count);
    return all;
}

std::vector<TeamDefender> defendersIn(World& world, const TeamRoom& room) {
    std::vector<TeamDefender> all;
    for (const TeamRoom::Seat& seat : room.seats) {
        const MSG_RESP_TEAMDEFEND_FIGHTER fighter = introduce(world, seat, MemberInBattle);
        TeamDefender& defender = all.emplace_back();
        defender.player.userId = seat.userId;
        defender.player.layout = fighter.layout;
        defender.player.helpers = fighter.helpers;
        std::ranges::copy(placesOf(seat, fighter.layout).places, defender.places.begin());
    }
    return all;
}

// Sends the battle to all members who are `isReachable`. The server simulates it for each of them.
void fight(World& world, const TeamRoom& room) {
    const Attackers attackers = attackersAt(room.stage);
    std::vector<DefenceWave> waves;
    addMonsters(waves, attackers.heroes);
    addMonsters(waves, attackers.soldiers);
    const std::vector<TeamDefender> team = defendersIn(world, room);
    for (const TeamRoom::Seat& member : room.seats) {
        Account* me = world.find(member.userId);
        if (!me || !me->isReachable() || !hasTry(*me, TeamDefences)) continue;
        setOutWith(*me, room);
        startBattle(*me, {.practice = true});  // dead heroes are alive at home
        me->get<Raid>().simulation =
            std::make_shared<ServerBattle>(*me, team, teamDefendMap(room.stage), waves);
        me->get<DefenceFight>().room = room.id;
        me->get<Siege>() = attackers.siege;
        const LanguageScope him(me->language);
        for (const TeamRoom::Seat& seat : room.seats) {
            const MSG_RESP_TEAMDEFEND_FIGHTER fighter = introduce(world, seat, MemberInBattle);
            me->send(fighter);
            me->send(placesOf(seat, fighter.layout));
        }
        me->send(attackers.heroes);
        me->send(attackers.soldiers);
        constexpr uint16_t battleIsComplete = 2725;
        me->send(notice(battleIsComplete));
    }
}

// The team wins if all attackers are dead, or if something still stands at the end of the night.
bool finish(Account& me, const BattleEnd& how) {
    constexpr uint32_t night = 165'000;  // milliseconds from the first wave on
    if (!std::exchange(me.get<DefenceFight>().room, 0)) return false;
    finishTogether(me, TeamDefences, me.get<Siege>().isOver() || how.milliseconds >= night);
    me.get<Siege>() = {};
    return true;
}

}  // namespace

static void addRooms() {
    // `GetTeamDefendGroupNum` has to be called first: it loads the table that `teamDefendLimits` reads.
    const bool hasTable = tables().GetTeamDefendGroupNum() > 0;
    const TeamTables::Limits limits = hasTable ? tables().teamDefendLimits() : TeamTables::Limits{};
    addTeamGame(TeamDefences,
                {.ticket = TeamDefenceTicket,
                 .requests = {.leaveQueue = 2702,
                              .leave = 2711,
                              .inviteClub = 2715,
                              .inviteFriend = 2739,
                              .sendAway = 2720,
                              .countDown = 2722},
                 .leaves = 2712,
                 .countdown = 2723,
                 .begins = 2724,
                 .tries = 2733,
                 .queue = 2701,
                 .invitation = 2717,
                 .result = 2730,
                 .reward = 2746,
                 .stage = [](uint16_t id) -> const TeamStage* { return tables().GetTeamDefendInfo(id); },
                 .firstRewardWaits =
                     [](uint32_t taken, uint16_t stage) {
                         return tables().CanGetTeamDefendFirstReward(taken, stage);
                     },
                 .most = limits.number,
                 .secondsEach = limits.cooldown,
                 .arrived = welcome,
                 .begun = fight});
}

void InstallTeamDefend() {
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<DefenceFight>().room = 0; });
    addRooms();
    on(2700, join);
    on(changePlan);
    on(2707, move);
    on(2709, turn);
    on(2713, create);
    on(agree);
    inTriesLeft([](Account& me, TriesLeft& m) { m.teamDefence = triesUsed(me, TeamDefences); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.teamDefendReward = owner.get<TeamTries>().of[TeamDefences].firstRewards;
    });
}

}  // namespace sample
