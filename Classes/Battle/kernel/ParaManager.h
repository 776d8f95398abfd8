// Damage factors for each class of attack against each class of armour, and the strength of skills.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/Skills.h"

class ParaManager {
public:
    static constexpr int Classes = 8;  // the number of attack classes, and also of armour classes

    // The game's, read from its data file: see Classes/Battle/GameBattles.cpp.
    static const ParaManager* Instance();

    void setRatio(int attack, int defense, double ratio) {
        if (areClasses(attack, defense))
            m_ratios[size_t(attack)][size_t(defense)] = uint16_t(battle::truncated(ratio * 1000));
    }
    // Returns the factor for the damage. If the data file lacks this pair of classes, there is no damage.
    double GetAttackRatio(int attack, int defense) const {
        if (!areClasses(attack, defense)) return 0;
        return m_ratios[size_t(attack)][size_t(defense)] * 0.001 + battle::DblEps;
    }

    // Returns `Enhance` percent of the value that the skill's formula names, the caster's `power` or the
    // target's `maxHp`; negative heals.
    static int64_t CallFunction(const T_SkillInfo& skill, double power, int32_t maxHp) {
        const double part = skill.Enhance * 0.01 + battle::DblEps;
        switch (skill.FormulaID) {
            case OfPower:
            case OfPetAndHero: return battle::truncated64(power * part);
            case OfHealth: return battle::truncated64(maxHp * part);
            default: return 0;
        }
    }

private:
    static constexpr bool areClasses(int attack, int defense) {
        return attack >= 0 && attack < Classes && defense >= 0 && defense < Classes;
    }

    std::array<std::array<uint16_t, Classes>, Classes> m_ratios{};  // in thousandths
};
