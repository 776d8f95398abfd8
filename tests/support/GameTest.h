// The whole game with its servers: a device, screens without a window, and frames that the test runs one by
// one.
//
//     TEST_F(GameTest, a_rename_shows_at_once) {
//         enterMainCity();
//         receive(renamed("Tilda"));
//         …
#pragma once

#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <functional>
#include <optional>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "engine/base/Time.h"
#include "engine/java/Java.h"
#include "server/Clock.h"
#include "server/SampleServer.h"
#include "tests/support/Defeat.h"
#include "tests/support/Requests.h"
#include "tests/support/ScreenTest.h"

class GameTest : public ScreenTest {
protected:
    GameTest();
    ~GameTest() override;

    // Runs frames of the game and, in each of them, a step of the server.
    void frame(int count = 1);
    std::function<void()> beside;  // called before each frame
    // Runs frames until the condition is true. After 5,000 of them it fails, and prints in which state the
    // game is.
    template <class Condition>
    testing::AssertionResult until(Condition condition) {
        for (int i = 0; i < 5'000; ++i) {
            if (condition()) return testing::AssertionSuccess();
            frame();
        }
        return timedOut();
    }

    // Logs in: from the start of the game, or from the state in which the last test has left it.
    void login();
    void enterMainCity();
    using ScreenTest::tap;
    void tap(engine::Point at);  // the server gets the requests at once
    // Taps twice. After each tap `between` frames pass, in which the server can answer.
    void doubleTap(BaseFrame* screen, const std::string& path);
    void doubleTap(const D_Control* control, int between = 9) { tapQuickly(control, 2, between); }
    void tapQuickly(const D_Control* control, int taps, int between = 9);
    // Taps a control again and again until `next` can be tapped, and some times more, as a hurried player
    // does. With `underOtherThumb`, two thumbs tap in turns.
    void tapAhead(const D_Control* control, const D_Control* next, int between = 12,
                  const D_Control* underOtherThumb = nullptr);
    // Sets the addresses at which the game looks for its configuration.
    void configure(const std::vector<std::string>& services);

    // Ends the battle of this screen, and returns to the town before the server has sent the result. From
    // then on it sends no result of any battle.
    void leaveWithoutResult(BaseFrame* battle);

    // The kind of the alert that is shown, or 0. `pressOk` taps its OK button.
    static int alert();
    static void pressOk();
    static void payNow();  // waits until the price can be confirmed, and confirms it

    // Handles a message as if the game server had sent it.
    template <MessageRecord Record>
    static void receive(const Record& record) {
        Messages::dispatch(Message(record));
    }
    // The latest request with this record that the server has got; all zeros: none.
    template <MessageRecord Record>
    Record lastRequest(Number<Record> id = {}) const {
        Record last{};
        for (const SampleServer::Request& request : server.requests)
            if (request.id == id)
                std::memcpy(static_cast<void*>(&last), request.bytes.data(),
                            std::min(sizeof last, request.bytes.size()));
        return last;
    }

    struct Device : engine::JavaHost {
        std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                              const std::vector<engine::JavaValue>&) override;
        std::string version = "1.2.0", name = "a device";
    } device;
    std::filesystem::path folder;  // the folder in which the game writes
    SampleServer server;
    const std::function<void(uint16_t)> logUnknown = Messages::unknown;
    const double longestWait = sample::longestWait;    // restored at the end, as tests may change it
    std::string serverAddress = server.httpAddress();  // the address of the sample server
    GameLogic* game = GameLogic::Instance();
    Player* player = GetMainPlayer();

private:
    testing::AssertionResult timedOut() const;
};
