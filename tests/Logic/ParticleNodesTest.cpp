// Display nodes that show particles: bursts, smoke, and the trails of missiles and of lights on screens.
#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/EllipseMoveNode.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/ParticleTool.h"
#include "tests/Logic/NodeKinds.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

struct ParticleNodes : NodeKinds {
    static std::string withSparks(const std::string& attributes) {
        return formatText("<e Id='0' %s>%s</e>", attributes, Sparks);
    }
};

// --- Bursts

// Groups of five particles, one every half a second. Each particle lives for a second.
struct BurstTest : NodeKinds {
    BurstTest() {
        settings.Life = 1;
        settings.IntervalTime = 0.5f;
        settings.OneTimeNodeNum = 5;
        settings.StartAlpha = 255;
        settings.FileName = "p.png.pvr.ccz";
        scene->addChild(burst);
    }

    struct Counter : Ref {
        int ends = 0;
        void ended(ParticleTool*) { ++ends; }
    } counter;
    ParticleSettings settings;
    Ptr<ParticleTool> burst = ParticleTool::create(settings, bind(&counter, &Counter::ended));
};

TEST_F(BurstTest, a_burst_ends_with_its_last_particle) {
    burst->Play(12);
    std::vector<int> counts;
    for (int i = 0; i < 4; ++i) {
        hostFrame(0.5f);
        counts.push_back(burst->particleCount());
    }
    EXPECT_EQ(counts, (std::vector<int>{5, 10, 12, 12}));
    EXPECT_EQ(counter.ends, 0);
    frames(3, 0.5f);
    EXPECT_EQ(counter.ends, 1);

    burst->Play(0);
    pass(0.2f);
    EXPECT_EQ(counter.ends, 2);
}

TEST_F(BurstTest, particles_can_bounce_before_they_disappear) {
    settings.HideTime = 2;
    constexpr int fallingAtOnce = 4;  // a `Motion` of ParticleTool.cpp
    settings.ParticalType = fallingAtOnce;
    Animator::GetInstance()->SetSpeedUp(2);
    burst->Play(5);
    pass(1.4f);
    EXPECT_EQ(counter.ends, 0);
    pass(0.4f);
    EXPECT_EQ(counter.ends, 1);
}

TEST_F(ParticleNodes, fountains_keep_the_number_of_particles_within_their_limits) {
    describe(1, NodeType::Fountain, withSparks("MinValue='5' MaxValue='20'"));
    auto fountain = add(1);
    for (auto [asked, made] : {std::pair(3, 5), {50, 20}, {7, 7}}) {
        fountain->playOnce(asked);  // action lists set the number of particles
        frames(25, 0.11f);
        EXPECT_EQ(static_cast<ParticleTool*>(fountain->children()[0])->particleCount(), made);
    }
}

TEST_F(ParticleNodes, an_explosion_ends_with_its_longer_burst) {
    describe(1, NodeType::Explosion,
             formatText("<e Id='0' FragCount='2'>%s<p Life='2' OneTimeNodeNum='9' FileName='p.png'/></e>",
                        Sparks));
    add(1)->Play(0);
    pass(1.5f);
    EXPECT_EQ(ends(), 0);
    pass(1);
    EXPECT_EQ(ends(), 1);
}

TEST_F(ParticleNodes, a_row_of_bursts_has_its_length) {
    describe(1, NodeType::SimpleParticles,
             "<e Id='0' FragNum='1' Interval='0.5' NodeType='1' Dis='20' dx='100' dy='0'>"
             "<p Life='9' OneTimeNodeNum='1' FileName='p.png'/></e>");
    auto row = add(1);
    row->Play(0);
    pass(4);
    ASSERT_EQ(row->children().size(), 5u);
    EXPECT_EQ(row->children()[4]->getPosition(), (Point{80, 0}));
}

TEST_F(ParticleNodes, chimneys_reuse_their_puffs_of_smoke) {
    // Two puffs every half a second, each for one second.
    describe(1, NodeType::Chimney,
             "<e Id='0' SmokeNum='2' WhiteSmokeDuration='1' BeginAlpha='200' EndAlpha='0' BeginScale='1' "
             "EndScale='2' WhiteSmokeMoveLen='50' PopInterval='0.5' SmokeFileName='p.png'/>");
    auto chimney = add(1);
    chimney->Play(0);
    pass(10);
    EXPECT_LE(chimney->children()[0]->children().size(), 6u);
    chimney->stop();
    EXPECT_TRUE(chimney->children().empty());
}

// --- Trails

TEST_F(ParticleNodes, a_comet_leaves_bursts_behind_its_head) {
    describe(2, NodeType::Flyer, OnePicture);
    describe(1, NodeType::Comet, withSparks("FlyNodeId='2' FragNum='3'"));
    auto comet = add(1);
    comet->Play(0);
    EXPECT_FLOAT_EQ(comet->MoveTo(1, 100, 0), 1);
    frames(6, 0.11f);
    ASSERT_EQ(comet->children().size(), 7u);  // the head and six bursts
    for (const Node* part : comet->children()) EXPECT_EQ(part->getZ(), 0) << "the trail lies over its head";
    frames(5, 0.11f);
    EXPECT_EQ(arrivals(), 1);
}

TEST_F(ParticleNodes, a_trail_can_stay_after_the_arrival_of_its_head) {
    describe(2, NodeType::Flyer, OnePicture);
    for (int delay : {0, 500}) {
        SCOPED_TRACE(delay);
        const int before = ends();
        describe(1, NodeType::Comet3,
                 withSparks(formatText("FlyNodeId='2' FragNum='30' DelayRemove='%d'", delay)));
        auto comet = add(1);
        comet->Play(0);
        comet->MoveTo(1, 100, 0);
        pass(1.2f);
        EXPECT_EQ(ends() - before, delay == 0 ? 1 : 0);
        pass(0.5f);
        EXPECT_EQ(ends() - before, 1);
    }
}

TEST_F(ParticleNodes, a_light_runs_round_a_rectangle_also_after_it_was_removed) {
    describe(2, NodeType::Flyer, OnePicture);
    describe(1, NodeType::Trajectory, withSparks("FlyNodeId='2' FragNum='1'"));
    auto light = add<TrajectoryNode>(1);
    constexpr float lap = 4;  // seconds
    constexpr bool counterClockwise = true;
    light->PlayWidthRect(lap, 100, 50, counterClockwise);
    const Node* head = light->children()[0];
    EXPECT_EQ(head->getPosition(), (Point{-50, -25}));
    pass(lap / 2);
    EXPECT_NEAR(head->getPositionX(), 50, 12);
    EXPECT_NEAR(head->getPositionY(), 25, 12);
    light->remove();
    scene->addChild(light);
    const Point before = head->getPosition();
    pass(0.5f);
    EXPECT_NE(head->getPosition(), before);
}

TEST_F(ParticleNodes, a_light_can_begin_at_any_corner_and_run_at_its_own_speed) {
    describe(2, NodeType::Flyer, OnePicture);
    describe(1, NodeType::Trajectory2, withSparks("FlyNodeId='2' FragNum='1'"));
    auto light = add<TrajectoryNode2>(1);
    constexpr float anyLap = 0;
    constexpr bool clockwise = true;
    light->PlayWidthRect(anyLap, 100, 50, clockwise, TrajectoryNode2::BottomRight);
    const Node* head = light->children()[0];
    EXPECT_EQ(head->getPosition(), (Point{50, -25}));
    pass(1.1f);  // it moves along the lower side for a second
    EXPECT_NEAR(head->getPositionX(), -50, 1);
    pass(0.5f);
    EXPECT_NEAR(head->getPositionY(), 25, 10);
}

// --- Circles and ellipses

TEST_F(ParticleNodes, lights_pass_in_front_of_their_button_and_behind_it) {
    ship("animation/7/1.png.pvr.ccz", picture);
    Node* button = Node::create();
    button->setContentSize({200, 80});
    constexpr int order = 5, lights = 4;
    scene->addChild(button, order);
    Ptr<EllipseMoveNode> orbit = EllipseMoveNode::create({.node = 7,
                                                          .period = {.mean = 1},
                                                          .newInterval = 0.1f,
                                                          .trailInterval = 0.1f,
                                                          .trailLife = {.mean = 0.3f},
                                                          .height = 10,
                                                          .scale = {.mean = 1}});
    orbit->PlayWhitTarget(button, lights, 1, 1);
    pass(1);
    EXPECT_EQ(orbit->orbiterCount(), lights);
    int inFront = 0, behind = 0;
    for (const Node* child : scene->children()) {
        inFront += child->getZ() == order + 1;
        behind += child->getZ() == order - 1;
    }
    EXPECT_EQ(inFront, lights);
    EXPECT_EQ(behind, lights);
    orbit->Stop();
    EXPECT_EQ(scene->children().size(), 1u);
}

TEST(RoundActions, an_ellipse_is_highest_after_a_quarter_and_lowest_after_three) {
    constexpr float width = 100, height = 20;
    EXPECT_EQ(EllipseMove::at(0.25f, width, height).y, height);
    EXPECT_EQ(EllipseMove::at(0.75f, width, height).y, -height);
    EXPECT_NEAR(EllipseMove::at(0.5f, width, height).x, width / 2, 1e-4);
}

TEST_F(ParticleNodes, a_circle_is_drawn_around_the_first_position) {
    Node* node = Node::create();
    node->setPosition(10, 0);
    scene->addChild(node);
    constexpr float seconds = 1, radius = 5, up = 90;
    constexpr bool counterClockwise = true;
    node->run(CircularAction::create(seconds, radius, up, counterClockwise));
    // The first frame only starts the action. The second one is a quarter of the circle, from above to the
    // left.
    frames(2, 0.25f);
    EXPECT_NEAR(node->getPositionX(), 10 - radius, 0.1);
    EXPECT_NEAR(node->getPositionY(), 0, 0.1);
}

TEST_F(ParticleNodes, a_sequence_counts_frames_and_reports_its_end_once) {
    struct Counter : Ref {
        int ends = 0;
        void ended() { ++ends; }
    } counter;
    Node* node = Node::create();
    const Ptr<CustomQZSequence> sequence =
        CustomQZSequence::create(Delay::create(1), bind(&counter, &Counter::ended), 10);
    sequence->start(node);
    sequence->update(0.5f);
    EXPECT_EQ(sequence->GetFrameId(), 5);
    sequence->update(1);
    sequence->update(1);
    EXPECT_EQ(counter.ends, 1);
}

}  // namespace
