// Whatever a server sends, the game must not crash. For each round the running game is forked, so that a
// crash needs no new login. The copy receives changed messages of the sample servers and random ones with
// known numbers, while time passes and random places are tapped.
//
// FUZZ_SECONDS sets how long each scene is tried, FUZZ_SEED the first seed. Before a release, use 600 seconds
// and a new seed.
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/stat.h>

#include <chrono>
#include <csignal>
#include <filesystem>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "engine/scene/Touch.h"
#include "server/World.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"
#include "tests/fuzz/MadeUp.h"
#include "tests/support/GameTest.h"

namespace {

// What a copy did when it crashed.
struct BlackBox {
    uint32_t round = 0, size = 0;
    uint8_t message[MaxMessage] = {};
    uint32_t frames = 0;
    uint64_t messages = 0;  // of all rounds
};

struct HostileServer : GameTest {
    HostileServer() {
        server.sent = [this](const std::string& message) { real.push_back(message); };
        box = static_cast<BlackBox*>(
            mmap(nullptr, sizeof(BlackBox), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
        enterMainCity();
    }
    ~HostileServer() override {
        server.sent = nullptr;  // the servers still send while the game closes
        munmap(box, sizeof(BlackBox));
    }

    // Replaces the copy's sockets, so that its requests don't reach the servers of its parent.
    static void cutOff() {
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends)) _exit(0);
        for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
            const int file = std::atoi(entry.path().filename().c_str());
            struct stat info {};
            if (file != ends[0] && file != ends[1] && !fstat(file, &info) && S_ISSOCK(info.st_mode))
                dup2(ends[0], file);
        }
    }

    std::string invent(Dice& dice) const {
        static const std::vector<uint16_t> ids = Messages::ids();
        if (!dice(4)) return madeUp(ids[dice(ids.size())], dice);
        return damaged(real[dice(real.size())], dice);
    }

    // Runs in a copy: receives hostile messages for two seconds of the game, and ends the process.
    [[noreturn]] void playRound(uint32_t round) {
        cutOff();
        Dice dice(round);
        box->round = round;
        for (box->frames = 0; box->frames < 60; ++box->frames) {
            for (size_t i = dice(8); i; --i) {
                const std::string message = invent(dice);
                box->size = uint32_t(message.size());
                std::memcpy(box->message, message.data(), message.size());
                ++box->messages;
                Messages::dispatch(
                    Message({reinterpret_cast<const uint8_t*>(message.data()), message.size()}));
            }
            box->size = 0;
            if (!dice(3)) {
                const engine::Point at{float(dice(1024)), float(dice(768))};
                for (auto phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
                    engine::TouchDispatcher::dispatch(phase, 1, at);
            }
            frames();
        }
        _exit(0);
    }

    void attack() {
        takeAllTime();
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(setting("FUZZ_SECONDS", 3));
        auto round = uint32_t(setting("FUZZ_SEED", 1));
        ASSERT_FALSE(real.empty());
        for (int crashes = 0; crashes < 3 && std::chrono::steady_clock::now() < end; ++round) {
            rusage used{};
            const int status = statusOfCopy(
                40, [&] { playRound(round); }, &used);
            if (!status) continue;
            // The copy doesn't have the game's other threads. If one of them had just locked the allocator,
            // the copy waits for ever: that is no failure, and the round is repeated.
            if (WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM && used.ru_utime.tv_sec < 1) {
                --round;
                continue;
            }
            ++crashes;
            MsgHead head{};
            std::memcpy(&head, box->message, sizeof head);
            ADD_FAILURE() << "FUZZ_SEED=" << round << " ends with status " << status << " in frame "
                          << box->frames
                          << (box->size ? ", while it hears " + std::to_string(head.id) + " of " +
                                              std::to_string(box->size) + " bytes"
                                        : std::string(", while time passes"));
        }
        std::printf("%llu hostile messages up to FUZZ_SEED=%u\n",
                    static_cast<unsigned long long>(box->messages), round);
    }

    std::vector<std::string> real;
    BlackBox* box;
};

TEST_F(HostileServer, does_not_crash_the_town) { attack(); }

TEST_F(HostileServer, does_not_crash_a_raid) {
    player->AttackPlayer(Player::Anybody);
    ASSERT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    attack();
}

TEST_F(HostileServer, does_not_crash_the_layout_editor) {
    game->SetGameState(StateLayoutEdit);
    frame(5);
    attack();
}

TEST_F(HostileServer, does_not_crash_a_visit) {
    player->VisitPlayer(sample::FirstSimulated + 5, 0);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    attack();
}

TEST_F(HostileServer, does_not_crash_the_sand_table) {
    player->GoToPuzzle();
    ASSERT_TRUE(until([] { return GetPuzzlePlayer()->IsOperateable(); }));
    attack();
}

TEST_F(HostileServer, does_not_crash_the_moor) {
    Player_Uncharted::Instance()->GoToUncharted();
    ASSERT_TRUE(until([] { return Player_Uncharted::Instance()->IsActive(); }));
    frame(60);
    attack();
}

TEST_F(HostileServer, does_not_crash_the_guilds_domain) {
    until([] { return Guild::record().guildId == NoGuild; });
    constexpr int banner = 37, neededPower = 500;
    RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
    ASSERT_TRUE(until([] { return Guild::isLeader(); }));
    GetConsortiaPlayer()->GoToDomain(Guild::record());
    ASSERT_TRUE(until([] { return GetConsortiaPlayer()->isOpen(); }));
    attack();
}

}  // namespace
