#include "Classes/UI/SoulArms/SoulArmsCards.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Families = 3;  // how many families of heroes who can wear a soul arm are shown at most
constexpr int Awakened = 1;  // the first stage of awakening

// Returns the first awakened hero of the family; null: there is none.
const T_HeroInfo* GetHero(uint16_t mark) {
    for (auto [id, hero] : heroTables().heroes())
        if (hero->Mark == mark && hero->Awake) return hero;
    return nullptr;
}

// Whether the player has no awakened hero of the family.
bool GetHeroGray(uint16_t mark) {
    const auto& heroes = GetMainPlayer()->GetHeroList();
    return std::none_of(heroes.begin(), heroes.end(), [=](const auto& entry) {
        const T_HeroInfo* kind = entry.second->GetHeroInfo();
        return kind && kind->Mark == mark && kind->Awake;
    });
}

}  // namespace

const SoulArmsBaseInfo* soulArmsKind(uint16_t id) { return Player_SoulArms::kinds().find(id); }
const SoulArmsInfoNode* ownSoulArms(uint16_t id) { return GetMainPlayer()->soulArms.GetSoulArm(id); }
const SoulArmsSkillInfo* soulArmsSkill(uint16_t id) { return soulArmsTables().GetSoulArmsSkillInfo(id); }

void showSoulArms(D_Canvas* canvas, const SoulArmsBaseInfo& kind, bool gray) {
    canvas->SetPicture("IconFrame", Player_SoulArms::Instance()->GetSoulArmsFrame(kind.ID));
    canvas->SetPicture("IconImg", kind.Image);
    for (const char* part : {"IconFrame", "IconImg"}) canvas->Find<D_Image>(part)->SetGray(gray);
}

std::string showSoulArmsSkill(D_Canvas* canvas, const SoulArmsSkillInfo* skill) {
    canvas->SetPicture("IconImg", skill ? skill->Image : "ui/res/hero/totem_skill_null.png");
    canvas->SetText("NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    canvas->SetText("LvlLabel", skill ? formatText("%d/%d", int(skill->Lvl), int(skill->MaxLvl)) : "");
    return skill ? GetTextInfo(uint32_t(skill->TextId)) : "";
}

void ShowHeroGray(D_Canvas* canvas, const SoulArmsBaseInfo& kind) {
    const int count = std::min(int(kind.OpenNeed.size()), Families);
    const bool owned = ownSoulArms(kind.ID);
    for (int i = 0; i < Families; ++i) {
        auto* cell = canvas->Find<D_Canvas>(formatText("HeroCanvsTop%d", i));
        cell->setVisible(i < count);
        if (i >= count) continue;
        const uint16_t mark = kind.OpenNeed[size_t(i)];
        const T_HeroInfo* hero = GetHero(mark);
        const bool gray = !owned && GetHeroGray(mark);
        cell->setTag(hero ? hero->Id : 0);
        showHeroKind(cell, hero, gray, {.icon = "HeroImg", .background = "ImgBkg", .name = "LvlLabel"});
        cell->SetPicture("AwakeImg", GetHeroAwakeResources(Awakened));
        cell->Find<D_Image>("AwakeImg")->SetGray(gray);
        // The cells are side by side in the middle of the canvas.
        const float width = cell->getContentSize().width;
        const float first = (canvas->getContentSize().width - width * float(count)) / 2;
        cell->setPositionX(xFromStart(cell, first + width * float(i)));
    }
}
