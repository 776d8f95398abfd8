// Action lists: the animations between an attack and the moment when its damage is shown.
#include "Classes/Data/DataFile.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Platform/base/Globals.h"
#include "tests/Logic/HillTest.h"
#include "tests/Logic/OwnNodes.h"

namespace {

// The ids of lists. Each `t` is a track. Its values are nodes to show, pauses in milliseconds if they are
// below 0, and 0 for the moment when the attack hits. Node 20141 is a puff of six pictures, 70 ms each,
// 5001 a soldier, 2610 a beam, and 2630 a pepper that a script moves for three seconds.
enum List {
    Pauses = 1,
    PuffPausePuff = 2,
    TwoPuffs = 3,
    TwoTracks = 4,
    UnknownNode = 5,
    SendsSoldier = 6,
    PuffOnly = 7,
    TwoBeams = 8,
    ThreePeppers = 9,
    Missing = 99999
};
const char* lists = R"(<L>
    <l Id='1'><t a='-500' b='-300' c='0'/></l>
    <l Id='2'><t a='20141' b='-500' c='20141' d='0'/></l>
    <l Id='3'><t a='20141' b='20141' c='0'/></l>
    <l Id='4'><t a='0'/><t a='-100' b='0'/></l>
    <l Id='5'><t/><t a='99999' b='0'/></l>
    <l Id='6'><t a='5001' b='0'/></l>
    <l Id='7'><t a='20141'/></l>
    <l Id='8'><t a='2610' b='2610' c='0'/></l>
    <l Id='9'><t a='2630' b='2630' c='2630' d='0'/></l>
</L>)";
// The soldier plays `Pauses` when he attacks, and `PuffOnly` when he is hurt.
const char* nodes = R"(<N><n Id='5001' act='1' hurt='7'/></N>)";
constexpr int Skill = 31;  // plays `TwoTracks`
const char* skills = R"(<S><s Id='31' act='4'/></S>)";

struct ActionListTest : HillTest {
    ActionListTest() {
        const DataFile listFile(lists), nodeFile(nodes), skillFile(skills);
        controller = engine::Ptr<ActionListController>::adopt(
            new ActionListController(&listFile, &nodeFile, &skillFile));
        controller->SetPlayEndEvent(engine::bind(
            controller.get(), [this](const ActionDataPtr& record) { results.push_back(record->damage); }));
        source = stand({4500, 2500});
        target = stand({4700, 2500});
    }
    ~ActionListTest() override { g_bLowConfig = false; }

    ActionDataPtr blow(int damage) {
        auto record = std::make_shared<ActionData>();
        record->source = source;
        record->target = target;
        record->at = target->getPosition();
        record->damage = damage;
        return record;
    }
    void pass(float seconds) {
        constexpr int framesASecond = 30;
        for (int i = 0; i < int(seconds * framesASecond + 0.5f); ++i) {
            controller->OnFrame(1.f / framesASecond);
            frames();
        }
    }
    size_t shown() const { return map->nodes().size() - 2; }  // without `source` and `target`

    static constexpr int DrawOrder = 7;  // draw order of actions without a unit; any number would do
    engine::Ptr<ActionListController> controller;
    INode *source, *target;
    std::vector<int> results;  // the damage of each attack that has hit
};

TEST_F(ActionListTest, damage_is_reported_after_all_pauses_of_a_track) {
    controller->PlayNodeAction(source, blow(20));
    pass(0.7f);
    EXPECT_TRUE(results.empty());
    pass(0.2f);
    EXPECT_EQ(results, std::vector{20});
    EXPECT_EQ(controller->running(), 0);
}

TEST_F(ActionListTest, a_node_plays_to_its_end_and_is_reused_if_the_next_one_is_equal) {
    controller->PlayNodeAction(source, blow(20), PuffPausePuff);
    EXPECT_EQ(shown(), 1u);
    pass(0.5f);  // 0.42 s of the puff
    EXPECT_EQ(shown(), 0u);
    pass(0.5f);
    EXPECT_EQ(shown(), 1u);
    pass(0.5f);
    EXPECT_EQ(results, std::vector{20});

    controller->PlayNodeAction(source, blow(30), TwoPuffs);
    const auto puff = map->nodes().back();
    pass(0.5f);
    ASSERT_EQ(shown(), 1u);
    EXPECT_EQ(map->nodes().back(), puff);
    EXPECT_EQ(results.size(), 1u);
    pass(0.5f);
    EXPECT_EQ(results.size(), 2u);
    EXPECT_EQ(shown(), 0u);
}

TEST_F(ActionListTest, a_node_that_cannot_be_played_again_does_not_hold_up_the_hit) {
    controller->PlayNodeAction(source, blow(20), TwoBeams);
    pass(2);
    EXPECT_EQ(results, std::vector{20});
    EXPECT_EQ(shown(), 0u);
}

TEST_F(ActionListTest, a_node_that_is_sent_by_its_script_is_played_again) {
    const OwnNodes changed;
    int level = 0;
    const NodeInfo* pepper = NodeManager::GetInstance()->GetNodeInfo(2630, level);
    const_cast<NodeInfo*>(pepper)->moveType = FlightToTarget;
    controller->PlayNodeAction(source, blow(20), ThreePeppers);
    pass(8);
    EXPECT_TRUE(results.empty());
    pass(2);
    EXPECT_EQ(results, std::vector{20});
    EXPECT_EQ(shown(), 0u);
}

TEST_F(ActionListTest, parallel_tracks_report_the_damage_only_once) {
    controller->PlayNodeAction(source, blow(20), TwoTracks);
    pass(0.2f);
    EXPECT_EQ(results, (std::vector{20, 0}));  // the second track hits without damage
    results.clear();
    controller->PlaySkillAction(source, Skill, blow(50));
    pass(0.2f);
    EXPECT_EQ(results, std::vector{50});
}

TEST_F(ActionListTest, an_attack_without_an_animation_takes_effect_at_once) {
    controller->PlayNodeAction(source, blow(1), Missing);
    controller->PlaySkillAction(source, Missing, blow(2));
    controller->PlayNodeAction(source, blow(3), UnknownNode);  // this list also has a track without steps
    g_bLowConfig = true;                                       // a weak device shows no animations
    controller->PlayNodeAction(source, blow(4));
    constexpr int percent = 10;  // percent of the unit's health
    controller->PlayHurtAction(source, percent);
    EXPECT_EQ(results, (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(shown(), 0u);
}

TEST_F(ActionListTest, a_figure_without_a_list_uses_that_of_its_family) {
    INode* other = stand({4600, 2400});
    NodeInfo description = *other->GetNodeInfo();
    other->SetNode(&description);
    constexpr int inFamily = PanheadFigure + 3, outside = PanheadFigure + 11;
    description.id = inFamily;
    controller->PlayNodeAction(other, blow(9));
    EXPECT_EQ(controller->running(), 1);
    description.id = outside;
    controller->PlayNodeAction(other, blow(8));  // hits at once, since there is no list
    EXPECT_EQ(results, std::vector{8});
    map->RemoveNode(other);
}

TEST_F(ActionListTest, nodes_that_can_walk_are_sent_to_the_target) {
    controller->PlayNodeAction(source, blow(20), SendsSoldier);
    const auto walker = map->nodes().back();
    EXPECT_TRUE(walker->IsMoving());
    EXPECT_EQ(walker->facing, Facing::Right);
    for (int i = 0; i < 20 && results.empty(); ++i) pass(1);
    EXPECT_EQ(results, std::vector{20});
    EXPECT_EQ(shown(), 0u);

    auto self = blow(5);  // a node that is already at its target
    self->target = source;
    controller->PlayNodeAction(source, self, SendsSoldier);
    EXPECT_EQ(results.size(), 2u);
}

TEST_F(ActionListTest, tracks_stop_when_the_map_is_cleared_but_not_when_units_are_removed) {
    controller->PlayNodeAction(source, blow(20), PuffPausePuff);
    map->RemoveNode(source);
    map->RemoveNode(target);
    pass(2);
    EXPECT_EQ(results.size(), 1u);

    controller->PlayFreeAction(PuffPausePuff, {4600, 2500}, DrawOrder);
    EXPECT_EQ(map->nodes().size(), 1u);
    map->ClearNode();
    pass(0.1f);
    EXPECT_EQ(controller->running(), 0);
}

TEST_F(ActionListTest, lists_that_are_cleared_report_no_result) {
    int calls = 0;
    const auto call = engine::bind(controller.get(), [&] { ++calls; });
    controller->PlayFreeAction(Pauses, {4600, 2500}, DrawOrder, call);
    controller->Clear();
    pass(1);
    EXPECT_EQ(calls, 0);
    controller->PlayFreeAction(Pauses, {4600, 2500}, DrawOrder, call);
    pass(1);
    EXPECT_EQ(calls, 1);
}

}  // namespace
