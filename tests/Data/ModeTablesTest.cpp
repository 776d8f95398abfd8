// The tables of battle modes, guild and events.
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/MissedDays.h"
#include "Classes/Data/WishingWellTable.h"
#include "tests/Data/OwnTables.h"

namespace {

struct ModeTables : OwnTables {
    void loadAll() {
        for (int32_t step = 0; !db->InitData(step);) {
        }
    }
};

TEST_F(ModeTables, arena_tables_return_levels_and_rewards) {
    ship("qz_data/BestOfThree.xml",
         "<B><Config BattleTime='300' BattleNumberMax='5'/><Level Id='1' MaxScore='100'><r HighRank='1' "
         "LowRank='1' "
         "Credit='500'/><r HighRank='2' LowRank='10' Credit='200'/><r HighRank='11' Credit='50'/></Level>"
         "<Level Id='2' MaxScore='300'/><Level Id='3'/></B>");
    ship("qz_data/ChampionshipHero.xml",
         "<C><x HeroChip='1,2,3'/><Hero HeroId='9' Level='60'/><SecondHero HeroId='9'/>"
         "<Equipment ID='1' Equipment='5,6,7,8'/><Equipment ID='2' Equipment='8,7,6,5'/></C>");
    ship("qz_data/RankingNew.xml",
         "<R><g Type='2'><r RankPrizeId='1' RankPrize='3,5;4'/><r RankPrizeId='11'/>"
         "<r RankPrizeId='51'/></g><g Type='4'><r RankPrizeId='1'/></g></R>");
    loadAll();
    EXPECT_EQ(arenaTables().best3Limits().BattleTime, 44);
    EXPECT_EQ(arenaTables().GetBest3Level(99), 0);
    EXPECT_EQ(arenaTables().GetBest3Level(100), 1);
    EXPECT_EQ(arenaTables().GetBest3Level(5000), 2);
    EXPECT_EQ(arenaTables().GetBest3CreditReward(1, 0), 0);
    EXPECT_EQ(arenaTables().GetBest3CreditReward(1, 10), 200);
    EXPECT_EQ(arenaTables().GetBest3CreditReward(1, 9999), 50);
    EXPECT_EQ(arenaTables().GetChampionshipPosyFromPosyArray({8, 7, 6, 5})->ID, 2);
    EXPECT_EQ(arenaTables().GetChampionshipHero(3, 9), nullptr);
    EXPECT_EQ(arenaTables().GetChampionshipHeroMaxLevle(), 60);
    EXPECT_EQ(arenaTables().GetRacingAward(0), nullptr);
    EXPECT_EQ(arenaTables().GetRacingAward(10)->items.size(), 1u);
    EXPECT_EQ(arenaTables().GetRacingAward(51)->RankPrizeId, 51);
    EXPECT_EQ(arenaTables().GetRacingSeasonAward(5), nullptr);
}

TEST_F(ModeTables, dungeon_tables_return_stages_and_rewards) {
    ship("font/lang.xml", "<L default='2'><a Id='2' file='en.xml'/></L>");
    ship("en.xml",
         "<T><g><t Id='34374' Txt='Hard 100%s'/><t Id='7' Txt='Fog'/><t Id='994314' Txt='(%s)%s'/></g></T>");
    ship("qz_data/Dungen.xml",
         "<D DungenNum='10'><c KindID='100' Group='1' StageItems='3,1001,2,1002,0'>"
         "<s ID='101' Type='3' TextID='7' LimitID='8,2;9'/><s ID='0'/></c></D>");
    ship("qz_data/CampBoss.xml",
         "<C NumPrice='10,20,40' MagicId='18,5;19,9'><RewardB><List Rank='1' Reward2='5,9,2;1,9,3'/>"
         "<List Rank='4'/><List Rank='11'/></RewardB></C>");
    ship("qz_data/CampDungen.xml", "<C><c Id='3' RewardId1='9,5,300;1,70' RewardId2='16,17;2;1,500'/></C>");
    db->Init();
    loadAll();
    const T_DungenGroup* chapter = dungeonTables().GetDungenGroup(100);
    ASSERT_TRUE(chapter);
    EXPECT_EQ(chapter->stages.size(), 1u);
    ASSERT_EQ(chapter->starRewards.size(), 1u);
    EXPECT_EQ(chapter->starRewards[0].items, (std::vector<ItemInfo>{{1001, 2}}));
    EXPECT_EQ(dungeonTables().GetDungenInfo(101)->GetName(), "(Hard 100%s)Fog");
    EXPECT_EQ(dungeonTables().GetDungenInfo(101)->limits.size(), 1u);

    EXPECT_EQ(dungeonTables().GetCampBuffBuyNumPrice(1), 20);
    EXPECT_EQ(dungeonTables().GetCampBuffBuyNumPrice(-1), 40);
    EXPECT_EQ(dungeonTables().GetCBRankReward(0), nullptr);
    EXPECT_EQ(dungeonTables().GetCBRankReward(3)->size(), 2u);
    EXPECT_EQ((*dungeonTables().GetCBRankReward(3))[1], (TypeResInfo{1, 0, 3}));
    EXPECT_TRUE(dungeonTables().GetCBRankReward(11)->empty());
    const T_CampDungeonInfo* camp = dungeonTables().GetCampDungeonInfo(3);
    ASSERT_TRUE(camp);
    EXPECT_EQ(camp->firstRewards, (std::vector<RewardResInfo>{{9, 300, 5}, {1, 0, 70}}));
    EXPECT_EQ(camp->rewards.size(), 3u);
    EXPECT_EQ(camp->rewards[2], (RewardResInfo{1, 0, 500}));
}

TEST_F(ModeTables, goblin_and_defence_tables_return_prices_and_levels) {
    ship("qz_data/GoblinEvent.xml",
         "<G GoblinEvent='1,1;5,2;9,3' SpeedUpCash='60,2'><g ListId='4' BaseYield='5'/>"
         "<g ListId='4' BaseYield='9'/></G>");
    ship("qz_data/DefensiveBattle.xml",
         "<D CD='90'><g KindID='1'><l Level='1' BeginID='1' EndID='10' LevelName='Lantern'/></g>"
         "<g><l Level='2' BeginID='11' EndID='20'/></g></D>");
    ship("qz_data/Daily.xml", "<D CashCost='10,20,30'/>");
    loadAll();
    EXPECT_EQ(goblinTable().GoblinTimeExchange(120), 4);
    EXPECT_EQ(goblinTable().GoblinTimeExchange(121), 5);
    EXPECT_EQ(goblinTable().GoblinTimeExchange(0), 2);
    EXPECT_EQ(goblinTable().GetGoblinEventNum(6), 2);
    EXPECT_EQ(goblinTable().GetGoblinEventNum(0), 0);
    EXPECT_EQ(goblinTable().GetGoblinEventInfo(4)->BaseYield, 5);
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByBattleID(15)->Level, 2);
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByBattleID(25), nullptr);
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByLevel(1)->LevelName, "Lante");
    EXPECT_EQ(GetRetroactiveCost(2), 30);
    EXPECT_EQ(GetRetroactiveCost(3), 10);
}

TEST_F(ModeTables, team_tables_return_prices_and_first_rewards) {
    EXPECT_FALSE(teamTables().CanGetTeamDefendFirstReward(5, 2003));
    EXPECT_TRUE(teamTables().CanGetTeamDefendFirstReward(5, 2002));
    EXPECT_FALSE(teamTables().CanGetTeamDefendFirstReward(0, 2009));
    EXPECT_EQ(teamTables().GetTeamDungeonFirstRewardFlag(2001), 16);
    ship("qz_data/Teampve.xml",
         "<T Consume='1,2'><Battle><List><List RewardA='9,1,2,3,4;5,1,2,3;3,1,7,8,9;9,1,0,0,0'/>"
         "</List></Battle></T>");
    EXPECT_EQ(teamTables().GetMultiPveReportCardConsume(1), 2);
    EXPECT_EQ(teamTables().GetMultiPveReportCardConsume(-1), 0);
    ASSERT_EQ(teamTables().multiPveRewards(true).size(), 2u);
    EXPECT_EQ(teamTables().multiPveRewards(true)[0].rarity, 9);
    EXPECT_EQ(teamTables().GetTeamDefendGroupId(77), 1);
}

TEST_F(ModeTables, guild_tables_return_jobs_bosses_and_forts) {
    ship("qz_data/Corps.xml",
         "<C BattleNUM='3'><g KindID='2'><j ID='1'/><j ID='2' DonateMoney='100'/><j ID='3' "
         "DonateMoney='500'/></g>"
         "<g KindID='4'><b ID='6' HeroID='571,1;572' HP='10;20;40' PosX='3'/></g>"
         "<g KindID='1'><b ID='1' GroupID='4' Level='1'/><b ID='2' GroupID='4' Level='2'/></g></C>");
    ship("qz_data/ConsortiaFlame.xml",
         "<F><reward id='1' percent='80'/><reward id='2' percent='50'/>"
         "<reward id='3' percent='20'/></F>");
    ship("qz_data/ConsortiaTerritory.xml",
         "<T><Config MaxBattleTime='1'/><MonsterLineup Id='4' Monster='1,2,3,4;5,6,7,8,9'/>"
         "<Config MaxBattleTime='2'/><Fort Id='1'><l FortId='2'/></Fort></T>");
    loadAll();
    EXPECT_EQ(StaticDB_Consortia::Instance()->defendBattles, 3);
    EXPECT_EQ(guildTables().GetConsortiaJob(99), nullptr);
    EXPECT_EQ(guildTables().GetConsortiaJob(500)->ID, 3);
    EXPECT_EQ(guildTables().GetConsortiaBossInfo(6)->heroes.size(), 2u);
    EXPECT_EQ(guildTables().GetConsortiaBossInfo(6)->HP, 30);
    EXPECT_EQ(guildTables().GetBuffInfoNextLvl(1)->ID, 2);
    EXPECT_EQ(guildTables().GetBuffInfoNextLvl(2), nullptr);
    EXPECT_EQ(guildTables().GetFlameRewardIndex(60), 2);
    EXPECT_EQ(guildTables().GetFlameRewardIndex(10), 0);
    EXPECT_EQ(territoryTables().GetTerritoryConfig()->MaxBattleTime, 2);
    EXPECT_EQ(territoryTables().GetTerritoryNpcLineup(4)->heroes.size(), 1u);
    EXPECT_EQ(territoryTables().GetTerritoryFortInfo(1)->links.size(), 1u);
}

TEST_F(ModeTables, map_tables_return_levels_monsters_and_rewards) {
    ship("qz_data/STL_LevelExp.xml", "<S><l Level='1'/><l Level='2' Exp='100'/><l Level='3' Exp='300'/></S>");
    ship("qz_data/STL_Monster.xml", "<S><t Id='7' UseGems='6' Monster='19,211,5;10,241,9;3'/></S>");
    ship("qz_data/UnchartedMap.xml", "<U PlotNum='5,6;7'><m MapId='26'><p Id='5' Type='2'/></m></U>");
    ship("qz_data/UnchartedTreasure.xml",
         "<U RedeemRew='1,0,2,3;1,5,2,3'><a><g Id='1' BossLvl='4,2' BossItem='1,1;2,2;3,3'/></a></U>");
    StaticDB_ST* sand = StaticDB_ST::Instance();
    for (auto [experience, level] :
         {std::pair(0, 1), {99, 1}, {100, 2}, {150, 2}, {299, 2}, {300, 3}, {5000, 3}})
        EXPECT_EQ(sand->GetSandTableLvl(experience), level) << experience;
    int32_t step = 2;
    sand->InitData(step);
    StaticDB_ST::Team team;
    sand->GetSTMonsterTeam(7, team);
    EXPECT_EQ(team[8].hero, 211);
    EXPECT_EQ(team[0].hero, 241);
    EXPECT_EQ(sand->GetSTMonsterTeamHead(7), 241);
    EXPECT_EQ(sand->GetGodKillSTMosterCost(7), 6);
    EXPECT_EQ(sand->GetGodKillSTMosterCost(99), 10);
    EXPECT_FALSE(sand->InitData(step));  // the next file is missing: the caller goes on without it
    EXPECT_EQ(step, 3);

    StaticDB_Uncharted* moor = StaticDB_Uncharted::Instance();
    EXPECT_EQ(moor->GetMap(26)->at(5).Type, 2);
    EXPECT_EQ(moor->GetPlotArea(7), 1);
    EXPECT_EQ(moor->GetMightLim()->AfLim, 40);
    EXPECT_EQ(moor->seasonRewards().size(), 1u);
    EXPECT_EQ(moor->GetBossReward(1, 2)->id, 2);
    EXPECT_EQ(moor->GetBossReward(1, 9)->id, 3);
}

TEST_F(ModeTables, event_tables_return_tasks_prices_and_rewards) {
    ship("qz_data/WishingWell.xml",
         "<W SecondTime='5'><t Id='3'><i Mark='1' Version='10000'/><i Mark='2' Version='4'/></t>"
         "<t Id='2'><i Mark='1' Version='10000'/></t></W>");
    ship("qz_data/SocialChat.xml", "<S><s ID='2' Text='7'/></S>");
    ship("qz_data/ExtPowerTask.xml", "<E><e QuestNum='1' MaxPower='20'/><e MaxPower='500'/></E>");
    ship("qz_data/QuestCashCost.xml",
         "<Q><g TypeId='0' MaxNum='9'><p UseTimes='1' CashCost='5'/></g><g TypeId='3'><p/></g></Q>");
    ship("qz_data/WorldEvent.xml",
         "<W><a/><b><q EventId='3'/></b><c><d ExchangePercent='1,2;3,0' Section='5,6'/></c>"
         "<d MagicId='1,2'><l BossId='3' MonsterId='571,9' BossText='1;2'/></d></W>");
    ship("qz_data/WorldReward.xml",
         "<W><l Id='1'><b Ranking='1,10' RewardItem='1,2;3'/><b Ranking='11,50'/>"
         "<b Ranking='51,0'/></l></W>");
    loadAll();
    EXPECT_EQ(wishingWellTable().GetWishingWellItem(3, 1), nullptr);
    EXPECT_TRUE(wishingWellTable().GetWishingWellItem(2, 1));
    EXPECT_EQ(wishingWellTable().version, 4);
    EXPECT_EQ(eventTables().RandomGetSocialChatTextId(2, 7), 7);
    EXPECT_EQ(eventTables().RandomGetSocialChatTextId(5, 7), 0);
    EXPECT_EQ(rewardTaskTables().GetRTOpenPower(1), 500);
    EXPECT_EQ(rewardTaskTables().GetRTOpenPower(2), -1);
    EXPECT_EQ(rewardTaskTables().GetRTQuickFinishCost(1), 5);
    EXPECT_EQ(rewardTaskTables().GetRTQuickFinishCost(2), 0);
    EXPECT_TRUE(worldTables().worldBossQuiz().empty());
    EXPECT_EQ(worldTables().GetWorldBossDonateRes(1)->rate, 0.5f);
    EXPECT_EQ(worldTables().GetWorldBossDonateRes(2)->rate, 0);
    EXPECT_EQ(worldTables().GetWorldBossLeaderRes(3)->BossText[1], 2);
    EXPECT_EQ(worldTables().GetWorldRewardByRankId(1, 60)->from, 51);
    EXPECT_EQ(worldTables().GetWorldRewardByRankId(1, 5)->items.size(), 1u);
    EXPECT_EQ(worldTables().GetWorldRewardByRankId(2, 5), nullptr);
}

}  // namespace
