// Sets up a battle for the server's simulation. If a player's game shows the battle, map, seed, and the order
// in which units are added are the same there, so that both battles have the same course.
//
// Each battle needs one call of `defend`, which chooses the map and adds the defenders, and then one of
// `begin`, which starts it.
#pragma once

#include <span>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "server/Heroes.h"
#include "server/Town.h"

class GameInstanceManager;
struct TeamDefender;

namespace sample {

struct DungeonTown;

// A battle against bosses, who are on invisible platforms that can't be attacked.
struct Lair {
    struct Boss {
        HeroSpec hero;
        uint16_t x, y;
        uint8_t platform;  // level of the platform
        int32_t hp, maxHP;
        double attack = 0;  // factor for his attack; 0: unchanged
        double health = 0;  // factor for his HP if `hp` is 0; with both 0 he is left out
    };
    int map;
    std::vector<Boss> bosses;
    std::function<HeroBoost(const ::Hero&)> boost = {};  // changes the attacking heroes
    bool isGuarded = false;                              // the bosses have a guardian
};

// A hero in a battle of several players, who starts at the position in `hero`.
struct TeamHero {
    int64_t owner;
    HeroSpec hero;
};

// A player's own town, or one that he has laid out for a mode.
struct OwnTown {
    std::vector<Building> houses;
    std::map<uint16_t, std::vector<uint8_t>> towers;  // the heroes in each tower
    bool isHome = false;                              // soldiers and pets defend it, too
};

// Whether an attacker may land at this point: anywhere at the edge of the map; elsewhere not on or close to
// `houses`, except traps.
bool mayLand(battle::Point at, const SceneStage& stage, std::span<const Building> houses);

class TownField final : MonsterMaker {
public:
    TownField(BattleOwner& umpire, uint32_t seed);

    // Add the defenders: a town, bosses, several players, or a guild's hill.
    void defend(Account& owner);
    void defend(const DungeonTown& town);
    void defend(const Lair& lair);
    void defend(std::span<const TeamDefender> team, int map);  // each player with his guardian
    void defend(Account& owner, const OwnTown& town);
    void defend(const MSG_RESP_GUILD_DEFEND_BUILD& hill, const MSG_RESP_GUILD_DEFEND_HERO& guides);
    // The heroes that the player may send. Those in `well` also decide on his guardian.
    struct Attackers {
        Account& owner;
        std::vector<uint8_t> heroes, well;
    };
    // `defenderPower`: the defender's battle power. `loot`: the share that can be robbed, of `AllLoot`.
    void begin(E_Game_State state, const Attackers& attackers, int32_t defenderPower, uint16_t loot);
    // Starts a battle in which the player lands no heroes: `team` is on the map from the beginning, or a town
    // defends itself.
    void begin(E_Game_State state, std::span<const TeamHero> team = {});
    void begin(E_Game_State state, Account& defender);
    // Adds the attackers that are due at this frame, near a random point of the edge. `waves`: in the order
    // of their frames. Returns true after the last wave.
    bool addDueWave(const std::vector<DefenceWave>& waves, uint16_t frame);
    // Calls `add` with a `GameInstanceManager`, through which `add` adds attackers as the game does.
    void addAttackers(const std::function<void(GameInstanceManager&)>& add);
    // Lands one of the attacker's heroes or soldiers. The caller checks whether he has the soldier.
    void land(uint8_t hero, battle::Point at);
    void land(uint16_t soldier, uint8_t level, battle::Point at);

    int64_t legionDamage() const { return m_sides.legionDamage(); }

    AStarWalk walk;
    SceneBattleProcessor battle;

private:
    void setMap(int map);
    ::Hero* make(const HeroSpec& spec);  // null for an unknown kind; this object deletes the hero
    ::Hero* hero(const HeroSpec& spec, battle::Point) override { return make(spec); }
    // Returns the hero with this id, or null.
    using FindHero = std::function<const ::Hero*(uint32_t)>;
    void placeBuildings(Account& owner, const std::vector<Building>& houses, const FindHero& find);
    void placeCrews(const std::map<uint16_t, std::vector<uint8_t>>& towers, const FindHero& find);
    void placeSoldiers(Account& owner);

    SceneBattleInterface m_sides{battle, this};
    std::vector<OwnedHero> m_made;  // all heroes of the battle
    // The heroes who decide which guardian the defenders have.
    std::vector<const ::Hero*> m_defenders;
    std::map<uint8_t, const ::Hero*> m_attackers;     // by id: the heroes that the player may send
    std::function<HeroBoost(const ::Hero&)> m_boost;  // `Lair::boost`
};

}  // namespace sample
