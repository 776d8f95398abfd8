#include <cstdlib>
#include <filesystem>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

using namespace std::string_literals;

namespace {

struct AudioManagerTest : testing::Test {
    std::string root = testing::TempDir() + "audio/";
    std::vector<std::string> before = engine::searchPaths();
    AudioManager audio;

    AudioManagerTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        engine::Audio::end();  // another test may have found none
        engine::setSearchPaths({root});
        engine::makeFolder(root + "sound");
        engine::writeFile(
            root + "sound/a.wav",
            "RIFF\x28\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\4\0\0\0\x80\x80\x80\x80"s);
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

TEST_F(AudioManagerTest, effects_with_a_gap_keep_it) {
    EXPECT_GT(audio.PlayEffect(7), 0);
    engine::Time::step(500);
    EXPECT_EQ(audio.PlayEffect(7), 0);
    engine::Time::step(300);
    EXPECT_GT(audio.PlayEffect(7), 0);
    EXPECT_GT(audio.PlayEffect(158), 0);
    EXPECT_GT(audio.PlayEffect(158), 0);
}

TEST_F(AudioManagerTest, silence_has_many_reasons) {
    EXPECT_EQ(audio.PlayEffect(9), -1);
    EXPECT_EQ(audio.PlayEffect(10), -1);
    g_bLowConfig = true;
    EXPECT_EQ(audio.PlayEffect(158), -1);
    g_bLowConfig = false;
    g_strDeviceInfo = "XR-K4417";
    EXPECT_EQ(audio.PlayEffect(158), -1);
    g_strDeviceInfo.clear();
    audio.SetPlayEffectAudion(false, false);
    EXPECT_EQ(audio.PlayEffect(158), -1);
}

}  // namespace
