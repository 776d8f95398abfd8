// The values of units in a battle: HP, damage, talents and bonuses, calculated by hand.
#include "Classes/Data/ItemKinds.h"
#include "tests/Battle/BattleTest.h"

TEST(BattleUnit, loses_no_more_than_its_hp_or_the_limit_of_a_hit) {
    CBaseObject unit(UnitType::Soldier);
    unit.hp = 300;
    unit.maxHp = 500;
    unit.buffs.maxDamage = 200;
    EXPECT_EQ(unit.DamageHP(500), 200);
    unit.buffs.maxDamage = 0;
    EXPECT_EQ(unit.DamageHP(500), 100);
    EXPECT_TRUE(unit.GetIsDead());
    unit.reviving = -50;  // the unit will return with half of its HP
    EXPECT_FALSE(unit.GetIsDead());
    EXPECT_EQ(unit.DamageHP(-900), -500);  // heals up to the maximum
}

TEST(BattleUnit, gains_mp_up_to_the_maximum) {
    CBaseObject unit(UnitType::Hero);
    unit.mp = 9950;
    EXPECT_EQ(unit.AddMP(100), 50);
    EXPECT_EQ(unit.AddMP(100), 0);
    EXPECT_TRUE(unit.getMPFull());
}

TEST(BattleUnit, walks_jumps_and_stops) {
    CBaseSoldier unit(UnitType::Soldier);
    unit.hp = 1;
    unit.speed = 400;  // 4 map units a frame; jumps are three times as fast
    unit.setPosition({100, 100});
    unit.AddMovePoint({110, 100});
    unit.AddMovePoint({-140, -100});  // negated coordinates: the unit jumps there
    unit.Run();
    EXPECT_EQ(unit.x, 104);
    unit.buffs.move = 7.5;  // counts as 5
    unit.Run();
    EXPECT_EQ(unit.x, 110);
    unit.buffs.move = 1;
    unit.Run();
    EXPECT_TRUE(unit.IsJump());
    EXPECT_EQ(unit.x, 122);
    unit.buffs.move = -1;  // counts as 0
    unit.Run();
    EXPECT_EQ(unit.x, 122);
    unit.buffs.move = 1;
    for (int i = 0; i < 2; ++i) unit.Run();
    EXPECT_EQ(unit.x, 140);
    EXPECT_EQ(unit.GetMoveTarget(), CBaseSoldier::NoPoint);

    constexpr int most = CBaseSoldier::MaxPoints;
    for (int i = 0; i < most + 10; ++i) unit.AddMovePoint({float(i), 0});
    EXPECT_EQ(unit.GetMoveTarget().x, most - 1);
}

TEST(BattleUnit, undoing_a_percentage_restores_the_exact_value) {
    for (int percent : {-150, -100, -50, 30, 100, 400}) {
        EXPECT_DOUBLE_EQ(battle::changedBack(battle::changed(1, percent), -percent), 1) << percent;
        EXPECT_DOUBLE_EQ(battle::paced(battle::paced(1, percent), -percent), 1) << percent;
    }
}

// --- Formulas

struct FormulaTest : testing::Test {
    FormulaTest() {
        constexpr int usualClass = 0;  // the usual class of attacks and armour
        rows.ratios.setRatio(usualClass, usualClass, 1.2);
        attacker.attack = 1000;
        target.maxHp = target.hp = 5000;
    }
    static constexpr int Plain = 1200;  // the damage of a hit without bonuses
    BattleRows rows;
    AStarWalk random;
    SceneBattleOperation operation{rows, random};
    CBaseSoldier attacker{UnitType::Hero}, target{UnitType::Hero};
};

TEST_F(FormulaTest, damage_depends_on_class_luck_buffs_and_immunity) {
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), Plain);
    attacker.hitDamage = 5000;  // in 1/10000, added to the usual factor of 1.5
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackCritical), 2 * Plain);
    attacker.buffs.attack = 120;  // counts as 80
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), 80 * Plain);
    target.status = Immune;
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), 0);
    attacker.attackClass = 9;  // no such class
    target.status = 0;
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), 0);
}

TEST_F(FormulaTest, races_have_a_bonus_against_each_other_if_guardians_fight) {
    enum : uint8_t { lampfolk = 1, mossfolk = 2, windfolk = 3 };
    attacker.race = lampfolk;
    attacker.raceBonus = 30;  // percent, against mossfolk
    target.race = mossfolk;
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), Plain);
    operation.protectors = true;
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), Plain * 130 / 100);
    target.race = windfolk;
    target.raceResist = 150;  // percent, against lampfolk; more than 100 heals
    EXPECT_EQ(operation.BearAttackDamage(attacker, target, AttackHit), -Plain / 2);
}

TEST_F(FormulaTest, dodges_and_critical_hits_have_their_probability) {
    auto count = [&](E_GameAttack_State wanted) {
        random.randomize(1);
        int found = 0;
        for (int i = 0; i < 10000; ++i) found += operation.JudgeAttackState(attacker, target) == wanted;
        return found;
    };
    target.dodge = 2300;  // in 1/10000, like `roquet`, which is subtracted
    attacker.roquet = 300;
    EXPECT_NEAR(count(AttackMissed), 2000, 150);
    target.dodge = 0;
    attacker.crit = 1000;  // a level that gives 50 percent
    EXPECT_NEAR(count(AttackCritical), 5000, 200);
}

TEST_F(FormulaTest, the_stronger_side_hits_harder) {
    auto range = [&](E_Game_Camp_State camp) {
        attacker.camp = camp;
        int64_t least = INT64_MAX, most = 0;
        for (int i = 0; i < 20000; ++i) {
            const int64_t damage = operation.BearAttackDamage(attacker, target, AttackHit);
            least = std::min(least, damage);
            most = std::max(most, damage);
        }
        return std::pair(least, most);
    };
    const auto percent = [](int least, int most) {
        return std::pair<int64_t, int64_t>(Plain * least / 100, Plain * most / 100);
    };
    operation.BattlePlus({});
    EXPECT_EQ(range(CampAttacker), percent(90, 110));
    // The defender leads in levels, and the attacker in power.
    operation.BattlePlus({.heroLevels = -900, .battlePower = 20000});
    EXPECT_EQ(range(CampAttacker), percent(70, 150));
    EXPECT_EQ(range(CampDefender), percent(100, 100));
}

TEST_F(BattleTest, the_bonus_of_the_stronger_side_never_overflows) {
    battle.policy.side(CampAttacker).power = 1'500'000'000;
    battle.policy.side(CampDefender).power = -1'500'000'000;
    start();
    CBaseSoldier& weak = attacker(fighter(), {46, 40});
    int64_t most = 0;
    for (int i = 0; i < 1000; ++i)
        most = std::max(most, battle.operation.BearAttackDamage(weak, weak, AttackHit));
    EXPECT_GT(most, 200);
}

TEST_F(FormulaTest, a_mode_can_change_the_values_of_single_units) {
    constexpr uint16_t id = 7, kind = 90;
    T_ObjectAddtional changes;
    using Change = QZ_Scene_Addtional;
    // An unknown side, an unknown kind of id, and a factor that is almost 0.
    EXPECT_FALSE(changes.set({.camp = 2, .attribute = Change::Attack, .value = 5}));
    EXPECT_FALSE(changes.set({.attribute = Change::Attack, .idKind = 2, .value = 5}));
    EXPECT_FALSE(changes.set({.attribute = Change::Attack, .factor = 0.0000005}));
    EXPECT_TRUE(changes.set({.id = id, .attribute = Change::Attack, .factor = 1.5}));
    EXPECT_TRUE(
        changes.set({.id = kind, .attribute = Change::MaxHP, .idKind = Change::StaticId, .value = 8000}));
    // These have no effect here: they are for the other side, and for a single owner.
    EXPECT_TRUE(changes.set({.id = id, .camp = CampAttacker, .attribute = Change::MaxHP, .value = 1}));
    EXPECT_TRUE(changes.set({.ownerId = 5, .id = id, .attribute = Change::HP, .value = 1}));
    target.objectId = id;
    target.staticId = kind;
    target.attack = 1000;
    changes.apply(target);
    EXPECT_EQ(target.attack, 1500);
    EXPECT_EQ(target.maxHp, 8000);
    EXPECT_EQ(target.hp, 5000);
}

// --- Talents, equipment and bonuses of heroes

TEST_F(BattleTest, if_a_hero_has_a_talent_several_times_its_highest_level_counts) {
    // A skill with three levels: the first from a talent, the second from the hero himself, the third from a
    // set of four inscriptions, which also teaches him another skill.
    constexpr uint16_t levels[] = {301, 302, 303}, other = 400, talent = 9, kind = 5;
    for (uint8_t lvl : {1, 2, 3}) rows.skill(levels[lvl - 1], {.Mark = 30, .Lvl = lvl});
    rows.skill(other, {.Mark = 40, .Lvl = 1});
    rows.talents[talent] = {.Id = talent, .SkillID = {levels[0]}};
    rows.heroes[kind] = fighter(1000, 100);
    rows.heroes[kind].Natural[0] = levels[1];
    const T_EquipmentLvlInfo item{
        .kind = InscriptionGroup, .Lvl = 2, .SkillId = {other, levels[2]}, .Attack = 10, .Hp = 50, .Icon = 6};
    const std::array<uint16_t, 4> set = {11, 12, 13, 14};
    for (uint16_t id : set) rows.items[id] = item;

    QZ_Hero_Data data{.staticId = kind, .heroId = 1, .talentId = talent, .level = 1};
    data.SetPosyInfo(0, set);
    CBaseSoldier* dressed = battle.PushDefenderHero(data);
    EXPECT_EQ(dressed->talents, (std::vector<uint16_t>{levels[2], other}));
    data.inscriptions[3] = 0;  // the set is incomplete
    data.heroId = 2;
    EXPECT_EQ(battle.PushDefenderHero(data)->talents, (std::vector<uint16_t>{levels[1]}));
    start();
    EXPECT_EQ(dressed->maxHp, 1000 + 4 * 50);
    EXPECT_EQ(dressed->attack, 100 + 4 * 10);
}

TEST(BattleHeroData, bonuses_add_up_and_the_last_guardian_counts) {
    // By `HeroBonus`. The eighth value adds to the skill level, or is the guardian's `repress`.
    const QZ_Hero_Data::Seven seven = {1, 2, 3, 4, 5, 6, 7};
    const QZ_Hero_Data::Eight eight = {10, 20, 30, 40, 50, 60, 70, 2};
    constexpr uint16_t heirloom = 4;
    QZ_Hero_Data data;
    data.skillLevel = 3;
    data.SetSoulArmsInfo(heirloom, seven);
    data.AddHeroFateInfo(eight);
    data.AddProtectorInfo(eight);
    data.AddHeroSkinInfo(seven);
    EXPECT_EQ(data.skillLevel, 3 + 2);
    EXPECT_EQ(data.repress, 2);
    EXPECT_EQ(data.bonuses.hp, 1 + 10 + 10 + 1);
    EXPECT_EQ(data.bonuses.crit, 7 + 70 + 70 + 7);
}

TEST_F(BattleTest, heroes_strengthen_the_tower_that_they_are_bound_to) {
    const CBaseBuilding& tower = building(
        HouseKind::ChimeTower,
        {.Defense_Hp = 100, .Hit_DMG = 5, .Roquet = 1, .Dodge = 2, .Crit = 3, .Tenacity = 4}, {40, 40});
    EXPECT_EQ(std::tuple(tower.roquet, tower.dodge, tower.crit, tower.tenacity, tower.hitDamage),
              std::tuple(1, 2, 3, 4, 5));
    const uint16_t id = tower.objectId;
    constexpr uint8_t quality = 0;  // quality of the heroes from `fighter`
    rows.bound[{uint8_t(towerKind(HouseKind::ChimeTower)), quality}] = {{.level = 1, .Defense_Hp = 50}};
    const uint8_t here = uint8_t(defender(fighter(), {10, 10}).objectId), nobody = 99;
    Region& region = battle.region;
    region.Server_RespBuildingBindHero(id, std::array{here, nobody});
    region.Server_RespBuildingBindHero(id + 1, std::array{here});  // there is no such tower
    ASSERT_EQ(region.GetBuildingBindHeroLevelInfo(id).size(), 1u);
    // The sum of the hero's level and skill level.
    EXPECT_EQ(region.GetBuildingBindHeroLevelInfo(id)[0].exp, 2);
    EXPECT_TRUE(region.GetBuildingBindHeroLevelInfo(id + 1).empty());
    start();
    EXPECT_EQ(region.buildings[0]->maxHp, 150);
    // `fullHp` doesn't include the bonus of the tower's heroes. It is reported when the tower is destroyed.
    EXPECT_EQ(region.buildings[0]->fullHp, 100);

    // Heroes can also be bound by their quality: one level for each quality, 0 if no hero has it.
    region.AddBuildingBindHeroLevel(id, std::array<uint8_t, 3>{1, 0, 2});
    EXPECT_EQ(region.GetBuildingBindHeroLevelInfo(id).size(), 2u);
}
