// Guilds against each other: guild battles, and the war for territory.
#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "server/TerritoryWar.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

constexpr auto level = [](const Hero& hero) { return levelOf(hero); };

const Hero& strongest(Account& player) {
    return *std::ranges::max_element(player.get<Heroes>().crew, {}, level);
}
// A line-up for the war for territory, with a single hero.
MSG_REQUEST_TERRITORY_SET_LINEUP alone(const Hero& hero) {
    constexpr uint8_t middle = 5;
    MSG_REQUEST_TERRITORY_SET_LINEUP lineup{.count = 1};
    lineup.heroes[0].hero = hero.id;
    lineup.heroes[0].cell = middle;
    return lineup;
}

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
    wait(1);
    ask(AskForClubBattle);
    const auto before = last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
    wait(before.seconds + 1);
    EXPECT_NE(last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me).runs, before.runs);
}

TEST_F(Valley, a_guild_battle_runs_every_day_even_after_a_long_absence) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    for (int days : {1, 1, 1, 9}) {
        SCOPED_TRACE(days);
        stayAway(days * Day);
        wait(1), wait(1);  // the last one ends, and the next one begins
        ask(AskForClubBattle);
        const auto time = last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
        EXPECT_TRUE(time.runs);
        EXPECT_NEAR(time.seconds, 20 * Hour, 60);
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
    join(me, UmbrellaSociety);
    wait(0);
    const auto pointsOf = [&](int32_t id) {
        join(other, id);
        askAs(other, AskForBattleScore, MSG_REQUEST_VALUE{});
        return uint32_t(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(other).guildScore);
    };
    const auto attack = [&](bool begins) {
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = FirstSimulated + 3});
        begins ? fightThere() : ask(MSG_REQUEST_FINISHBATTLE{});
    };
    const uint32_t ours = pointsOf(UmbrellaSociety), theirs = pointsOf(SoupClub);
    attack(false);  // a battle without a fight
    EXPECT_EQ(pointsOf(SoupClub), theirs);
    attack(true);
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
    join(me, SoupClub);
    wait(0);
    for (bool calledAway : {false, true}) {
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = FirstSimulated + 7});
        ask(StartBattle);
        calledAway ? stayAway(1) : ask(MSG_REQUEST_FINISHBATTLE{});
        ask(AskForBattleScore);
        EXPECT_EQ(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(me).used, 0) << calledAway;
    }
}

// --- The war for territory
//
// The forts and their roads. 1 to 4 are camps: the first guild with players begins in 1, the second in 4.
//
//     1 ---- 5 ----------- 6 ---- 2
//     |      |  \       /  |      |
//     |      |      11     |      |
//     |      |      |      |      |
//     9 ---- 13 --- 15 --- 14 --- 10
//     |      |      |      |      |
//     |      |      12     |      |
//     |      |  /       \  |      |
//     3 ---- 7 ----------- 8 ---- 4
//
enum : uint8_t {
    FirstCamp = 1,
    NorthWest = 5,
    NorthEast = 6,
    West = 9,
    East = 10,
    North = 11,
    EastOfCastle = 14,
    Castle = 15
};

// A line-up marches along a road for 10 seconds. If no player watches its battle, the result is sent 40
// seconds after it has begun, or later if the battle takes longer.
constexpr double MarchEnds = 11, BattleEnds = 51;

constexpr uint8_t AllFell = 9;  // sent as the number of heroes left if a whole line-up has fallen

// A single strong hero can take a fort near the camp, but not the castle in the middle.
TEST_F(Valley, the_farther_a_fort_the_stronger_its_guards) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    const auto hero =
        std::ranges::find_if(me.get<Heroes>().crew, [](const auto& h) { return levelOf(h) == 100; });
    ASSERT_NE(hero, me.get<Heroes>().crew.end());
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    ask(SetLineup, alone(*hero));
    enum : uint8_t { lost = 0, won = 1 };
    const auto march = [&](uint8_t target) {
        ask(MSG_REQUEST_TERRITORY_MOVE{.fort = target});
        wait(MarchEnds);
        wait(BattleEnds);
        return last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me).won;
    };
    march(NorthWest);  // a fort of his guild
    EXPECT_EQ(march(North), won);
    EXPECT_EQ(march(Castle), lost);

    // The hero stays dead until the next round, even if the player leaves the map and comes back.
    const auto fallen = [&] {
        ask(MSG_REQUEST_TERRITORY_ENTER{});
        const auto m = last<MSG_RESP_TERRITORY_LINEUP>(me);
        return m.deadCount ? m.dead[0] : 0;
    };
    EXPECT_EQ(fallen(), hero->id);
    ask(SetLineup, alone(*hero));
    EXPECT_NE(last<MSG_RESP_TERRITORY_SET_LINEUP>(me).result, 0);
    wait(20 * Minute);
    EXPECT_EQ(fallen(), 0);
}

// The result of a fight is sent with a delay, in which others can come and watch. A player who has watched it
// to the end gets it at once, and can march on.
TEST_F(Valley, a_player_who_has_watched_a_fight_gets_its_result_first) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    const Hero& hero = strongest(me);
    me.get<Heroes>().find(hero.id)->skillExp = 100'000;
    const int learned = specOf(me, hero).skillLevel;
    EXPECT_GT(learned, 1);
    ask(SetLineup, alone(hero));
    enum : uint8_t { ours = NorthWest, large = North, small = NorthEast };
    constexpr double seen = 36;  // until the battle was watched to its end
    const auto march = [&](uint8_t target) {
        ask(MSG_REQUEST_TERRITORY_MOVE{.fort = target});
        wait(MarchEnds);
    };
    for (const bool isWatched : {false, true}) {
        const uint8_t fort = isWatched ? small : large;
        march(ours), march(fort);
        if (isWatched) {
            ask(Watch, MSG_REQUEST_TERRITORY_FORT{.fort = fort});
            EXPECT_EQ(last<MSG_RESP_TERRITORY_WATCHEX>(me).video.attackers[0].skillLevel, learned);
        }
        wait(seen);
        const auto told = last<MSG_RESP_TERRITORY_UPDATE_FORT>(me).fort;
        EXPECT_EQ(told.fort == fort && !told.isFought && told.holder == SoupClub, isWatched);
        ask(MSG_REQUEST_TERRITORY_MOVE{.fort = ours});
        EXPECT_EQ(last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me).head.length > 0, isWatched);
        wait(BattleEnds - seen);
    }
}

// Two guilds attack the same fort, and both watch while the first one still fights its guards.
TEST_F(TwoPlayers, watching_a_fight_does_not_hide_the_players_own_next_fight) {
    enum : uint8_t { mine = NorthWest, theirs = East, beside = EastOfCastle, between = NorthEast };
    join(me, SoupClub), join(other, MothAndCandle);
    wait(1);
    for (Account* player : {&me, &other}) {
        askAs(*player, MSG_REQUEST_TERRITORY_ENTER{});
        askAs(*player, SetLineup, alone(strongest(*player)));
    }
    const auto march = [&](Account& who, uint8_t fort) {
        askAs(who, MSG_REQUEST_TERRITORY_MOVE{.fort = fort});
    };
    march(me, mine), march(other, theirs), wait(MarchEnds);
    march(other, beside), wait(MarchEnds), wait(2 * Minute);  // until he holds it
    march(me, between), march(other, between), wait(MarchEnds);

    wait(38);  // two seconds before the result is sent to players who don't watch
    for (Account* player : {&me, &other}) askAs(*player, Watch, MSG_REQUEST_TERRITORY_FORT{.fort = between});
    me.outbox.clear();
    wait(3);
    EXPECT_EQ(heard<MSG_RESP_TERRITORY_UPDATE_FORT>(), 0);
    wait(30);
    const TerritoryFort fort = last<MSG_RESP_TERRITORY_UPDATE_FORT>(me).fort;
    EXPECT_EQ(fort.fort, between);
    EXPECT_TRUE(fort.isFought);
}

TEST_F(TwoPlayers, members_of_a_guild_see_each_others_lineups_on_the_map) {
    join(me, SoupClub), join(other, SoupClub);
    wait(1);
    constexpr uint8_t ours = NorthWest;
    const auto seen = [](Account& who) { return last<MSG_RESP_TERRITORY_UPDATE_LINEUP>(who); };
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    ask(SetLineup, alone(me.get<Heroes>().crew.front()));
    askAs(other, MSG_REQUEST_TERRITORY_ENTER{});
    const auto standing = seen(other);
    EXPECT_EQ(standing.userId, me.userId);
    EXPECT_EQ(standing.lineup.fort, FirstCamp);
    ask(MSG_REQUEST_TERRITORY_MOVE{.fort = ours});
    EXPECT_EQ(seen(other).lineup.target, ours);
    wait(MarchEnds);
    EXPECT_EQ(seen(other).lineup.fort, ours);
    EXPECT_EQ(seen(me).userId, me.userId);
}

TEST_F(TwoPlayers, the_result_of_a_war_is_sent_once_to_each_member) {
    join(me, SoupClub), join(other, SoupClub);
    const int32_t before = club(SoupClub).season.territoryScore;
    EXPECT_GT(before, 0);
    wait(1);
    other.online = false;
    wait(61 * Minute);
    const auto result = last<MSG_RESP_TERRITORY_RESULT>(me);
    EXPECT_EQ(result.userId, me.userId);
    for (const auto& row : Message::entries(result.guilds, result.count))
        if (row.guildId == SoupClub) {
            EXPECT_EQ(club(SoupClub).season.territoryScore, before + int32_t(row.score));
        }
    other.online = true;
    for (const bool isNew : {true, false}) {
        logIn(other);
        step(other);
        EXPECT_EQ(last<MSG_RESP_TERRITORY_RESULT>(other).userId, isNew ? other.userId : 0);
    }
    // The guild's chat stores the result, too.
    askAs(other, Talk, MSG_REQUEST_SOCIAL_CHAT{.channel = MSG_REQUEST_SOCIAL_CHAT::PanelOpened});
    int winners = 0, places = 0;
    for (const Message& m : sentTo(other))
        if (m.id() == numberOf<MSG_RESP_CONSORTIA_CHATINFO>) {
            const std::string line = text(m.as<MSG_RESP_CONSORTIA_CHATINFO>().text);
            winners += line.starts_with("The war for territory is over");
            places += line.starts_with("Your club:") || line == "Your club has won!";
        }
    EXPECT_EQ(winners, 1);
    EXPECT_EQ(places, 1);
}

// A day with wars at 12, 16 and 20 o'clock. Only the first war of all begins earlier.
struct DayOfWars : TwoPlayers {
    static constexpr uint8_t AtFour = 2;  // the number of the second war

    void waitUntil(double hour) {
        wait((today + ms(hour * Hour) - now()) / 1000);
        for (int i = 0; i < 4; ++i) wait(1);  // a step brings the war on by one phase at most
    }
    MSG_RESP_TERRITORY_TIME timeOf(Account& who) {
        askAs(who, AskForTerritory, MSG_REQUEST_TERRITORY{});
        return last<MSG_RESP_TERRITORY_TIME>(who);
    }

    const double today = midnight();
};

TEST_F(DayOfWars, a_guild_fights_at_the_hour_that_it_has_chosen) {
    waitUntil(1);
    join(me, SoupClub), join(other, MothAndCandle);
    waitUntil(1.5);
    EXPECT_EQ(timeOf(me).phase, Fights);
    waitUntil(2.5);
    waitUntil(3);
    club(SoupClub).find(me.userId)->job = JobLeader;
    ask(MSG_REQUEST_TERRITORY_ENROLL{.slot = AtFour});
    EXPECT_EQ(timeOf(me).phase, Closed);
    EXPECT_NEAR(timeOf(me).seconds, 13 * Hour, 10);
    waitUntil(12.5);
    EXPECT_EQ(timeOf(me).phase, Closed);
    EXPECT_EQ(timeOf(other).phase, Fights);
    waitUntil(13.5);
    waitUntil(16.1);
    EXPECT_EQ(timeOf(me).phase, Fights);
    EXPECT_NEAR(timeOf(me).seconds, 0.9 * Hour, 10);
}

// In the first war a player's guild can fight without being enrolled. For a later war, its leader or a vice
// leader has to enrol it before that war begins.
TEST_F(DayOfWars, a_guild_that_is_not_enrolled_takes_no_part_in_the_war) {
    const auto phaseAt = [this](double hour) {
        waitUntil(hour);
        return timeOf(me).phase;
    };
    waitUntil(1);
    join(me, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    EXPECT_EQ(phaseAt(1.5), Fights);
    EXPECT_NE(phaseAt(3), Fights);
    EXPECT_EQ(phaseAt(12.5), Waits);
    phaseAt(13.5), phaseAt(14);
    ask(MSG_REQUEST_TERRITORY_ENROLL{.slot = AtFour});
    EXPECT_EQ(phaseAt(16.5), Fights);
}

TEST_F(Valley, a_lineup_in_a_fort_defends_it) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    constexpr uint8_t ours = West;  // beside the camps of two guilds
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    const auto station = [&](int heroLevel) {
        ask(SetLineup, alone(*std::ranges::find(me.get<Heroes>().crew, heroLevel, level)));
        ask(MSG_REQUEST_TERRITORY_MOVE{.fort = ours});
        wait(MarchEnds);
    };
    // Waits until the fort was attacked, and returns the report.
    const auto defence = [&] {
        MSG_RESP_TERRITORY_SELFARMYSTATUS report{};
        int minute = 0;
        do {
            wait(60);
            report = last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me);
        } while (!report.head.length && ++minute < 50);
        EXPECT_TRUE(report.head.length);
        return report;
    };
    station(200);
    EXPECT_EQ(defence().won, 1);
    station(1);
    EXPECT_EQ(defence().left, AllFell);
}

// A weak hero marches to a fort of his guild that is under attack.
TEST_F(Valley, a_lineup_sent_to_an_attacked_fort_has_to_fight_too) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    ask(SetLineup, alone(*std::ranges::min_element(me.get<Heroes>().crew, {}, level)));
    TerritoryFort attacked{};
    for (int seconds = 0; !attacked.isFought && seconds < 3'000; seconds += 5) {
        wait(5);
        for (const Message& m : sentTo(me))
            if (m.id() == numberOf<MSG_RESP_TERRITORY_UPDATE_FORT>)
                if (const TerritoryFort fort = m.as<MSG_RESP_TERRITORY_UPDATE_FORT>().fort;
                    fort.holder == SoupClub)
                    attacked = fort;
    }
    ASSERT_TRUE(attacked.isFought);
    ask(MSG_REQUEST_TERRITORY_MOVE{.fort = attacked.fort});
    // If the guards win, the hero has to fight the next attacker.
    MSG_RESP_TERRITORY_SELFARMYSTATUS end;
    int seconds = 0;
    do {
        wait(1);
        end = last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me);
    } while (!end.head.length && ++seconds < 3'000);
    EXPECT_GT(seconds, 50);  // the guards have fought first
    EXPECT_EQ(end.left, AllFell);
}

TEST_F(TwoPlayers, lineups_can_pass_through_an_attacked_fort_of_their_guild) {
    enum : uint8_t {
        ours = NorthWest,
        between = NorthEast,
        theirs = East,
        beside = EastOfCastle,
        beyond = North
    };
    join(me, SoupClub), join(other, MothAndCandle);
    wait(1);
    for (Account* player : {&me, &other}) {
        askAs(*player, MSG_REQUEST_TERRITORY_ENTER{});
        askAs(*player, SetLineup, alone(strongest(*player)));
    }
    for (uint8_t fort : {theirs, beside, between, ours}) {
        askAs(other, MSG_REQUEST_TERRITORY_MOVE{.fort = fort});
        wait(MarchEnds);
        if (fort != ours) wait(BattleEnds);
    }
    EXPECT_TRUE(last<MSG_RESP_TERRITORY_UPDATE_FORT>(me).fort.isFought);
    ask(MSG_REQUEST_TERRITORY_MOVE{.fort = ours, .transit = 1});
    wait(MarchEnds);
    EXPECT_TRUE(last<MSG_RESP_TERRITORY_UPDATE_LINEUP>(me).lineup.mark);  // the line-up only passes through
    ask(MSG_REQUEST_TERRITORY_MOVE{.fort = beyond});
    const auto answer = last<MSG_RESP_TERRITORY_MOVE>(me);
    EXPECT_EQ(answer.fort, beyond);
    EXPECT_EQ(answer.result, answer.Marches);
}

// Only one player's account is updated, but the server computes the war for all.
TEST_F(TwoPlayers, all_players_see_the_same_war_for_territory) {
    enum : uint8_t { mine = NorthWest, between = NorthEast, theirs = East, beside = EastOfCastle };
    Account& atHome = *world.find(Climber);
    join(me, SoupClub), join(other, MothAndCandle), join(atHome, MothAndCandle);
    wait(1);
    MSG_RESP_TERRITORY_ENTER maps[2];
    for (Account* player : {&me, &other}) {
        askAs(*player, MSG_REQUEST_TERRITORY_ENTER{});
        maps[player == &other] = last<MSG_RESP_TERRITORY_ENTER>(*player);
        askAs(*player, SetLineup, alone(strongest(*player)));
    }
    EXPECT_EQ(0, std::memcmp(maps[0].guilds, maps[1].guilds, sizeof maps[0].guilds));
    EXPECT_EQ(0, std::memcmp(maps[0].forts, maps[1].forts, sizeof maps[0].forts));

    const auto march = [&](Account& who, uint8_t fort) {
        askAs(who, MSG_REQUEST_TERRITORY_MOVE{.fort = fort});
        wait(MarchEnds);
    };
    march(me, mine), march(other, theirs);
    march(me, between), march(other, beside);
    wait(BattleEnds);
    me.outbox.clear(), other.outbox.clear();
    march(other, between);
    wait(BattleEnds);
    // One player has lost, and both have got the same messages about the fort.
    std::string seen[2];
    int won = 0, lost = 0;
    for (Account* player : {&me, &other})
        for (const Message& m : sentTo(*player)) {
            if (m.id() == numberOf<MSG_RESP_TERRITORY_UPDATE_FORT>)
                seen[player == &other].append(m.bytes(), m.bytes() + m.length());
            if (m.id() == TerritoryFightOver) ++(m.as<MSG_RESP_TERRITORY_SELFARMYSTATUS>().won ? won : lost);
        }
    EXPECT_FALSE(seen[0].empty());
    EXPECT_EQ(seen[0], seen[1]);
    EXPECT_EQ(won, 1);
    EXPECT_EQ(lost, 1);

    wait(61 * Minute);
    for (Account* player : {&me, &other}) EXPECT_GT(last<MSG_RESP_TERRITORY_RESULT>(*player).count, 0);
    atHome.online = true;
    const auto trunks = [this](Account& who) {
        askAs(who, AskForTerritory, MSG_REQUEST_TERRITORY{});
        return int(last<MSG_RESP_TERRITORY_TIME>(who).reward);
    };
    EXPECT_GT(trunks(me), 1);
    EXPECT_GT(trunks(other), 1);
    EXPECT_EQ(trunks(atHome), 1);  // of the same guild, but he has sent no hero
}

}  // namespace
}  // namespace sample
