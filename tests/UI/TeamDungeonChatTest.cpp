// The chat of a room, and the back key while chat and room are open.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/TeamDungeonTest.h"

namespace {

struct TeamDungeonChatTest : TeamDungeonTest {
    TeamDungeonChatTest() {
        AuthManager::Instance()->isBound = true;  // only players with a linked account may write
        openRoom();
        letter = control<D_EditBox>(chat, "Panel.CanvasFrame.CanvasTop.CanvasEditChat.EditChat_4");
        rows = control<D_ListBox>(chat, "Panel.CanvasFrame.CanvasChat.ListBoxRoom");
    }
    ~TeamDungeonChatTest() override {
        chat->DoExpand(false);
        AuthManager::Instance()->isBound = false;
    }

    ChatFrame* chat = ChatFrame::Instance();
    D_EditBox* letter = nullptr;  // the field in which the player writes
    D_ListBox* rows = nullptr;    // the lines of the room's chat
};

TEST_F(TeamDungeonChatTest, members_of_a_room_can_chat_and_who_joins_does_not_end_the_talk) {
    screen->Invite(Neighbour + 1);
    ASSERT_TRUE(untilMembers(2));
    chat->DoExpand(true);
    letter->SetText("Who goes first?");
    tap(chat, "Panel.CanvasFrame.CanvasTop.CanvasPrivateSend");
    EXPECT_TRUE(until([this] { return rows->Count() == 2; }));  // the player's line, and an answer
    screen->Invite(Neighbour + 2);
    ASSERT_TRUE(untilMembers(3));
    EXPECT_TRUE(chat->IsExpanded());
}

TEST_F(TeamDungeonChatTest, the_back_key_closes_chat_and_window_before_the_room) {
    chat->DoExpand(true);
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(chat->IsExpanded());
    Screens::show("InviteFriendFrame");
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(Screens::isShown("InviteFriendFrame"));
    EXPECT_NE(rooms->room(), 0);
    constexpr int untilTheWindowHasGone = 30;  // frames
    frame(untilTheWindowHasGone);
    Stage::Instance()->keyBackClicked();
    EXPECT_EQ(rooms->room(), 0);
}

TEST_F(TeamDungeonChatTest, lines_that_arrive_after_the_player_has_left_the_room_are_not_shown) {
    screen->DoCloseClick();
    ASSERT_EQ(rooms->room(), 0);
    MSG_REQUEST_SOCIAL_CHAT_CS late{};
    late.head = {sizeof late, 1123};
    late.channel = MSG_REQUEST_SOCIAL_CHAT::TeamDungeon;
    receive(late);
    screen->Close();
    chat->DoExpand(true);
    EXPECT_FALSE(rows->isVisible());
}

TEST_F(TeamDungeonChatTest, the_chat_of_a_room_is_empty_in_the_next_one) {
    constexpr int untilLinesAreShown = 5;  // frames
    const auto speak = [] {
        constexpr uint16_t bytes = 40;
        VoicePiece piece{};
        piece.sender = Neighbour;
        piece.channel = VoiceChannel::TeamDungeon;
        piece.count = piece.number = 1;
        piece.used = bytes;
        piece.seconds = 3;
        voiceClips->Server_RespVoiceChat(piece, std::vector<char>(bytes, 'a'));
    };
    chat->DoExpand(true);
    speak();
    frame(untilLinesAreShown);
    EXPECT_EQ(rows->Count(), 1);
    letter->SetText("Don't tell the others");
    chat->DoExpand(false);
    tap(screen, "CloseImg");
    ASSERT_EQ(rooms->room(), 0);
    speak();  // a clip that arrives after the player has left
    Screens::show("TeamDungeonFrame");
    openRoom();
    chat->DoExpand(true);
    frame(untilLinesAreShown);
    EXPECT_EQ(rows->Count(), 0);
    EXPECT_EQ(letter->GetText(), "");
}

}  // namespace
