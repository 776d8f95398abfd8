// The numbers behind every blow: how hard it is, whether it hits, what the two sides' strength adds; and the
// changes that a mode makes to chosen units.
#pragma once

#include <array>
#include <bitset>
#include <map>
#include <span>

#include "Classes/Battle/kernel/HeroData.h"
#include "Classes/Battle/kernel/ParaManager.h"
#include "Classes/Battle/kernel/Units.h"

class AStarWalk;
class BattleTables;
struct T_HeroInfo;

// The attacker's lead over the defender. 64 bits, since servers may send any power.
struct srt_BattleFunction {
    int64_t heroLevels = 0, battlePower = 0, heroPower = 0;  // below 0: the defender leads
};

// A change to one attribute of those heroes or buildings of a side that have this id: it is set to `value`,
// or multiplied by `factor`.
struct QZ_Scene_Addtional {
    enum Attribute : uint8_t { Attack = 1, MaxHP = 2, HP = 3, MP = 4, OfBuildings = 10, Skill = 15 };
    enum IdKind : uint8_t { ObjectId = 0, StaticId = 1 };

    int64_t ownerId = 0;  // a change with an owner has no effect
    uint16_t id = 0;      // an object id or a kind: see `idKind`
    uint8_t camp = 0;
    // An `Attribute`. For buildings `OfBuildings` is added, except to `Skill`, which already contains it.
    uint8_t attribute = 0;
    uint8_t idKind = ObjectId;
    int32_t value = 0;  // the new value; below 1: use the factor
    double factor = 0;  // only used if `value` is below 1
};

class T_ObjectAddtional {
public:
    // False for an invalid change.
    bool set(const QZ_Scene_Addtional& change);
    void apply(CBaseObject& unit) const;
    void clear();

private:
    static constexpr uint32_t key(uint8_t attribute, uint16_t id, uint8_t idKind) {
        return attribute + id * 10000u + idKind * 1000u;
    }
    void apply(CBaseObject& unit, uint8_t idKind, uint16_t id) const;

    std::map<uint32_t, int32_t> m_values[2];  // by camp
    std::map<uint32_t, double> m_factors[2];
};

// The modes without guardians, as the server has sent them.
class SceneBattleSwitcher {
public:
    static constexpr int Modes = 160;
    static SceneBattleSwitcher* Instance();

    void SetProtectorAvailability(std::span<const uint8_t, Modes / 8> table) {
        for (size_t i = 0; i < m_without.size(); ++i) m_without[i] = table[i / 8] >> i % 8 & 1;
    }
    bool IsProtectorAvailable(int mode) const {
        return mode < 0 || mode >= Modes || !m_without[size_t(mode)];
    }

private:
    std::bitset<Modes> m_without;
};

class SceneBattleOperation {
public:
    SceneBattleOperation(const BattleTables& tables, AStarWalk& random)
        : m_tables(tables), m_random(random) {}

    bool protectors = false;  // whether the mode has guardians; if so, races count too
    T_ObjectAddtional additional;

    void BattleCompleted();  // forgets all that was set for the battle

    // --- Values of a hero
    // `base` is the value at level 1, and each further level adds `growth`.
    static int32_t GetHeroValue(int32_t base, int32_t growth, uint8_t level, int32_t extra = 0) {
        return base + growth * ((level ? level : 1) - 1) + extra;
    }
    // Adds the bonuses to the hero's values, and gives him full HP.
    static void HeroDataPlus(CBaseObject& hero, const HeroBonuses& bonuses);

    // --- The stronger side hits harder
    void BattlePlus(const srt_BattleFunction& balance);
    // Takes the ranks of both sides. Only the arena uses them.
    void SetNobilityPower(int32_t attacker, int32_t defender);
    // Returns the factor for the values of this side's heroes.
    double GetNobilityPower(E_Game_Camp_State camp) const {
        return 1 + m_nobility[camp] * 0.01 + battle::DblEps;
    }

    // --- MP that heroes and guardians gain by a blow. With `CBaseObject::MaxMP` they cast their skill.
    static int GetAttackerDander(const CBaseObject& attacker) { return attacker.isHero() ? 1500 : 0; }
    static int GetDefenderDander(const CBaseObject& attacker, const CBaseObject& target) {
        return !target.isHero() ? 0 : attacker.isHero() ? 1500 : 100;
    }
    static int GetAttackerProtectorDander(const CBaseObject& attacker) {
        return attacker.isHero() ? 3000 : 0;
    }
    static int GetDefenderProtectorDander(const CBaseObject& attacker, const CBaseObject& target) {
        return !target.isHero() ? 0 : attacker.isHero() ? 1000 : 100;
    }

    // --- The blow
    // Draws a random number, and a second one if the blow doesn't miss.
    E_GameAttack_State JudgeAttackState(const CBaseObject& attacker, const CBaseObject& target);
    // Returns the damage factor for this result: 0 for a miss, 1 for a usual hit.
    static double JudgeCritDamage(const CBaseObject* attacker, E_GameAttack_State state);
    // Returns the attack value for a blow or a skill. `formula`: the skill's `SkillFormula`; 0 for a blow.
    double attackerPower(CBaseObject& attacker, int formula = 0) const;
    // Returns the damage of a blow or a skill; negative: it heals. Draws a random number, unless the blow
    // misses or the damage is a percentage of the target's HP.
    int64_t BearAttackDamage(CBaseObject& attacker, const CBaseObject& target, E_GameAttack_State state,
                             int formula = 0);

private:
    // Damage varies by a factor between 1 - down and 1 + up, in thousandths.
    struct Spread {
        int up = 0, down = 0;
    };
    double GetHurtPlus(E_Game_Camp_State camp);  // draws a factor from the side's `m_spread`

    const BattleTables& m_tables;
    AStarWalk& m_random;
    std::array<Spread, 2> m_spread{};
    // By camp: the percentage by which its heroes are stronger, since their side has the higher rank.
    std::array<int32_t, 2> m_nobility{};
};
