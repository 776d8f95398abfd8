// The sample servers as a program, where the shipped configuration looks for them.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <exception>
#include <thread>

#include "server/SampleServer.h"

namespace {
volatile std::sig_atomic_t stopped = 0;
void stop(int) { stopped = 1; }
}  // namespace

int main() try {
    SampleServer server({7401, 7402, 7403});
    std::signal(SIGINT, stop);
    std::signal(SIGTERM, stop);
    std::printf("Fogwick's servers: %s, login %d, game %d\n", server.httpAddress().c_str(),
                server.loginPort(), server.gamePort());
    std::fflush(stdout);
    for (size_t said = 0; !stopped;) {
        server.step();
        for (; said < server.requests.size(); ++said) std::printf("request %d\n", server.requests[said].id);
        std::fflush(stdout);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "fogwick-server: %s\n", error.what());
    return 1;
}
