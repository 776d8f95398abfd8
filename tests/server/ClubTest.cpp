// The guilds on the server: their lists and ranks, their leaders, applications, and the messages that members
// get.
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/Platform/base/Languages.h"
#include "server/TerritoryWar.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

constexpr int64_t Loner = FirstVillager + 60;  // a simulated player without a guild

// When a member's battle power grows, all members get the guild's new battle power.
TEST_F(TwoPlayers, all_members_see_the_same_battle_power_of_their_guild) {
    join(me, PanLidChoir), join(other, PanLidChoir);
    const auto powerSentTo = [&](Account& who) {
        step(who);
        return last<MSG_RESP_CONSORTIAMYSELF>(who).battlePower;
    };
    const auto before = powerSentTo(me);
    EXPECT_EQ(powerSentTo(other), before);
    constexpr int growth = 20;
    me.get<Profile>().extraPower += growth;
    EXPECT_EQ(powerSentTo(other), before + growth);
    EXPECT_EQ(powerSentTo(me), before + growth);
}

// What one member does is also sent to the others, with names.
TEST_F(TwoPlayers, each_member_reads_the_names_of_guilds_in_his_own_language) {
    constexpr int64_t rival = FirstSimulated + 7;  // leads another guild
    join(me, SoupClub), join(other, SoupClub);
    me.language = Language::German;
    step(other);  // a thief comes to the flame
    EXPECT_STREQ(last<MSG_RESP_FLAME_DEFEND_LIST>(me).thieves[0].guild, "Zugluftstopper");
    askAs(other, MSG_REQUEST_CONSORTIA_BATTLE{.target = rival});
    askAs(other, MSG_REQUEST_FINISHBATTLE{});
    EXPECT_STREQ(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(me).opponents[0].name, "Zugluftstopper");
    const auto firstEgg = [this] { return std::string(last<MSG_RESP_PET_EGG_SPEEDHELPINFO>(me).eggs[0].name); };
    ask(AskWhomToWarm);
    const std::string inGerman = firstEgg();
    askAs(other, MSG_REQUEST_PETEGGSPEEDHELP{.member = EverybodysEggs});
    EXPECT_EQ(firstEgg(), inGerman);
    askAs(other, LeaveClub, GuildUserRequest{.userId = Pim});
    EXPECT_STREQ(last<MSG_RESP_CONSORTIAMYSELF>(me).name, "Abendsuppenverein");
}

TEST_F(Valley, a_guild_shows_the_same_ranks_as_the_rankings) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    const auto placeIn = [&](int32_t kind) {
        ask(MSG_REQUEST_RANKCONSORTIA{.kind = kind});
        const auto page = last<MSG_RESP_RANKCONSORTIA>(me);
        const auto own =
            std::ranges::find(page.guilds, int(SoupClub), [](const auto& club) { return int(club.guildId); });
        return int(own - std::begin(page.guilds)) + 1;
    };
    const int richest = placeIn(MSG_REQUEST_RANKCONSORTIA::ByWealth);
    const int strongest = placeIn(MSG_REQUEST_RANKCONSORTIA::ByPower);
    ASSERT_NE(richest, strongest);
    ask(AskForOwnClub);
    const auto own = last<MSG_RESP_CONSORTIAMYSELF>(me);
    EXPECT_EQ(own.rankingPlace, richest);
    EXPECT_EQ(own.rank, strongest);
}

TEST_F(Valley, the_list_of_guilds_has_only_those_that_the_player_can_join) {
    const auto clubsOf = [&](int32_t kind) {
        ask(MSG_REQUEST_RANKCONSORTIA{.kind = kind});
        return last<MSG_RESP_RANKCONSORTIA>(me);
    };
    const auto list = clubsOf(MSG_REQUEST_RANKCONSORTIA::List);
    ASSERT_GT(list.count, 0);
    EXPECT_LT(list.count, clubsOf(MSG_REQUEST_RANKCONSORTIA::ByPower).count);
    for (const auto& club : std::span(list.guilds, list.count)) {
        EXPECT_LT(club.members, club.maxMembers) << club.name;
        EXPECT_LE(uint32_t(club.neededPower), me.get<Profile>().battlePower()) << club.name;
    }
}

TEST_F(Valley, a_player_who_is_too_weak_for_a_guild_is_sent_its_requirement) {
    constexpr int32_t tooMuch = 300'000;
    clubs(world).find(SoupClub)->neededPower = tooMuch;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    EXPECT_FALSE(clubOf(me));
    EXPECT_EQ(last<MSG_RESP_CONSORTIA_INFO>(me).guild.neededPower, tooMuch);
}

TEST_F(Valley, a_guild_whose_leader_stays_away_elects_another) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *clubs(world).find(SoupClub);
    makeLeader(club, Tilda);
    const auto leadsAfter = [&](int daysAway) {
        wait(0);  // the server notes that Tilda is online
        stayAway(daysAway * Day);
        return club.leader()->userId == Tilda;
    };
    EXPECT_TRUE(leadsAfter(6));
    EXPECT_FALSE(club.voteEnds);
    EXPECT_TRUE(leadsAfter(7));
    EXPECT_TRUE(club.voteEnds);  // the leader can still see the vote on his successor
    EXPECT_FALSE(leadsAfter(1));
}

TEST_F(TwoPlayers, a_member_who_returns_gets_the_last_lines_of_the_guild_chat) {
    join(me, SoupClub), join(other, SoupClub);
    using Chat = MSG_REQUEST_SOCIAL_CHAT;
    const auto say = [&](Account& who, uint8_t channel, const std::string& words) {
        Chat line{.channel = channel};
        setText(line.text, words);
        askAs(who, Talk, line);
    };
    // Returns the lines that the server has sent to Pim's game since the last call.
    const auto newLines = [&] {
        std::vector<std::string> words;
        for (const Message& m : sentTo(other))
            if (const auto line = m.as<Chat>(); m.id() == Talk && line.sender)
                words.emplace_back(text(line.text));
        return words;
    };
    const auto signInAgain = [&] {
        signIn(other);
        newLines();
    };
    // Returns the lines that Pim sees when he opens the chat.
    const auto linesInPanel = [&] {
        say(other, Chat::PanelOpened, "");
        return newLines();
    };

    const std::vector<std::string> both{"Good morning, club", "Anybody there?"};
    other.online = false;
    say(me, Chat::OwnGuild, both[0]);
    signInAgain();
    say(me, Chat::OwnGuild, both[1]);
    EXPECT_EQ(newLines(), both);
    EXPECT_TRUE(linesInPanel().empty());

    signInAgain();
    EXPECT_EQ(linesInPanel(), both);
    wait(5);  // simulated members answer
    EXPECT_EQ(newLines().size(), both.size());
    wait(25 * Hour);
    signInAgain();
    EXPECT_TRUE(linesInPanel().empty());
}

TEST_F(TwoPlayers, lines_of_the_guild_chat_wait_for_a_member_who_can_resume_his_connection) {
    join(me, SoupClub), join(other, SoupClub);
    loseConnection(other);
    MSG_REQUEST_SOCIAL_CHAT line{.channel = MSG_REQUEST_SOCIAL_CHAT::OwnGuild};
    setText(line.text, "Anybody there?");
    ask(Talk, line);
    EXPECT_EQ(text(last<MSG_REQUEST_SOCIAL_CHAT>(other, Talk).text), "Anybody there?");
}

TEST_F(TwoPlayers, a_guild_leader_who_returns_during_a_vote_can_vote_for_himself) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    wait(0);  // notes that Tilda is online
    me.online = false;
    engine::Time::step(ms(7 * Day));
    step(other);  // not `wait`, which would note that Tilda is online, too
    const std::vector<Message> told = sentTo(other);
    const auto hears = [&](uint16_t id) { return std::ranges::count(told, id, &Message::id); };
    EXPECT_EQ(hears(numberOf<MSG_ZDOP_DO_SEND_NOTICE_REQ>), 1);
    EXPECT_TRUE(hears(numberOf<MSG_RESP_CONSORTIAMYSELF>));
    const auto hasVoted = [&] {
        askAs(other, AskForVote, MSG_REQUEST_CONSORTIAPAGE{});
        return last<MSG_RESP_CONSORTIAVOTEINFO>(other).voted;
    };
    EXPECT_FALSE(hasVoted());
    askAs(other, VoteForLeader, GuildUserRequest{.userId = Pim});
    EXPECT_TRUE(hasVoted());
    // The leader is back, and may vote for himself.
    askAs(me, VoteForLeader, GuildUserRequest{.userId = Tilda});
    EXPECT_EQ(last<MSG_RESP_CONSORTIAVOTE>(other).candidate, Tilda);
    wait(25 * Hour);
    EXPECT_FALSE(last<MSG_RESP_CONSORTIAMYSELF>(other).voting);
}

TEST_F(TwoPlayers, a_new_guild_leader_is_notified_at_login_and_gets_the_applications) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    club(SoupClub).applicants = {Loner};
    other.online = false;
    ask(GiveClubAway, GuildUserRequest{.userId = Pim});
    const auto namesHimLeader = [](const Message& m) {
        const auto news = m.as<MSG_RESP_CONSORTIACHATBRO>();
        return m.id() == numberOf<MSG_RESP_CONSORTIACHATBRO> && news.kind == news.NewLeader &&
               news.secondId == Pim;
    };
    const auto listsTheApplicant = [](const Message& m) {
        return m.id() == numberOf<MSG_RESP_CONSORTIAAUTHUSER> &&
               m.as<MSG_RESP_CONSORTIAAUTHUSER>().total == 1;
    };
    for (const bool first : {true, false}) {
        SCOPED_TRACE(first);
        sentTo(other);  // earlier messages don't count
        signIn(other);
        const std::vector<Message> told = sentTo(other);
        EXPECT_EQ(std::ranges::any_of(told, namesHimLeader), first);
        EXPECT_TRUE(std::ranges::any_of(told, listsTheApplicant));
    }
}

TEST_F(TwoPlayers, a_member_with_a_new_office_gets_the_applications_at_once) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    club(SoupClub).applicants = {Loner};
    ask(MSG_REQUEST_CONSORTIASETJOB{.userId = Pim, .job = JobVice});
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(other).total, 1);
    ask(GiveClubAway, GuildUserRequest{.userId = Pim});
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(other).total, 1);
}

TEST_F(TwoPlayers, a_guild_leader_who_was_replaced_is_notified_at_login) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Pim);
    club(SoupClub).beginVote(now() + ms(Minute));
    other.online = false;
    wait(Minute + 1);  // the simulated members have voted
    signIn(other);
    ASSERT_NE(club(SoupClub).leader()->userId, Pim);
    EXPECT_EQ(last<MSG_RESP_CONSORTIACHATBRO>(other).secondId, club(SoupClub).leader()->userId);
}

TEST_F(TwoPlayers, a_player_whose_application_a_guild_refuses_is_notified) {
    constexpr int32_t ours = MothAndCandle;
    join(me, ours);
    makeLeader(club(ours), Tilda);
    for (bool online : {true, false}) {
        other.online = true;
        askAs(other, MSG_REQUEST_JOINCONSORTIA{.guildId = ours});
        other.outbox.clear();
        other.online = online;
        askAs(me, MSG_REQUEST_DEALCONSORTIAAUTHUSER{.userId = Pim});
        if (!online) signIn(other);
        EXPECT_NE(text(last<MSG_CHARGESERVER_GMBULLETIN>(other).text).find(club(ours).name),
                  std::string::npos);
    }
    // The message is withdrawn when the guild accepts the player after all.
    askAs(other, MSG_REQUEST_JOINCONSORTIA{.guildId = ours});
    other.outbox.clear();
    askAs(me, MSG_REQUEST_DEALCONSORTIAAUTHUSER{.userId = Pim, .accept = 1});
    const std::vector<Message> heard = sentTo(other);
    const auto over = std::ranges::find(heard, numberOf<MSG_CHARGESERVER_GMBULLETIN>, &Message::id);
    ASSERT_NE(over, heard.end());
    EXPECT_EQ(text(over->as<MSG_CHARGESERVER_GMBULLETIN>().text), "");
}

TEST_F(TwoPlayers, a_simulated_leader_accepts_no_more_members_than_the_guild_can_have) {
    Club& moths = club(MothAndCandle);
    const auto limit = size_t(moths.limit());
    for (int64_t villager = FirstVillager; moths.members.size() + 1 < limit; ++villager)
        if (!moths.find(villager)) moths.members.push_back({.userId = villager});
    for (Account* player : {&me, &other}) askAs(*player, MSG_REQUEST_JOINCONSORTIA{.guildId = MothAndCandle});
    ASSERT_EQ(moths.applicants.size(), 2u);
    other.outbox.clear();
    wait(2 * Minute);
    EXPECT_EQ(clubOf(me), &moths);
    EXPECT_EQ(moths.members.size(), limit);
    EXPECT_TRUE(moths.applicants.empty());
    EXPECT_NE(text(last<MSG_CHARGESERVER_GMBULLETIN>(other).text).find(moths.name), std::string::npos);
}

// Members are told of applications, votes and the enrolment for a war.
TEST_F(TwoPlayers, applications_votes_and_enrolments_are_sent_to_members_at_once) {
    constexpr int32_t ours = MothAndCandle;  // it has free places, and its leader has to accept new members
    join(me, ours);
    makeLeader(club(ours), Tilda);
    askAs(other, MSG_REQUEST_JOINCONSORTIA{.guildId = ours});
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).applicants[0].userId, Pim);
    askAs(me, InviteToClub, GuildUserRequest{.invited = Loner});  // who accepts at once
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).total, 2);

    join(other, ours);
    askAs(other, VoteForLeader, GuildUserRequest{.userId = Pim});
    EXPECT_EQ(last<MSG_RESP_CONSORTIAVOTE>(me).candidate, Pim);

    wait(1), wait(61 * Minute), wait(6 * Minute);  // a war, and the pause after it
    other.outbox.clear();
    // Chooses an hour that hasn't begun, whatever time it is when the test runs.
    const bool isNoon = engine::Time::calendar() / Hour % 24 == 12;
    askAs(me, MSG_REQUEST_TERRITORY_ENROLL{.slot = uint8_t(isNoon ? 2 : 1)});
    EXPECT_EQ(last<MSG_RESP_TERRITORY_ENROLL>(other).head.id, TerritoryEnrolled);
    // Members aren't offered to enrol the guild a second time.
    askAs(other, AskForTerritory, MSG_REQUEST_TERRITORY{});
    EXPECT_EQ(last<MSG_RESP_TERRITORY_TIME>(other).phase, Closed);
}

TEST_F(TwoPlayers, ordinary_members_cannot_spend_guild_money_on_recruiting_but_deputies_can) {
    join(me, SoupClub);
    MSG_REQUEST_SOCIAL_CHAT call{};
    call.channel = call.GuildSeeksMembers;
    constexpr int32_t wealth = 10'000;
    club(SoupClub).wealth = wealth;
    ask(Talk, call);
    EXPECT_EQ(club(SoupClub).wealth, wealth);
    club(SoupClub).find(me.userId)->job = JobVice;
    ask(Talk, call);
    EXPECT_EQ(club(SoupClub).wealth, wealth - tables().guildCosts().InviteMoney);
}

TEST_F(Valley, a_guild_without_members_is_deleted_with_all_its_data) {
    const auto remembered = [this] {
        size_t sum = 0;
        for (const auto& [name, bytes] : world.sharedData().memory()) sum += bytes.size();
        return sum;
    };
    const auto foundAndLeave = [this] {
        purse[Coins] = purse[Sparks] = 1'000'000;
        MSG_REQUEST_CREATECONSORTIA club{};
        setText(club.name, "Three Left Boots");
        club.banner = uint8_t(tables().guildBanners().front().ID);
        ask(club);
        ASSERT_TRUE(clubOf(me));
        // After these requests, the features have stored something about the guild.
        for (uint16_t look : {AskForClubBoss, AskForFlame, AskForTerritory, AskForClubChests}) ask(look);
        MSG_REQUEST_SOCIAL_CHAT line{};
        line.channel = line.OwnGuild;
        ask(Talk, line);
        wait(1);
        ask(LeaveClub, GuildUserRequest{.userId = me.userId});
        ASSERT_FALSE(clubOf(me));
    };
    foundAndLeave();
    const size_t before = remembered();
    for (int i = 0; i < 5; ++i) foundAndLeave();
    EXPECT_EQ(remembered(), before);
}

}  // namespace
}  // namespace sample
