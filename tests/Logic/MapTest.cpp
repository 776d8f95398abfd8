// Maps: their ground, what is drawn on it, and fingers that pan, pinch, tap and hold.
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
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/support/ScreenTest.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

using Maps::HomeHill;

struct MapTest : ScreenTest {
    MapTest() {
        map = MapManager::GetInstance()->GetMap(HomeHill, GroundLoading::ByLoadMap);
        constexpr int behindScreens = -1;
        engine::Director::scene()->addChild(map, behindScreens);
        map->SetTouchEvent(engine::bind(map.get(), [this](int area, int x, int y, INode*) {
            taps.push_back({area, map->grid().GetCellPosition(x, y)});
        }));
        map->SetZoomScale(UsualZoom, AtOnce);
        map->CameraMoveTo(4608, 2560, AtOnce);  // far from all edges
    }
    ~MapTest() override { map->remove(); }

    // Touches a point, counted from the bottom left of the window. `number` is `First` or `Second`.
    static constexpr int First = 0, Second = 1;
    static void finger(TouchDispatcher::Phase phase, Point at, int number = First) {
        engine::hostTouch(phase, number, at.x, WindowHeight - at.y);
        frames();
    }
    // Moves a finger from the middle of the window, and lifts it there.
    static void drag(Point way) {
        constexpr int steps = 10;
        finger(Down, Middle);
        for (int i = 1; i <= steps; ++i) finger(Moved, Middle + way * (float(i) / steps));
        finger(Up, Middle + way);
    }

    using enum TouchDispatcher::Phase;
    static constexpr float WindowHeight = 768;
    static constexpr Point Middle{512, 384};
    static constexpr float AtOnce = 0;
    static constexpr float UsualZoom = 0.5f;  // also the nearest zoom

    engine::Ptr<NormalMap> map;
    struct Tap {
        int area;
        Point cell;
    };
    std::vector<Tap> taps;  // the taps that the map has reported
};

TEST_F(MapTest, the_map_is_loaded_piece_by_piece) {
    constexpr int all = 9 * 5;  // how many pictures the map has
    EXPECT_EQ(map->GetMapCount(), all);
    EXPECT_EQ(map->LoadMap(5), 5);
    EXPECT_EQ(map->LoadMap(7), 5 + 7);
    EXPECT_EQ(map->LoadMap(100), all);
    EXPECT_EQ(map->LoadMap(5), all);
}

TEST_F(MapTest, panning_stops_at_the_edge) {
    for (int i = 0; i < 12; ++i) drag({500, 380});
    seconds(3);
    EXPECT_EQ(map->GetViewRect().origin, (Point{0, 0}));
    for (int i = 0; i < 12; ++i) drag({-500, -380});
    seconds(3);
    EXPECT_NEAR(map->GetViewRect().maxX(), map->GetMapWidth(), 1);
    EXPECT_NEAR(map->GetViewRect().maxY(), map->GetMapHeight(), 1);
    EXPECT_TRUE(taps.empty());
}

TEST_F(MapTest, pinching_springs_back_to_the_nearest_zoom) {
    finger(Down, {462, 384});
    finger(Down, {562, 384}, Second);
    finger(Moved, {100, 384});
    finger(Moved, {900, 384}, Second);
    constexpr float whilePinched = 0.6f;
    EXPECT_FLOAT_EQ(map->GetZoomScale(), whilePinched);
    finger(Up, {100, 384});
    finger(Up, {900, 384}, Second);
    seconds(1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), UsualZoom);
}

TEST_F(MapTest, the_map_always_covers_the_window) {
    map->SetZoomScale(0.01f, AtOnce);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), WindowHeight / float(map->GetMapHeight()));
}

TEST_F(MapTest, the_wheel_zooms_around_the_pointer) {
    map->SetZoomScale(0.3f, AtOnce);
    const Point pointer{700, 500}, held = map->ScenePointToMapPoint(pointer);
    for (float notches : {1.f, 2.f, -1.f}) {
        const float before = map->GetZoomScale();
        engine::hostWheel(pointer.x, WindowHeight - pointer.y, notches);
        frames();
        EXPECT_EQ(map->GetZoomScale() > before, notches > 0);
        EXPECT_NEAR((map->ScenePointToMapPoint(pointer) - held).length(), 0, 1);
    }
    engine::hostWheel(pointer.x, WindowHeight - pointer.y, 100);
    seconds(1);
    EXPECT_FLOAT_EQ(map->GetZoomScale(), UsualZoom);  // the map can't be shown any nearer
    EXPECT_TRUE(taps.empty());
}

TEST_F(MapTest, a_finger_that_hardly_moves_taps_its_cell) {
    const Point at = map->grid().GetMapPositionByCell(MainArea, 30, 40, CellPoint::Centre);
    map->CameraMoveTo(int(at.x), int(at.y), AtOnce);
    finger(Down, Middle);
    finger(Up, Middle);
    ASSERT_EQ(taps.size(), 1u);
    EXPECT_EQ(taps[0].area, MainArea);
    EXPECT_EQ(taps[0].cell, (Point{30, 40}));

    constexpr float stillATap = 16;
    drag({stillATap, 0});
    EXPECT_EQ(taps.size(), 2u);
    drag({stillATap + 1, 0});
    EXPECT_EQ(taps.size(), 2u);
}

TEST_F(MapTest, a_building_is_tapped_where_it_is_drawn) {
    engine::Ptr<INode> house(NodeManager::GetInstance()->GetNode(Houses::CoinCellar));
    house->Play(0);
    ASSERT_TRUE(map->AddNodeToCell(MainArea, 40, 40, house, nullptr));
    const engine::Size half = house->getContentSize() * (NodeManager::GetInstance()->scaleBase() / 2);
    int area = -1;
    // Whether a tap hits the house, at a part of the way from its middle to its edges.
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
    finger(Down, Middle, Second);
    finger(Moved, {900, 384});
    finger(Up, {900, 384});
    finger(Up, Middle, Second);
    EXPECT_TRUE(taps.empty());
    finger(Down, Middle);
    finger(Up, Middle);
    EXPECT_EQ(taps.size(), 1u);
}

TEST_F(MapTest, quick_taps_of_two_thumbs_all_count) {
    finger(Down, {300, 384});
    finger(Down, {700, 384}, Second);
    finger(Up, {300, 384});
    finger(Down, {310, 384});
    finger(Up, {700, 384}, Second);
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
}

TEST_F(MapTest, a_finger_whose_touch_is_cancelled_taps_no_more) {
    finger(Down, Middle);
    seconds(1.1f);
    EXPECT_FALSE(taps.empty());
    finger(Cancelled, Middle);  // the system cancels the touch, for example because of a phone call
    taps.clear();
    seconds(1);
    EXPECT_TRUE(taps.empty());
}

// Calls `f` for each sprite inside a node, at any depth.
template <class F>
void eachSprite(engine::Node* node, F&& f) {
    for (engine::Node* child : node->children()) {
        if (auto* sprite = dynamic_cast<engine::Sprite*>(child)) f(sprite);
        eachSprite(child, f);
    }
}

TEST_F(MapTest, tiles_cover_every_cell_once) {
    auto document = Tinyxml_loader::LoadTiXmlCodumentOnData(
        R"(<Map>
            <Areas><A Id="0" CellX="8" CellY="8" CellWidth="96" CellHeight="48" PositionX="1000"
                PositionY="600"/></Areas>
            <Images><I MapWidth="2000" MapHeigth="1200" SceneWidth="1024" MaxZoom="1" MaxScale="1"
                BlockWidth="192" BlockHeight="96" BlockCount="1" FileName="map/MoveBase.png.pvr.ccz"/></Images>
        </Map>)");
    ASSERT_TRUE(map->SetMap({.id = 99, .kind = MapKind::Tiles}, document.get(), GroundLoading::ByLoadMap));
    constexpr int tiles = 4 * 4;  // each tile is for 2 × 2 cells
    EXPECT_EQ(map->GetMapCount(), tiles);
    EXPECT_EQ(map->LoadMap(3), 3);
    EXPECT_EQ(map->LoadMap(100), tiles);
    std::set<std::pair<int, int>> covered;
    eachSprite(map.get(), [&](engine::Sprite* tile) {
        constexpr Point topCorner{192 / 2, 96};
        constexpr int toMiddle = 48 / 2;  // from this corner to the middle of the cell below it
        const Point top = map->ScenePointToMapPoint(tile->toWorld(topCorner));
        const Point cell = map->grid().GetCellPosition(int(top.x), int(top.y) - toMiddle);
        EXPECT_TRUE(int(cell.x) % 2 == 0 && int(cell.y) % 2 == 0) << cell.x << "," << cell.y;
        covered.insert({int(cell.x), int(cell.y)});
    });
    EXPECT_EQ(covered.size(), size_t(tiles));
}

TEST_F(MapTest, the_defended_area_glows_and_fades) {
    DefenseInfo info;
    info.reset(HillCells, HillCells);
    // The building covers 6 × 6 cells with its road, and 10 × 10 with its margin. A tile covers 2 × 2 of the
    // margin.
    info.add({.column = 40, .row = 40, .width = 4, .height = 4, .road = 1, .margin = 2});
    DefenseView* view =
        DefenseViewManager::GetInstance()->GetSelfDefenseView(info, *map->grid().GetAreaInfo(MainArea));
    EXPECT_EQ(view->children().size(), 16u);
    map->AddAreaBase(view);
    constexpr float fadeSeconds = 1, startAlpha = 1;  // the view fades in, and then out
    view->SetFadeOutCallback(fadeSeconds, engine::bind(map.get(), [this] { map->RemoveAreaBase(); }),
                             startAlpha);
    const engine::Weak<engine::Node> shown(view);
    seconds(1.8f);
    EXPECT_TRUE(shown);
    seconds(0.5f);
    EXPECT_FALSE(shown);
}

TEST_F(MapTest, buildings_with_a_road_are_drawn_on_a_plate_of_their_size) {
    const auto house = engine::Ptr<INode>::adopt(new INode);
    AreaBase* plates = map->ShowArea(MainArea);
    const auto square = [](int column, int row, int side) {
        return CellBlock{.column = column, .row = row, .width = side, .height = side};
    };
    constexpr int road = 1, noRoad = 0;
    plates->AddBase(house, Houses::HedgeWall, square(10, 10, 2), noRoad);
    plates->AddBase(house, Houses::GreatLamp, square(10, 10, 14), road);  // larger than any plate
    EXPECT_TRUE(plates->children().empty());
    for (int time = 0; time < 2; ++time) plates->AddBase(house, Houses::DrillYard, square(10, 20, 10), road);
    ASSERT_EQ(plates->children().size(), 1u);
    const engine::Rect box = plates->children()[0]->boundingBox();
    EXPECT_EQ((plates->getPosition() + Point{box.midX(), box.maxY()}),
              map->grid().GetMapPositionByCell(MainArea, 10, 20, CellPoint::TopCorner));
    EXPECT_EQ(box.size, (engine::Size{960, 480}));  // ten cells each way
    plates->RemoveBase(house);
    EXPECT_TRUE(plates->children().empty());
    constexpr int unknownArea = 99;
    EXPECT_FALSE(map->ShowArea(unknownArea));
}

TEST_F(MapTest, the_tiles_under_a_moved_building_turn_red_where_it_does_not_fit) {
    auto* tiles = engine::autoreleased(new NodeBase);
    constexpr int width = 6, height = 4;  // in cells; a tile covers 2 × 2
    tiles->SetBaseInfo(*map->grid().GetAreaInfo(MainArea), width, height);
    EXPECT_EQ(tiles->children().size(), 3u * 2);
    const auto top = [&] {  // upper edge of the part of the picture that a tile shows
        return static_cast<const engine::Sprite*>(tiles->children()[0])->getTextureRect().minY();
    };
    constexpr int green = 0, red = 105;
    EXPECT_EQ(top(), green);
    tiles->SetBaseEnable(false);
    EXPECT_EQ(top(), red);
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
