#include "Classes/UI/Territory/TerritoryFormationFrame.h"

#include <algorithm>
#include <set>
#include <utility>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t {
    TextWhoMarches = 992751,  // which heroes can be chosen
    TextFallen = 992758,
    TextHowToPlace = 992759
};
constexpr auto Own = MapSide::Left, Theirs = MapSide::Right;
constexpr uint32_t LeastLevel = 100;  // the lowest level at which a hero who isn't awakened can be chosen

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }
ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory); }

bool isDead(int64_t hero) { return std::ranges::count(war().deadHeroes(), hero) > 0; }

// Null if the player doesn't have this hero any more.
const T_HeroInfo* kindOf(uint32_t hero) {
    const Hero* own = ownHero(hero);
    return own ? own->GetHeroInfo() : nullptr;
}

}  // namespace

bool TerritoryFormationFrame::isEligible(const Hero& hero) {
    return hero.fights() && (hero.GetLvl() >= LeastLevel || hero.GetHeroInfo()->Awake);
}

bool TerritoryFormationFrame::hasEligibleHero() {
    return std::ranges::any_of(ownHeroes(), [](const auto& entry) { return isEligible(*entry.second); });
}

void TerritoryFormationFrame::_initUI() {
    BaseFrame::_initUI();
    m_tabs.attach(this,
                  {"TeamSetCanvas.CanvasTeam", "TeamSetCanvas.CanvasTeam1", "TeamSetCanvas.CanvasTeam2"});
    m_tabs.onChoose([this](int index) {
        if (index == m_chosenLineup) return;
        saveLineup();
        chooseLineup(index);
    });
    m_heroes.attach(this, {.list = "CanvasHero.ListBoxHero"});
    m_heroes.offer(isEligible);
    m_heroes.putLast([](const Hero& hero) { return isDead(hero.GetID()); });
    m_heroes.onTap([this](uint32_t hero) {
        pick(0);
        m_chosenInList = hero;
        showHeroes();
    });
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasRest", [this] {
        if (refusesChanges()) return;
        lineup().clear();
        showLineup();
    });
    onClick("CanvasClear", [this] {
        if (!m_chosenOnMap || refusesChanges()) return;
        std::erase_if(lineup(), [this](const Place& place) { return place.hero == m_chosenOnMap; });
        showLineup();
    });
    onClick("CloseImg", [this] {
        saveLineup();
        Close();
        GameStateMgr::Instance()->PopGameState(StateTerritory);
    });
}

void TerritoryFormationFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasRest.Label", Texts::ClearAll);
    setText("CanvasClear.Label", Texts::Clear);
    setText("CloseImg.Label", Texts::Save);
    for (const char* why : {"CanvasHero.LabelNobody", "CanvasHero.LabelOthers"}) setText(why, TextWhoMarches);
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.tab(i)->SetText("Label", std::to_string(i + 1));
}

void TerritoryFormationFrame::_initData() {
    BaseFrame::_initData();
    for (int i = 0; i < int(m_lineups.size()); ++i) m_lineups[size_t(i)] = latestLineup(i);
    if (ArenaScene* scene = ground()) {
        scene->SetHeroBaseVisible(Own, true);
        scene->SetHeroBaseVisible(Theirs, false);
        constexpr int middleSquare = 5;
        constexpr float atOnce = 0;
        if (const CellTypeInfo* square = scene->GetCellTypeInfoByCamp(Own, middleSquare)) {
            const engine::Point at = square->marker->getPosition();
            scene->GetMapLayer()->CameraMoveTo(int(at.x), int(at.y), atOnce);
        }
    }
    m_heroes.open();
    chooseLineup(0);
}

void TerritoryFormationFrame::Close(bool animated) {
    clearFigures();
    m_chosenLineup = 0;
    m_chosenInList = 0;
    BaseFrame::Close(animated);
}

void TerritoryFormationFrame::ReviveDeadHeros() {
    if (IsShow()) _initData();
}

// --- The line-ups

TerritoryFormationFrame::Places TerritoryFormationFrame::savedLineup(int index) {
    Places places;
    if (const TerritoryLineup* lineup = war().GetTerritoryLineup(index))
        for (const TerritoryLineupHero& hero : Message::entries(lineup->heroes, lineup->count))
            places.push_back({.hero = hero.hero, .cell = hero.cell});
    return places;
}

TerritoryFormationFrame::Places TerritoryFormationFrame::latestLineup(int index) {
    const Places sent = war().sentLineup(index);
    return sent.empty() ? savedLineup(index) : sent;
}

void TerritoryFormationFrame::chooseLineup(int index) {
    m_chosenLineup = index;
    m_lineups[size_t(index)] = latestLineup(index);
    m_tabs.select(index);
    m_chosenInList = 0;
    showLineup();
}

bool TerritoryFormationFrame::refusesChanges() const {
    const bool fights = war().IsTerritoryLineupFighting(m_chosenLineup);
    if (fights) say(ConsortiaTerritoryMgr::TextIsFighting);
    return fights;
}

void TerritoryFormationFrame::saveLineup() {
    const Places latest = latestLineup(m_chosenLineup);
    if (lineup() == latest) return;
    if (lineup().empty()) {
        say(Texts::LineupEmpty);
        lineup() = latest;
        return;
    }
    if (!refusesChanges()) war().MyRequestTySetLineup(m_chosenLineup, lineup());
}

void TerritoryFormationFrame::showLineup() {
    showFigures();
    showHeroes();
    std::vector<const Hero*> heroes;
    for (const Place& place : lineup())
        if (const Hero* hero = ownHero(place.hero)) heroes.push_back(hero);
    m_guardian.show(heroes, StateTerritoryWatch);
}

// Updates the list. Grey heroes can't be chosen: their family is in a line-up already, they are dead until
// the next round, or this line-up is full.
void TerritoryFormationFrame::showHeroes() {
    std::set<uint16_t> usedFamilies;
    for (const Places& places : m_lineups)
        for (const Place& place : places)
            if (const T_HeroInfo* kind = kindOf(place.hero)) usedFamilies.insert(kind->Mark);
    showHint();
    for (D_Canvas* cell : m_heroes.cells()) {
        const auto id = uint32_t(cell->getTag());
        const T_HeroInfo* kind = kindOf(id);
        const bool fell = isDead(id);
        const bool free = kind && !fell && lineup().size() < MostHeroes && !usedFamilies.contains(kind->Mark);
        if (!free && id == m_chosenInList) m_chosenInList = 0;
        cell->SetGray(!free);
        cell->SetTouchEnable(free);
        cell->Show("selectedImg", free && id == m_chosenInList);
        cell->Show("ImgDead", fell);
    }
}

void TerritoryFormationFrame::showHint() {
    const bool isEmpty = lineup().empty(), hasDead = !war().deadHeroes().empty();
    const bool othersStay = std::ranges::any_of(
        ownHeroes(), [](const auto& entry) { return entry.second->fights() && !isEligible(*entry.second); });
    std::string hint = GetTextInfo(isEmpty ? TextHowToPlace : hasDead ? TextFallen : TextWhoMarches);
    if (isEmpty && othersStay) hint += ' ' + GetTextInfo(TextWhoMarches);
    const bool listsHeroes = !m_heroes.cells().empty();
    show("CanvasHero.LabelNobody", !listsHeroes);
    show("CanvasHero.LabelOthers", listsHeroes && (isEmpty || othersStay || hasDead));
    setText("CanvasHero.LabelOthers", hint);
}

// --- Heroes on the map

void TerritoryFormationFrame::SendHero(const CellTypeInfo* square) {
    if (!square || !IsShow() || square->side != Own || refusesChanges()) return;
    for (const Place& place : lineup())
        if (place.cell == square->id) {
            m_chosenInList = 0;
            pick(place.hero);
            return showHeroes();
        }
    if (!m_chosenInList) return;
    if (lineup().size() >= MostHeroes) return say(Texts::LineupFull);
    lineup().push_back({.hero = uint8_t(m_chosenInList), .cell = uint8_t(square->id)});
    m_chosenInList = 0;
    showLineup();
}

void TerritoryFormationFrame::clearFigures() {
    pick(0);
    for (const auto& [id, figure] : std::exchange(m_figures, {}))
        if (figure && ground()) ground()->GetMapLayer()->RemoveNode(figure);
}

void TerritoryFormationFrame::showFigures() {
    clearFigures();
    for (const Place& place : lineup()) addFigure(place);
}

// Adds a copy of a hero to the map, since the hero himself may have a figure in the town.
void TerritoryFormationFrame::addFigure(const Place& place) {
    const Hero* hero = ownHero(place.hero);
    const CellTypeInfo* square = ground() ? ground()->GetCellTypeInfoByCamp(Own, place.cell) : nullptr;
    if (!hero || !square || !square->marker) return;
    Hero* figure = hero->Clone();
    GameLogic::Instance()->PushNodeObjectCache(figure);
    if (hero->companion) {
        figure->companion = hero->companion->Clone();
        GameLogic::Instance()->PushNodeObjectCache(figure->companion);
    }
    const engine::Point at = square->marker->getPosition();
    constexpr int towardsEnemy = Facing::DownRight;
    BattleNodes::add(*ground()->GetMapLayer(), *figure, {at.x, at.y}, towardsEnemy);
    m_figures[place.hero] = figure->GetNode();
}

void TerritoryFormationFrame::pick(uint32_t hero) {
    m_chosenOnMap = hero;
    show("CanvasClear", hero);
    const auto figure = m_figures.find(hero);
    m_mark.mark(figure == m_figures.end() ? nullptr : figure->second.get());
}
