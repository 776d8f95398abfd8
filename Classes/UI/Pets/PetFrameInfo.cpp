// The page about one pet: its skill, its next level, and the hero whom it follows.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/PetTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ButtonGlow = 45, NewHero = 123, NewShape = 124;  // effects
constexpr uint8_t NoHero = 0;                                  // id for pets that follow nobody
enum : uint32_t { TextTop = 44377 };

// The shape into which a pet evolves at its next level; null if it keeps its shape.
const T_HeroInfo* nextShape(const Hero& pet, const T_HeroInfo& shape) {
    const bool evolves = shape.canBePromoted(int(pet.GetLvl()));
    return evolves ? heroTables().GetHeroInfo(uint16_t(shape.NextID)) : nullptr;
}

// The price of a pet's next level; null if it has the highest one, or if `pet` is null.
const T_PetLvlItem* priceOfNextLevel(const Hero* pet) {
    return pet ? petTables().GetPetLvlItem(uint8_t(pet->GetLvl())) : nullptr;
}

}  // namespace

void PetFrame::initInfo() {
    find(m_left, "InfoCanvs.LeftCanvs");
    find(m_base, "InfoCanvs.BaseCanvs");
    onClick("InfoCanvs.LeftCanvs.PreImg", [this] { turn(-1); });
    onClick("InfoCanvs.LeftCanvs.NextImg", [this] { turn(1); });
    onClick("InfoCanvs.LeftCanvs.UpgradeBtn", [this] { askUpgrade(); });
    for (const char* part : {"HeroCanvas", "HeroBk"})
        onClick(std::string("InfoCanvs.LeftCanvs.") + part, [this] {
            if (!pet()) return;
            if (m_tab != PetTabPossession) return ChangeTab(PetTabPossession);
            if (player().GetPossessionHeroByPetId(m_pet)) RequestPetPossessionHero(m_pet, NoHero);
        });
    onClick("InfoCanvs.BaseCanvs.UpgradeCanvs", [this] { practiceClick(); });
    m_skillText.attach(m_base->Find<D_Canvas>("BottomCanvs"),
                       {.label = "LabelContent", .text = "ScrollLabContent"});
    m_upgradePop.attach(this, "CanvasPop", "ShadeBg");
    onClick("CanvasPop.CanvasMain.ComfirmBtn", [this] { upgrade(); });

    const std::string choice = "InfoCanvs.PossessionCanvs.";
    m_heroes.attach(this, {.list = choice + "HeroListBox",
                           .filter = choice + "FilterCanvs.FilterBtn",
                           .cell = "Canvs",
                           .perRow = 4});
    m_heroes.onTap([this](uint32_t hero) { _doPossessionHero(hero); });
    m_heroes.onBuilt([this] { markHeroes(); });
}

void PetFrame::_doPossessionHero(uint32_t hero) {
    if (!pet() || !player().GetHeroById(hero)) return;
    const Hero* now = player().GetPossessionHeroByPetId(m_pet);
    const bool followsHim = now && uint32_t(now->GetID()) == hero;
    RequestPetPossessionHero(m_pet, followsHim ? NoHero : uint8_t(hero));
}

// Marks the pet's hero in the list. Heroes with another pet are grey, and can't be chosen.
void PetFrame::markHeroes() {
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = player().GetHeroById(uint32_t(cell->getTag()));
        const Hero* hisPet = hero ? hero->companion : nullptr;
        const bool taken = hisPet && hisPet != pet();
        cell->Show("ChoiceImg", hisPet && hisPet == pet());
        cell->SetTouchEnable(!taken);
        cell->SetGray(taken);
    }
}

void PetFrame::_updateInfo() {
    if (!pet()) {
        // A pet that has evolved meanwhile has another id.
        if (const Hero* evolved = player().GetPetDateByMarkId(petTables().petFamily(m_pet))) {
            m_pet = evolved->GetBaseID();
            m_news.play(NewShape, m_left->Find("InfoCanvs.Img"));
        }
    }
    if (!kind()) return ChangeTab(PetTabList);
    showLeftPane();
    if (m_tab == PetTabPossession) return markHeroes();
    showStrength();
    showSkill();
}

void PetFrame::showStrength() {
    const Hero* pet = this->pet();
    const T_PetInfo& row = *petTables().GetPetInfo(m_pet);
    auto* top = m_base->Find<D_Canvas>("TopCanvs");
    top->SetText("AtkNum", std::to_string(pet ? pet->GetAttack() : kind()->Attack));
    const Hero* hero = player().GetPossessionHeroByPetId(m_pet);
    // What the pet adds of its hero's attack.
    const int fromHero = hero && row.H_Additional
                             ? int(float(hero->GetAttack() + hero->GetAttackAdd()) * row.H_Additional * 0.01f)
                             : 0;
    top->SetText("AtkNumAdd", fromHero ? formatText("+%d", fromHero) : "");
    top->SetText("AtkAddTip", uint32_t(row.Hero_Text));
    top->SetText("MoveSpeedNum", std::to_string(kind()->Move_Speed));
}

void PetFrame::showSkill() {
    const Hero* pet = this->pet();
    auto* bottom = m_base->Find<D_Canvas>("BottomCanvs");
    const int level = pet ? pet->GetSkillLvl() : 1;
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(kind()->Skill1), uint8_t(level));
    bottom->SetPicture("SkillImg", skill ? skill->Icon : "");
    bottom->SetText("NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    bottom->SetText("LvlLabel", levelTextApart(level));
    m_skillText.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    auto* button = m_base->Find<D_Canvas>("UpgradeCanvs");
    button->setVisible(pet);
    if (pet) button->Find<D_Image>("BkgImg")->SetGray(!canPetLearn(*pet));
}

void PetFrame::practiceClick() {
    const Hero* pet = this->pet();
    if (!pet) return;
    if (canPetLearn(*pet)) return ChangeTab(PetTabLessons);
    sayWhyPetCantLearn(*pet, TextTop);
}

void PetFrame::showLeftPane() {
    const Hero* pet = this->pet();
    const T_HeroInfo& kind = *this->kind();
    auto* card = m_left->Find<D_Canvas>("InfoCanvs");
    card->setTag(m_pet);
    showPet(card, kind, pet);
    D_Control* picture = card->Find("Img");
    picture->stopActions();
    picture->setScale(1);
    if (pet) PlayBreathingAnim(picture);
    card->SetText("Lvl", levelText(pet ? int(pet->GetLvl()) : 1));
    card->Show("UpCanvs", pet);
    m_ready.stop();
    m_upgrade.stop();
    const bool ready = pet && showPetCards(card->Find<D_Canvas>("UpCanvs"), *pet);
    if (ready) m_ready.play(CardsReady, card->Find("UpCanvs.Img"));
    const T_PetLvlItem* last = petTables().GetPetMaxLvlItem();
    const bool canRise = ready && last && int(pet->GetLvl()) < last->Level;
    m_left->Show("UpgradeBtn", canRise);
    if (canRise) m_upgrade.play(ButtonGlow, m_left->Find("UpgradeBtn"));

    const Hero* hero = pet ? player().GetPossessionHeroByPetId(m_pet) : nullptr;
    m_left->Show("HeroBk", pet);
    m_left->Find("HeroBk")->SetTouchEnable(!hero);
    m_left->SetPicture("HeroBk", petPicture("ui/res/Pet/hero_bg_%d.png", kind));
    showPetsHero(m_left->Find<D_Canvas>("HeroCanvas"), hero);
    const uint32_t id = hero ? uint32_t(hero->GetID()) : 0;
    if (id && id != m_shownHero) m_news.add(NewHero, m_left->Find("HeroBk"));
    m_shownHero = id;
}

// --- Upgrading the pet, for cards and dew

void PetFrame::askUpgrade() {
    const Hero* pet = this->pet();
    const T_PetLvlItem* row = priceOfNextLevel(pet);
    if (!row) return;
    const T_HeroInfo& shape = *kind();
    const T_HeroInfo* next = nextShape(*pet, shape);
    auto* page = m_upgradePop.canvas()->Find<D_Canvas>("CanvasMain");
    const int attack = pet->GetAttack();
    // After an evolution, the attack is calculated anew from the next shape.
    const int moreAttack =
        next ? next->Attack + int(pet->GetLvl()) * next->Attack_Grow - attack : shape.Attack_Grow;
    page->SetText("AtkNum", std::to_string(attack));
    page->SetText("AtkNumAdd", formatText("+%d", moreAttack));
    // The percent of its hero's attack that the pet adds.
    const int percent = petTables().GetPetInfo(m_pet)->H_Additional;
    const T_PetInfo* nextPet = next ? petTables().GetPetInfo(next->Id) : nullptr;
    const int morePercent = nextPet ? nextPet->H_Additional - percent : 0;
    page->SetText("AddNum", formatText("%d%%", percent));
    page->Show("AddNumAdd", morePercent > 0);
    page->SetText("AddNumAdd", formatText("+%d%%", morePercent));
    auto* price = page->Find<D_Label>("CrystalCanvas.Label");
    price->SetText(std::to_string(row->Mana));
    price->SetColor(player().GetCrystal() < row->Mana ? Red : White);
    page->SetText("CardCanvas.Label", timesText(petCards(*pet).needed));
    page->SetPicture("CardCanvas.Image", shape.Icon_s);
    m_upgradePop.show();
}

void PetFrame::upgrade() {
    m_upgradePop.hide();
    const Hero* pet = this->pet();
    const T_PetLvlItem* row = priceOfNextLevel(pet);
    if (!row) return;
    if (player().GetCrystal() >= row->Mana) return RequestPetUpGrade(m_pet);
    PayAlertFrame::Instance()->DoPay(PayCrystal, row->Mana, PayUpgradePet, {m_pet}, this);
}
