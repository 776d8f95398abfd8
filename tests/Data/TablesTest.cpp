// How the tables read their files: lists, defaults, repeated ids, and the results for levels that don't
// exist.
#include <array>
#include <cstring>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "engine/files/Files.h"
#include "tests/Data/OwnTables.h"

namespace {

using Tables = OwnTables;

// --- Heroes

enum Hero : uint16_t { Blue = 211, Purple = 241, Guide = 571, Unknown = 212 };
const char* threeHeroes = R"(<Heroes TakeHeroCash='120'>
    <H Id='211' Quality='1' MaxLvl='60' Natural='3,x,5,6,7' Icon_s='icon/hero/a_very_long_name_indeed_211.png'/>
    <H Id='241' Quality='2' MaxLvl='3' MP_gain='65536' Attack_Speed='0' Attack_Sound='-4'/>
    <H Id='571' Race='12' MaxLvl='60'/></Heroes>)";
constexpr size_t IconLength = sizeof T_HeroInfo().Icon_s - 1;

TEST_F(Tables, values_that_make_no_sense_are_replaced) {
    ship("qz_data/Hero.xml", threeHeroes);
    const T_HeroInfo* blue = heroTables().GetHeroInfo(Blue);
    ASSERT_TRUE(blue);
    EXPECT_EQ(std::to_array(blue->Natural), (std::array<uint16_t, 4>{3, 5, 6, 7}));  // without the `x`
    EXPECT_EQ(std::strlen(blue->Icon_s), IconLength);                                // a longer name is cut
    const T_HeroInfo* purple = heroTables().GetHeroInfo(Purple);
    constexpr T_HeroInfo usual;
    EXPECT_EQ(purple->MP_gain, usual.MP_gain);  // 65536 is 0 in 16 bits
    EXPECT_EQ(purple->Attack_Speed, usual.Attack_Speed);
    EXPECT_EQ(purple->Attack_Sound, usual.Attack_Sound);
    EXPECT_FALSE(heroTables().GetHeroInfo(Unknown));
}

TEST_F(Tables, heroes_are_read_from_the_cache_if_their_file_is_damaged) {
    ship("qz_data/Hero.xml", threeHeroes);
    const size_t header = sizeof StaticDB().heroHeader();
    ASSERT_TRUE(StaticDB().GetHeroInfo(Blue));  // writes the cache
    std::string cache = engine::readFile(engine::writablePath() + "qz_data/Hero.data").value_or("");
    ASSERT_EQ(cache.size(), header + 3 * sizeof(T_HeroInfo));

    ship("qz_data/Hero.xml", "<Heroes><H Id=");
    // The cache is damaged, too: the names of the first hero's pictures have no end, and something follows.
    std::fill_n(&cache[header + offsetof(T_HeroInfo, Icon_s)], 2 * (IconLength + 1), 'x');
    write("qz_data/Hero.data", cache + std::string(50, '?'));
    StaticDB second;
    ASSERT_TRUE(second.GetHeroInfo(Guide));
    EXPECT_EQ(second.heroes().size(), 3u);
    EXPECT_EQ(second.heroHeader().TakeHeroCash, 120);
    EXPECT_EQ(std::strlen(second.GetHeroInfo(Blue)->Icon_s), IconLength);
    EXPECT_EQ(StaticDB_Consortia::Instance()->GetGuideHeroInfo(Guide), second.GetHeroInfo(Guide));
}

TEST_F(Tables, heroes_rise_by_experience_up_to_their_highest_level) {
    ship("qz_data/Hero.xml", threeHeroes);
    ship("qz_data/HeroLevels.xml", "<L Num='4'><List0 Exp='100'/><List1 Exp='300'/><List3 Exp='900'/></L>");
    const struct {
        uint16_t hero;
        uint32_t experience;
        int level;
    } cases[] = {{Blue, 0, 1},   {Blue, 299, 2},       {Blue, 300, 3},
                 {Blue, 900, 4}, {Purple, 100'000, 3}, {Unknown, 5, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(heroTables().GetHeroLevel(c.hero, c.experience), c.level) << c.hero << " " << c.experience;
    for (auto [level, experience] : {std::pair(0, 0u), {1, 100}, {2, 300}})
        EXPECT_EQ(heroTables().GetHeroUpgradeExp(Blue, uint8_t(level)), experience) << level;
}

TEST_F(Tables, skills_of_better_heroes_need_more_experience) {
    ship("qz_data/Hero.xml", threeHeroes);
    ship("qz_data/HeroSkillLevels.xml",
         "<S Quality_Blue='1.5' Quality_Purple='2'><a Exp='10'/><a Exp='31'/><a Exp='50'/><a Exp='0'/></S>");
    constexpr auto toThird = uint32_t(31 * 1.5);
    EXPECT_EQ(heroTables().GetHeroSkillUpgradeExp(Blue, 2), toThird);
    EXPECT_EQ(heroTables().GetHeroSkillLevel(Blue, toThird), 3);
    EXPECT_EQ(heroTables().GetHeroMaxSkillExp(Purple), 50u * 2);
}

TEST_F(Tables, guild_heroes_have_levels_of_their_own) {
    ship("qz_data/Hero.xml", threeHeroes);
    ship("qz_data/Donate.xml", R"(<D>
        <Level Num='9'><List0 Exp='5'/><List1 Exp='6'/></Level>
        <SkillLevel><a Exp='7'/><a Exp='0'/></SkillLevel>
        <Donate Num='3'><Cycle><Blue SkillExp='4'><List ID='8' Demand='1,0,70'/></Blue></Cycle></Donate></D>)");
    EXPECT_EQ(heroTables().GetHeroLevel(Guide, 5), 2);
    EXPECT_EQ(heroTables().GetHeroSkillLevel(Guide, 7), 2);
    EXPECT_EQ(heroTables().GetHeroMaxSkillExp(Guide), 7u);
    const auto* donation = StaticDB_Consortia::Instance()->GetGuildDonateSingleConfig(8);
    ASSERT_TRUE(donation);
    EXPECT_EQ(donation->quality, 1);
    EXPECT_EQ(donation->Demand, (TypeResInfo{CostMoney, 0, 70}));
}

// --- Buildings

TEST_F(Tables, requirements_of_buildings_are_read_up_to_the_first_damaged_one) {
    ship("qz_data/Building.xml", R"(<B><b Id='8' Condition='2:{1,1,5};3:{1,1,8}{9,2,1};4:{1,1'/></B>)");
    const T_BuildInfo* tower = buildingTables().GetBuildInfo(Houses::SlingerTower);
    ASSERT_TRUE(tower);
    ASSERT_EQ(tower->Conditions.size(), 2u);
    EXPECT_EQ(tower->Conditions.at(2)[0].Lvl, 5);
    EXPECT_EQ(tower->Conditions.at(3)[1].BuildId, 9);
    EXPECT_EQ(tower->Conditions.at(3)[1].Num, 2);
}

TEST_F(Tables, levels_of_buildings_count_from_1) {
    ship("qz_data/Building.xml", R"(<B Thread2='50'><b Id='8'>
        <l Lvl='1' Upgrade_item='3001,5' Upgrade_Condition='1,3;7,2;' War_Type='2' AOE_Type='3'
           Defense_Numerical='12.7' Number_Of_Buildings='4,2;5,3'/>
        <l Upgrade_item='3001,5,6'/></b></B>)");
    constexpr uint16_t tower = Houses::SlingerTower;
    for (auto [level, exists] : {std::pair(0, false), {1, true}, {2, true}, {3, false}})
        EXPECT_EQ(buildingTables().GetBuildLvlInfo(tower, uint8_t(level)) != nullptr, exists) << level;

    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(tower, 1);
    EXPECT_EQ(first->UpgradeItemNum, 5);
    EXPECT_EQ(first->UpgradeCondition.size(), 2u);
    EXPECT_EQ(first->WarAoeType, 23);  // the digits of `War_Type` and `AOE_Type`
    EXPECT_EQ(first->Defense_Numerical, 12);
    EXPECT_EQ(buildingTables().GetBuildLvlInfo(tower, 2)->UpgradeItemId, 0);  // three numbers aren't an item
    // The building whose levels say how many buildings a town can have.
    EXPECT_EQ(buildingTables().buildingOfCounts(), buildingTables().GetBuildInfo(tower));
}

TEST_F(Tables, builders_without_a_price_cannot_be_bought) {
    ship("qz_data/Building.xml", "<B Thread2='50'/>");
    buildingTables().GetBuildInfo(Houses::GreatLamp);  // reads the file
    constexpr int unpayable = 9'999'999;
    EXPECT_EQ(buildingTables().GetAddQueueCredit(0), 50);
    EXPECT_EQ(buildingTables().GetAddQueueCredit(1), unpayable);
}

TEST_F(Tables, ids_of_guild_buildings_follow_those_of_town_buildings) {
    ship("qz_data/Building.xml", "<B/>");
    ship("qz_data/ConsortiaHomes.xml",
         "<C><b Id='5'><l Upgrade_Condition='3,2;4,1' Upgrade_Crystal='9'/></b></C>");
    const T_BuildLvlInfo* flagpole = buildingTables().GetBuildLvlInfo(LastHomeBuilding + 5, 1);
    ASSERT_TRUE(flagpole);
    EXPECT_EQ(flagpole->UpgradeCondition[0].First, LastHomeBuilding + 3);
    EXPECT_EQ(flagpole->UpgradeCondition[1].Second, 1);
    EXPECT_EQ(flagpole->Upgrade_Crystal, 0u);  // guilds pay with their wealth
}

// --- Skills and spells

TEST_F(Tables, if_an_id_is_repeated_the_first_skill_but_the_last_summon_is_used) {
    ship("qz_data/Skill.xml", R"(<S>
        <s Id='20' Mark='2' Lvl='1'/>
        <s Id='20' Mark='9' Lvl='9'/>
        <s Id='11' Mark='2' Lvl='1' Summons='7'/></S>)");
    ship("qz_data/Summon.xml", "<S><s ID='7' HeroID='1'/><s ID='7' HeroID='2'/></S>");
    EXPECT_EQ(skillTables().GetSkillInfo(20)->Mark, 2);
    EXPECT_EQ(skillTables().GetSkillInfo(2, 1)->Id, 11);  // the lowest id of this level
    EXPECT_EQ(skillTables().GetSummonInfo(7)->HeroID, 2);
}

TEST_F(Tables, a_skill_has_up_to_four_buffs_and_missing_values_repeat_the_last) {
    ship("qz_data/Skill.xml", R"(<S BufferAppend='1234567890123456789012345678901234567890'>
        <s Id='20' BufferType='1,2' BufferValue='30' Race='1,8,9' Width='5'/>
        <s Id='11' BufferType='1,2,3,4,5'/></S>)");
    const T_SkillInfo* skill = skillTables().GetSkillInfo(20);
    ASSERT_TRUE(skill);
    EXPECT_EQ(std::to_array(skill->BufferValue), (std::array<int32_t, 4>{30, 30, 0, 0}));
    EXPECT_EQ(skill->RaceMask, 0b1000'0001);  // there is no race 9
    EXPECT_EQ(skill->HalfWidth, 3);
    EXPECT_EQ(skillTables().GetSkillInfo(11)->BufferCount, 4);
    // `BufferAppend` has a digit for each type of buff, up to type 31.
    for (auto [type, adds] : {std::pair(0, 1), {31, 2}, {32, 0}})
        EXPECT_EQ(skillTables().GetBufferAppend(type), adds) << type;
}

TEST_F(Tables, levels_of_spells_count_from_1_and_displayed_values_may_have_gaps) {
    ship("qz_data/Magic.xml", R"(<M>
        <m SkillID='3' Hide='2' Display='3,,5'><l Gold='10'/><l Gold='20'/></m>
        <m SkillID='4' Hide='1' Display=''/></M>)");
    ASSERT_TRUE(magicTables().GetMagicInfo(3));
    EXPECT_FALSE(magicTables().GetMagicInfo(3)->Hide);
    EXPECT_EQ(magicTables().GetMagicInfo(3)->Display, (std::vector<int32_t>{3, 0, 5}));
    EXPECT_TRUE(magicTables().GetMagicInfo(4)->Hide);
    EXPECT_TRUE(magicTables().GetMagicInfo(4)->Display.empty());
    EXPECT_FALSE(magicTables().GetMagicLvlInfo(3, 0));
    EXPECT_EQ(magicTables().GetMagicLvlInfo(3, 2)->Gold, 20);
    EXPECT_FALSE(magicTables().GetMagicLvlInfo(3, 3));
}

// --- Items and ranks

TEST_F(Tables, some_groups_in_the_items_file_contain_no_items) {
    ship("qz_data/QZitem.xml", R"(<I CashCost2='90'>
        <g TypeId='3'><i Id='3001' Icon='a1'/></g>
        <g TypeId='7'><i Id='9'/></g>
        <g TypeId='99'><i Id='1' Name='40' CostCash='10'/></g></I>)");
    int32_t itemTable = 30;   // the table's number in ItemTables.cpp
    db->InitData(itemTable);  // unlike other tables, items aren't read when they are first needed
    const T_ItemInfo* inscription = itemTables().GetItemDBInfo(3001);
    ASSERT_TRUE(inscription);
    EXPECT_EQ(inscription->IconPath, "icon/Posy/a1.png");
    EXPECT_EQ(inscription->ItemType, -1);
    EXPECT_FALSE(itemTables().GetItemDBInfo(9));
    EXPECT_EQ(itemTables().bagSteps().size(), 1u);  // group 99 has the sizes of the bag
    constexpr bool ten = true;
    EXPECT_EQ(itemTables().drawPrice(ten), 90);
}

TEST_F(Tables, a_players_rank_depends_on_his_battle_power) {
    ship("qz_data/Rank.xml", R"(<R>
        <r Might='100' TitleID2='5'/>
        <r Might='500' TitleID1='6' Reward1='1,0,3' GiftPackage='9,16,2;1,0,500' Price='30'/></R>)");
    for (auto [power, rank] : {std::pair(0, 0), {5'000, 1}})
        EXPECT_EQ(itemTables().GetNobilityInfoByBattlePower(power)->index, rank) << power;
    EXPECT_FALSE(itemTables().GetNobilityInfo(2));

    EXPECT_TRUE(itemTables().GetNobilityInfo(0)->features.empty());  // `TitleID1` is missing
    const T_NobilityInfo* second = itemTables().GetNobilityInfo(1);
    EXPECT_EQ(second->features[0].Reward, (std::vector<int32_t>{1, 3}));
    EXPECT_EQ(second->package[0].goods[1], (RewardInfo{RewardMoney, 0, 500}));
}

// --- Bonuses

TEST_F(Tables, the_bonuses_of_a_fates_levels_add_up) {
    ship("qz_data/HeroFate.xml", R"(<F><Fate Type='4' Maxlv='3'><Hero Map='1' HeroMark='21'/>
        <Lv Lv='1' GS='5' Fate='9' NeedOne='1,0,3'/>
        <Lv Lv='2' GS='6'/>
        <Lv Lv='3' GS='7' Fate='9'/>
        <Lv Lv='4' GS='8'/></Fate></F>)");
    ASSERT_TRUE(heroFateTables().GetHeroFateLvVec(21));
    EXPECT_EQ(heroFateTables().GetHeroFateLvVec(21)->size(), 3u);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 3)->power, 5 + 6 + 7);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 1)->Fate, 9);
    EXPECT_EQ(heroFateTables().GetHeroFateLvInfoByType(4, 3)->Fate, 0);  // 0, since this is the highest level
    EXPECT_FALSE(heroFateTables().GetHeroFateInfo(0));
}

TEST_F(Tables, the_bonuses_of_peak_levels_add_up) {
    ship("qz_data/TopLevel.xml", "<T><t ID='1' HP='10'/><t ID='2' Attack='5'/><t ID='3' HP='7' GS='4'/></T>");
    uint32_t sums[HeroBonusCount];
    heroBonusTables().GetHeroTopLevelAttr(sums, 3);
    EXPECT_EQ(sums[BonusHP], 10u + 7);
    EXPECT_EQ(sums[BonusAttack], 5u);
    EXPECT_EQ(heroBonusTables().GetVecTopLevelByLvl(99).size(), 3u);
}

TEST_F(Tables, pets_and_skins_have_the_bonus_of_the_last_level_reached) {
    ship("qz_data/Petadd.xml",
         "<P><p ID='2'><l Lv='1' Number1='1'/><l Lv='5' Number1='2'/><l Lv='10'/></p></P>");
    EXPECT_FALSE(petTables().GetPetAddLvl(2, 0));
    EXPECT_EQ(petTables().GetPetAddLvl(2, 7)->Number1, 2);

    ship("qz_data/SkinUp.xml", "<S><s SkinId='5'><l Lv='1' Hp='10'/><l Lv='3' Hp='20'/></s></S>");
    constexpr uint16_t skin = 5, unknownSkin = 99;
    uint32_t sums[HeroBonusCount];
    EXPECT_TRUE(heroSkinTables().GetHeroSkinUpgradeAttrValue(sums, {{skin, 2}, {unknownSkin, 9}}));
    EXPECT_EQ(sums[BonusHP], 10u);
}

TEST_F(Tables, talents_of_building_skins_depend_on_the_sum_of_their_levels) {
    ship("qz_data/BuildSkinUp.xml", R"(<B TalenBuildingId='10,11'><g Type='99'>
        <t TypeMark='1'/>
        <t TypeMark='2' SumLv='0'/>
        <t TypeMark='2' SumLv='10' SkillLv='3'/>
        <t TypeMark='2' SumLv='20'/></g></B>)");
    EXPECT_EQ(homeTables().GetBuildSkinTalenInfo(2, 15)->SkillLv, 3);
    EXPECT_FALSE(homeTables().GetBuildSkinTalenInfoByLvl(0, 0));
    for (auto [building, hasTalents] : {std::pair(10, true), {12, false}})
        EXPECT_EQ(homeTables().IsTalenBuildingId(building), hasTalents) << building;
}

// --- All tables

TEST_F(Tables, tables_without_any_values_still_load) {
    ship("font/lang.xml", "<L/>");
    for (int id = 0; id <= db->lastTable(); ++id)
        if (std::string file = db->fileOf(id); !file.empty())
            ship(file, "<R><a/><List/><Level/><LevelUp/><Fate><Hero/><Lv/></Fate><a><b/><b><c/></b></a></R>");
    loadAll();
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
