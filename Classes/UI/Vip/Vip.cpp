// Installs the window of VIP levels, and handles its messages.
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/VipMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Vip/VipFrame.h"
#include "engine/base/FormatText.h"

namespace {

// The daily award: shows that it was taken, and adds its hero.
void RespGainVipAward(const MSG_RESP_GAINVIPAWARD& m) {
    if (m.refused == m.NoHeroPlace) AlertFrame::Instance()->Show(AlertNoHeroPlace);
    if (m.refused) return;
    VipFrame::Instance()->RefreshGainVipAward(m.taken != 0);
    Player* player = GetMainPlayer();
    if (m.hero < 0 || m.hero > UINT8_MAX || player->GetHeroById(m.hero)) return;
    player->SetHeroListData({.talent = uint16_t(m.talent), .kind = m.kind, .id = uint8_t(m.hero)});
}

// The player's medal. Its first picture is for players without a level.
CityIcon medal() {
    const int picture = GetMainPlayer()->GetVipLevel() + 1;
    return {.shown = IsVelmoraVersion(), .picture = engine::formatText("ui/res/vip/vip_%d.png", picture)};
}

}  // namespace

void InstallVip() {
    PlayerNews::paid.listen([] {
        VipFrame::Instance()->Refresh();
        City::refresh();
    });
    PlayerHub::onNewDay([] { VipFrame::Instance()->beginDay(); });
    Screens::add("VipFrame", [] { return VipFrame::Instance(); });
    City::addIcon({.name = "VipRewardCanvas",
                   .picture = "ui/res/vip/vip_0.png",
                   .open = [] { Screens::show("VipFrame"); },
                   .state = medal});
    Messages::on<MSG_RESP_GAINVIPAWARD>(RespGainVipAward);
}
