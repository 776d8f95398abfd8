// What the message layer needs from the game above it. Install functions set these.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct NetHooks {
    std::function<int64_t()> userId = [] { return int64_t(0); };
    std::function<std::string()> name = [] { return std::string(); };
    std::function<int32_t()> guildId = [] { return int32_t(0); };
    std::function<bool()> inMainCity = [] { return false; };
    // Called after every message that has a handler.
    std::function<void()> answered = [] {};
    // Called after every message: the server is still there.
    std::function<void()> alive = [] {};
    // Whether the server has been asked if it is still there, and hasn't answered yet.
    std::function<bool()> isSilent = [] { return false; };
    // Called when the connection is lost and won't be resumed.
    std::function<void()> closed = [] {};
};

NetHooks& netHooks();

// The player's own id, guild and name.
inline int64_t me() { return netHooks().userId(); }
inline int32_t myGuild() { return netHooks().guildId(); }
inline std::string myName() { return netHooks().name(); }
