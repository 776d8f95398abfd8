// Enemy towns, which the server sends in several messages. The last one starts the battle.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "tests/support/GameTest.h"

namespace {

using namespace Houses;
constexpr uint16_t Snail = 40001, SockOwl = 40011;  // pets
constexpr uint16_t FirstHouse = 1;                  // id of the first building in `town`
constexpr int32_t EasyStage = 4, HardStage = 1101, EliteStage = 2101, UnknownStage = 31'000;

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

    // The message with a stage's buildings: one of each of these kinds, side by side.
    static MSG_RESP_ECTYPEBUILDING town(const std::vector<uint8_t>& kinds) {
        MSG_RESP_ECTYPEBUILDING m{.head = {1804}, .count = int16_t(kinds.size())};
        for (size_t i = 0; i < kinds.size(); ++i)
            m.buildings[i] = {.id = uint16_t(FirstHouse + i),
                              .x = int16_t(21 + 8 * i),
                              .y = 31,
                              .level = 2,
                              .staticId = kinds[i]};
        return m;
    }
    // The message with a hero in the first building.
    static MSG_RESP_ECTYPEHERO hero(uint8_t id, uint16_t kind = OldBodkin) {
        return {.count = 1,
                .heroes = {{.building = FirstHouse, .kind = kind, .level = 7, .id = id, .skillLevel = 1}}};
    }
    // Sends the last message about a stage. If the player waits for the battle, it now begins.
    static void answer(int32_t stage) { receive(MSG_RESP_ECTYPEINFO{.head = {1801}, .dungeon = stage}); }
    static void begin(int32_t stage) {
        EXPECT_TRUE(Battles::setOut({.type = BattleDungeon, .enemy = nullptr, .backSeconds = {}}));
        answer(stage);
    }
    static auto& side(E_Game_Camp_State camp) { return SceneBattleProcessor::Instance()->policy.sides[camp]; }
    // The number of buildings in the battle.
    static size_t houses() { return SceneBattleProcessor::Instance()->region.buildings.size(); }

    DungePlayer* enemy = DungePlayer::Instance();
};

TEST_F(DungePlayerTest, the_last_message_about_a_town_starts_the_battle) {
    constexpr uint8_t guard = 9;
    const struct {
        int32_t stage;
        int state;
    } cases[] = {{EasyStage, StateDungeon}, {HardStage, StateDungeonHard}, {EliteStage, StateDungeonElite}};
    for (const auto& [stage, state] : cases) {
        SCOPED_TRACE(stage);
        enemy->ResetAll();
        receive(town({HeroPorch, SlingerTower}));
        receive(hero(guard));
        ASSERT_TRUE(enemy->GetHeroById(guard));
        EXPECT_EQ(enemy->GetHeroById(guard)->GetSkillLvl(), 2);  // the message counts skill levels from 0
        begin(stage);
        EXPECT_EQ(game->GetState(), state);
        EXPECT_EQ(game->GetBattlePlayer(), enemy);
        EXPECT_EQ(enemy->GetUserId(), stage);
        EXPECT_EQ(houses(), 2u);
        const size_t inside = SceneBattleProcessor::Instance()->region.heroes.size();
        EXPECT_GT(inside + side(CampDefender).heroes.size(), 0u);
        ASSERT_TRUE(SceneManager::GetInstance()->GetCurMap());
        EXPECT_EQ(SceneManager::GetInstance()->GetCurScene()->GetMapId(), Maps::FogRoad);
        EXPECT_TRUE(enemy->GetBuilding(FirstHouse)->GetNode());
        game->SetGameState(StateMainCity);
    }
}

TEST_F(DungePlayerTest, a_player_who_cancels_loading_does_not_enter_the_battle) {
    InterludeFrame* interlude = InterludeFrame::Instance();
    ASSERT_TRUE(Battles::setOut({.type = BattleDungeon, .enemy = enemy, .backSeconds = 1}));
    receive(town({HeroPorch}));
    receive(hero(1));
    for (int tenths = 0; tenths < 90; ++tenths) interlude->Update(0.1f);  // until the arrow back appears
    tap(interlude, "CanvasBack");
    answer(EasyStage);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(houses(), 0u);
}

// Messages of two battles at once can add the same hero twice. Then only one of his figures may point to him,
// since only one pointer is cleared when he is deleted.
TEST_F(DungePlayerTest, a_hero_who_is_added_twice_belongs_to_one_figure) {
    constexpr uint8_t guard = 9;
    receive(town({HeroPorch}));
    receive(hero(guard));
    begin(EasyStage);
    const engine::Ptr<INode> first = BattleNodes::add(*enemy->GetHeroById(guard), {4500, 2500}, 0);
    const engine::Ptr<INode> second = BattleNodes::add(*enemy->GetHeroById(guard), {4600, 2500}, 0);
    EXPECT_EQ(first->GetData(), nullptr);
    EXPECT_EQ(second->GetData(), enemy->GetHeroById(guard));
    receive(hero(guard));  // replaces the guard
    EXPECT_EQ(second->GetData(), nullptr);
}

TEST_F(DungePlayerTest, messages_with_wrong_counts_or_unknown_ids_do_no_harm) {
    constexpr uint8_t unknownHouse = 250;
    constexpr uint16_t unknownHero = 60'000;
    constexpr int tooMany = 500;
    MSG_RESP_ECTYPEBUILDING three = town({PennyMill, PennyMill, PennyMill});
    three.count = tooMany;
    receive(three);
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    receive(town({PennyMill, unknownHouse}));  // there is already a building with the first id
    EXPECT_EQ(enemy->GetBuildingCount(), 3u);
    MSG_RESP_ECTYPEHERO stranger = hero(1, unknownHero);
    stranger.count = tooMany;
    receive(stranger);
    EXPECT_TRUE(enemy->GetHeroList().empty());
    // A pet without its hero is kept, until another one replaces it.
    for (int i = 0; i < 2; ++i)
        receive(MSG_RESP_CAMPDUNGEONPET{.count = 1,
                                        .pets = {{.skillLevel = 3, .kind = Snail, .level = 5, .hero = 4}}});
    begin(UnknownStage);  // the loading screen closes, and the town is shown
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(InterludeFrame::Instance()->IsShow());
}

TEST_F(DungePlayerTest, the_loot_of_a_town_is_summed_up_when_its_last_buildings_arrive) {
    enum Follows { More, Nothing };
    const auto send = [](MSG_RESP_ECTYPEBUILDING m, std::array<int32_t, 3> stored, Follows follows) {
        for (size_t i = 0; i < stored.size(); ++i) m.buildings[i].value = stored[i];
        m.isLast = follows == Nothing;
        receive(m);
    };
    const MSG_RESP_ECTYPEBUILDING mills = town({PennyMill, PennyMill, DewPress});
    send(mills, {500, 700, 90}, More);
    EXPECT_EQ(enemy->GetStorageMoney(), 0);
    enemy->ResetAll();
    send(mills, {500, 700, 90}, Nothing);
    EXPECT_EQ(enemy->GetStorageMoney(), 500 + 700);
    EXPECT_EQ(enemy->GetStorageCrystal(), 90);
    send(mills, {500, 700, 90}, Nothing);  // the same message again
    EXPECT_EQ(enemy->GetStorageMoney(), 500 + 700);

    enemy->ResetAll();  // full stores: no coin is lost by rounding
    constexpr int full = 16'000'001;
    send(town({PennyMill, PennyMill, PennyMill}), {full, full, full}, Nothing);
    EXPECT_EQ(enemy->GetStorageMoney(), 3 * full);
}

TEST_F(DungePlayerTest, bonuses_of_towers_are_read_past_walls_but_not_past_other_buildings) {
    receive(town({BoltTower, HedgeWall, SoupTower, PennyMill, BoltTower}));
    MSG_RESP_ECTYPEBUILDINGPLUS crews{.count = 5};
    for (uint16_t i = 0; i < crews.count; ++i)
        crews.towers[i] = {.building = uint16_t(FirstHouse + i), .levels = {2}};
    receive(crews);
    // The number of bonuses of the building at this place of the list.
    const auto bonuses = [&](int32_t place) {
        return enemy->GetBuildingBindHeroLevelInfo(FirstHouse + place).size();
    };
    EXPECT_EQ(bonuses(0), 1u);
    EXPECT_EQ(bonuses(1), 0u);  // a wall, which heroes can't strengthen: the list goes on
    EXPECT_EQ(bonuses(2), 1u);
    EXPECT_EQ(bonuses(4), 0u);  // after a mill, which ends the list
}

TEST_F(DungePlayerTest, a_guild_boss_starts_with_the_hp_that_the_guild_has_left_him) {
    constexpr uint16_t first = 0, other = 7;  // numbers of bosses
    constexpr int left = 5'000, hurt = 800;   // HP, and damage
    ASSERT_TRUE(Battles::setOut({.type = BattleGuildBoss, .enemy = enemy, .backSeconds = {}}));
    receive(MSG_RESP_ECTYPEHERO{.count = 1, .heroes = {{.kind = SoupGrumble, .level = 9}}});
    // In the game, `GuildBoss` receives this message and passes it to `DungePlayer`.
    enemy->Server_RespEnterConsortiaBoss({.onlyHP = left, .boss = 1, .count = 1, .hp = {77}});
    EXPECT_EQ(game->GetState(), StateGuildBoss);
    EXPECT_EQ(enemy->GetBossHP(first), left);
    ASSERT_EQ(side(CampDefender).heroes.size(), 1u);
    CBaseSoldier* boss = *side(CampDefender).heroes.begin();
    EXPECT_EQ(boss->hp, left);

    // The damage to the boss is reported before the result is requested, and without that of earlier battles.
    enemy->SetBossHP(other, 900);
    boss->hp = left - hurt;
    player->FinishAttack();
    frame(5);  // until the servers have got the requests
    EXPECT_EQ(enemy->GetBossAttackHP(), hurt);
    EXPECT_EQ(server.count(Requests::HitClubBoss), 1);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(DungePlayerTest, heroes_on_the_sand_table_enter_in_two_waves) {
    constexpr uint8_t firstOwn = 1, secondOwn = 2, foe = 3;
    MSG_RESP_SAND_TABLE_BATTLE m{
        .foeCount = 1,
        .ownCount = 12,  // more than the message can contain
        .foes = {{.x = 900, .y = 800, .kind = OldBodkin, .id = foe, .level = 5}},
        .own = {{.x = 1500, .y = 900, .kind = OldBodkin, .id = firstOwn, .level = 9},
                {.x = 1500, .y = 1100, .kind = OldBodkin, .id = secondOwn, .level = 9}},
        // Both pets belong to the first hero: the later one counts.
        .petCount = 2,
        .pets = {{.kind = Snail, .level = 2, .hero = firstOwn},
                 {.kind = SockOwl, .level = 3, .hero = firstOwn}}};
    ASSERT_TRUE(Battles::setOut({.type = BattleSandTableMonster, .enemy = enemy, .backSeconds = {}}));
    enemy->Server_RespSandTableBattle(m);
    EXPECT_EQ(game->GetState(), StateSandTableMonster);
    EXPECT_EQ(enemy->GetWaitingEnterHeroCount(1), 1);
    EXPECT_EQ(enemy->GetWaitingEnterHeroCount(2), 0);
    for (int wave = 0; wave < 3; ++wave) enemy->DoSandTableHeroEnter(wave);  // the last wave doesn't exist
    const Region& field = SceneBattleProcessor::Instance()->region;
    EXPECT_TRUE(field.GetBaseHero(foe, CampDefender));
    const CBaseSoldier* own = field.GetBaseHero(firstOwn, CampAttacker);
    ASSERT_TRUE(own);
    EXPECT_TRUE(field.GetBaseHero(secondOwn, CampAttacker));
    ASSERT_TRUE(own->bound);
    EXPECT_EQ(own->bound->staticId, SockOwl);
}

}  // namespace
