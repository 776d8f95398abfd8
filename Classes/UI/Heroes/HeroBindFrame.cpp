#include "Classes/UI/Heroes/HeroBindFrame.h"

#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

constexpr int Slots = 6;  // slots for the heroes, in the order in which they begin a battle
const std::string SaveButton = "CanvsHero.CanvsTop.CanvasRight.CanvasSave";
enum : uint32_t { TextHotKeys = 36550, TextPets = 113004, TextTip = 36551, TextPetTip = 34877 };

bool onPorch(const Hero& hero) { return hero.site; }

}  // namespace

void HeroBindFrame::ShowHero(uint32_t hero) {
    m_hero = hero;
    Show();
}

// Opens with the hero who is posted in the target's building, else with the target's hero.
void HeroBindFrame::ShowFor(const ScreenTarget& target) {
    uint32_t hero = target.hero;
    for (auto [id, owned] : ownHeroes())
        if (target.building && owned->site == target.building) hero = id;
    ShowHero(hero);
}

void HeroBindFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvsHero", "CanvsPet"});
    m_tabs.onChoose([this](int tab) {
        m_tabs.select(tab);
        ReflashPetList();
    });
    const auto slots = HeroPicker::slotsOf(get<D_ListBox>("CanvsHero.CanvsTop.SelectedListBox"), Slots);
    for (size_t i = 0; i < slots.size(); ++i) slots[i]->SetText("NumLabel", std::to_string(i + 1));
    m_hotKeys.attach(this, {.list = "CanvsHero.CanvsBottom.HeroListBox"}, slots,
                     {.limit = Slots, .oneOfAFamily = false, .inOrder = true, .offered = onPorch});
    m_hotKeys.onChanged([this] { enable(SaveButton, m_hotKeys.isChanged()); });
    m_heroes.attach(
        this, {.list = "CanvsPet.HeroInfoCanvs.ListBoxCanvs.HeroListBox", .names = {.icon = "HeroImg"}});
    m_heroes.offer(onPorch);
    m_heroes.onTap([this](uint32_t hero) { select(hero); });
    m_pets.attach(this, get<D_ListBox>("CanvsPet.PetCanvs.PetListBox"));
    onClick(SaveButton, [this] { UpdateData(); });
}

void HeroBindFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Relics));  // `_initData` hides the title
    m_tabs.setText(HotKeys, TextHotKeys);
    m_tabs.setText(Pets, TextPets);
    setText(SaveButton + ".Label", Texts::Save);
    setText("CanvsHero.CanvsTop.CanvasRight.TipLabel", TextTip);
    setText("CanvsPet.PetCanvs.PetTipLabel", TextPetTip);
}

void HeroBindFrame::_initData() {
    FormBase::_initData();
    // The tabs are in place of the title.
    for (const char* part : {"TitleBkgCanvs", "TitleLabel"}) show(part, false);
    _initHeroList();
    m_hotKeys.open(UserLocalData::Instance()->heroes(LocalHeroBinding));
    m_tabs.select(HotKeys);
}

void HeroBindFrame::_doClose() {
    m_glow.stop();
    FormBase::_doClose();
}

// --- The order of heroes

void HeroBindFrame::UpdateData() {
    m_hotKeys.save(LocalHeroBinding);
    enable(SaveButton, false);
    if (m_tabs.selected() == HotKeys) say(Texts::Saved);
}

void HeroBindFrame::_closeClickEvt(D_Control* control) {
    if (m_hotKeys.isChanged()) return FormationAlertFrame::Instance()->Show(FormationHotKeys);
    FormBase::_closeClickEvt(control);
}

void HeroBindFrame::RemoveHero() {
    if (!IsShow()) return;
    m_hotKeys.refresh();
    _initHeroList();
}

// --- Pets

void HeroBindFrame::_initHeroList() {
    m_heroes.open();
    const auto cells = m_heroes.cells();
    if (!m_heroes.cell(m_hero)) m_hero = cells.empty() ? 0 : uint32_t(cells.front()->getTag());
    select(m_hero);
}

void HeroBindFrame::select(uint32_t hero) {
    m_hero = hero;
    for (D_Canvas* cell : m_heroes.cells()) cell->Show("ChoiceImg", uint32_t(cell->getTag()) == hero);
    _setHeroInfo();
    ReflashPetList();
}

void HeroBindFrame::_setHeroInfo() {
    auto* left = get<D_Canvas>("CanvsPet.HeroInfoCanvs.LeftCanvas");
    const Hero* hero = ownHero(m_hero);
    const T_HeroInfo* kind = hero ? hero->GetHeroInfo() : nullptr;
    auto *figure = left->Find<D_Image>("HeroImg"), *stage = left->Find<D_Image>("BkImage");
    left->Show("StarCanvs", kind);
    left->SetText("TitleCanvs.NameLabel", kind ? GetTextInfo(uint32_t(kind->NameID)) : "");
    left->SetText("LvlCanvs.LvlLabel", kind ? std::to_string(hero->GetLvl()) : "");
    left->SetText("LvlCanvs.MaxLvlLabel", kind ? std::to_string(kind->MaxLvl) : "");
    if (!kind) {
        m_glow.stop();
        figure->ClearImage();
        return stage->SetImage("ui/res/soldier/soldier_img_bk.png");
    }
    ShowHeroOnStage(figure, stage, *kind, m_glow);
    ShowHeroStars(left->Find<D_Canvas>("StarCanvs"), hero);
}

void HeroBindFrame::ReflashPetList() {
    if (!IsShow()) return;
    m_pets.show(m_hero);
    showPetOf(ownHero(m_hero), get<D_Canvas>("CanvsPet.PetCanvs.InfoCanvs"));
}

void InstallHeroBindScreens() {
    Screens::add("HeroBindFrame", [] { return HeroBindFrame::Instance(); });
    HeroNews::gone.listen([] { HeroBindFrame::Instance()->RemoveHero(); });
    FormationAlertFrame::on(FormationHotKeys, {.save = [] { HeroBindFrame::Instance()->UpdateData(); },
                                               .leave = [] { HeroBindFrame::Instance()->leave(); }});
}
