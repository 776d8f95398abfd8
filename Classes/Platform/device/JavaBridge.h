// The static methods of the Java side, each under the name that the game uses for it. They are looked up on
// every call; one that is missing returns "", 0 or false. The C++ types of the arguments determine the Java
// signature, so they have to be exact.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/java/Java.h"

namespace JavaBridge {

// How a Java signature writes a type: mostly as one letter.
template <class T>
constexpr const char* letter = nullptr;
template <>
inline constexpr const char* letter<std::string> = "Ljava/lang/String;";
template <>
inline constexpr const char* letter<std::vector<uint8_t>> = "[B";
template <>
inline constexpr const char* letter<int> = "I";
template <>
inline constexpr const char* letter<float> = "F";
template <>
inline constexpr const char* letter<bool> = "Z";

// Calls a method of the class InvokeHelper. `result` is the letter of its result: "V" for none. Returns null
// if the method is missing or fails.
template <class... Args>
std::optional<engine::JavaValue> call(const char* method, const std::string& result, const Args&... args) {
    std::string signature = (std::string("(") + ... + letter<Args>)+")" + result;
    return engine::callJava("com/InvokeHelper", method, signature.c_str(), {engine::JavaValue(args)...});
}

// For methods with a result.
template <class Result, class... Args>
Result ask(const char* method, const Args&... args) {
    auto answer = call(method, letter<Result>, args...);
    auto value = answer ? std::get_if<Result>(&*answer) : nullptr;
    return value ? *value : Result();
}

// For methods without a result; returns whether the call succeeded.
template <class... Args>
bool tell(const char* method, const Args&... args) {
    return call(method, "V", args...).has_value();
}

}  // namespace JavaBridge

// PlatformImpl.h explains most of them, and their parameters.
inline std::string android_GetMacAddress() { return JavaBridge::ask<std::string>("getMacAddress"); }
inline std::string android_GetMacAddressEx() { return JavaBridge::ask<std::string>("getMacAddressEx"); }
inline std::string android_MobileInfo() { return JavaBridge::ask<std::string>("MobileInfo"); }
inline std::string android_MobileVersion() { return JavaBridge::ask<std::string>("getMobileVersion"); }
inline int android_MobileKernelVersion() { return JavaBridge::ask<int>("MobileKernelVersion"); }
inline std::string android_GameVersion() { return JavaBridge::ask<std::string>("GetGameVersion"); }
inline std::string android_GetAppID() { return JavaBridge::ask<std::string>("GetAppID"); }
inline std::string android_GetAndroidId() { return JavaBridge::ask<std::string>("GetAndroidId"); }
inline std::string android_getAppPackageName() { return JavaBridge::ask<std::string>("getAppPackageName"); }
inline std::string android_getSysLanguage() { return JavaBridge::ask<std::string>("getSysLanguage"); }
inline bool android_setLanguage(int language) { return JavaBridge::tell("setLanguage", language); }
inline int android_getCurrentMemory() { return JavaBridge::ask<int>("getCurrentMemory"); }
inline bool android_isAmazon() { return JavaBridge::ask<bool>("IsAmazon"); }
inline bool android_ApkExpansionFileExist(int fetch) {
    return JavaBridge::tell("IsExpansionFilesExisted", fetch);
}
inline bool android_isDownApkExpansion() { return JavaBridge::ask<bool>("IsDownApkExpansion"); }
inline bool android_RegistSDKUid(int userId) { return JavaBridge::tell("registerSDKUid", userId); }
inline bool android_SetGameState(int state) { return JavaBridge::tell("onGameStatusChange", state); }
inline bool android_ExitGame() { return JavaBridge::tell("ExitGame"); }
inline bool android_BuyItem(const std::string& productId, const std::string& userId) {
    return JavaBridge::tell("buyItem", productId, userId);
}
inline bool android_BuyItemThird(const std::string& key) { return JavaBridge::tell("buyItemThird", key); }
inline bool android_OpenBrowserSkip(const std::string& address) {
    return JavaBridge::tell("openBrowserSkip", address);
}
inline bool android_BrowserToJump(const std::string& address) {
    return JavaBridge::tell("browserToJump", address);
}
inline bool android_browserToMarket(const std::string& address) {
    return JavaBridge::tell("browserToGoogleMarket", address);
}
inline bool android_IsInstalled(const std::string& package) {
    return JavaBridge::ask<bool>("AppIsInstalled", package);
}
inline bool android_RegisterGCM(const std::string& userId) { return JavaBridge::tell("RegisterGCM", userId); }
inline bool android_IsRegisterGCM() { return JavaBridge::ask<bool>("IsRegisterGCM"); }
inline bool android_UnRegisterGCM() { return JavaBridge::tell("UnRegisterGCM"); }
inline bool android_RegGeTui(const std::string& userId) { return JavaBridge::tell("regGeTui", userId); }
inline bool android_ThridLogin() { return JavaBridge::ask<bool>("thirdLogin"); }
inline bool android_GMail() { return JavaBridge::tell("getGmail"); }
inline bool android_GMailToken(const std::string& account) { return JavaBridge::tell("getToken", account); }
inline bool android_BindAccount() { return JavaBridge::tell("bindingAccount"); }
inline bool android_SwitchAccount() { return JavaBridge::tell("cutoverAccount"); }
inline bool android_ShowBBS() { return JavaBridge::ask<bool>("showBBS"); }
inline bool android_TapjoyLink(const std::string& userId, int kind) {
    return JavaBridge::tell("tapjoyLink", userId, kind);
}
inline bool android_TapjoyOffer(const std::string& userId) {
    return JavaBridge::tell("TapjoyOfferVideo", userId);
}
inline bool android_TapcashOffer(const std::string& userId) {
    return JavaBridge::tell("TapcashOffer", userId);
}
inline bool android_SupersonicOffer(const std::string& userId) {
    return JavaBridge::tell("SupersonicOffer", userId);
}
inline bool android_AdxChannelInfo(int userId) { return JavaBridge::tell("SubmitAdxChannelInfo", userId); }
inline bool android_InviteFriend(const std::string& title, const std::string& text) {
    return JavaBridge::tell("onInviteClicked", title, text);
}
inline bool android_InviteOldFriend(const std::string& title, const std::string& text) {
    return JavaBridge::tell("onInviteOldClicked", title, text);
}
inline bool android_VKLogin() { return JavaBridge::tell("VKSDKLogin"); }
inline bool android_VKInviteFriend() { return JavaBridge::tell("VKSDKInviteFriend"); }
inline bool android_VKFriendInvited(int friendId) { return JavaBridge::tell("VKSDKFriendInvited", friendId); }
inline bool android_vkIsLogin() { return JavaBridge::ask<bool>("IsVkLogin"); }
inline bool android_SetUserDetails(const std::string& userId, const std::string& accessKey) {
    return JavaBridge::tell("setUserDetails", userId, accessKey);
}
inline bool android_openLiveWebcast(const std::string& userId, int language, const std::string& name) {
    return JavaBridge::tell("openLiveWebcast", userId, language, name);
}
inline bool android_TrackingFBEvent(int kind, float value, const std::string& parameters) {
    return JavaBridge::tell("trackingFBEvent", kind, value, parameters);
}
inline bool android_TrackingAFEvent(const std::string& name, const std::string& parameters) {
    return JavaBridge::tell("trackingAFEvent", name, parameters);
}
inline bool android_checkVoicePermission() { return JavaBridge::tell("checkVoicePermission"); }
inline bool android_StartRecordVoice() { return JavaBridge::tell("StartRecordVoice"); }
inline bool android_EndRecordVoice(int cancels) { return JavaBridge::tell("EndRecordVoice", cancels); }
inline bool android_PlayVoice(const std::vector<uint8_t>& clip, int length) {
    return JavaBridge::tell("PlayVoice", clip, length);
}
inline bool android_Play_VoiceFile(const std::string& path) {
    return JavaBridge::tell("PlayLocalVoiceFile", path);
}
inline bool android_InvokerCorvastTask() { return JavaBridge::tell("InvokerCorvastTask"); }
inline std::string android_GetSBCode(int kind, const std::string& a, const std::string& b) {
    return JavaBridge::ask<std::string>("GetSBCode", kind, a, b);
}
inline std::string android_VEKMetaConfigDecryptor(const std::string& text) {
    return JavaBridge::ask<std::string>("GetMetaConfigDecryptor", text);
}

// For the partner's edition.
inline bool android_BuyVelmoraItem(const std::string& productId, const std::string& userId, int price) {
    return JavaBridge::tell("buyItem", productId, userId, price);
}
inline bool android_TumletLogin() { return JavaBridge::tell("TumletLogin"); }
inline bool android_KXLogin() { return JavaBridge::tell("KXLogin"); }
inline bool android_LaunchKX() { return JavaBridge::tell("ToKxLogin"); }
inline bool android_LaunchZQ() { return JavaBridge::tell("ToZqLogin"); }
inline bool android_KXShare(const std::string& kind, const std::string& title, const std::string& text) {
    return JavaBridge::tell("KXShare", kind, title, text);
}
inline bool android_KXShareWithPhoto(const std::string& kind) {
    return JavaBridge::tell("KXShareWithPhoto", kind);
}
inline bool android_TumlixShare(const std::string& kind, const std::string& title, const std::string& text) {
    return JavaBridge::tell("TumlixShare", kind, title, text);
}
inline bool android_TumlixShareWithPhoto(const std::string& kind) {
    return JavaBridge::tell("TumlixShareWithPhoto", kind);
}
inline bool android_isInstallZQ() { return JavaBridge::ask<bool>("isInstallZQ"); }
inline bool android_isInstallKX() { return JavaBridge::ask<bool>("isInstallKX"); }
inline std::string android_GetChannelId() { return JavaBridge::ask<std::string>("GetChannelId"); }
inline std::string android_GetRegisterChannelId() {
    return JavaBridge::ask<std::string>("GetRegisterChannelId");
}
inline bool android_Cancellation() { return JavaBridge::tell("Cancellation"); }
inline int android_DiffAccount() { return JavaBridge::ask<int>("isDiffAccount"); }
inline bool android_onGameSNSInit(const std::string& userId, const std::string& name) {
    return JavaBridge::tell("onGameSNSInit", userId, name);
}
inline bool android_onGameSNSClick() { return JavaBridge::tell("onGameSNSClick"); }
