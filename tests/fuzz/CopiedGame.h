// A game in its town whose process can be copied. Each copy has its own servers, its own connections to them,
// and a folder to write in.
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <filesystem>
#include <map>

#include "Classes/Auth/VekUms.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "tests/fuzz/Copy.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"
#include "tools/sheet/Play.h"

struct CopiedGame : GameTest {
    CopiedGame() {
        setenv("SDL_AUDIODRIVER", "none", 1);  // a copy would hang at a lock of the audio thread
        servers = [this] {
            server.step();
            usleep(50);  // the HTTP client has a thread of its own
        };
        enterMainCity();
        keepVideos();
    }
    ~CopiedGame() override { servers = nullptr; }

    // --- Before a copy is made, and in the copy
    static void prepareCopy() { engine::endFetches(); }  // a copy has no threads but the current one
    void beginCopy(const std::string& writes) {
        ownLinks();
        server.openNewPorts();
        serverAddress = server.httpAddress();
        VekUms::Instance().addresses = {serverAddress};
        configure({serverAddress});
        // Otherwise the copy would connect to the servers of its parent, which would take it for the player.
        game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
        NetMessage::Instance()->gameServer.port = server.gamePort();
        keepVideos();
        std::filesystem::copy(folder, writes, std::filesystem::copy_options::recursive);
        engine::hostFolders(shippedAssets(), writes);
        UIEffectPlayer::missing = {};
    }

private:
    void keepVideos() { clientConfig().videoPush = clientConfig().videoPull = serverAddress + "/video"; }
    // A copy shares the sockets of its parent. Replaces each pair between game and servers by a new one.
    static void ownLinks() {
        std::map<std::pair<uint16_t, uint16_t>, int> open;  // by their ports
        const auto port = [](int file, auto name) -> uint16_t {
            sockaddr_in address{};
            socklen_t size = sizeof address;
            return name(file, reinterpret_cast<sockaddr*>(&address), &size) ? 0 : ntohs(address.sin_port);
        };
        for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
            const int file = std::atoi(entry.path().filename().c_str());
            if (const uint16_t peer = port(file, getpeername)) open[{port(file, getsockname), peer}] = file;
        }
        for (const auto& [ports, file] : open) {
            const auto other = open.find({ports.second, ports.first});
            int ends[2];
            if (other == open.end() || ports.first > ports.second ||
                socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends))
                continue;
            const int files[] = {file, other->second};
            for (int side : {0, 1}) {  // copies the bytes that still wait in the old sockets
                char bytes[65'536];
                const ssize_t waits = recv(files[side], bytes, sizeof bytes, MSG_PEEK | MSG_DONTWAIT);
                if (waits > 0 && write(ends[1 - side], bytes, size_t(waits)) != waits) _exit(0);
            }
            for (int side : {0, 1}) {
                dup2(ends[side], files[side]);
                close(ends[side]);
            }
        }
    }
};
