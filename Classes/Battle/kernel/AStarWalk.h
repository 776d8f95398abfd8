// Finds ways over the battle grid, through walls if need be, and draws the random numbers of battles. One of
// them serves the whole game: a battle seeds it again in every frame, and searches end before the next
// begins.
//
// Neighbours are tried in a fixed order and of equally good cells the latest comes first. Both decide which
// of several ways a unit takes, and with it who wins.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace battle {

inline constexpr int GridSize = 84, GridCells = GridSize * GridSize;
constexpr int cellIndex(int x, int y) { return x + y * GridSize; }

// One byte for each cell: the sum of what stands there.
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
    uint8_t minRange = 0, maxRange = 0;  // any free cell so far from the end will do; 0: only the end itself
    bool nearest = false;                // where no way leads there: as near as possible
};

class AStarWalk {
public:
    static AStarWalk* Instance();
    AStarWalk() = default;
    AStarWalk(const AStarWalk&) = delete;
    AStarWalk& operator=(const AStarWalk&) = delete;

    // --- Random numbers
    void randomize(uint32_t seed) { m_random = seed; }
    // From 0 to n - 1. Also draws for n below 2, and then gives 0.
    int randGet(int n) {
        m_random = m_random * 214013 + 2531011;
        return int(m_random >> 16 & 0x7fff) % (n < 1 ? 1 : n);
    }

    // --- Ways
    void setMapHandler(const battle::Grid* grid) { m_grid = grid; }
    // A way through a wall counts as three cells, or as ten.
    void startSearch(const walkParam& request, bool wallsAreDear);
    // The cells where the way bends, from the first after the start to the last; empty where there is none.
    // The first free cell behind walls is negated. Valid until the next search.
    const std::vector<battle::GridPoint>& getPathList();
    // Of the way that getPathList gave; (-1, -1) where it meets none.
    battle::GridPoint getFirstWall() const { return m_firstWall; }

    bool isBlocked(int x, int y) const;
    bool isWall(int x, int y) const;
    bool isObstacle(int x, int y) const { return isBlocked(x, y) || isWall(x, y); }

private:
    // Here the grid has a rim of blocked cells, so that a search needn't look where it ends.
    static constexpr int Cells = (battle::GridSize + 2) * (battle::GridSize + 2);
    template <class T>
    using PerCell = std::array<T, Cells>;

    // Open cells wait in the stack of their total, which is their cost and what is at least left. Who gets a
    // better one is put there as well; by the time his old place comes up he is closed.
    struct Waiting {
        int32_t next;
        int16_t x, y;
    };

    void readGrid();
    bool reaches(int x, int y);
    void expand(int x, int y);
    bool takeBest(Waiting& best);
    void buildPath();

    uint32_t m_random = 0;

    const battle::Grid* m_grid = nullptr;
    battle::Grid m_read{};  // what the factors were made of
    // How much more a step into a cell costs, where walls are cheap and where they are dear; 0: blocked.
    PerCell<uint8_t> m_factors[2] = {};
    const uint8_t* m_factor = nullptr;

    // From the start, counted from m_base on. Each search begins so far below the last one that every cost
    // left there is too much, which saves emptying them.
    PerCell<int32_t> m_cost{};
    int32_t m_base = INT32_MIN;
    PerCell<int16_t> m_step;  // that led here from the cell before
    PerCell<bool> m_closed;
    // Every cell is put there by each of its neighbours once at most. The first is nobody.
    std::vector<Waiting> m_waiting = std::vector<Waiting>(8 * battle::GridCells + 1);
    int32_t m_latest = 0;
    std::vector<int32_t> m_byTotal;  // the latest of each total
    int m_lowest = INT32_MAX, m_highest = -1;

    walkParam m_request;
    int m_goal = 0;  // where the way ends, once that is known; 0: nowhere
    int m_nearest = 0, m_nearestDistance = 0;
    bool m_built = true;
    std::vector<battle::GridPoint> m_path;
    battle::GridPoint m_firstWall;
};
