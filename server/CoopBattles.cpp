// The rounds of a battle of two players against a dungeon. The server simulates each round together
// with both clients: it tells them which heroes and spells enter, releases the frames that they may play, and
// decides when the round is over.
#include <algorithm>

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "engine/base/Random.h"
#include "server/Coop.h"
#include "server/CoopRooms.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/TownField.h"

namespace sample {

namespace {

using ::battle::FramesASecond;

// Numbers of messages that have no content.
enum : uint16_t { BattleBegins = 4111, RoundIsComplete = 4132 };

constexpr int HeroesEach = CoopTeam::Heroes;
constexpr int PowerPart = 10;  // players see a tenth of their heroes' power
constexpr double FrameMs = 33.3;
constexpr int Batch = 6;              // frames released at a time
constexpr int TeammateInterval = 75;  // frames between the heroes of a simulated teammate
constexpr double RoundPause = 4;      // seconds between rounds
constexpr double LongestLoad = 20;    // seconds after which the battle begins without a slow client

// Makes heroes, and deletes them when it is deleted.
class UnitMaker final : public CoopUnits {
public:
    ::Hero* make(const HeroSpec& spec) override {
        ::Hero* hero = spec.make();
        if (hero) m_made.emplace_back(hero);
        return hero;
    }

private:
    std::vector<OwnedHero> m_made;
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
    // All heroes and spells that were placed so far, also those that enter in a later frame.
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
        return player ? int32_t(player->get<Profile>().battlePower() / PowerPart) : 0;
    UnitMaker unitMaker;
    int64_t sum = 0;
    for (uint16_t id : member.team.heroes)
        if (const Hero* hero = player->get<Heroes>().find(id))
            if (const ::Hero* seen = unitMaker.make(specOf(*player, *hero))) sum += seen->GetPower();
    return int32_t(sum / PowerPart);
}

namespace {

// --- The heroes and gear of both players

// The messages about the gear of all heroes.
struct Gear {
    MSG_RESP_MPVE_SOULARMS arms{};
    MSG_RESP_MPVE_PET pets{};
    MSG_RESP_MPVE_HEROADDATTR skins{};

    void add(uint16_t hero, const HeroSpec& spec) {
        if (spec.soulArms.id) arms.entries[arms.count++] = {.arms = spec.soulArms, .hero = hero};
        if (const HeroSpec::Pet& pet = spec.pet; pet.kind)
            pets.entries[pets.count++] = {.skillExp = pet.skillExp.value_or(0),
                                          .kind = pet.kind,
                                          .level = uint16_t(pet.level),
                                          .hero = hero};
        if (std::ranges::any_of(spec.skin, [](uint32_t bonus) { return bonus > 0; }))
            skins.entries[skins.count++] = {.hero = hero, .skin = spec.skin};
    }
};

// Returns the heroes of a simulated player, one of each family like everybody's. Where he lacks heroes,
// others are added with the experience of his first one.
std::vector<Hero> teamOfSimulated(Account& player) {
    std::vector<Hero> team;
    std::set<uint16_t> families;
    const auto add = [&](const Hero& hero) {
        const T_HeroInfo* row = tables().GetHeroInfo(hero.kind);
        if (row && !row->UnFight && team.size() < HeroesEach && families.insert(row->Mark).second)
            team.push_back(hero);
    };
    const auto& crew = player.get<Heroes>().crew;
    std::ranges::for_each(crew, add);
    if (team.empty()) return team;
    uint8_t id = crew.back().id;
    for (const auto& [kind, page] : tables().GetHeroManual())
        add({.exp = team[0].exp, .kind = kind, .id = ++id});
    return team;
}

// In a battle, heroes have the ids 1 to 10 for the leader's team and 11 to 20 for his partner's, in the order
// of the team: at home, both players could have heroes with the same ids. `place` counts from 0.
uint16_t battleIdOf(size_t member, size_t place) { return uint16_t(member * HeroesEach + place + 1); }

// Fills `room.teams`, and returns the gear for the clients.
Gear gatherTeams(World& world, CoopRoom& room) {
    Gear gear;
    room.teams = {};
    for (size_t member = 0; member < room.members.size(); ++member) {
        Account* player = world.find(room.members[member].user);
        if (!player) continue;
        std::vector<Hero> simulated;
        if (isSimulated(player->userId)) simulated = teamOfSimulated(*player);
        std::set<int> families;
        for (size_t place = 0; place < HeroesEach; ++place) {
            const Hero* hero = place < simulated.size()
                                   ? &simulated[place]
                                   : player->get<Heroes>().find(room.members[member].team.heroes[place]);
            if (!hero || !families.insert(familyOf(hero->kind)).second) continue;
            const HeroSpec spec = specOf(*player, *hero);
            RoomPlayerHero entry{};
            entry.owner = player->userId;
            entry.id = battleIdOf(member, place);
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

// Returns the defenders of the next round, or of the one that runs: from round to round one tower more, and
// up to three guards, each on a porch behind the towers. All get stronger.
CoopWave waveOf(const CoopRoom& room) {
    constexpr int firstCell = 34, porchRow = 50, cellsApart = 7, inARow = 3;
    constexpr int firstGuard = 101;  // above the ids of the players' heroes
    const int round = room.roundsWon + 1;
    CoopWave wave;
    uint8_t building = 1;
    for (int i = 0; i < 1 + round; ++i)
        wave.towers.push_back({.x = uint8_t(firstCell + cellsApart * (i % inARow)),
                               .y = uint8_t(firstCell + cellsApart * (i / inARow)),
                               .kind = Houses::SlingerTower,
                               .level = uint8_t(round - 1),
                               .id = building++});
    for (int i = 0; i < std::min(round, inARow); ++i) {
        wave.bases.push_back({.x = uint8_t(firstCell + cellsApart * i),
                              .y = porchRow,
                              .kind = Houses::HeroPorch,
                              .id = building});
        PveTeamHero guard{};
        guard.id = uint8_t(firstGuard + i);
        guard.building = building++;
        guard.kind = LargeGrumbles[i];
        guard.level = uint16_t(4 * round);
        guard.skillLevel = 1;
        wave.heroes.push_back(guard);
    }
    return wave;
}

// Whether a hero may land at this point: not on or close to the buildings of the round.
bool mayLand(const CoopRoom& room, battle::Point at) {
    const CoopWave wave = waveOf(room);
    std::vector<Building> houses;
    for (const PveTeamTower& tower : wave.towers)
        houses.push_back({.x = tower.x, .y = tower.y, .id = tower.id, .baseId = tower.kind});
    for (const PveTeamHeroBase& base : wave.bases)
        houses.push_back({.x = base.x, .y = base.y, .id = base.id, .baseId = base.kind});
    return sample::mayLand(at, room.round->battle.region.stage, houses);
}

// Sends a part of the defenders. `Record`: the message for entries of this kind.
template <class Record, class Entries>
void sendWave(World& world, const CoopRoom& room, const Entries& entries) {
    Record m{};
    for (const auto& entry : entries) m.entries[m.count++] = entry;
    shorten(m, m.entries, m.count);
    tellRoom(world, room, m);
}

// Sends the seed and the defenders of the next round, which the clients then load.
void announceRound(World& world, CoopRoom& room) {
    const CoopWave wave = waveOf(room);
    MSG_RESP_MPVE_INFO m{};
    m.seed = uint32_t(engine::randomInt());
    m.round = uint8_t(room.roundsWon);  // from 0
    m.map = Maps::FogRoad;
    m.heroHP = m.heroAttack = m.buildingHP = m.buildingAttack = 100;  // per cent
    room.info = m;
    tellRoom(world, room, m);
    sendWave<MSG_RESP_MPVE_DUNGEON_TOWERS>(world, room, wave.towers);
    sendWave<MSG_RESP_MPVE_DUNGEON_BASES>(world, room, wave.bases);
    sendWave<MSG_RESP_MPVE_DUNGEON_HEROS>(world, room, wave.heroes);
    tellRoom(world, room, notice(RoundIsComplete));
}

// Lets a hero or spell enter, on the server and both clients.
void relay(World& world, CoopRoom& room, const BattleOperationPlace& place) {
    room.round->places.push_back(place);
    if (place.kind == BattleOperationPlace::Hero) room.usedHeroes.insert(place.object);
    MSG_RESP_MPVE_PLACE_OBJECT m{};
    m.places[m.count++] = place;
    shorten(m, m.places, m.count);
    tellRoom(world, room, m);
}

// Lets both clients play up to this frame.
void release(World& world, CoopRoom& room, int frame) {
    room.round->released = frame;
    MSG_RESP_MPVE_STEP_NEXT m{};
    m.frame = uint16_t(frame);
    tellRoom(world, room, m);
}

// Returns the players' heroes who have survived the last round. Their positions aren't set yet.
std::vector<BattleOperationPlace> survivorsOf(const CoopRoom& room) {
    std::vector<BattleOperationPlace> survivors;
    if (!room.round) return survivors;
    for (const CBaseSoldier* unit : room.round->battle.region.heroes)
        if (unit->camp == CampAttacker && unit->hp > 0 && room.teams.find(unit->objectId)) {
            BattleOperationPlace place{};
            place.user = unit->ownerId;
            place.hp = unit->hp;
            place.object = unit->objectId;
            place.kind = BattleOperationPlace::Hero;
            survivors.push_back(place);
        }
    return survivors;
}

// Sets the position of a hero whom the server sends to the centre of a cell.
void placeAt(BattleOperationPlace& place, const CoopRoom::Round& round, int column, int row) {
    const battle::Point at = round.battle.region.stage.GetMapPositionByCell(column, row, SceneStage::Centre);
    place.x = uint16_t(at.x);
    place.y = uint16_t(at.y);
}

void beginRound(World& world, CoopRoom& room) {
    std::vector<BattleOperationPlace> survivors = survivorsOf(room);
    room.round = std::make_unique<CoopRoom::Round>();
    CoopRoom::Round& round = *room.round;
    const bool isFirstRound = room.roundsWon == 0;
    round.field.begin(room.info, isFirstRound);
    round.field.add(room.info, waveOf(room));
    round.field.guard(room.teams);
    round.battle.StartBattle(StateCoopRoom);
    // The survivors enter beside each other at the edge of the map.
    constexpr int columnsApart = 2, row = 4;
    int column = 30;
    for (BattleOperationPlace& survivor : survivors) {
        placeAt(survivor, round, column, row);
        relay(world, room, survivor);
        column += columnsApart;
    }
    round.began = now();
    room.phase = CoopRoom::Fighting;
    release(world, room, Batch);
}

void endRound(World& world, CoopRoom& room, bool won) {
    room.checksums.merge(std::map(room.round->field.checksums()));
    room.earlierFrames += room.round->battle.GetCurrFPS();
    if (won) ++room.roundsWon;
    MSG_RESP_MPVE_BATTLE_END m{};
    m.kind = won ? m.RoundWon : m.Lost;
    m.rounds = uint8_t(room.roundsWon);
    tellRoom(world, room, m);
    if (won && room.roundsWon < CoopRounds) {
        announceRound(world, room);
        room.phase = CoopRoom::Resting;
        room.nextRound = now() + seconds(RoundPause);
        return;
    }
    room.phase = CoopRoom::Preparing;
    if (room.roundsWon) payCoopPrizes(world, room);
}

// Sends the next hero of a simulated teammate if he is due.
void sendTeammateHero(World& world, CoopRoom& room) {
    const CoopRoom::Member& partner = room.partner();
    const CoopRoom::Round& round = *room.round;
    if (!isSimulated(partner.user) || room.teammateSent >= HeroesEach ||
        round.battle.GetCurrFPS() < (room.teammateSent + 1) * TeammateInterval)
        return;
    constexpr size_t second = 1;  // the partner's index in `members`
    constexpr int firstColumn = 20, columnsApart = 4, row = 5;
    BattleOperationPlace place{};
    place.frame = uint16_t(round.released);
    place.user = partner.user;
    place.object = battleIdOf(second, size_t(room.teammateSent));
    placeAt(place, round, firstColumn + room.teammateSent * columnsApart, row);
    place.kind = BattleOperationPlace::Hero;
    ++room.teammateSent;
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
    const int emptyFrames = room.round->battle.GetCurrFPS() - room.round->lastUnitFrame;
    if (emptyFrames <= 0) return false;
    const auto isLeft = [&](const RoomPlayerHero& hero) { return !room.usedHeroes.contains(hero.id); };
    if (std::ranges::none_of(room.teams.heroes, isLeft)) return true;
    const auto waits = [&](const CoopRoom::Member& member) {
        return member.user && !isSimulated(member.user) &&
               std::ranges::none_of(room.teams.heroes, [&](const RoomPlayerHero& hero) {
                   return hero.owner == member.user && isLeft(hero);
               });
    };
    return emptyFrames > patience && std::ranges::any_of(room.members, waits);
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
            const int framesLeft = tables().multiPveTime() * FramesASecond - room.earlierFrames;
            if (won || isLost(room) || round.battle.GetCurrFPS() >= framesLeft)
                return endRound(world, room, won);
            for (const BattleOperationPlace& place : round.places)
                if (place.frame == round.battle.GetCurrFPS()) round.field.apply(place, room.teams);
            round.field.recordChecksum();
            round.battle.Run();
        }
        sendTeammateHero(world, room);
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
    const Gear gear = gatherTeams(world, room);
    room.phase = CoopRoom::Loading;
    room.nextRound = now() + ms(LongestLoad);
    room.roundsWon = room.teammateSent = room.earlierFrames = 0;
    room.round = nullptr;
    room.usedHeroes.clear();
    room.checksums.clear();
    for (CoopRoom::Member& member : room.members) {
        constexpr uint16_t sharedSoup = 12;
        if (!member.team.spell) member.team.spell = sharedSoup;
        member.ready = false;  // a player who still turns over cards has to get ready again
        member.loaded = isSimulated(member.user);
    }
    tellRoom(world, room, notice(BattleBegins));
    MSG_RESP_MPVE_PLAYER_MAGIC spells{};
    for (size_t i = 0; i < room.members.size(); ++i) {
        spells.users[i] = int32_t(room.members[i].user);
        spells.spells[i] = room.members[i].team.spell;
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
    const int pause = tables().GetMultiPveMagicCd(spell) * FramesASecond;  // 0 for an unknown spell
    return pause > 0 && spell == room.self(user).team.spell &&
           std::ranges::none_of(room.round->places, [&](const BattleOperationPlace& place) {
               return place.kind == BattleOperationPlace::Spell && place.user == user &&
                      room.round->released < place.frame + pause;
           });
}

// Whether a player may send a hero: one of his own who wasn't sent yet, to a position where he can land.
bool maySend(const CoopRoom& room, int64_t user, const BattleOperationPlace& entry) {
    const RoomPlayerHero* hero = room.teams.find(entry.object);
    if (entry.kind != BattleOperationPlace::Hero || !hero || hero->owner != user) return false;
    return !room.usedHeroes.contains(entry.object) && mayLand(room, {float(entry.x), float(entry.y)});
}

void place(Account& me, const MSG_REQUEST_MPVE_PLACE_OBJECT& request) {  // message 4126
    CoopRoom* room = coopRoomOf(me);
    if (!room || room->phase != CoopRoom::Fighting) return;
    for (BattleOperationPlace entry : Message::entries(request.places, request.count)) {
        const bool isAllowed = entry.kind == BattleOperationPlace::Spell
                                   ? mayCast(*room, me.userId, entry.object)
                                   : maySend(*room, me.userId, entry);
        if (!isAllowed) continue;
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
