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

TEST(Audio, plays_existing_files_and_ignores_missing_ones) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    std::string path = testing::TempDir() + "sound.wav";
    ASSERT_TRUE(engine::writeFile(path, wav()));
    int first = engine::Audio::playEffect(path, true), second = engine::Audio::playEffect(path, false);
    EXPECT_GE(first, 0);
    EXPECT_GT(second, first);
    engine::Audio::stopEffect(first);
    engine::Audio::stopEffect(first);
    engine::Audio::stopEffect(-1);
    const auto plays = [] {
        for (int i = 0; i < 2000 && !Mix_PlayingMusic(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::runMainThreadTasks();
        }
        return Mix_PlayingMusic() != 0;
    };
    engine::Audio::playMusic(path, true);
    engine::Audio::pauseMusic();  // before it has been opened
    EXPECT_TRUE(plays());
    EXPECT_TRUE(Mix_PausedMusic());
    engine::Audio::resumeMusic();
    EXPECT_FALSE(Mix_PausedMusic());
    engine::Audio::playMusic(path, true);
    engine::Audio::stopMusic();
    engine::Audio::playMusic(path + "x", true);
    engine::Audio::end();  // waits for a file that is being opened
    engine::runMainThreadTasks();
    EXPECT_FALSE(Mix_PlayingMusic());

    EXPECT_EQ(engine::Audio::playEffect(path + "x", false), -1);
    engine::Audio::playMusic(path + "x", true);
    for (int i = 0; i < 3; ++i) engine::Audio::stopMusic(), engine::Audio::stopEffects();
    engine::Audio::end();
    engine::Audio::end();
    engine::removeFile(path);
}

}  // namespace
