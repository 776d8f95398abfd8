// The friends' window: friends and their hearts, blocked players, and invitations.
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "server/Friends.h"
#include "tests/UI/SocialTest.h"

namespace {

struct FriendsTest : SocialTest {
    D_ListBox* friendRows() { return list(friends, "CanvasFriend.ListBox"); }
    D_ListBox* invitationRows() { return list(friends, "CanvasInvitation.InvitationListBox"); }

    // Opens the menu of the first friend in the list. Returns his id.
    int64_t openMenu() {
        friends->ShowFriend();
        frame(5);
        const int64_t first = playerFriends->list()[0].userId;
        tap(friendRows()->Data(0)->Find("ItemCanvas"));
        return first;
    }
    D_Canvas* button(PersonChoice choice) { return menuButton(friends, "PersonMenu", choice); }
    // Receives the message that the player has neither sent a heart to this friend today, nor got one from
    // him.
    static void receiveNoHearts(int64_t userId) {
        MSG_RESP_FRIENDSTATUS m{};
        m.count = 1;
        m.friends[0].userId = userId;
        receive(m);
    }
};

// --- Hearts

TEST_F(FriendsTest, each_friend_gets_one_heart_a_day) {
    friends->ShowFriend();
    ASSERT_TRUE(until([this] { return friendRows()->Count() == 6; }));
    const int64_t first = playerFriends->list()[0].userId;
    D_Control* sendHeart = friendRows()->Data(0)->Find("ItemCanvas.SendHeart");
    frame(10);
    tap(sendHeart);
    tap(sendHeart);
    frame(10);
    EXPECT_EQ(server.count(Requests::SendHeart), 1);
    ASSERT_TRUE(
        until([=] { return playerFriendLove->GetFriendStatus(first)->sent == FriendStatus::HasSent; }));

    // If the servers have lost the gift, the device still remembers it.
    const int waiting = playerFriendLove->GetCanReceiveFrdLoveNum();
    EXPECT_GT(waiting, 0);
    receiveNoHearts(first);
    EXPECT_EQ(playerFriendLove->GetFrdSendLoveStatus(first), FriendStatus::HasSent);
    // An answer about one friend doesn't change the others.
    EXPECT_GE(playerFriendLove->GetCanReceiveFrdLoveNum(), waiting - 1);
}

TEST_F(FriendsTest, a_player_who_is_only_known_from_the_chat_gets_no_heart) {
    receiveNoHearts(Stranger);
    constexpr int64_t noSinglePlayer = 0;
    playerFriendLove->MyRequestFriendLoveOperate(noSinglePlayer, FriendLoveOperate::SendToAll);
    ASSERT_TRUE(until([this] { return server.count(Requests::SendHeart) == 1; }));
    const auto sent = server.last<MSG_REQUEST_FRIENDLOVE>();
    EXPECT_EQ(std::ranges::count(sent.users, Stranger), 0);
    EXPECT_NE(sent.target, Stranger);
}

TEST_F(FriendsTest, a_heart_that_was_refused_can_still_be_sent_today) {
    server.answer(Requests::SendHeart, [](const SampleServer::Request&) {});
    const int64_t refused = playerFriends->list()[1].userId, other = playerFriends->list()[2].userId;
    receiveNoHearts(refused);
    ASSERT_EQ(playerFriendLove->GetFrdSendLoveStatus(refused), FriendStatus::MaySend);
    playerFriendLove->MyRequestFriendLoveOperate(refused, FriendLoveOperate::Send);
    receive(MSG_RESP_FRIEND_LOVE_OPERATE{.head = {}, .result = 1});
    receiveNoHearts(other);  // the page of chats requests only the states of its players
    receiveNoHearts(refused);
    EXPECT_EQ(playerFriendLove->GetFrdSendLoveStatus(refused), FriendStatus::MaySend);
}

TEST_F(FriendsTest, a_heart_for_which_there_is_no_room_can_be_collected_later) {
    sample::Friends& mine = server.account().get<sample::Friends>();
    mine.points = uint8_t(FriendLove::GetFLMaxNum());  // an earlier heart has just filled the dial
    const int64_t giver = mine.waiting.front();
    const auto received = [=] { return playerFriendLove->GetFrdReceiveLoveStatus(giver); };
    playerFriendLove->MyRequestFriendLoveOperate(giver, FriendLoveOperate::Collect);
    ASSERT_EQ(received(), FriendStatus::Collected);
    frame(10);
    EXPECT_EQ(received(), FriendStatus::Waits);
}

// --- Invitations

TEST_F(FriendsTest, the_page_of_invitations_opens_first_if_one_is_waiting) {
    friends->Show();
    frame(10);
    EXPECT_TRUE(isShown(friends, "CanvasInvitation"));
}

TEST_F(FriendsTest, an_answered_invitation_disappears_from_the_list) {
    MSG_RESP_GETAPPLYFRDLIST m{};
    m.count = 2;
    for (int i = 0; i < m.count; ++i) {
        m.users[i].userId = 9100 + i;
        setText(m.users[i].name, "Somebody");
    }
    friends->Show();
    receive(m);
    const int before = invitationRows()->Count();
    ASSERT_GE(before, 2);
    tap(invitationRows()->Data(before - 1)->Find("ItemCanvas.NoCanvs"));
    EXPECT_EQ(invitationRows()->Count(), before - 1);
    EXPECT_TRUE(until([this] { return server.count(Requests::AnswerApplicant) == 1; }));
}

TEST_F(FriendsTest, the_yes_button_accepts_every_kind_of_invitation) {
    RoomInvitation dungeon{.id = 7, .stage = 1001}, defence{.id = 7, .stage = 2001};
    setText(dungeon.name, "Dungeon"), setText(defence.name, "Defence");
    MSG_RESP_CONSORTIAINVITE club{.guildId = 4};
    setText(club.name, "Club");
    MSG_RESP_GETAPPLYFRDLIST friendly{.count = 1, .users = {{.userId = 9100}}};
    setText(friendly.users[0].name, "Friend");
    CoopInvitation two{.id = 7};
    setText(two.name, "Two");
    invitations->Server_RespTeamDungeonInvitetation(dungeon);
    invitations->Server_RespTeamDefendInvitation(defence);
    receive(club), receive(friendly), receive(two);

    const auto sent = [this](uint16_t request) { return [=, this] { return server.count(request) == 1; }; };
    const std::pair<const char*, std::function<bool()>> answers[] = {
        {"Dungeon", [] { return alert() == AlertNoTeamLineup; }},
        {"Defence", [] { return alert() == AlertNoTeamPlan; }},
        {"Club", sent(Requests::AnswerClub)},
        {"Friend", sent(Requests::AnswerApplicant)},
        {"Two", sent(Requests::JoinCoop)}};
    for (const auto& [name, answered] : answers) {
        friends->Show();
        for (const auto& row : invitationRows()->GetItems())
            if (row->Find<D_Label>("ItemCanvas.NameLabel")->GetText() == name) {
                tap(row->Find("ItemCanvas.YesCanvs"));
                break;  // the list has changed
            }
        EXPECT_TRUE(until(answered)) << name;
        Screens::closeAll();
        frame(30);  // otherwise the next tap at the same place counts as a double tap
    }
}

// --- Visits and practice battles

TEST_F(FriendsTest, after_a_practice_battle_the_list_of_friends_opens_again) {
    openMenu();
    ASSERT_EQ(button(PersonAttack)->Find<D_Label>("Label")->GetText(), "Practise");
    tap(button(PersonAttack));
    ASSERT_TRUE(until([this] { return game->GetState() == StateFriendBattle; }));
    EXPECT_FALSE(friends->IsShow());
    frame(10);
    const auto land = [] {  // sends a soldier to a free place of the map
        float x = 1'400, y = 2'560;
        return BattleFrame::Instance()->SendSoldier(x, y) >= 0;
    };
    while (land()) {
    }
    frame(100);
    tap(BattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    tap(report, isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(until([this] { return friends->IsShow(); }));
}

TEST_F(FriendsTest, after_a_visit_the_list_of_friends_opens_again) {
    openMenu();
    tap(button(PersonVisit));
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_FALSE(friends->IsShow());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity && friends->IsShow(); }));
    // While the list is open, it requests every few seconds which friends are online.
    const int asked = server.count(Requests::AskForFriendStatus);
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForFriendStatus) >= asked + 2; }));
}

TEST_F(FriendsTest, a_lost_answer_does_not_block_the_next_battle) {
    constexpr bool revive = false;
    playerFriends->PlayerFriend(sample::FirstSimulated + 2, EntranceFriends, revive);
    EXPECT_TRUE(player->GetBattleRequest());
    RequestLock::releaseAll();  // as after a lost connection
    EXPECT_FALSE(player->GetBattleRequest());
}

// --- Who is a friend

TEST_F(FriendsTest, blocking_a_player_needs_a_confirmation) {
    const int64_t user = openMenu();
    tap(button(PersonBlock));
    frame(5);
    EXPECT_TRUE(playerFriends->GetFriendChatUserInfo(user));
    EXPECT_EQ(server.count(Requests::BlockPlayer), 0);
    pressOk();
    EXPECT_TRUE(until([=] { return playerFriends->GetBlackUserInfo(user); }));
    EXPECT_FALSE(playerFriends->GetFriendChatUserInfo(user));
}

TEST_F(FriendsTest, players_are_found_by_name_or_id) {
    auto* window = PlayerSearchFrame::Instance();
    window->Show();
    const auto search = [=, this](const char* text) {
        control<D_EditBox>(window, "PopFrame.CanvasMain.TxtEdit")->SetText(text);
        tap(window, "PopFrame.CanvasMain.BtnSearch");
        frame(5);
        return server.last<MSG_REQUEST_SEARCHUSER>();
    };
    EXPECT_EQ(search("Sir Loin").mode, SearchBy::Name);
    tap(window, "PopFrame.CanvasMain.TypeCanvas");
    const MSG_REQUEST_SEARCHUSER byId = search("2004");
    EXPECT_EQ(byId.mode, SearchBy::Id);
    EXPECT_EQ(text(byId.name), "");
    EXPECT_EQ(byId.userId, 2004);
}

TEST_F(FriendsTest, a_player_has_at_most_thirty_friends) {
    const auto receiveFriend = [](int64_t userId) {
        MSG_RESP_FRIENDLIST m{};
        m.count = 1;
        m.friends[0].userId = userId;
        receive(m);
    };
    for (int64_t id = 8000; playerFriends->list().size() < Friends::Most - 1; ++id) receiveFriend(id);
    const int before = server.count(Requests::ChangeFriendship);
    EXPECT_TRUE(playerFriends->Addfriend(Befriend, 2004));
    receiveFriend(Stranger);
    EXPECT_FALSE(playerFriends->Addfriend(Befriend, 2005));
    frame(10);
    EXPECT_EQ(server.count(Requests::ChangeFriendship), before + 1);

    // A blocked player disappears from friends and chats.
    receive(messageFrom(Stranger, "x", "Hello"));
    MSG_RESP_ADDBLACKLIST blocked{};
    blocked.userId = Stranger;
    receive(blocked);
    EXPECT_FALSE(playerFriends->GetFriendChatUserInfo(Stranger));
    EXPECT_FALSE(playerContacts->GetUserChatList(Stranger));
    EXPECT_TRUE(playerFriends->GetBlackUserInfo(Stranger));
}

}  // namespace
