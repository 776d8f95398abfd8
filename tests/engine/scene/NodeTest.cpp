// The tree of nodes: positions, rotation, drawing order, and how nodes enter and leave the scene.
#include "engine/scene/Node.h"

#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

// Counts the notifications. The base class is called first, as it passes them on to the children;
// without that call nothing below this node would be notified.
struct Counter : Node {
    int entered = 0, left = 0;
    void onEnter() override { Node::onEnter(), ++entered; }
    void onExit() override { Node::onExit(), ++left; }
};

// Compares with a tolerance because scaling and rotation leave small rounding errors.
void expectNear(Point a, Point b) {
    EXPECT_NEAR(a.x, b.x, 1e-3);
    EXPECT_NEAR(a.y, b.y, 1e-3);
}

TEST(Node, a_nodes_position_is_that_of_its_anchor_or_corner) {
    auto node = Ptr<Node>::adopt(new Node);
    node->setContentSize({100, 50});
    node->setAnchor({0.5f, 0.5f});
    node->setPosition(200, 100);
    // The anchor is the point (50, 25) of the node and lies at (200, 100), so the corner is at
    // (150, 75). With a scale of 2 the distances double and the corner moves to (100, 50).
    expectNear(node->toParent({0, 0}), {150, 75});
    node->setScale(2);
    expectNear(node->toParent({0, 0}), {100, 50});
    node->setPlacedByCorner(true);  // the anchor is only the pivot now
    // The unscaled corner is at (200, 100), which puts the pivot at (250, 125). Scaling by 2
    // around it moves the corner to 250 - 100 = 150 and 125 - 50 = 75.
    expectNear(node->toParent({50, 25}), {250, 125});
    expectNear(node->toParent({0, 0}), {150, 75});

    node->setScale(1);
    // Without scale or rotation the pivot has no effect, so the corner stays at the position for
    // each anchor.
    for (Point anchor : {Point{0, 0}, {0.5f, 1}, {1, 0.2f}}) {
        node->setAnchor(anchor);
        expectNear(node->toParent({0, 0}), {200, 100});
    }
    node->setAnchor({0.5f, 1});
    node->setScaleY(0.1f);  // squashed from below
    // The pivot is on the upper edge, at 100 + 50 = 150. That edge stays while the lower one rises
    // to 145.
    expectNear(node->toParent({0, 50}), {200, 150});
}

// setScale must store the value itself. If it went through the virtual setter, Role would swallow
// the 2 and getScaleX would not return it; the later 3 reaches only the override.
TEST(Node, set_scale_does_not_call_an_overridden_set_scale_x) {
    struct Role : Node {
        float sent = 0;
        void setScaleX(float scale) override { sent = scale; }
    };
    auto role = Ptr<Role>::adopt(new Role);
    role->setScale(2);
    role->setScaleX(3);
    EXPECT_EQ(role->getScaleX(), 2);
    EXPECT_EQ(role->sent, 3);
}

// Angles are in degrees and y points up, so a quarter turn takes (1, 0) to (0, -1).
TEST(Node, rotation_is_clockwise_and_half_turns_around_x_or_y_mirror) {
    auto node = Ptr<Node>::adopt(new Node);
    node->setRotation(90);
    expectNear(node->toParent({1, 0}), {0, -1});
    expectNear(node->toParent({0, 1}), {1, 0});
    node->setRotation(0);
    node->setRotationY(180);
    // A half turn around y mirrors x, and one around x mirrors y. Both together equal a half turn
    // in the plane, which gives (-3, -4). The plain rotation still reads 0.
    expectNear(node->toParent({3, 4}), {-3, 4});
    EXPECT_EQ(node->getRotation(), 0);
    node->setRotationY(0);
    node->setRotationX(180);
    expectNear(node->toParent({3, 4}), {3, -4});
    node->setRotationY(180);
    expectNear(node->toParent({3, 4}), {-3, -4});
}

TEST(Node, a_node_with_an_invalid_scale_contains_no_point) {
    auto node = Ptr<Node>::adopt(new Node);
    node->setContentSize({10, 10});
    EXPECT_TRUE(Rect({}, node->getContentSize()).contains(node->toLocal({5, 5})));
    // A scale of 0 can't be inverted and NaN spoils the arithmetic. toLocal must then give a point
    // outside the node, not (0, 0), which the rectangle would contain.
    for (float scale : {0.f, NAN}) {
        SCOPED_TRACE(scale);
        node->setScaleX(scale);
        EXPECT_FALSE(Rect({}, node->getContentSize()).contains(node->toLocal({0, 0})));
    }
}

struct NodeTreeTest : EngineTest {
    static std::string tags(Node* node) {
        // Sorting comes first because the list may not be in drawing order until then. Tag 0
        // becomes 'a', 1 becomes 'b' and so on.
        node->sortChildren();
        std::string all;
        for (Node* child : node->children()) all += char('a' + child->getTag());
        return all;
    }
};

TEST_F(NodeTreeTest, children_are_drawn_in_the_order_of_z_and_then_of_their_arrival) {
    Node* c[4];
    for (int i = 0; i < 4; ++i) scene->addChild(c[i] = Node::create(), 0, i);
    c[0]->setZ(0);  // no change
    EXPECT_EQ(tags(scene), "abcd");
    // Leaving z 0 and coming back puts node a behind b and c in the order of arrival; d at -1
    // comes first, hence "dbca".
    scene->reorder(c[0], 1);
    scene->reorder(c[0], 0);  // counts as added last
    scene->reorder(c[3], -1);
    EXPECT_EQ(tags(scene), "dbca");
    // Extreme values show that the comparison doesn't overflow: INT32_MAX minus the -1 of d would
    // not fit into 32 bits.
    scene->reorder(c[1], INT32_MAX);
    scene->reorder(c[2], INT32_MAX - 1);
    EXPECT_EQ(tags(scene), "dacb");
}

TEST_F(NodeTreeTest, nodes_are_notified_once_when_they_enter_or_leave_the_scene) {
    // The parent adds another child when it enters the scene.
    struct Parent : Counter {
        Ptr<Counter> late = Ptr<Counter>::adopt(new Counter);
        void onEnter() override {
            // Added before the base class handles the entry, so `late` is already a child when the
            // notification is passed on. It must hear of it once, not once for the addition and
            // again for the entry.
            addChild(late);
            Counter::onEnter();
        }
    };
    auto parent = Ptr<Parent>::adopt(new Parent);
    auto child = Ptr<Counter>::adopt(new Counter);
    parent->addChild(child);
    EXPECT_EQ(child->entered, 0);
    scene->addChild(parent);
    EXPECT_EQ(child->entered, 1);
    EXPECT_EQ(parent->late->entered, 1);

    auto other = Node::create();
    // `other` is outside the scene, so the move makes the child leave. It also takes the child out
    // of its old parent, where only `late` remains.
    other->addChild(child);  // moves over
    EXPECT_EQ(child->left, 1);
    EXPECT_EQ(child->getParent(), other);
    EXPECT_EQ(parent->children().size(), 1u);
    parent->remove();
    // The parent is gone from the scene already, so a second removal must have no effect and
    // notify nobody again.
    parent->remove();
    EXPECT_EQ(parent->late->left, 1);
}

}  // namespace
