// Nine by nine cells, of which some can be walked on: the way from one to another, and how far somebody gets.
// They are numbered like the blocks of the map, from the middle outwards.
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
    static bool PuzzleCell2Point(int cell, Pos& at);  // false for a number that there isn't
    static int Point2PuzzleCell(Pos at);              // -1 beside the grid
    static int leastSteps(int from, int to);          // whatever lies between them

    void ClearRegionInfo() { m_open.reset(); }  // nobody gets anywhere
    void AddPuzzle(int cell, bool open);
    bool isOpen(int cell) const { return cell >= 0 && cell < Cells && m_open[size_t(cell)]; }

    // The cells on the shortest way, without the first; none when there is no way.
    std::vector<int> StartSearch(int from, int to) const;
    // The open cells around one, always in the same order.
    std::vector<int> neighbours(int cell) const;

private:
    std::bitset<Cells> m_open;
};

// Finds what can be reached in so many steps: at once, or one step farther every third frame, so that the
// player sees it grow. One search at a time.
class AreaDetect : public engine::Ref {
public:
    struct AreaDetectListener {
        std::function<void(const std::vector<int>& cells)> NotifyFindPath;
        std::function<void()> OnEnd;  // not after Stop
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
    int m_steps = -1, m_frames = 0;
};
