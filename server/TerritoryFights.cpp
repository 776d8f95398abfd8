// Battles for forts: simulates them, sends them to players who watch, and starts the next ones.
#include <algorithm>
#include <cstring>

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/TerritoryWar.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

constexpr double TimeToCome = ms(40);  // for players to begin to watch
constexpr double Arrival = ms(4);      // before the battle players see the heroes take their places

struct FortBattle {
    TerritoryBattleVideoEx video{};
    TerritoryBattleVideoHeroAddAttr skins{};
    auto fields() { return std::tie(video, skins); }
};

// The latest battle for each fort. Its result is computed in advance, since players watch it like a video.
struct Foreseen {
    struct Watcher {
        int64_t userId = 0;
        double until = 0;
    };
    struct Fight {
        double began = 0, ends = 0;      // `ends`: later if players still watch
        double takes = 0;                // how long it takes to watch it, in ms
        bool won = false, seen = false;  // `seen`: a player was sent its result early
        std::vector<Watcher> watchers;
        FortBattle battle;  // the fighters as they were at its start: whoever watches sees the same result
        auto fields() { return std::tie(began, ends, takes, won, seen, watchers, battle); }
    };
    std::map<int32_t, Fight> fights;
    auto fields() { return std::tie(fights); }
};

using Fighters = std::vector<std::pair<const Hero*, uint8_t>>;  // heroes, and their squares
Fighters fightersOf(Account& player, int index) {
    Fighters found;
    Heroes& heroes = player.get<Heroes>();
    if (!isSimulated(player.userId)) {
        const TerritoryLineup& lineup = armyOf(player).lineups[index];
        for (const TerritoryLineupHero& place : Message::entries(lineup.heroes, lineup.count))
            if (const Hero* hero = heroes.find(place.hero)) found.emplace_back(hero, place.cell);
        return found;
    }
    constexpr size_t most = 3;
    for (const Hero& hero : heroes.crew) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        if (kind && !kind->UnFight && found.size() < most)
            found.emplace_back(&hero, uint8_t(found.size() + 1));
    }
    return found;
}

// A hero's values for the battle, with his pet and equipment. The bonuses of his skins are stored in `skin`,
// since they have a list of their own.
TerritoryBattleVideoEx::HeroEntry entryOf(Account& owner, const Fighters::value_type& fighter,
                                          uint32_t (&skin)[8]) {
    const auto& [hero, square] = fighter;
    const HeroSpec spec = specOf(owner, *hero);
    std::ranges::copy(spec.skin, skin);
    TerritoryBattleVideoEx::HeroEntry entry{};
    entry.pet = spec.pet.kind;
    entry.petLevel = uint16_t(spec.pet.level);
    entry.id = hero->id;
    entry.kind = hero->kind;
    entry.level = uint8_t(spec.level);
    entry.skillLevel = uint8_t(spec.skillLevel);
    entry.talent = spec.talent;
    entry.posys = spec.posys;
    entry.posyLevel = spec.posyLevel;
    entry.position = square;
    entry.fateLevel = spec.fateLevel;
    entry.protectorLevel = spec.protectorLevel;
    entry.peakLevel = spec.peakLevel;
    entry.soulArms = spec.soulArms;
    return entry;
}

FortBattle battleAt(World& world, int32_t id, const Fort& fort) {
    FortBattle battle;
    auto& [video, skins] = battle;
    video.number = skins.number = fort.fights;
    video.seed = uint32_t(int64_t(fort.began)) + uint32_t(id);
    if (Account* attacker = world.find(fort.attacks.userId)) {
        setText(video.attackerName, attacker->get<Profile>().name);
        for (const auto& fighter : fightersOf(*attacker, fort.attacks.lineup)) {
            const size_t at = video.attackerCount++;
            video.attackers[at] = entryOf(*attacker, fighter, skins.attackers[at]);
        }
    }
    if (Account* defender = world.find(fort.defends.userId)) {
        setText(video.defenderName, defender->get<Profile>().name);
        for (const auto& fighter : fightersOf(*defender, fort.defends.lineup)) {
            const auto entry = entryOf(*defender, fighter, skins.defenders[video.defenderCount]);
            const size_t at = sizeof entry * video.defenderCount++;  // the last one isn't sent completely
            std::memcpy(video.defenders + at, &entry, std::min(sizeof entry, sizeof video.defenders - at));
        }
    } else if (const TerritoryFortInfo* row = rowOf(id)) {
        video.lineup = uint8_t(std::max(row->NpcLineup, 1));
    }
    return battle;
}

// --- Fights

void beginFight(World& world, int32_t id, int32_t club, LineupId attacks) {
    Fort& fort = war(world).forts[id];
    const auto defenders = lineupsAt(world, id, fort.holder);
    fort.began = now();
    fort.attacker = club;
    ++fort.fights;
    fort.attacks = attacks;
    fort.defends = defenders.empty() ? LineupId() : defenders.front();
}

// Starts the next battle for a fort, if line-ups of another guild are in it. They fight one after the other.
void fightOn(World& world, int32_t id) {
    for (int32_t club : war(world).clubs) {
        const Fort& fort = war(world).forts[id];
        if (fort.began > 0 || fort.holder == club) continue;
        if (const auto troops = lineupsAt(world, id, club); !troops.empty())
            beginFight(world, id, club, troops.front());
    }
}

// Removes a player's defeated line-up. Its heroes stay dead until the next round.
void removeLineup(World& world, LineupId troop) {
    if (!troop.userId || isSimulated(troop.userId)) return;
    Account& player = *world.find(troop.userId);
    for (const auto& [hero, square] : fightersOf(player, troop.lineup)) fallenOf(player).push_back(hero->id);
    armyOf(player).lineups[troop.lineup] = {.index = troop.lineup};
}

void report(World& world, LineupId troop, bool won) {
    constexpr uint8_t allFell = 9;
    Account* player = isSimulated(troop.userId) ? nullptr : world.find(troop.userId);
    if (!player || !fightsFor(*player)) return;
    tellLineup(*player, troop.lineup);
    player->send(MSG_RESP_TERRITORY_SELFARMYSTATUS{
        .lineup = troop.lineup, .won = won, .left = won ? uint8_t(0) : allFell});
}

// Simulates the current battle for a fort, once. Players who watch it see the same battle.
Foreseen::Fight& simulateFight(World& world, int32_t id, const Fort& fort) {
    Foreseen::Fight& fight = world.sharedData().get<Foreseen>().fights[id];
    if (fight.began == fort.began && fight.battle.video.number == fort.fights) return fight;
    const FortBattle battle = battleAt(world, id, fort);
    const auto side = [&battle](E_Game_Camp_State camp) {
        return [&battle, camp](const SceneStage& stage) {
            return territoryFighters(battle.video, camp, stage, &battle.skins);
        };
    };
    const auto end = UnseenFight{.mode = StateTerritoryWatch,
                                 .seed = battle.video.seed,
                                 .seconds = tables().GetTerritoryConfig()->MaxBattleTime,
                                 .attackers = side(CampAttacker),
                                 .defenders = side(CampDefender)}
                         .play();
    const double takes = Arrival + ms(end.seconds);
    return fight = {.began = fort.began,
                    .ends = fort.began + std::max(TimeToCome, takes),
                    .takes = takes,
                    .won = end.winner > 0,
                    .battle = battle};
}

bool isOver(World& world, int32_t id, const Fort& fort) {
    return fort.began > 0 && now() >= simulateFight(world, id, fort).ends;
}

// Ends the battle for a fort. If the attacker has won, and no other line-up defends the fort, his guild gets
// it.
void endFight(World& world, int32_t id, Fort& fort) {
    const bool won = simulateFight(world, id, fort).won;
    const Fort fought = fort;
    fort.began = 0;
    fort.attacker = 0;
    removeLineup(world, won ? fought.defends : fought.attacks);
    if (won && !lineupsAt(world, id, fort.holder).empty()) {
        beginFight(world, id, fought.attacker, fought.attacks);  // another line-up defends the fort
    } else if (won) {
        giveFort(world, id, fort, fought.attacker);
        if (const TerritoryFortInfo* row = rowOf(id); row && !isSimulated(fought.attacks.userId))
            armyOf(*world.find(fought.attacks.userId)).score += uint32_t(row->Point);
    }
    const Fort decided = fort;
    fightOn(world, id);
    // If a battle between other guilds follows at once, the result of this one is sent first, for players who
    // have watched it.
    if (fort.began > 0 && std::pair(fort.holder, fort.attacker) != std::pair(fought.holder, fought.attacker))
        tellFort(world, id, decided);
    tellFort(world, id, fort);
    report(world, fought.defends, !won);
    report(world, fought.attacks, won);
}

// Sends the fort's holder to players who have watched the battle to its end, even if others still watch it.
// If the loser's guild has another line-up there, the next battle begins instead, once all who watch have
// seen the end.
void tellWatchers(World& world, int32_t id, Fort& fort) {
    Foreseen::Fight& fight = simulateFight(world, id, fort);
    const auto hasSeen = [](const Foreseen::Watcher& watcher) { return watcher.until <= now(); };
    if (std::ranges::none_of(fight.watchers, hasSeen)) return;
    const LineupId beaten = fight.won ? fort.defends : fort.attacks;
    const auto fightsNext = [&](const LineupId& troop) {
        return troop.userId != beaten.userId || troop.lineup != beaten.lineup;
    };
    if (std::ranges::any_of(lineupsAt(world, id, fight.won ? fort.holder : fort.attacker), fightsNext)) {
        if (std::ranges::all_of(fight.watchers, hasSeen)) endFight(world, id, fort);
        return;
    }
    MSG_RESP_TERRITORY_UPDATE_FORT m{};
    m.fort = {.fort = uint8_t(id), .holder = uint32_t(fight.won ? fort.attacker : fort.holder)};
    for (const Foreseen::Watcher& watcher : fight.watchers)
        if (Account* player = hasSeen(watcher) ? world.find(watcher.userId) : nullptr) player->send(m);
    std::erase_if(fight.watchers, hasSeen);
    fight.seen = true;
}

void watch(Account& me, const MSG_REQUEST_TERRITORY_FORT& request) {  // message 3124
    const int id = request.fort;
    if (!rowOf(id)) return;
    const Fort& fort = fortAt(me.world, id);
    auto m = reply<MSG_RESP_TERRITORY_WATCHEX>(me);
    m.fort = uint8_t(id);
    m.attacker = uint32_t(fort.attacker);
    m.defender = uint32_t(fort.holder);
    m.last = 1;
    m.count = fort.began > 0 && fort.fights > request.lastVideo;
    if (m.count) {
        Foreseen::Fight& fight = simulateFight(me.world, id, fort);
        me.send(MSG_RESP_TERRITORY_WATCH_HEROADDATTR{.skins = fight.battle.skins});
        m.video = fight.battle.video;
        // The number of line-ups includes the one that fights.
        const auto left = [&](int32_t club) {
            return uint8_t(std::max<size_t>(lineupsAt(me.world, id, club).size(), 1));
        };
        m.video.attackersLeft = left(fort.attacker);
        m.video.defendersLeft = left(fort.holder);
        const double seen = now() + fight.takes;
        std::erase_if(fight.watchers, [&](const auto& watcher) { return watcher.userId == me.userId; });
        fight.watchers.push_back({me.userId, seen});
        // Gives this player time to see the end, unless he has begun to watch too late.
        fight.ends = std::max(fight.ends, std::min(seen, fight.began + TimeToCome + fight.takes));
    }
    me.send(m);
}

// Whether a guild holds a fort beside this one.
bool isBeside(const War& war, int32_t club, int32_t fort) {
    return std::ranges::any_of(war.forts, [=](const auto& other) {
        return other.second.holder == club && areLinked(other.first, fort);
    });
}

}  // namespace

void march(World& world) {
    for (Account* player : world.players()) {
        Army& army = armyOf(*player);
        for (TerritoryLineup& lineup : army.lineups) {
            if (!lineup.moveTime || now() < army.arrives[lineup.index]) continue;
            lineup.fort = std::exchange(lineup.target, uint8_t(0));
            lineup.moveTime = 0;
            fightOn(world, lineup.fort);
            tellFort(world, lineup.fort, fortAt(world, lineup.fort));
            tellLineup(*player, lineup.index);
        }
    }
    for (auto& [id, fort] : war(world).forts) {
        if (isOver(world, id, fort)) endFight(world, id, fort);
        if (fort.began > 0) tellWatchers(world, id, fort);
    }
}

void endSeenFight(World& world, int32_t id) {
    const Fort& fort = fortAt(world, id);
    if (fort.began > 0 && simulateFight(world, id, fort).seen) endFight(world, id, war(world).forts[id]);
}

// About every 90 seconds, a guild without players takes a free fort beside its own. Every third time one of
// them attacks a fort of a guild with players instead.
void expand(World& world) {
    constexpr double every = ms(90);
    War& current = war(world);
    if (now() < current.nextMove) return;
    current.nextMove = now() + every;
    std::vector<const Club*> others = fighters(world);
    std::erase_if(others, [](const Club* club) { return hasPlayers(*club); });
    if (others.empty()) return;
    const auto turn = size_t(current.nextMove / every);
    const bool attacksPlayers = turn % 3 == 0;
    // Any of these guilds can attack players, but they take free forts one after the other.
    std::vector<const Club*> movers = others;
    if (!attacksPlayers) movers = {others[(turn - turn / 3) % others.size()]};
    for (auto& [id, fort] : current.forts) {
        const TerritoryFortInfo* row = rowOf(id);
        const bool isCamp = !row || !row->Point;
        const bool isPlayers = fort.holder && !std::ranges::count(others, fort.holder, &Club::id);
        const bool isWanted = attacksPlayers ? isPlayers : !fort.holder;
        if (isCamp || fort.began > 0 || !isWanted) continue;
        const auto mover = std::ranges::find_if(
            movers, [&, id = id](const Club* club) { return isBeside(current, club->id, id); });
        if (mover == movers.end()) continue;
        const Club& club = **mover;
        if (attacksPlayers)
            beginFight(world, id, club.id,
                       {.userId = club.members[turn % club.members.size()].userId, .lineup = 0});
        else
            giveFort(world, id, fort, club.id);
        return tellFort(world, id, fort);
    }
}

void InstallTerritoryFights() { on(3124, watch); }

}  // namespace sample
