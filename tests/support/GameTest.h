// The whole game with its servers: a device, screens without a window, and frames stepped by hand.
//
//     TEST_F(GameTest, a_rename_shows_at_once) {
//         enterMainCity();
//         receive(renamed("Tilda"));
//         …
#pragma once

#include <unistd.h>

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

    // The stage drives the game, the servers take their turn in every frame.
    void frame(int count = 1);
    std::function<void()> beside;  // before each frame
    // Frames until it holds; after very many it fails, and says where the game is.
    template <class Condition>
    testing::AssertionResult until(Condition condition) {
        for (int i = 0; i < 5'000; ++i) {
            if (condition()) return testing::AssertionSuccess();
            frame();
        }
        return timedOut();
    }

    // From the very first frame, or from wherever the last test has left the game.
    void login();
    void enterMainCity();
    using ScreenTest::tap;
    void tap(engine::Point at);  // the servers hear of it at once
    // Two quick taps, so many frames apart, between which the servers have answered.
    void doubleTap(BaseFrame* screen, const std::string& path);
    void doubleTap(const D_Control* control, int between = 9) { tapQuickly(control, 2, between); }
    void tapQuickly(const D_Control* control, int taps, int between = 9);
    // He taps, and goes on where he is until the other one can be tapped there, and six times more; with two thumbs
    // in turns.
    void tapAhead(const D_Control* control, const D_Control* next, int between = 12,
                  const D_Control* underOtherThumb = nullptr);
    // Where the client looks for its configuration.
    void configure(const std::vector<std::string>& services);

    // He ends the battle of that screen, and goes home before the servers say what it has brought. From then on
    // they say nothing of any.
    void leaveWithoutResult(BaseFrame* battle);

    // The kind of the alert that is shown, 0 without one; its OK button.
    static int alert();
    static void pressOk();
    static void payNow();  // he reads what it costs, and agrees

    // As if the game server had sent it.
    template <MessageRecord Record>
    static void receive(const Record& record) {
        Messages::dispatch(Message(record));
    }

    struct Device : engine::JavaHost {
        std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                              const std::vector<engine::JavaValue>&) override;
        std::string version = "1.2.0", name = "a device";
    } device;
    std::filesystem::path folder;  // what the game may write
    SampleServer server;
    const std::function<void(uint16_t)> logUnknown = Messages::unknown;
    const double longestWait = sample::longestWait;    // a test may let things take longer
    std::string serverAddress = server.httpAddress();  // where the game goes
    GameLogic* game = GameLogic::Instance();
    Player* player = GetMainPlayer();

private:
    testing::AssertionResult timedOut() const;
};
