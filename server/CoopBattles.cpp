// The rounds of a battle of two players against a dungeon. The server simulates each round together
// with both clients: it tells them which heroes and spells enter, releases the frames that they may play, and
// decides when the round is over.
#include <algorithm>

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "engine/base/Random.h"
#include "server/Coop.h"
#include "server/CoopRooms.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/TownField.h"

namespace sample {

namespace {

constexpr int Places = CoopTeam::Heroes;
constexpr double FrameMs = 33.3;
constexpr int FramesASecond = 30;
constexpr int Batch = 6;              // frames released at a time
constexpr int TeammateInterval = 75;  // frames between the heroes of a simulated teammate
constexpr double Pause = 4;           // seconds between rounds

// Makes heroes, and deletes them when it is deleted.
class UnitMaker final : public CoopUnits {
public:
    ~UnitMaker() override {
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

}  // namespace

// Each round gets a new object when it begins.
struct CoopRoom::Round {
    UnitMaker unitMaker;
    AStarWalk walk;
    SceneBattleProcessor battle{gameTables(), walk};
    SceneBattleInterface sides{battle};
    CoopField field{battle, sides, unitMaker};
    double began = 0;
    int released = 0;       // the clients may play up to this frame
    int lastUnitFrame = 0;  // the last frame in which `hasAttackers` was true
    std::vector<BattleOperationPlace> places;
    ~Round() {
        if (!battle.IsEnd()) battle.EndBattle();
    }
};

CoopRoom::CoopRoom() = default;
CoopRoom::~CoopRoom() = default;

int32_t powerOf(World& world, const CoopRoom::Member& member) {
    Account* player = world.find(member.user);
    if (!player || isSimulated(member.user))
        return player ? int32_t(player->get<Profile>().battlePower() / 10) : 0;
    UnitMaker unitMaker;
    int64_t sum = 0;
    for (uint16_t id : member.team.heroes)
        if (const Hero* hero = player->get<Heroes>().find(id))
            if (const ::Hero* seen = unitMaker.make(specOf(*player, *hero))) sum += seen->GetPower();
    return int32_t(sum / 10);
}

namespace {

// --- The heroes and gear of both players. Their ids are new, so that none is used twice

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
            pets.entries[pets.count++] = {.skillExp = pet.skillExp.value_or(0),
                                          .kind = pet.kind,
                                          .level = uint16_t(pet.level),
                                          .hero = hero};
        if (std::ranges::any_of(spec.skin, [](uint32_t bonus) { return bonus > 0; }))
            skins.entries[skins.count++] = {{}, hero, 0, spec.skin};
    }
};

// Returns the heroes of a simulated player, one of each family like everybody's. Where he lacks heroes,
// others are added with the experience of his first one.
std::vector<Hero> teamHeroesOf(Account& simulated) {
    std::vector<Hero> company;
    std::set<uint16_t> families;
    const auto add = [&](const Hero& hero) {
        const T_HeroInfo* row = tables().GetHeroInfo(hero.kind);
        if (row && !row->UnFight && company.size() < Places && families.insert(row->Mark).second)
            company.push_back(hero);
    };
    const auto& crew = simulated.get<Heroes>().crew;
    std::ranges::for_each(crew, add);
    if (company.empty()) return company;
    uint8_t id = crew.back().id;
    for (const auto& [kind, page] : tables().GetHeroManual())
        add({.exp = company[0].exp, .kind = kind, .id = ++id});
    return company;
}

Gear gather(World& world, CoopRoom& room) {
    Gear gear;
    room.teams = {};
    for (size_t side = 0; side < room.members.size(); ++side) {
        Account* player = world.find(room.members[side].user);
        if (!player) continue;
        std::vector<Hero> company;
        if (isSimulated(player->userId)) company = teamHeroesOf(*player);
        std::set<int> families;
        for (size_t i = 0; i < Places; ++i) {
            const Hero* hero = player->get<Heroes>().find(room.members[side].team.heroes[i]);
            if (i < company.size()) hero = &company[i];
            if (!hero || !families.insert(familyOf(hero->kind)).second) continue;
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

CoopWave waveOf(const CoopRoom& room) {
    const int round = room.passed + 1;
    CoopWave wave;
    uint8_t id = 1;
    for (int i = 0; i < 1 + round; ++i)
        wave.towers.push_back({.x = uint8_t(34 + 7 * (i % 3)),
                               .y = uint8_t(34 + 7 * (i / 3)),
                               .kind = Houses::SlingerTower,
                               .level = uint8_t(round - 1),
                               .id = id++});
    for (int i = 0; i < std::min(round, 3); ++i) {
        wave.bases.push_back({.x = uint8_t(34 + 7 * i), .y = 50, .kind = Houses::HeroPorch, .id = id});
        PveTeamHero guard{};
        guard.id = uint8_t(101 + i);
        guard.building = id++;
        guard.kind = LargeGrumbles[i];
        guard.level = uint16_t(4 * round);
        guard.skillLevel = 1;
        wave.heroes.push_back(guard);
    }
    return wave;
}

bool mayLand(const CoopRoom& room, battle::Point at) {
    const CoopWave wave = waveOf(room);
    std::vector<Building> houses;
    for (const PveTeamTower& tower : wave.towers)
        houses.push_back({.x = tower.x, .y = tower.y, .id = tower.id, .baseId = tower.kind});
    for (const PveTeamHeroBase& base : wave.bases)
        houses.push_back({.x = base.x, .y = base.y, .id = base.id, .baseId = base.kind});
    return sample::mayLand(at, room.round->battle.region.stage, houses);
}

template <class Record, class Entries>
void sendWave(World& world, const CoopRoom& room, const Entries& entries) {
    Record m{};
    for (const auto& entry : entries) m.entries[m.count++] = entry;
    shorten(m, m.entries, m.count);
    tellRoom(world, room, m);
}

void announceRound(World& world, CoopRoom& room) {
    const CoopWave wave = waveOf(room);
    MSG_RESP_MPVE_INFO m{};
    m.seed = uint32_t(engine::randomInt());
    m.round = uint8_t(room.passed);
    m.map = Maps::FogRoad;
    m.heroHP = m.heroAttack = m.buildingHP = m.buildingAttack = 100;
    room.info = m;
    tellRoom(world, room, m);
    sendWave<MSG_RESP_MPVE_DUNGEON_TOWERS>(world, room, wave.towers);
    sendWave<MSG_RESP_MPVE_DUNGEON_BASES>(world, room, wave.bases);
    sendWave<MSG_RESP_MPVE_DUNGEON_HEROS>(world, room, wave.heroes);
    tellRoom(world, room, notice(4132));
}

void relay(World& world, CoopRoom& room, const BattleOperationPlace& place) {
    room.round->places.push_back(place);
    if (place.kind == BattleOperationPlace::Hero) room.came.insert(place.object);
    MSG_RESP_MPVE_PLACE_OBJECT m{};
    m.places[m.count++] = place;
    shorten(m, m.places, m.count);
    tellRoom(world, room, m);
}

void release(World& world, CoopRoom& room, int frame) {
    room.round->released = frame;
    MSG_RESP_MPVE_STEP_NEXT m{};
    m.frame = uint16_t(frame);
    tellRoom(world, room, m);
}

void beginRound(World& world, CoopRoom& room) {
    std::vector<BattleOperationPlace> survivors;
    if (room.round)
        for (const CBaseSoldier* unit : room.round->battle.region.heroes)
            if (unit->camp == CampAttacker && unit->hp > 0 && room.teams.find(unit->objectId)) {
                BattleOperationPlace place{};
                place.user = unit->ownerId;
                place.hp = unit->hp;
                place.object = unit->objectId;
                place.kind = BattleOperationPlace::Hero;
                survivors.push_back(place);
            }
    room.round = std::make_unique<CoopRoom::Round>();
    CoopRoom::Round& round = *room.round;
    round.field.begin(room.info, room.passed == 0);
    round.field.add(room.info, waveOf(room));
    round.field.guard(room.teams);
    round.battle.StartBattle(StateCoopRoom);
    for (size_t i = 0; i < survivors.size(); ++i) {
        const battle::Point at = round.battle.region.stage.GetMapPositionByCell(30 + int(i) * 2, 4, true);
        survivors[i].x = uint16_t(at.x), survivors[i].y = uint16_t(at.y);
        relay(world, room, survivors[i]);
    }
    round.began = now();
    room.phase = CoopRoom::Fighting;
    release(world, room, Batch);
}

void endRound(World& world, CoopRoom& room, bool won) {
    room.checksums.merge(std::map(room.round->field.checksums()));
    room.spent += room.round->battle.GetCurrFPS();
    if (won) ++room.passed;
    MSG_RESP_MPVE_BATTLE_END m{};
    m.kind = won ? m.RoundWon : m.Lost;
    m.rounds = uint8_t(room.passed);
    tellRoom(world, room, m);
    if (won && room.passed < CoopRounds) {
        announceRound(world, room);
        room.phase = CoopRoom::Resting;
        room.nextRound = now() + seconds(Pause);
        return;
    }
    room.phase = CoopRoom::Preparing;
    if (room.passed) payCoopPrizes(world, room);
}

void sendTeammateHeroes(World& world, CoopRoom& room) {
    const CoopRoom::Member& partner = room.partner();
    CoopRoom::Round& round = *room.round;
    if (!isSimulated(partner.user) || room.teammateSent >= Places ||
        round.battle.GetCurrFPS() < (room.teammateSent + 1) * TeammateInterval)
        return;
    const battle::Point at =
        round.battle.region.stage.GetMapPositionByCell(20 + room.teammateSent * 4, 5, true);
    BattleOperationPlace place{};
    place.frame = uint16_t(round.released);
    place.user = partner.user;
    place.object = uint16_t(Places + ++room.teammateSent);
    place.x = uint16_t(at.x), place.y = uint16_t(at.y);
    place.kind = BattleOperationPlace::Hero;
    relay(world, room, place);
}

// Whether the attackers have a unit on the map, or a unit or spell that is about to enter.
bool hasAttackers(const CoopRoom& room) {
    const int frame = room.round->battle.GetCurrFPS();
    return room.round->battle.policy.GetObjectNum(CampAttacker) ||
           std::ranges::any_of(room.round->places, [=](const auto& place) { return place.frame >= frame; });
}

// Whether the attackers have lost: they have no unit on the map, and no hero left to send. If only one of the
// players has no hero left, he waits half a minute for the other one, who may never send his.
bool isLost(const CoopRoom& room) {
    constexpr int patience = 30 * FramesASecond;
    const int empty = room.round->battle.GetCurrFPS() - room.round->lastUnitFrame;
    const auto isLeft = [&](const RoomPlayerHero& hero) { return !room.came.contains(hero.id); };
    const auto waits = [&](const CoopRoom::Member& member) {
        return member.user && !isSimulated(member.user) &&
               std::ranges::none_of(room.teams.heroes, [&](const RoomPlayerHero& hero) {
                   return hero.owner == member.user && isLeft(hero);
               });
    };
    return empty > 0 && (std::ranges::none_of(room.teams.heroes, isLeft) ||
                         (empty > patience && std::ranges::any_of(room.members, waits)));
}

// Plays the frames that are due, and releases new ones in whole batches.
void playRound(World& world, CoopRoom& room) {
    CoopRoom::Round& round = *room.round;
    const int due = int((now() - round.began) / FrameMs);
    while (round.released + Batch <= due) {
        while (round.battle.GetCurrFPS() < round.released) {
            const SceneBattlePolicy& sides = round.battle.policy;
            if (hasAttackers(room)) round.lastUnitFrame = round.battle.GetCurrFPS();
            const bool won = !sides.GetBuildingNum(CampDefender) && !sides.GetObjectNum(CampDefender);
            const int left = tables().multiPveTime() * FramesASecond - room.spent;
            if (won || isLost(room) || round.battle.GetCurrFPS() >= left) return endRound(world, room, won);
            for (const BattleOperationPlace& place : round.places)
                if (place.frame == round.battle.GetCurrFPS()) round.field.apply(place, room.teams);
            round.field.recordChecksum();
            round.battle.Run();
        }
        sendTeammateHeroes(world, room);
        release(world, room, round.released + Batch);
    }
}

}  // namespace

void playCoopBattle(World& world, CoopRoom& room) {
    const bool isDue = now() >= room.nextRound;
    switch (room.phase) {
        case CoopRoom::Preparing: return;
        case CoopRoom::Loading:
            if (!isDue) return;
            for (CoopRoom::Member& member : room.members) member.loaded = true;
            return beginRound(world, room);
        case CoopRoom::Resting:
            if (isDue) beginRound(world, room);
            return;
        case CoopRoom::Fighting: return playRound(world, room);
    }
}

void startCoopBattle(World& world, CoopRoom& room) {
    const Gear gear = gather(world, room);
    constexpr double slowest = 20'000;
    room.phase = CoopRoom::Loading;
    room.nextRound = now() + slowest;
    room.passed = room.teammateSent = room.spent = 0;
    room.round = nullptr;
    room.came.clear();
    room.checksums.clear();
    tellRoom(world, room, notice(4111));
    MSG_RESP_MPVE_PLAYER_MAGIC spells{};
    for (size_t i : {0u, 1u}) {
        constexpr uint16_t sharedSoup = 12;
        room.members[i].ready = false;  // a player who still turns over cards has to get ready again
        uint16_t& spell = room.members[i].team.spell;
        if (!spell) spell = sharedSoup;
        spells.users[i] = int32_t(room.members[i].user);
        spells.spells[i] = spell;
        room.members[i].loaded = isSimulated(room.members[i].user);
    }
    tellRoom(world, room, spells);
    tellRoom(world, room, gear.arms);
    tellRoom(world, room, gear.pets);
    tellRoom(world, room, gear.skins);
    MSG_RESP_MPVE_HERO heroes{};
    std::copy_n(room.teams.heroes.begin(), std::min(room.teams.heroes.size(), std::size(heroes.heroes)),
                heroes.heroes);
    tellRoom(world, room, heroes);
    announceRound(world, room);
}

void startWhenBothLoaded(World& world, CoopRoom& room) {
    if (room.phase == CoopRoom::Loading && room.leader().loaded && room.partner().loaded)
        beginRound(world, room);
}

namespace {

void loaded(Account& me, const MSG_REQUEST_MPVE_USER&) {  // message 4125
    CoopRoom* room = coopRoomOf(me);
    if (!room || !room->runs()) return;
    room->self(me.userId).loaded = true;
    startWhenBothLoaded(me.world, *room);
}

// Whether a player may cast a spell: it has to be the one of his team, and its pause must be over.
bool mayCast(CoopRoom& room, int64_t user, uint16_t spell) {
    const int rests = tables().GetMultiPveMagicCd(spell) * FramesASecond;
    return rests > 0 && spell == room.self(user).team.spell &&
           std::ranges::none_of(room.round->places, [&](const BattleOperationPlace& place) {
               return place.kind == BattleOperationPlace::Spell && place.user == user &&
                      room.round->released < place.frame + rests;
           });
}

// Whether a player may send a hero: one of his own who wasn't sent yet, to a position where he can land.
bool maySend(const CoopRoom& room, int64_t user, const BattleOperationPlace& entry) {
    const RoomPlayerHero* hero = room.teams.find(entry.object);
    if (entry.kind != BattleOperationPlace::Hero || !hero || hero->owner != user) return false;
    return !room.came.contains(entry.object) && mayLand(room, {float(entry.x), float(entry.y)});
}

void place(Account& me, const MSG_REQUEST_MPVE_PLACE_OBJECT& request) {  // message 4126
    CoopRoom* room = coopRoomOf(me);
    if (!room || room->phase != CoopRoom::Fighting) return;
    for (BattleOperationPlace entry : Message::entries(request.places, request.count)) {
        const bool isSpell = entry.kind == BattleOperationPlace::Spell;
        if (isSpell ? !mayCast(*room, me.userId, entry.object) : !maySend(*room, me.userId, entry)) continue;
        entry.user = me.userId;
        entry.frame = uint16_t(room->round->released);
        entry.hp = 0;
        relay(me.world, *room, entry);
    }
}

}  // namespace

std::map<int, std::vector<uint64_t>> coopChecksums(Account& me) {
    const CoopRoom* room = coopRoomOf(me);
    return room ? room->checksums : std::map<int, std::vector<uint64_t>>();
}

void InstallCoopBattles() {
    on(4125, loaded);
    on(place);
}

}  // namespace sample
