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

constexpr int CardsReady = 127, ButtonGlow = 45, NewHero = 123, NewShape = 124;  // effects
enum : uint32_t { TextNeedsLevel = 113039, TextTop = 44377 };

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
            if (player().GetPossessionHeroByPetId(m_pet)) RequestPetPossessionHero(m_pet, 0);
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
    RequestPetPossessionHero(m_pet, uint8_t(now && uint32_t(now->GetID()) == hero ? 0 : hero));
}

// Marks the pet's hero in the list. Heroes with another pet are grey, and can't be chosen.
void PetFrame::markHeroes() {
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = player().GetHeroById(uint32_t(cell->getTag()));
        const Hero* follower = hero ? hero->companion : nullptr;
        const bool taken = follower && follower != pet();
        cell->Show("ChoiceImg", follower && follower == pet());
        cell->SetTouchEnable(!taken);
        cell->SetGray(taken);
    }
}

void PetFrame::_updateInfo() {
    if (!pet()) {
        const T_PetInfo* row = petTables().GetPetInfo(m_pet);
        if (const Hero* evolved = row ? player().GetPetDateByMarkId(row->Mark) : nullptr) {
            m_pet = evolved->GetBaseID();
            m_news.play(NewShape, m_left->Find("InfoCanvs.Img"));
        }
    }
    if (!kind()) return ChangeTab(PetTabList);
    showLeftPane();
    if (m_tab == PetTabPossession) return markHeroes();

    const Hero* pet = this->pet();
    const T_PetInfo& row = *petTables().GetPetInfo(m_pet);
    auto* top = m_base->Find<D_Canvas>("TopCanvs");
    top->SetText("AtkNum", std::to_string(pet ? pet->GetAttack() : kind()->Attack));
    const Hero* hero = player().GetPossessionHeroByPetId(m_pet);
    const int more = hero && row.H_Additional
                         ? int(float(hero->GetAttack() + hero->GetAttackAdd()) * row.H_Additional * 0.01f)
                         : 0;
    top->SetText("AtkNumAdd", more ? formatText("+%d", more) : "");
    top->SetText("AtkAddTip", uint32_t(row.Hero_Text));
    top->SetText("MoveSpeedNum", std::to_string(kind()->Move_Speed));

    auto* bottom = m_base->Find<D_Canvas>("BottomCanvs");
    const int level = pet ? pet->GetSkillLvl() : 1;
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(kind()->Skill1), uint8_t(level));
    bottom->SetPicture("SkillImg", skill ? skill->Icon : "");
    bottom->SetText("NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    bottom->SetText("LvlLabel", levelTextApart(level));
    m_skillText.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    showPractice();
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
    const bool ready = pet && showPetCards(card->Find<D_Canvas>("UpCanvs"), *pet) >= 100;
    if (ready) m_ready.play(CardsReady, card->Find("UpCanvs.Img"));
    const T_PetLvlItem* last = petTables().GetPetMaxLvlItem();
    const bool rises = ready && last && int(pet->GetLvl()) < last->Level;
    m_left->Show("UpgradeBtn", rises);
    if (rises) m_upgrade.play(ButtonGlow, m_left->Find("UpgradeBtn"));

    const Hero* hero = pet ? player().GetPossessionHeroByPetId(m_pet) : nullptr;
    m_left->Show("HeroBk", pet);
    m_left->Find("HeroBk")->SetTouchEnable(!hero);
    m_left->SetPicture("HeroBk", petPicture("ui/res/Pet/hero_bg_%d.png", kind));
    showPetsHero(m_left->Find<D_Canvas>("HeroCanvas"), hero);
    const uint32_t id = hero ? uint32_t(hero->GetID()) : 0;
    if (id && id != m_shownHero) m_news.add(NewHero, m_left->Find("HeroBk"));
    m_shownHero = id;
}

// --- The pet's skill

void PetFrame::showPractice() {
    const Hero* pet = this->pet();
    auto* button = m_base->Find<D_Canvas>("UpgradeCanvs");
    button->setVisible(pet);
    if (!pet) return;
    const int highest = std::min(_getPetMaxSkillLvl(*pet), PetSkillLevels());
    button->Find<D_Image>("BkgImg")->SetGray(pet->GetSkillLvl() >= highest);
}

void PetFrame::practiceClick() {
    const Hero* pet = this->pet();
    if (!pet) return;
    const int level = pet->GetSkillLvl(), cap = _getPetMaxSkillLvl(*pet), top = PetSkillLevels();
    if (level < std::min(cap, top)) return ChangeTab(PetTabLessons);
    const T_PetSkillLvlItem* next = level < top ? petTables().GetPetSkillLvlItem(uint8_t(cap + 1)) : nullptr;
    say(next ? formatText(GetTextInfo(TextNeedsLevel), int(next->Petlev)) : GetTextInfo(TextTop));
}

// --- Upgrading the pet, for cards and dew

void PetFrame::askUpgrade() {
    const Hero* pet = this->pet();
    const T_PetLvlItem* row = pet ? petTables().GetPetLvlItem(uint8_t(pet->GetLvl())) : nullptr;
    if (!row) return;
    const T_HeroInfo& now = *kind();
    const T_HeroInfo* next = now.NextID && int(pet->GetLvl()) >= now.MaxLvl
                                 ? heroTables().GetHeroInfo(uint16_t(now.NextID))
                                 : nullptr;
    auto* page = m_upgradePop.canvas()->Find<D_Canvas>("CanvasMain");
    const int attack = pet->GetAttack();
    const int more = next ? next->Attack + int(pet->GetLvl()) * next->Attack_Grow - attack : now.Attack_Grow;
    page->SetText("AtkNum", std::to_string(attack));
    page->SetText("AtkNumAdd", formatText("+%d", more));
    const T_PetInfo *share = petTables().GetPetInfo(m_pet),
                    *nextShare = next ? petTables().GetPetInfo(next->Id) : nullptr;
    const int better = nextShare ? nextShare->H_Additional - share->H_Additional : 0;
    page->SetText("AddNum", formatText("%d%%", int(share->H_Additional)));
    page->Show("AddNumAdd", better > 0);
    page->SetText("AddNumAdd", formatText("+%d%%", better));
    auto* price = page->Find<D_Label>("CrystalCanvas.Label");
    price->SetText(std::to_string(row->Mana));
    price->SetColor(player().GetCrystal() < row->Mana ? Red : White);
    page->SetText("CardCanvas.Label", timesText(row->cards + (pet->GetLvl() == 1)));
    page->SetPicture("CardCanvas.Image", now.Icon_s);
    m_upgradePop.show();
}

void PetFrame::upgrade() {
    m_upgradePop.hide();
    const Hero* pet = this->pet();
    const T_PetLvlItem* row = pet ? petTables().GetPetLvlItem(uint8_t(pet->GetLvl())) : nullptr;
    if (!row) return;
    if (player().GetCrystal() >= row->Mana) return RequestPetUpGrade(m_pet, false);
    PayAlertFrame::Instance()->DoPay(PayCrystal, row->Mana, PayUpgradePet, {m_pet}, this);
}
