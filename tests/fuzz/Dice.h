// What chance decides, so that a seed brings it back.
#pragma once

#include <execinfo.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <random>

class Dice {
public:
    explicit Dice(uint32_t seed = 1) : m_random(seed) {}
    size_t operator()(size_t sides) { return sides ? m_random() % sides : 0; }

private:
    std::mt19937 m_random;
};

// FUZZ_SECONDS says how long a test lasts, and nobody else ends it.
inline void takeAllTime() { alarm(0); }
// In a copy of the game: nothing may hold it up, but a busy machine is slow. Where it falls, it says so.
inline void endAfter(unsigned seconds) {
    std::signal(SIGALRM, SIG_DFL);
    alarm(seconds);
#ifndef __SANITIZE_ADDRESS__  // which tells more
    for (int fall : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT})
        std::signal(fall, [](int signal) {
            void* places[40];
            backtrace_symbols_fd(places, backtrace(places, 40), STDERR_FILENO);
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        });
#endif
}

// A number of the environment.
inline long setting(const char* name, long fallback) {
    const char* value = std::getenv(name);
    return value ? std::atol(value) : fallback;
}
