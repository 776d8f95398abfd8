// The game's only access to the device and the Java side: ids, language, purchases, web pages, voice, other
// accounts, and the mask over the game while one of their windows is open. What the device doesn't offer
// returns "", 0 or false.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/device/Reminders.h"
#include "engine/base/Ref.h"

namespace engine {
class Node;
}

inline Signal<> webPageClosed;

class PlatformImpl : public engine::Ref {
public:
    static PlatformImpl* getInstance();
    ~PlatformImpl() override;

    // Device and identity
    std::string MobileInfo();
    std::string MobileVersion();
    int MobileKernelVersion();
    std::string GameVersion();  // installed client, "a.b.c"
    std::string GetMacAddress();
    std::string GetMacAddressEx();
    std::string GetAndroidId();
    std::string GetAppID();
    std::string GetAppPackageName();
    std::string GetImei() { return {}; }
    std::string GetMicrosoftID() { return {}; }
    int GetGameCenterId() { return 0; }
    int IOS_AutoLogin() { return 0; }
    int GetAuthCode() { return 0; }
    int GetCurrentMemory();
    bool IsAmazon();
    // `fetch` 1: the expansion file isn't valid, so check or download it. 0: only ask.
    void ApkExpansionFileExist(int fetch);
    bool IsDownApkExpansion();
    void RegistSDKUid(int userId);
    void SetUserDetails();
    void SetGameState(int state);
    void ExitGame();

    // Number of the device's language, for editions whose store wants it; -1 if the game doesn't have it.
    int getSysLanguage();
    void setLanguage(int language);

    // Purchases. The store answers later, through the purchase verification.
    void BuyItem(int productId, int64_t userId);
    void BuyItemThird(const std::string& key);
    void BuyVelmoraItem(int productId, int64_t userId, float price);

    // Web pages. Only http and https addresses are opened, and only the publisher's own pages get the
    // player's id and key.
    std::string UrlAddParam(const std::string& address);
    void BrowserToJump(const std::string& address);    // in the device's browser; "*..." opens the bug report
    void OpenGrowserSkip(const std::string& address);  // inside the game, under the mask
    void BrowerToMarket(const std::string& address);
    bool IsInstalled(const std::string& package);
    void SetScoreURL(const std::string& address) { m_scoreUrl = address; }
    const std::string& GetScoreURL() const { return m_scoreUrl; }
    bool ShowBBS();
    void openLiveWebcast();

    // Push messages and other accounts
    void RegisterGCM(int64_t userId);
    void RegGeTui(int64_t userId);
    bool IsRegisterGCM();
    void UnRegisterGCM();
    bool ThirdLogin();
    void GMailAccount();
    std::string GMailToken(const std::string& account);  // always empty: the token arrives by callback
    void BindAccount();
    void SwitchAccount();
    void VKLogin();
    bool VKIsLogin();
    void VKInviteFriend();
    void VKFriendInvited(int friendId);
    void InviteFriend(const std::string& a, const std::string& b);
    void InviteOldFriend(const std::string& a, const std::string& b);
    void InviteOldFriendCallback(bool accepted);
    void onOfflineNotifyReceiver(const std::string& userId);

    // Offer walls
    void TapjoyLink(int64_t userId, int kind);
    void TapjoyOffer(int64_t userId);
    void TapcashOffer(int64_t userId);
    void SupersonicOffer(int64_t userId);
    void AdxChannelInfo(int value);
    void OnPlacementContentStatusCallback(int status);

    // Voice messages
    void checkVoicePermission();
    void Start_Record_Voice();
    void End_Record_Voice(bool cancel);
    void Play_Voice(const uint8_t* clip, int length);
    void Play_VoiceFile(const std::string& path);

    // The mask takes every touch until it is hidden.
    void ShowMask();
    void HideMask();
    void WebColosedNotice();
    void SetScreenOffset(int x, int y);

    void Invoker_Corvast_Task();

    // Reminders outside the game, for the partner's edition only.
    void CreateNotification(int kind, int index, const std::string& text, int delaySeconds);
    void DeleteNotification(int kind, int index);
    void ClearNotification();

    // The partner's edition: its messenger, chat app and game platform.
    void TumletLogin();
    void KXLogin();
    void LaunchKX();
    void LaunchZQ();
    void KXShare(const std::string& a, const std::string& b, const std::string& c);
    void KXShareWithPhoto(const std::string& path);
    void TumlixShare(const std::string& a, const std::string& b, const std::string& c);
    void TumlixShareWithPhoto(const std::string& path);
    bool IsInstallTumlix();
    bool IsInstallKX();
    std::string GetVelmoraChannelId();
    std::string GetVelmoraRegisterChannelId();
    uint8_t IsDiffAccount();
    void Logout();
    void SetLumoxaUserId();
    void OpenLumoxa();

    // For other platforms; ignored here.
    void RequestProductInfo_IOS(auto&&...) {}
    void InitVekId(auto&&...) {}
    void SetSendTokenUrl(auto&&...) {}
    void SetVekId(auto&&...) {}
    void SetBattlePower(auto&&...) {}
    void SetAppleId(auto&&...) {}
    void SetADX_ClientId(auto&&...) {}
    void SetADX_BundleId(auto&&...) {}
    void SetADX_Scheme(auto&&...) {}
    void SetChartboost_AppId(auto&&...) {}
    void SetChartboost_AppSig(auto&&...) {}
    void SetTapJoy_AppId(auto&&...) {}
    void SetTapJoy_SecretKey(auto&&...) {}
    void SetFB_AppId(auto&&...) {}
    void SetConversionId(auto&&...) {}
    void SetConversionLabel(auto&&...) {}
    void SetConversionScreenName(auto&&...) {}
    void SetIOS_PayCallback(auto&&...) {}
    void ShareMessage(auto&&...) {}
    void SetAdwaysAppId(auto&&...) {}
    void SetAdwaysAppKey(auto&&...) {}
    void ClearRegisterdKey(auto&&...) {}
    void SetZoneId(auto&&...) {}
    void SetEnvirenment(auto&&...) {}
    void SetGameId(auto&&...) {}
    void SetADXChannel(auto&&...) {}
    void BindMicrosoftAccount(auto&&...) {}
    void QuickCreate(auto&&...) {}
    void checkAndFreeMemory(auto&&...) {}
    void KXSendToGameFriend(auto&&...) {}
    void TumlixSendToGameFriend(auto&&...) {}

private:
    PlatformImpl();

    std::string m_scoreUrl;
    std::string m_StrMacEx;  // the first answer that wasn't empty
    engine::Ptr<engine::Node> m_mask;
    Reminders m_reminders;
};
