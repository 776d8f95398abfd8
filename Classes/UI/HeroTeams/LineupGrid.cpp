#include "Classes/UI/HeroTeams/LineupGrid.h"

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

// A sound, an animation of the figures, and two effects.
constexpr int PlacedSound = 1048, StandStill = 10, LandedEffect = 74, SparkEffect = 75;
constexpr float FigureScale = 0.55f;
constexpr const char *freeCell = "ui/res/heroteam/cell.png", *takenCell = "ui/res/heroteam/cell_d.png";

const Hero* owned(int32_t id) { return id > 0 ? ownHero(uint32_t(id)) : nullptr; }

void playAll(Node* both, int action) {
    for (Node* part : both->children())
        if (auto* body = dynamic_cast<INode*>(part)) body->Play(action);
}

Node* figure(const Hero& hero) {
    int level = 1;
    const int id = ActionPlayer::GetRealHoroId(hero.GetBaseID(), level);
    Node* both = ActionPlayer::GetInstance()->GetNodeWithShadow(id, level);
    if (!both) return nullptr;
    playAll(both, StandStill);
    both->setScale(both->getScale() * FigureScale * uiScaled(1));
    return both;
}

}  // namespace

void LineupGrid::attach(BaseFrame* frame, D_Canvas* cells, std::function<void()> changed) {
    m_changed = std::move(changed);
    for (size_t i = 0; i < m_cells.size(); ++i) {
        Cell& cell = m_cells[i];
        cell.canvas = cells->Find<D_Canvas>("Cell" + std::to_string(i));
        cell.y = cell.canvas->getPosition().y;
        onTap(cell.canvas->Find("TouchArea"), frame, [this, i] { tapped(int(i)); });
    }
}

void LineupGrid::setTouchable(bool on) {
    for (Cell& cell : m_cells) cell.canvas->Find("TouchArea")->SetTouchEnable(on);
}

// --- Showing heroes

LineupGrid::Fighters LineupGrid::fighters() const {
    Fighters heroes{};
    for (size_t i = 0; m_team && i < heroes.size(); ++i) heroes[i] = owned((*m_team)[i]);
    return heroes;
}

std::vector<const Hero*> LineupGrid::heroes() const {
    std::vector<const Hero*> placed;
    for (const Hero* hero : fighters())
        if (hero && hero->GetHeroInfo()) placed.push_back(hero);
    return placed;
}

int64_t LineupGrid::power() const {
    int64_t power = 0;
    for (const Hero* hero : heroes()) power += hero->GetPower();
    return power;
}

void LineupGrid::edit(HeroLineup* team) {
    m_team = team;
    m_cell = NoCell;
    setTouchable(true);
    refresh();
}

void LineupGrid::refresh() { show(fighters()); }

void LineupGrid::show(const Fighters& heroes) {
    m_arrival.stop();
    for (size_t i = 0; i < m_cells.size(); ++i) {
        Cell& cell = m_cells[i];
        if (cell.figures) cell.figures->remove();
        cell.figures = nullptr;
        cell.canvas->SetPicture("CellImg", heroes[i] ? takenCell : freeCell);
        cell.canvas->Show("SelectImg", m_cell == int(i));
        if (m_cell != int(i)) {
            cell.canvas->stopActions();
            cell.canvas->setPositionY(cell.y);
        }
        if (heroes[i]) showFigure(cell, *heroes[i]);
    }
}

void LineupGrid::showFigure(Cell& cell, const Hero& hero) {
    auto* place = cell.canvas->Find("ImgHero");
    cell.figures = Node::create();
    cell.figures->setPosition(place->getContentSize().width / 2, place->getContentSize().height / 2);
    if (Node* body = figure(hero)) cell.figures->addChild(body);
    const Hero* pet = hero.companion;
    if (Node* body = pet && pet->GetHeroInfo() ? figure(*pet) : nullptr) {
        constexpr int Walks = 1;
        body->setPosition(uiScaled(60), uiScaled(pet->GetHeroInfo()->Move_Type == Walks ? 14 : 40));
        cell.figures->addChild(body);
    }
    place->addChild(cell.figures, 11);
}

void LineupGrid::play(int action) {
    for (Cell& cell : m_cells)
        if (cell.figures)
            for (Node* body : cell.figures->children()) playAll(body, action);
}

// --- Placing heroes

void LineupGrid::sink(int cell, float back) {
    D_Canvas* canvas = m_cells[size_t(cell)].canvas;
    canvas->stopActions();
    canvas->run(Sequence::create(
        {MoveBy::create(0.12f, {0, -uiScaled(20)}), MoveBy::create(0.08f, {0, uiScaled(back)})}));
}

void LineupGrid::arrived(int cell) {
    auto* place = m_cells[size_t(cell)].canvas->Find("ImgHero");
    for (int effect : {LandedEffect, SparkEffect}) m_arrival.add(effect, place);
}

void LineupGrid::tapped(int cell) {
    if (!m_team) return;
    const int before = std::exchange(m_cell, cell);
    if (const uint32_t hero = chosen ? chosen() : 0) {
        (*m_team)[size_t(cell)] = int32_t(hero);
        AudioManager::Instance()->PlayEffect(PlacedSound);
        m_changed();
        refresh();
        if (cell != before) sink(cell, 10);
        return arrived(cell);
    }
    if (before == NoCell || !(*m_team)[size_t(before)]) {
        refresh();
        if (picked) picked();
        if (cell != before) sink(cell, 10);
        return;
    }
    m_cell = NoCell;
    if (before != cell) {
        std::swap((*m_team)[size_t(before)], (*m_team)[size_t(cell)]);
        AudioManager::Instance()->PlayEffect(PlacedSound);
        m_changed();
    }
    refresh();
    sink(cell, 20);
    arrived(cell);
}

void LineupGrid::deselect() {
    m_cell = NoCell;
    refresh();
}

void LineupGrid::clearCell() {
    if (m_cell == NoCell || !m_team) return;
    (*m_team)[size_t(std::exchange(m_cell, NoCell))] = 0;
    m_changed();
    refresh();
}

void LineupGrid::clearAll() {
    if (!m_team) return;
    m_cell = NoCell;
    *m_team = {};
    m_changed();
    refresh();
}
