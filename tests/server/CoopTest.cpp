// Dungeons for two players: their rooms, heroes and prizes.
#include <optional>

#include "Classes/Net/NetCenter/CoopMessages.h"
#include "server/CoopRooms.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, a_player_who_turns_no_card_still_gets_the_free_prize) {
    constexpr int longest = 600;   // seconds after which the battle is surely over
    ask(MSG_REQUEST_MPVE_JOIN{});  // with a simulated teammate, who fights alone
    ask(StartCoop, MSG_REQUEST_MPVE_USER{});
    CoopReward prize{};
    for (int second = 0; second < longest && !prize.kind; ++second) {
        wait(1);
        prize = last<MSG_RESP_MPVE_REWARD_LIST>(me).rewards[0];
    }
    ASSERT_TRUE(prize.kind);
    const auto owned = [&] {
        return prize.kind == RewardItem ? countOf(me, prize.id) : purse[Coins] + purse[Dew] + purse[Ribbons];
    };
    const int before = owned();
    // The second request gives no second prize.
    for (int i = 0; i < 2; ++i) ask(LeaveCoop, MSG_REQUEST_MPVE_USER{});
    EXPECT_EQ(owned(), before + prize.amount);
}

TEST_F(Valley, a_coop_room_is_deleted_with_its_world) {
    std::optional<World> valley;
    for (bool opens : {true, false}) {
        SCOPED_TRACE(opens);
        // The second world has the address of the first, so a room stored by address would still be found.
        Account& player = *valley.emplace().find(Tilda);
        EXPECT_FALSE(coopRoomOf(player));
        if (opens) answerRequest(player, Message(MSG_REQUEST_MPVE_CREATE_ROOM{}));
        EXPECT_EQ(coopRoomOf(player) != nullptr, opens);
    }
}

TEST_F(Valley, a_hero_can_enter_a_coop_dungeon_only_once) {
    MSG_REQUEST_MPVE_JOIN join{};
    join.team.heroes[0] = me.get<Heroes>().crew.front().id;
    ask(join);
    ask(StartCoop, MSG_REQUEST_MPVE_USER{});
    wait(1);
    sentTo(me);
    MSG_REQUEST_MPVE_PLACE_OBJECT m{.count = 1};
    constexpr uint8_t none = 0, unknown = 200;
    constexpr auto hero = BattleOperationPlace::Hero;
    for (uint8_t kind : std::initializer_list<uint8_t>{none, hero, hero, none, unknown}) {
        m.places[0] = {.object = 1, .x = 4'000, .y = 1'000, .kind = kind};
        ask(m);
    }
    EXPECT_EQ(heard<MSG_RESP_MPVE_PLACE_OBJECT>(), 1);
}

TEST_F(TwoPlayers, a_leader_who_returns_from_the_report_sees_that_the_guest_is_ready_again) {
    ask(MSG_REQUEST_MPVE_CREATE_ROOM{});
    CoopRoom& room = *coopRoomOf(me);
    ask(MSG_REQUEST_MPVE_INVITE{.invitee = other.userId});
    askAs(other, MSG_REQUEST_MPVE_JOIN{.room = room.id});
    for (Account* player : {&other, &me}) askAs(*player, GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    ASSERT_TRUE(room.runs());
    // Nobody sends a hero until the time is over.
    constexpr int longest = 700;  // seconds
    for (int second = 0; second < longest && room.runs(); ++second) wait(1);
    ASSERT_FALSE(room.runs());

    askAs(other, MSG_REQUEST_MPVE_ROOM_RESTART{.partner = me.userId});
    askAs(other, GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    sentTo(me);
    ask(MSG_REQUEST_MPVE_ROOM_RESTART{.partner = other.userId});
    EXPECT_TRUE(last<MSG_RESP_MPVE_READY>(me).ready);
}

}  // namespace
}  // namespace sample
