#include "Classes/UI/Heroes/HeroSelectFrame.h"

#include <algorithm>
#include <vector>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
constexpr int PerRow = 2;
constexpr size_t MostBooks[] = {5, 4};  // kinds of books that are shown, by `E_HeroHandle`
static_assert(std::size(MostBooks) == HandleSkill + 1);
constexpr uint32_t TextTitle = 40074;
}  // namespace

void HeroSelectFrame::_initUI() {
    FormBase::_initUI();
    find(m_heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox");
    find(m_books, "HeroMainCanvs.AllCanvas.ItemListBox");
}

void HeroSelectFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
}

void HeroSelectFrame::goShow(E_HeroHandle mode) {
    m_mode = mode;
    openOrUpdate();
}

void HeroSelectFrame::ShowFor(const ScreenTarget& target) { goShow(E_HeroHandle(target.tab)); }

void HeroSelectFrame::ShowFrame() {
    if (IsShow())
        RefreshAllHero();
    else
        Show();
}

void HeroSelectFrame::_initData() {
    FormBase::_initData();
    if (m_nShowUserId != ownId()) m_heroes->RemoveAll();  // for another player, the list begins at its top
    RefreshAllHero();
    RefreshBookNum();
}

void HeroSelectFrame::_doClose() {
    m_stars.stop();
    FormBase::_doClose();
}

void HeroSelectFrame::RefreshAllHero() {
    m_stars.stop();
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : ownHeroes())
        if (hero->fights()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    buildInPlace(m_heroes, (int(heroes.size()) + PerRow - 1) / PerRow);
    for (int i = 0; i < m_heroes->Count() * PerRow; ++i) {
        const std::string name = "HeroCanvs_" + std::to_string(i % PerRow + 1);
        auto* cell = m_heroes->Data(i / PerRow)->Find<D_Canvas>(name);
        cell->setVisible(size_t(i) < heroes.size());
        if (!cell->isVisible()) continue;
        const Hero& hero = *heroes[size_t(i)];
        cell->setTag(hero.GetID());
        showHeroHead(cell, hero);
        for (const char* talent : {"talentIconBg", "CareerImg"}) cell->Show(talent, false);
        cell->Show("HeroLockImg", hero.locked);
        if (hero.IsCanPromotion()) glowForPromotion(m_stars, cell->Find("StarImg"));
        cell->RemoveAllEvent();
        onTap(cell, this, [this, id = uint32_t(hero.GetID())] {
            Close(false);
            HeroHandleFrame::Instance()->goShow(id, m_mode, this);
        });
    }
}

void HeroSelectFrame::RefreshBookNum() {
    if (!IsShow()) return;
    std::vector<const T_ItemInfo*> books;
    GetDBItemsByType(m_mode == HandleSkill ? SkillLessons : LevelLessons, books);
    if (books.size() > MostBooks[m_mode]) books.resize(MostBooks[m_mode]);
    m_books->Build(int(books.size()));
    for (int i = 0; i < m_books->Count(); ++i) {
        const uint16_t book = books[size_t(i)]->Id;
        auto* cell = m_books->Data(i)->Find<D_Canvas>("ItemCanvs");
        cell->Find<D_ItemCanvas>("IconImg")->SetItem(book, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
        cell->SetText("NumLabel", timesText(CItemMgr::Instance()->GetItemNumByID(book)));
    }
}
