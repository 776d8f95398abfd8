// Calls between the game and Java, in both directions. Both sides find each other's methods by name, so that
// only these tests notice a wrong letter.
#include <dlfcn.h>

#include <chrono>
#include <sstream>
#include <thread>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/device/JavaBridge.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/MainThread.h"
#include "engine/files/Files.h"
#include "engine/render/Viewport.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "engine/text/TextField.h"
#include "tests/java/Machine.h"

namespace {

struct Java : testing::Test {
    ~Java() override {
        javaEvents() = {};
        engine::viewport = {};
    }
    // Calls a native method of GameRenderer.java.
    void renderer(const char* method, const char* signature = "()V",
                  const std::vector<jvalue>& arguments = {}) {
        jclass type = java.env->FindClass("com/GameRenderer");
        java.env->CallStaticVoidMethodA(type, java.env->GetStaticMethodID(type, method, signature),
                                        arguments.data());
    }
    Machine& java = Machine::get();
};

// In this test, each method of InvokeHelper.java returns true, this number, or a text that ends in the
// method's name.
constexpr int javaNumber = 7;

TEST_F(Java, every_java_method_that_the_game_calls_exists) {
    const std::string s = "x", secret = "é😀";
    const std::vector<uint8_t> clip = {1, 255};
    EXPECT_EQ(android_GetMacAddress(), "é😀 getMacAddress");
    EXPECT_EQ(android_GetSBCode(3, secret, s), "é😀 GetSBCode");
    EXPECT_EQ(java.last(), "GetSBCode[3, é😀, x]");
    EXPECT_EQ(android_getCurrentMemory(), javaNumber);
    EXPECT_TRUE(android_isAmazon());
    EXPECT_TRUE(android_TrackingFBEvent(4, 0.5f, s));
    EXPECT_EQ(java.last(), "trackingFBEvent[4, 0.5, x]");
    EXPECT_TRUE(android_PlayVoice(clip, 2));
    EXPECT_EQ(java.last(), "PlayVoice[[1, -1], 2]");

    const bool found[] = {!android_GetMacAddressEx().empty(),
                          !android_MobileInfo().empty(),
                          !android_MobileVersion().empty(),
                          android_MobileKernelVersion() == javaNumber,
                          !android_GameVersion().empty(),
                          !android_GetAppID().empty(),
                          !android_GetAndroidId().empty(),
                          !android_getAppPackageName().empty(),
                          !android_getSysLanguage().empty(),
                          android_setLanguage(1),
                          android_ApkExpansionFileExist(1),
                          android_isDownApkExpansion(),
                          android_RegistSDKUid(1),
                          android_SetGameState(1),
                          android_ExitGame(),
                          android_BuyItem(s, s),
                          android_BuyItemThird(s),
                          android_OpenBrowserSkip(s),
                          android_BrowserToJump(s),
                          android_browserToMarket(s),
                          android_IsInstalled(s),
                          android_RegisterGCM(s),
                          android_IsRegisterGCM(),
                          android_UnRegisterGCM(),
                          android_RegGeTui(s),
                          android_ThridLogin(),
                          android_GMail(),
                          android_GMailToken(s),
                          android_BindAccount(),
                          android_SwitchAccount(),
                          android_ShowBBS(),
                          android_TapjoyLink(s, 1),
                          android_TapjoyOffer(s),
                          android_TapcashOffer(s),
                          android_SupersonicOffer(s),
                          android_AdxChannelInfo(1),
                          android_InviteFriend(s, s),
                          android_InviteOldFriend(s, s),
                          android_VKLogin(),
                          android_VKInviteFriend(),
                          android_VKFriendInvited(1),
                          android_vkIsLogin(),
                          android_SetUserDetails(s, s),
                          android_openLiveWebcast(s, 1, s),
                          android_TrackingAFEvent(s, s),
                          android_checkVoicePermission(),
                          android_StartRecordVoice(),
                          android_EndRecordVoice(1),
                          android_Play_VoiceFile(s),
                          android_InvokerCorvastTask(),
                          !android_VEKMetaConfigDecryptor(s).empty(),
                          android_BuyVelmoraItem(s, s, 1),
                          android_TumletLogin(),
                          android_KXLogin(),
                          android_LaunchKX(),
                          android_LaunchZQ(),
                          android_KXShare(s, s, s),
                          android_KXShareWithPhoto(s),
                          android_TumlixShare(s, s, s),
                          android_TumlixShareWithPhoto(s),
                          android_isInstallZQ(),
                          android_isInstallKX(),
                          !android_GetChannelId().empty(),
                          !android_GetRegisterChannelId().empty(),
                          android_Cancellation(),
                          android_DiffAccount() == javaNumber,
                          android_onGameSNSInit(s, s),
                          android_onGameSNSClick()};
    for (size_t i = 0; i < std::size(found); ++i) EXPECT_TRUE(found[i]) << "entry " << i << " of the list";
}

TEST_F(Java, missing_and_failing_methods_return_defaults) {
    EXPECT_EQ(JavaBridge::ask<std::string>("noSuchMethod"), "");
    EXPECT_EQ(JavaBridge::ask<int>("getMacAddress"), 0);  // another type
    EXPECT_FALSE(JavaBridge::tell("throwsAlways"));
    EXPECT_TRUE(android_isAmazon());  // no exception is left pending
}

TEST_F(Java, secrets_are_encrypted_with_a_key_of_the_device) {
    EXPECT_EQ(engine::protectText("secret"), "");  // no key store yet
    jclass keys = java.env->FindClass("com/DeviceKeys");
    java.env->CallStaticVoidMethod(keys, java.env->GetStaticMethodID(keys, "install", "()V"));

    const std::string text = "access key é😀", kept = engine::protectText(text);
    EXPECT_GT(kept.size(), text.size());
    EXPECT_EQ(kept.find("access"), std::string::npos);
    EXPECT_NE(kept, engine::protectText(text));
    EXPECT_EQ(java.env->CallStaticIntMethod(keys, java.env->GetStaticMethodID(keys, "count", "()I")), 1);
    EXPECT_EQ(engine::unprotectText(kept), text);

    std::string changed = kept;
    changed.back() = changed.back() == '0' ? '1' : '0';
    EXPECT_EQ(engine::unprotectText(changed), "");
    EXPECT_EQ(engine::unprotectText("plain text"), "");
}

TEST_F(Java, the_device_reports_its_folders_and_screen_and_shows_its_keyboard) {
    renderer("nativePrepare", "(Ljava/lang/String;Ljava/lang/String;)V",
             {Machine::text("/app/base.apk/assets"), Machine::text("/data/é")});
    EXPECT_EQ(engine::searchPaths(), std::vector<std::string>{"/app/base.apk/assets/"});
    EXPECT_EQ(engine::writablePath(), "/data/é/");
    EXPECT_EQ(engine::Director::dotsPerInch(), 420);
    renderer("nativeCutOut", "(II)V", {Machine::number(70), Machine::number(0)});
    EXPECT_EQ(D_UI::Instance()->GetScreenOffsetL(), 70);

    const engine::Ptr<engine::TextField> field = engine::TextField::create("Arial", 20);
    for (int touch : {1, 2}) {  // the player may have hidden the keyboard since
        android_isAmazon();
        field->attachWithIME();
        EXPECT_EQ(java.last(), "showKeyboard true") << touch;
    }
    field->detachWithIME();
    EXPECT_EQ(java.last(), "showKeyboard false");
    engine::hostFolders(".", ".");
}

TEST_F(Java, a_fast_display_does_not_speed_up_the_game) {
    const auto begun = std::chrono::steady_clock::now();
    for (int frame = 0; frame < 4; ++frame) renderer("nativeRender");
    EXPECT_GE(std::chrono::steady_clock::now() - begun, std::chrono::milliseconds(99));  // three times 1/30 s
}

// A folding phone is opened while the game runs: the game is scaled, with bars above and below it.
TEST_F(Java, on_a_surface_of_another_size_touches_reach_what_the_player_sees) {
    struct Idle : engine::Application {
        void launched() override {}
        void background() override {}
        void foreground() override {}
    };
    struct Finger : engine::Ref, engine::TouchDelegate {
        bool touchBegan(engine::Touch* touch) override {
            place = touch->getLocation();
            return false;
        }
        engine::Point place;
    } finger;
    constexpr bool swallows = false;
    engine::TouchDispatcher::add(&finger, 0, swallows);
    engine::hostInit(2000, 900,
                     []() -> std::unique_ptr<engine::Application> { return std::make_unique<Idle>(); });
    renderer("nativeInit", "(II)V", {Machine::number(1000), Machine::number(1000)});
    const jvalue x{.f = 250}, y{.f = 375};  // the game has the rows 275 to 725
    renderer("nativeTouch", "(IIFF)V",
             {Machine::number(engine::TouchDispatcher::Down), Machine::number(1), x, y});
    renderer("nativeCutOut", "(II)V", {Machine::number(70), Machine::number(0)});
    renderer("nativeRender");
    EXPECT_EQ(engine::Director::winSize(), (engine::Size{2000, 900}));
    EXPECT_EQ(finger.place, (engine::Point{500, 700}));  // from the bottom
    EXPECT_EQ(D_UI::Instance()->GetScreenOffsetL(), 140);
    engine::TouchDispatcher::remove(&finger);
    engine::hostEnd();
}

TEST_F(Java, every_native_method_of_the_java_side_exists) {
    std::istringstream names(java.ask("natives"));
    int count = 0;
    for (std::string name; std::getline(names, name); ++count)
        EXPECT_TRUE(dlsym(RTLD_DEFAULT, ("Java_com_" + name).c_str())) << name;
    EXPECT_EQ(count, 48);
}

TEST_F(Java, every_callback_reaches_the_game) {
    // The values that have arrived, each followed by ";"; "!" for a callback without values.
    std::string heard;
    auto text = [&](const std::string& t) { heard += t + ';'; };
    auto number = [&](int n) { heard += std::to_string(n) + ';'; };
    auto event = [&] { heard += "!;"; };
    JavaEvents& events = javaEvents();
    events.googleToken = events.thirdLogin = events.accountBound = events.accountSwitched =
        events.accountError = events.vkFriends = text;
    events.googlePermissionNeeded = events.friendsInvited = events.corvastTaskDone = events.voicePlayed =
        events.partnerCash = event;
    events.offerStatus = events.purchaseVerified = events.recordingVolume = events.partnerShared = number;
    events.partnerLoginButton = events.partnerRedDot = number;
    events.googleAccount = [&](const std::string& a, const std::string& b) { text(a + b); };
    events.vkLogin = [&](const std::string& a, const std::string& b, const std::string& c) {
        text(a + b + c);
    };
    events.partnerLogin = [&](const std::vector<std::string>& v, int flag) {
        text(v[0] + v[4]), number(flag);
    };

    const jvalue a = Machine::text("a😀"), b = Machine::text("b"), c = Machine::text("c"),
                 one = Machine::number(1), zero = Machine::number(0), yes{.z = JNI_TRUE};
    const char *nothing = "()V", *oneText = "(Ljava/lang/String;)V", *oneNumber = "(I)V";
    struct Case {
        const char *method, *signature;
        std::vector<jvalue> arguments;
        const char* expected;
    };
    const Case cases[] = {
        {"GMailToken", oneText, {a}, "a😀;"},
        {"GMailTokenImpower", nothing, {}, "!;"},
        {"GMailAccountName", "(Ljava/lang/String;Ljava/lang/String;)V", {a, b}, "a😀b;"},
        {"ThirdLogin", oneText, {b}, "b;"},
        {"BindAccount", oneText, {b}, "b;"},
        {"SwitchAccount", oneText, {b}, "b;"},
        {"AccountOpError", oneText, {b}, "b;"},
        {"onVKLoginBack", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V", {a, b, c}, "ca😀b;"},
        {"onPlacementContentStatus", oneNumber, {one}, "1;"},
        {"onVerifyPurchaseBack", "(ILjava/lang/String;)V", {one, Machine::text("42")}, "42;"},
        {"onVerifyPurchaseBack", "(ILjava/lang/String;)V", {zero, Machine::text("42")}, ""},
        {"onInviteFriendCallBack", oneNumber, {one}, "!;"},
        {"onInviteFriendCallBack", oneNumber, {zero}, ""},
        {"CompleteCorvastTaskCallback", nothing, {}, "!;"},
        {"onVKInviteFriendBack", oneText, {b}, "b;"},
        {"PassVolume", oneNumber, {one}, "1;"},
        {"PlayVoiceEndCallback", nothing, {}, "!;"},
        {"RefreshCash", nothing, {}, "!;"},
        {"ShowLoginVelmoraBtn", "(Z)V", {yes}, "1;"},
        {"SetVelmoraShareRet", "(ZI)V", {yes, one}, "1;"},
        {"onGameSNSReddot", "(Z)V", {yes}, "1;"},
    };
    for (const Case& call : cases) {
        heard.clear();
        java.call(call.method, call.signature, call.arguments);
        EXPECT_EQ(heard, call.expected) << call.method;
    }

    std::string sixTexts;
    for (int n = 0; n < 6; ++n) sixTexts += "Ljava/lang/String;";
    heard.clear();
    java.call("LoginVelmora", ("(" + sixTexts + ")V").c_str(), {a, b, b, b, c, Machine::text("5")});
    EXPECT_EQ(heard, "a😀c;5;");
}

// Java also sends a length. It is used only as far as the array has so many bytes.
TEST_F(Java, a_recording_is_not_read_past_its_end) {
    size_t size = 0;
    javaEvents().voiceRecorded = [&](const std::vector<uint8_t>& clip, int) { size = clip.size(); };
    const jvalue duration = Machine::number(1);
    for (auto [length, expected] : {std::pair{2, 2u}, {3, 3u}, {1000, 3u}, {-1, 0u}}) {
        jvalue clip;
        clip.l = engine::toJava(java.env, std::vector<uint8_t>{1, 2, 3});
        java.call("SendVoiceData", "([BII)V", {clip, Machine::number(length), duration});
        EXPECT_EQ(size, expected);
    }
}

TEST_F(Java, unknown_kinds_of_accounts_are_ignored) {
    constexpr int otherAccount = 2;
    for (int kind : {otherAccount, 0, 3}) java.call("ShowDiffAccountFrame", "(I)V", {Machine::number(kind)});
    EXPECT_EQ(GameLogic::Instance()->TakeDiffAccount(), otherAccount);
}

TEST_F(Java, java_can_ask_for_the_player_and_his_server) {
    updateJavaAnswers([](JavaAnswers& answers) {
        answers = {.gameState = 4,
                   .playerName = "Tilda",
                   .userId = 1001,
                   .accessKey = "key",
                   .gameServer = "10.0.0.1",
                   .gameServerPort = 7000,
                   .writablePath = "/data/",
                   .partnerZone = "3"};
    });
    EXPECT_EQ(java.ask("MainPlayerName") + java.ask("GetVekId") + java.ask("AccountAccessKey") +
                  java.ask("GetGameSrvIP") + java.ask("GetGameSrvPort") + java.ask("GetWritablePath") +
                  java.ask("GetVelmoraZoneID"),
              "Tilda1001key10.0.0.17000/data/3");
}

TEST_F(Java, callbacks_from_other_threads_wait_for_the_main_thread) {
    constexpr int sent = 9;
    int volume = 0;
    javaEvents().recordingVolume = [&](int v) { volume = v; };
    JavaVM* vm = nullptr;
    java.env->GetJavaVM(&vm);
    std::thread([&] {
        void* env = nullptr;
        vm->AttachCurrentThread(&env, nullptr);
        auto* other = static_cast<JNIEnv*>(env);
        other->CallStaticVoidMethod(java.helper, other->GetStaticMethodID(java.helper, "PassVolume", "(I)V"),
                                    sent);
        vm->DetachCurrentThread();
    }).join();
    EXPECT_EQ(volume, 0);
    engine::runMainThreadTasks();
    EXPECT_EQ(volume, sent);
}

}  // namespace
