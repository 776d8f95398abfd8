// What copies of the game report to each other and to their parent process, in shared memory.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <functional>
#include <string>
#include <utility>

namespace lost {

// What a copy has found wrong.
struct Note {
    char text[600] = {};
    void say(const std::string& fault) {
        const size_t length = std::strlen(text);
        std::snprintf(text + length, sizeof text - length, "%s; ", fault.c_str());
    }
};
// A request that the first copy has sent.
struct Asked {
    char path[400] = {};  // the path of the button on its screen; empty for a mode
    uint16_t request = 0;
    bool isAnswered = false;
};
// What the first copy has found on a screen or in a mode.
struct Report {
    bool opensOnce = false;  // a second visit has failed
    size_t count = 0;        // how many entries of `asked` are valid
    Asked asked[2'000];
    // Adds a request, unless there is no room for it.
    void add(const std::string& path, uint16_t request, bool isAnswered) {
        if (count == std::size(asked) || path.size() >= sizeof Asked::path) return;
        Asked& next = asked[count++];
        std::strcpy(next.path, path.c_str());
        next.request = request;
        next.isAnswered = isAnswered;
    }
};

// The requests that all copies have sent, and those that the servers have answered, by their number.
struct Ledger {
    std::array<bool, 8'192> asked{}, answered{};
    // Buttons of windows that several screens open, by a hash. Only the first copy that finds a button tries
    // it.
    std::array<bool, 1'000'003> buttons{};
    // Marks a button as found. Returns whether no copy had found it before.
    bool claim(const std::string& button) {
        return !std::exchange(buttons[std::hash<std::string>()(button) % buttons.size()], true);
    }
};

}  // namespace lost
