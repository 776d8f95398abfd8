// Team dungeons: the heroes that players bring, their positions, and the town that the team attacks.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr size_t MostHeroes = 5;  // of each player

struct TeamPlace {
    uint8_t hero = 0, cell = 0;
};
struct DungeonTeam {
    std::vector<TeamPlace> places;
    auto fields() { return std::tie(places); }
};

// The player's heroes for team dungeons. If he has chosen none, as simulated players, these are the heroes of
// his general line-up, or else his first hero.
std::vector<TeamPlace> teamOf(Account& owner) {
    std::vector<TeamPlace> team = owner.get<DungeonTeam>().places;
    const auto& home = homeLineup(owner);
    for (size_t cell = 0; team.empty() && cell < home.size(); ++cell)
        if (home[cell]) team.push_back({home[cell], uint8_t(cell)});
    std::erase_if(team, [&](TeamPlace place) { return !owner.get<Heroes>().find(place.hero); });
    if (team.empty() && !owner.get<Heroes>().crew.empty())
        team.push_back({owner.get<Heroes>().crew.front().id, 4});
    return team;
}

int powerOf(const Hero& hero) { return 200 + 60 * levelOf(hero); }

// What other members of a room see of a player: his hero with the highest level, and his team's power.
struct Shown {
    uint16_t hero = 0, level = 0;
    int power = 0;
};
Shown shownOf(Account& owner) {
    Shown shown;
    for (TeamPlace place : teamOf(owner)) {
        const Hero& hero = *owner.get<Heroes>().find(place.hero);
        shown.power += powerOf(hero);
        if (levelOf(hero) > shown.level) shown.hero = hero.kind, shown.level = uint16_t(levelOf(hero));
    }
    return shown;
}

template <class Request>
void bring(Account& me, const Request& m) {
    // The heroes can't change during a battle.
    if (const TeamRoom* room = roomOf(me, TeamDungeons); room && room->fights) return;
    auto& team = me.get<DungeonTeam>().places;
    team.clear();
    for (const RoomLineupHero& place : Message::entries(m.heroes, m.count))
        if (me.get<Heroes>().find(place.id) && team.size() < MostHeroes &&
            !std::ranges::count(team, uint8_t(place.id), &TeamPlace::hero))
            team.push_back({uint8_t(place.id), place.cell});
}

// --- Rooms

MSG_RESP_ROOM_ENTER_ROOM roomRecord(World& world, const TeamRoom& room) {
    MSG_RESP_ROOM_ENTER_ROOM m{};
    m.room = room.id;
    m.master = room.master;
    m.dungeon = room.stage;
    for (const TeamRoom::Seat& seat : room.seats) {
        Account* member = m.count < std::size(m.members) ? world.find(seat.userId) : nullptr;
        if (!member) continue;
        const Shown shown = shownOf(*member);
        auto& entry = m.members[m.count++];
        entry = {.userId = seat.userId,
                 .team = 1,
                 .cell = seat.area,
                 .hero = shown.hero,
                 .level = shown.level,
                 .power = shown.power};
        setText(entry.name, member->get<Profile>().name);
    }
    return m;
}

void sendRoom(World& world, TeamRoom& room, int64_t) {
    tellRoom(world, room, [&] { return roomRecord(world, room); });
}

// The result code if the player may not enter this stage; 0: he may. `noTry`: he has no try left, or too
// little battle power.
uint8_t refusal(Account& me, uint16_t dungeon, uint8_t noTeam, uint8_t noTry) {
    const T_TeamDungeonInfo* stage = tables().GetTeamDungeonInfo(dungeon);
    if (!stage || me.get<DungeonTeam>().places.empty()) return noTeam;
    return hasTry(me, TeamDungeons) && int(me.get<Profile>().battlePower()) >= stage->BattlePower ? 0 : noTry;
}

void create(Account& me, const MSG_REQUEST_ROOM_JOIN& request) {  // message 2612
    bring(me, request);
    MSG_RESP_ROOM_CREATE_ROOM m{};
    m.result = refusal(me, request.dungeon, m.NoTeam, m.NoTry);
    if (!m.result) {
        const TeamRoom& room = openRoom(me, TeamDungeons, request.dungeon, true);
        const Shown shown = shownOf(me);
        m.room = room.id;
        m.team = 1;
        m.cell = room.seats[0].area;
        m.dungeon = room.stage;
        m.hero = shown.hero;
        m.level = shown.level;
        m.power = shown.power;
    }
    me.send(m);
}

void join(Account& me, const MSG_REQUEST_ROOM_JOIN& request) {  // message 2600
    bring(me, request);
    using Answer = MSG_RESP_ROOM_CREATE_ROOM;
    const uint8_t result = refusal(me, request.dungeon, Answer::NoTeam, Answer::NoTry);
    if (!result) return queueForRoom(me, TeamDungeons, request.dungeon);
    me.send(MSG_RESP_TEAM_QUEUE{.head = {2601}, .result = result, .userId = me.userId});
}

void agree(Account& me, const MSG_REQUEST_ROOM_AGREE& request) {  // message 2617
    bring(me, request);
    TeamRoom* room = findRoom(me.world, request.room);
    MSG_RESP_ROOM_AGREE_INVITE m{.room = request.room};
    m.result = !room || !room->admits(me.userId)      ? uint8_t(m.Gone)
               : room->seats.size() >= TeamRoom::Most ? uint8_t(m.Full)
                                                      : refusal(me, room->stage, m.NoTeam, m.NoTry);
    if (m.result) return me.send(m);
    m.dungeon = room->stage;
    me.send(m);
    changeRoom(me, TeamDungeons, request.room);
}

void move(Account& me, const MSG_REQUEST_ROOM_POSITION& request) {  // message 2608
    if (const TeamRoom* room = takeArea(me, TeamDungeons, request.cell))
        tellRoom(me.world, *room,
                 MSG_RESP_ROOM_VALUE{.head = {2609}, .userId = me.userId, .value = request.cell});
}

void showTeam(Account& me, const MSG_REQUEST_ROOM_USER& request) {  // message 2604
    TeamRoom* room = roomOf(me, TeamDungeons);
    Account* member = room && room->find(request.userId) ? me.world.find(request.userId) : nullptr;
    MSG_RESP_ROOM_PLAYER_LINEUP m{};
    m.result = !member;
    m.userId = request.userId;
    if (member)
        for (TeamPlace place : teamOf(*member)) {
            const Hero& hero = *member->get<Heroes>().find(place.hero);
            RoomLineupHero& entry = m.heroes[m.count++];
            entry.power = uint32_t(powerOf(hero));
            entry.kind = hero.kind;
            entry.cell = place.cell;
        }
    me.send(m);
}

// --- The battle

struct TeamFight {
    int32_t room = 0;  // 0: none
};

// The town of a team dungeon: one of the Fog Road. It should have towers and heroes at its edges, so that no
// player can take it alone from outside their range. It stores a quarter of the usual loot for each member.
DungeonTown townOf(uint16_t dungeon) {
    // Ids on the Fog Road, by the first and the last digit of the team dungeon's id.
    constexpr int towns[][4] = {{1101, 4, 5, 6}, {1202, 1204, 1206, 1208}};
    DungeonTown town{Stage(towns[std::clamp(dungeon / 1000, 1, 2) - 1][std::clamp(dungeon % 10, 1, 4) - 1])};
    town.forTeam = true;
    for (DungeonTown::House& house : town.houses) house.stored /= int32_t(TeamRoom::Most);
    return town;
}

// Sets a hero's position. The 84 by 84 cells of the map are divided into six by six areas; `number` is his
// place within `area`. Heroes are placed in rows of three, two cells apart.
void standAt(HeroSpec& hero, int area, int number) {
    constexpr int cells = 84, board = 6, halfWidth = 48, halfHeight = 24, middleX = 4608, middleY = 2304;
    const int column = std::clamp(area % board * cells / board + 5 + number % 3 * 2, 2, cells - 3),
              row = std::clamp(area / board * (cells - 12) / (board - 1) + 3 + number / 3 * 2, 2, cells - 3);
    hero.x = uint16_t(middleX + (column - row) * halfWidth);
    hero.y = uint16_t(middleY + cells * halfHeight - (column + row + 1) * halfHeight);
}

void sendTown(Account& me, const DungeonTown& town) {
    sendHouses<MSG_RESP_TEAMDUNGEONBUILDING>(me, town);
    sendSoldiers(me, town, 2627);
    MSG_RESP_TEAMDUNGEONHERO heroes{};
    for (const DungeonTown::Hero& hero : town.heroes)
        heroes.heroes[heroes.count++] = {.id = hero.id,
                                         .kind = hero.kind,
                                         .level = hero.level,
                                         .skillLevel = uint8_t(hero.level / 10),
                                         .building = int16_t(hero.building)};
    me.send(heroes, heroes.heroes, heroes.count);
}

// The heroes of all members, each at his position.
std::vector<TeamHero> fightingHeroes(World& world, const TeamRoom& room) {
    constexpr int32_t firstId = 1000;  // above the ids of the players' own heroes
    constexpr int32_t petIds = 1000;   // added to the hero's id
    std::vector<TeamHero> all;
    for (const TeamRoom::Seat& seat : room.seats) {
        Account* member = world.find(seat.userId);
        int number = 0;
        for (TeamPlace place : member ? teamOf(*member) : std::vector<TeamPlace>()) {
            if (number == int(MostHeroes)) break;
            HeroSpec hero = specOf(*member, *member->get<Heroes>().find(place.hero));
            hero.id = firstId + int32_t(all.size());
            hero.pet.id = hero.id + petIds;
            standAt(hero, seat.area, number++);
            all.push_back({seat.userId, hero});
        }
    }
    return all;
}

void sendTeam(Account& me, uint16_t dungeon, std::span<const TeamHero> team) {
    MSG_RESP_TEAMDUNGEONINFO m{};
    static_assert(std::size(m.heroes) >= TeamRoom::Most * MostHeroes);
    m.dungeon = dungeon;
    MSG_RESP_TEAMDUNGEONPET pets{};
    MSG_RESP_TEAMDUNGEONSOULARMS arms{};
    MSG_RESP_TEAMDUNGEONHEROADDATTR skins{};
    for (const auto& [owner, hero] : team) {
        auto& attacker = m.heroes[m.count++];
        attacker.owner = owner;
        attacker.id = uint16_t(hero.id);
        attacker.level = uint16_t(hero.level);
        attacker.skillExp = hero.skillExp.value_or(0);
        describe(attacker, hero);
        attacker.x = hero.x, attacker.y = hero.y;
        if (const HeroSpec::Pet& pet = hero.pet; pet.kind)
            pets.pets[pets.count++] = {.skillExp = pet.skillExp.value_or(0),
                                       .kind = pet.kind,
                                       .level = uint16_t(pet.level),
                                       .hero = attacker.id};
        arms.arms[arms.count++] = {.arms = hero.soulArms, .hero = attacker.id};
        skins.heroes[skins.count++] = {.hero = attacker.id, .skin = hero.skin};
    }
    me.send(pets);
    me.send(arms);
    me.send(skins);
    me.send(m);
}

void fight(Account& me) {  // message 2636
    TeamRoom* room = roomOf(me, TeamDungeons);
    if (!room || !room->fights || !hasTry(me, TeamDungeons)) return;
    const DungeonTown town = townOf(room->stage);
    const std::vector<TeamHero> team = fightingHeroes(me.world, *room);
    setOutWith(me, *room);
    // Not a practice, since the town can be robbed. No hero at home has to recover when one falls here: these
    // have ids of their own.
    startBattle(me, town, RaidKind());
    me.get<TeamFight>().room = room->id;
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, team);
    sendTown(me, town);
    sendTeam(me, room->stage, team);
}

bool finish(Account& me, const BattleEnd&) {
    if (!std::exchange(me.get<TeamFight>().room, 0)) return false;
    finishTogether(me, TeamDungeons, me.get<Raid>().percent >= 100);
    did(me, Deed::TeamDungeon);
    return true;
}

}  // namespace

void InstallTeamDungeon() {
    beforeNextBattle([](Account& me) { me.get<TeamFight>().room = 0; });
    onBattleEnd(finish);
    const auto& limits = tables().teamDungeonLimits();
    addTeamGame(TeamDungeons,
                {.ticket = TeamTicket,
                 .requests = {.leaveQueue = 2602,
                              .leave = 2610,
                              .inviteClub = 2614,
                              .inviteFriend = 2634,
                              .sendAway = 2619,
                              .countDown = 2621},
                 .leaves = 2611,
                 .counts = 2622,
                 .begins = 2623,
                 .entries = 2633,
                 .queue = 2601,
                 .invitation = 2616,
                 .result = 2630,
                 .reward = 2643,
                 .sentAway = 2620,
                 .stage = [](uint16_t id) -> const TeamStage* { return tables().GetTeamDungeonInfo(id); },
                 .firstRewardWaits =
                     [](uint32_t taken, uint16_t stage) {
                         return tables().CanGetTeamDungeonFirstReward(taken, stage);
                     },
                 .most = limits.number,
                 .secondsEach = limits.cooldown,
                 .arrived = sendRoom,
                 .spoils =
                     [](Account& me) {
                         return std::exchange(me.get<TeamFight>().room, 0) ? leftToRob(me)
                                                                           : std::vector<Goods>();
                     }});
    on(2600, join);
    on(2604, showTeam);
    on(move);
    on(2612, create);
    on(agree);
    on(2636, fight);
    inTriesLeft([](Account& me, TriesLeft& m) { m.teamDungeons = triesUsed(me, TeamDungeons); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.teamDungeonReward = owner.get<TeamTries>().of[TeamDungeons].firstRewards;
    });
}

}  // namespace sample
