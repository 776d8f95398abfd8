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
#include "tests/support/Requests.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

namespace {

using sample::Account;

constexpr uint16_t FirstDungeon = 1001, FirstDefence = 2001;  // ids of stages
constexpr const char* Nothing = "-";  // taps only the OK of a question, since `open` has done the rest
// Cells of the town on which nothing stands.
constexpr std::pair<int, int> FreePlace{69, 65}, OtherFreePlace{67, 73};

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
    soon([=] { return modes::hasReached(mode->state); });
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
void prepareTable(Account& me) {
    answerRequest(me, Message(MSG_REQUEST_SANDTABLEINFO{}));
    constexpr int32_t muchExperience = 30'000;
    constexpr int muchStamina = 500;
    auto& table = me.get<sample::SandTable>();
    table.exp = std::max(table.exp, muchExperience);
    table.stamina = muchStamina;
    tellSandTable(me);
}
// Gives the player all fields that can change their owner, with something to collect.
void ownFields(Account& me) {
    prepareTable(me);
    for (auto& [cell, holder] : me.get<sample::SandTable>().holders)
        holder.owner = me.userId, holder.stored = 500;
}
// Beats the guards of a field, and places the surprise and the hero there.
void hideSurprise(Account& me) {
    prepareTable(me);
    auto& table = me.get<sample::SandTable>();
    for (auto& [cell, meeting] : table.meetings)
        if (sample::fieldKind(cell) == sample::Guards) {
            constexpr double never = 1e9;  // ms
            meeting.over = 1, meeting.returns = sample::now() + never;
            table.surprise = table.cell = cell;  // `cell`: where the hero is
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

void lineUpTwoTeams() {
    const HeroLineup alone{CHeroTeamMgr::Instance()->GetTeam(TeamUncharted, 1)->front()};
    constexpr bool save = false;
    CHeroTeamMgr::Instance()->UpdateTeam(TeamUncharted, {alone, alone}, save);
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
    MSG_REQUEST_GOBLIN_EVENT_TRIGGER m{.one = 1, .goblin = 1, .x = FreePlace.first, .y = FreePlace.second};
    answerRequest(me, Message(m));
}
void openTent() {
    soon([] { return Player_Npc::Instance()->GetBuildingCompleteGoblin() != nullptr; });
    Player_Npc::Instance()->ShowGoblinReceive();
}

// --- In the war of the guilds

constexpr int FirstLineup = 0;
void lineUpAtForts() {
    samples().at("TerritoryFrame")();
    auto* war = ConsortiaTerritoryMgr::Instance();
    if (war->GetTerritoryLineup(FirstLineup)) return;
    for (const auto& [id, hero] : ownHeroes())
        if (hero->fights()) {
            constexpr uint8_t middle = 5;
            war->MyRequestTySetLineup(FirstLineup, {{.hero = uint8_t(id), .cell = middle}});
            break;
        }
    soon([=] { return war->GetTerritoryLineup(FirstLineup) != nullptr; });
}
// Taps a button at the first fort that a road connects with the line-up's camp.
void chooseAtFort(const char* button) {
    lineUpAtForts();
    const auto* war = ConsortiaTerritoryMgr::Instance();
    auto* map = dynamic_cast<D_ScrollView*>(guide::controlOf("TerritoryFrame", "MapCanvas"));
    if (!map || !war->GetTerritoryLineup(FirstLineup)) return;
    const int camp = war->GetTerritoryLineup(FirstLineup)->fort;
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
void inviteToRoom(Account& me, sample::TeamGame game, uint16_t stage) {
    openRoom(cousin(me), game, stage);
    inviteFriend(cousin(me), game, me.userId);
}
void inviteToDungeon(Account& me) { inviteToRoom(me, sample::TeamDungeons, FirstDungeon); }
void inviteToDefence(Account& me) { inviteToRoom(me, sample::TeamDefences, FirstDefence); }

void fillClub(Account& me) {
    sample::Club& club = *sample::clubOf(me);
    for (int64_t user = sample::FirstVillager; user < sample::FirstVillager + 3; ++user) {
        if (club.find(user)) continue;
        if (sample::Club* before = sample::clubOf(*me.world.find(user)))
            std::erase_if(before->members, [=](const auto& member) { return member.userId == user; });
        club.members.push_back({.userId = user, .job = JobNone});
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
    playerTeamDefend->enter(FirstDefence, AnyRoom::OwnRoom);
    soon([] { return playerTeamDefend->room() != 0; });
    frames(30);
    auto* room = TeamDefendFrame::Instance();
    constexpr int places = 9;
    for (int place = 0; place < places; ++place)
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
// Opens the chat's notice board, with the line of a player who looks for a guild.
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

// Drags a tower to a free place, or to the other one if it is there already. No sign of another building
// covers this tower, so that touches reach it.
void dragTower() {
    using engine::TouchDispatcher;
    const Building* tower = GetMainPlayer()->GetBuildingByBaseId(Houses::SlingerTower);
    const std::pair<int, int> from{tower->GetX(), tower->GetY()},
        to = from == FreePlace ? OtherFreePlace : FreePlace;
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
    using namespace Requests;
    // `asksAgain` is false where the game counts the request as done before it is answered.
    return {
        {CreatePlayer, "CreateRoleFrame", "CanvasMain.CanvsOK"},
        {.request = RenamePlayer,
         .screen = "CreateRoleFrame",
         .taps = "CanvasMain.CanvsOK",
         .open = nameAgain},
        {.request = MoveHouse, .screen = "GameFrame", .taps = Nothing, .open = dragTower},
        {.request = PlacePedlar, .screen = "GameFrame", .taps = Nothing, .open = putUpTent},
        {.request = ReceivePedlar,
         .screen = "NpcAlertFrame",
         .taps = "CanvasReceive.NormalBtn",
         .first = letWork,
         .open = openTent},
        {.request = SetRaceLineup, .screen = "ArenaFrame", .taps = "CanvasCheck", .open = moveInDefence},
        {.request = GatherSharedField,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.CollectBtn",
         .first = ownFields,
         .open = standOn<Field::Shared>,
         .asksAgain = false},
        {.request = GatherInk,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.CollectBtn",
         .first = prepareTable,
         .open = standOn<Field::Resource>,
         .asksAgain = false},
        {.request = SnatchGuards,
         .screen = TableReport,
         .taps = "FailButtonCanvas.PassBtn",
         .first = prepareTable,
         .open = loseAtTable},
        {.request = UpgradeField,
         .screen = "STMainFrame",
         .taps = Grow,
         .first = prepareTable,
         .open = standOn<Field::Resource>},
        {.request = AskForFieldOwner,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.InfoBtn",
         .first = prepareTable,
         .open = standOn<Field::Shared>},
        {.request = TriggerSurprise,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.FunctionBtn",
         .first = hideSurprise,
         .open = standOn<Field::Monster>},
        {.request = UpgradeSharedField,
         .screen = "STMainFrame",
         .taps = Grow,
         .first = ownFields,
         .open = standOn<Field::Shared>},
        {GiveClubJob, "MyConsortiaFrame", Member + "CanvasAccredit", fillClub},
        {GiveClubAway, "MyConsortiaFrame", Member + "CanvasGiven > ExitFrame/OKCanvs", fillClub},
        {.request = InviteToClub, .screen = "ChatFrame", .taps = Seeker, .open = readBoard},
        {AskForVote, "MyConsortiaFrame", Vote, callVote},
        {VoteForLeader, "MyConsortiaFrame", Vote + " > CanvasVote.MemberListBox.0.ItemCanvs.VoteCanvs",
         callVote},
        {.request = PayForClubBoss, .screen = "ConsortiaBossFrame", .taps = Nothing, .open = fightBossAgain},
        {.request = AcceptDungeonInvitation,
         .screen = "InvitationNotifysFrame",
         .taps = Invited,
         .first = inviteToDungeon,
         .asksAgain = false},
        {.request = SendOutOfDungeonRoom,
         .screen = "TeamDungeonFrame",
         .taps = "LookPlayerCanvas.BtnCanvas.BtnKickOut",
         .open = lookAtMember},
        {.request = MoveInDefenceRoom, .screen = "TeamDefendFrame", .taps = Nothing, .open = moveInRoom},
        {.request = AcceptDefenceInvitation,
         .screen = "InvitationNotifysFrame",
         .taps = Invited,
         .first = inviteToDefence,
         .open = readInvitations},
        {.request = March,
         .screen = "TerritoryFrame",
         .taps = Nothing,
         .open = [] { chooseAtFort("TeamCanvs1"); }},
        {.request = RallyAtFort,
         .screen = "TerritoryFrame",
         .taps = Nothing,
         .open = [] { chooseAtFort("RallyCanvs"); }},
        {WarmAllEggs, "ConsortiaPetListFrame", "CanvasRankMain.ConsortiaInfoCanvs.HelpAllCanvs", fillClub},
        {.request = MoveClubHouse, .screen = "CD_MainFrame", .taps = Nothing, .open = moveOnHill<1>},
        {.request = MoveClubHouses, .screen = "CD_MainFrame", .taps = Nothing, .open = moveOnHill<2>},
        {PromoteGuide, "CD_HeroPromotionFrame", "HeroPromotionCanvs.UpgradeCanvs", teachGuides},
        {.request = SetMoorLineup,
         .screen = "UNC_MainFrame",
         .taps = "TeamSetCanvas.CanvasNum2",
         .open = lineUpTwoTeams,
         .asksAgain = false},
        {.request = ForceMonsters,
         .screen = MoorReport,
         .taps = "FailButtonCanvas.PassBtn",
         .open = loseOnMoor},
        {.request = RepeatCoop,
         .screen = "MultiPveReportFrame",
         .taps = "ExitBtn",
         .first = [](Account& me) { leader = &me; },
         .open = fightTogether},
    };
}

}  // namespace lost
