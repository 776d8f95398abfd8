// What the tables of battle modes, guilds and events return. The tests write the files that they need.
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/MissedDays.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/WishingWellTable.h"
#include "tests/Data/OwnTables.h"

namespace {

using ModeTables = OwnTables;

// --- Contests

TEST_F(ModeTables, best_of_three_has_a_level_for_each_score_and_a_prize_for_each_rank) {
    ship("qz_data/BestOfThree.xml", R"(<B>
        <Level Id='0' MaxScore='100'>
            <r HighRank='1' LowRank='1' Credit='500'/>
            <r HighRank='2' LowRank='10' Credit='200'/>
            <r HighRank='11' Credit='50'/>
        </Level>
        <Level Id='1' MaxScore='300'/>
        <Level Id='2'/></B>)");
    loadAll();
    for (auto [score, level] : {std::pair(99, 0), {100, 1}, {299, 1}, {300, 2}, {5'000, 2}})
        EXPECT_EQ(arenaTables().GetBest3Level(uint32_t(score)), level) << score;
    constexpr uint32_t noRank = 0;
    constexpr uint8_t firstLevel = 0;
    for (auto [rank, credit] : {std::pair(noRank, 0), {1, 500}, {2, 200}, {10, 200}, {11, 50}, {9'999, 50}})
        EXPECT_EQ(arenaTables().GetBest3CreditReward(firstLevel, rank), credit) << rank;
}

TEST_F(ModeTables, a_number_that_is_too_large_for_its_field_loses_its_upper_bits) {
    ship("qz_data/BestOfThree.xml", "<B><Config BattleTime='300'/></B>");
    loadAll();
    EXPECT_EQ(arenaTables().best3Limits().BattleTime, 300 % 256);
}

TEST_F(ModeTables, a_championship_has_two_lists_of_heroes_and_verses_of_four_lines) {
    ship("qz_data/ChampionshipHero.xml", R"(<C><x HeroChip='1,2,3'/>
        <Hero HeroId='9' Level='60'/>
        <SecondHero HeroId='9'/>
        <Equipment ID='1' Equipment='5,6,7,8'/>
        <Equipment ID='2' Equipment='8,7,6,5'/></C>)");
    loadAll();
    constexpr uint16_t hero = 9;
    for (auto [list, exists] : {std::pair(0, false), {1, true}, {2, true}, {3, false}})
        EXPECT_EQ(arenaTables().GetChampionshipHero(uint8_t(list), hero) != nullptr, exists) << list;
    EXPECT_EQ(arenaTables().GetChampionshipHeroMaxLevle(), 60);
    EXPECT_EQ(arenaTables().GetChampionshipPosyFromPosyArray({8, 7, 6, 5})->ID, 2);
}

TEST_F(ModeTables, a_race_pays_the_last_prize_whose_rank_is_reached) {
    ship("qz_data/RankingNew.xml", R"(<R>
        <g Type='2'><r RankPrizeId='1' RankPrize='3,5;4'/><r RankPrizeId='11'/><r RankPrizeId='51'/></g>
        <g Type='4'><r RankPrizeId='1'/></g></R>)");
    constexpr int noRank = 0;
    EXPECT_FALSE(arenaTables().GetRacingAward(noRank));
    for (auto [rank, row] : {std::pair(1, 1), {10, 1}, {11, 11}, {50, 11}, {51, 51}, {999, 51}})
        EXPECT_EQ(arenaTables().GetRacingAward(rank)->RankPrizeId, row) << rank;
    EXPECT_EQ(arenaTables().GetRacingAward(1)->items.size(), 1u);  // "4" has no count
    EXPECT_FALSE(arenaTables().GetRacingSeasonAward(1));           // there is no group for seasons
}

// --- Dungeons

TEST_F(ModeTables, stages_are_named_with_their_difficulty_and_reward_stars_with_items) {
    ship("font/lang.xml", "<L default='2'><a Id='2' file='en.xml'/></L>");
    ship("en.xml", R"(<T><g>
        <t Id='7' Txt='Fog'/>
        <t Id='34374' Txt='Hard 100%s'/>
        <t Id='994314' Txt='(%s)%s'/></g></T>)");
    ship("qz_data/Dungen.xml", R"(<D>
        <c KindID='100' Group='1' StageItems='3,1001,2,1002,0'>
            <s ID='101' Type='3' TextID='7' LimitID='8,2;9'/>
            <s ID='0'/>
        </c></D>)");
    db->Init();
    loadAll();
    const T_DungenGroup* chapter = dungeonTables().GetDungenGroup(100);
    ASSERT_TRUE(chapter);
    EXPECT_EQ(chapter->stages.size(), 1u);  // the other one has no id
    ASSERT_EQ(chapter->starRewards.size(), 1u);
    EXPECT_EQ(chapter->starRewards[0].items, (std::vector<ItemInfo>{{1001, 2}}));  // 1002 has the count 0
    const T_DungenInfo* stage = dungeonTables().GetDungenInfo(101);
    EXPECT_EQ(stage->GetName(), "(Hard 100%s)Fog");
    EXPECT_EQ(stage->limits.size(), 1u);  // "9" has no value
}

TEST_F(ModeTables, each_further_attempt_at_the_camp_boss_costs_more_up_to_a_maximum) {
    ship("qz_data/CampBoss.xml", "<C NumPrice='10,20,40'/>");
    loadAll();
    for (auto [purchase, price] : {std::pair(0, 10), {1, 20}, {2, 40}, {3, 40}, {-1, 40}})
        EXPECT_EQ(dungeonTables().GetCampBuffBuyNumPrice(purchase), price) << purchase;
}

TEST_F(ModeTables, rewards_of_camps_have_an_id_only_if_they_are_items) {
    ship("qz_data/CampBoss.xml", R"(<C><RewardB>
        <List Rank='1' Reward2='5,9,2;1,9,3'/>
        <List Rank='4'/>
        <List Rank='11'/></RewardB></C>)");
    ship("qz_data/CampDungen.xml", "<C><c Id='3' RewardId1='9,5,300;1,70' RewardId2='16,17;2;1,500'/></C>");
    loadAll();
    constexpr int noRank = 0;
    EXPECT_FALSE(dungeonTables().GetCBRankReward(noRank));
    EXPECT_EQ(*dungeonTables().GetCBRankReward(3),
              (std::vector<TypeResInfo>{{RewardItem, 9, 2}, {RewardMoney, 0, 3}}));
    EXPECT_TRUE(dungeonTables().GetCBRankReward(11)->empty());

    const T_CampDungeonInfo* floor = dungeonTables().GetCampDungeonInfo(3);
    ASSERT_TRUE(floor);
    EXPECT_EQ(floor->firstRewards, (std::vector<RewardResInfo>{{CostItem, 300, 5}, {CostMoney, 0, 70}}));
    ASSERT_EQ(floor->rewards.size(), 3u);
    EXPECT_EQ(floor->rewards[2], (RewardResInfo{CostMoney, 0, 500}));
}

// --- Goblins, nights in which the town is defended, and missed sign-ins

TEST_F(ModeTables, more_builders_bring_more_goblins_and_hurrying_them_is_paid_by_the_minute) {
    ship("qz_data/GoblinEvent.xml", R"(<G GoblinEvent='1,1;5,2;9,3' SpeedUpCash='60,2'>
        <g ListId='4' BaseYield='5'/>
        <g ListId='4' BaseYield='9'/></G>)");
    for (auto [builders, goblins] : {std::pair(0, 0), {1, 1}, {6, 2}, {9, 3}})
        EXPECT_EQ(goblinTable().GetGoblinEventNum(builders), goblins) << builders;
    for (auto [seconds, price] : {std::pair(0, 2), {120, 4}, {121, 5}})
        EXPECT_EQ(goblinTable().GoblinTimeExchange(seconds), price) << seconds;
    EXPECT_EQ(goblinTable().GetGoblinEventInfo(4)->BaseYield, 5);  // of equal ids, the first counts
}

TEST_F(ModeTables, each_night_of_the_defence_belongs_to_one_level) {
    ship("qz_data/DefensiveBattle.xml", R"(<D>
        <g KindID='1'><l Level='1' BeginID='1' EndID='10' LevelName='Lantern'/></g>
        <g><l Level='2' BeginID='11' EndID='20'/></g></D>)");
    loadAll();
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByBattleID(10)->Level, 1);
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByBattleID(15)->Level, 2);
    EXPECT_FALSE(defenceTables().GetDefensiveBattleInfoByBattleID(25));
    EXPECT_EQ(defenceTables().GetDefensiveBattleInfoByLevel(1)->LevelName, "Lante");  // at most five letters
}

TEST_F(ModeTables, missed_days_without_a_price_cost_as_much_as_the_first) {
    ship("qz_data/Daily.xml", "<D CashCost='10,20,30'/>");
    for (auto [day, price] : {std::pair(0, 10), {2, 30}, {3, 10}}) EXPECT_EQ(GetRetroactiveCost(day), price);
}

// --- Teams

TEST_F(ModeTables, the_first_reward_of_a_team_stage_is_given_once) {
    constexpr uint32_t firstAndThird = 0b101;  // the stages whose rewards were taken
    for (auto [stage, waits] :
         {std::pair(2001, false), {2002, true}, {2003, false}, {2008, true}, {2009, false}})
        EXPECT_EQ(teamTables().CanGetTeamDefendFirstReward(firstAndThird, uint16_t(stage)), waits) << stage;
    // The bits of the four hard dungeons follow those of the four easy ones.
    for (auto [stage, bit] : {std::pair(1001, 0), {1004, 3}, {2001, 4}, {2004, 7}})
        EXPECT_EQ(teamTables().GetTeamDungeonFirstRewardFlag(uint16_t(stage)), 1 << bit) << stage;
}

TEST_F(ModeTables, a_team_defence_without_a_group_is_shown_in_the_first_group) {
    EXPECT_EQ(teamTables().GetTeamDefendGroupId(77), 1);
}

TEST_F(ModeTables, cards_of_coop_battles_show_each_reward_once) {
    ship("qz_data/Teampve.xml", R"(<T Consume='1,2'><Battle><List>
        <List RewardA='9,1,2,3,4;5,1,2,3;3,1,7,8,9;9,1,0,0,0'/></List></Battle></T>)");
    for (auto [card, price] : {std::pair(-1, 0), {0, 1}, {1, 2}, {2, 0}})
        EXPECT_EQ(teamTables().GetMultiPveReportCardConsume(card), price) << card;

    // The second entry has too few numbers, and the last repeats the first.
    std::vector<int32_t> kinds;
    constexpr bool golden = true;
    for (const T_MultiPveReward& reward : teamTables().multiPveRewards(golden)) kinds.push_back(reward.kind);
    EXPECT_EQ(kinds, (std::vector<int32_t>{3, 9}));
}

// --- Guilds

TEST_F(ModeTables, a_guild_members_office_depends_on_his_donations) {
    ship("qz_data/Corps.xml", R"(<C><g KindID='2'>
        <j ID='1'/>
        <j ID='2' DonateMoney='100'/>
        <j ID='3' DonateMoney='500'/></g></C>)");
    EXPECT_FALSE(guildTables().GetConsortiaJob(99));
    for (auto [donated, job] : {std::pair(100, 2), {499, 2}, {500, 3}})
        EXPECT_EQ(guildTables().GetConsortiaJob(donated)->ID, job) << donated;
}

TEST_F(ModeTables, a_guild_boss_can_be_several_heroes_and_has_the_health_of_all) {
    ship("qz_data/Corps.xml", R"(<C BattleNUM='3'><g KindID='4'>
        <b ID='6' HeroID='571,1;572' HP='10;20;40' PosX='3'/></g></C>)");
    const T_ConsortiaBoss* boss = guildTables().GetConsortiaBossInfo(6);
    ASSERT_TRUE(boss);
    EXPECT_EQ(boss->heroes.size(), 2u);
    EXPECT_EQ(boss->HP, 10 + 20);
    EXPECT_EQ(StaticDB_Consortia::Instance()->defendBattles, 3);
}

TEST_F(ModeTables, guild_buffs_are_raised_within_their_group) {
    ship("qz_data/Corps.xml", R"(<C><g KindID='1'>
        <b ID='1' GroupID='4' Level='1'/>
        <b ID='2' GroupID='4' Level='2'/>
        <b ID='3' GroupID='5' Level='3'/></g></C>)");
    loadAll();
    EXPECT_EQ(guildTables().GetBuffInfoNextLvl(1)->ID, 2);
    EXPECT_FALSE(guildTables().GetBuffInfoNextLvl(2));
}

TEST_F(ModeTables, the_reward_of_the_guild_flame_depends_on_the_part_that_burns) {
    ship("qz_data/ConsortiaFlame.xml", R"(<F>
        <reward id='1' percent='80'/>
        <reward id='2' percent='50'/>
        <reward id='3' percent='20'/></F>)");
    constexpr int none = 0;
    for (auto [percent, reward] : {std::pair(0, none), {10, none}, {20, 3}, {60, 2}, {100, 1}})
        EXPECT_EQ(guildTables().GetFlameRewardIndex(uint16_t(percent)), reward) << percent;
}

TEST_F(ModeTables, the_last_settings_of_the_territory_war_replace_earlier_ones) {
    ship("qz_data/ConsortiaTerritory.xml", R"(<T>
        <Config MaxBattleTime='1'/>
        <MonsterLineup Id='4' Monster='1,2,3,4;5,6,7,8,9'/>
        <Config MaxBattleTime='2'/>
        <Fort Id='1'><l FortId='2'/></Fort></T>)");
    loadAll();
    EXPECT_EQ(territoryTables().GetTerritoryConfig()->MaxBattleTime, 2);
    EXPECT_EQ(territoryTables().GetTerritoryNpcLineup(4)->heroes.size(), 1u);  // "1,2,3,4" lacks a number
    EXPECT_EQ(territoryTables().GetTerritoryFortInfo(1)->links.size(), 1u);
}

// --- The Sand Table and the moor

TEST_F(ModeTables, a_players_level_on_the_sand_table_depends_on_his_experience) {
    ship("qz_data/STL_LevelExp.xml", "<S><l Level='1'/><l Level='2' Exp='100'/><l Level='3' Exp='300'/></S>");
    for (auto [experience, level] :
         {std::pair(0, 1), {99, 1}, {100, 2}, {150, 2}, {299, 2}, {300, 3}, {5'000, 3}})
        EXPECT_EQ(StaticDB_ST::Instance()->GetSandTableLvl(experience), level) << experience;
}

TEST_F(ModeTables, the_last_digit_of_a_monsters_position_counts_and_the_strongest_is_shown) {
    constexpr int weaker = 211, stronger = 241, team = 7, unknownTeam = 99;
    ship("qz_data/STL_Monster.xml", "<S><t Id='7' UseGems='6' Monster='19,211,5;10,241,9;3'/></S>");
    StaticDB_ST* sand = StaticDB_ST::Instance();
    int32_t monsterTable = 2;
    sand->InitData(monsterTable);
    StaticDB_ST::Team slots;
    sand->GetSTMonsterTeam(team, slots);
    EXPECT_EQ(slots[9 - 1].hero, weaker);
    EXPECT_EQ(slots[0].hero, stronger);
    EXPECT_EQ(sand->GetSTMonsterTeamHead(team), stronger);
    EXPECT_EQ(sand->GetGodKillSTMosterCost(team), 6);
    EXPECT_EQ(sand->GetGodKillSTMosterCost(unknownTeam), 10);
}

TEST_F(ModeTables, a_missing_file_of_the_sand_table_is_tried_again_in_the_next_call) {
    int32_t step = 0;
    for (int call = 0; call < 2; ++call) {
        EXPECT_FALSE(StaticDB_ST::Instance()->InitData(step));
        EXPECT_EQ(step, 0);
    }
    ship("qz_data/STL_Plot.xml", "<S/>");
    EXPECT_FALSE(StaticDB_ST::Instance()->InitData(step));  // false, since further tables follow
    EXPECT_EQ(step, 1);
}

TEST_F(ModeTables, the_moor_is_divided_into_areas_and_its_bosses_repeat_their_last_reward) {
    ship("qz_data/UnchartedMap.xml", "<U PlotNum='5,6;7'><m MapId='26'><p Id='5' Type='2'/></m></U>");
    ship("qz_data/UnchartedTreasure.xml", R"(<U RedeemRew='1,0,2,3;1,5,2,3'>
        <a><g Id='1' BossItem='1,1;2,2;3,3'/></a></U>)");
    StaticDB_Uncharted* moor = StaticDB_Uncharted::Instance();
    EXPECT_EQ(moor->GetMap(26)->at(5).Type, 2);
    for (auto [plot, area] : {std::pair(5, 0), {6, 0}, {7, 1}})
        EXPECT_EQ(moor->GetPlotArea(uint16_t(plot)), area) << plot;
    EXPECT_EQ(moor->GetMightLim()->AfLim, 40);    // the default, since the file has no entry
    EXPECT_EQ(moor->seasonRewards().size(), 1u);  // the first is left out, as its rate is 0
    for (auto [victory, item] : {std::pair(1, 1), {2, 2}, {3, 3}, {9, 3}})
        EXPECT_EQ(moor->GetBossReward(1, uint16_t(victory))->id, item) << victory;
}

// --- Events

TEST_F(ModeTables, trial_wishes_are_left_out_where_the_player_chooses_his_wishes) {
    ship("qz_data/WishingWell.xml", R"(<W>
        <t Id='3'><i Mark='1' Version='10000'/><i Mark='2' Version='4'/></t>
        <t Id='2'><i Mark='1' Version='10000'/></t></W>)");
    EXPECT_FALSE(wishingWellTable().GetWishingWellItem(3, 1));
    EXPECT_TRUE(wishingWellTable().GetWishingWellItem(2, 1));
    EXPECT_EQ(wishingWellTable().version, 4);
}

TEST_F(ModeTables, a_greeting_is_repeated_if_there_is_no_other) {
    ship("qz_data/SocialChat.xml", "<S><s ID='2' Text='7'/></S>");
    loadAll();
    constexpr int saidBefore = 7, unknownCategory = 5, none = 0;
    EXPECT_EQ(eventTables().RandomGetSocialChatTextId(BoardSeeksGuild, saidBefore), saidBefore);
    EXPECT_EQ(eventTables().RandomGetSocialChatTextId(unknownCategory, saidBefore), none);
}

TEST_F(ModeTables, reward_tasks_open_by_battle_power_and_finishing_them_at_once_costs_sparks) {
    ship("qz_data/ExtPowerTask.xml", "<E><e QuestNum='1' MaxPower='20'/><e MaxPower='500'/></E>");
    ship("qz_data/QuestCashCost.xml", R"(<Q>
        <g TypeId='0' MaxNum='9'><p UseTimes='1' CashCost='5'/></g>
        <g TypeId='3'><p/></g></Q>)");
    loadAll();
    constexpr int unknownPlace = -1;
    // A row without a `QuestNum` has that of the row before.
    EXPECT_EQ(rewardTaskTables().GetRTOpenPower(1), 500);
    EXPECT_EQ(rewardTaskTables().GetRTOpenPower(2), unknownPlace);
    for (auto [time, price] : {std::pair(1, 5), {2, 0}})
        EXPECT_EQ(rewardTaskTables().GetRTQuickFinishCost(time), price) << time;
}

TEST_F(ModeTables, a_world_event_has_rates_for_donations_and_lines_for_its_leaders) {
    ship("qz_data/WorldEvent.xml", R"(<W><a/><b><q EventId='3'/></b>
        <c><d ExchangePercent='1,2;3,0' Section='5,6'/></c>
        <d MagicId='1,2'><l BossId='3' MonsterId='571,9' BossText='1;2'/></d></W>)");
    loadAll();
    EXPECT_TRUE(worldTables().worldBossQuiz().empty());  // event 3 has no quiz
    EXPECT_EQ(worldTables().GetWorldBossDonateRes(1)->rate, 1 / 2.f);
    EXPECT_EQ(worldTables().GetWorldBossDonateRes(2)->rate, 0);  // 0 instead of 3 / 0
    EXPECT_EQ(worldTables().GetWorldBossLeaderRes(3)->BossText[1], 2);
}

TEST_F(ModeTables, a_world_event_pays_by_rank_and_all_low_ranks_alike) {
    ship("qz_data/WorldReward.xml", R"(<W><l Id='1'>
        <b Ranking='1,10' RewardItem='1,2;3'/>
        <b Ranking='11,50'/>
        <b Ranking='51,0'/></l></W>)");
    loadAll();
    constexpr uint8_t event = 1, unknownEvent = 2;
    for (auto [rank, band] : {std::pair(5, 1), {50, 11}, {60, 51}, {9'999, 51}})
        EXPECT_EQ(worldTables().GetWorldRewardByRankId(event, rank)->from, band) << rank;
    EXPECT_EQ(worldTables().GetWorldRewardByRankId(event, 5)->items.size(), 1u);  // "3" has no count
    EXPECT_FALSE(worldTables().GetWorldRewardByRankId(unknownEvent, 5));
}

}  // namespace
