// Battles between guilds: for a season, members raid the towns of other guilds.
#include <algorithm>

#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, the_guilds_window_shows_the_score_of_the_running_battle) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    for (int quarter = 0; quarter < 8; ++quarter) {
        wait(15 * Minute);
        ask(AskForBattleScore);
        const uint32_t points = last<MSG_RESP_CONSORTIA_BATTLE_INFO>(me).guildScore;
        ask(AskForOwnClub);
        EXPECT_EQ(last<MSG_RESP_CONSORTIAMYSELF>(me).battleScore, int32_t(points));
    }
}

TEST_F(Valley, the_end_of_a_guild_battle_is_sent_at_once) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);  // the season begins
    ask(AskForClubBattle);
    const auto before = last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
    wait(before.seconds + 1);
    EXPECT_NE(last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me).runs, before.runs);
}

TEST_F(Valley, a_guild_battle_runs_every_day_even_after_a_long_absence) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);  // the season begins
    for (int days : {1, 1, 1, 9}) {
        SCOPED_TRACE(days);
        stayAway(days * Day);
        wait(1);  // the last season ends
        wait(1);  // the next season begins
        ask(AskForClubBattle);
        const auto time = last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
        EXPECT_TRUE(time.runs);
        EXPECT_NEAR(time.seconds, 20 * Hour, Minute);
    }
}

TEST_F(Valley, reports_of_guild_battles_stay_new_until_the_player_opens_them) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(6 * Hour);
    const auto fresh = [this] {
        ask(AskForClubReports);
        const auto m = last<MSG_RESP_CONSORTIA_BATTLE_REPORT>(me);
        return std::ranges::count(Message::entries(m.reports, m.count), 0, &ConsortiaBattleReport::read);
    };
    const auto counted = fresh();
    EXPECT_GT(counted, 0);
    signIn(me);
    EXPECT_EQ(fresh(), counted);
    EXPECT_EQ(fresh(), 0);
    signIn(me);
    EXPECT_EQ(fresh(), 0);
}

TEST_F(TwoPlayers, points_stay_with_the_guild_for_which_they_were_won) {
    constexpr int64_t soupClubMember = FirstSimulated + 3;
    join(me, UmbrellaSociety);
    wait(0);  // the season begins
    const auto pointsOf = [&](int32_t id) {
        join(other, id);
        askAs(other, AskForBattleScore, MSG_REQUEST_VALUE{});
        return uint32_t(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(other).guildScore);
    };
    const uint32_t ours = pointsOf(UmbrellaSociety), theirs = pointsOf(SoupClub);
    // If the attacker leaves without a fight, the defender gets no points.
    ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = soupClubMember});
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_EQ(pointsOf(SoupClub), theirs);
    ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = soupClubMember});
    fightThere();
    const uint32_t won = pointsOf(UmbrellaSociety);
    EXPECT_GT(won, ours);
    const uint32_t before = pointsOf(PanLidChoir);
    join(me, PanLidChoir);
    EXPECT_EQ(pointsOf(UmbrellaSociety), won);
    EXPECT_EQ(pointsOf(PanLidChoir), before);
    // The player keeps the honour that he has won for his former guild.
    ask(AskForClubBattle);
    wait(last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me).seconds + 1);
    ask(AskForClubBattle);
    EXPECT_GT(last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me).honor, won - ours);
}

TEST_F(TwoPlayers, a_guild_battle_without_a_star_uses_no_attempt) {
    constexpr int64_t rival = FirstSimulated + 7;  // leads another guild
    join(me, SoupClub);
    wait(0);  // the season begins
    for (const bool losesConnection : {false, true}) {
        SCOPED_TRACE(losesConnection);
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = rival});
        ask(StartBattle);
        if (losesConnection)
            stayAway(1);
        else
            ask(MSG_REQUEST_FINISHBATTLE{});
        ask(AskForBattleScore);
        EXPECT_EQ(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(me).used, 0);
    }
}

}  // namespace
}  // namespace sample
