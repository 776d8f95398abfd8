#include "Classes/UI/Friends/VKAlertFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Friends/VkInvitesFrame.h"

namespace {
enum : uint32_t {
    TextLogin = 34741,
    TextOtherLogin = 34742,
    TextTitle = 34743,
    TextInvite = 34744,
    TextPage = 34745
};
}

void VKAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.VKLoginCanvas", [] { GameLogic::Instance()->RequestVekIDByVK(); });
    onClick("CanvasMain.VKWebCanvas",
            [] { PlatformImpl::getInstance()->BrowserToJump(buildText("vkCommunity")); });
    onClick("CanvasMain.VKInviteCanvas", [this] {
        PlatformImpl::getInstance()->VKInviteFriend();  // requests the list of friends
        Close();
        VkInvitesFrame::Instance()->DoExpand(true);
    });
}

void VKAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.VKWebCanvas.Label", TextPage);
    setText("CanvasMain.VKInviteCanvas.Label", TextInvite);
    showLogin();
}

void VKAlertFrame::_initData() {
    FormBase::_initData();
    showLogin();
}

void VKAlertFrame::showLogin() {
    const bool signedIn = PlatformImpl::getInstance()->VKIsLogin();
    setText("CanvasMain.VKLoginCanvas.Label", signedIn ? TextOtherLogin : TextLogin);
    enable("CanvasMain.VKInviteCanvas", signedIn);
}

void InstallVkFriends() {
    Screens::add("VKAlertFrame", [] { return VKAlertFrame::Instance(); });
    Screens::add("VkInvitesFrame", [] { return VkInvitesFrame::Instance(); });
    javaEvents().vkFriends = [](const std::string& file) {
        VkInvitesFrame::Instance()->InitFriendData(file);
    };
}
