// Skills and buffs in a battle: when they are cast, whom they hit, and when they end. BattleTest.h has the
// table rows and runs the frames.
#include "tests/Battle/BattleTest.h"

struct SkillTest : BattleTest {
    using BattleView::on;
    void on(const battle::Hurts& e) override { hurt.push_back({&e.unit, e.damage}); }
    void on(const battle::Casts&) override { ++casts; }
    void on(const battle::BuffEnds&) override { ++ended; }

    // Two heroes beside each other, in a battle that doesn't end.
    void begin() {
        victim = &defender(dummy(), {40, 40});
        start(StateCoopRoom);
        caster = &attacker(dummy(), {39, 40});
        caster->target = victim;
        for (CBaseSoldier* unit : {caster, victim})
            unit->lastAttack = 1;  // so that they never attack by themselves
    }
    // A skill that hits the caster's target.
    static T_SkillInfo hit(int damage) {
        return {.Attack_Favorite = CastersTarget,
                .cast_distance = 9,
                .Cast_Type = SkillPlace::Target,
                .Enhance = 1,  // percent of the caster's attack, which is 0 here
                .DamageValue = damage};
    }
    // Lets `from` give `to` a buff for `lasts` milliseconds; 0: the buff works at once, and doesn't last.
    void buff(CBaseObject& from, CBaseObject& to, Buff::Kind kind, int value, int lasts = 0) {
        from.target = &to;
        cast(from, skill({.Attack_Favorite = CastersTarget,
                          .cast_distance = 40,
                          .Cast_Type = SkillPlace::Target,
                          .LastTime = lasts,
                          .BufferRepeat = 1,
                          .BufferType = {kind},
                          .BufferValue = {value}}));
    }
    // Lets `caster` summon a hero.
    CBaseSoldier& summon(const T_HeroInfo& hero, int lasts) {
        constexpr uint16_t kind = 503, summons = 1;
        rows.heroes[kind] = hero;
        rows.summons[summons] = {
            .ID = summons, .HeroID = kind, .HeroLvl = 1, .BindSite = 0, .LastTime = lasts};
        cast(*caster, skill({.Cast_Type = SkillPlace::Caster, .Summons = {summons}}));
        return *battle.policy.sides[CampAttacker].heroes.at(1);
    }

    CBaseSoldier *caster = nullptr, *victim = nullptr;
    struct Hurt {
        const CBaseObject* unit;
        int64_t damage;
    };
    std::vector<Hurt> hurt;
    int casts = 0, ended = 0;  // skills that were cast, and buffs that have ended
};

TEST_F(SkillTest, a_stunned_hero_casts_nothing) {
    begin();
    const uint16_t blow = skill(hit(50));
    buff(*victim, *caster, Buff::Stun, 1, 1500);
    casts = 0;
    caster->skillId = blow;
    caster->mp = CBaseObject::MaxMP;
    EXPECT_FALSE(battle.magic.HeroCastSkill(*caster, OnStrike));
    until(2000);
    EXPECT_TRUE(battle.magic.HeroCastSkill(*caster, OnStrike));
    EXPECT_EQ(casts, 1);
    EXPECT_EQ(victim->hp, 950);
    EXPECT_EQ(caster->mp, 0);
}

TEST_F(SkillTest, a_shield_stops_one_effect_and_returns_later) {
    begin();
    victim->target = victim;
    constexpr uint16_t returns = 5000;  // milliseconds from the loss of the shield to its return
    cast(*victim, skill({.Target_Type = SkillSide::Own,
                         .Cast_Type = SkillPlace::Caster,
                         .LastTime = 60000,
                         .HeartbeatTime = returns,
                         .BufferType = {Buff::Shield},
                         .BufferValue = {1}}));
    EXPECT_TRUE(victim->status & BuffShield);
    until(1000);
    buff(*caster, *victim, Buff::Stun, 1, 1500);
    EXPECT_EQ(victim->status, 0u);  // the shield has stopped the stun, and is used up
    EXPECT_EQ(ended, 1);            // the end of the shield is shown
    until(1000 + returns - 200);
    EXPECT_FALSE(victim->status & BuffShield);
    until(1000 + returns + 200);
    EXPECT_TRUE(victim->status & BuffShield);
}

TEST_F(SkillTest, a_skill_revives_dead_heroes_with_half_their_health) {
    begin();
    const uint16_t salts = skill({.Target_Type = SkillSide::Own,
                                  .GameObjectType = SkillHits::DeadHeroes,
                                  .Cast_Type = SkillPlace::AroundCaster,
                                  .Cast_Range = 5,
                                  .Cast_MaxEffectNum = 1,
                                  .BufferType = {Buff::Health},
                                  .BufferValue = {-50}});  // a negative loss heals
    CBaseSoldier& friendly = attacker(dummy(), {38, 40});
    friendly.hp = 0;
    battle.magic.AffectObjectLoss(friendly);
    until(1000);
    cast(*caster, salts);
    EXPECT_FALSE(friendly.GetIsDead());
    // `friendly` gets up after a second and a half.
    until(2400);
    EXPECT_EQ(friendly.hp, 0);
    until(2600);
    EXPECT_EQ(friendly.hp, 500);
}

TEST_F(SkillTest, a_buff_leaves_no_trace_when_it_ends) {
    begin();
    for (int kind = Buff::DamageTaken; kind <= Buff::MaxRebound; ++kind) {
        const bool hasLastingEffect =
            kind == Buff::Health || kind == Buff::MP || kind == Buff::SecondLife || kind == Buff::Shape;
        if (hasLastingEffect) continue;
        for (int value : {-50, 40}) {
            constexpr int aSecond = 1000;  // milliseconds
            buff(*caster, *victim, Buff::Kind(kind), value, aSecond);
            frames(48);  // 1.6 seconds
            SCOPED_TRACE(std::to_string(kind) + " with " + std::to_string(value));
            const Modifiers& now = victim->buffs;
            EXPECT_EQ(victim->status, 0u);
            EXPECT_EQ(victim->maxHp, 1000);
            for (double factor : {now.move, now.attackSpeed, now.attack, now.damageTaken, now.gainMP})
                EXPECT_DOUBLE_EQ(factor, 1);
            for (int bonus : {now.roquet, now.dodge, now.crit, now.tenacity, now.hitDamage, int(now.reflect),
                              now.hpPercent, int(now.restoreHP), now.maxDamage})
                EXPECT_EQ(bonus, 0);
            EXPECT_EQ(now.maxRebound, -1);
            victim->hp = victim->maxHp;
        }
    }
}

TEST_F(SkillTest, raising_the_maximum_hp_heals_and_restoring_it_does_not) {
    begin();
    buff(*caster, *victim, Buff::MaxHealth, 50, 1000);
    EXPECT_EQ(victim->hp, 1500);
    until(2000);
    EXPECT_EQ(victim->hp, 1000);
    buff(*caster, *victim, Buff::MaxHealth, -50, 1000);
    until(4000);
    EXPECT_EQ(victim->maxHp, 1000);
    EXPECT_EQ(victim->hp, 500);
}

TEST_F(SkillTest, casting_a_buff_again_prolongs_it_or_adds_to_its_effect) {
    begin();
    const uint16_t cheer = skill({.Attack_Favorite = CastersTarget,
                                  .cast_distance = 9,
                                  .Cast_Type = SkillPlace::Target,
                                  .LastTime = 2000,
                                  .BufferRepeat = 1,
                                  .BufferType = {Buff::AttackPower},
                                  .BufferValue = {100}});
    cast(*caster, cheer);
    until(1000);
    cast(*caster, cheer);
    EXPECT_DOUBLE_EQ(victim->buffs.attack, 2);
    until(2400);
    EXPECT_DOUBLE_EQ(victim->buffs.attack, 2);
    until(3400);
    EXPECT_DOUBLE_EQ(victim->buffs.attack, 1);
    rows.stackingBuffs = {Buff::AttackPower};
    for (int i = 0; i < 400; ++i) cast(*caster, cheer);
    EXPECT_GT(victim->buffs.attack, 1e80);  // each cast has doubled the bonus
    until(6000);
    EXPECT_NEAR(victim->buffs.attack, 1, 1e-9);
}

TEST_F(SkillTest, a_buff_may_dispel_itself) {
    begin();
    constexpr uint8_t group = 3;
    cast(*caster, skill({.Attack_Favorite = CastersTarget,
                         .cast_distance = 9,
                         .Cast_Type = SkillPlace::Target,
                         .Enhance = 1,
                         .DamageValue = 10,
                         .LastTime = 5000,
                         .HeartbeatTime = 1000,
                         .BufferRepeat = 1,
                         .BufferEffect = group,
                         .BufferType = {Buff::Poison, Buff::AttackPower},
                         .BufferValue = {1, 50},
                         .DispelMask = 1 << (group - 1)}));
    EXPECT_DOUBLE_EQ(victim->buffs.attack, 1.5);
    until(5000);
    EXPECT_DOUBLE_EQ(victim->buffs.attack, 1);
    EXPECT_EQ(hurt.size(), 2u);  // from the cast, and from one heartbeat
}

TEST_F(SkillTest, a_skill_waits_for_its_cooldown_and_its_condition) {
    begin();
    constexpr uint16_t cooldown = 5000;  // milliseconds
    constexpr uint32_t first = 12400, second = first + cooldown;
    const uint16_t rests = skill({.Cast_cooldownTime = cooldown, .Cast_Type = SkillPlace::Caster});
    until(first);
    cast(*caster, rests);
    cast(*caster, rests);
    EXPECT_EQ(casts, 1);
    until(second);
    cast(*caster, rests);
    EXPECT_EQ(casts, 2);

    // This talent is cast twice as soon as the caster has no more than 30 percent of his HP.
    casts = 0;
    caster->talents = {
        skill({.Condition = OnHealth, .Limit1 = 0, .Limit2 = 30, .Chance = 100, .Cast_Times = 2})};
    until(18000);
    EXPECT_EQ(casts, 0);
    caster->hp = 300;
    until(19000);
    EXPECT_EQ(casts, 2);
}

TEST_F(SkillTest, a_cast_is_numbered_by_its_caster_and_skill) {
    begin();
    constexpr uint16_t blow = 1001;
    EXPECT_EQ(SceneMagicManager::GetHeroSpellID(*caster, blow), blow + caster->primaryId * 65535u);
}

TEST_F(SkillTest, an_area_skill_shares_its_damage_and_limits_its_hits) {
    begin();
    for (int i = 0; i < 3; ++i) attacker(dummy(), {41, 40});
    const uint16_t storm = skill({.Cast_Type = SkillPlace::AroundCaster,
                                  .Cast_Range = 4,
                                  .Cast_MaxEffectNum = 3,
                                  .Enhance = 1,
                                  .DamageValue = 90,
                                  .Apportionment = 1});
    cast(*victim, storm);
    ASSERT_EQ(hurt.size(), 3u);
    for (const auto& [unit, damage] : hurt) EXPECT_EQ(damage, 30);

    // A spell that strikes several times hits at most `Cast_MaxNumber` units altogether.
    hurt.clear();
    cast(*victim, skill({.MagicChance = 100,
                         .Cast_Type = SkillPlace::AroundCaster,
                         .Cast_Range = 4,
                         .Cast_MaxEffectNum = 3,
                         .Cast_MaxNumber = 5,
                         .Enhance = 1,
                         .DamageValue = 10,
                         .MagicLastTime = 5000,
                         .MagicHeartbeatTime = 1000}));
    until(8000);
    EXPECT_EQ(hurt.size(), 5u);
}

TEST_F(SkillTest, a_skill_can_hit_a_strip_ahead_of_its_caster_or_on_both_sides) {
    begin();
    caster->direction = 6;  // to the right on the screen, which is diagonal on the grid
    victim->setPosition({float(caster->x + 300), float(caster->y)});
    const battle::Point behind{-300, 0}, tooFar{1500, 0}, aside{300, 300};  // offsets from the caster
    for (const battle::Point offset : {behind, tooFar, aside}) {
        CBaseSoldier& unit = defender(dummy(), {10, 10});
        battle.policy.AddBattleHero(unit);
        unit.hp = unit.maxHp = 100;
        unit.setPosition({float(caster->x) + offset.x, float(caster->y) + offset.y});
    }
    T_SkillInfo strip{.Cast_Type = SkillPlace::BeforeCaster,
                      .Cast_Range = 8,
                      .Cast_MaxEffectNum = 9,
                      .Azimuth = SkillShape::Ahead,
                      .HalfWidth = 1,
                      .Enhance = 1,
                      .DamageValue = 10};
    cast(*caster, skill(strip));
    ASSERT_EQ(hurt.size(), 1u);
    EXPECT_EQ(hurt[0].unit, victim);
    hurt.clear();
    strip.Azimuth = SkillShape::BothWays;
    cast(*caster, skill(strip));
    EXPECT_EQ(hurt.size(), 2u);  // `victim`, and the unit behind the caster
}

TEST_F(SkillTest, immune_units_take_no_damage_and_reflect_none) {
    begin();
    victim->status = Immune;
    victim->buffs.reflect = 50;  // percent
    cast(*caster, skill(hit(100)));
    EXPECT_EQ(victim->hp, 1000);
    EXPECT_EQ(caster->hp, 1000);
    victim->status = 0;
    cast(*caster, skill(hit(100)));
    EXPECT_EQ(victim->hp, 950);
    EXPECT_EQ(caster->hp, 950);
}

// A flying spell works in the update after its cast, however long it is shown flying. If its flight is over
// by then, it never works. It has to stay so, as all devices do the same.
TEST_F(SkillTest, a_flying_spell_works_in_the_update_after_its_cast_or_never) {
    begin();
    const uint16_t arrow = skill(hit(100));
    rows.skills[arrow].Speed = 10;  // the arrow flies for many seconds
    cast(*caster, arrow);
    frames(AStep);
    EXPECT_EQ(victim->hp, 900);
    rows.skills[arrow].Speed = 10000;  // the arrow arrives before the next update
    cast(*caster, arrow);
    until(5000);
    EXPECT_EQ(victim->hp, 900);
    cast(*caster, arrow);  // it can't be cast again
    EXPECT_EQ(casts, 2);
}

TEST_F(SkillTest, summoned_heroes_fight_and_die_with_their_summoner) {
    begin();
    constexpr int withSummoner = 20001;  // a summoned hero whose number ends in 01 leaves with his summoner
    const CBaseSoldier& summoned = summon(fighter(200, 10), withSummoner);
    EXPECT_EQ(battle.policy.sides[CampAttacker].heroes.size(), 2u);
    EXPECT_EQ(summoned.hp, 200);
    until(3000);
    EXPECT_LT(victim->hp, 1000);
    caster->hp = 0;
    battle.magic.AffectObjectLoss(*caster);
    EXPECT_EQ(summoned.hp, 0);
}

TEST_F(SkillTest, summoned_heroes_die_when_their_time_is_over) {
    begin();
    const CBaseSoldier& summoned = summon(dummy(), 5000);
    until(4900);
    EXPECT_GT(summoned.hp, 0);
    until(6000);
    EXPECT_EQ(summoned.hp, 0);
}

TEST_F(SkillTest, heroes_who_each_summon_another_like_them_are_limited) {
    begin();
    constexpr uint16_t summons = 1;  // the row that `summon` adds
    T_HeroInfo twin = dummy();
    twin.Natural[0] = skill(
        {.Condition = OnEntering, .Chance = 100, .Cast_Type = SkillPlace::Caster, .Summons = {summons}});
    summon(twin, 5000);
    EXPECT_EQ(battle.policy.sides[CampAttacker].heroes.size(), 5u);  // the caster and four twins
}

TEST_F(SkillTest, a_player_can_have_six_spells_at_work_at_a_time) {
    begin();
    const uint16_t rain = skill({.MagicChance = 100,
                                 .Cast_Type = SkillPlace::AroundCaster,
                                 .Cast_Range = 3,
                                 .Cast_MaxEffectNum = 9,
                                 .Enhance = 1,
                                 .DamageValue = 10,
                                 .MagicLastTime = 3000,
                                 .MagicHeartbeatTime = 1000});
    constexpr int most = 6;
    const battle::Point there = victim->position();
    const auto castThere = [&] { return battle.magic.CastMagicFromPlayer(nullptr, rain, there); };
    for (int i = 0; i < most; ++i) EXPECT_TRUE(castThere());
    EXPECT_FALSE(castThere());
    EXPECT_EQ(victim->hp, 1000 - most * 10);
    // The spells follow the player's finger away from the victim, and hit nobody any more.
    for (int i = 0; i < most; ++i) battle.magic.SetMagicPostion(i, {there.x + 2000, there.y});
    until(4000);
    EXPECT_EQ(victim->hp, 1000 - most * 10);
    EXPECT_TRUE(castThere());
}
