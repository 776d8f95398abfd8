#include "Classes/UI/Heroes/HeroSiteFrame.h"

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextWatchesElsewhere = 2001,
    TextHero = 10002,
    TextTitle = 10015,
    TextPower = 34261,
    TextOrder = 34876,
    TextNobodyHere = 990306
};
constexpr std::pair<const char*, uint32_t> captions[] = {{"PowerLabel", TextPower},
                                                         {"AtkLabel", Texts::Damage},
                                                         {"HpLabel", Texts::HitPoints},
                                                         {"AtkSpeedLabel", Texts::AttackPause},
                                                         {"MoveSpeedLabel", Texts::WalkingSpeed}};

// The town whose porches the player arranges: his home, or one that he lays out for a mode.
PlayerBase& town() { return HeroPosts::now().owner(); }
bool isHome() { return &town() == GetMainPlayer(); }
std::string bonusText(int32_t value) { return value >= 1 ? formatText("+%d", value) : ""; }

}  // namespace

void HeroSiteFrame::_initUI() {
    FormBase::_initUI();
    m_heroes.attach(this, {.list = "ListBoxCanvs.HeroListBox",
                           .filter = "FilterCanvs.FilterBtn",
                           .names = {.icon = "HeroImg"}});
    m_heroes.offerFor(PorchPost);
    m_heroes.onBuilt([this] { mark(); });
    m_heroes.onTap([this](uint32_t hero) { station(hero); });
    onClick("HeroAltarBtn", [this] {
        const Hero* hero = posted();
        HeroFrame::Instance()->Show();
        if (hero && !StepManager::Instance()->IsRunning(Guide::HeroDevour))
            HeroFrame::Instance()->ShowHeroInfo(hero);
    });
    onClick("HeroBindBtn", [this] { Screens::show("HeroBindFrame", {.building = m_porch}); });
    const auto isPorch = [this](const Building& next) { return next.GetBaseID() == porch()->GetBaseID(); };
    onClick("NextCanvs", [this, isPorch] { Show(goToNextBuilding(m_porch, isPorch)); });
}

void HeroSiteFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    for (auto [label, text] : captions) setText(std::string("AtrCanvs.") + label, text);
    setText("HeroAltarBtn.Label", TextHero);
    setText("HeroBindBtn.Label", TextOrder);
    setText("EmptyCanvs.Label", TextNobodyHere);
}

void HeroSiteFrame::Show(const Building* porch) {
    if (!porch) return;
    m_porch = porch->GetID();
    openOrUpdate();
}

void HeroSiteFrame::ShowFor(const ScreenTarget& target) { Show(town().GetBuilding(target.building)); }

void HeroSiteFrame::_initData() {
    FormBase::_initData();
    for (const char* button : {"HeroAltarBtn", "HeroBindBtn"}) show(button, isHome());
    m_heroes.open();
    _setHeroInfo();
}

void HeroSiteFrame::Refresh() {
    if (!IsShow()) return;
    mark();
    _setHeroInfo();
}

// --- The hero on the porch

const Building* HeroSiteFrame::porch() const { return town().GetBuilding(m_porch); }

const Hero* HeroSiteFrame::posted() const {
    for (const auto& [id, hero] : town().GetHeroList())
        if (m_porch && hero->site == m_porch) return hero;
    return nullptr;
}

void HeroSiteFrame::_setHeroInfo() {
    const Hero* hero = posted();
    const T_HeroInfo* kind = hero ? hero->GetHeroInfo() : nullptr;
    auto* panel = get<D_Canvas>("HeroCanvas");
    panel->setTag(hero ? hero->GetID() : 0);
    show("AtrCanvs", kind);
    show("EmptyCanvs", !kind);
    for (const char* part :
         {"HeroImg", "TitleCanvs", "LvlCanvs", "StarCanvs", "CampImg", "PosyImg", "RunesBkg"})
        panel->Show(part, kind);
    auto* stage = panel->Find<D_Image>("BkImage");
    if (!kind) {
        m_glow.stop();
        return stage->SetImage("ui/res/soldier/soldier_img_bk.png");
    }
    ShowHeroOnStage(panel->Find<D_Image>("HeroImg"), stage, *kind, m_glow);
    SetHeroCampByHero(panel->Find<D_Image>("CampImg"), hero);
    panel->SetText("TitleCanvs.NameLabel", uint32_t(kind->NameID));
    panel->SetText("LvlCanvs.LvlLabel", formatText("%d/%d", int(hero->GetLvl()), int(kind->MaxLvl)));
    ShowHeroStars(panel->Find<D_Canvas>("StarCanvs"), hero);
    showVerses(*hero);
    showValues(*hero, *kind);
    showSkills(*hero);
}

void HeroSiteFrame::showVerses(const Hero& hero) {
    auto* panel = get<D_Canvas>("HeroCanvas");
    const T_EquipmentLvlInfo* inscription =
        GetMainPlayer()->GetBattlePower() >= VersesNeedPower ? hero.inscription() : nullptr;
    panel->Show("PosyImg", inscription);
    panel->Show("RunesBkg", inscription && hero.HasPosys() == RuneWritten);
    if (inscription) panel->SetPicture("PosyImg", formatText("icon/Posy/%d.png", inscription->Icon));
}

void HeroSiteFrame::showValues(const Hero& hero, const T_HeroInfo& kind) {
    const auto write = [this](const char* label, const std::string& text) {
        setText(std::string("AtrCanvs.") + label, text);
    };
    write("PowerNumLabel", std::to_string(hero.GetPower()));
    write("AtkNumLabel", std::to_string(hero.GetAttack()));
    write("AtkNumAddLabel", bonusText(hero.GetAttackAdd()));
    write("HpNumLabel", std::to_string(hero.GetMaxHP()));
    write("HpNumAddLabel", bonusText(hero.GetHpAdd()));
    write("AtkSpeedNumLabel", attackSpeedText(kind.Attack_Speed));
    write("MoveSpeedNumLabel", formatText("%g", double(kind.Move_Speed)));
}

void HeroSiteFrame::showSkills(const Hero& hero) {
    // `highest` is the skill's highest level. If it is 0, only the current one is shown.
    const auto showSkill = [&](const std::string& canvas, uint16_t id, int highest) {
        const T_SkillInfo* skill = skillTables().GetSkillInfo(id);
        show(canvas, skill);
        if (!skill) return;
        const std::string level = std::to_string(skill->Lvl);
        setPicture(canvas + ".IconImg", skill->Icon);
        setText(canvas + ".Lvl", highest ? level + "/" + std::to_string(highest) : level);
    };
    showSkill("AtrCanvs.SkillInfoCanvs", hero.GetSkillId(), HeroSkillLevels(hero));
    const T_TalentInfo* talent = talentTables().GetTalentInfo(hero.GetTalentID());
    showSkill("AtrCanvs.TalentCanvs", hero.GetTalentSkillId(),
              talent ? talentTables().GetTalentMaxLvl(talent->Mark) : 0);
    const T_HeroInfo* pet = hero.companion ? hero.companion->GetHeroInfo() : nullptr;
    show("AtrCanvs.PetCanvs", pet);
    if (!pet) return;
    setPicture("AtrCanvs.PetCanvs.IconImg", pet->Icon_s);
    setText("AtrCanvs.PetCanvs.Lvl", levelText(hero.companion->GetLvl()));
}

// --- Choosing a hero

bool HeroSiteFrame::canPost(const Hero& hero) const {
    const Hero* replaced = posted();
    const int replacedMark = replaced && replaced->GetHeroInfo() ? replaced->GetHeroInfo()->Mark : 0;
    return canStand(town(), hero, PorchPost, replacedMark);
}

void HeroSiteFrame::mark() {
    const Hero* posted = this->posted();
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = town().GetHeroById(uint32_t(cell->getTag()));
        cell->Show("ChoiceImg", hero && hero == posted);
        if (hero) cell->Find<D_Image>("HeroImg")->SetGray(!canPost(*hero));
    }
}

// Posts a hero on the porch; if he is there already, he leaves it.
void HeroSiteFrame::station(uint32_t id) {
    const Hero* hero = town().GetHeroById(id);
    if (!hero || !porch()) return;
    if (!canPost(*hero)) return say(TextWatchesElsewhere);
    HeroPosts::now().station(*porch(), hero == posted() ? nullptr : hero);
}

void InstallHeroSiteScreen() {
    Screens::add("HeroSiteFrame", [] { return HeroSiteFrame::Instance(); });
    HeroNews::stationed.listen([](Building*) { HeroSiteFrame::Instance()->Refresh(); });
}
