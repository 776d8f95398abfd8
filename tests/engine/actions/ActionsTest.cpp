// Actions that change a node over time: their ends, their order, and actions that change others. The first step
// of an action has time 0, so after `run`, `frame(0)` starts it.
#include "engine/actions/Actions.h"

#include "engine/render/TintedNode.h"
#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

constexpr float untilTheEnd = 9;  // seconds; all actions of these tests are shorter

struct ActionsTest : EngineTest {
    Ptr<TintedNode> node = Ptr<TintedNode>::adopt(new TintedNode);
    int calls = 0;

    ActionsTest() { scene->addChild(node); }
    Call* call() {
        return Call::create(bind(node.get(), [this] { ++calls; }));
    }
};

TEST_F(ActionsTest, a_fade_in_starts_invisible) {
    node->run(FadeIn::create(1));
    frame(0.1f);  // the first frame shows the start of the action
    EXPECT_EQ(node->getOpacity(), 0);
    frame(0.5f);
    EXPECT_EQ(node->getOpacity(), 128);
    frame(untilTheEnd);
    EXPECT_EQ(node->getOpacity(), 255);
}

TEST_F(ActionsTest, short_actions_complete_and_pass_their_remaining_time_to_the_next) {
    node->run(Sequence::create({MoveTo::create(0.007f, {5, 5}), call(), MoveTo::create(0.007f, {7, 7}),
                                MoveBy::create(1, {100, 0})}));
    frame(0);
    EXPECT_EQ(calls, 0);
    frame(0.007f + 0.007f + 0.25f);
    EXPECT_EQ(calls, 1);
    EXPECT_NEAR(node->getPosition().x, 7 + 100 * 0.25, 0.01);
    frame(untilTheEnd);
    EXPECT_NEAR(node->getPosition().x, 7 + 100, 0.01);
    EXPECT_EQ(calls, 1);
}

TEST_F(ActionsTest, parallel_actions_last_as_long_as_the_longest_one) {
    node->run(Sequence::create({Together::create({Delay::create(0.5f), Delay::create(1), call()}), call()}));
    frame(0);
    EXPECT_EQ(calls, 1);
    frame(0.75f);
    EXPECT_EQ(calls, 1);
    frame(0.25f);
    EXPECT_EQ(calls, 2);
}

TEST_F(ActionsTest, a_move_adds_to_other_moves) {
    node->run(MoveBy::create(1, {10, 0}));
    frame(0);
    frame(0.5f);
    node->setPosition(node->getPosition() + Point{5, 0});
    frame(1);
    EXPECT_NEAR(node->getPosition().x, 10 + 5, 1e-4);
}

TEST_F(ActionsTest, a_rotation_reaches_its_angle) {
    node->setRotation(-180);
    node->run(RotateTo::create(1, 0));
    frame(0);
    frame(0.5f);
    EXPECT_NEAR(node->getRotation(), -90, 1e-3);
    frame(1);
    node->run(RotateBy::create(1, -8400));
    frame(0);
    frame(1);
    EXPECT_EQ(node->getRotation(), -8400);
}

TEST_F(ActionsTest, repeated_actions_do_not_drift) {
    auto grow = ScaleBy::create(0.05f, 1.06f);
    node->run(Repeat::create(Sequence::create({grow, grow->reverse()}), 1000));
    frame(0);
    frame(0.033f, 4000);
    EXPECT_NEAR(node->getScale(), 1, 0.001);
}

TEST_F(ActionsTest, endless_actions_skip_no_repetition) {
    node->run(RepeatForever::create(Sequence::create({Delay::create(0.1f), call()})));
    node->run(RepeatForever::create(call()));  // this call takes no time, so it is repeated once a frame
    frame(0);
    EXPECT_EQ(calls, 1);
    frame(0.35f);
    EXPECT_EQ(calls, 1 + 3 + 1);
}

TEST_F(ActionsTest, actions_pause_while_their_node_is_detached) {
    node->run(Sequence::create({Delay::create(1), call()}));
    frame(0);
    frame(0.5f);
    node->remove(false);
    frame(untilTheEnd);
    EXPECT_EQ(calls, 0);
    scene->addChild(node);
    frame(0.6f);
    EXPECT_EQ(calls, 1);
}

TEST_F(ActionsTest, actions_end_when_their_node_is_removed_with_clean_up) {
    constexpr int tag = 7;
    node->run(Sequence::create({Delay::create(1), call()}))->setTag(tag);
    EXPECT_TRUE(node->findAction(tag));
    node->remove();
    EXPECT_FALSE(node->findAction(tag));
    scene->addChild(node);
    frame(untilTheEnd, 2);
    EXPECT_EQ(calls, 0);
}

TEST_F(ActionsTest, fading_a_node_without_colour_still_takes_the_full_time) {
    Node* plain = Node::create();
    scene->addChild(plain);
    plain->run(Sequence::create(FadeOut::create(1), call()));
    frame(0);
    frame(0.9f);
    EXPECT_EQ(calls, 0);
    frame(0.1f);
    EXPECT_EQ(calls, 1);
}

TEST_F(ActionsTest, actions_can_remove_and_start_other_actions) {
    std::vector<Ptr<Node>> nodes;
    for (int i = 0; i < 5; ++i) {
        nodes.push_back(Node::create());
        scene->addChild(nodes.back());
        nodes.back()->run(RepeatForever::create(call()));
    }
    frame();
    EXPECT_EQ(calls, 5);
    nodes[1]->run(Call::create(bind(nodes[1].get(), [&] {
        nodes[0]->stopActions();
        nodes[2]->remove();
        nodes[2] = nullptr;
        nodes[4]->stopActions();
        nodes[4]->run(RepeatForever::create(call()));
    })));
    calls = 0;
    frame();
    EXPECT_EQ(calls, 4);  // nodes 0, 1 and 3, and the new action of 4
    calls = 0;
    frame();
    EXPECT_EQ(calls, 3);  // called by the nodes 1, 3 and 4
}

TEST_F(ActionsTest, a_callback_can_stop_all_actions_and_remove_its_node) {
    Call* leave = Call::create(bind(node.get(), [this] {
        ++calls;
        node->stopActions();
        node->remove();
    }));
    node->run(Sequence::create({leave, call()}));
    frame(1, 3);
    EXPECT_EQ(calls, 1);
}

}  // namespace
