// The maps of all modes: which one each state shows, what touches do on it, and that it is deleted.
#include <set>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/GuardScene.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/TeamScene.h"
#include "Classes/Logic/scene/TorchScene.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/map/BlockSpiral.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Touch.h"
#include "tests/support/GameTest.h"

using engine::Point;

namespace {

using Maps::HomeHill;
constexpr int Shake = 10002;       // the effect of a destroyed building
constexpr int MapIsReplaced = 60;  // frames after which the town is no longer drawn behind the new map
constexpr Point WindowMiddle{512, 384};

struct GroundsTest : GameTest {
    GroundsTest() { enterMainCity(); }
    ~GroundsTest() override {
        game->SetGameState(StateMainCity);
        SceneHub::get() = hub;
        for (Building* building : buildings) GameObjectManager::Instance()->DestoryObject(building);
    }

    NormalMap* ground() const { return scenes->FindScene(gameState(game->GetState()).stage)->GetMapLayer(); }
    // Touches a point of the current map.
    void finger(engine::TouchDispatcher::Phase phase, Point at) {
        constexpr int number = 1;  // any number would do, since there is only one finger
        engine::TouchDispatcher::dispatch(phase, number, ground()->MapPointToScenePoint(at));
        frame();
    }
    void tap(Point at) {
        finger(engine::TouchDispatcher::Down, at);
        finger(engine::TouchDispatcher::Up, at);
    }
    // Taps the middle of a cell.
    void tapCell(int column, int row) {
        tap(ground()->grid().GetMapPositionByCell(MainArea, column, row, CellPoint::Centre));
    }
    Building* building(int kind, int column, int row) {
        auto* made = static_cast<Building*>(
            GameObjectManager::Instance()->CreateObject(ObjectBuilding, uint16_t(kind)));
        made->SetLvl(1);
        made->SetPos(uint16_t(column), uint16_t(row));
        buildings.push_back(made);
        return made;
    }

    SceneManager* scenes = SceneManager::GetInstance();
    const SceneHub hub = SceneHub::get();  // restored at the end
    std::vector<Building*> buildings;
    std::vector<int> reported;  // what the current map reports about taps
};

TEST_F(GroundsTest, each_state_shows_its_map_until_the_player_returns_to_the_town) {
    for (const GameStateInfo& row : game_states::table) {
        if (row.stage == SceneKind::None) continue;
        SCOPED_TRACE(row.name);
        game->SetGameState(row.state);
        frame(2);
        IScene* scene = scenes->FindScene(row.stage);
        ASSERT_TRUE(scene && scene->GetMapLayer());
        EXPECT_TRUE(scene->GetMapLayer()->isEntered());
        if (row.map) {
            // Some states have a map of their own instead of a shared one. Heroes are on the same cells
            // there.
            EXPECT_EQ(scene->GetMapId(), MapManager::GetInstance()->mapInState(row.map, row.state));
            constexpr int heroes = 6;  // how many heroes a side has
            for (int slot = 0; slot < heroes; ++slot)
                EXPECT_EQ(SceneMap::Instance()->GetHeroCell(scene->GetMapId(), MapSide::Left, slot),
                          SceneMap::Instance()->GetHeroCell(row.map, MapSide::Left, slot));
        }
        EffectPlayer::GetInstance()->Play(nullptr, Shake);
        frame(3);
    }
    game->SetGameState(StateMainCity);
    for (const GameStateInfo& row : game_states::table)
        if (row.stage != SceneKind::Home) {
            EXPECT_FALSE(scenes->FindScene(row.stage)) << row.name;
        }
}

TEST_F(GroundsTest, each_hero_battle_has_its_own_map_and_an_unknown_one_has_none) {
    game->SetGameState(StateFlame);
    constexpr int flamesHill = 61, frozenPass = 14, lanternHarbour = 11, unknown = 99;
    EXPECT_EQ(scenes->GetCurScene()->GetMapId(), flamesHill);
    game->SetGameState(StateSandTable);
    const engine::Weak<IScene> table = scenes->GetCurScene();
    game->SetGameState(StateSandTableBoss);
    EXPECT_EQ(scenes->GetCurScene()->GetMapId(), frozenPass);
    game->SetGameState(StateSandTable);
    EXPECT_EQ(scenes->GetCurScene(), table.get()) << "it stays as it was while the player is at the boss";

    EXPECT_FALSE(scenes->GetScene(SceneKind::HeroBattle, unknown));
    EXPECT_TRUE(scenes->GetScene(SceneKind::HeroBattle, lanternHarbour));
}

TEST_F(GroundsTest, a_town_with_an_unknown_skin_is_on_the_home_hill) {
    constexpr int ofNewerClients = 240;
    ChoosePlayer::Instance()->SetSceneSkinId(ofNewerClients);
    EXPECT_EQ(scenes->FindScene(SceneKind::Battle)->GetMapId(), HomeHill);
}

TEST_F(GroundsTest, a_deleted_map_frees_its_pictures) {
    scenes->GetScene(SceneKind::Arena);
    const engine::Weak<engine::Texture> meadow = engine::TextureCache::load("map/fairring/1_1.jpg");
    ASSERT_TRUE(meadow);
    frame();
    scenes->DeleteScene(SceneKind::Arena);
    frame();
    EXPECT_FALSE(meadow);
}

TEST_F(GroundsTest, the_stage_of_best_of_three_has_more_decoration_each_round) {
    game->SetGameState(StateBestOfThree);
    frame(2);
    auto* stage = scenes->FindScene<TorchScene>(SceneKind::HeroBattle);
    const auto seen = [&] {
        const auto nodes = stage->GetMapLayer()->nodes();
        return std::count_if(nodes.begin(), nodes.end(), [](const auto& node) { return node->isVisible(); });
    };
    constexpr int flags = 3, balloons = 4;
    for (auto [round, decorations] : {std::pair{0, 0}, {1, flags}, {2, flags + balloons}, {0, 0}}) {
        stage->ResetAll();
        stage->ShowMapNode(round);
        EXPECT_EQ(seen(), decorations) << round;
    }
}

TEST_F(GroundsTest, a_held_finger_deploys_unit_after_unit) {
    struct Counter : BattleScreen {
        // Puts this screen before all others, so that its `Deploy` is called first.
        Counter() { all.insert(all.begin(), this); }
        ~Counter() override { std::erase(all, this); }
        E_BattleStatus GetStatus() const override { return BattleRuns; }
        bool Deploy(battle::Point&) override {
            ++sent;
            return false;
        }
        std::vector<BattleScreen*>& all = BattleHub::get().screens;
        int sent = 0;  // how many units were sent
    } screen;
    const std::pair<int, int> battles[] = {
        {StateRaid, HomeHill}, {StateDungeon, Maps::FogRoad}, {StateCampDungeon, Maps::GuardiansSteps}};
    for (auto [state, map] : battles) {
        SCOPED_TRACE(state);
        scenes->DeleteScene(SceneKind::Battle);
        scenes->GetScene(SceneKind::Battle, map);
        game->SetGameState(state);
        frame(3);
        screen.sent = 0;
        constexpr Point at{4600, 2300};
        finger(engine::TouchDispatcher::Down, at);
        constexpr int isOnlyATap = 14, second = 30;  // frames
        frame(isOnlyATap);
        EXPECT_EQ(screen.sent, 0);
        frame(second);
        EXPECT_GT(screen.sent, 6);
        finger(engine::TouchDispatcher::Up, at);
        const int sent = screen.sent;
        frame(20);
        EXPECT_EQ(screen.sent, sent);
    }
}

TEST_F(GroundsTest, a_tap_on_the_sand_table_reports_its_block) {
    SceneHub::get().fields[StateSandTable] = [this](int block) { reported.push_back(block); };
    game->SetGameState(StateSandTable);
    frame(MapIsReplaced);
    const auto* table = scenes->FindScene<PuzzleScene>(SceneKind::SandTable);
    const std::vector<int> blocks{0, 3, 12};
    // Beside the middle of the block.
    for (int block : blocks) tap(table->GetCellPosition(block) + Point{30, -20});
    EXPECT_EQ(reported, blocks);
}

TEST_F(GroundsTest, a_tap_on_a_square_for_a_hero_reports_its_slot) {
    SceneHub::get().squares[StateTerritory] = [this](Point, const CellTypeInfo* square) {
        EXPECT_EQ(square->side, MapSide::Left);
        reported.push_back(square->id);
    };
    game->SetGameState(StateTerritory);
    frame(2);
    const auto* terraces = scenes->FindScene<ArenaScene>(SceneKind::Territory);
    constexpr int slot = 4;
    const CellTypeInfo* square = terraces->GetCellTypeInfoByCamp(MapSide::Left, slot);
    ASSERT_TRUE(square);
    tapCell(square->x + 1, square->y + 1);
    tapCell(square->x + 5, square->y + 12);  // too far from any square
    EXPECT_EQ(reported, std::vector<int>{slot});
    EXPECT_TRUE(terraces->GetMainBuilding(MapSide::Left) && terraces->GetMainBuilding(MapSide::Right));
}

TEST_F(GroundsTest, a_tap_in_the_room_of_team_defence_chooses_a_free_place) {
    struct Room : TeamDefendScreen {
        enum Place { Taken = 5, Free = 6 };
        explicit Room(std::vector<int>& chosen) : chosen(chosen) { SceneHub::get().teamDefend = this; }
        ~Room() override { SceneHub::get().teamDefend = &SceneHub::nobody; }
        bool CheckSetPos(int place) override { return place != Taken; }
        void SelectRoomPos(int place) override { chosen.push_back(place); }
        std::vector<int>& chosen;
    } const room(reported);
    game->SetGameState(StateTeamDefendTabs);
    frame(2);
    const NormalMap& meadow = *scenes->FindScene(SceneKind::TeamRoom)->GetMapLayer();
    EXPECT_NEAR(meadow.GetViewRect().midX(), float(meadow.GetMapWidth()) / 2, 2);
    const MapGrid& places = meadow.grid();
    for (int place : {Room::Taken, Room::Free})
        tap({float(places.GetAreaInfo(place)->PositionX), float(places.GetAreaInfo(place)->PositionY)});
    EXPECT_EQ(reported, std::vector<int>{Room::Free});
}

TEST(BlockSpiralTest, the_number_of_a_block_is_found_from_each_of_its_points) {
    EXPECT_EQ(BlockSpiral::offsetOf(1), (Point{0, 1}));
    EXPECT_EQ(BlockSpiral::offsetOf(9), (Point{0, 2}));
    for (int block = 0; block < 81; ++block)
        for (Point within : {Point{}, {0.45f, 0}, {-0.45f, 0}, {0, 0.45f}, {0.2f, -0.2f}})
            EXPECT_EQ(BlockSpiral::blockAt(BlockSpiral::offsetOf(block) + within), block);
}

struct SandTableMapTest : GroundsTest {
    SandTableMapTest() {
        game->SetGameState(StateSandTable);
        EXPECT_TRUE(until([] { return GetPuzzlePlayer()->IsOperateable(); }));
        frame(MapIsReplaced);
        table = scenes->FindScene<PuzzleScene>(SceneKind::SandTable);
        empty = nodes();
    }
    size_t nodes() const { return table->GetMapLayer()->nodes().size(); }

    PuzzleScene* table;
    size_t empty;  // the number of nodes at the beginning
};

TEST_F(SandTableMapTest, pieces_and_buildings_appear_one_after_the_other) {
    int done = 0;
    constexpr int block = 71;
    table->AddPuzzle_Batch({{.block = block - 1, .pieces = 101'102},  // two pieces: 101 and 102
                            {.block = block, .pieces = 101},
                            {.block = block + 1, .pieces = 57}},
                           engine::bind(table, [&done] { ++done; }));
    PuzzleScene::Field mill{.block = block, .node = Houses::PennyMill};
    INode* node = table->AddBuilding(mill, PuzzleScene::Animated);
    EXPECT_FALSE(node->isVisible());
    constexpr int allHaveAppeared = 60;
    frame(allHaveAppeared);
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(node->isVisible());
    table->SetBuildingLevel(block, 2);
    EXPECT_EQ(nodes(), empty + 1);
    table->RemoveBuilding(block);
    frame(2);
    EXPECT_EQ(nodes(), empty);
}

TEST_F(SandTableMapTest, a_path_is_drawn_in_straight_lines) {
    constexpr int start = 0, inLine = 2, diagonal = 1;  // blocks
    table->SetDrawPathStartCellId(start);
    table->DrawPath(inLine);
    constexpr int marks = 6;
    EXPECT_EQ(nodes(), empty + marks);
    table->DrawPath(start);
    table->DrawPath(diagonal);  // no straight path leads there
    table->ClearAllPath();
    frame(2);
    EXPECT_EQ(nodes(), empty);
}

TEST_F(GroundsTest, a_layout_turned_four_times_is_the_same_again) {
    game->SetGameState(StateTeamDefendGuard);
    auto* guard = scenes->FindScene<GuardScene>(SceneKind::Guard);
    Building *mill = building(Houses::PennyMill, 0, 0), *hedge = building(Houses::HedgeWall, 0, 0);
    constexpr bool select = true;
    ASSERT_TRUE(guard->AddBuilding(mill, !select, 3, 5));
    ASSERT_TRUE(guard->AddBuilding(hedge, select, 12, 2));
    const auto before = guard->GetAllBuilding();
    EXPECT_EQ(before.at(hedge), (Point{12, 2}));
    guard->RotateMap();
    EXPECT_NE(guard->GetAllBuilding(), before);
    for (int i = 0; i < 3; ++i) guard->RotateMap();
    EXPECT_EQ(guard->GetAllBuilding(), before);
}

TEST_F(GroundsTest, walls_join_across_the_borders_of_map_areas) {
    game->SetGameState(StateTeamDefendTabs);
    auto* room = scenes->FindScene<TeamScene>(SceneKind::TeamRoom);
    Building *left = building(Houses::HedgeWall, 18, 6), *right = building(Houses::HedgeWall, 0, 6);
    constexpr int leftPlace = 4, rightPlace = 5;
    ASSERT_TRUE(room->AddBuilding(leftPlace, left));
    ASSERT_TRUE(room->AddBuilding(rightPlace, right));
    EXPECT_EQ(right->GetNode()->GetStatus(), WallNode::JoinedLeft);
    const auto all = room->GetAllBuildin();
    EXPECT_EQ(all.at(right).x - all.at(left).x, WallNode::Pitch);
    room->RemoveArea(leftPlace);
    EXPECT_EQ(right->GetNode()->GetStatus(), WallNode::Alone);
    EXPECT_EQ(room->GetAllBuildin().size(), 1u);
}

// Otherwise a black line would flash up between them while the map moves.
TEST_F(GroundsTest, the_pictures_of_the_ground_leave_no_gap) {
    for (const E_Game_State state : {StateMainCity, StateArena}) {
        SCOPED_TRACE(state);
        game->SetGameState(state);
        frame();
        ground()->LoadMap(ground()->GetMapCount());
        std::set<float> lefts, lows;
        std::vector<engine::Rect> places;
        for (const engine::Node* block : ground()->GetContentNode()->children().front()->children()) {
            if (!dynamic_cast<const engine::Sprite*>(block)) continue;  // the layers of shadows and plates
            places.push_back(block->boundingBox());
            lefts.insert(places.back().minX());
            lows.insert(places.back().minY());
        }
        EXPECT_EQ(int(places.size()), ground()->GetMapCount());
        for (const engine::Rect& place : places) {
            const auto right = lefts.upper_bound(place.minX()), above = lows.upper_bound(place.minY());
            EXPECT_TRUE(right == lefts.end() || place.maxX() > *right);
            EXPECT_TRUE(above == lows.end() || place.maxY() > *above);
        }
    }
}

TEST_F(GroundsTest, a_shaking_map_shows_nothing_beyond_its_edges) {
    scenes->GetScene(SceneKind::Battle, HomeHill);
    game->SetGameState(StateRaid);
    const NormalMap* map = scenes->GetCurMap();
    const Point corner{float(map->GetMapWidth()), float(map->GetMapHeight())};
    EffectPlayer::GetInstance()->Play(nullptr, Shake);
    bool moved = false;
    for (int i = 0; i < 20; ++i) {
        frame();
        if (i == 3) EffectPlayer::GetInstance()->Play(nullptr, Shake);  // another building is destroyed
        for (const engine::Node* layer : map->GetContentNode()->children()) {
            const Point first = layer->toParent({}), last = layer->toParent(corner);
            moved |= first != Point();
            EXPECT_LE(std::max(first.x, first.y), 0.01f);
            EXPECT_GE(std::min(last.x - corner.x, last.y - corner.y), -0.01f);
        }
    }
    EXPECT_TRUE(moved);
    // The map comes to rest without a jump.
    const engine::Node* ground = map->GetContentNode()->children().front();
    float last = 0;
    while (ground->getPosition() != Point()) {
        last = ground->getPosition().length();
        frame();
    }
    constexpr float hardlySeen = 3;  // map units
    EXPECT_LT(last, hardlySeen);
}

TEST_F(GroundsTest, a_camera_that_moves_during_a_shake_reaches_its_target) {
    scenes->GetScene(SceneKind::Battle, HomeHill);
    game->SetGameState(StateRaid);
    NormalMap* map = scenes->GetCurMap();
    const Point before = map->ScenePointToMapPoint(WindowMiddle);
    EffectPlayer::GetInstance()->Play(nullptr, Shake);
    frame(2);
    map->CameraMoveTo(5000, 2600, 0.1f);
    constexpr int shakeIsOver = 60;
    frame(shakeIsOver);
    EXPECT_NE(map->ScenePointToMapPoint(WindowMiddle), before);
    EXPECT_NEAR(map->ScenePointToMapPoint(WindowMiddle).x, 5000, 1);
    for (engine::Node* layer : map->GetContentNode()->children()) EXPECT_EQ(layer->getPosition(), Point());
}

}  // namespace
