// Connects `AuthManager` with the game: shows its progress, and logs in with the account that it returns.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/PlatformImpl.h"

namespace {

constexpr uint8_t GuestUser = 1;

// AuthHost.h explains these functions.
class Host : public AuthHost {
    void status(uint32_t text, int tries) override {
        StartNews::said(tries ? nameAndCount(GetTextInfo(text), tries) : GetTextInfo(text));
    }
    void toast(uint32_t text) override { say(text); }
    void alert(int kind) override { Alerts::ask(kind); }
    void setAlertText(uint32_t text, const std::string& more) override {
        Alerts::setTip(GetTextInfo(text) + more);
    }
    int shownAlert() override { return Alerts::shownKind(); }
    void closeAlert() override {
        const int kind = Alerts::shownKind();
        if (kind == AlertLinking || kind == AlertChangingAccount) Alerts::close();
    }

    int64_t rememberedUser() override { return GetMainPlayer()->GetUserId(); }
    std::string deviceId() override { return PlatformImpl::getInstance()->GetMacAddressEx(); }
    std::string otherDeviceIds() override { return PlatformImpl::getInstance()->GetMacAddress(); }
    void loginByDevice(const std::string& deviceId) override {
        GetMainPlayer()->userType = GuestUser;
        GetMainPlayer()->userName = deviceId;
    }
    void askThirdLogin() override { PlatformImpl::getInstance()->ThirdLogin(); }
    void askVKLogin() override { PlatformImpl::getInstance()->VKLogin(); }

    void registerUser(int64_t userId) override {
        PlatformImpl* platform = PlatformImpl::getInstance();
        platform->QuickCreate(std::to_string(userId));
        if (isSimplifiedChinese())
            platform->RegGeTui(userId);
        else
            platform->RegisterGCM(userId);
    }
    void save() override { SaveLocalFile(); }
    void bound() override { StartNews::accountLinked(); }
    void switched(int64_t userId) override {
        GetMainPlayer()->SetUserId(userId);
        SaveLocalFile();
        LoginAgain();
    }
};

}  // namespace

void GameLogic::LoginByAccount() {
    if (GetMainPlayer()->GetUserId() > 0) return ConnectLoginSrv();
    if (isSimplifiedChinese())
        RequestVekIDByThird();
    else
        RequestVekIDByGuest();
}

void GameLogic::RequestVekIDByGuest() {
    AuthManager::Instance()->RequestVEKIDByGuest([this] { _finishRequestVEKID(); });
}
void GameLogic::RequestVekIDByIOS() {
    AuthManager::Instance()->RequestVEKIDByIOS([this] { _finishRequestVEKID(); });
}
void GameLogic::RequestVekIDByVK() {
    AuthManager::Instance()->RequestVEKIDByVK([this] { _finishRequestVEKID(); });
}
void GameLogic::RequestVekIDByThird() {
    AuthManager::Instance()->RequestVEKIDByThird([this] { _finishRequestVEKID(); });
}

// Logs in with the account that `AuthManager` has now.
void GameLogic::_finishRequestVEKID() {
    GetMainPlayer()->SetUserId(AuthManager::Instance()->GetUserId());
    ConnectLoginSrv();
    SaveLocalFile();
    AuthManager::Instance()->CheckBindToVekByKey();
}

void GameLogic::DirectLogin(const std::string& userId, const std::string& accessKey, bool bound) {
    AuthManager* account = AuthManager::Instance();
    const int64_t id = std::strtoll(userId.c_str(), nullptr, 10);
    GetMainPlayer()->SetUserId(id);
    account->SetUserId(id);
    constexpr bool fromFile = true;
    account->SetAccessKey(accessKey, fromFile);
    account->isBound = bound;
    _finishRequestVEKID();
}

void InstallAccount() {
    static Host host;
    AuthManager* account = AuthManager::Instance();
    account->setHost(&host);

    Alerts::ok(AlertPlayAsGuest, [=](const AlertArgs&) { account->ChangeAccountByGuest(); });
    Alerts::ok(AlertGameCenterAccount, [=](const AlertArgs&) { account->ChangeGameCenterAccount(); });

    JavaEvents& java = javaEvents();
    java.googleToken = [=](const std::string& token) { account->GMailToken_CallBack(token); };
    java.googlePermissionNeeded = [=] { account->GMailImpowerTip(); };
    java.thirdLogin = [=](const std::string& url) { account->ThirdLogin(url); };
    java.accountBound = [=](const std::string& url) { account->BindAccount(url); };
    java.accountSwitched = [=](const std::string& url) { account->SwitchAccount(url); };
    java.accountError = [=](const std::string& text) { account->GMailErrorTip(text); };
    java.vkLogin = [=](const std::string& game, const std::string& key, const std::string& id) {
        account->LoginVK(game, key, id);
    };
}
