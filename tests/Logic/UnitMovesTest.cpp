// How units move over a map, and which figure shows which hero.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "engine/files/Files.h"
#include "tests/Logic/HillTest.h"
#include "tests/Logic/OwnNodes.h"

using engine::Point;

namespace {

struct UnitMovesTest : HillTest {
    ~UnitMovesTest() override {
        player->SetSpeedUp(1);
        player->ClearActionList();
    }
    // Adds a soldier who walks 50 map units a second.
    INode* walker(Point at = {4500, 2500}) {
        INode* node = stand(at);
        node->needMoveState().baseSpeed = 50;
        player->RegisterRole(node);
        return node;
    }

    static int status(ActionType action, int facing) { return action + facing; }
    static constexpr float JumpHeight = 50;  // height in map units

    ActionPlayer* player = ActionPlayer::GetInstance();
};

TEST_F(UnitMovesTest, a_soldier_walks_his_queued_path_and_jumps_over_a_wall) {
    INode* soldier = walker();
    player->AddMovePoint(soldier, 4550, 2500);
    // The same point twice: the soldier doesn't wait there for ever.
    player->AddMovePoint(soldier, 4550, 2500);
    player->AddMovePoint(soldier, -4550, -2650);  // negative: the soldier jumps there
    player->AddMovePoint(soldier, 4500, 2650);
    EXPECT_EQ(soldier->GetStatus(), status(ActionWalk, Facing::Left));  // the pictures for the left, mirrored
    EXPECT_EQ(soldier->GetTextureBase()->getScaleX(), -1);
    seconds(1.1f);
    EXPECT_EQ(soldier->GetMoveState()->jumpHeight, JumpHeight);
    seconds(0.5f);  // half of the jump, since he jumps three times as fast as he walks
    EXPECT_GT(soldier->getPositionY(), (2500 + 2650) / 2 + 0.8f * JumpHeight);
    EXPECT_EQ(player->GetMoveTargetCellId(soldier), map->grid().GetCellPosition(4500, 2650));
    seconds(0.6f);
    EXPECT_FLOAT_EQ(soldier->getPositionY(), 2650);
    seconds(1);
    EXPECT_NEAR(soldier->getPositionX(), 4500, 0.1f);
    EXPECT_EQ(soldier->GetStatus(), status(ActionStand, Facing::Left));
    EXPECT_EQ(soldier->facing, Facing::Left);
    const Point nowhere{-42, -42};
    EXPECT_EQ(player->GetMoveTargetCellId(soldier), nowhere);
}

TEST_F(UnitMovesTest, long_paths_forget_their_oldest_points) {
    constexpr int most = 120;
    INode* soldier = walker();
    // The soldier walks to the first point at once. The other points have to wait, and there is one too many.
    for (int i = 0; i < 1 + most + 1; ++i) player->AddMovePoint(soldier, float(4600 + i), 2500);
    EXPECT_EQ(soldier->GetMoveState()->path.size(), size_t(most));
    EXPECT_EQ(soldier->GetMoveState()->path.front().x, 4602);
    player->ClearPath(soldier);
    EXPECT_TRUE(soldier->GetMoveState()->path.empty());
}

TEST_F(UnitMovesTest, a_stopped_unit_can_go_on) {
    INode* soldier = walker();
    player->MoveTo(soldier, 4600, 2500);
    seconds(1);
    player->Stop(soldier);
    seconds(1);
    EXPECT_NEAR(soldier->getPositionX(), 4550, 2);
    player->ResumeMove(soldier);
    seconds(1.1f);
    EXPECT_NEAR(soldier->getPositionX(), 4600, 0.1f);
}

TEST_F(UnitMovesTest, a_unit_that_jumps_is_only_stopped_with_a_point_to_land_on) {
    INode* soldier = walker({4600, 2500});
    player->MoveTo(soldier, -4600, -2650);  // negative: he jumps
    seconds(0.3f);
    player->Stop(soldier);
    EXPECT_TRUE(soldier->IsMoving());
    player->PlayAction(soldier, ActionAttack, Facing::Down);
    EXPECT_EQ(soldier->GetStatus(), status(ActionWalk, Facing::Up));
    player->Stop(soldier, 4620, 2600);
    EXPECT_FALSE(soldier->IsMoving());
    EXPECT_EQ(soldier->getPosition(), (Point{4620, 2600}));
    EXPECT_EQ(soldier->GetStatus(), status(ActionStand, Facing::Up));
}

TEST_F(UnitMovesTest, the_speed_of_a_walking_unit_can_change) {
    INode* soldier = walker();
    player->MoveTo(soldier, 4900, 2500);
    const float& velocity = soldier->GetMoveState()->velocityX;
    EXPECT_FLOAT_EQ(velocity, 50);
    player->ModifyMoveSpeed(soldier, 0.5f);
    EXPECT_FLOAT_EQ(velocity, 75);
    player->SetSpeedUp(2);
    EXPECT_FLOAT_EQ(velocity, 150);
    player->ModifyMoveSpeed(soldier, -0.5f);
    EXPECT_FLOAT_EQ(velocity, 100);
    EXPECT_EQ(soldier->GetMoveState()->speedBonus, 0);
    player->ModifyMoveSpeed(soldier, 9);  // at most five times the usual speed
    EXPECT_FLOAT_EQ(velocity, 500);

    player->ModifyAttackSpeed(soldier, 1);
    EXPECT_FLOAT_EQ(soldier->GetPlayState()->speedModifier, 0.5f);
    player->ModifyAttackSpeed(soldier, -1);
    EXPECT_EQ(soldier->GetPlayState()->speedModifier, 0);
}

TEST_F(UnitMovesTest, each_direction_has_its_number_and_picture) {
    const std::pair<Point, int> ways[] = {{{10, 0}, Facing::Right}, {{10, 10}, Facing::UpRight},
                                          {{0, 10}, Facing::Up},    {{-10, 10}, Facing::UpLeft},
                                          {{-10, 0}, Facing::Left}, {{-10, -10}, Facing::DownLeft},
                                          {{0, -10}, Facing::Down}, {{10, -10}, Facing::DownRight}};
    for (auto [to, facing] : ways) EXPECT_EQ(UnitMoves::GetDir({0, 0}, to), facing) << to.x << "," << to.y;
    // The pictures for the right are those for the left, mirrored.
    for (auto [facing, drawn] :
         {std::pair{Facing::UpRight, Facing::UpLeft}, {Facing::DownRight, Facing::DownLeft}})
        EXPECT_EQ(UnitMoves::GetRoleStatus(status(ActionWalk, facing)), status(ActionWalk, drawn));
    const int toTheLeft = status(ActionAttack, Facing::DownLeft);
    EXPECT_EQ(UnitMoves::GetRoleStatus(toTheLeft), toTheLeft);
}

TEST_F(UnitMovesTest, a_unit_can_leave_the_map_and_come_back) {
    INode* soldier = walker();
    constexpr int delay = 0;
    constexpr bool loop = false;
    player->PlayAction(soldier, ActionAttack, Facing::Left, delay, loop);
    player->SetNodePosiont(soldier, 0, 0, Facing::Down);
    EXPECT_FALSE(soldier->hidden);  // he finishes his attack first
    player->DoDelaySetPosition(soldier);
    EXPECT_TRUE(soldier->hidden);
    EXPECT_FALSE(soldier->GetShadow());
    player->SetNodePosiont(soldier, 4700, 2600, Facing::UpLeft);
    frames();
    EXPECT_TRUE(soldier->isVisible());
    EXPECT_EQ(soldier->GetShadow()->getPosition(), (Point{4700, 2600}));
    EXPECT_EQ(soldier->GetStatus(), status(ActionStand, Facing::UpLeft));
    EXPECT_GT(stand({4700, 2590})->getZ(), soldier->getZ());
}

TEST_F(UnitMovesTest, the_figure_of_a_hero_follows_from_his_id) {
    struct {
        int hero, figure, level;
    } const figures[] = {{MartaRye, 10211, 1}, {6000, 11000, 1},  {8000, 11000, 1},  {12345, 10345, 2},
                         {11345, 11345, 2},    {35000, 85000, 1}, {40001, 70001, 1}, {13200, 11200, 2}};
    for (auto [hero, figure, level] : figures) {
        int found = 0;
        EXPECT_EQ(ActionPlayer::GetRealHoroId(hero, found), figure);
        EXPECT_EQ(found, level) << hero;
    }
}

TEST_F(UnitMovesTest, a_hero_has_a_glow_and_can_become_another_one) {
    constexpr int unknown = 2999;
    const engine::Ptr<INode> marta = player->GetHeroNodeByHeroBaseId(MartaRye, ActionPlayer::WithGlow);
    ASSERT_TRUE(marta);
    EXPECT_EQ(marta->children().size(), 3u);  // herself, and the glow below and around her
    EXPECT_EQ(player->GetHeroNodeByHeroBaseId(unknown, ActionPlayer::WithGlow), nullptr);
    player->RegisterRole(marta);
    player->UpdateHeroId(marta, FennRushlight);
    constexpr int figureOfFenn = 10241;
    EXPECT_EQ(marta->GetNodeId(), figureOfFenn);
}

TEST_F(UnitMovesTest, a_figure_for_screens_brings_its_shadow_along) {
    constexpr int level = 1;
    EXPECT_EQ(player->GetNodeWithShadow(PanheadFigure, level)->children().size(), 2u);
}

TEST_F(UnitMovesTest, a_hero_whose_figure_is_missing_shows_nothing) {
    ASSERT_TRUE(heroTables().GetHeroInfo(MartaRye));
    const OwnNodes nodes;
    const std::vector<std::string> shipped = engine::searchPaths();
    engine::setSearchPaths({});
    Tinyxml_loader::Forget();
    NodeManager::GetInstance();  // finds no list
    engine::setSearchPaths(shipped);
    Tinyxml_loader::Forget();
    const engine::Ptr<INode> marta = player->GetHeroNodeByHeroBaseId(MartaRye, ActionPlayer::WithGlow);
    ASSERT_TRUE(marta);
    EXPECT_LE(marta->children().size(), 1u);  // no glow without a figure
}

}  // namespace
