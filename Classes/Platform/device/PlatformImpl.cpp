#include "Classes/Platform/device/PlatformImpl.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/device/JavaBridge.h"
#include "Classes/Platform/device/Mask.h"
#include "Classes/Platform/device/WebAddress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"

namespace {

// The language's code in addresses of web pages.
const char* languageCode() {
    constexpr uint8_t otherFrench = 18;  // a second number of French, which this edition doesn't use
    switch (g_Lang) {
        case Language::Chinese: return "tw";
        case Language::French:
        case otherFrench: return "fr";
        case Language::German: return "de";
        case Language::Russian: return "ru";
        case Language::Japanese: return "jp";
        case Language::SimplifiedChinese: return "cn";
        case Language::Spanish: return "es";
        default: return "en";
    }
}

std::string userId() { return std::to_string(me()); }

template <class... Args>
void tell(const std::function<void(Args...)>& listener, Args... args) {
    if (listener) listener(args...);
}

}  // namespace

PlatformImpl::PlatformImpl() = default;
PlatformImpl::~PlatformImpl() = default;

PlatformImpl* PlatformImpl::getInstance() {
    static PlatformImpl platform;
    return &platform;
}

// --- Device and identity

std::string PlatformImpl::MobileInfo() { return android_MobileInfo(); }
std::string PlatformImpl::MobileVersion() { return android_MobileVersion(); }
int PlatformImpl::MobileKernelVersion() { return android_MobileKernelVersion(); }
std::string PlatformImpl::GameVersion() { return android_GameVersion(); }
std::string PlatformImpl::GetMacAddress() { return android_GetMacAddress(); }
std::string PlatformImpl::GetMacAddressEx() {
    if (m_StrMacEx.empty()) m_StrMacEx = android_GetMacAddressEx();
    return m_StrMacEx;
}
std::string PlatformImpl::GetAndroidId() { return android_GetAndroidId(); }
std::string PlatformImpl::GetAppID() { return android_GetAppID(); }
std::string PlatformImpl::GetAppPackageName() { return android_getAppPackageName(); }
int PlatformImpl::GetCurrentMemory() { return android_getCurrentMemory(); }
bool PlatformImpl::IsAmazon() { return android_isAmazon(); }
void PlatformImpl::ApkExpansionFileExist(int fetch) { android_ApkExpansionFileExist(fetch); }
bool PlatformImpl::IsDownApkExpansion() { return !IsVelmoraVersion() && android_isDownApkExpansion(); }
void PlatformImpl::RegistSDKUid(int userId) { android_RegistSDKUid(userId); }
void PlatformImpl::SetUserDetails() {
    android_SetUserDetails(userId(), AuthManager::Instance()->GetAccessKey());
}
void PlatformImpl::SetGameState(int state) { android_SetGameState(state); }
void PlatformImpl::ExitGame() { android_ExitGame(); }

int PlatformImpl::getSysLanguage() {
    if (!g_bAmazonLanguage) return -1;
    static const std::map<std::string, int> languages = {
        {"en", Language::English}, {"fr", Language::French},   {"de", Language::German},
        {"ru", Language::Russian}, {"ja", Language::Japanese}, {"es", Language::Spanish},
        {"ko", Language::Korean},  {"it", Language::Italian}};
    auto language = languages.find(android_getSysLanguage());
    return language == languages.end() ? -1 : language->second;
}
void PlatformImpl::setLanguage(int language) { android_setLanguage(language); }

// --- Purchases

void PlatformImpl::BuyItem(int productId, int64_t userId) {
    // Until the store's window opens, another tap means the same purchase.
    constexpr double windowOpens = 2'000;  // ms
    static std::pair<int, int64_t> last;   // product, player
    static double lastTime = -windowOpens;
    const double now = engine::Time::now();
    if (last == std::pair(productId, userId) && now - lastTime < windowOpens) return;
    last = {productId, userId};
    lastTime = now;
    android_BuyItem(std::to_string(productId), std::to_string(userId));
}
void PlatformImpl::BuyItemThird(const std::string& key) { android_BuyItemThird(key); }
void PlatformImpl::BuyVelmoraItem(int productId, int64_t userId, float price) {
    android_BuyVelmoraItem(std::to_string(productId), std::to_string(userId), int(std::lround(price)));
}

// --- Web pages

// Cuts the parameters to the length that the pages accept, but not within an encoded "%C3".
static std::string cutParameters(const std::string& parameters) {
    constexpr size_t most = 511, escape = 3;
    if (parameters.size() <= most) return parameters;
    const size_t last = parameters.rfind('%', most - 1);
    return parameters.substr(0, last != parameters.npos && last + escape > most ? last : most);
}

std::string PlatformImpl::UrlAddParam(const std::string& address) {
    if (IsVelmoraVersion()) return address;
    const bool hasQuery = address.find('?') != std::string::npos;
    if (hasQuery && address.back() == '&') return address;

    // The player's key is added only for the publisher's own pages: with it, anybody could play in his name.
    const bool ours = isOwnPage(address);
    auto encoded = [](const std::string& text) { return AuthManager::UrlEncode(text); };
    const std::string version = encoded(GameVersion()), device = encoded(MobileInfo());
    const std::string parameters = engine::formatText(
        clientConfig().urlParameters, ours ? encoded(AuthManager::Instance()->GetAccessKey()) : "",
        ours ? userId() : "", encoded(myName()), version, device, encoded(MobileVersion()), device, version,
        languageCode());
    return address + (hasQuery ? '&' : '?') + cutParameters(parameters);
}

void PlatformImpl::BrowserToJump(const std::string& address) {
    const std::string& page = address.starts_with('*') ? clientConfig().submitBug : address;
    if (isWebPage(page)) android_BrowserToJump(UrlAddParam(page));
}

void PlatformImpl::OpenGrowserSkip(const std::string& address) {
    if (!isWebPage(address)) return;
    ShowMask();
    // Otherwise the mask would stay, since nothing reports that the page was closed.
    if (!android_OpenBrowserSkip(UrlAddParam(address))) HideMask();
}

// `address` is a web page, the store's own address, or the application's name.
void PlatformImpl::BrowerToMarket(const std::string& address) {
    if (isWebPage(address) || address.starts_with("market://") || address.find(':') == std::string::npos)
        android_browserToMarket(address);
}
bool PlatformImpl::IsInstalled(const std::string& package) { return android_IsInstalled(package); }
bool PlatformImpl::ShowBBS() { return android_ShowBBS(); }
void PlatformImpl::openLiveWebcast() {
    const std::string name = myName();
    const int language = std::max(g_Lang - 1, 0);  // the videos' service counts languages from 0
    if (!name.empty()) android_openLiveWebcast(userId(), language, name);
}

// --- Push messages and other accounts

void PlatformImpl::RegisterGCM(int64_t userId) { android_RegisterGCM(std::to_string(userId)); }
void PlatformImpl::RegGeTui(int64_t userId) { android_RegGeTui(std::to_string(userId)); }
bool PlatformImpl::IsRegisterGCM() { return android_IsRegisterGCM(); }
void PlatformImpl::UnRegisterGCM() { android_UnRegisterGCM(); }
bool PlatformImpl::ThirdLogin() { return android_ThridLogin(); }
void PlatformImpl::GMailAccount() { android_GMail(); }
std::string PlatformImpl::GMailToken(const std::string& account) {
    android_GMailToken(account);
    return {};
}
void PlatformImpl::BindAccount() { android_BindAccount(); }
void PlatformImpl::SwitchAccount() { android_SwitchAccount(); }
void PlatformImpl::VKLogin() { android_VKLogin(); }
bool PlatformImpl::VKIsLogin() { return !IsVelmoraVersion() && android_vkIsLogin(); }
void PlatformImpl::VKInviteFriend() { android_VKInviteFriend(); }
void PlatformImpl::VKFriendInvited(int friendId) { android_VKFriendInvited(friendId); }
void PlatformImpl::InviteFriend(const std::string& title, const std::string& text) {
    android_InviteFriend(title, text);
}
void PlatformImpl::InviteOldFriend(const std::string& title, const std::string& text) {
    android_InviteOldFriend(title, text);
}
void PlatformImpl::InviteOldFriendCallback(bool accepted) {
    if (accepted) tell(javaEvents().friendsInvited);
}
void PlatformImpl::onOfflineNotifyReceiver(const std::string& userId) {
    tell(javaEvents().pushUser, int64_t(std::strtoll(userId.c_str(), nullptr, 10)));
}

// --- Offer walls

void PlatformImpl::TapjoyLink(int64_t userId, int kind) { android_TapjoyLink(std::to_string(userId), kind); }
void PlatformImpl::TapjoyOffer(int64_t userId) { android_TapjoyOffer(std::to_string(userId)); }
void PlatformImpl::TapcashOffer(int64_t userId) { android_TapcashOffer(std::to_string(userId)); }
void PlatformImpl::SupersonicOffer(int64_t userId) { android_SupersonicOffer(std::to_string(userId)); }
void PlatformImpl::AdxChannelInfo(int userId) { android_AdxChannelInfo(userId); }
void PlatformImpl::OnPlacementContentStatusCallback(int status) { tell(javaEvents().offerStatus, status); }

// --- Voice messages

void PlatformImpl::checkVoicePermission() { android_checkVoicePermission(); }
void PlatformImpl::Start_Record_Voice() {
    android_StartRecordVoice();
    engine::log("Invoker Java StartRecordMethod()");
}
void PlatformImpl::End_Record_Voice(bool cancel) {
    android_EndRecordVoice(cancel);
    engine::log("Invoker Java EndRecordMethod()");
}
void PlatformImpl::Play_Voice(const uint8_t* clip, int length) {
    if (!clip || length <= 0) return;
    android_PlayVoice({clip, clip + length}, length);
    engine::log("Invoker Java PlayVoiceMethod()");
}
void PlatformImpl::Play_VoiceFile(const std::string& path) {
    android_Play_VoiceFile(path);
    engine::log("Invoker Java PlayVoiceMethod()");
}

// --- The mask over the game

void PlatformImpl::ShowMask() {
    if (!m_mask) m_mask = Mask::show(D_UI::Instance()->GetLayer());
}
void PlatformImpl::HideMask() {
    if (auto mask = std::exchange(m_mask, nullptr)) mask->remove();
}
void PlatformImpl::WebColosedNotice() {
    HideMask();
    webPageClosed();
}
void PlatformImpl::SetScreenOffset(int x, int y) { D_UI::Instance()->SetScreenOffset(x, y); }

void PlatformImpl::Invoker_Corvast_Task() { android_InvokerCorvastTask(); }

// --- Reminders

void PlatformImpl::CreateNotification(int kind, int index, const std::string& text, int delaySeconds) {
    if (!IsVelmoraVersion()) return;
    const int64_t now = engine::Time::calendar();
    m_reminders.add(me(), {kind + index, now + delaySeconds, text}, now);
}
void PlatformImpl::DeleteNotification(int kind, int index) {
    if (IsVelmoraVersion()) m_reminders.remove(me(), kind + index);
}
void PlatformImpl::ClearNotification() { m_reminders.clear(); }

// --- The partner's edition

void PlatformImpl::TumletLogin() { android_TumletLogin(); }
void PlatformImpl::KXLogin() { android_KXLogin(); }
void PlatformImpl::LaunchKX() { android_LaunchKX(); }
void PlatformImpl::LaunchZQ() { android_LaunchZQ(); }
void PlatformImpl::KXShare(const std::string& kind, const std::string& title, const std::string& text) {
    android_KXShare(kind, title, text);
}
void PlatformImpl::KXShareWithPhoto(const std::string& kind) { android_KXShareWithPhoto(kind); }
void PlatformImpl::TumlixShare(const std::string& kind, const std::string& title, const std::string& text) {
    android_TumlixShare(kind, title, text);
}
void PlatformImpl::TumlixShareWithPhoto(const std::string& kind) { android_TumlixShareWithPhoto(kind); }
bool PlatformImpl::IsInstallTumlix() { return android_isInstallZQ(); }
bool PlatformImpl::IsInstallKX() { return android_isInstallKX(); }
std::string PlatformImpl::GetVelmoraChannelId() { return android_GetChannelId(); }
std::string PlatformImpl::GetVelmoraRegisterChannelId() { return android_GetRegisterChannelId(); }
uint8_t PlatformImpl::IsDiffAccount() { return uint8_t(android_DiffAccount()); }
void PlatformImpl::Logout() {
    if (IsVelmoraVersion()) android_Cancellation();
}
void PlatformImpl::SetLumoxaUserId() { android_onGameSNSInit(userId(), myName()); }
void PlatformImpl::OpenLumoxa() { android_onGameSNSClick(); }
