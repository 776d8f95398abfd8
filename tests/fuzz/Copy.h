// What may fall is tried in a copy of the process, so that the next round needs no new login.
#pragma once

#include <execinfo.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/render/PictureReader.h"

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

// Whoever acts there ends the copy himself.
template <class F>
pid_t startCopy(unsigned seconds, F act) {
    engine::PictureReader::shared().forget();  // its thread doesn't come along
    std::fflush(nullptr);
    const pid_t child = fork();
    if (!child) {
        endAfter(seconds);
        act();
    }
    return child;
}

// How it ended: 0 is well.
template <class F>
int statusOfCopy(unsigned seconds, F act, rusage* used = nullptr) {
    int status = -1;
    wait4(startCopy(seconds, act), &status, 0, used);
    return status;
}
