// What the members of a guild do together: they fight bosses, hold defences, guard the flame, and earn chests
// and pay.
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "server/GuildBoss.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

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
    // Only a few members stay, so that each of them has a turn to act while the player is away.
    Club& club = *clubOf(me);
    constexpr size_t withHer = 5;
    club.members.erase(club.members.begin() + 1, club.members.end() - (withHer - 1));
    stayAway(25 * Minute);
    wait(0);
    EXPECT_LT(boss(), before * 3 / 4);
    EXPECT_EQ(bossOf(world, club).damage.size(), withHer - 1) << "all of them have helped";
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
    wait(Day);
    EXPECT_GT(last<MSG_RESP_GUILD_SALARY_INFO>(me).amount, 0) << "his game is told on the next day";
}

TEST_F(Valley, the_reward_for_the_highest_defence_held_is_offered_once_a_day) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *clubs(world).find(SoupClub);
    makeLeader(club, Tilda);
    constexpr int next = 3, held = next - 1;  // levels of the defence
    hillOf(world, club).nights.level = next;
    hillOf(world, club).guildHeroes.clear();  // without heroes every defence is lost
    const auto offered = [&] {
        ask(HoldNight, DomainLongRequest{.value = next});
        return int(last<MSG_RESP_CONSORTIACHATBRO>(me).defendReward);
    };
    EXPECT_EQ(offered(), held);
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = held, .kind = DefendDaily});
    EXPECT_EQ(offered(), 0);
    wait(Day);
    EXPECT_EQ(offered(), held);
}

TEST_F(Valley, the_ranking_of_guild_defences_shows_the_time_of_the_best_one) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Club& club = *clubs(world).find(SoupClub);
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
    constexpr int madeUp = 61'000;  // the server shows this time until the guild has held a defence
    EXPECT_NE(own()->first, madeUp);
}

TEST_F(Valley, a_new_member_can_earn_a_hero_on_his_first_evening) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    askAs(newcomer, MSG_REQUEST_JOINCONSORTIA{.guildId = PanLidChoir});
    ASSERT_TRUE(clubOf(newcomer));
    askAs(newcomer, SignAtClub, MSG_REQUEST_VALUE{});
    for (int thief = 0; thief < 3; ++thief) earn(newcomer, GuildWealth, ThiefStopped);
    constexpr uint16_t bodkinOnTheFirstShelf = 11;  // number of an article in the guild's shop
    askAs(newcomer, MSG_REQUEST_GUILD_SHOP_BUY{.good = bodkinOnTheFirstShelf, .count = 1});
    EXPECT_EQ(countOf(newcomer, keepsakeOf(OldBodkin)), 1);

    // The flame is open to him, too: the game itself says which level his heroes still need.
    askAs(newcomer, AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
    EXPECT_EQ(last<MSG_RESP_FLAME_INFO>(newcomer).opensIn, 0u);
}

TEST_F(Valley, a_buff_from_the_guild_works_in_the_next_raid) {
    constexpr uint16_t sacks = 5;       // the buff
    constexpr double withSacks = 1.15;  // 15 percent more loot
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    purse[GuildWealth] = 10'000;
    purse[Coins] = 0;
    ask(LendBuff, DomainChoice{.target = sacks});  // the guild hasn't unlocked this buff yet
    EXPECT_TRUE(boughtBuffs(me).empty());
    hillOf(world, *clubOf(me)).buffs = {sacks};
    ask(LendBuff, DomainChoice{.target = sacks});
    const int32_t won = raid(FirstSimulated + 3);
    EXPECT_GT(won, 0);
    EXPECT_NEAR(won, me.get<Raid>().missing[Coins] * withSacks, 1);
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
    for (const auto& [gift, row] : hillTables().donations())
        if (!std::ranges::count(offered.choices, gift)) {
            EXPECT_EQ(give(uint16_t(gift)).seconds, 0) << gift << " isn't offered today";
        }
    const auto given = give(offered.choices[0]);
    ASSERT_GT(given.seconds, 0);
    wait(given.seconds);
    EXPECT_EQ(last<MSG_RESP_GUILD_DONATE_NUM>(me).left, given.left + 1);
}

TEST_F(TwoPlayers, simulated_members_who_are_away_donate_nothing) {
    join(me, SoupClub);
    ClubMember& away = club(SoupClub).members[0];
    ClubMember& present = club(SoupClub).members[1];
    away.daysAway = 4;
    present.daysAway = 0;
    wait(0);
    const int32_t before[] = {away.contribution, present.contribution};
    wait(Day);
    EXPECT_EQ(away.contribution, before[0]);
    EXPECT_GT(present.contribution, before[1]);
}

TEST_F(TwoPlayers, the_record_of_a_flame_theft_shows_when_the_hero_returned) {
    join(me, SoupClub);
    const double begun = now();
    constexpr double away = 3 * Hour;
    ask(MSG_REQUEST_FLAME_GRAB{.hero = uint32_t(me.get<Heroes>().crew.front().id),
                               .guildId = DraughtExcluders});
    ASSERT_EQ(last<MSG_RESP_FLAME_GRAB>(me).result, MSG_RESP_FLAME_GRAB::Goes);
    wait(away);
    ask(AskForFlameHelpers, MSG_REQUEST_FLAME_PAGE{});
    const auto& record = last<MSG_RESP_FLAME_RECORD>(me).records[0];
    EXPECT_EQ(record.points, 1);
    // The defence was held long before the player requested the list.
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
    using Answer = MSG_RESP_FLAME_DEFEND;
    const auto stopThief = [&](Account& who) {
        Hero& strongest = who.get<Heroes>().crew.front();
        constexpr uint16_t highestFenn = FennRushlight + 7;
        strongest.kind = highestFenn;
        strongest.exp = 100'000'000;
        askAs(who, MSG_REQUEST_FLAME_DEFEND{.hero = strongest.id, .number = thieves.thieves[0].number});
        return last<Answer>(who).result;
    };
    EXPECT_EQ(stopThief(me), Answer::Fights);
    EXPECT_EQ(stopThief(other), Answer::ThiefIsFought);
    ask(MSG_REQUEST_FLAME_DEFEND_RESULT{});  // lost
    EXPECT_EQ(stopThief(other), Answer::Fights);
    // A thief can't get home during a fight.
    wait(2 * nearlyHome);
    // The other member sees how the flame has grown, even if his game has to resume its connection, and who has
    // stopped the thief.
    ask(AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
    const int before = last<MSG_RESP_FLAME_INFO>(me).value;
    loseConnection(me);
    askAs(other, MSG_REQUEST_FLAME_DEFEND_RESULT{.won = 1});
    EXPECT_EQ(last<MSG_RESP_FLAME_INFO>(me).value, before + 1);
    me.online = true;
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

}  // namespace
}  // namespace sample
