// Requests that LostAnswersTest.cpp doesn't find by tapping the buttons of a screen, since they are sent on a
// map: in the town, at the sand table, on the moor, on a guild's hill or in its war.
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Touch.h"
#include "server/SandTable.h"
#include "tests/fuzz/LostWays.h"
#include "tests/support/Defeat.h"
#include "tests/support/Requests.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

namespace {

using sample::Account;

// --- In the town

// Cells of the town on which nothing stands.
constexpr std::pair<int, int> FreePlace{69, 65}, OtherFreePlace{67, 73};

// Drags a tower to a free place, or to the other one if it is there already. No sign of another building
// covers this tower, so that touches reach it.
void dragTower() {
    using engine::TouchDispatcher;
    const Building* tower = GetMainPlayer()->GetBuildingByBaseId(Houses::SlingerTower);
    const std::pair<int, int> from{tower->GetX(), tower->GetY()},
        to = from == FreePlace ? OtherFreePlace : FreePlace;
    const auto touch = [](TouchDispatcher::Phase phase, std::pair<int, int> cell) {
        constexpr int finger = 1;
        const ModifyableMap* map = SceneManager::GetInstance()->GetSelfScene()->map();
        TouchDispatcher::dispatch(phase, finger, map->GetScenePoint(cell.first, cell.second));
        frames(1);
    };
    // A tap selects the tower. Then the finger can drag it.
    touch(TouchDispatcher::Down, from);
    touch(TouchDispatcher::Up, from);
    touch(TouchDispatcher::Down, from);
    touch(TouchDispatcher::Moved, {(from.first + to.first) / 2, (from.second + to.second) / 2});
    touch(TouchDispatcher::Moved, to);
    touch(TouchDispatcher::Up, to);
}

// Places the tent of the first free goblin, as a player does.
void putUpTent() {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    Player_Npc* pedlars = Player_Npc::Instance();
    const Goblin* pedlar = pedlars->GetUsableGoblinWithEventForNode();
    if (!pedlar) return;
    const engine::Point cell = home->FindCellPos(pedlar->GetEventInfo()->BuildingId);
    const engine::Point ground =
        home->map()->grid().GetMapPositionByCell(MainArea, int(cell.x), int(cell.y), CellPoint::Centre);
    constexpr float atOnce = 0;
    home->map()->CameraMoveTo(int(ground.x), int(ground.y), atOnce);
    pedlars->choose(*pedlar);
    frames(30);
    guide::press(guide::placingButton())();
}

// Lets a goblin put up his tent and work there for a second at most. `openTent` waits until he has finished.
void letWork(Account& me) {
    sample::longestWait = 1;
    constexpr uint8_t firstGoblin = 1;
    const MSG_REQUEST_GOBLIN_EVENT_TRIGGER m{
        .one = 1, .goblin = firstGoblin, .x = FreePlace.first, .y = FreePlace.second};
    answerRequest(me, Message(m));
}
void openTent() {
    soon([] { return Player_Npc::Instance()->GetBuildingCompleteGoblin() != nullptr; });
    Player_Npc::Instance()->ShowGoblinReceive();
}

// --- In races

// Places a defender of the race in another cell.
void moveInDefence() {
    openMode("race set-up");
    const auto* green = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
    guide::press(guide::row("ArenaFrame", "CanvasHero.ListBoxHero", "CanvasItem"))();
    constexpr int lastSquare = 59;
    for (int id = lastSquare; green && id >= 0; --id)
        if (const CellTypeInfo* square = green->GetCellTypeInfoByCamp(MapSide::Right, id))
            return ArenaFrame::Instance()->SendHero({}, square);
}

// --- At the sand table and on the moor

// Moves the hero to a field of this kind, and selects this field.
template <SandTableField::Kind kind>
void standOn() {
    PuzzlePlayer* table = PuzzlePlayer::Instance();
    openMode("sand table");
    soon([=] { return table->IsOperateable(); });
    const auto isAt = [=](int cell) { return table->GetHeroCellID() == cell; };
    const auto canReach = [=](int cell) {
        std::vector<int> way;
        return isAt(cell) || table->MeasureMovePath(cell, way) == PuzzlePlayer::WayFree;
    };
    const auto wanted = std::ranges::find_if(table->fields(), [=](const auto& entry) {
        return entry.second->GetType() == kind && canReach(entry.first);
    });
    if (wanted == table->fields().end()) return;
    const int cell = wanted->first;
    table->PickUpMapCell(cell);
    if (!isAt(cell)) table->MoveTo(cell);
    soon([=] { return table->IsOperateable() && isAt(cell); });
    // Selects the field once more, now that the hero is there.
    constexpr int noCell = 0;
    table->PickUpMapCell(noCell);
    table->PickUpMapCell(cell);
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
    constexpr double muchInk = 500;
    for (auto& [cell, holder] : me.get<sample::SandTable>().holders) {
        holder.owner = me.userId;
        holder.stored = muchInk;
    }
}
// Beats the guards of a field, and places the surprise and the hero there.
void hideSurprise(Account& me) {
    prepareTable(me);
    auto& table = me.get<sample::SandTable>();
    for (auto& [cell, meeting] : table.meetings)
        if (sample::fieldKind(cell) == sample::Guards) {
            constexpr double longTime = 1e9;  // ms
            meeting.over = 1;
            meeting.returns = sample::now() + longTime;
            table.surprise = cell;
            table.cell = cell;  // where the hero is
            break;
        }
    tellSandTable(me);
}

constexpr const char *TableReport = "SandTableMonsterBattleReportFrame",
                     *MoorReport = "UNC_BattleReportFrame";

// Loses a battle. The report then offers to pass the guards for sparks.
void lose(const char* mode, const char* report) {
    openMode(mode);
    soon([=] {
        modes::deploy();
        defeat(CampAttacker);
        return Screens::isShown(report);
    });
    constexpr int untilOffered = 120;
    frames(untilOffered);
}
void loseAtTable() { lose("sand table monster", TableReport); }
void loseOnMoor() { lose("uncharted monster", MoorReport); }

// Gives the player two line-ups for the moor, between which he can change.
void lineUpTwoTeams() {
    constexpr int firstTeam = 1;
    const HeroLineup alone{CHeroTeamMgr::Instance()->GetTeam(TeamUncharted, firstTeam)->front()};
    constexpr bool save = false;
    CHeroTeamMgr::Instance()->UpdateTeam(TeamUncharted, {alone, alone}, save);
    openMode("uncharted lands");
    soon([] { return UnchartedPlayer::Instance()->IsOperateable(); });
}

// --- On the guild's hill

// Moves buildings on the guild's hill by one cell, there or back. Those moved in one frame are sent in one
// message.
template <int count>
void moveOnHill() {
    openMode("guild hill");
    ConsortiaPlayer* hill = GetConsortiaPlayer();
    soon([=] { return hill->isOpen(); });
    constexpr int32_t firstHouse = 4;  // id of the hill's first building
    for (int32_t id = firstHouse; id < firstHouse + count; ++id)
        if (Building* house = hill->GetBuilding(id)) {
            const int row = house->GetY();
            hill->MoveEndGameObject(house, house->GetX(), uint16_t(row % 2 ? row - 1 : row + 1));
        }
}

// --- In the war of the guilds

constexpr int FirstLineup = 0;
// Opens the map of the war, and places a hero in the first line-up if it is empty.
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
        constexpr float atOnce = 0;
        map->CameraMoveTo(map->content()->Find(fort)->getPosition(), atOnce);
        for (const std::string& path : {fort, std::string("CanvasOperate.") + button}) {
            guide::press([=]() -> engine::Node* { return map->content()->Find(path); })();
            frames(30);
        }
        return;
    }
}

// --- Paths to buttons, as in TapWalk.h

constexpr const char* Grow = "ButtomCanvas.UpgradeBtn > STAlertFrame/SubMitCanvas";

}  // namespace

// `asksAgain` is false where the game counts the request as done before it is answered.
std::vector<Chance> chancesOnMaps() {
    using Field = SandTableField;
    using namespace Requests;
    return {
        {.request = MoveHouse, .screen = "GameFrame", .taps = Nothing, .open = dragTower},
        {.request = PlacePedlar, .screen = "GameFrame", .taps = Nothing, .open = putUpTent},
        {.request = ReceivePedlar,
         .screen = "NpcAlertFrame",
         .taps = "CanvasReceive.NormalBtn",
         .prepare = letWork,
         .open = openTent},
        {.request = SetRaceLineup, .screen = "ArenaFrame", .taps = "CanvasCheck", .open = moveInDefence},
        {.request = GatherSharedField,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.CollectBtn",
         .prepare = ownFields,
         .open = standOn<Field::Shared>,
         .asksAgain = false},
        {.request = GatherInk,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.CollectBtn",
         .prepare = prepareTable,
         .open = standOn<Field::Resource>,
         .asksAgain = false},
        {.request = SnatchGuards,
         .screen = TableReport,
         .taps = "FailButtonCanvas.PassBtn",
         .prepare = prepareTable,
         .open = loseAtTable},
        {.request = UpgradeField,
         .screen = "STMainFrame",
         .taps = Grow,
         .prepare = prepareTable,
         .open = standOn<Field::Resource>},
        {.request = AskForFieldOwner,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.InfoBtn",
         .prepare = prepareTable,
         .open = standOn<Field::Shared>},
        {.request = TriggerSurprise,
         .screen = "STMainFrame",
         .taps = "ButtomCanvas.FunctionBtn",
         .prepare = hideSurprise,
         .open = standOn<Field::Monster>},
        {.request = UpgradeSharedField,
         .screen = "STMainFrame",
         .taps = Grow,
         .prepare = ownFields,
         .open = standOn<Field::Shared>},
        {.request = SetMoorLineup,
         .screen = "UNC_MainFrame",
         .taps = "TeamSetCanvas.CanvasNum2",
         .open = lineUpTwoTeams,
         .asksAgain = false},
        {.request = ForceMonsters,
         .screen = MoorReport,
         .taps = "FailButtonCanvas.PassBtn",
         .open = loseOnMoor},
        {.request = MoveClubHouse, .screen = "CD_MainFrame", .taps = Nothing, .open = moveOnHill<1>},
        {.request = MoveClubHouses, .screen = "CD_MainFrame", .taps = Nothing, .open = moveOnHill<2>},
        {.request = March,
         .screen = "TerritoryFrame",
         .taps = Nothing,
         .open = [] { chooseAtFort("TeamCanvs1"); }},
        {.request = RallyAtFort,
         .screen = "TerritoryFrame",
         .taps = Nothing,
         .open = [] { chooseAtFort("RallyCanvs"); }},
    };
}

}  // namespace lost
