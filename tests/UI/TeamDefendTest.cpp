// Team defence: saved plans, a room whose members defend together, and waves that start at given frames.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "server/Defenders.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "tests/support/Defeat.h"
#include "tests/support/GameTest.h"

namespace {

using namespace Houses;

struct TeamDefendTest : GameTest {
    TeamDefendTest() {
        enterMainCity();
        Screens::show("TeamDefendFrame");
    }
    ~TeamDefendTest() override {
        screen->Close();
        GameStateMgr::Instance()->PopGameState(game->GetState());
    }

    Building* lay(uint16_t kind, int x, int y) {
        return town->lay(kind, x, y) ? town->GetBuildingList().rbegin()->second : nullptr;
    }
    uint32_t someHero() const {
        for (auto [id, hero] : town->GetHeroList()) return id;
        return 0;
    }
    // Saves a plan of a porch with a hero and a tower with a crew.
    void savePlan() {
        screen->ChangeTab(DefendEditor);
        town->clearMap();
        Building* porch = lay(HeroPorch, 1, 1);
        Building* tower = lay(BoltTower, 10, 1);
        ASSERT_TRUE(porch && tower);
        auto hero = town->GetHeroList().begin();
        town->station(*porch, hero->second);
        town->setCrew(*tower, {uint8_t((++hero)->first)});
        ASSERT_TRUE(town->SaveMap());
        screen->ChangeTab(DefendLobby);
    }
    bool isBoxShown() const {
        return report->layout()->GetControl("Pane.RewardCanvas.CanvasItem_1")->IsVisibleEx();
    }
    void beginBattle() {
        tap(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs");
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDefendBattle; }));
    }
    void openRoom() {
        savePlan();
        tap(screen, "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.CreateCanvs");
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
    }

    TeamDefendFrame* screen = TeamDefendFrame::Instance();
    TeamDefend* rooms = &*playerTeamDefend;
    GuardTown* town = GuardTown::Instance();
    TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
};

TEST_F(TeamDefendTest, the_next_member_becomes_leader_when_the_leader_leaves) {
    sample::Account& leader = *server.world.find(sample::Pim);
    leader.online = true;
    sample::TeamRoom& room = sample::openRoom(leader, sample::TeamDefences, 2001);
    sample::joinRoom(server.world, room, player->GetUserId());
    sample::joinRoom(server.world, room, sample::FirstSimulated);
    ASSERT_TRUE(until([this] { return rooms->members().size() == 3; }));
    EXPECT_FALSE(rooms->isLeader());
    sample::leaveRoom(leader, sample::TeamDefences);
    leader.online = false;
    EXPECT_TRUE(until([this] { return rooms->isLeader() && rooms->members().size() == 2; }));
    EXPECT_TRUE(isShown(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs"));
}

TEST_F(TeamDefendTest, without_attempts_left_no_room_can_be_opened) {
    savePlan();
    receive(MSG_RESP_ROOM_TRIES{.head = {2733}, .left = 0});
    tap(screen, "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.CreateCanvs");
    frame(30);
    EXPECT_EQ(rooms->room(), 0);
}

TEST_F(TeamDefendTest, a_plan_is_saved_and_sent_with_its_heroes) {
    savePlan();
    const BuildingLayout saved = *UserLocalData::Instance()->GetLayout(LocalTeamDefend, 0);
    UserLocalData::Instance()->ClearData();  // as if the game had been closed
    UserLocalData::Instance()->LoadUserLocalData(LocalTeamDefend);
    EXPECT_EQ(*UserLocalData::Instance()->GetLayout(LocalTeamDefend, 0), saved);
    screen->ChangeTab(DefendEditor);
    EXPECT_EQ(town->GetBuildingCount(), 2u);
    EXPECT_FALSE(town->differs());

    const TeamDefendBuilding record = MakeTeamDefendBuilding(saved);
    EXPECT_EQ(record.count, 2);
    EXPECT_EQ(record.porches[0].id, saved.begin()->second.heroes[0]);
    EXPECT_EQ(record.towers[0].count, 1);

    // Heroes that no longer exist are left out, and so is what exceeds the size of the record.
    constexpr int32_t lostHero = 250;
    BuildingLayout large;
    for (int i = 0; i < 120; ++i)
        large[i] = {.heroes = {lostHero},
                    .key = i,
                    .building = i < 8    ? HeroPorch
                                : i < 20 ? BoltTower
                                         : HedgeWall,
                    .x = i};
    const TeamDefendBuilding most = MakeTeamDefendBuilding(large);
    EXPECT_EQ(most.count, 100);
    EXPECT_EQ(most.porches[0].id, 0);
    EXPECT_EQ(most.towers[8].count, 0);
}

TEST_F(TeamDefendTest, the_editor_limits_buildings_and_asks_about_unsaved_changes) {
    screen->ChangeTab(DefendEditor);
    town->clearMap();
    EXPECT_EQ(game->GetState(), StateTeamDefendGuard);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(lay(BoltTower, 1 + i * 6, 1));
    EXPECT_FALSE(lay(BoltTower, 1, 10));  // the tables allow three
    town->remove(*town->GetBuildingList().begin()->second);
    EXPECT_EQ(town->left(BoltTower), 1);
    Building* porch = lay(HeroPorch, 1, 10);
    ASSERT_TRUE(porch);
    Hero* hero = town->GetHeroById(someHero());
    town->station(*porch, hero);
    EXPECT_EQ(hero->site, porch->GetID());
    EXPECT_FALSE(player->GetHeroById(uint32_t(hero->GetID())) == hero);  // the editor has a copy
    town->turn();
    EXPECT_EQ(town->GetBuildingCount(), 3u);
    ASSERT_TRUE(hero->GetNode() && porch->GetNode());

    tap(screen, "EditCanvas.TopCanvas.NextImg");
    EXPECT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg");  // without saving
    EXPECT_EQ(town->slot(), 1);
    EXPECT_EQ(town->GetBuildingCount(), 0u);
}

TEST_F(TeamDefendTest, a_plan_of_walls_alone_opens_no_room) {
    screen->ChangeTab(DefendEditor);
    town->clearMap();
    ASSERT_TRUE(lay(HedgeWall, 1, 1));
    ASSERT_TRUE(town->SaveMap());
    screen->ChangeTab(DefendLobby);
    tap(screen, "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.CreateCanvs");
    EXPECT_EQ(game->GetState(), StateTeamDefendGuard);  // the editor, where the player can add something
    frame(10);
    EXPECT_EQ(server.count(Requests::OpenDefenceRoom), 0);
}

TEST_F(TeamDefendTest, changing_the_plan_skips_empty_ones) {
    openRoom();
    UserLocalData* plans = UserLocalData::Instance();
    plans->UpdateLayout(LocalTeamDefend, 1, {});
    plans->UpdateLayout(LocalTeamDefend, 2, {{1, {.key = 1, .building = BoltTower, .x = 4, .y = 4}}});
    const auto houses = [this] { return int(rooms->member(player->GetUserId())->layout.count); };
    for (int expected : {1, 2}) {
        tap(screen, "RoomCanvas.BtnCanvas.BtnChange");
        EXPECT_TRUE(until([&] { return houses() == expected; })) << expected;
    }
}

TEST_F(TeamDefendTest, the_other_members_move_up_when_one_leaves_a_room) {
    openRoom();
    EXPECT_EQ(game->GetState(), StateTeamDefendTabs);
    EXPECT_TRUE(screen->InviteEnable());
    EXPECT_TRUE(isShown(screen, "RoomCanvas.PlayerCanvas.Player_0.CanvasHead"));
    EXPECT_TRUE(isHidden(screen, "RoomCanvas.PlayerCanvas.Player_1.CanvasHead"));
    const auto arrive = [&](int64_t user, uint8_t area) {
        MSG_RESP_TEAMDEFEND_OTHER m{};
        m.head = {2704};
        m.userId = user;
        m.area = area;
        m.layout.count = 255;  // more than the record has: only a hundred count
        m.layout.houses[0] = {0, 0, HedgeWall};
        m.layout.levels[0] = {HedgeWall, 2};
        receive(m);
    };
    arrive(2001, 7);
    EXPECT_GT(GetTeamDefendPower(rooms->member(2001)->layout), 0);
    EXPECT_TRUE(isShown(screen, "RoomCanvas.PlayerCanvas.Player_1.CanvasBattePower.ImgClose"));
    EXPECT_TRUE(isHidden(screen, "RoomCanvas.PlayerCanvas.Player_0.CanvasBattePower.ImgClose"));
    arrive(2002, 8);
    arrive(2003, 9);
    EXPECT_FALSE(screen->InviteEnable());
    receive(MSG_RESP_ROOM_USER{.head = {2712}, .userId = 2001});
    EXPECT_EQ(rooms->seats()[1], 2002);
    EXPECT_EQ(rooms->seats()[3], 0);
    EXPECT_TRUE(screen->InviteEnable());
    tap(screen, "RoomCanvas.BtnCanvas.BtnRotate");
    EXPECT_TRUE(until([this] { return rooms->member(player->GetUserId())->layout.rotation == 1; }));
    screen->DoCloseClick();
    EXPECT_EQ(game->GetState(), StateTeamDefend);
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDefenceRoom) == 1; }));
}

TEST_F(TeamDefendTest, all_members_of_a_room_defend_one_base) {
    openRoom();
    for (int64_t friendly : {2001, 2002, 2003}) screen->Invite(friendly);
    until([this] { return rooms->members().size() > 1; });
    beginBattle();
    const std::vector<TeamDefender> fighters = rooms->fighters();
    size_t houses = 0;
    for (const auto& fighter : fighters) houses += fighter.player.layout.count;
    const BuildingList& base = ChoosePlayer::Instance()->GetBuildingList();
    EXPECT_EQ(base.size(), houses);
    EXPECT_EQ(base.rbegin()->first, int32_t(houses));  // the ids go on from member to member
    ASSERT_FALSE(rooms->GetMonsterRush().empty());
    EXPECT_EQ(rooms->GetMonsterRush()[0].frame, 300);

    // A member leaves the battle.
    const TeamDefendPlayerInfo& friendly = fighters.back().player;
    receive(MSG_RESP_ROOM_USER{.head = {2712}, .userId = friendly.userId});
    EXPECT_TRUE(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label").starts_with(friendly.name));

    // Defeats each wave at once, up to the last one, and sets the same result on the servers.
    ASSERT_TRUE(until([this] {
        if (SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker)) defeat(CampAttacker);
        server.account().get<sample::Siege>() = {.came = true};
        return report->IsShow();
    }));
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([this] { return isBoxShown(); }));
    tap(report, "Pane.RewardCanvas.CanvasItem_1");
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_TRUE(screen->IsShow());
    EXPECT_EQ(game->GetState(), StateTeamDefend);
    tap(screen, "LobbyCanvas.Panel.CloseImg");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(TeamDefendTest, a_wave_can_have_more_than_255_soldiers) {
    openRoom();
    beginBattle();
    constexpr uint8_t at = 150, soldier = 1, level = 2, count[] = {0x2c, 0x01}, ofNewerGame = 99;
    std::array<uint8_t, 50> wave{50, 0,       0xa7,  0x0a,     1,        0,           at,    0, 2,
                                 0,  soldier, level, count[0], count[1], ofNewerGame, level, 5};
    receive(wave);
    const auto& attackers = SceneBattleProcessor::Instance()->policy.side(CampAttacker).soldiers;
    ASSERT_TRUE(until([&] { return !attackers.empty(); }));
    EXPECT_EQ(attackers.size(), 300u);
}

TEST_F(TeamDefendTest, a_battle_with_too_many_attackers_is_cancelled) {
    openRoom();
    tap(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs");
    ASSERT_TRUE(until([this] { return player->GetBattleRequest() == BattleTeamDefend; }));
    MSG_RESP_TEAMDEFEND_SOLDIERS crowd{.count = 1};
    crowd.waves[0] = {.frame = 300, .count = 1, .groups = {{1, 2, 1'001}}};
    receive(crowd);
    const int ended = server.count(Requests::FinishBattle);
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(until([&] { return server.count(Requests::FinishBattle) > ended; }));
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    EXPECT_FALSE(Screens::isShown("InterludeFrame"));
}

TEST_F(TeamDefendTest, only_the_players_own_heroes_count_as_lost) {
    openRoom();
    for (int64_t friendly : {2001, 2002, 2003}) screen->Invite(friendly);
    until([this] { return rooms->members().size() > 1; });
    const uint8_t own = rooms->member(player->GetUserId())->layout.porches[0].id;
    beginBattle();
    size_t heroes = 0;
    for (const auto& fighter : rooms->fighters()) heroes += fighter.player.layout.porches[0].id != 0;
    ASSERT_GT(heroes, 1u);
    defeat(CampDefender);
    frame(30);
    EXPECT_EQ(player->lostHeroes, std::vector<uint32_t>{own});
}

// A team's victory and reward depend on the servers' simulation.
TEST_F(TeamDefendTest, game_and_server_compute_the_same_fight) {
    sample::Account& me = server.account();
    // The pet follows the hero whom `savePlan` posts on a porch.
    RequestPetPossessionHero(40001, uint8_t(player->GetHeroList().begin()->first));
    frame(50);
    savePlan();
    sample::addTries(me, sample::TeamDefences, 9);
    me.get<sample::Profile>().level = 100;
    constexpr std::pair<uint16_t, int> evenings[] = {{2001, 3}, {2005, 2}, {2008, 3}, {2008, 0}};
    int victories = 0;
    for (auto [stage, neighbours] : evenings) {
        SCOPED_TRACE(stage * 10 + neighbours);
        frame(10);
        rooms->enter(stage, AnyRoom::OwnRoom);
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
        for (int i = 0; i < neighbours; ++i)
            sample::joinRoom(server.world, *sample::roomOf(me, sample::TeamDefences),
                             sample::FirstSimulated + 4 * i + 1);
        RequestTeamDefendRoomReady();
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDefendBattle; }));
        const std::shared_ptr<sample::ServerBattle> again = me.get<sample::Raid>().simulation;
        ASSERT_TRUE(again);
        const SceneBattleProcessor& battle = *SceneBattleProcessor::Instance();
        EXPECT_FALSE(battle.region.pets.empty());
        int standing = 0, attackers = 0;
        const auto ends = [&] {
            if (!battle.IsEnd()) {
                standing = battle.policy.GetBuildingNum(CampDefender);
                attackers = battle.policy.GetObjectNum(CampAttacker);
            }
            return report->IsShow();
        };
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until(ends);
        ASSERT_TRUE(report->IsShow());
        EXPECT_TRUE(again->checksumsMatch());
        constexpr int night = 165'000;
        // `standing` and `attackers` were counted shortly before the end. If the battle ended early, the side
        // with fewer units then lost its last ones.
        const bool holds = standing > (battle.GetBattleTimeMS() < night ? attackers : 0);
        const D_Control* first = report->layout()->GetControl("Pane.RewardCanvas.FirstRewardCanvas");
        EXPECT_EQ(isBoxShown() || first->IsVisibleEx(), holds);
        victories += holds;
        report->Close();
        GameStateMgr::Instance()->PopGameState(StateTeamDefendBattle);
        frame(10);
    }
    EXPECT_GT(victories, 0);
    EXPECT_LT(victories, int(std::size(evenings)));
}

TEST_F(TeamDefendTest, leaving_before_the_last_wave_loses_the_battle) {
    openRoom();
    beginBattle();
    tap(BattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(isBoxShown());
    EXPECT_EQ(game->GetState(), StateTeamDefend);
}

TEST_F(TeamDefendTest, a_kind_of_building_can_be_upgraded) {
    Building* kind = rooms->kind(BoltTower);
    ASSERT_TRUE(kind);
    const int level = kind->GetLvl();
    RequestTeamDefendBuildingLevelUp(BoltTower);
    ASSERT_TRUE(until([=] { return !kind->IsIdle() || kind->GetLvl() > level; }));
    if (!kind->IsIdle()) RequestTeamDefendBuildingLevelUpSpeedUp();
    EXPECT_TRUE(until([=] { return kind->GetLvl() == level + 1; }));
    EXPECT_FALSE(rooms->GetUpgradeBuilding());
}

}  // namespace
