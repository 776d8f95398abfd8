// The rows of the static tables that battles read. The game answers from its data files, tests and tools from
// rows that they write themselves. Unknown ids give null; rows stay where they are for as long as a battle
// lasts.
#pragma once

#include <cstdint>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/Gear.h"
#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/Pets.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/Soldiers.h"
#include "Classes/Data/TalentTables.h"

class ParaManager;

class BattleTables {
public:
    virtual ~BattleTables() = default;

    virtual const ParaManager& damage() const = 0;  // damage factors for classes of attack and armour

    // Levels count from 1.
    virtual const T_BuildInfo* GetBuildInfo(uint16_t id) const = 0;
    virtual const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level) const = 0;
    virtual const T_SoldierInfo* GetSoldierInfo(uint16_t id) const = 0;
    virtual const T_SoldierLvlInfo* GetSoldierLvlInfo(uint8_t id, uint8_t level) const = 0;
    virtual const T_HeroInfo* GetHeroInfo(uint16_t id) const = 0;
    virtual const T_PetInfo* GetPetInfo(uint16_t id) const = 0;

    virtual const T_SkillInfo* GetSkillInfo(uint16_t id) const = 0;
    // `mark`: the skill's family.
    virtual const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level) const = 0;
    virtual const T_SummonInfo* GetSummonInfo(uint16_t id) const = 0;
    virtual const T_TalentInfo* GetTalentInfo(uint16_t id) const = 0;
    // Whether buffs of this `Buff::Kind` add up, whatever their skill says.
    virtual bool GetBufferAppend(uint8_t kind) const = 0;

    // What heroes wear. The ids are those in `QZ_Hero_Data`.
    virtual const T_InscriptionLvlInfo* GetPosyLevelInfo(uint8_t level) const = 0;
    virtual const T_EquipmentLvlInfo* GetConsumeItemInfo(uint16_t id) const = 0;  // an inscription or a rune
    virtual const HallowEquipment* GetHallowEqptInfo(uint8_t id) const = 0;
    virtual const SoulArmsSkillInfo* GetSoulArmsSkillInfo(uint16_t id) const = 0;

    // Returns the skill family that a totem gets from a hero of this kind.
    virtual uint16_t GetBuildingTotem(uint16_t hero) const = 0;

    // Heroes who are bound to a tower give it experience, and so levels with bonuses. `kind`: the tower's
    // `towerKind`. `slot`: the quality of the heroes, since the experience of each quality is counted apart.
    virtual int32_t GetHeroBindBuildingExp(int skillLevel, int level) const = 0;  // experience from one hero
    virtual const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfo(uint8_t kind, uint8_t slot,
                                                                            int32_t experience) const = 0;
    virtual const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoByLevel(uint8_t kind, uint8_t slot,
                                                                                   uint8_t level) const = 0;
};
