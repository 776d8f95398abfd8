// What defends a town: towers, traps and barracks; and pets.
#include "tests/Battle/BattleTest.h"

struct TowerTest : BattleTest {
    using BattleView::on;
    void on(const battle::Shoots& e) override {
        shots.push_back({.frame = battle.GetCurrFPS(), .flight = e.frames});
    }
    void on(const battle::Hits& e) override {
        if (!e.unit.is(UnitType::Building)) return;
        hits.push_back(battle.GetCurrFPS());
        strikers.push_back(&e.unit);
    }
    // Values for a tower that fires shells.
    static T_BuildLvlInfo shelling() {
        return {.Defense_Attack_Speed = Rest,
                .Defense_Range = 20,
                .Defense_Attack = 10,
                .WarAoeType = Shells,
                .AOE_Range = 2,
                .AOE_Number = 6};
    }
    static constexpr uint32_t Rest = 10000;          // milliseconds before the first shot, and between shots
    static constexpr int First = 300;                // the frame of the first shot
    static constexpr int LongEnough = 60;            // each shell lands within this number of frames
    enum : uint8_t { AllAround = 11, Shells = 12 };  // values of `WarAoeType`

    struct Shot {
        int frame, flight;  // `flight`: frames until its first shell lands
    };
    std::vector<Shot> shots;
    // For each hit on a unit: the frame, and the building that has hit it.
    std::vector<int> hits;
    std::vector<const CBaseObject*> strikers;
};

TEST_F(TowerTest, the_flight_time_of_a_shell_depends_on_the_distance) {
    // The tower loads for 15 frames, then the shell flies 30 units a frame.
    constexpr int distance = 300, flight = 15 + distance / 30;
    CBaseBuilding& soup = tower(shelling(), {40, 40});
    start();
    CBaseSoldier& hero = attacker(dummy(), {40, 40});
    const battle::Point from = battle.region.stage.GetNodePosition(soup);
    hero.setPosition({from.x + distance, from.y});
    frames(First);
    ASSERT_EQ(shots.size(), 1u);
    EXPECT_EQ(shots[0].frame, First);
    EXPECT_EQ(shots[0].flight, flight);
    frames(LongEnough);
    EXPECT_EQ(hits, std::vector<int>{First + flight});
}

TEST_F(TowerTest, shells_of_one_frame_land_in_the_order_of_their_towers_ids) {
    CBaseBuilding& first = tower(shelling(), {40, 40});
    CBaseBuilding& second = tower(shelling(), {50, 40});
    std::swap(first.objectId, second.objectId);
    start();
    // The hero is in the middle, so that both shells land in the same frame.
    const battle::Point from = battle.region.stage.GetNodePosition(first),
                        to = battle.region.stage.GetNodePosition(second);
    attacker(dummy(), {45, 40}).setPosition({(from.x + to.x) / 2, (from.y + to.y) / 2});
    frames(First + LongEnough);
    EXPECT_EQ(strikers, (std::vector<const CBaseObject*>{&second, &first}));
}

TEST_F(TowerTest, heroes_bound_to_a_tower_give_it_more_shells) {
    T_BuildLvlInfo level = shelling();
    level.Defense_Hp = 100;
    level.Attack_Target = Everything;
    CBaseBuilding& soup = building(HouseKind::SoupTower, level, {40, 40});
    // The tower has heroes of the second of three qualities, at their first level.
    constexpr uint8_t quality = 1;
    rows.bound[{uint8_t(towerKind(HouseKind::SoupTower)), quality}] = {
        {.level = 1, .Shells_Number = 3, .Harm_Heroes = 150, .Fired_2Shots = 100}};
    battle.region.AddBuildingBindHeroLevel(soup.objectId, std::array<uint8_t, 3>{0, 1, 0});
    start();
    const CBaseSoldier& hero = attacker(dummy(), {46, 40});
    frames(First + LongEnough);
    EXPECT_EQ(hero.hp, 959);  // three hits, each with about 14 damage
    ASSERT_EQ(shots.size(), 1u);
    const int landed = First + shots[0].flight;
    EXPECT_EQ(hits, (std::vector<int>{landed, landed + 3, landed + 6}));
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
    frames(AStep);
    EXPECT_EQ(hits.size(), 3u);  // as many hits as the tower's `AOE_Number`
    EXPECT_EQ(chime.target, nullptr);
}

TEST_F(TowerTest, two_traps_snap_one_after_the_other) {
    const T_BuildLvlInfo snap{.Defense_Range = 3,
                              .Defense_Hp = 10,
                              .Defense_Attack = 100,
                              .Defense_Range2 = 2,
                              .AOE_Number = 9,
                              .Attack_Target = battle::OnGround};
    for (int i = 0; i < 2; ++i) building(HouseKind::Mousetrap, snap, {40, float(40 + i)}, OneCell);
    house(100, {10, 10});
    start();
    CBaseSoldier& hero = attacker(dummy(), {41, 41});
    frames(AStep);
    EXPECT_EQ(hits, std::vector<int>{AStep});
    frames(AStep);
    EXPECT_EQ(hits, (std::vector<int>{AStep, 2 * AStep}));
    frames(60);
    EXPECT_EQ(hits.size(), 2u);
    EXPECT_LT(hero.hp, 900);
}

TEST_F(BattleTest, traps_stay_when_the_defenders_are_cleared) {
    building(HouseKind::Mousetrap, {.Defense_Hp = 10}, {40, 40}, OneCell);
    house(100, {10, 10});
    start();
    battle.ClearBattleObject(CampDefender);
    EXPECT_EQ(battle.policy.sides[CampDefender].traps.size(), 1u);
    EXPECT_TRUE(battle.policy.sides[CampDefender].buildings.empty());
}

TEST_F(BattleTest, barracks_send_out_their_soldiers_and_call_them_back) {
    constexpr int size = 6, sight = 8, middle = 40 + size / 2;  // cells
    CBaseBuilding& yard =
        building(HouseKind::DrillYard, {.Defense_Range = sight, .Defense_Hp = 1000}, {40, 40}, size);
    constexpr uint16_t panhead = 1;
    T_SoldierInfo& row = rows.soldiers[panhead];
    row.Range = 1;
    row.Attack_Target = Everything;
    row.Move_Type = battle::OnGround;
    row.Move_Speed = 200;
    row.Attack_Speed = 1000;
    row.levels = {{.Lvl = 1, .Attack = 50, .HP = 100}};
    std::vector<CBaseSoldier*> soldiers;
    for (int i = 0; i < 6; ++i) soldiers.push_back(battle.PushSoldier(yard.objectId, panhead, 1));
    start();
    CBaseSoldier& intruder = attacker(dummy(100000), {54, middle});
    until(8000);
    for (CBaseSoldier* soldier : soldiers) EXPECT_EQ(soldier->target, &intruder);
    EXPECT_LT(intruder.hp, intruder.maxHp);

    intruder.setPosition(battle.region.stage.GetMapPositionByCell(5, 5, SceneStage::Centre));
    intruder.status |= Hidden;
    until(20000);
    for (CBaseSoldier* soldier : soldiers) {
        EXPECT_EQ(soldier->target, nullptr);
        const Cell cell = battle.region.stage.GetNodeCellPostion(*soldier);
        EXPECT_LE(getObjectRange(cell, {middle, middle}), 7);
    }
}

TEST_F(BattleTest, a_pet_dies_and_revives_with_its_hero) {
    house(100, {60, 60});
    start();
    CBaseSoldier& hero = attacker(fighter(), {20, 20});
    constexpr uint16_t snail = 900;
    rows.heroes[snail] = dummy(300);
    CBaseSoldier& pet = *battle.CreatePet(
        {.siteId = hero.primaryId, .staticId = snail, .heroId = snail, .level = 1}, CampAttacker);
    EXPECT_EQ(hero.bound, &pet);
    hero.hp = 0;
    frames(AStep);
    EXPECT_EQ(pet.hp, 0);
    hero.hp = 10;
    frames(AStep);
    EXPECT_EQ(pet.hp, 300);
}
