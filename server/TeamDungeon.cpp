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
    uint8_t hero = 0;  // the hero's id
    uint8_t cell = 0;  // the hero's cell in the line-up
};
struct DungeonTeam {
    std::vector<TeamPlace> places;
    auto fields() { return std::tie(places); }
};

// Returns the player's heroes for team dungeons. If he hasn't chosen any, they are those of his general
// line-up, or else his first hero.
std::vector<TeamPlace> teamOf(Account& owner) {
    std::vector<TeamPlace> team = owner.get<DungeonTeam>().places;
    const auto& home = homeLineup(owner);
    for (size_t cell = 0; team.empty() && cell < home.size(); ++cell)
        if (home[cell]) team.push_back({.hero = home[cell], .cell = uint8_t(cell)});
    std::erase_if(team, [&](TeamPlace place) { return !owner.get<Heroes>().find(place.hero); });
    constexpr uint8_t middle = LineupCells / 2;
    if (team.empty() && !owner.get<Heroes>().crew.empty())
        team.push_back({.hero = owner.get<Heroes>().crew.front().id, .cell = middle});
    return team;
}

int powerOf(const Hero& hero) { return 200 + 60 * levelOf(hero); }

// What all members of a room see of a player: his hero with the highest level, and his team's power.
struct Portrait {
    uint16_t hero = 0, level = 0;  // `hero`: his kind
    int power = 0;
};
Portrait portraitOf(Account& owner) {
    Portrait portrait;
    for (TeamPlace place : teamOf(owner)) {
        const Hero& hero = *owner.get<Heroes>().find(place.hero);
        portrait.power += powerOf(hero);
        if (levelOf(hero) <= portrait.level) continue;
        portrait.hero = hero.kind;
        portrait.level = uint16_t(levelOf(hero));
    }
    return portrait;
}

// Stores the heroes that the player has sent with a request to enter a room.
template <class Request>
void storeTeam(Account& me, const Request& m) {
    // The heroes can't change during a battle.
    if (const TeamRoom* room = roomOf(me, TeamDungeons); room && room->fights) return;
    auto& team = me.get<DungeonTeam>().places;
    team.clear();
    for (const RoomLineupHero& place : Message::entries(m.heroes, m.count))
        if (me.get<Heroes>().find(place.id) && team.size() < MostHeroes &&
            !std::ranges::count(team, uint8_t(place.id), &TeamPlace::hero))
            team.push_back({.hero = uint8_t(place.id), .cell = place.cell});
}

// --- Rooms

constexpr uint8_t OnlyTeam = 1;  // the number of a player's line-up: these servers store one

MSG_RESP_ROOM_ENTER_ROOM roomRecord(World& world, const TeamRoom& room) {
    MSG_RESP_ROOM_ENTER_ROOM m{};
    m.room = room.id;
    m.leader = room.leader;
    m.stage = room.stage;
    for (const TeamRoom::Seat& seat : room.seats) {
        Account* member = m.count < std::size(m.members) ? world.find(seat.userId) : nullptr;
        if (!member) continue;
        const Portrait portrait = portraitOf(*member);
        auto& entry = m.members[m.count++];
        entry = {.userId = seat.userId,
                 .team = OnlyTeam,
                 .cell = seat.area,
                 .hero = portrait.hero,
                 .level = portrait.level,
                 .power = portrait.power};
        setText(entry.name, member->get<Profile>().name);
    }
    return m;
}

// Sends all members the whole room, since there is no message about a single one.
void sendRoom(World& world, TeamRoom& room, int64_t /*newcomer*/) {
    tellRoom(world, room, [&] { return roomRecord(world, room); });
}

// Returns 0 if the player may enter this stage, otherwise the reason. The reasons are results of `Answer`,
// since each answer numbers them in its own way.
template <class Answer>
uint8_t resultFor(Account& me, uint16_t id) {
    const T_TeamDungeonInfo* stage = tables().GetTeamDungeonInfo(id);
    if (!stage || me.get<DungeonTeam>().places.empty()) return Answer::NoTeam;
    // Too little battle power has no result of its own, and counts as `NoTry`.
    const bool isStrongEnough = int(me.get<Profile>().battlePower()) >= stage->BattlePower;
    return hasTry(me, TeamDungeons) && isStrongEnough ? uint8_t(0) : uint8_t(Answer::NoTry);
}

void create(Account& me, const MSG_REQUEST_ROOM_JOIN& request) {  // message 2612
    storeTeam(me, request);
    MSG_RESP_ROOM_CREATE_ROOM m{};
    m.result = resultFor<MSG_RESP_ROOM_CREATE_ROOM>(me, request.stage);
    if (!m.result) {
        const TeamRoom& room = openRoom(me, TeamDungeons, request.stage);
        const Portrait portrait = portraitOf(me);
        m.room = room.id;
        m.team = OnlyTeam;
        m.cell = room.seats[0].area;
        m.stage = room.stage;
        m.hero = portrait.hero;
        m.level = portrait.level;
        m.power = portrait.power;
    }
    me.send(m);
}

void join(Account& me, const MSG_REQUEST_ROOM_JOIN& request) {  // message 2600
    storeTeam(me, request);
    const uint8_t result = resultFor<MSG_RESP_ROOM_CREATE_ROOM>(me, request.stage);
    if (!result) return queueForRoom(me, TeamDungeons, request.stage);
    me.send(MSG_RESP_TEAM_QUEUE{.head = {2601}, .result = result, .userId = me.userId});
}

void agree(Account& me, const MSG_REQUEST_ROOM_AGREE& request) {  // message 2617
    storeTeam(me, request);
    TeamRoom* room = findRoom(me.world, request.room);
    MSG_RESP_ROOM_AGREE_INVITE m{.room = request.room};
    if (!room || !room->admits(me.userId))
        m.result = m.Gone;
    else if (room->isFull())
        m.result = m.Full;
    else
        m.result = resultFor<MSG_RESP_ROOM_AGREE_INVITE>(me, room->stage);
    if (m.result) return me.send(m);
    m.stage = room->stage;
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
DungeonTown townOf(uint16_t stage) {
    // Stages of the Fog Road. The first digit of the team dungeon's id chooses the row, the last one the
    // place in it.
    constexpr int towns[][4] = {{1101, 4, 5, 6}, {1202, 1204, 1206, 1208}};
    const int group = std::clamp(stage / 1000, 1, 2), number = std::clamp(stage % 10, 1, 4);
    DungeonTown town{Stage(towns[group - 1][number - 1])};
    town.forTeam = true;
    for (DungeonTown::House& house : town.houses) house.stored /= int32_t(TeamSize);
    return town;
}

// Sets the position of a member's hero; `number` counts his heroes from 0. The map has six by six areas, and
// heroes are placed there in rows of three, two cells apart.
void placeInArea(HeroSpec& hero, int area, int number) {
    constexpr int cells = 84, areas = 6;          // width and height of the map, in cells and in areas
    constexpr int margin = 2;                     // cells at the edge of the map that stay free
    constexpr int firstColumn = 5, firstRow = 3;  // offset of the first hero in his area
    constexpr int lastAreas = cells - 12;         // the row where the last areas begin
    const auto onMap = [=](int cell) { return std::clamp(cell, margin, cells - 1 - margin); };
    const int column = onMap(area % areas * cells / areas + firstColumn + number % 3 * 2),
              row = onMap(area / areas * lastAreas / (areas - 1) + firstRow + number / 3 * 2);
    // The cells are diamonds, and cell (0, 0) is at the top of the map.
    constexpr int halfWidth = 48, halfHeight = 24, middleX = 4608, middleY = 2304;
    hero.x = uint16_t(middleX + (column - row) * halfWidth);
    hero.y = uint16_t(middleY + cells * halfHeight - (column + row + 1) * halfHeight);
}

void sendTown(Account& me, const DungeonTown& town) {
    constexpr uint16_t ofTeamDungeon = 2627;
    sendHouses<MSG_RESP_TEAMDUNGEONBUILDING>(me, town);
    sendSoldiers(me, town, ofTeamDungeon);
    MSG_RESP_TEAMDUNGEONHERO heroes{};
    for (const DungeonTown::Hero& hero : town.heroes)
        heroes.heroes[heroes.count++] = {.id = hero.id,
                                         .kind = hero.kind,
                                         .level = hero.level,
                                         .skillLevel = DungeonTown::skillOf(hero),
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
        if (!member) continue;
        const std::vector<TeamPlace> team = teamOf(*member);
        for (size_t number = 0; number < std::min(team.size(), MostHeroes); ++number) {
            HeroSpec hero = specOf(*member, *member->get<Heroes>().find(team[number].hero));
            hero.id = firstId + int32_t(all.size());
            hero.pet.id = hero.id + petIds;
            placeInArea(hero, seat.area, int(number));
            all.push_back({.owner = seat.userId, .hero = hero});
        }
    }
    return all;
}

void sendTeam(Account& me, uint16_t stage, std::span<const TeamHero> team) {
    MSG_RESP_TEAMDUNGEONINFO m{};
    static_assert(std::size(m.heroes) >= TeamSize * MostHeroes);
    m.dungeon = stage;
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
        attacker.x = hero.x;
        attacker.y = hero.y;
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
    // This battle isn't a practice, since the town can be robbed. Still, heroes who die in it don't have to
    // recover at home, since they have other ids here.
    startBattle(me, town, RaidKind());
    me.get<TeamFight>().room = room->id;
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, team);
    sendTown(me, town);
    sendTeam(me, room->stage, team);
}

bool finish(Account& me, const BattleEnd&) {
    if (!std::exchange(me.get<TeamFight>().room, 0)) return false;
    constexpr int all = 100;  // percent
    finishTogether(me, TeamDungeons, me.get<Raid>().percent >= all);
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
                 .countdown = 2622,
                 .begins = 2623,
                 .tries = 2633,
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
