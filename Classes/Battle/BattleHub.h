// Connects battles with the screens and models of their modes, which install themselves here. Battles run
// without them, too.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/scene/map/SceneMap.h"

class Hero;
struct MSG_RESP_FINISHBATTLE;

// The status of a battle screen.
enum E_BattleStatus : uint8_t {
    BattleClosed = 0,
    BattlePrepares = 1,  // the player looks around
    BattleRuns = 2,
    BattleFinishes = 3,  // the end was requested
    BattleEnded = 4,     // the screen no longer waits for a result
};

// A screen that shows a battle on a base. Screens also get calls while they are closed.
class BattleScreen {
public:
    virtual ~BattleScreen() = default;
    // Returns the status of the screen's battle, or `BattleClosed` while the screen isn't shown.
    virtual E_BattleStatus GetStatus() const = 0;
    // A building has fallen: how much of the base is destroyed in percent, and the stars so far, up to 3.
    virtual void SetDamageStar(uint8_t /*percent*/, uint8_t /*stars*/) {}
    // In defences: a monster has died. `id`: for a soldier his kind, for a hero his number in the battle.
    virtual void MonsterSoldierDead(uint16_t /*id*/) {}
    virtual void MonsterHeroDead(uint16_t /*id*/) {}
    virtual void RequestFinishBattle() {}  // a battle that the player only watches is over
    virtual void CheckFinishAttack() {}    // in defences: the attack may be over
    // The player has tapped the map. True if a unit lands there at once.
    virtual bool Deploy(battle::Point& /*at*/) { return false; }
    // Repeats a recorded operation: a unit lands, or a spell is cast. `kind`: a `ClientOperation::Kind`.
    // `id`: the soldier's kind, the hero's id, or the spell's skill.
    virtual void SendSoldierByFps(uint8_t /*kind*/, uint16_t /*id*/, battle::Point /*at*/) {}
    // A value of the defender has changed: an E_UpdatePlayerType.
    virtual void UpdatePlayerStorage(int /*type*/) {}
    // The attack ends: the last chance to report.
    virtual void FinishingAttack() {}
    // The server has sent the result.
    virtual void BattleResult(const MSG_RESP_FINISHBATTLE& /*result*/) {}
    virtual void HeroDead(uint32_t /*hero*/) {}     // a hero on the player's side has died
    virtual void BattleBegin(int /*attackers*/) {}  // the server's attackers have come
    // `ShowLegionWave`: a wave of the world boss's legion has come. `SetMonsterTime`: the frames until the
    // next wave or the end.
    virtual void ShowLegionWave(uint16_t /*wave*/) {}
    virtual void SetMonsterTime(int /*frames*/) {}
    // In a replay: an attacker has entered within the first 30 seconds, so the attack has begun.
    virtual void BattleReplayBegin() {}
};

// Monsters that come in one frame of a defence.
struct DefenceWave {
    struct Soldiers {
        uint16_t id = 0;  // kind of soldier
        uint8_t level = 0;
        uint16_t count = 0;
    };
    struct Heroes {
        // The heroes' ids in the battle count from `firstId`, but the world boss's legion counts from 1.
        uint16_t firstId = 0, kind = 0, talent = 0;
        uint8_t level = 0, skillLevel = 0;
        uint16_t count = 0;
    };
    uint16_t frame = 0;  // the frame of the battle in which these monsters enter
    std::vector<Soldiers> soldiers;
    std::vector<Heroes> heroes;
    // Only for the world boss's legion. `heroCount`: heroes of all kinds together. `number`: the wave's
    // number on the screen.
    uint16_t heroCount = 0;
    uint16_t number = 0;
};

// What a mode changes on a hero whom the player deploys.
struct HeroBoost {
    int percent = -1;  // percent of his usual HP and attack; 0 or less: unchanged
    // Percent of the hero's usual `raceBonus` and `raceResist`.
    int raceBonusPercent = 100, raceResistPercent = 100;
};

// A defender with a health bar of his own on the screen.
struct BattleBoss {
    int32_t id = 0;     // his id in the battle
    uint16_t kind = 0;  // his row in the hero table

    const CBaseSoldier* unit() const;  // null once he is gone
};

// Spells that a mode gives in place of the player's own, each once in a battle.
struct BattleSpells {
    std::function<std::map<uint16_t, int>()> levels;  // their levels, by spell
    std::function<void(uint16_t spell)> used;
};

// What a mode changes in its battles. Its install function sets the members that it needs:
//
//     BattleHub::get().modes[StateGuildDefend].waves = …;
struct BattleMode {
    std::function<void()> finishAttack;  // ends an attack; empty: `Player::FinishAttack` does
    // Sends what the server needs at the end beside the time, such as the damage to a boss.
    std::function<void()> report;
    std::function<const std::vector<DefenceWave>&()> waves;  // sorted by frame
    std::function<HeroBoost(const Hero&)> boost;
    BattleSpells spells;
    // For modes that number heroes anew: a hero's id at home; 0 for another player's hero.
    std::function<int32_t(int32_t hero)> homeIdOf;
};

// Why the player can't send a hero now. Both reasons may apply.
enum HeroRefusal { MayGo = 0, EnoughHaveGone = 1, FamilyHasGone = 2 };

// What the league gives in place of loot.
struct LeaguePrize {
    int honor = 0, points = 0;
    int searches = 0;  // how often the player can search again today
};

struct BattleHub {
    static BattleHub& get();

    std::vector<BattleScreen*> screens;
    std::map<E_Game_State, BattleMode> modes;
    const BattleMode& mode(int state) const;  // all members are empty for a mode that changes nothing

    // Defenders with a health bar of their own on the screen, which shows the first five.
    std::vector<BattleBoss> bosses;

    // --- Set by the guild: the ids (`T_BuffInfo`) of its buffs, which work from the start of a battle
    std::function<std::vector<int32_t>()> buffs;
    std::function<void(int32_t buff)> buffUsed;

    // --- Set by the league. `heroCheck` returns `HeroRefusal` bits, and the world boss uses it, too.
    std::function<int(uint32_t hero)> heroCheck;
    std::function<LeaguePrize()> leaguePrize;
    std::function<void()> nextLeagueBattle;  // searches for another opponent of the current stage

    // --- Set by other modes
    // Whether the arena's screen shows a battle that the player fights, or its result.
    std::function<bool()> arenaFights = [] { return false; };
    std::function<void(bool won)> flameBattleEnd;
    std::function<void(int64_t damage)> legionDamage;  // sends the damage to the world boss's legion

    // --- Videos
    int64_t reportId = 0;       // id of the battle's video; 0: none
    bool recordsVideos = true;  // the server's choice
    int map = Maps::HomeHill;   // the map under the base

    E_BattleStatus battleStatus() const;
    const BattleSpells* givenSpells() const;  // null if the player casts spells of his own
};
