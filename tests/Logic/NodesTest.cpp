// Display nodes: their descriptions, their animation, and the scripts that move them.
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/MixNode.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/RoleNode.h"
#include "engine/files/Files.h"
#include "engine/scene/Host.h"
#include "tests/Logic/OwnNodes.h"
#include "tests/support/DataTest.h"
#include "tests/support/OwnScene.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

template <class... T>
std::string bytes(T... values) {
    std::string all;
    (all.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return all;
}

// Returns the bytes of a status record.
std::string status(int16_t id, int16_t delay, int16_t speed, int16_t frames) {
    return bytes(id, delay, speed, frames);
}

// Describes a node of most types. `Type` is a `NodeType`; NodeDataReader.cpp reads the binary files.
struct Nodes : DataTest {
    Nodes() {
        ship("xml/node/NodeList.xml",
             "<N NodeScaleBase='2'><n Id='5'><l Id='1' Type='0' FileName='frames.xml'/></n>"
             "<n Id='8'><l Id='1' Type='1' FileName='picture.xml'/><l Id='4' Type='1' scale='0.5' "
             "FileName='picture.xml'/></n>"
             "<n Id='10021'><l Id='1' Type='3' FileName='role.data'/></n>"
             "<n Id='6'><l Id='1' Type='2' FileName='mix.xml'/></n><n Id='7'><l Id='1' Type='6'/></n>"
             "<n Id='9'><l Id='1' Type='28' FileName='burst.xml'/></n>"
             "<n Id='11'><l Id='1' Type='5' FileName='packed.data'/></n>"
             "<n Id='12'><l Id='1' Type='3' FileName='cut.data'/></n><n Id='13'><l Id='1' Type='0' "
             "FileName='broken.xml'/></n></N>");
        ship("xml/node/frames.xml",
             "<F><s><a Id='0' FrameCount='5' Delay='100' FileName='a%d.png'/></s>"
             "<base width='2' height='3' Road='1' offsetX='4'/><blend src='770' dest='1'/></F>");
        ship("xml/node/picture.xml",
             "<P><s><a Id='0' FileName='b.png'/><a Id='1' FileName='b.png' x='3' y='4'/></s></P>");
        ship("xml/node/mix.xml", "<M><s><p Id='8' x='10'/><p Id='5'/><p Id='5' y='6'/></s></M>");
        ship("xml/node/burst.xml", "<B><s><e Id='0' NodeId='5' NodeNum='3' Interval='0.2'/></s></B>");
        // A figure: its folder, the size of its shadow, then two groups of statuses, one status for each
        // drawn direction. It stands in statuses 10 to 14, and walks in 20 to 24.
        std::string role = bytes(uint8_t(3)) + "soc" + bytes(int16_t(40), uint8_t(2));
        for (int16_t action : {10, 20}) {
            role += bytes(uint8_t(0));
            for (int16_t direction = 0; direction < 5; ++direction)
                role += status(int16_t(action + direction), 100, action == 20 ? 50 : 0, 8) +
                        std::string(32, '\0');
        }
        // The blending, and the attack points of three directions.
        ship("xml/node/role.data",
             role + bytes(int32_t(1), int32_t(771)) +
                 bytes(int16_t(1), int16_t(2), int16_t(3), int16_t(4), int16_t(5), int16_t(6)));
        ship("xml/node/cut.data", role.substr(0, role.size() / 2));
        ship("xml/node/broken.xml", "<F><s><a Id='0'");
        // The footprint, then two statuses: three frames, and a composite of one frame. Then the offsets of
        // the pictures, the blending, and how the animation pauses and ends.
        ship("xml/node/packed.data",
             bytes(uint8_t(2), uint8_t(0), uint8_t(2), uint8_t(0), int16_t(-1), uint8_t(1), uint8_t(0),
                   int16_t(2)) +
                 bytes(int16_t(0), int16_t(100), int16_t(0), int16_t(0), int16_t(0), int16_t(3), int16_t(0)) +
                 bytes(int16_t(1), int16_t(100), int16_t(0), int16_t(0), int16_t(0), int16_t(1), int16_t(2)) +
                 std::string(4 * (3 + 2), '\0') + bytes(int32_t(1), int32_t(771)) +
                 bytes(int8_t(2), int16_t(1), int16_t(250), int16_t(0), uint8_t(1)));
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
    EXPECT_EQ(node(8, 7)->GetNodeInfo()->level, 4);
    EXPECT_EQ(node(8, 3)->GetNodeInfo()->level, 1);
    EXPECT_EQ(node(3005, 0)->GetNodeId(), 5);
    EXPECT_EQ(node(10030)->GetNodeId(), 10021);
    EXPECT_EQ(node(999)->GetNodeInfo(), nullptr);  // a node that shows nothing
    for (int level : {215, INT32_MAX}) EXPECT_EQ(node(133, level)->GetNodeInfo(), nullptr) << level;
    EXPECT_EQ(node(7), nullptr);
    EXPECT_EQ(node(8)->getScale(), 2);
    EXPECT_EQ(node(8, 4)->getScale(), 1);
    for (int damaged : {12, 13}) {
        SCOPED_TRACE(damaged);
        EXPECT_TRUE(node(damaged)->GetNodeInfo()->statuses.empty());
        node(damaged)->Play(10);
    }
}

TEST_F(Nodes, footprint_timing_and_attack_points_are_read_from_the_description) {
    const NodeInfo* frames = node(5)->GetNodeInfo();
    EXPECT_EQ(frames->base.fullWidth, 4);
    EXPECT_EQ(frames->base.fullHeight, 5);
    EXPECT_EQ(frames->blendSource, 770);
    EXPECT_EQ(frames->status(0)->pattern, "a%d.png.pvr.ccz");

    const NodeInfo* role = node(10021)->GetNodeInfo();
    EXPECT_EQ(role->statuses.size(), 10u);
    EXPECT_EQ(role->shadowSize, 40);
    EXPECT_EQ(role->status(22)->pattern, "animation/soc/22%d.png.pvr.ccz");
    EXPECT_EQ(role->attackPoints.size(), 3u);

    const NodeInfo* packed = node(11)->GetNodeInfo();
    EXPECT_EQ(packed->status(1)->offsets.size(), 2u);  // the picture's position, and its frame's offset
    EXPECT_EQ(packed->holds, (std::vector<int16_t>{1, 250}));
    EXPECT_TRUE(packed->hideAfterPlay);
}

TEST_F(Nodes, a_truncated_description_is_read_completely_or_not_at_all) {
    for (auto [id, file, all] :
         {std::tuple(10021, "xml/node/role.data", 10u), {11, "xml/node/packed.data", 2u}}) {
        std::string bytes = *readFile(file);
        for (size_t length = 0; length < bytes.size(); length += 5) {
            ship(file, bytes.substr(0, length));
            OwnNodes::forget();
            auto shown = node(id);
            size_t statuses = shown->GetNodeInfo()->statuses.size();
            EXPECT_TRUE(statuses == 0 || statuses == all) << file << ' ' << length;
            shown->Play(10);
        }
    }
}

TEST_F(Nodes, the_shown_frame_depends_on_time_and_battle_speed) {
    auto shown = node(5);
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

TEST_F(Nodes, a_description_may_hold_frames_and_run_back_and_forth) {
    NodeStatus status;
    status.id = 0;
    status.frameCount = 5;
    status.delay = 0.1f;
    NodeInfo info;
    info.statuses[0] = status;
    info.turnHold = 1;
    info.holds = {2, 200};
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

TEST_F(Nodes, roles_walk_and_report_their_arrival_once) {
    auto role = node(10021);
    role->SetMoveEndEvent(bind(&arrived, &Listener::hear));
    role->Play(20);
    EXPECT_FLOAT_EQ(role->MoveTo(1, 100, 0), 2);
    EXPECT_EQ(role->MoveTo(1, 100, 0), 0);  // it is walking there already
    EXPECT_TRUE(role->IsMoving());
    EXPECT_FLOAT_EQ(role->GetMoveState()->velocityX, 50);
    role->MoveEndCallback();
    EXPECT_FALSE(role->IsMoving());
    EXPECT_EQ(arrivals, 1);

    role->Play(13);  // this status has no speed, so that the node arrives at once
    EXPECT_EQ(role->MoveTo(1, 30, 0), 0);
    EXPECT_EQ(role->getPositionX(), 30);
    EXPECT_EQ(arrivals, 2);

    int x = 0, y = 0;
    role->facing = 6;
    EXPECT_TRUE(role->GetAttackPoint(x, y));
    EXPECT_EQ(x, 5);
    role->facing = 2;
    role->GetAttackPoint(x, y);
    EXPECT_EQ(x, -5);
    role->facing = 7;
    role->Play(99);  // an unknown status: the node stands, in its direction
    EXPECT_EQ(role->GetStatus(), 11);
}

TEST_F(Nodes, a_composite_reports_its_end_after_all_its_animations) {
    auto mix = node(6);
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
    auto shown = node(8);
    shown->SetData(&first);
    EXPECT_EQ(first.GetNode(), shown.get());
    shown->SetData(&second);
    EXPECT_EQ(first.GetNode(), nullptr);
    shown = nullptr;
    emptyPool();
    EXPECT_EQ(second.GetNode(), nullptr);
    shown = node(8);
    {
        Corpse third;
        shown->SetData(&third);
    }
    EXPECT_EQ(shown->GetData(), nullptr);
}

TEST_F(Nodes, tips_keep_their_size) {
    auto shown = node(8);
    Node* tip = Node::create();
    shown->AddTip(tip);
    EXPECT_EQ(tip->getScale(), 0.5f);
    Ptr<Node> hold(tip);
    shown->RemoveTip(tip);
    EXPECT_EQ(tip->getScale(), 1);
    EXPECT_EQ(tip->getParent(), nullptr);
}

// --- Effect scripts

// The script has three settings: 0 moves a node by 10 within a second, 1 sets its position, and 2 fades it
// after half a second. Two steps are ignored: the last one of setting 1 has an unknown kind, and the first
// one of setting 2 repeats something that takes no time. `k` is a `Kind` of EffectSteps.cpp, which also lists
// the parameters.
struct Effects : DataTest {
    Effects() {
        ship("xml/effect/EffectList.xml", "<E NodeScaleBase='1'><e Id='1' fn='one.xml'/></E>");
        ship("xml/effect/one.xml",
             "<E><c><s Id='0'><Textures/><effects><e t='0' k='1' d='1' x='10' y='0' m='1'/></effects></s>"
             "<s Id='1'><Textures/><effects><e t='0' k='3' x='7' y='8'/><e t='0' k='99' z='1'/></effects></s>"
             "<s Id='2'><Textures/><effects><e t='0' k='13' a='0' b='0' c='0' d='0' e='1'/><e t='0.5' k='15' "
             "d='1' a='100' "
             "b='200' p='0' n='1'/></effects></s></c></E>");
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

TEST_F(Effects, a_script_moves_exactly_and_reports_once) {
    player->Play(target, 1, 0, bind(&listener, &Listener::hear));
    std::vector<float> way;
    for (int i = 0; i < 5; ++i) {
        float before = target->getPositionX();
        hostFrame(0.3f);
        way.push_back(std::round((target->getPositionX() - before) * 1000) / 1000);
    }
    EXPECT_EQ(way, (std::vector<float>{3, 3, 3, 1, 0}));
    EXPECT_EQ(listener.ends, 1);
}

TEST_F(Effects, an_effect_waits_while_its_node_is_away) {
    player->Play(target, 1, 0, bind(&listener, &Listener::hear), true);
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

    player->Play(target, 1, 0);
    target->remove();
    target = nullptr;
    hostFrame(0.1f);  // nothing is left to move
}

TEST_F(Effects, steps_can_start_later_and_broken_ones_are_ignored) {
    player->Play(target, 1, 1, bind(&listener, &Listener::hear));
    EXPECT_EQ(target->getPosition(), (Point{7, 8}));
    EXPECT_FALSE(player->IsPlaying(target));
    EXPECT_EQ(listener.ends, 0);

    player->Play(target, 1, 2);
    hostFrame(1.f);  // half a second after the start of the fade: its peak
    EXPECT_EQ(target->getOpacity(), 200);
    hostFrame(0.5f);
    EXPECT_EQ(target->getOpacity(), 100);

    const EP_SettingsList* others = player->GetSettingsList(1, 2);
    EXPECT_EQ(player->GetSettingsList(1, 9), nullptr);
    EXPECT_EQ(player->GetSettingsList(1, 2), others);  // the script isn't read again, as effects may use it
}

TEST(EffectTool, curves_begin_and_end_where_they_should) {
    for (int curve = 0; curve < 12; ++curve) {
        EXPECT_EQ(EffectTool::Elastic(curve, 2, 2.1f), 1) << curve;
        EXPECT_NEAR(EffectTool::Elastic(curve, 2, 0), 0, 1e-5) << curve;
    }
    EXPECT_NEAR(EffectTool::Elastic(4, 1, 0.5f), 0.765625f, 1e-5);
    EXPECT_EQ(EffectTool::Elastic(12, 1, 0.5f), 1);
}

}  // namespace
