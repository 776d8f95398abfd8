// Private chats: their order, and what the device saves of them.
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "engine/files/Files.h"
#include "tests/support/EmptyTown.h"

namespace {

// The neighbour has written to the player, and later the player to the mayor.
struct PrivateChatsTest : EmptyTown {
    enum Account { Own = 5, OtherOwn = 6, Neighbour = 77, Mayor = 88 };

    PrivateChatsTest() {
        contacts.InitChatList(Own);
        player->SetServerTime(Morning, Morning);
        say(Neighbour, Own, "Neighbour", "Is that your sofa?");
        player->SetServerTime(Noon, Noon);
        say(Own, Mayor, "Mayor", "I can explain.");
    }
    // Else the chats would be saved in the next test's folder.
    ~PrivateChatsTest() override { contacts = {}; }
    // `name`: the other player's name.
    static void say(Account from, Account to, const char* name, const char* words) {
        constexpr uint16_t number = 1121;
        MSG_REQUEST_SOCIAL_CHAT line{.head = {sizeof line, number},
                                     .sender = from,
                                     .target = to,
                                     .channel = MSG_REQUEST_SOCIAL_CHAT::Private};
        setText(line.name, name);
        setText(line.text, words);
        receive(line);
    }

    static constexpr uint32_t Morning = 1000, Noon = 2000;  // in the server's time
    Contacts& contacts = *playerContacts;
};

TEST_F(PrivateChatsTest, the_latest_chat_is_the_first_in_the_list) {
    ASSERT_EQ(contacts.list().size(), 2u);
    EXPECT_EQ(contacts.list()[0].userId, Mayor);
    EXPECT_TRUE(contacts.list()[0].entries[0].own);
    EXPECT_EQ(contacts.list()[1].entries[0].text, "Is that your sofa?");
}

TEST_F(PrivateChatsTest, each_account_finds_its_partners_and_unread_messages_at_the_next_login) {
    player->SetUserId(OtherOwn);
    contacts.InitChatList(OtherOwn);
    EXPECT_TRUE(contacts.list().empty());
    contacts.InitChatList(Own);
    ASSERT_EQ(contacts.list().size(), 2u);
    EXPECT_EQ(contacts.list()[0].name, "Mayor");
    EXPECT_TRUE(contacts.list()[0].entries.empty());
    const UserChatData& neighbour = contacts.list()[1];
    EXPECT_EQ(neighbour.lastTime, Morning);
    ASSERT_EQ(neighbour.entries.size(), 1u);
    EXPECT_EQ(neighbour.entries[0].text, "Is that your sofa?");
    EXPECT_EQ(contacts.unread(), 1);
    contacts.read(Neighbour);
    contacts.InitChatList(Own);
    EXPECT_TRUE(contacts.list()[1].entries.empty());
}

TEST_F(PrivateChatsTest, damaged_partners_in_a_saved_list_are_left_out) {
    engine::writeFile(
        engine::writablePath() + "5_chat.tp",
        R"({"List":[{"UserID":"7","Name":"x"},3,{"UserID":9,"Name":"y","BattlePower":"4","LastTime":5}]})");
    contacts = {};
    contacts.InitChatList(Own);
    ASSERT_EQ(contacts.list().size(), 1u);
    EXPECT_EQ(contacts.list()[0].userId, 9);
}

}  // namespace
