// Raids of the league: what they pay, and who may fight in them.
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "server/GuildDomain.h"
#include "server/ServerBattle.h"
#include "tests/Logic/RaidTest.h"

struct LeagueRaidTest : RaidTest {
    ~LeagueRaidTest() override {
        lineup = lineupBefore;
        hub.heroCheck = heroCheckBefore;
        hub.leaguePrize = prizeBefore;
        g_BattleType = 0;
    }

    HeroIds& lineup = UserLocalData::Instance()->heroes(LocalLeague);
    const HeroIds lineupBefore = lineup;
    BattleHub& hub = BattleHub::get();
    const std::function<int(uint32_t hero)> heroCheckBefore = hub.heroCheck;
    const std::function<LeaguePrize()> prizeBefore = hub.leaguePrize;
};

TEST_F(LeagueRaidTest, buffs_of_the_guild_work_on_the_server_too) {
    constexpr int32_t coats = 6;  // a buff: units take less damage
    sample::Club& club = sample::clubs(server.world).all.front();
    club.members.push_back({me.userId});
    sample::hillOf(server.world, club).buffs = {coats};
    me.get<sample::Purse>()[sample::GuildWealth] = 100'000;
    RequestDomainBuyBuffer(coats, BuyDomainBuff);
    ASSERT_TRUE(until([&] { return !sample::boughtBuffs(me).empty(); }));

    lineup = {1, 2, 3};
    League::AttackLeague(League::NextTown);
    ASSERT_TRUE(until([this] { return battle->IsShow(); }));
    const std::shared_ptr<sample::ServerBattle> simulation = raidOnServer().simulation;
    sendAll();
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_TRUE(simulation->checksumsMatch());
    EXPECT_EQ(raidOnServer().percent, battle->damage());
    report->Close();
}

TEST_F(LeagueRaidTest, the_screen_shows_the_prize_and_skips_heroes_who_have_fought) {
    player->_initBattleSoldiers();
    const uint32_t first = player->battleSet.heroes.at(0), second = player->battleSet.heroes.at(1);
    hub.heroCheck = [=](uint32_t hero) { return hero == first ? FamilyHasGone : MayGo; };
    hub.leaguePrize = [] { return LeaguePrize{.honor = 12, .points = 34, .searches = 3}; };
    raid();
    game->SetGameState(StateMainCity);
    player->_initBattleSoldiers();
    ChoosePlayer::Instance()->SetSceneSkinId(0);
    g_BattleType = BattleLeague;
    ASSERT_TRUE(game->SetGameState(StateLeague));
    frame(10);
    EXPECT_EQ(textOf(battle, "CanvasRightTop.MoneyCanvas.LabelNum"), "12");
    EXPECT_EQ(textOf(battle, "CanvasRightTop.CrystalCanvas.LabelNum"), "34");
    EXPECT_EQ(textOf(battle, "CanvasNext.LabelNum"), "3/5");
    EXPECT_EQ(send(Meadow), SelectHero);
    EXPECT_EQ(player->battleSet.placed, std::vector<uint32_t>{second});
    // The first hero can't be chosen by a tap either.
    sendAll();
    tap(unit(0));
    EXPECT_EQ(send(Meadow), -1);
}
