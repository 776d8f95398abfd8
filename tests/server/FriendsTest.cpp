// Friendships, chat, and help between players.
#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "server/Friends.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

using Chat = MSG_REQUEST_SOCIAL_CHAT;

TEST_F(TwoPlayers, a_friendship_ends_for_both_players) {
    ask(ChangeFriendship, MSG_REQUEST_USER{.operation = EndFriendship, .userId = Pim});
    const auto heard = last<MSG_RESP_ADDFRIENDEX>(other);
    EXPECT_EQ(heard.operation, EndFriendship);
    EXPECT_EQ(heard.userId, me.userId);
}

TEST_F(TwoPlayers, each_hero_shown_in_the_chat_has_an_id_of_its_own) {
    Chat line{.channel = Chat::World, .kind = ChatContent::Hero};
    const auto show = [&](Account& who, int32_t hero) {
        setText(line.text, std::to_string(hero));
        askAs(who, Talk, line);
    };
    show(me, me.get<Heroes>().crew[1].id);
    show(other, other.get<Heroes>().crew[0].id);
    ask(ReadChat, int32_t(Chat::World));
    const auto seen = last<MSG_RESP_GETWORLDCHAT_HEROINFO>(me);
    ASSERT_EQ(seen.count, 2);
    EXPECT_NE(seen.heroes[0].shareId, seen.heroes[1].shareId);
    EXPECT_NE(seen.heroes[0].kind, seen.heroes[1].kind);
}

// Lines that arrived while the panel was closed haven't been seen, and are sent again when it opens.
TEST_F(Valley, opening_the_chat_sends_its_last_lines_again) {
    const auto lines = [this] {
        ask(ReadChat, int32_t(Chat::World));
        return last<MSG_RESP_GETWORLDCHAT>(me).count;
    };
    const int32_t first = lines();
    EXPECT_GT(first, 0);
    EXPECT_EQ(lines(), 0);
    ask(Talk, Chat{.channel = Chat::PanelOpened});
    EXPECT_EQ(lines(), first);
}

// The text is the number 1 with zeros before it. It fills its whole field, without a closing zero byte. The
// digit in the next field isn't a part of it.
TEST_F(TwoPlayers, a_text_without_a_closing_zero_ends_with_its_field) {
    Chat line{.target = Pim, .channel = Chat::Private, .kind = ChatContent::Hero};
    std::ranges::fill(line.text, '0');
    std::end(line.text)[-1] = '1';
    line.spare[0] = '2';
    ask(Talk, line);
    EXPECT_EQ(last<MSG_RESP_SOCIAL_CHAT_HEROINFO>(other).shareId, 1);
}

TEST_F(TwoPlayers, private_messages_wait_for_a_player_who_is_away) {
    const auto tell = [this](const std::string& words) {
        Chat line{.target = Pim, .channel = Chat::Private};
        setText(line.text, words);
        ask(Talk, line);
    };
    const auto heard = [this] {
        std::vector<std::string> lines;
        for (const Message& m : sentTo(other))
            if (m.id() == Talk) lines.push_back(text(m.as<Chat>().text));
        return lines;
    };
    other.online = false;
    for (const char* words : {"Are you there?", "Your snail is in my soup."}) tell(words);
    signIn(other);
    // Messages wait until the game has the player's data, since it would drop them before.
    EXPECT_EQ(heard(), std::vector<std::string>());
    step(other);
    EXPECT_EQ(heard(), (std::vector<std::string>{"Are you there?", "Your snail is in my soup."}));
    step(other);
    EXPECT_EQ(heard(), std::vector<std::string>());

    other.online = false;
    tell("It has eaten the spoon.");
    other.get<Friends>().blocked = {me.userId};
    signIn(other);
    step(other);
    EXPECT_EQ(heard(), std::vector<std::string>());
}

TEST_F(Valley, simulated_members_have_new_eggs_to_warm_each_day) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    const auto warmed = [&] {
        ask(MSG_REQUEST_PETEGGSPEEDHELP{.member = EverybodysEggs});
        return int(last<MSG_RESP_PET_EGG_SELFHELPSPEED>(me).count);
    };
    const int first = warmed();
    ASSERT_GT(first, 0);
    while (warmed() > 0) continue;  // each request warms as many eggs as a message can list
    wait(Day);
    EXPECT_EQ(warmed(), first);
}

TEST_F(TwoPlayers, a_request_to_warm_an_egg_names_the_player_who_sent_it) {
    Account& third = *world.find(Climber);
    third.online = true;
    for (Account* player : {&me, &other, &third}) join(*player, SoupClub);
    constexpr int32_t eggType = 1;
    for (Account* player : {&third, &other}) {
        askAs(*player, LayEgg, MSG_REQUEST_VALUE{.value = eggType});
        askAs(*player, AskForWarmth, MSG_REQUEST_VALUE{});
        EXPECT_EQ(last<MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP>(me).asking, player->userId);
    }
    // A simulated player has helped already.
    const auto seen = last<MSG_RESP_PET_EGG_SPEEDHELPINFO>(third);
    const auto* egg = std::ranges::find(seen.eggs, Pim, &ConsortiaPetEggHelpInfo::userId);
    ASSERT_NE(egg, std::end(seen.eggs));
    EXPECT_EQ(egg->helps, 1);
}

}  // namespace
}  // namespace sample
