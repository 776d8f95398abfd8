// The list of the player's heroes: three in a column, with filters above and free places behind them.
#include "Classes/Data/Gear.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int PerColumn = 3;
enum : uint32_t { TextNobody = 34547, TextAll = 42022 };

// What a cell's tag says when it isn't a hero's id.
enum { FreePlace = 0, LockedPlace = -1 };

// The filters, and what their entries keep.
enum { ByPlace, ByGrade, ByExtras, ByFolk };
enum { AtPorch = 1, AtTower, AtPost, InSandTable, InTeamDungeon };
enum { Awakened = 1, Purple, Blue, Green };
enum { WithPet = 1, WithVerse };

bool stands(const Hero& hero, int place) {
    switch (place) {
        case AtPorch: return hero.site;
        case AtTower: return hero.tower;
        case AtPost: return hero.totem;
        case InSandTable: return CHeroTeamMgr::Instance()->IsHeroInTeam(TeamSandTable, hero);
        default: return CHeroTeamMgr::Instance()->IsHeroInTeam(TeamInDungeon, hero);
    }
}

bool hasGrade(const T_HeroInfo& kind, int grade) {
    if (grade == Awakened) return kind.Awake;
    return kind.Quality == Green - grade && !(grade == Purple && kind.Awake);
}

bool isOfFolk(const Hero& hero, int folk) {
    return hero.GetProtectorLv() > 0 && hero.GetHeroInfo()->Race == folk;
}

bool canBuyPlaces() {
    return GetMainPlayer()->GetUnlockedHeroGridNum() < heroTables().heroHeader().MaxChargeHeroNum;
}

}  // namespace

void HeroFrame::initList() {
    find(m_heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox");
    find(m_catcher, "HeroMainCanvs.HeroListBoxCanvs.ImgBkg");
    onClick(m_catcher, &HeroFrame::_formClick, Silent);
    onClick("HeroMainCanvs.NumCanvs", &HeroFrame::_unLockHeroGrid);
    onClick("PreferenceImg", &HeroFrame::_preferenceClickEvt);
    constexpr uint32_t names[] = {34727, 34728, 36005, 125617};
    constexpr uint32_t entryNames[] = {990301, 990311, 990321, 990331};  // of the first entries
    for (size_t i = 0; i < m_filters.size(); ++i) {
        find(m_filters[i], "HeroCanvasTab_" + std::to_string(i + 1));
        onClick(m_filters[i]->Find("CanvasTab"), &HeroFrame::_heroTabClickEvt);
        m_filters[i]->Find<D_Label>("SelCanvas.Label")->SetTextId(names[i]);
        auto* list = m_filters[i]->Find<D_Canvas>("ListCanvas");
        list->Find<D_Label>("TitleItem.Label")->SetTextId(TextAll);
        for (D_Control* entry : list->controls()) {
            onClick(entry, &HeroFrame::_heroTabItemClickEvt);
            if (entry->getTag() > 0)
                static_cast<D_Canvas*>(entry)->Find<D_Label>("Label")->SetTextId(
                    entryNames[i] + uint32_t(entry->getTag()) - 1);
        }
    }
}

void HeroFrame::_showHeroMain(bool show) {
    if (!show && m_list->isVisible()) m_listOffset = m_heroes->GetViewOffset().x;
    m_list->setVisible(show);
    if (!show) return;
    if (D_Control* title = optional("TitleBkgCanvs")) title->setVisible(true);
    if (m_pTitleLabel) m_pTitleLabel->setVisible(true);
    if (!_initMainHeroListBox()) return say(TextNobody);
    for (Guide guide : {Guide::HeroDevour, Guide::HeroPromotion, Guide::HeroAwake})
        StepManager::Instance()->CheckGuideByFormShow(guide);
}

bool HeroFrame::isFiltered() const {
    return std::any_of(m_filters.begin(), m_filters.end(), [](D_Canvas* filter) { return filter->getTag(); });
}

std::vector<const Hero*> HeroFrame::listed() const {
    const int place = m_filters[ByPlace]->getTag(), grade = m_filters[ByGrade]->getTag(),
              extras = m_filters[ByExtras]->getTag(), folk = m_filters[ByFolk]->getTag();
    // Who came at the first ring of the bell is presented there first.
    constexpr uint16_t firstGuest = 211;
    const bool bellRings = StepManager::Instance()->IsRunning(Guide::HeroAltar);
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) {
        const T_HeroInfo* kind = hero->GetHeroInfo();
        if (!kind || (bellRings && hero->GetBaseID() == firstGuest)) continue;
        if (place && !stands(*hero, place)) continue;
        if (grade && !hasGrade(*kind, grade)) continue;
        if (extras == WithPet && !hero->companion) continue;
        if (extras == WithVerse && !hero->GetEquipmentLvlInfoAdd()) continue;
        if (folk && !isOfFolk(*hero, folk)) continue;
        heroes.push_back(hero);
    }
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    return heroes;
}

// True when there is something to see, or nothing was filtered out.
bool HeroFrame::_initMainHeroListBox() {
    const std::vector<const Hero*> heroes = listed();
    StopHeroEffect();
    const int known = int(heroes.size());
    const int free = isFiltered() ? 0 : GetMainPlayer()->GetEmptyHeroGridNum();
    const bool forSale = !isFiltered() && canBuyPlaces();
    const int cells = known + free + forSale;
    m_counted = known;
    showCounter();

    m_heroes->Build((cells + PerColumn - 1) / PerColumn, m_listOffset.has_value(),
                    {m_listOffset.value_or(0), 0});
    for (int i = 0; i < m_heroes->Count() * PerColumn; ++i) {
        D_Canvas* cell = listCell(i);
        cell->setVisible(i < cells);
        onClick(cell, &HeroFrame::_clickMainHeroListEvt);
        if (i < known)
            showCell(cell, *heroes[size_t(i)]);
        else if (i < cells)
            MainCanvas_InitHeroGrid(cell, i < known + free ? FreePlace : LockedPlace);
    }
    if (!hero() && known) _initHero(heroes.front());
    return cells > 0 || !isFiltered();
}

D_Canvas* HeroFrame::listCell(int index) const {
    D_Canvas* column = m_heroes->Data(index / PerColumn);
    return column->Find<D_Canvas>("HeroCanvs_" + std::to_string(index % PerColumn + 1));
}

void HeroFrame::showCounter() {
    const Player& player = *GetMainPlayer();
    const int places = int(player.GetHeroList().size()) + player.GetEmptyHeroGridNum();
    auto* counter = m_list->Find<D_Canvas>("NumCanvs");
    counter->Find<D_Label>("Label")->SetText(formatText("%d/%d", m_counted, places));
    counter->Find("ImgBk1")->setVisible(!isFiltered() && canBuyPlaces());
    counter->SetTouchEnable(!isFiltered() && canBuyPlaces());
}

// --- Cells

void HeroFrame::showCell(D_Canvas* cell, const Hero& hero) {
    for (D_Control* part : cell->controls()) part->setVisible(true);
    cell->setTag(hero.GetID());
    const int extras = m_filters[ByExtras]->getTag();
    showHeroHead(cell, hero);
    if (hero.IsCanPromotion())
        for (int effect : {17, 18}) play(effect, cell->Find("StarImg"));
    cell->Find("LockImg")->setVisible(false);
    cell->Find("HeroLockImg")->setVisible(hero.locked);

    // What the filter asks for stands in the place of his talent.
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
    companion->Find<D_Image>("Bk")->SetImage(
        formatText("ui/res/hero/pet_icon_%d.png", pet->Quality == 2 ? 2 : 1));
    companion->Find<D_Image>("Icon")->SetImage(pet->Icon_s);
}

void HeroFrame::MainCanvas_InitHeroGrid(D_Canvas* cell, int tag) {
    for (D_Control* part : cell->controls()) part->setVisible(false);
    cell->setVisible(true);
    cell->setTag(tag);
    cell->Find("BkImg")->setVisible(true);
    cell->Find("LockImg")->setVisible(tag == LockedPlace);
}

// The lock moves on by one.
void HeroFrame::MainCanvas_AddHeroGrid() {
    if (!IsShow() || m_tab != HeroTabList) return;
    showCounter();
    for (int i = (m_heroes->Count() - 1) * PerColumn; i >= 0 && i < m_heroes->Count() * PerColumn; ++i) {
        D_Canvas* cell = listCell(i);
        if (!cell->isVisible() || cell->getTag() != LockedPlace) continue;
        MainCanvas_InitHeroGrid(cell, FreePlace);
        if (!canBuyPlaces()) return;
        if (i % PerColumn == PerColumn - 1) {
            m_heroes->Append(true);
            for (int place = i + 1; place <= i + PerColumn; ++place) {
                onClick(listCell(place), &HeroFrame::_clickMainHeroListEvt);
                listCell(place)->setVisible(false);
            }
        }
        return MainCanvas_InitHeroGrid(listCell(i + 1), LockedPlace);
    }
}

void HeroFrame::_clickMainHeroListEvt(D_Control* cell) {
    const int tag = cell->getTag();
    if (tag > FreePlace) ShowHeroInfo(GetMainPlayer()->GetHeroById(uint32_t(tag)));
    if (tag == LockedPlace) FunctionHelp::WantToDo(HelpHeroPlace, this);
}

void HeroFrame::_unLockHeroGrid(D_Control*) { FunctionHelp::WantToDo(HelpHeroPlace, this); }

void HeroFrame::_preferenceClickEvt(D_Control*) { Screens::show("HeroFrame_Preference"); }

// --- Filters

void HeroFrame::_reflashHeroTab() {
    m_catcher->setVisible(false);
    for (D_Canvas* filter : m_filters) {
        auto* choice = filter->Find<D_Canvas>("SelCanvas");
        choice->setVisible(true);
        for (D_Control* picture : choice->controls())
            picture->setVisible(picture->getTag() == filter->getTag());
        auto* list = filter->Find("ListCanvas");
        list->stopActions();
        list->setVisible(false);
    }
}

void HeroFrame::_heroTabClickEvt(D_Control* head) {
    D_Canvas* filter = head->GetCanvas();
    const bool open = filter->Find("ListCanvas")->isVisible();
    _reflashHeroTab();
    if (open) return;
    if (filter == m_filters[ByFolk] &&
        !GetMainPlayer()->CheckBattlePower(uint32_t(std::max(heroCampTables().campPower(), 0))))
        return;
    filter->Find("SelCanvas")->setVisible(false);
    m_catcher->setVisible(true);
    auto* list = filter->Find("ListCanvas");
    list->setVisible(true);
    list->setAnchor({0.5f, 1});
    const float folded = filter == m_filters[ByPlace] ? 0.2f : filter == m_filters[ByGrade] ? 0.24f : 0.32f;
    list->setScale(1, folded);
    list->run(Sequence::create(
        {ScaleTo::create(0.18f, 1, 1.05f), ScaleTo::create(0.06f, 1, 0.97f), ScaleTo::create(0.03f, 1, 1)}));
}

// One filter at a time; its title takes it away again.
void HeroFrame::_heroTabItemClickEvt(D_Control* entry) {
    D_Canvas* chosen = entry->GetCanvas()->GetCanvas();
    for (D_Canvas* filter : m_filters) filter->setTag(filter == chosen ? entry->getTag() : 0);
    _reflashHeroTab();
    m_listOffset.reset();
    if (!_initMainHeroListBox()) say(TextNobody);
}
