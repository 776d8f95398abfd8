// The course of a battle: its clock, its hits, its losses, its end.
#include "tests/Battle/BattleTest.h"

TEST_F(BattleTest, a_battle_has_thirty_frames_a_second_and_units_act_in_every_sixth) {
    house(1000, {40, 40});
    start();
    T_HeroInfo quick = fighter();
    quick.Attack_Speed = 200;
    CBaseSoldier& hero = attacker(quick, {39, 40});
    std::vector<uint32_t> times;
    for (int i = 0; i < 3; ++i) {
        frames(1);
        times.push_back(battle.GetBattleMSecTime());
    }
    EXPECT_EQ(times, (std::vector<uint32_t>{33, 66, 100}));
    frames(2);
    EXPECT_EQ(hero.lastAttack, 0u);
    frames(1);  // the sixth frame
    EXPECT_EQ(hero.lastAttack, 200u);
    until(1000);
    EXPECT_EQ(hero.lastAttack, 1000u);
}

TEST_F(BattleTest, units_and_towers_wait_a_full_interval_before_their_first_attack) {
    CBaseBuilding& slinger = tower({.Defense_Attack_Speed = 800, .Defense_Range = 9}, {44, 40});
    CBaseSoldier& guard = defender(fighter(), {41, 40});
    start();
    CBaseSoldier& hero = attacker(fighter(), {40, 40});
    until(600);
    for (const CBaseObject* unit : std::initializer_list<CBaseObject*>{&slinger, &guard, &hero})
        EXPECT_EQ(unit->lastAttack, 0u);
    until(1000);
    EXPECT_EQ(slinger.lastAttack, 800u);
    EXPECT_EQ(guard.lastAttack, 1000u);
    EXPECT_EQ(hero.lastAttack, 1000u);
}

struct EndTest : BattleTest {
    void FinishAttack() override { finished = battle.GetCurrFPS(); }
    void SetDamageStar(uint8_t percent, uint8_t stars) override { damage = {percent, stars}; }
    void CheckFinishAttack() override { ++uncounted; }
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t) override { ++heroesLost[camp]; }
    void destroy(CBaseObject& unit) {
        unit.hp = 0;
        battle.magic.AffectObjectLoss(unit);
    }
    int finished = 0;            // the frame in which the result was requested; 0: not yet
    int heroesLost[2] = {};      // by side
    int uncounted = 0;           // losses that the battle hasn't counted
    std::pair<int, int> damage;  // the destroyed percentage, and the stars
};

TEST_F(EndTest, the_result_is_requested_ten_frames_after_the_end) {
    constexpr int fallen = 13, decided = 3 * AStep, requested = decided + 10;
    CBaseBuilding& last = house(1000, {40, 40});
    start();
    frames(fallen);
    destroy(last);
    frames(requested - fallen - 1);
    EXPECT_EQ(finished, 0);
    frames(1);
    EXPECT_EQ(finished, requested);
    EXPECT_TRUE(battle.IsEnd());
    frames(1);
    EXPECT_EQ(battle.GetCurrFPS(), 0);
}

TEST_F(EndTest, stars_depend_on_the_destroyed_part_of_the_base) {
    // These four buildings have 1000 HP together. Traps and walls don't count.
    CBaseBuilding& first = house(495, {20, 20});
    CBaseBuilding& second = house(5, {24, 20});
    CBaseBuilding& third = house(400, {28, 20});
    CBaseBuilding& last = house(100, {32, 20});
    CBaseBuilding& trap = building(HouseKind::Mousetrap, {.Defense_Hp = 500}, {60, 20});
    CBaseBuilding& wall = building(HouseKind::HedgeWall, {.Defense_Hp = 500}, {64, 20});
    start();
    const struct {
        CBaseBuilding& falls;
        int percent, stars;
    } cases[] = {{first, 49, 0},  {trap, 49, 0},  {wall, 49, 0},
                 {second, 50, 1}, {third, 90, 2}, {last, 100, 3}};
    for (const auto& [falls, percent, stars] : cases) {
        destroy(falls);
        EXPECT_EQ(damage, std::pair(percent, stars));
    }
}

TEST_F(EndTest, the_main_building_is_worth_a_star) {
    CBaseBuilding& lamp = building(HouseKind::GreatLamp, {.Defense_Hp = 600}, {20, 20});
    house(400, {30, 20});
    start();
    destroy(lamp);
    EXPECT_EQ(damage, std::pair(60, 2));
}

TEST_F(EndTest, a_hero_who_revives_and_dies_again_is_lost_once) {
    house(100, {40, 40});
    start();
    CBaseSoldier& hero = attacker(fighter(), {10, 10});
    hero.secondLife = true;
    destroy(hero);
    EXPECT_EQ(hero.hp, 1000);
    frames(AStep);
    destroy(hero);
    EXPECT_TRUE(hero.GetIsDead());
    EXPECT_EQ(heroesLost[CampAttacker], 1);
    EXPECT_EQ(uncounted, 1);
}

TEST_F(BattleTest, the_clock_of_an_attack_starts_after_thirty_seconds_at_the_latest) {
    house(100000, {40, 40});
    start();
    until(29000);
    EXPECT_EQ(battle.GetBattleTimeMS(), 0);
    until(31000);
    EXPECT_EQ(battle.GetBattleTimeMS(), 1000);
    attacker(fighter(), {10, 10});
    until(40000);
    EXPECT_EQ(battle.GetBattleTimeMS(), 10000);  // the hero doesn't restart the clock
}

TEST_F(BattleTest, the_loot_from_a_store_grows_with_the_damage_to_it) {
    constexpr int size = 2, stored = 8000, hp = 1000, half = 5000;  // `half`: in 1/10000
    CBaseBuilding& cellar = building(HouseKind::CoinCellar, {.Defense_Hp = hp}, {40, 40}, size, stored);
    battle.SetPlunderScale(half);
    start();
    attacker(fighter(1000, 250), {39, 40});
    until(1000);
    EXPECT_LT(cellar.hp, cellar.maxHp);
    const int lost = cellar.maxHp - cellar.hp;
    EXPECT_EQ(battle.GetRobMoney().at(cellar.objectId), lost * (stored / 2) / hp);
    EXPECT_TRUE(battle.GetRobCrystal().empty());
}

TEST_F(BattleTest, some_modes_change_the_hp_of_heroes_and_buildings) {
    constexpr int moreAttack = 20, moreHP = 10;  // percent, in the league
    const struct {
        E_Game_State mode;
        int heroHP, buildingHP;
    } cases[] = {
        {StateRaid, 1000, 100},        {StateHeroInvasion, 4000, 100}, {StateSandTablePlayer, 3000, 100},
        {StateDungeonHard, 1000, 150}, {StateDungeonElite, 1000, 200}, {StateLeague, 1100, 100}};
    for (const auto& [mode, heroHP, buildingHP] : cases) {
        SCOPED_TRACE(int(mode));
        const CBaseBuilding& kitchen =
            building(HouseKind::SpellKitchen, {.Hp_Amplification = 50, .Defense_Hp = 100}, {40, 40});
        battle.SetLeagueHeroAddin(moreAttack, moreHP);
        start(mode);
        EXPECT_EQ(kitchen.maxHp, buildingHP);
        EXPECT_EQ(attacker(fighter(), {10, 10}).maxHp, heroHP);
        battle.EndBattle();
    }
}

// --- Hits

TEST_F(BattleTest, a_hero_without_a_path_to_his_target_breaks_through_the_wall) {
    constexpr int size = 2;  // the wall reaches from one edge of the map to the other
    for (int y = 0; y < battle::GridSize; y += size)
        building(HouseKind::HedgeWall, {.Defense_Hp = 300}, {40, float(y)}, size);
    CBaseBuilding& goal = house(500, {50, 40});
    start();
    T_HeroInfo hero = fighter();
    hero.Move_Speed = 300;
    hero.Attack_Favorite = NearestBuilding;
    CBaseSoldier& unit = attacker(hero, {20, 40});
    EXPECT_EQ(unit.target, &goal);
    while (!unit.lastAttack && battle.GetCurrFPS() < 600) frames(1);
    ASSERT_TRUE(unit.target);
    EXPECT_TRUE(unit.target->isWall());
    EXPECT_EQ(unit.hatred, &goal);
    while (!battle.IsEnd() && battle.GetCurrFPS() < 3000) frames(1);
    EXPECT_TRUE(battle.IsEnd());
}

struct ReboundTest : BattleTest {
    void on(const battle::Rebounds& e) override { back.push_back(e.damage); }
    using BattleView::on;
    std::vector<int64_t> back;
};

TEST_F(ReboundTest, reflected_damage_hits_the_attacker) {
    constexpr int hp = 10000, blow = 1000;  // a blow does up to a tenth more or less damage
    CBaseSoldier& victim = defender(dummy(hp), {40, 40});
    start(StateCoopRoom);
    CBaseSoldier& hero = attacker(fighter(hp, blow), {39, 40});
    victim.buffs.reflectOnce = 30;  // percent of the first blow
    victim.buffs.reflect = 10;
    until(2000);
    ASSERT_EQ(back.size(), 2u);
    EXPECT_EQ(hero.hp, hp - back[0] - back[1]);
    EXPECT_NEAR(double(back[0]), 300, 31);
    EXPECT_NEAR(double(back[1]), 100, 11);
    victim.buffs.reflect = 150;  // in percent; but no more than the whole blow is reflected
    const int before = victim.hp;
    until(3000);
    EXPECT_EQ(victim.hp, before);
}

// --- Guardians

TEST_F(BattleTest, a_guardian_without_a_mana_divisor_gains_no_mp) {
    constexpr int64_t player = 9;
    constexpr uint16_t kind = 13200;
    defender(dummy(100000), {40, 40});
    rows.heroes[kind] = fighter();
    const QZ_Hero_Data data{.ownerId = player, .staticId = kind, .level = 1};
    CBaseSoldier& guardian = *battle.PushProtector(data, CampAttacker);
    start(StateCoopRoom);
    CBaseSoldier& hero = attacker(fighter(), {39, 40});
    hero.ownerId = player;
    hero.raceBonus = hero.raceResist = 10;  // only such heroes give their guardian MP
    guardian.mp = 0;
    until(1000);
    EXPECT_EQ(hero.lastAttack, 1000u);
    EXPECT_EQ(guardian.mp, 0);
    guardian.manaDivisor = 200;  // halves the 3000 MP that a blow brings the guardian
    until(2000);
    EXPECT_EQ(guardian.mp, 1500);
}
