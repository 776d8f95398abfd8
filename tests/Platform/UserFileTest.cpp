// The settings file: what it keeps between runs, and files that are old or damaged.
#include <json/json.h>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"

namespace {

// A device that protects texts by reversing them.
struct Phone : engine::JavaHost {
    std::optional<engine::JavaValue> call(const char*, const char*, const char*,
                                          const std::vector<engine::JavaValue>&) override {
        return {};
    }
    std::string protect(const std::string& text) override { return {text.rbegin(), text.rend()}; }
    std::string unprotect(const std::string& text) override { return protect(text); }
};

struct UserFileTest : GameTest {
    Phone phone;
    AuthManager& account = *AuthManager::Instance();
    AudioManager& audio = *AudioManager::Instance();

    UserFileTest() { engine::setJavaHost(&phone); }
    ~UserFileTest() override {
        forget();
        engine::setJavaHost(&device);
    }

    // Resets what the file stores, as if the game had just started.
    void forget() {
        player->SetUserId(0);
        player->userName.clear();
        account.Forget();
        account.isBound = false;
        account.keyTime = 0;
        constexpr bool on = true, save = false;
        audio.SetPlayBackgroundAudio(on, save);
        audio.SetPlayEffectAudion(on, save);
        g_bLowConfig = false;
        g_mapUserCacheData.clear();
    }
    static std::string path() { return engine::writablePath() + "user.tp"; }
    static std::string file() { return engine::readFile(path()).value_or(""); }
    static void write(const std::string& text) { engine::writeFile(path(), text); }
};

TEST_F(UserFileTest, settings_survive_a_restart_and_the_access_key_is_not_readable) {
    SaveLocalFile();
    EXPECT_EQ(file(), "");  // nobody is signed in
    player->SetUserId(1234567890123);
    player->userName = "a device";
    account.SetAccessKey("secret-key");
    account.isBound = true;
    constexpr bool off = false, save = true, dontSave = false;
    audio.SetPlayBackgroundAudio(off, dontSave);
    g_mapUserCacheData = {{5, {211, 241}}, {6, {}}};
    audio.SetPlayEffectAudion(off, save);
    EXPECT_EQ(file().find("secret-key"), std::string::npos);
    EXPECT_EQ(file().find('\n'), std::string::npos);

    forget();
    EXPECT_TRUE(_openLocalFile());
    EXPECT_EQ(player->GetUserId(), 1234567890123);
    EXPECT_EQ(player->userName, "a device");
    EXPECT_EQ(account.GetAccessKey(), "secret-key");
    EXPECT_TRUE(account.isBound);
    EXPECT_FALSE(audio.playsMusic());
    EXPECT_FALSE(audio.playsEffects());
    EXPECT_EQ(g_mapUserCacheData, (std::map<int64_t, std::set<int>>{{5, {211, 241}}, {6, {}}}));
}

TEST_F(UserFileTest, old_and_damaged_files_are_read_as_far_as_possible) {
    constexpr int day = 86'400;  // seconds; a key is used for 27 days
    const std::string now = std::to_string(engine::Time::calendar()),
                      old = std::to_string(engine::Time::calendar() - 28 * day);
    // Earlier versions stored the key as it is. The next time the file is saved, the key is encrypted.
    write(R"({"UserID":"77","Access":"plain","AccessKeyTime":)" + now + "}");
    EXPECT_TRUE(_openLocalFile());
    EXPECT_EQ(account.GetAccessKey(), "plain");
    SaveLocalFile();
    EXPECT_EQ(file().find("plain"), std::string::npos);

    // A player with a key that is too old has to log in anew.
    write(R"({"UserID":"77","Access":"plain","AccessKeyTime":)" + old + "}");
    EXPECT_TRUE(_openLocalFile());
    EXPECT_EQ(player->GetUserId(), 0);
    EXPECT_EQ(account.GetAccessKey(), "");

    // Values of a wrong type count as missing.
    write(
        R"({"UserID":77,"Access":[],"Bind":"x","BackgroundMusic":{},"HeroLock":[3,{"UserID":8}],"UserType":1e99})");
    EXPECT_TRUE(_openLocalFile());
    EXPECT_EQ(player->GetUserId(), 0);
    EXPECT_TRUE(audio.playsMusic());
    for (const char* broken : {"", "{", "[]", "7"}) {
        write(broken);
        EXPECT_FALSE(_openLocalFile()) << broken;
    }
}

TEST_F(UserFileTest, old_systems_start_with_the_low_configuration) {
    g_strDeviceSysVersion = "2.3.5";
    _openLocalFile();
    EXPECT_TRUE(g_bLowConfig);
    g_bLowConfig = false;
    g_strDeviceSysVersion = "2.3.6";
    _openLocalFile();
    EXPECT_FALSE(g_bLowConfig);
    g_strDeviceSysVersion.clear();
}

}  // namespace
