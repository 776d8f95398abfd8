#include "Classes/UI/Heroes/HeroHead.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

template <class T>
T* part(D_Canvas* cell, const std::string& name) {
    return name.empty() ? nullptr : dynamic_cast<T*>(cell->GetControl(name));
}

void show(D_Canvas* cell, const std::string& name, const std::string& picture) {
    auto* image = part<D_Image>(cell, name);
    if (!image) return;
    image->setVisible(!picture.empty());
    if (!picture.empty()) image->SetImage(picture);
}

void showText(D_Canvas* cell, const std::string& name, const std::string& text) {
    auto* label = part<D_Label>(cell, name);
    if (!label) return;
    label->setVisible(true);
    label->SetText(text);
}

}  // namespace

void showHeroHead(D_Canvas* cell, const Hero& hero, const HeroHeadNames& names) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    show(cell, names.icon, kind.Icon_s);
    if (auto* background = part<D_Image>(cell, names.background)) {
        background->setVisible(true);
        SetHeroBkgByHero(background, &hero);
    }
    showText(cell, names.level, levelText(hero.GetLvl()));
    showText(cell, names.name, GetTextInfo(uint32_t(kind.NameID)));
    // Hides parts that only some lists fill, after this call.
    for (const char* other : {"BkImg", "LockImg", "HeroLockImg", "PosyIcon", "PetCanvs"})
        if (D_Control* control = cell->GetControl(other)) control->setVisible(false);
    if (D_Control* foot = cell->GetControl("Foot")) foot->setVisible(true);  // `showNoHero` hides it

    D_Canvas* stars = *names.stars ? part<D_Canvas>(cell, names.stars) : cell;
    if (stars && stars->GetControl("StarNumLabel")) {
        stars->setVisible(true);
        stars->Find("StarNumLabel")->setVisible(true);
        ShowHeroStars(stars, &hero);
    }

    const T_SkillInfo* skill = kind.UnFight ? nullptr : skillTables().GetSkillInfo(hero.GetTalentSkillId());
    show(cell, names.talent, skill ? skill->Icon : "");
    if (D_Control* talentBack = cell->GetControl(names.talentBack)) talentBack->setVisible(skill);
    const T_TalentInfo* talent = talentTables().GetTalentInfo(hero.GetTalentID());
    showText(
        cell, "SkillLvl",
        skill && talent ? formatText("%d/%d", skill->Lvl, talentTables().GetTalentMaxLvl(talent->Mark)) : "");
}

void showHeroKind(D_Canvas* cell, const T_HeroInfo* kind, bool gray, const HeroHeadNames& names) {
    show(cell, names.icon, kind ? kind->Icon_s : "");
    if (auto* icon = part<D_Image>(cell, names.icon)) icon->SetGray(gray);
    if (auto* background = part<D_Image>(cell, names.background)) {
        if (kind)
            SetHeroBkg(background, kind);
        else
            SetHeroBkgByRace(background, 0);
        background->SetGray(gray);
    }
    showText(cell, names.name, kind ? GetTextInfo(uint32_t(kind->NameID)) : "");
}

void showNoHero(D_Canvas* cell) {
    cell->SetTouchEnable(false);
    for (D_Control* part : cell->controls())
        part->setVisible(part->GetName() == "BkImg" || part->GetName() == "NumLabel");
}
