// Installs the screens for battles of two players against one dungeon.
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Coop/MultiPveBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "Classes/UI/Coop/MultiPveRewardFrame.h"
#include "Classes/UI/Guild/GuildLists.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"

// The loading screen shows both players with their teams, and the time until the battle begins.
static void connectInterlude(MultiBattleFrame* mode) {
    CoopBattle* fight = CoopBattle::Instance();
    InterludeFrame* interlude = InterludeFrame::Instance();
    CoopBattle::teamsKnown.listen([=](const CoopBattle::Team& mine, const CoopBattle::Team& theirs) {
        interlude->UpdateMultiPveInfoTop(mine, fight->spellOf(me()));
        interlude->UpdateMultiPveInfoButtom(mode->GetOtherPlayerInfo().name, theirs);
        constexpr bool upper = false;
        interlude->UpdateMultiPveMagic(upper, fight->spellOf(fight->teammate()));
    });
    CoopBattle::startsIn.listen([=](float seconds) { interlude->SetTimeDown(seconds); });
    interlude->timeIsUp = [=] { fight->RequestMultiPveStart(); };
    interlude->leaveRoom = [] { MultiPve_RequestRoomBattleExit(); };
}

static void handleAnswers(MultiBattleFrame* mode, InviteMultiPveFrame* room) {
    constexpr uint32_t TextLeftRoom = 124057, TextLeft = 124046;
    MultiPveBattleFrame* battle = MultiPveBattleFrame::Instance();
    MultiPveReportFrame* report = MultiPveReportFrame::Instance();
    Messages::on(*mode, &MultiBattleFrame::Server_RespJoinRoom);
    Messages::on(*mode, &MultiBattleFrame::Server_RespOtherJoinRoom);
    Messages::on<MSG_RESP_MPVE_MEMBER>(4103, [=](auto& m) {  // the teammate has left
        say(room->IsShow() ? TextLeftRoom : TextLeft);
        room->RespFriendExitRoom(m.user, m.isGone);
        InterludeFrame::Instance()->ShowMultiPveBackBtn();  // no teammate will come now
        constexpr bool hasLeft = true;
        battle->ShowMultiPveFriendLeaveClew(hasLeft);
    });
    Messages::on(4105, [=] { mode->Server_RespTeamExitRoom(); });
    Messages::on(*room, &InviteMultiPveFrame::RespRoomBattleReady);
    Messages::on<MSG_RESP_MPVE_MEMBER>(4109, [=](auto& m) {  // a member was removed
        constexpr bool forGood = false;
        room->RespFriendExitRoom(m.user, forGood);
    });
    Messages::on(4111, [=] { mode->Server_RespRoomBattleStart(); });
    Messages::on(*mode, &MultiBattleFrame::Server_RespRoomBattleStartFailed);
    Messages::on<MSG_RESP_MPVE_REWARD>([=](auto& m) { report->ShowCard(m.index); });
    Messages::on(*room, &InviteMultiPveFrame::ResInviteFriend);
    Messages::on(*battle, &MultiPveBattleFrame::UpdateMultiPveChatContent);
    Messages::on<MSG_RESP_MPVE_VALUE>(4139, [=](auto& m) { mode->Server_RespRewardTimes(m.value); });
    Messages::on<MSG_RESP_MPVE_VALUE>(4140, [=](auto& m) { mode->Server_RespRewardState(m.value); });
    Messages::on(4142, *mode, &MultiBattleFrame::Server_RespCreateRoom);
    Messages::on(*room, &InviteMultiPveFrame::RespChangeLine);
    Messages::on(4146, [=] { room->RespPleaseReady(); });
    Messages::on(4148, *report, &MultiPveReportFrame::ResRestartRoom);
}

void InstallCoopScreens() {
    MultiBattleFrame* mode = MultiBattleFrame::Instance();
    InviteMultiPveFrame* room = InviteMultiPveFrame::Instance();
    MultiPveBattleFrame* battle = MultiPveBattleFrame::Instance();
    MultiPveReportFrame* report = MultiPveReportFrame::Instance();
    Screens::add("MultiBattleFrame", [=] { return mode; });
    Screens::add("InviteMultiPveFrame", [=] { return room; });
    Screens::add("MultiPveBattleFrame", [=] { return battle; });
    Screens::add("MultiPveReportFrame", [=] { return report; });
    StageHub::get().reports.push_back("MultiPveReportFrame");
    Screens::add("MultiPveRewardFrame", [] { return MultiPveRewardFrame::Instance(); });

    CoopBattle::Instance()->screen = battle;
    connectInterlude(mode);
    handleAnswers(mode, room);

    GuildLists::members.listen([=](auto& m) { room->RespAllyMembers(m); });
    GuildNews::onMembership([=](bool) { room->ReflashAlly(); });

    Alerts::ok(AlertNoCoopTeam, [=](const AlertArgs&) { mode->showLineup(mode->FromElsewhere); });
    Alerts::ok(AlertNoCoopTeamInRoom, [=](const AlertArgs&) { mode->showLineup(mode->FromRoom); });
    Alerts::ok(AlertLeaveTeamFight, [](const AlertArgs&) { CoopBattle::Instance()->leave(); });
    PaidActions::on(PayMultiPveCard, [=](const PaidArgs&) { report->DoGetCard(); });
    FormationAlertFrame::on(FormationCoop,
                            {.save = [=] { mode->UpdateData(); }, .leave = [=] { mode->BackFrame(); }});
    City::setIconState(City::CoopEntry, [=] { return CityIcon{.shown = mode->isOpen()}; });
    StageHub::get().everySecond.listen([=](float seconds) { battle->Update(seconds); });
    // Blocks the back key once the battle's report is shown.
    StageHub::get().backKeyBlocks.push_back(
        [] { return CoopBattle::Instance()->isReportShown() && gameState() == StateCoopRoom; });
    StageHub::get().backKeys.push_back([=] {
        // If a room is open, the back key leaves it, even if another window is in front.
        if (room->IsShow() || mode->isOpenAboveRoom()) MultiPve_RequestRoomBattleExit();
        if (FrameManager::Instance()->GetFrontFrame() != room) return false;
        room->Close(true);  // closes at once, unlike its close button, which waits for the server
        return true;
    });
}
