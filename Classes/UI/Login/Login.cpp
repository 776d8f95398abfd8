#include "Classes/UI/Login/Login.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/AppPromotionFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Login/LoadFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Login/NoticeVersionFrame.h"

void InstallLoginScreens() {
    Screens::add("VekLoginFrame", [] { return VekLoginFrame::Instance(); });
    Screens::add("LoginFrame", [] { return LoginFrame::Instance(); });
    Screens::add("LoadFrame", [] { return LoadFrame::Instance(); });
    Screens::add("AnnounceFrame", [] { return AnnounceFrame::Instance(); });
    Screens::add("AppPromotionFrame", [] { return AppPromotionFrame::Instance(); });
    Screens::add("CreateRoleFrame", [] { return CreateRoleFrame::Instance(); });
    Screens::add("NoticeVersionFrame", [] { return NoticeVersionFrame::Instance(); });

    // The login screen stays open when screens close; only these ways lead past it.
    FrameManager::Instance()->onState(StateUpdate, [] { LoginFrame::Instance()->CloseEx(); });
    InstallPartnerLogin();
    PlayerHub::on(PlayerHub::Clear::AppPromotion, [] { AppPromotionFrame::Instance()->SetAutoShow(false); });

    // "Really this name?"
    Alerts::ok(93, [](const AlertArgs& a) { CreateRoleFrame::Instance()->ReqChangeName(a.text); });
    Alerts::closeButton(93, [](const AlertArgs& a) {
        CreateRoleFrame::Instance()->Show();
        CreateRoleFrame::Instance()->SetName(a.text);
    });
}
