#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/League/LeagueFrame.h"

void InstallLeague() {
    Screens::add("LeagueFrame", [] { return LeagueFrame::Instance(); });
    Messages::on<MSG_RESP_LEAGUEPLAYER>([](auto& m) { League::Server_RespLeaguePlayer(m); });
    Messages::on(*LeagueFrame::Instance(), &LeagueFrame::OnRespLeagueReset);
    Rankings::on(RankLeague,
                 [](const MSG_RESP_RANKINFO& page) { LeagueFrame::Instance()->AppendItem(page); });
    Alerts::ok(AlertResetLeague, [](const AlertArgs&) {
        RequestLeagueReset();
        return true;  // the league is shown again
    });

    BattleHub& battles = BattleHub::get();
    battles.heroCheck = League::LeagueCheckSendHero;
    battles.nextLeagueBattle = [] { League::AttackLeague(League::AnotherTown); };
    battles.leaguePrize = [] {
        return LeaguePrize{.honor = League::GetLeagueRewardHonor(),
                           .points = League::GetLeagueRewardIntegral(),
                           .searches = GetMainPlayer()->leagueAttempts};
    };
}
