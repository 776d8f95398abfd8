// Which sounds and music are played, and when they are silent.
#include <SDL_mixer.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "Classes/Platform/Game.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

using namespace std::string_literals;

namespace {

enum Sound : uint16_t { Plain = 158, Spaced = 7, WithoutFile = 9, Unknown = 10 };

struct AudioManagerTest : testing::Test {
    std::string root = testing::TempDir() + "audio/";
    std::vector<std::string> before = engine::searchPaths();
    AudioManager audio;

    AudioManagerTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        engine::Audio::end();  // an earlier test may have started it without a device
        engine::setSearchPaths({root});
        engine::makeFolder(root + "sound");
        // A sound that lasts a tenth of a second.
        engine::writeFile(
            root + "sound/a.wav",
            "RIFF\x44\3\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\x20\3\0\0"s +
                std::string(800, '\x80'));
        engine::writeFile(root + "sound/sound.xml", R"(<Sound>
            <Group Type="1"><S ID="158" Path="sound/a.wav"/><S ID="7" TimeGap="1" Path="sound/a.wav;sound/a.wav"/></Group>
            <Group Type="2"><S ID="158" Path=""/><S ID="9" Path=""/></Group></Sound>)");
        EXPECT_TRUE(audio.Init());
    }
    ~AudioManagerTest() override {
        engine::Audio::end();
        engine::setSearchPaths(before);
        std::filesystem::remove_all(root);
        g_bLowConfig = false;
        g_strDeviceInfo.clear();
    }
};

TEST_F(AudioManagerTest, a_sound_with_a_time_gap_is_not_repeated_at_once) {
    engine::Time::step(0);  // stops the clock: on a busy machine the device opens slowly
    EXPECT_GT(audio.PlayEffect(Spaced), 0);
    engine::Time::step(500);
    EXPECT_EQ(audio.PlayEffect(Spaced), AudioManager::TooSoon);
    engine::Time::step(300);  // now 0.8 s after the first play; the gap is 0.7 s
    EXPECT_GT(audio.PlayEffect(Spaced), 0);
    EXPECT_GT(audio.PlayEffect(Plain), 0);
    EXPECT_GT(audio.PlayEffect(Plain), 0);
}

TEST_F(AudioManagerTest, music_starts_again_when_it_ends) {
    const auto plays = [] {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        engine::runMainThreadTasks();
        return Mix_PlayingMusic() != 0;
    };
    audio.PlayBackground(Plain, true);
    for (int i = 0; i < 2000 && !plays();) ++i;
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_TRUE(plays());
}

TEST_F(AudioManagerTest, sounds_are_silent_on_weak_devices_or_when_switched_off) {
    EXPECT_EQ(audio.PlayEffect(WithoutFile), AudioManager::NothingPlays);
    EXPECT_EQ(audio.PlayEffect(Unknown), AudioManager::NothingPlays);
    g_bLowConfig = true;
    EXPECT_EQ(audio.PlayEffect(Plain), AudioManager::NothingPlays);
    g_bLowConfig = false;
    g_strDeviceInfo = "XR-K4417";
    EXPECT_EQ(audio.PlayEffect(Plain), AudioManager::NothingPlays);
    g_strDeviceInfo.clear();
    audio.SetPlayEffectAudion(false, false);
    EXPECT_EQ(audio.PlayEffect(Plain), AudioManager::NothingPlays);
}

TEST_F(AudioManagerTest, a_repeated_sound_pauses_while_the_player_is_in_another_application) {
    constexpr int allChannels = -1;
    constexpr bool loops = true;
    const auto game = makeGame();
    EXPECT_GT(audio.PlayEffect(Plain, loops), 0);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));  // SDL can't pause in its first millisecond
    game->background();
    EXPECT_EQ(Mix_Paused(allChannels), 1);
    game->foreground();
    EXPECT_EQ(Mix_Paused(allChannels), 0);
}

}  // namespace
