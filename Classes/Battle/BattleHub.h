// Where battles meet the screens and models of their modes. Each installs itself here from its own front
// door; battles know none of them, and run without them.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"

class Hero;
struct MSG_RESP_FINISHBATTLE;

// Of a battle screen.
enum E_BattleStatus : uint8_t {
    BattleClosed = 0,
    BattlePrepares = 1,  // the player looks around
    BattleRuns = 2,
    BattleFinishes = 3,
    BattleEnded = 4,
};

// A screen that shows a battle on a base. All that are open hear everything.
class BattleScreen {
public:
    virtual ~BattleScreen() = default;
    // Closed while it isn't shown. That of the mode that is played answers whether its battle runs.
    virtual E_BattleStatus GetStatus() const = 0;
    virtual void SetDamageStar(uint8_t /*percent*/, uint8_t /*stars*/) {}
    virtual void MonsterSoldierDead(uint16_t /*id*/) {}
    virtual void MonsterHeroDead(uint16_t /*id*/) {}
    virtual void RequestFinishBattle() {}
    virtual void CheckFinishAttack() {}
    // The player has tapped the map. True when somebody lands there; the place may be moved.
    virtual bool Deploy(battle::Point& /*at*/) { return false; }
    // Somebody lands, or a spell falls, as a recorded operation has it.
    virtual void SendSoldierByFps(uint8_t /*kind*/, uint16_t /*id*/, battle::Point /*at*/) {}
    // What the defender has changes: an E_UpdatePlayerType.
    virtual void UpdatePlayerStorage(int /*type*/) {}
    // The attack is about to end: last reports.
    virtual void FinishingAttack() {}
    // The server has said how it ended: the screen gives way to its report.
    virtual void BattleResult(const MSG_RESP_FINISHBATTLE& /*result*/) {}
    virtual void HeroDead(uint32_t /*hero*/) {}     // of the player's own
    virtual void BattleBegin(int /*attackers*/) {}  // whom the server has sent are there
    // The legion of the world boss: which wave has come, and how long until the next one or the end.
    virtual void ShowLegionWave(uint16_t /*battle*/) {}
    virtual void SetMonsterTime(int /*frames*/) {}
    virtual void BattleReplayBegin() {}  // in a video, the attacker comes
};

// Monsters that come in one frame of a defence.
struct DefenceWave {
    struct Soldiers {
        uint16_t id = 0;
        uint8_t level = 0;
        uint16_t count = 0;
    };
    struct Heroes {
        uint16_t firstId = 0, staticId = 0, talentId = 0;
        uint8_t level = 0, skillLevel = 0;
        uint16_t count = 0;
    };
    uint16_t frame = 0;
    std::vector<Soldiers> soldiers;
    std::vector<Heroes> heroes;
    // Of the legion: that many altogether, and what the screen calls it.
    uint16_t heroCount = 0;
    uint16_t battle = 0;
};
// The one of that frame, new where there is none. They stand in the order in which they come, whatever was
// said first: the battle waits for the next one only.
DefenceWave& waveAt(std::vector<DefenceWave>& waves, uint16_t frame);

// What a mode changes on a hero whom the player deploys.
struct HeroBoost {
    int percent = -1;             // of his HP and attack; below 0: as they are
    int repress[2] = {100, 100};  // of what he does more and takes less, against other folks
};

// One of the defenders who has a bar of his own on the screen.
struct BattleBoss {
    int32_t id = 0;     // as a hero of the battle
    uint16_t kind = 0;  // of the heroes' table

    const CBaseSoldier* unit() const;  // null once he is gone
};

// Spells that a mode gives in place of the player's own, each once in a battle.
struct BattleSpells {
    std::function<std::map<uint16_t, int>()> levels;
    std::function<void(uint16_t spell)> used;
};

// What the league puts in the place of loot.
struct LeaguePrize {
    int honor = 0, points = 0;
    int searches = 0;  // for another opponent, that the day still holds
};

struct BattleHub {
    static BattleHub& get();

    std::vector<BattleScreen*> screens;
    std::function<int()> arenaState;  // of the arena's screen: it fights in 3 and 4

    // Who ends an attack in a state; everywhere else it is the player.
    std::map<E_Game_State, std::function<void()>> finishAttack;
    // What a mode tells the server at the end beside the time: how much a boss has lost.
    std::map<E_Game_State, std::function<void()>> reports;
    std::map<E_Game_State, std::function<const std::vector<DefenceWave>&()>> waves;
    std::map<E_Game_State, std::function<HeroBoost(const Hero&)>> boost;
    std::map<E_Game_State, BattleSpells> spells;
    // Where the player's heroes have other numbers than at home: his own one; 0: somebody else's.
    std::map<E_Game_State, std::function<int32_t(int32_t hero)>> ownHero;
    // Whose health the screen shows on its own, five at most.
    std::vector<BattleBoss> bosses;
    // Of the player's guild, by their rows; they work from the start of a battle.
    std::function<std::vector<int32_t>()> buffs;
    std::function<void(int32_t buff)> buffUsed;
    // Where only fresh heroes may go. 0: he may; 1: enough have gone; more: one of his family has.
    std::function<int(uint32_t hero)> heroCheck;
    std::function<LeaguePrize()> leaguePrize;
    std::function<void()> nextLeagueBattle;
    std::function<void(bool won)> flameBattleEnd;
    std::function<void(int64_t damage)> legionDamage;

    // --- Videos
    int64_t reportId = 0;       // the server's name for this battle; 0: nobody will ask for it
    bool recordsVideos = true;  // the player's choice
    int map = 7;                // that the base stands on

    E_BattleStatus battleStatus() const;
    bool arenaFights() const;
    const BattleSpells* givenSpells() const;  // null where the player casts his own
};
