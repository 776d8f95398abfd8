// A grid of 9 by 9 cells, some of which are open. Finds the shortest path between two cells, and the cells
// within reach. The cells are numbered like the fields of the map, from the middle outwards.
#pragma once

#include <bitset>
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
    static bool PuzzleCell2Point(int cell, Pos& at);  // false for an unknown number
    static int Point2PuzzleCell(Pos at);              // -1 outside the grid
    static int leastSteps(int from, int to);          // distance, also over closed cells

    void ClearRegionInfo() { m_open.reset(); }  // closes all cells
    void AddPuzzle(int cell, bool open);
    bool isOpen(int cell) const { return cell >= 0 && cell < Cells && m_open[size_t(cell)]; }

    // The cells of the shortest path, without `from`; empty if there is none, or if `to` is the same cell.
    std::vector<int> StartSearch(int from, int to) const;
    // The open cells beside a cell, always in the same order.
    std::vector<int> neighbours(int cell) const;

private:
    std::bitset<Cells> m_open;
};

// Finds the cells that can be reached in `steps` steps, including `from`: `FindOnce` at once, `FindLayer` one
// step farther every third frame, so that the player sees the area grow. A new search ends the one before.
class AreaDetect : public engine::Ref {
public:
    struct AreaDetectListener {
        std::function<void(const std::vector<int>& cells)> NotifyFindPath;
        std::function<void()> OnEnd;  // not called after `Stop`
    };
    explicit AreaDetect(const PuzzleMapRegion& region) : m_region(region) {}

    void FindOnce(int from, int steps, AreaDetectListener listener);
    void FindLayer(int from, int steps, AreaDetectListener listener);
    void Stop();
    void update(float dt) override;

private:
    void begin(int from, int steps, AreaDetectListener listener);
    std::vector<int> nextLayer();
    bool isOver() const { return m_frontier.empty() || m_steps < 0; }

    const PuzzleMapRegion& m_region;
    AreaDetectListener m_listener;
    std::vector<int> m_frontier;
    std::bitset<PuzzleMapRegion::Cells> m_seen;
    int m_steps = -1, m_frames = 0;  // steps that are left, and frames until the next one
};
