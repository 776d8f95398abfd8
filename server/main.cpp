// The sample servers as a program: fogwick-server [ASSETS FOLDER]. Alone, they stand where the shipped
// configuration looks for them. With its two folders they take free ports, and write a configuration that
// says so. A third word lets somebody play who is new.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <thread>

#include "engine/files/Files.h"
#include "server/SampleServer.h"

namespace {
volatile std::sig_atomic_t stopped = 0;
void stop(int) { stopped = 1; }

constexpr SampleServer::Ports shippedPorts{7401, 7402, 7403};

void writeConfiguration(const SampleServer& server, const std::string& assets, const std::string& folder) {
    engine::makeFolder(folder);
    const std::string shipped = "http://127.0.0.1:" + std::to_string(shippedPorts.http);
    for (const char* name : {"/config.xml", "/build.json"}) {
        std::string text = engine::readFile(assets + name).value_or("");
        for (size_t at = 0; (at = text.find(shipped, at)) != std::string::npos;)
            text.replace(at, shipped.size(), server.httpAddress());
        if (!engine::writeFile(folder + name, text)) throw std::runtime_error("can't write " + folder + name);
    }
}
}  // namespace

int main(int argc, char** argv) try {
    const bool alone = argc < 3;
    SampleServer server(alone ? shippedPorts : SampleServer::Ports());
    if (!alone && argc > 3) server.guest = sample::Newcomer;
    if (!alone) writeConfiguration(server, argv[1], argv[2]);
    std::signal(SIGINT, stop);
    std::signal(SIGTERM, stop);
    std::printf("Fogwick's servers: %s, login %d, game %d\n", server.httpAddress().c_str(),
                server.loginPort(), server.gamePort());
    std::fflush(stdout);
    for (size_t said = 0; !stopped;) {
        server.step();
        // The game that started us has heard where we are, and listens no more.
        for (; alone && said < server.requests.size(); ++said)
            std::printf("request %d\n", server.requests[said].id);
        std::fflush(stdout);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "fogwick-server: %s\n", error.what());
    return 1;
}
