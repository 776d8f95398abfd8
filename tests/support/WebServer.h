// Web servers of tests.
#pragma once

#include <httplib.h>

#include <thread>

// Returns the thread in which `server` answers, once it does so: before that, `stop` would have no effect, and
// the thread would never end.
inline std::thread serve(httplib::Server& server) {
    std::thread thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
    return thread;
}
