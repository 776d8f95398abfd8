// Two players against one dungeon. The server plays every round along with both games: it lets heroes come,
// releases frames, and knows when a round is over. Whoever is alone gets a neighbour as a partner.
#include <algorithm>
#include <memory>
#include <set>

#include "Classes/Battle/CoopField.h"
#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Net/NetCenter/InvitationRecords.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "server/Coop.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr int Rounds = 5, Places = 10;
constexpr double FrameMs = 33.3;
constexpr int FramesASecond = 30;
constexpr int Batch = 6;            // frames released at a time
constexpr int NeighbourEvery = 75;  // frames until he sends the next one
constexpr double Breath = 4;        // seconds between rounds
enum : uint8_t { Porch = 15, Slinger = 8 };

// The server's own field: nobody sees it.
class Umpire final : public CoopStage {
public:
    ~Umpire() override {
        for (::Hero* hero : m_made) {
            GameObjectManager::Instance()->DestoryObject(hero->companion);
            GameObjectManager::Instance()->DestoryObject(hero);
        }
    }
    ::Hero* make(const HeroSpec& spec) override {
        ::Hero* hero = spec.make();
        if (hero) m_made.push_back(hero);
        return hero;
    }

private:
    std::vector<::Hero*> m_made;
};

struct Field {
    Umpire umpire;
    AStarWalk walk;
    SceneBattleProcessor battle{gameTables(), walk};
    SceneBattleInterface sides{battle};
    CoopField round{battle, sides, umpire};
    ~Field() {
        if (!battle.IsEnd()) battle.EndBattle();
    }
};

struct Member {
    int64_t user = 0;
    CoopTeam team{};
    bool ready = false, loaded = false;
    std::vector<CoopReward> rewards{};
    int turned = 0;  // cards
};

struct Chests {
    int64_t day = 0;
    int32_t taken = 0;  // golden ones
    auto fields() { return std::tie(day, taken); }
};
int32_t& chestsOf(Account& me) {
    Chests& mine = me.get<Chests>();
    const int64_t today = engine::Time::calendar() / 86'400;
    if (std::exchange(mine.day, today) != today) mine.taken = 0;
    return mine.taken;
}

struct Room {
    int32_t id = 0;
    std::array<Member, 2> members;  // the first leads
    bool runs = false;
    double neighbourComes = 0, nextRound = 0, began = 0;
    int round = 0, released = 0, passed = 0, neighbourSent = 0;
    int spent = 0;  // frames of the rounds before
    CoopTeams teams;
    MSG_RESP_MPVE_INFO info{};
    std::vector<BattleOperationPlace> places;
    std::set<uint16_t> came;  // heroes of this round and those before
    std::map<int, CoopField::Sights> seen;
    std::unique_ptr<Field> field;
};

using Rooms = std::map<int32_t, Room>;
Rooms& roomsOf(World& world) {
    static std::map<World*, Rooms> all;
    return all[&world];
}
Room* roomOf(Account& me) {
    for (auto& [id, room] : roomsOf(me.world))
        for (const Member& member : room.members)
            if (member.user == me.userId) return &room;
    return nullptr;
}

Member& self(Room& room, int64_t user) { return room.members[room.members[0].user == user ? 0 : 1]; }
Member& other(Room& room, int64_t user) { return room.members[room.members[0].user == user ? 1 : 0]; }

template <class Record>
void tell(World& world, int64_t user, const Record& record) {
    if (Account* player = user && !isNeighbour(user) ? world.find(user) : nullptr) player->send(record);
}
template <class Record>
void tellAll(World& world, const Room& room, const Record& record) {
    for (const Member& member : room.members) tell(world, member.user, record);
}
struct Plain {
    MsgHead head;
};
void tellPlain(World& world, const Room& room, uint16_t id) { tellAll(world, room, blank<Plain>(id)); }

// What a player sees of his own team, his partner sees, too.
int32_t powerOf(World& world, const Member& member) {
    Account* player = world.find(member.user);
    if (!player || isNeighbour(member.user))
        return player ? int32_t(player->get<Profile>().battlePower() / 10) : 0;
    Umpire umpire;
    int64_t sum = 0;
    for (uint16_t id : member.team.heroes)
        if (const Hero* hero = player->get<Heroes>().find(id))
            if (const ::Hero* seen = umpire.make(specOf(*player, *hero))) sum += seen->GetPower();
    return int32_t(sum / 10);
}

void introduce(World& world, const Room& room, const Member& to, const Member& who) {
    if (!who.user) return;
    MSG_RESP_MPVE_OTHER_JOIN m{};
    m.user = who.user;
    m.power = powerOf(world, who);
    if (Account* player = world.find(who.user)) setText(m.name, player->get<Profile>().name);
    tell(world, to.user, m);
    (void)room;
}

// --- What both bring along: numbered anew, so that nobody is there twice

struct Gear {
    MSG_RESP_MPVE_SOULARMS arms{};
    MSG_RESP_MPVE_PET pets{};
    MSG_RESP_MPVE_HEROADDATTR skins{};

    void add(uint16_t hero, const HeroSpec& spec) {
        if (spec.soulArms.id) {
            arms.entries[arms.count].arms = spec.soulArms;
            arms.entries[arms.count++].hero = hero;
        }
        if (const HeroSpec::Pet& pet = spec.pet; pet.kind)
            pets.entries[pets.count++] = {pet.skillExp.value_or(0), pet.kind, uint16_t(pet.level), hero, {}};
        if (std::ranges::any_of(spec.skin, [](uint32_t bonus) { return bonus > 0; }))
            skins.entries[skins.count++] = {{}, hero, 0, spec.skin};
    }
};

// A neighbour comes with one of each family, like everybody: whom he hasn't at home is as far as his first one.
std::vector<Hero> companyOf(Account& neighbour) {
    std::vector<Hero> company;
    std::set<uint16_t> families;
    const auto add = [&](const Hero& hero) {
        const T_HeroInfo* row = tables().GetHeroInfo(hero.kind);
        if (row && !row->UnFight && company.size() < Places && families.insert(row->Mark).second)
            company.push_back(hero);
    };
    const auto& crew = neighbour.get<Heroes>().crew;
    std::ranges::for_each(crew, add);
    if (company.empty()) return company;
    uint8_t id = crew.back().id;
    for (const auto& [kind, page] : tables().GetHeroManual())
        add({.exp = company[0].exp, .kind = kind, .id = ++id});
    return company;
}

Gear gather(World& world, Room& room) {
    Gear gear;
    room.teams = {};
    for (size_t side = 0; side < room.members.size(); ++side) {
        Account* player = world.find(room.members[side].user);
        if (!player) continue;
        std::vector<Hero> company;
        if (isNeighbour(player->userId)) company = companyOf(*player);
        for (size_t i = 0; i < Places; ++i) {
            const Hero* hero = player->get<Heroes>().find(room.members[side].team.heroes[i]);
            if (i < company.size()) hero = &company[i];
            if (!hero) continue;
            const HeroSpec spec = specOf(*player, *hero);
            RoomPlayerHero entry{};
            entry.owner = player->userId;
            entry.id = uint16_t(side * Places + i + 1);
            entry.level = uint16_t(spec.level);
            entry.skillExp = spec.skillExp.value_or(0);
            describe(entry, spec);
            room.teams.heroes.push_back(entry);
            gear.add(entry.id, spec);
        }
    }
    room.teams.add(gear.arms);
    room.teams.add(gear.pets);
    room.teams.add(gear.skins);
    return gear;
}

// --- A round

CoopWave waveOf(int round) {
    CoopWave wave;
    uint8_t id = 1;
    for (int i = 0; i < 1 + round; ++i)
        wave.towers.push_back({{0, 0, 0},
                               uint8_t(34 + 7 * (i % 3)),
                               uint8_t(34 + 7 * (i / 3)),
                               Slinger,
                               uint8_t(round - 1),
                               id++});
    for (int i = 0; i < std::min(round, 3); ++i) {
        wave.bases.push_back({uint8_t(34 + 7 * i), 50, Porch, 0, id});
        PveTeamHero guard{};
        guard.id = uint8_t(101 + i);
        guard.building = id++;
        guard.kind = uint16_t(571 + i);
        guard.level = uint16_t(4 * round);
        guard.skillLevel = 1;
        wave.heroes.push_back(guard);
    }
    return wave;
}

template <class Record, class Entries>
void sendWave(World& world, const Room& room, uint16_t id, const Entries& entries) {
    auto m = blank<Record>(id);
    for (const auto& entry : entries) m.entries[m.count++] = entry;
    m.head.length = uint16_t(offsetof(Record, entries) + m.count * sizeof m.entries[0]);
    tellAll(world, room, m);
}

void announceRound(World& world, Room& room) {
    const CoopWave wave = waveOf(++room.round);
    MSG_RESP_MPVE_INFO m{};
    m.seed = uint32_t(engine::randomInt());
    m.round = uint8_t(room.round - 1);
    m.map = 5;
    m.heroHP = m.heroAttack = m.buildingHP = m.buildingAttack = 100;
    room.info = m;
    tellAll(world, room, m);
    sendWave<MSG_RESP_MPVE_DUNGEON_TOWERS>(world, room, 4133, wave.towers);
    sendWave<MSG_RESP_MPVE_DUNGEON_BASES>(world, room, 4134, wave.bases);
    sendWave<MSG_RESP_MPVE_DUNGEON_HEROS>(world, room, 4135, wave.heroes);
    tellPlain(world, room, 4132);
}

void relay(World& world, Room& room, const BattleOperationPlace& place) {
    room.places.push_back(place);
    if (place.kind == BattleOperationPlace::Hero) room.came.insert(place.object);
    MSG_RESP_MPVE_PLACE_OBJECT m{};
    m.places[m.count++] = place;
    m.head.length = uint16_t(offsetof(MSG_RESP_MPVE_PLACE_OBJECT, places) + sizeof place);
    tellAll(world, room, m);
}

void release(World& world, Room& room, int frame) {
    room.released = frame;
    MSG_RESP_MPVE_STEP_NEXT m{};
    m.frame = uint16_t(frame);
    tellAll(world, room, m);
}

void beginRound(World& world, Room& room) {
    std::vector<BattleOperationPlace> survivors;
    if (room.field)
        for (const CBaseSoldier* unit : room.field->battle.region.heroes)
            if (unit->camp == CampAttacker && unit->hp > 0 && room.teams.find(unit->objectId)) {
                BattleOperationPlace place{};
                place.user = unit->ownerId;
                place.hp = unit->hp;
                place.object = unit->objectId;
                place.kind = BattleOperationPlace::Hero;
                survivors.push_back(place);
            }
    room.places.clear();
    room.field = std::make_unique<Field>();
    Field& field = *room.field;
    field.round.begin(room.info, room.round == 1);
    field.round.add(room.info, waveOf(room.round));
    field.round.guard(room.teams);
    field.battle.StartBattle(StateCoopRoom);
    for (size_t i = 0; i < survivors.size(); ++i) {
        const battle::Point at = field.battle.region.stage.GetMapPositionByCell(30 + int(i) * 2, 4, true);
        survivors[i].x = uint16_t(at.x), survivors[i].y = uint16_t(at.y);
        relay(world, room, survivors[i]);
    }
    room.began = now();
    release(world, room, Batch);
}

void give(Account& me, const CoopReward& reward) {
    if (reward.kind == RewardItem) put(me, reward.id, reward.amount);
    if (reward.kind == RewardMoney) earn(me, Coins, reward.amount);
    if (reward.kind == RewardCrystal) earn(me, Dew, reward.amount);
    if (reward.kind == RewardHonor) earn(me, Ribbons, reward.amount);
}

// While the day's golden chests last, each of them gets one: six prizes, of which he turns up some.
void pay(World& world, Room& room) {
    constexpr int Cards = 6;
    for (Member& member : room.members) {
        Account* player = isNeighbour(member.user) ? nullptr : world.find(member.user);
        if (!player) continue;
        int32_t& taken = chestsOf(*player);
        const bool golden = taken < tables().multiPveGoldChest();
        const auto& offers = tables().multiPveRewards(!golden);
        MSG_RESP_MPVE_REWARD_LIST m{};
        for (int i = 0; i < (golden ? Cards : 1) && !offers.empty(); ++i) {
            const auto& offer = offers[size_t(engine::randomInt()) % offers.size()].values;
            m.rewards[m.count++] = {uint16_t(std::max(offer[2], 1)), uint16_t(offer[1]), uint8_t(offer[0]),
                                    uint8_t(offer[3])};
        }
        if (golden) ++taken;
        member.rewards.assign(m.rewards, m.rewards + m.count);
        member.turned = 0;
        if (!golden) give(*player, member.rewards[0]);
        player->send(m);
    }
}

// Whoever goes without having turned up a card takes home the one that would have been free.
void settle(World& world, Member& member) {
    Account* player = isNeighbour(member.user) ? nullptr : world.find(member.user);
    if (player && member.rewards.size() > 1 && !member.turned) give(*player, member.rewards[0]);
    member.rewards.clear();
}

void endRound(World& world, Room& room, bool won) {
    room.seen.merge(std::map(room.field->round.seen()));
    room.spent += room.field->battle.GetCurrFPS();
    if (won) ++room.passed;
    MSG_RESP_MPVE_BATTLE_END m{};
    m.kind = won ? 0 : 1;
    m.rounds = uint8_t(room.passed);
    tellAll(world, room, m);
    room.began = 0;
    if (won && room.passed < Rounds) {
        announceRound(world, room);
        room.nextRound = now() + seconds(Breath);
        return;
    }
    room.runs = false;
    if (room.passed) pay(world, room);
}

void sendNeighbours(World& world, Room& room) {
    const Member& partner = room.members[1];
    Field& field = *room.field;
    if (!isNeighbour(partner.user) || room.neighbourSent >= Places ||
        field.battle.GetCurrFPS() < (room.neighbourSent + 1) * NeighbourEvery)
        return;
    const battle::Point at =
        field.battle.region.stage.GetMapPositionByCell(20 + room.neighbourSent * 4, 5, true);
    BattleOperationPlace place{};
    place.frame = uint16_t(room.released);
    place.user = partner.user;
    place.object = uint16_t(Places + ++room.neighbourSent);
    place.x = uint16_t(at.x), place.y = uint16_t(at.y);
    place.kind = BattleOperationPlace::Hero;
    relay(world, room, place);
}

// Nobody stands, nobody is on his way, and nobody else can be sent.
bool isLost(const Room& room) {
    const int frame = room.field->battle.GetCurrFPS();
    return !room.field->battle.policy.GetObjectNum(CampAttacker) &&
           room.came.size() >= room.teams.heroes.size() &&
           std::none_of(room.places.begin(), room.places.end(),
                        [frame](const BattleOperationPlace& place) { return place.frame >= frame; });
}

// As far as the time has come, in whole batches.
void goOn(World& world, Room& room) {
    if (room.nextRound && now() >= room.nextRound) {
        room.nextRound = 0;
        beginRound(world, room);
    }
    if (!room.began) return;
    Field& field = *room.field;
    const int due = int((now() - room.began) / FrameMs);
    while (room.began && room.released + Batch <= due) {
        while (field.battle.GetCurrFPS() < room.released) {
            const SceneBattlePolicy& sides = field.battle.policy;
            const bool won = !sides.GetBuildingNum(CampDefender) && !sides.GetObjectNum(CampDefender);
            const int left = tables().multiPveTime() * FramesASecond - room.spent;
            if (won || isLost(room) || field.battle.GetCurrFPS() >= left) return endRound(world, room, won);
            for (const BattleOperationPlace& place : room.places)
                if (place.frame == field.battle.GetCurrFPS()) field.round.apply(place, room.teams);
            field.round.look();
            field.battle.Run();
        }
        sendNeighbours(world, room);
        release(world, room, room.released + Batch);
    }
}

void startBattle(World& world, Room& room) {
    const Gear gear = gather(world, room);
    room.runs = true;
    room.round = room.passed = room.neighbourSent = room.spent = 0;
    room.field = nullptr;
    room.came.clear();
    room.seen.clear();
    tellPlain(world, room, 4111);
    MSG_RESP_MPVE_PLAYER_MAGIC spells{};
    for (size_t i : {0u, 1u}) {
        spells.users[i] = int32_t(room.members[i].user);
        spells.spells[i] = room.members[i].team.spell ? room.members[i].team.spell : 12;
        room.members[i].loaded = isNeighbour(room.members[i].user);
    }
    tellAll(world, room, spells);
    tellAll(world, room, gear.arms);
    tellAll(world, room, gear.pets);
    tellAll(world, room, gear.skins);
    MSG_RESP_MPVE_HERO heroes{};
    std::copy_n(room.teams.heroes.begin(), std::min<size_t>(room.teams.heroes.size(), 20), heroes.heroes);
    tellAll(world, room, heroes);
    announceRound(world, room);
}

void startWhenLoaded(World& world, Room& room) {
    const bool waits = room.runs && room.round == 1 && !room.field;
    if (waits && room.members[0].loaded && room.members[1].loaded) beginRound(world, room);
}

void loaded(Account& me, const MSG_REQUEST_MPVE_USER&) {  // 4125
    Room* room = roomOf(me);
    if (!room || !room->runs) return;
    self(*room, me.userId).loaded = true;
    startWhenLoaded(me.world, *room);
}

void place(Account& me, const MSG_REQUEST_MPVE_PLACE_OBJECT& request) {  // 4126
    Room* room = roomOf(me);
    if (!room || !room->began) return;
    for (BattleOperationPlace entry : Message::entries(request.places, request.count)) {
        const RoomPlayerHero* hero = room->teams.find(entry.object);
        const bool isSpell = entry.kind == BattleOperationPlace::Spell;
        if (!isSpell && (!hero || hero->owner != me.userId || room->came.contains(entry.object))) continue;
        if (isSpell && entry.object != self(*room, me.userId).team.spell) continue;
        entry.user = me.userId;
        entry.frame = uint16_t(room->released);
        entry.hp = 0;
        relay(me.world, *room, entry);
    }
}

// --- Rooms

void leaveRoom(World& world, int64_t user, bool forGood = true) {
    for (auto& [id, room] : roomsOf(world)) {
        if (room.members[0].user != user && room.members[1].user != user) continue;
        settle(world, self(room, user));
        const Member rest = other(room, user);
        auto m = blank<MSG_RESP_MPVE_MEMBER>(4103);
        m.user = user;
        m.result = forGood;
        tell(world, rest.user, m);
        if (!rest.user || isNeighbour(rest.user)) {
            roomsOf(world).erase(id);
            return;
        }
        // Who fights on alone keeps those who have come, and waits for nobody.
        room.members = {rest, Member{.loaded = true}};
        for (const RoomPlayerHero& hero : room.teams.heroes)
            if (hero.owner == user) room.came.insert(hero.id);
        startWhenLoaded(world, room);
        return;
    }
}

Room& newRoom(Account& me, const CoopTeam& team) {
    leaveRoom(me.world, me.userId);
    Rooms& rooms = roomsOf(me.world);
    const int32_t id = rooms.empty() ? 1 : rooms.rbegin()->first + 1;
    Room& room = rooms[id];
    room.id = id;
    room.members[0] = {me.userId, team};
    return room;
}

// One of the stronger half: the others need help themselves.
int64_t neighbourFor(Account& me) {
    const auto neighbours = World::neighbours().subspan(World::neighbours().size() / 2);
    return neighbours[size_t(me.userId) % neighbours.size()].userId;
}

void create(Account& me, const MSG_REQUEST_MPVE_CREATE_ROOM& request) {  // 4141
    auto m = blank<MSG_RESP_MPVE_ROOM>(4142);
    m.leads = 1;
    m.room = newRoom(me, request.team).id;
    me.send(m);
}

void join(Account& me, const MSG_REQUEST_MPVE_JOIN& request) {  // 4100
    enum : uint8_t { Full = 1, Gone = 2 };
    MSG_RESP_MPVE_JOIN m{};
    m.user = me.userId;
    m.room = request.room;
    if (!request.room) {
        Room& room = newRoom(me, request.team);
        room.members[1] = {neighbourFor(me), {}, true};
        m.room = room.id;
        m.leads = 1;
        me.send(m);
        introduce(me.world, room, room.members[0], room.members[1]);
        return startBattle(me.world, room);
    }
    const auto found = roomsOf(me.world).find(request.room);
    if (found == roomsOf(me.world).end() || found->second.runs)
        m.result = Gone;
    else if (found->second.members[1].user || found->second.members[0].user == me.userId)
        m.result = Full;
    me.send(m);
    if (m.result) return;
    Room& room = found->second;
    room.members[1] = {me.userId, request.team};
    introduce(me.world, room, room.members[0], room.members[1]);
    introduce(me.world, room, room.members[1], room.members[0]);
}

void invite(Account& me, const MSG_REQUEST_MPVE_INVITE& request) {  // 4121
    Room* room = roomOf(me);
    Account* guest = me.world.find(request.invitee);
    auto m = blank<MSG_RESP_MPVE_MEMBER>(4122);
    m.user = request.invitee;
    m.first = !room || !guest || (!isNeighbour(request.invitee) && !guest->online);
    me.send(m);
    if (m.first) return;
    if (isNeighbour(request.invitee)) {
        if (room->members[1].user) return;
        room->members[1].user = request.invitee;
        room->neighbourComes = now() + seconds(2);
        return;
    }
    CoopInvitation call{};
    call.userId = guest->userId;
    call.inviter = me.userId;
    setText(call.name, me.get<Profile>().name);
    call.id = room->id;
    call.battlePower = request.power;
    guest->send(call);
}

void sayReady(World& world, const Room& room, const Member& member) {
    auto m = blank<MSG_RESP_MPVE_MEMBER>(4107);
    m.user = member.user;
    m.ready = member.ready;
    tellAll(world, room, m);
}

void ready(Account& me, const MSG_REQUEST_MPVE_READY& request) {  // 4106
    Room* room = roomOf(me);
    if (!room || room->runs) return;
    Member& member = self(*room, me.userId);
    member.ready = request.ready;
    const bool leads = &member == &room->members[0];
    if (leads && !room->members[1].ready) {
        auto m = blank<MSG_RESP_MPVE_MEMBER>(4107);
        m.user = me.userId;
        m.result = 4;
        return me.send(m);
    }
    sayReady(me.world, *room, member);
    if (leads) startBattle(me.world, *room);
}

void changeTeam(Account& me, const MSG_REQUEST_MPVE_CHANGE_LINE& request) {  // 4143
    Room* room = roomOf(me);
    if (!room || room->runs) return;
    self(*room, me.userId).team = request.team;
    MSG_RESP_MPVE_CHANGE_LINE m{};
    m.user = int32_t(me.userId);
    m.power = powerOf(me.world, self(*room, me.userId));
    tell(me.world, other(*room, me.userId).user, m);
}

void kick(Account& me, const MSG_REQUEST_MPVE_KICK& request) {  // 4108
    Room* room = roomOf(me);
    if (!room || room->runs || room->members[0].user != me.userId || room->members[1].user != request.other)
        return;
    auto m = blank<MSG_RESP_MPVE_MEMBER>(4109);
    m.user = request.other;
    tellAll(me.world, *room, m);
    room->members[1] = {};
}

void leave(Account& me, const MSG_REQUEST_MPVE_USER&) {  // 4104
    leaveRoom(me.world, me.userId);
    me.send(blank<Plain>(4105));
}

void remind(Account& me, const MSG_REQUEST_MPVE_USER&) {  // 4145
    if (Room* room = roomOf(me)) tell(me.world, other(*room, me.userId).user, blank<Plain>(4146));
}

void chat(Account& me, const MSG_REQUEST_MPVE_QUICK_CHAT& request) {  // 4136
    Room* room = roomOf(me);
    if (!room) return;
    MSG_RESP_MPVE_QUICK_CHAT m{};
    m.user = me.userId;
    m.value = request.value;
    m.kind = request.kind;
    tellAll(me.world, *room, m);
}

void again(Account& me, const MSG_REQUEST_MPVE_ROOM_RESTART& request) {  // 4147
    enum : uint8_t { WithoutPartner = 5 };
    Room* room = roomOf(me);
    auto m = blank<MSG_RESP_MPVE_ROOM>(4148);
    const int64_t partner = room ? other(*room, me.userId).user : 0;
    if (!partner || !request.partner) {
        m.result = WithoutPartner;
        m.leads = 1;
        m.room = newRoom(me, request.team).id;
        return me.send(m);
    }
    settle(me.world, self(*room, me.userId));
    self(*room, me.userId) = {me.userId, request.team};
    m.leads = room->members[0].user == me.userId;
    m.room = room->id;
    me.send(m);
    if (isNeighbour(partner)) {
        room->neighbourComes = now() + seconds(1);
        return;
    }
    introduce(me.world, *room, other(*room, me.userId), self(*room, me.userId));
    // Who has come back first waits there already.
    if (!other(*room, me.userId).loaded)
        introduce(me.world, *room, self(*room, me.userId), other(*room, me.userId));
}

void turnCard(Account& me, const MSG_REQUEST_PLAIN&) {  // 4119
    Room* room = roomOf(me);
    Member* member = room ? &self(*room, me.userId) : nullptr;
    if (!member || size_t(member->turned) >= member->rewards.size() || member->rewards.size() < 2) return;
    if (!pay(me, Sparks, std::max(tables().GetMultiPveReportCardConsume(member->turned), 0))) return;
    MSG_RESP_MPVE_REWARD m{};
    m.index = int8_t(member->turned++);
    give(me, member->rewards[size_t(m.index)]);
    me.send(m);
}

void tellChests(Account& me) {
    auto m = blank<MSG_RESP_MPVE_VALUE>(4139);
    m.value = chestsOf(me);
    me.send(m);
}

void play(Account& me) {
    Room* room = roomOf(me);
    if (!room) return;
    if (Account* partner = me.world.find(other(*room, me.userId).user); partner && isGone(*partner))
        leaveRoom(me.world, partner->userId);
    if (room->neighbourComes && now() >= room->neighbourComes) {
        room->neighbourComes = 0;
        room->members[1].ready = true;
        introduce(me.world, *room, room->members[0], room->members[1]);
        sayReady(me.world, *room, room->members[1]);
    }
    goOn(me.world, *room);
}

}  // namespace

void openChestAgain(Account& me, int times) {
    chestsOf(me) = std::max(chestsOf(me) - times, 0);
    tellChests(me);
}

std::map<int, std::vector<uint64_t>> coopSeen(Account& me) {
    const Room* room = roomOf(me);
    return room ? room->seen : std::map<int, std::vector<uint64_t>>();
}

void InstallCoop() {
    on(join);
    on(4104, leave);
    on(4106, ready);
    on(kick);
    on(4119, turnCard);
    on(invite);
    on(4125, loaded);
    on(place);
    on(chat);
    on(create);
    on(changeTeam);
    on(4145, remind);
    on(again);
    atLogin([](Account& me) {
        leaveRoom(me.world, me.userId);
        auto open = blank<MSG_RESP_MPVE_VALUE>(4140);
        open.value = 1;
        me.send(open);
        tellChests(me);
    });
    eachStep(play);
}

}  // namespace sample
