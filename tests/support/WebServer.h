// Web servers of tests.
#pragma once

#include <httplib.h>

#include <thread>

// Starts a thread in which `server` answers, and returns it once the server runs. Before that, `stop` would
// have no effect, and the thread would never end.
inline std::thread serve(httplib::Server& server) {
    std::thread thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
    return thread;
}
