#include "Classes/UI/Heroes/HeroListPage.h"

#include <algorithm>

#include "Classes/Data/Gear.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int PerColumn = 3;
enum : uint32_t {
    TextNobody = 34547,
    TextAllAreBack = 991306,
    TextPlace = 34727,
    TextGrade = 34728,
    TextCompany = 36005,
    TextFolk = 125617,
    TextOnAPorch = 990301,
    TextAwakened = 990311,
    TextWithAPet = 990321,
    TextLampfolk = 990331
};

// Tags of cells that have no hero; else the tag is the hero's id.
enum { FreePlace = 0, LockedPlace = -1 };

// The filters, and the numbers of their entries, which are also the tags of the controls. Entry 0 lists all.
enum { ByPlace, ByGrade, ByExtras, ByFolk };
enum Place { AtPorch = 1, AtTower, AtPost, InSandTable, InTeamDungeon };
enum { Awakened = 1, Purple, Blue, Green };
enum { WithPet = 1, WithVerse };

bool stands(const Hero& hero, int place) {
    switch (Place(place)) {
        case AtPorch: return hero.site;
        case AtTower: return hero.tower;
        case AtPost: return hero.totem;
        case InSandTable: return CHeroTeamMgr::Instance()->IsHeroInTeam(TeamSandTable, hero);
        case InTeamDungeon: return CHeroTeamMgr::Instance()->IsHeroInTeam(TeamInDungeon, hero);
    }
    return false;
}

bool hasGrade(const Hero& hero, int grade) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    if (grade == Awakened) return kind.Awake;
    return kind.Quality == Green - grade && !(grade == Purple && kind.Awake);
}

bool hasExtra(const Hero& hero, int extra) {
    return extra == WithPet ? hero.companion != nullptr : hero.GetEquipmentLvlInfoAdd() != nullptr;
}

bool isOfRace(const Hero& hero, int race) {
    return hero.GetProtectorLv() > 0 && hero.GetHeroInfo()->Race == race;
}

const struct {
    uint32_t name, firstEntry;  // text ids: the filter, and its first entry, which the other entries follow
    bool (*takes)(const Hero& hero, int entry);
    float folded;  // the list of entries unfolds from this part of its height
} filters[] = {{TextPlace, TextOnAPorch, stands, 0.2f},
               {TextGrade, TextAwakened, hasGrade, 0.24f},
               {TextCompany, TextWithAPet, hasExtra, 0.32f},
               {TextFolk, TextLampfolk, isOfRace, 0.32f}};
static_assert(std::size(filters) == ByFolk + 1);

}  // namespace

void HeroListPage::attach(FormBase* frame, Effects* effects) {
    m_frame = frame;
    m_effects = effects;
    m_list = frame->get<D_Canvas>("HeroMainCanvs");
    m_heroes = m_list->Find<D_ListBox>("HeroListBoxCanvs.HeroListBox");
    m_catcher = m_list->Find("HeroListBoxCanvs.ImgBkg");
    onTap(
        m_catcher, frame, [this] { foldFilters(); }, Silent);
    onTap(m_list->Find("NumCanvs"), frame, [this] { FunctionHelp::WantToDo(HelpHeroPlace, m_frame); });
    onTap(frame->get("PreferenceImg"), frame, [] { Screens::show("HeroFrame_Preference"); });
    m_list->SetText("HeroListBoxCanvs.Empty.Label", TextAllAreBack);
    for (size_t i = 0; i < m_filters.size(); ++i) {
        D_Canvas* filter = m_filters[i] = frame->get<D_Canvas>("HeroCanvasTab_" + std::to_string(i + 1));
        onTap(filter->Find("CanvasTab"), frame, [this, i] { unfold(i); });
        filter->SetText("SelCanvas.Label", filters[i].name);
        auto* list = filter->Find<D_Canvas>("ListCanvas");
        list->SetText("TitleItem.Label", Texts::All);
        for (D_Control* entry : list->controls()) {
            const int tag = entry->getTag();
            onTap(entry, frame, [this, i, tag] { choose(i, tag); });
            if (auto* canvas = dynamic_cast<D_Canvas*>(entry); canvas && tag > 0)
                canvas->SetText("Label", filters[i].firstEntry + uint32_t(tag) - 1);
        }
    }
}

void HeroListPage::reset(bool newUser) {
    if (newUser) m_keepsPlace = false;
    m_entry = 0;
}

void HeroListPage::show() {
    for (D_Canvas* filter : m_filters) filter->setVisible(true);
    m_frame->get("PreferenceImg")->setVisible(true);
    foldFilters();
    m_list->setVisible(true);
    if (!_initMainHeroListBox()) return say(TextNobody);
    for (Guide guide : guides) StepManager::Instance()->CheckGuideByFormShow(guide);
}

void HeroListPage::hide() {
    for (D_Canvas* filter : m_filters) filter->setVisible(false);
    m_frame->get("PreferenceImg")->setVisible(false);
    foldFilters();
    if (m_list->isVisible()) keepPlace();
    m_list->setVisible(false);
}

void HeroListPage::keepPlace() { m_keepsPlace = true; }

uint32_t HeroListPage::first() const {
    const std::vector<const Hero*> heroes = listed();
    return heroes.empty() ? 0 : uint32_t(heroes.front()->GetID());
}

std::vector<const Hero*> HeroListPage::listed() const {
    // While the bell's guide runs, the hero whom it presents isn't listed.
    constexpr uint16_t firstGuest = MartaRye;
    const bool bellRings = StepManager::Instance()->IsRunning(Guide::HeroAltar);
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) {
        const T_HeroInfo* kind = hero->GetHeroInfo();
        if (!kind || (bellRings && hero->GetBaseID() == firstGuest)) continue;
        if (m_entry && !filters[m_filter].takes(*hero, m_entry)) continue;
        heroes.push_back(hero);
    }
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    return heroes;
}

// Builds the list. Returns false if the filter finds no hero.
bool HeroListPage::_initMainHeroListBox() {
    const std::vector<const Hero*> heroes = listed();
    m_effects->stop();
    m_glinting = 0;
    const int known = int(heroes.size());
    const int free = isFiltered() ? 0 : GetMainPlayer()->GetEmptyHeroGridNum();
    const bool forSale = !isFiltered() && HeroPlaces::canBuy();
    const int cells = known + free + forSale;
    m_counted = known;
    showCounter();

    constexpr float hair = 1.02f;
    const int cellWidth = std::max(m_heroes->GetTemplate()->Width(), 1);
    m_inRow = std::max(1, int(hair * float(m_heroes->Width()) / float(cellWidth)));
    const int page = m_inRow * PerColumn;
    const int columns = cells / page * m_inRow + std::min(cells % page, m_inRow);
    if (m_keepsPlace)
        buildInPlace(m_heroes, columns);
    else
        m_heroes->Build(columns);
    for (int i = 0; i < cells + page; ++i) {
        D_Canvas* cell = listCell(i);
        if (!cell) continue;
        cell->setVisible(i < cells);
        cell->Find("StarImg")->stopActions();
        onTap(cell, m_frame, [this, cell] { tapped(cell->getTag()); });
        if (i < known)
            showCell(cell, *heroes[size_t(i)]);
        else if (i < cells)
            MainCanvas_InitHeroGrid(cell, i < known + free ? FreePlace : LockedPlace);
    }
    m_list->Show("HeroListBoxCanvs.Empty", !cells);
    return cells > 0 || !isFiltered();
}

// Returns the cell for an index. The list is made of columns, but heroes fill it page by page: each page is
// as wide as the view and is filled row by row, and the next page is at its right.
D_Canvas* HeroListPage::listCell(int index) const {
    const int page = m_inRow * PerColumn, onPage = index % page;
    D_Canvas* column = m_heroes->Data(index / page * m_inRow + onPage % m_inRow);
    return column ? column->Find<D_Canvas>("HeroCanvs_" + std::to_string(onPage / m_inRow + 1)) : nullptr;
}

void HeroListPage::showCounter() {
    const Player& player = *GetMainPlayer();
    const int places = int(player.GetHeroList().size()) + player.GetEmptyHeroGridNum();
    auto* counter = m_list->Find<D_Canvas>("NumCanvs");
    counter->Find<D_Label>("Label")->SetText(formatText("%d/%d", m_counted, places));
    counter->Find("ImgBk1")->setVisible(!isFiltered() && HeroPlaces::canBuy());
    counter->SetTouchEnable(!isFiltered() && HeroPlaces::canBuy());
}

// --- Cells

// Lets the stars of heroes who can be promoted glow, one after the other.
void HeroListPage::glint(D_Control* star) {
    constexpr float each = 0.15f;
    const auto begin = [this, star] { glowForPromotion(*m_effects, star); };
    star->run(Sequence::create({Delay::create(each * float(m_glinting++)), Call::create(bind(star, begin))}));
}

void HeroListPage::showCell(D_Canvas* cell, const Hero& hero) {
    for (D_Control* part : cell->controls()) part->setVisible(true);
    cell->setTag(hero.GetID());
    const int extras = m_filter == ByExtras ? m_entry : 0;
    showHeroHead(cell, hero);
    cell->Show("PlaceImg", false);
    if (hero.IsCanPromotion()) glint(cell->Find("StarImg"));
    cell->Find("LockImg")->setVisible(false);
    cell->Find("HeroLockImg")->setVisible(hero.locked);

    // Pets or verses that were filtered for are shown in place of the talent.
    if (extras)
        for (const char* part : {"talentIconBg", "CareerImg"}) cell->Show(part, false);
    const T_EquipmentLvlInfo* verse = extras == WithVerse ? hero.GetEquipmentLvlInfoAdd() : nullptr;
    auto* inscription = cell->Find<D_Image>("PosyIcon");
    inscription->setVisible(verse);
    if (verse) inscription->SetImage(formatText("icon/Posy/%d.png", verse->Icon));

    const T_HeroInfo* pet = extras == WithPet && hero.companion ? hero.companion->GetHeroInfo() : nullptr;
    auto* companion = cell->Find<D_Canvas>("PetCanvs");
    companion->setVisible(pet);
    if (!pet) return;
    companion->Find<D_Image>("Bk")->SetImage(petPicture("ui/res/hero/pet_icon_%d.png", *pet));
    companion->Find<D_Image>("Icon")->SetImage(pet->Icon_s);
}

void HeroListPage::MainCanvas_InitHeroGrid(D_Canvas* cell, int tag) {
    for (D_Control* part : cell->controls()) part->setVisible(false);
    cell->setVisible(true);
    cell->setTag(tag);
    for (const char* part : {"PlaceImg", "BkImg"}) cell->Show(part);
    cell->Find("LockImg")->setVisible(tag == LockedPlace);
}

void HeroListPage::MainCanvas_AddHeroGrid() {
    keepPlace();
    _initMainHeroListBox();
}

void HeroListPage::tapped(int cell) {
    if (cell > FreePlace && m_chosen) m_chosen(uint32_t(cell));
    if (cell == LockedPlace) FunctionHelp::WantToDo(HelpHeroPlace, m_frame);
}

// --- Filters

void HeroListPage::foldFilters() {
    m_catcher->setVisible(false);
    for (size_t i = 0; i < m_filters.size(); ++i) {
        D_Canvas* filter = m_filters[i];
        auto* choice = filter->Find<D_Canvas>("SelCanvas");
        choice->setVisible(true);
        for (D_Control* picture : choice->controls())
            picture->setVisible(picture->getTag() == (i == m_filter ? m_entry : 0));
        auto* list = filter->Find("ListCanvas");
        list->stopActions();
        list->setVisible(false);
    }
}

void HeroListPage::unfold(size_t index) {
    D_Canvas* filter = m_filters[index];
    const bool open = filter->Find("ListCanvas")->isVisible();
    foldFilters();
    if (open) return;
    if (index == ByFolk &&
        !GetMainPlayer()->CheckBattlePower(uint32_t(std::max(heroCampTables().campPower(), 0))))
        return;
    filter->Find("SelCanvas")->setVisible(false);
    m_catcher->setVisible(true);
    auto* list = filter->Find("ListCanvas");
    list->setVisible(true);
    list->setAnchor({0.5f, 1});
    list->setScale(1, filters[index].folded);
    list->run(Sequence::create(
        {ScaleTo::create(0.18f, 1, 1.05f), ScaleTo::create(0.06f, 1, 0.97f), ScaleTo::create(0.03f, 1, 1)}));
}

// Only one filter works at a time.
void HeroListPage::choose(size_t filter, int entry) {
    m_filter = filter;
    m_entry = entry;
    foldFilters();
    m_keepsPlace = false;
    if (!_initMainHeroListBox()) say(TextNobody);
}
