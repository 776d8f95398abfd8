// Line-ups and battles on the map of the war for territory.
#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <string>
#include <vector>

#include "server/TerritoryWar.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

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

constexpr auto level = [](const Hero& hero) { return levelOf(hero); };
const Hero& strongest(Account& player) {
    return *std::ranges::max_element(player.get<Heroes>().crew, {}, level);
}
const Hero& weakest(Account& player) {
    return *std::ranges::min_element(player.get<Heroes>().crew, {}, level);
}
const Hero& heroOfLevel(Account& player, int wanted) {
    const std::vector<Hero>& crew = player.get<Heroes>().crew;
    const auto found = std::ranges::find(crew, wanted, level);
    if (found == crew.end()) throw std::runtime_error("the player has no hero of this level");
    return *found;
}

// What players can do on the map. Each player has one line-up with a single hero.
template <class Players>
struct OnMap : Players {
    void lineUp(Account& who, const Hero& hero) {
        constexpr uint8_t middle = 5;
        MSG_REQUEST_TERRITORY_SET_LINEUP lineup{.count = 1};
        lineup.heroes[0].hero = hero.id;
        lineup.heroes[0].cell = middle;
        this->askAs(who, SetLineup, lineup);
    }
    // Sends the line-up to a fort beside the one where it is.
    void sendOff(Account& who, uint8_t fort) { this->askAs(who, MSG_REQUEST_TERRITORY_MOVE{.fort = fort}); }
    void march(Account& who, uint8_t fort) {  // sends the line-up, and waits until it arrives
        sendOff(who, fort);
        this->wait(MarchEnds);
    }
};

// Tilda, whose guild holds the forts beside its camp.
struct TerritoryFight : OnMap<Valley> {
    TerritoryFight() {
        ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
        wait(1);
        ask(MSG_REQUEST_TERRITORY_ENTER{});
    }
};

// Two players, whose guilds begin in opposite corners unless a test lets both join the same one.
struct TerritoryRivals : OnMap<TwoPlayers> {
    // Lets the player open the map with his strongest hero.
    void enter(Account& who) {
        askAs(who, MSG_REQUEST_TERRITORY_ENTER{});
        lineUp(who, strongest(who));
    }
};

// A single strong hero can take a fort near the camp, but not the castle in the middle.
TEST_F(TerritoryFight, the_farther_a_fort_the_stronger_its_guards) {
    enum : uint8_t { lost = 0, won = 1 };
    const Hero& hero = heroOfLevel(me, 100);
    lineUp(me, hero);
    const auto attack = [&](uint8_t fort) {
        march(me, fort);
        wait(BattleEnds);
        return last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me).won;
    };
    attack(NorthWest);  // a fort of Tilda's guild, where nobody fights
    EXPECT_EQ(attack(North), won);
    EXPECT_EQ(attack(Castle), lost);

    // The hero stays dead until the next round, even if the player leaves the map and comes back.
    const auto fallen = [&] {
        ask(MSG_REQUEST_TERRITORY_ENTER{});
        const auto m = last<MSG_RESP_TERRITORY_LINEUP>(me);
        return m.deadCount ? m.dead[0] : 0;
    };
    EXPECT_EQ(fallen(), hero.id);
    lineUp(me, hero);
    EXPECT_NE(last<MSG_RESP_TERRITORY_SET_LINEUP>(me).result, MSG_RESP_TERRITORY_SET_LINEUP::Saved);
    wait(TerritoryRules::RoundSeconds);
    EXPECT_EQ(fallen(), 0);
}

// The result of a fight is sent with a delay, in which others can come and watch. A player who has watched it
// to the end gets it at once, and can march on.
TEST_F(TerritoryFight, a_player_who_has_watched_a_fight_gets_its_result_first) {
    const Hero& hero = strongest(me);
    me.get<Heroes>().find(hero.id)->skillExp = 100'000;
    const int learned = specOf(me, hero).skillLevel;
    EXPECT_GT(learned, 1);
    lineUp(me, hero);
    enum : uint8_t { ours = NorthWest, large = North, small = NorthEast };
    constexpr double seen = 36;  // until the battle was watched to its end
    for (const bool isWatched : {false, true}) {
        SCOPED_TRACE(isWatched);
        const uint8_t fort = isWatched ? small : large;
        march(me, ours);
        march(me, fort);
        if (isWatched) {
            ask(Watch, MSG_REQUEST_TERRITORY_FORT{.fort = fort});
            EXPECT_EQ(last<MSG_RESP_TERRITORY_WATCHEX>(me).video.attackers[0].skillLevel, learned);
        }
        wait(seen);
        const TerritoryFort sent = last<MSG_RESP_TERRITORY_UPDATE_FORT>(me).fort;
        EXPECT_EQ(sent.fort == fort && !sent.isFought && sent.holder == SoupClub, isWatched);
        sendOff(me, ours);
        EXPECT_EQ(last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me).head.length > 0, isWatched);
        wait(BattleEnds - seen);
    }
}

TEST_F(TerritoryFight, a_lineup_in_a_fort_defends_it) {
    constexpr uint8_t ours = West;  // beside the camps of two guilds
    // Waits until the fort was attacked, and returns the report.
    const auto defence = [&] {
        constexpr int mostMinutes = 50;
        MSG_RESP_TERRITORY_SELFARMYSTATUS report{};
        int minutes = 0;
        do {
            wait(Minute);
            report = last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me);
        } while (!report.head.length && ++minutes < mostMinutes);
        EXPECT_TRUE(report.head.length);
        return report;
    };
    lineUp(me, heroOfLevel(me, 200));
    march(me, ours);
    EXPECT_EQ(defence().won, 1);
    lineUp(me, heroOfLevel(me, 1));
    march(me, ours);
    EXPECT_EQ(defence().left, MSG_RESP_TERRITORY_SELFARMYSTATUS::AllFell);
}

// A weak hero marches to a fort of his guild that is under attack.
TEST_F(TerritoryFight, a_lineup_sent_to_an_attacked_fort_has_to_fight_too) {
    constexpr int mostSeconds = 3'000, aLook = 5;
    lineUp(me, weakest(me));
    TerritoryFort attacked{};
    for (int seconds = 0; !attacked.isFought && seconds < mostSeconds; seconds += aLook) {
        wait(aLook);
        for (const Message& m : sentTo(me)) {
            if (m.id() != numberOf<MSG_RESP_TERRITORY_UPDATE_FORT>) continue;
            const TerritoryFort fort = m.as<MSG_RESP_TERRITORY_UPDATE_FORT>().fort;
            if (fort.holder == SoupClub) attacked = fort;
        }
    }
    ASSERT_TRUE(attacked.isFought);
    sendOff(me, attacked.fort);
    // If the guards win, the hero has to fight the next attacker.
    MSG_RESP_TERRITORY_SELFARMYSTATUS end;
    int seconds = 0;
    do {
        wait(1);
        end = last<MSG_RESP_TERRITORY_SELFARMYSTATUS>(me);
    } while (!end.head.length && ++seconds < mostSeconds);
    EXPECT_GT(seconds, 50);  // the guards have fought first
    EXPECT_EQ(end.left, end.AllFell);
}

// Two guilds attack the same fort, and both watch while the first one still fights its guards.
TEST_F(TerritoryRivals, watching_a_fight_does_not_hide_the_players_own_next_fight) {
    enum : uint8_t { mine = NorthWest, theirs = East, beside = EastOfCastle, between = NorthEast };
    join(me, SoupClub);
    join(other, MothAndCandle);
    wait(1);
    enter(me);
    enter(other);
    sendOff(me, mine);
    march(other, theirs);
    march(other, beside);
    wait(2 * Minute);  // until he holds it
    sendOff(me, between);
    march(other, between);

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

TEST_F(TerritoryRivals, members_of_a_guild_see_each_others_lineups_on_the_map) {
    constexpr uint8_t ours = NorthWest;
    join(me, SoupClub);
    join(other, SoupClub);
    wait(1);
    const auto seen = [](Account& who) { return last<MSG_RESP_TERRITORY_UPDATE_LINEUP>(who); };
    enter(me);
    askAs(other, MSG_REQUEST_TERRITORY_ENTER{});
    const auto standing = seen(other);
    EXPECT_EQ(standing.userId, me.userId);
    EXPECT_EQ(standing.lineup.fort, FirstCamp);
    sendOff(me, ours);
    EXPECT_EQ(seen(other).lineup.target, ours);
    wait(MarchEnds);
    EXPECT_EQ(seen(other).lineup.fort, ours);
    EXPECT_EQ(seen(me).userId, me.userId);
}

TEST_F(TerritoryRivals, lineups_can_pass_through_an_attacked_fort_of_their_guild) {
    enum : uint8_t {
        ours = NorthWest,
        between = NorthEast,
        theirs = East,
        beside = EastOfCastle,
        beyond = North
    };
    join(me, SoupClub);
    join(other, MothAndCandle);
    wait(1);
    enter(me);
    enter(other);
    for (uint8_t fort : {theirs, beside, between}) {
        march(other, fort);
        wait(BattleEnds);
    }
    march(other, ours);
    EXPECT_TRUE(last<MSG_RESP_TERRITORY_UPDATE_FORT>(me).fort.isFought);
    ask(MSG_REQUEST_TERRITORY_MOVE{.fort = ours, .transit = 1});
    wait(MarchEnds);
    EXPECT_TRUE(last<MSG_RESP_TERRITORY_UPDATE_LINEUP>(me).lineup.transit);
    sendOff(me, beyond);
    const auto answer = last<MSG_RESP_TERRITORY_MOVE>(me);
    EXPECT_EQ(answer.fort, beyond);
    EXPECT_EQ(answer.result, answer.Marches);
}

// Only one player's account is updated, but the server computes the war for all.
TEST_F(TerritoryRivals, all_players_see_the_same_war_for_territory) {
    enum : uint8_t { mine = NorthWest, between = NorthEast, theirs = East, beside = EastOfCastle };
    constexpr double untilWarEnds = 61 * Minute;
    Account& atHome = *world.find(Climber);
    join(me, SoupClub);
    join(other, MothAndCandle);
    join(atHome, MothAndCandle);
    wait(1);
    const auto mapOf = [this](Account& who) {
        enter(who);
        return last<MSG_RESP_TERRITORY_ENTER>(who);
    };
    const auto myMap = mapOf(me), hisMap = mapOf(other);
    EXPECT_EQ(0, std::memcmp(myMap.guilds, hisMap.guilds, sizeof myMap.guilds));
    EXPECT_EQ(0, std::memcmp(myMap.forts, hisMap.forts, sizeof myMap.forts));

    march(me, mine);
    march(other, theirs);
    march(me, between);
    march(other, beside);
    wait(BattleEnds);
    me.outbox.clear();
    other.outbox.clear();
    march(other, between);
    wait(BattleEnds);
    // One player has lost, and both have got the same messages about the fort.
    struct Seen {
        std::string forts;  // the bytes of all messages about forts
        int won = 0, lost = 0;
    };
    const auto seenBy = [](Account& who) {
        Seen seen;
        for (const Message& m : sentTo(who)) {
            if (m.id() == numberOf<MSG_RESP_TERRITORY_UPDATE_FORT>)
                seen.forts.append(m.bytes(), m.bytes() + m.length());
            if (m.id() == TerritoryFightOver)
                ++(m.as<MSG_RESP_TERRITORY_SELFARMYSTATUS>().won ? seen.won : seen.lost);
        }
        return seen;
    };
    const Seen mySide = seenBy(me), hisSide = seenBy(other);
    EXPECT_FALSE(mySide.forts.empty());
    EXPECT_EQ(mySide.forts, hisSide.forts);
    EXPECT_EQ(mySide.won + hisSide.won, 1);
    EXPECT_EQ(mySide.lost + hisSide.lost, 1);

    wait(untilWarEnds);
    for (Account* player : {&me, &other}) EXPECT_GT(last<MSG_RESP_TERRITORY_RESULT>(*player).count, 0);
    atHome.online = true;
    const auto prizes = [this](Account& who) {
        askAs(who, AskForTerritory, MSG_REQUEST_TERRITORY{});
        return int(last<MSG_RESP_TERRITORY_TIME>(who).reward);
    };
    EXPECT_GT(prizes(me), 1);
    EXPECT_GT(prizes(other), 1);
    EXPECT_EQ(prizes(atHome), 1);  // of the same guild, but he has sent no hero
}

}  // namespace
}  // namespace sample
