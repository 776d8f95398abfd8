// Installs the screens of the partner's edition, for friends in the partner's network and for sharing.
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "Classes/UI/Partner/VelmoraDataTipFrame.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"

namespace {

void openFriends() { SocialFrame::Instance()->DoExpand(true); }

}  // namespace

void InstallPartner() {
    Screens::add("SocialFrame", [] { return SocialFrame::Instance(); });
    Screens::add("VelmoraDataTipFrame", [] { return VelmoraDataTipFrame::Instance(); });
    Screens::add("VelmoraPromptFrame", [] { return VelmoraPromptFrame::Instance(); });
    Screens::add("VelmoraShareFrame", [] { return VelmoraShareFrame::Instance(); });
    Messages::on(*SocialFrame::Instance(), &SocialFrame::AppendItemVelmoraFriend);
    RacingFriends::onChange(
        [](int64_t userId) { SocialFrame::Instance()->ReflashVelmoraFriendFace(userId); });

    // The panel was folded for these questions, so it opens again.
    ExitFrame::onOk(AskOpenFriends, [](auto&) { openFriends(); });
    ExitFrame::onOk(AskRefuseGifts, [](auto&) {
        SocialFrame::Instance()->SetRefuseGiftFlag(true);
        openFriends();
    });
    ExitFrame::onCancel(AskRefuseGifts, [](auto&) { openFriends(); });

    javaEvents().partnerShared = [](int result) {
        if (IVelmoraShare* share = IVelmoraShare::current()) share->SetShareCompleted(uint8_t(result));
    };
    if (!IsVelmoraVersion()) return;
    GameLogic::onSwitch([](const GameStateInfo& from, const GameStateInfo& to) {
        if (to.state != StateMainCity) return;
        VelmoraDataTipFrame::Instance()->Show();
        SocialFrame::Instance()->Show();
        if (from.state == StateFriendRacing) openFriends();
    });
}
