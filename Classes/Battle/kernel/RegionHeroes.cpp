// What heroes bring into a battle: their talents and what they wear; and what they do for towers they are
// bound to.
#include <algorithm>

#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/kernel/UnitRows.h"

namespace {

struct Worn {
    int32_t attack = 0, hp = 0;
    const T_EquipmentLvlInfo* teaches = nullptr;  // its skills
};

// Four inscriptions of one set, or a single rune, give the skills of the weakest among them.
Worn wornBy(const QZ_Hero_Data& data, const BattleTables& tables) {
    constexpr uint8_t Rune = 5;
    Worn worn;
    const T_EquipmentLvlInfo *weakest = nullptr, *previous = nullptr;
    size_t ofOneSet = 0;
    for (uint16_t id : data.inscriptions) {
        const T_EquipmentLvlInfo* item = id ? tables.GetConsumeItemInfo(id) : nullptr;
        if (!item) continue;
        if (item->kind == Rune && previous) break;
        worn.attack += item->Attack;
        worn.hp += item->Hp;
        if (!weakest || item->Lvl < weakest->Lvl) weakest = item;
        if (item->kind == Rune) {
            ofOneSet = data.inscriptions.size();
            break;
        }
        ofOneSet = previous && previous->Icon == item->Icon ? ofOneSet + 1 : 1;  // a set shares its picture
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
    hero.roquet = row->Roquet;
    hero.dodge = row->Dodge;
    hero.crit = row->Crit;
    hero.tenacity = row->Tenacity;
    hero.hitDamage = row->Hit_DMG;
    for (uint16_t talent : row->Natural) {
        if (!talent) break;
        hero.talents.push_back(talent);
    }
}

void Region::Posy(CBaseSoldier& hero, const QZ_Hero_Data& data) {
    if (const T_InscriptionLvlInfo* row =
            data.inscriptionLevel ? m_tables.GetPosyLevelInfo(data.inscriptionLevel) : nullptr) {
        hero.extraAttack += row->Attack;
        hero.extraHp += row->Hp;
    }

    const Worn worn = wornBy(data, m_tables);
    hero.extraAttack += worn.attack;
    hero.extraHp += worn.hp;

    AddTalentSkill(data.talentSkillId, hero);
    if (const T_TalentInfo* talent = m_tables.GetTalentInfo(data.talentId))
        AddTalentSkill(talent->SkillID[0], hero);
    if (worn.teaches)
        for (uint16_t skill : worn.teaches->SkillId) AddTalentSkill(skill, hero);
    if (const uint8_t hallow = uint8_t(data.hallowId))
        if (const HallowEquipment* row = m_tables.GetHallowEqptInfo(hallow))
            for (uint16_t skill : row->SkillId) AddTalentSkill(skill, hero);
    if (data.soulArmsId)
        if (const SoulArmsSkillInfo* row = m_tables.GetSoulArmsSkillInfo(data.soulArmsId))
            for (uint16_t skill : row->SkillID) AddTalentSkill(skill, hero);

    m_heroData[hero.primaryId] = data;
}

// Of one family of skills a hero has only the best.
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

bool Region::takeHeroData(const CBaseSoldier& hero, QZ_Hero_Data& data) {
    auto node = m_heroData.extract(hero.primaryId);
    if (node) data = node.mapped();
    return !node.empty();
}

// --- Bound heroes

namespace {

// Numbers out of a message, least byte first; 0 beyond its end.
struct Bytes {
    std::span<const uint8_t> data;
    uint32_t u8(size_t at) const { return at < data.size() ? data[at] : 0u; }
    uint32_t u16(size_t at) const { return u8(at) | u8(at + 1) << 8; }
    uint32_t u32(size_t at) const { return u16(at) | u16(at + 2) << 16; }
    // How many of the announced entries are really there.
    size_t entries(size_t announced, size_t first, size_t size) const {
        return data.size() < first ? 0 : std::min(announced, (data.size() - first) / size);
    }
};

}  // namespace

// Emptied, to be filled anew. Null for buildings that bind no heroes.
std::vector<BoundHeroes>* Region::boundHeroes(uint16_t id, uint8_t& kind) {
    const CBaseBuilding* building = GetBaseBuilding(id);
    const int tower = building && building->row ? towerKind(kindOf(*building->row)) : -1;
    if (tower < 0) return nullptr;
    kind = uint8_t(tower);
    auto& bound = m_bound[id];
    bound.clear();
    return &bound;
}

void Region::Server_RespBuildingBindHero(std::span<const uint8_t> message) {
    constexpr size_t First = 24, Size = 8, MaxHeroes = 3;
    const Bytes bytes{message};
    const size_t count = bytes.entries(bytes.u32(4), First, Size);
    for (size_t at = First; at < First + count * Size; at += Size) {
        uint8_t kind = 0;
        auto* bound = boundHeroes(uint16_t(bytes.u16(at)), kind);
        if (!bound) continue;
        const size_t heroes = std::min<size_t>(bytes.u8(at + 4), MaxHeroes);
        for (size_t i = 0; i < heroes; ++i) {
            const CBaseSoldier* hero = GetBaseHero(uint16_t(bytes.u8(at + 5 + i)), CampDefender);
            const T_HeroInfo* row = hero ? m_tables.GetHeroInfo(hero->staticId) : nullptr;
            if (!row) continue;
            auto entry = std::find_if(bound->begin(), bound->end(),
                                      [&](const BoundHeroes& b) { return b.slot == row->Quality; });
            if (entry == bound->end()) entry = bound->insert(entry, {kind, row->Quality});
            entry->exp += m_tables.GetHeroBindBuildingExp(hero->GetSkillLevel(), hero->level);
            entry->row = m_tables.GetBuildingBindHeroLevelInfo(kind, entry->slot, entry->exp);
        }
    }
}

void Region::AddBuildingBindHeroLevel(std::span<const uint8_t> message) {
    constexpr size_t First = 6, Size = 6;
    const Bytes bytes{message};
    const size_t count = bytes.entries(bytes.u16(4), First, Size);
    for (size_t at = First; at < First + count * Size; at += Size) {
        uint8_t kind = 0;
        auto* bound = boundHeroes(uint16_t(bytes.u16(at)), kind);
        if (!bound) continue;
        for (uint8_t slot = 0; slot < 3; ++slot)
            if (const uint8_t level = uint8_t(bytes.u8(at + 2 + slot)))
                bound->push_back(
                    {kind, slot, 0, m_tables.GetBuildingBindHeroLevelInfoByLevel(kind, slot, level)});
    }
}

const std::vector<BoundHeroes>& Region::GetBuildingBindHeroLevelInfo(uint16_t building) const {
    static const std::vector<BoundHeroes> none;
    auto bound = m_bound.find(building);
    return bound == m_bound.end() ? none : bound->second;
}
