/*
 * Lets the player choose what he gives to finish a soul arm, and requests it.
 * `_initChooseHeroData` lists the possible gifts in `m_choices`, and taps change their counts
 * through `_heroListItemEvt`. `_refreshBottomCanvas` compares the sum and the base item with what
 * the kind needs, and stores the result in `m_ready`. If that is true, `finishClick` packs the
 * choices into `m_request` and opens a question; `PromotionSoulArms` sends the request.
 */
#include "Classes/UI/SoulArms/SoulArmsPromotionFrame.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/Gear.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroTeachers.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int InARow = 2;
enum : uint32_t {
    TextNotYet = 117732,
    TextNow = 117761,
    TextSixValues = 117762,
    TextTitle = 117763,
    TextNeedsCrest = 117773
};

// Returns how many heroes the player can replace by items (`ItemNeed`).
int substitutesFor(const SoulArmsBaseInfo& kind) {
    // Rounds down: 25 items at 10 for each hero replace 2 heroes. A count of 0 means that items
    // can't replace heroes, and must not be divided by.
    return kind.ItemNeed.count ? itemsHeld(kind.ItemNeed.id) / kind.ItemNeed.count : 0;
}

// The order of `families` decides first, then the order of the table. Returns null if no hero
// belongs to any of the families.
const T_HeroInfo* firstHeroOf(const std::vector<uint16_t>& families) {
    for (uint16_t family : families)
        for (auto [id, hero] : heroTables().heroes())
            if (hero->Mark == family) return hero;
    return nullptr;
}

void showAmount(D_Label* label, const std::string& text, bool enough) {
    label->SetText(text);
    label->SetColor(enough ? White : Red);
}

}  // namespace

void SoulArmsPromotionFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasMain.HeroListCanvs.HeroListBox");
    onClick("BackImg", [this] {
        Close();
        SoulArmsInfoFrame::Instance()->ShowSoulArmsUpdateInfo(kind(), SoulArmsTabUpgrade);
    });
    onClick("CanvasMain.BottomCanvs.HeroCanvs", [this] {
        _changeTab(m_tab == PromotionTabMaterial ? PromotionTabOverview : PromotionTabMaterial);
    });
    onClick("CanvasMain.BottomCanvs.PromotionCanvs", [this] { finishClick(); });
    onClick("CanvasMain.BottomCanvs.ItemCanvs", [this] {
        // The base item is looked up at the tap, and a kind may have none.
        if (kind() && !kind()->BaseItem.empty()) buy(kind()->BaseItem.front().id);
    });
    onClick("CanvasMain.HeroListCanvs.RtnTermCanvs", [this] { _changeTab(PromotionTabOverview); });
    onClick("CanvasMain.HeroListCanvs.BuyItemCanvs", [this] {
        if (kind()) buy(kind()->ItemNeed.id);
    });
}

void SoulArmsPromotionFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    const std::pair<const char*, uint32_t> texts[] = {{"InfoCanvs.Tip1Label", TextNow},
                                                      {"InfoCanvs.Tip2Label", TextSixValues},
                                                      {"BottomCanvs.PromotionCanvs.Label", TextTitle},
                                                      {"BottomCanvs.TipLabel", TextNeedsCrest},
                                                      {"HeroListCanvs.RtnTermCanvs.Label", Texts::Ok},
                                                      {"HeroListCanvs.BuyItemCanvs.Label", Texts::Swap}};
    for (auto [label, text] : texts) setText(std::string("CanvasMain.") + label, text);
}

const SoulArmsBaseInfo* SoulArmsPromotionFrame::kind() const { return soulArmsKind(m_id); }

void SoulArmsPromotionFrame::Show(const SoulArmsBaseInfo* kind) {
    if (!kind) return;
    // Must be set before the window opens, because `_initData` builds the choices for this id.
    m_id = kind->ID;
    openOrUpdate();
}

void SoulArmsPromotionFrame::_initData() {
    FormBase::_initData();
    if (!kind() && !Player_SoulArms::Instance()->owned().empty())
        m_id = Player_SoulArms::Instance()->owned().front()->ID;
    // Must come before `_changeTab`, which shows the sums of `m_choices`. Building them again also
    // drops what was chosen when the window was last open.
    _initChooseHeroData();
    _changeTab(PromotionTabOverview);
}

// Draws the open tab again, so that the amounts held are read anew. `m_choices` isn't rebuilt, so
// the player keeps what he has chosen.
void SoulArmsPromotionFrame::ReflashItem() {
    if (IsShow()) _changeTab(m_tab);
}

void SoulArmsPromotionFrame::buy(uint16_t item) {
    constexpr int count = 1;
    ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, item, count);
    SetPopFrame(ItemBatchBuyPopFrame::Instance());
}

// --- Heroes and items to be given

void SoulArmsPromotionFrame::_initChooseHeroData() {
    m_choices.clear();
    if (!kind()) return;
    // For `Substitute` and `Keepsake`, `id` is an item; for `OwnHero` it is the hero's own id. The
    // place in `m_choices` is also the place in the list: the substitute first, then keepsakes,
    // then heroes.
    m_choices.push_back({.source = Substitute, .id = kind()->ItemNeed.id});
    for (uint16_t family : kind()->Heroneed)
        if (const uint16_t item = Player_HeroFate::_getHeroCardIDByHeroMark(family))
            m_choices.push_back({.source = Keepsake, .id = item});
    for (const Hero* hero : usableHeroes()) m_choices.push_back({.source = OwnHero, .id = hero->GetID()});
}

std::vector<const Hero*> SoulArmsPromotionFrame::usableHeroes() const {
    std::vector<const Hero*> heroes;
    // Leaves out heroes that can't be used up, those with `Awake` set, and those of families that
    // the kind doesn't ask for. Callers must make sure that `kind()` isn't null.
    for (auto [id, hero] : ownHeroes())
        if (canBeUsedUp(*hero) && !hero->GetHeroInfo()->Awake &&
            std::ranges::count(kind()->Heroneed, hero->GetHeroInfo()->Mark))
            heroes.push_back(hero);
    // Puts the heroes that cost the player least in front: quality counts before level, so one of
    // quality 3 at level 40 comes before one of quality 4 at level 1.
    std::ranges::stable_sort(heroes, {}, [](const Hero* hero) {
        return std::tuple(hero->GetHeroInfo()->Quality, hero->GetLvl(), hero->GetBaseID());
    });
    return heroes;
}

// Counts heroes, not items: a substitute with count 2 stands for two heroes, however many items
// that takes.
int SoulArmsPromotionFrame::selected() const {
    int sum = 0;
    for (const ChooseObj& choice : m_choices) sum += choice.count;
    return sum;
}
// How many heroes must still be chosen; 0 once there are enough.
int SoulArmsPromotionFrame::lacking() const { return std::max(kind()->Num - selected(), 0); }

// Like `count`, the result is in heroes: how many this entry could stand for if nothing else were
// chosen.
int SoulArmsPromotionFrame::available(const ChooseObj& choice) const {
    switch (choice.source) {
        case Substitute: return substitutesFor(*kind());
        case Keepsake: return itemsHeld(choice.id);
        case OwnHero: return 1;
    }
    return 0;
}

void SoulArmsPromotionFrame::_heroListItemEvt(size_t index) {
    ChooseObj& choice = m_choices[index];
    // A second tap takes the whole entry back, not one piece of it.
    if (choice.count) {
        choice.count = 0;
    } else {
        // Once enough heroes are chosen, further entries can't be added, so the sum doesn't go
        // past `Num`. The player must first take something back.
        if (!lacking()) return;
        if (available(choice) < 1) return say(Texts::NoneLeft);
        // Takes as much as is useful at once: if 5 heroes are needed, 2 are chosen and 10
        // keepsakes are held, the count becomes min(3, 10) = 3.
        choice.count = std::min(lacking(), available(choice));
    }
    // The whole list is drawn again, since the amounts on the other item cells depend on how many
    // heroes are still lacking.
    showChoices();
    _refreshBottomCanvas();
}

// --- The window

void SoulArmsPromotionFrame::_changeTab(E_SAPromotionFrameTab tab) {
    m_tab = tab;
    show("CanvasMain.InfoCanvs", tab == PromotionTabOverview);
    show("CanvasMain.HeroListCanvs", tab == PromotionTabMaterial);
    if (!kind()) return;
    if (tab == PromotionTabOverview)
        _refreshInfoCanvas();
    else
        showChoices();
    // The bottom part belongs to both tabs, so it is refreshed whichever one is open.
    _refreshBottomCanvas();
}

void SoulArmsPromotionFrame::_refreshInfoCanvas() {
    auto* info = get<D_Canvas>("CanvasMain.InfoCanvs");
    showSoulArms(info, *kind());
    info->SetPicture("IconImg2", kind()->Image);
    info->SetPicture("IconFrame2", Player_SoulArms::FinishedFrame);
    info->SetText("NameLabel", uint32_t(kind()->NameId));
}

void SoulArmsPromotionFrame::_refreshBottomCanvas() {
    auto* bottom = get<D_Canvas>("CanvasMain.BottomCanvs");
    // Avoids `front()` on an empty list.
    const ItemInfo item = kind()->BaseItem.empty() ? ItemInfo() : kind()->BaseItem.front();
    const bool hasItem = itemsHeld(item.id) >= item.count;
    showAmount(bottom->Find<D_Label>("ItemLabel"), std::to_string(item.count), hasItem);
    bottom->Find<D_ItemCanvas>("ItemCanvs.CanvasItem")
        ->SetItem(item.id, D_ItemCanvas::Icon | D_ItemCanvas::Quality);

    const bool hasHeroes = selected() >= kind()->Num;
    showAmount(bottom->Find<D_Label>("HeroCanvs.Label"), formatText("%d/%d", selected(), int(kind()->Num)),
               hasHeroes);
    const T_HeroInfo* face = firstHeroOf(kind()->Heroneed);
    bottom->SetPicture("HeroCanvs.HeadImg", face ? face->Icon_s : "");
    // `finishClick` relies on this flag, so whatever changes the choices or the items held must
    // lead here.
    m_ready = hasItem && hasHeroes;
    bottom->Find<D_Image>("PromotionCanvs.BkgImg")->SetGray(!m_ready);
}

void SoulArmsPromotionFrame::showChoices() {
    // Rounds up to full rows: 7 choices take 4 rows, and the eighth cell is hidden below.
    buildInPlace(m_list, (int(m_choices.size()) + InARow - 1) / InARow);
    for (int i = 0; i < m_list->Count() * InARow; ++i) {
        // Cells are numbered from 1 within a row: choice 5 is in row 2, in `HeroCanvs2`.
        auto* cell = m_list->Data(i / InARow)->Find<D_Canvas>(formatText("HeroCanvs%d", i % InARow + 1));
        const bool used = size_t(i) < m_choices.size();
        cell->setVisible(used);
        if (!used) continue;
        cell->RemoveAllEvent();
        // Captures the place rather than a reference to the choice, which would dangle once
        // `m_choices` is built again.
        onTap(cell, this, [this, i] { _heroListItemEvt(size_t(i)); });
        _updateHeroListItemCanvas(cell, m_choices[size_t(i)]);
    }
}

void SoulArmsPromotionFrame::_updateHeroListItemCanvas(D_Canvas* cell, const ChooseObj& choice) {
    // Stays null for items, and so decides which group of parts is visible. Both groups are set,
    // because the cell may have shown the other sort before.
    const Hero* hero = choice.source == OwnHero ? ownHero(uint32_t(choice.id)) : nullptr;
    for (const char* part :
         {"HeadBkImg", "HeroImg", "LvlLabel", "AwakeImg", "StarImg", "StarNumLabel", "TopLevelImg"})
        cell->Show(part, hero);
    for (const char* part : {"CanvasItem", "ItemNum"}) cell->Show(part, !hero);
    cell->Show("ChoiceImg", choice.count);
    if (hero) {
        showHeroHead(cell, *hero, {.icon = "HeroImg"});
        cell->SetText("LvlLabel", levelText(hero->GetLvl()));
        return;
    }
    cell->Find<D_ItemCanvas>("CanvasItem")
        ->SetItem(uint16_t(choice.id), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    showItemCount(cell, choice);
}

// Shows how many items are given. If the item isn't chosen: how many the player has, and for a substitute
// also how many would be needed.
void SoulArmsPromotionFrame::showItemCount(D_Canvas* cell, const ChooseObj& choice) {
    // Turns heroes into items. If 2 heroes are lacking, at 10 items each, and the player has 15,
    // the label reads "20/15" in red. Once a substitute is chosen with count 2, it reads "20".
    const int each = choice.source == Substitute ? kind()->ItemNeed.count : 1;
    const int has = itemsHeld(choice.id), needed = lacking() * each;
    auto* label = cell->Find<D_Label>("ItemNum");
    if (choice.count)
        showAmount(label, std::to_string(choice.count * each), true);
    else if (choice.source == Keepsake)
        showAmount(label, std::to_string(has), has >= needed);
    else
        showAmount(label, formatText("%d/%d", needed, has), has >= needed);
}

// --- The last step

void SoulArmsPromotionFrame::finishClick() {
    if (!m_ready) return say(TextNotYet);
    // Starts empty, so that choices from an earlier try that wasn't confirmed don't remain in the
    // request.
    m_request = {};
    m_request.id = m_id;
    for (const ChooseObj& choice : m_choices) {
        if (!choice.count) continue;
        switch (choice.source) {
            // The number of heroes replaced, not the number of items spent.
            case Substitute: m_request.replaced = uint8_t(choice.count); break;
            case Keepsake:
                if (m_request.cardCount < std::size(m_request.cards))
                    m_request.cards[m_request.cardCount++] = {uint16_t(choice.id), uint16_t(choice.count)};
                break;
            case OwnHero:
                if (m_request.heroCount < std::size(m_request.heroes))
                    m_request.heroes[m_request.heroCount++] = uint8_t(choice.id);
                break;
        }
    }
    // Nothing is sent yet. The request waits in `m_request` until `PromotionSoulArms` is called.
    AlertFrame::Instance()->Show(AlertFinishSoulArm, {}, this);
}

void SoulArmsPromotionFrame::PromotionSoulArms() {
    // A request without an id names no soul arm and isn't sent.
    if (m_request.id) RequestAdvanceSoulArms(m_request);
}
