// The player builds in his town and rearranges it: touches on buildings and walls, and the requests that the
// server gets.
#include <limits>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/GroundEdge.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/scene/Touch.h"
#include "server/Town.h"
#include "tests/support/GameTest.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

using namespace Houses;

struct Cell {
    int column, row;
    bool operator==(const Cell&) const = default;
};
std::ostream& operator<<(std::ostream& out, Cell cell) { return out << cell.column << ',' << cell.row; }

struct TownMovesTest : GameTest {
    TownMovesTest() {
        enterMainCity();
        frame(2);
    }
    ~TownMovesTest() override { home->NodeMoveEnd(); }

    enum Finger { FirstFinger = 1, SecondFinger = 2 };
    void finger(TouchDispatcher::Phase phase, Cell cell) {
        TouchDispatcher::dispatch(phase, FirstFinger, home->map()->GetScenePoint(cell.column, cell.row));
        frame();
    }
    void tap(Cell cell) {
        finger(TouchDispatcher::Down, cell);
        finger(TouchDispatcher::Up, cell);
    }
    void drag(Cell from, Cell to) {
        finger(TouchDispatcher::Down, from);
        finger(TouchDispatcher::Moved, {(from.column + to.column) / 2, (from.row + to.row) / 2});
        finger(TouchDispatcher::Moved, to);
        finger(TouchDispatcher::Up, to);
    }
    // Returns a button over the building that is being placed: `BuildIt` or `DontBuild`.
    D_Image* button(const char* name) {
        auto* form = static_cast<D_Canvas*>(home->GetTestAddNode()->children().back());
        return form->Find<D_Image>(name);
    }
    void press(D_Control* control) {
        const engine::Size size = control->getContentSize();
        const Point at = control->toWorld({size.width / 2, size.height / 2});
        for (auto phase : {TouchDispatcher::Down, TouchDispatcher::Up}) {
            TouchDispatcher::dispatch(phase, FirstFinger, at);
            frame();
        }
    }
    void lookAt(Cell cell) {  // so that the cell isn't below the buttons
        const Point middle =
            home->map()->grid().GetMapPositionByCell(MainArea, cell.column, cell.row, CellPoint::Centre);
        home->map()->CameraMoveTo(int(middle.x), int(middle.y), 0);
        frame(2);
    }
    Building* build(uint16_t kind, int id, Cell cell) {
        auto* building =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
        building->SetID(id);
        building->SetLvl(1);
        building->SetPos(uint16_t(cell.column), uint16_t(cell.row));
        EXPECT_TRUE(player->_addBuilding(building, true));
        EXPECT_TRUE(building->GetNode()) << "nothing may stand there yet";
        return building;
    }
    // Builds a row of three walls, and selects it as a whole.
    std::vector<Building*> takeRow() {
        std::vector<Building*> walls;
        for (int i = 0; i < 3; ++i)
            walls.push_back(build(HedgeWall, FirstWall + i, {Row.column + i * WallNode::Pitch, Row.row}));
        const Cell middle = cellOf(walls[1]);
        lookAt(middle);
        tap(middle);
        home->SelectAllWall();
        return walls;
    }
    static Cell cellOf(const Building* building) { return {building->GetX(), building->GetY()}; }
    static Cell standsAt(const Building* building) {
        return {building->GetNode()->column, building->GetNode()->row};
    }

    // The moves that the server was sent: building and cell.
    std::vector<std::pair<int, Cell>> moves() {
        constexpr int untilTheyArrive = 5;                           // frames
        constexpr size_t buildingAt = 8, columnAt = 12, rowAt = 14;  // bytes of the request
        frame(untilTheyArrive);
        std::vector<std::pair<int, Cell>> all;
        for (const auto& request : server.requests) {
            if (request.id != Requests::MoveHouse) continue;
            const auto number = [&](size_t at) {
                uint16_t value;
                std::memcpy(&value, request.bytes.data() + at, sizeof value);
                return int(value);
            };
            all.emplace_back(number(buildingAt), Cell{number(columnAt), number(rowAt)});
        }
        return all;
    }

    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    static constexpr Cell Meadow{69, 65}, Grass{67, 73}, FarGrass{61, 73};  // without buildings
    static constexpr Cell Row{66, 66};                                      // where `takeRow` begins
    static constexpr int FirstWall = 900, NewTower = 910;                   // ids of buildings
    static constexpr const char *BuildIt = "btn_ok", *DontBuild = "btn_cancel";
    static constexpr int IsNoDoubleTap = 20;  // frames after which another tap isn't the second half of one
};

TEST_F(TownMovesTest, a_building_can_be_dragged_only_to_free_cells) {
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    tap(before);
    EXPECT_EQ(home->selected(), tower->GetNode());
    EXPECT_EQ(player->GetPickedObject(), tower);
    drag(before, Meadow);
    EXPECT_EQ(cellOf(tower), Meadow);
    EXPECT_EQ(standsAt(tower), Meadow);
    EXPECT_EQ(moves(), (std::vector<std::pair<int, Cell>>{{tower->GetID(), Meadow}}));
    EXPECT_FALSE(home->map()->grid().IsOccupied(MainArea, before.column, before.row));
    EXPECT_LT(home->GetCellValue(before.column, before.row), DefenseInfo::Road);
    EXPECT_GE(home->GetCellValue(Meadow.column, Meadow.row), DefenseInfo::House);

    // On the Great Lamp the tower can't be put down: it is shown there with a red line around it, but the
    // player has to move it on.
    const auto lineColor = [&] {
        for (engine::Node* child : tower->GetNode()->children())
            if (auto* line = dynamic_cast<ChosenLine*>(child))
                return static_cast<engine::Sprite*>(line->children()[0])->getColor();
        return engine::Color3{0, 0, 0};
    };
    const engine::Color3 golden = lineColor();
    const Cell lamp = cellOf(player->GetBuildingByBaseId(GreatLamp));
    drag(Meadow, lamp);
    EXPECT_LT(lineColor().g, golden.g / 2);
    EXPECT_EQ(standsAt(tower), lamp);
    EXPECT_EQ(cellOf(tower), Meadow);
    EXPECT_EQ(home->map()->selected(), tower->GetNode());
    tap(Grass);
    EXPECT_EQ(standsAt(tower), Meadow);
    EXPECT_FALSE(home->selected());
    EXPECT_GE(home->GetCellValue(Meadow.column, Meadow.row), DefenseInfo::House);
    EXPECT_EQ(moves().size(), 1u);
    tap(Meadow);
    EXPECT_EQ(lineColor(), golden);
    tap(Grass);

    // Beside a building a finger moves the map.
    const Point view = home->map()->GetViewRect().origin;
    drag(Grass, FarGrass);
    EXPECT_NE(home->map()->GetViewRect().origin, view);
    EXPECT_EQ(standsAt(tower), Meadow);
}

TEST_F(TownMovesTest, a_thumb_that_rolls_while_it_taps_moves_no_building) {
    constexpr float small = 0.2f;  // a cell is as small as the movement of a thumb that rolls
    home->map()->SetZoomScale(small, 0);
    frame(2);
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    const Point at = home->map()->GetScenePoint(before.column, before.row);
    for (Point roll : {Point{}, {14, 0}, {-14, 0}, {0, 14}, {0, -14}}) {
        TouchDispatcher::dispatch(TouchDispatcher::Down, FirstFinger, at);
        TouchDispatcher::dispatch(TouchDispatcher::Moved, FirstFinger, at + roll);
        TouchDispatcher::dispatch(TouchDispatcher::Up, FirstFinger, at + roll);
        frame(IsNoDoubleTap);
        EXPECT_EQ(home->selected(), tower->GetNode());
        EXPECT_EQ(standsAt(tower), before) << roll.x << ", " << roll.y;
    }
    EXPECT_TRUE(moves().empty());
}

TEST_F(TownMovesTest, other_fingers_and_phone_calls_leave_buildings_in_place) {
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    tap(before);
    finger(TouchDispatcher::Down, before);
    finger(TouchDispatcher::Moved, Meadow);
    const Point second = home->map()->GetScenePoint(30, 50);  // any other point would do
    for (auto phase : {TouchDispatcher::Down, TouchDispatcher::Moved, TouchDispatcher::Up}) {
        TouchDispatcher::dispatch(phase, SecondFinger, second);
        frame();
    }
    EXPECT_EQ(standsAt(tower), Meadow);
    finger(TouchDispatcher::Cancelled, Meadow);
    EXPECT_EQ(standsAt(tower), before);
    EXPECT_GE(home->GetCellValue(before.column, before.row), DefenseInfo::House);
    EXPECT_TRUE(moves().empty());

    // The map can be moved again.
    const Point view = home->map()->GetViewRect().origin;
    drag(Grass, FarGrass);
    EXPECT_NE(home->map()->GetViewRect().origin, view);
}

TEST_F(TownMovesTest, a_building_in_the_air_is_in_its_old_place_after_a_new_login) {
    const Building* tower = player->GetBuildingByBaseId(BoltTower);
    const int id = tower->GetID();
    const Cell before = cellOf(tower), lamp = cellOf(player->GetBuildingByBaseId(GreatLamp));
    tap(before);
    drag(before, lamp);  // it can't be put down there
    EXPECT_EQ(standsAt(tower), lamp);
    server.mayResume = false;
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    pressOk();
    ASSERT_TRUE(until([&] {
        tower = player->GetBuilding(id);
        return game->GetState() == StateMainCity && tower;
    }));
    ASSERT_TRUE(tower->GetNode());
    EXPECT_EQ(standsAt(tower), before);
}

TEST_F(TownMovesTest, the_server_learns_of_a_move_after_the_connection_was_lost_for_a_moment) {
    const Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    tap(before);
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    drag(before, Meadow);
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    EXPECT_EQ(moves(), (std::vector<std::pair<int, Cell>>{{tower->GetID(), Meadow}}));
}

TEST_F(TownMovesTest, two_thumbs_can_tap_buildings_by_turns_and_pinch_without_a_tap) {
    Building *tower = player->GetBuildingByBaseId(BoltTower), *lamp = player->GetBuildingByBaseId(GreatLamp);
    const Point left = home->map()->GetScenePoint(tower->GetX(), tower->GetY()),
                right = home->map()->GetScenePoint(lamp->GetX(), lamp->GetY());
    const auto thumb = [this](TouchDispatcher::Phase phase, int id, Point at) {
        TouchDispatcher::dispatch(phase, id, at);
        frame();
    };
    thumb(TouchDispatcher::Down, FirstFinger, left);
    thumb(TouchDispatcher::Down, SecondFinger, right);
    thumb(TouchDispatcher::Up, FirstFinger, left);
    EXPECT_EQ(player->GetPickedObject(), tower);
    thumb(TouchDispatcher::Up, SecondFinger, right);
    EXPECT_EQ(player->GetPickedObject(), lamp);

    tap(Grass);
    thumb(TouchDispatcher::Down, FirstFinger, left);
    thumb(TouchDispatcher::Down, SecondFinger, right);
    const Point apart = right + Point{60, 0};
    thumb(TouchDispatcher::Moved, SecondFinger, apart);
    thumb(TouchDispatcher::Up, SecondFinger, apart);
    thumb(TouchDispatcher::Up, FirstFinger, left);
    EXPECT_EQ(player->GetPickedObject(), nullptr);
}

TEST_F(TownMovesTest, the_walls_of_a_row_are_moved_in_an_order_without_collisions) {
    const std::vector<Building*> walls = takeRow();
    EXPECT_EQ(home->GetWallArray(), walls);
    frame(IsNoDoubleTap);
    drag({68, 66}, {70, 66});
    EXPECT_EQ(moves(), (std::vector<std::pair<int, Cell>>{
                           {FirstWall + 2, {72, 66}}, {FirstWall + 1, {70, 66}}, {FirstWall, {68, 66}}}));
    for (int i = 0; i < 3; ++i) EXPECT_EQ(standsAt(walls[size_t(i)]), (Cell{68 + 2 * i, 66}));
    EXPECT_EQ(home->selected(), walls[1]->GetNode());
    EXPECT_EQ(walls[2]->GetNode()->GetStatus(), WallNode::JoinedLeft);

    // The row turns around the chosen wall, and turns back if it doesn't fit.
    home->SelectAllWall();
    EXPECT_TRUE(home->RotateSelected());
    tap(Grass);
    const auto places = [&] {
        return std::vector<Cell>{standsAt(walls[0]), standsAt(walls[1]), standsAt(walls[2])};
    };
    const std::vector<Cell> upright{{70, 68}, {70, 66}, {70, 64}};
    EXPECT_EQ(places(), upright);
    EXPECT_EQ(cellOf(walls[0]), upright[0]);
    build(SlingerTower, NewTower, {73, 65});
    tap({70, 66});
    home->SelectAllWall();
    EXPECT_FALSE(home->RotateSelected());
    tap(Grass);
    EXPECT_EQ(places(), upright);
    EXPECT_TRUE(home->map()->grid().IsOccupied(MainArea, 70, 64));
}

TEST_F(TownMovesTest, a_wall_of_a_turned_row_keeps_its_cell_after_an_upgrade) {
    const std::vector<Building*> walls = takeRow();
    for (int turn = 0; turn < 2; ++turn) EXPECT_TRUE(home->RotateSelected());
    tap(Grass);
    for (const Building* wall : walls) EXPECT_EQ(standsAt(wall), cellOf(wall));
    receive(MSG_RESP_UPGRADEWALL{.head = {}, .count = 1, .walls = {FirstWall}});
    ASSERT_TRUE(walls[0]->GetNode());
    EXPECT_EQ(standsAt(walls[0]), cellOf(walls[0]));
}

TEST_F(TownMovesTest, the_server_can_undo_the_move_of_a_building) {
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    server.answer(Requests::MoveHouse, [&](const auto&) {
        const MSG_RESP_BUILDMOVE refusal{
            .building = tower->GetID(), .x = uint16_t(before.column), .y = uint16_t(before.row)};
        server.send({reinterpret_cast<const char*>(&refusal), sizeof refusal});
    });
    tap(before);
    drag(before, Meadow);
    EXPECT_TRUE(until([&] { return standsAt(tower) == before; }));
    EXPECT_EQ(cellOf(tower), before);
    EXPECT_FALSE(home->map()->grid().IsOccupied(MainArea, Meadow.column, Meadow.row));
    EXPECT_LT(home->GetCellValue(Meadow.column, Meadow.row), DefenseInfo::Road);
}

TEST_F(TownMovesTest, a_building_stays_visible_if_its_old_cells_are_taken) {
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    server.answer(Requests::MoveHouse, [](const auto&) {});
    tap(before);
    drag(before, Meadow);
    tap(Grass);
    build(SlingerTower, NewTower, before);
    receive(MSG_RESP_BUILDMOVE{
        .building = tower->GetID(), .x = uint16_t(before.column), .y = uint16_t(before.row)});
    EXPECT_EQ(standsAt(tower), Meadow);
    EXPECT_TRUE(home->map()->grid().IsOccupied(MainArea, Meadow.column, Meadow.row));
    home->ReplaceBuilding(tower, tower->GetNode());
    ASSERT_TRUE(tower->GetNode());
    EXPECT_EQ(standsAt(tower), Meadow);
}

TEST_F(TownMovesTest, notices_wait_while_a_building_is_being_placed) {
    home->TestAddBuilding(SlingerTower);
    receive(MSG_RESP_CHARGESUCCEED{.sparks = 500});  // shows an alert
    constexpr int longEnoughForANotice = 60;
    frame(longEnoughForANotice);
    EXPECT_TRUE(home->GetTestAddNode());
    EXPECT_EQ(alert(), 0);
    home->CancelTestAddBuilding();
    EXPECT_TRUE(until([] { return alert() != 0; }));
    pressOk();
}

TEST_F(TownMovesTest, the_back_key_first_cancels_a_building_that_is_being_placed) {
    home->TestAddBuilding(SlingerTower);
    for (bool leaves : {false, true}) {
        SCOPED_TRACE(leaves);
        Stage::Instance()->keyBackClicked();
        EXPECT_FALSE(home->GetTestAddNode());
        EXPECT_EQ(Screens::isShown("ExitFrame"), leaves);
    }
    Stage::Instance()->keyBackClicked();
}

TEST_F(TownMovesTest, a_building_cannot_be_placed_on_another) {
    const Cell lamp = cellOf(player->GetBuildingByBaseId(GreatLamp));
    EXPECT_FALSE(home->TestAddBuilding(SlingerTower, lamp.column, lamp.row));
    frame();
    EXPECT_TRUE(button(BuildIt)->IsGray());
    press(button(BuildIt));
    ASSERT_TRUE(home->GetTestAddNode());
    const engine::Ptr<engine::Node> shadow(home->GetTestAddNode()->GetShadow());
    ASSERT_TRUE(shadow);
    press(button(DontBuild));
    EXPECT_FALSE(home->GetTestAddNode());
    EXPECT_FALSE(shadow->getParent());
}

TEST_F(TownMovesTest, a_new_building_is_placed_confirmed_and_paid) {
    const size_t before = player->GetBuildingCount();
    // A higher level of the Great Lamp allows one more tower.
    ++server.account().get<sample::Town>().find(player->GetBuildingByBaseId(GreatLamp)->GetID())->level;

    // The Great Lamp is in the middle of the view, so that the tower is shown beside it.
    EXPECT_TRUE(home->TestAddBuilding(SlingerTower));
    drag({home->GetTestAddNode()->column, home->GetTestAddNode()->row}, Meadow);
    const Cell chosen{home->GetTestAddNode()->column, home->GetTestAddNode()->row};
    EXPECT_FALSE(button(BuildIt)->IsGray());
    EXPECT_FALSE(home->map()->grid().IsOccupied(MainArea, chosen.column, chosen.row));
    press(button(BuildIt));
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() > before; }));
    Building* built = player->GetBuildingList().rbegin()->second;
    EXPECT_EQ(built->GetBaseID(), SlingerTower);
    EXPECT_EQ(cellOf(built), chosen);
    EXPECT_EQ(standsAt(built), chosen);
    EXPECT_EQ(built->GetLvl(), 0);
    EXPECT_GT(built->GetWorkTime(), 0);
}

TEST_F(TownMovesTest, a_building_is_built_although_the_connection_was_lost_when_it_was_confirmed) {
    const size_t before = player->GetBuildingCount();
    ASSERT_TRUE(home->TestAddBuilding(HedgeWall));
    frame();
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    press(button(BuildIt));
    EXPECT_TRUE(until([&] { return player->GetBuildingCount() > before; }));
}

TEST_F(TownMovesTest, before_sparks_replace_missing_coins_the_game_asks) {
    constexpr Cell free{57, 73};
    player->PlayerBase::SetMoney(100);
    EXPECT_TRUE(home->TestAddBuilding(SlingerTower, free.column, free.row));
    frame();
    press(button(BuildIt));
    EXPECT_TRUE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::BuildHouse), 0);
    PayAlertFrame::Instance()->Close();
}

// A building without a path of its own can be close to the path of another one.
TEST_F(TownMovesTest, a_wall_can_be_built_at_the_first_place_that_is_proposed) {
    const size_t before = player->GetBuildingCount();
    ASSERT_TRUE(home->TestAddBuilding(HedgeWall));
    frame();
    press(button(BuildIt));
    EXPECT_TRUE(until([&] { return player->GetBuildingCount() > before; }));
}

TEST_F(TownMovesTest, a_wall_is_not_proposed_behind_the_building_in_the_middle_of_the_view) {
    ASSERT_TRUE(home->TestAddBuilding(HedgeWall));
    const Cell proposed{home->GetTestAddNode()->column, home->GetTestAddNode()->row};
    home->CancelTestAddBuilding();
    const NormalMap& map = *home->map();
    EXPECT_FALSE(map.GetNodeByNodeSize(
        map.grid().GetMapPositionByCell(MainArea, proposed.column, proposed.row, CellPoint::Centre)));
}

TEST_F(TownMovesTest, a_wall_is_not_proposed_behind_the_flag_of_the_great_lamp) {
    const INode* lamp = player->GetCityCenter()->GetNode();
    const engine::Node* flag = NodeTips::find(lamp, Tip::Achievements);
    ASSERT_TRUE(flag && flag->isVisible());
    home->map()->CameraMoveTo(int(lamp->getPositionX()), int(lamp->getPositionY()), 0);  // as guides do
    ASSERT_TRUE(home->TestAddBuilding(HedgeWall));
    const INode* wall = home->GetTestAddNode();
    const engine::Size size = flag->getContentSize();
    const Point low = flag->toWorld({}), high = flag->toWorld({size.width, size.height});
    const engine::Rect hidden(low, {high.x - low.x, high.y - low.y});
    EXPECT_FALSE(hidden.contains(home->map()->GetScenePoint(wall->column, wall->row)));
}

TEST_F(TownMovesTest, a_double_tap_builds_only_one_wall) {
    const size_t before = player->GetBuildingCount();
    lookAt({68, 66});
    EXPECT_TRUE(home->TestAddBuilding(HedgeWall, 68, 66));
    frame();
    press(button(BuildIt));
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() > before && home->GetTestAddNode(); }));
    ASSERT_FALSE(button(BuildIt)->IsGray());  // the next wall can be placed at once
    press(button(BuildIt));
    constexpr int untilBuilt = 30;  // frames
    frame(untilBuilt);
    EXPECT_EQ(player->GetBuildingCount(), before + 1);
    // Slower taps build a wall each.
    for (int between : {11, 15}) {
        frame(untilBuilt);
        const size_t there = player->GetBuildingCount();
        for (int piece = 0; piece < 3; ++piece) {
            press(button(BuildIt));
            frame(between);
        }
        EXPECT_EQ(player->GetBuildingCount(), there + 3) << between;
    }
}

TEST_F(TownMovesTest, all_ordered_buildings_stay_in_sight_until_a_slow_server_answers) {
    const auto walls = [this] {
        int count = 0;
        home->map()->ForeachNode([&](const INode* node) { count += node->GetNodeId() == HedgeWall; });
        return count;
    };
    const size_t before = player->GetBuildingCount();
    const int shown = walls();
    server.links[player->GetUserId()].delay = 3'000;  // milliseconds
    for (const Cell& cell : {Meadow, Grass}) {
        player->RequestCreateBuilding(HedgeWall, uint16_t(cell.column), uint16_t(cell.row), false);
        frame(30);
    }
    EXPECT_EQ(walls(), shown + 2);
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() == before + 1; }));
    home->CancelTestAddBuilding();  // the next wall that is proposed
    EXPECT_EQ(walls(), shown + 2);
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() == before + 2; }));
    home->CancelTestAddBuilding();
    EXPECT_EQ(walls(), shown + 2);
}

TEST_F(TownMovesTest, while_a_slow_server_builds_a_wall_another_building_can_be_placed_beside_it) {
    const size_t before = player->GetBuildingCount();
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    player->RequestCreateBuilding(HedgeWall, Meadow.column, Meadow.row, false);
    EXPECT_FALSE(home->TestAddBuilding(SlingerTower, Meadow.column, Meadow.row));
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() > before; }));
    frame(5);
    ASSERT_TRUE(home->GetTestAddNode());
    EXPECT_EQ(home->GetTestAddNode()->GetNodeId(), SlingerTower);
}

TEST_F(TownMovesTest, the_next_trap_is_proposed_beside_all_that_are_ordered) {
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    constexpr Cell first{70, 66};
    player->RequestCreateBuilding(Mousetrap, first.column, first.row, false);
    home->ContinuouslyBuild(Mousetrap, first.column + WallNode::Pitch, first.row);
    ASSERT_TRUE(home->GetTestAddNode());
    EXPECT_EQ(home->GetTestAddNode()->column, first.column + 2 * WallNode::Pitch);
}

TEST_F(TownMovesTest, an_ordered_building_cannot_be_chosen_moved_or_covered) {
    Building* tower = player->GetBuildingByBaseId(BoltTower);
    const Cell before = cellOf(tower);
    const size_t buildings = player->GetBuildingCount();
    server.links[player->GetUserId()].delay = 3'000;  // milliseconds
    player->RequestCreateBuilding(HedgeWall, Meadow.column, Meadow.row, false);
    lookAt(Meadow);
    tap(Meadow);
    EXPECT_FALSE(home->selected());
    drag(Meadow, Grass);
    EXPECT_TRUE(home->map()->grid().IsOccupied(MainArea, Meadow.column, Meadow.row));
    frame(IsNoDoubleTap);
    lookAt(before);
    tap(before);
    EXPECT_EQ(home->selected(), tower->GetNode());
    drag(before, Meadow);
    home->NodeMoveEnd();
    EXPECT_EQ(standsAt(tower), before);
    ASSERT_TRUE(until([&] { return player->GetBuildingCount() > buildings; }));
    EXPECT_EQ(standsAt(player->GetBuildingList().rbegin()->second), Meadow);
}

TEST_F(TownMovesTest, an_ordered_building_stays_in_a_tunnel_but_not_if_the_server_refuses_it) {
    const auto isShown = [this] {
        return home->map()->grid().IsOccupied(MainArea, Meadow.column, Meadow.row);
    };
    constexpr int longEnough = 11 * 30;  // frames; a refused building disappears sooner
    auto& tunnel = server.links[player->GetUserId()].pausedUntil;
    tunnel = std::numeric_limits<double>::infinity();
    server.answer(Requests::BuildHouse, [](const SampleServer::Request&) {});
    player->RequestCreateBuilding(HedgeWall, Meadow.column, Meadow.row, false);
    frame(longEnough);
    EXPECT_TRUE(isShown());
    tunnel = 0;
    frame(longEnough);
    EXPECT_FALSE(isShown());
}

TEST_F(TownMovesTest, new_buildings_are_proposed_near_the_middle_and_along_walls) {
    const Point place = home->FindCellPos(SlingerTower);
    EXPECT_GE(place.x, GroundEdge);
    EXPECT_TRUE(home->TestAddBuilding(SlingerTower, int(place.x), int(place.y)));
    home->CancelTestAddBuilding();

    // The next wall is proposed at the end of a row, else to the left.
    build(HedgeWall, FirstWall, {66, 66});
    build(HedgeWall, FirstWall + 1, {68, 66});
    home->ContinuouslyBuild(HedgeWall, 66, 66);
    ASSERT_TRUE(home->GetTestAddNode());
    EXPECT_EQ(home->GetTestAddNode()->column, 64);
    home->ContinuouslyBuild(HedgeWall, 68, 66);
    EXPECT_EQ(home->GetTestAddNode()->column, 70);
    home->ContinuouslyBuild(SlingerTower, 68, 66);
    EXPECT_EQ(home->GetTestAddNode()->column, 70);
    home->CancelTestAddBuilding();
}

}  // namespace
