// The functions that the Java side calls by their exported names.
#include <algorithm>
#include <cstdlib>
#include <functional>
#include <utility>
#include <vector>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/java/Java.h"
#include "engine/java/Jni.h"

using engine::fromJava;

namespace {

// Whether the game is starting. Its screens have no layouts yet.
bool isStarting() { return Stage::Instance()->isEntered() && !GameLogic::Instance()->IsInited(); }

// Calls that have arrived from Java while the game starts, in their order. Only the main thread uses them.
std::vector<std::function<void()>> waiting;

void runWaiting() {
    if (isStarting()) return engine::runOnMainThread(runWaiting);
    for (const auto& call : std::exchange(waiting, {})) call();
}

// Runs a call that has arrived from Java on the main thread, once the game has started.
void deliver(std::function<void()> call) {
    engine::deliver([call = std::move(call)] {
        if (waiting.empty() && !isStarting()) return call();
        if (waiting.empty()) engine::runOnMainThread(runWaiting);
        waiting.push_back(call);
    });
}

// Calls the listener of an event, or logs the event's name if it has none. Looks the listener up on the main
// thread, where listeners are set.
template <class... Parameters, class... Args>
void tell(const char* name, std::function<void(Parameters...)> JavaEvents::*event, Args... args) {
    deliver([=] {
        if (auto& listener = javaEvents().*event)
            listener(args...);
        else
            engine::log("java: nobody listens to %s yet", name);
    });
}

constexpr jint Succeeded = 1;

int64_t number(const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); }

}  // namespace

// Begins a function that Java calls as InvokeHelper.name. It gets `env`, and the parameters behind the name.
#define FROM_JAVA(Result, name, ...)                                                                       \
    extern "C" JNIEXPORT Result JNICALL Java_com_InvokeHelper_##name([[maybe_unused]] JNIEnv* env, jclass, \
                                                                     ##__VA_ARGS__)

// The start waits for these two.
FROM_JAVA(void, DoInit) { engine::deliver(GameLogic::FilesReady); }
FROM_JAVA(void, HUBKInited) { engine::deliver(GameLogic::HUBK_Inited); }

// Questions from Java, answered at once from a copy that the stage updates in every frame
FROM_JAVA(jint, GetState) { return javaAnswers().gameState; }
FROM_JAVA(jstring, MainPlayerName) { return engine::toJava(env, javaAnswers().playerName); }
FROM_JAVA(jstring, AccountAccessKey) { return engine::toJava(env, javaAnswers().accessKey); }
FROM_JAVA(jstring, GetWritablePath) { return engine::toJava(env, javaAnswers().writablePath); }
FROM_JAVA(jstring, GetGameSrvIP) { return engine::toJava(env, javaAnswers().gameServer); }
FROM_JAVA(jstring, GetGameSrvPort) {
    return engine::toJava(env, std::to_string(javaAnswers().gameServerPort));
}
FROM_JAVA(jstring, GetVekId) { return engine::toJava(env, std::to_string(javaAnswers().userId)); }
FROM_JAVA(jstring, GetVelmoraZoneID) { return engine::toJava(env, javaAnswers().partnerZone); }

// Accounts. The third text of `LoginGame` isn't used.
FROM_JAVA(void, LoginGame, jstring userId, jstring accessKey, jstring, jstring bound) {
    deliver([user = fromJava(env, userId), key = fromJava(env, accessKey),
             bound = number(fromJava(env, bound)) == 1] {
        GameLogic::Instance()->DirectLogin(user, key, bound);
    });
}
FROM_JAVA(void, GMailToken, jstring token) {
    tell("GMailToken", &JavaEvents::googleToken, fromJava(env, token));
}
FROM_JAVA(void, GMailTokenImpower) { tell("GMailTokenImpower", &JavaEvents::googlePermissionNeeded); }
FROM_JAVA(void, GMailAccountName, jstring account, jstring token) {
    tell("GMailAccountName", &JavaEvents::googleAccount, fromJava(env, account), fromJava(env, token));
}
FROM_JAVA(void, ThirdLogin, jstring url) { tell("ThirdLogin", &JavaEvents::thirdLogin, fromJava(env, url)); }
FROM_JAVA(void, BindAccount, jstring url) {
    tell("BindAccount", &JavaEvents::accountBound, fromJava(env, url));
}
FROM_JAVA(void, SwitchAccount, jstring url) {
    tell("SwitchAccount", &JavaEvents::accountSwitched, fromJava(env, url));
}
FROM_JAVA(void, AccountOpError, jstring text) {
    tell("AccountOpError", &JavaEvents::accountError, fromJava(env, text));
}
// Java passes the id of the game last, the listener gets it first.
FROM_JAVA(void, onVKLoginBack, jstring key, jstring id, jstring gameId) {
    tell("onVKLoginBack", &JavaEvents::vkLogin, fromJava(env, gameId), fromJava(env, key), fromJava(env, id));
}
FROM_JAVA(void, ShowDiffAccountFrame, jint kind) {
    deliver([kind] { GameLogic::Instance()->ShowDiffAccountFrame(uint8_t(kind)); });
}

// Windows over the game
FROM_JAVA(void, WebColosed) {
    deliver([] { PlatformImpl::getInstance()->WebColosedNotice(); });
}
FROM_JAVA(void, onPlacementShowLoadingFrame) {
    deliver([] { PlatformImpl::getInstance()->ShowMask(); });
}
FROM_JAVA(void, onPlacementCloseLoadingFrame) {
    deliver([] { PlatformImpl::getInstance()->HideMask(); });
}
FROM_JAVA(void, onPlacementContentStatus, jint status) {
    tell("onPlacementContentStatus", &JavaEvents::offerStatus, int(status));
}

// Purchases and rewards
FROM_JAVA(void, onVerifyPurchaseBack, jint status, jstring productId) {
    if (status != Succeeded) return;
    int product = int(number(fromJava(env, productId)));
    engine::log("============== Java_com_InvokeHelper_onVerifyPurchaseBack:%d ==================", product);
    tell("onVerifyPurchaseBack", &JavaEvents::purchaseVerified, product);
}
FROM_JAVA(void, onInviteFriendCallBack, jint result) {
    if (result == Succeeded) tell("onInviteFriendCallBack", &JavaEvents::friendsInvited);
}
FROM_JAVA(void, CompleteCorvastTaskCallback) {
    tell("CompleteCorvastTaskCallback", &JavaEvents::corvastTaskDone);
}
FROM_JAVA(void, onOfflineNotifyReceiverCallBack, jstring userId) {
    deliver([id = fromJava(env, userId)] { PlatformImpl::getInstance()->onOfflineNotifyReceiver(id); });
}

// Friends and voice messages
FROM_JAVA(void, onVKInviteFriendBack, jstring friends) {
    tell("onVKInviteFriendBack", &JavaEvents::vkFriends, fromJava(env, friends));
}
FROM_JAVA(void, SendVoiceData, jbyteArray clip, jint length, jint duration) {
    auto bytes = fromJava(env, clip);
    bytes.resize(std::min(size_t(std::max(length, 0)), bytes.size()));
    engine::log("voice: recorded %zu bytes", bytes.size());
    tell("SendVoiceData", &JavaEvents::voiceRecorded, bytes, int(duration));
}
FROM_JAVA(void, PassVolume, jint volume) { tell("PassVolume", &JavaEvents::recordingVolume, int(volume)); }
FROM_JAVA(void, PlayVoiceEndCallback) { tell("PlayVoiceEndCallback", &JavaEvents::voicePlayed); }

// The partner's edition
FROM_JAVA(void, LoginVelmora, jstring openId, jstring accessToken, jstring pf, jstring pfKey,
          jstring payToken, jstring flag) {
    std::vector<std::string> values;
    for (jstring text : {openId, accessToken, pf, pfKey, payToken}) values.push_back(fromJava(env, text));
    tell("LoginVelmora", &JavaEvents::partnerLogin, values, int(number(fromJava(env, flag))));
}
FROM_JAVA(void, RefreshCash) { tell("RefreshCash", &JavaEvents::partnerCash); }
FROM_JAVA(void, ShowLoginVelmoraBtn, jboolean shown) {
    tell("ShowLoginVelmoraBtn", &JavaEvents::partnerLoginButton, shown == JNI_TRUE);
}
FROM_JAVA(void, SetVelmoraShareRet, jboolean /* not used */, jint result) {
    tell("SetVelmoraShareRet", &JavaEvents::partnerShared, int(result));
}
FROM_JAVA(void, onGameSNSReddot, jboolean shown) {
    tell("onGameSNSReddot", &JavaEvents::partnerRedDot, shown == JNI_TRUE);
}
