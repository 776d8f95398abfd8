// Display nodes: their descriptions, their animation, and the scripts that move them.
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/MixNode.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/RoleNode.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/scene/Host.h"
#include "tests/Logic/OwnNodes.h"
#include "tests/support/DataTest.h"
#include "tests/support/OwnScene.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

// The ids of the nodes that the test describes.
constexpr int Animation = 5, Composite = 6, TypelessNode = 7, SwarmNode = 9, PackedNode = 11, Figure = 10021;
constexpr int StillPicture = 8;                         // has the levels 1 and 4
constexpr int CutOffFigure = 12, BrokenAnimation = 13;  // their files end too early

template <class... T>
std::string bytes(T... values) {
    std::string all;
    (all.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return all;
}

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

    OwnNodes nodes;
    Ptr<INode> node(int id, int level = 1) { return NodeManager::GetInstance()->GetNode(id, level); }
    static void step(INode* node, float dt) { Animator::GetInstance()->UpdateNodeFrame(node, dt); }

    int ends = 0, arrivals = 0;
    struct Listener : Ref {
        int* count;
        explicit Listener(int& c) : count(&c) {}
        bool hear(INode*) { return ++*count, true; }
    } ended{ends}, arrived{arrivals};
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
    EXPECT_EQ(node(StillPicture)->getScale(), 2);
    EXPECT_EQ(node(StillPicture, 4)->getScale(), 1);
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
    EXPECT_EQ(role->statuses.size(), 10u);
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
    shown->SetPlayStopEvent(bind(&ended, &Listener::hear));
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

    shown->Play(0, 1, false);  // five frames in a second
    step(shown, 0.9f);
    EXPECT_EQ(ends, 0);
    step(shown, 0.2f);
    step(shown, 9);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(shown->GetPlayState()->frame, 4);
}

TEST_F(Nodes, an_animation_can_pause_on_a_frame_and_play_backwards) {
    NodeStatus status;
    status.id = 0;
    status.frameCount = 5;
    status.delay = 0.1f;
    NodeInfo info;
    info.statuses[0] = status;
    info.turnHold = 1;  // milliseconds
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
    role->SetMoveEndEvent(bind(&arrived, &Listener::hear));
    role->Play(ActionWalk);
    EXPECT_FLOAT_EQ(role->MoveTo(1, 100, 0), 2);
    EXPECT_EQ(role->MoveTo(1, 100, 0), 0);  // it is walking there already
    EXPECT_TRUE(role->IsMoving());
    EXPECT_FLOAT_EQ(role->GetMoveState()->velocityX, 50);
    role->MoveEndCallback();
    EXPECT_FALSE(role->IsMoving());
    EXPECT_EQ(arrivals, 1);

    role->Play(
        statusOf(ActionStand, Facing::UpLeft));  // this status has no speed, so that the node arrives at once
    EXPECT_EQ(role->MoveTo(1, 30, 0), 0);
    EXPECT_EQ(role->getPositionX(), 30);
    EXPECT_EQ(arrivals, 2);

    int x = 0, y = 0;
    role->facing = Facing::Right;
    EXPECT_TRUE(role->GetAttackPoint(x, y));
    EXPECT_EQ(x, 5);
    role->facing = Facing::Left;
    role->GetAttackPoint(x, y);
    EXPECT_EQ(x, -5);
    role->facing = Facing::DownRight;
    constexpr int unknown = 99;
    role->Play(unknown);  // the node stands, in its direction: a mirrored picture
    EXPECT_EQ(role->GetStatus(), statusOf(ActionStand, Facing::DownLeft));
}

TEST_F(Nodes, a_composite_reports_its_end_after_all_its_animations) {
    auto mix = node(Composite);
    ASSERT_EQ(mix->GetNodeList()->size(), 3u);
    EXPECT_EQ((*mix->GetNodeList())[0]->getPosition(), (Point{5, 0}));
    mix->SetPlayStopEvent(bind(&ended, &Listener::hear));
    mix->playOnce(0);
    step(mix, 0.45f);
    EXPECT_EQ(ends, 0);
    step(mix, 0.1f);
    EXPECT_EQ(ends, 1);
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
    Ptr<Node> hold(tip);
    shown->RemoveTip(tip);
    EXPECT_EQ(tip->getScale(), 1);
    EXPECT_EQ(tip->getParent(), nullptr);
}

// --- Effect scripts

// The test's script, and its settings.
constexpr int Script = 1;
enum Settings : int { MovesByTen, SetsPosition, FadesLater, UnknownSettings = 9 };

struct Effects : DataTest {
    // Kinds of steps; EffectSteps.cpp explains their parameters.
    enum Kind { Move = 1, SetPosition = 3, ScaleRepeat = 13, Fade2Repeat = 15, UnknownKind = 99 };
    // Parameters are read in their order; their names don't matter.
    static std::string step(float start, Kind kind, const std::string& parameters) {
        return formatText("<e t='%.1f' k='%d' %s/>", start, int(kind), parameters);
    }
    static std::string settings(Settings id, const std::string& steps) {
        return formatText("<s Id='%d'><Textures/><effects>%s</effects></s>", int(id), steps);
    }

    Effects() {
        ship("xml/effect/EffectList.xml",
             formatText("<E NodeScaleBase='1'><e Id='%d' fn='one.xml'/></E>", Script));
        ship("xml/effect/one.xml",
             "<E><c>" + settings(MovesByTen, step(0, Move, "time='1' x='10' y='0' mode='1'")) +
                 // The second step has an unknown kind, and is ignored.
                 settings(SetsPosition, step(0, SetPosition, "x='7' y='8'") + step(0, UnknownKind, "z='1'")) +
                 // The first step repeats something that takes no time, and is ignored.
                 settings(FadesLater,
                          step(0, ScaleRepeat, "time='0' x='0' y='0' pause='0' times='1'") +
                              step(0.5f, Fade2Repeat, "time='1' from='100' to='200' pause='0' times='1'")) +
                 "</c></E>");
        player->ForgetScripts();
        hostFrame(0.f);
        target = Sprite::create();
        scene->addChild(target);
    }
    ~Effects() override { player->ForgetScripts(); }

    EffectPlayer2* player = EffectPlayer2::GetInstance();
    OwnScene scene;
    Ptr<Sprite> target;
    struct Listener : Ref {
        int ends = 0;
        void hear(int, Node*) { ++ends; }
    } listener;
};

TEST_F(Effects, a_script_moves_a_node_exactly_and_reports_its_end_once) {
    player->Play(target, Script, MovesByTen, bind(&listener, &Listener::hear));
    std::vector<float> way;
    for (int i = 0; i < 5; ++i) {
        float before = target->getPositionX();
        hostFrame(0.3f);
        way.push_back(std::round((target->getPositionX() - before) * 1000) / 1000);
    }
    EXPECT_EQ(way, (std::vector<float>{3, 3, 3, 1, 0}));
    EXPECT_EQ(listener.ends, 1);
}

TEST_F(Effects, an_effect_whose_node_was_removed_waits_until_it_is_resumed) {
    constexpr bool attach = true;
    player->Play(target, Script, MovesByTen, bind(&listener, &Listener::hear), attach);
    hostFrame(0.5f);
    target->remove(false);
    hostFrame(5.f);
    EXPECT_FLOAT_EQ(target->getPositionX(), 5);
    scene->addChild(target);
    hostFrame(5.f);
    EXPECT_FLOAT_EQ(target->getPositionX(), 5);
    player->Resume(target);
    hostFrame(0.5f);
    EXPECT_FLOAT_EQ(target->getPositionX(), 10);
    EXPECT_EQ(listener.ends, 1);

    player->Play(target, Script, MovesByTen);
    target->remove();
    target = nullptr;
    hostFrame(0.1f);  // nothing is left to move
}

TEST_F(Effects, steps_can_start_later_and_broken_ones_are_ignored) {
    player->Play(target, Script, SetsPosition, bind(&listener, &Listener::hear));
    EXPECT_EQ(target->getPosition(), (Point{7, 8}));
    EXPECT_FALSE(player->IsPlaying(target));
    EXPECT_EQ(listener.ends, 0);

    player->Play(target, Script, FadesLater);
    hostFrame(1.f);  // half a second after the start of the fade: its peak
    EXPECT_EQ(target->getOpacity(), 200);
    hostFrame(0.5f);
    EXPECT_EQ(target->getOpacity(), 100);

    const EP_SettingsList* others = player->GetSettingsList(Script, FadesLater);
    EXPECT_EQ(player->GetSettingsList(Script, UnknownSettings), nullptr);
    // The script isn't read again, as effects may use it.
    EXPECT_EQ(player->GetSettingsList(Script, FadesLater), others);
}

TEST(EffectTool, all_curves_begin_at_0_and_end_at_1) {
    for (int curve = 0; curve < 12; ++curve) {
        EXPECT_EQ(EffectTool::Elastic(curve, 2, 2.1f), 1) << curve;
        EXPECT_NEAR(EffectTool::Elastic(curve, 2, 0), 0, 1e-5) << curve;
    }
    EXPECT_NEAR(EffectTool::Elastic(4, 1, 0.5f), 0.765625f, 1e-5);
    EXPECT_EQ(EffectTool::Elastic(12, 1, 0.5f), 1);
}

}  // namespace
