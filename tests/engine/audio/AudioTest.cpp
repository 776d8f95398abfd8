// Music and sound effects, played without a loudspeaker.
#include <SDL_mixer.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/base/MainThread.h"
#include "engine/files/Files.h"

namespace {

// Half a second of silence.
std::string wav() {
    const uint32_t rate = 8000, size = rate / 2;
    const uint32_t formatSize = 16, uncompressed = 1, channels = 1, sampleBytes = 1;
    auto number = [](uint32_t n, int bytes) { return std::string(reinterpret_cast<const char*>(&n), bytes); };
    const std::string content = "WAVEfmt " + number(formatSize, 4) + number(uncompressed, 2) +
                                number(channels, 2) + number(rate, 4) + number(rate * sampleBytes, 4) +
                                number(sampleBytes, 2) + number(8 * sampleBytes, 2) + "data" +
                                number(size, 4) + std::string(size, '\x80');
    return "RIFF" + number(uint32_t(content.size()), 4) + content;
}

constexpr bool loops = true, once = false;

struct AudioTest : testing::Test {
    const std::string path = testing::TempDir() + "sound.wav", missing = path + "x";

    AudioTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        EXPECT_TRUE(engine::writeFile(path, wav()));
    }
    ~AudioTest() override {
        engine::Audio::end();
        engine::removeFile(path);
    }

    static int volume() {
        constexpr int unchanged = -1;
        return Mix_VolumeMusic(unchanged);
    }

    // Waits until music plays, since its file is opened in another thread. Returns false if none plays.
    static bool musicBegins() {
        for (int ms = 0; ms < 2'000 && !Mix_PlayingMusic(); ++ms) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::runMainThreadTasks();
        }
        return Mix_PlayingMusic() != 0;
    }
};

TEST_F(AudioTest, each_effect_has_a_handle_of_its_own) {
    const int first = engine::Audio::playEffect(path, loops), second = engine::Audio::playEffect(path, once);
    EXPECT_GE(first, 0);
    EXPECT_GT(second, first);
    engine::Audio::stopEffect(first);
    engine::Audio::stopEffect(first);
    engine::Audio::stopEffect(-1);
    EXPECT_EQ(engine::Audio::playEffect(missing, once), -1);
}

TEST_F(AudioTest, music_can_be_paused_before_its_file_has_been_opened) {
    engine::Audio::playMusic(path, loops);
    engine::Audio::pauseMusic();
    EXPECT_TRUE(musicBegins());
    EXPECT_TRUE(Mix_PausedMusic());
    engine::Audio::resumeMusic();
    EXPECT_FALSE(Mix_PausedMusic());
}

TEST_F(AudioTest, repeated_music_goes_on_when_it_is_played_again) {
    engine::Audio::playMusic(path, loops);
    EXPECT_TRUE(musicBegins());
    engine::Audio::playMusic(path, loops);
    EXPECT_TRUE(Mix_PlayingMusic());
}

TEST_F(AudioTest, music_fades_out_before_other_music_begins) {
    engine::Audio::playMusic(path, loops);
    EXPECT_TRUE(musicBegins());
    const int full = volume();
    engine::Audio::playMusic(missing, loops);
    int last = full;
    const auto changes = [&last](int sign, int frames) {
        for (; frames > 0; --frames) {
            engine::runMainThreadTasks();
            EXPECT_GT((volume() - last) * sign, 0);
            last = volume();
        }
    };
    constexpr int up = 1, down = -1;
    changes(down, 8);
    engine::Audio::playMusic(path, loops);  // the music that still plays goes on
    changes(up, 8);
    EXPECT_EQ(volume(), full);
    engine::Audio::playMusic(path, once);
    changes(down, 8);
    for (int frame = 0; frame < 4; ++frame) engine::runMainThreadTasks();
    EXPECT_TRUE(musicBegins());
    EXPECT_EQ(volume(), full);
    engine::Audio::playMusic(missing, loops);
    engine::Audio::stopMusic();  // the player has switched music off
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(AudioTest, music_that_was_stopped_does_not_begin_later) {
    engine::Audio::playMusic(path, loops);
    EXPECT_TRUE(musicBegins());
    engine::Audio::stopMusic();
    engine::Audio::playMusic(path, loops);
    engine::Audio::stopMusic();
    engine::Audio::playMusic(missing, loops);
    engine::Audio::end();  // waits for a file that is being opened
    engine::runMainThreadTasks();
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(AudioTest, sounds_can_be_stopped_again_and_again) {
    engine::Audio::playMusic(missing, loops);
    for (int i = 0; i < 3; ++i) {
        engine::Audio::stopMusic();
        engine::Audio::stopEffects();
    }
    engine::Audio::end();
    engine::Audio::end();
}

}  // namespace
