// Tests of towers, traps, barracks and pets.
#include "tests/Battle/BattleTest.h"

struct TowerTest : BattleTest {
    using BattleView::on;
    void on(const battle::Shoots& e) override { shots.push_back({battle.GetCurrFPS(), e.frames}); }
    void on(const battle::Hits& e) override {
        if (!e.unit.is(UnitType::Building)) return;
        hits.push_back(battle.GetCurrFPS());
        strikers.push_back(&e.unit);
    }
    static constexpr uint32_t Rest = 10000;          // milliseconds before the first shot, and between shots
    static constexpr int First = 300;                // the frame of the first shot
    enum : uint8_t { AllAround = 11, Shells = 12 };  // values of `WarAoeType`
    std::vector<std::pair<int, int>> shots;
    std::vector<int> hits;
    std::vector<const CBaseObject*> strikers;
};

TEST_F(TowerTest, the_flight_time_of_a_shell_depends_on_the_distance) {
    CBaseBuilding& soup = tower({.Defense_Attack_Speed = Rest,
                                 .Defense_Range = 20,
                                 .Defense_Attack = 10,
                                 .WarAoeType = Shells,
                                 .AOE_Range = 2,
                                 .AOE_Number = 6},
                                {40, 40});
    start();
    CBaseSoldier& near = attacker(dummy(), {40, 40});
    const battle::Point from = battle.region.stage.GetNodePosition(soup);
    near.setPosition({from.x + 300, from.y});
    frames(First);
    ASSERT_EQ(shots, (std::vector<std::pair<int, int>>{{First, 25}}));
    frames(60);
    EXPECT_EQ(hits, std::vector<int>{First + 25});
}

TEST_F(TowerTest, shells_of_one_frame_land_in_the_order_of_their_towers_ids) {
    const T_BuildLvlInfo level{.Defense_Attack_Speed = Rest,
                               .Defense_Range = 20,
                               .Defense_Attack = 10,
                               .WarAoeType = Shells,
                               .AOE_Range = 2,
                               .AOE_Number = 6};
    CBaseBuilding& built = tower(level, {40, 40});
    CBaseBuilding& grown = tower(level, {50, 40});
    std::swap(built.objectId, grown.objectId);
    start();
    const battle::Point from = battle.region.stage.GetNodePosition(built),
                        to = battle.region.stage.GetNodePosition(grown);
    attacker(dummy(), {45, 40}).setPosition({(from.x + to.x) / 2, (from.y + to.y) / 2});
    frames(First + 60);
    EXPECT_EQ(strikers, (std::vector<const CBaseObject*>{&grown, &built}));
}

TEST_F(TowerTest, heroes_bound_to_a_tower_give_it_more_shells) {
    CBaseBuilding& soup = building(HouseKind::SoupTower,
                                   {.Defense_Attack_Speed = Rest,
                                    .Defense_Range = 20,
                                    .Defense_Hp = 100,
                                    .Defense_Attack = 10,
                                    .WarAoeType = Shells,
                                    .AOE_Range = 2,
                                    .AOE_Number = 6,
                                    .Attack_Target = Everything},
                                   {40, 40});
    rows.bound[{2, 1}] = {{.level = 1, .Shells_Number = 3, .Harm_Heroes = 150, .Fired_2Shots = 100}};
    battle.region.AddBuildingBindHeroLevel(soup.objectId, std::array<uint8_t, 3>{0, 1, 0});
    start();
    const CBaseSoldier& hero = attacker(dummy(), {46, 40});
    frames(First + 60);
    EXPECT_EQ(hero.hp, 959);
    ASSERT_EQ(shots.size(), 1u);
    const int first = First + shots[0].second;
    EXPECT_EQ(hits, (std::vector<int>{first, first + 3, first + 6}));
}

TEST_F(TowerTest, a_tower_that_hits_all_around_it_has_no_target) {
    CBaseBuilding& chime = tower({.Defense_Attack_Speed = 1000,
                                  .Defense_Range = 6,
                                  .Defense_Attack = 10,
                                  .WarAoeType = AllAround,
                                  .AOE_Number = 3},
                                 {40, 40});
    start();
    until(2000);
    EXPECT_EQ(chime.lastAttack, 0u);  // it waits until a unit is in range
    for (int i = 0; i < 5; ++i) attacker(dummy(), {44, 40});
    frames(6);
    EXPECT_EQ(hits.size(), 3u);
    EXPECT_EQ(chime.target, nullptr);
}

TEST_F(TowerTest, two_traps_snap_one_after_the_other) {
    const T_BuildLvlInfo snap{.Defense_Hp = 10,
                              .Defense_Attack = 100,
                              .Defense_Range2 = 2,
                              .AOE_Number = 9,
                              .Attack_Target = battle::OnGround};
    for (int i = 0; i < 2; ++i) building(HouseKind::Mousetrap, snap, {40, float(40 + i)}, 1);
    house(100, {10, 10});
    start();
    T_BuildLvlInfo& row = rows.buildings[1].Levels[0];
    row.Defense_Range = 2;
    CBaseSoldier& hero = attacker(dummy(), {41, 41});
    for (CBaseBuilding* trap : battle.region.buildings) trap->baseRange = 3;
    frames(6);
    EXPECT_EQ(hits, std::vector<int>{6});
    frames(6);
    EXPECT_EQ(hits, (std::vector<int>{6, 12}));
    frames(60);
    EXPECT_EQ(hits.size(), 2u);
    EXPECT_LT(hero.hp, 900);
}

TEST_F(BattleTest, traps_stay_when_the_defenders_are_cleared) {
    building(HouseKind::Mousetrap, {.Defense_Hp = 10}, {40, 40}, 1);
    house(100, {10, 10});
    start();
    battle.ClearBattleObject(CampDefender);
    EXPECT_EQ(battle.policy.sides[CampDefender].traps.size(), 1u);
    EXPECT_TRUE(battle.policy.sides[CampDefender].buildings.empty());
}

TEST_F(BattleTest, barracks_send_out_their_soldiers_and_call_them_back) {
    CBaseBuilding& yard =
        building(HouseKind::DrillYard, {.Defense_Range = 8, .Defense_Hp = 1000}, {40, 40}, 6);
    T_SoldierInfo& row = rows.soldiers[1];
    row.Range = 1, row.Attack_Target = Everything, row.Move_Type = 1, row.Move_Speed = 200,
    row.Attack_Speed = 1000;
    row.levels = {{.Lvl = 1, .Attack = 50, .HP = 100}};
    std::vector<CBaseSoldier*> soldiers;
    for (int i = 0; i < 6; ++i) soldiers.push_back(battle.PushSoldier(yard.objectId, 1, 1));
    start();
    CBaseSoldier& intruder = attacker(dummy(100000), {54, 43});
    until(8000);
    for (CBaseSoldier* soldier : soldiers) EXPECT_EQ(soldier->target, &intruder);
    EXPECT_LT(intruder.hp, 100000);

    intruder.setPosition(battle.region.stage.GetMapPositionByCell(5, 5, true));
    intruder.status |= Hidden;
    until(20000);
    for (CBaseSoldier* soldier : soldiers) {
        EXPECT_EQ(soldier->target, nullptr);
        EXPECT_LE(getObjectRange(battle.region.stage.GetNodeCellPostion(*soldier), {43, 43}), 7);
    }
}

TEST_F(BattleTest, a_pet_dies_and_revives_with_its_hero) {
    house(100, {60, 60});
    start();
    CBaseSoldier& hero = attacker(fighter(), {20, 20});
    rows.heroes[900] = dummy(300);
    CBaseSoldier& pet = *battle.CreatePet(
        {.siteId = hero.primaryId, .staticId = 900, .heroId = 900, .level = 1}, CampAttacker);
    EXPECT_EQ(hero.bound, &pet);
    hero.hp = 0;
    frames(6);
    EXPECT_EQ(pet.hp, 0);
    hero.hp = 10;
    frames(6);
    EXPECT_EQ(pet.hp, 300);
}
