// The nine cells of a line-up with their heroes. A tap on a cell places the hero who was chosen from the
// list. Without one, the first tap picks a hero up and the second puts him down; if that cell has a hero, the
// two change places.
//
//     m_grid.attach(this, get<D_Canvas>("HeroTeamCanvas.CellCanvas"), [this] { … });    after each change
//     m_grid.chosen = [this] { return std::exchange(m_chosenHero, 0); };    from the list; 0: none
//     m_grid.edit(&m_team);    a HeroLineup, which the grid changes from now on
//
// The canvas holds "Cell0" to "Cell8", each of base/lineup_cell.xml.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/scene/Node.h"

class BaseFrame;
class D_Canvas;
class Hero;

class LineupGrid {
public:
    using Fighters = std::array<const Hero*, LineupCells>;  // null: empty cell

    void attach(BaseFrame* frame, D_Canvas* cells, std::function<void()> changed);
    // Returns the id of the hero whom the next tap places, and forgets him; 0: none.
    std::function<uint32_t()> chosen;
    std::function<void()> selected;  // called when a cell was selected, and no hero has moved

    // Shows a line-up, and lets the player change it. Null: there is none to change.
    void edit(HeroLineup* team);
    // Shows these heroes. For heroes of another player, call `edit(nullptr)` first, so that they can't be
    // moved.
    void show(const Fighters& heroes);
    void refresh();
    void setTouchable(bool on);
    void deselect();
    void clearCell();  // removes the hero from the selected cell
    void clearAll();
    int64_t power() const;                    // the battle power of the heroes together
    std::vector<const Hero*> heroes() const;  // the heroes in the line-up, without the empty cells
    void play(int action);                    // lets all figures play an action

private:
    static constexpr int NoCell = -1;
    struct Cell {
        D_Canvas* canvas = nullptr;
        engine::Ptr<engine::Node> figures;  // the hero and his pet; null: empty cell
        float y = 0;                        // Y position of the canvas while the cell isn't selected
    };
    Fighters fighters() const;
    void showFigures(Cell& cell, const Hero& hero);

    void tapped(int cell);
    void place(uint32_t hero, int cell);
    void move(int from, int to);  // moves a hero; if `to` has a hero, the two change places
    void select(int cell);
    // Lets a cell sink, and rise again up to `depth` below its place.
    void sink(int cell, float depth);
    void showArrival(int cell);

    std::array<Cell, LineupCells> m_cells;
    std::function<void()> m_changed;
    HeroLineup* m_team = nullptr;
    int m_selected = NoCell;
    Effects m_arrival;
};
