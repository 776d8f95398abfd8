#include "Classes/UI/HeroTeams/LineupGrid.h"

#include <string>
#include <utility>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int PlacedSound = 1048, LandedEffect = 74, SparkEffect = 75;
constexpr float FigureScale = 0.55f;
// In units of layouts: how deep a tapped cell sinks, and how deep a selected one stays.
constexpr float TappedDepth = 20, SelectedDepth = 10;
constexpr const char *freeCell = "ui/res/heroteam/cell.png", *takenCell = "ui/res/heroteam/cell_d.png";

const Hero* owned(int32_t id) { return id > 0 ? ownHero(uint32_t(id)) : nullptr; }

// `figure`: a body with its shadow.
void playAction(Node* figure, int action) {
    for (Node* part : figure->children())
        if (auto* body = dynamic_cast<INode*>(part)) body->Play(action);
}

// Returns a hero's or pet's figure with its shadow, or null.
Node* figureOf(const Hero& hero) {
    int level = 1;
    const int id = ActionPlayer::GetRealHoroId(hero.GetBaseID(), level);
    Node* figure = ActionPlayer::GetInstance()->GetNodeWithShadow(id, level);
    if (!figure) return nullptr;
    playAction(figure, ActionStand);
    figure->setScale(figure->getScale() * FigureScale * uiScaled(1));
    return figure;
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
    m_selected = NoCell;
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
        cell.canvas->Show("SelectImg", m_selected == int(i));
        if (m_selected != int(i)) {
            cell.canvas->stopActions();
            cell.canvas->setPositionY(cell.y);
        }
        if (heroes[i]) showFigures(cell, *heroes[i]);
    }
}

void LineupGrid::showFigures(Cell& cell, const Hero& hero) {
    auto* picture = cell.canvas->Find("ImgHero");
    cell.figures = Node::create();
    cell.figures->setPosition(picture->getContentSize().width / 2, picture->getContentSize().height / 2);
    if (Node* figure = figureOf(hero)) cell.figures->addChild(figure);
    const Hero* pet = hero.companion;
    if (Node* figure = pet && pet->GetHeroInfo() ? figureOf(*pet) : nullptr) {
        constexpr int walks = 1;
        constexpr float beside = 60, onGround = 14, inAir = 40;
        const bool isOnGround = pet->GetHeroInfo()->Move_Type == walks;
        figure->setPosition(uiScaled(beside), uiScaled(isOnGround ? onGround : inAir));
        cell.figures->addChild(figure);
    }
    constexpr int overPicture = 11;
    picture->addChild(cell.figures, overPicture);
}

void LineupGrid::play(int action) {
    for (Cell& cell : m_cells)
        if (cell.figures)
            for (Node* figure : cell.figures->children()) playAction(figure, action);
}

// --- Placing heroes

void LineupGrid::tapped(int cell) {
    if (!m_team) return;
    const bool hasPickedUp = m_selected != NoCell && (*m_team)[size_t(m_selected)];
    if (const uint32_t hero = chosen ? chosen() : 0)
        place(hero, cell);
    else if (hasPickedUp)
        move(m_selected, cell);
    else
        select(cell);
}

void LineupGrid::place(uint32_t hero, int cell) {
    const int before = std::exchange(m_selected, cell);
    (*m_team)[size_t(cell)] = int32_t(hero);
    AudioManager::Instance()->PlayEffect(PlacedSound);
    m_changed();
    refresh();
    if (cell != before) sink(cell, SelectedDepth);
    showArrival(cell);
}

void LineupGrid::move(int from, int to) {
    m_selected = NoCell;
    if (from != to) {
        std::swap((*m_team)[size_t(from)], (*m_team)[size_t(to)]);
        AudioManager::Instance()->PlayEffect(PlacedSound);
        m_changed();
    }
    refresh();
    constexpr float ownPlace = 0;
    sink(to, ownPlace);
    showArrival(to);
}

void LineupGrid::select(int cell) {
    const int before = std::exchange(m_selected, cell);
    refresh();
    if (selected) selected();
    if (cell != before) sink(cell, SelectedDepth);
}

void LineupGrid::sink(int cell, float depth) {
    D_Canvas* canvas = m_cells[size_t(cell)].canvas;
    canvas->stopActions();
    canvas->run(Sequence::create({MoveBy::create(0.12f, {0, -uiScaled(TappedDepth)}),
                                  MoveBy::create(0.08f, {0, uiScaled(TappedDepth - depth)})}));
}

void LineupGrid::showArrival(int cell) {
    auto* picture = m_cells[size_t(cell)].canvas->Find("ImgHero");
    for (int effect : {LandedEffect, SparkEffect}) m_arrival.add(effect, picture);
}

void LineupGrid::deselect() {
    m_selected = NoCell;
    refresh();
}

void LineupGrid::clearCell() {
    if (m_selected == NoCell || !m_team) return;
    (*m_team)[size_t(m_selected)] = 0;
    m_selected = NoCell;
    m_changed();
    refresh();
}

void LineupGrid::clearAll() {
    if (!m_team) return;
    m_selected = NoCell;
    *m_team = {};
    m_changed();
    refresh();
}
