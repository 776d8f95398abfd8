// Races, best of three and the league.
#include <set>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "server/BestOfThree.h"
#include "server/Defenders.h"
#include "server/League.h"
#include "server/Pages.h"
#include "server/RacingLadder.h"
#include "server/Raid.h"
#include "server/TeamRooms.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

struct ContestsTest : Valley {
    // Challenges the first rival whom the servers offer for a race.
    void challengeFirst() {
        ask(MSG_REQUEST_RACINGINFO{});
        ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
    }
    uint32_t racesLeft() { return last<MSG_RESP_NEW_RACING_ADD_NUM>(me).left; }
    // Like `last`, but all messages stay unread.
    template <class Record>
    Record peek(Number<Record> id = {}) {
        const std::vector<std::string> unread = me.outbox;
        const Record found = last<Record>(me, id);
        me.outbox = unread;
        return found;
    }
    int64_t searchLeague(uint32_t stage) {  // returns the opponent, or `MSG_RESP_LEAGUEPLAYER::Nobody`
        ask(MSG_REQUEST_LEAGUEPLAYER{.stage = stage});
        return last<MSG_RESP_LEAGUEPLAYER>(me).opponent;
    }
};

TEST_F(ContestsTest, races_pay_each_day_and_once_more_when_a_season_ends) {
    constexpr int days = 16;  // two more days than a season has
    wait(0);
    int paidDays = 0, paidSeasons = 0;
    for (int day = 0; day < days; ++day) {
        wait(Day);
        const auto paid = last<MSG_RESP_NEW_RACING_REWARD_INFO>(me);
        if (paid.rank > 0) ++paidDays;
        if (paid.seasonRank > 0) ++paidSeasons;
    }
    EXPECT_EQ(paidDays, days);
    EXPECT_EQ(paidSeasons, 1);
}

TEST_F(ContestsTest, a_player_who_has_never_raced_gets_no_daily_prize) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto isPaid = [&] {
        engine::Time::step(ms(Day));
        step(newcomer);
        return last<MSG_RESP_NEW_RACING_REWARD_INFO>(newcomer).rank > 0;
    };
    EXPECT_FALSE(isPaid());
    did(newcomer, Deed::Race);
    EXPECT_TRUE(isPaid());
}

TEST_F(ContestsTest, contests_go_on_while_the_player_is_away) {
    wait(0);
    me.get<TeamTries>().of[TeamDungeons].left = 0;
    addTries(me, TeamDungeons, 0);  // the wait for the next try begins
    for (uint32_t left = MostRaces - 1; left > 0; --left) {
        challengeFirst();
        ask(StartRace);
        ASSERT_EQ(racesLeft(), left);
    }
    const int32_t before = purse[Ribbons];
    constexpr int days = 3;
    stayAway(days * Day);
    wait(0);
    EXPECT_EQ(peek<MSG_RESP_NEW_RACING_ADD_NUM>().left, uint32_t(MostRaces));
    EXPECT_EQ(peek<MSG_RESP_ROOM_TRIES>(TeamDungeonTries).left, tables().teamDungeonLimits().number);

    // The player is paid each day for his place. He is also paid for the race that he has left, which counts
    // as lost.
    const int32_t place = peek<MSG_RESP_NEW_RACING_REWARD_INFO>().rank;
    const RacingReward* daily = tables().GetRacingAward(place);
    const RacingEachPrize* each = tables().GetRacingEachPrize(place);
    ASSERT_TRUE(daily && each);
    const auto ribbons = std::ranges::find(daily->items, RacingRewardItem::Ribbons, &RacingRewardItem::id);
    ASSERT_NE(ribbons, daily->items.end());
    EXPECT_EQ(purse[Ribbons] - before, days * ribbons->count + each->lost);
}

TEST_F(ContestsTest, best_of_three_pays_only_for_days_with_a_match) {
    MSG_REQUEST_BEST3_BATTLE match{.opponent = FirstVillager};
    std::set<int> families;
    for (const Hero& hero : me.get<Heroes>().crew) {
        Best3Lineup& lineup = match.lineups[families.size() % std::size(match.lineups)];
        if (lineup.count == Best3Lineup::Most || !families.insert(familyOf(hero.kind)).second) continue;
        Best3Hero& next = lineup.heroes[lineup.count++];
        next.id = hero.id;
        next.position = lineup.count;
    }
    ask(match);
    for (size_t round = 0; round < std::size(match.lineups); ++round) {
        // A copy, since each hero who dies is removed from the list.
        for (uint16_t foe : std::vector(me.get<Siege>().heroes))
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = foe});
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
    ASSERT_EQ(last<MSG_RESP_BEST3_BATTLE_RESULT>(me).score, ScoreOfWonMatch);
    const auto sparksAfter = [&](int days) {
        stayAway(days * Day);
        ask(TakeBest3Reward);
        return last<MSG_RESP_BEST3_REWARD>(me).credits;
    };
    EXPECT_GT(sparksAfter(1), 0u);
    EXPECT_EQ(sparksAfter(5), 0u);
}

TEST_F(ContestsTest, while_a_player_is_away_another_one_races_against_him) {
    wait(0);
    constexpr int away = 8 * Hour;
    stayAway(away);
    ask(MSG_REQUEST_RACINGINFO{});
    const auto info = last<MSG_RESP_NEW_RACING_INFO>(me);
    ASSERT_EQ(info.reportCount, 1);
    const NewRacingReportInfo& report = info.reports[0];
    EXPECT_FALSE(report.attacked);
    EXPECT_FALSE(report.attackerWon);  // Tilda's heroes are stronger
    EXPECT_EQ(report.change, 0);
    EXPECT_NEAR(report.seconds, away / 2, Minute);
    std::string film;
    const std::string packed = pageAt(world, "/video?video=" + std::to_string(report.video));
    ASSERT_TRUE(VideoFileManager::unpackVideo(packed, film));
    const auto seen = video::read(film);
    ASSERT_TRUE(seen);
    EXPECT_EQ(seen->head.kind, video::Head::OfArena);
    EXPECT_GT(seen->frames.size(), 50u);
}

TEST_F(ContestsTest, a_race_can_be_won_only_with_heroes_on_the_players_own_side) {
    constexpr int green = gameState(StateArena).map;
    constexpr uint8_t number = 1;  // number of the square on each side
    SceneStage stage(*AStarWalk::Instance());
    stage.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(green));
    const Hero& best =
        *std::ranges::max_element(me.get<Heroes>().crew, {}, [](const Hero& hero) { return levelOf(hero); });
    for (auto side : {MapSide::Right, MapSide::Left}) {
        const int32_t place = placeInRaces(me);
        challengeFirst();
        ask(StartRace);
        const auto* square = SceneMap::Instance()->GetArenaCell(green, side, number);
        const battle::Point at = stage.GetMapPositionByCell(square->x, square->y, SceneStage::Centre);
        const ClientOperation placed{
            .value = best.id, .x = uint16_t(at.x), .y = uint16_t(at.y), .kind = number};
        ask(MSG_REQUEST_CLIENT_OPERATION{.count = 1, .operations = {placed}});
        wait(Minute);
        ask(MSG_REQUEST_NEW_RACING_BATTLE_END{.result = RacingWon});
        EXPECT_EQ(placeInRaces(me) < place, side == MapSide::Left);
    }
}

// The seed of a race is sent only when all heroes are placed. Otherwise a player could use it to find the
// best line-up.
TEST_F(ContestsTest, the_seed_of_a_race_is_sent_when_all_heroes_are_placed) {
    challengeFirst();
    EXPECT_EQ(heard<MSG_RESP_BATTLE_OPERATION>(), 0);
    ask(StartRace);
    EXPECT_EQ(heard<MSG_RESP_BATTLE_OPERATION>(), 1);
    ask(StartRace);  // the race runs already, and another seed would change it
    EXPECT_EQ(heard<MSG_RESP_BATTLE_OPERATION>(), 0);
}

TEST_F(ContestsTest, a_ticket_gives_one_more_race) {
    challengeFirst();
    ask(StartRace);
    EXPECT_EQ(racesLeft(), uint32_t(MostRaces - 1));
    put(me, ContestTicket);
    ask(MSG_REQUEST_USEITEM{.count = 1, .items = {{ContestTicket, 1}}});
    EXPECT_EQ(racesLeft(), uint32_t(MostRaces));
}

TEST_F(ContestsTest, a_beginner_races_against_equally_weak_players) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    askAs(beginner, MSG_REQUEST_RACINGINFO{});
    const auto m = last<MSG_RESP_NEW_RACING_INFO>(beginner);
    ASSERT_EQ(m.enemyCount, std::size(m.enemies));
    constexpr int low = 6;
    for (const NewRacingEnemyInfo& rival : m.enemies) EXPECT_LE(rival.heroes[0].level, low) << rival.rank;
}

TEST_F(ContestsTest, each_stage_of_the_league_is_another_town_and_none_is_weaker_than_the_last) {
    std::set<int64_t> met;
    int strongest = 0;
    for (uint32_t stage = 1; stage <= League::Stages; ++stage) {
        const int64_t opponent = searchLeague(stage);
        ASSERT_GT(opponent, 0) << stage;
        EXPECT_TRUE(met.insert(opponent).second) << stage;
        const int level = world.find(opponent)->begins.level;
        EXPECT_GE(level, strongest) << stage;
        strongest = level;
        ask(MSG_REQUEST_FINISHBATTLE{});  // leaves the town; the victory is counted below
        MSG_RESP_FINISHBATTLE report{};
        constexpr bool won = true;
        finishLeague(me, report, won);
    }
}

TEST_F(ContestsTest, a_lost_league_battle_pays_a_consolation_prize_once) {
    constexpr uint8_t percent = 45;  // percent of the town that the player has destroyed
    constexpr bool won = false;
    MSG_RESP_FINISHBATTLE givenUp{}, lost{.result = percent}, lostAgain{.result = percent};
    for (MSG_RESP_FINISHBATTLE* report : {&givenUp, &lost, &lostAgain}) finishLeague(me, *report, won);
    EXPECT_EQ(givenUp.honor + givenUp.leaguePoints, 0);
    EXPECT_GT(lost.honor, 0);
    EXPECT_EQ(lostAgain.honor + lostAgain.leaguePoints, 0) << "the same damage isn't rewarded twice";
}

TEST_F(ContestsTest, the_league_limits_searches_and_revives_heroes_overnight) {
    constexpr uint8_t hero = 1;
    const auto search = [this] { return searchLeague(1); };
    search();  // the first search before a battle doesn't count as an attempt
    search();
    logIn(me);
    const int attempts = last<MSG_RESP_ROLEINFO>(me).leagueAttempts;
    EXPECT_EQ(attempts, LeagueSearchesADay - 1);
    search();  // the first search before a new battle
    for (int left = attempts; left > 0; --left) EXPECT_NE(search(), MSG_RESP_LEAGUEPLAYER::Nobody);
    const int64_t opponent = me.get<Raid>().enemy;
    EXPECT_EQ(search(), MSG_RESP_LEAGUEPLAYER::Nobody);
    EXPECT_EQ(me.get<Raid>().enemy, opponent);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_NE(search(), MSG_RESP_LEAGUEPLAYER::Nobody) << "from the league's window he may always set out";
    handleOwnLoss(me, {.kind = LostHero, .id = hero});
    EXPECT_TRUE(isDeadInLeague(me, hero));
    me.outbox.clear();
    wait(Day);
    EXPECT_EQ(heard(OwnHeroDetails), 1);
    EXPECT_FALSE(isDeadInLeague(me, hero));
}

}  // namespace
}  // namespace sample
