// A battle with table rows of its own, whose frames the test runs one by one:
//
//     TEST_F(BattleTest, a_tower_waits_before_its_first_shot) {
//         const CBaseBuilding& slinger = tower({.Defense_Attack_Speed = 800, .Defense_Range = 9}, {44, 40});
//         start();
//         attacker(fighter(), {40, 40});
//         until(600);
//         EXPECT_EQ(slinger.lastAttack, 0u);
//         until(1000);
//         EXPECT_EQ(slinger.lastAttack, 800u);
//     }
#pragma once

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "tools/scenario/BattleRows.h"

struct BattleTest : testing::Test, BattleView, BattleOwner {
    BattleTest() { battle.views.add(this); }

    using Cell = battle::Point;
    static constexpr uint8_t Everything = battle::OnGround | battle::InAir;
    static constexpr int AStep = Battle::AIFrames;  // frames from one step of the units to the next
    static constexpr int OneCell = 1;               // the size of a small building: see `building`

    // --- Before the start
    // `size`: the building's width and height in cells, without the path of one cell around it. `value`: the
    // amount that it stores.
    CBaseBuilding& building(HouseKind kind, T_BuildLvlInfo level, Cell at, int size = 2, int value = 0) {
        constexpr int subtypes = 100;  // a `HouseKind` is type * 100 + subtype
        const uint16_t id = ++m_lastRow;
        T_BuildInfo& row = rows.buildings[id];
        row.Type = uint8_t(int(kind) / subtypes), row.SubType = uint8_t(int(kind) % subtypes);
        row.Lattice1 = uint8_t(size), row.Lattice2 = 1;  // width of the building, and of the path around it
        row.Levels = {level};
        return *battle.PushDungeonBuilding({.value = value,
                                            .id = ++m_lastBuilding,
                                            .x = int16_t(at.x),
                                            .y = int16_t(at.y),
                                            .staticId = uint8_t(id)});
    }
    CBaseBuilding& house(int hp, Cell at) {
        return building(HouseKind::SpellKitchen, {.Defense_Hp = hp}, at);
    }
    // A tower that shoots at everything. It has 1000 HP if `level` doesn't say otherwise.
    CBaseBuilding& tower(T_BuildLvlInfo level, Cell at) {
        if (!level.Defense_Hp) level.Defense_Hp = 1000;
        level.Attack_Target = Everything;
        return building(HouseKind::SlingerTower, level, at);
    }
    CBaseSoldier& defender(const T_HeroInfo& hero, Cell at) {
        return place(*battle.PushDefenderHero(data(hero)), at);
    }
    void start(E_Game_State mode = StateRaid) { battle.StartBattle(mode); }

    // --- While it runs
    CBaseSoldier& attacker(const T_HeroInfo& hero, Cell at) {
        CBaseSoldier& unit = place(*battle.PushQZHero(data(hero)), at);
        battle.AddAttackerHero(unit);
        return unit;
    }
    void frames(int count) {  // runs this number of frames
        while (count-- > 0) battle.Run();
    }
    void until(uint32_t time) {  // runs until `time` milliseconds after the start
        while (battle.GetBattleMSecTime() < time) battle.Run();
    }

    // A hero who doesn't move, and attacks any unit beside him.
    static T_HeroInfo fighter(int hp = 1000, int attack = 100) {
        T_HeroInfo row;
        row.HP = hp, row.Attack = attack;
        row.Range = 1, row.Move_Speed = 0;
        row.Attack_Target = Everything, row.Move_Type = battle::OnGround;
        return row;
    }
    // A hero who neither moves nor attacks.
    static T_HeroInfo dummy(int hp = 1000) {
        T_HeroInfo row = fighter(hp, 0);
        row.Attack_Target = 0;
        row.Attack_Speed = 1'000'000;  // milliseconds between two blows
        return row;
    }
    // Adds a skill that works on everything. Returns its id.
    uint16_t skill(T_SkillInfo row) {
        constexpr int firstId = 1000;  // heroes and buildings have lower ids
        row.Attack_Target = Everything;
        const uint16_t id = uint16_t(firstId + ++m_lastRow);
        row.Mark = id, row.Lvl = 1;
        rows.skill(id, row);
        return id;
    }
    // Lets a unit cast a skill, whatever its MP.
    void cast(CBaseObject& caster, uint16_t id) {
        constexpr bool show = true;
        battle.magic.CastMagicFromSystem(id, show, caster, E_Battle_State(rows.skills[id].Condition));
    }

    BattleRows rows;
    AStarWalk walk;
    SceneBattleProcessor battle{rows, walk, this};

private:
    QZ_Hero_Data data(const T_HeroInfo& hero) {
        const uint16_t id = ++m_lastRow;
        rows.heroes[id] = hero;
        QZ_Hero_Data data;
        data.staticId = id, data.heroId = id, data.level = data.skillLevel = 1;
        return data;
    }
    CBaseSoldier& place(CBaseSoldier& unit, Cell at) {
        unit.setPosition(battle.region.stage.GetMapPositionByCell(int(at.x), int(at.y), SceneStage::Centre));
        return unit;
    }

    uint16_t m_lastRow = 0, m_lastBuilding = 0;
};
