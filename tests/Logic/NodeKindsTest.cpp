// Display nodes that do more than show their frames: composites, turrets, missiles and beams.
// ParticleNodesTest.cpp and EffectNodesTest.cpp have the others.
#include "tests/Logic/NodeKinds.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

constexpr const char* StillPicture = "<f Id='0' FileName='p.png'/>";  // a status, for nodes without frames

TEST_F(NodeKinds, no_kind_of_node_fails_with_an_empty_description) {
    constexpr int types = NodeType::Count + 2, firstId = 100;  // the last two types don't exist
    for (int type = 0; type < types; ++type) describe(firstId + type, type, "");
    for (int type = 0; type < types; ++type) {
        SCOPED_TRACE(type);
        auto node = add(firstId + type);
        EXPECT_EQ(node == nullptr, type == NodeType::Unknown || type >= NodeType::Count);
        if (!node) continue;
        node->Play(0);
        node->playOnce(3);
        node->MoveTo(1, 50, 50);
        pass(0.2f);
        node->remove(false);
        scene->addChild(node);
        node->stop();
        node->Play(0);
        Animator::GetInstance()->UpdateNodeFrame(node, 0.1f);
        node->remove();
    }
}

TEST_F(NodeKinds, composites_that_contain_each_other_cause_no_endless_loop) {
    describe(1, NodeType::Composite, "<p Id='2'/>");
    describe(2, NodeType::Composite, "<p Id='1'/><p Id='2'/>");
    add(1)->Play(0);
}

TEST_F(NodeKinds, a_node_takes_the_look_of_another_level) {
    // Node 9 has two levels, both with the description of node 8.
    list = formatText(
        "<n Id='9'><l Id='1' Type='%d' FileName='8.xml'/><l Id='2' Type='%d' FileName='8.xml'/></n>",
        int(NodeType::Picture), int(NodeType::Picture));
    describe(8, NodeType::Picture, StillPicture);
    const Ptr<INode> node = add(9);
    EXPECT_TRUE(NodeManager::GetInstance()->UpdateNodeLevel(node, 9, 2));
    EXPECT_EQ(node->GetNodeInfo()->level, 2);
    // Level 3 has the same look as level 2.
    EXPECT_FALSE(NodeManager::GetInstance()->UpdateNodeLevel(node, 9, 3));
}

TEST_F(NodeKinds, a_composite_is_touched_within_the_rectangle_around_its_parts) {
    describe(2, NodeType::Picture, StillPicture);
    describe(1, NodeType::Composite, "<p Id='2' x='-20'/><p Id='2' x='20'/>");
    auto mix = add(1);
    mix->Play(0);
    mix->setPosition(100, 100);
    mix->setScale(2);  // the rectangle of 50 × 20 becomes 100 × 40
    struct {
        float x, y;
        bool hit;
    } const cases[] = {
        {100, 100, true}, {149, 119, true}, {150, 100, false}, {100, 121, false}, {51, 81, true}};
    for (auto [x, y, hit] : cases) EXPECT_EQ(mix->NodeTouched({x, y}), hit) << x << ' ' << y;
}

TEST_F(NodeKinds, an_animation_without_a_map_continues_when_its_node_is_added_again) {
    describe(1, NodeType::Frames,
             "<f Id='0' FrameCount='200' Delay='10' FileName='f%d.png'/>"
             "<f Id='1' FrameCount='5' FileName='f%d.png'/>");
    auto node = add(1);
    node->PlayWithoutMap();
    node->playOnce(0);
    pass(0.5f);
    EXPECT_EQ(node->GetPlayState()->frame, 50);
    node->remove();
    scene->addChild(node);
    pass(1.4f);
    EXPECT_EQ(ends(), 0);
    pass(0.2f);
    EXPECT_EQ(ends(), 1);  // animations of more than 127 frames end, too

    node->Play(1);  // without a delay it stays on its first frame
    frames(5, 1);
    EXPECT_EQ(node->GetPlayState()->frame, 0);
}

TEST_F(NodeKinds, one_stop_ends_flashing_that_was_started_twice) {
    describe(1, NodeType::Picture, StillPicture);
    auto node = add(1);
    node->Play(0);
    const Color3 moonlight{138, 156, 236};
    Sprite* sprite = node->GetTextureBase();
    sprite->setColor(moonlight);
    node->RunFlashing();
    pass(0.4f);
    node->RunFlashing();
    pass(0.4f);
    EXPECT_EQ(sprite->getColor(), Color3());  // a darkened building has its normal colour while it is chosen
    EXPECT_EQ(sprite->children().size(), 1u);
    node->StopFlashing();
    pass(0.4f);
    EXPECT_EQ(sprite->getColor(), moonlight);
    EXPECT_TRUE(sprite->children().empty());
}

// --- Turrets

// A turret with five pictures, which make the eight frames of a whole turn. Frame 0 points down.
struct TurretTest : NodeKinds {
    TurretTest() {
        describe(1, NodeType::Revolve, "<f Id='0' FrameCount='5' Delay='100' FileName='f%d.png'/>");
        turret = add(1);
    }
    // Plays the turn to its end, while the rest of the game stands still.
    void finishTurn() const {
        for (int i = 0; i < 9 && turret->GetPlayState()->status; ++i)
            Animator::GetInstance()->UpdateNodeFrame(turret, 0.1001f);
    }
    float size() const { return turret->GetTextureBase()->getScaleY(); }

    Ptr<INode> turret;
};

TEST_F(TurretTest, a_turret_turns_to_its_target_and_grows_there) {
    struct {
        Point target;
        int frame;
    } const cases[] = {{{100, 0}, 6}, {{0, 100}, 4}, {{-100, 0}, 2}, {{0, -100}, 0}};
    for (auto [target, frame] : cases) {
        turret->MoveTo(1, target.x, target.y);
        finishTurn();
        EXPECT_EQ(turret->GetPlayState()->frame, frame);
    }
    EXPECT_EQ(ends(), 4);
    EXPECT_GT(size(), 1);
}

TEST_F(TurretTest, a_turret_turns_the_shorter_way_and_rests_for_five_seconds) {
    turret->MoveTo(1, 100, -100);  // from frame 0 backwards to frame 7
    EXPECT_EQ(turret->GetPlayState()->increment, -1);
    EXPECT_EQ(turret->GetPlayState()->ticksLeft, 1);
    finishTurn();
    EXPECT_GT(size(), 1);
    frames(1, 0.2f);
    EXPECT_EQ(size(), 1);

    const auto isTurning = [this] { return turret->GetPlayState()->status != nullptr; };
    pass(4.8f);
    EXPECT_FALSE(isTurning());
    pass(0.3f);
    EXPECT_TRUE(isTurning());
}

// --- Missiles and beams

TEST_F(NodeKinds, a_missile_arrives_once_and_in_time) {
    describe(1, NodeType::Flyer, OnePicture);
    auto missile = add(1);
    missile->Play(0);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 50, 0), 0.5f);
    EXPECT_FLOAT_EQ(missile->getRotation(), 90);
    frames(2, 0.2f);
    EXPECT_EQ(arrivals(), 0);
    frames(2, 0.2f);
    EXPECT_EQ(arrivals(), 1);
    EXPECT_EQ(missile->getPosition(), (Point{50, 0}));
}

TEST_F(NodeKinds, a_missile_that_is_removed_counts_as_arrived) {
    describe(1, NodeType::Flyer, OnePicture);
    auto missile = add(1);
    Animator::GetInstance()->SetSpeedUp(2);
    missile->Play(0);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 50, 0), 0.25f);
    pass(0.1f);
    missile->remove();
    scene->addChild(missile);
    EXPECT_EQ(arrivals(), 1);
    pass(1);
    EXPECT_EQ(arrivals(), 1);

    EXPECT_EQ(missile->MoveTo(1, 500, 0), 0);  // without an animation it arrives at once
    frames(2, 0.01f);
    EXPECT_EQ(arrivals(), 2);
}

TEST_F(NodeKinds, a_missile_can_look_like_another_node) {
    describe(2, NodeType::Frames, OnePicture);
    describe(1, NodeType::Flyer, "<f Id='0' FrameCount='-2' Speed='100'/>");  // -2: looks like node 2
    auto missile = add(1);
    missile->Play(0);
    ASSERT_EQ(missile->children().size(), 2u);  // its own sprite, which is hidden, and the other node
    EXPECT_EQ(static_cast<INode*>(missile->children()[1])->GetNodeId(), 2);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 0, 100), 1);
}

TEST_F(NodeKinds, a_missile_that_has_arrived_can_play_its_animation_once_more) {
    describe(2, NodeType::Frames, OnePicture);
    describe(3, NodeType::Picture, "<f Id='0' FileName='p.png'/>");
    const std::string likeAnother = "<f Id='0' FrameCount='-2' Speed='100'/>";  // -2: looks like node 2
    const std::string likePicture = "<f Id='0' FrameCount='-3' Speed='100'/>";
    const std::string still = "<f Id='0' FrameCount='1' FileName='f%d.png' Speed='100'/>";
    for (const std::string& look : {std::string(OnePicture), likeAnother, likePicture, still}) {
        describe(1, NodeType::Flyer, look);
        auto missile = add(1);
        missile->PlayWithoutMap();
        missile->Play(0);
        missile->MoveTo(1, 10, 0);
        pass(0.5f);
        const int endsBefore = ends();
        missile->playOnce(0);
        pass(0.5f);
        EXPECT_EQ(ends(), endsBefore + 1) << look;
    }
}

TEST_F(NodeKinds, a_new_target_restarts_the_delay_of_a_missile) {
    describe(1, NodeType::DelayFlyer,
             "<f Id='0' FrameCount='1' FileName='f%d.png' Speed='100' EffectId='1' Delay2='0.5'/>");
    auto missile = add(1);
    missile->Play(0);
    missile->MoveTo(1, 100, 0);
    pass(0.4f);
    missile->Play(0);
    missile->MoveTo(1, 0, 100);
    pass(0.4f);
    EXPECT_EQ(missile->getPosition(), Point());
    pass(0.3f);
    EXPECT_GT(missile->getPositionY(), 5);
    EXPECT_EQ(missile->getPositionX(), 0);
}

TEST_F(NodeKinds, a_beam_of_pieces_has_a_shorter_one_at_its_end) {
    describe(2, NodeType::Frames, OnePicture);
    describe(1, NodeType::Line, "<b Id='0' ActionId='2' Interval='40' Duration='1'/>");
    auto beam = add(1);
    beam->Play(0);
    constexpr float twiceAsFast = 2;
    beam->MoveTo(twiceAsFast, 0, 100);
    const auto& pieces = *beam->GetNodeList();
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[2]->getPositionY(), 80);
    EXPECT_FLOAT_EQ(pieces[2]->getScaleY(), 0.5f);
    pass(0.4f);
    EXPECT_EQ(arrivals(), 0);
    pass(0.2f);
    EXPECT_EQ(arrivals(), 1);
}

TEST_F(NodeKinds, a_beam_appears_at_once_or_grows_to_its_target) {
    enum { AppearsAtOnce, Grows };  // a speed below 0 is the time for which the whole beam is shown
    describe(2, NodeType::Frames, OnePicture);
    describe(1, NodeType::Stretching2,
             "<b Id='0' EffectId='2' DefaultLen='20' Speed='-0.5'/>"
             "<b Id='1' EffectId='2' DefaultLen='20' Speed='50'/>");
    auto beam = add(1);
    beam->Play(AppearsAtOnce);
    constexpr float twiceAsFast = 2;
    EXPECT_FLOAT_EQ(beam->MoveTo(twiceAsFast, 0, 100), 0.25f);
    EXPECT_FLOAT_EQ(beam->getScaleY(), 5);
    pass(0.4f);
    EXPECT_EQ(arrivals(), 1);
    EXPECT_TRUE(beam->children().empty());

    beam->Play(Grows);
    EXPECT_FLOAT_EQ(beam->MoveTo(1, 0, 100), 2);
    pass(1.1f);
    EXPECT_NEAR(beam->getScaleY(), 2.5f, 0.3f);
}

}  // namespace
