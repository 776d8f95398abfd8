// Finds paths on the battle grid, through walls if need be, and draws the random numbers of battles. The
// game's battles on bases and in the arena share one instance, and seed it again in every frame.
//
// Neighbours are tried in a fixed order, and of equally good cells the latest comes first. Changing either of
// these rules changes the paths of units, and with them who wins.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace battle {

inline constexpr int GridSize = 84, GridCells = GridSize * GridSize;
constexpr int cellIndex(int x, int y) { return x + y * GridSize; }

// One byte for each cell: the sum of `OnWall` and `OnBuilding` for what stands there.
using Grid = std::array<uint8_t, GridCells>;
inline constexpr uint8_t OnWall = 151, OnBuilding = 201;
constexpr bool isWall(uint8_t cell) { return cell >= OnWall && cell < OnBuilding; }
constexpr bool isBlocked(uint8_t cell) { return cell >= OnBuilding; }

struct GridPoint {
    int16_t x = -1, y = -1;
    friend bool operator==(GridPoint, GridPoint) = default;
};

}  // namespace battle

struct walkParam {
    uint8_t startX = 0, startY = 0;
    uint8_t endX = 0, endY = 0;
    uint8_t minRange = 0, maxRange = 0;  // accepted distances from the end; 0: only the end
    bool nearest = false;                // if no path leads there, it ends as near as possible
};

class AStarWalk {
public:
    static AStarWalk* Instance();
    AStarWalk() = default;
    AStarWalk(const AStarWalk&) = delete;
    AStarWalk& operator=(const AStarWalk&) = delete;

    // --- Random numbers
    void randomize(uint32_t seed) { m_random = seed; }
    // From 0 to n - 1. For n below 2 it gives 0, but still draws.
    int randGet(int n) {
        m_random = m_random * 214013 + 2531011;
        return int(m_random >> 16 & 0x7fff) % (n < 1 ? 1 : n);
    }

    // --- Paths
    void setMapHandler(const battle::Grid* grid) { m_grid = grid; }
    // A step onto a wall costs as much as three steps, or ten with `wallsAreDear`.
    void startSearch(const walkParam& request, bool wallsAreDear);
    // The first cell after the start, the cells where the path bends, and the last; empty if there is no
    // path, or if the start is near enough. The first free cell behind walls is negated. Valid until the next
    // search.
    const std::vector<battle::GridPoint>& getPathList();
    // The first wall on the path of getPathList, which has to be called before; (-1, -1) if there is none.
    battle::GridPoint getFirstWall() const { return m_firstWall; }

    bool isBlocked(int x, int y) const;
    bool isWall(int x, int y) const;
    bool isObstacle(int x, int y) const { return isBlocked(x, y) || isWall(x, y); }

private:
    // Searches use a grid with a border of blocked cells, which saves testing for its edge.
    static constexpr int Cells = (battle::GridSize + 2) * (battle::GridSize + 2);
    template <class T>
    using PerCell = std::array<T, Cells>;

    // Open cells are kept in stacks, one for each total of their cost and the estimated rest. A cell that
    // gets a better total is pushed again; its old entry is skipped, as the cell is closed by then.
    struct Waiting {
        int32_t next;  // index in `m_waiting` of the entry below this one; 0: none
        int16_t x, y;
    };

    void readGrid();             // fills `m_factors`
    bool reaches(int x, int y);  // whether the path can end in this cell; also remembers the nearest cell
    void expand(int x, int y);   // opens the cells around this one
    bool takeBest(Waiting& best);
    void buildPath();  // fills `m_path` and `m_firstWall`

    uint32_t m_random = 0;

    const battle::Grid* m_grid = nullptr;
    battle::Grid m_read{};  // the grid that `m_factors` was made from
    // Cost factors of a step into a cell; 0: blocked. The second list is for `wallsAreDear`.
    PerCell<uint8_t> m_factors[2] = {};
    const uint8_t* m_factor = nullptr;  // the list that the search uses; null before the first search

    // Costs from the start, plus `m_base`. Each search sets `m_base` so much lower that all costs left from
    // the last one are too high, which saves clearing them.
    PerCell<int32_t> m_cost{};
    int32_t m_base = INT32_MIN;
    PerCell<int16_t> m_step;  // index of the step that led to the cell
    PerCell<bool> m_closed;
    // A cell is added at most once by each of its 8 neighbours. Entry 0 is unused, since index 0 ends a
    // stack.
    std::vector<Waiting> m_waiting = std::vector<Waiting>(8 * battle::GridCells + 1);
    int32_t m_latest = 0;                      // the last entry of `m_waiting` that is used
    std::vector<int32_t> m_byTotal;            // the top entry for each total; 0: none
    int m_lowest = INT32_MAX, m_highest = -1;  // the totals that have entries

    walkParam m_request;
    int m_goal = 0;             // the cell where the path ends; 0: none found
    int m_nearest = 0;          // the cell nearest to the end that was reached so far; 0: none
    int m_nearestDistance = 0;  // columns and rows between `m_nearest` and the end
    bool m_built = true;        // whether `buildPath` has run for this search
    std::vector<battle::GridPoint> m_path;
    battle::GridPoint m_firstWall;
};
