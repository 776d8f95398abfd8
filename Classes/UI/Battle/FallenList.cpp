#include "Classes/UI/Battle/FallenList.h"

#include <algorithm>
#include <charconv>
#include <vector>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleStrips.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/files/Files.h"

using namespace engine;

namespace {

enum : uint32_t { TextYours = 1505, TextTheirs = 1506, TextNobody = 990600 };
constexpr Color3 HeroColor{247, 219, 150}, White{255, 255, 255};
constexpr const char* HeroBackground = "ui/res/head_bk.png";

struct Unit {
    int id = 0;     // kind of hero or soldier; in the last sections a spell or buff
    int count = 1;  // for heroes their level
};
// What both sides have lost, in the order in which the servers send it. The last section may be missing.
using Sections = std::vector<std::vector<Unit>>;
enum Section { OfDefender, OfAttacker, Spells, GuildBuffs };

Sections read(const std::string& units) {
    Sections sections(1);
    const char *at = units.data(), *const end = at + units.size();
    while (at < end) {
        Unit unit;
        const auto [afterId, wrong] = std::from_chars(at, end, unit.id);
        const char* next = afterId;
        if (next < end && *next == ',') next = std::from_chars(next + 1, end, unit.count).ptr;
        if (wrong == std::errc()) sections.back().push_back(unit);
        next = std::find_if(next, end, [](char c) { return c == '#' || c == ';'; });
        for (; next < end && *next == ';'; ++next) sections.emplace_back();
        if (next < end && *next == '#') ++next;
        at = next;
    }
    return sections;
}

const T_HeroInfo* heroOf(const Unit& unit) { return heroTables().GetHeroInfo(uint16_t(unit.id)); }
const T_SoldierInfo* soldierOf(const Unit& unit) {
    return heroOf(unit) ? nullptr : soldierTables().GetSoldierInfo(uint16_t(unit.id));
}

// The opponent's soldiers are red, as on the map.
std::string inRed(const std::string& icon) {
    const size_t end = icon.rfind("_s.");
    const std::string red = end == icon.npos ? "" : icon.substr(0, end) + "_foe" + icon.substr(end + 2);
    return exists(red) ? red : icon;
}

bool isKnown(const Unit& unit) { return heroOf(unit) || soldierOf(unit); }

// Shows a unit that `isKnown`.
void fill(D_Canvas* item, const Unit& unit, bool foe = false) {
    auto* number = item->Find<D_Label>("LabelNum");
    if (const T_HeroInfo* hero = heroOf(unit)) {
        item->SetPicture("ImgBkg", HeroBackground);
        item->SetPicture("ImgSoldier", hero->Icon_s);
        number->SetColor(HeroColor);
        number->SetText(levelText(unit.count));
    } else {
        const std::string& icon = soldierOf(unit)->Icon_s;
        item->SetPicture("ImgBkg", BattleStrips::SoldierBackground);
        item->SetPicture("ImgSoldier", foe ? inRed(icon) : icon);
        number->SetColor(White);
        number->SetText(timesText(unit.count));
    }
    for (const char* part : {"ImgDead", "Foot"}) item->Show(part);
}

// Returns an empty cell at the end of the list. Two cells are side by side, a single one is in the middle.
D_Canvas* nextPlace(D_ListBox* list) {
    D_Canvas* row = list->Count() ? list->Data(list->Count() - 1) : nullptr;
    if (row && !row->Find("Fallen_2")->isVisible()) {
        // The first cell is no longer alone, and moves from the middle to its place in the layout.
        row->Find("Fallen_1")->setPositionX(list->GetTemplate()->Find("Fallen_1")->getPositionX());
        row->Show("Fallen_2");
        return row->Find<D_Canvas>("Fallen_2");
    }
    row = list->Append();
    if (!row) return nullptr;
    row->Show("Fallen_2", false);
    auto* place = row->Find<D_Canvas>("Fallen_1");
    place->setPositionX((row->getContentSize().width - place->getContentSize().width) / 2);
    return place;
}

void addUnit(D_ListBox* list, const Unit& unit, bool foe) {
    D_Canvas* item = isKnown(unit) ? nextPlace(list) : nullptr;
    if (item) fill(item, unit, foe);
}

void addPicture(D_ListBox* list, const std::string& picture) {
    D_Canvas* item = nextPlace(list);
    if (!item) return;
    item->SetPicture("ImgBkg", HeroBackground);
    item->SetPicture("ImgSoldier", picture);
    item->SetText("LabelNum", "");
    for (const char* ofUnits : {"ImgDead", "Foot"}) item->Show(ofUnits, false);
}

}  // namespace

void nameFallenLists(D_Canvas* own, D_Canvas* theirs) {
    own->SetText("LabelTitle", TextYours);
    theirs->SetText("LabelTitle", TextTheirs);
    for (D_Canvas* panel : {own, theirs}) panel->SetText("LabelNobody", TextNobody);
}

void gatherFallenLists(std::initializer_list<D_Control*> lists, const D_Control* result) {
    constexpr float gap = 60;
    for (D_Control* list : lists) {
        const float left = result->getPositionX() - uiScaled(gap) - float(list->Width()),
                    right = result->getPositionX() + float(result->Width()) + uiScaled(gap);
        if (left < right) list->setPositionX(std::clamp(list->getPositionX(), left, right));
    }
}

// The height of a panel's title, with the space above and below it.
static float titleHeight(const D_Canvas& panel) {
    constexpr float gap = 8;
    const D_Control* title = panel.GetControl("LabelTitle");
    return title ? panel.getContentSize().height - title->getPositionY() + uiScaled(gap) : 0;
}

void fitFallenLists(std::initializer_list<D_Canvas*> lists, D_Canvas* result) {
    constexpr int fewRows = 2, mostRows = 6;
    const float margin = uiScaled(10);  // below the rows
    const D_Control* ground = result->GetControl("Ground");
    const float resultBottom = result->getPositionY() + (ground ? ground->getPositionY() : 0),
                resultTop = result->getPositionY() + result->getContentSize().height;
    int longest = fewRows;  // rows of the longest list
    const auto rowsOf = [](D_Canvas* panel) { return panel->Find<D_ListBox>("ListBoxBattle")->Count(); };
    for (D_Canvas* panel : lists) longest = std::clamp(rowsOf(panel), longest, mostRows);
    for (D_Canvas* panel : lists) {
        auto* list = panel->Find<D_ListBox>("ListBoxBattle");
        const float titleRoom = titleHeight(*panel), rowHeight = float(list->GetTemplate()->Height());
        const auto heightFor = [=](int rows) { return titleRoom + float(rows) * rowHeight + margin; };
        // All lists begin at the same height: that of the result, or higher if the longest list needs more
        // room. That list also has to end above the lower edge of the screen.
        const float highest = std::max(resultTop - resultBottom, heightFor(longest)),
                    top = std::max((resultTop + resultBottom + highest) / 2, heightFor(longest) + 2 * margin);

        // The panel keeps its size. Only its background is as high as the rows, and ends `spare` above its
        // edge.
        const float panelHeight = panel->getContentSize().height,
                    height = heightFor(std::clamp(rowsOf(panel), 1, longest)), spare = panelHeight - height;
        panel->setPositionY(top - panelHeight);
        auto* background = panel->Find<D_Canvas>("Ground");
        background->setPositionY(spare);
        background->setContentSize({panel->getContentSize().width, height});
        list->setPositionY(panelHeight - titleRoom - list->getContentSize().height);
        list->SetLowerEdge(spare + margin);
        auto* nobody = panel->Find<D_Label>("LabelNobody");
        nobody->setVisible(!list->Count());
        nobody->setPositionY(panelHeight - titleRoom - nobody->getContentSize().height);
    }
}

int listFallen(const std::string& units, D_ListBox* own, D_ListBox* theirs, bool asDefender) {
    D_ListBox *defender = asDefender ? own : theirs, *attacker = asDefender ? theirs : own;
    const Sections sections = read(units);
    if (sections.size() <= Spells) return 0;  // the text is damaged: only the section of buffs may be missing
    for (const Unit& unit : sections[OfDefender]) addUnit(defender, unit, !asDefender);
    for (const Unit& unit : sections[OfAttacker]) addUnit(attacker, unit, asDefender);
    for (const Unit& spell : sections[Spells])
        if (const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell.id)))
            addPicture(attacker, row->ImageIcon);
    if (sections.size() <= GuildBuffs) return 0;
    int lootBonus = 0;
    for (const Unit& buff : sections[GuildBuffs])
        if (const T_BuffInfo* row = guildTables().GetBuffInfo(buff.id)) {
            addPicture(attacker, row->ImageIcon);
            lootBonus += row->ResourcesAddition;
        }
    return lootBonus;
}

void listHeroes(D_ListBox* list, const std::map<uint16_t, int>& heroes, const std::set<uint16_t>& standing) {
    list->RemoveAll();
    for (auto [kind, level] : heroes) {
        const Unit hero{kind, level};
        D_Canvas* item = heroOf(hero) ? nextPlace(list) : nullptr;
        if (!item) continue;
        fill(item, hero);
        const bool stands = standing.contains(kind);
        item->Show("ImgDead", !stands);
        for (const char* part : {"ImgBkg", "ImgSoldier"}) item->Find<D_Image>(part)->SetGray(!stands);
    }
}

// Centres the visible part of a row in its panel.
static void centre(D_Canvas* row) {
    const D_Canvas* panel = row->GetCanvas();
    if (!panel) return;  // the layout lacks the row
    const D_Control* title = row->Find("Title");
    float left = title->getPositionX(), right = left + title->getContentSize().width;
    const auto include = [&](float from, float length) {
        left = std::min(left, from);
        right = std::max(right, from + length);
    };
    const auto* list = row->Find<D_ListBox>("Fallen");
    const float heads = float(list->Count()) * list->GetTemplate()->getContentSize().width;
    if (heads > 0) include(list->getPositionX(), std::min(heads, list->getContentSize().width));
    if (auto* nobody = row->Find<D_Label>("Nobody"); !nobody->GetText().empty()) {
        const float words = nobody->getFontContentSize().width, room = nobody->getContentSize().width;
        include(nobody->getPositionX() + (IsArial() ? room - words : 0), words);
    }
    row->setPositionX((panel->getContentSize().width - left - right) / 2);
}

static void showInMiddle(std::vector<Unit> fallen, D_Canvas* row) {
    std::erase_if(fallen, [](const Unit& unit) { return !isKnown(unit); });
    std::ranges::stable_partition(fallen, heroOf);  // heroes first
    auto* list = row->Find<D_ListBox>("Fallen");
    list->Build(int(fallen.size()));
    for (int i = 0; i < list->Count(); ++i) fill(list->Data(i)->Find<D_Canvas>("One"), fallen[size_t(i)]);
    row->SetText("Title", TextYours);
    row->SetText("Nobody", fallen.empty() ? GetTextInfo(TextNobody) : "");
    centre(row);
}

void showLosses(const std::string& units, D_Canvas* row) { showInMiddle(read(units)[OfDefender], row); }

static std::vector<Unit> ownLosses() {
    const Player& player = *GetMainPlayer();
    std::vector<Unit> fallen;
    for (uint32_t id : player.lostHeroes)
        if (const Hero* hero = player.GetHeroById(id))
            fallen.push_back({hero->GetBaseID(), int(hero->GetLvl())});
    std::map<uint16_t, int> soldiers;
    for (const auto& [barracks, kinds] : player.lostSoldiers)
        for (auto [soldier, count] : kinds) soldiers[soldier] += count;
    for (auto [soldier, count] : soldiers) fallen.push_back({soldier, count});
    return fallen;
}

void showOwnLosses(D_Canvas* row, bool swept) {
    showInMiddle(swept ? std::vector<Unit>() : ownLosses(), row);
}

void listOwnLosses(D_ListBox* list) {
    constexpr bool foe = false;
    for (const Unit& unit : ownLosses()) addUnit(list, unit, foe);
}
