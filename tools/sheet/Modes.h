// Each of the game's modes: how a player gets there from his town, what he does there, and how he comes home.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct Mode {
    using Step = std::function<bool()>;  // true once it is done

    const char* name;
    int state;
    std::vector<Step> way;  // from the town
    int seconds = 8;        // of play
    bool evening = false;
};

namespace modes {

constexpr int Patience = 3'000;  // frames, for a step of the way
constexpr int Pause = 2'000;     // microseconds between them, while the servers answer

const std::vector<Mode>& all();
// What he has chosen before: heroes for each, and a guild.
void prepare();
// OK to a question; false when there is none.
bool answer();
// Whoever is left goes to where there is room.
void deploy();
// A race begins when the servers say so: only then does it leave a report.
bool hasBegun();
// False when no way leads there.
bool goHome();

}  // namespace modes
