// All modes of the game: how a player gets there from his town, how he plays them, and how he returns.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct Mode {
    using Step = std::function<bool()>;  // true once it is done

    const char* name;
    int state;
    std::vector<Step> way;  // from the town
    int seconds = 8;        // how long the mode is played
    bool evening = false;
};

namespace modes {

constexpr int Patience = 3'000;  // how many frames a step may take
constexpr int Pause = 2'000;     // microseconds between these frames, in which the server answers

const std::vector<Mode>& all();
// Chooses heroes for all modes, and founds a guild.
void prepare();
// Presses OK in an alert; false if there is none.
bool answer();
// Returns whether the game is in this state. If an alert is open, first presses OK, since the game may wait
// for that.
bool hasReached(int state);
// Sends the next hero or soldier to a free cell. For a race, it places all heroes and begins it.
void deploy();
// Whether the battle has begun. A race begins when the server has answered, and leaves a report only then.
bool hasBegun();
// Returns to the town; false if that isn't possible.
bool goHome();

}  // namespace modes
