// The chat with the world, the guild and friends, in texts and voice clips, and unexpected messages from
// other players.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "server/Bag.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

namespace {

using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

struct ChatTest : GameTest {
    ChatTest() {
        enterMainCity();
        until([] { return !playerFriends->list().empty(); });
        AuthManager::Instance()->isBound = true;
    }
    ~ChatTest() override { AuthManager::Instance()->isBound = false; }

    static Chat1121 line(int64_t from, const std::string& name, const std::string& words) {
        Chat1121 m{};
        m.head = {sizeof m, Requests::Talk};
        m.sender = from;
        m.target = GetMainPlayer()->GetUserId();
        m.channel = m.Private;
        std::copy_n(name.data(), std::min(name.size(), sizeof m.name), m.name);
        std::copy_n(words.data(), std::min(words.size(), sizeof m.text), m.text);
        return m;
    }
    std::string lastSent(uint16_t id) {
        for (auto request = server.requests.rbegin(); request != server.requests.rend(); ++request)
            if (request->id == id) return request->bytes;
        return {};
    }
    static MSG_RESP_GETWORLDCHAT world(int first, int count) {
        MSG_RESP_GETWORLDCHAT m{};
        m.channel = Chat1121::World;
        m.count = count;
        for (int i = 0; i < count && i < 9; ++i) {
            m.items[i].sender = 7000 + first - i;
            setText(m.items[i].name, "Walt");
            setText(m.items[i].text, std::to_string(first - i));
        }
        return m;
    }
    static D_ListBox* list(BaseFrame* screen, const char* path) { return control<D_ListBox>(screen, path); }
    static std::string words(D_Canvas* row) {
        return row->Find<D_Label>("CanvasItem.LabelContent")->GetText();
    }

    ChatFrame* chat = ChatFrame::Instance();
    InvitationNotifysFrame* friends = InvitationNotifysFrame::Instance();
};

TEST_F(ChatTest, long_chat_texts_are_cut_after_a_whole_letter_and_old_lines_are_dropped) {
    constexpr int64_t stranger = 9001;
    const int before = InvitationNotifysFrame::waiting();
    receive(line(stranger, std::string(30, 'x') + "\u00e9", std::string(62, 'y') + "\u00e9"));
    const UserChatData* talk = playerContacts->GetUserChatList(stranger);
    ASSERT_TRUE(talk);
    EXPECT_EQ(talk->name, std::string(30, 'x'));
    EXPECT_EQ(talk->entries[0].text, std::string(62, 'y'));
    EXPECT_EQ(InvitationNotifysFrame::waiting(), before + 1);

    // The list shows the newest 30 lines. If the chat with this player is deleted, it shows none, not even a
    // line that has just arrived.
    for (int i = 2; i <= 30; ++i) receive(line(stranger, "x", std::to_string(i)));
    friends->PrivateChat(stranger, "x");
    frame(5);
    receive(line(stranger, "x", "31"));
    frame(40);
    D_ListBox* rows = list(friends, "CanvasChat_1.ListBoxChat");
    ASSERT_EQ(rows->Count(), 30);
    EXPECT_EQ(words(rows->Data(0)), "2");
    EXPECT_EQ(words(rows->Data(29)), "31");
    EXPECT_EQ(playerContacts->GetUserChatList(stranger)->unread, 0);
    receive(line(stranger, "x", "32"));
    playerContacts->forget(stranger);
    frame(5);
    EXPECT_EQ(rows->Count(), 0);
}

TEST_F(ChatTest, the_newest_private_chat_opens_by_itself) {
    constexpr int64_t stranger = 9002;
    receive(line(stranger, "Nan", "Is there soup?"));
    friends->Show();
    tap(friends, "CanvasTab_2");
    tap(friends, "CanvasTab_1");
    EXPECT_EQ(playerContacts->GetUserChatList(stranger)->unread, 0);
    frame(5);
    EXPECT_EQ(words(list(friends, "CanvasChat_1.ListBoxChat")->Data(0)), "Is there soup?");
    playerContacts->forget(stranger);
}

TEST_F(ChatTest, after_linking_his_account_a_player_is_back_in_the_guilds_chat) {
    AuthManager::Instance()->isBound = false;
    if (!chat->IsShow()) chat->Show();
    chat->DoExpand(true, ChatGuild);
    tap(chat, "Panel.CanvasFrame.CanvasTop.CanvasLink");
    ASSERT_TRUE(Screens::isShown("SettingFrame"));
    EXPECT_TRUE(isShown(Screens::get("SettingFrame"), "AccountBindCanvas.ItemCanvas3"));
    Screens::close("SettingFrame", false);
    chat->DoExpand(false);
    AuthManager::Instance()->isBound = true;
    EXPECT_TRUE(until([this] { return isShown(chat, "CanvasBk"); }));
    EXPECT_TRUE(isShown(chat, "Panel.CanvasFrame.CanvasChat.ListBoxConsortia"));
    EXPECT_TRUE(isHidden(chat, "Panel.CanvasFrame.CanvasTop.CanvasLink"));
}

TEST_F(ChatTest, private_messages_after_a_new_login_are_shown) {
    constexpr int64_t stranger = 9001;
    for (const char* words : {"one", "two", "three"}) receive(line(stranger, "x", words));
    friends->PrivateChat(stranger, "x");
    frame(10);
    friends->Close();
    PlayerHub::clear(GetMainPlayer()->GetUserId());
    playerContacts->InitChatList(GetMainPlayer()->GetUserId());
    receive(line(stranger, "x", "four"));
    friends->PrivateChat(stranger, "x");
    frame(10);
    D_ListBox* rows = list(friends, "CanvasChat_1.ListBoxChat");
    ASSERT_EQ(rows->Count(), 1);
    EXPECT_EQ(words(rows->Data(0)), "four");
}

TEST_F(ChatTest, pieces_of_voice_clips_are_joined_by_sender) {
    constexpr int64_t ottoLid = sample::FirstSimulated + 2;
    const VoiceTarget otto{VoiceChannel::Private, ottoLid};
    const std::vector<uint8_t> sound(953, 'a');
    EXPECT_EQ(voiceClips->SendVoiceChat(sound, 1, otto), VoiceClips::TooShort);
    EXPECT_EQ(voiceClips->SendVoiceChat(sound, 11, otto), VoiceClips::TooLong);
    ASSERT_EQ(voiceClips->SendVoiceChat(sound, 10, otto), VoiceClips::None);
    ASSERT_TRUE(until([this] { return server.count(Requests::SendVoice) == 2; }));
    const int32_t own = playerContacts->GetUserChatList(ottoLid)->entries.back().index;
    EXPECT_EQ(engine::readFile(voiceClips->GetVoiceFile(own)), std::string(953, 'a'));

    // `letter` stands for the sound. Before it, the first piece has the sender's name.
    struct Piece {
        int64_t from;
        uint8_t number, of;
        char letter;
        uint16_t used = 40;
    };
    const auto arrives = [](const Piece& piece) {
        constexpr int name = 32;
        MSG_REQUEST_VOICECHAT m{};
        m.head = {sizeof m, Requests::SendVoice};
        m.sender = piece.from;
        m.used = piece.used;
        m.count = piece.of;
        m.number = piece.number;
        m.seconds = 3;
        std::fill(std::begin(m.data) + (piece.number == 1 ? name : 0), std::end(m.data), piece.letter);
        receive(m);
    };
    arrives({.from = 9001, .number = 1, .of = 2, .letter = 'b'});
    arrives({.from = 9002, .number = 1, .of = 4, .letter = 'c'});
    receive(line(9001, "x", "Listen!"));
    arrives({.from = 9001, .number = 2, .of = 2, .letter = 'd'});
    arrives({.from = 9002, .number = 3, .of = 4, .letter = 'e'});  // piece 2 is lost
    // Pieces after a gap are ignored.
    arrives({.from = 9002, .number = 4, .of = 4, .letter = 'f', .used = UINT16_MAX});
    // Too short even for the sender's name.
    arrives({.from = 9003, .number = 1, .of = 1, .letter = 'g', .used = 31});
    const auto file = [](int64_t user) {
        return engine::readFile(
            voiceClips->GetVoiceFile(playerContacts->GetUserChatList(user)->entries.front().index));
    };
    EXPECT_EQ(file(9001), std::string(8, 'b') + std::string(40, 'd'));
    EXPECT_EQ(file(9002), std::string(8, 'c'));
    EXPECT_FALSE(playerContacts->GetUserChatList(9003));
}

TEST_F(ChatTest, an_empty_recording_shows_a_message_and_is_not_sent) {
    int64_t listener = 0;
    for (const FriendChatUserInfo& other : playerFriends->list())
        if (playerFriends->IsOnline(other.userId)) listener = other.userId;
    friends->PrivateChat(listener, "x");
    frame(10);
    EXPECT_TRUE(isHidden(friends, "CanvasVoiceTip"));
    tap(friends, "CanvasChat_1.CanvasTop.CanvasTypeVoice");
    frame(10);
    tap(friends, "CanvasChat_1.CanvasTop.CanvasRecord");
    const char* waits = "Hm.";
    MsgInfoFrame::Instance()->ShowMsg(waits);
    javaEvents().voiceRecorded({}, 3);
    EXPECT_NE(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), waits);
    EXPECT_EQ(server.count(Requests::SendVoice), 0);
}

TEST_F(ChatTest, a_voice_clip_reaches_the_friend_it_was_recorded_for) {
    std::vector<int64_t> online;
    for (const FriendChatUserInfo& other : playerFriends->list())
        if (playerFriends->IsOnline(other.userId)) online.push_back(other.userId);
    ASSERT_GE(online.size(), 2u);
    const auto speakTo = [&](int64_t listener) {
        friends->PrivateChat(listener, "x");
        frame(10);
        tap(friends, "CanvasChat_1.CanvasTop.CanvasTypeVoice");
        frame(10);
        tap(friends, "CanvasChat_1.CanvasTop.CanvasRecord");
    };
    const auto heard = [](int64_t listener) {
        const UserChatData* talk = playerContacts->GetUserChatList(listener);
        return talk ? talk->entries.size() : 0;
    };
    const size_t first = heard(online[0]), second = heard(online[1]);
    speakTo(online[0]);
    speakTo(online[1]);  // before the device has delivered the first recording
    javaEvents().voiceRecorded(std::vector<uint8_t>(900, 'a'), 3);
    EXPECT_EQ(heard(online[0]), first + 1);
    EXPECT_EQ(heard(online[1]), second);
}

TEST_F(ChatTest, the_world_chat_adds_one_line_in_each_frame) {
    chat->DoExpand(true, ChatWorld);
    frame(30);
    chat->Clear();
    D_ListBox* rows = list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxWorld");
    receive(world(3, 10));  // the message claims more lines than it has
    receive(world(3, 3));
    EXPECT_EQ(rows->Count(), 0);
    frame();
    ASSERT_EQ(rows->Count(), 1);
    EXPECT_EQ(words(rows->Data(0)), "1");
    for (int i = 12; i <= 57; i += 9) {
        receive(world(i, 9));
        frame(9);
    }
    frame(9);
    EXPECT_EQ(rows->Count(), 51);
    EXPECT_EQ(words(rows->Data(50)), "57");

    for (bool isMuted : {true, false}) {
        frame(10);
        doubleTap(rows->Data(50)->Find("CanvasItem.ImgMsg"));
        EXPECT_EQ(VoiceClips::muted().contains(7057), isMuted);
    }

    // While the chat is paused, new lines don't move it.
    const char* pause = "Panel.CanvasFrame.ImgPause";
    tap(chat, pause);
    receive(world(60, 3));
    frame(3);
    EXPECT_EQ(words(rows->Data(50)), "57");
    const int asked = server.count(Requests::ReadChat);
    tap(chat, pause);
    EXPECT_TRUE(until([&] { return server.count(Requests::ReadChat) > asked; }));
}

TEST_F(ChatTest, new_lines_do_not_scroll_the_chat_while_older_ones_are_read) {
    chat->DoExpand(true, ChatWorld);
    frame(30);
    chat->Clear();
    D_ListBox* rows = list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxWorld");
    const auto lastInSight = [=] {
        int last = -1;
        for (int i = 0; i < rows->Count(); ++i)
            if (rows->Data(i)->getParent() && rows->Data(i)->toWorld({}).y >= rows->toWorld({}).y - 1)
                last = i;
        return last;
    };
    receive(world(9, 9));
    frame(9);
    EXPECT_EQ(lastInSight(), 8);
    rows->AdjustViewAtIndex(0);
    const int read = lastInSight();
    ASSERT_LT(read, 8);
    receive(world(12, 3));
    frame(3);
    ASSERT_EQ(rows->Count(), 12);
    EXPECT_EQ(lastInSight(), read);
}

TEST_F(ChatTest, unread_lines_of_the_guild_show_a_badge) {
    RequestJoinConsortia(1);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));
    const D_Control* badge = chat->get("Panel.CanvasTip.NumCanvas");
    chat->DoExpand(true, ChatGuild);
    frame(30);
    chat->Clear();
    chat->DoExpand(false);
    Chat1121 said = line(9001, "Walt", "Who has my sofa?");
    said.channel = said.OwnGuild;
    receive(said);
    EXPECT_TRUE(badge->IsVisibleEx());
    // The panel opens again at the page of the guild.
    chat->DoExpand(true);
    frame();
    chat->DoExpand(false);
    EXPECT_FALSE(badge->isVisible());

    // The chat also shows a hero that another member shares.
    MSG_RESP_SOCIAL_CHAT_HEROINFO shown{};
    shown.shareId = 7;
    shown.userId = 9001;
    shown.hero.kind = GetMainPlayer()->GetHeroList().begin()->second->GetBaseID();
    receive(shown);
    MSG_RESP_CONSORTIA_CHATINFO about{};
    about.sender = 9001;
    about.kind = ChatContent::Hero;
    setText(about.name, "Walt");
    setText(about.text, "7");
    receive(about);
    frame();
    D_ListBox* rows = list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxConsortia");
    ASSERT_EQ(rows->Count(), 2);
    EXPECT_TRUE(rows->Data(1)->Find("CanvasItem.ImgHero")->IsVisibleEx());

    for (int i = 0; i < 55; ++i) {
        chat->ConsortiaTerritoryBro("A town has changed hands.");
        frame();
    }
    EXPECT_EQ(rows->Count(), 50);
}

TEST_F(ChatTest, the_first_line_in_the_world_chat_needs_a_confirmation) {
    chat->DoExpand(true, ChatWorld);
    frame(30);
    const auto say = [this] {
        control<D_EditBox>(chat, "Panel.CanvasFrame.CanvasTop.CanvasEditChat.EditChat_1")->SetText("Hello!");
        tap(chat, "Panel.CanvasFrame.CanvasTop.CanvasSend");
    };
    tap(chat, "Panel.CanvasFrame.CanvasTop.CanvasSend");
    EXPECT_EQ(alert(), 0) << "nothing was written";
    const int before = server.count(Requests::Talk);
    say();
    ASSERT_EQ(alert(), AlertMegaphone);
    pressOk();
    auto* button = control<D_Label>(chat, "Panel.CanvasFrame.CanvasTop.CanvasSend.Label");
    EXPECT_EQ(button->GetText(), "5s");
    chat->Update(1);
    EXPECT_EQ(button->GetText(), "4s");
    EXPECT_TRUE(chat->IsExpanded());
    // The line and the panel, which opens again, each send a `Talk` request.
    ASSERT_TRUE(until([&] { return server.count(Requests::Talk) > before + 1; }));
    // The player's own line appears in the chat.
    D_ListBox* rows = list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxWorld");
    EXPECT_TRUE(until([&] { return rows->Count() && words(rows->Data(rows->Count() - 1)) == "Hello!"; }));

    // Without a megaphone the line isn't sent.
    sample::Account& me = server.account();
    sample::take(me, Megaphone, sample::countOf(me, Megaphone));
    ASSERT_TRUE(until([] { return CItemMgr::Instance()->GetItemNumByID(Megaphone) == 0; }));
    chat->Update(10);
    const int said = server.count(Requests::Talk);
    say();
    frame(10);
    EXPECT_EQ(server.count(Requests::Talk), said);
}

TEST_F(ChatTest, the_notice_board_takes_one_line_every_thirty_seconds) {
    chat->DoExpand(true, ChatBoard);
    frame(30);
    const std::string bar = "Panel.CanvasFrame.CanvasTop.";
    const auto post = [&] {
        const int before = server.count(Requests::Talk);
        tap(chat, bar + "CanvasEditChat.CanvasSocialChatChoose");
        tap(chat, "Panel.CanvasFrame.CanvasMsgChoosePopMenu.CanvasPopMenuItem1");
        tap(chat, bar + "CanvasSend");
        frame(10);
        return server.count(Requests::Talk) > before;
    };
    receive(MSG_RESP_CHAT_STATUS{.isBanned = 1});
    EXPECT_FALSE(post());
    receive(MSG_RESP_CHAT_STATUS{.isBanned = 0});
    AuthManager::Instance()->isBound = false;
    EXPECT_FALSE(chat->CheckSend());  // the emoji panel calls it, too
    EXPECT_EQ(alert(), AlertLinkAccount);
    pressOk();
    ASSERT_TRUE(Screens::isShown("SettingFrame"));
    EXPECT_TRUE(isShown(Screens::get("SettingFrame"), "AccountBindCanvas"));
    Screens::close("SettingFrame", false);
    AuthManager::Instance()->isBound = true;
    chat->DoExpand(true, ChatBoard);
    frame(30);

    EXPECT_TRUE(post());
    EXPECT_FALSE(chat->get(bar + "CanvasSend")->IsTouchEnable());
    EXPECT_FALSE(post());
    chat->Update(30);
    EXPECT_TRUE(post());
}

TEST_F(ChatTest, each_friend_gets_one_heart_a_day) {
    friends->Show();
    frame(10);
    // The page of invitations opens first, since an invitation is waiting.
    EXPECT_TRUE(isShown(friends, "CanvasInvitation"));
    friends->ShowFriend();
    ASSERT_TRUE(until([&] { return list(friends, "CanvasFriend.ListBox")->Count() == 6; }));
    const int64_t first = playerFriends->list()[0].userId;
    D_Canvas* row = list(friends, "CanvasFriend.ListBox")->Data(0);
    frame(10);
    tap(row->Find("ItemCanvas.SendHeart"));
    tap(row->Find("ItemCanvas.SendHeart"));
    frame(10);
    EXPECT_EQ(server.count(Requests::SendHeart), 1);
    ASSERT_TRUE(
        until([&] { return playerFriendLove->GetFriendStatus(first)->sent == FriendStatus::HasSent; }));
    // If the servers have lost the gift, the device still remembers it.
    const int waiting = playerFriendLove->GetCanReceiveFrdLoveNum();
    EXPECT_GT(waiting, 0);
    MSG_RESP_FRIENDSTATUS forgetful{};
    forgetful.count = 1;
    forgetful.friends[0].userId = first;
    receive(forgetful);
    EXPECT_EQ(playerFriendLove->GetFrdSendLoveStatus(first), FriendStatus::HasSent);
    // An answer about one friend doesn't change the others.
    EXPECT_GE(playerFriendLove->GetCanReceiveFrdLoveNum(), waiting - 1);

    // A player who is only known from the chat gets no heart.
    constexpr int64_t stranger = 9'200;
    forgetful.friends[0].userId = stranger;
    receive(forgetful);
    playerFriendLove->MyRequestFriendLoveOperate(0, FriendLoveOperate::SendToAll);
    ASSERT_TRUE(until([this] { return server.count(Requests::SendHeart) == 2; }));
    std::string sent;
    for (const auto& request : server.requests)
        if (request.id == Requests::SendHeart) sent.assign(request.bytes.begin(), request.bytes.end());
    EXPECT_EQ(sent.find(std::string(reinterpret_cast<const char*>(&stranger), sizeof stranger)), sent.npos);
}

TEST_F(ChatTest, a_heart_that_was_refused_can_still_be_sent_today) {
    server.answer(Requests::SendHeart, [](const SampleServer::Request&) {});
    const int64_t refused = playerFriends->list()[1].userId, other = playerFriends->list()[2].userId;
    const auto tell = [](int64_t friendId) {
        MSG_RESP_FRIENDSTATUS m{};
        m.count = 1;
        m.friends[0].userId = friendId;
        receive(m);
    };
    tell(refused);
    ASSERT_EQ(playerFriendLove->GetFrdSendLoveStatus(refused), FriendStatus::MaySend);
    playerFriendLove->MyRequestFriendLoveOperate(refused, FriendLoveOperate::Send);
    receive(MSG_RESP_FRIEND_LOVE_OPERATE{.head = {}, .result = 1});
    tell(other);  // the page of chats requests only the states of its players
    tell(refused);
    EXPECT_EQ(playerFriendLove->GetFrdSendLoveStatus(refused), FriendStatus::MaySend);
}

TEST_F(ChatTest, an_answered_invitation_disappears_from_the_list) {
    MSG_RESP_GETAPPLYFRDLIST m{};
    m.count = 2;
    for (int i = 0; i < 2; ++i) {
        m.users[i].userId = 9100 + i;
        setText(m.users[i].name, "Somebody");
    }
    friends->Show();
    receive(m);
    D_ListBox* rows = list(friends, "CanvasInvitation.InvitationListBox");
    const int before = rows->Count();
    ASSERT_GE(before, 2);
    tap(rows->Data(before - 1)->Find("ItemCanvas.NoCanvs"));
    EXPECT_EQ(rows->Count(), before - 1);
    EXPECT_TRUE(until([this] { return server.count(Requests::AnswerApplicant) == 1; }));
}

TEST_F(ChatTest, the_yes_button_accepts_every_kind_of_invitation) {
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
        for (const auto& row : list(friends, "CanvasInvitation.InvitationListBox")->GetItems())
            if (row->Find<D_Label>("ItemCanvas.NameLabel")->GetText() == name) {
                tap(row->Find("ItemCanvas.YesCanvs"));
                break;  // the list has changed
            }
        EXPECT_TRUE(until(answered)) << name;
        Screens::closeAll();
        frame(30);  // otherwise the next tap at the same place counts as a double tap
    }
}

TEST_F(ChatTest, after_a_practice_battle_the_list_of_friends_opens_again) {
    friends->ShowFriend();
    frame(5);
    tap(list(friends, "CanvasFriend.ListBox")->Data(0)->Find("ItemCanvas"));
    constexpr int practise = 2;  // second button of the menu
    auto* button = control<D_Canvas>(friends, "PersonMenu.Canvas_" + std::to_string(practise));
    ASSERT_EQ(button->Find<D_Label>("Label")->GetText(), "Practise");
    tap(button);
    ASSERT_TRUE(until([this] { return game->GetState() == StateFriendBattle; }));
    EXPECT_FALSE(friends->IsShow());
    frame(10);
    const auto land = [](float x, float y) { return BattleFrame::Instance()->SendSoldier(x, y); };
    while (land(1'400, 2'560) >= 0) {
    }
    frame(100);
    tap(BattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    tap(report, isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(until([this] { return friends->IsShow(); }));
}

TEST_F(ChatTest, blocking_a_player_needs_a_confirmation) {
    friends->ShowFriend();
    frame(5);
    const int64_t user = playerFriends->list()[0].userId;
    tap(list(friends, "CanvasFriend.ListBox")->Data(0)->Find("ItemCanvas"));
    tap(friends, "PersonMenu.Canvas_4");
    frame(5);
    EXPECT_TRUE(playerFriends->GetFriendChatUserInfo(user));
    EXPECT_EQ(server.count(Requests::BlockPlayer), 0);
    pressOk();
    EXPECT_TRUE(until([=] { return playerFriends->GetBlackUserInfo(user); }));
    EXPECT_FALSE(playerFriends->GetFriendChatUserInfo(user));
}

TEST_F(ChatTest, the_emoji_panel_closes_when_a_line_is_sent) {
    friends->PrivateChat(playerFriends->list()[0].userId, "Somebody");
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
    ASSERT_EQ(lastSent(Requests::Talk).size(), sizeof(Chat1121));
    Chat1121 said;
    std::memcpy(&said, lastSent(Requests::Talk).data(), sizeof said);
    EXPECT_EQ(said.channel, said.Private);
    EXPECT_EQ(said.kind, ChatContent::Emoji);
}

TEST_F(ChatTest, blocking_a_player_closes_his_chat) {
    const int64_t user = playerFriends->list()[0].userId;
    friends->PrivateChat(user, "Somebody");
    ASSERT_NE(textOf(friends, "CanvasChat_1.SelCanvas.NameLabel"), "");
    playerFriends->AddBlackList(user, true);
    ASSERT_TRUE(until([=] { return playerFriends->GetBlackUserInfo(user); }));
    frame(5);
    EXPECT_EQ(textOf(friends, "CanvasChat_1.SelCanvas.NameLabel"), "");
    EXPECT_FALSE(control<D_Canvas>(friends, "CanvasChat_1.CanvasTop.CanvasSend")->IsTouchEnable());
}

TEST_F(ChatTest, a_player_in_a_team_room_cannot_leave_it_through_the_chat) {
    auto* room = TeamDungeonFrame::Instance();
    room->Show();
    MSG_RESP_ROOM_CREATE_ROOM created{};
    created.room = 7;
    created.dungeon = 1001;
    receive(created);
    chat->DoExpand(true, ChatWorld);
    frame(30);
    chat->Clear();
    receive(world(3, 3));
    frame(9);
    D_ListBox* rows = list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxWorld");
    for (const char* way : {"Canvas_1", "Canvas_2"}) {  // buttons: visit the sender's town; write to him
        tap(rows->Data(0)->Find("ImgContent"));
        tap(chat, std::string("Panel.CanvasFrame.PersonMenu.") + way);
        frame(9);
        EXPECT_TRUE(chat->IsExpanded() && room->IsShow()) << way;
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    room->Close();
}

TEST_F(ChatTest, after_a_visit_the_list_of_friends_opens_again) {
    friends->ShowFriend();
    frame(5);
    tap(list(friends, "CanvasFriend.ListBox")->Data(0)->Find("ItemCanvas"));
    tap(friends, "PersonMenu.Canvas_1");
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_FALSE(friends->IsShow());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity && friends->IsShow(); }));
    // While the list is open, it requests every few seconds which friends are online.
    const int asked = server.count(Requests::AskForFriendStatus);
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForFriendStatus) >= asked + 2; }));
}

TEST_F(ChatTest, a_lost_answer_does_not_block_the_next_battle) {
    playerFriends->PlayerFriend(2003, EntranceFriends, false);
    EXPECT_TRUE(player->GetBattleRequest());
    RequestLock::releaseAll();  // as after a lost connection
    EXPECT_FALSE(player->GetBattleRequest());
}

TEST_F(ChatTest, a_player_has_at_most_thirty_friends) {
    PlayerSearchFrame::Instance()->Show();
    const auto search = [this](const char* text) {
        control<D_EditBox>(PlayerSearchFrame::Instance(), "PopFrame.CanvasMain.TxtEdit")->SetText(text);
        tap(PlayerSearchFrame::Instance(), "PopFrame.CanvasMain.BtnSearch");
        frame(5);
        return server.last<MSG_REQUEST_SEARCHUSER>();
    };
    EXPECT_EQ(search("Sir Loin").mode, SearchBy::Name);
    tap(PlayerSearchFrame::Instance(), "PopFrame.CanvasMain.TypeCanvas");
    const MSG_REQUEST_SEARCHUSER byId = search("2004");
    EXPECT_EQ(byId.mode, SearchBy::Id);
    EXPECT_EQ(text(byId.name), "");
    EXPECT_EQ(byId.userId, 2004);

    MSG_RESP_FRIENDLIST more{};
    for (int64_t id = 8000; playerFriends->list().size() < 29; ++id) {
        more.count = 1;
        more.friends[0].userId = id;
        receive(more);
    }
    const int before = server.count(Requests::ChangeFriendship);
    EXPECT_TRUE(playerFriends->Addfriend(Befriend, 2004));
    more.friends[0].userId = 9999;
    receive(more);
    EXPECT_FALSE(playerFriends->Addfriend(Befriend, 2005));
    frame(10);
    EXPECT_EQ(server.count(Requests::ChangeFriendship), before + 1);
    // A blocked player disappears from friends and chats.
    receive(line(9999, "x", "Hello"));
    MSG_RESP_ADDBLACKLIST blocked{};
    blocked.userId = 9999;
    receive(blocked);
    EXPECT_FALSE(playerFriends->GetFriendChatUserInfo(9999));
    EXPECT_FALSE(playerContacts->GetUserChatList(9999));
    EXPECT_TRUE(playerFriends->GetBlackUserInfo(9999));
}

}  // namespace
