// Maps: their cells, who stands on them, and fingers that pan, pinch, tap and hold.
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/INode.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "tests/support/ScreenTest.h"

using engine::Point;

namespace {

constexpr int HomeHill = 7;

MapGrid grid() {
    MapGrid grid;
    grid.addArea({0, 1, 1, 12, 12, 96, 48, 1000, 500});
    grid.addArea({3, 1, 1, 6, 6, 96, 48, 3000, 500});
    return grid;
}

TEST(MapGridTest, cells_and_points_agree_in_every_area) {
    const MapGrid cells = grid();
    EXPECT_EQ(cells.GetMapPositionByCell(0, 0, 0, false), (Point{1000, 788}));  // the top corner
    for (int area : {0, 3})
        for (auto [column, row] : {std::pair{0, 0}, {5, 0}, {0, 5}, {5, 5}, {2, 4}}) {
            const Point at = cells.GetMapPositionByCell(area, column, row, true);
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

    int area = 0;
    EXPECT_EQ(cells.GetCellPosition(2000, 500, &area), (Point{-1, -1}));
    EXPECT_EQ(area, -1);
    area = 0;
    EXPECT_EQ(cells.GetCellPosition(2000, 500, &area, true), (Point{-11, 0}));  // the nearest, marked
}

TEST(MapGridTest, a_building_needs_free_cells_away_from_the_edge_and_leaves_none_behind) {
    MapGrid cells = grid();
    auto house = engine::Ptr<INode>::adopt(new INode), other = engine::Ptr<INode>::adopt(new INode);
    EXPECT_TRUE(cells.isFree(0, {2, 2, 4, 4}, house));
    for (CellBlock edge : {CellBlock{1, 2, 4, 4}, {2, 1, 4, 4}, {8, 2, 4, 4}, {2, 8, 4, 4}})
        EXPECT_FALSE(cells.isFree(0, edge, house)) << edge.column << "," << edge.row;
    EXPECT_FALSE(cells.isFree(9, {2, 2, 1, 1}, house));

    cells.enter(0, {2, 2, 4, 4}, house);
    EXPECT_EQ(cells.GetNodeByCell(0, 5, 5), house.get());
    EXPECT_FALSE(cells.isFree(0, {5, 5, 2, 2}, other));
    EXPECT_TRUE(cells.isFree(0, {3, 3, 4, 4}, house));
    // A hole in the middle, and a neighbour who has taken a cell over.
    cells.leave(0, {3, 2, 1, 1}, house);
    cells.enter(0, {4, 4, 1, 1}, other);
    cells.leave(0, {2, 2, 4, 4}, house);
    for (int i = 0; i < 12 * 12; ++i)
        EXPECT_EQ(cells.GetNodeByCell(0, i % 12, i / 12), i == 4 * 12 + 4 ? other.get() : nullptr) << i;

    // Over the right edge: nothing appears at the left of the next row.
    cells.enter(0, {11, 6, 3, 1}, house);
    EXPECT_TRUE(cells.IsOccupied(0, 11, 6));
    EXPECT_FALSE(cells.IsOccupied(0, 0, 7) || cells.IsOccupied(0, 12, 6));
}

TEST(MapGridTest, strollers_keep_to_the_road) {
    for (int i = 0; i < 200; ++i) {
        const Point at = MapGrid::randomRoadCell({10, 20, 8, 8}, 1);
        const int column = int(at.x) - 10, row = int(at.y) - 20;
        EXPECT_TRUE(column >= 0 && column < 8 && row >= 0 && row < 8);
        EXPECT_TRUE(column == 0 || column == 7 || row == 0 || row == 7) << column << "," << row;
    }
    EXPECT_EQ(MapGrid::randomRoadCell({10, 20, 2, 2}, 0), (Point{10, 20}));
    EXPECT_EQ(MapGrid::randomRoadCell({10, 20, 2, 2}, 2), (Point{10, 20}));
}

struct MapTest : ScreenTest {
    MapTest() {
        map = MapManager::GetInstance()->GetMap(HomeHill, false);
        engine::Director::scene()->addChild(map, -1);
        map->SetTouchEvent(engine::bind(map.get(), [this](int area, int x, int y, INode*) {
            taps.push_back({area, map->grid().GetCellPosition(x, y)});
        }));
        map->SetZoomScale(0.5f, 0);
        map->CameraMoveTo(4608, 2560, 0);
    }
    ~MapTest() override { map->remove(); }

    static void finger(int phase, float x, float y, int id = 0) {
        engine::hostTouch(phase, id, x, 768 - y);
        frames();
    }
    void drag(float dx, float dy) {
        finger(0, 512, 384);
        for (int i = 1; i <= 10; ++i) finger(1, 512 + dx * i / 10, 384 + dy * i / 10);
        finger(2, 512 + dx, 384 + dy);
    }

    engine::Ptr<NormalMap> map;
    struct Tap {
        int area;
        Point cell;
    };
    std::vector<Tap> taps;
};

TEST_F(MapTest, the_ground_comes_piece_by_piece) {
    EXPECT_EQ(map->GetMapCount(), 45);
    EXPECT_EQ(map->LoadMap(5), 5);
    EXPECT_EQ(map->LoadMap(7), 12);
    EXPECT_EQ(map->LoadMap(100), 45);
    EXPECT_EQ(map->LoadMap(5), 45);
}

TEST_F(MapTest, panning_stops_at_the_edge_and_pinching_springs_back) {
    for (int i = 0; i < 12; ++i) drag(500, 380);
    seconds(3);
    EXPECT_EQ(map->GetViewRect().origin, (Point{0, 0}));
    for (int i = 0; i < 12; ++i) drag(-500, -380);
    seconds(3);
    EXPECT_NEAR(map->GetViewRect().maxX(), 9216, 1);
    EXPECT_NEAR(map->GetViewRect().maxY(), 5120, 1);
    EXPECT_TRUE(taps.empty());

    finger(0, 462, 384);
    finger(0, 562, 384, 1);
    finger(1, 100, 384);
    finger(1, 900, 384, 1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 0.9f);
    finger(2, 100, 384);
    finger(2, 900, 384, 1);
    seconds(1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 0.75f);
    map->SetZoomScale(0.01f, 0);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 768 / 5120.f);  // the map still covers the window
}

TEST_F(MapTest, a_finger_that_hardly_moves_taps_its_cell) {
    const Point at = map->grid().GetMapPositionByCell(0, 30, 40, true);
    map->CameraMoveTo(int(at.x), int(at.y), 0);
    finger(0, 512, 384);
    finger(2, 512, 384);
    ASSERT_EQ(taps.size(), 1u);
    EXPECT_EQ(taps[0].area, 0);
    EXPECT_EQ(taps[0].cell, (Point{30, 40}));

    drag(16, 0);
    EXPECT_EQ(taps.size(), 2u);
    drag(17, 0);
    EXPECT_EQ(taps.size(), 2u);
}

TEST_F(MapTest, a_finger_that_stays_taps_again_and_again_and_holds_the_map) {
    const Point before = map->GetViewRect().origin;
    finger(0, 512, 384);
    seconds(0.4f);
    EXPECT_TRUE(taps.empty());
    seconds(0.7f);
    EXPECT_GT(taps.size(), 3u);
    finger(1, 800, 384);
    EXPECT_EQ(map->GetViewRect().origin, before);
    finger(2, 800, 384);
    seconds(1);
    EXPECT_EQ(map->GetViewRect().origin, before);
    drag(-200, 0);
    EXPECT_GT(map->GetViewRect().origin.x, before.x);
}

TEST_F(MapTest, a_description_without_a_size_or_a_first_area_is_refused) {
    const std::string area =
        R"(<Areas><A Id="0" CellX="8" CellY="8" CellWidth="96" CellHeight="48"/></Areas>)";
    const std::string image = R"(<Images><I MapWidth="2000" MapHeigth="1000" SceneWidth="1024"/></Images>)";
    auto shows = [&](const std::string& inside) {
        auto document = Tinyxml_loader::LoadTiXmlCodumentOnData("<Map>" + inside + "</Map>");
        return map->SetMap({99, MapKind::Blocks, "", ""}, document.get(), true);
    };
    EXPECT_FALSE(map->SetMap({99, MapKind::Blocks, "", ""}, nullptr, true));
    EXPECT_FALSE(shows(image));
    EXPECT_FALSE(shows(area));
    EXPECT_FALSE(shows(area + R"(<Images><I MapWidth="2000" MapHeigth="1000"/></Images>)"));
    EXPECT_EQ(map->GetMapId(), HomeHill);
    EXPECT_TRUE(shows(area + image));
    EXPECT_EQ(map->GetMapId(), 99);
}

}  // namespace
