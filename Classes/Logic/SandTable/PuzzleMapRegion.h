// A grid of 9 by 9 cells, some of which are open: the hero can walk on them. Finds the shortest path between
// two cells, and the cells within reach. The cells are numbered like the fields of the map, from the middle
// outwards.
#pragma once

#include <bitset>
#include <cstddef>
#include <functional>
#include <vector>

#include "engine/base/Ref.h"

class PuzzleMapRegion {
public:
    static constexpr int Width = 9, Cells = Width * Width;

    struct Pos {
        int x = 0, y = 0;
        bool operator==(const Pos&) const = default;
    };
    static bool hasCell(int cell) { return cell >= 0 && cell < Cells; }
    static bool PuzzleCell2Point(int cell, Pos& at);  // false if the grid doesn't have the cell
    static int Point2PuzzleCell(Pos at);              // -1 outside the grid
    // Steps between two cells if all cells were open; 0 for unknown cells.
    static int leastSteps(int from, int to);

    void ClearRegionInfo() { m_open.reset(); }  // closes all cells
    void AddPuzzle(int cell, bool open);        // opens or closes a cell
    bool isOpen(int cell) const { return hasCell(cell) && m_open[size_t(cell)]; }

    // The cells of the shortest path, without `from`; empty if there is none, or if `to` is the same cell.
    std::vector<int> StartSearch(int from, int to) const;
    // The open cells beside a cell, always in the same order.
    std::vector<int> neighbours(int cell) const;

private:
    std::bitset<Cells> m_open;
};

// Finds the cells that can be reached in at most `steps` steps, including `from`: `FindOnce` at once,
// `FindLayer` one step farther every third frame, so that the player sees the area grow. A new search ends
// the one before.
class AreaDetect : public engine::Ref {
public:
    struct AreaDetectListener {
        // `FindOnce` calls this once, with all cells that it has found. `FindLayer` calls it for each
        // distance.
        std::function<void(const std::vector<int>& cells)> NotifyFindPath;
        std::function<void()> OnEnd;  // called when all were found, but not if `Stop` has ended the search
    };
    explicit AreaDetect(const PuzzleMapRegion& region) : m_region(region) {}

    void FindOnce(int from, int steps, AreaDetectListener listener);
    void FindLayer(int from, int steps, AreaDetectListener listener);
    void Stop();
    void update(float dt) override;

private:
    void begin(int from, int steps, AreaDetectListener listener);
    // Returns `m_frontier`, and replaces it by the cells that are one step farther.
    std::vector<int> nextLayer();
    bool isOver() const { return m_frontier.empty() || m_steps < 0; }

    const PuzzleMapRegion& m_region;
    AreaDetectListener m_listener;
    std::vector<int> m_frontier;                 // the next cells to be found: all at the same distance
    std::bitset<PuzzleMapRegion::Cells> m_seen;  // `m_frontier`, and all nearer cells
    int m_steps = -1;  // steps that are left at `m_frontier`; below 0: these cells are out of reach
    int m_frames = 0;  // frames until `FindLayer` takes the next step
};
