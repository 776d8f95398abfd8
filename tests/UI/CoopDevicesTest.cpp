// A battle of two teammates on two devices: both games and the server compute the same rounds with the same
// hits.
#include <fcntl.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <fstream>
#include <map>
#include <optional>

#include "Classes/Auth/VekUms.h"
#include "Classes/Battle/CoopField.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Time.h"
#include "server/Coop.h"
#include "server/Feature.h"
#include "tests/UI/CoopTest.h"

namespace {

// --- Checksums of all frames, by round

using Checksums = std::map<int, CoopField::Checksums>;

void save(const std::string& file, const Checksums& checksums) {
    std::ofstream out(file);
    for (const auto& [round, frames] : checksums) {
        out << round << ' ' << frames.size();
        for (uint64_t frame : frames) out << ' ' << frame;
        out << '\n';
    }
}
Checksums load(const std::string& file) {
    Checksums checksums;
    std::ifstream in(file);
    for (size_t round, count; in >> round >> count;) {
        auto& frames = checksums[int(round)];
        frames.resize(count);
        for (uint64_t& frame : frames) in >> frame;
    }
    return checksums;
}

// Compares the checksums of all frames up to the end of each round on the server.
void expectSame(const Checksums& games, const Checksums& servers) {
    ASSERT_FALSE(servers.empty());
    for (const auto& [round, frames] : servers) {
        const CoopField::Checksums& seen = games.contains(round) ? games.at(round) : CoopField::Checksums();
        ASSERT_GE(seen.size(), frames.size()) << "round " << round;
        const auto differs = std::mismatch(frames.begin(), frames.end(), seen.begin()).first;
        EXPECT_EQ(differs, frames.end()) << "round " << round << ", frame " << differs - frames.begin();
    }
}

// --- The second device is a process of its own, which runs the test `plays_along`. It runs one frame for
// each byte that it receives, and returns the byte.

// An environment variable with what the second process needs: the number of its socket, the address of the
// server, and the file for its checksums.
constexpr char Handover[] = "COOP_SECOND_DEVICE";

class SecondDevice {
public:
    explicit SecondDevice(const std::string& serverAddress) {
        int ends[2];
        socketpair(AF_UNIX, SOCK_STREAM, 0, ends);
        fcntl(ends[0], F_SETFD, FD_CLOEXEC);
        m_socket = ends[0];
        const std::string given = std::to_string(ends[1]) + ' ' + serverAddress + ' ' + m_file;
        setenv(Handover, given.c_str(), 1);
        // The second process runs only its own test, even if this one was started as a part of several.
        for (const char* share : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(share);
        const char* arguments[] = {"second-device", "--gtest_also_run_disabled_tests",
                                   "--gtest_filter=CoopPartner.*", nullptr};
        posix_spawn(&m_process, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ);
        unsetenv(Handover);
        close(ends[1]);
    }
    ~SecondDevice() { finish(); }
    // Lets the second device run a frame, and waits for its end.
    void frame() {
        char byte = 0;
        ASSERT_TRUE(write(m_socket, &byte, 1) == 1 && read(m_socket, &byte, 1) == 1)
            << "the second device is gone";
    }
    // Ends the second process, and returns its checksums. Returns none if it has ended before.
    Checksums finish() {
        if (m_socket < 0) return {};
        close(std::exchange(m_socket, -1));
        int status = 0;
        waitpid(m_process, &status, 0);
        EXPECT_EQ(status, 0);
        return load(m_file);
    }

private:
    const std::string m_file = testing::TempDir() + "second-device";
    pid_t m_process = 0;
    int m_socket = -1;
};

// The game on the second device.
struct CoopPartner : CoopTest {
    CoopPartner() {
        const char* given = getenv(Handover);
        if (!given) return;
        std::istringstream(given) >> socket >> serverAddress >> file;
        device.name = "another device";
        VekUms::Instance().addresses = {serverAddress};
        configure({serverAddress});
    }
    // Runs a frame. Returns false once the first device has closed the connection.
    bool next() {
        char byte;
        if (read(socket, &byte, 1) != 1) return false;
        frame();
        return write(socket, &byte, 1) == 1;
    }
    int socket = -1;
    std::string file;
};

// The game on the first device.
struct CoopDevicesTest : CoopTest {
    ~CoopDevicesTest() override { beforeFrame = nullptr; }

    void startSecondDevice() {
        second.emplace(serverAddress);
        beforeFrame = [this] { second->frame(); };
    }
    // Opens a room, and begins a battle there once the second player has accepted the invitation.
    void beginTogether() {
        chooseHeroes();
        mode->Show(MultiBattleFrame::FromElsewhere);
        tap(mode, RoomButton);
        ASSERT_TRUE(until([&] { return room->IsShow(); }));
        EXPECT_EQ(lengthOf(Requests::OpenCoopRoom), 40u);
        // Repeats the invitation, since the servers refuse it as long as the second game isn't online.
        ASSERT_TRUE(until([&, waits = 0]() mutable {
            constexpr int64_t power = 0;
            constexpr bool fromGuild = false;
            usleep(1'000);
            if (++waits % 100 == 0) MultiPve_RequestInviteFriend(coopRoom->id, sample::Pim, power, fromGuild);
            return coopRoom->mayStart();
        }));
        tap(room, "CanvasRight.StartCanvas");
        ASSERT_TRUE(until([&] { return game->GetState() == StateCoopRoom; }));
    }
    // Plays until the condition is true, or the server has ended the battle.
    testing::AssertionResult fightUntil(auto condition) {
        return until([&] {
            fight();
            return condition() || battle->serverEnded();
        });
    }
    testing::AssertionResult fightThroughRound(size_t round) {
        return fightUntil([&] { return sample::coopChecksums(server.account()).size() >= round; });
    }
    // Plays all further rounds to the report.
    void fightToReport(size_t nextRound) {
        for (size_t round = nextRound; !battle->serverEnded(); ++round) ASSERT_TRUE(fightThroughRound(round));
        ASSERT_TRUE(until([&] {
            fight();
            return report->IsShow();
        }));
    }
    // Turns a card, which is free. The server's answer is lost, but after a while the player can turn the
    // card again.
    void turnCard() {
        ASSERT_EQ(battle->rewards().size(), 6u);
        const std::string card = "RewardCanvas.CanvasItem_3";
        const auto* cell = control<D_Control>(report, card);
        ASSERT_TRUE(until([&] { return cell->IsVisibleEx() && isShown(report, "ExitBtn"); }));
        server.answer(Requests::TurnCoopCard, [this](const SampleServer::Request& asked) {
            if (server.count(Requests::TurnCoopCard) > 1) passOn(asked);
        });
        tap(report, card);
        ASSERT_TRUE(until([&] { return server.count(Requests::TurnCoopCard) == 1; }));
        RequestLock::advance(16);   // seconds: the lock has opened
        engine::Time::step(6'000);  // ms: an equal request may be sent again
        frame(5);                   // the server says that it is still there
        tap(report, card);
        EXPECT_TRUE(until(
            [&] { return server.count(Requests::TurnCoopCard) == 2 && isShown(report, card + ".Face"); }));
    }
    // Returns to the room. The servers get the request twice.
    void returnToRoom() {
        server.answer(Requests::RepeatCoop, [this](const SampleServer::Request& asked) {
            for (int i = 0; i < 2; ++i) passOn(asked);
        });
        tap(report, "ExitBtn");
        EXPECT_TRUE(until([&] { return room->IsShow(); }));
        EXPECT_EQ(lengthOf(Requests::RepeatCoop), 56u);
    }

    // Returns the length of the first request with this number.
    size_t lengthOf(uint16_t id) const {
        const auto request = std::ranges::find(server.requests, id, &SampleServer::Request::id);
        return request == server.requests.end() ? 0 : request->bytes.size();
    }
    // Passes a request on to the servers' own handler.
    void passOn(const SampleServer::Request& asked) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(asked.bytes.data());
        sample::answerRequest(server.account(), Message({bytes, asked.bytes.size()}));
    }

    std::optional<SecondDevice> second;
};

}  // namespace

TEST_F(CoopPartner, DISABLED_plays_along) {
    ASSERT_GE(socket, 0) << "two_games_and_the_server_see_the_same_hits_on_any_connection starts it";
    login();
    bool isReady = false;
    while (next()) {
        // During a change of the game state rooms can't be opened.
        if (!invitations->coop().empty() && isWhereRoomsOpen() && !room->IsShow()) {
            chooseHeroes();
            mode->join(invitations->coop().front().id);
        }
        if (room->IsShow() && !std::exchange(isReady, true)) tap(room, "CanvasRight.StartCanvas");
        if (game->GetState() == StateCoopRoom) fight();
    }
    save(file, battle->field().checksums());
}

TEST_F(CoopDevicesTest, two_games_and_the_server_see_the_same_hits_on_any_connection) {
    enterMainCity();
    constexpr uint8_t anyRace = 1;
    RequestProtectorActivate(anyRace);  // a guardian joins the battle
    startSecondDevice();
    ASSERT_NO_FATAL_FAILURE(beginTogether());

    // The teammate receives each frame 200 frames late. In the second round he receives nothing for three
    // seconds, then his connection is cut.
    SampleServer::Link& link = server.links[sample::Pim];
    link = {.delay = 6'667, .jitter = 400};
    ASSERT_TRUE(fightThroughRound(1));
    constexpr int wellInto = 300;  // frames
    ASSERT_TRUE(fightUntil([&] { return battle->round() == 2 && battle->releasedFrame() > wellInto; }));
    link = {.jitter = 100, .pausedUntil = sample::now() + 3'000};
    ASSERT_TRUE(fightUntil([&] { return sample::now() > link.pausedUntil; }));
    link.cut = true;
    ASSERT_TRUE(fightThroughRound(2));
    EXPECT_EQ(lengthOf(Requests::PlaceInCoop), 56u);
    EXPECT_GT(server.count(Requests::Resume), 0);

    ASSERT_NO_FATAL_FAILURE(fightToReport(3));
    frame(300);  // until the slower game has reached the end, too
    const Checksums servers = sample::coopChecksums(server.account());
    EXPECT_GE(servers.size(), 3u);
    expectSame(battle->field().checksums(), servers);
    beforeFrame = nullptr;
    expectSame(second->finish(), servers);

    ASSERT_NO_FATAL_FAILURE(turnCard());
    // Both return to their room, where neither is ready yet.
    EXPECT_TRUE(coopRoom->mayStart());
    returnToRoom();
    EXPECT_FALSE(coopRoom->mayStart());
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(mode->GetOtherPlayerInfo().userId, sample::Pim);
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(room->IsShow());
}
