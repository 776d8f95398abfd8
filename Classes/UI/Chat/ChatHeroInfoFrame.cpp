#include "Classes/UI/Chat/ChatHeroInfoFrame.h"

#include <memory>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

// A value on the second page: its label and the label's text, and the label with its number.
struct Value {
    const char* label;
    uint32_t text;
    const char* number;
    int attribute;
};
constexpr Value values[] = {
    {"Tenacity", Texts::Tenacity, "TenacityValue", AttrTenacity},
    {"Hit", Texts::Force, "HitValue", AttrHitDamage},
    {"Crit", Texts::LuckyBlows, "CritValue", AttrCritical},
    {"Dodge", Texts::Dodge, "DodgeValue", AttrDodge},
    {"Roquet", Texts::Parry, "RoquetValue", AttrRoquet},
};

std::string bonus(int value) { return value > 0 ? "+" + std::to_string(value) : ""; }

bool mayWriteOn(const Hero& hero) {
    constexpr int mostStarsWithout = 3;  // heroes with more stars can have inscriptions
    const T_InscriptionLvlInfo* level = gearTables().GetInscriptionLvlInfo(hero.GetPosyLvl());
    return hero.fights() && hero.GetHeroInfo()->Star > mostStarsWithout && level && level->LvlMax;
}

}  // namespace

void ChatHeroInfoFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("CanvasMain.CanvasBtn", [this] { turnTo(!m_more); });
    onClick("CanvasFrame.CloseImg", [this] { Close(); });
}

void ChatHeroInfoFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasFrame.TitleLabel", Texts::About);
    for (const Value& value : values)
        setText(std::string("CanvasMain.CanvasPage_2.MoreAtrCanvs.") + value.label, value.text);
}

void ChatHeroInfoFrame::Show(const SOCIAL_HEROINFO& seen, BaseFrame* caller) {
    if (IsShow()) return;
    Hero* hero = makeHero(seen);
    if (!hero) return;
    caller->SetPopFrame(this);
    BaseFrame::Show();
    fill(*hero, seen);
    turnTo(false);
    GameObjectManager::Instance()->DestoryObject(hero);
}

void ChatHeroInfoFrame::turnTo(bool more) {
    m_more = more;
    show("CanvasMain.CanvasPage_1", !more);
    show("CanvasMain.CanvasPage_2", more);
    setText("CanvasMain.CanvasBtn.Label", more ? Texts::Back : Texts::More);
}

void ChatHeroInfoFrame::showPart(const char* canvas, const std::string& picture, const std::string& level) {
    auto* part = get<D_Canvas>(std::string("CanvasMain.CanvasPage_1.SkillCanvs.") + canvas);
    part->Show("Img", !picture.empty());
    part->SetPicture("Img", picture);
    part->SetText("Label", level);
}

void ChatHeroInfoFrame::fill(const Hero& hero, const SOCIAL_HEROINFO& seen) {
    showHeroHead(get<D_Canvas>("CanvasMain.CanvasPage_1.CanvasHero"), hero);
    auto* base = get<D_Canvas>("CanvasMain.CanvasPage_1.BaseAtrCanvs");
    base->SetText("AtkNumLabel", std::to_string(hero.GetAttack()));
    base->SetText("AtkNumAddLabel", bonus(hero.GetAttackAdd()));
    base->SetText("HpNumLabel", std::to_string(hero.GetMaxHP()));
    base->SetText("HpNumAddLabel", bonus(hero.GetHpAdd()));
    auto* more = get<D_Canvas>("CanvasMain.CanvasPage_2.MoreAtrCanvs");
    for (const Value& value : values)
        more->SetText(value.number, std::to_string(hero.GetAttr(value.attribute)));

    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetSkillId());
    showPart("SkillInfoCanvs", skill ? skill->Icon : "",
             skill ? formatText("%d/%d", int(skill->Lvl), HeroSkillLevels(hero)) : "");
    const T_SkillInfo* talent = skillTables().GetSkillInfo(hero.GetTalentSkillId());
    const T_TalentInfo* family = talentTables().GetTalentInfo(hero.GetTalentID());
    showPart("TalentCanvs", talent ? talent->Icon : "",
             talent && family
                 ? formatText("%d/%d", int(talent->Lvl), int(talentTables().GetTalentMaxLvl(family->Mark)))
                 : "");

    const bool open = mayWriteOn(hero);
    const T_EquipmentLvlInfo* inscription = open ? hero.inscription() : nullptr;
    showPart("PosyCanvs",
             inscription ? formatText("icon/Posy/%d.png", inscription->Icon)
             : open      ? "icon/Posy/000.png"
                         : "ui/res/hero/posy_item_lock.png",
             inscription ? formatText("%d/%d", int(inscription->Lvl),
                                      int(gearTables().GetEquipmentFamily(inscription->Id)->Levels.size()))
                         : "");
    show("CanvasMain.CanvasPage_1.SkillCanvs.PosyCanvs.Bkg", inscription && hero.HasPosys() == RuneWritten);

    const SoulArmsSkillInfo* arms = soulArmsTables().GetSoulArmsSkillInfo(seen.soulArmsSkill);
    showPart("SoulArmsCanvs", arms ? arms->Image : "",
             arms ? formatText("%d/%d", int(arms->Lvl), int(arms->MaxLvl)) : "");
    show("CanvasMain.CanvasPage_1.SkillCanvs.SoulArmsCanvs.ImgNo", !arms);
}
