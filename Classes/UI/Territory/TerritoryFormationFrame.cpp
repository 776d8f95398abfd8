#include "Classes/UI/Territory/TerritoryFormationFrame.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t {
    TextIsFighting = 101024,
    TextNobody = 992751,
    TextFallen = 992758,
    TextHowToPlace = 992759
};
constexpr auto Own = MapSide::Left, Theirs = MapSide::Right;
constexpr int FacesThem = Facing::DownRight;
constexpr uint32_t LeastLevel = 100;

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }
ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory); }

bool isSame(const ConsortiaTerritoryMgr::Place& a, const ConsortiaTerritoryMgr::Place& b) {
    return a.hero == b.hero && a.cell == b.cell;
}

}  // namespace

bool TerritoryFormationFrame::isEligible(const Hero& hero) {
    const T_HeroInfo* kind = hero.GetHeroInfo();
    return kind && !kind->UnFight && (uint32_t(hero.GetLvl()) >= LeastLevel || kind->Awake);
}

bool TerritoryFormationFrame::hasEligibleHero() {
    return std::ranges::any_of(ownHeroes(), [](const auto& entry) { return isEligible(*entry.second); });
}

void TerritoryFormationFrame::_initUI() {
    BaseFrame::_initUI();
    m_tabs.attach(this,
                  {"TeamSetCanvas.CanvasTeam", "TeamSetCanvas.CanvasTeam1", "TeamSetCanvas.CanvasTeam2"});
    m_tabs.onChoose([this](int team) {
        if (team == m_team) return;
        saveTeam();
        chooseTeam(team);
    });
    m_heroes.attach(this, {.list = "CanvasHero.ListBoxHero"});
    m_heroes.offer(isEligible);
    m_heroes.putLast(
        [](const Hero& hero) { return std::ranges::count(war().deadHeroes(), hero.GetID()) > 0; });
    m_heroes.onTap([this](uint32_t hero) {
        pick(0);
        m_chosenInList = hero;
        showHeroes();
    });
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasRest", [this] {
        if (isBusy()) return;
        team().clear();
        showTeam();
    });
    onClick("CanvasClear", [this] {
        if (!m_chosenOnMap || isBusy()) return;
        std::erase_if(team(), [this](const Place& place) { return place.hero == m_chosenOnMap; });
        showTeam();
    });
    onClick("CloseImg", [this] {
        saveTeam();
        Close();
        GameStateMgr::Instance()->PopGameState(StateTerritory);
    });
}

void TerritoryFormationFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasRest.Label", Texts::ClearAll);
    setText("CanvasClear.Label", Texts::Clear);
    setText("CloseImg.Label", Texts::Save);
    for (const char* why : {"CanvasHero.LabelNobody", "CanvasHero.LabelOthers"}) setText(why, TextNobody);
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.tab(i)->SetText("Label", std::to_string(i + 1));
}

void TerritoryFormationFrame::_initData() {
    BaseFrame::_initData();
    for (int i = 0; i < int(m_teams.size()); ++i) m_teams[size_t(i)] = known(i);
    if (ArenaScene* scene = ground()) {
        scene->SetHeroBaseVisible(Own, true);
        scene->SetHeroBaseVisible(Theirs, false);
        constexpr int middle = 5;
        if (const CellTypeInfo* square = scene->GetCellTypeInfoByCamp(Own, middle)) {
            const engine::Point at = square->marker->getPosition();
            scene->GetMapLayer()->CameraMoveTo(int(at.x), int(at.y), 0);
        }
    }
    m_heroes.open();
    chooseTeam(0);
}

void TerritoryFormationFrame::Close(bool animated) {
    clearFigures();
    m_team = 0;
    m_chosenInList = 0;
    BaseFrame::Close(animated);
}

void TerritoryFormationFrame::ReviveDeadHeros() {
    if (IsShow()) _initData();
}

// --- The line-ups

TerritoryFormationFrame::Places TerritoryFormationFrame::known(int team) const {
    Places places;
    if (const TerritoryLineup* lineup = war().GetTerritoryLineup(team))
        for (const TerritoryLineupHero& hero : Message::entries(lineup->heroes, lineup->count))
            places.push_back({hero.hero, hero.cell});
    return places;
}

void TerritoryFormationFrame::chooseTeam(int team) {
    m_team = team;
    m_teams[size_t(team)] = known(team);
    m_tabs.select(team);
    m_chosenInList = 0;
    showTeam();
}

bool TerritoryFormationFrame::isBusy() {
    const bool fights = war().IsTerritoryLineupFighting(m_team);
    if (fights) say(TextIsFighting);
    return fights;
}

void TerritoryFormationFrame::saveTeam() {
    const Places before = known(m_team);
    if (std::ranges::equal(before, team(), isSame)) return;
    if (team().empty()) {
        say(Texts::LineupEmpty);
        team() = before;
        return;
    }
    if (!isBusy()) war().MyRequestTySetLineup(m_team, team());
}

void TerritoryFormationFrame::showTeam() {
    showFigures();
    showHeroes();
    std::vector<const Hero*> heroes;
    for (const Place& place : team())
        if (const Hero* hero = ownHero(place.hero)) heroes.push_back(hero);
    m_guardian.show(heroes, StateTerritoryWatch);
}

// Updates the list. Grey heroes can't be chosen: their family is in a line-up already, they are dead until
// the next round, or this line-up is full.
void TerritoryFormationFrame::showHeroes() {
    std::vector<int> used;
    for (const Places& places : m_teams)
        for (const Place& place : places)
            if (const Hero* hero = ownHero(place.hero); hero && hero->GetHeroInfo())
                used.push_back(hero->GetHeroInfo()->Mark);
    const std::vector<uint8_t> dead = war().deadHeroes();
    showHint();
    for (D_Canvas* cell : m_heroes.cells()) {
        const auto id = uint32_t(cell->getTag());
        const Hero* hero = ownHero(id);
        const bool fell = std::ranges::count(dead, uint8_t(id));
        const bool free = hero && hero->GetHeroInfo() && !fell && team().size() < Most &&
                          !std::ranges::count(used, hero->GetHeroInfo()->Mark);
        if (!free && id == m_chosenInList) m_chosenInList = 0;
        cell->SetGray(!free);
        cell->SetTouchEnable(free);
        cell->Show("selectedImg", free && id == m_chosenInList);
        cell->Show("ImgDead", fell);
    }
}

void TerritoryFormationFrame::showHint() {
    const bool hasHeroes = !m_heroes.cells().empty(), hasDead = !war().deadHeroes().empty();
    const bool othersStay = std::ranges::any_of(GetMainPlayer()->GetHeroList(), [](const auto& entry) {
        const T_HeroInfo* kind = entry.second->GetHeroInfo();
        return kind && !kind->UnFight && !isEligible(*entry.second);
    });
    const bool begins = team().empty();
    show("CanvasHero.LabelNobody", !hasHeroes);
    show("CanvasHero.LabelOthers", hasHeroes && (begins || othersStay || hasDead));
    std::string words = GetTextInfo(begins ? TextHowToPlace : hasDead ? TextFallen : TextNobody);
    if (begins && othersStay) words += ' ' + GetTextInfo(TextNobody);
    setText("CanvasHero.LabelOthers", words);
}

// --- Heroes on the map

void TerritoryFormationFrame::SendHero(const CellTypeInfo* square) {
    if (!square || !IsShow() || square->side != Own || isBusy()) return;
    for (const Place& place : team())
        if (place.cell == square->id) {
            m_chosenInList = 0;
            pick(place.hero);
            return showHeroes();
        }
    if (!m_chosenInList) return;
    if (team().size() >= Most) return say(Texts::LineupFull);
    team().push_back({uint8_t(m_chosenInList), uint8_t(square->id)});
    m_chosenInList = 0;
    showTeam();
}

void TerritoryFormationFrame::clearFigures() {
    pick(0);
    for (const auto& [id, figure] : std::exchange(m_figures, {}))
        if (figure && ground()) ground()->GetMapLayer()->RemoveNode(figure);
}

void TerritoryFormationFrame::showFigures() {
    clearFigures();
    for (const Place& place : team()) addFigure(place);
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
    BattleNodes::add(*ground()->GetMapLayer(), *figure, {at.x, at.y}, FacesThem);
    m_figures[place.hero] = figure->GetNode();
}

void TerritoryFormationFrame::pick(uint32_t hero) {
    m_chosenOnMap = hero;
    show("CanvasClear", hero);
    const auto figure = m_figures.find(hero);
    m_mark.mark(figure == m_figures.end() ? nullptr : figure->second.get());
}
