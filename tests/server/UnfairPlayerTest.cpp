// Cheats against teammates, hosts, and players who are away.
#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "server/Barracks.h"
#include "server/CoopRooms.h"
#include "server/Friends.h"
#include "server/Mail.h"
#include "server/TeamRooms.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

TEST_F(Valley, a_player_without_a_guild_cannot_steal_from_a_flame) {
    ASSERT_FALSE(clubOf(me));
    Hero& hero = me.get<Heroes>().crew.front();
    hero.exp = 100'000'000;  // the flame needs a hero of a high level
    ask(MSG_REQUEST_FLAME_GRAB{.hero = hero.id, .guildId = SoupClub});
    EXPECT_NE(last<MSG_RESP_FLAME_GRAB>(me).result, 0);
}

TEST_F(TwoPlayers, a_player_cannot_be_removed_from_a_room_while_he_fights) {
    joinRoom(world, openRoom(me, TeamDungeons, FirstTeamDungeon), Pim);
    countDown(me, TeamDungeons);
    wait(CountdownSeconds + 1);
    askAs(other, StormDungeon);
    MSG_REQUEST_ROOM_KICK kick{};
    kick.userId = Pim;
    ask(SendOutOfDungeonRoom, kick);
    other.get<Raid>().percent = 100;
    askAs(other, MSG_REQUEST_FINISHBATTLE{});
    EXPECT_TRUE(last<MSG_RESP_ROOM_RESULT>(other, TeamDungeonResult).won);
}

TEST_F(Valley, looking_at_a_simulated_town_does_not_change_its_coins) {
    // A newcomer looks at a town that is being robbed. The size of such a simulated town depends on the
    // player who looks at it: for a newcomer it would be small.
    const int64_t rival = FirstRival + 3;
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = rival});
    int32_t& rivalsCoins = world.find(rival)->get<Purse>()[Coins];
    const int32_t before = rivalsCoins;
    askAs(newcomer, MSG_REQUEST_CHOOSEPLAYER{.user = rival});
    EXPECT_EQ(rivalsCoins, before);
    ask(MSG_REQUEST_FINISHBATTLE{});
    // A simulated player goes on saving coins, even if his town is looked at all the time.
    rivalsCoins = 0;
    for (int second = 0; second < Hour; ++second) {
        wait(1);
        ask(MSG_REQUEST_CHOOSEPLAYER{.user = rival});
    }
    EXPECT_GT(rivalsCoins, 0);
}

TEST_F(TwoPlayers, a_player_who_is_raided_all_day_keeps_half_of_his_soldiers) {
    other.online = false;
    const auto soldiers = [this] {
        int all = 0;
        for (const auto& [yard, kinds] : other.get<Barracks>().soldiers)
            for (auto [kind, count] : kinds) all += count;
        return all;
    };
    const int before = soldiers();
    for (int i = 0; i < 4; ++i) {
        restoreArmy();
        raid(Pim);
    }
    EXPECT_LT(soldiers(), before);
    EXPECT_GE(soldiers(), before / 2);
    // A hundred raids without a fight send one report at most.
    const auto& reports = other.get<Mail>().reports;
    const size_t letters = reports.size();
    for (int i = 0; i < 100; ++i) {
        ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        ask(StartBattle);
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
    EXPECT_LE(reports.size(), letters + 1);
}

// Only Tilda's teammate has fought. While he chooses his prize, Tilda, who leads the room, sends requests
// that her game wouldn't send.
TEST_F(TwoPlayers, the_leader_of_a_coop_room_cannot_take_his_teammates_prize) {
    ask(MSG_REQUEST_MPVE_CREATE_ROOM{});
    const int32_t room = last<MSG_RESP_MPVE_ROOM>(me, CoopRoomOpened).room;
    ask(MSG_REQUEST_MPVE_INVITE{.invitee = Pim});
    MSG_REQUEST_MPVE_JOIN join{.room = room};
    for (size_t i = 0; i < std::size(join.team.heroes); ++i) join.team.heroes[i] = uint16_t(i + 1);
    askAs(other, join);
    for (Account* player : {&other, &me}) askAs(*player, GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    for (Account* player : {&other, &me}) askAs(*player, StartCoop, MSG_REQUEST_MPVE_USER{});
    constexpr uint16_t heroes = CoopTeam::Heroes, firstOfPartner = heroes + 1;
    MSG_REQUEST_MPVE_PLACE_OBJECT come{.count = heroes};
    for (uint16_t i = 0; i < heroes; ++i)
        come.places[i] = {.object = uint16_t(firstOfPartner + i),
                          .x = 4'000,
                          .y = 1'000,
                          .kind = BattleOperationPlace::Hero};
    askAs(other, come);
    CoopReward prize{};
    int second = 0;
    for (; second < 15 * Minute && !prize.kind; ++second) {
        wait(1);
        prize = last<MSG_RESP_MPVE_REWARD_LIST>(other).rewards[0];
    }
    ASSERT_TRUE(prize.kind);
    EXPECT_LT(second, tables().multiPveTime() / 2) << "he waits all the time for heroes who never come";
    const auto owned = [&] {
        const Purse& his = other.get<Purse>();
        return prize.kind == RewardItem ? countOf(other, prize.id)
                                        : his.amounts[Coins] + his.amounts[Dew] + his.amounts[Ribbons];
    };
    const int before = owned();
    ask(GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    EXPECT_FALSE(coopRoomOf(me)->runs());
    ask(MSG_REQUEST_MPVE_KICK{.other = Pim});
    EXPECT_EQ(owned(), before + prize.amount);
}

TEST_F(TwoPlayers, a_practice_battle_does_not_protect_a_town_from_raids) {
    other.online = false;
    Account& friendly = *world.find(Climber);
    signIn(friendly);
    friendly.get<Friends>().friends.push_back(Pim);
    MSG_REQUEST_PLAYERFRIEND practice{};
    practice.userId = Pim;
    askAs(friendly, practice);
    askAs(friendly, StartBattle);
    ASSERT_TRUE(friendly.get<Raid>().begun);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
    EXPECT_EQ(me.get<Raid>().enemy, Pim);
}

// While a raider only looks at a town, or when his last unit has been dead for half a minute, others can raid
// it. He may still send units later, and then nobody else can raid the town.
TEST_F(TwoPlayers, a_raider_without_living_units_does_not_block_other_raiders) {
    using Answer = MSG_RESP_BATTLEPLAYER;
    other.online = false;
    Account& friendly = *world.find(Climber);
    signIn(friendly);
    const auto setOut = [this](Account& who) {
        askAs(who, MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        return last<Answer>(who).result;
    };
    const auto fightOn = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            wait(1);
            askAs(friendly, MSG_REQUEST_CLIENT_OPERATION{.frameCount = battle::FramesASecond});
        }
    };
    ASSERT_EQ(setOut(friendly), Answer::Found);
    fightOn(LookAroundSeconds);
    askAs(friendly, StartBattle);  // the friend's game now starts the battle by itself
    EXPECT_EQ(setOut(me), Answer::Found);
    const uint8_t hero = porchHeroes(friendly).front();
    askAs(friendly, landing(hero, 4, 40));
    EXPECT_EQ(friendly.get<Raid>().sent, std::vector{hero});
    EXPECT_EQ(setOut(me), Answer::IsRaided);
    // If he loses the connection, his game can still resume the raid.
    loseConnection(friendly);
    EXPECT_EQ(setOut(me), Answer::IsRaided);
    friendly.online = true;
    const auto isThere = [&] {
        return !friendly.get<Raid>().ours.contains(friendly.get<Heroes>().find(hero)->kind);
    };
    for (int second = 0; second < RaidSeconds && isThere(); ++second) fightOn(1);
    EXPECT_EQ(setOut(me), Answer::IsRaided);
    constexpr int deadForLong = 30;
    fightOn(deadForLong + 1);
    EXPECT_EQ(setOut(me), Answer::Found);
}

// Another player opens a room, and never starts the dungeon.
TEST_F(TwoPlayers, a_search_for_teammates_skips_a_leader_who_never_starts) {
    openRoom(other, TeamDungeons, FirstTeamDungeon);
    for (bool meets : {true, false, true}) {
        SCOPED_TRACE(meets);
        if (meets) wait(10 * Minute);  // after this time, the search tries the leader's room again
        queueForRoom(me, TeamDungeons, FirstTeamDungeon);
        constexpr int search = 3;  // after these seconds `seatWaiting` opens a new room
        wait(search + 1);
        ASSERT_TRUE(roomOf(me, TeamDungeons));
        EXPECT_EQ(roomOf(me, TeamDungeons)->find(Pim) != nullptr, meets);
    }
}

TEST_F(Valley, a_week_on_the_uncharted_map_ends_without_a_request) {
    constexpr int week = 7 * Day;
    const auto comesToTheNextFloor = [this] {
        ask(MSG_REQUEST_UNCHARTED_MOVE{.kind = UnchartedPaid});
        return !last<MSG_RESP_UNCHARTED_REFRESH>(me).result;
    };
    purse[Sparks] = 10'000;
    ask(MSG_REQUEST_UNCHARTED_INFO{});
    EXPECT_TRUE(comesToTheNextFloor());
    engine::Time::setCalendar(engine::Time::calendar() + week);
    EXPECT_FALSE(comesToTheNextFloor());
    ask(MSG_REQUEST_UNCHARTED_INFO{});
    EXPECT_TRUE(comesToTheNextFloor());
}

// If a player could choose the next opponent, he would save the price of searching on.
TEST_F(Valley, looking_at_towns_does_not_change_whom_a_search_finds) {
    constexpr int64_t wanted = FirstRival + World::Rivals - 1;
    for (int64_t other = FirstRival; other < wanted; ++other) ask(MSG_REQUEST_CHOOSEPLAYER{.user = other});
    ask(MSG_REQUEST_BATTLEPLAYER{});
    EXPECT_NE(me.get<Raid>().enemy, wanted);
}

}  // namespace
}  // namespace sample
