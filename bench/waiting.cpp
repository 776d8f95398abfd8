// Measures how long a player waits: the longest frame while the first raid opens, and while the windows of
// the heroes, the bag and the shop open. The goal is 16 ms for the heroes and 8 ms for the others, without
// the graphics driver. Each is compared with the second time, when all files are loaded.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <limits>
#include <map>
#include <sstream>
#include <vector>

namespace {

namespace fs = std::filesystem;

struct Waits {
    int first,   // the frame in which a screen opens for the first time
        again,   // the frame in which it opens for the second time
        frames;  // how many frames are measured each time
};
constexpr Waits Heroes{200, 260, 55}, Bag{320, 380, 55}, Shop{440, 500, 55}, Raid{600, 740, 135};
constexpr int Seconds = 30;
constexpr int Games = 3;

// Milliseconds by frame, as the game reports them.
using Frames = std::map<int, double>;

Frames play() {
    const fs::path bin = fs::canonical("/proc/self/exe").parent_path();
    const std::string folder = bin.parent_path() / "bench-data", script = folder + "/waiting.touch";
    fs::remove_all(folder + "/waiting");
    fs::create_directories(folder);
    std::ofstream taps(script);
    for (auto [waits, screen] : {std::pair{Heroes, "HeroFrame"}, {Bag, "BagFrame"}, {Shop, "ShopFrame"}})
        for (int frame : {waits.first, waits.again})
            taps << frame << " open " << screen << '\n' << frame + waits.frames << " key back\n";
    taps << Raid.first << " tap GameFrame.AttackCanvas.AttackImg\n"
         << Raid.first + 30 << " tap GameFrame.ShowAttackMoreBtnCanvas.AttackCanvas\n"
         << Raid.again << " tap BattleFrame.CanvasNext\n";
    taps.close();
    // With GALLIUM_NOOP Mesa's drivers accept all commands, but draw nothing.
    std::ostringstream command;  // a stream, since it quotes paths
    command << "GALLIUM_NOOP=1 " << bin / "fogwick"
            << " --headless --quiet --anew --slow 0.01 --data " << fs::path(folder + "/waiting")
            << " --seconds " << Seconds << " --touch " << fs::path(script) << " 2>&1";
    Frames took;
    FILE* game = popen(command.str().c_str(), "r");
    char line[512];
    int frame = 0;
    double ms = 0;
    while (game && fgets(line, sizeof line, game))
        if (std::sscanf(line, "frame %d in state %*d: %lf ms", &frame, &ms) == 2) took[frame] = ms;
    if (game) pclose(game);
    return took;
}

double longestIn(const Frames& frames, int begins, int count) {
    double longest = 0;
    for (auto at = frames.lower_bound(begins); at != frames.lower_bound(begins + count); ++at)
        longest = std::max(longest, at->second);
    return longest;
}

// Other programs can make frames longer, but never shorter. So the fastest of several games counts.
void longestFrame(benchmark::State& state, const Waits& waits, bool again) {
    static const std::vector<Frames> games = [] {
        std::vector<Frames> all(Games);
        std::ranges::generate(all, play);
        return all;
    }();
    double least = std::numeric_limits<double>::max();
    for (const Frames& game : games)
        least = std::min(least, longestIn(game, again ? waits.again : waits.first, waits.frames));
    if (least == 0) state.SkipWithError("the game hasn't come so far");
    for (auto _ : state) state.SetIterationTime(least / 1000);
}

const int registered = [] {
    for (auto [name, waits] : {std::pair{"raid", Raid}, {"heroes", Heroes}, {"bag", Bag}, {"shop", Shop}})
        for (bool again : {false, true})
            benchmark::RegisterBenchmark((std::string(name) + (again ? "/again" : "/first")).c_str(),
                                         [=](benchmark::State& state) { longestFrame(state, waits, again); })
                ->UseManualTime()
                ->Iterations(1)
                ->Unit(benchmark::kMillisecond);
    return 0;
}();

}  // namespace
