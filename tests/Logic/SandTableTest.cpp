// The sand table: ways over its grid, and a hero who walks them.
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "engine/scene/Host.h"
#include "tests/support/GameTest.h"

namespace {

using Pos = PuzzleMapRegion::Pos;

int cellAt(int x, int y) { return PuzzleMapRegion::Point2PuzzleCell({x, y}); }

PuzzleMapRegion openRegion() {
    PuzzleMapRegion region;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) region.AddPuzzle(cell, true);
    return region;
}

TEST(PuzzleMapRegionTest, cells_run_round_the_middle) {
    const std::pair<int, Pos> known[] = {{0, {4, 4}}, {1, {3, 3}},  {4, {5, 4}},  {8, {3, 4}},
                                         {9, {2, 2}}, {24, {2, 3}}, {49, {0, 0}}, {80, {0, 1}}};
    for (auto [cell, at] : known) {
        Pos found;
        EXPECT_TRUE(PuzzleMapRegion::PuzzleCell2Point(cell, found));
        EXPECT_EQ(found, at) << cell;
        EXPECT_EQ(PuzzleMapRegion::Point2PuzzleCell(at), cell);
    }
    Pos none;
    EXPECT_FALSE(PuzzleMapRegion::PuzzleCell2Point(-1, none) || PuzzleMapRegion::PuzzleCell2Point(81, none));
    EXPECT_EQ(cellAt(9, 0), -1);
}

TEST(PuzzleMapRegionTest, the_shortest_way_goes_down_first_and_around_what_is_closed) {
    PuzzleMapRegion region = openRegion();
    using Way = std::vector<int>;
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(5, 5)), (Way{cellAt(4, 5), cellAt(5, 5)}));
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(6, 4)), (Way{cellAt(5, 4), cellAt(6, 4)}));
    EXPECT_TRUE(region.StartSearch(3, 3).empty());

    // A corridor through the whole grid: none of its 44 steps gets lost.
    for (int row = 1; row < 9; row += 2)
        for (int x = 0; x < 9; ++x) region.AddPuzzle(cellAt(x, row), x == (row % 4 == 1 ? 8 : 0));
    EXPECT_EQ(region.StartSearch(cellAt(0, 0), cellAt(8, 8)).size(), 48u);
    region.AddPuzzle(cellAt(8, 8), false);
    EXPECT_TRUE(region.StartSearch(cellAt(0, 0), cellAt(8, 8)).empty());
}

struct AreaTest : ScreenTest {
    AreaDetect::AreaDetectListener listener{
        [this](const std::vector<int>& cells) { layers.push_back(cells.size()); }, [this] { ++ended; }};
    std::vector<size_t> layers;
    int ended = 0;
};

TEST_F(AreaTest, what_can_be_reached_comes_at_once_or_grows_every_third_frame) {
    const PuzzleMapRegion region = openRegion();
    const auto detect = engine::Ptr<AreaDetect>::adopt(new AreaDetect(region));
    detect->FindOnce(0, 3, listener);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{25}));
    detect->FindOnce(0, 0, listener);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{1}));
    EXPECT_EQ(std::exchange(ended, 0), 2);

    detect->FindLayer(0, 3, listener);
    frames(4);
    EXPECT_EQ(layers.size(), 1u);
    frames(10);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{1, 4, 8, 12}));
    EXPECT_EQ(std::exchange(ended, 0), 1);
    detect->FindLayer(0, 3, listener);
    frames(4);
    detect->Stop();
    frames(10);
    EXPECT_EQ(layers.size(), 1u);
    EXPECT_EQ(ended, 0);
}

struct SandTableTest : GameTest {
    SandTableTest() {
        enterMainCity();
        table->Clear();
    }
    ~SandTableTest() override {
        game->SetGameState(StateMainCity);
        table->Clear();
    }
    static MSG_RESP_SP_INFO info(int stamina, int exp, int cell) {
        MSG_RESP_SP_INFO m{};
        m.head = {sizeof m, 2113};
        m.stamina = uint16_t(stamina);
        m.exp = exp;
        m.cell = uint16_t(cell);
        m.blueEssence = 700;
        return m;
    }
    void open(int stamina) {
        game->SetGameState(StateSandTable);
        receive(info(stamina, 0, 0));
        EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    }

    PuzzlePlayer* table = PuzzlePlayer::Instance();
};

TEST_F(SandTableTest, a_touched_field_shows_the_way_and_each_step_takes_stamina) {
    open(5);
    EXPECT_EQ(player->GetBlueEssence(), 700u);
    ASSERT_TRUE(table->GetField(5));
    std::vector<int> way;
    EXPECT_EQ(table->MeasureMovePath(0, way), PuzzlePlayer::WayHere);
    EXPECT_EQ(table->MeasureMovePath(80, way), PuzzlePlayer::WayNotNow);
    EXPECT_EQ(table->MeasureMovePath(5, way), PuzzlePlayer::WayFree);
    table->PickUpMapCell(5);
    EXPECT_EQ(table->GetPickedObject(), table->GetField(5));

    server.requests.clear();
    table->MoveTo(5);
    EXPECT_FALSE(table->CanMsgExcute());
    receive(info(60, 0, 0));  // waits until he has arrived
    EXPECT_EQ(table->stamina, 4);
    EXPECT_TRUE(until([this] { return table->CanMsgExcute(); }));
    EXPECT_EQ(table->stamina, 60);
    frame(3);
    EXPECT_TRUE(std::any_of(server.requests.begin(), server.requests.end(),
                            [](const auto& request) { return request.id == 2127; }));
}

TEST_F(SandTableTest, a_fight_leaves_the_map_as_it_is_and_the_city_closes_it) {
    open(1);
    std::vector<int> way;
    EXPECT_EQ(table->MeasureMovePath(5, way), PuzzlePlayer::WayTooFar);
    const SandTableField* field = table->GetField(3);
    game->SetGameState(StateSandTableMonster);
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::InBackground);
    game->SetGameState(StateSandTable);
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    EXPECT_EQ(table->GetField(3), field);
    game->SetGameState(StateMainCity);
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::Idle);
    EXPECT_FALSE(table->GetField(3));
}

}  // namespace
