// The grid of the Sand Table and of the uncharted lands: its cells, the paths over it, and the cells within
// reach.
#include "Classes/Logic/SandTable/PuzzleMapRegion.h"

#include "tests/support/ScreenTest.h"

namespace {

using Pos = PuzzleMapRegion::Pos;

int cellAt(int x, int y) { return PuzzleMapRegion::Point2PuzzleCell({x, y}); }

PuzzleMapRegion openRegion() {
    PuzzleMapRegion region;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) region.AddPuzzle(cell, true);
    return region;
}

TEST(PuzzleMapRegionTest, cells_are_numbered_in_a_spiral_around_the_middle) {
    const std::pair<int, Pos> known[] = {{0, {4, 4}}, {1, {3, 3}},  {4, {5, 4}},  {8, {3, 4}},
                                         {9, {2, 2}}, {24, {2, 3}}, {49, {0, 0}}, {80, {0, 1}}};
    for (auto [cell, at] : known) {
        SCOPED_TRACE(cell);
        Pos found;
        EXPECT_TRUE(PuzzleMapRegion::PuzzleCell2Point(cell, found));
        EXPECT_EQ(found, at);
        EXPECT_EQ(PuzzleMapRegion::Point2PuzzleCell(at), cell);
    }
    Pos none;
    EXPECT_FALSE(PuzzleMapRegion::PuzzleCell2Point(-1, none));
    EXPECT_FALSE(PuzzleMapRegion::PuzzleCell2Point(PuzzleMapRegion::Cells, none));
    EXPECT_EQ(cellAt(PuzzleMapRegion::Width, 0), -1);
}

TEST(PuzzleMapRegionTest, the_shortest_path_goes_down_first) {
    const PuzzleMapRegion region = openRegion();
    using Way = std::vector<int>;
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(5, 5)), (Way{cellAt(4, 5), cellAt(5, 5)}));
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(6, 4)), (Way{cellAt(5, 4), cellAt(6, 4)}));
    EXPECT_TRUE(region.StartSearch(3, 3).empty());
}

TEST(PuzzleMapRegionTest, a_path_goes_around_closed_cells) {
    // A corridor through the whole grid: of every second row only the cell at one end is open, in turns the
    // right and the left one.
    PuzzleMapRegion region = openRegion();
    constexpr int last = PuzzleMapRegion::Width - 1;
    for (int row = 1; row < last; row += 2)
        for (int x = 0; x <= last; ++x) region.AddPuzzle(cellAt(x, row), x == (row % 4 == 1 ? last : 0));
    // Five open rows and the four cells between them, without the first cell.
    constexpr size_t wholeCorridor = 5 * PuzzleMapRegion::Width + 4 - 1;
    EXPECT_EQ(region.StartSearch(cellAt(0, 0), cellAt(last, last)).size(), wholeCorridor);
    region.AddPuzzle(cellAt(last, last), false);
    EXPECT_TRUE(region.StartSearch(cellAt(0, 0), cellAt(last, last)).empty());
}

struct AreaTest : ScreenTest {
    const PuzzleMapRegion region = openRegion();
    engine::Ptr<AreaDetect> detect = engine::Ptr<AreaDetect>::adopt(new AreaDetect(region));
    AreaDetect::AreaDetectListener listener{
        [this](const std::vector<int>& cells) { found.push_back(cells.size()); }, [this] { ++ended; }};
    std::vector<size_t> found;  // the number of cells in each notification
    int ended = 0;

    static constexpr int Middle = 0, Steps = 3;
    // Numbers of frames: enough for the first step only, and then for all others. Each step takes three.
    static constexpr int FirstStep = 4, OtherSteps = 10;
};

TEST_F(AreaTest, reachable_cells_are_found_at_once) {
    detect->FindOnce(Middle, Steps, listener);
    EXPECT_EQ(std::exchange(found, {}), (std::vector<size_t>{25}));
    detect->FindOnce(Middle, 0, listener);
    EXPECT_EQ(found, (std::vector<size_t>{1}));
    EXPECT_EQ(ended, 2);
}

TEST_F(AreaTest, reachable_cells_are_found_step_by_step) {
    detect->FindLayer(Middle, Steps, listener);
    frames(FirstStep);
    EXPECT_EQ(found.size(), 1u);
    frames(OtherSteps);
    EXPECT_EQ(found, (std::vector<size_t>{1, 4, 8, 12}));
    EXPECT_EQ(ended, 1);
}

TEST_F(AreaTest, a_stopped_search_finds_no_more_cells) {
    detect->FindLayer(Middle, Steps, listener);
    frames(FirstStep);
    detect->Stop();
    frames(OtherSteps);
    EXPECT_EQ(found.size(), 1u);
    EXPECT_EQ(ended, 0);
}

}  // namespace
