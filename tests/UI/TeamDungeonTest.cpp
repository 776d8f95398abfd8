// Team dungeons: a lobby that never gets stuck, and a room with the members that the servers send.
#include "tests/UI/TeamDungeonTest.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/UI/Chat/ChatFrame.h"

namespace {

// --- The lobby

TEST_F(TeamDungeonTest, a_tap_on_a_dungeon_turns_the_wheel_to_it) {
    const std::string name = lobby + "DungeonGroupListCanvas.DungeonNameCanvas.LabelDungeonName";
    constexpr float untilItRests = 2;  // seconds
    const auto turn = [&](int place) {
        seconds(untilItRests);
        tap(screen, lobby + "DungeonGroupListCanvas.Dungeon_" + std::to_string(place));
        seconds(untilItRests);
        return textOf(name);
    };
    enum { Front = 0, Right = 1, Left = 3 };
    const std::string first = textOf(name);
    const std::string second = turn(Right);
    EXPECT_NE(second, first);
    EXPECT_EQ(turn(Left), first);
    EXPECT_EQ(turn(Front), first);
    tap(screen, lobby + "BtnNextDungeonGroup");
    EXPECT_NE(textOf(name), first);
    EXPECT_TRUE(isHidden(screen, lobby + "BtnNextDungeonGroup"));
}

TEST_F(TeamDungeonTest, without_a_team_the_player_is_sent_to_the_team_editor) {
    constexpr int emptyTeam = 2;
    CHeroTeamMgr::Instance()->SetTeamDungeonTeam(emptyTeam);
    tap(screen, createButton);
    EXPECT_TRUE(Screens::isShown("HeroTeamFrame"));
    EXPECT_EQ(server.count(Requests::OpenDungeonRoom), 0);
    Screens::close("HeroTeamFrame", false);
}

TEST_F(TeamDungeonTest, the_buttons_work_again_after_a_refusal) {
    server.account().get<sample::Profile>().level = 1;  // the servers require a higher level
    tap(screen, createButton);
    EXPECT_FALSE(part(createButton)->IsTouchEnable());
    EXPECT_TRUE(until([this] { return part(createButton)->IsTouchEnable(); }));
    EXPECT_EQ(rooms->room(), 0);
}

// --- The room

TEST_F(TeamDungeonTest, a_room_shows_the_members_that_the_servers_send) {
    const int64_t own = player->GetUserId();
    receive(roomWith({{Neighbour, MartaRye}, {Neighbour + 1, 0}, {own, FennRushlight}}));
    EXPECT_EQ(rooms->members().size(), 2u);  // a player without a hero has a seat, but is no member yet
    EXPECT_EQ(rooms->seats()[1], Neighbour + 1);
    EXPECT_TRUE(isShown(screen, "RoomCanvas"));
    EXPECT_TRUE(isHidden(screen, bottom + "BeginBattleCanvs"));

    // A move to a cell that doesn't exist is ignored.
    receive(MSG_RESP_ROOM_VALUE{.head = {2609}, .userId = Neighbour, .value = 200});

    // The player looks at a line-up. Its second hero is on a cell that doesn't exist.
    MSG_RESP_ROOM_PLAYER_LINEUP lineup{};
    lineup.userId = Neighbour;
    lineup.count = 2;
    lineup.heroes[0] = {.power = 30, .kind = MartaRye, .cell = LineupCells - 1};
    lineup.heroes[1] = {.power = 12, .kind = FennRushlight, .cell = LineupCells};
    receive(lineup);
    EXPECT_TRUE(isShown(screen, "LookPlayerCanvas"));
    EXPECT_EQ(rooms->memberLineup().heroes.back(), MartaRye);
    EXPECT_EQ(rooms->memberLineup().power, 30 + 12);
    EXPECT_FALSE(part("LookPlayerCanvas.BtnCanvas.BtnKickOut")->IsTouchEnable());
    EXPECT_TRUE(ChatFrame::Instance()->IsShow());

    // If the player himself is removed, he leaves the room and its chat, even while he looks at a line-up.
    receive(MSG_RESP_ROOM_USER{.head = {2611}, .userId = own});
    EXPECT_TRUE(isShown(screen, "DungeonSelectCanvas"));
    EXPECT_FALSE(ChatFrame::Instance()->IsShow());
    EXPECT_EQ(rooms->room(), 0);
}

TEST_F(TeamDungeonTest, the_next_member_becomes_leader_when_the_leader_leaves) {
    sample::Account& leader = *server.world.find(sample::Pim);
    leader.online = true;
    sample::TeamRoom& room = sample::openRoom(leader, sample::TeamDungeons, FirstStage);
    sample::joinRoom(server.world, room, player->GetUserId());
    ASSERT_TRUE(untilMembers(2));
    EXPECT_FALSE(rooms->isLeader());
    sample::leaveRoom(leader, sample::TeamDungeons);
    leader.online = false;
    EXPECT_TRUE(until([this] { return rooms->isLeader(); }));
    EXPECT_TRUE(isShown(screen, bottom + "BeginBattleCanvs"));
    EXPECT_EQ(rooms->members().size(), 1u);
}

TEST_F(TeamDungeonTest, the_leader_can_remove_the_member_whose_line_up_he_looks_at) {
    openRoom();
    screen->Invite(Neighbour + 1);
    ASSERT_TRUE(untilMembers(2));
    tap(screen, "RoomCanvas.MapCanvas.AttackCell" + std::to_string(rooms->member(Neighbour + 1)->cell));
    ASSERT_TRUE(until([this] { return isShown(screen, "LookPlayerCanvas"); }));
    tap(screen, "LookPlayerCanvas.BtnCanvas.BtnKickOut");
    EXPECT_TRUE(untilMembers(1));
}

TEST_F(TeamDungeonTest, a_room_counts_down_the_seconds_before_its_battle) {
    receive(roomWith({{player->GetUserId(), MartaRye}}));
    receive(MSG_RESP_ROOM_READY{.head = {2622}, .seconds = 3});
    std::string seen = textOf("RoomCanvas.TimeCavas.LabelTime");
    for (int i = 0; i < 3; ++i) {
        screen->Update(1);
        seen += textOf("RoomCanvas.TimeCavas.LabelTime");
    }
    EXPECT_EQ(seen, "3s2s1s0s");
    screen->Update(1);
    EXPECT_TRUE(isHidden(screen, "RoomCanvas.TimeCavas"));
}

TEST_F(TeamDungeonTest, taps_do_not_reach_the_room_behind_a_question) {
    openRoom();
    const auto tapBehind = [this] {
        tap(part("CloseImg"));
        EXPECT_NE(rooms->room(), 0) << "he has left his team";
        EXPECT_TRUE(isShown(screen, "RoomCanvas"));
    };
    tap(screen, bottom + "FriendInviteCanvs");
    EXPECT_TRUE(Screens::isShown("InviteFriendFrame"));
    tapBehind();
    Screens::close("InviteFriendFrame", false);
    Alerts::ask(AlertNoTeamLineup);
    tapBehind();
    Alerts::close();
    tap(screen, "CloseImg");
    EXPECT_EQ(rooms->room(), 0);
}

// --- The queue

TEST_F(TeamDungeonTest, the_queue_leads_to_a_room_and_closing_the_screen_leaves_it) {
    tap(screen, queueButton);
    ASSERT_TRUE(until([] { return playerTeamRooms->queued; }));
    EXPECT_TRUE(isShown(screen, lobby + "BottomCanvs.CancelJionCanvs"));
    ASSERT_TRUE(untilMembers(4));
    EXPECT_FALSE(rooms->isLeader());
    screen->DoCloseClick();
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDungeonRoom) == 1; }));
    tap(screen, queueButton);
    ASSERT_TRUE(until([] { return playerTeamRooms->queued; }));
    screen->Close();
    EXPECT_FALSE(playerTeamRooms->queued);
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDungeonQueue) == 1; }));
}

TEST_F(TeamDungeonTest, the_queue_can_be_joined_again_after_a_lost_answer) {
    constexpr int untilItCountsAsLost = 500;  // frames
    server.answer(Requests::QueueForDungeon, [](const auto&) {});
    for (int asked = 1; asked <= 2; ++asked) {
        tap(screen, queueButton);
        ASSERT_TRUE(until([&] { return server.count(Requests::QueueForDungeon) == asked; }));
        EXPECT_FALSE(part(queueButton)->IsTouchEnable());
        frame(untilItCountsAsLost);
    }
}

TEST_F(TeamDungeonTest, a_late_answer_does_not_open_a_room_after_the_player_has_left) {
    constexpr double veryLong = 1e9;                // milliseconds
    constexpr int untilARoomWouldHaveOpened = 600;  // frames
    auto& link = server.links[player->GetUserId()];
    for (const std::string& button : {queueButton, createButton}) {
        SCOPED_TRACE(button);
        Screens::show("TeamDungeonFrame");
        frame(10);
        link.pausedUntil = sample::now() + veryLong;
        tap(screen, button);
        frame(5);
        screen->Close();
        link.pausedUntil = 0;
        frame(untilARoomWouldHaveOpened);
        EXPECT_FALSE(screen->IsShow());
        EXPECT_FALSE(playerTeamRooms->queued);
        EXPECT_EQ(rooms->room(), 0);
        EXPECT_FALSE(sample::roomOf(server.account(), sample::TeamDungeons));
    }
}

TEST_F(TeamDungeonTest, a_room_that_is_found_during_another_battle_does_not_open) {
    screen->Close();
    game->SetGameState(StateRaid);
    receive(roomWith({{Neighbour, MartaRye}, {player->GetUserId(), FennRushlight}}));
    EXPECT_FALSE(screen->IsShow());
    EXPECT_EQ(rooms->room(), 0);
    game->SetGameState(StateMainCity);
}

TEST_F(TeamDungeonTest, the_queue_leads_to_the_open_room_of_another_player) {
    openRoom();
    const uint16_t stage = sample::roomOf(server.account(), sample::TeamDungeons)->stage;
    screen->DoCloseClick();
    sample::Account& leader = *server.world.find(sample::Pim);
    leader.online = true;
    sample::openRoom(leader, sample::TeamDungeons, stage);
    tap(screen, queueButton);
    ASSERT_TRUE(untilMembers(2));
    EXPECT_FALSE(rooms->isLeader());
    EXPECT_TRUE(sample::roomOf(leader, sample::TeamDungeons)->find(player->GetUserId()));
    const int32_t room = rooms->room();
    screen->DoCloseClick();
    ASSERT_TRUE(until([&] { return sample::roomOf(leader, sample::TeamDungeons)->seats.size() == 1; }));
    // An invitation leads the player back to the room that he has left.
    rooms->acceptInvitation(room);
    EXPECT_TRUE(untilMembers(2));
    sample::leaveRoom(leader, sample::TeamDungeons);
    leader.online = false;
}

}  // namespace
