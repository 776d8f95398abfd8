#include "Classes/Logic/Object/Hero.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/PetTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/HeroBonuses.h"

namespace {

constexpr uint8_t VerseStars = 4;  // stars that a hero needs for the skill of a verse

template <size_t N>
void clear(uint32_t (&bonuses)[N]) {
    std::fill(std::begin(bonuses), std::end(bonuses), 0u);
}

uint16_t talentSkill(uint16_t talent) {
    const T_TalentInfo* row = talentTables().GetTalentInfo(talent);
    return row ? row->SkillID[0] : uint16_t(0);
}

// The bonus from a hero's inscriptions: the sum of what his versecraft and each of his lines add.
int32_t inscribed(const Hero& hero, int32_t T_InscriptionLvlInfo::*ofVersecraft,
                  int32_t T_EquipmentLvlInfo::*ofLine) {
    const T_InscriptionLvlInfo* level = gearTables().GetPosyLevelInfo(hero.GetPosyLvl());
    int32_t sum = level ? level->*ofVersecraft : 0;
    for (uint16_t id : hero.GetPosys())
        if (const T_EquipmentLvlInfo* line = id ? gearTables().GetConsumeItemInfo(id) : nullptr)
            sum += line->*ofLine;
    return sum;
}

}  // namespace

Hero::Hero() : Creature(ObjectHero) {}

void Hero::SetBaseID(uint16_t id) {
    const T_HeroInfo* row = heroTables().GetHeroInfo(id);
    if (!row || row == m_row) return;
    GameObject::SetBaseID(id);
    m_row = row;
    SetSkillLvl(heroTables().GetHeroSkillLevel(id, m_skillExp));
}

bool Hero::fights() const { return m_row && !m_row->UnFight; }

Hero* Hero::Clone() const {
    auto copy = static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, GetBaseID()));
    if (!copy) return nullptr;
    copy->pet = pet;
    copy->SetID(GetID());
    copy->SetSkillExp(m_skillExp);
    copy->m_talent = m_talent;
    copy->m_level = m_level;
    copy->m_posyLevel = m_posyLevel;
    copy->m_posys = m_posys;
    copy->hallow = hallow;
    copy->m_soulArms = m_soulArms;
    copy->m_soulArmsSkill = m_soulArmsSkill;
    std::copy(std::begin(m_soulArmsBonus), std::end(m_soulArmsBonus), copy->m_soulArmsBonus);
    copy->SetFateLvl(m_fateLevel);
    copy->SetHeroSkinAttrAdd(m_skin);
    copy->SetProtectorLv(m_protectorLevel);
    copy->peakExp = peakExp;
    copy->SetTopLevel(m_peakLevel);
    copy->guildStar = guildStar;
    return copy;
}

// --- Growth

void Hero::SetExp(int32_t exp) {
    m_level = m_row ? heroTables().GetHeroLevel(m_row->Id, uint32_t(exp)) : 0;
    m_exp = exp;
}

void Hero::SetSkillExp(uint32_t exp) {
    SetSkillLvl(pet ? petTables().GetPetSkillLevel(GetBaseID(), exp)
                    : heroTables().GetHeroSkillLevel(GetBaseID(), exp));
    m_skillExp = exp;
}

void Hero::SetSkillLvl(int32_t level) {
    m_skillLevel = level;
    const int32_t all = GetSkillLvlAll();
    const T_SkillInfo* skill = m_row && all >= 0 && all <= UINT8_MAX
                                   ? skillTables().GetSkillInfo(uint16_t(m_row->Skill1), uint8_t(all))
                                   : nullptr;
    m_skill = skill ? skill->Id : 0;
}

uint16_t Hero::GetTalentSkillId() const { return talentSkill(m_talent); }
uint16_t Hero::GetTalentSkillId2() const { return talentSkill(talent2); }
int32_t Hero::GetTalentBattlePower() const {
    const T_TalentInfo* row = talentTables().GetTalentInfo(m_talent);
    return row ? row->BattlePower : 0;
}

bool Hero::IsCanAwake() const {
    const T_HeroAwakeInfo* awakening = heroSkinTables().GetHeroAwarkInfo(GetBaseID());
    return awakening && m_level >= awakening->LevelNeed;
}
bool Hero::IsCanPromotionOnly() const { return m_row && m_row->canBePromoted(int(m_level)); }
bool Hero::IsCanPeakLevel() const { return m_row && m_row->canClimbPeaks(int(m_level)); }

// --- Values

int32_t Hero::grown(int32_t T_HeroInfo::*base, int32_t T_HeroInfo::*grow) const {
    return m_row ? m_row->*grow * (int32_t(m_level) - 1) + m_row->*base : 0;
}
int32_t Hero::GetAttack() const { return grown(&T_HeroInfo::Attack, &T_HeroInfo::Attack_Grow); }
int32_t Hero::GetMaxHP() const { return grown(&T_HeroInfo::HP, &T_HeroInfo::HP_Grow); }
int32_t Hero::GetDefend() const { return grown(&T_HeroInfo::Damage_Reduce, &T_HeroInfo::Defanse_Grow); }

int32_t Hero::bonus(int kind) const {
    return int32_t(m_fate[kind] + m_soulArmsBonus[kind] + m_skin[kind] + m_protector[kind] + m_peak[kind]);
}

int32_t Hero::GetAttackAdd() const {
    return bonus(BonusAttack) + inscribed(*this, &T_InscriptionLvlInfo::Attack, &T_EquipmentLvlInfo::Attack);
}

int32_t Hero::GetHpAdd() const {
    return bonus(BonusHP) + inscribed(*this, &T_InscriptionLvlInfo::Hp, &T_EquipmentLvlInfo::Hp);
}

int32_t Hero::rowValue(int kind) const {
    switch (kind) {
        case BonusTenacity: return m_row->Tenacity;
        case BonusHitDamage: return m_row->Hit_DMG;
        case BonusDodge: return m_row->Dodge;
        case BonusRoquet: return m_row->Roquet;
        case BonusCritical: return m_row->Crit;
        default: return 0;
    }
}

int32_t Hero::GetAttr(int kind) const {
    if (!m_row || kind < 0 || kind >= AttrEnd) return 0;
    if (kind >= AttrPeak) return int32_t(m_peak[kind - AttrPeak]);
    if (kind >= AttrSkin) return int32_t(m_skin[kind - AttrSkin]);
    if (kind >= AttrFate) return int32_t(m_fate[kind - AttrFate]);
    if (kind >= AttrTenacityAdd) return bonus(BonusTenacity + kind - AttrTenacityAdd);
    switch (kind) {
        case AttrAttack: return GetAttack();
        case AttrMaxHP: return GetMaxHP();
        case AttrAttackSpeed: return m_row->Attack_Speed;
        case AttrMoveSpeed: return m_row->Move_Speed;
        case AttrAttackAdd: return GetAttackAdd();
        case AttrHpAdd: return GetHpAdd();
    }
    // The values from `AttrTenacity` to `AttrCritical` contain their bonuses.
    const int value = BonusTenacity + kind - AttrTenacity;
    return rowValue(value) + bonus(value);
}

// Keep the types and the order of the steps, or the number changes.
int32_t Hero::GetPower() const {
    if (!m_row || !skillTables().GetSkillInfo(m_skill)) return 0;
    const int32_t level = int32_t(m_level);
    const auto ofLevels = float(double(m_skillLevel * m_row->SkillLv_Type) +
                                double(m_row->Lv_Type * level * m_row->Lv_Kind) / 100.0);
    const auto quality = float(double(m_row->Quality_Kind) * m_row->Quality_Type / 100.0);
    const auto ofSpeed = float(double(m_row->Move_Speed) / 180.0 * double(level) * double(m_row->Speed_Type));
    return int32_t(ofLevels * quality + ofSpeed + float(GetTalentBattlePower()));
}

// --- Line-ups

void Hero::SetHeroTeamId(int team, int position) {
    if (team == 0) lineup = 0;
    // For the last position, `lineup` becomes 0, which means no team.
    if (team == 1) lineup = uint8_t((position + 1) % TeamPlaces);
}

// --- Inscriptions

void Hero::SetPosyInfo(uint8_t level, uint16_t a, uint16_t b, uint16_t c, uint16_t d) {
    m_posyLevel = level;
    m_posys = {a, b, c, d};
}

HeroPosys Hero::HasPosys() const {
    for (uint16_t id : m_posys)
        if (id) return id > LastLine ? RuneWritten : LinesWritten;
    return NothingWritten;
}

void Hero::InlayPosyId(uint8_t slot, uint16_t id) {
    if (slot >= m_posys.size()) return;
    const bool rune = id > LastLine;
    if (rune || HasPosys() == RuneWritten) m_posys = {};
    m_posys[rune ? 0 : slot] = id;
}

void Hero::UnInlayPosyId(uint8_t slot) {
    if (slot < m_posys.size()) m_posys[slot] = 0;
}

bool Hero::HasPosysById(int id) const {
    return std::find(m_posys.begin(), m_posys.end(), id) != m_posys.end();
}

const T_EquipmentLvlInfo* Hero::inscription() const {
    return HasPosys() == RuneWritten ? gearTables().GetRunesLvlInfoById(m_posys[0])
                                     : GetEquipmentLvlInfoAdd();
}

const T_EquipmentLvlInfo* Hero::GetEquipmentLvlInfoAdd() const {
    if (!m_row || m_row->UnFight || m_row->Star < VerseStars) return nullptr;
    const T_InscriptionLvlInfo* level = gearTables().GetPosyLevelInfo(m_posyLevel);
    if (!level || !level->LvlMax) return nullptr;
    const T_EquipmentLvlInfo* lowest = nullptr;
    for (uint16_t id : m_posys) {
        const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(id);
        if (!line) return lowest;  // only the lines before the first gap count
        // Lines of the same verse have the same icon.
        if (lowest && line->Icon != lowest->Icon) return nullptr;
        if (!lowest || line->Lvl < lowest->Lvl) lowest = line;
    }
    return lowest;
}

// --- Soul arms

void Hero::SetSoulArms(const SoulArmsInfoNode* arms) {
    m_soulArms = arms;
    m_soulArmsSkill = arms ? arms->skill : 0;
    clear(m_soulArmsBonus);
    if (arms) soulArmsBonus(*arms, m_soulArmsBonus);
}

void Hero::SetSoulArmsInEctype(const EctypeSoulArms& arms) {
    SetSoulArms(nullptr);
    if (!arms.id) return;
    m_soulArmsSkill = arms.skill;
    soulArmsBonus(arms, m_soulArmsBonus);
}

void Hero::SetSoulArmsInCampDungeon(uint16_t skill) {
    m_soulArmsSkill = skill;
    clear(m_soulArmsBonus);
}

bool Hero::IsEquipSoulArms() const {
    return m_soulArms || m_soulArmsSkill ||
           std::any_of(std::begin(m_soulArmsBonus), std::end(m_soulArmsBonus), [](uint32_t b) { return b; });
}

// --- Other bonuses

void Hero::SetFateLvl(uint8_t level) {
    m_fateLevel = level;
    if (!m_row) return;
    heroFateBonus(m_row->Mark, level, m_fate);
    SetSkillLvl(m_skillLevel);  // updates the skill, since the fate adds levels to it
}

void Hero::SetHeroSkinLvlInfo(const std::vector<HeroSkinLvlInfo>& levels) {
    m_skinLevels = levels;
    clear(m_skin);
    heroSkinTables().GetHeroSkinUpgradeAttrValue(m_skin, m_skinLevels);
}

void Hero::SetHeroSkinAttrAdd(const Bonuses& bonuses) {
    std::copy(std::begin(bonuses), std::end(bonuses), m_skin);
}

void Hero::SetProtectorLv(uint8_t level) {
    m_protectorLevel = level;
    if (pet) return;
    clear(m_protector);
    if (level && m_row && m_row->Race)
        heroCampTables().GetHeroProtectorAttrValue(m_protector, m_row->Race, level);
}

void Hero::SetTopLevel(uint16_t level) {
    m_peakLevel = level;
    if (pet) return;
    clear(m_peak);
    if (level) heroBonusTables().GetHeroTopLevelAttr(m_peak, level);
}
