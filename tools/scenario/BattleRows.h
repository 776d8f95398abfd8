// Tables for battles that are written by hand: in tests, in benchmarks, in the files of tools/battle.
#pragma once

#include <map>
#include <set>

#include "Classes/Battle/kernel/ParaManager.h"
#include "Classes/Battle/kernel/Tables.h"

struct BattleRows final : BattleTables {
    BattleRows() {
        for (int a = 0; a < ParaManager::Classes; ++a)
            for (int d = 0; d < ParaManager::Classes; ++d) ratios.setRatio(a, d, 1);
    }

    ParaManager ratios;
    std::map<uint16_t, T_BuildInfo> buildings;
    std::map<uint16_t, T_SoldierInfo> soldiers;
    std::map<uint16_t, T_HeroInfo> heroes;
    std::map<uint16_t, T_PetInfo> pets;
    std::map<uint16_t, T_SkillInfo> skills;
    std::map<uint16_t, T_SummonInfo> summons;
    std::map<uint16_t, T_TalentInfo> talents;
    std::map<uint8_t, T_InscriptionLvlInfo> inscriptions;
    std::map<uint16_t, T_EquipmentLvlInfo> items;
    std::map<uint16_t, uint16_t> totems;  // hero -> family of skills
    std::map<std::pair<uint8_t, uint8_t>, std::vector<T_BuildingBindHeroLevelInfo>>
        bound;  // by tower and slot
    std::set<uint8_t> stackingBuffs;

    // Adds a skill, and fills in its id.
    T_SkillInfo& skill(uint16_t id, T_SkillInfo row) {
        row.Id = id;
        return skills[id] = row;
    }

    const ParaManager& damage() const override { return ratios; }
    const T_BuildInfo* GetBuildInfo(uint16_t id) const override { return find(buildings, id); }
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level) const override {
        const T_BuildInfo* row = find(buildings, id);
        return row ? levelRow(row->Levels, level) : nullptr;
    }
    const T_SoldierInfo* GetSoldierInfo(uint16_t id) const override { return find(soldiers, id); }
    const T_SoldierLvlInfo* GetSoldierLvlInfo(uint8_t id, uint8_t level) const override {
        const T_SoldierInfo* row = find(soldiers, id);
        return row ? levelRow(row->levels, level) : nullptr;
    }
    const T_HeroInfo* GetHeroInfo(uint16_t id) const override { return find(heroes, id); }
    const T_PetInfo* GetPetInfo(uint16_t id) const override { return find(pets, id); }
    const T_SkillInfo* GetSkillInfo(uint16_t id) const override { return find(skills, id); }
    const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level) const override {
        for (const auto& [id, row] : skills)
            if (row.Mark == mark && row.Lvl == level) return &row;
        return nullptr;
    }
    const T_SummonInfo* GetSummonInfo(uint16_t id) const override { return find(summons, id); }
    const T_TalentInfo* GetTalentInfo(uint16_t id) const override { return find(talents, id); }
    bool GetBufferAppend(uint8_t kind) const override { return stackingBuffs.contains(kind); }
    const T_InscriptionLvlInfo* GetPosyLevelInfo(uint8_t level) const override {
        return find(inscriptions, level);
    }
    const T_EquipmentLvlInfo* GetConsumeItemInfo(uint16_t id) const override { return find(items, id); }
    const HallowEquipment* GetHallowEqptInfo(uint8_t) const override { return nullptr; }
    const SoulArmsSkillInfo* GetSoulArmsSkillInfo(uint16_t) const override { return nullptr; }
    uint16_t GetBuildingTotem(uint16_t hero) const override {
        auto totem = totems.find(hero);
        return totem == totems.end() ? uint16_t(0) : totem->second;
    }
    int32_t GetHeroBindBuildingExp(int skillLevel, int level) const override { return skillLevel + level; }
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfo(uint8_t kind, uint8_t slot,
                                                                    int32_t experience) const override {
        const T_BuildingBindHeroLevelInfo* best = nullptr;
        if (auto rows = bound.find({kind, slot}); rows != bound.end())
            for (const auto& row : rows->second)
                if (row.Exp <= experience) best = &row;
        return best;
    }
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoByLevel(uint8_t kind, uint8_t slot,
                                                                           uint8_t level) const override {
        auto rows = bound.find({kind, slot});
        return rows == bound.end() ? nullptr : levelRow(rows->second, level);
    }

private:
    template <class Rows, class Id>
    static const typename Rows::mapped_type* find(const Rows& rows, Id id) {
        auto row = rows.find(typename Rows::key_type(id));
        return row == rows.end() ? nullptr : &row->second;
    }
};
