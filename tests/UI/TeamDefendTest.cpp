// Team defence: saved plans, the levels of buildings, and a room whose members bring their plans.
#include "tests/UI/TeamDefendTest.h"

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"

namespace {

using namespace Houses;

// --- The plan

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
}

TEST_F(TeamDefendTest, the_cross_of_the_help_leads_back_to_the_lobby) {
    tap(screen, "LobbyCanvas.DungeonSelectCanvas.HelpCanvas");
    tap(EventHelpFrame::Instance(), "CloseImg");
    frame(30);
    EXPECT_TRUE(screen->IsShow());
}

TEST_F(TeamDefendTest, heroes_who_no_longer_exist_and_too_many_buildings_are_not_sent) {
    using Record = TeamDefendBuilding;
    constexpr int32_t lostHero = 250;
    BuildingLayout large;
    const auto add = [&](uint16_t kind, size_t count) {
        for (; count > 0; --count) {
            const auto key = int(large.size());
            large[key] = {.heroes = {lostHero}, .key = key, .building = kind, .x = key};
        }
    };
    add(HeroPorch, Record::Porches + 2);
    add(BoltTower, Record::Towers + 3);
    add(HedgeWall, Record::Buildings);
    const Record most = MakeTeamDefendBuilding(large);
    EXPECT_EQ(most.count, Record::Buildings);
    EXPECT_EQ(most.porches[0].id, 0);
    EXPECT_EQ(most.towers[Record::Towers - 1].count, 0);
}

TEST_F(TeamDefendTest, the_editor_limits_the_number_of_buildings) {
    openEditor();
    EXPECT_EQ(game->GetState(), StateTeamDefendGuard);
    for (int x : {1, 7, 13}) EXPECT_TRUE(lay(BoltTower, x, 1));
    EXPECT_FALSE(lay(BoltTower, 1, 10));  // the tables allow three
    town->remove(*town->GetBuildingList().begin()->second);
    EXPECT_EQ(town->left(BoltTower), 1);
}

TEST_F(TeamDefendTest, the_editor_posts_copies_of_the_players_heroes) {
    openEditor();
    ASSERT_TRUE(lay(BoltTower, 1, 1));
    Building* porch = lay(HeroPorch, 1, 10);
    ASSERT_TRUE(porch);
    Hero* hero = town->GetHeroList().begin()->second;
    town->station(*porch, hero);
    EXPECT_EQ(hero->site, porch->GetID());
    EXPECT_NE(player->GetHeroById(uint32_t(hero->GetID())), hero);
    town->turn();
    EXPECT_EQ(town->GetBuildingCount(), 2u);
    EXPECT_TRUE(hero->GetNode() && porch->GetNode());
}

TEST_F(TeamDefendTest, the_editor_asks_about_unsaved_changes) {
    openEditor();
    ASSERT_TRUE(lay(BoltTower, 1, 1));
    tap(screen, "EditCanvas.TopCanvas.NextImg");
    EXPECT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg");  // without saving
    EXPECT_EQ(town->slot(), 1);
    EXPECT_EQ(town->GetBuildingCount(), 0u);
}

TEST_F(TeamDefendTest, a_kind_of_building_can_be_upgraded) {
    Building* kind = rooms->kind(BoltTower);
    ASSERT_TRUE(kind);
    const int level = kind->GetLvl();
    sample::longestWait = sample::Hour;
    RequestTeamDefendBuildingLevelUp(BoltTower);
    ASSERT_TRUE(until([=] { return !kind->IsIdle() || kind->GetLvl() > level; }));
    EXPECT_LE(kind->GetWorkTime(), kind->GetSpareTotalTime());
    if (!kind->IsIdle()) RequestTeamDefendBuildingLevelUpSpeedUp();
    EXPECT_TRUE(until([=] { return kind->GetLvl() == level + 1; }));
    EXPECT_FALSE(rooms->GetUpgradeBuilding());
}

// --- Opening a room

TEST_F(TeamDefendTest, without_attempts_left_no_room_can_be_opened) {
    savePlan();
    receive(MSG_RESP_ROOM_TRIES{.head = {2733}, .left = 0});
    tap(screen, createButton);
    frame(30);  // time in which the server could answer
    EXPECT_EQ(rooms->room(), 0);
}

TEST_F(TeamDefendTest, a_plan_of_walls_alone_opens_no_room) {
    openEditor();
    ASSERT_TRUE(lay(HedgeWall, 1, 1));
    ASSERT_TRUE(town->SaveMap());
    screen->ChangeTab(DefendLobby);
    tap(screen, createButton);
    EXPECT_EQ(game->GetState(), StateTeamDefendGuard);  // the editor, where the player can add something
    frame(10);
    EXPECT_EQ(server.count(Requests::OpenDefenceRoom), 0);
}

// --- The room

TEST_F(TeamDefendTest, the_next_member_becomes_leader_when_the_leader_leaves) {
    sample::Account& leader = *server.world.find(sample::Pim);
    leader.online = true;
    sample::TeamRoom& room = sample::openRoom(leader, sample::TeamDefences, FirstStage);
    sample::joinRoom(server.world, room, player->GetUserId());
    sample::joinRoom(server.world, room, Neighbour);
    ASSERT_TRUE(until([this] { return rooms->members().size() == 3; }));
    EXPECT_FALSE(rooms->isLeader());
    sample::leaveRoom(leader, sample::TeamDefences);
    leader.online = false;
    EXPECT_TRUE(until([this] { return rooms->isLeader() && rooms->members().size() == 2; }));
    EXPECT_TRUE(isShown(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs"));
}

TEST_F(TeamDefendTest, changing_the_plan_skips_empty_ones) {
    openRoom();
    UserLocalData* plans = UserLocalData::Instance();
    plans->UpdateLayout(LocalTeamDefend, 1, {});
    plans->UpdateLayout(LocalTeamDefend, 2, {{1, {.key = 1, .building = BoltTower, .x = 4, .y = 4}}});
    for (int houses : {1, 2}) {  // the third plan has one building, the first plan two
        tap(screen, "RoomCanvas.BtnCanvas.BtnChange");
        EXPECT_TRUE(until([&] { return ownLayout().count == houses; })) << houses;
    }
}

TEST_F(TeamDefendTest, a_player_can_turn_his_plan_and_leave_the_room) {
    openRoom();
    EXPECT_EQ(game->GetState(), StateTeamDefendTabs);
    tap(screen, "RoomCanvas.BtnCanvas.BtnRotate");
    EXPECT_TRUE(until([this] { return ownLayout().rotation == 1; }));
    screen->DoCloseClick();
    EXPECT_EQ(game->GetState(), StateTeamDefend);
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDefenceRoom) == 1; }));
}

TEST_F(TeamDefendTest, the_other_members_move_up_when_one_leaves_a_room) {
    const std::string head = "RoomCanvas.PlayerCanvas.Player_";
    openRoom();
    EXPECT_TRUE(screen->InviteEnable());
    EXPECT_TRUE(isShown(screen, head + "0.CanvasHead"));
    EXPECT_TRUE(isHidden(screen, head + "1.CanvasHead"));
    const auto arrive = [&](int64_t user, uint8_t area) {
        MSG_RESP_TEAMDEFEND_OTHER m{};
        m.head = {2704};
        m.userId = user;
        m.area = area;
        m.layout.count = 255;  // more than the record has: only a hundred count
        m.layout.houses[0] = {.x = 0, .y = 0, .kind = HedgeWall};
        m.layout.levels[0] = {.kind = HedgeWall, .level = 2};
        receive(m);
    };
    const int64_t first = Neighbour, second = Neighbour + 1, third = Neighbour + 2;
    arrive(first, 7);
    EXPECT_GT(GetTeamDefendPower(rooms->member(first)->layout), 0);
    // The leader can remove the new member, but not himself.
    EXPECT_TRUE(isShown(screen, head + "1.CanvasBattePower.ImgClose"));
    EXPECT_TRUE(isHidden(screen, head + "0.CanvasBattePower.ImgClose"));
    arrive(second, 8);
    arrive(third, 9);
    EXPECT_FALSE(screen->InviteEnable());
    receive(MSG_RESP_ROOM_USER{.head = {2712}, .userId = first});
    EXPECT_EQ(rooms->seats()[1], second);
    EXPECT_EQ(rooms->seats()[3], 0);
    EXPECT_TRUE(screen->InviteEnable());
}

}  // namespace
