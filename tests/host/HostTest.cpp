// The desktop program: its options, touch scripts, inaccurate thumbs, and the side that replaces Java.
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "Classes/Platform/base/JavaEvents.h"
#include "engine/base/MainThread.h"
#include "engine/base/Thumb.h"
#include "engine/scene/Director.h"
#include "engine/scene/Touch.h"
#include "host/Fingers.h"
#include "host/JavaSide.h"
#include "host/Options.h"
#include "tests/support/EngineTest.h"

namespace {

struct HostTest : EngineTest {
    std::string folder = testing::TempDir() + "host";
    const JavaEvents events = javaEvents();  // set again after the test

    ~HostTest() override {
        javaEvents() = events;
        Fingers::useThumbs(false, {});
        TouchScript::isLoading = {};
        TouchScript::open = {};
        std::filesystem::remove_all(folder);
    }
};

// Stores the points at which touches begin, move and end.
struct Finger : engine::Ref, engine::TouchDelegate {
    Finger() { engine::TouchDispatcher::add(this, 0, true); }
    ~Finger() override { engine::TouchDispatcher::remove(this); }
    bool touchBegan(engine::Touch* touch) override {
        seen.push_back(touch->getLocation());
        return true;
    }
    void touchMoved(engine::Touch* touch) override { seen.push_back(touch->getLocation()); }
    void touchEnded(engine::Touch* touch) override {
        seen.push_back(touch->getLocation());
        way = std::hypot(touch->getSpan().width, touch->getSpan().height);
    }
    std::vector<engine::Point> seen;
    float way = 0;  // the diagonal of the box around the last touch's path
};

// Calls a Java method that returns nothing, and lets the game handle what Java reports to it.
void tell(JavaSide& java, const char* method, const std::vector<engine::JavaValue>& arguments) {
    java.call("", method, "()V", arguments);
    engine::runMainThreadTasks();
}

}  // namespace

TEST_F(HostTest, wrong_options_are_named_in_one_line) {
    auto problem = [](std::vector<std::string> arguments) { return Options().read(arguments, {"gallery"}); };
    EXPECT_EQ(problem({"--headless", "--gallery", "--size", "1280x720", "--until", "4", "--seconds", "2.5"}),
              "");
    const std::vector<std::vector<std::string>> wrong = {{"--loud"},
                                                         {"--nodes"},
                                                         {"--size", "1280"},
                                                         {"--size", "0x0"},
                                                         {"--until", "4th"},
                                                         {"--seconds", "-1"},
                                                         {"--ahead", "-1"},
                                                         {"--seconds"},
                                                         {"--assets", "/no/such"},
                                                         {"--shot", "/no/such/a.png"},
                                                         {"--beside", "/no/such"},
                                                         {"--touch", "/no/such"}};
    for (const auto& arguments : wrong) {
        EXPECT_NE(problem(arguments), "") << arguments[0];
        EXPECT_EQ(problem(arguments).find('\n'), std::string::npos);
    }
}

TEST_F(HostTest, a_touch_script_plays_each_touch_at_its_frame) {
    Finger finger;
    TouchScript script;
    ASSERT_EQ(script.read("# a remark\n\n2 drag 10 20 40 20 3\n"), "");
    std::vector<size_t> counts;
    EXPECT_FALSE(script.looksAt(0));
    EXPECT_TRUE(script.looksAt(1)) << "the finger finds what moves where it was";
    for (int i = 0; i < 7; ++i) {
        script.play(i);
        frame();
        counts.push_back(finger.seen.size());
    }
    EXPECT_EQ(counts, (std::vector<size_t>{0, 0, 1, 2, 3, 4, 4}));
    // Scripts count points from the top of the window, the game counts them from the bottom.
    const float y = engine::Director::winSize().height - 20;
    EXPECT_EQ(finger.seen.front(), (engine::Point{10, y}));
    EXPECT_EQ(finger.seen.back(), (engine::Point{40, y}));
}

// Each line counts its frames from the end of the previous one, and the script ends after the last one.
TEST_F(HostTest, a_script_can_arrive_line_by_line_while_the_game_runs) {
    Finger finger;
    TouchScript script;
    std::istringstream lines("1 tap 10 20\n2 tap 30 20\n");
    int frames = 0;
    for (; script.follow(lines, frames); ++frames) {
        script.play(frames);
        frame();
    }
    EXPECT_EQ(finger.seen.size(), 4u);  // each tap goes down and up
    EXPECT_EQ(frames, 9);               // the taps last from 1 to 3 and from 6 to 8
}

TEST_F(HostTest, a_line_that_opens_a_screen_waits_for_the_town_and_delays_the_next_lines) {
    std::string told;
    bool isLoading = true;
    TouchScript::isLoading = [&] { return isLoading; };
    TouchScript::open = [&](const std::string& screen) { told += screen; };
    TouchScript script;
    ASSERT_EQ(script.read("1 open Bag\n3 open Shop\n"), "");
    for (int i = 0; i < 10; ++i) {
        isLoading = i < 5;
        script.play(i);
        told += '.';  // stands for a frame
    }
    EXPECT_EQ(told, ".....Bag..Shop...");
}

TEST_F(HostTest, wrong_lines_of_a_script_are_refused) {
    for (const char* wrong : {"tap 1 2", "3 tap 1", "3 drag 1 2 3 4 0", "3 key home"})
        EXPECT_NE(TouchScript().read(wrong), "") << wrong;
}

TEST_F(HostTest, simulated_thumbs_land_beside_their_target_and_roll) {
    Finger finger;
    constexpr engine::Size game{1024, 768};
    constexpr float dragged = 20;
    Fingers::useThumbs(true, game);
    const engine::Point target{512, 384}, fromTop{target.x, game.height - target.y};
    using namespace engine::thumb;
    float farthest = 0;
    for (int tap = 0; tap < 100; ++tap) {
        finger.seen.clear();
        Fingers::tap(fromTop);
        frame();
        ASSERT_EQ(finger.seen.size(), 3u);  // the finger has touched, rolled and left the screen
        EXPECT_NEAR((finger.seen.back() - finger.seen.front()).length(), Millimetre, 0.01);
        farthest = std::max(farthest, (finger.seen.front() - target).length());
        EXPECT_LT(finger.way, Roll);
        // If the finger moves against the thumb's roll, its span still shows how far it was dragged.
        Fingers::touch(Down, 0, fromTop);
        Fingers::touch(Up, 0, fromTop + engine::Point{0, dragged});
        frame();
        EXPECT_GE(finger.way, Roll);
    }
    EXPECT_GT(farthest, 1.5f * Millimetre);
    EXPECT_LE(farthest, 2.01f * Millimetre);
}

TEST_F(HostTest, the_simulated_device_keeps_its_id_and_secrets_after_a_restart) {
    engine::JavaValue id;
    std::string kept;
    {
        JavaSide java(folder);
        id = *java.call("", "getMacAddressEx", "()Ljava/lang/String;", {});
        kept = java.protect("access key");
        EXPECT_EQ(java.protect("access key"), kept);
        EXPECT_EQ(kept.find("access"), std::string::npos);
    }
    JavaSide java(folder);
    EXPECT_EQ(*java.call("", "getMacAddressEx", "()Ljava/lang/String;", {}), id);
    EXPECT_EQ(java.unprotect(kept), "access key");
    EXPECT_EQ(java.unprotect("../../../../etc/hostname"), "");
    EXPECT_EQ(JavaSide(folder + "/other").unprotect(kept), "");
}

TEST_F(HostTest, java_methods_return_the_answers_that_were_set_or_zero) {
    JavaSide java(folder);
    java.answers["thirdLogin"] = [](const JavaSide::Call&) -> engine::JavaValue { return true; };
    EXPECT_EQ(*java.call("", "thirdLogin", "()Z", {}), engine::JavaValue(true));
    EXPECT_EQ(*java.call("", "neverHeardOf", "()I", {}), engine::JavaValue(0));
    EXPECT_EQ(java.calls.back().method, "neverHeardOf");
}

TEST_F(HostTest, the_simulated_device_invites_friends_when_the_player_agrees) {
    JavaSide java(folder);
    int invited = 0;
    javaEvents().friendsInvited = [&] { ++invited; };
    tell(java, "onInviteClicked", {std::string("a"), std::string("b")});
    EXPECT_EQ(invited, 1);
    std::function<void()> agree;
    java.ask = [&](uint32_t, auto then) { agree = then; };
    tell(java, "onInviteClicked", {std::string("a"), std::string("b")});
    EXPECT_EQ(invited, 1);  // the player hasn't answered yet, and the game goes on
    agree();
    EXPECT_EQ(invited, 2);
}

TEST_F(HostTest, the_simulated_device_records_a_voice_unless_it_is_cancelled) {
    JavaSide java(folder);
    std::vector<uint8_t> clip;
    javaEvents().voiceRecorded = [&](const std::vector<uint8_t>& recorded, int) { clip = recorded; };
    constexpr int cancelled = 1, finished = 0;
    tell(java, "EndRecordVoice", {cancelled});
    EXPECT_TRUE(clip.empty());
    tell(java, "EndRecordVoice", {finished});
    EXPECT_GT(clip.size(), 1'000u);
    EXPECT_EQ(std::string(clip.begin(), clip.begin() + 4), "RIFF");
}

TEST_F(HostTest, the_simulated_device_logs_no_keys) {
    JavaSide java(folder);
    testing::internal::CaptureStderr();
    tell(java, "browserToJump", {std::string("http://example.org/help?key=secret&id=1001")});
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("http://example.org/help"), std::string::npos);
    EXPECT_EQ(log.find("secret"), std::string::npos);
}
