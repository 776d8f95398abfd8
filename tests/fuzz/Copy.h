// Runs code that may crash in a copy of the process, so that the next round needs no new login.
#pragma once

#include <execinfo.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/render/PictureReader.h"

// Removes the time limit that each test has, for tests that may take longer.
inline void takeAllTime() { alarm(0); }
// Ends this copy after `seconds`, in case it hangs; a busy machine needs a generous limit. If the copy
// crashes, it prints its stack.
inline void endAfter(unsigned seconds) {
    std::signal(SIGALRM, SIG_DFL);
    alarm(seconds);
#ifndef __SANITIZE_ADDRESS__  // the sanitizer prints more
    for (int fall : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT})
        std::signal(fall, [](int signal) {
            void* places[40];
            backtrace_symbols_fd(places, backtrace(places, 40), STDERR_FILENO);
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        });
#endif
}

// `act` has to end the copy's process.
template <class F>
pid_t startCopy(unsigned seconds, F act) {
    engine::PictureReader::shared().forget();  // its thread isn't copied
    std::fflush(nullptr);
    const pid_t child = fork();
    if (!child) {
        endAfter(seconds);
        act();
    }
    return child;
}

// Returns how a copy has ended, as `wait` reports it: 0 if all went well.
template <class F>
int statusOfCopy(unsigned seconds, F act, rusage* used = nullptr) {
    int status = -1;
    wait4(startCopy(seconds, act), &status, 0, used);
    return status;
}
