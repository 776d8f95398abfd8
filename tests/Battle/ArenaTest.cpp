// Battles of the arena, which no player controls: the heroes of both sides walk towards each other, fight,
// and attack the other side's main building.
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "tests/Battle/BattleTest.h"

struct ArenaTest : testing::Test, ArenaOwner, BattleView {
    ArenaTest() {
        arena.views.add(this);
        T_BuildInfo& row = rows.buildings[MainBuilding];
        row.Type = uint8_t(HouseType::Town);
        row.SubType = 1;
        row.Lattice1 = 4;  // width in cells
        row.Levels = {{.Defense_Hp = 1}};
        for (int i = 0; i < 20; ++i) roads[0].push_back({int16_t(2000 + i * 200), 2500});
    }

    // Adds a hero near his side's end of the road.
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
        arena.PushBuilding({.id = 1, .x = 14, .y = 68, .staticId = MainBuilding}, CampAttacker);
        arena.PushBuilding({.id = 0, .x = 54, .y = 29, .staticId = MainBuilding}, CampDefender);
        arena.StartBattle(roads);
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) arena.Run();
    }
    // Runs frames until `isSo` returns true, or the frame `last` is reached.
    void until(auto isSo, int last) {
        while (!isSo() && arena.GetCurrFPS() < last) arena.Run();
    }
    void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override { buildingHP[camp] = hp; }
    void ArenaBattleEnd(E_Game_Camp_State side) override { winner = side; }

    static constexpr uint8_t MainBuilding = 1;  // id of the main building's row
    BattleRows rows;
    AStarWalk walk;
    ArenaRoads roads;
    SceneArenaProcessor arena{rows, walk, this};
    int32_t buildingHP[2] = {};  // HP of the main buildings at the start, by side
    std::optional<E_Game_Camp_State> winner;

private:
    uint16_t m_last = 0;  // id of the latest hero
};

TEST_F(ArenaTest, a_main_building_has_twice_the_hp_of_its_heroes) {
    // The attackers get the difference between the ranks as a bonus in percent.
    constexpr int attackersRank = 30, defendersRank = 10;
    arena.SetNobilityPower(attackersRank, defendersRank);
    hero(CampAttacker, 1000, 100);
    const CBaseSoldier& weak = hero(CampDefender, 100, 10);
    start();
    EXPECT_EQ(weak.maxHp, 200);                         // in the arena, heroes have twice their usual HP
    EXPECT_EQ(buildingHP[CampAttacker], 2 * 2 * 1200);  // 1000 HP, and 20 percent for the rank
    EXPECT_EQ(buildingHP[CampDefender], 1000);          // the minimum
}

TEST_F(ArenaTest, heroes_meet_on_their_road_and_the_better_ones_win) {
    CBaseSoldier& strong = hero(CampAttacker, 5000, 400);
    CBaseSoldier& weak = hero(CampDefender, 1000, 50);
    EXPECT_TRUE(arena.IsEnd());
    start();
    // The heroes' paths begin at the next point of the road.
    EXPECT_EQ(strong.pathLength, 17);
    EXPECT_EQ(strong.path[0].x, roads[0][3].x);
    EXPECT_EQ(weak.path[0].x, roads[0][16].x);
    until([&] { return weak.hp <= 0; }, 3000);
    EXPECT_GT(strong.hp, strong.maxHp / 2);
    until([&] { return arena.GetBuilding(CampDefender)->GetIsDead(); }, 5000);
    const int fallen = arena.GetCurrFPS();
    until([&] { return arena.IsEnd(); }, 5400);
    EXPECT_EQ(arena.GetCurrFPS(), fallen + battle::FramesASecond);  // the building collapses for a second
    EXPECT_EQ(winner, CampAttacker);
}

TEST_F(ArenaTest, a_pet_walks_with_its_hero) {
    CBaseSoldier& master = hero(CampAttacker, 1000, 100);
    hero(CampDefender, 1000, 100);
    constexpr uint16_t owl = 900;
    rows.heroes[owl] = BattleTest::dummy(50);
    rows.heroes[owl].Move_Speed = 900;
    CBaseSoldier& pet = *arena.CreatePet(
        {.siteId = master.primaryId, .staticId = owl, .heroId = owl, .level = 1}, CampAttacker);
    start();
    frames(120);
    const SceneStage& stage = arena.region.stage;
    EXPECT_LE(getObjectRange(stage.GetNodeCellPostion(pet), stage.GetNodeCellPostion(master)), 4);
    master.hp = 0;
    frames(Battle::AIFrames);
    EXPECT_EQ(pet.hp, 0);
}

TEST_F(ArenaTest, a_battle_that_was_paused_catches_up_five_seconds_at_a_time) {
    hero(CampAttacker, 1000, 0);
    hero(CampDefender, 1000, 0);
    start();
    constexpr int before = 100, fiveSeconds = 5 * battle::FramesASecond;
    frames(before);
    EXPECT_FALSE(arena.ResumeBattle());
    EXPECT_EQ(arena.GetCurrFPS(), before + fiveSeconds + 1);
}

TEST_F(ArenaTest, summoned_heroes_follow_the_path_of_their_summoner) {
    CBaseSoldier& caller = hero(CampAttacker, 1000, 100);
    hero(CampDefender, 1000, 100);
    constexpr uint16_t helper = 503, summons = 1, call = 1001;  // ids of the hero, the summons and the skill
    rows.heroes[helper] = BattleTest::fighter(200, 10);
    rows.summons[summons] = {.ID = summons, .HeroID = helper, .HeroLvl = 1, .BindSite = 0, .LastTime = 20001};
    rows.skill(call, {.Mark = call,
                      .Lvl = 1,
                      .Condition = OnHealth,
                      .Limit2 = 100,
                      .Chance = 100,
                      .Cast_Times = 1,
                      .Cast_Type = SkillPlace::Caster,
                      .Summons = {summons}});
    caller.talents = {call};
    start();
    frames(Battle::AIFrames);
    const auto& heroes = arena.policy.sides[CampAttacker].heroes;
    ASSERT_EQ(heroes.size(), 2u);
    const CBaseSoldier& summoned = *heroes[1];
    EXPECT_EQ(summoned.maxHp, 400);
    EXPECT_EQ(summoned.GetMoveTarget(), caller.GetMoveTarget());
    EXPECT_EQ(summoned.x, caller.x - 100);
}
