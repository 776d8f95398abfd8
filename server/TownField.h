// The field of a fight for a town, as the servers have it: the same ground and seed, and all who live there come in the
// same order as in the game of whoever attacks. So both go on alike.
#pragma once

#include <span>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "server/Heroes.h"
#include "server/Town.h"

class GameInstanceManager;
struct TeamDefender;

namespace sample {

struct DungeonTown;

// Bosses wait on platforms that nobody sees or attacks.
struct Lair {
    struct Boss {
        HeroSpec hero;
        uint16_t x, y;
        uint8_t platform;  // its level
        int32_t hp, maxHP;
        double attack = 0;  // times his own; 0: as it is
        double health = 0;  // likewise, of one who comes as hale as he is: his HP are 0
    };
    int map;
    std::vector<Boss> bosses;
    std::function<HeroBoost(const ::Hero&)> boost = {};  // of those who come
    bool isGuarded = false;                              // a guardian is with the bosses
};

// Of several players who fight together: his place is where he stands from the beginning.
struct Comrade {
    int64_t owner;
    HeroSpec hero;
};

// A player's own town, as his phone lays it out to be defended.
struct OwnTown {
    std::vector<Building> houses;
    std::map<uint16_t, std::vector<uint8_t>> towers;  // and who is in them
    bool isHome = false;                              // soldiers and pets are there, too
};

// Whether a hero or soldier can come there: not among these houses, nor close to them, but everywhere at the edge.
bool mayLand(battle::Point at, const SceneStage& stage, std::span<const Building> houses);

class TownField final : MonsterMaker {
public:
    TownField(BattleOwner& umpire, uint32_t seed);

    // Who lives there: somebody's town, or one on the Fog Road.
    void defend(Account& owner);
    void defend(const DungeonTown& town);
    void defend(const Lair& lair);
    void defend(std::span<const TeamDefender> team, int map);  // with guardians of their own
    void defend(Account& owner, const OwnTown& town);
    void defend(const MSG_RESP_GUILD_DEFEND_BUILD& hill, const MSG_RESP_GUILD_DEFEND_HERO& guides);
    // He could send these heroes; a guardian comes along with those who are well.
    struct Attackers {
        Account& owner;
        std::vector<uint8_t> heroes, well;
    };
    void begin(E_Game_State state, const Attackers& attackers, int32_t defenderPower, uint16_t loot);
    // Heroes who are sent by nobody: a team's, or those who defend themselves.
    void begin(E_Game_State state, std::span<const Comrade> team = {});
    void begin(E_Game_State state, Account& defender);
    // Sends the wave of that frame, from somewhere at the edge. True once all of them have come.
    bool send(const std::vector<DefenceWave>& waves, uint16_t frame);
    // They come as the game hears of them.
    void come(const std::function<void(GameInstanceManager&)>& attackers);
    // One of his lands. Nobody is asked whether he has them.
    void land(uint8_t hero, battle::Point at);
    void land(uint16_t soldier, uint8_t level, battle::Point at);

    int64_t legionDamage() const { return m_sides.legionDamage(); }

    AStarWalk walk;
    SceneBattleProcessor battle;

private:
    void standOn(int map);
    ::Hero* made(const HeroSpec& spec);
    ::Hero* hero(const HeroSpec& spec, battle::Point) override { return made(spec); }
    // Whom they know by his number may be nobody any more.
    using FindHero = std::function<const ::Hero*(uint32_t)>;
    void settle(Account& owner, const std::vector<Building>& houses, const FindHero& find);
    void man(const std::map<uint16_t, std::vector<uint8_t>>& towers, const FindHero& find);
    void garrison(Account& owner);

    SceneBattleInterface m_sides{battle, this};
    std::vector<OwnedHero> m_made;
    std::vector<const ::Hero*> m_defenders;
    std::map<uint8_t, const ::Hero*> m_attackers;
    std::function<HeroBoost(const ::Hero&)> m_boost;
};

}  // namespace sample
