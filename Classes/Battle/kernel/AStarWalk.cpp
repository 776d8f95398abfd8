#include "Classes/Battle/kernel/AStarWalk.h"

#include <algorithm>
#include <cstdlib>

using battle::cellIndex;
using battle::GridPoint;
using battle::GridSize;

namespace {

constexpr bool isOnGrid(int x, int y) { return x >= 0 && y >= 0 && x < GridSize && y < GridSize; }

// Searches use a grid with a border: see `AStarWalk::Cells`.
constexpr int RowLength = GridSize + 2;
constexpr int cellOf(int x, int y) { return (y + 1) * RowLength + x + 1; }

// The cells around a cell, in the order in which the search tries them.
constexpr int Straight = 10, Diagonal = 14;  // costs
struct Step {
    int x, y, cost = x && y ? Diagonal : Straight;
    int offset = y * RowLength + x;  // difference between the indices of the two cells
};
constexpr Step steps[] = {{1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}};
constexpr int StepCount = int(std::size(steps));
constexpr int NoStep = StepCount;  // marks the start

// Factors for the cost of a step onto a wall.
constexpr uint8_t CheapWall = 3, DearWall = 10;
// More than any path costs.
constexpr int32_t Beyond = Diagonal * DearWall * battle::GridCells;

}  // namespace

AStarWalk* AStarWalk::Instance() {
    static AStarWalk walk;
    return &walk;
}

bool AStarWalk::isBlocked(int x, int y) const {
    if (!isOnGrid(x, y)) return true;
    return m_grid && battle::isBlocked((*m_grid)[size_t(cellIndex(x, y))]);
}

bool AStarWalk::isWall(int x, int y) const {
    return isOnGrid(x, y) && m_grid && battle::isWall((*m_grid)[size_t(cellIndex(x, y))]);
}

void AStarWalk::readGrid() {
    if (m_factor && m_read == *m_grid) return;
    m_read = *m_grid;
    for (int y = 0; y < GridSize; ++y)
        for (int x = 0; x < GridSize; ++x) {
            const uint8_t standing = m_read[size_t(cellIndex(x, y))];
            const size_t cell = size_t(cellOf(x, y));
            const bool blocked = battle::isBlocked(standing), wall = battle::isWall(standing);
            m_factors[0][cell] = blocked ? 0 : wall ? CheapWall : 1;
            m_factors[1][cell] = blocked ? 0 : wall ? DearWall : 1;
        }
}

void AStarWalk::startSearch(const walkParam& request, bool wallsAreDear) {
    m_path.clear();
    m_firstWall = {};
    m_built = false;
    m_goal = m_nearest = 0;
    if (!m_grid) return;
    if (std::max({request.startX, request.startY, request.endX, request.endY}) >= GridSize) return;
    // With `wallsAreDear` the end may be blocked, as on all devices: the path then leads up to it.
    if (!wallsAreDear && isBlocked(request.endX, request.endY)) return;

    m_request = request;
    readGrid();
    m_factor = m_factors[wallsAreDear].data();
    // Forgets the last search.
    for (int i = m_lowest; i <= m_highest; ++i) m_byTotal[size_t(i)] = 0;
    m_lowest = INT32_MAX, m_highest = -1;
    m_latest = 0;
    if (m_base < INT32_MIN + Beyond) {
        m_cost.fill(INT32_MAX);
        m_base = INT32_MAX;
    }
    m_base -= Beyond;
    m_closed.fill(false);

    Waiting at{0, request.startX, request.startY};
    m_cost[size_t(cellOf(at.x, at.y))] = m_base;
    m_step[size_t(cellOf(at.x, at.y))] = NoStep;
    do {
        if (reaches(at.x, at.y)) {
            m_goal = cellOf(at.x, at.y);
            return;
        }
        expand(at.x, at.y);
    } while (takeBest(at));
    if (request.nearest) m_goal = m_nearest;
}

bool AStarWalk::reaches(int x, int y) {
    const int dx = std::abs(x - m_request.endX), dy = std::abs(y - m_request.endY);
    if (m_request.maxRange) {
        // A `maxRange` of 2 includes distances just below 3. The path can't end on a wall.
        const int squared = dx * dx + dy * dy, least = m_request.minRange, beyond = m_request.maxRange + 1;
        if (squared >= least * least && squared < beyond * beyond && m_factor[cellOf(x, y)] == 1) return true;
    } else if (dx + dy == 0) {
        return true;
    }
    if (!m_nearest || dx + dy < m_nearestDistance) {
        m_nearest = cellOf(x, y);
        m_nearestDistance = dx + dy;
    }
    return false;
}

// Contains the innermost loop of the search. Values that stay the same in it are read before it.
void AStarWalk::expand(int x, int y) {
    const int from = cellOf(x, y), cost = m_cost[size_t(from)];
    m_closed[size_t(from)] = true;
    constexpr int DearestStep = Diagonal * DearWall, LongestRest = Straight * 2 * GridSize;
    constexpr size_t Reserve = 1024;  // spare entries, so that `m_byTotal` needn't grow for each cell
    const size_t highest = size_t(cost - m_base + DearestStep + LongestRest);
    if (m_byTotal.size() <= highest) m_byTotal.resize(highest + Reserve);

    const uint8_t* const factors = m_factor + from;
    int32_t* const costs = m_cost.data() + from;
    int32_t* const byTotal = m_byTotal.data();
    const int dx = x - m_request.endX, dy = y - m_request.endY, base = m_base;
#pragma GCC unroll 8
    for (int number = 0; number < StepCount; ++number) {
        const Step& step = steps[number];
        const int factor = factors[step.offset], reached = cost + step.cost * factor;
        if (!factor || reached >= costs[step.offset]) continue;
        costs[step.offset] = reached;
        m_step[size_t(from + step.offset)] = int16_t(number);
        if (m_closed[size_t(from + step.offset)]) continue;  // a closed cell isn't searched again

        const int total = reached - base + Straight * (std::abs(dx + step.x) + std::abs(dy + step.y));
        m_waiting[size_t(++m_latest)] = {byTotal[total], int16_t(x + step.x), int16_t(y + step.y)};
        byTotal[total] = m_latest;
        m_lowest = std::min(m_lowest, total);
        m_highest = std::max(m_highest, total);
    }
}

// Takes the waiting cell with the lowest total. If several have it, takes the one that was added last. False
// if no cell waits.
bool AStarWalk::takeBest(Waiting& best) {
    for (; m_lowest <= m_highest; ++m_lowest) {
        int32_t& latest = m_byTotal[size_t(m_lowest)];
        while (latest) {
            best = m_waiting[size_t(latest)];
            latest = best.next;
            if (!m_closed[size_t(cellOf(best.x, best.y))]) return true;
        }
    }
    return false;
}

const std::vector<GridPoint>& AStarWalk::getPathList() {
    if (!m_built) buildPath();
    m_built = true;
    return m_path;
}

void AStarWalk::buildPath() {
    if (!m_goal) return;
    for (int cell = m_goal; m_step[size_t(cell)] != NoStep; cell -= steps[m_step[size_t(cell)]].offset)
        m_path.push_back({int16_t(cell % RowLength - 1), int16_t(cell / RowLength - 1)});
    std::reverse(m_path.begin(), m_path.end());

    // Cells on walls are left out, since units jump over them.
    bool onWall = false;
    size_t kept = 0;
    for (const GridPoint cell : m_path) {
        if (isWall(cell.x, cell.y)) {
            if (m_firstWall.x < 0) m_firstWall = cell;
            onWall = true;
            continue;
        }
        m_path[kept++] = onWall ? GridPoint{int16_t(-cell.x), int16_t(-cell.y)} : cell;
        onWall = false;
    }
    m_path.resize(kept);
    if (kept < 3) return;

    // Keeps the first cell, the last, and those where the path bends.
    auto stepTo = [&](size_t i) {
        return GridPoint{int16_t(m_path[i].x - m_path[i - 1].x), int16_t(m_path[i].y - m_path[i - 1].y)};
    };
    size_t to = 1;
    for (size_t i = 1; i + 1 < kept; ++i)
        if (stepTo(i) != stepTo(i + 1)) m_path[to++] = m_path[i];
    m_path[to++] = m_path[kept - 1];
    m_path.resize(to);
}
