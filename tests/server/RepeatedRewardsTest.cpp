// Checks that players can't get a limited reward more often by a detour, for example by changing guilds.
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

// Tilda fights with eight heroes.
struct Repeater : TwoPlayers {
    static constexpr int Tries = 8;  // more tries than any limit allows

    Repeater() {
        constexpr int heroes = 8;
        MSG_REQUEST_PROTECTOR_LINEUP team{};
        for (int i = 0; i < heroes; ++i) team.heroes[i] = i + 1;
        ask(team);
    }
    // Sends all heroes into the battle, who then fight to its end.
    void fightToTheEnd() {
        MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1};
        for (uint8_t hero : me.get<Raid>().allowedHeroes)
            batch.operations[batch.count++] = {
                .value = hero, .x = 4'000, .y = 1'500, .kind = ClientOperation::HeroDeployed};
        ask(batch);
        watchBattle(me);
    }
};

TEST_F(Repeater, attacking_a_boss_without_starting_the_battle_uses_an_attempt) {
    int paid = 0;
    for (int i = 0; i < Tries; ++i) {
        const int32_t keepsakes = purse[Keepsakes];
        ask(FaceCampBoss);
        fightToTheEnd();
        ask(MSG_REQUEST_ATTACKCAMPBOSSHP{});
        ask(MSG_REQUEST_FINISHBATTLE{});
        paid += purse[Keepsakes] > keepsakes;
    }
    EXPECT_EQ(paid, tables().campBossAttempts());
}

TEST_F(Repeater, changing_guilds_brings_no_second_reward_for_guild_bosses) {
    int rewards = 0;
    for (int i = 0; i < 3; ++i) {  // she founds two guilds, and joins a third one
        MSG_REQUEST_CREATECONSORTIA found{.banner = 37};
        setText(found.name, "Club " + std::to_string(i));
        Account& founder = i < 2 ? me : other;
        askAs(founder, found);
        ASSERT_TRUE(clubOf(founder));
        if (&founder != &me) join(me, clubOf(founder)->id);
        askAs(founder, MSG_REQUEST_OPENCONSORTIABOSS{.boss = 1});
        const int32_t ribbons = purse[Ribbons];
        ask(FightClubBoss, MSG_REQUEST_GUILDBOSS{});
        fightToTheEnd();
        ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{});
        constexpr int bossStays = 30 * Minute;
        wait(bossStays);
        rewards += purse[Ribbons] > ribbons;
        GuildUserRequest herself{};
        herself.userId = me.userId;
        ask(LeaveClub, herself);
    }
    EXPECT_EQ(rewards, 1);
}

TEST_F(Repeater, a_guild_scores_only_once_for_stopping_the_same_attacker) {
    join(me, SoupClub), join(other, DraughtExcluders);
    for (int i = 0; i < Tries; ++i) {
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = Pim});
        ask(StartBattle);
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
    constexpr uint32_t forHolding = 20;
    askAs(other, AskForBattleScore);
    EXPECT_EQ(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(other).ownScore, forHolding);
}

TEST_F(TwoPlayers, after_a_fight_with_the_guild_boss_a_player_waits_or_pays) {
    join(me, SoupClub), join(other, SoupClub);
    wait(1);
    constexpr int32_t pledges = 1'000;
    const auto paysFor = [&](Account& member) {
        member.get<Purse>()[GuildWealth] = pledges;
        askAs(member, FightClubBoss, MSG_REQUEST_GUILDBOSS{});
        return pledges - member.get<Purse>()[GuildWealth];
    };
    EXPECT_EQ(paysFor(me), 0);
    ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{});
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_GT(paysFor(me), 0);
    EXPECT_EQ(paysFor(other), 0);
    constexpr int rest = 15;  // seconds
    wait(rest);
    EXPECT_EQ(paysFor(me), 0);
}

TEST_F(TwoPlayers, changing_guilds_brings_no_more_chests_in_a_day) {
    const auto chests = [this] {
        ask(TakeFromChestHouse, DomainChoice{.kind = WelfareChests});
        return countOf(me, WelcomeBasket) + countOf(me, HerosTrunk) + countOf(me, MarketBasket);
    };
    const int before = chests(), aDay = tables().welfareChestsMax();
    constexpr int muchHelp = 100'000;
    for (int32_t next : {SoupClub, UmbrellaSociety, PanLidChoir}) {
        join(me, next);
        earnPledges(me, muchHelp);
        EXPECT_EQ(chests(), before + aDay);
    }
    wait(Day);
    earnPledges(me, muchHelp);
    EXPECT_EQ(chests(), before + 2 * aDay);
}

TEST_F(TwoPlayers, the_reward_of_a_guilds_flame_grows_with_the_time_as_a_member) {
    join(me, SoupClub), join(other, DraughtExcluders);
    wait(1);
    const auto flame = [this](Account& who) {
        askAs(who, AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
        return last<MSG_RESP_FLAME_INFO>(who);
    };
    wait(flame(me).left - Hour);
    join(me, DraughtExcluders);
    wait(Hour + Minute);
    EXPECT_GT(flame(other).rewardValue, 0);
    EXPECT_LE(flame(me).rewardValue, flame(other).rewardValue / 10);
}

}  // namespace
}  // namespace sample
