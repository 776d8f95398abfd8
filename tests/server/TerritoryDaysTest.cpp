// When the wars for territory take place, which guilds fight in them, and how players learn the result.
#include <string>

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Platform/base/Languages.h"
#include "server/TerritoryWar.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(TwoPlayers, the_result_of_a_war_is_sent_once_to_each_member) {
    constexpr double untilWarEnds = 61 * Minute;
    join(me, SoupClub);
    join(other, SoupClub);
    const int32_t before = club(SoupClub).season.territoryScore;
    EXPECT_GT(before, 0);
    wait(1);
    other.online = false;
    me.language = Language::German;
    wait(untilWarEnds);
    const auto result = last<MSG_RESP_TERRITORY_RESULT>(me);
    EXPECT_EQ(result.userId, me.userId);
    for (const auto& row : Message::entries(result.guilds, result.count))
        if (row.guildId == SoupClub) {
            EXPECT_STREQ(row.name, "Abendsuppenverein");
            EXPECT_EQ(club(SoupClub).season.territoryScore, before + int32_t(row.score));
        }
    other.online = true;
    for (const bool isNew : {true, false}) {
        logIn(other);
        step(other);
        const auto his = last<MSG_RESP_TERRITORY_RESULT>(other);
        EXPECT_EQ(his.userId, isNew ? other.userId : 0);
        for (const auto& row : Message::entries(his.guilds, his.count))
            EXPECT_EQ(text(row.name), club(int32_t(row.guildId)).name) << "in his own language";
    }
    // The guild's chat stores the result, too.
    askAs(other, Talk, MSG_REQUEST_SOCIAL_CHAT{.channel = MSG_REQUEST_SOCIAL_CHAT::PanelOpened});
    int winners = 0, places = 0;
    for (const Message& m : sentTo(other)) {
        if (m.id() != numberOf<MSG_RESP_CONSORTIA_CHATINFO>) continue;
        const std::string line = text(m.as<MSG_RESP_CONSORTIA_CHATINFO>().text);
        winners += line.starts_with("The war for territory is over");
        places += line.starts_with("Your club:") || line == "Your club has won!";
    }
    EXPECT_EQ(winners, 1);
    EXPECT_EQ(places, 1);
}

// A day with wars at 12, 16 and 20 o'clock. Only the first war of all begins earlier: as soon as a player is
// in a guild.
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
    Phase phaseAt(double hour) {  // the phase that Tilda's guild is in at this hour
        waitUntil(hour);
        return Phase(timeOf(me).phase);
    }

    const double today = midnight();
};

TEST_F(DayOfWars, a_guild_fights_at_the_hour_that_it_has_chosen) {
    waitUntil(1);
    join(me, SoupClub);
    join(other, MothAndCandle);
    EXPECT_EQ(phaseAt(1.5), Fights);
    waitUntil(2.5);  // the first war is over
    waitUntil(3);
    club(SoupClub).find(me.userId)->job = JobLeader;
    ask(MSG_REQUEST_TERRITORY_ENROLL{.slot = AtFour});
    EXPECT_EQ(timeOf(me).phase, Closed);
    EXPECT_NEAR(timeOf(me).seconds, 13 * Hour, 10);
    EXPECT_EQ(phaseAt(12.5), Closed);
    EXPECT_EQ(timeOf(other).phase, Fights);
    waitUntil(13.5);
    EXPECT_EQ(phaseAt(16.1), Fights);
    EXPECT_NEAR(timeOf(me).seconds, 0.9 * Hour, 10);
}

// In the first war a player's guild can fight without being enrolled. For a later war, its leader or a vice
// leader has to enrol it before that war begins.
TEST_F(DayOfWars, a_guild_that_is_not_enrolled_takes_no_part_in_the_war) {
    waitUntil(1);
    join(me, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    EXPECT_EQ(phaseAt(1.5), Fights);
    EXPECT_NE(phaseAt(3), Fights);
    EXPECT_EQ(phaseAt(12.5), Waits);
    waitUntil(13.5);
    waitUntil(14);
    ask(MSG_REQUEST_TERRITORY_ENROLL{.slot = AtFour});
    EXPECT_EQ(phaseAt(16.5), Fights);
}

}  // namespace
}  // namespace sample
