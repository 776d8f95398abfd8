// What heroes bring into a battle: their talents, and what they wear. Also their bonuses for a tower to which
// they are bound.
#include <algorithm>

#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Data/ItemKinds.h"

namespace {

struct Worn {
    int32_t attack = 0, hp = 0;
    const T_EquipmentLvlInfo* teaches = nullptr;  // the item whose skills the hero gets
};

// A rune gives its skills. Four inscriptions of one set give the skills of the weakest among them.
Worn wornBy(const QZ_Hero_Data& data, const BattleTables& tables) {
    Worn worn;
    const T_EquipmentLvlInfo *weakest = nullptr, *previous = nullptr;
    size_t ofOneSet = 0;
    for (uint16_t id : data.inscriptions) {
        const T_EquipmentLvlInfo* item = id ? tables.GetConsumeItemInfo(id) : nullptr;
        if (!item) continue;
        const bool isRune = item->kind == RuneGroup;
        if (isRune && previous) break;  // a rune has no effect beside inscriptions
        worn.attack += item->Attack;
        worn.hp += item->Hp;
        if (isRune) {
            worn.teaches = item;
            return worn;
        }
        if (!weakest || item->Lvl < weakest->Lvl) weakest = item;
        // Inscriptions of one set have the same icon.
        ofOneSet = previous && previous->Icon == item->Icon ? ofOneSet + 1 : 1;
        previous = item;
    }
    if (ofOneSet == data.inscriptions.size()) worn.teaches = weakest;
    return worn;
}

}  // namespace

void Region::describe(CBaseSoldier& hero, const QZ_Hero_Data& data, GameObject* shown) {
    hero.ownerId = data.ownerId;
    hero.objectId = data.heroId;
    hero.staticId = data.staticId;
    hero.level = data.level;
    hero.talentSkillId = data.talentSkillId;
    hero.talentId = data.talentId;
    hero.SetRepress(uint16_t(data.repress));
    hero.gameObject = shown;

    hero.skillLevel = data.skillLevel;
    if (const T_HeroInfo* row = m_tables.GetHeroInfo(hero.staticId)) {
        const T_SkillInfo* skill = m_tables.GetSkillInfo(uint16_t(row->Skill1), hero.skillLevel);
        hero.skillId = skill ? skill->Id : uint16_t(0);
        hero.speed = battle::speedOf(row->Move_Speed);
        hero.moveKind = row->Move_Type;
    }
}

void Region::ObjectInfo(CBaseSoldier& hero) {
    const T_HeroInfo* row = m_tables.GetHeroInfo(hero.staticId);
    if (!row) return;
    hero.mark = row->Mark;
    hero.race = uint8_t(row->Race);
    battle::readChances(hero, *row);
    for (uint16_t talent : row->Natural) {
        if (!talent) break;
        hero.talents.push_back(talent);
    }
}

void Region::Posy(CBaseSoldier& hero, const QZ_Hero_Data& data) {
    const uint8_t level = data.inscriptionLevel;
    if (const T_InscriptionLvlInfo* row = level ? m_tables.GetPosyLevelInfo(level) : nullptr) {
        hero.extraAttack += row->Attack;
        hero.extraHp += row->Hp;
    }
    const Worn worn = wornBy(data, m_tables);
    hero.extraAttack += worn.attack;
    hero.extraHp += worn.hp;

    auto learn = [&](const auto& skills) {
        for (uint16_t skill : skills) AddTalentSkill(skill, hero);
    };
    AddTalentSkill(data.talentSkillId, hero);
    if (const T_TalentInfo* talent = m_tables.GetTalentInfo(data.talentId))
        AddTalentSkill(talent->SkillID[0], hero);
    if (worn.teaches) learn(worn.teaches->SkillId);
    const uint8_t hallow = uint8_t(data.hallowId);
    if (const HallowEquipment* row = hallow ? m_tables.GetHallowEqptInfo(hallow) : nullptr)
        learn(row->SkillId);
    const uint16_t arm = data.soulArmsId;
    if (const SoulArmsSkillInfo* row = arm ? m_tables.GetSoulArmsSkillInfo(arm) : nullptr)
        learn(row->SkillID);
}

// Adds a skill to a hero's talents. If he has one of the same family, he keeps the one with the higher level.
void Region::AddTalentSkill(uint16_t id, CBaseSoldier& hero) {
    if (!id) return;
    if (const T_SkillInfo* skill = m_tables.GetSkillInfo(id))
        for (uint16_t& known : hero.talents) {
            const T_SkillInfo* other = m_tables.GetSkillInfo(known);
            if (!other || other->Mark != skill->Mark) continue;
            if (other->Lvl < skill->Lvl) known = id;
            return;
        }
    hero.talents.push_back(id);
}

std::optional<QZ_Hero_Data> Region::takeHeroData(const CBaseSoldier& hero) {
    auto node = m_heroData.extract(hero.primaryId);
    if (node.empty()) return {};
    return node.mapped();
}

// --- Heroes who strengthen a tower

int Region::towerKindOf(uint16_t id) const {
    const CBaseBuilding* building = GetBaseBuilding(id);
    return building && building->row ? towerKind(kindOf(*building->row)) : -1;
}

void Region::Server_RespBuildingBindHero(uint16_t building, std::span<const uint8_t> ids) {
    const int tower = towerKindOf(building);
    if (tower < 0) return;
    const auto kind = uint8_t(tower);
    std::vector<BoundHeroes>& bound = m_bound[building];
    bound.clear();
    for (uint8_t id : ids) {
        const CBaseSoldier* hero = GetBaseHero(id, CampDefender);
        const T_HeroInfo* row = hero ? m_tables.GetHeroInfo(hero->staticId) : nullptr;
        if (!row) continue;
        auto entry = std::find_if(bound.begin(), bound.end(),
                                  [&](const BoundHeroes& b) { return b.slot == row->Quality; });
        if (entry == bound.end()) entry = bound.insert(entry, {.kind = kind, .slot = row->Quality});
        entry->exp += m_tables.GetHeroBindBuildingExp(hero->GetSkillLevel(), hero->level);
        entry->row = m_tables.GetBuildingBindHeroLevelInfo(kind, entry->slot, entry->exp);
    }
}

void Region::AddBuildingBindHeroLevel(uint16_t building, std::span<const uint8_t, 3> levels) {
    const int tower = towerKindOf(building);
    if (tower < 0) return;
    const auto kind = uint8_t(tower);
    std::vector<BoundHeroes>& bound = m_bound[building];
    bound.clear();
    for (uint8_t slot = 0; slot < levels.size(); ++slot)
        if (const uint8_t level = levels[slot])
            bound.push_back({.kind = kind,
                             .slot = slot,
                             .row = m_tables.GetBuildingBindHeroLevelInfoByLevel(kind, slot, level)});
}

const std::vector<BoundHeroes>& Region::GetBuildingBindHeroLevelInfo(uint16_t building) const {
    static const std::vector<BoundHeroes> none;
    auto bound = m_bound.find(building);
    return bound == m_bound.end() ? none : bound->second;
}
