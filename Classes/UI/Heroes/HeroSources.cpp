#include "Classes/UI/Heroes/HeroSources.h"

#include <algorithm>

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextPeak = 2025,
    TextVerses = 2042,
    TextSources = 2043,
    TextSum = 2048,
    TextVersecraft = 44369,
    TextRefining = 117737,
    TextSkins = 119001,
    TextFolk = 125617
};

// Each source's canvas, its title, and its height if all values are shown.
struct CardLook {
    const char* canvas;
    uint32_t title;
    float height;
};
constexpr float Low = 190, Gap = 8, RowHeight = 40;
constexpr CardLook looks[] = {{"Inscriptioncanvs", TextVersecraft, Low},
                              {"Equipmentcanvs", TextVerses, Low},
                              {"Soularmscanvs", Texts::Heirlooms, Low},
                              {"SoularmsRefinecanvs", TextRefining, 390},
                              {"HeroSkincanvs", TextSkins, 390},
                              {"HeroFatecanvs", Texts::Fate, 350},
                              {"Campcanvs", TextFolk, 390},
                              {"TopLevelcanvs", TextPeak, 350}};
static_assert(std::size(looks) == HeroSources_End);

// The rows of a card, from the lowest to the highest, with their indices among the bonuses.
struct Value {
    const char* name;
    HeroBonus bonus;
    uint32_t title;
};
constexpr Value values[] = {
    {"Tenacity", BonusTenacity, Texts::Tenacity}, {"Hit", BonusHitDamage, Texts::Force},
    {"Crit", BonusCritical, Texts::LuckyBlows},   {"Dodge", BonusDodge, Texts::Dodge},
    {"Roquet", BonusRoquet, Texts::Parry},        {"Hp", BonusHP, Texts::HitPoints},
    {"Attack", BonusAttack, Texts::Damage}};

}  // namespace

void HeroSourcesPanel::attach(BaseFrame* frame, const std::string& canvas) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_heroes = m_canvas->Find<D_ListBox>("AtrrAddHeroListBox");
    m_details = m_canvas->Find<D_ListBox>("ArrAddDetailListBox");
    m_details->Build(1);
    m_cards = m_details->Count() ? m_details->Data(0)->Find<D_Canvas>("AtrrCanvs") : m_canvas;
    for (int source = 0; source < HeroSources_End; ++source)
        onTap(m_cards->Find(std::string("AtrrListanvs.") + looks[source].canvas + ".GotoCanvs"), frame,
              [this, source] {
                  if (m_go) m_go(HeroSource(source));
              });
}

void HeroSourcesPanel::setText() {
    m_canvas->SetText("SelectNameLabel", TextSources);
    m_cards->SetText("AtrrAllAddCanvs.AllAddTitle", TextSum);
    for (const Value& value : values)
        m_cards->SetText(std::string("AtrrAllAddCanvs.") + value.name, value.title);
    for (const CardLook& look : looks) {
        auto* card = m_cards->Find<D_Canvas>(std::string("AtrrListanvs.") + look.canvas);
        card->SetText("TitleLabel", look.title);
        placeBehind(card->Find<D_Label>("TitleLabel"), card->Find("LvlLabel"), 10);
        card->SetText("GotoCanvs.Label", Texts::LetsGo);
    }
}

bool HeroSourcesPanel::isShown() const { return m_canvas && m_canvas->isVisible(); }
void HeroSourcesPanel::hide() { m_canvas->setVisible(false); }

void HeroSourcesPanel::show(uint32_t id) {
    const Hero* hero = ownHero(id);
    if (!hero || !hero->GetHeroInfo()) return;
    m_hero = id;
    m_canvas->setVisible(true);
    showHeroes();
    showCards(*hero);
}

void HeroSourcesPanel::showHeroes() {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : ownHeroes())
        if (hero->GetHeroInfo()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    buildInPlace(m_heroes, int(heroes.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        auto* cell = m_heroes->Data(i)->Find<D_Canvas>("HeroCanvs");
        const auto id = uint32_t(heroes[size_t(i)]->GetID());
        cell->setTag(int(id));
        cell->Show("ChoiceImg", id == m_hero);
        cell->RemoveAllEvent();
        onTap(cell, m_frame, [this, id] {
            if (!ownHero(id)) return;
            if (m_chosen) m_chosen(id);
            show(id);
        });
        showHeroHead(cell, *heroes[size_t(i)]);
    }
}

void HeroSourcesPanel::showCards(const Hero& hero) {
    const int sums[] = {AttrHpAdd,    AttrAttackAdd, AttrTenacityAdd, AttrHitDamageAdd,
                        AttrDodgeAdd, AttrRoquetAdd, AttrCriticalAdd};
    for (const Value& value : values)
        m_cards->SetText(formatText("AtrrAllAddCanvs.%sValue", value.name),
                         formatText("+%d", hero.GetAttr(sums[value.bonus])));
    float y = 0;
    for (const auto& [source, card] : heroSources(hero)) y = showCard(source, card, y);

    auto* sum = m_cards->Find("AtrrAllAddCanvs");
    sum->setPositionY(uiScaled(y));
    const Size size{m_cards->getContentSize().width, uiScaled(y) + sum->getContentSize().height};
    m_cards->setContentSize(size);
    m_cards->Find("AtrrListanvs")->setContentSize(size);  // controls outside their canvas get no touches
    m_details->Data(0)->setContentSize(size);
    m_details->SetViewSize(size);
    m_details->AdjustViewAtIndex(0);
}

// Places a card above `y`, and returns the position for the next one. Rows that it doesn't need are cut off
// below.
float HeroSourcesPanel::showCard(HeroSource source, const HeroSourceCard& card, float y) {
    const CardLook& look = looks[source];
    auto* canvas = m_cards->Find<D_Canvas>(std::string("AtrrListanvs.") + look.canvas);
    const bool gives = card.status == HeroSourceCard::Gives;
    canvas->Show("TipLabel", !gives);
    canvas->SetText("TipLabel", card.hint);
    canvas->SetText("LvlLabel", card.level);
    canvas->Show("GotoCanvs", card.canRaise);
    canvas->Show("AttrInfoCanvs", gives);
    int hidden = 0;
    if (gives) {
        std::vector<Value> rows;
        for (const Value& value : values)
            if (canvas->GetControl(std::string("AttrInfoCanvs.") + value.name + "Add")) rows.push_back(value);
        std::vector<Value> shown = rows;
        if (card.values == HeroSourceCard::PlusWithoutZeros)
            hidden = int(std::stable_partition(shown.begin(), shown.end(),
                                               [&](const Value& value) { return !card.now[value.bonus]; }) -
                         shown.begin());
        for (size_t i = 0; i < rows.size(); ++i) {
            const std::string row = std::string("AttrInfoCanvs.") + rows[i].name + "Add";
            const Value& value = shown[i];
            canvas->Show(row, int(i) >= hidden);
            canvas->Show(row + "Title", int(i) >= hidden);
            canvas->SetText(row + "Title", value.title);
            canvas->SetText(row, card.values == HeroSourceCard::OfMost
                                     ? formatText("%u/%u", card.now[value.bonus], card.most[value.bonus])
                                     : formatText("+%u", card.now[value.bonus]));
        }
    }
    const float below = gives ? float(hidden) * RowHeight : look.height - Low;
    auto* ground = canvas->Find("BkgImg");
    ground->setContentSize({ground->getContentSize().width, uiScaled(look.height - below - Gap)});
    ground->setPositionY(uiScaled(below));
    canvas->Find("GotoCanvs")->setPositionY(uiScaled(below + 16));
    canvas->setPositionY(uiScaled(y - below));
    return y + look.height - below;
}
