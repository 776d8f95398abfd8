// Battles for forts: simulates them, sends them to players who watch, and starts the next ones.
#include <algorithm>
#include <map>
#include <tuple>
#include <utility>
#include <vector>

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/TerritoryWar.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

// Players can open a battle for this time after its start, even if the battle is shorter.
constexpr double TimeToCome = ms(40);
constexpr double Arrival = ms(4);  // how long heroes take their places at the start of a video

// The latest battle for each fort. Its result is computed at its start, since players watch it like a video.
struct Foreseen {
    struct Watcher {
        int64_t userId = 0;
        double until = 0;  // when the player will have seen the end
    };
    struct Fight {
        double began = 0, ends = 0;      // `ends`: later if players still watch
        double takes = 0;                // how long it takes to watch it, in ms
        bool won = false, seen = false;  // `won`: by the attacker; `seen`: a player was sent its result early
        std::vector<Watcher> watchers;
        FortBattle battle;  // the fighters as they were at its start: whoever watches sees the same result
        auto fields() { return std::tie(began, ends, takes, won, seen, watchers, battle); }
    };
    std::map<int32_t, Fight> fights;
    auto fields() { return std::tie(fights); }
};

// --- Fights

void beginFight(World& world, int32_t id, int32_t club, LineupId attacks) {
    Fort& fort = war(world).forts[id];
    const std::vector<LineupId> defenders = lineupsAt(world, id, fort.holder);
    fort.began = now();
    fort.attacker = club;
    ++fort.fights;
    fort.attacks = attacks;
    fort.defends = defenders.empty() ? LineupId() : defenders.front();
}

// Starts the next battle for a fort, unless one is running. The line-ups of other guilds at the fort fight
// one after the other.
void beginNextFight(World& world, int32_t id) {
    for (int32_t club : war(world).clubs) {
        const Fort& fort = war(world).forts[id];
        if (fort.began > 0 || fort.holder == club) continue;
        const std::vector<LineupId> attackers = lineupsAt(world, id, club);
        if (!attackers.empty()) beginFight(world, id, club, attackers.front());
    }
}

// Removes a player's defeated line-up. Its heroes stay dead until the next round.
void removeLineup(World& world, LineupId beaten) {
    if (!beaten.userId || isSimulated(beaten.userId)) return;
    Account& player = *world.find(beaten.userId);
    for (const PlacedHero& fighter : fightersOf(player, beaten.lineup))
        fallenOf(player).push_back(fighter.hero->id);
    armyOf(player).lineups[beaten.lineup] = {.index = beaten.lineup};
}

// Sends the result of a battle to the owner of a line-up that has fought in it.
void sendResult(World& world, LineupId fighter, bool won) {
    using Result = MSG_RESP_TERRITORY_SELFARMYSTATUS;
    Account* player = isSimulated(fighter.userId) ? nullptr : world.find(fighter.userId);
    if (!player || !fightsFor(*player)) return;
    sendLineup(*player, fighter.lineup);
    player->send(Result{.lineup = fighter.lineup, .won = won, .left = won ? uint8_t(0) : Result::AllFell});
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
    const UnseenFight unseen{.mode = StateTerritoryWatch,
                             .seed = battle.video.seed,
                             .seconds = tables().GetTerritoryConfig()->MaxBattleTime,
                             .attackers = side(CampAttacker),
                             .defenders = side(CampDefender)};
    const UnseenFight::End end = unseen.play();
    const double takes = Arrival + ms(end.seconds);
    fight = {.began = fort.began,
             .ends = fort.began + std::max(TimeToCome, takes),
             .takes = takes,
             .won = end.winner > 0,
             .battle = battle};
    return fight;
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
    beginNextFight(world, id);
    // If a battle between other guilds follows at once, the result of this one is sent first, for players who
    // have watched it.
    const bool areSameGuilds = fort.holder == fought.holder && fort.attacker == fought.attacker;
    if (fort.began > 0 && !areSameGuilds) sendFort(world, id, decided);
    sendFort(world, id, fort);
    sendResult(world, fought.defends, !won);
    sendResult(world, fought.attacks, won);
}

// Sends the fort's holder to players who have watched the battle to its end, even if others still watch it.
// If the loser's guild has another line-up there, the next battle begins instead, once all who watch have
// seen the end.
void sendResultToWatchers(World& world, int32_t id, Fort& fort) {
    Foreseen::Fight& fight = simulateFight(world, id, fort);
    const auto hasSeen = [](const Foreseen::Watcher& watcher) { return watcher.until <= now(); };
    if (std::ranges::none_of(fight.watchers, hasSeen)) return;
    const LineupId beaten = fight.won ? fort.defends : fort.attacks;
    const int32_t loser = fight.won ? fort.holder : fort.attacker;
    const auto fightsNext = [=](const LineupId& lineup) { return lineup != beaten; };
    if (std::ranges::any_of(lineupsAt(world, id, loser), fightsNext)) {
        if (std::ranges::all_of(fight.watchers, hasSeen)) endFight(world, id, fort);
        return;
    }
    MSG_RESP_TERRITORY_UPDATE_FORT m{};
    m.fort = {.fort = uint8_t(id), .holder = uint32_t(fight.won ? fort.attacker : fort.holder)};
    for (const Foreseen::Watcher& watcher : fight.watchers)
        if (hasSeen(watcher))
            if (Account* player = world.find(watcher.userId)) player->send(m);
    std::erase_if(fight.watchers, hasSeen);
    fight.seen = true;
}

// Sends a player the video of the battle for a fort, unless he already has it.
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
        const double seesEnd = now() + fight.takes;
        std::erase_if(fight.watchers, [&](const auto& watcher) { return watcher.userId == me.userId; });
        fight.watchers.push_back({.userId = me.userId, .until = seesEnd});
        // Gives this player time to see the end, unless he has begun to watch too late.
        fight.ends = std::max(fight.ends, std::min(seesEnd, fight.began + TimeToCome + fight.takes));
    }
    me.send(m);
}

// --- Guilds without players

// Whether a guild holds a fort beside this one.
bool isBeside(const War& war, int32_t club, int32_t fort) {
    return std::ranges::any_of(war.forts, [=](const auto& other) {
        return other.second.holder == club && areLinked(other.first, fort);
    });
}

// Gives a guild the first free fort beside its own.
void takeFreeFort(World& world, const Club& club) {
    War& current = war(world);
    for (auto& [id, fort] : current.forts) {
        if (fort.holder || fort.began > 0 || isCamp(id) || !isBeside(current, club.id, id)) continue;
        giveFort(world, id, fort, club.id);
        return sendFort(world, id, fort);
    }
}

// Lets one of `attackers` attack a fort that is beside its own and held by a guild with players. `turn`
// decides which member fights.
void attackPlayers(World& world, const std::vector<const Club*>& attackers, size_t turn) {
    War& current = war(world);
    for (auto& [id, fort] : current.forts) {
        const bool isPlayers = fort.holder && !std::ranges::count(attackers, fort.holder, &Club::id);
        if (!isPlayers || fort.began > 0 || isCamp(id)) continue;
        const auto attacker = std::ranges::find_if(
            attackers, [&, id = id](const Club* club) { return isBeside(current, club->id, id); });
        if (attacker == attackers.end()) continue;
        const std::vector<ClubMember>& members = (*attacker)->members;
        beginFight(world, id, (*attacker)->id, {.userId = members[turn % members.size()].userId});
        return sendFort(world, id, fort);
    }
}

}  // namespace

void march(World& world) {
    for (Account* player : world.players()) {
        Army& army = armyOf(*player);
        for (TerritoryLineup& lineup : army.lineups) {
            if (!lineup.moveTime || now() < army.arrives[lineup.index]) continue;
            lineup.fort = std::exchange(lineup.target, uint8_t(0));
            lineup.moveTime = 0;
            beginNextFight(world, lineup.fort);
            sendFort(world, lineup.fort, fortAt(world, lineup.fort));
            sendLineup(*player, lineup.index);
        }
    }
    for (auto& [id, fort] : war(world).forts) {
        if (isOver(world, id, fort)) endFight(world, id, fort);
        if (fort.began > 0) sendResultToWatchers(world, id, fort);
    }
}

void endSeenFight(World& world, int32_t id) {
    const Fort& fort = fortAt(world, id);
    if (fort.began > 0 && simulateFight(world, id, fort).seen) endFight(world, id, war(world).forts[id]);
}

// About every 90 seconds, one of the guilds without players takes a free fort; they take turns. Every third
// time, one of them attacks players instead.
void expand(World& world) {
    constexpr double every = ms(90);
    constexpr size_t attackEvery = 3;
    War& current = war(world);
    if (now() < current.nextMove) return;
    current.nextMove = now() + every;
    std::vector<const Club*> movers = fighters(world);
    std::erase_if(movers, [](const Club* club) { return hasPlayers(*club); });
    if (movers.empty()) return;
    const auto turn = size_t(current.nextMove / every), attacks = turn / attackEvery;
    if (turn % attackEvery == 0)
        attackPlayers(world, movers, turn);
    else
        takeFreeFort(world, *movers[(turn - attacks) % movers.size()]);
}

void InstallTerritoryFights() { on(3124, watch); }

}  // namespace sample
