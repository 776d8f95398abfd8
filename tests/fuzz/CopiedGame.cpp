#include "tests/fuzz/CopiedGame.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <utility>

#include "Classes/Auth/VekUms.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "tests/fuzz/Copy.h"
#include "tests/support/Assets.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace fs = std::filesystem;

namespace {

// Returns the port of a socket's own end (`getsockname`) or of its other end (`getpeername`); 0: it has none.
uint16_t portOf(int file, decltype(getsockname) end) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    return end(file, reinterpret_cast<sockaddr*>(&address), &size) ? 0 : ntohs(address.sin_port);
}

// Puts a new pair of sockets in place of the two ends of a connection. Bytes that still wait in the old
// sockets are copied to the new ones.
void replaceConnection(std::array<int, 2> old) {
    std::array<int, 2> fresh;
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, fresh.data())) return;
    for (size_t end : {0, 1}) {
        char bytes[65'536];
        const ssize_t waiting = recv(old[end], bytes, sizeof bytes, MSG_PEEK | MSG_DONTWAIT);
        // Without the waiting bytes the copy can't go on. That is no fault of the game, so the copy ends as
        // if all went well.
        if (waiting > 0 && write(fresh[1 - end], bytes, size_t(waiting)) != waiting) _exit(0);
    }
    for (size_t end : {0, 1}) {
        dup2(fresh[end], old[end]);
        close(fresh[end]);
    }
}

// A copy shares the sockets of its parent. Replaces the connections between game and servers, both ends of
// which are in this process.
void replaceConnections() {
    // By the port of the socket and that of the other end.
    std::map<std::pair<uint16_t, uint16_t>, int> sockets;
    for (const auto& entry : fs::directory_iterator("/proc/self/fd")) {
        const int file = std::atoi(entry.path().filename().c_str());
        if (const uint16_t peer = portOf(file, getpeername))
            sockets[{portOf(file, getsockname), peer}] = file;
    }
    for (const auto& [ports, file] : sockets) {
        const auto [own, peer] = ports;
        const auto other = sockets.find({peer, own});
        // Each connection is found from both ends, but replaced only once.
        if (other != sockets.end() && own <= peer) replaceConnection({file, other->second});
    }
}

}  // namespace

CopiedGame::CopiedGame() {
    setenv("SDL_AUDIODRIVER", "none", 1);  // a copy would hang at a lock of the audio thread
    servers = [this] {
        server.step();
        usleep(50);  // the HTTP client has a thread of its own
    };
    enterMainCity();
    setStorageAddresses();
}

CopiedGame::~CopiedGame() { servers = nullptr; }

void CopiedGame::setStorageAddresses() {
    ClientConfig& config = clientConfig();
    config.videoPush = config.videoPull = serverAddress + "/video";
    config.cloudPush = serverAddress + "/cloud/push";
    config.cloudPull = serverAddress + "/cloud/pull";
}

bool CopiedGame::skipHours(double hours) {
    engine::Time::step(hours * sample::ms(sample::Hour));
    enterMainCity();
    const bool isHome = modes::goHome();
    modes::prepare();
    return isHome;
}

// --- Copies

// A copy calls this before anything else.
void CopiedGame::leaveParent(const std::string& writes) {
    replaceConnections();
    server.openNewPorts();
    serverAddress = server.httpAddress();
    VekUms::Instance().addresses = {serverAddress};
    configure({serverAddress});
    // Otherwise the copy would connect to the servers of its parent, which would take it for the player.
    game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    NetMessage::Instance()->gameServer.port = server.gamePort();
    setStorageAddresses();
    fs::copy(folder, writes, fs::copy_options::recursive);
    engine::hostFolders(shippedAssets(), writes);
    // The game reads its configuration again if the player chooses another language.
    server.writeConfiguration(shippedAssets(), writes + "/servers");
    engine::addSearchPath(writes + "/servers", true);
    UIEffectPlayer::missing = {};  // changed messages may name effects that don't exist
}

pid_t CopiedGame::start(unsigned seconds, const std::string& writes, const std::function<void()>& act) {
    engine::endFetches();  // a copy has no threads but the current one
    return startCopy(seconds, [&]() noexcept {
        leaveParent(writes);
        act();
        std::fflush(stdout);
        _exit(0);
    });
}

int CopiedGame::playInCopy(unsigned seconds, const std::function<void()>& act) {
    const std::string writes = folder.string() + "-copy";
    int status = -1;
    waitpid(start(seconds, writes, act), &status, 0);
    fs::remove_all(writes);
    return status;
}

void CopiedGame::startNext() {
    const Copy copy = std::move(waiting.front());
    waiting.pop_front();
    constexpr unsigned longest = 900;  // seconds
    const std::string writes = folder.string() + "-copy" + std::to_string(++m_started);
    m_running[start(longest, writes, copy.act)] = {copy.ended, writes};
}

void CopiedGame::awaitOne() {
    int status = 0;
    const auto copy = m_running.extract(wait(&status));
    if (!copy) return;
    fs::remove_all(copy.mapped().writes);
    copy.mapped().ended(status);
}

void CopiedGame::playWaiting(size_t atOnce) {
    while (!waiting.empty() || !m_running.empty())
        if (!waiting.empty() && m_running.size() < atOnce)
            startNext();
        else
            awaitOne();
}
