// Private chats, in the friends' window: texts, emojis and voice clips.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/files/Files.h"
#include "tests/UI/SocialTest.h"

namespace {

struct PrivateChatTest : SocialTest {
    // A voice clip begins with the sender's name, which has so many bytes.
    static constexpr uint16_t NameLength = 32;

    // Opens the chat with a player. Each frame shows one message.
    void open(int64_t userId, int frames = 10) {
        friends->PrivateChat(userId, "x");
        frame(frames);
    }
    D_ListBox* messages() { return list(friends, "CanvasChat_1.ListBoxChat"); }

    // Taps the button that records a clip, and lets it go.
    void record() {
        tap(friends, "CanvasChat_1.CanvasTop.CanvasTypeVoice");
        frame(10);
        tap(friends, "CanvasChat_1.CanvasTop.CanvasRecord");
    }
    static std::vector<int64_t> friendsOnline() {
        std::vector<int64_t> online;
        for (const FriendChatUserInfo& other : playerFriends->list())
            if (playerFriends->IsOnline(other.userId)) online.push_back(other.userId);
        return online;
    }
    // The contents of a voice clip's file.
    static std::optional<std::string> soundOf(const UserChat& clip) {
        return engine::readFile(voiceClips->GetVoiceFile(clip.index));
    }
};

TEST_F(PrivateChatTest, texts_without_a_closing_zero_are_cut_after_a_whole_letter) {
    const int before = InvitationNotifysFrame::waiting();
    // The last letter has two bytes. The second one is the field's last byte, where a closing zero belongs.
    const std::string name(30, 'x'), text(62, 'y');
    receive(messageFrom(Stranger, name + "\u00e9", text + "\u00e9"));
    const UserChatData* talk = playerContacts->GetUserChatList(Stranger);
    ASSERT_TRUE(talk);
    EXPECT_EQ(talk->name, name);
    EXPECT_EQ(talk->entries[0].text, text);
    EXPECT_EQ(InvitationNotifysFrame::waiting(), before + 1);
}

TEST_F(PrivateChatTest, the_newest_thirty_messages_are_shown) {
    for (int i = 1; i <= 30; ++i) receive(messageFrom(Stranger, "x", std::to_string(i)));
    open(Stranger, 5);
    receive(messageFrom(Stranger, "x", "31"));
    frame(40);
    ASSERT_EQ(messages()->Count(), 30);
    EXPECT_EQ(words(messages()->Data(0)), "2");
    EXPECT_EQ(words(messages()->Data(29)), "31");
    EXPECT_EQ(playerContacts->GetUserChatList(Stranger)->unread, 0);

    // If the chat is deleted, no messages are shown, not even one that has just arrived.
    receive(messageFrom(Stranger, "x", "32"));
    playerContacts->forget(Stranger);
    frame(5);
    EXPECT_EQ(messages()->Count(), 0);
}

TEST_F(PrivateChatTest, the_newest_private_chat_opens_by_itself) {
    receive(messageFrom(Stranger, "Nan", "Is there soup?"));
    friends->Show();
    tap(friends, "CanvasTab_2");
    tap(friends, "CanvasTab_1");
    EXPECT_EQ(playerContacts->GetUserChatList(Stranger)->unread, 0);
    frame(5);
    EXPECT_EQ(words(messages()->Data(0)), "Is there soup?");
}

TEST_F(PrivateChatTest, messages_after_a_new_login_are_shown) {
    for (const char* text : {"one", "two", "three"}) receive(messageFrom(Stranger, "x", text));
    open(Stranger);
    friends->Close();
    PlayerHub::clear(GetMainPlayer()->GetUserId());
    playerContacts->InitChatList(GetMainPlayer()->GetUserId());
    receive(messageFrom(Stranger, "x", "four"));
    open(Stranger);
    ASSERT_EQ(messages()->Count(), 1);
    EXPECT_EQ(words(messages()->Data(0)), "four");
}

TEST_F(PrivateChatTest, the_emoji_panel_closes_when_a_line_is_sent) {
    const int64_t user = playerFriends->list()[0].userId;
    friends->PrivateChat(user, "Somebody");
    tap(friends, "CanvasChat_1.CanvasTop.BtnEmoji");
    ASSERT_TRUE(EmojiWorldFrame::Instance()->IsShow());
    control<D_EditBox>(friends, "CanvasChat_1.CanvasTop.CanvasEditChat.EditChat")->SetText("Hello");
    tap(friends, "CanvasChat_1.CanvasTop.CanvasSend");
    EXPECT_FALSE(EmojiWorldFrame::Instance()->IsShow());

    // An emoji is sent to the same player as the text.
    tap(friends, "CanvasChat_1.CanvasTop.BtnEmoji");
    tap(list(EmojiWorldFrame::Instance(), "CanvasMain.ListEmoji")->Data(0)->Find("Item_2"));
    tap(EmojiWorldFrame::Instance(), "CanvasMain.BtnSend");
    frame(3);
    const auto said = server.last<MSG_REQUEST_SOCIAL_CHAT>(Requests::Talk);
    EXPECT_EQ(said.head.length, sizeof said);
    EXPECT_EQ(said.channel, said.Private);
    EXPECT_EQ(said.target, user);
    EXPECT_EQ(said.kind, ChatContent::Emoji);
}

// They would cover each other's buttons.
TEST_F(PrivateChatTest, the_emoji_panel_and_the_search_for_players_replace_each_other) {
    friends->PrivateChat(playerFriends->list()[0].userId, "Somebody");
    const BaseFrame *emojis = EmojiWorldFrame::Instance(), *search = PlayerSearchFrame::Instance();
    tap(friends, "CanvasChat_1.CanvasTop.BtnEmoji");
    tap(friends, "SearchImg");
    EXPECT_TRUE(search->IsShow() && !emojis->IsShow());
    tap(friends, "CanvasChat_1.CanvasTop.BtnEmoji");
    EXPECT_TRUE(emojis->IsShow() && !search->IsShow());
}

TEST_F(PrivateChatTest, a_heros_description_closes_with_the_window_even_if_emojis_were_opened_later) {
    friends->PrivateChat(playerFriends->list()[0].userId, "Somebody");
    ChatHeroInfoFrame* description = ChatHeroInfoFrame::Instance();
    description->Show({.kind = MartaRye, .level = 1, .skillLevel = 1}, friends);
    ASSERT_TRUE(description->IsShow());
    tap(friends, "CanvasChat_1.CanvasTop.BtnEmoji");
    tap(friends, "CloseImg");
    EXPECT_FALSE(description->IsShow());
}

TEST_F(PrivateChatTest, a_line_that_was_written_while_the_connection_was_lost_is_sent_afterwards) {
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    playerContacts->say(Stranger, "Is there soup?");
    EXPECT_TRUE(until([this] { return server.count(Requests::Talk) == 1; }));
}

TEST_F(PrivateChatTest, blocking_a_player_closes_his_chat) {
    const int64_t user = playerFriends->list()[0].userId;
    friends->PrivateChat(user, "Somebody");
    ASSERT_NE(textOf(friends, "CanvasChat_1.SelCanvas.NameLabel"), "");
    constexpr bool block = true;
    playerFriends->AddBlackList(user, block);
    ASSERT_TRUE(until([=] { return playerFriends->GetBlackUserInfo(user); }));
    frame(5);
    EXPECT_EQ(textOf(friends, "CanvasChat_1.SelCanvas.NameLabel"), "");
    EXPECT_FALSE(control<D_Canvas>(friends, "CanvasChat_1.CanvasTop.CanvasSend")->IsTouchEnable());
}

// --- Voice clips

TEST_F(PrivateChatTest, a_long_voice_clip_is_sent_in_pieces) {
    constexpr int64_t ottoLid = sample::FirstSimulated + 2;
    const VoiceTarget otto{VoiceChannel::Private, ottoLid};
    constexpr size_t inFirstPiece = sizeof(MSG_REQUEST_VOICECHAT::data) - NameLength;
    const std::vector<uint8_t> sound(inFirstPiece + 1, 'a');
    EXPECT_EQ(voiceClips->SendVoiceChat(sound, 1, otto), VoiceClips::TooShort);
    EXPECT_EQ(voiceClips->SendVoiceChat(sound, 11, otto), VoiceClips::TooLong);
    ASSERT_EQ(voiceClips->SendVoiceChat(sound, 10, otto), VoiceClips::None);
    ASSERT_TRUE(until([this] { return server.count(Requests::SendVoice) == 2; }));
    // The player can listen to his own clip.
    const UserChat& own = playerContacts->GetUserChatList(ottoLid)->entries.back();
    EXPECT_EQ(soundOf(own), std::string(sound.begin(), sound.end()));
}

TEST_F(PrivateChatTest, pieces_of_voice_clips_are_joined_by_sender) {
    constexpr int64_t walt = Stranger, nan = 9002, mumbler = 9003;
    constexpr uint16_t bytesUsed = 40;  // how many bytes of each piece are used
    struct Piece {
        int64_t from;
        uint8_t number, of;
        char letter;  // stands for the sound of this piece
        uint16_t used = bytesUsed;
    };
    const auto arrives = [](const Piece& piece) {
        auto m = blank<MSG_REQUEST_VOICECHAT>(Requests::SendVoice);
        m.sender = piece.from;
        m.used = piece.used;
        m.count = piece.of;
        m.number = piece.number;
        m.seconds = 3;
        const size_t name = piece.number == 1 ? NameLength : 0;
        std::fill(std::begin(m.data) + name, std::end(m.data), piece.letter);
        receive(m);
    };
    arrives({.from = walt, .number = 1, .of = 2, .letter = 'b'});
    arrives({.from = nan, .number = 1, .of = 4, .letter = 'c'});
    receive(messageFrom(walt, "x", "Listen!"));
    arrives({.from = walt, .number = 2, .of = 2, .letter = 'd'});
    arrives({.from = nan, .number = 3, .of = 4, .letter = 'e'});  // piece 2 is lost
    // Pieces after a gap are ignored.
    arrives({.from = nan, .number = 4, .of = 4, .letter = 'f', .used = UINT16_MAX});
    arrives({.from = mumbler, .number = 1, .of = 1, .letter = 'g', .used = NameLength - 1});

    const auto firstSound = [](int64_t sender) {
        return soundOf(playerContacts->GetUserChatList(sender)->entries.front());
    };
    EXPECT_EQ(firstSound(walt), std::string(bytesUsed - NameLength, 'b') + std::string(bytesUsed, 'd'));
    EXPECT_EQ(firstSound(nan), std::string(bytesUsed - NameLength, 'c'));
    EXPECT_FALSE(playerContacts->GetUserChatList(mumbler)) << "too short even for the sender's name";
}

TEST_F(PrivateChatTest, an_empty_recording_shows_a_message_and_is_not_sent) {
    const std::vector<int64_t> online = friendsOnline();
    ASSERT_FALSE(online.empty());
    open(online.back());
    EXPECT_TRUE(isHidden(friends, "CanvasVoiceTip"));
    record();
    const char* before = "Hm.";
    MsgInfoFrame::Instance()->ShowMsg(before);
    javaEvents().voiceRecorded({}, 3);
    EXPECT_NE(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), before);
    EXPECT_EQ(server.count(Requests::SendVoice), 0);
}

TEST_F(PrivateChatTest, a_voice_clip_reaches_the_friend_it_was_recorded_for) {
    const std::vector<int64_t> online = friendsOnline();
    ASSERT_GE(online.size(), 2u);
    const int64_t first = online[0], second = online[1];
    const auto messagesOf = [](int64_t user) {
        const UserChatData* talk = playerContacts->GetUserChatList(user);
        return talk ? talk->entries.size() : 0;
    };
    const size_t firstBefore = messagesOf(first), secondBefore = messagesOf(second);
    open(first);
    record();
    open(second);  // the player opens another chat before the device has delivered the recording
    record();
    javaEvents().voiceRecorded(std::vector<uint8_t>(900, 'a'), 3);
    EXPECT_EQ(messagesOf(first), firstBefore + 1);
    EXPECT_EQ(messagesOf(second), secondBefore);
}

}  // namespace
