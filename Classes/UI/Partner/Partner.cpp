// Installs the screens of the partner's edition, for friends in the partner's network and for sharing.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "Classes/UI/Partner/VelmoraDataTipFrame.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"

void InstallPartner() {
    Screens::add("SocialFrame", [] { return SocialFrame::Instance(); });
    Screens::add("VelmoraDataTipFrame", [] { return VelmoraDataTipFrame::Instance(); });
    Screens::add("VelmoraPromptFrame", [] { return VelmoraPromptFrame::Instance(); });
    Screens::add("VelmoraShareFrame", [] { return VelmoraShareFrame::Instance(); });
    Messages::on(*SocialFrame::Instance(), &SocialFrame::AppendItemVelmoraFriend);
    RacingFriends::onChange(
        [](int64_t userId) { SocialFrame::Instance()->ReflashVelmoraFriendFace(userId); });

    const auto open = [](auto&) { SocialFrame::Instance()->DoExpand(true); };
    ExitFrame::onOk(AskOpenFriends, open);
    ExitFrame::onOk(AskRefuseGifts, [](auto&) {
        SocialFrame::Instance()->SetRefuseGiftFlag(true);
        SocialFrame::Instance()->DoExpand(true);
    });
    ExitFrame::onCancel(AskRefuseGifts, open);

    javaEvents().partnerShared = [](int result) {
        if (IVelmoraShare* share = IVelmoraShare::current()) share->SetShareCompleted(uint8_t(result));
    };
    if (!IsVelmoraVersion()) return;
    GameLogic::onSwitch([](const GameStateInfo& from, const GameStateInfo& to) {
        if (to.state != StateMainCity) return;
        VelmoraDataTipFrame::Instance()->Show();
        SocialFrame::Instance()->Show();
        if (from.state == StateFriendRacing) SocialFrame::Instance()->DoExpand(true);
    });
}
