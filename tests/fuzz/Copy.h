// Runs code that may crash in a copy of the process, so that the next round needs no new login.
#pragma once

#include <execinfo.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <iterator>
#include <new>

#include "engine/render/PictureReader.h"

// Memory in which copies report to each other and to their parent process. `T` contains no pointers, and
// nothing that allocates memory.
template <class T>
class Shared {
public:
    Shared()
        : m_value(new (mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))
                      T) {}
    ~Shared() { munmap(m_value, sizeof(T)); }
    Shared(const Shared&) = delete;

    T& operator*() const { return *m_value; }
    T* operator->() const { return m_value; }

private:
    T* m_value;
};

// Removes the time limit that each test has, for tests that may take longer.
inline void takeAllTime() { alarm(0); }
// Ends this copy after `seconds`, in case it hangs; a busy machine needs a generous limit. If the copy
// crashes, it prints its stack.
inline void endAfter(unsigned seconds) {
    std::signal(SIGALRM, SIG_DFL);
    alarm(seconds);
#ifndef __SANITIZE_ADDRESS__  // the sanitizer prints more
    for (int crash : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT})
        std::signal(crash, [](int signal) {
            void* calls[40];
            backtrace_symbols_fd(calls, backtrace(calls, int(std::size(calls))), STDERR_FILENO);
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        });
#endif
}

// Runs `act` in a copy of this process, without waiting for its end. `act` has to end the copy with `_exit`.
template <class F>
pid_t startCopy(unsigned seconds, F act) {
    engine::PictureReader::shared().forget();  // its thread isn't copied
    std::fflush(nullptr);                      // otherwise the copy would print waiting output once more
    const pid_t child = fork();
    if (!child) {
        endAfter(seconds);
        act();
    }
    return child;
}

// Like `startCopy`, but waits, and returns how the copy has ended, as `wait` reports it: 0 if all went well.
// `used` gets the processor time that it has taken.
template <class F>
int statusOfCopy(unsigned seconds, F act, rusage* used = nullptr) {
    int status = -1;
    wait4(startCopy(seconds, act), &status, 0, used);
    return status;
}
