// Heroes of the sample tables, with values calculated by hand.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/HeroFate/FateScore.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "tests/support/GameTest.h"

namespace {

// Ids of inscriptions, each a line of a verse (assets/tables/gear.xml).
constexpr uint16_t lineOf(int verse, int line, int level) {
    return uint16_t(3000 + 100 * verse + 10 * line + level);
}
constexpr uint16_t Line = lineOf(1, 1, 1), OtherLine = lineOf(1, 2, 1), Rune = 4011;

struct HeroTest : GameTest {
    std::vector<Hero*> made;

    Hero* make(uint16_t kind) {
        made.push_back(static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, kind)));
        return made.back();
    }
    ~HeroTest() override {
        for (Hero* hero : made) GameObjectManager::Instance()->DestoryObject(hero);
    }
};

TEST_F(HeroTest, values_grow_with_the_level) {
    Hero* marta = make(MartaRye);
    ASSERT_TRUE(marta);
    marta->SetLvl(1);
    EXPECT_EQ(marta->GetAttack(), 60);
    EXPECT_EQ(marta->GetMaxHP(), 900);
    marta->SetLvl(10);
    EXPECT_EQ(marta->GetAttack(), 105);
    EXPECT_EQ(marta->GetAttr(AttrMaxHP), 1620);
    EXPECT_EQ(marta->GetAttr(AttrEnd), 0);

    // Calculates the battle power step by step.
    const T_HeroInfo& row = *marta->GetHeroInfo();
    marta->SetSkillLvl(3);
    ASSERT_NE(marta->GetSkillId(), 0);
    const float learnt = 3 * row.SkillLv_Type + float(row.Lv_Type * 10 * row.Lv_Kind / 100.0);
    const float quality = float(row.Quality_Kind * row.Quality_Type / 100.0);
    const float speed = float(row.Move_Speed / 180.0 * 10 * row.Speed_Type);
    EXPECT_GT(marta->GetPower(), 0);
    EXPECT_EQ(marta->GetPower(), int(learnt * quality + speed));
    marta->SetTalentID(talentTables().GetTalentInfo(1) ? 1 : 11);
    EXPECT_EQ(marta->GetPower(), int(learnt * quality + speed + float(marta->GetTalentBattlePower())));
    marta->SetSkillLvl(200);  // there is no such skill
    EXPECT_EQ(marta->GetPower(), 0);
}

// A hero's fate adds to the highest skill level that he can learn.
TEST_F(HeroTest, the_highest_fate_gives_a_hero_the_highest_skill_level) {
    login();  // loads the texts
    int families = 0;
    for (uint8_t map : Player_HeroFate::maps())
        for (const auto& [mark, fate] : *heroFateTables().GetHeroFateByMap(map)) {
            ++families;
            for (const T_HeroInfo* kind = Player_HeroFate::GetHeroInfoByHeroMark(mark); kind;
                 kind = kind->NextID ? heroTables().GetHeroInfo(uint16_t(kind->NextID)) : nullptr) {
                SCOPED_TRACE(kind->Id);
                Hero* hero = make(kind->Id);
                hero->SetSkillExp(UINT32_MAX);
                EXPECT_TRUE(Player_HeroFate::hasLevelsLeft(*hero));
                hero->SetFateLvl(Player_HeroFate::GetMaxLv(mark));
                EXPECT_FALSE(Player_HeroFate::hasLevelsLeft(*hero));
                EXPECT_GT(hero->GetSkillLvlAll(), hero->GetSkillLvl());
                const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->GetSkillId());
                ASSERT_TRUE(skill);
                EXPECT_EQ(skill->Lvl, hero->GetSkillLvlAll());
                EXPECT_NE(GetTextInfo(uint32_t(skill->TextId)), "");
            }
        }
    EXPECT_EQ(families, 10);
}

TEST_F(HeroTest, fate_points_depend_on_a_heros_progress_and_quality) {
    const T_HeroInfo& marta = *heroTables().GetHeroInfo(MartaRye);
    ASSERT_EQ(marta.Quality + marta.Awake, 1);  // everything counts half for this quality
    const uint16_t talent = 13;                 // of the third level
    const FateMerits merits{.level = 20, .skillLevel = 3, .verses = 8, .talents = {talent, 0}};
    EXPECT_EQ(fatePoints(marta, merits), (20 + 10 * 3 + 3 * 8 + 10 * 3) / 2);
}

TEST_F(HeroTest, a_rune_replaces_the_four_lines_of_a_verse) {
    Hero* hero = make(MartaRye);
    EXPECT_EQ(hero->HasPosys(), NothingWritten);
    hero->InlayPosyId(0, 11);
    hero->InlayPosyId(1, 12);
    hero->InlayPosyId(4, 13);
    EXPECT_EQ(hero->HasPosys(), LinesWritten);
    hero->InlayPosyId(2, 4100);
    EXPECT_EQ(hero->GetPosys(), (std::array<uint16_t, 4>{4100, 0, 0, 0}));
    EXPECT_EQ(hero->HasPosys(), RuneWritten);
    hero->InlayPosyId(1, 13);
    EXPECT_EQ(hero->GetPosys(), (std::array<uint16_t, 4>{0, 13, 0, 0}));
    EXPECT_TRUE(hero->HasPosysById(13));
    EXPECT_EQ(hero->GetPosyIdByIndex(4), 0);

    hero->SetPosyInfo(0, Line, OtherLine, 0, 0);
    EXPECT_EQ(hero->GetAttackAdd(), 20 + 8);
    EXPECT_EQ(hero->GetHpAdd(), 60 + 200);
    hero->SetPosyInfo(2, Rune, 0, 0, 0);
    EXPECT_EQ(hero->GetAttackAdd(), 1'470 + 2 * 6);
}

TEST_F(HeroTest, the_bonus_of_a_verse_depends_on_its_lowest_line) {
    constexpr uint16_t fiveStars = 215;
    constexpr uint8_t master = 9, beginner = 1;  // levels of versecraft; a beginner can't write a whole verse
    constexpr uint16_t first = lineOf(1, 1, 3), lowest = lineOf(1, 2, 2), third = lineOf(1, 3, 4),
                       fourth = lineOf(1, 4, 3), ofAnotherVerse = lineOf(2, 2, 2);
    Hero* hero = make(fiveStars);
    ASSERT_TRUE(hero);
    hero->SetPosyInfo(master, first, lowest, third, fourth);
    ASSERT_TRUE(hero->GetEquipmentLvlInfoAdd());
    EXPECT_EQ(hero->GetEquipmentLvlInfoAdd()->Id, lowest);
    hero->SetPosyInfo(master, first, ofAnotherVerse, third, fourth);
    EXPECT_FALSE(hero->GetEquipmentLvlInfoAdd());
    hero->SetPosyInfo(beginner, first, lowest, third, fourth);
    EXPECT_FALSE(hero->GetEquipmentLvlInfoAdd());
}

TEST_F(HeroTest, a_heros_team_and_position_are_stored_in_one_byte) {
    Hero* hero = make(MartaRye);
    hero->lineup = 25;
    EXPECT_EQ(std::pair(hero->GetHeroTeamId(), hero->GetHeroTeamPosId()), std::pair(2, 4));
    hero->SetHeroTeamId(2, 0);
    EXPECT_EQ(hero->lineup, 25);
    hero->SetHeroTeamId(1, 8);
    EXPECT_EQ(std::pair(hero->GetHeroTeamId(), hero->GetHeroTeamPosId()), std::pair(1, 8));
    hero->SetHeroTeamId(1, 19);
    EXPECT_EQ(std::pair(hero->GetHeroTeamId(), hero->GetHeroTeamPosId()), std::pair(0, 0));
}

TEST_F(HeroTest, bonuses_of_skins_and_soul_arms_add_up) {
    Hero* hero = make(FennRushlight + 2);
    hero->SetHeroSkinAttrAdd({100, 10, 1, 2, 3, 4, 5});
    EctypeSoulArms arms{.id = 1, .skill = 7, .level = 3, .refineCount = 200, .refines = {1, 1, 1, 1, 1, 1}};
    hero->SetSoulArmsInEctype(arms);
    const SoulArmsLVInfo* level = soulArmsTables().GetSoulArmsLVInfo(3);
    const SoulArmsRefineAttrbute* refine = soulArmsTables().GetSoulArmsRefrineAttributeByID(1);
    ASSERT_TRUE(level && refine);
    EXPECT_EQ(hero->GetAttr(AttrAttackAdd), 10 + level->Attack + 6 * refine->Attack);
    EXPECT_EQ(hero->GetAttr(AttrDodgeAdd), 3 + 6 * refine->Dodge);
    EXPECT_EQ(hero->GetAttr(AttrDodge), 3 + 6 * refine->Dodge + hero->GetHeroInfo()->Dodge);
    EXPECT_EQ(hero->GetSoulArmsId(), 7);

    hero->SetLvl(12);
    hero->locked = true;
    Hero* copy = hero->Clone();
    made.push_back(copy);
    EXPECT_EQ(copy->GetAttr(AttrAttackAdd), hero->GetAttr(AttrAttackAdd));
    EXPECT_EQ(copy->GetLvl(), 12u);
    EXPECT_FALSE(copy->locked);
    hero->SetSoulArmsInEctype({});
    EXPECT_FALSE(hero->IsEquipSoulArms());
    EXPECT_TRUE(copy->IsEquipSoulArms());
}

// A hero has his family's bonuses, whether he or they arrive first.
TEST_F(HeroTest, a_hero_has_the_bonuses_of_his_family) {
    constexpr uint16_t FeastDay = 2111, Snail = 40001;
    player->Init();
    player->SetUserId(5);
    MSG_RESP_HEROINFOEX heroes{.count = 1, .userId = 5, .heroes = {{.kind = MartaRye, .id = 7}}};
    receive(MSG_RESP_NEW_HEROSKINUP_INFO{.count = 1, .last = 1, .userId = 5, .skins = {{FeastDay, 3, 0}}});
    receive(MSG_RESP_PROTECTORS_INFO{.levels = {4, 0, 0}});
    receive(MSG_RESP_PETINFO{.count = 1, .userId = 5, .pets = {{.id = Snail, .level = 1, .hero = 7}}});
    receive(heroes);
    receive(MSG_RESP_HEROFATE_INFO{
        .pages = 1, .page = 1, .fateCount = 1, .fates = {{.map = 1, .level = 2, .hero = 213, .value = 90}}});
    const Hero* marta = player->GetHeroById(7);
    ASSERT_TRUE(marta);
    EXPECT_EQ(marta->GetAttackAdd(), 60 + (10 + 20 + 30) + 2 * 20);
    EXPECT_EQ(marta->companion, player->GetPetDateById(Snail));

    for (int level = 5; level <= 7; ++level) receive(MSG_RESP_PROTECTOR_UPGRADE{.head = {4205}, .race = 1});
    EXPECT_EQ(marta->GetAttackAdd(), 60 + 60 + 3 * 20);
    receive(MSG_RESP_PET_POSSESSION_HERO{.count = 1, .pets = {{.id = Snail, .level = 1}}});
    EXPECT_FALSE(marta->companion);

    heroes.heroes[0].id = 8;
    receive(heroes);
    EXPECT_EQ(player->GetHeroById(8)->GetAttackAdd(), marta->GetAttackAdd());
    player->Init();
    EXPECT_EQ(player->GetProtectorLvl(1), 0);
}

}  // namespace
