// Installs the screens of guild bosses.
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/GuildBoss/BossHeroSetting.h"
#include "Classes/UI/GuildBoss/BossTimingFrame.h"
#include "Classes/UI/GuildBoss/ConsortiaBossFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

// What the list of guild activities shows about the boss, and the time until that changes.
GuildActivity::State stateOfBoss(const GuildBoss& boss) {
    // Ids of texts.
    constexpr uint32_t nobody = 44035, fights = 44036, done = 44037, wakeOne = 992540, pairsLeft = 992543;
    const GuildBoss::State state = boss.state();
    GuildActivity::State shown{.isKnown = state != GuildBoss::NotKnown, .tip = nobody};
    if (state == GuildBoss::Fights) {
        shown.tip = fights;
        shown.seconds = boss.fightLeft();
    } else if (state == GuildBoss::BothDone ||
               (boss.isDone(GuildBoss::Single) && !GuildBoss::allowsPairs())) {
        shown.tip = done;
        shown.seconds = GuildBoss::untilTomorrow();
    } else {
        shown.isAsleep = true;
        if (boss.isDone(GuildBoss::Single))
            shown.tip = pairsLeft;
        else if (GuildBoss::mayDecide())
            shown.tip = wakeOne;
    }
    return shown;
}

// Closes questions about a fight that has ended, and requests the new state if a window shows it.
void bossChanged() {
    if (PayAlertFrame::Instance()->isOpenFor({PayGuildBoss})) PayAlertFrame::Instance()->Close(true);
    if (AlertFrame::Instance()->isOpenFor({AlertGrumbleAwake})) AlertFrame::Instance()->Close(true);
    if (ConsortiaBossFrame::Instance()->IsShow() || ConsortiaActivityFrame::Instance()->IsShow())
        RequestConsortiaBossInfo();
}

}  // namespace

void InstallGuildBossScreens() {
    Screens::add("ConsortiaBossFrame", [] { return ConsortiaBossFrame::Instance(); });
    Screens::add("BossHeroSetting", [] { return BossHeroSetting::Instance(); });
    Screens::add("BossTimingFrame", [] { return BossTimingFrame::Instance(); });
    GuildBoss* boss = &*playerGuildBoss;
    Messages::on<MSG_RESP_CONSORTIABOSSINFOEX>([=](auto& m) {
        boss->Server_RespConsortiaBossInfo(m);
        ConsortiaBossFrame::Instance()->InitConsortiaBossInfo();
        ConsortiaActivityFrame::Instance()->Reflash(GuildActivityBoss);
    });
    Messages::on(*ConsortiaBossFrame::Instance(), &ConsortiaBossFrame::UpdateBossSelfInfo);
    GuildNews::on(News::BossOpened, [=](const News&) {
        boss->ResetEnterTime();
        bossChanged();
    });
    GuildNews::on(News::BossOver, [](const News&) { bossChanged(); });
    ConsortiaActivityFrame::add(
        GuildActivityBoss,
        {.state = [=] { return stateOfBoss(*boss); },
         .ask = RequestConsortiaBossInfo,
         .enter = [](FormBase* list) { ConsortiaBossFrame::Instance()->Show(list); },
         .help = [](BaseFrame* list) { EventHelpFrame::Instance()->Show(list, EventHelpGuildBoss); }});
    PlayerHub::on(PlayerHub::Tick::GuildBoss, [](float) {
        ConsortiaActivityFrame::Instance()->Update();
        ConsortiaBossFrame::Instance()->Update();
        BossTimingFrame::Instance()->Update();
    });
    PaidActions::on(PayGuildBoss, [=](const PaidArgs&) { boss->EnterConsortiaBoss(true); });
    Alerts::ok(AlertGrumbleAwake, [=](const AlertArgs&) { boss->EnterConsortiaBoss(false); });
    // No window asks this at present. The value is the boss's id.
    ExitFrame::onOk(AskWakeGuildBoss, [](const ExitFrame::Values& values) {
        if (!values.empty() && GuildBoss::mayDecide()) RequestOpenConsortiaBoss(int32_t(values[0]));
    });
    FormationAlertFrame::on(FormationBoss, {.save = [] { BossHeroSetting::Instance()->UpdateData(); },
                                            .leave = [] { BossHeroSetting::Instance()->BackFrame(); }});
}
