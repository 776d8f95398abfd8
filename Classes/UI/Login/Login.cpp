#include "Classes/UI/Login/Login.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/AppPromotionFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Login/LoadFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Login/NoticeVersionFrame.h"

// Begins a new login. Outside the partner's edition, the configuration is requested again, too. When
// AlertIdle is shown, `Stage::reload` has already ended the session. After a failed change of account, the
// player may still be logged in.
static void connectAgain(const AlertArgs&) {
    if (IsVelmoraVersion()) return LoginFrame::Instance()->VelmoraLogin();
    GameLogic::Instance()->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    GameLogic::Instance()->LoginByAccount();
}

// Shows how login and loading go on, and the news that arrive meanwhile.
static void showStart() {
    GameLogic::languageChanged.listen([] { LoginFrame::Instance()->takeLanguage(); });
    StartNews::said.listen([](const std::string& text) { LoginFrame::Instance()->SetTips(text); });
    StartNews::loaded.listen([](int percent) {
        LoadFrame::Instance()->SetProgressMax(100);
        LoadFrame::Instance()->SetProgressCur(percent);
    });
    StartNews::announced.listen([](E_AnnounceType type, const std::string& text) {
        AnnounceFrame::Instance()->SetAnnounce(text);
        AnnounceFrame::Instance()->Show(type);
    });
    InfoFeeds::promotionKnown.listen([] { AppPromotionFrame::Instance()->DownImg(); });
    Notices::on(Notices::AppPromotion, [] {
        return InfoFeeds::Instance()->promotionNotice && AppPromotionFrame::Instance()->AutoShow();
    });
}

void InstallLoginScreens() {
    showStart();
    Screens::add("VekLoginFrame", [] { return VekLoginFrame::Instance(); });
    Screens::add("LoginFrame", [] { return LoginFrame::Instance(); });
    Screens::add("LoadFrame", [] { return LoadFrame::Instance(); });
    Screens::add("AnnounceFrame", [] { return AnnounceFrame::Instance(); });
    Screens::add("AppPromotionFrame", [] { return AppPromotionFrame::Instance(); });
    Screens::add("CreateRoleFrame", [] { return CreateRoleFrame::Instance(); });
    Screens::add("NoticeVersionFrame", [] { return NoticeVersionFrame::Instance(); });

    // The login screen isn't closed with other screens, only here and by the loading screen.
    FrameManager::Instance()->onState(StateUpdate, [] { LoginFrame::Instance()->CloseEx(); });
    InstallPartnerLogin();
    PlayerHub::on(PlayerHub::Clear::AppPromotion, [] { AppPromotionFrame::Instance()->SetAutoShow(false); });

    for (int kind : {AlertNoConnection, AlertNoAnswer, AlertIdle}) Alerts::ok(kind, connectAgain);
    // The question whether the player wants this name.
    Alerts::ok(AlertRenamePlayer,
               [](const AlertArgs& a) { CreateRoleFrame::Instance()->ReqChangeName(a.text); });
    Alerts::closeButton(AlertRenamePlayer, [](const AlertArgs& a) {
        CreateRoleFrame::Instance()->Show();
        CreateRoleFrame::Instance()->SetName(a.text);
    });
}
