// Further requests that LostAnswersTest.cpp doesn't find by tapping the buttons of a screen: most need
// another map or other players, some a new name, a goblin or a drag.
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Chat/BoardComposer.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Touch.h"
#include "server/CoopRooms.h"
#include "server/GuildDomain.h"
#include "server/GuildOffice.h"
#include "server/SandTable.h"
#include "server/TeamRooms.h"
#include "server/Town.h"
#include "tests/fuzz/LostWays.h"
#include "tests/support/Defeat.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

namespace {

using sample::Account;

constexpr uint16_t FirstDungeon = 1001, FirstDefence = 2001;  // ids of stages
constexpr const char* Nothing = "-";  // taps only the OK of a question, since `open` has done the rest

template <class Condition>
bool soon(Condition condition) {
    return until(condition, modes::Patience, modes::Pause);
}

void enter(std::string_view name) {
    Screens::show("GameFrame");
    const auto mode = std::ranges::find(modes::all(), name, &Mode::name);
    for (const Mode::Step& step : mode->way) {
        frames(10);
        if (!soon(step)) return;
    }
    soon([=] { return modes::answer(), GameLogic::Instance()->GetState() == mode->state; });
}

// --- At the sand table. `standOn` moves the hero to a field of this kind, and selects it.

template <SandTableField::Kind kind>
void standOn() {
    PuzzlePlayer* table = PuzzlePlayer::Instance();
    enter("sand table");
    soon([=] { return table->IsOperateable(); });
    for (const auto& [cell, field] : table->fields()) {
        std::vector<int> way;
        const bool isHere = table->GetHeroCellID() == cell;
        if (field->GetType() != kind ||
            (!isHere && table->MeasureMovePath(cell, way) != PuzzlePlayer::WayFree))
            continue;
        table->PickUpMapCell(cell);
        if (!isHere) table->MoveTo(cell);
        soon([=, at = cell] { return table->IsOperateable() && table->GetHeroCellID() == at; });
        table->PickUpMapCell(0);
        return table->PickUpMapCell(cell);
    }
}

// Creates the table, and gives the player much experience there, and stamina.
void awake(Account& me) {
    answerRequest(me, Message(MSG_REQUEST_SANDTABLEINFO{}));
    constexpr int32_t much = 30'000;
    auto& table = me.get<sample::SandTable>();
    table.exp = std::max(table.exp, much);
    table.stamina = 500;
    tellSandTable(me);
}
// Gives the player all fields that can change their owner, with something to collect.
void ownFields(Account& me) {
    awake(me);
    for (auto& [cell, rival] : me.get<sample::SandTable>().rivals)
        rival.owner = me.userId, rival.stored = 500;
}
void hideSurprise(Account& me) {
    awake(me);
    auto& table = me.get<sample::SandTable>();
    for (auto& [cell, meeting] : table.meetings)
        if (sample::fieldKind(cell) == sample::Guards) {
            meeting.over = 1, meeting.returns = sample::now() + 1e9;
            table.surprise = table.cell = cell;  // the hero is there, too
            break;
        }
    tellSandTable(me);
}

constexpr const char *TableReport = "SandTableMonsterBattleReportFrame",
                     *MoorReport = "UNC_BattleReportFrame";

// Loses a battle. The report then offers to pass the guards for sparks.
void lose(const char* mode, const char* report) {
    enter(mode);
    soon([=] {
        modes::deploy();
        defeat(CampAttacker);
        return Screens::isShown(report);
    });
    frames(120);
}
void loseAtTable() { lose("sand table monster", TableReport); }
void loseOnMoor() { lose("uncharted monster", MoorReport); }

void bringTwoTeams() {
    const HeroLineup alone{CHeroTeamMgr::Instance()->GetTeam(TeamUncharted, 1)->front()};
    CHeroTeamMgr::Instance()->UpdateTeam(TeamUncharted, {alone, alone}, false);
    enter("uncharted lands");
    soon([] { return UnchartedPlayer::Instance()->IsOperateable(); });
}

// --- Goblins

void putUpTent() {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    Player_Npc* pedlars = Player_Npc::Instance();
    const Goblin* pedlar = pedlars->GetUsableGoblinWithEventForNode();
    if (!pedlar) return;
    const engine::Point cell = home->FindCellPos(pedlar->GetEventInfo()->BuildingId);
    const engine::Point ground =
        home->map()->grid().GetMapPositionByCell(MainArea, int(cell.x), int(cell.y), CellPoint::Centre);
    home->map()->CameraMoveTo(int(ground.x), int(ground.y), 0);
    pedlars->choose(*pedlar);
    frames(30);
    guide::press(guide::placingButton())();
}

// Lets a goblin put up his tent and work there for a second at most. `openTent` waits until he has finished.
void letWork(Account& me) {
    sample::longestWait = 1;
    MSG_REQUEST_GOBLIN_EVENT_TRIGGER m{.one = 1, .goblin = 1, .x = 69, .y = 65};
    answerRequest(me, Message(m));
}
void openTent() {
    soon([] { return Player_Npc::Instance()->GetBuildingCompleteGoblin() != nullptr; });
    Player_Npc::Instance()->ShowGoblinReceive();
}

// --- In the war of the guilds

void lineUpAtForts() {
    samples().at("TerritoryFrame")();
    auto* war = ConsortiaTerritoryMgr::Instance();
    if (war->GetTerritoryLineup(0)) return;
    for (const auto& [id, hero] : ownHeroes())
        if (hero->fights()) {
            war->MyRequestTySetLineup(0, {{uint8_t(id), 5}});
            break;
        }
    soon([=] { return war->GetTerritoryLineup(0) != nullptr; });
}
// Taps a button at the first fort that a road connects with the line-up's camp.
void chooseAtFort(const char* button) {
    lineUpAtForts();
    const auto* war = ConsortiaTerritoryMgr::Instance();
    auto* map = dynamic_cast<D_ScrollView*>(guide::controlOf("TerritoryFrame", "MapCanvas"));
    if (!map || !war->GetTerritoryLineup(0)) return;
    const int camp = war->GetTerritoryLineup(0)->fort;
    for (const T_Ty_FortLineData& road : war->map().lines) {
        if (road.from != camp && road.to != camp) continue;
        const std::string fort =
            engine::formatText("CanvasFort.%d_Fort", road.from == camp ? road.to : road.from);
        map->CameraMoveTo(map->content()->Find(fort)->getPosition(), 0);
        for (const std::string& path : {fort, std::string("CanvasOperate.") + button}) {
            guide::press([=]() -> engine::Node* { return map->content()->Find(path); })();
            frames(30);
        }
        return;
    }
}

// --- With other players

Account& cousin(Account& me) {
    Account& pim = *me.world.find(sample::Pim);
    pim.online = true;
    return pim;
}
void callToRoom(Account& me, sample::TeamGame game, uint16_t stage) {
    openRoom(cousin(me), game, stage, true);
    inviteFriend(cousin(me), game, me.userId);
}
void callToDungeon(Account& me) { callToRoom(me, sample::TeamDungeons, FirstDungeon); }
void callToDefence(Account& me) { callToRoom(me, sample::TeamDefences, FirstDefence); }

void fillClub(Account& me) {
    sample::Club& club = *sample::clubOf(me);
    for (int64_t user = sample::FirstVillager; user < sample::FirstVillager + 3; ++user) {
        if (club.find(user)) continue;
        if (sample::Club* before = sample::clubOf(*me.world.find(user)))
            std::erase_if(before->members, [=](const auto& member) { return member.userId == user; });
        club.members.push_back({user, 0, JobNone, 0});
    }
    tellRecord(me.world, club);
}
void callVote(Account& me) {
    fillClub(me);
    sample::clubOf(me)->beginVote(sample::now() + sample::ms(sample::Day));
    tellRecord(me.world, *sample::clubOf(me));
}
void teachGuides(Account& me) {
    constexpr int much = 100'000'000;
    for (auto& guide : sample::hillOf(me.world, *sample::clubOf(me)).guildHeroes)
        guide.experience = much, guide.starPoints = much;
}

void open(const char* screen, std::initializer_list<const char*> moments) {
    samples().contains(screen) ? samples().at(screen)() : Screens::show(screen);
    frames(12);
    for (const char* name : moments) {
        const auto [first, last] = pages().equal_range(screen);
        for (auto page = first; page != last; ++page)
            if (page->second.name == name) page->second.open();
        frames(12);
    }
}

void planDefence() {
    open("TeamDefendFrame", {"plan"});
    GuardTown::Instance()->SaveMap();
    TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
}

void readInvitations() {
    planDefence();
    modes::goHome();
    Screens::show("InvitationNotifysFrame");
}
void moveInRoom() {
    planDefence();
    playerTeamDefend->enter(FirstDefence, true);
    soon([] { return playerTeamDefend->room() != 0; });
    frames(30);
    auto* room = TeamDefendFrame::Instance();
    for (int place = 0; place < 9; ++place)
        if (room->CheckSetPos(place) && !playerTeamDefend->memberAt(place)) return room->SelectRoomPos(place);
}
void lookAtMember() { open("TeamDungeonFrame", {"room", "line-up"}); }

Account* leader = nullptr;  // the account whose game opens the room
// Opens the report of a team battle, and ends the battle on the servers, too.
void fightTogether() {
    open("MultiBattleFrame", {"room", "battle", "report"});
    if (sample::CoopRoom* room = leader ? sample::coopRoomOf(*leader) : nullptr)
        room->phase = sample::CoopRoom::Preparing;
    frames(300);  // until the cards are dealt
}

// Attacks the guild's boss again before the player has rested from the first fight, which costs pledges.
void fightBossAgain() {
    enter("guild boss");
    modes::goHome();
    Screens::show("ConsortiaBossFrame");
    frames(30);
    guide::press(guide::row("ConsortiaBossFrame", "BossListBox_1", "ItemCanvas.CanvasTime.CanvasEnter"))();
}
// Shows a player who looks for a guild on the chat's notice board.
void readBoard() {
    MSG_RESP_GETWORLDCHAT board{};
    board.channel = MSG_REQUEST_SOCIAL_CHAT::Board;
    board.count = 1;
    board.items[0].sender = sample::FirstVillager;
    setText(board.items[0].name, "Walt");
    setText(board.items[0].text,
            engine::formatText("#%d#5000", eventTables().RandomGetSocialChatTextId(BoardSeeksGuild, 0)));
    Screens::show("ChatFrame");
    ChatFrame::Instance()->DoExpand(true, ChatBoard);
    frames(30);
    ChatFrame::Instance()->Clear();
    Messages::dispatch(Message(board));
    frames(30);
}

void nameAgain() {
    Screens::show("CreateRoleFrame");
    CreateRoleFrame::Instance()->UpadatePlayerName();
}

// --- By dragging

// Drags a tower to one of two free places. No sign of another building covers this tower, so that touches
// reach it.
void dragTower() {
    using engine::TouchDispatcher;
    constexpr std::pair<int, int> meadow{69, 65}, grass{67, 73};
    const Building* tower = GetMainPlayer()->GetBuildingByBaseId(Houses::SlingerTower);
    const std::pair<int, int> from{tower->GetX(), tower->GetY()}, to = from == meadow ? grass : meadow;
    const auto finger = [](TouchDispatcher::Phase phase, std::pair<int, int> cell) {
        const ModifyableMap* map = SceneManager::GetInstance()->GetSelfScene()->map();
        TouchDispatcher::dispatch(phase, 1, map->GetScenePoint(cell.first, cell.second));
        frames(1);
    };
    finger(TouchDispatcher::Down, from);
    finger(TouchDispatcher::Up, from);
    finger(TouchDispatcher::Down, from);
    finger(TouchDispatcher::Moved, {(from.first + to.first) / 2, (from.second + to.second) / 2});
    finger(TouchDispatcher::Moved, to);
    finger(TouchDispatcher::Up, to);
}

// Moves buildings on the guild's hill. Those moved in one frame are sent in one message.
template <int Houses>
void moveOnHill() {
    enter("guild hill");
    ConsortiaPlayer* hill = GetConsortiaPlayer();
    soon([=] { return hill->isOpen(); });
    for (int32_t id = 4; id < 4 + Houses; ++id)
        if (Building* house = hill->GetBuilding(id))
            hill->MoveEndGameObject(house, house->GetX(), uint16_t(house->GetY() ^ 1));
}

// Places a defender of the race in another cell.
void moveInDefence() {
    enter("race set-up");
    const auto* green = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
    guide::press(guide::row("ArenaFrame", "CanvasHero.ListBoxHero", "CanvasItem"))();
    for (int cell = 59; green && cell >= 0; --cell)
        if (const CellTypeInfo* square = green->GetCellTypeInfoByCamp(MapSide::Right, cell))
            return ArenaFrame::Instance()->SendHero({}, square);
}

constexpr const char* Invited = "CanvasTab_4 > CanvasInvitation.InvitationListBox.0.ItemCanvas.YesCanvs";
const std::string
    Vote = "CanvsMyself.InfoCanvs.VoteCanvs",
    Grow = "ButtomCanvas.UpgradeBtn > STAlertFrame/SubMitCanvas",
    Member =
        "CanvasTab_2 > CanvsPresent.MangerBtnCanvs > "
        "CanvsPresent.CanvsMemberList.MemberListBox.1.ItemCanvs > CanvasMenu_1.",
    Seeker = "Panel.CanvasFrame.CanvasChat.ListBoxChat.0.CanvasItem > Panel.CanvasFrame.PersonMenu.Canvas_5";

}  // namespace

std::vector<Chance> chancesOutside() {
    using Field = SandTableField;
    constexpr bool countsAtOnce = false;  // `asksAgain` is false: the game counts the request as done at once
    return {
        {1000, "CreateRoleFrame", "CanvasMain.CanvsOK"},
        {1060, "CreateRoleFrame", "CanvasMain.CanvsOK", {}, nameAgain},
        {1313, "GameFrame", Nothing, {}, dragTower},
        {1344, "GameFrame", Nothing, {}, putUpTent},
        {1346, "NpcAlertFrame", "CanvasReceive.NormalBtn", letWork, openTent},
        {1754, "ArenaFrame", "CanvasCheck", {}, moveInDefence},
        {2103, "STMainFrame", "ButtomCanvas.CollectBtn", ownFields, standOn<Field::Shared>, countsAtOnce},
        {2119, "STMainFrame", "ButtomCanvas.CollectBtn", awake, standOn<Field::Resource>, countsAtOnce},
        {2123, TableReport, "FailButtonCanvas.PassBtn", awake, loseAtTable},
        {2129, "STMainFrame", Grow, awake, standOn<Field::Resource>},
        {2134, "STMainFrame", "ButtomCanvas.InfoBtn", awake, standOn<Field::Shared>},
        {2136, "STMainFrame", "ButtomCanvas.FunctionBtn", hideSurprise, standOn<Field::Monster>},
        {2154, "STMainFrame", Grow, ownFields, standOn<Field::Shared>},
        {2219, "MyConsortiaFrame", Member + "CanvasAccredit", fillClub},
        {2221, "MyConsortiaFrame", Member + "CanvasGiven > ExitFrame/OKCanvs", fillClub},
        {2254, "ChatFrame", Seeker, {}, readBoard},
        {2275, "MyConsortiaFrame", Vote, callVote},
        {2277, "MyConsortiaFrame", Vote + " > CanvasVote.MemberListBox.0.ItemCanvs.VoteCanvs", callVote},
        {2296, "ConsortiaBossFrame", Nothing, {}, fightBossAgain},
        {2617, "InvitationNotifysFrame", Invited, callToDungeon, {}, countsAtOnce},
        {2619, "TeamDungeonFrame", "LookPlayerCanvas.BtnCanvas.BtnKickOut", {}, lookAtMember},
        {2707, "TeamDefendFrame", Nothing, {}, moveInRoom},
        {2718, "InvitationNotifysFrame", Invited, callToDefence, readInvitations},
        {3210, "TerritoryFrame", Nothing, {}, [] { chooseAtFort("TeamCanvs1"); }},
        {3214, "TerritoryFrame", Nothing, {}, [] { chooseAtFort("RallyCanvs"); }},
        {3420, "ConsortiaPetListFrame", "CanvasRankMain.ConsortiaInfoCanvs.HelpAllCanvs", fillClub},
        {3502, "CD_MainFrame", Nothing, {}, moveOnHill<1>},
        {3535, "CD_MainFrame", Nothing, {}, moveOnHill<2>},
        {3542, "CD_HeroPromotionFrame", "HeroPromotionCanvs.UpgradeCanvs", teachGuides},
        {3805, "UNC_MainFrame", "TeamSetCanvas.CanvasNum2", {}, bringTwoTeams, countsAtOnce},
        {3811, MoorReport, "FailButtonCanvas.PassBtn", {}, loseOnMoor},
        {4147, "MultiPveReportFrame", "ExitBtn", [](Account& me) { leader = &me; }, fightTogether},
    };
}

}  // namespace lost
