// A battle on a town, as the player's game tells of it.
#pragma once

#include <memory>
#include <optional>
#include <span>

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

struct Fighter {
    uint16_t kind;
    uint8_t level;
};
using Fighters = std::map<uint32_t, Fighter>;  // by their ids

struct Raid {
    int64_t enemy = 0;            // whose town it is; 0: nobody's
    uint32_t seed = 7;
    double since = 0;  // when he set out, by now(); 0: he is at home
    bool begun = false, lampFell = false;
    bool bossTold = false;
    std::optional<bool> counts;  // since his game has told something of it
    bool attemptSpent = false;
    int percent = 0;  // destroyed
    int32_t money = 0, crystal = 0;
    std::map<int32_t, int> missing;               // from the owner's purse and mills, by the kind of money
    uint32_t video = 0;                           // that another player will see
    std::map<int32_t, int> theirs, ours, spells;  // lost and used: how many, or for heroes their level
    std::vector<uint8_t> sent;                    // heroes
    // Who is there: houses and heroes.
    std::vector<Building> houses;
    Fighters fighters;
    int32_t dungeon = -1;  // on the Fog Road
    bool practice = false;
    bool picked = false;  // by the server, not by the player
    bool league = false;
    bool fallenRecover = true;  // who falls there goes to bed
    // Between clubs: who has fallen counts only if the attack succeeds. Yard and kind, or -1 and the hero.
    bool ofClubs = false;
    struct Fallen {
        int32_t yard, id;
    };
    std::vector<Fallen> fallen;
    std::map<int32_t, int> buffs;  // the club's, for this battle
    std::vector<uint8_t> mayCome;  // heroes
    std::shared_ptr<ServerBattle> again;  // where the servers see by themselves what happens
    std::map<int32_t, bool> foes;      // who has to fall yet where that decides, and whether he can
    auto fields() {
        return std::tie(enemy, seed, begun, lampFell, percent, money, crystal, missing, video, theirs, ours,
                        spells, sent, houses, fighters, dungeon, practice, league, ofClubs, fallen);
    }

    bool isWon() const { return percent >= PercentForStar[0]; }
    bool robs() const { return !practice && !ofClubs; }
    // Half a minute to look round, and then for as long as he may fight, with the way there.
    bool lasts() const { return now() < since + ms(30 + 180 + 30); }
    int32_t lessons() const { return percent * 20; }  // that it has for heroes
};

struct Grudges {
    std::vector<int64_t> against;  // whom the player has robbed since they last came
    int64_t lastMinute = 0;        // that he was seen
    auto fields() { return std::tie(against, lastMinute); }
};

struct Fight {
    int percent = 0;  // destroyed
    bool lampFell = false;
    std::map<int32_t, int32_t> robbed;                 // by building
    std::vector<std::pair<int32_t, uint16_t>> fallen;  // the defender's soldiers, with their yards
    std::vector<uint16_t> fallenHeroes;                // likewise
    std::string units;                                 // whom both sides have lost, as reports write it
    std::string video;
};
// The attacker's whole army against the defender's town, played by the game's own rules from this seed.
Fight fight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot = 1'000);  // of 10 000

std::optional<Money> lootKindIn(const Building& house);  // what can be robbed there
// Takes as much as there is in that building, and says of what and how much.
std::pair<Money, int32_t> robHouse(Account& owner, const Building& house, int32_t amount);
// A soldier of that yard has fallen. Where nobody knows whence he came, the fullest has lost him.
void loseSoldier(Account& me, int32_t yard, uint16_t soldier);

// "id,count#id,count"; for heroes their level.
std::string listOf(const std::map<int32_t, int>& units);
// As both of them read it.
std::string lossesIn(const Raid& raid);

// Nobody is robbed while he is at home or protected, or before he has moved in.
bool isSafe(Account& town);
// The town as raiders find it: of what others have taken there today nothing is promised once more.
std::vector<Building> townForRaiders(Account& owner);
// How much of 10 000 a raider can take there. Small neighbours have poor locks: otherwise no beginner would set out.
int32_t lootShareIn(Account& town);

// From setting out until the end is told, in every mode that has one. Nobody can have done more than that time allows,
// nor fought more battles than there is time for: what his game tells of further ones isn't heard.
bool isFighting(Account& me);
void startNextRound(Account& me);  // another round, for which nobody sets out anew

// What happens in a battle, by the word of his game or by the servers' own eyes.
void loseOwn(Account& me, const MSG_REQUEST_BATTLELOSING& m);
void loseTheirs(Account& me, const MSG_REQUEST_DEFENDERBATTLELOSING& m);
void rob(Account& me, int32_t house, int32_t amount);

// What there still is to take where he fights.
std::vector<Goods> leftToRob(Account& me);

// --- What a mode installs for its battles

// What it remembers of one that runs: it is over when the player sets out to another one, though its end was never
// told.
void whenSettingOut(void (*forget)(Account& me));
// That the fight has begun: from here on it counts, however it ends.
void whenBegun(void (*count)(Account& me));
void whenHeroFalls(void (*hear)(Account& me, uint8_t hero));
// How its own end, of which there is no raid's report. Asked in turn when a battle ends; true: it was this one.
struct BattleEnd {
    uint32_t milliseconds;  // since the attackers have come; 0: the town has fallen, or nobody has fought
    bool gaveUp;
};
void onBattleEnd(bool (*finish)(Account& me, const BattleEnd& how));
// The same for one whose end nobody has told, where something is left to settle.
void onBreakOff(bool (*settle)(Account& me));
// What it adds to that report, and pays, where its battles are raids.
void inRaidReport(void (*add)(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m));

// --- A battle with bosses

// Whether his game tells of this fight with a boss for the first time.
bool takeBossReport(Account& me);
// How the fight with bosses stands that the servers have seen. Null when his game has told of its end before.
const ServerBattle* takeBossFight(Account& me);

// --- Setting out

// The battle's seed, and what the reports about it will name. His game tells either what happens there, or what he does.
void setOutTo(Account& me, std::vector<Building> houses = {}, Fighters fighters = {}, bool isSeen = false);
void setOutTo(Account& me, const DungeonTown& town, bool isSeen = false);
// Where his heroes fight by themselves: nobody can foresee the seed, and choose them by it.
void setOutToWatch(Account& me);

// The same against somebody's town, which is sent afterwards; with it the fight begins.
void setOutTo(Account& me, Account& enemy);
void attackTown(Account& me, Account& enemy, E_Game_State mode);
void attackTown(Account& me, const DungeonTown& town, E_Game_State mode);
// The same where bosses wait. Nobody has to rest from it.
void attackLair(Account& me, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells);
// His own town is attacked, and he looks on.
void defendTown(Account& me, const OwnTown& town, E_Game_State mode);
void showTown(Account& me, Account& owner);
// The search leads there again when he has seen all others.
void markSeen(Account& me, int64_t owner);

std::vector<uint8_t> porchHeroes(Account& me);  // the heroes there

// Whom the player may send into the battle: those on his porches, or, where he may choose, whom he has named. Not
// everybody may go everywhere.
void sendPorchHeroes(Account& me);
struct Invited {
    bool oneOfAFamily = true;  // else the battle itself asks, whenever one lands
    uint16_t race = 0;         // 0: all
    size_t atMost = SIZE_MAX;
};
void sendChosenHeroes(Account& me, Invited who = {});

// What a raider can win there. A player's own ribbons stay with him.
int32_t ribbonsIn(Account& town);

// Another player learns who was in his town, at once if he is there.
void reportRaid(Account& owner, Account& raider, const Raid& raid);

}  // namespace sample
