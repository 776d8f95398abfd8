// The town that a player lays out against the world boss's legion, and its battle.
#include "tests/Logic/WorldBossTest.h"

#include <algorithm>
#include <cstring>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/WorldBoss.h"

namespace {

struct LegionTest : WorldBossTest {
    LegionTest() {
        UserLocalData::Instance()->ClearData();
        meet();
        game->SetGameState(StateWorldBossMap);
    }
    ~LegionTest() override {
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    // Begins the battle against the legion: ASSERT_TRUE(attack()).
    testing::AssertionResult attack() {
        tap(screen, "EditCanvas.BtnAttr");
        return until([this] { return game->GetState() == StateWorldBossBattle; });
    }
    // Returns the first building of a kind in the layout; null if there is none.
    Building* find(HouseKind kind) {
        for (auto [id, building] : town->GetBuildingList())
            if (building->isA(kind)) return building;
        return nullptr;
    }

    static constexpr const char* EndButton = "BattleCanvas.BtnBattleEnd";
    WorldBossOnePlayer* town = GetWorldBossOnePlayer();
    WorldBossOneBattleFrame* screen = WorldBossOneBattleFrame::Instance();
};

TEST_F(LegionTest, each_plan_keeps_its_buildings_and_their_guards) {
    Building* porch = find(HouseKind::HeroPorch);
    ASSERT_TRUE(porch && porch->GetNode());
    const int guards = int(town->GetBattleHeros().size()), all = town->laid();
    EXPECT_GT(guards, 0);
    EXPECT_EQ(town->store().count(), 0);
    town->RemoveBuilding(porch);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards - 1);
    tap(screen, "EditCanvas.TopCanvas.PreImg");
    EXPECT_EQ(town->layoutIndex(), WorldBossOnePlayer::Layouts - 1);
    EXPECT_EQ(town->laid(), all);  // a new plan starts with the buildings as at home
    tap(screen, "EditCanvas.TopCanvas.NextImg");
    EXPECT_EQ(town->layoutIndex(), 0);
    EXPECT_EQ(town->laid(), all - 1);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards - 1);

    // A building that doesn't fit stays in the box. On free ground it is placed together with its guard.
    town->choose(town->store().groups().front().key());
    const Building* other =
        find(HouseKind::HeroPorch) == porch ? find(HouseKind::SlingerTower) : find(HouseKind::HeroPorch);
    const int column = porch->GetX(), row = porch->GetY();
    town->placeChosen(other->GetX(), other->GetY());
    EXPECT_EQ(town->store().count(), 1);
    town->placeChosen(column, row);
    EXPECT_EQ(town->store().count(), 0);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards);
}

TEST_F(LegionTest, a_porch_without_a_guard_has_a_mark) {
    Building* porch = nullptr;  // a porch with a guard, whose id `GetStored` returns
    for (auto [id, building] : town->GetBuildingList())
        if (building->isA(HouseKind::HeroPorch) && building->GetStored() > 0) porch = building;
    ASSERT_TRUE(porch && porch->GetNode());
    const auto isMarked = [&] {
        const engine::Node* mark = NodeTips::find(porch->GetNode(), Tip::Mark);
        return mark && mark->isVisible();
    };
    const Hero* guard = town->heroOn(*porch);
    EXPECT_FALSE(isMarked());
    town->station(*porch, nullptr);
    EXPECT_TRUE(isMarked());
    town->station(*porch, guard);
    EXPECT_FALSE(isMarked());
}

TEST_F(LegionTest, a_deleted_hero_cannot_guard_a_tower) {
    Building* tower = nullptr;
    for (HouseKind kind : {HouseKind::ChimeTower, HouseKind::SoupTower, HouseKind::BoltTower})
        if (Building* found = find(kind)) tower = found;
    ASSERT_TRUE(tower);
    std::vector<uint8_t> free;
    for (auto [id, hero] : town->GetHeroList())
        if (!hero->site && !hero->totem && free.size() < 2) free.push_back(uint8_t(id));
    ASSERT_EQ(free.size(), 2u);
    constexpr uint8_t deleted = 250;
    town->setCrew(*tower, {free[0], deleted, free[1]});
    EXPECT_EQ(town->GeBuildingBindHero(tower->GetID()).count, 2);
    EXPECT_EQ(town->GetHeroById(free[1])->tower, tower->GetID());
}

TEST_F(LegionTest, a_large_town_is_sent_in_parts) {
    const int counts[] = {200, 200, 50};
    constexpr int parts = std::size(counts);
    const int sent = server.count(Requests::SendBossTown);
    RequestWorldBossBuildingPosInfo(std::vector<WBBuildingPosInfo>(450));
    ASSERT_TRUE(until([&] { return server.count(Requests::SendBossTown) == sent + parts; }));
    for (int part = 0; part < parts; ++part) {
        MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO m{};
        const std::string& bytes = server.requests[server.requests.size() - size_t(parts - part)].bytes;
        std::memcpy(&m, bytes.data(), std::min(bytes.size(), sizeof m));
        EXPECT_EQ(m.part, part + 1);
        EXPECT_EQ(m.parts, parts);
        EXPECT_EQ(m.count, counts[part]);
    }
}

TEST_F(LegionTest, a_battle_begins_after_the_layout_was_sent_and_ends_with_a_report) {
    server.requests.clear();
    ASSERT_TRUE(attack());
    const std::vector<uint16_t> expected = {Requests::SendBossTown, Requests::SeatBossHeroes,
                                            Requests::ChooseHeroes, Requests::FightBossLegion};
    std::vector<uint16_t> order;
    for (const auto& request : server.requests)
        if (std::ranges::count(expected, request.id)) order.push_back(request.id);
    EXPECT_EQ(order, expected);
    constexpr int untilFirstAttackers = 14 * 30;  // 14 seconds, in frames
    frame(untilFirstAttackers);
    tap(screen, EndButton);
    ASSERT_TRUE(until([] { return Screens::isShown("WorldBossBattleReportFrame"); }));
    EXPECT_EQ(server.count(Requests::HitBossLegion), 1);
    EXPECT_FALSE(screen->IsShow());
    tap(WorldBossBattleReportFrame::Instance(), "ExitBtn");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(Screens::isShown("WorldBossActivityOneFrame"));
}

// The boss takes the damage of the server's own simulation, which must have the same result as the game.
TEST_F(LegionTest, game_and_server_compute_the_same_fight) {
    sample::Account& me = server.account();
    ASSERT_TRUE(attack());
    const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
    ASSERT_TRUE(simulation);
    const auto isOver = [] { return Screens::isShown("WorldBossBattleReportFrame"); };
    for (int i = 0; i < 40 && !isOver(); ++i) until(isOver);  // the fight takes longer than one `until`
    ASSERT_TRUE(isOver());
    EXPECT_TRUE(simulation->checksumsMatch());
    const auto seen = server.last<MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP>();
    EXPECT_GT(seen.damage, 0);
    EXPECT_EQ(me.get<sample::BossShare>().lastLegion, seen.damage);
}

TEST_F(LegionTest, a_battle_whose_result_is_lost_can_be_left) {
    for (uint16_t finish : {Requests::FinishBattle, Requests::HitBossLegion})
        server.answer(finish, [](const auto&) {});
    ASSERT_TRUE(attack());
    tap(screen, EndButton);
    constexpr int aboutSevenSeconds = 200;  // after five seconds without a result the player can leave
    frame(aboutSevenSeconds);
    EXPECT_EQ(game->GetState(), StateWorldBossBattle);
    tap(screen, EndButton);
    EXPECT_EQ(game->GetState(), StateMainCity);
}

}  // namespace
