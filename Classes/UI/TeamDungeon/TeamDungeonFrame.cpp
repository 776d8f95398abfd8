#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/SandTable/GuardCell.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextKickOut = 34295 };
constexpr Color3 Own{215, 77, 15}, Others{255, 255, 255};
const std::string mapCanvas = "RoomCanvas.MapCanvas";

// The last digit of a stage's id is its number in the group, which is part of its name.
std::string nameOf(const TeamStage& stage) {
    return formatText(GetTextInfo(uint32_t(stage.NameID)), stage.Id % 10);
}
std::string pathOfCell(int cell) { return formatText("%s.AttackCell%d", mapCanvas, cell); }
std::string pathOfSeat(int seat) { return formatText("RoomCanvas.PlayerCanvas.Player_%d", seat); }

StageLobby::Mode lobby() {
    return {.help = EventHelpTeamDungeon,
            .ticket = TeamDungeon::Ticket,
            .lastOpen = TeamDungeon::LastOpen,
            .showsTeamButton = true,
            .groups = [] { return teamTables().GetTeamDungeonGroupNum(); },
            .stages =
                [](int group) {
                    std::vector<const TeamStage*> stages;
                    if (const T_TeamDungeonGroup* row = teamTables().GetTeamDungeonGroupInfo(group))
                        for (const T_TeamDungeonInfo& stage : row->stages) stages.push_back(&stage);
                    return stages;
                },
            .name = nameOf,
            .firstRewardWaits = [](uint16_t stage) { return playerTeamDungeon->firstRewardWaits(stage); },
            .tries =
                [] {
                    const TeamTables::Limits& limits = teamTables().teamDungeonLimits();
                    return LobbyTries{.left = GetMainPlayer()->GetTeamDungeonEnterNum(),
                                      .most = limits.number,
                                      .next = playerTeamDungeon->nextTry(),
                                      .each = limits.cooldown};
                },
            .hasTeam = TeamDungeon::hasTeam,
            .setAutomatic = [](bool on) { RequestRoomBattleAuto(on, TeamMode::Dungeon); }};
}

}  // namespace

void TeamDungeonFrame::_initUI() {
    ITeamChat::_initUI();
    StageLobby::Mode mode = lobby();
    mode.editTeam = [this] { CHeroTeamMgr::Instance()->GotoTeamSetting(TeamInDungeon, this); };
    mode.leave = [this] { Close(); };
    attachLobby("DungeonSelectCanvas", std::move(mode));
    m_mapY = get(mapCanvas)->getPositionY();
    m_teams.attach(get<D_Canvas>("DungeonSelectCanvas.TeamSetCanvas"), TeamInDungeon);
    for (int team = 1; team <= LineupTabs::Count; ++team)
        onClick(formatText("DungeonSelectCanvas.TeamSetCanvas.CanvasNum%d", team),
                [=, this] { m_teams.choose(team); });
    for (int cell = 0; cell < TeamDungeon::Cells; ++cell)
        onClick(
            pathOfCell(cell), [=, this] { cellClick(cell); }, Silent);
    for (int seat = 0; seat < TeamSeats::Count; ++seat)
        onClick(pathOfSeat(seat) + ".CanvasHead", [this] {
            m_showsPower = !m_showsPower;
            showHeads();
        });
    onClick("RoomCanvas.BottomCanvs.BeginBattleCanvs", [] { RequestTeamDungeonRoomReady(); });
    onClick("LookPlayerCanvas.BtnClose", [this] { BackToRoom(); });
    onClick("LookPlayerCanvas.BtnCanvas.BtnAddFriend", [this] {
        const int64_t member = rooms().memberLineup().userId;
        if (member != ownId()) playerFriends->Addfriend(Befriend, member);
    });
    onClick("LookPlayerCanvas.BtnCanvas.BtnKickOut",
            [this] { RequestRoomKickPlayer(rooms().memberLineup().userId); });
}

void TeamDungeonFrame::_setText() {
    ITeamChat::_setText();
    SetTitle(GetTextInfo(Texts::TeamDungeon));
    setText("LookPlayerCanvas.BtnCanvas.BtnAddFriend.Label", Texts::Befriend);
    setText("LookPlayerCanvas.BtnCanvas.BtnKickOut.Label", TextKickOut);
}

// --- Opening and closing

void TeamDungeonFrame::_initData() {
    ITeamChat::_initData();
    if (m_nShowUserId != ownId()) m_lobby.reset();  // another player has logged in
    m_showsPower = false;
    ShowLobby();
    warnIfStoresFull();
}

void TeamDungeonFrame::ShowFrame() {
    ITeamChat::ShowFrame();
    if (IsShow()) ShowLobby();
}

void TeamDungeonFrame::ShowFrameEx() {
    if (!layout()) return;
    rooms().forget();
    ShowFrame();
}

void TeamDungeonFrame::DoCloseClick() {
    if (m_tab == LineupTab) return BackToRoom();
    if (m_tab == LobbyTab) return Close(true);
    rooms().leave();
    InviteFriendFrame::Instance()->ReSetAll();
    ShowLobby();
}

void TeamDungeonFrame::ChangeTab(E_TeamDungeonFrameTab tab) {
    m_tab = tab;
    show("DungeonSelectCanvas", tab == LobbyTab);
    show("RoomCanvas", tab == RoomTab);
    show("LookPlayerCanvas", tab == LineupTab);
    if (tab != LobbyTab) m_lobby.close();
}

void TeamDungeonFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_tab == LobbyTab) return m_lobby.updateTime();
    if (seconds > 0) RefreshCountdown(seconds);
}

// --- The lobby

void TeamDungeonFrame::ShowLobby() {
    if (!IsShow()) return;
    // The chat would cover the lobby. It is shown again when this window closes.
    if (m_tab != LobbyTab) ChatFrame::Instance()->Close();
    ChangeTab(LobbyTab);
    Center();
    m_lobby.open();
    m_teams.refresh();
}

// Centres the window, but on narrow screens moves it aside, where the chat's handle would cover its edge.
void TeamDungeonFrame::moveBesideChat() {
    Center();
    D_Canvas* window = layout()->GetRoot();
    const float margin = window->getPositionX();
    const float aside = std::clamp(ChatFrame::Instance()->handleWidth() - margin, 0.f, std::max(margin, 0.f));
    window->setPositionX(margin + (IsArial() ? -aside : aside));
}

void TeamDungeonFrame::RefreshHeroTeamNum() {
    if (!IsShow()) return;
    m_teams.refresh();
    RefreshLobby();
}

// --- The room

void TeamDungeonFrame::ShowRoom() {
    if (!IsShow()) return;
    m_showsPower = false;
    const bool enters = m_tab == LobbyTab;
    ChangeTab(RoomTab);
    const T_TeamDungeonInfo* stage = rooms().stage();
    setText("RoomCanvas.LabelDungeonName", stage ? nameOf(*stage) : "");
    if (stage) setPicture(mapCanvas + ".MapBkg", stage->SmallMapRes);
    if (enters) openChat();  // the chat stays as it is when others enter
    moveBesideChat();
    floatMap();
    RefreshRoom();
    RefreshCountdown(0);
}

// Moves the map gently up and down.
void TeamDungeonFrame::floatMap() {
    constexpr float seconds = 1.25f;
    const float height = uiScaled(8);
    D_Control* canvas = get(mapCanvas);
    canvas->stopActions();
    canvas->setPositionY(m_mapY);
    canvas->run(RepeatForever::create(
        Sequence::create({MoveBy::create(seconds, {0, height}), MoveBy::create(seconds, {0, -height})})));
}

void TeamDungeonFrame::BackToRoom() {
    if (IsShow() && m_tab == LineupTab) ChangeTab(RoomTab);
}

void TeamDungeonFrame::RefreshRoom() {
    if (!IsShow() || m_tab == LobbyTab) return;
    if (m_tab == LineupTab && !rooms().member(rooms().memberLineup().userId)) BackToRoom();
    showCells();
    showHeads();
    showButtons();
}

void TeamDungeonFrame::showCells() {
    const T_TeamDungeonInfo* stage = rooms().stage();
    constexpr int lavaGroup = 1;
    constexpr float figureSize = 0.5f;
    const char* ground = stage && stage->group == lavaGroup ? "lavaCell" : "AttackCell";
    for (int i = 0; i < TeamDungeon::Cells; ++i) {
        auto* cell = get<D_Canvas>(pathOfCell(i));
        const TeamDungeonPlayerInfo* member = rooms().memberAt(i);
        cell->setVisible(stage && stage->positions.contains(i));
        cell->SetPicture("BkImg", formatText("ui/res/teamdungeon/%s%s.png", ground, member ? "2" : ""));
        cell->SetText("LabelName", member ? member->name : "");
        cell->Show("LabelName", member);
        cell->Show("NamePlate", member);
        cell->Find<D_Label>("LabelName")->SetColor(member && member->userId == ownId() ? Own : Others);
        cell->Find("ImgHero")->removeChildren();
        if (member) showFigure(cell->Find("ImgHero"), member->hero, figureSize);
    }
}

void TeamDungeonFrame::showHeads() {
    for (int seat = 0; seat < TeamSeats::Count; ++seat) {
        auto* head = get<D_Canvas>(pathOfSeat(seat));
        const TeamDungeonPlayerInfo* member = rooms().member(rooms().seats()[seat]);
        const T_HeroInfo* hero = member ? heroTables().GetHeroInfo(uint16_t(member->hero)) : nullptr;
        head->Show("CanvasHead", hero);
        head->Show("BkImg", !hero);
        head->Show("CanvasBattePower", member && m_showsPower);
        if (!member || !hero) continue;
        head->SetPicture("CanvasHead.ImgSoldier", hero->Icon_s);
        head->SetText("CanvasHead.LabelNum", levelTextApart(member->level));
        head->SetText("CanvasBattePower.LabelName", member->name);
        head->SetText("CanvasBattePower.LabelBattlePower", std::to_string(member->power));
    }
}

void TeamDungeonFrame::cellClick(int cell) {
    if (const TeamDungeonPlayerInfo* member = rooms().memberAt(cell))
        RequesetRoomPlayerLineup(member->userId);
    else
        RequestTeamDungeonChangePos(uint8_t(cell));
}

// --- The line-up of a member

void TeamDungeonFrame::ShowMemberLineup() {
    if (!IsShow() || m_tab == LobbyTab) return;
    ChangeTab(LineupTab);
    const TeamDungeon::MemberLineup& lineup = rooms().memberLineup();
    const TeamDungeonPlayerInfo* member = rooms().member(lineup.userId);
    const std::string canvas = "LookPlayerCanvas.";
    setText(canvas + "TopCanvas.LabelName", member ? member->name : "");
    setText(canvas + "TopCanvas.LabelBattlePower", std::to_string(lineup.power));
    constexpr float petSize = 0.4f;
    const float scale = get(canvas + "HeroTeamCanvas")->getScale();
    const Point besideHero{60 * scale, 40 * scale};
    for (size_t i = 0; i < LineupCells; ++i) {
        auto* cell = get<D_Canvas>(formatText("%sHeroTeamCanvas.CellCanvas.Cell%d", canvas, int(i)));
        cell->Show("SelectImg", false);
        cell->Find("ImgHero")->removeChildren();
        showFigure(cell->Find("ImgHero"), lineup.heroes[i]);
        if (lineup.heroes[i]) showFigure(cell->Find("ImgHero"), lineup.pets[i], petSize, besideHero);
    }
    const bool isOther = lineup.userId != ownId();
    enable(canvas + "BtnCanvas.BtnAddFriend", isOther);
    enable(canvas + "BtnCanvas.BtnKickOut", isOther && rooms().isLeader());
}

void TeamDungeonFrame::Invite(int64_t userId) { RequestTeamDungeonInviteFriend(userId); }

void InstallTeamDungeonScreens() {
    ITeamChat::follow<TeamDungeonFrame>(playerTeamDungeon);
    DungePlayer::teamBegins.listen(
        [](const std::vector<Hero*>& own) { BattleFrame::Instance()->InitBattleHero(own); });
    TeamDungeon::lineupArrived.listen([] { TeamDungeonFrame::Instance()->ShowMemberLineup(); });
    TeamDungeon::rewardAnswered.listen([](bool boxes) {
        TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
        if (boxes)
            report->ShowRandomDungeonReward();
        else
            report->AllowExit();
    });
    // The player has removed the member whose line-up he looks at.
    Messages::on(2620, [] { TeamDungeonFrame::Instance()->BackToRoom(); });
    Messages::on<MSG_RESP_ROOM_RESULT>(2630, [](auto& message) {
        if (GameLogic::Instance()->GetState() != StateTeamDungeon) return;
        BattleFrame::Instance()->SetStatus(BattleEnded);
        TeamDungeonBattleReportFrame::Instance()->Show(message, ReportDungeon);
    });
    Screens::add("TeamDungeonFrame", [] { return TeamDungeonFrame::Instance(); });
    Screens::add("TeamDungeonBattleReportFrame", [] { return TeamDungeonBattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("TeamDungeonBattleReportFrame");
    Alerts::ok(AlertNoTeamLineup, [](const AlertArgs& a) {
        CHeroTeamMgr::Instance()->GotoTeamSetting(TeamInDungeon, a.caller);
    });
    PlayerHub::on(PlayerHub::Tick::TeamDungeonReport, [](float seconds) {
        TeamDungeonFrame::Instance()->Update(seconds);
        TeamDungeonBattleReportFrame::Instance()->Update(seconds);
    });
    PaidActions::on(PayTeamDungeonReward, [](const PaidArgs&) {
        TeamDungeonBattleReportFrame::Instance()->SendRequestRewardByCredit();
    });
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamInDungeon) TeamDungeonFrame::Instance()->RefreshHeroTeamNum();
    });
    GameStateMgr::onPop([](int from, int to) {
        if (from == StateTeamDungeon && to == StateMainCity) TeamDungeonFrame::Instance()->ShowFrameEx();
    });
}
