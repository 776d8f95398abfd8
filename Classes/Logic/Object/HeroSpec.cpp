#include "Classes/Logic/Object/HeroSpec.h"

#include <algorithm>

#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Net/HeroesRecords.h"

namespace {

Hero* create(uint16_t kind, int32_t id) {
    auto hero = static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, kind));
    if (hero) hero->SetID(id);
    return hero;
}

}  // namespace

HeroSpec HeroSpec::of(const MSG_RESP_HEROINFO_TEMPEX& record) {
    return {.kind = record.kind,
            .id = record.id,
            .exp = record.exp,
            .skillExp = record.skillExp,
            .talent = record.talent,
            .peakLevel = record.peakLevel,
            .peakExp = record.peakExp};
}

Hero* HeroSpec::Pet::make() const {
    Hero* made = kind ? create(kind, id) : nullptr;
    if (!made) return nullptr;
    made->pet = true;
    made->SetLvl(level);
    made->SetSkillLvl(skillLevel);
    if (skillExp) made->SetSkillExp(*skillExp);
    return made;
}

Hero* HeroSpec::make() const {
    Hero* hero = create(kind, id);
    if (!hero) return nullptr;
    hero->site = site;
    hero->SetPos(x, y);
    hero->SetLvl(level);
    if (exp) hero->SetExp(int32_t(*exp));
    hero->SetSkillLvl(skillLevel);
    if (skillExp) hero->SetSkillExp(*skillExp);
    hero->SetTalentID(talent);
    hero->SetPosyInfo(posyLevel, posys[0], posys[1], posys[2], posys[3]);
    hero->hallow = hallow;
    if (soulArms.id) hero->SetSoulArmsInEctype(soulArms);
    if (soulArmsSkill) hero->SetSoulArmsInCampDungeon(soulArmsSkill);
    hero->SetFateLvl(fateLevel);
    Hero::Bonuses ofSkins;
    std::ranges::copy(skin, ofSkins);
    hero->SetHeroSkinAttrAdd(ofSkins);
    hero->SetProtectorLv(protectorLevel);
    hero->peakExp = peakExp;
    hero->SetTopLevel(peakLevel);
    hero->companion = pet.make();
    return hero;
}

Hero* HeroSpec::makeForBattle() const {
    Hero* hero = make();
    if (!hero) return nullptr;
    keepUntilHome(hero);
    keepUntilHome(hero->companion);
    return hero;
}

Hero* fighterOf(const Hero& own) {
    Hero* fighter = own.Clone();
    if (!fighter) return nullptr;
    fighter->companion = own.companion ? own.companion->Clone() : nullptr;
    keepUntilHome(fighter);
    keepUntilHome(fighter->companion);
    return fighter;
}
