// The lists around the season's map: heroes, talents and inscriptions below, the line-up at the right, and
// texts about their entries.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

namespace {

enum : uint32_t {
    TextTalentUsed = 117051,
    TextInscriptionUsed = 117052,
    TextChooseTalent = 117056,
    TextChooseInscription = 117057
};

ChampionshipPurchase purchaseOf(HeroChampionshipEditFrame::List list) {
    switch (list) {
        case HeroChampionshipEditFrame::Heroes: return BuyHero;
        case HeroChampionshipEditFrame::Talents: return BuyTalent;
        case HeroChampionshipEditFrame::Inscriptions: break;
    }
    return BuyInscription;
}

// Builds the list anew if it has another number of entries.
void setCount(D_ListBox* list, size_t count) {
    if (list->Count() != int(count)) list->Build(int(count));
}

// Shows a hero's picture, and the colour of his race if the guardians of the races take part.
void showFace(D_Canvas* head, const char* picture, const T_HeroInfo& kind) {
    head->SetPicture(picture, kind.Icon_s);
    SetHeroBkgByRace(head->Find<D_Image>("ImgBkg"), heroCampTables().championshipOfCamps() ? kind.Race : 0);
}

}  // namespace

D_ListBox* HeroChampionshipEditFrame::list(List list) const {
    constexpr const char* names[] = {"ListBoxHero", "ListBoxTalent", "ListBoxPosy"};
    static_assert(std::size(names) == Inscriptions + 1);
    return get<D_ListBox>(std::string("CanvasBottom.") + names[list]);
}

void HeroChampionshipEditFrame::RespHeroChampionshipBuyNum() {
    if (IsShow()) refresh();
}

void HeroChampionshipEditFrame::refresh() {
    hideTips();
    if (m_team.empty()) m_list = Heroes;
    showHeroes();
    showGear(Talents);
    showGear(Inscriptions);
    for (List one : {Heroes, Talents, Inscriptions}) list(one)->setVisible(one == m_list);
    showTeam();
    show("CanvasCenter.CanvasClear", m_chosenOnMap != Nobody);
    std::vector<const Hero*> figures;
    for (int hero : m_team)
        if (const Hero* figure = m_fighters[size_t(hero)].figure) figures.push_back(figure);
    m_guardian.show(figures, StateChampionship);
}

void HeroChampionshipEditFrame::showHeroes() {
    setCount(list(Heroes), m_fighters.size());
    const bool full = m_team.size() >= room();
    for (int i = 0; i < int(m_fighters.size()); ++i) {
        const Fighter& fighter = m_fighters[size_t(i)];
        auto* item = list(Heroes)->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = playerChampionship->isLocked(Heroes, i), chosen = i == m_chosenInList;
        item->Show("CanvasAddGrid", locked);
        for (const char* part : {"ImgHero", "ImgBkg", "LabelNum", "Foot"}) item->Show(part, !locked);
        item->Show("ImageSelected", chosen);
        item->Show("ImgInfoCanvas", chosen);
        item->setScale(chosen ? 1.1f : 1.f);
        item->SetText("LabelNum", levelText(fighter.row.Level));
        if (const T_HeroInfo* kind = heroTables().GetHeroInfo(fighter.row.HeroId))
            showFace(item, "ImgHero", *kind);
        const bool canJoin = !full && !m_team.contains(i);
        for (const char* part : {"ImgHero", "ImgBkg"}) item->Find<D_Image>(part)->SetGray(!canJoin);
        item->RemoveAllEvent();
        item->Find("ImgInfoCanvas")->RemoveAllEvent();
        const auto choose = [this, i] { tapEntry(Heroes, i); };
        const auto explain = [this, i] { showHeroTip(i); };
        onTap(item, this, choose, Silent);
        onTap(item->Find("ImgInfoCanvas"), this, explain, Silent);
    }
}

int HeroChampionshipEditFrame::usesLeft(List list, const Gear& gear) const {
    const auto used = std::count_if(m_team.begin(), m_team.end(),
                                    [&](int i) { return m_fighters[size_t(i)].gear[list] == gear.id; });
    return std::max(gear.limit - int(used), 0);
}

void HeroChampionshipEditFrame::showGear(List of) {
    const std::vector<Gear>& all = m_gear[of];
    setCount(list(of), all.size());
    for (int i = 0; i < int(all.size()); ++i) {
        auto* item = list(of)->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = playerChampionship->isLocked(of, i);
        const int left = usesLeft(of, all[size_t(i)]);
        item->SetPicture("Icon", locked ? emptyIcons[of] : all[size_t(i)].icon);
        item->Find<D_Image>("Icon")->SetGray(!locked && !left);
        item->Show("CanvasAddGrid", locked);
        item->SetText("LabelNum", locked ? "" : timesText(left));
        item->Find<D_Label>("LabelNum")->SetColor(left ? White : Red);
        item->RemoveAllEvent();
        const auto choose = [this, of, i] { tapEntry(of, i); };
        onTap(item, this, choose, Silent);
    }
}

void HeroChampionshipEditFrame::tapEntry(List of, int entry) {
    hideTips();
    const size_t count = of == Heroes ? m_fighters.size() : m_gear[of].size();
    if (entry < 0 || size_t(entry) >= count) return;
    if (of != Heroes) return give(of, entry);
    if (playerChampionship->isLocked(Heroes, entry)) return buy(of);
    if (m_team.size() >= room()) return say(Texts::LineupFull);
    pick(Nobody);
    m_chosenInList = entry;
    refresh();
}

void HeroChampionshipEditFrame::give(List of, int entry) {
    if (m_equipped == Nobody) return;
    if (playerChampionship->isLocked(of, entry)) return buy(of);
    const Gear& gear = m_gear[of][size_t(entry)];
    if (usesLeft(of, gear) > 0) {
        m_fighters[size_t(m_equipped)].gear[of] = gear.id;
        // If no other hero can have this talent or inscription now, heroes outside the line-up lose it.
        if (!usesLeft(of, gear))
            for (int i = 0; i < int(m_fighters.size()); ++i)
                if (int& held = m_fighters[size_t(i)].gear[of]; held == gear.id && !m_team.contains(i))
                    held = 0;
        enable("CanvasCenter.CanvasSave");
        refresh();
    } else {
        say(of == Talents ? TextTalentUsed : TextInscriptionUsed);
    }
    showGearTip(gear, list(of)->Data(entry));
}

void HeroChampionshipEditFrame::buy(List list) {
    PayAlertFrame::Instance()->DoPay(PayCredits, Player_HeroChampionship::unlockPrice(list),
                                     PayChampionshipEdits, {purchaseOf(list)}, this);
}

// --- The line-up at the right

void HeroChampionshipEditFrame::showTeam() {
    auto* team = get<D_ListBox>("CanvasRight.ListBoxTeam");
    setCount(team, room());
    show("CanvasRight", !m_team.empty());
    auto next = m_team.begin();
    for (int place = 0; place < team->Count(); ++place) {
        auto* item = team->Data(place)->Find<D_Canvas>("CanvasItem");
        const int i = next == m_team.end() ? Nobody : *next++;
        for (const char* part : {"CanvasHero", "CanvasTalent", "CanvasPosy"}) item->Show(part, i != Nobody);
        if (i == Nobody) continue;
        const Fighter& fighter = m_fighters[size_t(i)];
        if (const T_HeroInfo* kind = heroTables().GetHeroInfo(fighter.row.HeroId))
            showFace(item->Find<D_Canvas>("CanvasHero"), "Icon", *kind);
        for (List of : {Talents, Inscriptions}) {
            auto* slot = item->Find<D_Canvas>(of == Talents ? "CanvasTalent" : "CanvasPosy");
            const Gear* gear = gearOf(fighter, of);
            slot->SetPicture("Icon", gear ? gear->icon : emptyIcons[of]);
            slot->Show("ImgSelected", m_list == of && m_equipped == i);
            slot->RemoveAllEvent();
            const auto open = [this, of, place] { equip(of, place); };
            onTap(slot, this, open, Silent);
        }
    }
}

const HeroChampionshipEditFrame::Gear* HeroChampionshipEditFrame::gearOf(const Fighter& fighter,
                                                                         List list) const {
    const auto gear = std::ranges::find(m_gear[list], fighter.gear[list], &Gear::id);
    return gear == m_gear[list].end() ? nullptr : &*gear;
}

void HeroChampionshipEditFrame::equip(List with, int place) {
    if (place < 0 || size_t(place) >= m_team.size()) return;
    m_equipped = *std::next(m_team.begin(), place);
    m_list = with;
    refresh();
    say(with == Talents ? TextChooseTalent : TextChooseInscription);
}

// --- Texts about heroes, talents and inscriptions

void HeroChampionshipEditFrame::hideTips() {
    show("CanvasPopTip", false);
    show("CanvasPopHeroTip", false);
}

// Shows a hero's skill, in the larger of two windows if the text is long.
void HeroChampionshipEditFrame::showHeroTip(int entry) {
    const T_ChampionshipHero& row = m_fighters[size_t(entry)].row;
    const T_HeroInfo* kind = heroTables().GetHeroInfo(row.HeroId);
    const T_SkillInfo* skill =
        kind ? skillTables().GetSkillInfo(uint16_t(kind->Skill1), row.SkillLevel) : nullptr;
    if (!skill) return;
    auto* tips = get<D_Canvas>("CanvasPopHeroTip");
    tips->setVisible(true);
    for (const char* size : {"CanvasSmallTip.", "CanvasBigTip."}) {
        tips->SetText(std::string(size) + "Title", uint32_t(kind->NameID));
        tips->SetText(std::string(size) + "Label", uint32_t(skill->TextId));
    }
    auto* label = tips->Find<D_Label>("CanvasSmallTip.Label");
    const bool isLong = label->getFontContentSize().height > label->getContentSize().height;
    tips->Show("CanvasSmallTip", !isLong);
    tips->Show("CanvasBigTip", isLong);
}

// Shows a text about a talent or an inscription over its entry, as far as the screen has room.
void HeroChampionshipEditFrame::showGearTip(const Gear& gear, D_Control* over) {
    auto* tip = get<D_Canvas>("CanvasPopTip");
    tip->SetText("Title", gear.title);
    tip->SetText("Label", gear.text);
    tip->setVisible(true);
    const engine::Node* canvas = tip->getParent();
    if (!canvas) return;  // the layout lacks the tip
    const float middle =
        canvas->toLocal(over->toWorld({float(over->Width()) / 2, 0})).x - float(tip->Width()) / 2;
    const float left = float(D_UI::Instance()->GetScreenOffsetL()),
                right = canvas->getContentSize().width -
                        float(D_UI::Instance()->GetScreenOffsetR() + tip->Width());
    tip->setPositionX(std::clamp(middle, left, std::max(right, left)));
}
