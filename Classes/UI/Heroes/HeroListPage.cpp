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
enum Grade { Awakened = 1, Purple, Blue, Green };
enum Extra { WithPet = 1, WithVerse };

bool isAt(const Hero& hero, int place) {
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
    switch (Grade(grade)) {
        case Awakened: return kind.Awake;
        case Purple: return kind.Quality == QualityPurple && !kind.Awake;
        case Blue: return kind.Quality == QualityBlue;
        case Green: return kind.Quality == QualityGreen;
    }
    return false;
}

const T_EquipmentLvlInfo* verseOf(const Hero& hero) { return hero.GetEquipmentLvlInfoAdd(); }
bool hasExtra(const Hero& hero, int extra) {
    return extra == WithPet ? hero.companion != nullptr : verseOf(hero) != nullptr;
}

bool isOfRace(const Hero& hero, int race) {
    return hero.GetProtectorLv() > 0 && hero.GetHeroInfo()->Race == race;
}

const struct {
    uint32_t name, firstEntry;  // text ids: the filter, and its first entry, which the other entries follow
    bool (*takes)(const Hero& hero, int entry);
    float folded;  // the list of entries unfolds from this part of its height
} filters[] = {{.name = TextPlace, .firstEntry = TextOnAPorch, .takes = isAt, .folded = 0.2f},
               {.name = TextGrade, .firstEntry = TextAwakened, .takes = hasGrade, .folded = 0.24f},
               {.name = TextCompany, .firstEntry = TextWithAPet, .takes = hasExtra, .folded = 0.32f},
               {.name = TextFolk, .firstEntry = TextLampfolk, .takes = isOfRace, .folded = 0.32f}};
static_assert(std::size(filters) == ByFolk + 1);

}  // namespace

void HeroListPage::attach(FormBase* frame, Effects* effects) {
    m_frame = frame;
    m_effects = effects;
    m_page = frame->get<D_Canvas>("HeroMainCanvs");
    m_heroes = m_page->Find<D_ListBox>("HeroListBoxCanvs.HeroListBox");
    m_catcher = m_page->Find("HeroListBoxCanvs.ImgBkg");
    onTap(
        m_catcher, frame, [this] { foldFilters(); }, Silent);
    onTap(m_page->Find("NumCanvs"), frame, [this] { FunctionHelp::WantToDo(HelpHeroPlace, m_frame); });
    onTap(frame->get("PreferenceImg"), frame, [] { Screens::show("HeroFrame_Preference"); });
    m_page->SetText("HeroListBoxCanvs.Empty.Label", TextAllAreBack);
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

void HeroListPage::setFiltersVisible(bool visible) {
    for (D_Canvas* filter : m_filters) filter->setVisible(visible);
    m_frame->get("PreferenceImg")->setVisible(visible);
    foldFilters();
}

void HeroListPage::show() {
    setFiltersVisible(true);
    m_page->setVisible(true);
    if (!_initMainHeroListBox()) return say(TextNobody);
    for (Guide guide : guides) StepManager::Instance()->CheckGuideByFormShow(guide);
}

void HeroListPage::hide() {
    setFiltersVisible(false);
    if (m_page->isVisible()) keepPlace();
    m_page->setVisible(false);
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
    const int listedHeroes = int(heroes.size());
    const int freePlaces = isFiltered() ? 0 : GetMainPlayer()->GetEmptyHeroGridNum();
    const int placesForSale = !isFiltered() && HeroPlaces::canBuy() ? 1 : 0;
    const int cells = listedHeroes + freePlaces + placesForSale;
    showCounter(listedHeroes);

    constexpr float tolerance = 1.02f;  // the last column still fits if it is cut off by so little
    const int columnWidth = std::max(m_heroes->GetTemplate()->Width(), 1);
    m_columnsInView = std::max(1, int(tolerance * float(m_heroes->Width()) / float(columnWidth)));
    // The cells fill the list page by page, as `listCell` explains. The last page may need fewer columns.
    const int page = m_columnsInView * PerColumn;
    const int columns = cells / page * m_columnsInView + std::min(cells % page, m_columnsInView);
    if (m_keepsPlace)
        buildInPlace(m_heroes, columns);
    else
        m_heroes->Build(columns);
    for (int i = 0; i < cells + page; ++i) {  // also hides the cells that the last page doesn't need
        D_Canvas* cell = listCell(i);
        if (!cell) continue;
        cell->setVisible(i < cells);
        cell->Find("StarImg")->stopActions();
        onTap(cell, m_frame, [this, cell] { tapped(cell->getTag()); });
        if (i < listedHeroes)
            showCell(cell, *heroes[size_t(i)]);
        else if (i < cells)
            MainCanvas_InitHeroGrid(cell, i < listedHeroes + freePlaces ? FreePlace : LockedPlace);
    }
    m_page->Show("HeroListBoxCanvs.Empty", !cells);
    return cells > 0 || !isFiltered();
}

// Returns the cell for an index; null if the list has too few columns. The list is made of columns, but
// heroes fill it page by page: each page is as wide as the view and is filled row by row, and the next page
// is at its right.
D_Canvas* HeroListPage::listCell(int index) const {
    const int page = m_columnsInView * PerColumn, onPage = index % page;
    D_Canvas* column = m_heroes->Data(index / page * m_columnsInView + onPage % m_columnsInView);
    return column ? column->Find<D_Canvas>("HeroCanvs_" + std::to_string(onPage / m_columnsInView + 1))
                  : nullptr;
}

// Shows how many heroes are listed, and how many places the player has. A tap offers another place.
void HeroListPage::showCounter(int heroes) {
    const Player& player = *GetMainPlayer();
    const int places = int(player.GetHeroList().size()) + player.GetEmptyHeroGridNum();
    auto* counter = m_page->Find<D_Canvas>("NumCanvs");
    counter->Find<D_Label>("Label")->SetText(formatText("%d/%d", heroes, places));
    const bool canBuy = !isFiltered() && HeroPlaces::canBuy();
    counter->Find("ImgBk1")->setVisible(canBuy);
    counter->SetTouchEnable(canBuy);
}

// --- Cells

// Lets the stars of heroes who can be promoted glow, one after the other.
void HeroListPage::glint(D_Control* star) {
    constexpr float secondsBetween = 0.15f;
    const auto begin = [this, star] { glowForPromotion(*m_effects, star); };
    star->run(Sequence::create(
        {Delay::create(secondsBetween * float(m_glinting++)), Call::create(bind(star, begin))}));
}

void HeroListPage::showCell(D_Canvas* cell, const Hero& hero) {
    for (D_Control* part : cell->controls()) part->setVisible(true);
    cell->setTag(hero.GetID());
    showHeroHead(cell, hero);
    cell->Show("PlaceImg", false);
    if (hero.IsCanPromotion()) glint(cell->Find("StarImg"));
    cell->Find("LockImg")->setVisible(false);
    cell->Find("HeroLockImg")->setVisible(hero.locked);

    // Pets or verses that were filtered for are shown in place of the talent.
    const int extra = m_filter == ByExtras ? m_entry : 0;
    if (extra)
        for (const char* part : {"talentIconBg", "CareerImg"}) cell->Show(part, false);
    const T_EquipmentLvlInfo* verse = extra == WithVerse ? verseOf(hero) : nullptr;
    auto* inscription = cell->Find<D_Image>("PosyIcon");
    inscription->setVisible(verse);
    if (verse) inscription->SetImage(formatText("icon/Posy/%d.png", verse->Icon));

    const T_HeroInfo* pet = extra == WithPet && hero.companion ? hero.companion->GetHeroInfo() : nullptr;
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

void HeroListPage::tapped(int tag) {
    if (tag > FreePlace && m_chosen) m_chosen(uint32_t(tag));
    if (tag == LockedPlace) FunctionHelp::WantToDo(HelpHeroPlace, m_frame);
}

// --- Filters

void HeroListPage::foldFilters() {
    m_catcher->setVisible(false);
    for (size_t i = 0; i < m_filters.size(); ++i) {
        D_Canvas* filter = m_filters[i];
        auto* choice = filter->Find<D_Canvas>("SelCanvas");
        choice->setVisible(true);
        const int chosen = i == m_filter ? m_entry : 0;
        for (D_Control* picture : choice->controls()) picture->setVisible(picture->getTag() == chosen);
        auto* list = filter->Find("ListCanvas");
        list->stopActions();
        list->setVisible(false);
    }
}

void HeroListPage::unfold(size_t index) {
    D_Canvas* filter = m_filters[index];
    const bool wasOpen = filter->Find("ListCanvas")->isVisible();
    foldFilters();
    if (wasOpen) return;
    if (index == ByFolk) {
        // Heroes only count as members of a race once its guardian is awake, which takes battle power.
        const int32_t power = heroCampTables().campPower();
        if (!GetMainPlayer()->CheckBattlePower(uint32_t(std::max(power, 0)))) return;
    }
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
