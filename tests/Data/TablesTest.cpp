// How the tables read their files: lists, defaults, repeated ids, and the results for levels that don't
// exist.
#include <filesystem>

#include "Classes/Data/SharedRules.h"
#include "engine/files/Files.h"
#include "tests/Data/OwnTables.h"

namespace {

using Tables = OwnTables;

const char* threeHeroes =
    "<Heroes TakeHeroCash='120'>"
    "<H Id='211' Quality='1' MaxLvl='60' Natural='3,x,5,6,7' "
    "Icon_s='icon/hero/a_very_long_name_indeed_211.png'/>"
    "<H Id='241' Quality='2' MaxLvl='3' MP_gain='65536' Attack_Speed='0' Attack_Sound='-4'/>"
    "<H Id='571' Race='12' MaxLvl='60'/></Heroes>";

TEST_F(Tables, heroes_are_read_from_the_cache_if_their_file_is_damaged) {
    ship("qz_data/Hero.xml", threeHeroes);
    {
        StaticDB first;
        const T_HeroInfo* hero = first.GetHeroInfo(211);
        ASSERT_TRUE(hero);
        EXPECT_EQ(std::vector(hero->Natural, hero->Natural + 4), (std::vector<uint16_t>{3, 5, 6, 7}));
        EXPECT_EQ(std::strlen(hero->Icon_s), 31u);
        EXPECT_EQ(first.GetHeroInfo(241)->MP_gain, 100);
        EXPECT_EQ(first.GetHeroInfo(241)->Attack_Speed, 1000);
        EXPECT_EQ(first.GetHeroInfo(241)->Attack_Sound, -1);
        EXPECT_EQ(first.GetHeroInfo(212), nullptr);
    }
    std::string cache = engine::readFile(engine::writablePath() + "qz_data/Hero.data").value_or("");
    EXPECT_EQ(cache.size(), 616u);

    ship("qz_data/Hero.xml", "<Heroes><H Id=");  // damaged
    std::fill_n(&cache[16 + 64], 64, 'x');       // icon paths without a closing zero
    write("qz_data/Hero.data", cache + std::string(50, '?'));
    StaticDB second;
    ASSERT_TRUE(second.GetHeroInfo(571));
    EXPECT_EQ(second.heroes().size(), 3u);
    EXPECT_EQ(second.heroHeader().TakeHeroCash, 120);
    EXPECT_EQ(std::strlen(second.GetHeroInfo(211)->Icon_s), 31u);
    EXPECT_EQ(StaticDB_Consortia::Instance()->GetGuideHeroInfo(571), second.GetHeroInfo(571));
}

TEST_F(Tables, hero_levels_follow_experience_and_guild_heroes_have_their_own) {
    ship("qz_data/Hero.xml", threeHeroes);
    ship("qz_data/HeroLevels.xml", "<L Num='4'><List0 Exp='100'/><List1 Exp='300'/><List3 Exp='900'/></L>");
    ship("qz_data/HeroSkillLevels.xml",
         "<S Quality_Blue='1.5' Quality_Purple='2'><a Exp='10'/><a Exp='31'/><a Exp='50'/><a Exp='0'/></S>");
    ship("qz_data/Donate.xml",
         "<D><Level Num='9'><List0 Exp='5'/><List1 Exp='6'/></Level><SkillLevel><a Exp='7'/>"
         "<a Exp='0'/></SkillLevel><Donate Num='3'><Cycle><Blue SkillExp='4'><List ID='8' "
         "Demand='1,0,70'/></Blue></Cycle></Donate></D>");
    EXPECT_EQ(heroTables().GetHeroLevel(211, 0), 1);
    EXPECT_EQ(heroTables().GetHeroLevel(211, 300), 3);
    EXPECT_EQ(heroTables().GetHeroLevel(241, 100000), 3);  // the highest level of this hero
    EXPECT_EQ(heroTables().GetHeroUpgradeExp(211, 2), 300u);
    EXPECT_EQ(heroTables().GetHeroUpgradeExp(211, 0), 0u);
    EXPECT_EQ(heroTables().GetHeroSkillUpgradeExp(211, 2), 46u);  // 31 x 1.5
    EXPECT_EQ(heroTables().GetHeroSkillLevel(211, 46), 3);
    EXPECT_EQ(heroTables().GetHeroMaxSkillExp(241), 100u);
    EXPECT_EQ(heroTables().GetHeroLevel(999, 5), 0);

    EXPECT_EQ(heroTables().GetHeroLevel(571, 5), 2);
    EXPECT_EQ(heroTables().GetHeroSkillLevel(571, 7), 2);
    EXPECT_EQ(heroTables().GetHeroMaxSkillExp(571), 7u);
    const auto* donation = StaticDB_Consortia::Instance()->GetGuildDonateSingleConfig(8);
    ASSERT_TRUE(donation);
    EXPECT_EQ(donation->quality, 1);
    EXPECT_EQ(donation->Demand, (TypeResInfo{1, 0, 70}));
}

TEST_F(Tables, requirements_of_buildings_are_read) {
    ship("qz_data/Building.xml",
         "<B Thread2='50'><b Id='8' Condition='2:{1,1,5};3:{1,1,8}{9,2,1};4:{1,1'>"
         "<l Lvl='1' Upgrade_item='3001,5' Upgrade_Condition='1,3;7,2;' War_Type='2' AOE_Type='3' "
         "Defense_Numerical='12.7' Number_Of_Buildings='4,2;5,3'/><l Upgrade_item='3001,5,6'/></b></B>");
    ship("qz_data/ConsortiaHomes.xml",
         "<C><b Id='5'><l Upgrade_Condition='3,2;4,1' Upgrade_Crystal='9'/></b></C>");
    const T_BuildInfo* tower = buildingTables().GetBuildInfo(8);
    ASSERT_TRUE(tower);
    ASSERT_EQ(tower->Conditions.size(), 2u);
    EXPECT_EQ(tower->Conditions.at(2)[0].Lvl, 5);
    EXPECT_EQ(tower->Conditions.at(3)[1].BuildId, 9);
    EXPECT_EQ(tower->Conditions.at(3)[1].Num, 2);

    const T_BuildLvlInfo* level = buildingTables().GetBuildLvlInfo(8, 1);
    EXPECT_EQ(level->UpgradeItemNum, 5);
    EXPECT_EQ(level->UpgradeCondition.size(), 2u);
    EXPECT_EQ(level->WarAoeType, 23);
    EXPECT_EQ(level->Defense_Numerical, 12);
    EXPECT_EQ(buildingTables().GetBuildLvlInfo(8, 2)->UpgradeItemId, 0);
    EXPECT_EQ(buildingTables().GetBuildLvlInfo(8, 0), nullptr);
    EXPECT_EQ(buildingTables().GetBuildLvlInfo(8, 3), nullptr);
    EXPECT_EQ(buildingTables().buildingOfCounts(), tower);
    EXPECT_EQ(buildingTables().GetAddQueueCredit(0), 50);
    EXPECT_EQ(buildingTables().GetAddQueueCredit(1), 9999999);

    const T_BuildLvlInfo* hall = buildingTables().GetBuildLvlInfo(225, 1);
    ASSERT_TRUE(hall);
    EXPECT_EQ(hall->UpgradeCondition[0].First, 223);
    EXPECT_EQ(hall->UpgradeCondition[1].Second, 1);
    EXPECT_EQ(hall->Upgrade_Crystal, 0u);
}

TEST_F(Tables, of_repeated_ids_the_first_skill_and_the_last_summon_count) {
    ship("qz_data/Skill.xml",
         "<S BufferAppend='1234567890123456789012345678901234567890'>"
         "<s Id='20' Mark='2' Lvl='1' BufferType='1,2' BufferValue='30' Race='1,8,9' Width='5'/>"
         "<s Id='20' Mark='9' Lvl='9'/><s Id='11' Mark='2' Lvl='1' BufferType='1,2,3,4,5' Summons='7'/></S>");
    ship("qz_data/Summon.xml", "<S><s ID='7' HeroID='1'/><s ID='7' HeroID='2'/></S>");
    const T_SkillInfo* skill = skillTables().GetSkillInfo(20);
    ASSERT_TRUE(skill);
    EXPECT_EQ(skill->Mark, 2);
    EXPECT_EQ(skill->BufferValue[1], 30);
    EXPECT_EQ(skill->BufferValue[2], 0);
    EXPECT_EQ(skill->RaceMask, 129);
    EXPECT_EQ(skill->HalfWidth, 3);
    EXPECT_EQ(skillTables().GetSkillInfo(2, 1)->Id, 11);  // the lowest id of the level
    EXPECT_EQ(skillTables().GetSkillInfo(11)->BufferCount, 4);
    EXPECT_EQ(skillTables().GetSummonInfo(7)->HeroID, 2);
    EXPECT_EQ(skillTables().GetBufferAppend(31), 2);
    EXPECT_EQ(skillTables().GetBufferAppend(32), 0);
}

TEST_F(Tables, spell_levels_start_at_1_and_displayed_values_may_have_gaps) {
    ship("qz_data/Magic.xml",
         "<M><m SkillID='3' Hide='2' Display='3,,5'><l Gold='10'/><l Gold='20'/></m>"
         "<m SkillID='4' Hide='1' Display=''/></M>");
    ASSERT_TRUE(magicTables().GetMagicInfo(3));
    EXPECT_FALSE(magicTables().GetMagicInfo(3)->Hide);
    EXPECT_EQ(magicTables().GetMagicInfo(3)->Display, (std::vector<int32_t>{3, 0, 5}));
    EXPECT_EQ(magicTables().GetMagicLvlInfo(3, 2)->Gold, 20);
    EXPECT_EQ(magicTables().GetMagicLvlInfo(3, 0), nullptr);
    EXPECT_EQ(magicTables().GetMagicLvlInfo(3, 3), nullptr);
    EXPECT_TRUE(magicTables().GetMagicInfo(4)->Hide);
    EXPECT_TRUE(magicTables().GetMagicInfo(4)->Display.empty());
}

TEST_F(Tables, items_are_found_by_id_and_ranks_by_battle_power) {
    ship("qz_data/QZitem.xml",
         "<I CashCost2='90'><g TypeId='3'><i Id='3001' Icon='a1'/></g><g TypeId='7'><i Id='9'/></g>"
         "<g TypeId='99'><i Id='1' Name='40' CostCash='10'/></g></I>");
    ship("qz_data/Rank.xml",
         "<R><r Might='100' TitleID2='5'/><r Might='500' TitleID1='6' Reward1='1,0,3' "
         "GiftPackage='9,16,2;1,0,500' Price='30'/></R>");
    int32_t counter = 30;
    db->InitData(counter);
    ASSERT_TRUE(itemTables().GetItemDBInfo(3001));
    EXPECT_EQ(itemTables().GetItemDBInfo(3001)->IconPath, "icon/Posy/a1.png");
    EXPECT_EQ(itemTables().GetItemDBInfo(3001)->ItemType, -1);
    EXPECT_EQ(itemTables().GetItemDBInfo(9), nullptr);
    ASSERT_EQ(itemTables().bagSteps().size(), 1u);
    EXPECT_EQ(itemTables().drawPrice(true), 90);

    EXPECT_EQ(itemTables().GetNobilityInfoByBattlePower(0)->index, 0);
    EXPECT_EQ(itemTables().GetNobilityInfoByBattlePower(5000)->index, 1);
    EXPECT_TRUE(itemTables().GetNobilityInfo(0)->features.empty());
    EXPECT_EQ(itemTables().GetNobilityInfo(1)->features[0].Reward, (std::vector<int32_t>{1, 3}));
    EXPECT_EQ(itemTables().GetNobilityInfo(1)->package[0].goods[1].amount, 500);
    EXPECT_EQ(itemTables().GetNobilityInfo(2), nullptr);
}

TEST_F(Tables, bonuses_of_heroes_add_up_over_their_levels) {
    ship("qz_data/HeroFate.xml",
         "<F><Fate Type='4' Maxlv='3'><Hero Map='1' HeroMark='21'/>"
         "<Lv Lv='1' GS='5' Fate='9' NeedOne='1,0,3'/><Lv Lv='2' GS='6'/><Lv Lv='3' GS='7' Fate='9'/>"
         "<Lv Lv='4' GS='8'/></Fate></F>");
    ship("qz_data/TopLevel.xml", "<T><t ID='1' HP='10'/><t ID='2' Attack='5'/><t ID='3' HP='7' GS='4'/></T>");
    ship("qz_data/Petadd.xml",
         "<P><p ID='2'><l Lv='1' Number1='1'/><l Lv='5' Number1='2'/><l Lv='10'/></p></P>");
    ship("qz_data/SkinUp.xml", "<S><s SkinId='5'><l Lv='1' Hp='10'/><l Lv='3' Hp='20'/></s></S>");
    ship("qz_data/BuildSkinUp.xml",
         "<B TalenBuildingId='10,11'><g Type='99'><t TypeMark='1'/><t TypeMark='2' SumLv='0'/>"
         "<t TypeMark='2' SumLv='10' SkillLv='3'/><t TypeMark='2' SumLv='20'/></g></B>");
    ASSERT_TRUE(heroFateTables().GetHeroFateLvVec(21));
    ASSERT_EQ(heroFateTables().GetHeroFateLvVec(21)->size(), 3u);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 3)->power, 18);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 3)->Fate, 0);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 1)->Fate, 9);
    EXPECT_EQ(heroFateTables().GetHeroFateInfo(0), nullptr);

    uint32_t sums[7];
    heroBonusTables().GetHeroTopLevelAttr(sums, 3);
    EXPECT_EQ(sums[0], 17u);
    EXPECT_EQ(sums[1], 5u);
    EXPECT_EQ(heroBonusTables().GetVecTopLevelByLvl(99).size(), 3u);

    EXPECT_EQ(petTables().GetPetAddLvl(2, 7)->Number1, 2);
    EXPECT_EQ(petTables().GetPetAddLvl(2, 0), nullptr);
    EXPECT_TRUE(heroSkinTables().GetHeroSkinUpgradeAttrValue(sums, {{5, 2}, {99, 9}}));
    EXPECT_EQ(sums[0], 10u);
    EXPECT_EQ(homeTables().GetBuildSkinTalenInfo(2, 15)->SkillLv, 3);
    EXPECT_FALSE(homeTables().IsTalenBuildingId(12));
    EXPECT_EQ(homeTables().GetBuildSkinTalenInfoByLvl(0, 0), nullptr);
}

TEST_F(Tables, tables_without_any_values_still_load) {
    int32_t counter = 0;
    ship("font/lang.xml", "<L/>");
    for (int id = 0; id <= StaticDB::lastTable; ++id)
        if (std::string file = db->fileOf(id); !file.empty())
            ship(file, "<R><a/><List/><Level/><LevelUp/><Fate><Hero/><Lv/></Fate><a><b/><b><c/></b></a></R>");
    while (!db->InitData(counter)) {
    }
    for (uint8_t level : {0, 1, 200}) {
        for (uint16_t id : {0, 1, 211, 65535}) {
            heroTables().GetHeroSkillUpgradeExp(id, level);
            petTables().GetPetSkillUpgradeExp(id, level);
            gearTables().GetConsumeItemInfo(id);
            buildingTables().GetBuildLvlInfo(id, level);
            soulArmsTables().GetSoulArmsRefinePower(id);
        }
        EXPECT_EQ(soulArmsTables().GetSoulArmsLockCash(level), 0);
    }
    EXPECT_TRUE(buildingTables().GetBuildInfo(0));
}

// Game and server compute these with the same code, so that no other test would notice a mistake.
TEST(SharedRules, times_and_prices_follow_their_formulas) {
    EXPECT_EQ(trainingSeconds(100, 20), 80);
    EXPECT_EQ(reviveSeconds(39), 390);
    EXPECT_EQ(reviveSeconds(40, 50), 300);
    EXPECT_EQ(nextRivalPrice(10'000), 150);
    EXPECT_EQ(nextRivalPrice(100'000), 500);
    EXPECT_EQ(secondsToFlame(900), 100);
    EXPECT_EQ(secondsToFlame(0), 90);
}

}  // namespace
