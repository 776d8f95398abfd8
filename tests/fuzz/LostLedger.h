// Shared memory through which copies of the game report to each other and to their parent process.
#pragma once

#include <sys/mman.h>

#include <array>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <string>
#include <utility>

namespace lost {

// What a copy has found wrong.
struct Note {
    char text[600] = {};
    void say(const std::string& more) {
        const size_t length = std::strlen(text);
        std::snprintf(text + length, sizeof text - length, "%s; ", more.c_str());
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
    size_t count = 0;
    Asked asked[2'000];
    void add(const std::string& path, uint16_t request, bool isAnswered) {
        if (count == std::size(asked) || path.size() >= sizeof asked->path) return;
        std::strcpy(asked[count].path, path.c_str());
        asked[count].request = request;
        asked[count++].isAnswered = isAnswered;
    }
};

template <class T>
struct Shared {
    Shared()
        : value(new (mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) T) {
    }
    ~Shared() { munmap(value, sizeof(T)); }
    Shared(const Shared&) = delete;
    T* operator->() const { return value; }
    T* value;
};

// The requests that the copies have sent, and those that the servers have answered.
struct Ledger {
    std::array<bool, 8'192> asked{}, answered{};
    // Buttons of windows that several screens open, by a hash. Only the first copy that finds a button tries
    // it.
    std::array<bool, 1'000'003> buttons{};
    bool isNew(const std::string& button) {
        return !std::exchange(buttons[std::hash<std::string>()(button) % buttons.size()], true);
    }
};

}  // namespace lost
