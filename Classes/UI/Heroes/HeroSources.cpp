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

constexpr float TitleHeight = 110, RowHeight = 40, GapBelowCard = 8, ButtonAboveEdge = 16;
constexpr int HintRows = 2;  // how many rows the hint replaces if a card gives nothing
struct CardLook {
    const char* canvas;
    uint32_t title;
    int rows;  // how many rows for values the layout has
};
// By `HeroSource`.
constexpr CardLook looks[] = {{"Inscriptioncanvs", TextVersecraft, 2},
                              {"Equipmentcanvs", TextVerses, 2},
                              {"Soularmscanvs", Texts::Heirlooms, 2},
                              {"SoularmsRefinecanvs", TextRefining, 7},
                              {"HeroSkincanvs", TextSkins, 7},
                              {"HeroFatecanvs", Texts::Fate, 6},
                              {"Campcanvs", TextFolk, 7},
                              {"TopLevelcanvs", TextPeak, 6}};
static_assert(std::size(looks) == HeroSources_End);

// The rows of a card, from the lowest to the highest.
struct Value {
    const char* name;  // the names of the row's controls begin with this
    HeroBonus bonus;
    uint32_t title;
};
constexpr Value values[] = {
    {"Tenacity", BonusTenacity, Texts::Tenacity}, {"Hit", BonusHitDamage, Texts::Force},
    {"Crit", BonusCritical, Texts::LuckyBlows},   {"Dodge", BonusDodge, Texts::Dodge},
    {"Roquet", BonusRoquet, Texts::Parry},        {"Hp", BonusHP, Texts::HitPoints},
    {"Attack", BonusAttack, Texts::Damage}};

// Fills the rows of a card that gives something. Returns how many of them aren't needed: the lowest ones,
// which are hidden.
int fillRows(D_Canvas& canvas, const HeroSourceCard& card) {
    std::vector<Value> rows;  // the rows that the layout has
    for (const Value& value : values)
        if (canvas.GetControl(std::string("AttrInfoCanvs.") + value.name + "Add")) rows.push_back(value);
    std::vector<Value> shown = rows;  // the values in these rows; zeros are moved to the lowest rows
    int hidden = 0;
    if (card.format == HeroSourceCard::PlusWithoutZeros) {
        const auto isZero = [&](const Value& value) { return !card.now[value.bonus]; };
        hidden = int(std::stable_partition(shown.begin(), shown.end(), isZero) - shown.begin());
    }
    for (size_t i = 0; i < rows.size(); ++i) {
        const std::string row = std::string("AttrInfoCanvs.") + rows[i].name + "Add";
        const Value& value = shown[i];
        canvas.Show(row, int(i) >= hidden);
        canvas.Show(row + "Title", int(i) >= hidden);
        canvas.SetText(row + "Title", value.title);
        canvas.SetText(row, card.format == HeroSourceCard::OfMost
                                ? formatText("%u/%u", card.now[value.bonus], card.most[value.bonus])
                                : formatText("+%u", card.now[value.bonus]));
    }
    return hidden;
}

}  // namespace

void HeroSourcesPanel::attach(BaseFrame* frame, const std::string& canvas) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>(canvas);
    m_heroes = m_page->Find<D_ListBox>("AtrrAddHeroListBox");
    m_scroll = m_page->Find<D_ListBox>("ArrAddDetailListBox");
    m_scroll->Build(1);
    m_cards = m_scroll->Count() ? m_scroll->Data(0)->Find<D_Canvas>("AtrrCanvs") : m_page;
    for (int source = 0; source < HeroSources_End; ++source)
        onTap(m_cards->Find(std::string("AtrrListanvs.") + looks[source].canvas + ".GotoCanvs"), frame,
              [this, source] {
                  if (m_go) m_go(HeroSource(source));
              });
}

void HeroSourcesPanel::setText() {
    m_page->SetText("SelectNameLabel", TextSources);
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

bool HeroSourcesPanel::isShown() const { return m_page && m_page->isVisible(); }
void HeroSourcesPanel::hide() { m_page->setVisible(false); }

void HeroSourcesPanel::show(uint32_t id) {
    const Hero* hero = ownHero(id);
    if (!hero || !hero->GetHeroInfo()) return;
    m_hero = id;
    m_page->setVisible(true);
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
        const Hero& hero = *heroes[size_t(i)];
        const auto id = uint32_t(hero.GetID());
        auto* cell = m_heroes->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(int(id));
        cell->Show("ChoiceImg", id == m_hero);
        cell->RemoveAllEvent();
        onTap(cell, m_frame, [this, id] {
            if (!ownHero(id)) return;
            if (m_chosen) m_chosen(id);
            show(id);
        });
        showHeroHead(cell, hero);
    }
}

void HeroSourcesPanel::showCards(const Hero& hero) {
    constexpr Hero_Attr sums[] = {AttrHpAdd,    AttrAttackAdd, AttrTenacityAdd, AttrHitDamageAdd,
                                  AttrDodgeAdd, AttrRoquetAdd, AttrCriticalAdd};  // by `HeroBonus`
    static_assert(std::size(sums) == HeroBonusCount);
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
    m_scroll->Data(0)->setContentSize(size);
    m_scroll->SetViewSize(size);
    m_scroll->AdjustViewAtIndex(0);
}

// Places a card above `y`, and returns the position for the next one. The rows that the card doesn't need are
// the lowest ones. They are cut off: the background begins above them, and the card is placed lower.
float HeroSourcesPanel::showCard(HeroSource source, const HeroSourceCard& card, float y) {
    const CardLook& look = looks[source];
    auto* canvas = m_cards->Find<D_Canvas>(std::string("AtrrListanvs.") + look.canvas);
    const bool gives = card.status == HeroSourceCard::Gives;
    canvas->Show("TipLabel", !gives);
    canvas->SetText("TipLabel", card.hint);
    canvas->SetText("LvlLabel", card.level);
    canvas->Show("GotoCanvs", card.canRaise);
    canvas->Show("AttrInfoCanvs", gives);
    const int cutRows = gives ? fillRows(*canvas, card) : look.rows - HintRows;
    const float cutOff = float(cutRows) * RowHeight;
    const float height = TitleHeight + float(look.rows - cutRows) * RowHeight;
    auto* ground = canvas->Find("BkgImg");
    ground->setContentSize({ground->getContentSize().width, uiScaled(height - GapBelowCard)});
    ground->setPositionY(uiScaled(cutOff));
    canvas->Find("GotoCanvs")->setPositionY(uiScaled(cutOff + ButtonAboveEdge));
    canvas->setPositionY(uiScaled(y - cutOff));
    return y + height;
}
