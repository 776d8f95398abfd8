// The panel of the chat: the world, the guild, the notice board, and the room of a team.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "server/Bag.h"
#include "server/Guild.h"
#include "tests/UI/SocialTest.h"

namespace {

struct ChatTest : SocialTest {
    static constexpr int MostInMessage = std::extent_v<decltype(MSG_RESP_GETWORLDCHAT::items)>;
    static constexpr int64_t FirstSender = 7000;

    // Opens a page, and waits until the panel has slid in.
    void open(E_ChatFrameTab tab) {
        chat->DoExpand(true, tab);
        frame(30);
    }
    void openEmpty(E_ChatFrameTab tab) {
        open(tab);
        chat->Clear();
    }
    D_ListBox* worldLines() { return list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxWorld"); }
    D_ListBox* guildLines() { return list(chat, "Panel.CanvasFrame.CanvasChat.ListBoxConsortia"); }

    // Returns lines of the world chat whose texts are numbers: `newest`, and the `count` - 1 numbers before
    // it. The sender is `FirstSender` + the number.
    static MSG_RESP_GETWORLDCHAT numbered(int newest, int count) {
        MSG_RESP_GETWORLDCHAT m{};
        m.channel = MSG_REQUEST_SOCIAL_CHAT::World;
        m.count = count;
        for (int i = 0; i < std::min(count, MostInMessage); ++i) {
            m.items[i].sender = FirstSender + newest - i;
            setText(m.items[i].name, "Walt");
            setText(m.items[i].text, std::to_string(newest - i));
        }
        return m;
    }

    const std::string Bar = "Panel.CanvasFrame.CanvasTop.";
};

TEST_F(ChatTest, after_linking_his_account_a_player_is_back_in_the_guilds_chat) {
    AuthManager::Instance()->isBound = false;
    if (!chat->IsShow()) chat->Show();
    chat->DoExpand(true, ChatGuild);
    tap(chat, Bar + "CanvasLink");
    ASSERT_TRUE(Screens::isShown("SettingFrame"));
    EXPECT_TRUE(isShown(Screens::get("SettingFrame"), "AccountBindCanvas.ItemCanvas3"));
    Screens::close("SettingFrame", false);
    chat->DoExpand(false);
    AuthManager::Instance()->isBound = true;
    EXPECT_TRUE(until([this] { return isShown(chat, "CanvasBk"); }));
    EXPECT_TRUE(isShown(chat, "Panel.CanvasFrame.CanvasChat.ListBoxConsortia"));
    EXPECT_TRUE(isHidden(chat, Bar + "CanvasLink"));
}

// --- The world

TEST_F(ChatTest, the_world_chat_adds_one_line_in_each_frame) {
    openEmpty(ChatWorld);
    D_ListBox* rows = worldLines();
    receive(numbered(3, MostInMessage + 1));  // the message claims more lines than it has
    receive(numbered(3, 3));
    EXPECT_EQ(rows->Count(), 0);
    frame();
    ASSERT_EQ(rows->Count(), 1);
    EXPECT_EQ(words(rows->Data(0)), "1");
}

TEST_F(ChatTest, the_world_chat_shows_the_last_lines) {
    openEmpty(ChatWorld);
    constexpr int most = 51, last = 57;
    for (int newest = last % MostInMessage; newest <= last; newest += MostInMessage) {
        receive(numbered(newest, std::min(newest, MostInMessage)));
        frame(MostInMessage);
    }
    frame(MostInMessage);
    D_ListBox* rows = worldLines();
    EXPECT_EQ(rows->Count(), most);
    EXPECT_EQ(words(rows->Data(most - 1)), std::to_string(last));

    // While the chat is paused, new lines don't move it.
    const char* pause = "Panel.CanvasFrame.ImgPause";
    tap(chat, pause);
    receive(numbered(last + 3, 3));
    frame(3);
    EXPECT_EQ(words(rows->Data(most - 1)), std::to_string(last));
    const int asked = server.count(Requests::ReadChat);
    tap(chat, pause);
    EXPECT_TRUE(until([&] { return server.count(Requests::ReadChat) > asked; }));
}

TEST_F(ChatTest, a_double_tap_mutes_a_sender_once) {
    openEmpty(ChatWorld);
    receive(numbered(1, 1));
    frame();
    for (bool isMuted : {true, false}) {
        frame(10);
        doubleTap(worldLines()->Data(0)->Find("CanvasItem.ImgMsg"));
        EXPECT_EQ(VoiceClips::muted().contains(FirstSender + 1), isMuted);
    }
}

TEST_F(ChatTest, new_lines_do_not_scroll_the_chat_while_older_ones_are_read) {
    openEmpty(ChatWorld);
    D_ListBox* rows = worldLines();
    const auto lastInSight = [=] {
        int last = -1;
        for (int i = 0; i < rows->Count(); ++i)
            if (rows->Data(i)->getParent() && rows->Data(i)->toWorld({}).y >= rows->toWorld({}).y - 1)
                last = i;
        return last;
    };
    receive(numbered(9, 9));
    frame(9);
    EXPECT_EQ(lastInSight(), 8);
    rows->AdjustViewAtIndex(0);
    const int read = lastInSight();
    ASSERT_LT(read, 8);
    receive(numbered(12, 3));
    frame(3);
    ASSERT_EQ(rows->Count(), 12);
    EXPECT_EQ(lastInSight(), read);
}

TEST_F(ChatTest, the_first_line_in_the_world_chat_needs_a_confirmation) {
    open(ChatWorld);
    const auto say = [this] {
        control<D_EditBox>(chat, Bar + "CanvasEditChat.EditChat_1")->SetText("Hello!");
        tap(chat, Bar + "CanvasSend");
    };
    tap(chat, Bar + "CanvasSend");
    EXPECT_EQ(alert(), 0) << "nothing was written";
    const int before = server.count(Requests::Talk);
    say();
    ASSERT_EQ(alert(), AlertMegaphone);
    pressOk();
    auto* button = control<D_Label>(chat, Bar + "CanvasSend.Label");
    EXPECT_EQ(button->GetText(), "5s");
    chat->Update(1);
    EXPECT_EQ(button->GetText(), "4s");
    EXPECT_TRUE(chat->IsExpanded());
    // The line and the panel, which opens again, each send a `Talk` request.
    ASSERT_TRUE(until([&] { return server.count(Requests::Talk) > before + 1; }));
    // The player's own line appears in the chat.
    D_ListBox* rows = worldLines();
    EXPECT_TRUE(until([&] { return rows->Count() && words(rows->Data(rows->Count() - 1)) == "Hello!"; }));

    // Without a megaphone the line isn't sent.
    sample::Account& me = server.account();
    sample::take(me, Megaphone, sample::countOf(me, Megaphone));
    ASSERT_TRUE(until([] { return CItemMgr::Instance()->GetItemNumByID(Megaphone) == 0; }));
    chat->Update(10);  // after these seconds the player can send another line
    const int said = server.count(Requests::Talk);
    say();
    frame(10);
    EXPECT_EQ(server.count(Requests::Talk), said);
}

// --- The guild

TEST_F(ChatTest, the_guilds_chat_has_a_badge_shared_heroes_and_a_limit) {
    RequestJoinConsortia(sample::SoupClub);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));
    openEmpty(ChatGuild);
    chat->DoExpand(false);
    const D_Control* badge = chat->get("Panel.CanvasTip.NumCanvas");
    MSG_REQUEST_SOCIAL_CHAT said = messageFrom(Stranger, "Walt", "Who has my sofa?");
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
    shown.userId = Stranger;
    shown.hero.kind = GetMainPlayer()->GetHeroList().begin()->second->GetBaseID();
    receive(shown);
    MSG_RESP_CONSORTIA_CHATINFO about{};
    about.sender = Stranger;
    about.kind = ChatContent::Hero;
    setText(about.name, "Walt");
    setText(about.text, std::to_string(shown.shareId));
    receive(about);
    frame();
    D_ListBox* rows = guildLines();
    ASSERT_EQ(rows->Count(), 2);
    EXPECT_TRUE(rows->Data(1)->Find("CanvasItem.ImgHero")->IsVisibleEx());

    // Only the last lines are listed.
    constexpr int most = 50;  // how many lines are listed after a notice
    for (int i = 0; i < most + 5; ++i) {
        chat->ConsortiaTerritoryBro("A town has changed hands.");
        frame();
    }
    EXPECT_EQ(rows->Count(), most);
}

// --- The notice board

struct BoardTest : ChatTest {
    BoardTest() { chat->Update(30); }  // ends the wait after a post of another test

    // Chooses and sends a post. Returns whether a request was sent.
    bool post() {
        const int before = server.count(Requests::Talk);
        tap(chat, Bar + "CanvasEditChat.CanvasSocialChatChoose");
        tap(chat, "Panel.CanvasFrame.CanvasMsgChoosePopMenu.CanvasPopMenuItem1");
        tap(chat, Bar + "CanvasSend");
        frame(10);
        return server.count(Requests::Talk) > before;
    }
};

TEST_F(BoardTest, a_post_needs_permission_and_a_linked_account) {
    open(ChatBoard);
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
    open(ChatBoard);
    EXPECT_TRUE(post());
}

TEST_F(BoardTest, the_notice_board_takes_one_post_every_thirty_seconds) {
    open(ChatBoard);
    EXPECT_TRUE(post());
    EXPECT_FALSE(chat->get(Bar + "CanvasSend")->IsTouchEnable());
    EXPECT_FALSE(post());
    chat->Update(30);
    EXPECT_TRUE(post());
}

// --- The room of a team

TEST_F(ChatTest, a_player_in_a_team_room_cannot_leave_it_through_the_chat) {
    auto* room = TeamDungeonFrame::Instance();
    room->Show();
    MSG_RESP_ROOM_CREATE_ROOM created{};
    created.room = 7;
    created.stage = 1001;
    receive(created);
    openEmpty(ChatWorld);
    receive(numbered(3, 3));
    frame(9);
    for (PersonChoice leaves : {PersonVisit, PersonTalk}) {
        tap(worldLines()->Data(0)->Find("CanvasItem"));
        tap(menuButton(chat, "Panel.CanvasFrame.PersonMenu", leaves));
        frame(9);
        EXPECT_TRUE(chat->IsExpanded() && room->IsShow()) << leaves;
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    room->Close();
}

}  // namespace
