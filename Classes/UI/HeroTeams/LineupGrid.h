// The nine places of a line-up and who stands there. A tap on a place puts the hero there who was chosen from
// the list, or picks somebody up; the next tap puts him down, and whoever stands there takes his place.
//
//     m_grid.attach(this, "HeroTeamCanvas.CellCanvas", [this] { … });    after every change
//     m_grid.chosen = [this] { return std::exchange(m_chosenHero, 0); };        from the list; 0: nobody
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
    using Fighters = std::array<const Hero*, 9>;  // null: nobody

    void attach(BaseFrame* frame, D_Canvas* cells, std::function<void()> changed);
    std::function<uint32_t()> chosen;
    std::function<void()> picked;  // a place, and nothing else has happened

    void edit(HeroLineup* team);
    // Of somebody else: they can only be looked at.
    void show(const Fighters& heroes);
    void refresh();
    void setTouchable(bool on);
    void deselect();
    void clearCell();  // of the chosen place
    void clearAll();
    int64_t power() const;
    std::vector<const Hero*> heroes() const;
    // Their figures, for those who wait to be sent out.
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
    void sink(int cell, float back);
    void arrived(int cell);

    std::array<Cell, 9> m_cells;
    std::function<void()> m_changed;
    HeroLineup* m_team = nullptr;
    int m_cell = NoCell;
    Effects m_arrival;
};
