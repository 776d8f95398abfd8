// Display nodes: their descriptions and their animation.
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "tests/Logic/OwnNodes.h"
#include "tests/support/DataTest.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

// The ids of the nodes that the test describes.
constexpr int Animation = 5, Composite = 6, TypelessNode = 7, SwarmNode = 9, PackedNode = 11, Figure = 10021;
constexpr int StillPicture = 8;                         // has the levels 1 and 4
constexpr int CutOffFigure = 12, BrokenAnimation = 13;  // their files end too early

// Records of the binary files, which NodeDataReader.cpp reads.
struct FigureStatus {
    int16_t id = 0, delay = 100, speed = 0, frames = 0;
};
struct PackedHead {
    uint8_t width = 0, unused = 0, height = 0, unused2 = 0;
    int16_t type = -1;  // -1: the statuses decide
    uint8_t road = 0, unused3 = 0;
    int16_t statuses = 0;
};
struct PackedStatus {
    int16_t id = 0, delay = 100, speed = 0, angle = 0, unused = 0, frames = 0, type = 0;
};
struct Blending {
    int32_t source = 1, destination = 771;
};
std::string offsets(int count) { return std::string(size_t(count) * sizeof(Point16), '\0'); }

int statusOf(ActionType action, int facing) { return action + facing; }

// A figure that can stand and walk: its folder, the size of its shadow, and for each action a status for each
// drawn direction.
std::string figure() {
    constexpr int directions = 5, frames = 8;
    const std::string folder = "soc";
    std::string file = bytes(uint8_t(folder.size())) + folder + bytes(int16_t(40), uint8_t(2));
    for (const ActionType action : {ActionStand, ActionWalk}) {
        file += bytes(uint8_t(0));  // unused
        for (int facing = 0; facing < directions; ++facing)
            file += bytes(FigureStatus{.id = int16_t(statusOf(action, facing)),
                                       .speed = int16_t(action == ActionWalk ? 50 : 0),
                                       .frames = frames}) +
                    offsets(frames);
    }
    return file;
}

// An animation of three frames, and a composite of one frame, whose picture has a position of its own.
std::string packedNode() {
    const std::string holds = bytes(int8_t(2), int16_t(1), int16_t(250));  // two numbers: frame 1, 250 ms
    const std::string end = bytes(int16_t(0), uint8_t(1));  // doesn't run back; hidden afterwards
    return bytes(PackedHead{.width = 2, .height = 2, .road = 1, .statuses = 2}) +
           bytes(PackedStatus{.id = 0, .frames = 3, .type = NodeType::Frames}) +
           bytes(PackedStatus{.id = 1, .frames = 1, .type = NodeType::Composite}) + offsets(3) +
           offsets(1 + 1) + bytes(Blending{}) + holds + end;
}

// A node's entry in the list of all nodes, and one of its levels.
std::string listed(int id, const std::string& levels) { return formatText("<n Id='%d'>%s</n>", id, levels); }
std::string listedLevel(int number, int type, const std::string& file, const std::string& more = "") {
    return formatText("<l Id='%d' Type='%d' FileName='%s' %s/>", number, type, file, more);
}

struct Nodes : DataTest {
    Nodes() {
        ship("xml/node/NodeList.xml",
             "<N NodeScaleBase='2'>" + listed(Animation, listedLevel(1, NodeType::Frames, "frames.xml")) +
                 listed(Composite, listedLevel(1, NodeType::Composite, "mix.xml")) +
                 listed(TypelessNode, listedLevel(1, NodeType::Unknown, "")) +
                 listed(StillPicture, listedLevel(1, NodeType::Picture, "picture.xml") +
                                          listedLevel(4, NodeType::Picture, "picture.xml", "scale='0.5'")) +
                 listed(SwarmNode, listedLevel(1, NodeType::MixAction, "swarm.xml")) +
                 listed(PackedNode, listedLevel(1, NodeType::Data, "packed.data")) +
                 listed(CutOffFigure, listedLevel(1, NodeType::Role, "cut.data")) +
                 listed(BrokenAnimation, listedLevel(1, NodeType::Frames, "broken.xml")) +
                 listed(Figure, listedLevel(1, NodeType::Role, "role.data")) + "</N>");
        ship("xml/node/frames.xml",
             "<F><s><a Id='0' FrameCount='5' Delay='100' FileName='a%d.png'/></s>"
             "<base width='2' height='3' Road='1' offsetX='4'/><blend src='770' dest='1'/></F>");
        ship("xml/node/picture.xml",
             "<P><s><a Id='0' FileName='b.png'/><a Id='1' FileName='b.png' x='3' y='4'/></s></P>");
        ship("xml/node/mix.xml", formatText("<M><s><p Id='%d' x='10'/><p Id='%d'/><p Id='%d' y='6'/></s></M>",
                                            StillPicture, Animation, Animation));
        ship("xml/node/swarm.xml",
             formatText("<B><s><e Id='0' NodeId='%d' NodeNum='3' Interval='0.2'/></s></B>", Animation));
        ship("xml/node/broken.xml", "<F><s><a Id='0'");
        const std::string attackPoints = bytes(Point16{1, 2}, Point16{3, 4}, Point16{5, 6});
        ship("xml/node/role.data", figure() + bytes(Blending{}) + attackPoints);
        ship("xml/node/cut.data", figure().substr(0, figure().size() / 2));
        ship("xml/node/packed.data", packedNode());
    }

    static Ptr<INode> node(int id, int level = 1) { return NodeManager::GetInstance()->GetNode(id, level); }
    static void step(INode* node, float dt) { Animator::GetInstance()->UpdateNodeFrame(node, dt); }

    // Counts how often a node has reported something.
    struct Reports : Ref {
        int count = 0;
        bool add(INode*) {
            ++count;
            return true;
        }
    } ends, arrivals;
    OwnNodes nodes;
};

TEST_F(Nodes, an_unknown_node_or_level_is_replaced_by_the_most_similar_one) {
    EXPECT_EQ(node(StillPicture, 7)->GetNodeInfo()->level, 4);
    EXPECT_EQ(node(StillPicture, 3)->GetNodeInfo()->level, 1);
    EXPECT_EQ(node(3000 + Animation, 0)->GetNodeId(), Animation);  // another id of the same node
    EXPECT_EQ(node(Figure + 9)->GetNodeId(), Figure);              // the same hero with more stars
    constexpr int unknown = 999, alsoUnknown = 133;
    EXPECT_EQ(node(unknown)->GetNodeInfo(), nullptr);  // a node that shows nothing
    for (int tooHigh : {215, INT32_MAX})
        EXPECT_EQ(node(alsoUnknown, tooHigh)->GetNodeInfo(), nullptr) << tooHigh;
    EXPECT_EQ(node(TypelessNode), nullptr);
}

TEST_F(Nodes, each_level_of_a_node_can_have_its_own_size) {
    EXPECT_EQ(node(StillPicture)->getScale(), 2);
    EXPECT_EQ(node(StillPicture, 4)->getScale(), 1);
}

TEST_F(Nodes, a_node_with_a_damaged_description_shows_nothing) {
    for (int damaged : {CutOffFigure, BrokenAnimation}) {
        SCOPED_TRACE(damaged);
        EXPECT_TRUE(node(damaged)->GetNodeInfo()->statuses.empty());
        node(damaged)->Play(ActionStand);
    }
}

TEST_F(Nodes, footprint_timing_and_attack_points_are_read_from_the_description) {
    const NodeInfo* frames = node(Animation)->GetNodeInfo();
    EXPECT_EQ(frames->base.fullWidth, 4);
    EXPECT_EQ(frames->base.fullHeight, 5);
    EXPECT_EQ(frames->blendSource, 770);
    EXPECT_EQ(frames->status(0)->pattern, "a%d.png.pvr.ccz");

    const NodeInfo* role = node(Figure)->GetNodeInfo();
    EXPECT_EQ(role->statuses.size(), 2u * 5);  // two actions in five directions
    EXPECT_EQ(role->shadowSize, 40);
    EXPECT_EQ(role->status(statusOf(ActionWalk, Facing::Left))->pattern, "animation/soc/22%d.png.pvr.ccz");
    EXPECT_EQ(role->attackPoints.size(), 3u);

    const NodeInfo* packed = node(PackedNode)->GetNodeInfo();
    EXPECT_EQ(packed->status(1)->offsets.size(), 2u);  // the picture's position, and its frame's offset
    EXPECT_EQ(packed->holds, (std::vector<NodeInfo::Hold>{{.frame = 1, .seconds = 0.25f}}));
    EXPECT_TRUE(packed->hideAfterPlay);
}

TEST_F(Nodes, a_truncated_description_is_read_completely_or_not_at_all) {
    for (auto [id, file, all] :
         {std::tuple(Figure, "xml/node/role.data", 10u), {PackedNode, "xml/node/packed.data", 2u}}) {
        std::string bytes = *readFile(file);
        for (size_t length = 0; length < bytes.size(); length += 5) {
            ship(file, bytes.substr(0, length));
            OwnNodes::forget();
            auto shown = node(id);
            size_t statuses = shown->GetNodeInfo()->statuses.size();
            EXPECT_TRUE(statuses == 0 || statuses == all) << file << ' ' << length;
            shown->Play(ActionStand);
        }
    }
}

TEST_F(Nodes, the_shown_frame_depends_on_time_and_battle_speed) {
    auto shown = node(Animation);
    shown->SetPlayStopEvent(bind(&ends, &Reports::add));
    shown->Play(0);
    step(shown, 0.35f);
    EXPECT_EQ(shown->GetPlayState()->frame, 3);
    step(shown, 0.26f);
    EXPECT_EQ(shown->GetPlayState()->frame, 1);

    Animator::GetInstance()->SetSpeedUp(2);
    step(shown, 0.05f);
    EXPECT_NEAR(shown->GetPlayState()->delay, 0.05f, 1e-6);
    step(shown, 0.05f);
    EXPECT_NEAR(shown->GetPlayState()->delay, 0.05f, 1e-6);  // the speed counts only once
    Animator::GetInstance()->ReloadConfig();

    constexpr float seconds = 1;  // duration of the five frames
    constexpr bool loop = false;
    shown->Play(0, seconds, loop);
    step(shown, 0.9f);
    EXPECT_EQ(ends.count, 0);
    step(shown, 0.2f);
    step(shown, 9);
    EXPECT_EQ(ends.count, 1);
    EXPECT_EQ(shown->GetPlayState()->frame, 4);
}

TEST_F(Nodes, an_animation_can_pause_on_a_frame_and_play_backwards) {
    NodeInfo info;
    info.statuses[0].frameCount = 5;
    info.statuses[0].delay = 0.1f;
    info.turnHold = 1;  // milliseconds; plays back and forth
    info.holds = {{.frame = 2, .seconds = 0.2f}};
    auto shown = Ptr<INode>::adopt(new QZ_SAME_NAME::ActionNode);
    shown->SetNode(&info);
    shown->Play(0);
    std::vector<int> frames;
    for (int i = 0; i < 13; ++i) {
        step(shown, 0.102f);
        frames.push_back(shown->GetPlayState()->frame);
    }
    EXPECT_EQ(frames, (std::vector<int>{1, 2, 2, 2, 3, 4, 3, 2, 2, 2, 1, 0, 1}));
}

TEST_F(Nodes, figures_walk_and_report_their_arrival_once) {
    auto role = node(Figure);
    role->SetMoveEndEvent(bind(&arrivals, &Reports::add));
    role->Play(ActionWalk);
    EXPECT_FLOAT_EQ(role->MoveTo(1, 100, 0), 2);
    EXPECT_EQ(role->MoveTo(1, 100, 0), 0);  // it is walking there already
    EXPECT_TRUE(role->IsMoving());
    EXPECT_FLOAT_EQ(role->GetMoveState()->velocityX, 50);
    role->MoveEndCallback();
    EXPECT_FALSE(role->IsMoving());
    EXPECT_EQ(arrivals.count, 1);

    // A status for standing has no speed, so that the figure arrives at once.
    role->Play(statusOf(ActionStand, Facing::UpLeft));
    EXPECT_EQ(role->MoveTo(1, 30, 0), 0);
    EXPECT_EQ(role->getPositionX(), 30);
    EXPECT_EQ(arrivals.count, 2);
}

TEST_F(Nodes, figures_that_look_to_the_right_are_mirrored) {
    auto role = node(Figure);
    int x = 0, y = 0;
    role->facing = Facing::Right;
    EXPECT_TRUE(role->GetAttackPoint(x, y));
    EXPECT_EQ(x, 5);
    role->facing = Facing::Left;
    role->GetAttackPoint(x, y);
    EXPECT_EQ(x, -5);

    role->facing = Facing::DownRight;
    constexpr int unknown = 99;
    role->Play(unknown);  // the figure stands, in its direction
    EXPECT_EQ(role->GetStatus(), statusOf(ActionStand, Facing::DownLeft));
}

TEST_F(Nodes, a_composite_reports_its_end_after_all_its_animations) {
    auto mix = node(Composite);
    ASSERT_EQ(mix->GetNodeList()->size(), 3u);
    EXPECT_EQ((*mix->GetNodeList())[0]->getPosition(), (Point{5, 0}));
    mix->SetPlayStopEvent(bind(&ends, &Reports::add));
    mix->playOnce(0);
    step(mix, 0.45f);
    EXPECT_EQ(ends.count, 0);
    step(mix, 0.1f);
    EXPECT_EQ(ends.count, 1);
}

TEST_F(Nodes, a_node_and_its_object_forget_each_other_when_one_is_deleted) {
    Corpse first, second;
    auto shown = node(StillPicture);
    shown->SetData(&first);
    EXPECT_EQ(first.GetNode(), shown.get());
    shown->SetData(&second);
    EXPECT_EQ(first.GetNode(), nullptr);
    shown = nullptr;
    emptyPool();
    EXPECT_EQ(second.GetNode(), nullptr);
    shown = node(StillPicture);
    {
        Corpse third;
        shown->SetData(&third);
    }
    EXPECT_EQ(shown->GetData(), nullptr);
}

TEST_F(Nodes, tips_keep_their_size_on_a_scaled_node) {
    auto shown = node(StillPicture);
    Node* tip = Node::create();
    shown->AddTip(tip);
    EXPECT_EQ(tip->getScale(), 0.5f);
    const Ptr<Node> kept(tip);
    shown->RemoveTip(tip);
    EXPECT_EQ(tip->getScale(), 1);
    EXPECT_EQ(tip->getParent(), nullptr);
}

}  // namespace
