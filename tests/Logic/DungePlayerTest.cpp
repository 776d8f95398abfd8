// Enemy towns, which the server sends in several messages. The last one starts the battle.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "tests/support/GameTest.h"

namespace {

using namespace Houses;
constexpr uint16_t Snail = 40001, SockOwl = 40011;  // pets

struct DungePlayerTest : GameTest {
    DungePlayerTest() {
        enterMainCity();
        enemy->ResetAll();
    }
    ~DungePlayerTest() override {
        InterludeFrame::Instance()->Close();
        game->SetGameState(StateMainCity);
        enemy->ResetAll();
    }

    // A message with buildings of these kinds, side by side, with object ids from 1.
    static MSG_RESP_ECTYPEBUILDING town(const std::vector<uint8_t>& kinds) {
        MSG_RESP_ECTYPEBUILDING m{.head = {1804}, .count = int16_t(kinds.size())};
        for (size_t i = 0; i < kinds.size(); ++i)
            m.buildings[i] = {
                .id = uint16_t(i + 1), .x = int16_t(21 + 8 * i), .y = 31, .level = 2, .staticId = kinds[i]};
        return m;
    }
    static MSG_RESP_ECTYPEHERO hero(uint16_t kind, int16_t building, uint8_t id) {
        return {.count = 1,
                .heroes = {{.building = building, .kind = kind, .level = 7, .id = id, .skillLevel = 1}}};
    }
    static void answer(int32_t dungeon) { receive(MSG_RESP_ECTYPEINFO{.head = {1801}, .dungeon = dungeon}); }
    static void begin(int32_t dungeon) {
        EXPECT_TRUE(Battles::setOut({BattleDungeon, nullptr, {}}));
        answer(dungeon);
    }
    static auto& side(E_Game_Camp_State camp) { return SceneBattleProcessor::Instance()->policy.sides[camp]; }
    static size_t units() { return SceneBattleProcessor::Instance()->region.buildings.size(); }

    DungePlayer* enemy = DungePlayer::Instance();
};

TEST_F(DungePlayerTest, the_last_message_about_a_town_starts_the_battle) {
    struct Case {
        int32_t dungeon;
        int state;
    };
    for (Case c : {Case{4, StateDungeon}, {1101, StateDungeonHard}, {2101, StateDungeonElite}}) {
        SCOPED_TRACE(c.dungeon);
        enemy->ResetAll();
        receive(town({HeroPorch, SlingerTower}));
        receive(hero(OldBodkin, 1, 9));
        ASSERT_TRUE(enemy->GetHeroById(9));
        EXPECT_EQ(enemy->GetHeroById(9)->GetSkillLvl(), 2);  // the message counts skill levels from 0
        begin(c.dungeon);
        EXPECT_EQ(game->GetState(), c.state);
        EXPECT_EQ(game->GetBattlePlayer(), enemy);
        EXPECT_EQ(enemy->GetUserId(), c.dungeon);
        EXPECT_EQ(units(), 2u);
        EXPECT_EQ(
            SceneBattleProcessor::Instance()->region.heroes.size() + side(CampDefender).heroes.size() > 0,
            true);
        NormalMap* map = SceneManager::GetInstance()->GetCurMap();
        ASSERT_TRUE(map);
        EXPECT_EQ(SceneManager::GetInstance()->GetCurScene()->GetMapId(), 5);
        EXPECT_TRUE(enemy->GetBuilding(1)->GetNode());
        game->SetGameState(StateMainCity);
    }
}

TEST_F(DungePlayerTest, a_player_who_cancels_loading_does_not_enter_the_battle) {
    InterludeFrame* interlude = InterludeFrame::Instance();
    ASSERT_TRUE(Battles::setOut({BattleDungeon, enemy, 1}));
    receive(town({HeroPorch}));
    receive(hero(OldBodkin, 1, 1));
    for (int i = 0; i < 90; ++i) interlude->Update(0.1f);
    tap(interlude, "CanvasBack");
    answer(1);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(units(), 0u);
}

// Messages of two battles at once can add the same hero twice. Then only one of his figures may point to him,
// since only one pointer is cleared when he is deleted.
TEST_F(DungePlayerTest, a_hero_who_is_added_twice_belongs_to_one_figure) {
    receive(town({HeroPorch}));
    receive(hero(OldBodkin, 1, 9));
    begin(4);
    const engine::Ptr<INode> first = BattleNodes::add(*enemy->GetHeroById(9), {4500, 2500}, 0);
    const engine::Ptr<INode> second = BattleNodes::add(*enemy->GetHeroById(9), {4600, 2500}, 0);
    EXPECT_EQ(first->GetData(), nullptr);
    EXPECT_EQ(second->GetData(), enemy->GetHeroById(9));
    receive(hero(OldBodkin, 1, 9));
    EXPECT_EQ(second->GetData(), nullptr);
}

TEST_F(DungePlayerTest, messages_with_wrong_counts_or_unknown_ids_do_no_harm) {
    constexpr uint8_t unknownHouse = 250;
    constexpr uint16_t unknownHero = 60'000;
    MSG_RESP_ECTYPEBUILDING three = town({PennyMill, PennyMill, PennyMill});
    three.count = 500;
    receive(three);
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    receive(town({PennyMill, unknownHouse}));  // there is already a building with the first id
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    MSG_RESP_ECTYPEHERO stranger = hero(unknownHero, 1, 1);
    stranger.count = 500;
    receive(stranger);
    EXPECT_TRUE(enemy->GetHeroList().empty());
    // A pet without its hero is kept, until another one replaces it.
    for (int i = 0; i < 2; ++i)
        receive(MSG_RESP_CAMPDUNGEONPET{.count = 1,
                                        .pets = {{.skillLevel = 3, .kind = Snail, .level = 5, .hero = 4}}});
    begin(31'000);  // an unknown dungeon: the loading screen closes, and the town is shown
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(InterludeFrame::Instance()->IsShow());
}

TEST_F(DungePlayerTest, the_loot_of_a_town_is_summed_up_when_its_last_buildings_arrive) {
    const auto send = [](MSG_RESP_ECTYPEBUILDING m, std::array<int32_t, 3> stored, bool isLast) {
        for (size_t i = 0; i < stored.size(); ++i) m.buildings[i].value = stored[i];
        m.isLast = isLast;
        receive(m);
    };
    const MSG_RESP_ECTYPEBUILDING mills = town({PennyMill, PennyMill, DewPress});
    send(mills, {500, 700, 90}, false);
    EXPECT_EQ(enemy->GetStorageMoney(), 0);
    enemy->ResetAll();
    send(mills, {500, 700, 90}, true);
    EXPECT_EQ(enemy->GetStorageMoney(), 1200);
    EXPECT_EQ(enemy->GetStorageCrystal(), 90);
    send(mills, {500, 700, 90}, true);  // the same message again
    EXPECT_EQ(enemy->GetStorageMoney(), 1200);

    enemy->ResetAll();  // full stores: no coin is lost by rounding
    constexpr int full = 16'000'001;
    send(town({PennyMill, PennyMill, PennyMill}), {full, full, full}, true);
    EXPECT_EQ(enemy->GetStorageMoney(), 3 * full);
}

TEST_F(DungePlayerTest, bonuses_of_towers_are_read_past_walls_but_not_past_other_buildings) {
    receive(town({BoltTower, HedgeWall, SoupTower, PennyMill, BoltTower}));
    MSG_RESP_ECTYPEBUILDINGPLUS crews{.count = 5};
    for (uint16_t i = 0; i < crews.count; ++i) crews.towers[i] = {.building = uint16_t(i + 1), .levels = {2}};
    receive(crews);
    const auto levels = [&](int32_t tower) { return enemy->GetBuildingBindHeroLevelInfo(tower).size(); };
    EXPECT_EQ(levels(1), 1u);
    EXPECT_EQ(levels(2), 0u);  // a wall, which heroes can't strengthen: the list goes on
    EXPECT_EQ(levels(3), 1u);
    EXPECT_EQ(levels(5), 0u);  // after a mill, which ends the list
}

TEST_F(DungePlayerTest, a_guild_boss_starts_with_the_hp_that_the_guild_has_left_him) {
    ASSERT_TRUE(Battles::setOut({BattleGuildBoss, enemy, {}}));
    receive(MSG_RESP_ECTYPEHERO{.count = 1, .heroes = {{.kind = SoupGrumble, .level = 9}}});
    // In the game, `GuildBoss` receives this message and passes it to `DungePlayer`.
    enemy->Server_RespEnterConsortiaBoss({.onlyHP = 5000, .boss = 1, .count = 1, .hp = {77}});
    EXPECT_EQ(game->GetState(), StateGuildBoss);
    EXPECT_EQ(enemy->GetBossHP(0), 5000);
    ASSERT_EQ(side(CampDefender).heroes.size(), 1u);
    CBaseSoldier* boss = *side(CampDefender).heroes.begin();
    EXPECT_EQ(boss->hp, 5000);

    // The damage to the boss is reported before the result is requested, and without that of earlier battles.
    enemy->SetBossHP(7, 900);
    boss->hp = 4200;
    player->FinishAttack();
    frame(5);
    EXPECT_EQ(enemy->GetBossAttackHP(), 800);
    EXPECT_EQ(server.count(Requests::HitClubBoss), 1);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(DungePlayerTest, heroes_on_the_sand_table_enter_in_two_waves) {
    MSG_RESP_SAND_TABLE_BATTLE m{
        .foeCount = 1,
        .ownCount = 12,  // more than the message can contain
        .foes = {{.x = 900, .y = 800, .kind = OldBodkin, .id = 3, .level = 5}},
        .own = {{.x = 1500, .y = 900, .kind = OldBodkin, .id = 1, .level = 9},
                {.x = 1500, .y = 1100, .kind = OldBodkin, .id = 2, .level = 9}},
        // Both pets belong to the first hero: the later one counts.
        .petCount = 2,
        .pets = {{.kind = Snail, .level = 2, .hero = 1}, {.kind = SockOwl, .level = 3, .hero = 1}}};
    ASSERT_TRUE(Battles::setOut({BattleSandTableMonster, enemy, {}}));
    enemy->Server_RespSandTableBattle(m);
    EXPECT_EQ(game->GetState(), StateSandTableMonster);
    EXPECT_EQ(enemy->GetWaitingEnterHeroCount(1), 1);
    EXPECT_EQ(enemy->GetWaitingEnterHeroCount(2), 0);
    enemy->DoSandTableHeroEnter(0);
    enemy->DoSandTableHeroEnter(1);
    enemy->DoSandTableHeroEnter(2);
    const Region& field = SceneBattleProcessor::Instance()->region;
    EXPECT_TRUE(field.GetBaseHero(3, CampDefender));
    ASSERT_TRUE(field.GetBaseHero(1, CampAttacker));
    EXPECT_TRUE(field.GetBaseHero(2, CampAttacker));
    ASSERT_TRUE(field.GetBaseHero(1, CampAttacker)->bound);
    EXPECT_EQ(field.GetBaseHero(1, CampAttacker)->bound->staticId, SockOwl);
}

// --- The player's progress in the dungeons

struct DungeonsTest : GameTest {
    DungeonsTest() {
        enterMainCity();
        static const bool listens = [] {
            for (uint32_t id : {NC::ThirdPlacePassed, NC::StarsOfDungeons24, NC::StarsOfDungeons60})
                NC::AddListener(id, [id] { told.push_back(id); });
            return true;
        }();
        EXPECT_TRUE(listens);
        told.clear();
    }
    void pass(uint16_t first, uint16_t last, uint8_t stars) {
        for (uint16_t id = first; id <= last; ++id) road.SetDungensStar(id, stars);
    }

    static inline std::vector<uint32_t> told;
    Dungeons road;
};

TEST_F(DungeonsTest, the_best_result_counts_and_milestones_are_reported_once) {
    EXPECT_EQ(road.GetDungensStar(3), Dungeons::NeverPassed);
    road.SetDungensStar(3, 0);
    EXPECT_EQ(road.GetPassDungensNum(1), 0);
    for (uint8_t stars : {1, 3, 2}) road.SetDungensStar(3, stars);
    EXPECT_EQ(road.GetDungensStar(3), 3);
    EXPECT_EQ(road.GetPassDungensNum(1), 1);
    EXPECT_EQ(told, std::vector<uint32_t>{NC::ThirdPlacePassed});

    told.clear();
    pass(1, 8, 2);
    EXPECT_TRUE(told.empty());
    pass(1, 8, 3);
    EXPECT_EQ(told, std::vector<uint32_t>{NC::StarsOfDungeons24});
    pass(201, 208, 3);
    pass(301, 308, 3);
    EXPECT_EQ(told, (std::vector<uint32_t>{NC::StarsOfDungeons24, NC::StarsOfDungeons60}));
    EXPECT_EQ(road.GetGroupDungensStar(1).won, 24);
    EXPECT_EQ(road.GetGroupDungensStar(1).most, 24);
    EXPECT_EQ(road.GetPassDungensNumAll(0), 24);
}

TEST_F(DungeonsTest, each_stage_opens_the_next_stage_and_each_valley_the_next_valley) {
    EXPECT_TRUE(road.IsUnLockDungens(1));
    EXPECT_FALSE(road.IsCanAtkDungens(2));
    EXPECT_FALSE(road.IsUnLockDungens(2));
    pass(1, 8, 1);
    EXPECT_TRUE(road.IsCanAtkDungens(2));
    EXPECT_TRUE(road.IsUnLockDungens(2));
    EXPECT_FALSE(road.IsUnLockDungens(11));  // the harder valley needs three stars in the last stage
    road.SetDungensStar(8, 3);
    EXPECT_TRUE(road.IsUnLockDungens(11));
    EXPECT_FALSE(road.IsUnLockDungens(99));
    EXPECT_FALSE(road.IsCanAtkDungens(9999));
}

TEST_F(DungeonsTest, rewards_for_stars_wait_until_they_are_taken) {
    EXPECT_EQ(road.dueReward(1), Dungeons::NoReward);
    pass(1, 6, 3);
    EXPECT_EQ(road.dueReward(1), 1);
    road.Server_RespEctypeSectionReward({.count = 1, .groups = {{.group = 1, .reward = 1}}});
    EXPECT_EQ(road.dueReward(1), Dungeons::NoReward);
    pass(7, 8, 3);
    EXPECT_EQ(road.dueReward(1), 2);

    T_DungenInfo stage;
    stage.Gold = 25;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 13);
    stage.Type = T_DungenInfo::Harder;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 50);
}

}  // namespace
