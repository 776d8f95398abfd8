// Maps: their cells, the nodes on them, and fingers that pan, pinch, tap and hold.
#include <set>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/map/AreaBase.h"
#include "Classes/Logic/scene/map/DefenseView.h"
#include "Classes/Logic/scene/map/GroundEdge.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/NodeBase.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/support/Assets.h"
#include "tests/support/ScreenTest.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

using Maps::HomeHill;

// A grid with two areas: 12 × 12 cells and, far to the right of them, 6 × 6.
constexpr int SmallArea = 3;
MapGrid grid() {
    MapGrid grid;
    for (auto [id, cells, x] : {std::tuple(MainArea, 12, 1000), {SmallArea, 6, 3000}})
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
    EXPECT_EQ(cells.GetMapPositionByCell(MainArea, 0, 0, CellPoint::TopCorner), (Point{1000, 788}));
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

    // A point between the areas.
    int area = MainArea;
    EXPECT_EQ(cells.GetCellPosition(2000, 500, &area), (Point{-1, -1}));
    EXPECT_EQ(area, -1);
    area = MainArea;
    constexpr bool clamp = true;  // returns the nearest cell, with both numbers negated
    EXPECT_EQ(cells.GetCellPosition(2000, 500, &area, clamp), (Point{-11, 0}));
}

TEST_F(MapGridTest, a_building_needs_free_cells_away_from_the_edge_and_frees_them_when_removed) {
    MapGrid cells = grid();
    const auto square = [](int column, int row, int side) { return CellBlock{column, row, side, side}; };
    auto house = engine::Ptr<INode>::adopt(new INode), other = engine::Ptr<INode>::adopt(new INode);
    EXPECT_TRUE(cells.isFree(MainArea, square(2, 2, 4), house));
    for (CellBlock edge : {square(1, 2, 4), square(2, 1, 4), square(8, 2, 4), square(2, 8, 4)})
        EXPECT_FALSE(cells.isFree(MainArea, edge, house)) << edge.column << "," << edge.row;
    constexpr int unknownArea = 9;
    EXPECT_FALSE(cells.isFree(unknownArea, square(2, 2, 1), house));

    cells.setNode(MainArea, square(2, 2, 4), house);
    EXPECT_EQ(cells.GetNodeByCell(MainArea, 5, 5), house.get());
    EXPECT_FALSE(cells.isFree(MainArea, square(5, 5, 2), other));
    EXPECT_TRUE(cells.isFree(MainArea, square(3, 3, 4), house));
    // One of the house's cells is free already, and another node has taken a second one.
    cells.leave(MainArea, square(3, 2, 1), house);
    cells.setNode(MainArea, square(4, 4, 1), other);
    cells.leave(MainArea, square(2, 2, 4), house);
    for (int i = 0; i < 12 * 12; ++i)
        EXPECT_EQ(cells.GetNodeByCell(MainArea, i % 12, i / 12), i == 4 * 12 + 4 ? other.get() : nullptr)
            << i;

    // A node that reaches beyond the right edge takes no cells at the left of the next row.
    cells.setNode(MainArea, {.column = 11, .row = 6, .width = 3, .height = 1}, house);
    EXPECT_TRUE(cells.IsOccupied(MainArea, 11, 6));
    EXPECT_FALSE(cells.IsOccupied(MainArea, 0, 7) || cells.IsOccupied(MainArea, 12, 6));
}

TEST_F(MapGridTest, random_cells_for_walkers_are_on_the_path_around_a_block) {
    for (int i = 0; i < 200; ++i) {
        const CellBlock block{.column = 10, .row = 20, .width = 8, .height = 8};
        const Point at = MapGrid::randomRoadCell(block, 1);
        const int column = int(at.x) - block.column, row = int(at.y) - block.row;
        EXPECT_TRUE(column >= 0 && column < 8 && row >= 0 && row < 8);
        EXPECT_TRUE(column == 0 || column == 7 || row == 0 || row == 7) << column << "," << row;
    }
    // Without a path, or if it is as wide as the block, the first cell is returned.
    const CellBlock small{.column = 10, .row = 20, .width = 2, .height = 2};
    for (int path : {0, 2}) EXPECT_EQ(MapGrid::randomRoadCell(small, path), (Point{10, 20}));
}

DefenseInfo::Cover houseAt(int column, int row, int margin = 2) {
    return {.column = column, .row = row, .width = 2, .height = 2, .road = 1, .margin = margin};
}

TEST(DefenceInfoTest, a_removed_building_unmarks_all_its_cells) {
    DefenseInfo info;
    info.reset(20, 20);
    const DefenseInfo::Cover house = houseAt(8, 8), beside = houseAt(12, 8), edge = houseAt(0, 17);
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

    // A building at the left edge marks no cells at the right edge.
    info.add(edge);
    for (int row = 0; row < 20; ++row) EXPECT_EQ(info.GetCellValue(19, row), DefenseInfo::Free) << row;
    info.remove(edge);
    info.markDestroyed(house);
    EXPECT_TRUE(info.isMargin(9, 9));

    // No unit can land on a wall, even if the margins of other buildings around it change.
    info.reset(20, 20);
    const DefenseInfo::Cover hedge{.column = 11, .row = 9, .wall = true}, near = houseAt(14, 8, 4);
    info.add(house);
    info.add(hedge);
    for (int i = 0; i < 4; ++i) info.add(near);
    EXPECT_GE(info.GetCellValue(11, 9), DefenseInfo::House);
    for (int i = 0; i < 4; ++i) info.remove(near);
    info.remove(hedge);
    EXPECT_EQ(info.GetCellValue(11, 9), DefenseInfo::Road);
}

TEST(DefenceInfoTest, walls_join_the_walls_beside_them) {
    using enum WallNode::Look;
    constexpr int atEnd = WallNode::AtEnd;
    DefenseInfo info;
    info.reset(20, 20);
    const auto wall = [](int column, int row) {
        return DefenseInfo::Cover{.column = column, .row = row, .width = 2, .height = 2, .wall = true};
    };
    // An L: three down, one to the right of the last.
    for (auto [column, row] : {std::pair{4, 4}, {4, 6}, {4, 8}, {6, 8}}) info.add(wall(column, row));
    const auto statuses = [&](bool hasEnds) {
        return std::array{info.wallStatus(4, 4, hasEnds), info.wallStatus(4, 6, hasEnds),
                          info.wallStatus(4, 8, hasEnds), info.wallStatus(6, 8, hasEnds)};
    };
    EXPECT_EQ(statuses(false), (std::array<int, 4>{Alone, JoinedUp, JoinedUp, JoinedLeft}));
    EXPECT_EQ(statuses(true),
              (std::array<int, 4>{Alone + atEnd, JoinedUp, JoinedUp + atEnd, JoinedLeft + atEnd}));
    info.add(wall(6, 6));
    EXPECT_EQ(info.wallStatus(6, 8, false), JoinedBoth);
    info.remove(wall(6, 6));
    EXPECT_EQ(info.wallStatus(6, 8, false), JoinedLeft);
}

struct MapTest : ScreenTest {
    MapTest() {
        map = MapManager::GetInstance()->GetMap(HomeHill, GroundLoading::ByLoadMap);
        engine::Director::scene()->addChild(map, -1);
        map->SetTouchEvent(engine::bind(map.get(), [this](int area, int x, int y, INode*) {
            taps.push_back({area, map->grid().GetCellPosition(x, y)});
        }));
        map->SetZoomScale(0.5f, 0);
        map->CameraMoveTo(4608, 2560, 0);
    }
    ~MapTest() override { map->remove(); }

    // Touches a point, counted from the bottom left of the window. `thumb`: the second finger.
    static void finger(TouchDispatcher::Phase phase, Point at, int thumb = 0) {
        engine::hostTouch(phase, thumb, at.x, WindowHeight - at.y);
        frames();
    }
    void drag(Point way) {
        constexpr int steps = 10;
        finger(Down, Middle);
        for (int i = 1; i <= steps; ++i) finger(Moved, Middle + way * (float(i) / steps));
        finger(Up, Middle + way);
    }

    using enum TouchDispatcher::Phase;
    static constexpr float WindowHeight = 768;
    static constexpr Point Middle{512, 384};

    engine::Ptr<NormalMap> map;
    struct Tap {
        int area;
        Point cell;
    };
    std::vector<Tap> taps;
};

TEST_F(MapTest, the_map_is_loaded_piece_by_piece) {
    EXPECT_EQ(map->GetMapCount(), 45);
    EXPECT_EQ(map->LoadMap(5), 5);
    EXPECT_EQ(map->LoadMap(7), 12);
    EXPECT_EQ(map->LoadMap(100), 45);
    EXPECT_EQ(map->LoadMap(5), 45);
}

TEST_F(MapTest, panning_stops_at_the_edge_and_pinching_springs_back) {
    for (int i = 0; i < 12; ++i) drag({500, 380});
    seconds(3);
    EXPECT_EQ(map->GetViewRect().origin, (Point{0, 0}));
    for (int i = 0; i < 12; ++i) drag({-500, -380});
    seconds(3);
    EXPECT_NEAR(map->GetViewRect().maxX(), 10368, 1);
    EXPECT_NEAR(map->GetViewRect().maxY(), 5760, 1);
    EXPECT_TRUE(taps.empty());

    finger(Down, {462, 384});
    finger(Down, {562, 384}, 1);
    finger(Moved, {100, 384});
    finger(Moved, {900, 384}, 1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 0.6f);
    finger(Up, {100, 384});
    finger(Up, {900, 384}, 1);
    seconds(1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 0.5f);
    map->SetZoomScale(0.01f, 0);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), WindowHeight / 5760);  // the map still covers the window
}

TEST_F(MapTest, the_wheel_zooms_around_the_pointer) {
    map->SetZoomScale(0.3f, 0);
    const Point pointer{700, 500}, held = map->ScenePointToMapPoint(pointer);
    for (float notches : {1.f, 2.f, -1.f}) {
        const float before = map->GetZoomScale();
        engine::hostWheel(pointer.x, WindowHeight - pointer.y, notches);
        frames();
        EXPECT_EQ(map->GetZoomScale() > before, notches > 0);
        EXPECT_NEAR((map->ScenePointToMapPoint(pointer) - held).length(), 0, 1);
    }
    engine::hostWheel(pointer.x, WindowHeight - pointer.y, 100);
    frames(30);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), 0.5f);
    EXPECT_TRUE(taps.empty());
}

TEST_F(MapTest, a_finger_that_hardly_moves_taps_its_cell) {
    const Point at = map->grid().GetMapPositionByCell(MainArea, 30, 40, CellPoint::Centre);
    map->CameraMoveTo(int(at.x), int(at.y), 0);
    finger(Down, Middle);
    finger(Up, Middle);
    ASSERT_EQ(taps.size(), 1u);
    EXPECT_EQ(taps[0].area, MainArea);
    EXPECT_EQ(taps[0].cell, (Point{30, 40}));

    drag({16, 0});
    EXPECT_EQ(taps.size(), 2u);
    drag({17, 0});
    EXPECT_EQ(taps.size(), 2u);
}

TEST_F(MapTest, a_building_is_tapped_where_it_is_drawn) {
    engine::Ptr<INode> house(NodeManager::GetInstance()->GetNode(Houses::CoinCellar));
    house->Play(0);
    ASSERT_TRUE(map->AddNodeToCell(MainArea, 40, 40, house, nullptr));
    const engine::Size half = house->getContentSize() * (NodeManager::GetInstance()->scaleBase() / 2);
    int area = -1;
    const auto at = [&](float x, float y) {
        return map->GetNodeByNodeSize(house->getPosition() + Point{half.width * x, half.height * y}, nullptr,
                                      &area) == house;
    };
    EXPECT_TRUE(at(0, 0.9f));  // its roof, which hides the grass behind it
    EXPECT_EQ(area, MainArea);
    EXPECT_FALSE(at(0.9f, 0.9f));  // the grass beside the roof
    EXPECT_FALSE(at(-0.9f, -0.9f));
}

TEST_F(MapTest, a_finger_that_rests_while_another_pinches_taps_nothing) {
    finger(Down, {700, 384});
    finger(Down, Middle, 1);
    finger(Moved, {900, 384});
    finger(Up, {900, 384});
    finger(Up, Middle, 1);
    EXPECT_TRUE(taps.empty());
    finger(Down, Middle);
    finger(Up, Middle);
    EXPECT_EQ(taps.size(), 1u);
}

TEST_F(MapTest, quick_taps_of_two_thumbs_all_count) {
    finger(Down, {300, 384});
    finger(Down, {700, 384}, 1);
    finger(Up, {300, 384});
    finger(Down, {310, 384});
    finger(Up, {700, 384}, 1);
    finger(Up, {310, 384});
    EXPECT_EQ(taps.size(), 3u);
}

TEST_F(MapTest, a_held_finger_taps_repeatedly_and_does_not_move_the_map) {
    const Point before = map->GetViewRect().origin;
    finger(Down, Middle);
    seconds(0.4f);
    EXPECT_TRUE(taps.empty());
    seconds(0.7f);
    EXPECT_GT(taps.size(), 3u);
    finger(Moved, {800, 384});
    EXPECT_EQ(map->GetViewRect().origin, before);
    finger(Up, {800, 384});
    seconds(1);
    EXPECT_EQ(map->GetViewRect().origin, before);
    drag({-200, 0});
    EXPECT_GT(map->GetViewRect().origin.x, before.x);

    // The system cancels the touch, for example because of a phone call.
    finger(Down, Middle);
    seconds(1.1f);
    finger(Cancelled, Middle);
    taps.clear();
    seconds(1);
    EXPECT_TRUE(taps.empty());
}

template <class F>
void eachSprite(engine::Node* node, F&& f) {
    for (engine::Node* child : node->children()) {
        if (auto* sprite = dynamic_cast<engine::Sprite*>(child)) f(sprite);
        eachSprite(child, f);
    }
}

TEST_F(MapTest, tiles_cover_every_cell_once) {
    auto document = Tinyxml_loader::LoadTiXmlCodumentOnData(
        R"(<Map><Areas><A Id="0" CellX="8" CellY="8" CellWidth="96" CellHeight="48" PositionX="1000" PositionY="600"/></Areas>
        <Images><I MapWidth="2000" MapHeigth="1200" SceneWidth="1024" MaxZoom="1" MaxScale="1" BlockWidth="192"
        BlockHeight="96" BlockCount="1" FileName="map/MoveBase.png.pvr.ccz"/></Images></Map>)");
    ASSERT_TRUE(map->SetMap({.id = 99, .kind = MapKind::Tiles}, document.get(), GroundLoading::ByLoadMap));
    EXPECT_EQ(map->GetMapCount(), 16);
    EXPECT_EQ(map->LoadMap(3), 3);  // loads only three tiles
    EXPECT_EQ(map->LoadMap(100), 16);
    std::set<std::pair<int, int>> covered;
    eachSprite(map.get(), [&](engine::Sprite* tile) {
        const Point top = map->ScenePointToMapPoint(tile->toWorld({96, 96}));
        const Point cell = map->grid().GetCellPosition(int(top.x), int(top.y) - 24);
        EXPECT_TRUE(int(cell.x) % 2 == 0 && int(cell.y) % 2 == 0) << cell.x << "," << cell.y;
        covered.insert({int(cell.x), int(cell.y)});
    });
    EXPECT_EQ(covered.size(), 16u);
}

TEST_F(MapTest, the_defended_area_glows_and_fades) {
    DefenseInfo info;
    info.reset(HillCells, HillCells);
    // 10 × 10 cells: margins of 2 around 6 × 6.
    info.add({.column = 40, .row = 40, .width = 4, .height = 4, .road = 1, .margin = 2});
    DefenseView* view =
        DefenseViewManager::GetInstance()->GetSelfDefenseView(info, *map->grid().GetAreaInfo(MainArea));
    EXPECT_EQ(view->children().size(), 16u);
    map->AddAreaBase(view);
    view->SetFadeOutCallback(1, engine::bind(map.get(), [this] { map->RemoveAreaBase(); }), 1);
    engine::Weak<engine::Node> shown(view);
    seconds(1.8f);
    EXPECT_TRUE(shown);
    seconds(0.5f);
    EXPECT_FALSE(shown);
}

TEST_F(MapTest, buildings_with_a_road_are_drawn_on_a_plate_of_their_size) {
    auto house = engine::Ptr<INode>::adopt(new INode);
    AreaBase* plates = map->ShowArea(MainArea);
    const auto square = [](int column, int row, int side) { return CellBlock{column, row, side, side}; };
    plates->AddBase(house, Houses::HedgeWall, square(10, 10, 2), 0);   // has no path
    plates->AddBase(house, Houses::GreatLamp, square(10, 10, 14), 1);  // larger than any plate
    EXPECT_TRUE(plates->children().empty());
    for (int time = 0; time < 2; ++time) plates->AddBase(house, Houses::DrillYard, square(10, 20, 10), 1);
    ASSERT_EQ(plates->children().size(), 1u);
    const engine::Rect box = plates->children()[0]->boundingBox();
    EXPECT_EQ((plates->getPosition() + Point{box.midX(), box.maxY()}),
              map->grid().GetMapPositionByCell(MainArea, 10, 20, CellPoint::TopCorner));
    EXPECT_EQ(box.size, (engine::Size{960, 480}));  // ten cells each way
    plates->RemoveBase(house);
    EXPECT_TRUE(plates->children().empty());
    EXPECT_FALSE(map->ShowArea(99));

    auto* moved = engine::autoreleased(new NodeBase);
    moved->SetBaseInfo(*map->grid().GetAreaInfo(MainArea), 6, 4);
    EXPECT_EQ(moved->children().size(), 6u);
    const auto colour = [&] {
        return static_cast<engine::Sprite*>(moved->children()[0])->getTextureRect().minY();
    };
    EXPECT_EQ(colour(), 0);
    moved->SetBaseEnable(false);
    EXPECT_EQ(colour(), 105);
}

TEST_F(MapTest, a_description_without_a_size_or_a_first_area_is_refused) {
    const std::string area =
        R"(<Areas><A Id="0" CellX="8" CellY="8" CellWidth="96" CellHeight="48"/></Areas>)";
    const std::string image = R"(<Images><I MapWidth="2000" MapHeigth="1000" SceneWidth="1024"/></Images>)";
    const MapInfo other{.id = 99, .kind = MapKind::Blocks};
    auto shows = [&](const std::string& inside) {
        auto document = Tinyxml_loader::LoadTiXmlCodumentOnData("<Map>" + inside + "</Map>");
        return map->SetMap(other, document.get());
    };
    EXPECT_FALSE(map->SetMap(other, nullptr));
    EXPECT_FALSE(shows(image));
    EXPECT_FALSE(shows(area));
    EXPECT_FALSE(shows(area + R"(<Images><I MapWidth="2000" MapHeigth="1000"/></Images>)"));
    EXPECT_EQ(map->GetMapId(), HomeHill);
    EXPECT_TRUE(shows(area + image));
    EXPECT_EQ(map->GetMapId(), other.id);
}

}  // namespace
