// Battles in team rooms: which players meet, and what each of them wins.
#include <optional>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "server/CoopRooms.h"
#include "server/Mail.h"
#include "server/TeamRooms.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

struct AloneInRoom : Valley {
    MSG_RESP_ROOM_RESULT win() {
        openRoom(me, TeamDungeons, FirstTeamDungeon);
        countDown(me, TeamDungeons);
        wait(4);
        addTries(me, TeamDungeons, 1);
        ask(StormDungeon);
        finishTogether(me, TeamDungeons, true);
        return last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult);
    }
};

TEST_F(AloneInRoom, doubling_a_teams_prize_gives_the_same_prize_twice) {
    purse[Sparks] = 10'000;
    for (int run = 0; run < 8; ++run) {  // prizes are random
        const auto won = win();
        ASSERT_EQ(won.count, 1);
        if (won.isFirst) ask(ClaimTeamPrize, MSG_REQUEST_ROOM_REWARD{});
        const auto item = uint16_t(won.rewards[0].item);
        const int before = countOf(me, item), sparks = purse[Sparks];
        ask(ClaimTeamPrize, MSG_REQUEST_ROOM_REWARD{.ordinary = 1, .second = 1});
        EXPECT_EQ(countOf(me, item), before + 2 * won.rewards[0].count);
        EXPECT_LT(purse[Sparks], sparks);
    }
}

TEST_F(AloneInRoom, an_uncollected_team_prize_is_sent_as_a_parcel) {
    const auto won = win();
    ASSERT_EQ(won.count, 1);
    const auto parcelsWithIt = [&] {
        return std::ranges::count_if(me.get<Mail>().parcels, [&](const auto& parcel) {
            return parcel.goodsId() == won.rewards[0].item;
        });
    };
    const auto before = parcelsWithIt();
    for (int login = 0; login < 2; ++login) signIn(me);
    EXPECT_EQ(parcelsWithIt(), before + 1);
    EXPECT_EQ(last<MSG_RESP_ROLEINFO>(me).goodsMails, me.get<Mail>().parcels.size());
    const int owned = countOf(me, uint16_t(won.rewards[0].item));
    ask(ClaimTeamPrize, MSG_REQUEST_ROOM_REWARD{.ordinary = 1});
    EXPECT_EQ(countOf(me, uint16_t(won.rewards[0].item)), owned);
}

TEST_F(Valley, a_player_who_turns_no_card_still_gets_the_free_prize) {
    ask(MSG_REQUEST_MPVE_JOIN{});  // with a simulated teammate, who fights alone
    ask(StartCoop, MSG_REQUEST_MPVE_USER{});
    CoopReward prize{};
    for (int second = 0; second < 600 && !prize.kind; ++second) {
        wait(1);
        prize = last<MSG_RESP_MPVE_REWARD_LIST>(me).rewards[0];
    }
    ASSERT_TRUE(prize.kind);
    const auto owned = [&] {
        return prize.kind == RewardItem ? countOf(me, prize.id) : purse[Coins] + purse[Dew] + purse[Ribbons];
    };
    const int before = owned();
    for (int i = 0; i < 2; ++i) ask(LeaveCoop, MSG_REQUEST_MPVE_USER{});
    EXPECT_EQ(owned(), before + prize.amount);
}

TEST_F(Valley, a_coop_room_is_deleted_with_its_world) {
    std::optional<World> valley;
    for (bool opens : {true, false}) {
        SCOPED_TRACE(opens);
        Account& player = *valley.emplace().find(Tilda);  // the second world has the address of the first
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
    constexpr uint8_t unknown = 200;
    constexpr auto hero = BattleOperationPlace::Hero;
    for (uint8_t kind : std::initializer_list<uint8_t>{0, hero, hero, 0, unknown}) {
        m.places[0] = {.object = 1, .x = 4'000, .y = 1'000, .kind = kind};
        ask(m);
    }
    EXPECT_EQ(heard<MSG_RESP_MPVE_PLACE_OBJECT>(), 1);
}

TEST_F(Valley, players_who_search_for_the_same_dungeon_meet_in_a_room) {
    Account& other = *world.find(Pim);
    other.online = true;
    queueForRoom(other, TeamDungeons, FirstTeamDungeon);
    queueForRoom(me, TeamDungeons, FirstTeamDungeon);
    wait(5);
    ASSERT_TRUE(roomOf(me, TeamDungeons));
    EXPECT_TRUE(roomOf(me, TeamDungeons)->find(Pim));
    other.online = false;
    wait(0);
    EXPECT_FALSE(roomOf(me, TeamDungeons)->find(Pim));
}

TEST_F(TwoPlayers, both_teammates_see_what_each_has_won) {
    const auto setOut = [this] {
        joinRoom(world, openRoom(me, TeamDungeons, FirstTeamDungeon), Pim);
        countDown(me, TeamDungeons);
        wait(4);
        for (Account* player : {&me, &other}) askAs(*player, StormDungeon, MSG_REQUEST_VALUE{});
    };
    setOut();
    std::map<int64_t, uint32_t> prizes[2];
    for (Account* player : {&me, &other}) {
        finishTogether(*player, TeamDungeons, true);
        const auto result = last<MSG_RESP_ROOM_RESULT>(*player, TeamDungeonResult);
        for (const RoomPlayerReward& won : Message::entries(result.rewards, result.count))
            prizes[player == &other][won.userId] = won.item;
    }
    EXPECT_EQ(prizes[0].size(), 2u);
    EXPECT_EQ(prizes[0], prizes[1]);

    // One player leaves during the battle.
    setOut();
    finishTogether(other, TeamDungeons, false);
    wait(4);
    EXPECT_EQ(heard(TeammateLeft), 1);
    finishTogether(me, TeamDungeons, true);
    EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult).count, 1);

    // If both lose within three seconds, neither of them counts as having left.
    setOut();
    for (Account* player : {&other, &me}) finishTogether(*player, TeamDungeons, false);
    wait(4);
    EXPECT_EQ(heard(TeammateLeft), 0);
}

TEST_F(TwoPlayers, a_player_who_loses_the_connection_gets_the_team_prize_by_mail) {
    using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;
    enum { ComesBackAtOnce, AfterTheVictory, LongAfterIt };
    for (int case_ : {ComesBackAtOnce, AfterTheVictory, LongAfterIt}) {
        joinRoom(world, openRoom(me, TeamDungeons, FirstTeamDungeon), Pim);
        countDown(me, TeamDungeons);
        wait(4);
        for (Account* player : {&me, &other}) askAs(*player, StormDungeon, MSG_REQUEST_VALUE{});
        auto& parcels = other.get<Mail>().parcels;
        parcels.clear();  // two equal prizes would share a parcel
        sentTo(me);
        other.online = false;
        if (case_ == ComesBackAtOnce) signIn(other);
        if (case_ == LongAfterIt) wait(25);
        EXPECT_EQ(heard(TeammateLeft), case_ != AfterTheVictory);
        finishTogether(me, TeamDungeons, true);
        EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult).count, 2);
        if (case_ != ComesBackAtOnce) signIn(other);
        const size_t after = parcels.size();
        EXPECT_TRUE(std::ranges::count(parcels, Parcel::Item, &Parcel::kind)) << case_;
        EXPECT_EQ(std::ranges::count(parcels, Parcel::Resources, &Parcel::kind), 2)
            << case_;  // coins and dew
        signIn(other);
        EXPECT_EQ(parcels.size(), after);
    }
}

// The seed and the heroes of a team are fixed when its first player enters the dungeon. Otherwise he could
// simulate the battle, and choose the best heroes.
TEST_F(TwoPlayers, a_teams_seed_and_heroes_are_fixed_when_its_first_player_enters) {
    TeamRoom& room = openRoom(me, TeamDungeons, FirstTeamDungeon);
    const int32_t number = room.id;
    joinRoom(world, room, Pim);
    countDown(me, TeamDungeons);
    wait(4);
    const auto storm = [this](Account& who) {
        sentTo(who);
        askAs(who, StormDungeon, MSG_REQUEST_VALUE{});
        const auto said = who.outbox;
        const uint32_t seed = last<MSG_RESP_BATTLE_OPERATION>(who).seed;
        who.outbox = said;
        std::vector<uint16_t> heroes;
        const auto team = last<MSG_RESP_TEAMDUNGEONINFO>(who);
        for (const auto& hero : Message::entries(team.heroes, team.count)) heroes.push_back(hero.kind);
        return std::pair(seed, heroes);
    };
    const auto fight = storm(me);
    EXPECT_NE(fight.first, uint32_t(number) + 1);
    ASSERT_FALSE(fight.second.empty());
    MSG_REQUEST_ROOM_AGREE elsewhere{.count = 1};
    elsewhere.heroes[0].id = other.get<Heroes>().crew.back().id;
    askAs(other, elsewhere);
    EXPECT_EQ(storm(other), fight);
}

TEST_F(TwoPlayers, a_player_who_was_removed_from_a_room_can_be_invited_again) {
    using Answer = MSG_RESP_ROOM_AGREE_INVITE;
    const int32_t room = openRoom(me, TeamDungeons, FirstTeamDungeon).id;
    MSG_REQUEST_ROOM_AGREE agree{.room = room, .count = 1};
    agree.heroes[0].id = other.get<Heroes>().crew.front().id;
    const auto comes = [&] {
        askAs(other, agree);
        return last<Answer>(other).result;
    };
    ASSERT_EQ(comes(), Answer::Entered);
    MSG_REQUEST_ROOM_KICK kick{};
    kick.userId = Pim;
    ask(SendOutOfDungeonRoom, kick);
    queueForRoom(other, TeamDungeons, FirstTeamDungeon);
    engine::Time::step(4'000);
    step(other);
    ASSERT_TRUE(roomOf(other, TeamDungeons));
    EXPECT_NE(roomOf(other, TeamDungeons)->id, room);
    EXPECT_EQ(comes(), Answer::Gone);
    inviteFriend(me, TeamDungeons, Pim);
    EXPECT_EQ(comes(), Answer::Entered);
}

// The server simulates the dungeons and defences of teams itself, and ignores victories that a game only
// reports.
TEST_F(Valley, a_team_wins_only_if_it_has_really_fought) {
    const auto tellOfVictory = [this] {
        const MSG_REQUEST_DEFENDERBATTLELOSING ruin{.value = 1, .kind = LostBuilding, .percent = 100};
        for (uint32_t i = 0; i < 200; ++i) {
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostSoldier, .id = 1});
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = 2000});
            ask(MSG_REQUEST_GETBATTLERESOURCE{.count = 1, .entries = {{.id = i, .amount = 9'999}}});
        }
        ask(ruin);
    };
    const auto watch = [this](int seconds) {
        for (int second = 0; second < seconds; second += 2) {
            wait(2);
            ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = 60});
        }
    };
    const MSG_REQUEST_FINISHBATTLE finish{.milliseconds = 170'000};
    const auto setOut = [this](TeamGame game, uint16_t stage) {
        TeamRoom& room = openRoom(me, game, stage);
        for (int neighbour : {1, 5, 9}) joinRoom(world, room, FirstSimulated + neighbour);
        countDown(me, game);
        wait(4);
    };
    for (bool fights : {false, true}) {
        SCOPED_TRACE(fights ? "fights" : "tells");
        purse[Coins] = 0;
        setOut(TeamDungeons, FirstTeamDungeon);
        ask(StormDungeon);
        ask(StartBattle);
        fights ? watch(180) : tellOfVictory();
        ask(finish);
        EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult).won, fights);
        EXPECT_EQ(purse[Coins] > 0, fights);

        setOut(TeamDefences, FirstTeamDefence);
        fights ? watch(180) : tellOfVictory();
        ask(finish);
        EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, TeamDefenceResult).won, fights);
    }
}

// A player gets no prize without using an attempt, and none of a harder room that he has entered after the
// battle.
TEST_F(TwoPlayers, only_players_who_have_fought_share_a_teams_prize) {
    constexpr uint16_t harder = 2004;
    const auto gather = [this](uint16_t dungeon) {
        joinRoom(world, openRoom(me, TeamDungeons, dungeon), Pim);
        countDown(me, TeamDungeons);
        wait(4);
    };
    gather(FirstTeamDungeon);
    ask(StormDungeon);
    me.get<Raid>().percent = 100;
    other.get<Mail>().parcels.clear();
    other.online = false;
    wait(1);
    sentTo(me);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_TRUE(last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult).won);
    signIn(other);
    EXPECT_TRUE(other.get<Mail>().parcels.empty());

    gather(FirstTeamDungeon);
    ask(StormDungeon);
    me.get<Raid>().percent = 100;
    gather(harder);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_FALSE(last<MSG_RESP_ROOM_RESULT>(me, TeamDungeonResult).won);
}

TEST_F(Valley, a_team_defence_has_each_hero_once_and_a_limited_number_of_towers) {
    MSG_REQUEST_TEAMDEFEND_ROOM request{.stage = FirstTeamDefence};
    TeamDefendBuilding& plan = request.layout;
    for (uint8_t i = 0; i < 16; ++i)
        plan.houses[plan.count++] = {uint8_t(i % 4 * 5), uint8_t(i / 4 * 5),
                                     uint8_t(i ? Houses::BoltTower : Houses::HeroPorch)};
    const uint8_t hero = me.get<Heroes>().crew.front().id;
    plan.porches[0].id = hero;
    plan.towers[0].count = plan.towers[1].count = 1;
    plan.towers[0].heroes[0] = plan.towers[1].heroes[0] = hero;
    sentTo(me);
    ask(OpenDefenceRoom, request);
    const auto room = last<MSG_RESP_TEAMDEFEND_ROOM>(me, DefenceRoomOpened);
    ASSERT_EQ(room.result, 0);
    EXPECT_EQ(room.layout.count, 1 + tables().teamDefendBuildings().find(Houses::BoltTower)->LimitNumber);
    EXPECT_EQ(room.layout.porches[0].id, hero);
    for (const TeamDefendBuilding::Crew& crew : room.layout.towers)
        for (uint8_t level : crew.levels) EXPECT_EQ(level, 0);

    // Buildings that overlap others are left out, as attackers couldn't reach them.
    for (auto& house : plan.houses) house.x = house.y = 16;
    ask(OpenDefenceRoom, request);
    EXPECT_EQ(last<MSG_RESP_TEAMDEFEND_ROOM>(me, DefenceRoomOpened).layout.count, 1);
}

}  // namespace
}  // namespace sample
