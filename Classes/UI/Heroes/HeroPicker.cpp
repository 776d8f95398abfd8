#include "Classes/UI/Heroes/HeroPicker.h"

#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextNoRoom = 44208,
    TextSameFamily = 34522,
    TextPreferredOnly = 34871,
    TextAllHeroes = 34872
};

Hero* owned(int32_t id) { return id > 0 ? GetMainPlayer()->GetHeroById(uint32_t(id)) : nullptr; }
bool fights(const Hero* hero) { return hero && hero->fights(); }
int familyOf(const Hero& hero) { return hero.GetHeroInfo()->Mark; }

constexpr int NoHero = -1;  // the tag of a cell that isn't used; else the tag is the hero's id

}  // namespace

// --- The list

void HeroList::attach(BaseFrame* frame, const Controls& controls) {
    m_frame = frame;
    m_list = frame->get<D_ListBox>(controls.list);
    m_cell = controls.cell;
    m_perRow = controls.perRow;
    m_names = controls.names;
    if (controls.filter.empty()) return;
    m_filter = frame->get<D_Canvas>(controls.filter);
    m_filter->SetToggle(true);
    ::onTap(m_filter, frame, [this] { filter(); });
}

void HeroList::filter() {
    if (!m_preferredOnly && GetMainPlayer()->GetPreferenceHeroes().empty())
        return AlertFrame::Instance()->Show(AlertNoPreference, {}, dynamic_cast<FormBase*>(m_frame));
    m_preferredOnly = !m_preferredOnly;
    if (!m_preferredOnly) say(TextAllHeroes);
    build();
}

void HeroList::open() {
    removeFilter();
    build();
}

std::vector<Hero*> HeroList::listed() const {
    if (!m_post) return HeroFilterByPreference(m_preferredOnly);
    const PlayerBase& town = HeroPosts::now().owner();
    std::vector<Hero*> heroes = HeroFilterByType(m_preferredOnly, *m_post, town.GetHeroList());
    // Some preferred heroes may not be in the other town.
    std::erase_if(heroes, [&](const Hero* hero) { return !town.GetHeroById(uint32_t(hero->GetID())); });
    return heroes;
}

void HeroList::build() {
    // Reminds the player of the filter whenever the list is rebuilt.
    if (m_preferredOnly) say(TextPreferredOnly);
    if (m_filter) m_filter->Find<D_Image>("Img")->SetGray(!m_preferredOnly);
    std::vector<Hero*> heroes = listed();
    std::erase_if(heroes, [this](const Hero* hero) {
        return !fights(hero) || hero->pet || (m_offered && !m_offered(*hero));
    });
    if (m_last) std::ranges::stable_partition(heroes, [this](const Hero* hero) { return !m_last(*hero); });
    m_count = int(heroes.size());
    buildInPlace(m_list, (m_count + m_perRow - 1) / m_perRow);
    for (int i = 0; i < m_list->Count() * m_perRow; ++i) {
        D_Canvas* cell = cellAt(i);
        cell->setVisible(i < m_count);
        if (i >= m_count) {
            cell->setTag(NoHero);
            continue;
        }
        const Hero& hero = *heroes[size_t(i)];
        cell->setTag(hero.GetID());
        cell->RemoveAllEvent();
        cell->SetToggle(true);  // else the second tap of a double tap would remove the hero again
        ::onTap(cell, m_frame, [this, cell] {
            if (m_tapped) m_tapped(uint32_t(cell->getTag()));
        });
        showHeroHead(cell, hero, m_names);
    }
    if (m_built) m_built();
}

D_Canvas* HeroList::cellAt(int index) const {
    D_Canvas* row = m_list->Data(index / m_perRow);
    return row->Find<D_Canvas>(
        m_perRow == 1 ? m_cell : formatText("HeroCanvs_%d.%s", index % m_perRow + 1, m_cell.c_str()));
}

std::vector<D_Canvas*> HeroList::cells() const {
    std::vector<D_Canvas*> cells;
    for (int i = 0; i < m_count; ++i) cells.push_back(cellAt(i));
    return cells;
}

D_Canvas* HeroList::cell(uint32_t hero) const {
    for (D_Canvas* cell : cells())
        if (uint32_t(cell->getTag()) == hero) return cell;
    return nullptr;
}

void HeroList::reveal(uint32_t hero) {
    for (int i = 0; i < m_count; ++i)
        if (uint32_t(cellAt(i)->getTag()) == hero) scrollTo(m_list, i / m_perRow, true);
}

// --- The chosen heroes

void HeroPicker::attach(BaseFrame* frame, const HeroList::Controls& controls,
                        const std::vector<D_Canvas*>& slots, Rules rules) {
    m_rules = std::move(rules);
    m_slots = slots;
    m_list.attach(frame, controls);
    m_list.offer(m_rules.offered);
    m_list.onTap([this](uint32_t hero) { toggle(hero); });
    m_list.onBuilt([this] { show(); });
    for (D_Canvas* slot : m_slots) {
        slot->SetToggle(true);  // a double tap must not also remove the next hero, who moves up here
        onTap(slot, frame, [this, slot] { toggle(uint32_t(slot->getTag())); });
    }
}

std::vector<D_Canvas*> HeroPicker::slotsOf(D_ListBox* list, int count, int perRow) {
    list->Build((count + perRow - 1) / perRow);
    std::vector<D_Canvas*> slots;
    for (int i = 0; i < list->Count() * perRow; ++i) {
        auto* slot = list->Data(i / perRow)->Find<D_Canvas>("HeroCanvs_" + std::to_string(i % perRow + 1));
        slot->setVisible(i < count);
        if (i < count) slots.push_back(slot);
    }
    return slots;
}

void HeroPicker::dropInvalid(HeroIds& heroes) const {
    HeroIds valid;
    std::vector<int> families;
    for (int32_t id : heroes) {
        const Hero* hero = owned(id);
        if (!fights(hero) || (m_rules.offered && !m_rules.offered(*hero))) continue;
        const int family = familyOf(*hero);
        if (m_rules.oneOfAFamily && std::count(families.begin(), families.end(), family)) continue;
        if (valid.size() == m_rules.limit || std::count(valid.begin(), valid.end(), id)) continue;
        families.push_back(family);
        valid.push_back(id);
    }
    heroes = valid;
}

void HeroPicker::take(const HeroIds& chosen) {
    m_chosen = chosen;
    dropInvalid(m_chosen);
    keep();
}

void HeroPicker::open(const HeroIds& chosen) {
    take(chosen);
    m_list.open();
}

void HeroPicker::set(const HeroIds& chosen) {
    take(chosen);
    show();
}

void HeroPicker::refresh() {
    dropInvalid(m_chosen);
    dropInvalid(m_opened);
    m_list.build();
}

bool HeroPicker::has(uint32_t hero) const {
    return std::find(m_chosen.begin(), m_chosen.end(), int32_t(hero)) != m_chosen.end();
}

void HeroPicker::toggle(uint32_t id) {
    const Hero* hero = owned(int32_t(id));
    const bool wasChosen = std::erase(m_chosen, int32_t(id)) > 0;
    if (wasChosen || !hero) return show();
    if (const uint32_t why = m_rules.refused ? m_rules.refused(*hero) : 0) return say(why);
    if (m_chosen.size() >= m_rules.limit) return say(TextNoRoom);
    const auto sameFamily = [&](int32_t other) {
        return owned(other) && familyOf(*owned(other)) == familyOf(*hero);
    };
    if (m_rules.oneOfAFamily && std::any_of(m_chosen.begin(), m_chosen.end(), sameFamily))
        return say(TextSameFamily);
    m_chosen.push_back(int32_t(id));
    show();
}

std::vector<const Hero*> HeroPicker::heroes() const {
    std::vector<const Hero*> heroes;
    for (int32_t id : m_chosen)
        if (const Hero* hero = owned(id)) heroes.push_back(hero);
    if (!m_rules.inOrder) std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    return heroes;
}

int64_t HeroPicker::power() const {
    int64_t power = 0;
    for (const Hero* hero : heroes()) power += hero->GetPower();
    return power;
}

void HeroPicker::show() {
    for (D_Canvas* cell : m_list.cells()) {
        const int id = cell->getTag();
        if (D_Control* mark = cell->GetControl("selectedImg")) mark->setVisible(has(uint32_t(id)));
        const Hero* hero = owned(id);
        if (m_rules.refused) cell->SetGray(hero && m_rules.refused(*hero));
    }
    const std::vector<const Hero*> chosen = heroes();
    for (size_t i = 0; i < m_slots.size(); ++i) {
        D_Canvas* slot = m_slots[i];
        slot->setTag(i < chosen.size() ? chosen[i]->GetID() : 0);
        if (i >= chosen.size()) {
            showNoHero(slot);
            continue;
        }
        for (D_Control* part : slot->controls()) part->setVisible(true);
        slot->SetTouchEnable(true);
        // Some layouts have another name for the talent's icon.
        const char* talent = slot->GetControl("TalentIconImg") ? "TalentIconImg" : "CareerImg";
        showHeroHead(slot, *chosen[i], {.talent = talent});
    }
    if (m_changed) m_changed();
}

void HeroPicker::save(E_UserLocalDataType kind) {
    if (!isChanged()) return;
    keep();
    UserLocalData::Instance()->heroes(kind) = m_chosen;
    UserLocalData::Instance()->SetChanged(kind);
    UserLocalData::Instance()->FlushData(kind);
}
