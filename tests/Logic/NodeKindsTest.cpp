// The display nodes that do more than show their frames: missiles, beams, particles, scripts, turrets.
#include <filesystem>

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/EllipseMoveNode.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/ParticleTool.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/scene/Host.h"
#include "tests/Logic/OwnNodes.h"
#include "tests/support/DataTest.h"
#include "tests/support/OwnScene.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

struct NodeKinds : DataTest {
    NodeKinds() {
        auto file = std::filesystem::temp_directory_path() / "node-kinds.png";
        Image::create(10, 20, 4)->savePng(file.string());
        picture = *readFile(file.string());
        std::filesystem::remove(file);
        ship("p.png.pvr.ccz", picture);
        ship("f0.png.pvr.ccz", picture);
        hostFrame(0.f);
    }
    ~NodeKinds() override {
        scene->removeChildren();
        emptyPool();
        Animator::GetInstance()->ReloadConfig();
    }

    // Writes a node's description. `type` is a `NodeType`, `entries` the content of its list.
    void describe(int id, int type, const std::string& entries, const std::string& more = "") {
        list += formatText("<n Id='%d'><l Id='1' Type='%d' FileName='%d.xml'/></n>", id, type, id);
        ship(formatText("xml/node/%d.xml", id), "<N><s>" + entries + "</s>" + more + "</N>");
        ship("xml/node/NodeList.xml", "<N NodeScaleBase='1'>" + list + "</N>");
        scene->removeChildren();
        emptyPool();
        OwnNodes::forget();
    }
    // Adds a node to the scene, and counts how often it arrives and how often its animation ends.
    template <class T = INode>
    Ptr<T> add(int id) {
        auto* node = dynamic_cast<T*>(NodeManager::GetInstance()->GetNode(id));
        if (!node) return nullptr;
        scene->addChild(node);
        node->SetMoveEndEvent(bind(&listener, &Listener::arrived));
        node->SetPlayStopEvent(bind(&listener, &Listener::ended));
        return node;
    }
    static void frames(int count, float dt) {
        while (count--) hostFrame(dt);
    }
    int arrivals() const { return listener.arrivals; }
    int ends() const { return listener.ends; }

    struct Listener : Ref {
        int arrivals = 0, ends = 0;
        bool arrived(INode*) { return ++arrivals, true; }
        bool ended(INode*) { return ++ends, true; }
    } listener;
    OwnNodes nodes;
    std::string list, picture;
    OwnScene scene;
};

constexpr const char* frame = "<f Id='0' FrameCount='1' Delay='100' FileName='f%d.png' Speed='100'/>";
// Particles that are visible for a second. A new one appears every 0.1 s.
constexpr const char* spark =
    "<p Life='1' IntervalTime='0.1' OneTimeNodeNum='1' Scale='1' StartAlpha='255' EndAlpha='0' "
    "FrameInterval='-1' FileName='p.png'/>";

TEST_F(NodeKinds, no_kind_of_node_fails_with_an_empty_description) {
    constexpr int types = NodeType::Count + 2, firstId = 100;
    for (int type = 0; type < types; ++type) describe(firstId + type, type, "");
    for (int type = 0; type < types; ++type) {
        SCOPED_TRACE(type);
        auto node = add(firstId + type);
        EXPECT_EQ(node == nullptr, type == NodeType::Unknown || type >= NodeType::Count);
        if (!node) continue;
        node->Play(0);
        node->playOnce(3);
        node->MoveTo(1, 50, 50);
        frames(2, 0.1f);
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
    list = formatText(
        "<n Id='9'><l Id='1' Type='%d' FileName='8.xml'/><l Id='2' Type='%d' FileName='8.xml'/></n>",
        int(NodeType::Picture), int(NodeType::Picture));
    describe(8, NodeType::Picture, "<f Id='0' FileName='p.png'/>");
    const Ptr<INode> node = add(9);
    EXPECT_TRUE(NodeManager::GetInstance()->UpdateNodeLevel(node, 9, 2));
    EXPECT_EQ(node->GetNodeInfo()->level, 2);
    // Level 3 has the same look as level 2.
    EXPECT_FALSE(NodeManager::GetInstance()->UpdateNodeLevel(node, 9, 3));
}

TEST_F(NodeKinds, a_composite_is_touched_within_the_rectangle_around_its_parts) {
    describe(2, NodeType::Picture, "<f Id='0' FileName='p.png'/>");
    describe(1, NodeType::Composite, "<p Id='2' x='-20'/><p Id='2' x='20'/>");
    auto mix = add(1);
    mix->Play(0);
    mix->setPosition(100, 100);
    mix->setScale(2);
    struct {
        float x, y;
        bool hit;
    } const cases[] = {
        {100, 100, true}, {149, 119, true}, {150, 100, false}, {100, 121, false}, {51, 81, true}};
    for (auto [x, y, hit] : cases) EXPECT_EQ(mix->NodeTouched({x, y}), hit) << x << ' ' << y;
}

TEST_F(NodeKinds, an_animation_without_a_map_continues_when_its_node_is_added_again) {
    describe(1, NodeType::Frames,
             "<f Id='0' FrameCount='200' Delay='10' FileName='f%d.png'/><f Id='1' FrameCount='5' "
             "FileName='f%d.png'/>");
    auto node = add(1);
    node->PlayWithoutMap();
    node->playOnce(0);
    frames(5, 0.1f);
    EXPECT_EQ(node->GetPlayState()->frame, 50);
    node->remove();
    scene->addChild(node);
    frames(14, 0.1f);
    EXPECT_EQ(ends(), 0);
    frames(2, 0.1f);
    EXPECT_EQ(ends(), 1);  // animations of more than 127 frames end, too

    node->Play(1);  // without a delay it stays on its first frame
    frames(5, 1);
    EXPECT_EQ(node->GetPlayState()->frame, 0);
}

TEST_F(NodeKinds, one_stop_ends_flashing_that_was_started_twice) {
    describe(1, NodeType::Picture, "<f Id='0' FileName='p.png'/>");
    auto node = add(1);
    node->Play(0);
    const Color3 moonlight{138, 156, 236};
    Sprite* picture = node->GetTextureBase();
    picture->setColor(moonlight);
    node->RunFlashing();
    frames(4, 0.1f);
    node->RunFlashing();
    frames(4, 0.1f);
    EXPECT_EQ(picture->getColor(), Color3());  // a darkened building has its normal colour while it is chosen
    EXPECT_EQ(picture->children().size(), 1u);
    node->StopFlashing();
    frames(4, 0.1f);
    EXPECT_EQ(picture->getColor(), moonlight);
    EXPECT_TRUE(picture->children().empty());
}

// --- Missiles and beams

TEST_F(NodeKinds, missiles_arrive_once_and_in_time) {
    describe(1, NodeType::Flyer, frame);
    auto missile = add(1);
    missile->Play(0);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 50, 0), 0.5f);
    EXPECT_FLOAT_EQ(missile->getRotation(), 90);
    frames(2, 0.2f);
    EXPECT_EQ(arrivals(), 0);
    frames(2, 0.2f);
    EXPECT_EQ(arrivals(), 1);
    EXPECT_EQ(missile->getPosition(), (Point{50, 0}));

    Animator::GetInstance()->SetSpeedUp(2);
    missile->Play(0);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 100, 0), 0.25f);
    frames(1, 0.1f);
    missile->remove();  // a missile that is removed counts as arrived
    scene->addChild(missile);
    EXPECT_EQ(arrivals(), 2);
    frames(5, 0.2f);
    EXPECT_EQ(arrivals(), 2);

    EXPECT_EQ(missile->MoveTo(1, 500, 0), 0);  // without an animation it arrives at once
    frames(2, 0.01f);
    EXPECT_EQ(arrivals(), 3);
}

TEST_F(NodeKinds, a_missile_can_look_like_another_node) {
    describe(2, NodeType::Frames, frame);
    describe(1, NodeType::Flyer, "<f Id='0' FrameCount='-2' Speed='100'/>");
    auto missile = add(1);
    missile->Play(0);
    ASSERT_EQ(missile->children().size(), 2u);
    EXPECT_EQ(static_cast<INode*>(missile->children()[1])->GetNodeId(), 2);
    EXPECT_FLOAT_EQ(missile->MoveTo(1, 0, 100), 1);
}

TEST_F(NodeKinds, a_new_target_restarts_the_delay_of_a_missile) {
    describe(1, NodeType::DelayFlyer,
             "<f Id='0' FrameCount='1' FileName='f%d.png' Speed='100' EffectId='1' Delay2='0.5'/>");
    auto missile = add(1);
    missile->Play(0);
    missile->MoveTo(1, 100, 0);
    frames(4, 0.1f);
    missile->Play(0);
    missile->MoveTo(1, 0, 100);
    frames(4, 0.1f);
    EXPECT_EQ(missile->getPosition(), Point());
    frames(3, 0.1f);
    EXPECT_GT(missile->getPositionY(), 5);
    EXPECT_EQ(missile->getPositionX(), 0);
}

TEST_F(NodeKinds, beams_reach_their_target) {
    describe(2, NodeType::Frames, frame);
    describe(1, NodeType::Line, "<b Id='0' ActionId='2' Interval='40' Duration='1'/>");
    auto line = add(1);
    line->Play(0);
    line->MoveTo(2, 0, 100);
    const auto& pieces = *line->GetNodeList();
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[2]->getPositionY(), 80);
    EXPECT_FLOAT_EQ(pieces[2]->getScaleY(), 0.5f);
    frames(4, 0.1f);
    EXPECT_EQ(arrivals(), 0);
    frames(2, 0.1f);
    EXPECT_EQ(arrivals(), 1);

    describe(4, NodeType::Stretching2,
             "<b Id='0' EffectId='2' DefaultLen='20' Speed='-0.5'/><b Id='1' EffectId='2' DefaultLen='20' "
             "Speed='50'/>");
    auto beam = add(4);
    beam->Play(0);
    EXPECT_FLOAT_EQ(beam->MoveTo(2, 0, 100), 0.25f);
    EXPECT_FLOAT_EQ(beam->getScaleY(), 5);  // the beam has its length at once
    frames(4, 0.1f);
    EXPECT_EQ(arrivals(), 2);
    EXPECT_TRUE(beam->children().empty());
    beam->Play(1);
    EXPECT_FLOAT_EQ(beam->MoveTo(1, 0, 100), 2);
    frames(11, 0.1f);
    EXPECT_NEAR(beam->getScaleY(), 2.5f, 0.3f);
}

// --- Effects

// A step of an effect: its number in `StepKind` (EffectNodeSteps.cpp), and its parameters in their order.
std::string step(int kind, const std::string& parameters) {
    return formatText("<a t='%d' %s/>", kind, parameters);
}

TEST_F(NodeKinds, an_effect_ends_with_its_longest_step) {
    enum { Moves = 57, Waits = 60, FadesOut = 64, FadesOnce = 100 };
    const auto showing = [](int status, const std::string& steps) {
        return formatText("<e Id='%d' FileName='p.png'>%s</e>", status, steps);
    };
    describe(1, NodeType::Effect,
             showing(0, step(FadesOut, "time='1'") + step(Moves, "time='2' x='10'")) +
                 showing(1, step(Waits, "time='0.5'") + step(FadesOnce, "time='1' low='0' high='255'")));
    auto effect = add(1);
    Sprite* sprite = effect->GetTextureBase();
    effect->Play(0);
    frames(19, 0.1f);
    EXPECT_EQ(ends(), 0);
    EXPECT_EQ(sprite->getOpacity(), 0);
    frames(3, 0.1f);
    EXPECT_EQ(ends(), 1);
    EXPECT_FLOAT_EQ(sprite->getPositionX(), 10);

    effect->Play(1);
    EXPECT_FALSE(sprite->isVisible());
    frames(4, 0.1f);
    EXPECT_FALSE(sprite->isVisible());
    frames(7, 0.1f);
    EXPECT_TRUE(sprite->isVisible());
    EXPECT_NEAR(sprite->getOpacity(), 128, 30);
    frames(9, 0.1f);
    EXPECT_EQ(ends(), 2);
    EXPECT_EQ(sprite->getOpacity(), 0);
}

TEST_F(NodeKinds, each_play_of_an_effect_starts_with_the_original_size) {
    constexpr int hasScale = 101;
    describe(
        1, NodeType::Effect,
        "<e Id='0' FileName='p.png'>" + step(hasScale, "x='2' y='2'") + "</e><e Id='1' FileName='p.png'/>");
    auto effect = add(1);
    for (int status : {0, 0, 1}) {
        effect->Play(status);
        EXPECT_EQ(effect->getScale(), status ? 1 : 2);
    }
    // An effect with several statuses shows the one for its direction. This effect has none for the sides.
    effect->facing = Facing::Right;
    effect->MoveTo(1, 9, 9);
    EXPECT_EQ(effect->GetStatus(), -1);
    effect->facing = Facing::DownRight;  // the status for the left, mirrored
    effect->MoveTo(1, 9, 9);
    EXPECT_EQ(effect->GetStatus(), Facing::DownLeft);
    EXPECT_EQ(effect->GetTextureBase()->getScaleX(), -1);
}

TEST_F(NodeKinds, scripts_move_nodes_and_pause_while_these_are_not_shown) {
    ship("xml/effect/105.xml",
         "<E><c><s Id='0'><Textures/><effects><e t='0' k='1' d='1' x='10' y='0' m='1'/></effects></s>"
         "<s Id='1'><Textures/><effects/></s></c></E>");
    describe(2, NodeType::Frames, frame);
    describe(2105, NodeType::Effect4,
             "<e Id='0' EffectId='2'/><e Id='1' EffectId='2'/>");  // 2105 isn't listed: its script is 105.xml
    auto node = add(2105);
    node->Play(1);
    node->Play(0);
    ASSERT_EQ(node->children().size(), 1u);
    Ptr<Node> holder = node->children()[0];
    frames(5, 0.1f);
    float before = holder->getPositionX();
    node->remove(false);
    frames(5, 0.1f);
    EXPECT_EQ(holder->getPositionX(), before);
    scene->addChild(node);
    frames(7, 0.1f);
    EXPECT_FLOAT_EQ(holder->getPositionX(), 10);
    EXPECT_EQ(ends(), 1);
    EXPECT_EQ(arrivals(), 1);
    node->Play(9);
    EXPECT_EQ(node->GetStatus(), -1);
    EXPECT_TRUE(node->children().empty());
}

TEST_F(NodeKinds, the_pieces_of_a_packed_effect_appear_at_their_times) {
    auto bytes = [](auto... values) {
        std::string all;
        (all.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
        return all;
    };
    auto piece = [&](float time) {
        return bytes(PreformEntry::Piece{.time = time,
                                         .kind = PreformEntry::Piece::New,
                                         .piece = 0,
                                         .effect = 0,
                                         .x = 5,
                                         .y = 6,
                                         .scaleX = 1,
                                         .scaleY = 1,
                                         .rotationX = 0,
                                         .rotationY = 0,
                                         .order = 0});
    };
    std::string name = "p.png.pvr.ccz";
    const Point16 corner{0, 0}, size{4, 4};
    const std::string atlas = bytes(uint8_t(name.size())) + name + bytes(uint8_t(1), corner, size);
    const std::string head =
        bytes(uint8_t(1), int8_t(Facing::Right), uint8_t(3));  // one status, three pieces
    const std::string file = atlas + head + piece(0) + piece(0.5f) + piece(1);
    describe(1, NodeType::Preform, "");
    ship("xml/node/1.xml.data", file);
    auto node = add(1);
    node->MoveTo(1, 100, 0);
    EXPECT_EQ(node->GetStatus(), Facing::Right);
    auto pieces = [&] { return node->children().empty() ? 0 : int(node->children()[0]->children().size()); };
    EXPECT_EQ(pieces(), 1);
    frames(4, 0.1f);
    EXPECT_EQ(pieces(), 1);
    frames(2, 0.1f);
    EXPECT_EQ(pieces(), 2);
    frames(6, 0.1f);
    EXPECT_EQ(pieces(), 0);
    EXPECT_EQ(ends(), 1);
    EXPECT_EQ(arrivals(), 1);

    ship("xml/node/1.xml.data", file.substr(0, file.size() - 9));
    OwnNodes::forget();
    EXPECT_TRUE(NodeManager::GetInstance()->GetNode(1)->GetNodeInfo()->entries.empty());
}

TEST_F(NodeKinds, a_turret_turns_the_shorter_way) {
    describe(1, NodeType::Revolve, "<f Id='0' FrameCount='5' Delay='100' FileName='f%d.png'/>");
    auto turret = add(1);
    auto settle = [&] {
        for (int i = 0; i < 9 && turret->GetPlayState()->status; ++i)
            Animator::GetInstance()->UpdateNodeFrame(turret, 0.1001f);
        return turret->GetPlayState()->frame;
    };
    struct {
        float x, y;
        int frame;
    } const cases[] = {{100, 0, 6}, {0, 100, 4}, {-100, 0, 2}, {0, -100, 0}};  // frame 0 of 8 points down
    for (auto [x, y, frame] : cases) {
        turret->MoveTo(1, x, y);
        EXPECT_EQ(settle(), frame);
    }
    EXPECT_EQ(ends(), 4);
    EXPECT_GT(turret->GetTextureBase()->getScaleY(), 1);  // it is drawn larger for a moment
    turret->MoveTo(1, 100, -100);                         // turns backwards from frame 0 to 7
    EXPECT_EQ(turret->GetPlayState()->increment, -1);
    EXPECT_EQ(turret->GetPlayState()->ticksLeft, 1);
    settle();

    frames(1, 0.2f);
    EXPECT_EQ(turret->GetTextureBase()->getScaleY(), 1);
    frames(48, 0.1f);
    EXPECT_EQ(turret->GetPlayState()->status, nullptr);  // it turns back only after five seconds
    frames(3, 0.1f);
    EXPECT_NE(turret->GetPlayState()->status, nullptr);
}

// --- Particles

TEST_F(NodeKinds, a_burst_ends_with_its_last_particle) {
    ParticleSettings settings;
    settings.Life = 1;
    settings.IntervalTime = 0.5f;
    settings.OneTimeNodeNum = 5;
    settings.StartAlpha = 255;
    settings.FileName = "p.png.pvr.ccz";
    struct Ear : Ref {
        int ends = 0;
        bool hear(ParticleTool*) { return ++ends, true; }
    } ear;
    Ptr<ParticleTool> tool = ParticleTool::create(settings, bind(&ear, &Ear::hear));
    scene->addChild(tool);
    tool->Play(12);
    std::vector<int> counts;
    for (int i = 0; i < 4; ++i) {
        hostFrame(0.5f);
        counts.push_back(tool->particleCount());
    }
    EXPECT_EQ(counts, (std::vector<int>{5, 10, 12, 12}));
    EXPECT_EQ(ear.ends, 0);
    frames(3, 0.5f);
    EXPECT_EQ(ear.ends, 1);

    tool->Play(0);
    frames(2, 0.1f);
    EXPECT_EQ(ear.ends, 2);

    settings.HideTime = 2;            // the particles bounce before they disappear
    constexpr int fallingAtOnce = 4;  // a `Motion` of ParticleTool.cpp
    settings.ParticalType = fallingAtOnce;
    Animator::GetInstance()->SetSpeedUp(2);
    tool->Play(5);
    frames(14, 0.1f);
    EXPECT_EQ(ear.ends, 2);
    frames(4, 0.1f);
    EXPECT_EQ(ear.ends, 3);
}

TEST_F(NodeKinds, fountains_explosions_and_rows_have_the_right_number_of_particles) {
    describe(1, NodeType::Fountain, std::string("<e Id='0' MinValue='5' MaxValue='20'>") + spark + "</e>");
    auto fountain = add(1);
    for (auto [asked, made] : {std::pair(3, 5), {50, 20}, {7, 7}}) {
        fountain->playOnce(asked);  // action lists set the number of particles
        frames(25, 0.11f);
        EXPECT_EQ(static_cast<ParticleTool*>(fountain->children()[0])->particleCount(), made);
    }

    int before = ends();
    describe(2, NodeType::Explosion,
             std::string("<e Id='0' FragCount='2'>") + spark +
                 "<p Life='2' OneTimeNodeNum='9' FileName='p.png'/></e>");
    auto explosion = add(2);
    explosion->Play(0);
    frames(15, 0.1f);
    EXPECT_EQ(ends(), before);
    frames(10, 0.1f);
    EXPECT_EQ(ends(), before + 1);

    describe(3, NodeType::SimpleParticles,
             std::string("<e Id='0' FragNum='1' Interval='0.5' NodeType='1' Dis='20' dx='100' dy='0'>") +
                 "<p Life='9' OneTimeNodeNum='1' FileName='p.png'/></e>");
    auto row = add(3);
    row->Play(0);
    frames(40, 0.1f);
    ASSERT_EQ(row->children().size(), 5u);
    EXPECT_EQ(row->children()[4]->getPosition(), (Point{80, 0}));
}

TEST_F(NodeKinds, chimneys_reuse_their_puffs_of_smoke) {
    describe(1, NodeType::Chimney,
             "<e Id='0' SmokeNum='2' WhiteSmokeDuration='1' BeginAlpha='200' EndAlpha='0' BeginScale='1' "
             "EndScale='2' WhiteSmokeMoveLen='50' PopInterval='0.5' SmokeFileName='p.png'/>");
    auto chimney = add(1);
    chimney->Play(0);
    frames(100, 0.1f);
    EXPECT_LE(chimney->children()[0]->children().size(), 6u);
    chimney->stop();
    EXPECT_TRUE(chimney->children().empty());
}

TEST_F(NodeKinds, comets_leave_a_trail) {
    describe(2, NodeType::Flyer, frame);
    describe(1, NodeType::Comet, std::string("<e Id='0' FlyNodeId='2' FragNum='3'>") + spark + "</e>");
    auto comet = add(1);
    comet->Play(0);
    EXPECT_FLOAT_EQ(comet->MoveTo(1, 100, 0), 1);
    frames(6, 0.11f);
    ASSERT_EQ(comet->children().size(), 7u);  // the head and six bursts
    for (const Node* part : comet->children()) EXPECT_EQ(part->getZ(), 0) << "the trail lies over its head";
    frames(5, 0.11f);
    EXPECT_EQ(arrivals(), 1);

    for (int delay : {0, 500}) {
        int before = ends();
        describe(3, NodeType::Comet3,
                 formatText("<e Id='0' FlyNodeId='2' FragNum='30' DelayRemove='%d'>%s</e>", delay, spark));
        auto slow = add(3);
        slow->Play(0);
        slow->MoveTo(1, 100, 0);
        frames(12, 0.1f);
        EXPECT_EQ(ends() - before, delay == 0);
        frames(5, 0.1f);
        EXPECT_EQ(ends() - before, 1);
    }
}

TEST_F(NodeKinds, trails_run_round_rectangles) {
    describe(2, NodeType::Flyer, frame);
    describe(1, NodeType::Trajectory, std::string("<e Id='0' FlyNodeId='2' FragNum='1'>") + spark + "</e>");
    auto lap = add<TrajectoryNode>(1);
    lap->PlayWidthRect(4, 100, 50, true);
    Node* head = lap->children()[0];
    EXPECT_EQ(head->getPosition(), (Point{-50, -25}));
    frames(20, 0.1f);
    EXPECT_NEAR(head->getPositionX(), 50, 12);
    EXPECT_NEAR(head->getPositionY(), 25, 12);
    lap->remove();  // continues when it is added again
    scene->addChild(lap);
    Point before = head->getPosition();
    frames(5, 0.1f);
    EXPECT_NE(head->getPosition(), before);

    describe(3, NodeType::Trajectory2, std::string("<e Id='0' FlyNodeId='2' FragNum='1'>") + spark + "</e>");
    auto corners = add<TrajectoryNode2>(3);
    corners->PlayWidthRect(0, 100, 50, true, TrajectoryNode2::BottomRight);
    head = corners->children()[0];
    EXPECT_EQ(head->getPosition(), (Point{50, -25}));
    frames(11, 0.1f);  // it moves along the lower side for a second
    EXPECT_NEAR(head->getPositionX(), -50, 1);
    frames(5, 0.1f);
    EXPECT_NEAR(head->getPositionY(), 25, 10);
}

TEST_F(NodeKinds, orbiting_particles_pass_in_front_of_their_target_and_behind_it) {
    ship("animation/7/1.png.pvr.ccz", picture);
    Node* button = Node::create();
    button->setContentSize({200, 80});
    scene->addChild(button, 5);
    EllipseMoveNode::Settings settings;
    settings.node = 7;
    settings.period = {1, 0};
    settings.newInterval = 0.1f;
    settings.trailInterval = 0.1f;
    settings.trailLife = {0.3f, 0};
    settings.height = 10;
    settings.scale = {1, 0};
    Ptr<EllipseMoveNode> orbit = EllipseMoveNode::create(settings);
    orbit->PlayWhitTarget(button, 4, 1, 1);
    frames(10, 0.1f);
    EXPECT_EQ(orbit->orbiterCount(), 4);
    int before = 0, behind = 0;
    for (Node* child : scene->children()) {
        before += child->getZ() == 6;
        behind += child->getZ() == 4;
    }
    EXPECT_EQ(before, 4);
    EXPECT_EQ(behind, 4);
    orbit->Stop();
    EXPECT_EQ(scene->children().size(), 1u);
}

TEST_F(NodeKinds, nodes_can_move_along_ellipses_and_circles) {
    EXPECT_EQ(EllipseMove::at(0.25f, 100, 20).y, 20);  // the highest point of the first half
    EXPECT_EQ(EllipseMove::at(0.75f, 100, 20).y, -20);
    EXPECT_NEAR(EllipseMove::at(0.5f, 100, 20).x, 50, 1e-4);

    Node* node = Node::create();
    node->setPosition(10, 0);
    scene->addChild(node);
    node->run(CircularAction::create(1, 5, 90, true));
    frames(2, 0.25f);
    EXPECT_NEAR(node->getPositionX(), 10 - (node->getPositionY() > 1 ? 0 : 5), 0.1);

    struct Ear : Ref {
        int ends = 0;
        void hear() { ++ends; }
    } ear;
    Ptr<CustomQZSequence> counted = CustomQZSequence::create(Delay::create(1), bind(&ear, &Ear::hear), 10);
    counted->start(node);
    counted->update(0.5f);
    EXPECT_EQ(counted->GetFrameId(), 5);
    counted->update(1);
    counted->update(1);
    EXPECT_EQ(ear.ends, 1);
}

}  // namespace
