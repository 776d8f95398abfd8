// A guild: its leader, its defences, its rankings, and the messages that its members get.
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "server/GuildBoss.h"
#include "server/TerritoryWar.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

constexpr int64_t Loner = FirstVillager + 60;  // a simulated player without a guild

TEST_F(Valley, a_guild_goes_on_fighting_while_a_member_is_away) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    const auto boss = [&] {
        ask(AskForClubBoss);
        return last<MSG_RESP_CONSORTIABOSSINFOEX>(me).onlyHP;
    };
    const auto chests = [&] {
        ask(AskForClubChests, DomainLongRequest{});
        return int(last<MSG_RESP_DOMAIN_GUILDCHEST>(me).count);
    };
    const int32_t before = boss();
    ASSERT_GT(before, 0);
    ASSERT_EQ(chests(), 0);
    Club& club = *clubOf(me);
    constexpr size_t withHim = 5;
    club.members.erase(club.members.begin() + 1, club.members.end() - (withHim - 1));
    stayAway(25 * Minute);
    wait(0);
    EXPECT_LT(boss(), before * 3 / 4);
    EXPECT_EQ(bossOf(world, club).damage.size(), withHim - 1) << "all of them have helped";
    EXPECT_GT(chests(), 0);

    // The number of chests a day is limited.
    earnPledges(me, 10'000);
    ask(AskForClubChests, DomainLongRequest{});
    const auto ring = last<MSG_RESP_DOMAIN_GUILDCHEST>(me);
    EXPECT_EQ(ring.chestsToday, tables().welfareChestsMax());
    EXPECT_GT(ring.coolDown, 0u);
}

// All members fill the same ring of points. When it is full, each of them gets a chest.
TEST_F(TwoPlayers, the_members_of_a_guild_earn_its_chests_together) {
    join(me, PanLidChoir), join(other, PanLidChoir);
    for (Account* player : {&me, &other}) askAs(*player, AskForClubChests, DomainLongRequest{});
    const int before = last<MSG_RESP_DOMAIN_GUILDCHEST>(me).progress;
    EXPECT_EQ(last<MSG_RESP_DOMAIN_GUILDCHEST>(other).progress, before);

    ask(SignAtClub);
    const auto seen = last<MSG_RESP_DOMAIN_GUILDCHEST>(other);
    EXPECT_GT(seen.progress, before);
    EXPECT_EQ(last<MSG_RESP_DOMAIN_GUILDCHEST>(me).progress, seen.progress);
    askAs(other, AskForClubGifts, DomainRequest{});
    EXPECT_EQ(text(last<MSG_RESP_DOMAIN_REDPACKET>(other).packets[0].sender), me.get<Profile>().name);

    earnPledges(other, 100);
    const auto mine = last<MSG_RESP_DOMAIN_GUILDCHEST>(me), theirs = last<MSG_RESP_DOMAIN_GUILDCHEST>(other);
    EXPECT_EQ(mine.count, 1);
    EXPECT_EQ(theirs.count, 1);
    EXPECT_EQ(mine.chests[0].id, theirs.chests[0].id);
    ask(MSG_REQUEST_DOMAIN_CHEST_RANK{});
    const auto ranks = last<MSG_RESP_DOMAIN_CHEST_RANK>(me);
    EXPECT_EQ(text(ranks.entries[0].name), other.get<Profile>().name);
    EXPECT_EQ(ranks.ownRank, 2);
    // Two members may have the same name.
    other.get<Profile>().name = me.get<Profile>().name;
    earnPledges(me, 200);
    ask(MSG_REQUEST_DOMAIN_CHEST_RANK{});
    EXPECT_EQ(last<MSG_RESP_DOMAIN_CHEST_RANK>(me).ownRank, 1);
}

// When a member's battle power grows, all members get the guild's new battle power.
TEST_F(TwoPlayers, all_members_see_the_same_battle_power_of_their_guild) {
    join(me, PanLidChoir), join(other, PanLidChoir);
    const auto told = [&](Account& who) {
        step(who);
        return last<MSG_RESP_CONSORTIAMYSELF>(who).battlePower;
    };
    const auto before = told(me);
    EXPECT_EQ(told(other), before);
    me.get<Profile>().more += 20;
    EXPECT_EQ(told(other), before + 20);
    EXPECT_EQ(told(me), before + 20);
}

TEST_F(TwoPlayers, a_members_pay_grows_with_his_work_for_the_guild) {
    join(me, PanLidChoir), join(other, PanLidChoir);
    const auto pay = [&](Account& who) {
        askAs(who, AskForSalary, DomainRequest{});
        return int(last<MSG_RESP_GUILD_SALARY_INFO>(who).amount);
    };
    const int plain = pay(me);
    earnPledges(me, 100);  // also earns the guild a chest, which raises the pay of all members
    EXPECT_GT(pay(other), plain);
    const int more = pay(me);
    EXPECT_GT(more, pay(other));
    const int64_t thanks = purse[Thanks];
    ask(TakeSalary, DomainRequest{});
    EXPECT_EQ(purse[Thanks] - thanks, more);
    EXPECT_EQ(pay(me), 0);
}

TEST_F(Valley, the_reward_for_the_highest_defence_held_is_offered_once_a_day) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *world.sharedData().get<Clubs>().find(SoupClub);
    makeLeader(club, Tilda);
    hillOf(world, club).nights.level = 3;
    hillOf(world, club).guildHeroes.clear();  // without heroes every defence is lost
    const auto offered = [&] {
        ask(HoldNight, DomainLongRequest{.value = 3});
        return int(last<MSG_RESP_CONSORTIACHATBRO>(me).defendReward);
    };
    EXPECT_EQ(offered(), 2);
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = 2, .kind = DefendDaily});
    EXPECT_EQ(offered(), 0);
    wait(Day);
    EXPECT_EQ(offered(), 2);
}

TEST_F(Valley, the_ranking_of_guild_defences_shows_the_time_of_the_best_one) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *world.sharedData().get<Clubs>().find(SoupClub);
    makeLeader(club, Tilda);
    hillOf(world, club).nights = {};
    MSG_RESP_RANKINFO page;
    const auto own = [&] {
        ask(MSG_REQUEST_RANKINFO{.type = RankGuildDefence});
        page = last<MSG_RESP_RANKINFO>(me);
        const auto entries = Message::entries(page.entries, page.count);
        const auto found =
            std::ranges::find(entries, int64_t(Tilda), [](const auto& e) { return int64_t(e.user); });
        return found == entries.end() ? nullptr : &*found;
    };
    beginFirstNight(club);
    EXPECT_FALSE(own());  // the defence hasn't ended yet
    ask(AskForOwnClub);
    ASSERT_TRUE(own());
    // The last attackers enter after 42 seconds, and the defence ends after 180 at the latest.
    EXPECT_GT(own()->first, 50'000);
    EXPECT_LE(own()->first, 180'000);
    EXPECT_NE(own()->first, 61'000);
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
    Club& club = *world.sharedData().get<Clubs>().find(SoupClub);
    club.neededPower = 300'000;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    EXPECT_FALSE(clubOf(me));
    EXPECT_EQ(last<MSG_RESP_CONSORTIA_INFO>(me).guild.neededPower, 300'000);
}

TEST_F(Valley, a_new_member_can_earn_a_hero_on_his_first_evening) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto asks = [&](const auto& request) { answerRequest(newcomer, Message(request)); };
    constexpr uint16_t bodkin = 6201, onTheFirstShelf = 11;
    asks(MSG_REQUEST_JOINCONSORTIA{.guildId = PanLidChoir});
    ASSERT_TRUE(clubOf(newcomer));
    const auto asksFor = [&](uint16_t id, auto request) {
        static_cast<MsgHead&>(request.head) = {sizeof request, id};
        asks(request);
    };
    asksFor(SignAtClub, MSG_REQUEST_VALUE{});
    for (int thief = 0; thief < 3; ++thief) earn(newcomer, GuildWealth, ThiefStopped);
    asks(MSG_REQUEST_GUILD_SHOP_BUY{.good = onTheFirstShelf, .count = 1});
    EXPECT_EQ(countOf(newcomer, bodkin), 1);

    asksFor(AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
    EXPECT_GT(last<MSG_RESP_FLAME_INFO>(newcomer).opensIn, 0u);
}

TEST_F(Valley, a_buff_from_the_guild_works_in_the_next_raid) {
    constexpr uint16_t sacks = 5;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    purse[GuildWealth] = 10'000;
    purse[Coins] = 0;
    ask(LendBuff, DomainChoice{.target = sacks});  // the guild hasn't unlocked this buff yet
    EXPECT_TRUE(boughtBuffs(me).empty());
    hillOf(world, *clubOf(me)).buffs = {sacks};
    ask(LendBuff, DomainChoice{.target = sacks});
    const int32_t won = raid(FirstSimulated + 3);
    EXPECT_GT(won, 0);
    EXPECT_NEAR(won, me.get<Raid>().missing[Coins] * 1.15, 1);
    const auto help = last<MSG_RESP_DOMAIN_BATTLE_BUFFER>(me);
    EXPECT_EQ(help.count, 1);
    EXPECT_EQ(help.buffs[0], sacks);
}

TEST_F(Valley, a_member_can_donate_to_guild_heroes_again_after_a_pause) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    ask(AskForHill, DomainRequest{});
    const auto offered = last<MSG_RESP_GUILD_DONATE_LIST>(me);
    constexpr uint16_t missLedger = 1;
    const auto give = [&](uint16_t gift) {
        ask(MSG_REQUEST_GUILD_DONATE{.hero = missLedger, .value = gift, .kind = DonateExp});
        return last<MSG_RESP_GUILD_DONATE_NUM>(me);
    };
    for (const auto& [gift, row] : hillTables().donations()) {
        if (std::ranges::count(offered.choices, gift)) continue;
        EXPECT_EQ(give(uint16_t(gift)).seconds, 0) << gift;
    }
    const auto given = give(offered.choices[0]);
    ASSERT_GT(given.seconds, 0);
    wait(given.seconds);
    EXPECT_EQ(last<MSG_RESP_GUILD_DONATE_NUM>(me).left, given.left + 1);
}

TEST_F(Valley, a_guild_whose_leader_stays_away_elects_another) {
    Clubs& clubs = world.sharedData().get<Clubs>();
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *clubs.find(SoupClub);
    makeLeader(club, Tilda);
    const auto isBackAfter = [&](int days) {
        wait(0);
        stayAway(days * Day);
        return club.leader()->userId == Tilda;
    };
    EXPECT_TRUE(isBackAfter(6));
    EXPECT_FALSE(club.voteEnds);
    EXPECT_TRUE(isBackAfter(7));
    EXPECT_TRUE(club.voteEnds);  // the leader can still see the vote on his successor
    EXPECT_FALSE(isBackAfter(1));
}

TEST_F(TwoPlayers, simulated_members_who_are_away_donate_nothing) {
    join(me, SoupClub);
    auto& members = club(SoupClub).members;
    members[0].daysAway = 4, members[1].daysAway = 0;
    wait(0);
    const int32_t before[] = {members[0].contribution, members[1].contribution};
    wait(Day);
    EXPECT_EQ(members[0].contribution, before[0]);
    EXPECT_GT(members[1].contribution, before[1]);
}

TEST_F(TwoPlayers, the_record_of_a_flame_theft_shows_when_the_hero_returned) {
    join(me, SoupClub);
    const double begun = now();
    constexpr double away = 3 * Hour;
    ask(MSG_REQUEST_FLAME_GRAB{.hero = uint32_t(me.get<Heroes>().crew.front().id),
                               .guildId = DraughtExcluders});
    ASSERT_EQ(last<MSG_RESP_FLAME_GRAB>(me).result, 0);
    wait(away);
    ask(AskForFlameHelpers, MSG_REQUEST_FLAME_PAGE{});
    const auto& record = last<MSG_RESP_FLAME_RECORD>(me).records[0];
    EXPECT_EQ(record.points, 1);
    EXPECT_LT(record.time, begun / 1'000 + away / 2);
}

TEST_F(TwoPlayers, one_member_stops_a_flame_thief_and_all_get_the_flames_reward) {
    join(me, SoupClub), join(other, SoupClub);
    wait(1), wait(1);  // two heroes steal from the flame
    ask(AskForThieves, MSG_REQUEST_FLAME_PAGE{});
    const auto thieves = last<MSG_RESP_FLAME_DEFEND_LIST>(me);
    ASSERT_GT(thieves.total, 0);
    constexpr double nearlyHome = 10;
    wait(thieves.thieves[0].left - nearlyHome);
    const auto stops = [&](Account& who) {
        Hero& strongest = who.get<Heroes>().crew.front();
        strongest.kind = FennRushlight + 7, strongest.exp = 100'000'000;
        MSG_REQUEST_FLAME_DEFEND m{};
        m.hero = strongest.id;
        m.number = thieves.thieves[0].number;
        askAs(who, m);
        return int(last<MSG_RESP_FLAME_DEFEND>(who).result);
    };
    constexpr int fights = 0, isTaken = 4;
    EXPECT_EQ(stops(me), fights);
    EXPECT_EQ(stops(other), isTaken);
    ask(MSG_REQUEST_FLAME_DEFEND_RESULT{});  // lost
    EXPECT_EQ(stops(other), fights);
    // A thief can't get home during a fight.
    wait(2 * nearlyHome);
    // The other member sees at once how the flame has grown, and who has stopped the thief.
    const int before = (ask(AskForFlame, MSG_REQUEST_FLAME_PLAIN{}), last<MSG_RESP_FLAME_INFO>(me).value);
    askAs(other, MSG_REQUEST_FLAME_DEFEND_RESULT{.won = 1});
    EXPECT_EQ(last<MSG_RESP_FLAME_INFO>(me).value, before + 1);
    ask(AskForFlameHelpers, MSG_REQUEST_FLAME_PAGE{});
    EXPECT_STREQ(last<MSG_RESP_FLAME_RECORD>(me).records[0].player, other.get<Profile>().name.c_str());

    constexpr double period = 20 * Hour;
    wait(period);
    for (Account* player : {&me, &other}) {
        SCOPED_TRACE(player->userId);
        using News = MSG_RESP_CONSORTIACHATBRO;
        EXPECT_TRUE(std::ranges::any_of(sentTo(*player), [](const Message& m) {
            return m.id() == numberOf<News> && m.as<News>().kind == News::FlameLit;
        }));
        askAs(*player, AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
        EXPECT_TRUE(last<MSG_RESP_FLAME_INFO>(*player).rewardWaits);
    }
}

TEST_F(TwoPlayers, after_a_won_guild_defence_a_gift_waits_for_each_member) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    beginFirstNight(club(SoupClub));
    const auto news = [&] { return last<MSG_RESP_CONSORTIACHATBRO>(other); };
    const auto nightsSeen = [&] {
        askAs(other, AskForOwnClub, MSG_REQUEST_VALUE{});
        return int(last<MSG_RESP_CONSORTIAMYSELF>(other).defendLevel) - 1;
    };
    const auto begun = news();
    EXPECT_EQ(begun.kind, begun.DefendValues);
    EXPECT_EQ(begun.defendLevel, 1);
    EXPECT_STREQ(begun.name, me.get<Profile>().name.c_str());
    EXPECT_FALSE(videoOfNight(world, uint32_t(begun.defendRecordVideo)).empty());  // the members may watch it
    EXPECT_EQ(nightsSeen(), 0);
    const MSG_REQUEST_GUILD_DEFEND_GET_REWARD gift{.level = 1, .kind = DefendDaily};
    askAs(other, gift);
    EXPECT_TRUE(last<MSG_RESP_GUILD_DEFEND_GET_REWARD>(other).result);

    ask(AskForOwnClub);  // her game sends this when the defence is over
    EXPECT_EQ(news().kind, MSG_RESP_CONSORTIACHATBRO::GiftWaits);
    EXPECT_EQ(nightsSeen(), 1);
    const int32_t pledges = other.get<Purse>()[GuildWealth];
    askAs(other, gift);
    EXPECT_FALSE(last<MSG_RESP_GUILD_DEFEND_GET_REWARD>(other).result);
    EXPECT_GT(other.get<Purse>()[GuildWealth], pledges);
}

TEST_F(TwoPlayers, a_guild_hero_without_a_post_gets_one_when_a_defence_begins) {
    join(me, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    Hill& hill = hillOf(world, club(SoupClub));
    ASSERT_FALSE(hill.guildHeroes.front().site);
    ask(HoldNight, DomainLongRequest{.value = hill.nights.level});
    EXPECT_EQ(last<MSG_RESP_GUILD_DEFEND_HERO>(me).count, 1);
    EXPECT_EQ(hill.find(hill.guildHeroes.front().site)->hero, hill.guildHeroes.front().id);
}

TEST_F(TwoPlayers, a_member_who_returns_gets_the_last_lines_of_the_guild_chat) {
    join(me, SoupClub), join(other, SoupClub);
    const auto heard = [&] {
        std::vector<std::string> words;
        for (const Message& m : sentTo(other))
            if (const auto line = m.as<MSG_REQUEST_SOCIAL_CHAT>(); m.id() == Talk && line.sender)
                words.emplace_back(text(line.text));
        return words;
    };
    const auto say = [&](Account& who, uint8_t channel, const char* words) {
        MSG_REQUEST_SOCIAL_CHAT line{.channel = channel};
        setText(line.text, words);
        askAs(who, Talk, line);
    };
    using Chat = MSG_REQUEST_SOCIAL_CHAT;
    const std::vector<std::string> both{"Good morning, club", "Anybody there?"};
    other.online = false;
    say(me, Chat::OwnGuild, both[0].c_str());
    signIn(other);
    heard();
    say(me, Chat::OwnGuild, both[1].c_str());
    EXPECT_EQ(heard(), both);
    say(other, Chat::PanelOpened, "");
    EXPECT_TRUE(heard().empty());

    signIn(other);
    heard();
    say(other, Chat::PanelOpened, "");
    EXPECT_EQ(heard(), both);
    wait(5);  // simulated members answer
    EXPECT_EQ(heard().size(), both.size());
    wait(25 * Hour);
    signIn(other);
    heard();
    say(other, Chat::PanelOpened, "");
    EXPECT_TRUE(heard().empty());
}

TEST_F(TwoPlayers, a_guild_leader_who_returns_during_a_vote_can_vote_for_himself) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    wait(0);
    me.online = false;
    engine::Time::step(ms(7 * Day));
    step(other);
    const std::vector<Message> told = sentTo(other);
    const auto hears = [&](uint16_t id) { return std::ranges::count(told, id, &Message::id); };
    EXPECT_EQ(hears(numberOf<MSG_ZDOP_DO_SEND_NOTICE_REQ>), 1);
    EXPECT_TRUE(hears(numberOf<MSG_RESP_CONSORTIAMYSELF>));
    const auto ballot = [&] {
        return askAs(other, AskForVote, MSG_REQUEST_CONSORTIAPAGE{}), last<MSG_RESP_CONSORTIAVOTEINFO>(other);
    };
    EXPECT_FALSE(ballot().voted);
    GuildUserRequest vote{};
    vote.userId = Pim;
    askAs(other, VoteForLeader, vote);
    EXPECT_TRUE(ballot().voted);
    // The leader is back, and may vote for himself.
    vote.userId = Tilda;
    askAs(me, VoteForLeader, vote);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAVOTE>(other).candidate, Tilda);
    wait(25 * Hour);
    EXPECT_FALSE(last<MSG_RESP_CONSORTIAMYSELF>(other).voting);
}

TEST_F(TwoPlayers, a_new_guild_leader_is_notified_at_login_and_gets_the_applications) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    club(SoupClub).applicants = {Loner};
    other.online = false;
    GuildUserRequest gift{};
    gift.userId = Pim;
    ask(GiveClubAway, gift);
    for (const bool first : {true, false}) {
        SCOPED_TRACE(first);
        sentTo(other);
        signIn(other);
        const std::vector<Message> told = sentTo(other);
        bool hears = false, visitors = false;
        for (const Message& m : told) {
            const auto news = m.as<MSG_RESP_CONSORTIACHATBRO>();
            hears |= m.id() == numberOf<MSG_RESP_CONSORTIACHATBRO> && news.kind == news.NewLeader &&
                     news.secondId == Pim;
            visitors |= m.id() == numberOf<MSG_RESP_CONSORTIAAUTHUSER> &&
                        m.as<MSG_RESP_CONSORTIAAUTHUSER>().total == 1;
        }
        EXPECT_EQ(hears, first);
        EXPECT_TRUE(visitors);
    }
}

TEST_F(TwoPlayers, a_guild_leader_who_was_replaced_is_notified_at_login) {
    join(me, SoupClub), join(other, SoupClub);
    makeLeader(club(SoupClub), Pim);
    club(SoupClub).beginVote(now() + 60'000);
    other.online = false;
    wait(61);  // the simulated members have voted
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
    MSG_REQUEST_JOINCONSORTIA knocks{};
    knocks.guildId = ours;
    askAs(other, knocks);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).applicants[0].userId, Pim);
    GuildUserRequest invites{};
    invites.invited = Loner;  // who accepts at once
    askAs(me, InviteToClub, invites);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).total, 2);

    join(other, ours);
    GuildUserRequest vote{};
    vote.userId = Pim;
    askAs(other, VoteForLeader, vote);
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

TEST_F(TwoPlayers, a_member_who_still_fights_when_the_guild_boss_dies_is_paid) {
    join(me, SoupClub), join(other, SoupClub);
    wait(1);
    ClubBoss& boss = bossOf(world, club(SoupClub));
    ASSERT_TRUE(boss.isHere);
    constexpr int32_t left = 500;
    std::ranges::fill(boss.hp, 0);
    boss.hp.front() = left;
    for (Account* member : {&me, &other}) {
        MSG_REQUEST_PROTECTOR_LINEUP team{};
        std::ranges::copy(porchHeroes(*member), team.heroes);
        askAs(*member, team);
        askAs(*member, FightClubBoss, MSG_REQUEST_VALUE{});
    }
    // Hits the boss, and returns what the player gains by it.
    const auto strike = [&](Account& who) {
        const auto earned = [&] { return who.get<Purse>()[Ribbons] + who.get<Purse>()[Thanks]; };
        const int32_t before = earned();
        askAs(who, MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{});
        return earned() - before;
    };
    for (Account* member : {&me, &other})
        attackWithAll(
            *member, [&](const auto& record) { answerRequest(*member, Message(record)); },
            [](double seconds) { engine::Time::step(seconds * 1'000); });
    EXPECT_GT(strike(me), 0);
    EXPECT_FALSE(boss.isHere);
    EXPECT_GT(strike(other), 0);
    EXPECT_EQ(strike(other), 0);
    EXPECT_EQ(boss.damage[other.userId], uint32_t(left));
}

TEST_F(TwoPlayers, ordinary_members_cannot_spend_guild_money_on_recruiting_but_deputies_can) {
    join(me, SoupClub);
    MSG_REQUEST_SOCIAL_CHAT call{};
    call.channel = call.GuildSeeksMembers;
    const int32_t wealth = club(SoupClub).wealth = 10'000, price = tables().guildCosts().InviteMoney;
    ask(Talk, call);
    EXPECT_EQ(club(SoupClub).wealth, wealth);
    club(SoupClub).find(me.userId)->job = JobVice;
    ask(Talk, call);
    EXPECT_EQ(club(SoupClub).wealth, wealth - price);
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
        for (uint16_t look : {AskForClubBoss, AskForFlame, AskForTerritory, AskForClubChests}) ask(look);
        MSG_REQUEST_SOCIAL_CHAT line{};
        line.channel = line.OwnGuild;
        ask(Talk, line);
        wait(1);
        GuildUserRequest himself{};
        himself.userId = me.userId;
        ask(LeaveClub, himself);
        ASSERT_FALSE(clubOf(me));
    };
    foundAndLeave();
    const size_t before = remembered();
    for (int i = 0; i < 5; ++i) foundAndLeave();
    EXPECT_EQ(remembered(), before);
}

}  // namespace
}  // namespace sample
