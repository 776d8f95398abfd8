// Moves the game on while its servers answer.
#pragma once

#include <unistd.h>

#include <chrono>
#include <functional>
#include <sstream>
#include <string>
#include <thread>

#include "Classes/Platform/RemoteControl.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"

// A test's own servers, which take their turn before each frame. Those of another program need real time.
inline std::function<void()> servers;
inline void rest(useconds_t pause) {
    if (!servers) usleep(pause);
}

// Only what is looked at is drawn.
inline void frames(int count, bool drawn = false) {
    for (int i = 0; i < count; ++i) {
        if (servers) servers();
        engine::hostFrame(1 / 30.f, drawn);
    }
}

// False when it doesn't come to pass. Another program's answers may take ten times as long: the machine is busy.
template <class Condition>
bool until(Condition condition, int most = 10'000, useconds_t pause = 8'000) {
    if (!servers) most *= 10;
    for (int i = 0; i < most; ++i) {
        if (condition()) return true;
        frames(1);
        rest(pause);
    }
    return false;
}

// A fight is seen four times as fast as on a phone, and the servers, which fight it once more, keep up.
inline void fight(int count) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::microseconds fastest(1'000'000 / 30 / 4);
    for (auto next = Clock::now() + fastest; count-- > 0; next += fastest) {
        frames(1);
        std::this_thread::sleep_until(next);
    }
}

// As fast as the servers live.
inline void waitFor(int seconds) {
    for (int i = 0; i < seconds * 30; ++i) {
        frames(1);
        usleep(33'000);
    }
}

// Where the guide's light falls, or in the middle of the window while somebody only talks.
inline void tapWhereGuided() {
    const engine::Point at = *RemoteControl::placeOf("Hand");
    for (int phase : {0, 2}) {
        engine::hostTouch(phase, 0, at.x, at.y);
        frames(1);
    }
}

// What --only names: parts of names, with commas between them.
inline bool isMeant(const std::string& name, const std::string& only) {
    if (only.empty()) return true;
    std::istringstream parts(only);
    for (std::string part; std::getline(parts, part, ',');)
        if (name.find(part) != std::string::npos) return true;
    return false;
}
