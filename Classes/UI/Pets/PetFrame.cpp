#include "Classes/UI/Pets/PetFrame.h"

#include <algorithm>
#include <set>

#include "Classes/Data/PetTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Pets/PetAddHelpFrame.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

// The window's two tabs open the pages about all pets or, while one pet is shown, the pages about this pet.
constexpr int Left = 0, Right = 1;
constexpr E_PetFrameTab PagesOfAll[] = {PetTabList, PetTabHabits},
                        PagesOfOne[] = {PetTabInfo, PetTabPossession};

enum : uint32_t {
    TextPickSome = 34263,
    TextGrow = 34444,
    TextByGift = 34685,
    TextTogether = 113001,
    TextPets = 113004,
    TextHero = 113005,
    TextInBattle = 113032,
    TextPetSkill = 113033,
    TextAttack = 113045,
    TextCosts = 113046,
    TextNotYet = 113057,
    TextFromItsHero = 113065
};

// Sorts pets by grade, the best first.
bool SortPet(const T_PetInfo* a, const T_PetInfo* b) {
    return std::tuple(-a->hero->Quality, a->Id) < std::tuple(-b->hero->Quality, b->Id);
}

}  // namespace

void PetFrame::_initUI() {
    FormBase::_initUI();
    find(m_pets, "MainCanvs.PetListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) {
        if (m_tab == PetTabLessons) return;
        if (!isAboutOnePet()) return ChangeTab(PagesOfAll[tab]);
        if (tab == Right && !pet()) return say(TextNotYet);
        ChangeTab(PagesOfOne[tab]);
    });
    onClick("BackImg", [this] { back(); });
    onClick("HelpCanvas", [this] { PetAddHelpFrame::Instance()->Show(this); });
    onClick("MainCanvs.BtnGuideHelp", [] { Screens::show("GuideFrameStaticHelp", {.tab = HelpPet}); });
    initHabits();
    initInfo();
    m_lessons.attach(this);
}

void PetFrame::Show() {
    m_pet = 0;
    m_tab = PetTabList;
    FormBase::Show();
}

void PetFrame::ShowFor(const ScreenTarget& target) {
    if (target.id) return ShowPetUpdate(uint16_t(target.id), PetTabInfo);
    Show();
    if (target.tab == PetTabHabits) ChangeTab(PetTabHabits);
}

void PetFrame::ShowPetUpdate(uint16_t pet, E_PetFrameTab tab) {
    if (!IsShow()) Show();
    m_pet = pet;
    m_tab = tab;
    showTab();
}

void PetFrame::ShowFrame() {
    FormBase::ShowFrame();
    m_upgradePop.hide();
}

void PetFrame::_initData() {
    FormBase::_initData();
    m_heroes.removeFilter();
    m_upgradePop.hide();
    showTab();
}

void PetFrame::_doClose() {
    for (Effects* effects : {&m_ready, &m_upgrade, &m_news}) effects->stop();
    m_lessons.stop();
    FormBase::_doClose();
}

Hero* PetFrame::pet() const { return player().GetPetDateById(m_pet); }
const T_HeroInfo* PetFrame::kind() const {
    const T_PetInfo* row = petTables().GetPetInfo(m_pet);
    return row ? row->hero : nullptr;
}

// --- Pages

void PetFrame::ChangeTab(E_PetFrameTab tab) {
    if (tab == m_tab) return;
    m_tab = tab;
    showTab();
}

void PetFrame::showTab() {
    for (Effects* effects : {&m_ready, &m_upgrade, &m_news}) effects->stop();
    m_habitPop.hide();
    m_lessons.hide();
    const bool one = isAboutOnePet(), lessons = m_tab == PetTabLessons;
    show("MainCanvs", m_tab == PetTabList);
    show("AddCanvs", m_tab == PetTabHabits);
    show("InfoCanvs", one);
    show("InfoCanvs.BaseCanvs", m_tab == PetTabInfo);
    show("InfoCanvs.PossessionCanvs", m_tab == PetTabPossession);
    show("BackImg", one || lessons);
    show("HelpCanvas", m_tab == PetTabHabits);
    m_tabs.show(Right, !lessons);
    m_tabs.setText(Left, lessons ? Texts::Practice : TextPets);
    m_tabs.setText(Right, one ? TextHero : TextTogether);
    m_tabs.select(m_tab == PetTabHabits || m_tab == PetTabPossession ? Right : Left);
    if (lessons) return pet() ? m_lessons.show(m_pet) : ChangeTab(PetTabList);
    if (m_tab == PetTabPossession) m_heroes.build();
    Refresh();
}

void PetFrame::Refresh() {
    if (!IsShow()) return;
    switch (m_tab) {
        case PetTabList: return _updateMain();
        case PetTabHabits: return _updateAdd();
        case PetTabInfo:
        case PetTabPossession: return _updateInfo();
        case PetTabLessons: return pet() ? m_lessons.refresh() : ChangeTab(PetTabList);
    }
}

void PetFrame::back() { ChangeTab(m_tab == PetTabLessons ? PetTabInfo : PetTabList); }

void PetFrame::turn(int step) {
    std::vector<uint16_t> pets = listed();
    if (m_tab == PetTabPossession)
        std::erase_if(pets, [](uint16_t id) { return !player().GetPetDateById(id); });
    const auto at = std::find(pets.begin(), pets.end(), m_pet);
    if (at == pets.end()) return;
    const int count = int(pets.size());
    m_pet = pets[size_t((int(at - pets.begin()) + count + step) % count)];
    m_heroes.build();
    Refresh();
}

// --- The list: the player's pets, then one pet of each family that he doesn't have

std::vector<uint16_t> PetFrame::listed() const {
    std::vector<const Hero*> own;
    std::set<int> families;
    for (auto [id, pet] : player().GetPetList())
        if (pet->GetHeroInfo() && families.insert(petTables().petFamily(id)).second) own.push_back(pet);
    std::stable_sort(own.begin(), own.end(), SortHero);
    std::vector<const T_PetInfo*> others;
    for (auto [id, row] : petTables().pets())
        if (row->hero && families.insert(row->Mark).second) others.push_back(row);
    std::stable_sort(others.begin(), others.end(), SortPet);
    std::vector<uint16_t> pets;
    for (const Hero* pet : own) pets.push_back(pet->GetBaseID());
    for (const T_PetInfo* row : others) pets.push_back(row->Id);
    return pets;
}

void PetFrame::_updateMain() {
    m_ready.stop();
    const std::vector<uint16_t> pets = listed();
    buildInPlace(m_pets, int(pets.size()));
    for (int i = 0; i < m_pets->Count(); ++i) {
        const uint16_t id = pets[size_t(i)];
        const T_PetInfo& row = *petTables().GetPetInfo(id);
        const Hero* pet = player().GetPetDateById(id);
        auto* card = m_pets->Data(i)->Find<D_Canvas>("ItemCanvs");
        card->setTag(id);
        card->RemoveAllEvent();
        onTap(card, this, [this, id] {
            m_pet = id;
            ChangeTab(PetTabInfo);
        });
        showPet(card, *row.hero, pet);
        PlayBreathingAnim(card->Find("Img"));
        card->SetText("Lvl", pet ? levelText(pet->GetLvl()) : "");
        card->Show("LvlBk", pet);
        card->Show("UpCanvs", pet);
        if (pet && showPetCards(card->Find<D_Canvas>("UpCanvs"), *pet))
            m_ready.add(CardsReady, card->Find("UpCanvs.Img"));
        card->SetPicture("HeroBk", petPicture("ui/res/Pet/hero_bg_%d.png", *row.hero));
        showPetsHero(card->Find<D_Canvas>("HeroCanvas.Info"), player().GetPossessionHeroByPetId(id));
        card->Show("GetByGiftBagCanvs", row.FromID > 0);
        card->SetText("GetByGiftBagCanvs.Txt", TextByGift);
    }
}

void PetFrame::_setText() {
    FormBase::_setText();
    setText("MainCanvs.BtnGuideHelp.Label", Texts::Help);
    const std::pair<const char*, uint32_t> texts[] = {
        {"InfoCanvs.BaseCanvs.TopCanvs.TitleCanvas.Label", TextInBattle},
        {"InfoCanvs.BaseCanvs.BottomCanvs.TitleCanvas.Label", TextPetSkill},
        {"InfoCanvs.BaseCanvs.UpgradeCanvs.Label", Texts::Practice},
        {"InfoCanvs.LeftCanvs.UpgradeBtn.Label", TextGrow},
        {"UpGradeCanvs.InfoCanvs.UpgradeCanvs.Label", Texts::Improve},
        {"UpGradeCanvs.InfoCanvs.QuickAddCanvs.Label", TextPickSome},
        {"UpGradeCanvs.InfoCanvs.HeroAdd.Label", Texts::Heroes},
        {"UpGradeCanvs.InfoCanvs.PropsAdd.Label", Texts::Books},
        {"CanvasPop.TitleLabel", Texts::OneMoment},
        {"CanvasPop.CanvasMain.Label_1", TextAttack},
        {"CanvasPop.CanvasMain.Label_2", TextCosts},
        {"CanvasPop.CanvasMain.Label_3", TextFromItsHero},
        {"CanvasPop.CanvasMain.ComfirmBtn.Label", Texts::Ok}};
    for (auto [label, text] : texts) setText(label, text);
}
