// Somebody plays through all of the game's modes, and on every step of the way the game is forked: in the
// copy he plays on, while what the servers answer comes changed in a field or two, twice or late, the link is
// cut and other accounts log in. The servers go on answering, so that whatever follows an answer is tried,
// too.
//
// FUZZ_SECONDS and FUZZ_SEED as in HostileServerTest.cpp; FUZZ_MODE names a single mode, with the same dice.
#include <netinet/in.h>
#include <sys/mman.h>
#include <sys/socket.h>

#include <chrono>
#include <filesystem>
#include <set>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/Trial.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/scene/Host.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace {

// What a copy was doing when it fell.
struct Diary {
    uint64_t spoilt = 0;  // messages, of all copies
    uint32_t frames = 0, count = 0;
    char last[6][80] = {};
};

struct HostileWalk : GameTest {
    HostileWalk() {
        setenv("SDL_AUDIODRIVER", "none", 1);  // its thread may hold a lock that a copy then waits for
        diary = static_cast<Diary*>(
            mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
        servers = [this] {
            server.step();
            usleep(50);  // the HTTP client has a thread of its own
        };
        server.sent = [this](const std::string& message) {
            if (real.size() < 5'000) real.push_back(message);
        };
        enterMainCity();
        clientConfig().videoPush = clientConfig().videoPull = valley + "/video";
    }
    ~HostileWalk() override {
        server.sent = nullptr;
        servers = nullptr;
        munmap(diary, sizeof(Diary));
    }

    // --- In the copy

    // It has the sockets of its parent. From now on its game and its servers have some of their own.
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
            for (int side : {0, 1}) {  // what is still on its way comes along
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

    std::string change(std::string message) {
        constexpr size_t head = sizeof(MsgHead);
        for (size_t fields = 1 + dice(2); fields && message.size() > head; --fields) {
            const size_t width = size_t(1) << dice(4);
            const size_t at = (head + dice(message.size() - head)) / width * width;
            if (at < head || at + width > message.size()) continue;
            uint64_t value = 0;
            std::memcpy(&value, message.data() + at, width);
            const uint64_t before = value;
            switch (dice(5)) {
                case 0: dice(2) ? ++value : --value; break;
                case 1: value = dice(2) ? 0 : ~uint64_t(0); break;
                case 2: value = uint64_t(1) << dice(width * 8); break;
                case 3: value = dice(60); break;
                default: {  // a number that means something elsewhere
                    const std::string& other = real[dice(real.size())];
                    if (other.size() >= head + width)
                        std::memcpy(&value, other.data() + (head + dice(other.size() - head - width + 1)),
                                    width);
                }
            }
            std::memcpy(message.data() + at, &value, width);
            uint16_t id = 0;
            std::memcpy(&id, message.data() + 2, 2);
            snprintf(diary->last[diary->count++ % std::size(diary->last)], sizeof diary->last[0],
                     "\n    %u: %lld becomes %lld at %zu (%zu bytes)", id, static_cast<long long>(before),
                     static_cast<long long>(value), at, width);
        }
        ++diary->spoilt;
        return message;
    }

    std::vector<std::string> spoil(const std::string& message) {
        switch (dice(64 >> rage)) {
            case 0:
            case 1:
            case 2: return {change(message)};
            case 3: return {message, message};
            case 4: return {message, change(message)};
            case 5: late.push_back(message); return {};
            default: return {message};
        }
    }

    void mischief() {
        if (!late.empty() && !dice(20)) {
            server.send(late.back());
            late.pop_back();
        }
        for (size_t i = dice(rage + 2); i > 1; --i) server.send(change(real[dice(real.size())]));
        if (!dice(400)) server.hangUp();
        if (!dice(800)) AuthManager::Instance()->ChangeAccountByGuest();
        if (!dice(6)) {
            const engine::Point at{float(dice(1024)), float(dice(768))};
            for (int phase : {0, 2}) engine::hostTouch(phase, 0, at.x, at.y);
        }
        server.step();
        if (!dice(4)) usleep(50);
    }

    [[noreturn]] void suffer(const Mode* mode, size_t step, uint32_t seed) noexcept {
        constexpr uint32_t life = 400;  // frames
        constexpr int patience = 40;
        dice = Dice(seed);
        rage = dice(4);
        ownLinks();
        std::filesystem::copy(folder, copy, std::filesystem::copy_options::recursive);
        engine::hostFolders(shippedAssets(), copy);
        UIEffectPlayer::missing = {};
        diary->count = diary->frames = 0;
        server.spoils = [this](const std::string& message) { return spoil(message); };
        servers = [this] {
            if (++diary->frames > life) _exit(0);
            mischief();
        };
        for (;; mode = &modes::all()[dice(modes::all().size())], step = 0) {
            for (; step < mode->way.size(); ++step) ::until(mode->way[step], patience);
            for (int second = 0; second < 3; ++second) {
                modes::answer();
                modes::deploy();
                ::frames(20);
            }
            modes::goHome();
        }
    }

    // --- In its parent

    void attack(const Mode& mode, size_t step, uint32_t seed) {
        engine::endFetches();  // threads don't come along
        const int status = statusOfCopy(60, [&] {
            suffer(&mode, step, seed * 1'000 + uint32_t(step) * 50 + uint32_t(&mode - modes::all().data()));
        });
        std::filesystem::remove_all(copy);
        if (!status) return;
        std::string last;
        for (uint32_t i = 0; i < std::size(diary->last) && i < diary->count; ++i)
            last += diary->last[(diary->count - 1 - i) % std::size(diary->last)];
        ADD_FAILURE() << "FUZZ_SEED=" << seed << " FUZZ_MODE='" << mode.name << "' ends at step " << step
                      << " with status " << status << " in frame " << diary->frames
                      << "; the last changes, backwards:" << last;
        ++fallen;
    }

    // The whole way, in peace but for the copies. Some modes let nobody in more than a few times a day.
    void visit(const Mode& mode, uint32_t seed) {
        const bool wasThere = !visited.insert(&mode).second;
        Stage::Instance()->touchBegan(nullptr);  // somebody is still there
        for (size_t step = 0; step < mode.way.size() && goesOn(); ++step) {
            ::frames(10);
            attack(mode, step, seed);
            if (!::until(mode.way[step], modes::Patience)) {
                if (!wasThere) ADD_FAILURE() << mode.name << ": step " << step << " can't be taken";
                break;
            }
        }
        if (!goesOn()) return;
        const bool arrived =
            ::until([&] { return modes::answer(), game->GetState() == mode.state; }, modes::Patience);
        EXPECT_TRUE(arrived || wasThere) << mode.name;
        for (int second = 0; arrived && second < mode.seconds && goesOn(); ++second) {
            modes::deploy();
            ::frames(30);
            if (second % 4 == 1) attack(mode, mode.way.size() + size_t(second), seed);
        }
        EXPECT_TRUE(modes::goHome()) << mode.name;
    }

    bool goesOn() const { return std::chrono::steady_clock::now() < end && fallen < 10; }

    // A minute in CI: ctest gives a test two of them.
    const std::chrono::steady_clock::time_point end =
        std::chrono::steady_clock::now() + std::chrono::seconds(3 * setting("FUZZ_SECONDS", 3));
    const std::string copy = folder.string() + "-copy";  // what the copy may write
    Diary* diary;
    Dice dice;
    size_t rage = 0;  // 0 to 3
    std::vector<std::string> real, late;
    std::set<const Mode*> visited;
    int fallen = 0;
};

TEST_F(HostileWalk, finds_every_mode_standing) {
    takeAllTime();
    const char* only = std::getenv("FUZZ_MODE");
    Trial::keepQuiet();
    modes::goHome();
    modes::prepare();
    auto seed = uint32_t(setting("FUZZ_SEED", 1));
    for (; goesOn(); ++seed)
        for (const Mode& mode : modes::all())
            if (!mode.evening && (!only || !strcmp(only, mode.name)) && goesOn()) visit(mode, seed);
    std::printf("%llu spoilt messages up to FUZZ_SEED=%u\n", static_cast<unsigned long long>(diary->spoilt),
                seed);
}

}  // namespace
