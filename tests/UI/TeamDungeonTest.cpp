// Team dungeons: a lobby that never gets stuck, a room with the members that the servers send, a battle, and
// its reward boxes.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t FirstStage = 1001;
constexpr int64_t Neighbour = sample::FirstSimulated;  // the first of several

struct TeamDungeonTest : GameTest {
    TeamDungeonTest() {
        enterMainCity();
        HeroLineups teams{};
        int cell = 0;
        for (auto [id, hero] : player->GetHeroList())
            if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight && cell < 3)
                teams[0][size_t(cell++)] = int32_t(id);
        CHeroTeamMgr::Instance()->UpdateTeam(TeamInDungeon, teams, false);
        CHeroTeamMgr::Instance()->SetTeamDungeonTeam(1);
        Screens::show("TeamDungeonFrame");
    }
    ~TeamDungeonTest() override { screen->Close(); }

    D_Control* part(const std::string& path) const { return screen->layout()->GetControl(path); }
    std::string textOf(const std::string& path) const {
        return dynamic_cast<D_Label*>(part(path))->GetText();
    }
    void openRoom() {
        tap(screen, lobby + "BottomCanvs.CreateCanvs");
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
    }
    static MSG_RESP_ROOM_ENTER_ROOM snapshot(std::vector<std::pair<int64_t, uint16_t>> members) {
        MSG_RESP_ROOM_ENTER_ROOM m{};
        m.room = 7;
        m.stage = FirstStage;
        m.leader = members[0].first;
        for (auto [user, hero] : members) {
            m.members[m.count] = {
                .userId = user, .team = 1, .cell = m.count, .hero = hero, .level = 5, .power = 100};
            ++m.count;
        }
        return m;
    }

    TeamDungeonFrame* screen = TeamDungeonFrame::Instance();
    TeamDungeon* rooms = &*playerTeamDungeon;
    const std::string lobby = "DungeonSelectCanvas.", bottom = "RoomCanvas.BottomCanvs.";
};

TEST_F(TeamDungeonTest, a_tap_on_a_dungeon_turns_the_wheel_to_it) {
    const std::string name = lobby + "DungeonGroupListCanvas.DungeonNameCanvas.LabelDungeonName";
    const auto turn = [&](int place) {
        seconds(2);
        tap(screen, lobby + "DungeonGroupListCanvas.Dungeon_" + std::to_string(place));
        seconds(2);
        return textOf(name);
    };
    const std::string first = textOf(name);
    const std::string second = turn(1);
    EXPECT_NE(second, first);
    EXPECT_EQ(turn(3), first);
    EXPECT_EQ(turn(0), first);  // this dungeon is already in front
    tap(screen, lobby + "BtnNextDungeonGroup");
    EXPECT_NE(textOf(name), first);
    EXPECT_TRUE(isHidden(screen, lobby + "BtnNextDungeonGroup"));
}

TEST_F(TeamDungeonTest, without_a_team_the_player_is_sent_to_the_team_editor) {
    CHeroTeamMgr::Instance()->SetTeamDungeonTeam(2);  // a team without heroes
    tap(screen, lobby + "BottomCanvs.CreateCanvs");
    EXPECT_TRUE(Screens::isShown("HeroTeamFrame"));
    EXPECT_EQ(server.count(Requests::OpenDungeonRoom), 0);
    Screens::close("HeroTeamFrame", false);
}

TEST_F(TeamDungeonTest, the_buttons_work_again_after_a_refusal) {
    server.account().get<sample::Profile>().level = 1;  // the servers require a higher level
    tap(screen, lobby + "BottomCanvs.CreateCanvs");
    EXPECT_FALSE(part(lobby + "BottomCanvs.CreateCanvs")->IsTouchEnable());
    EXPECT_TRUE(until([this] { return part(lobby + "BottomCanvs.CreateCanvs")->IsTouchEnable(); }));
    EXPECT_EQ(rooms->room(), 0);
}

TEST_F(TeamDungeonTest, a_room_shows_the_members_that_the_servers_send) {
    const int64_t own = player->GetUserId();
    receive(snapshot({{Neighbour, MartaRye}, {Neighbour + 1, 0}, {own, FennRushlight}}));
    EXPECT_EQ(rooms->members().size(), 2u);  // a player without a hero has a seat, but is no member yet
    EXPECT_EQ(rooms->seats()[1], Neighbour + 1);
    EXPECT_TRUE(isShown(screen, "RoomCanvas"));
    EXPECT_TRUE(isHidden(screen, bottom + "BeginBattleCanvs"));

    // A move to a cell that doesn't exist is ignored.
    receive(MSG_RESP_ROOM_VALUE{.head = {2609}, .userId = Neighbour, .value = 200});
    MSG_RESP_ROOM_PLAYER_LINEUP lineup{};
    lineup.userId = Neighbour;
    lineup.count = 2;
    lineup.heroes[0] = {.power = 30, .kind = MartaRye, .cell = 8};
    lineup.heroes[1] = {.power = 12, .kind = FennRushlight, .cell = 9};
    receive(lineup);
    EXPECT_TRUE(isShown(screen, "LookPlayerCanvas"));
    EXPECT_EQ(rooms->memberLineup().heroes[8], MartaRye);
    EXPECT_EQ(rooms->memberLineup().power, 42);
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
    ASSERT_TRUE(until([this] { return rooms->members().size() == 2; }));
    EXPECT_FALSE(rooms->isLeader());
    sample::leaveRoom(leader, sample::TeamDungeons);
    leader.online = false;
    EXPECT_TRUE(until([this] { return rooms->isLeader(); }));
    EXPECT_TRUE(isShown(screen, bottom + "BeginBattleCanvs"));
    EXPECT_EQ(rooms->members().size(), 1u);
}

TEST_F(TeamDungeonTest, a_room_counts_down_the_seconds_before_its_battle) {
    receive(snapshot({{player->GetUserId(), MartaRye}}));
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

TEST_F(TeamDungeonTest, members_of_a_room_can_chat_and_the_leader_can_send_them_away) {
    openRoom();
    screen->Invite(Neighbour + 1);
    ASSERT_TRUE(until([this] { return rooms->members().size() == 2; }));
    ChatFrame* chat = ChatFrame::Instance();
    AuthManager::Instance()->isBound = true;
    chat->DoExpand(true);
    control<D_EditBox>(chat, "Panel.CanvasFrame.CanvasTop.CanvasEditChat.EditChat_4")
        ->SetText("Who goes first?");
    tap(chat, "Panel.CanvasFrame.CanvasTop.CanvasPrivateSend");
    AuthManager::Instance()->isBound = false;
    // The chat shows the player's line, and an answer.
    D_ListBox* rows = control<D_ListBox>(chat, "Panel.CanvasFrame.CanvasChat.ListBoxRoom");
    EXPECT_TRUE(until([=] { return rows->Count() == 2; }));
    screen->Invite(Neighbour + 2);
    ASSERT_TRUE(until([this] { return rooms->members().size() == 3; }));
    EXPECT_TRUE(chat->IsExpanded()) << "who joins ends a talk";

    // The back key closes one panel or window after the other, and then the room.
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(chat->IsExpanded());
    Screens::show("InviteFriendFrame");
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(Screens::isShown("InviteFriendFrame"));
    EXPECT_NE(rooms->room(), 0);

    // The leader can remove the member whose line-up he looks at.
    tap(screen, "RoomCanvas.MapCanvas.AttackCell" + std::to_string(rooms->member(Neighbour + 2)->cell));
    ASSERT_TRUE(until([this] { return isShown(screen, "LookPlayerCanvas"); }));
    tap(screen, "LookPlayerCanvas.BtnCanvas.BtnKickOut");
    EXPECT_TRUE(until([this] { return rooms->members().size() == 2; }));
    Stage::Instance()->keyBackClicked();
    EXPECT_EQ(rooms->room(), 0);

    // Lines that arrive after the player has left the room aren't shown.
    MSG_REQUEST_SOCIAL_CHAT_CS late{};
    late.head = {sizeof late, 1123};
    late.channel = MSG_REQUEST_SOCIAL_CHAT::TeamDungeon;
    receive(late);
    screen->Close();
    chat->DoExpand(true);
    EXPECT_FALSE(rows->isVisible());
    chat->DoExpand(false);
}

TEST_F(TeamDungeonTest, the_chat_of_a_room_is_empty_in_the_next_one) {
    openRoom();
    ChatFrame* chat = ChatFrame::Instance();
    const auto speak = [] {
        VoicePiece piece{};
        piece.sender = Neighbour;
        piece.channel = VoiceChannel::TeamDungeon;
        piece.count = piece.number = 1;
        piece.used = 40;
        piece.seconds = 3;
        voiceClips->Server_RespVoiceChat(piece, std::vector<char>(40, 'a'));
    };
    auto* letter = control<D_EditBox>(chat, "Panel.CanvasFrame.CanvasTop.CanvasEditChat.EditChat_4");
    auto* rows = control<D_ListBox>(chat, "Panel.CanvasFrame.CanvasChat.ListBoxRoom");
    chat->DoExpand(true);
    speak();
    frame(5);
    EXPECT_EQ(rows->Count(), 1);
    letter->SetText("Don't tell the others");
    chat->DoExpand(false);
    tap(screen, "CloseImg");
    ASSERT_EQ(rooms->room(), 0);
    speak();  // a clip that arrives after the player has left
    Screens::show("TeamDungeonFrame");
    openRoom();
    chat->DoExpand(true);
    frame(5);
    EXPECT_EQ(rows->Count(), 0);
    EXPECT_EQ(letter->GetText(), "");
    chat->DoExpand(false);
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

TEST_F(TeamDungeonTest, a_team_wins_a_dungeon_and_opens_its_reward_boxes) {
    const std::string back = lobby + "BtnLastDungeonGroup";
    if (isShown(screen, back)) tap(screen, back);
    seconds(2);
    openRoom();
    EXPECT_TRUE(rooms->isLeader());
    EXPECT_TRUE(screen->InviteEnable());
    for (int i = 0; i < 3; ++i) screen->Invite(Neighbour + i);
    tap(screen, bottom + "ConsortiaInviteCanvs");
    until([this] { return rooms->members().size() == 4; });
    EXPECT_GT(rooms->members().size(), 1u);

    const int entries = player->GetTeamDungeonEnterNum();
    const uint16_t stage = rooms->stage()->Id;
    // The battle of the team begins even if another request of the player is unanswered.
    server.answer(Requests::RaidTown, [](const auto&) {});
    player->AttackPlayer(Neighbour);
    EXPECT_TRUE(player->GetBattleRequest());
    tap(screen, bottom + "BeginBattleCanvs");
    ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDungeon; }));
    EXPECT_EQ(player->GetTeamDungeonEnterNum(), entries - 1);
    EXPECT_EQ(BattleFrame::Instance()->GetStatus(), BattleRuns);
    ASSERT_FALSE(DungePlayer::Instance()->GetHeroList().empty());
    for (auto [id, defender] : DungePlayer::Instance()->GetHeroList())
        EXPECT_TRUE(defender->GetNode()) << "nobody sees who strikes";

    auto* first = control<D_ListBox>(BattleFrame::Instance(), "CanvasSoldier.ListBoxSoldier")
                      ->Data(0)
                      ->Find<D_Canvas>("ItemCanvas");
    player->BattleLosingHero(uint16_t(first->getTag()));
    EXPECT_TRUE(first->Find("ImgDead")->IsVisibleEx());

    server.account().get<sample::Raid>().percent = 100;
    BattleFrame::Instance()->RequestFinishBattle();
    TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    const auto shown = [=](const std::string& path) {
        return report->layout()->GetControl(path)->IsVisibleEx();
    };
    // The reward for a first victory has to be taken first. The boxes are shown after the server's answer.
    EXPECT_TRUE(shown("Pane.RewardCanvas.FirstRewardCanvas"));
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([=] { return shown("Pane.RewardCanvas.CanvasItem_1"); }));
    EXPECT_FALSE(shown("ButtonCa.ExitBtn"));
    EXPECT_TRUE(shown("Pick"));
    for (int second = 0; second < 5; ++second) report->Update(1);  // until a box opens by itself
    EXPECT_FALSE(shown("Pick"));
    EXPECT_TRUE(shown("ButtonCa.DoubleBtn"));
    const int claims = server.count(Requests::ClaimTeamPrize);
    frame(30);  // a pause, since quick taps are ignored
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    until([&] { return server.count(Requests::ClaimTeamPrize) > claims; });
    EXPECT_EQ(server.count(Requests::ClaimTeamPrize), claims + 1);
    EXPECT_TRUE(screen->IsShow());
    EXPECT_TRUE(isShown(screen, "DungeonSelectCanvas"));
    EXPECT_FALSE(rooms->firstRewardWaits(stage));
}

// A team's victory and reward depend on the servers' simulation.
TEST_F(TeamDungeonTest, game_and_server_compute_the_same_fight) {
    sample::Account& me = server.account();
    RequestPetPossessionHero(40001, 1);
    RequestProtectorActivate(1);
    frame(200);
    for (uint16_t stage : {1001, 1002, 1004, 2002}) {
        SCOPED_TRACE(stage);
        sample::openRoom(me, sample::TeamDungeons, stage);
        for (int neighbour : {1, 5, 9})
            sample::joinRoom(server.world, *sample::roomOf(me, sample::TeamDungeons),
                             sample::FirstSimulated + neighbour);
        ASSERT_TRUE(until([this] { return rooms->members().size() == 4; }));
        RequestTeamDungeonRoomReady();
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDungeon; }));
        const std::shared_ptr<sample::ServerBattle> again = me.get<sample::Raid>().simulation;
        ASSERT_TRUE(again);
        TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until([=] { return report->IsShow(); });
        ASSERT_TRUE(report->IsShow());
        EXPECT_TRUE(again->checksumsMatch());
        EXPECT_EQ(me.get<sample::Raid>().percent, BattleFrame::Instance()->damage());
        EXPECT_EQ(me.get<sample::Purse>()[sample::Coins], player->GetMoney());
        report->Close();
        GameStateMgr::Instance()->PopGameState(StateTeamDungeon);
        frame(10);
    }
}

TEST_F(TeamDungeonTest, after_a_refused_first_reward_the_report_can_be_closed) {
    MSG_RESP_ROOM_RESULT result{};
    result.head = {2630};
    result.won = result.isFirst = 1;
    result.stage = FirstStage;
    receive(result);  // for a battle that the player has left
    EXPECT_FALSE(TeamDungeonBattleReportFrame::Instance()->IsShow());
    game->SetGameState(StateTeamDungeon);
    receive(result);
    TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_TRUE(until([this] { return server.count(Requests::ClaimTeamPrize) == 1; }));
    frame(5);  // the servers know of no victory, and refuse the reward
    EXPECT_TRUE(report->IsShow());
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(server.count(Requests::ClaimTeamPrize), 1);
}

TEST_F(TeamDungeonTest, the_queue_leads_to_a_room_and_closing_the_screen_leaves_it) {
    tap(screen, lobby + "BottomCanvs.JionCanvs");
    ASSERT_TRUE(until([] { return playerTeamRooms->queued; }));
    EXPECT_TRUE(isShown(screen, lobby + "BottomCanvs.CancelJionCanvs"));
    ASSERT_TRUE(until([this] { return rooms->members().size() == 4; }));
    EXPECT_FALSE(rooms->isLeader());
    screen->DoCloseClick();
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDungeonRoom) == 1; }));
    tap(screen, lobby + "BottomCanvs.JionCanvs");
    ASSERT_TRUE(until([] { return playerTeamRooms->queued; }));
    screen->Close();
    EXPECT_FALSE(playerTeamRooms->queued);
    EXPECT_TRUE(until([this] { return server.count(Requests::LeaveDungeonQueue) == 1; }));
}

TEST_F(TeamDungeonTest, the_queue_can_be_joined_again_after_a_lost_answer) {
    server.answer(Requests::QueueForDungeon, [](const auto&) {});
    for (int asked = 1; asked <= 2; ++asked) {
        tap(screen, lobby + "BottomCanvs.JionCanvs");
        ASSERT_TRUE(until([&] { return server.count(Requests::QueueForDungeon) == asked; }));
        EXPECT_FALSE(part(lobby + "BottomCanvs.JionCanvs")->IsTouchEnable());
        frame(500);
    }
}

TEST_F(TeamDungeonTest, a_late_answer_does_not_open_a_room_after_the_player_has_left) {
    auto& link = server.links[player->GetUserId()];
    for (const char* way : {"JionCanvs", "CreateCanvs"}) {
        SCOPED_TRACE(way);
        Screens::show("TeamDungeonFrame");
        frame(10);
        link.pausedUntil = sample::now() + 1e9;
        tap(screen, lobby + "BottomCanvs." + way);
        frame(5);
        screen->Close();
        link.pausedUntil = 0;
        frame(600);
        EXPECT_FALSE(screen->IsShow());
        EXPECT_FALSE(playerTeamRooms->queued);
        EXPECT_EQ(rooms->room(), 0);
        EXPECT_FALSE(sample::roomOf(server.account(), sample::TeamDungeons));
    }
    // A room that is found while the player is in another battle is ignored.
    game->SetGameState(StateRaid);
    receive(snapshot({{Neighbour, MartaRye}, {player->GetUserId(), FennRushlight}}));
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
    tap(screen, lobby + "BottomCanvs.JionCanvs");
    ASSERT_TRUE(until([this] { return rooms->members().size() == 2; }));
    EXPECT_FALSE(rooms->isLeader());
    EXPECT_TRUE(sample::roomOf(leader, sample::TeamDungeons)->find(player->GetUserId()));
    const int32_t room = rooms->room();
    screen->DoCloseClick();
    ASSERT_TRUE(until([&] { return sample::roomOf(leader, sample::TeamDungeons)->seats.size() == 1; }));
    rooms->acceptInvitation(room);
    EXPECT_TRUE(until([this] { return rooms->members().size() == 2; }));
    sample::leaveRoom(leader, sample::TeamDungeons);
    leader.online = false;
}

}  // namespace
