// The nine cells of a line-up with their heroes. A tap on a cell places the hero who was chosen from the
// list. Without one, the first tap picks a hero up and the second puts him down; if that cell has a hero, the
// two change places.
//
//     m_grid.attach(this, get<D_Canvas>("HeroTeamCanvas.CellCanvas"), [this] { … });    after each change
//     m_grid.chosen = [this] { return std::exchange(m_chosenHero, 0); };    from the list; 0: none
//     m_grid.edit(&m_team);
//
// The canvas holds "Cell0" to "Cell8", each of base/lineup_cell.xml.
#pragma once

#include <functional>
#include <string>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/scene/Node.h"

class BaseFrame;
class D_Canvas;
class Hero;

class LineupGrid {
public:
    using Fighters = std::array<const Hero*, 9>;  // null: empty cell

    void attach(BaseFrame* frame, D_Canvas* cells, std::function<void()> changed);
    std::function<uint32_t()> chosen;
    std::function<void()> picked;  // called when a cell was selected, and no hero has moved

    void edit(HeroLineup* team);
    // Shows these heroes. For heroes of another player, call `edit(nullptr)` first, so that they can't be
    // moved.
    void show(const Fighters& heroes);
    void refresh();
    void setTouchable(bool on);
    void deselect();
    void clearCell();  // removes the hero from the selected cell
    void clearAll();
    int64_t power() const;
    std::vector<const Hero*> heroes() const;
    // Lets all figures play an animation.
    void play(int action);

private:
    static constexpr int NoCell = -1;
    struct Cell {
        D_Canvas* canvas = nullptr;
        engine::Ptr<engine::Node> figures;
        float y = 0;
    };
    Fighters fighters() const;
    void showFigure(Cell& cell, const Hero& hero);
    void tapped(int cell);
    void sink(int cell, float back);  // lets a cell sink by 20 points, and rise again by `back`
    void arrived(int cell);

    std::array<Cell, 9> m_cells;
    std::function<void()> m_changed;
    HeroLineup* m_team = nullptr;
    int m_cell = NoCell;
    Effects m_arrival;
};
