// Whatever a server sends, the game must not crash. For each round the running game is forked, so that a
// crash needs no new login. The copy receives changed messages of the sample servers and random ones with
// known numbers, while time passes and random places are tapped.
//
// FUZZ_SECONDS sets how long each scene is tried, FUZZ_SEED the first seed. Before a release, use 600 seconds
// and a new seed.
#include <sys/socket.h>
#include <sys/stat.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <random>
#include <vector>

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
#include "tests/fuzz/Settings.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

// What a copy did when it crashed.
struct BlackBox {
    uint32_t frames = 0;               // frames since the copy was made
    uint32_t size = 0;                 // size of the message that the copy handled; 0: none
    uint8_t message[MaxMessage] = {};  // the bytes of this message
    uint64_t messages = 0;             // how many hostile messages all copies have got

    std::string describe() const {
        const std::string when = " in frame " + std::to_string(frames);
        if (!size) return when + ", while time passes";
        MsgHead head;
        std::memcpy(&head, message, sizeof head);
        return when + ", while it hears " + std::to_string(head.id) + " of " + std::to_string(size) +
               " bytes";
    }
};

// Replaces the copy's sockets, so that its requests don't reach the servers of its parent.
void cutOff() {
    int ends[2];
    // Without new sockets this round can't be played, which is no fault of the game.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends)) _exit(0);
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
        const int file = std::atoi(entry.path().filename().c_str());
        struct stat info {};
        if (file != ends[0] && file != ends[1] && !fstat(file, &info) && S_ISSOCK(info.st_mode))
            dup2(ends[0], file);
    }
}

struct HostileServer : GameTest {
    HostileServer() {
        server.sent = [this](const std::string& message) { real.push_back(message); };
        enterMainCity();
    }
    ~HostileServer() override { server.sent = nullptr; }  // the servers still send while the game closes

    // --- In a copy

    std::string invent(Dice& dice) const {
        static const std::vector<uint16_t> ids = Messages::ids();
        if (!dice(4)) return madeUp(ids[dice(ids.size())], dice);
        return damaged(real[dice(real.size())], dice);
    }
    void receiveHostile(const std::string& message) const {
        box->size = uint32_t(message.size());
        std::memcpy(box->message, message.data(), message.size());
        ++box->messages;
        Messages::dispatch(messageOf(message));
        box->size = 0;
    }
    static void tapAnywhere(Dice& dice) {
        const engine::Point at{float(dice(WindowWidth)), float(dice(WindowHeight))};
        constexpr int finger = 1;
        for (auto phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
            engine::TouchDispatcher::dispatch(phase, finger, at);
    }

    // Receives hostile messages for two seconds of the game, and ends the process.
    [[noreturn]] void playRound(uint32_t seed) const {
        cutOff();
        Dice dice(seed);
        for (box->frames = 0; box->frames < 2 * FramesASecond; ++box->frames) {
            for (size_t count = dice(8); count; --count) receiveHostile(invent(dice));
            if (!dice(3)) tapAnywhere(dice);
            frames();
        }
        _exit(0);
    }

    // --- In the parent process

    // A copy doesn't have the game's other threads. If one of them had just locked the allocator, the copy
    // waits for ever, which is no fault of the game.
    static bool hasHungAtLock(int status, const rusage& used) {
        return WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM && used.ru_utime.tv_sec < 1;
    }

    void attack() {
        takeAllTime();
        ASSERT_FALSE(real.empty());
        constexpr int mostCrashes = 3;
        constexpr unsigned longestRound = 40;  // seconds
        const TimeToTry time;
        uint32_t seed = firstSeed();
        for (int crashes = 0; crashes < mostCrashes && !time.isOver();) {
            rusage used{};
            const int status = statusOfCopy(
                longestRound, [&] { playRound(seed); }, &used);
            if (hasHungAtLock(status, used)) continue;  // the round is repeated
            if (status) {
                ++crashes;
                ADD_FAILURE() << "FUZZ_SEED=" << seed << " ends with status " << status << box->describe();
            }
            ++seed;
        }
        std::printf("%llu hostile messages up to FUZZ_SEED=%u\n",
                    static_cast<unsigned long long>(box->messages), seed);
    }

    std::vector<std::string> real;  // all messages that the servers have sent
    const Shared<BlackBox> box;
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
    constexpr int64_t anyTown = sample::FirstSimulated + 5;
    constexpr int fromNoScreen = 0;
    player->VisitPlayer(anyTown, fromNoScreen);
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
    // Until the servers have told the game that the player has no guild.
    until([] { return Guild::record().guildId == NoGuild; });
    constexpr int banner = 37, neededPower = 500;
    RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
    ASSERT_TRUE(until([] { return Guild::isLeader(); }));
    GetConsortiaPlayer()->GoToDomain(Guild::record());
    ASSERT_TRUE(until([] { return GetConsortiaPlayer()->isOpen(); }));
    attack();
}

// Each copy logs in for the first time, and gets other messages between those of the login: the town has no
// map yet. Together the copies get every known number once.
TEST_F(GameTest, a_hostile_server_does_not_crash_the_first_login) {
    takeAllTime();
    std::vector<uint16_t> ids = Messages::ids();
    std::ranges::shuffle(ids, std::mt19937(firstSeed()));
    constexpr size_t most = 30;       // how many messages a copy gets
    constexpr unsigned longest = 40;  // seconds
    for (size_t first = 0; first < ids.size(); first += most) {
        const auto begin = ids.begin() + ptrdiff_t(first);
        const std::vector<uint16_t> added(begin, begin + ptrdiff_t(std::min(most, ids.size() - first)));
        const int status = statusOfCopy(longest, [&] {
            server.replaceMessage = [next = added.begin(),
                                     end = added.end()](const std::string& real) mutable {
                std::vector<std::string> all{real};
                if (next != end) all.push_back(filled(*next++));
                return all;
            };
            login();
            constexpr int enough = 1'000;  // frames; some messages end the login
            for (int i = 0; i < enough && game->GetState() != StateMainCity; ++i) {
                usleep(1'000);  // the HTTP client has a thread of its own
                frame();
            }
            frame(10);
            _exit(0);
        });
        EXPECT_EQ(status, 0) << "FUZZ_SEED=" << firstSeed() << ", after some of "
                             << testing::PrintToString(added);
    }
}

}  // namespace
