// Heroes of the sample tables, with values calculated by hand.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SkillTables.h"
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
    ~HeroTest() override {
        for (Hero* hero : made) GameObjectManager::Instance()->DestoryObject(hero);
    }
    Hero* make(uint16_t kind) {
        made.push_back(static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, kind)));
        return made.back();
    }

    std::vector<Hero*> made;  // deleted at the end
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
}

TEST_F(HeroTest, battle_power_counts_levels_quality_speed_and_talent) {
    constexpr uint8_t level = 10, skillLevel = 3;
    constexpr uint16_t talent = 11;
    Hero* marta = make(MartaRye);
    ASSERT_TRUE(marta);
    const T_HeroInfo& row = *marta->GetHeroInfo();
    marta->SetLvl(level);
    marta->SetSkillLvl(skillLevel);
    ASSERT_NE(marta->GetSkillId(), 0);
    const float learnt = skillLevel * row.SkillLv_Type + float(row.Lv_Type * level * row.Lv_Kind / 100.0);
    const float quality = float(row.Quality_Kind * row.Quality_Type / 100.0);
    const float speed = float(row.Move_Speed / 180.0 * 10 * row.Speed_Type);
    EXPECT_GT(marta->GetPower(), 0);
    EXPECT_EQ(marta->GetPower(), int(learnt * quality + speed));
    marta->SetTalentID(talent);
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

TEST_F(HeroTest, each_source_of_fate_points_has_a_maximum) {
    const Hero* hero = make(MartaRye);
    for (int source = FateOfLevel; source < FateTypes; ++source)
        EXPECT_GT(Player_HeroFate::Instance()->GetHeroAttrMaxFate(hero, HFCalcType(source)), 0) << source;
}

TEST_F(HeroTest, a_rune_replaces_the_four_lines_of_a_verse) {
    using Places = std::array<uint16_t, 4>;
    constexpr uint8_t missingPlace = 4;
    Hero* hero = make(MartaRye);
    EXPECT_EQ(hero->HasPosys(), NothingWritten);
    hero->InlayPosyId(0, Line);
    hero->InlayPosyId(1, OtherLine);
    hero->InlayPosyId(missingPlace, Line);
    EXPECT_EQ(hero->GetPosys(), (Places{Line, OtherLine, 0, 0}));
    EXPECT_EQ(hero->HasPosys(), LinesWritten);
    hero->InlayPosyId(2, Rune);
    EXPECT_EQ(hero->GetPosys(), (Places{Rune, 0, 0, 0}));
    EXPECT_EQ(hero->HasPosys(), RuneWritten);
    hero->InlayPosyId(1, OtherLine);
    EXPECT_EQ(hero->GetPosys(), (Places{0, OtherLine, 0, 0}));
    EXPECT_TRUE(hero->HasPosysById(OtherLine));
    EXPECT_EQ(hero->GetPosyIdByIndex(missingPlace), 0);
}

TEST_F(HeroTest, lines_runes_and_versecraft_make_a_hero_stronger) {
    Hero* hero = make(MartaRye);
    constexpr uint8_t beginner = 0, versecraft = 2;
    hero->SetPosyInfo(beginner, Line, OtherLine, 0, 0);
    EXPECT_EQ(hero->GetAttackAdd(), 20 + 8);
    EXPECT_EQ(hero->GetHpAdd(), 60 + 200);
    hero->SetPosyInfo(versecraft, Rune, 0, 0, 0);
    EXPECT_EQ(hero->GetAttackAdd(), 1'470 + versecraft * 6);
}

TEST_F(HeroTest, the_bonus_of_a_verse_depends_on_its_lowest_line) {
    constexpr uint16_t fiveStars = MartaRye + 4;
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
    const auto place = [=] { return std::pair(hero->GetHeroTeamId(), hero->GetHeroTeamPosId()); };
    constexpr uint8_t fifthOfSecondTeam = Hero::TeamPlaces + 5;
    hero->lineup = fifthOfSecondTeam;
    EXPECT_EQ(place(), std::pair(2, 4));
    // Only places in the first team can be set, except the last one.
    hero->SetHeroTeamId(2, 0);
    EXPECT_EQ(hero->lineup, fifthOfSecondTeam);
    hero->SetHeroTeamId(1, 8);
    EXPECT_EQ(place(), std::pair(1, 8));
    hero->SetHeroTeamId(1, Hero::TeamPlaces - 1);
    EXPECT_EQ(place(), std::pair(0, 0));
}

TEST_F(HeroTest, bonuses_of_skins_and_soul_arms_add_up) {
    Hero* hero = make(FennRushlight + 2);
    uint32_t ofSkins[HeroBonusCount] = {};
    ofSkins[BonusAttack] = 10;
    ofSkins[BonusDodge] = 3;
    hero->SetHeroSkinAttrAdd(ofSkins);
    constexpr uint16_t skill = 7;
    EctypeSoulArms arms{.id = 1, .skill = skill, .level = 3, .refines = {1, 1, 1, 1, 1, 1}};
    arms.refineCount = 200;  // more than the six values above: only these count
    hero->SetSoulArmsInEctype(arms);
    const SoulArmsLVInfo* level = soulArmsTables().GetSoulArmsLVInfo(arms.level);
    const SoulArmsRefineAttrbute* refine = soulArmsTables().GetSoulArmsRefrineAttributeByID(1);
    ASSERT_TRUE(level && refine);
    EXPECT_EQ(hero->GetAttr(AttrAttackAdd), 10 + level->Attack + 6 * refine->Attack);
    EXPECT_EQ(hero->GetAttr(AttrDodgeAdd), 3 + 6 * refine->Dodge);
    EXPECT_EQ(hero->GetAttr(AttrDodge), 3 + 6 * refine->Dodge + hero->GetHeroInfo()->Dodge);
    EXPECT_EQ(hero->GetSoulArmsId(), skill);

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
    constexpr uint16_t feastDay = 2111, snail = 40001, martaWithThreeStars = MartaRye + 2;
    constexpr int64_t user = 5;
    constexpr uint8_t martasId = 7, twinsId = 8, lampfolk = 1;
    // What adds to Marta's attack: level 2 of her fate, levels 1 to 3 of her skin, and each of the guardian's
    // levels 1, 4 and 7.
    constexpr int ofFate = 60, ofSkin = 10 + 20 + 30, ofGuardian = 20;
    player->Init();
    player->SetUserId(user);
    MSG_RESP_HEROINFOEX heroes{.count = 1, .userId = user, .heroes = {{.kind = MartaRye, .id = martasId}}};
    receive(MSG_RESP_NEW_HEROSKINUP_INFO{
        .count = 1, .last = 1, .userId = user, .skins = {{.skin = feastDay, .level = 3}}});
    receive(MSG_RESP_PROTECTORS_INFO{.levels = {4, 0, 0}});
    receive(
        MSG_RESP_PETINFO{.count = 1, .userId = user, .pets = {{.id = snail, .level = 1, .hero = martasId}}});
    receive(heroes);
    receive(
        MSG_RESP_HEROFATE_INFO{.pages = 1,
                               .page = 1,
                               .fateCount = 1,
                               .fates = {{.map = 1, .level = 2, .hero = martaWithThreeStars, .value = 90}}});
    const Hero* marta = player->GetHeroById(martasId);
    ASSERT_TRUE(marta);
    EXPECT_EQ(marta->GetAttackAdd(), ofFate + ofSkin + 2 * ofGuardian);
    EXPECT_EQ(marta->companion, player->GetPetDateById(snail));

    constexpr uint16_t raised = 4205;
    for (int level = 5; level <= 7; ++level)
        receive(MSG_RESP_PROTECTOR_UPGRADE{.head = {raised}, .race = lampfolk});
    EXPECT_EQ(marta->GetAttackAdd(), ofFate + ofSkin + 3 * ofGuardian);
    receive(MSG_RESP_PET_POSSESSION_HERO{.count = 1, .pets = {{.id = snail, .level = 1}}});
    EXPECT_FALSE(marta->companion);

    heroes.heroes[0].id = twinsId;
    receive(heroes);
    EXPECT_EQ(player->GetHeroById(twinsId)->GetAttackAdd(), marta->GetAttackAdd());
    player->Init();
    EXPECT_EQ(player->GetProtectorLvl(lampfolk), 0);
}

}  // namespace
