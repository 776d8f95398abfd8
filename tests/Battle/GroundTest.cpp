// What a battle computes on its map: random numbers, paths, cells and angles. All devices have to get the
// same results.
#include "tests/Battle/BattleTest.h"

using battle::Grid;
using battle::GridPoint;
using battle::Point;

TEST(BattleGenerator, draws_the_same_random_numbers_as_servers) {
    constexpr int all = 32768;  // how many different numbers the generator has
    AStarWalk random;
    EXPECT_EQ(random.randGet(all), 38);
    EXPECT_EQ(random.randGet(all), 7719);
    EXPECT_EQ(random.randGet(all), 21238);
    random.randomize(0);
    EXPECT_EQ(random.randGet(0), 0);  // this call uses up a random number, too
    EXPECT_EQ(random.randGet(all), 7719);
}

using Path = std::vector<GridPoint>;

struct PathTest : testing::Test {
    PathTest() { walk.setMapHandler(&grid); }
    struct Block {
        int x = 0, y = 0, width = 1, height = 1;  // cells
    };
    // `what`: a value of the grid, such as `battle::OnWall`; 0: nothing.
    void fill(const Block& block, uint8_t what) {
        for (int i = 0; i < block.width; ++i)
            for (int j = 0; j < block.height; ++j)
                grid[size_t(battle::cellIndex(block.x + i, block.y + j))] = what;
    }
    // `request`: how near to the goal the path may end. Its start and end are set here.
    Path path(GridPoint from, GridPoint to, walkParam request = {}) {
        request.startX = uint8_t(from.x), request.startY = uint8_t(from.y);
        request.endX = uint8_t(to.x), request.endY = uint8_t(to.y);
        walk.startSearch(request, wallsAreDear);
        return walk.getPathList();
    }
    bool wallsAreDear = false;
    Grid grid{};
    AStarWalk walk;
};

TEST_F(PathTest, a_path_is_stored_as_its_bends) {
    EXPECT_EQ(path({10, 10}, {15, 10}), (Path{{11, 10}, {15, 10}}));
    EXPECT_EQ(path({10, 10}, {10, 10}), Path{});
    // The path ends when the goal is in range.
    EXPECT_EQ(path({10, 10}, {20, 10}, {.minRange = 2, .maxRange = 4}), (Path{{11, 10}, {16, 10}}));
}

TEST_F(PathTest, walls_are_jumped_over_or_gone_around) {
    constexpr GridPoint noWall{};
    fill({.x = 30, .width = 2, .height = battle::GridSize}, battle::OnWall);
    // The unit jumps to the negated cell, behind the wall.
    EXPECT_EQ(path({28, 40}, {34, 40}), (Path{{29, 40}, {-32, -40}, {33, 40}, {34, 40}}));
    EXPECT_EQ(walk.getFirstWall(), (GridPoint{30, 40}));
    fill({.x = 30, .y = 44, .width = 2}, 0);  // a gap
    wallsAreDear = true;
    EXPECT_EQ(path({28, 40}, {34, 40}).back(), (GridPoint{34, 40}));
    EXPECT_EQ(walk.getFirstWall(), noWall);
}

TEST_F(PathTest, a_blocked_goal_has_no_path_or_one_that_ends_near_it) {
    fill({.x = 40, .y = 40, .width = 5, .height = 5}, battle::OnBuilding);
    EXPECT_TRUE(path({10, 42}, {42, 42}).empty());
    wallsAreDear = true;
    EXPECT_EQ(path({30, 42}, {42, 42}, {.nearest = true}).back(), (GridPoint{39, 42}));
    EXPECT_TRUE(path({30, 42}, {42, 42}).empty());
    wallsAreDear = false;
    // A unit outside of the map finds no path, even after a search that found one.
    EXPECT_FALSE(path({10, 10}, {20, 10}).empty());
    EXPECT_TRUE(path({255, 255}, {20, 10}).empty());
}

// The search for paths in its plainest form, for comparison: one sorted list, in which the latest cell is put
// before equal ones. It is slow, but shows which of several equally short paths the battle has to find.
struct PlainSearch {
    static constexpr int Straight = 10, Diagonal = 14;  // costs of a step

    struct Node {
        int cost = 0;     // cost of the path from the start
        int total = 0;    // `cost`, and the estimated cost of the rest
        int parent = -1;  // the previous cell of the path; -1: this is the start
        enum { Unseen, Open, Closed } status = Unseen;
    };
    std::vector<Node> nodes = std::vector<Node>(battle::GridCells);
    std::vector<int> open;  // cells, the best first

    void put(int cell) {
        auto place = std::find_if(open.begin(), open.end(), [&](int other) {
            return nodes[size_t(other)].total >= nodes[size_t(cell)].total;
        });
        open.insert(place, cell);
        nodes[size_t(cell)].status = Node::Open;
    }
    // Returns the cells from the start to the goal, both included. Steps onto walls cost `wallFactor` times as
    // much.
    std::vector<int> path(const Grid& grid, int start, int goal, int wallFactor) {
        constexpr int around[8][2] = {{1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}};
        for (int at = start; at != goal;) {
            const int x = at % battle::GridSize, y = at / battle::GridSize;
            for (const auto& [dx, dy] : around) {
                const int nx = x + dx, ny = y + dy, to = battle::cellIndex(nx, ny);
                if (nx < 0 || ny < 0 || nx >= battle::GridSize || ny >= battle::GridSize) continue;
                if (battle::isBlocked(grid[size_t(to)])) continue;
                const int step = dx && dy ? Diagonal : Straight;
                const int cost =
                    nodes[size_t(at)].cost + step * (battle::isWall(grid[size_t(to)]) ? wallFactor : 1);
                Node& node = nodes[size_t(to)];
                if (to == at || (node.status != Node::Unseen && cost >= node.cost)) continue;
                const int left =
                    std::abs(nx - goal % battle::GridSize) + std::abs(ny - goal / battle::GridSize);
                node.cost = cost;
                node.total = cost + Straight * left;
                node.parent = at;
                if (node.status == Node::Closed) continue;
                std::erase(open, to);
                put(to);
            }
            nodes[size_t(at)].status = Node::Closed;
            if (open.empty()) return {};
            at = open.front();
            open.erase(open.begin());
        }
        std::vector<int> cells;
        for (int at = goal; at >= 0; at = nodes[size_t(at)].parent) cells.insert(cells.begin(), at);
        return cells;
    }
};

TEST_F(PathTest, of_equally_short_paths_the_search_always_finds_the_same) {
    AStarWalk random;
    int found = 0;
    for (int round = 0; round < 60; ++round) {
        constexpr uint8_t contents[10] = {battle::OnBuilding, battle::OnBuilding, battle::OnBuilding,
                                          battle::OnWall};  // most cells are free
        for (uint8_t& cell : grid) cell = contents[random.randGet(10)];
        const int start = random.randGet(battle::GridCells), goal = random.randGet(battle::GridCells);
        grid[size_t(start)] = grid[size_t(goal)] = 0;
        wallsAreDear = round % 2;
        const int wallFactor = wallsAreDear ? 10 : 3;  // as in `AStarWalk`
        const std::vector<int> plain = PlainSearch().path(grid, start, goal, wallFactor);
        const auto pointOf = [](int cell) {
            return GridPoint{int16_t(cell % battle::GridSize), int16_t(cell / battle::GridSize)};
        };
        const Path bends = path(pointOf(start), pointOf(goal));
        ASSERT_EQ(bends.empty(), plain.size() < 2);
        // Every bend is on the path of `PlainSearch`, in the same order.
        auto at = plain.begin();
        for (GridPoint bend : bends) {
            at = std::find(at, plain.end(), battle::cellIndex(std::abs(bend.x), std::abs(bend.y)));
            ASSERT_NE(at, plain.end()) << "round " << round;
        }
        found += !bends.empty();
    }
    EXPECT_GT(found, 30);
}

TEST_F(BattleTest, cells_are_converted_to_map_positions_and_back) {
    SceneStage& stage = battle.region.stage;
    for (Cell cell : {Cell{1, 1}, Cell{83, 1}, Cell{40, 70}}) {
        EXPECT_EQ(stage.GetCellPosition(stage.GetMapPositionByCell(int(cell.x), int(cell.y))), cell);
        EXPECT_EQ(stage.GetCellPosition(stage.GetRandomPositionByCell(int(cell.x), int(cell.y))), cell);
    }
    const Point there = stage.GetMapPositionByCell(12, 7), jump = stage.GetMapPositionByCell(-12, -7);
    EXPECT_EQ(jump, (Point{-there.x, -there.y}));
    EXPECT_EQ(stage.GetCellPosition(stage.GetMapPositionByCell(0, 5)), battle::Nowhere);  // the outer edge
    EXPECT_EQ(getObjectRange({0, 0}, {3, 4}), 5);
    EXPECT_EQ(getObjectRange({0, 0}, {1, 1}), 1);
}

TEST_F(BattleTest, the_grid_marks_the_cells_of_buildings) {
    const auto at = [this](int x, int y) {
        return battle.region.GetObstacle()[size_t(battle::cellIndex(x, y))];
    };
    constexpr int nothing = 0, size = 3;
    CBaseBuilding& wall = building(HouseKind::HedgeWall, {}, {20, 20}, OneCell);
    building(HouseKind::SpellKitchen, {}, {battle::GridSize - 2, 10}, size);
    building(HouseKind::Mousetrap, {}, {50, 50});  // a trap, which blocks no path
    EXPECT_EQ(at(20, 20), battle::OnWall);
    EXPECT_EQ(battle.region.stage.GetNodeByCell(20, 20), &wall);
    // A building that reaches beyond the right edge continues at the left of the next row.
    EXPECT_EQ(at(0, 11), battle::OnBuilding);
    EXPECT_EQ(at(50, 50), nothing);
    battle.region.RemoveBuilding(wall);
    EXPECT_EQ(at(20, 20), nothing);
    EXPECT_EQ(battle.region.stage.GetNodeByCell(20, 20), nullptr);
}

TEST(BattleMath, sines_and_directions_are_correct_for_all_angles) {
    for (int i = 0; i < 360; i += 7) {
        const double angle = i * battle::Pi / 180;
        EXPECT_NEAR(battle::sine(i), std::sin(angle), 1e-14);
        EXPECT_NEAR(battle::cosine(-i), std::cos(angle), 1e-14);
        EXPECT_NEAR(battle::atan2(std::sin(angle), std::cos(angle)),
                    std::atan2(std::sin(angle), std::cos(angle)), 1e-14);
    }
    // As in `CBaseObject::direction`: 0 is south, 2 west, 4 north, 6 east.
    const Point from{100, 100};
    const std::pair<Point, int> cases[] = {{{200, 100}, 6}, {{200, 200}, 5}, {{100, 200}, 4}, {{0, 200}, 3},
                                           {{0, 100}, 2},   {{0, 0}, 1},     {{100, 0}, 0},   {{200, 0}, 7}};
    for (const auto& [to, direction] : cases) EXPECT_EQ(CBaseSoldier::GetDir(from, to), direction);
}
