#include "Classes/UI/TeamDefend/TeamDefendFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"

namespace {

StageLobby::Mode lobby() {
    return {.help = EventHelpTeamDefend,
            .ticket = TeamDefend::Ticket,
            .lastOpen = TeamDefend::LastOpen,
            .showsTeamButton = false,
            .groups = [] { return teamTables().GetTeamDefendGroupNum(); },
            .stages =
                [](int group) {
                    std::vector<const TeamStage*> stages;
                    if (const T_TeamDefendGroup* row = teamTables().GetTeamDefendGroupInfo(group))
                        for (const T_TeamDefendInfo& stage : row->stages) stages.push_back(&stage);
                    return stages;
                },
            .name = [](const TeamStage& stage) { return GetTextInfo(uint32_t(stage.NameID)); },
            .firstRewardWaits = [](uint16_t stage) { return playerTeamDefend->firstRewardWaits(stage); },
            .tries =
                [] {
                    const TeamTables::Limits& limits = teamTables().teamDefendLimits();
                    return LobbyTries{.left = playerTeamDefend->tries(),
                                      .most = limits.number,
                                      .next = playerTeamDefend->nextTry(),
                                      .each = limits.cooldown};
                },
            .hasTeam = [] { return TeamDefend::plan() != nullptr; },
            .setAutomatic = [](bool on) { RequestRoomBattleAuto(on, TeamMode::Defend); }};
}

// The close button of the lobby, which is a window. Room and editor fill the screen, and have another one.
constexpr const char* WindowCross = "LobbyCanvas.Panel.CloseImg";

constexpr bool Centered = false, ClosesOthers = false;  // see `FormBase`

// The map on which the room shows the members' plans.
int roomMap() {
    constexpr int atNight = 17;
    return playerTeamDefend->group() == TeamDefend::SecondGroup ? atNight : Maps::Allotments;
}

}  // namespace

// Without a shade, since the maps of the room and of the editor are seen and touched behind this screen.
TeamDefendFrame::TeamDefendFrame() : ITeamChat("TeamDefend.xml", Centered, ClosesOthers) {
    m_bShade = false;
    m_bCloseAnim = false;
}

void TeamDefendFrame::_initUI() {
    ITeamChat::_initUI();
    StageLobby::Mode mode = lobby();
    mode.editTeam = [this] { ChangeTab(DefendEditor); };
    mode.leave = [this] { leave(); };
    attachLobby("LobbyCanvas.DungeonSelectCanvas", std::move(mode));
    onClick(WindowCross, [this] { DoCloseClick(); });
    initRoom();
    m_editor.attach(this);
}

void TeamDefendFrame::_setText() {
    ITeamChat::_setText();
    setText("LobbyCanvas.TitleLabel", Texts::TeamDefence);
    m_editor.setText();
}

// --- Opening and closing

void TeamDefendFrame::Show(FormBase* returnTo) {
    Show();
    m_returnTo = returnTo;
}

void TeamDefendFrame::_initData() {
    ITeamChat::_initData();
    m_returnTo = nullptr;
    m_lobby.reset();
    m_tab = DefendNowhere;
    ChangeTab(DefendLobby);
}

void TeamDefendFrame::ShowFrame() {
    ITeamChat::ShowFrame();
    if (!IsShow()) return;
    rooms().forget();
    m_tab = DefendNowhere;
    ChangeTab(DefendLobby);
}

// True for the states of this screen and of its battle.
bool TeamDefendFrame::IsNoNeedToStore(int state) const {
    return state >= StateTeamDefend && state <= StateTeamDefendBattle;
}

void TeamDefendFrame::ChangeTab(E_TeamDefendFrameTab tab) {
    if (!IsShow() || tab == m_tab) return;
    if (m_tab == DefendEditor) m_editor.close();
    if (m_tab == DefendRoom) closeChat();
    m_lobby.close();
    forgetDrawn();
    m_tab = tab;
    show("LobbyCanvas", tab == DefendLobby);
    show("RoomCanvas", tab == DefendRoom);
    show("EditCanvas", tab == DefendEditor);
    show("CloseImg", tab != DefendLobby);
    constexpr int states[] = {0, StateTeamDefend, StateTeamDefendTabs, StateTeamDefendGuard};  // by tab
    static_assert(std::size(states) == DefendEditor + 1);
    GameStateMgr::Instance()->PushGameState(states[tab]);
    if (tab == DefendLobby) m_lobby.open();
    if (tab == DefendEditor) m_editor.open();
}

void TeamDefendFrame::Close(bool animated) {
    if (!IsShow()) return;
    if (rooms().hasBegun()) rooms().forget();
    if (m_tab == DefendEditor) m_editor.close();
    forgetDrawn();
    m_tab = DefendNowhere;
    ITeamChat::Close(animated);
}

void TeamDefendFrame::onBackKey() { tapOn(get(m_tab == DefendLobby ? WindowCross : "CloseImg")); }

void TeamDefendFrame::DoCloseClick() {
    if (m_tab == DefendEditor) return m_editor.closeClick();
    if (m_tab == DefendLobby) return leave();
    rooms().leave();
    InviteFriendFrame::Instance()->ReSetAll();
    ChangeTab(DefendLobby);
}

// Leaves the editor for the lobby. If the editor was opened from another screen, or if the lobby is shown,
// closes this screen and shows `m_returnTo`, if there is one.
void TeamDefendFrame::leave() {
    if (m_tab == DefendEditor && !m_returnTo) return ChangeTab(DefendLobby);
    const engine::Ptr<FormBase> back(std::exchange(m_returnTo, nullptr));
    Close();
    GameStateMgr::Instance()->PopGameState(GameLogic::Instance()->GetState());
    closeChat();
    if (back) back->ShowFrame();
}

void TeamDefendFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_tab == DefendLobby) m_lobby.updateTime();
    if (m_tab == DefendRoom && seconds > 0) RefreshCountdown(seconds);
    if (m_tab == DefendEditor) m_editor.update();
    BuildUpgradeFrame::Instance()->Update(seconds);
}

// --- The lobby

void TeamDefendFrame::ShowLobby() {
    if (!IsShow()) return;
    if (m_tab == DefendLobby)
        m_lobby.refresh();
    else
        ChangeTab(DefendLobby);
}

// --- The editor

void TeamDefendFrame::SetSelBuilding(Building* building) {
    if (IsShow() && m_tab == DefendEditor) m_editor.select(building);
}
void TeamDefendFrame::NodeOnMoveEnd() {
    if (IsShow() && m_tab == DefendEditor) m_editor.moved();
}
void TeamDefendFrame::RefreshKinds(uint8_t kind) {
    if (IsShow() && m_tab == DefendEditor) m_editor.refreshKinds();
    BuildUpgradeFrame::Instance()->ReflashByBaseId(kind);
}

void InstallTeamDefendScreens() {
    Screens::add("TeamDefendFrame", [] { return TeamDefendFrame::Instance(); });
    ITeamChat::follow<TeamDefendFrame>(playerTeamDefend);
    TeamDefend::secondPassed.listen([](float seconds) { TeamDefendFrame::Instance()->Update(seconds); });
    TeamDefend::kindChanged.listen([](uint8_t kind) { TeamDefendFrame::Instance()->RefreshKinds(kind); });
    TeamDefend::battleBegins.listen(
        [](const std::vector<Hero*>& own) { BattleFrame::Instance()->InitBattleHero(own); });
    TeamDefend::rewardAnswered.listen([](bool canOpenBoxes) {
        TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
        if (canOpenBoxes)
            report->ShowRandomTeamDefendReward();
        else
            report->AllowExit();
    });
    constexpr int battleEnded = 2730;
    Messages::on<MSG_RESP_ROOM_RESULT>(battleEnded, [](auto& message) {
        if (GameLogic::Instance()->GetState() != StateTeamDefendBattle) return;
        BattleFrame::Instance()->SetStatus(BattleEnded);
        TeamDungeonBattleReportFrame::Instance()->ShowRespTeamDefendResult(message);
    });
    SceneHub::get().teamDefend = TeamDefendFrame::Instance();
    HeroPosts::on(StateTeamDefendGuard, GuardTown::Instance());
    GuardTown::Instance()->changed = [] { TeamDefendFrame::Instance()->editor().changed(); };
    GameLogic::setMap(StateTeamDefendTabs, roomMap);
    FormationAlertFrame::on(FormationTeamDefend,
                            {.save = [] { TeamDefendFrame::Instance()->editor().save(); },
                             .leave = [] { TeamDefendFrame::Instance()->editor().goOn(); }});
    Alerts::ok(AlertNoTeamPlan, [](const AlertArgs&) {
        TeamDefendFrame::Instance()->Show(static_cast<FormBase*>(Screens::get("InvitationNotifysFrame")));
        TeamDefendFrame::Instance()->ChangeTab(DefendEditor);
    });
    GameStateMgr::onPop([](int from, int) {
        if (from == StateTeamDefendBattle) TeamDefendFrame::Instance()->ShowFrame();
    });
}
