// The game's access to the device and the Java side: ids, language, purchases, web pages, voice, other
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
    std::string GameVersion();      // installed client, "a.b.c"
    std::string GetMacAddress();    // earlier ids of the device, separated by commas
    std::string GetMacAddressEx();  // the device's id, which identifies guests at the account service
    std::string GetAndroidId();
    std::string GetAppID();
    std::string GetAppPackageName();
    std::string GetImei() { return {}; }
    std::string GetMicrosoftID() { return {}; }
    int GetGameCenterId() { return 0; }
    int IOS_AutoLogin() { return 0; }
    int GetAuthCode() { return 0; }
    int GetCurrentMemory();  // of the device, in KB
    bool IsAmazon();
    // `fetch` 1: the expansion file isn't valid, so check or download it. 0: only ask.
    void ApkExpansionFileExist(int fetch);
    bool IsDownApkExpansion();
    void RegistSDKUid(int userId);  // passes the player's id to the outside services
    void SetUserDetails();          // passes the player's id and access key to the outside services
    void SetGameState(int state);   // E_Game_State
    void ExitGame();

    // Number of the device's language, for editions whose store wants it; -1 if the game doesn't have it.
    int getSysLanguage();
    void setLanguage(int language);

    // Purchases. The store answers later, through the purchase verification.
    void BuyItem(int productId, int64_t userId);
    void BuyItemThird(const std::string& key);  // opens another shop; `key` is the player's id
    void BuyVelmoraItem(int productId, int64_t userId, float price);

    // Web pages. The browser, outside or inside the game, only gets http and https addresses. `UrlAddParam`
    // adds the player's id and key only for the publisher's own pages.
    std::string UrlAddParam(const std::string& address);
    void BrowserToJump(const std::string& address);    // in the device's browser; "*..." opens the bug report
    void OpenGrowserSkip(const std::string& address);  // inside the game, over the mask
    void BrowerToMarket(const std::string& address);   // a page of the application store
    bool IsInstalled(const std::string& package);
    void SetScoreURL(const std::string& address) { m_scoreUrl = address; }  // where players rate the game
    const std::string& GetScoreURL() const { return m_scoreUrl; }
    bool ShowBBS();          // the community's board
    void openLiveWebcast();  // live videos; only for players who have a name

    // Push messages and other accounts
    void RegisterGCM(int64_t userId);
    void RegGeTui(int64_t userId);  // instead of RegisterGCM, for simplified Chinese
    bool IsRegisterGCM();
    void UnRegisterGCM();
    bool ThirdLogin();
    void GMailAccount();  // lets the player choose a Google account: JavaEvents::googleAccount
    std::string GMailToken(const std::string& account);  // always empty: the token arrives by callback
    void BindAccount();
    void SwitchAccount();
    void VKLogin();
    bool VKIsLogin();
    void VKInviteFriend();
    void VKFriendInvited(int friendId);
    // Old friends are those who don't play any more.
    void InviteFriend(const std::string& title, const std::string& text);
    void InviteOldFriend(const std::string& title, const std::string& text);
    void InviteOldFriendCallback(bool accepted);
    void onOfflineNotifyReceiver(const std::string& userId);  // for the server's push messages

    // Offer walls, where players get sparks for looking at advertisements
    void TapjoyLink(int64_t userId, int kind);  // `kind`: 0 the wall, 1 a video
    void TapjoyOffer(int64_t userId);           // a video
    void TapcashOffer(int64_t userId);
    void SupersonicOffer(int64_t userId);
    void AdxChannelInfo(int userId);  // reports the player's id
    void OnPlacementContentStatusCallback(int status);

    // Voice messages
    void checkVoicePermission();
    void Start_Record_Voice();
    void End_Record_Voice(bool cancel);
    void Play_Voice(const uint8_t* clip, int length);  // `length`: in bytes
    void Play_VoiceFile(const std::string& path);

    // The mask takes every touch until it is hidden.
    void ShowMask();
    void HideMask();
    void WebColosedNotice();             // called by Java when a web page was closed
    void SetScreenOffset(int x, int y);  // pixels that a cut-out takes at the left and at the right

    void Invoker_Corvast_Task();  // shows the tasks that the device partner rewards

    // Reminders outside the game, for the partner's edition only. A reminder's id is `kind` + `index`.
    void CreateNotification(int kind, int index, const std::string& text, int delaySeconds);
    void DeleteNotification(int kind, int index);
    void ClearNotification();

    // The partner's messenger (KX), chat app (Tumlet, Tumlix), game platform (ZQ) and social network
    // (Lumoxa). `kind`: the kind of message that is shared. The photo is screenshot.jpg.
    void TumletLogin();
    void KXLogin();
    void LaunchKX();
    void LaunchZQ();
    void KXShare(const std::string& kind, const std::string& title, const std::string& text);
    void KXShareWithPhoto(const std::string& kind);
    void TumlixShare(const std::string& kind, const std::string& title, const std::string& text);
    void TumlixShareWithPhoto(const std::string& kind);
    bool IsInstallTumlix();
    bool IsInstallKX();
    std::string GetVelmoraChannelId();
    std::string GetVelmoraRegisterChannelId();
    uint8_t IsDiffAccount();
    void Logout();
    void SetLumoxaUserId();  // passes the player's id and name to the social network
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
