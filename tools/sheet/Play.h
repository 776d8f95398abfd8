// Runs frames of the game while its server answers.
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

// If the server is a part of this process: runs a step of it, before each frame. If it isn't set, the server
// is another program, and needs real time.
inline std::function<void()> servers;
inline void rest(useconds_t pause) {
    if (!servers) usleep(pause);
}

// The frames are drawn only if `drawn` is set.
inline void frames(int count, bool drawn = false) {
    for (int i = 0; i < count; ++i) {
        if (servers) servers();
        engine::hostFrame(1 / 30.f, drawn);
    }
}

// Runs frames until the condition is true; false if that doesn't happen. If the server is another program, it
// waits ten times as long, as the machine may be busy.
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

// Runs frames of a battle four times as fast as on a phone. The server, which simulates the battle, too,
// can't do more.
inline void fight(int count) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::microseconds fastest(1'000'000 / 30 / 4);
    for (auto next = Clock::now() + fastest; count-- > 0; next += fastest) {
        frames(1);
        std::this_thread::sleep_until(next);
    }
}

// Runs frames in real time, for things that take seconds on the server.
inline void waitFor(int seconds) {
    for (int i = 0; i < seconds * 30; ++i) {
        frames(1);
        usleep(33'000);
    }
}

// Taps where the guide points, or in the middle of the window if it only shows a text.
inline void tapWhereGuided() {
    const engine::Point at = *RemoteControl::placeOf("Hand");
    for (int phase : {0, 2}) {
        engine::hostTouch(phase, 0, at.x, at.y);
        frames(1);
    }
}

// Whether the name contains one of the parts in `only`, which are separated by commas. True if `only` is
// empty.
inline bool isMeant(const std::string& name, const std::string& only) {
    if (only.empty()) return true;
    std::istringstream parts(only);
    for (std::string part; std::getline(parts, part, ',');)
        if (name.find(part) != std::string::npos) return true;
    return false;
}
