// The layout editor: it works on a copy of the town, has three plans, and sends the chosen one to the server.
#include <array>
#include <cstring>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/scene/EditScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/CloudData/CloudDataFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/HomeLayout/EditFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/scene/Touch.h"
#include "tests/support/GameTest.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

using namespace Houses;

struct HomeLayoutTest : GameTest {
    HomeLayoutTest() {
        enterMainCity();
        UserLocalData::Instance()->ClearData();
    }
    ~HomeLayoutTest() override {
        if (game->GetState() == StateLayoutEdit) editor->DoExitEditMode();
    }

    void edit() {
        editor->CreateEditMap();
        ASSERT_EQ(game->GetState(), StateLayoutEdit);
        ASSERT_TRUE(until([this] { return !editor->IsWaiting(); }));
    }
    EditScene* scene() { return SceneManager::GetInstance()->FindScene<EditScene>(SceneKind::LayoutEdit); }
    // Returns the editor's copy of a building.
    Building* copyOf(uint16_t kind) { return editor->GetBuildingByBaseId(kind); }
    void ignoreArrangements() {  // the server no longer answers new layouts
        server.answer(Requests::ArrangeTown, [](const auto&) {});
    }
    void finger(TouchDispatcher::Phase phase, Point map) {
        TouchDispatcher::dispatch(phase, 1, scene()->map()->MapPointToScenePoint(map));
        frame();
    }
    Point middleOf(int column, int row) {
        return scene()->map()->grid().GetMapPositionByCell(MainArea, column, row, CellPoint::Centre);
    }
    void tap(int column, int row) {
        for (auto phase : {TouchDispatcher::Down, TouchDispatcher::Up}) finger(phase, middleOf(column, row));
    }
    void drag(Point from, Point to) {
        finger(TouchDispatcher::Down, from);
        finger(TouchDispatcher::Moved, to);
        finger(TouchDispatcher::Up, to);
    }

    // The distance from the Slinger Tower to a free place, in cells.
    static constexpr int AsideX = 40, AsideY = 36;
    EditPlayer* editor = GetEditPlayer();
};

TEST_F(HomeLayoutTest, the_town_follows_a_plan_that_the_server_accepts) {
    Building* tower = player->GetBuildingByBaseId(SlingerTower);
    const int x = tower->GetX(), y = tower->GetY();
    edit();
    tap(x, y);
    drag(middleOf(x, y), middleOf(x + AsideX, y + AsideY));
    EXPECT_EQ(copyOf(SlingerTower)->GetX(), x + AsideX);
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(tower->GetX(), x);
    const int sent = server.count(Requests::ArrangeTown);
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_EQ(server.count(Requests::ArrangeTown), sent + 1);
    EXPECT_EQ(tower->GetX(), x + AsideX);
    EXPECT_EQ(tower->GetNode()->column, x + AsideX);
    EXPECT_FALSE(scene());
}

TEST_F(HomeLayoutTest, a_plan_that_leaves_a_building_out_is_not_sent) {
    edit();
    const int sent = server.count(Requests::ArrangeTown);
    editor->RemoveBuilding(copyOf(SlingerTower));
    EXPECT_EQ(editor->GetCanMoveBuildingCount(), 1);
    EXPECT_FALSE(copyOf(SlingerTower)->GetNode());
    editor->ExitEditMode();
    frame(10);
    EXPECT_EQ(alert(), AlertLeaveLayout);
    EXPECT_EQ(server.count(Requests::ArrangeTown), sent);
    EXPECT_EQ(game->GetState(), StateLayoutEdit);
    pressOk();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(player->GetBuildingByBaseId(SlingerTower)->GetNode());
}

TEST_F(HomeLayoutTest, after_a_refused_plan_the_editor_stays_open) {
    edit();
    server.answer(Requests::ArrangeTown, [this](const auto&) {
        const MSG_RESP_CHANGEBUILDINGPOS refusal{.error = 1};
        server.send({reinterpret_cast<const char*>(&refusal), sizeof refusal});
    });
    for (int i = 0; i < 2; ++i) {  // the player can try again
        editor->ExitEditMode();
        EXPECT_TRUE(editor->IsWaiting());
        EXPECT_TRUE(until([this] { return !editor->IsWaiting(); }));
        EXPECT_EQ(game->GetState(), StateLayoutEdit);
    }
}

TEST_F(HomeLayoutTest, a_new_device_is_offered_the_plans_of_the_old_one) {
    clientConfig().cloudPush = serverAddress + "/cloud/push";
    clientConfig().cloudPull = serverAddress + "/cloud/pull";
    CloudDataFrame* cloud = CloudDataFrame::Instance();
    const auto arrange = [this](int x, int y) {
        copyOf(SlingerTower)->SetPos(uint16_t(x), uint16_t(y));
        EXPECT_TRUE(editor->SaveCurHomeLayout());
        EXPECT_TRUE(until([this] { return !editor->IsWaiting(); }));
    };
    edit();
    const int x = copyOf(SlingerTower)->GetX(), y = copyOf(SlingerTower)->GetY();
    arrange(x + AsideX, y + AsideY);
    GameTest::tap(EditFrame::Instance(), "CanvasCloudData");
    GameTest::tap(cloud, "UploadCanvs");
    EXPECT_TRUE(until([&] { return !cloud->IsShow(); }));
    arrange(x, y);
    editor->DoExitEditMode();

    std::filesystem::remove(folder / "homelayout.tmp");
    LocalFileManager::Instance()->Load(LocalHomeLayout);
    LoginAgain();
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    editor->CreateEditMap();
    EXPECT_FALSE(cloud->IsShow());  // the server hasn't sent yet that there is a backup
    ASSERT_TRUE(until([&] { return cloud->IsShow(); }));
    EXPECT_EQ(copyOf(SlingerTower)->GetX(), x);
    GameTest::tap(cloud, "DownloadCanvs");
    EXPECT_TRUE(until([&] { return !cloud->IsShow(); }));
    EXPECT_EQ(copyOf(SlingerTower)->GetX(), x + AsideX);
}

TEST_F(HomeLayoutTest, the_editor_stays_open_after_an_alert_and_closes_in_the_town) {
    edit();
    AlertFrame::Instance()->Show(AlertGiftArrived);
    ASSERT_EQ(alert(), AlertGiftArrived);
    AlertFrame::Instance()->Close();
    EXPECT_EQ(game->GetState(), StateLayoutEdit);
    EXPECT_TRUE(EditFrame::Instance()->IsShow());
    game->SetGameState(StateMainCity);
    EXPECT_FALSE(EditFrame::Instance()->IsShow());
}

// The server's answer may arrive after the player has left the editor, and even twice.
TEST_F(HomeLayoutTest, a_plan_can_be_accepted_after_the_player_has_left_the_editor) {
    Building* tower = player->GetBuildingByBaseId(SlingerTower);
    const int x = tower->GetX(), y = tower->GetY();
    edit();
    tap(x, y);
    drag(middleOf(x, y), middleOf(x + AsideX, y + AsideY));
    ignoreArrangements();
    editor->ExitEditMode();
    frame(30);
    editor->ExitEditMode();
    EXPECT_EQ(alert(), 0);  // the answer may still arrive
    frame(600);             // longer than the game waits for the answer
    editor->ExitEditMode();
    pressOk();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(tower->GetX(), x);

    player->VisitPlayer(sample::FirstSimulated, 0);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    receive(MSG_RESP_CHANGEBUILDINGPOS{});
    EXPECT_EQ(tower->GetX(), x + AsideX);
    EXPECT_EQ(tower->GetNode()->column, x + AsideX);
    GameTest::tap(VisitFrame::Instance(), "CanvasExit");
    tower->SetPos(uint16_t(x), uint16_t(y));  // the player moves the tower back
    receive(MSG_RESP_CHANGEBUILDINGPOS{});
    EXPECT_EQ(tower->GetX(), x);
}

TEST_F(HomeLayoutTest, a_tap_on_the_map_places_the_building_chosen_in_the_box) {
    edit();
    const auto hint = [] {
        auto* screen = EditFrame::Instance();
        const bool folded = isShown(screen, "CanvasSoldier.LableTip");
        EXPECT_NE(folded, isShown(screen, "Hint"));
        return textOf(screen, folded ? "CanvasSoldier.LableTip" : "Hint.Label");
    };
    enum : uint32_t { TextHowToPlan = 34257, TextPickFromBox = 991522, TextTapGrass = 991523 };
    EXPECT_EQ(hint(), GetTextInfo(TextHowToPlan));
    // There are no changes that could be lost, so that the game doesn't ask.
    GameTest::tap(EditFrame::Instance(), "CanvasClear");
    EXPECT_EQ(hint(), GetTextInfo(TextPickFromBox));
    EXPECT_EQ(editor->GetCanMoveBuildingCount(), editor->GetMovableCount());
    const auto& box = editor->GetBuildingNodesList();
    EXPECT_EQ(box.front().kind, GreatLamp);
    EXPECT_TRUE(std::is_sorted(box.begin(), box.end(),
                               [](const auto& a, const auto& b) { return a.sortId() < b.sortId(); }));

    const int second = box[1].key();
    constexpr int middle = 41;  // a free column and row
    editor->choose(box[0].key());
    EXPECT_EQ(hint(), GetTextInfo(TextTapGrass));
    tap(middle, middle);
    EXPECT_TRUE(copyOf(GreatLamp)->GetNode());
    ASSERT_TRUE(editor->chosen());
    EXPECT_EQ(editor->chosen()->key(), second);  // the next kind in the box, as there is only one Great Lamp

    // A building that doesn't fit there stays under the finger, and returns to the box when the player does
    // something else.
    Building* next = editor->chosen()->buildings.begin()->second;
    scene()->TestAddNode(next, middle, middle);
    EXPECT_TRUE(next->GetNode());
    scene()->NodeMoveEnd(false);
    EXPECT_FALSE(next->GetNode());
    // The player can also drag it from there to free cells.
    scene()->TestAddNode(next, middle, middle);
    drag(middleOf(middle, middle), middleOf(middle + AsideX / 2, middle));
    ASSERT_TRUE(next->GetNode());
    EXPECT_EQ(next->GetX(), next->GetNode()->column);
    EXPECT_GT(next->GetX(), middle);
    EXPECT_GE(scene()->GetCellValue(copyOf(GreatLamp)->GetX(), copyOf(GreatLamp)->GetY()),
              DefenseInfo::House);

    editor->SetRemoving(true);
    tap(copyOf(GreatLamp)->GetX(), copyOf(GreatLamp)->GetY());
    EXPECT_FALSE(copyOf(GreatLamp)->GetNode());
}

TEST_F(HomeLayoutTest, the_plan_that_is_shown_is_marked) {
    edit();
    for (int slot : {2, 0, 1}) {
        frame(30);  // until the last plan is saved
        GameTest::tap(EditFrame::Instance(), "CanvasHomeLayout.CanvasNum" + std::to_string(slot + 1));
        for (int other = 0; other < EditPlayer::Layouts; ++other) {
            const std::string button = "CanvasHomeLayout.CanvasNum" + std::to_string(other + 1) + ".ImgBkg";
            const auto* picture = dynamic_cast<D_Image*>(EditFrame::Instance()->layout()->GetControl(button));
            EXPECT_EQ(picture->GetImage().name.find("red") != std::string::npos, other == slot)
                << slot << ' ' << other;
        }
    }
}

TEST_F(HomeLayoutTest, each_plan_keeps_its_own_positions_of_buildings) {
    edit();
    EXPECT_TRUE(editor->SwitchToHomeLayout(2));  // a new plan starts as a copy of the shown one
    Building* tower = copyOf(SlingerTower);
    const int x = tower->GetX();
    tap(x, tower->GetY());
    drag(middleOf(x, tower->GetY()), middleOf(x + AsideX, tower->GetY() + AsideY));
    EXPECT_TRUE(editor->SaveCurHomeLayout());
    EXPECT_TRUE(editor->SwitchToHomeLayout(0));
    EXPECT_EQ(tower->GetX(), x);

    // The tower has evolved since, and still finds its place. A building of an unrelated kind would go into
    // the box.
    tower->SetBaseID(BoltTower);
    EXPECT_TRUE(editor->SwitchToHomeLayout(2));
    EXPECT_EQ(tower->GetX(), x + AsideX);
    EXPECT_TRUE(tower->GetNode());
    EXPECT_EQ(editor->GetCanMoveBuildingCount(), 0);
    tower->SetBaseID(GreatLamp);
    EXPECT_TRUE(editor->LoadHomeLayout(0));
    EXPECT_EQ(editor->GetCanMoveBuildingCount(), 1);
    EXPECT_FALSE(editor->SwitchToHomeLayout(3));
}

TEST_F(HomeLayoutTest, a_large_plan_is_sent_in_several_messages) {
    const auto wild = [](const auto& entry) { return entry.second->isA(HouseType::Wild); };
    const auto& town = player->GetBuildingList();
    for (int id = 1000; int(town.size()) - std::count_if(town.begin(), town.end(), wild) < 250; ++id) {
        auto* hedge = GameObjectManager::Instance()->CreateObject(ObjectBuilding, HedgeWall);
        hedge->SetID(id);
        hedge->SetPos(2, 2);
        player->_addBuilding(static_cast<Building*>(hedge), false);
    }
    ignoreArrangements();
    editor->CreateEditMap();
    ASSERT_TRUE(until([this] { return server.count(Requests::ArrangeTown) == 2; }));
    // For each message: its number, how many there are, and its buildings.
    std::vector<std::array<int, 3>> sent;
    for (const auto& request : server.requests) {
        if (request.id != Requests::ArrangeTown) continue;
        MSG_REQUEST_CHANGEBUILDINGPOS m;
        std::memcpy(static_cast<void*>(&m), request.bytes.data(), std::min(sizeof m, request.bytes.size()));
        sent.push_back({m.part, m.parts, m.count});
    }
    EXPECT_EQ(sent, (std::vector<std::array<int, 3>>{{1, 1, 250}, {2, 1, 0}}));
}

TEST_F(HomeLayoutTest, dragging_a_wall_places_a_line_of_stored_walls) {
    edit();
    editor->RemoveAllBuilding();
    constexpr int column = 40, row = 40, pitch = WallNode::Pitch, level = 4;
    const std::vector<Building*> walls = editor->storedWalls(HedgeWall, level);
    const int before = editor->GetCanMoveBuildingCount();
    editor->choose(BuildingNode::keyOf(*walls[0]));
    tap(column, row);
    EXPECT_TRUE(walls[0]->GetNode());

    // Drags the arrow at the wall's lower right over the places of three more walls, of which the second is
    // taken.
    editor->choose(BuildingNode::keyOf(*copyOf(SlingerTower)));
    Building* trap = copyOf(Mousetrap);
    trap->SetPos(column + 2 * pitch, row);
    ASSERT_TRUE(scene()->AddBuilding(trap));
    tap(column, row);
    MapGrid& grid = scene()->map()->grid();
    const AreaInfo& area = *grid.GetAreaInfo(MainArea);
    const Point top = grid.GetMapPositionByCell(MainArea, column, row, CellPoint::TopCorner);
    constexpr float away = 1.5f;  // cells from the middle of the wall, which is a cell below its top
    const Point arrow = top + Point{away * area.CellWidth, -(1 + away) * area.CellHeight};
    finger(TouchDispatcher::Down, arrow);
    finger(TouchDispatcher::Moved, middleOf(column + pitch, row));
    constexpr int thumb = 2;  // another finger, which also touches the map
    const Point beside{300, 300};
    TouchDispatcher::dispatch(TouchDispatcher::Down, thumb, beside);
    finger(TouchDispatcher::Moved, middleOf(column + 3 * pitch, row));
    TouchDispatcher::dispatch(TouchDispatcher::Up, thumb, beside);
    finger(TouchDispatcher::Up, middleOf(column + 3 * pitch, row));
    EXPECT_EQ(editor->GetCanMoveBuildingCount(), before - 3);  // three walls
    EXPECT_EQ(walls[1]->GetX(), column + pitch);
    EXPECT_EQ(walls[2]->GetX(), column + 3 * pitch);
    EXPECT_EQ(walls[1]->GetNode()->GetStatus(), WallNode::JoinedLeft);
    EXPECT_FALSE(walls[3]->GetNode());
}

}  // namespace
