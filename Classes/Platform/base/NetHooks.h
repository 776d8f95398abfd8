// What the message layer needs of the game above it. The features that know set these when they are
// installed.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct NetHooks {
    std::function<int64_t()> userId = [] { return int64_t(0); };
    std::function<std::string()> name = [] { return std::string(); };
    std::function<int32_t()> guildId = [] { return int32_t(0); };
    std::function<bool()> inMainCity = [] { return false; };
    // After every message that the table knows.
    std::function<void()> answered = [] {};
    // After every message at all: a sign of life.
    std::function<void()> alive = [] {};
    // The connection is gone and won't be resumed.
    std::function<void()> closed = [] {};
};

NetHooks& netHooks();

// Who asks: most requests say so.
inline int64_t me() { return netHooks().userId(); }
inline int32_t myGuild() { return netHooks().guildId(); }
inline std::string myName() { return netHooks().name(); }
