#include "Classes/UI/Chat/ChatHeroInfoFrame.h"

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

const std::string Parts = "CanvasMain.CanvasPage_1.SkillCanvs.";
const std::string SecondPageValues = "CanvasMain.CanvasPage_2.MoreAtrCanvs.";

// A value on the second page. The label with its number has the same name and "Value" at the end.
struct Value {
    const char* label;
    uint32_t text;
    int attribute;
};
constexpr Value values[] = {
    {"Tenacity", Texts::Tenacity, AttrTenacity}, {"Hit", Texts::Force, AttrHitDamage},
    {"Crit", Texts::LuckyBlows, AttrCritical},   {"Dodge", Texts::Dodge, AttrDodge},
    {"Roquet", Texts::Parry, AttrRoquet},
};

std::string bonusText(int bonus) { return bonus > 0 ? "+" + std::to_string(bonus) : ""; }
std::string levelText(int level, int highest) { return formatText("%d/%d", level, highest); }

bool mayHaveInscription(const Hero& hero) {
    constexpr int fewestStars = 4;
    const T_InscriptionLvlInfo* level = gearTables().GetInscriptionLvlInfo(hero.GetPosyLvl());
    return hero.fights() && hero.GetHeroInfo()->Star >= fewestStars && level && level->LvlMax;
}

}  // namespace

void ChatHeroInfoFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("CanvasMain.CanvasBtn", [this] { turnTo(m_page == 1 ? 2 : 1); });
    onClick("CanvasFrame.CloseImg", [this] { Close(); });
}

void ChatHeroInfoFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasFrame.TitleLabel", Texts::About);
    for (const Value& value : values) setText(SecondPageValues + value.label, value.text);
}

void ChatHeroInfoFrame::Show(const SOCIAL_HEROINFO& seen, BaseFrame* caller) {
    if (IsShow()) return;
    Hero* hero = makeHero(seen);
    if (!hero) return;
    caller->SetPopFrame(this);
    BaseFrame::Show();
    showValues(*hero);
    showSkills(*hero);
    showInscription(*hero);
    showSoulArms(seen.soulArmsSkill);
    turnTo(1);
    GameObjectManager::Instance()->DestoryObject(hero);
}

void ChatHeroInfoFrame::turnTo(int page) {
    m_page = page;
    show("CanvasMain.CanvasPage_1", page == 1);
    show("CanvasMain.CanvasPage_2", page == 2);
    setText("CanvasMain.CanvasBtn.Label", page == 1 ? Texts::More : Texts::Back);
}

void ChatHeroInfoFrame::showValues(const Hero& hero) {
    showHeroHead(get<D_Canvas>("CanvasMain.CanvasPage_1.CanvasHero"), hero);
    auto* first = get<D_Canvas>("CanvasMain.CanvasPage_1.BaseAtrCanvs");
    first->SetText("AtkNumLabel", std::to_string(hero.GetAttack()));
    first->SetText("AtkNumAddLabel", bonusText(hero.GetAttackAdd()));
    first->SetText("HpNumLabel", std::to_string(hero.GetMaxHP()));
    first->SetText("HpNumAddLabel", bonusText(hero.GetHpAdd()));
    for (const Value& value : values)
        setText(SecondPageValues + value.label + "Value", std::to_string(hero.GetAttr(value.attribute)));
}

// --- What the hero has learned and wears: a picture and "level/highest level"

void ChatHeroInfoFrame::showPart(const char* canvas, const std::string& picture, const std::string& level) {
    auto* part = get<D_Canvas>(Parts + canvas);
    part->Show("Img", !picture.empty());
    part->SetPicture("Img", picture);
    part->SetText("Label", level);
}

void ChatHeroInfoFrame::showSkills(const Hero& hero) {
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetSkillId());
    const std::string skillLevel = skill ? levelText(skill->Lvl, HeroSkillLevels(hero)) : "";
    showPart("SkillInfoCanvs", skill ? skill->Icon : "", skillLevel);

    const T_SkillInfo* talentSkill = skillTables().GetSkillInfo(hero.GetTalentSkillId());
    const T_TalentInfo* talent = talentTables().GetTalentInfo(hero.GetTalentID());
    std::string talentLevel;
    if (talentSkill && talent)
        talentLevel = levelText(talentSkill->Lvl, int(talentTables().GetTalentMaxLvl(talent->Mark)));
    showPart("TalentCanvs", talentSkill ? talentSkill->Icon : "", talentLevel);
}

// Shows the hero's verse or rune.
void ChatHeroInfoFrame::showInscription(const Hero& hero) {
    const bool mayHaveOne = mayHaveInscription(hero);
    const T_EquipmentLvlInfo* inscription = mayHaveOne ? hero.inscription() : nullptr;
    if (inscription) {
        const auto levels = int(gearTables().GetEquipmentFamily(inscription->Id)->Levels.size());
        showPart("PosyCanvs", formatText("icon/Posy/%d.png", inscription->Icon),
                 levelText(inscription->Lvl, levels));
    } else {
        showPart("PosyCanvs", mayHaveOne ? "icon/Posy/000.png" : "ui/res/hero/posy_item_lock.png", "");
    }
    show(Parts + "PosyCanvs.Bkg", inscription && hero.HasPosys() == RuneWritten);
}

void ChatHeroInfoFrame::showSoulArms(uint16_t skillId) {
    const SoulArmsSkillInfo* skill = soulArmsTables().GetSoulArmsSkillInfo(skillId);
    showPart("SoulArmsCanvs", skill ? skill->Image : "", skill ? levelText(skill->Lvl, skill->MaxLvl) : "");
    show(Parts + "SoulArmsCanvs.ImgNo", !skill);
}
