// The player rearranges his town: a finger on buildings and walls, and what the server hears of it.
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/scene/Touch.h"
#include "tests/support/GameTest.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

constexpr uint16_t Lamp = 1, Slinger = 8, Hedge = 20;

struct Cell {
    int column, row;
    bool operator==(const Cell&) const = default;
};
std::ostream& operator<<(std::ostream& out, Cell cell) { return out << cell.column << ',' << cell.row; }

struct HomeMovesTest : GameTest {
    HomeMovesTest() {
        enterMainCity();
        frame(2);
    }
    ~HomeMovesTest() override { home->NodeMoveEnd(false); }

    void finger(TouchDispatcher::Phase phase, Cell cell) {
        TouchDispatcher::dispatch(phase, 1, home->map()->GetScenePoint(cell.column, cell.row));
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
    static Cell cellOf(const Building* building) { return {building->GetX(), building->GetY()}; }
    static Cell standsAt(const Building* building) {
        return {building->GetNode()->column, building->GetNode()->row};
    }

    // What the server was told: building and cell.
    std::vector<std::pair<int, Cell>> moves() {
        frame(5);
        std::vector<std::pair<int, Cell>> all;
        for (const auto& request : server.requests) {
            if (request.id != 1313) continue;
            const auto number = [&](size_t at) {
                uint16_t value;
                std::memcpy(&value, request.bytes.data() + at, sizeof value);
                return int(value);
            };
            all.emplace_back(number(8), Cell{number(12), number(14)});
        }
        return all;
    }

    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    static constexpr Cell Meadow{69, 65}, Grass{67, 73};
};

TEST_F(HomeMovesTest, a_building_is_dragged_to_free_ground_and_comes_back_from_any_other) {
    Building* tower = player->GetBuildingByBaseId(Slinger);
    const Cell before = cellOf(tower);
    tap(before);
    EXPECT_EQ(home->selected(), tower->GetNode());
    EXPECT_EQ(player->GetPickedObject(), tower);
    drag(before, Meadow);
    EXPECT_EQ(cellOf(tower), Meadow);
    EXPECT_EQ(standsAt(tower), Meadow);
    EXPECT_EQ(moves(), (std::vector<std::pair<int, Cell>>{{tower->GetID(), Meadow}}));
    EXPECT_FALSE(home->map()->grid().IsOccupied(0, before.column, before.row));
    EXPECT_EQ(home->GetCellValue(before.column, before.row), home->GetCellValue(before.column, before.row) % 101);
    EXPECT_GT(home->GetCellValue(Meadow.column, Meadow.row), 200);

    // Onto the lamp: red, and still the player's to move.
    const Cell lamp = cellOf(player->GetBuildingByBaseId(Lamp));
    drag(Meadow, lamp);
    EXPECT_EQ(standsAt(tower), lamp);
    EXPECT_EQ(cellOf(tower), Meadow);
    EXPECT_EQ(home->map()->moving(), tower->GetNode());
    tap(Grass);
    EXPECT_EQ(standsAt(tower), Meadow);
    EXPECT_FALSE(home->selected());
    EXPECT_GT(home->GetCellValue(Meadow.column, Meadow.row), 200);
    EXPECT_EQ(moves().size(), 1u);

    // Anywhere else the finger moves the map.
    const Point view = home->map()->GetViewRect().origin;
    drag(Grass, {61, 73});
    EXPECT_NE(home->map()->GetViewRect().origin, view);
    EXPECT_EQ(standsAt(tower), Meadow);
}

TEST_F(HomeMovesTest, a_line_of_walls_moves_as_one_and_never_onto_a_piece_that_is_still_there) {
    std::vector<Building*> walls;
    for (int i = 0; i < 3; ++i) walls.push_back(build(Hedge, 900 + i, {66 + 2 * i, 66}));
    tap({68, 66});
    home->SelectAllWall();
    EXPECT_EQ(home->GetWallArray(), walls);
    frame(12);
    drag({68, 66}, {70, 66});
    EXPECT_EQ(moves(), (std::vector<std::pair<int, Cell>>{{902, {72, 66}}, {901, {70, 66}}, {900, {68, 66}}}));
    for (int i = 0; i < 3; ++i) EXPECT_EQ(standsAt(walls[size_t(i)]), (Cell{68 + 2 * i, 66}));
    EXPECT_EQ(home->selected(), walls[1]->GetNode());
    EXPECT_EQ(walls[2]->GetNode()->GetStatus(), 3);

    // About the piece that was chosen; back where it doesn't fit.
    home->SelectAllWall();
    EXPECT_TRUE(home->RotateSelected());
    tap(Grass);
    const auto places = [&] {
        return std::vector<Cell>{standsAt(walls[0]), standsAt(walls[1]), standsAt(walls[2])};
    };
    const std::vector<Cell> upright{{70, 68}, {70, 66}, {70, 64}};
    EXPECT_EQ(places(), upright);
    EXPECT_EQ(cellOf(walls[0]), upright[0]);
    build(Slinger, 910, {73, 65});
    tap({70, 66});
    home->SelectAllWall();
    EXPECT_FALSE(home->RotateSelected());
    tap(Grass);
    EXPECT_EQ(places(), upright);
    EXPECT_TRUE(home->map()->grid().IsOccupied(0, 70, 64));
}

}  // namespace
