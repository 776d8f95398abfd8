// Battles of the arena, which no player controls: the heroes of both sides walk towards each other, fight,
// and attack the other side's main building.
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "tests/Battle/BattleTest.h"

struct ArenaTest : testing::Test, ArenaOwner, BattleView {
    ArenaTest() {
        arena.views.add(this);
        T_BuildInfo& row = rows.buildings[1];
        row.Type = 0, row.SubType = 1, row.Lattice1 = 4;
        row.Levels = {{.Defense_Hp = 1}};
        for (int16_t i = 0; i < 20; ++i) roads[0].push_back({int16_t(2000 + i * 200), 2500});
    }

    CBaseSoldier& hero(E_Game_Camp_State camp, int hp, int attack) {
        T_HeroInfo row = BattleTest::fighter(hp, attack);
        row.Move_Speed = 300;
        const uint16_t id = ++m_last;
        rows.heroes[id] = row;
        CBaseSoldier& unit = *arena.PushHero({.staticId = id, .heroId = id, .level = 1}, camp);
        unit.setPosition({camp == CampAttacker ? 2400.f : 5400.f, 2500});
        return unit;
    }
    // Places a main building at each end of the road, and starts.
    void start() {
        arena.PushBuilding({.id = 1, .x = 14, .y = 68, .staticId = 1}, CampAttacker);
        arena.PushBuilding({.id = 0, .x = 54, .y = 29, .staticId = 1}, CampDefender);
        arena.StartBattle(roads);
    }
    void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override { most[camp] = hp; }
    void ArenaBattleEnd(E_Game_Camp_State side) override { winner = side; }

    BattleRows rows;
    AStarWalk walk;
    ArenaRoads roads;
    SceneArenaProcessor arena{rows, walk, this};
    int32_t most[2] = {};
    std::optional<E_Game_Camp_State> winner;

private:
    uint16_t m_last = 0;
};

TEST_F(ArenaTest, a_main_building_has_twice_the_hp_of_its_heroes) {
    arena.SetNobilityPower(30, 10);
    hero(CampAttacker, 1000, 100);
    const CBaseSoldier& weak = hero(CampDefender, 100, 10);
    start();
    EXPECT_EQ(most[CampAttacker], 2 * 2 * 1200);  // the attacker's higher rank adds a fifth to his HP
    EXPECT_EQ(weak.maxHp, 200);
    EXPECT_EQ(most[CampDefender], 1000);  // the minimum
}

TEST_F(ArenaTest, heroes_meet_on_their_road_and_the_better_ones_win) {
    CBaseSoldier& strong = hero(CampAttacker, 5000, 400);
    CBaseSoldier& weak = hero(CampDefender, 1000, 50);
    EXPECT_TRUE(arena.IsEnd());
    start();
    EXPECT_EQ(strong.pathLength, 17);
    EXPECT_EQ(strong.path[0].x, roads[0][3].x);
    EXPECT_EQ(weak.path[0].x, roads[0][16].x);
    while (weak.hp > 0 && arena.GetCurrFPS() < 3000) arena.Run();
    EXPECT_GT(strong.hp, 5000);
    while (!arena.GetBuilding(CampDefender)->GetIsDead() && arena.GetCurrFPS() < 5000) arena.Run();
    const int fallen = arena.GetCurrFPS();
    while (!arena.IsEnd() && arena.GetCurrFPS() < 5400) arena.Run();
    EXPECT_EQ(arena.GetCurrFPS(), fallen + 30);  // the building collapses for a second
    EXPECT_EQ(winner, CampAttacker);
}

TEST_F(ArenaTest, a_pet_walks_with_its_hero) {
    CBaseSoldier& master = hero(CampAttacker, 1000, 100);
    hero(CampDefender, 1000, 100);
    rows.heroes[900] = BattleTest::dummy(50);
    rows.heroes[900].Move_Speed = 900;
    CBaseSoldier& pet = *arena.CreatePet(
        {.siteId = master.primaryId, .staticId = 900, .heroId = 900, .level = 1}, CampAttacker);
    start();
    for (int i = 0; i < 120; ++i) arena.Run();
    EXPECT_LE(getObjectRange(arena.region.stage.GetNodeCellPostion(pet),
                             arena.region.stage.GetNodeCellPostion(master)),
              4);
    master.hp = 0;
    for (int i = 0; i < 6; ++i) arena.Run();
    EXPECT_EQ(pet.hp, 0);
}

TEST_F(ArenaTest, a_battle_that_was_paused_catches_up_five_seconds_at_a_time) {
    hero(CampAttacker, 1000, 0);
    hero(CampDefender, 1000, 0);
    start();
    for (int i = 0; i < 100; ++i) arena.Run();
    EXPECT_FALSE(arena.ResumeBattle());
    EXPECT_EQ(arena.GetCurrFPS(), 251);
}

// A summoned hero continues on the path of the hero who has summoned him.
TEST_F(ArenaTest, summoned_heroes_follow_the_path_of_their_summoner) {
    CBaseSoldier& caller = hero(CampAttacker, 1000, 100);
    hero(CampDefender, 1000, 100);
    rows.heroes[503] = BattleTest::fighter(200, 10);
    rows.summons[1] = {.ID = 1, .HeroID = 503, .HeroLvl = 1, .BindSite = 0, .LastTime = 20001};
    rows.skill(1001, {.Mark = 1001,
                      .Lvl = 1,
                      .Condition = OnHealth,
                      .Limit2 = 100,
                      .Chance = 100,
                      .Cast_Times = 1,
                      .Cast_Type = SkillPlace::Caster,
                      .Summons = {1}});
    caller.talents = {1001};
    start();
    for (int i = 0; i < 6; ++i) arena.Run();
    const auto& heroes = arena.policy.sides[CampAttacker].heroes;
    ASSERT_EQ(heroes.size(), 2u);
    EXPECT_EQ(heroes[1]->maxHp, 400);
    EXPECT_EQ(heroes[1]->GetMoveTarget(), caller.GetMoveTarget());
    EXPECT_EQ(heroes[1]->x, caller.x - 100);
}
