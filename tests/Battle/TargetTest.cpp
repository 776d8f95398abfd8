// Which enemy a unit attacks. BattleTest.h has the table rows and runs the frames.
#include "tests/Battle/BattleTest.h"

struct TargetTest : BattleTest {
    // Adds a defender `range` cells to the right of `seeker`.
    CBaseSoldier& foe(int range, int hp = 100) { return defender(dummy(hp), {float(20 + range), 20}); }
    // Returns the target that `seeker` finds by a `TargetPolicy`, at most `range` cells away.
    CBaseObject* seek(uint8_t policy, int range, uint8_t targets = Everything) {
        return battle.policy.GetAttackNode(
            CampDefender,
            {.attacker = seeker, .targets = targets, .policy = policy, .maxRange = uint8_t(range)});
    }
    void begin() {
        start(StateCoopRoom);
        seeker = &attacker(dummy(), {20, 20});
    }
    CBaseSoldier* seeker = nullptr;
};

TEST_F(TargetTest, the_target_is_the_first_enemy_in_range_or_else_the_nearest) {
    CBaseSoldier &first = foe(5), &nearer = foe(3);
    begin();
    EXPECT_EQ(seek(NearestHero, 6), &first);
    EXPECT_EQ(seek(NearestHero, 2), &nearer);
    nearer.status = Hidden;
    EXPECT_EQ(seek(NearestHero, 2), &first);
}

TEST_F(TargetTest, of_equally_near_targets_heroes_come_before_buildings) {
    CBaseBuilding& wall = building(HouseKind::HedgeWall, {.Defense_Hp = 10}, {22, 20}, OneCell);
    CBaseBuilding& kitchen = building(HouseKind::SpellKitchen, {.Defense_Hp = 10}, {24, 20}, OneCell);
    CBaseSoldier& hero = foe(4);
    begin();
    EXPECT_EQ(seek(NearestOfAll, 2), &hero);
    hero.status = NoTarget;
    EXPECT_EQ(seek(NearestOfAll, 2), &kitchen);
    EXPECT_EQ(seek(NearestOfAll, 2, battle::InAir), nullptr);  // nothing here flies
    EXPECT_EQ(seek(AnyWall, 9), &wall);
    constexpr uint8_t unknownPolicy = 99;
    EXPECT_EQ(seek(unknownPolicy, 9), nullptr);
}

TEST_F(TargetTest, the_weakest_target_is_found_by_hp_or_by_share_of_hp) {
    CBaseSoldier &big = foe(4, 1000), &half = foe(5, 200), &strange = foe(3);
    begin();
    big.hp = 500, half.hp = 100;
    strange.maxHp = 0;  // so that its share of HP can't be computed
    EXPECT_EQ(seek(LowestHealth, 9), &big);
    EXPECT_EQ(seek(LowestHP, 9), &half);
    EXPECT_EQ(seek(LowestHP, 4), &strange);
}

TEST_F(TargetTest, choosing_a_random_target_draws_no_number_if_none_is_in_range) {
    foe(4), foe(5), foe(8);
    constexpr uint32_t seed = 5;
    begin();
    walk.randomize(seed);
    EXPECT_EQ(seek(AnyoneInRange, 1), nullptr);
    const int next = walk.randGet(1000);
    walk.randomize(seed);
    EXPECT_EQ(walk.randGet(1000), next);
    std::set<CBaseObject*> found;
    for (int i = 0; i < 50; ++i) found.insert(seek(AnyoneInRange, 6));
    EXPECT_EQ(found.size(), 2u);
}

TEST_F(TargetTest, dead_units_are_deleted_after_a_while_but_stay_readable_as_targets) {
    CBaseSoldier &fallen = foe(4), &other = foe(9);
    begin();
    const uint16_t id = fallen.primaryId;
    other.target = &fallen;
    fallen.hp = 0;
    constexpr int removed = 100, last = removed + SceneBattlePolicy::UsualRecycleFrames;  // frames
    battle.policy.deleteINode(fallen);
    battle.policy.DealDeletedObject(removed);
    EXPECT_EQ(battle.policy.sides[CampDefender].heroes, std::vector<CBaseSoldier*>{&other});
    battle.policy.DealDeletedObject(last);
    EXPECT_EQ(battle.region.GetBaseObject(id), &fallen);
    battle.policy.DealDeletedObject(last + 1);
    EXPECT_EQ(battle.region.GetBaseObject(id), nullptr);
    EXPECT_FALSE(other.target->GetLockon());
}

TEST_F(BattleTest, no_two_units_have_the_same_id) {
    constexpr uint16_t firstId = 51, lastId = 65534;
    const auto push = [this] {
        constexpr uint16_t barracks = 0, panhead = 1;
        constexpr uint8_t level = 1;
        return battle.PushSoldier(barracks, panhead, level);
    };
    EXPECT_EQ(push()->primaryId, firstId);
    CBaseSoldier* last = nullptr;
    while (CBaseSoldier* soldier = push()) last = soldier;
    EXPECT_EQ(last->primaryId, lastId);
    // When all ids are used, no unit can be added any more.
    EXPECT_EQ(battle.PushDungeonBuilding({.id = 1}), nullptr);
}
