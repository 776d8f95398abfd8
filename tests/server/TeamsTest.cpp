// The rooms in which teams gather for a dungeon or a defence: which players meet, and what each of them wins.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "server/Mail.h"
#include "server/TeamRooms.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

const MSG_REQUEST_ROOM_REWARD FirstReward{.ordinary = 0}, Prize{.ordinary = 1},
    PrizeTwice{.ordinary = 1, .second = 1};

struct Teams : Valley {
    // Tilda opens a room, the others enter it, and its countdown ends.
    void gather(std::initializer_list<int64_t> others, uint16_t stage = FirstTeamDungeon,
                TeamGame game = TeamDungeons) {
        TeamRoom& room = openRoom(me, game, stage);
        for (int64_t user : others) joinRoom(world, room, user);
        countDown(me, game);
        wait(CountdownSeconds + 1);
    }
    static MSG_RESP_ROOM_RESULT resultOf(Account& who) {
        return last<MSG_RESP_ROOM_RESULT>(who, TeamDungeonResult);
    }
    // Tilda wins a dungeon without a team.
    MSG_RESP_ROOM_RESULT winAlone() {
        gather({});
        addTries(me, TeamDungeons, 1);
        ask(StormDungeon);
        finishTogether(me, TeamDungeons, true);
        return resultOf(me);
    }
};

// For tests in which Pim is online, too.
struct TwoTeammates : Teams {
    TwoTeammates() { other.online = true; }

    // Tilda and Pim enter a dungeon together.
    void setOut() {
        gather({Pim});
        for (Account* player : {&me, &other}) askAs(*player, StormDungeon);
    }
    // Returns how often Tilda's game was told that a teammate has left the battle.
    int seenLeaving() {
        constexpr double untilALossIsSeen = 4;
        wait(untilALossIsSeen);
        return heard(TeammateLeft);
    }

    Account& other = *world.find(Pim);
};

// --- Prizes

TEST_F(Teams, doubling_a_teams_prize_gives_the_same_prize_twice) {
    purse[Sparks] = 10'000;
    for (int run = 0; run < 8; ++run) {  // prizes are random
        const auto won = winAlone();
        ASSERT_EQ(won.count, 1);
        if (won.isFirst) ask(ClaimTeamPrize, FirstReward);
        const auto item = uint16_t(won.rewards[0].item);
        const int before = countOf(me, item), sparks = purse[Sparks];
        ask(ClaimTeamPrize, PrizeTwice);
        EXPECT_EQ(countOf(me, item), before + 2 * won.rewards[0].count);
        EXPECT_LT(purse[Sparks], sparks);
    }
}

TEST_F(Teams, an_uncollected_team_prize_is_sent_as_a_parcel) {
    const auto won = winAlone();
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
    ask(ClaimTeamPrize, Prize);
    EXPECT_EQ(countOf(me, uint16_t(won.rewards[0].item)), owned);
}

TEST_F(TwoTeammates, both_teammates_see_what_each_has_won) {
    setOut();
    const auto prizesSeenBy = [](Account& player) {
        finishTogether(player, TeamDungeons, true);
        const auto result = resultOf(player);
        std::map<int64_t, uint32_t> prizes;
        for (const RoomPlayerReward& won : Message::entries(result.rewards, result.count))
            prizes[won.userId] = won.item;
        return prizes;
    };
    const auto seen = prizesSeenBy(me);
    EXPECT_EQ(seen.size(), 2u);
    EXPECT_EQ(prizesSeenBy(other), seen);
}

TEST_F(TwoTeammates, a_teammate_who_loses_leaves_the_battle_without_a_prize) {
    setOut();
    finishTogether(other, TeamDungeons, false);
    EXPECT_EQ(seenLeaving(), 1);
    finishTogether(me, TeamDungeons, true);
    EXPECT_EQ(resultOf(me).count, 1);
}

TEST_F(TwoTeammates, of_teammates_who_lose_together_none_counts_as_having_left) {
    setOut();
    for (Account* player : {&other, &me}) finishTogether(*player, TeamDungeons, false);
    EXPECT_EQ(seenLeaving(), 0);
}

TEST_F(TwoTeammates, a_player_who_loses_the_connection_gets_the_team_prize_by_mail) {
    using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;
    constexpr double untilHeIsGone = 25;
    enum { AtOnce, AfterTheVictory, LongAfterIt };
    for (int returns : {AtOnce, AfterTheVictory, LongAfterIt}) {
        SCOPED_TRACE(returns);
        setOut();
        auto& parcels = other.get<Mail>().parcels;
        parcels.clear();  // two equal prizes would share a parcel
        sentTo(me);
        other.online = false;
        if (returns == AtOnce) signIn(other);
        if (returns == LongAfterIt) wait(untilHeIsGone);
        EXPECT_EQ(heard(TeammateLeft), returns != AfterTheVictory);
        finishTogether(me, TeamDungeons, true);
        EXPECT_EQ(resultOf(me).count, 2);
        if (returns != AtOnce) signIn(other);
        const size_t after = parcels.size();
        EXPECT_TRUE(std::ranges::count(parcels, Parcel::Item, &Parcel::kind));
        EXPECT_EQ(std::ranges::count(parcels, Parcel::Resources, &Parcel::kind), 2);  // coins and dew
        signIn(other);
        EXPECT_EQ(parcels.size(), after);
    }
}

TEST_F(TwoTeammates, a_room_waits_for_a_player_who_can_resume_his_connection) {
    setOut();
    loseConnection(other);
    leaveRoom(me, TeamDungeons);
    other.online = true;
    finishTogether(other, TeamDungeons, true);
    EXPECT_TRUE(resultOf(other).won);
}

TEST_F(TwoTeammates, a_defence_also_begins_for_a_player_who_can_resume_his_connection) {
    constexpr uint16_t battleIsComplete = 2725;
    loseConnection(other);
    gather({Pim}, FirstTeamDefence, TeamDefences);
    EXPECT_EQ(std::ranges::count(sentTo(other), battleIsComplete, &Message::id), 1);
}

TEST_F(TwoTeammates, a_player_who_has_not_set_out_gets_no_share_of_the_victory) {
    gather({Pim});
    ask(StormDungeon);
    me.get<Raid>().percent = 100;
    other.get<Mail>().parcels.clear();
    other.online = false;
    wait(1);
    sentTo(me);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_TRUE(resultOf(me).won);
    signIn(other);
    EXPECT_TRUE(other.get<Mail>().parcels.empty());
}

TEST_F(TwoTeammates, a_victory_does_not_count_in_a_harder_room_that_was_entered_after_it) {
    constexpr uint16_t harder = 2004;
    gather({Pim});
    ask(StormDungeon);
    me.get<Raid>().percent = 100;
    gather({Pim}, harder);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_FALSE(resultOf(me).won);
}

// --- Who meets

TEST_F(TwoTeammates, players_who_search_for_the_same_dungeon_meet_in_a_room) {
    constexpr double untilARoomIsFound = 5;
    queueForRoom(other, TeamDungeons, FirstTeamDungeon);
    queueForRoom(me, TeamDungeons, FirstTeamDungeon);
    wait(untilARoomIsFound);
    ASSERT_TRUE(roomOf(me, TeamDungeons));
    EXPECT_TRUE(roomOf(me, TeamDungeons)->find(Pim));
    other.online = false;
    wait(0);
    EXPECT_FALSE(roomOf(me, TeamDungeons)->find(Pim));
}

// Pim may have closed his game: then Tilda would wait for a leader who never starts.
TEST_F(TwoTeammates, a_search_for_teammates_skips_a_leader_who_has_lost_the_connection) {
    constexpr double untilARoomIsFound = 5;
    openRoom(other, TeamDungeons, FirstTeamDungeon);
    loseConnection(other);
    queueForRoom(me, TeamDungeons, FirstTeamDungeon);
    wait(untilARoomIsFound);
    ASSERT_TRUE(roomOf(me, TeamDungeons));
    EXPECT_FALSE(roomOf(me, TeamDungeons)->find(Pim));
}

TEST_F(TwoTeammates, a_player_who_was_removed_from_a_room_can_be_invited_again) {
    using Answer = MSG_RESP_ROOM_AGREE_INVITE;
    const int32_t room = openRoom(me, TeamDungeons, FirstTeamDungeon).id;
    MSG_REQUEST_ROOM_AGREE agree{.room = room, .count = 1};
    agree.heroes[0].id = other.get<Heroes>().crew.front().id;
    const auto enter = [&] {
        askAs(other, agree);
        return last<Answer>(other).result;
    };
    ASSERT_EQ(enter(), Answer::Entered);
    MSG_REQUEST_ROOM_KICK kick{};
    kick.userId = Pim;
    ask(SendOutOfDungeonRoom, kick);

    // The queue doesn't bring Pim back either. `wait` would update only Tilda's account.
    constexpr double untilARoomIsFound = 4;
    queueForRoom(other, TeamDungeons, FirstTeamDungeon);
    engine::Time::step(ms(untilARoomIsFound));
    step(other);
    ASSERT_TRUE(roomOf(other, TeamDungeons));
    EXPECT_NE(roomOf(other, TeamDungeons)->id, room);

    EXPECT_EQ(enter(), Answer::Gone);
    inviteFriend(me, TeamDungeons, Pim);
    EXPECT_EQ(enter(), Answer::Entered);

    leaveRoom(other, TeamDungeons);
    me.online = false;  // Tilda has closed her game
    EXPECT_EQ(enter(), Answer::Gone);
}

// --- The battle

// The seed and the heroes of a team are fixed when its first player enters the dungeon. Otherwise he could
// simulate the battle, and choose the best heroes.
TEST_F(TwoTeammates, a_teams_seed_and_heroes_are_fixed_when_its_first_player_enters) {
    struct Fight {
        uint32_t seed = 0;
        std::vector<uint16_t> heroes;  // the kinds of the heroes
        bool operator==(const Fight&) const = default;
    };
    const auto storm = [this](Account& who) {
        sentTo(who);
        askAs(who, StormDungeon);
        Fight fight;
        for (const Message& m : sentTo(who)) {
            if (m.id() == numberOf<MSG_RESP_BATTLE_OPERATION>)
                fight.seed = m.as<MSG_RESP_BATTLE_OPERATION>().seed;
            if (m.id() != numberOf<MSG_RESP_TEAMDUNGEONINFO>) continue;
            const auto team = m.as<MSG_RESP_TEAMDUNGEONINFO>();
            for (const auto& hero : Message::entries(team.heroes, team.count))
                fight.heroes.push_back(hero.kind);
        }
        return fight;
    };
    gather({Pim});
    const auto room = uint32_t(roomOf(me, TeamDungeons)->id);
    const Fight first = storm(me);
    EXPECT_NE(first.seed, room + 1);  // a player could guess this number
    ASSERT_FALSE(first.heroes.empty());
    MSG_REQUEST_ROOM_AGREE elsewhere{.count = 1};
    elsewhere.heroes[0].id = other.get<Heroes>().crew.back().id;
    askAs(other, elsewhere);
    EXPECT_EQ(storm(other), first);
}

// The server simulates the dungeons and defences of teams itself, and ignores victories that a game only
// reports.
TEST_F(Teams, a_team_wins_only_if_it_has_really_fought) {
    const auto claimVictory = [this] {
        for (uint32_t i = 0; i < 200; ++i) {
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostSoldier, .id = 1});
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = 2000});
            ask(MSG_REQUEST_GETBATTLERESOURCE{.count = 1, .entries = {{.id = i, .amount = 9'999}}});
        }
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = 1, .kind = LostBuilding, .percent = 100});
    };
    const auto simulated = {FirstSimulated + 1, FirstSimulated + 5, FirstSimulated + 9};
    const MSG_REQUEST_FINISHBATTLE afterANight{.milliseconds = 170'000};
    for (bool fights : {false, true}) {
        SCOPED_TRACE(fights ? "fights" : "claims");
        purse[Coins] = 0;
        gather(simulated);
        ask(StormDungeon);
        ask(StartBattle);
        fights ? watchBattle(me) : claimVictory();
        ask(afterANight);
        EXPECT_EQ(resultOf(me).won, fights);
        EXPECT_EQ(purse[Coins] > 0, fights);

        gather(simulated, FirstTeamDefence, TeamDefences);
        fights ? watchBattle(me) : claimVictory();
        ask(afterANight);
        EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, TeamDefenceResult).won, fights);
    }
}

// --- Layouts for a team defence

struct TeamLayouts : Valley {
    // Opens a room with the layout, and returns the layout that the server has accepted.
    TeamDefendBuilding accepted(const TeamDefendBuilding& plan) {
        sentTo(me);
        ask(OpenDefenceRoom, MSG_REQUEST_TEAMDEFEND_ROOM{.stage = FirstTeamDefence, .layout = plan});
        const auto room = last<MSG_RESP_TEAMDEFEND_ROOM>(me, DefenceRoomOpened);
        EXPECT_EQ(room.result, MSG_RESP_TEAMDEFEND_ROOM::Entered);
        return room.layout;
    }
};

TEST_F(TeamLayouts, a_team_defence_has_each_hero_once_and_a_limited_number_of_towers) {
    constexpr int perRow = 4, apart = 5;  // cells
    const uint8_t hero = me.get<Heroes>().crew.front().id;
    TeamDefendBuilding plan{};
    for (int i = 0; i < perRow * perRow; ++i)
        plan.houses[plan.count++] = {.x = uint8_t(i % perRow * apart),
                                     .y = uint8_t(i / perRow * apart),
                                     .kind = uint8_t(i ? Houses::BoltTower : Houses::HeroPorch)};
    plan.porches[0].id = hero;
    for (int tower : {0, 1}) {
        plan.towers[tower].count = 1;
        plan.towers[tower].heroes[0] = hero;
    }
    const TeamDefendBuilding layout = accepted(plan);
    EXPECT_EQ(layout.count, 1 + tables().teamDefendBuildings().find(Houses::BoltTower)->LimitNumber);
    EXPECT_EQ(layout.porches[0].id, hero);
    for (const TeamDefendBuilding::Crew& crew : layout.towers)
        for (uint8_t level : crew.levels) EXPECT_EQ(level, 0);
}

// Attackers couldn't reach all buildings.
TEST_F(TeamLayouts, buildings_that_overlap_others_are_left_out) {
    TeamDefendBuilding plan{.count = 3};
    for (int i = 0; i < plan.count; ++i) plan.houses[i] = {.x = 16, .y = 16, .kind = Houses::BoltTower};
    EXPECT_EQ(accepted(plan).count, 1);
}

}  // namespace
}  // namespace sample
