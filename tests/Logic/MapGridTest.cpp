// The cells of maps: which nodes cover them, and where troops may land.
#include <array>
#include <tuple>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/map/DefenseInfo.h"
#include "Classes/Logic/scene/map/MapGrid.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "engine/files/Files.h"
#include "tests/support/Assets.h"

using engine::Point;

namespace {

// Returns a grid with two areas: 12 × 12 cells and, far to the right of them, 6 × 6.
constexpr int SmallArea = 3, MainCells = 12;
MapGrid grid() {
    MapGrid grid;
    for (auto [id, cells, x] : {std::tuple(MainArea, MainCells, 1000), {SmallArea, 6, 3000}})
        grid.addArea({.Id = int16_t(id),
                      .CellX = int16_t(cells),
                      .CellY = int16_t(cells),
                      .CellWidth = 96,
                      .CellHeight = 48,
                      .PositionX = int16_t(x),
                      .PositionY = 500});
    return grid;
}

// Nodes load the game's files only once, for all tests of the process. So the folder has to be right for the
// first of them.
struct MapGridTest : testing::Test {
    MapGridTest() { engine::hostFolders(shippedAssets(), testing::TempDir()); }
};

TEST_F(MapGridTest, cells_are_converted_to_map_points_and_back_in_every_area) {
    const MapGrid cells = grid();
    EXPECT_EQ(cells.GetMapPositionByCell(MainArea, 0, 0, CellPoint::TopCorner),
              (Point{1000, 500 + MainCells * 48 / 2}));
    for (int area : {MainArea, SmallArea})
        for (auto [column, row] : {std::pair{0, 0}, {5, 0}, {0, 5}, {5, 5}, {2, 4}}) {
            const Point at = cells.GetMapPositionByCell(area, column, row, CellPoint::Centre);
            int found = -1;
            EXPECT_EQ(cells.GetCellPosition(int(at.x), int(at.y), &found),
                      (Point{float(column), float(row)}));
            EXPECT_EQ(found, area);
            EXPECT_EQ(cells.GetCellPosition_16(int(at.x), int(at.y) - 1),
                      (Point{column * 4 + 2.f, row * 4 + 2.f}));
            const Point inside = cells.GetRandomPositionByCell(area, column, row);
            EXPECT_EQ(cells.GetCellPosition(int(inside.x), int(inside.y) + 1),
                      (Point{float(column), float(row)}));
        }
}

TEST_F(MapGridTest, a_point_between_the_areas_has_no_cell_but_a_nearest_one) {
    const MapGrid cells = grid();
    constexpr int x = 2000, y = 500;
    int area = MainArea;
    EXPECT_EQ(cells.GetCellPosition(x, y, &area), (Point{-1, -1}));
    EXPECT_EQ(area, -1);
    area = MainArea;
    constexpr bool clamp = true;  // returns the nearest cell, with both numbers negated
    EXPECT_EQ(cells.GetCellPosition(x, y, &area, clamp), (Point{-11, 0}));
}

CellBlock square(int column, int row, int side) {
    return {.column = column, .row = row, .width = side, .height = side};
}

TEST_F(MapGridTest, a_building_needs_cells_away_from_the_edge) {
    const MapGrid cells = grid();
    const auto house = engine::Ptr<INode>::adopt(new INode);
    EXPECT_TRUE(cells.isFree(MainArea, square(2, 2, 4), house));
    for (CellBlock edge : {square(1, 2, 4), square(2, 1, 4), square(8, 2, 4), square(2, 8, 4)})
        EXPECT_FALSE(cells.isFree(MainArea, edge, house)) << edge.column << "," << edge.row;
    constexpr int unknownArea = 9;
    EXPECT_FALSE(cells.isFree(unknownArea, square(2, 2, 1), house));
}

TEST_F(MapGridTest, a_building_frees_its_cells_when_it_is_removed) {
    MapGrid cells = grid();
    const auto house = engine::Ptr<INode>::adopt(new INode), other = engine::Ptr<INode>::adopt(new INode);
    cells.setNode(MainArea, square(2, 2, 4), house);
    EXPECT_EQ(cells.GetNodeByCell(MainArea, 5, 5), house.get());
    EXPECT_FALSE(cells.isFree(MainArea, square(5, 5, 2), other));
    EXPECT_TRUE(cells.isFree(MainArea, square(3, 3, 4), house));
    // One of the house's cells is free already, and another node has taken a second one.
    cells.leave(MainArea, square(3, 2, 1), house);
    cells.setNode(MainArea, square(4, 4, 1), other);
    cells.leave(MainArea, square(2, 2, 4), house);
    for (int column = 0; column < MainCells; ++column)
        for (int row = 0; row < MainCells; ++row)
            EXPECT_EQ(cells.GetNodeByCell(MainArea, column, row),
                      column == 4 && row == 4 ? other.get() : nullptr)
                << column << "," << row;
}

TEST_F(MapGridTest, a_node_beyond_the_right_edge_takes_no_cells_at_the_left) {
    MapGrid cells = grid();
    const auto node = engine::Ptr<INode>::adopt(new INode);
    constexpr int last = MainCells - 1;
    cells.setNode(MainArea, {.column = last, .row = 6, .width = 3, .height = 1}, node);
    EXPECT_TRUE(cells.IsOccupied(MainArea, last, 6));
    EXPECT_FALSE(cells.IsOccupied(MainArea, 0, 7) || cells.IsOccupied(MainArea, MainCells, 6));
}

TEST_F(MapGridTest, random_cells_for_walkers_are_on_the_road_around_a_building) {
    constexpr int side = 8, last = side - 1;
    const CellBlock covered = square(10, 20, side);
    for (int i = 0; i < 200; ++i) {
        const Point at = MapGrid::randomRoadCell(covered, 1);
        const int column = int(at.x) - covered.column, row = int(at.y) - covered.row;
        EXPECT_TRUE(column >= 0 && column <= last && row >= 0 && row <= last);
        EXPECT_TRUE(column == 0 || column == last || row == 0 || row == last) << column << "," << row;
    }
    // Without a road, or if there is nothing but road, the first cell is returned.
    for (int road : {0, 2}) EXPECT_EQ(MapGrid::randomRoadCell(square(10, 20, 2), road), (Point{10, 20}));
}

// --- Where troops may land

DefenseInfo::Cover houseAt(int column, int row, int margin = 2) {
    return {.column = column, .row = row, .width = 2, .height = 2, .road = 1, .margin = margin};
}

struct DefenseInfoTest : testing::Test {
    DefenseInfoTest() { info.reset(Cells, Cells); }

    static constexpr int Cells = 20;
    DefenseInfo info;
};

TEST_F(DefenseInfoTest, a_removed_building_unmarks_all_its_cells) {
    const DefenseInfo::Cover house = houseAt(8, 8), beside = houseAt(12, 8);
    info.add(house);
    EXPECT_EQ(info.GetCellValue(6, 6), DefenseInfo::Margin);
    EXPECT_EQ(info.GetCellValue(8, 8), DefenseInfo::Road);
    EXPECT_EQ(info.GetCellValue(9, 10), DefenseInfo::House);
    EXPECT_EQ(info.GetCellValue(11, 11), DefenseInfo::Road);
    EXPECT_EQ(info.GetCellValue(13, 13), DefenseInfo::Margin);
    EXPECT_EQ(info.GetCellValue(14, 9), DefenseInfo::Free);
    info.add(beside);
    EXPECT_EQ(info.GetCellValue(11, 6), 2 * DefenseInfo::Margin);  // the margins of both buildings overlap
    info.remove(beside);
    EXPECT_EQ(info.GetCellValue(11, 6), DefenseInfo::Margin);
}

TEST_F(DefenseInfoTest, a_building_at_the_left_edge_marks_no_cells_at_the_right) {
    info.add(houseAt(0, 17));
    for (int row = 0; row < Cells; ++row)
        EXPECT_EQ(info.GetCellValue(Cells - 1, row), DefenseInfo::Free) << row;
}

TEST_F(DefenseInfoTest, no_troops_can_land_where_a_building_was_destroyed) {
    info.add(houseAt(8, 8));
    info.markDestroyed(houseAt(8, 8));
    EXPECT_TRUE(info.isMargin(9, 9));
}

TEST_F(DefenseInfoTest, a_wall_stays_marked_while_the_margins_around_it_change) {
    const DefenseInfo::Cover hedge{.column = 11, .row = 9, .wall = true}, near = houseAt(14, 8, 4);
    info.add(houseAt(8, 8));
    info.add(hedge);
    for (int i = 0; i < 4; ++i) info.add(near);
    EXPECT_GE(info.GetCellValue(11, 9), DefenseInfo::House);
    for (int i = 0; i < 4; ++i) info.remove(near);
    info.remove(hedge);
    EXPECT_EQ(info.GetCellValue(11, 9), DefenseInfo::Road);
}

TEST_F(DefenseInfoTest, walls_join_the_walls_beside_them) {
    using enum WallNode::Look;
    constexpr int atEnd = WallNode::AtEnd;
    constexpr bool hasEnds = true;  // whether there are pictures for the ends of walls
    const auto wall = [](int column, int row) {
        return DefenseInfo::Cover{.column = column, .row = row, .width = 2, .height = 2, .wall = true};
    };
    // An L: three down, one to the right of the last.
    for (auto [column, row] : {std::pair{4, 4}, {4, 6}, {4, 8}, {6, 8}}) info.add(wall(column, row));
    const auto statuses = [&](bool ends) {
        return std::array{info.wallStatus(4, 4, ends), info.wallStatus(4, 6, ends),
                          info.wallStatus(4, 8, ends), info.wallStatus(6, 8, ends)};
    };
    EXPECT_EQ(statuses(!hasEnds), (std::array<int, 4>{Alone, JoinedUp, JoinedUp, JoinedLeft}));
    EXPECT_EQ(statuses(hasEnds),
              (std::array<int, 4>{Alone + atEnd, JoinedUp, JoinedUp + atEnd, JoinedLeft + atEnd}));
    info.add(wall(6, 6));
    EXPECT_EQ(info.wallStatus(6, 8, !hasEnds), JoinedBoth);
    info.remove(wall(6, 6));
    EXPECT_EQ(info.wallStatus(6, 8, !hasEnds), JoinedLeft);
}

}  // namespace
