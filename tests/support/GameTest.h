// The whole game with its servers: a device, screens without a window, and frames that the test runs one by
// one. This header also includes what most of its tests need.
//
//     TEST_F(GameTest, a_rename_shows_at_once) {
//         enterMainCity();
//         receive(renamed("Tilda"));
//         …
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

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

    // Runs frames of the game and, in each of them, a step of the server. The server doesn't run during
    // `frames`, `seconds` and other functions of `ScreenTest`.
    void frame(int count = 1);
    std::function<void()> beforeFrame;  // `frame` calls this before each frame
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
    // Tap a control twice, or several times. After each tap `between` frames pass, in which the server can
    // answer.
    void doubleTap(BaseFrame* screen, const std::string& path);
    void doubleTap(const D_Control* control, int between = 9) { tapQuickly(control, 2, between); }
    void tapQuickly(const D_Control* control, int taps, int between = 9);
    // Taps a control again and again until `next` can be tapped, and some times more, as a hurried player
    // does. With `underOtherThumb`, two thumbs tap in turns: the second one taps that control.
    void tapAhead(const D_Control* control, const D_Control* next, int between = 12,
                  const D_Control* underOtherThumb = nullptr);
    // Sets the addresses of the servers at which the game looks for its configuration, in this order.
    void configure(const std::vector<std::string>& services);

    // Ends the battle of this screen, and returns to the town before the server has sent the result. From
    // then on it sends no result of any battle.
    void leaveWithoutResult(BaseFrame* battle);

    static int alert();     // the kind of the alert that is shown (Alerts.h), or 0
    static void pressOk();  // presses OK in the alert
    static void payNow();   // waits until the price can be confirmed, and confirms it

    // Handles a message as if the game server had sent it.
    template <MessageRecord Record>
    static void receive(const Record& record) {
        Messages::dispatch(Message(record));
    }

    // Takes the place of the Java side, and answers the game's calls.
    struct Device : engine::JavaHost {
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& values) override;
        std::string version = "1.2.0";  // version of the installed game
        std::string name = "a device";  // by this name the servers find the guest's account again
    } device;
    std::filesystem::path folder;  // the folder in which the game writes
    SampleServer server;
    std::string serverAddress = server.httpAddress();
    GameLogic* game = GameLogic::Instance();
    Player* player = GetMainPlayer();

private:
    testing::AssertionResult timedOut() const;

    // Values that tests change. They are restored at the end.
    const std::function<void(uint16_t)> m_unknownBefore = Messages::unknown;
    const double m_longestWaitBefore = sample::longestWait;
};
