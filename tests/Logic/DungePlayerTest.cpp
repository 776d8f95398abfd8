// Enemy towns, which the server sends in several messages. The last one starts the battle.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Modes.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

using namespace Houses;
constexpr uint16_t Bodkin = 201, SoupGrumble = 571;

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
    static Frame town(std::vector<uint8_t> kinds, uint16_t id = 1804) {
        Frame m(id, 8 + 12 * kinds.size());
        m.put(6, int16_t(kinds.size()));
        for (size_t i = 0; i < kinds.size(); ++i)
            m.put(12 + 12 * i, uint16_t(i + 1))
                .put(14 + 12 * i, uint16_t(21 + 8 * i))
                .put(16 + 12 * i, uint16_t(31))
                .put(18 + 12 * i, uint8_t(2))
                .put(19 + 12 * i, kinds[i]);
        return m;
    }
    static Frame hero(uint16_t kind, int16_t building, uint8_t id) {
        return Frame(1806, 16)
            .put(4, 1)
            .put(8, building)
            .put(10, kind)
            .put(12, uint8_t(7))
            .put(13, id)
            .put(14, uint8_t(1));
    }
    static void answer(int32_t dungeon) { Frame(1801, 8).put(4, dungeon).arrive(); }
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
        town({HeroPorch, SlingerTower}).arrive();
        hero(Bodkin, 1, 9).arrive();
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
    town({HeroPorch}).arrive();
    hero(Bodkin, 1, 1).arrive();
    for (int i = 0; i < 90; ++i) interlude->Update(0.1f);
    tap(interlude, "CanvasBack");
    answer(1);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(units(), 0u);
}

// Messages of two battles at once can add the same hero twice. Then only one of his figures may point to him,
// since only one pointer is cleared when he is deleted.
TEST_F(DungePlayerTest, a_hero_who_is_added_twice_belongs_to_one_figure) {
    town({HeroPorch}).arrive();
    hero(Bodkin, 1, 9).arrive();
    begin(4);
    const engine::Ptr<INode> first = BattleNodes::add(*enemy->GetHeroById(9), {4500, 2500}, 0);
    const engine::Ptr<INode> second = BattleNodes::add(*enemy->GetHeroById(9), {4600, 2500}, 0);
    EXPECT_EQ(first->GetData(), nullptr);
    EXPECT_EQ(second->GetData(), enemy->GetHeroById(9));
    hero(Bodkin, 1, 9).arrive();
    EXPECT_EQ(second->GetData(), nullptr);
}

TEST_F(DungePlayerTest, wrong_counts_and_unknown_things_do_no_harm) {
    // 500 announced, 3 sent.
    town({PennyMill, PennyMill, PennyMill}).put(6, int16_t(500)).arrive();
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    town({PennyMill, 250}).arrive();  // the first id is known already
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    Frame(1806, 16).put(4, 500).put(8, int16_t(1)).put(10, uint16_t(60'000)).put(13, uint8_t(1)).arrive();
    EXPECT_TRUE(enemy->GetHeroList().empty());
    // A pet without its hero is kept, until another one replaces it.
    for (int i = 0; i < 2; ++i)
        Frame(1821, 20)
            .put(6, int16_t(1))
            .put(8, uint16_t(3))
            .put(10, uint16_t(40001))
            .put(12, uint16_t(5))
            .put(14, uint16_t(4))
            .arrive();
    begin(31'000);  // an unknown dungeon: the loading screen closes, and the town is shown
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(InterludeFrame::Instance()->IsShow());
}

TEST_F(DungePlayerTest, the_loot_of_a_town_is_summed_up_with_its_last_buildings) {
    Frame m = town({PennyMill, PennyMill, uint8_t(PennyMill + 1)});
    m.put(8, 500).put(20, 700).put(32, 90).arrive();
    EXPECT_EQ(enemy->GetStorageMoney(), 0);
    enemy->ResetAll();
    m.put(4, int16_t(1)).arrive();
    EXPECT_EQ(enemy->GetStorageMoney(), 1200);
    EXPECT_EQ(enemy->GetStorageCrystal(), 90);
    m.arrive();  // the same message again
    EXPECT_EQ(enemy->GetStorageMoney(), 1200);

    enemy->ResetAll();  // full stores: no coin is lost by rounding
    constexpr int full = 16'000'001;
    town({PennyMill, PennyMill, PennyMill})
        .put(4, int16_t(1))
        .put(8, full)
        .put(20, full)
        .put(32, full)
        .arrive();
    EXPECT_EQ(enemy->GetStorageMoney(), 3 * full);
}

TEST_F(DungePlayerTest, bonuses_of_towers_are_read_up_to_the_first_other_building) {
    town({BoltTower, HedgeWall, SoupTower, PennyMill, BoltTower}).arrive();
    Frame m(1809, 306);
    m.put(4, uint16_t(5));
    for (uint16_t i = 0; i < 5; ++i) m.put(6 + 6 * i, uint16_t(i + 1)).put(8 + 6 * i, uint8_t(2));
    m.arrive();
    const auto levels = [&](int32_t tower) { return enemy->GetBuildingBindHeroLevelInfo(tower).size(); };
    EXPECT_EQ(levels(1), 1u);
    EXPECT_EQ(levels(2), 0u);  // a wall, which heroes can't strengthen: the list goes on
    EXPECT_EQ(levels(3), 1u);
    EXPECT_EQ(levels(5), 0u);  // after a mill, which ends the list
}

TEST_F(DungePlayerTest, a_guild_boss_starts_with_the_hp_that_the_guild_has_left_him) {
    ASSERT_TRUE(Battles::setOut({BattleGuildBoss, enemy, {}}));
    Frame(1806, 16)
        .put(4, 1)
        .put(8, int16_t(0))
        .put(10, SoupGrumble)
        .put(12, uint8_t(9))
        .put(13, uint8_t(0))
        .arrive();
    // The screens of guilds receive this message, and pass it on.
    enemy->Server_RespEnterConsortiaBoss(Frame(2287, 24)
                                             .put(4, 5000)
                                             .put(16, uint8_t(1))
                                             .put(17, uint8_t(1))
                                             .put(20, 77)
                                             .message()
                                             .as<MSG_RESP_ENTERCONSORTIABOSS>());
    EXPECT_EQ(game->GetState(), StateGuildBoss);
    EXPECT_EQ(enemy->GetBossHP(0), 5000);
    ASSERT_EQ(side(CampDefender).heroes.size(), 1u);
    CBaseSoldier* boss = *side(CampDefender).heroes.begin();
    EXPECT_EQ(boss->hp, 5000);

    // The damage to the boss is reported before the result is requested, and without that of earlier battles.
    enemy->SetBossHP(7, 900);
    boss->hp = 4200;
    player->FinishAttack(0);
    frame(5);
    EXPECT_EQ(enemy->GetBossAttackHP(), 800);
    EXPECT_EQ(server.count(Requests::HitClubBoss), 1);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(DungePlayerTest, heroes_on_the_sand_table_enter_in_two_waves) {
    Frame m(2121, 950);
    m.put(6, uint8_t(1)).put(7, uint8_t(12));  // the message holds nine
    m.put(8, uint16_t(900)).put(10, uint16_t(800)).put(14, Bodkin).put(16, uint8_t(3)).put(17, uint8_t(5));
    for (size_t i = 0; i < 2; ++i)
        m.put(116 + 60 * i, uint16_t(1500))
            .put(118 + 60 * i, uint16_t(900 + 200 * i))
            .put(120 + 60 * i, Bodkin)
            .put(132 + 60 * i, uint8_t(i + 1))
            .put(134 + 60 * i, uint8_t(9));
    // Two pets belong to the first hero: the later one counts.
    m.put(656, uint8_t(2)).put(664, uint16_t(40001)).put(666, uint16_t(2)).put(668, uint16_t(1));
    m.put(676, uint16_t(40011)).put(678, uint16_t(3)).put(680, uint16_t(1));
    ASSERT_TRUE(Battles::setOut({BattleSandTableMonster, enemy, {}}));
    enemy->Server_RespSandTableBattle(m.message().as<MSG_RESP_SAND_TABLE_BATTLE>());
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
    EXPECT_EQ(field.GetBaseHero(1, CampAttacker)->bound->staticId, 40011);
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

TEST_F(DungeonsTest, each_stage_opens_the_next_and_each_valley_another) {
    EXPECT_TRUE(road.IsUnLockDungens(1));
    EXPECT_FALSE(road.IsCanAtkDungens(2));
    EXPECT_FALSE(road.IsUnLockDungens(2));
    pass(1, 8, 1);
    EXPECT_TRUE(road.IsCanAtkDungens(2));
    EXPECT_TRUE(road.IsUnLockDungens(2));
    EXPECT_FALSE(road.IsUnLockDungens(11));  // its harder version needs three stars in the last stage
    road.SetDungensStar(8, 3);
    EXPECT_TRUE(road.IsUnLockDungens(11));
    EXPECT_FALSE(road.IsUnLockDungens(99));
    EXPECT_FALSE(road.IsCanAtkDungens(9999));
}

TEST_F(DungeonsTest, rewards_for_stars_wait_until_they_are_taken) {
    EXPECT_EQ(road.dueReward(1), Dungeons::NoReward);
    pass(1, 6, 3);
    EXPECT_EQ(road.dueReward(1), 1);
    road.Server_RespEctypeSectionReward(Frame(1815, 22)
                                            .put(16, uint8_t(1))
                                            .put(18, uint16_t(1))
                                            .put(20, uint16_t(1))
                                            .message()
                                            .as<MSG_RESP_ECTYPESECTIONREWARD>());
    EXPECT_EQ(road.dueReward(1), Dungeons::NoReward);
    pass(7, 8, 3);
    EXPECT_EQ(road.dueReward(1), 2);

    T_DungenInfo stage;
    stage.Gold = 25;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 13);
    stage.Type = 4;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 50);
}

}  // namespace
