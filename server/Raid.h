// Battles on towns: how they start, what is lost and robbed in them, and how they end. Modes install their
// own rules here. Functions are defined in the file that the line above them names.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/SharedRules.h"
#include "server/Clock.h"
#include "server/Town.h"

struct MSG_REQUEST_BATTLELOSING;
struct MSG_REQUEST_DEFENDERBATTLELOSING;
struct MSG_RESP_FINISHBATTLE;

namespace sample {

struct DungeonTown;
struct Lair;
struct OwnTown;
class ServerBattle;

// What a battle costs and pays. Modes pass it to `startBattle`.
struct RaidKind {
    int32_t dungeon = -1;       // id of the dungeon on the Fog Road; -1: none
    bool practice = false;      // no losses at home, and it pays only what the mode itself adds
    bool league = false;        // practice that pays, with heroes who haven't died in the league today
    bool ofClubs = false;       // between guilds: the attacker's losses count only if the attack succeeds
    bool picked = false;        // the server has chosen the opponent, not the player: a victory earns ribbons
    bool fallenRecover = true;  // false: all heroes can fight, and needn't recover afterwards
    // Whether the server simulates it, from the operations that the game sends. If false, the game reports
    // what happens.
    bool simulated = true;
};

// A hero of the defender.
struct Fighter {
    uint16_t kind;
    uint8_t level;
};
using Fighters = std::map<uint32_t, Fighter>;  // heroes by their id

// The player's current battle; after its end, his last one.
struct Raid : RaidKind {
    int64_t enemy = 0;   // owner of the town; 0: none
    uint32_t seed = 7;   // seed of the battle's random numbers; the next battle has the next number
    double since = 0;    // when the latest round began, by now(); 0: no battle runs
    bool begun = false;  // whether the attack has begun; before it, the player only looks around
    bool lampFell = false;
    bool bossTold = false;              // whether the game has reported the end of a fight with a boss
    std::optional<bool> isWithinLimit;  // false: too many battles; set at the first report
    bool attemptSpent = false;          // whether the battle has cost an attempt on the Fog Road
    int percent = 0;                    // destroyed
    int32_t money = 0, crystal = 0;     // coins and dew that the player has robbed, with his bonuses
    std::map<int32_t, int> missing;     // robbed from the owner, by currency
    uint32_t video = 0;                 // id of the video for another player; 0: none
    // Losses of both sides, and the spells used, by kind. The value is the number of soldiers, a hero's
    // level, or 1 for a spell.
    std::map<int32_t, int> theirs, ours, spells;
    std::vector<uint8_t> sent;  // ids of the heroes that have landed
    // The buildings and heroes of the defender.
    std::vector<Building> houses;
    Fighters fighters;
    // In a battle between guilds: the attacker's losses.
    struct Fallen {
        static constexpr int32_t OfHeroes = -1;
        int32_t yard;  // the soldier's barracks, or `OfHeroes`
        int32_t id;    // the soldier's kind, or the hero's id
    };
    std::vector<Fallen> fallen;
    std::map<int32_t, int> buffs;              // the guild's buffs for this battle, by id; the value is 1
    std::vector<uint8_t> allowedHeroes;        // ids of the heroes that the player may send
    std::shared_ptr<ServerBattle> simulation;  // the server's simulation; null: the game reports what happens
    // In some modes: the enemies who have to die for a victory, by id. If the value is false, the enemy
    // survives in the server's simulation, and a report of his death is ignored.
    std::map<int32_t, bool> foes;
    // These values are saved. A battle can't go on after a restart of the servers, but it can be ended with
    // them.
    auto fields() {
        return std::tie(enemy, seed, begun, lampFell, percent, money, crystal, missing, video, theirs, ours,
                        spells, sent, houses, fighters, dungeon, practice, league, ofClubs, fallen);
    }

    // The defender's building with this id; null if there is none.
    Building* house(int32_t id) {
        const auto found = std::ranges::find(houses, id, &Building::id);
        return found == houses.end() ? nullptr : &*found;
    }
    bool isWon() const { return percent >= PercentForStar[0]; }
    bool robs() const { return !practice && !ofClubs; }
    // Whether the raid can still run. Loading may take half a minute, too.
    bool lasts() const { return now() < since + ms(LookAroundSeconds + RaidSeconds + 30); }
    int32_t lessons() const { return percent * 20; }  // experience for the heroes
};
extern template Raid& Account::get();

// --- The course of a battle (Raid.cpp)

// Whether the player is in a battle, from `startBattle` until its end is reported. If the server doesn't
// simulate the battle, the first call counts it. If the player has started more battles than time allows, the
// function returns false until this battle ends, and its reports are ignored.
bool isFighting(Account& me);
void startNextRound(Account& me);  // restarts the time limit for another round of the same battle

// Handle what happens in a battle: the game reports it, or the server's simulation.
void handleOwnLoss(Account& me, const MSG_REQUEST_BATTLELOSING& m);
void handleEnemyLoss(Account& me, const MSG_REQUEST_DEFENDERBATTLELOSING& m);

// Removes a dead soldier from his barracks; if `yard` is unknown, from the barracks with most soldiers of his
// kind.
void loseSoldier(Account& me, int32_t yard, uint16_t soldier);

// Returns the units as "id,count#id,count". For heroes, their level takes the place of the count.
std::string listOf(const std::map<int32_t, int>& units);
// The losses of both sides, the spells and the buffs, in the format of reports.
std::string lossesIn(const Raid& raid);

// For battles against bosses, when the game reports what the player has done. `takeBossReport` returns true
// at the first report of a battle, unless the player has started too many battles. `takeBossFight` returns
// the simulated battle at the first report; null at later ones, and if the battle isn't simulated.
bool takeBossReport(Account& me);
const ServerBattle* takeBossFight(Account& me);

// --- Functions that modes install for their battles (Raid.cpp)

// `forget` deletes what the mode has stored about a battle. Called when the player sets out to another one,
// since the end of the last may never have been reported.
void beforeNextBattle(void (*forget)(Account& me));
// Called when the fighting begins: from then on the battle counts, however it ends.
void whenBattleBegins(void (*count)(Account& me));
void whenHeroDies(void (*handler)(Account& me, uint8_t hero));  // called for the player's own heroes
// For modes with reports of their own. When a battle ends, all these functions are called until one returns
// true: it was a battle of its mode.
struct BattleEnd {
    uint32_t milliseconds;  // length of the last round; 0: the simulation has ended, or there is none
    bool gaveUp;
};
void onBattleEnd(bool (*finish)(Account& me, const BattleEnd& how));
// `settle` ends a battle whose end was never reported. It returns true for battles of its mode.
void onBreakOff(bool (*settle)(Account& me));
// For modes whose battles are raids: adds to the report, and pays their own rewards.
void inRaidReport(void (*add)(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m));

// --- Starting battles (RaidStart.cpp; the first function: Raid.cpp)

// Starts a battle: sends its seed, and stores the buildings and heroes that later reports name.
void startBattle(Account& me, RaidKind kind, std::vector<Building> houses = {}, Fighters fighters = {});
void startBattle(Account& me, const DungeonTown& town, RaidKind kind);
// For battles in which the player's heroes fight by themselves. The seed is random, so that players can't
// choose heroes to fit it.
void startWatchedBattle(Account& me);

// Starts a battle against another player's town. `attackTown` then sends the town, and begins the simulation.
void startBattle(Account& me, Account& enemy, RaidKind kind);
void attackTown(Account& me, Account& enemy, E_Game_State mode);
// Only begins the simulation: the mode itself sends the town.
void attackTown(Account& me, const DungeonTown& town, E_Game_State mode);
// Begins the simulation of a battle against bosses, after `startBattle`.
void attackLair(Account& me, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells);
// Starts a battle in which the player's own town is attacked. He only watches it.
void defendTown(Account& me, const OwnTown& town, E_Game_State mode, RaidKind kind);

std::vector<uint8_t> porchHeroes(Account& me);  // ids of the heroes on porches

// Sends the list of heroes that the player may use in the battle: those on his porches, or those that he has
// chosen, as far as `who` allows them.
void sendPorchHeroes(Account& me);
struct Invited {
    bool oneOfAFamily = true;  // false: the battle checks it whenever a hero lands
    uint16_t race = 0;         // 0: all
    size_t atMost = SIZE_MAX;
};
void sendChosenHeroes(Account& me, Invited who = {});

// --- Loot (Loot.cpp)

constexpr uint16_t AllLoot = 10'000;          // the share that means all that is in a town
constexpr uint16_t UsualLoot = AllLoot / 10;  // the share that a raider can usually take

// Returns which share of this town's savings can be robbed; `AllLoot` means all. Weak simulated players lose
// more than usual, to encourage beginners.
int32_t lootShareIn(Account& town);
std::optional<Money> lootKindIn(const Building& house);  // the currency that can be robbed there, if any
// Whether a town can't be robbed: it is protected, or its player `isReachable` or hasn't begun yet.
bool isSafe(Account& town);
// The buildings as raiders see them: the less may still be robbed today, the less they contain.
std::vector<Building> townForRaiders(Account& owner);

// The player robs `amount` from a building of the town that he attacks.
void rob(Account& me, int32_t house, int32_t amount);
// Robs up to `amount` from a mill or press, or from the owner's money if the building is a cellar or cistern.
// How much can be robbed in a day is limited. Returns the currency, and how much was taken.
std::pair<Money, int32_t> robHouse(Account& owner, const Building& house, int32_t amount);
// Removes a soldier who has died at home while his owner was away, up to the daily limit.
void loseAtHome(Account& owner, int32_t yard, uint16_t soldier);

void tellCoinsAndDew(Account& me);          // sends the game how much the player has after a raid
int lootBonus(Account& me);                 // the bonus on what the player robs, in percent
std::vector<Goods> leftToRob(Account& me);  // what is left to rob in a dungeon

// --- Towns to raid (RaidSearch.cpp)

void showTown(Account& me, Account& owner);  // sends the owner's town to the player
// Marks a town as seen: the search finds it again only after all others.
void markSeen(Account& me, int64_t owner);
// The ribbons that a raider can win there. The defender doesn't lose them.
int32_t ribbonsIn(Account& town);

// --- Reports to defenders, and revenge (RaidBack.cpp)

// Sends the report of a raid to the defender, at once if he is online.
void reportRaid(Account& owner, Account& raider, const Raid& raid);

struct Grudges {
    std::vector<int64_t> against;  // simulated players whom the player has raided: they will raid him
    int64_t lastMinute = 0;        // the last minute in which he was online
    auto fields() { return std::tie(against, lastMinute); }
};

// --- Raids that no player watches (TownFight.cpp)

struct Fight {
    int percent = 0;  // destroyed
    bool lampFell = false;
    std::map<int32_t, int32_t> robbed;                 // amounts, by building
    std::vector<std::pair<int32_t, uint16_t>> fallen;  // the defender's soldiers, with their yards
    std::vector<uint16_t> fallenHeroes;                // the defender's heroes
    std::string units;                                 // losses of both sides, in the format of reports
    std::string video;
};
// Simulates an attack by the attacker's whole army. The result depends on `seed`; `loot` is the share that
// can be robbed, of `AllLoot`.
Fight fight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot = UsualLoot);

}  // namespace sample
