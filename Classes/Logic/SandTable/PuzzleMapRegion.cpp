#include "Classes/Logic/SandTable/PuzzleMapRegion.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

#include "Classes/Logic/scene/map/BlockSpiral.h"
#include "engine/scene/Scheduler.h"

namespace {
constexpr int Middle = PuzzleMapRegion::Width / 2;
constexpr int FramesPerLayer = 3;
}  // namespace

bool PuzzleMapRegion::PuzzleCell2Point(int cell, Pos& at) {
    if (!hasCell(cell)) return false;
    const BlockSpiral::Place place = BlockSpiral::placeOf(cell);
    at = {place.column + Middle, place.row + Middle};
    return true;
}

int PuzzleMapRegion::Point2PuzzleCell(Pos at) {
    if (at.x < 0 || at.y < 0 || at.x >= Width || at.y >= Width) return -1;
    return BlockSpiral::blockAt(BlockSpiral::Place{at.x - Middle, at.y - Middle});
}

int PuzzleMapRegion::leastSteps(int from, int to) {
    Pos a, b;
    if (!PuzzleCell2Point(from, a) || !PuzzleCell2Point(to, b)) return 0;
    return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}

void PuzzleMapRegion::AddPuzzle(int cell, bool open) {
    if (hasCell(cell)) m_open[size_t(cell)] = open;
}

std::vector<int> PuzzleMapRegion::neighbours(int cell) const {
    constexpr Pos steps[] = {{0, 1}, {-1, 0}, {0, -1}, {1, 0}};
    std::vector<int> all;
    Pos at;
    if (!PuzzleCell2Point(cell, at)) return all;
    for (Pos step : steps)
        if (int next = Point2PuzzleCell({at.x + step.x, at.y + step.y}); isOpen(next)) all.push_back(next);
    return all;
}

std::vector<int> PuzzleMapRegion::StartSearch(int from, int to) const {
    if (!hasCell(from) || !hasCell(to)) return {};
    constexpr int never = -1;
    std::array<int, Cells> cameFrom;  // for each cell, the cell before it on the path; `never`: not reached
    cameFrom.fill(never);
    cameFrom[size_t(from)] = from;
    std::vector<int> reached = {from};
    for (size_t i = 0; i < reached.size() && cameFrom[size_t(to)] == never; ++i)
        for (int next : neighbours(reached[i])) {
            if (cameFrom[size_t(next)] != never) continue;
            cameFrom[size_t(next)] = reached[i];
            reached.push_back(next);
        }
    std::vector<int> way;
    if (cameFrom[size_t(to)] == never) return way;
    for (int cell = to; cell != from; cell = cameFrom[size_t(cell)]) way.push_back(cell);
    std::reverse(way.begin(), way.end());
    return way;
}

// --- Cells within reach

void AreaDetect::begin(int from, int steps, AreaDetectListener listener) {
    Stop();
    m_listener = std::move(listener);
    m_seen.reset();
    m_steps = steps;
    if (!PuzzleMapRegion::hasCell(from)) return;
    m_frontier = {from};
    m_seen.set(size_t(from));
}

std::vector<int> AreaDetect::nextLayer() {
    std::vector<int> next;
    for (int cell : m_frontier)
        for (int neighbour : m_region.neighbours(cell)) {
            if (m_seen[size_t(neighbour)]) continue;
            m_seen.set(size_t(neighbour));
            next.push_back(neighbour);
        }
    --m_steps;
    return std::exchange(m_frontier, std::move(next));
}

void AreaDetect::FindOnce(int from, int steps, AreaDetectListener listener) {
    begin(from, steps, std::move(listener));
    std::vector<int> all;
    while (!isOver()) {
        const std::vector<int> layer = nextLayer();
        all.insert(all.end(), layer.begin(), layer.end());
    }
    const AreaDetectListener heard = std::exchange(m_listener, {});
    if (heard.NotifyFindPath) heard.NotifyFindPath(all);
    if (heard.OnEnd) heard.OnEnd();
}

void AreaDetect::FindLayer(int from, int steps, AreaDetectListener listener) {
    begin(from, steps, std::move(listener));
    m_frames = FramesPerLayer;
    engine::Scheduler::scheduleUpdate(this);
    update(0);  // this call counts as the first frame
}

void AreaDetect::Stop() {
    engine::Scheduler::unscheduleUpdate(this);
    m_frontier.clear();
    m_listener = {};
}

void AreaDetect::update(float) {
    if (isOver()) return Stop();
    if (--m_frames > 0) return;
    m_frames = FramesPerLayer;
    const std::vector<int> layer = nextLayer();
    const AreaDetectListener heard = m_listener;  // a copy, since it may begin another search
    if (heard.NotifyFindPath) heard.NotifyFindPath(layer);
    if (!isOver()) return;
    Stop();
    if (heard.OnEnd) heard.OnEnd();
}
