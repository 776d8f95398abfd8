// Team defence: the layouts of the players, the levels of their buildings, and the attackers of their common
// base.
#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "server/Costs.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "server/Town.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr uint16_t FirstStage = 2001;  // ids of stages count from here
constexpr int SecondsToLearn = 600;    // how long an upgrade takes for each level of the building

struct DefencePlan {
    bool brought = false;
    TeamDefendBuilding layout{};
};
struct DefenceHouses {
    std::map<uint8_t, uint8_t> levels;  // by kind of building; the others have level 1
    uint8_t learns = 0;                 // kind that is being upgraded; 0: none
    double ends = 0;
    auto fields() { return std::tie(levels, learns, ends); }
    uint8_t levelOf(uint8_t kind) const {
        const auto known = levels.find(kind);
        return known == levels.end() ? uint8_t(1) : known->second;
    }
};
struct DefenceFight {
    int32_t room = 0;  // 0: none
};

// Completes a layout with what games don't send: the values of the heroes, and the levels of the buildings.
TeamDefendBuilding complete(Account& owner, TeamDefendBuilding plan) {
    const auto find = [&](uint8_t id) -> const Hero* { return owner.get<Heroes>().find(id); };
    plan.count = std::min<uint8_t>(plan.count, TeamDefendBuilding::Buildings);
    std::set<const Hero*> seated;
    for (TeamDefendBuilding::PorchHero& porch : plan.porches) {
        const Hero* hero = find(porch.id);
        porch = {};
        if (!hero || !seated.insert(hero).second) continue;
        const HeroSpec spec = specOf(owner, *hero);
        porch.id = uint8_t(hero->id);
        porch.skin = spec.skin;
        porch.level = uint8_t(std::min(spec.level, 255u));
        porch.skillLevel = tables().GetHeroSkillLevel(hero->kind, hero->skillExp);
        describe(porch, spec);
    }
    for (TeamDefendBuilding::Crew& crew : plan.towers) {
        std::fill(std::begin(crew.levels), std::end(crew.levels), uint8_t(0));
        for (uint8_t id : Message::entries(crew.heroes, crew.count))
            if (const Hero* hero = find(id); hero && seated.insert(hero).second)
                if (const T_HeroInfo* kind = tables().GetHeroInfo(hero->kind); kind && kind->Quality < 3)
                    crew.levels[kind->Quality] = uint8_t(std::min(1 + levelOf(*hero) / 20, 7));
    }
    size_t next = 0;
    for (const auto& [kind, row] : tables().teamDefendBuildings())
        if (next < std::size(plan.levels))
            plan.levels[next++] = {uint8_t(kind), owner.get<DefenceHouses>().levelOf(uint8_t(kind))};
    return plan;
}

// The player's layout. Simulated players have a small one: three towers and a porch.
TeamDefendBuilding planOf(Account& owner) {
    TeamDefendBuilding plan = owner.get<DefencePlan>().layout;
    if (!owner.get<DefencePlan>().brought) {
        const TeamDefendBuilding::House houses[] = {{1, 1, Houses::BoltTower},
                                                    {13, 1, Houses::SoupTower},
                                                    {1, 13, Houses::ChimeTower},
                                                    {7, 7, Houses::HeroPorch}};
        for (const auto& house : houses) plan.houses[plan.count++] = house;
        const auto& crew = owner.get<Heroes>().crew;
        if (!crew.empty()) plan.porches[0].id = crew[size_t(owner.userId) % crew.size()].id;
    }
    return complete(owner, plan);
}

TeamDefendHelpers helpersOf(Account& owner, const TeamDefendBuilding& plan) {
    TeamDefendHelpers helpers{};
    for (size_t porch = 0; porch < std::size(plan.porches); ++porch) {
        const Hero* hero = owner.get<Heroes>().find(plan.porches[porch].id);
        if (!hero) continue;
        const HeroSpec spec = specOf(owner, *hero);
        helpers.arms[porch].arms = spec.soulArms;
        if (const HeroSpec::Pet& pet = spec.pet; pet.kind)
            helpers.pets[porch] = {pet.skillExp.value_or(0), pet.kind, uint16_t(pet.level), hero->id, {}};
    }
    return helpers;
}

bool fits(const TeamDefendBuilding& plan, const TeamDefendBuilding::House& wanted) {
    constexpr int garden = 22;  // cells, with one of the paths around it
    const auto inTown = [](const TeamDefendBuilding::House& house, uint16_t id) {
        return Building{.x = house.x, .y = house.y, .id = id, .baseId = house.kind};
    };
    const T_BuildInfo* row = tables().GetBuildInfo(wanted.kind);
    return row && std::max(wanted.x, wanted.y) + row->Lattice1 <= garden &&
           std::ranges::none_of(Message::entries(plan.houses, plan.count), [&](const auto& house) {
               return overlaps(inTown(wanted, 1), inTown(house, 2));
           });
}

// Stores a layout, without buildings that overlap or don't fit, or of which it has too many.
void bring(Account& me, const TeamDefendBuilding& plan) {
    TeamDefendBuilding kept = plan;
    kept.count = 0;
    std::map<uint8_t, int> laid;
    for (const auto& house : Message::entries(plan.houses, plan.count)) {
        const T_TeamDefendBuilding* kind = tables().teamDefendBuildings().find(house.kind);
        if (!kind || !fits(kept, house)) continue;
        if (!kind->LimitNumber || ++laid[house.kind] <= kind->LimitNumber) kept.houses[kept.count++] = house;
    }
    me.get<DefencePlan>() = {true, kept};
}

// --- Rooms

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

// Sends a new member the room with its members, and tells the others of him.
void welcome(World& world, TeamRoom& room, int64_t userId) {
    Account* newcomer = world.find(userId);
    if (!newcomer) return;
    const TeamRoom::Seat own = *room.find(userId);
    if (newcomer->online && room.master) {
        MSG_RESP_TEAMDEFEND_AGREE m{};
        m.room = room.id;
        m.master = room.master;
        m.area = own.area;
        m.nobility = uint8_t(nobilityOf(*newcomer));
        m.stage = room.stage;
        m.layout = planOf(*newcomer);
        m.helpers = helpersOf(*newcomer, m.layout);
        newcomer->send(m);
    } else if (newcomer->online) {
        MSG_RESP_TEAMDEFEND_ROOM m{};
        m.head = {2703};
        m.room = room.id;
        m.area = own.area;
        m.stage = room.stage;
        m.layout = planOf(*newcomer);
        m.helpers = helpersOf(*newcomer, m.layout);
        newcomer->send(m);
    }
    const LanguageScope him(newcomer->language);
    for (const TeamRoom::Seat& seat : room.seats)
        if (seat.userId != userId) newcomer->send(introduce(world, seat, 2704));
    tellRoom(
        world, room, [&] { return introduce(world, own, 2704); }, userId);
}

// Whether a layout has a building that isn't a wall.
bool hasHouse(const TeamDefendBuilding& plan) {
    constexpr int wall = 4;
    return std::ranges::any_of(Message::entries(plan.houses, plan.count), [](const auto& house) {
        const T_BuildInfo* kind = tables().GetBuildInfo(house.kind);
        return kind && kind->SubType != wall;
    });
}

// The result code if the player may not enter this stage; 0: he may.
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
    m.head = {2714};
    m.result = refusal(me, request.stage);
    if (!m.result) {
        const TeamRoom& room = openRoom(me, TeamDefences, request.stage, true);
        m.room = room.id;
        m.area = room.seats[0].area;
        m.nobility = uint8_t(nobilityOf(me));
        m.stage = room.stage;
        m.layout = planOf(me);
        m.helpers = helpersOf(me, m.layout);
    }
    me.send(m);
}

void join(Account& me, const MSG_REQUEST_TEAMDEFEND_ROOM& request) {  // message 2700
    bring(me, request.layout);
    const uint8_t result = refusal(me, request.stage);
    if (!result) return queueForRoom(me, TeamDefences, request.stage);
    me.send(MSG_RESP_TEAM_QUEUE{{2701}, result, 0, {}, me.userId, 0});
}

void agree(Account& me, const MSG_REQUEST_TEAMDEFEND_AGREE& request) {  // message 2718
    using Answer = MSG_RESP_TEAMDEFEND_AGREE;
    using Entry = MSG_RESP_TEAMDEFEND_ROOM;  // both records have the same numbers for the refusals of a stage
    static_assert(int(Answer::TooWeak) == int(Entry::TooWeak) && int(Answer::NoPlan) == int(Entry::NoPlan) &&
                  int(Answer::NoTry) == int(Entry::NoTry));
    bring(me, request.layout);
    TeamRoom* room = findRoom(me.world, request.room);
    Answer refused{};
    refused.result = !room || !room->admits(me.userId)      ? uint8_t(Answer::Gone)
                     : room->seats.size() >= TeamRoom::Most ? uint8_t(Answer::Full)
                                                            : refusal(me, room->stage);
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
    room->find(me.userId)->rotation = request.value % 4;
    tellValue(me, *room, 2710, request.value % 4);
}

// --- The battle

// The positions of a player's buildings in the common base. It has four by four areas, which share the paths
// between them.
MSG_RESP_TEAMDEFEND_PLACES placesOf(const TeamRoom::Seat& seat, const TeamDefendBuilding& plan) {
    constexpr int across = 4, garden = 24, path = 2, pitch = garden - 2 * path;
    MSG_RESP_TEAMDEFEND_PLACES m{};
    m.userId = seat.userId;
    for (size_t i = 0; i < plan.count; ++i) {
        const T_BuildInfo* kind = tables().GetBuildInfo(plan.houses[i].kind);
        const int width = kind ? kind->Lattice1 : 0;
        int x = plan.houses[i].x + path, y = plan.houses[i].y + path;
        for (int turns = 0; turns < seat.rotation; ++turns) {
            const int before = x;
            x = y;
            y = garden - width - before;
        }
        m.places[i] = {uint8_t(seat.area % across * pitch + x), uint8_t(seat.area / across * pitch + y)};
    }
    return m;
}

struct Attackers {
    MSG_RESP_TEAMDEFEND_HEROES heroes{};
    MSG_RESP_TEAMDEFEND_SOLDIERS soldiers{};
    Siege siege;
};
Attackers attackersAt(uint16_t stage) {
    constexpr uint16_t frames[] = {300, 900, 1800, 2700, 3900};  // 30 a second
    constexpr uint16_t bossId = 2000;                            // above the ids of the players' heroes
    constexpr uint8_t panhead = 1, pebbler = 2, ramTeam = 3;     // soldiers
    // In the first four stages, the Low Gates, the boss is weak enough for towers of level 1.
    constexpr uint16_t leaders[] = {1201, 1211}, chiefs[] = {571, 572, 573};
    constexpr int lowGates = 4;
    const int level = stage - FirstStage + 1;
    const auto soldierLevel = uint8_t(std::min(1 + level / 2, 5));
    const uint16_t boss = level <= lowGates ? leaders[level % 2] : chiefs[level % 3];
    Attackers all;
    auto& [heroes, soldiers, siege] = all;
    siege.begin();
    siege.heroes = {bossId};
    for (size_t i = 0; i < std::size(frames); ++i) {
        auto& crowd = soldiers.waves[soldiers.count++];
        crowd.frame = frames[i];
        crowd.count = 2;
        crowd.groups[0] = {panhead, soldierLevel, uint16_t(6 + 2 * i)};
        crowd.groups[1] = {i % 2 ? ramTeam : pebbler, soldierLevel, uint16_t(3 + i)};
        siege.soldiers += crowd.groups[0].count + crowd.groups[1].count;
    }
    auto& last = heroes.waves[heroes.count++];
    last.frame = frames[std::size(frames) - 1];
    last.count = 1;
    last.groups[0] = {
        .firstId = bossId, .kind = boss, .level = uint8_t(5 + 5 * level), .skillLevel = 1, .count = 1};
    shorten(heroes, heroes.waves, heroes.count);
    shorten(soldiers, soldiers.waves, soldiers.count);
    return all;
}

std::vector<TeamDefender> defendersIn(World& world, const TeamRoom& room) {
    std::vector<TeamDefender> all;
    for (const TeamRoom::Seat& seat : room.seats) {
        const MSG_RESP_TEAMDEFEND_FIGHTER fighter = introduce(world, seat, 2726);
        TeamDefender& defender = all.emplace_back();
        defender.player.userId = seat.userId;
        defender.player.layout = fighter.layout;
        defender.player.helpers = fighter.helpers;
        std::ranges::copy(placesOf(seat, fighter.layout).places, defender.places.begin());
    }
    return all;
}

void fight(World& world, const TeamRoom& room) {
    const Attackers attackers = attackersAt(room.stage);
    std::vector<DefenceWave> waves;
    addMonsters(waves, attackers.heroes);
    addMonsters(waves, attackers.soldiers);
    const std::vector<TeamDefender> team = defendersIn(world, room);
    for (const TeamRoom::Seat& reader : room.seats) {
        Account* me = world.find(reader.userId);
        if (!me || !me->online || !hasTry(*me, TeamDefences)) continue;
        setOutWith(*me, room);
        startBattle(*me, {.practice = true});  // dead heroes are alive at home
        me->get<Raid>().simulation =
            std::make_shared<ServerBattle>(*me, team, teamDefendMap(room.stage), waves);
        me->get<DefenceFight>().room = room.id;
        me->get<Siege>() = attackers.siege;
        const LanguageScope him(me->language);
        for (const TeamRoom::Seat& seat : room.seats) {
            const MSG_RESP_TEAMDEFEND_FIGHTER fighter = introduce(world, seat, 2726);
            me->send(fighter);
            me->send(placesOf(seat, fighter.layout));
        }
        me->send(attackers.heroes);
        me->send(attackers.soldiers);
        me->send(notice(2725));
    }
}

// --- Upgrades of buildings

// Returns the kind of building that has got another level.
uint8_t finishLearning(DefenceHouses& houses) {
    const uint8_t kind = std::exchange(houses.learns, uint8_t(0));
    houses.levels[kind] = uint8_t(houses.levelOf(kind) + 1);
    return kind;
}

void learn(Account& me, const MSG_REQUEST_TEAMDEFEND_VALUE& request) {  // message 2734
    DefenceHouses& houses = me.get<DefenceHouses>();
    const int level = houses.levelOf(request.value) + 1;
    const T_TeamDefendBuildingLvlUp* next = tables().GetTeamDefendBuildingLvlUp(request.value, level);
    MSG_RESP_TEAMDEFEND_LEVELUP m{{}, m.Refused, request.value, {}, 0};
    if (next && !houses.learns) {
        const Goods price[] = {
            {CostMoney, 0, next->coins}, {CostCrystal, 0, next->dew}, {CostHonor, 0, next->ribbons}};
        if (payAll(me, price)) {
            houses.learns = request.value;
            houses.ends = now() + seconds(SecondsToLearn * level);
            m.result = m.Begun;
            m.seconds = uint32_t(secondsUntil(houses.ends));
        }
    }
    me.send(m);
}

void learnNow(Account& me) {  // message 2736
    using Answer = MSG_RESP_TEAMDEFEND_LEVELBOUGHT;
    DefenceHouses& houses = me.get<DefenceHouses>();
    if (!houses.learns || !pay(me, Sparks, Player::TimeExchange(secondsUntil(houses.ends))))
        return me.send(Answer{{}, Answer::Refused, 0, 0});
    const uint8_t kind = finishLearning(houses);
    me.send(Answer{{}, Answer::Reached, kind, houses.levelOf(kind)});
}

void learned(Account& me) {
    DefenceHouses& houses = me.get<DefenceHouses>();
    if (!houses.learns || now() < houses.ends) return;
    const uint8_t kind = finishLearning(houses);
    me.send(MSG_RESP_TEAMDEFEND_LEVELREACHED{{}, kind, houses.levelOf(kind), 0});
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
    const auto& limits =
        tables().GetTeamDefendGroupNum() ? tables().teamDefendLimits() : TeamTables::Limits{};
    addTeamGame(TeamDefences,
                {.ticket = TeamDefenceTicket,
                 .requests = {.leaveQueue = 2702,
                              .leave = 2711,
                              .inviteClub = 2715,
                              .inviteFriend = 2739,
                              .sendAway = 2720,
                              .countDown = 2722},
                 .leaves = 2712,
                 .counts = 2723,
                 .begins = 2724,
                 .entries = 2733,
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
    on(2734, learn);
    on(2736, learnNow);
    inTriesLeft([](Account& me, TriesLeft& m) { m.teamDefence = triesUsed(me, TeamDefences); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const DefenceHouses& houses = owner.get<DefenceHouses>();
        m.teamDefendReward = owner.get<TeamTries>().of[TeamDefences].firstRewards;
        m.teamDefendUpgrade = houses.learns;
        m.teamDefendUpgradeTime = houses.learns ? uint32_t(secondsUntil(houses.ends)) : 0;
        size_t next = 0;
        for (auto [kind, level] : houses.levels)
            if (next < std::size(m.teamDefendLevels)) m.teamDefendLevels[next++] = {kind, level};
    });
    eachStep(learned);
}

}  // namespace sample
