// Display nodes that follow a list of steps or a script, and those that show packed effects.
#include "tests/Logic/NodeKinds.h"

using namespace engine;

namespace {

struct EffectNodes : NodeKinds {
    // Returns the description of a status, with its steps.
    static std::string status(int id, const std::string& steps = "") {
        return formatText("<e Id='%d' FileName='p.png'>%s</e>", id, steps);
    }
    // Returns the description of a step: its number in `StepKind` (EffectNodeSteps.cpp), and its parameters
    // in their order.
    static std::string step(int kind, const std::string& parameters) {
        return formatText("<a t='%d' %s/>", kind, parameters);
    }
};

TEST_F(EffectNodes, an_effect_ends_with_its_longest_step) {
    enum { Moves = 57, FadesOut = 64 };
    describe(1, NodeType::Effect, status(0, step(FadesOut, "time='1'") + step(Moves, "time='2' x='10'")));
    auto effect = add(1);
    const Sprite* sprite = effect->GetTextureBase();
    effect->Play(0);
    pass(1.9f);
    EXPECT_EQ(ends(), 0);
    EXPECT_EQ(sprite->getOpacity(), 0);
    pass(0.3f);
    EXPECT_EQ(ends(), 1);
    EXPECT_FLOAT_EQ(sprite->getPositionX(), 10);
}

TEST_F(EffectNodes, an_effect_is_hidden_while_it_waits) {
    enum { Waits = 60, FadesOnce = 100 };
    describe(1, NodeType::Effect,
             status(0, step(Waits, "time='0.5'") + step(FadesOnce, "time='1' low='0' high='255'")));
    auto effect = add(1);
    const Sprite* sprite = effect->GetTextureBase();
    effect->Play(0);
    EXPECT_FALSE(sprite->isVisible());
    pass(0.4f);
    EXPECT_FALSE(sprite->isVisible());
    pass(0.7f);
    EXPECT_TRUE(sprite->isVisible());
    EXPECT_NEAR(sprite->getOpacity(), 128, 30);
    pass(0.9f);
    EXPECT_EQ(ends(), 1);
    EXPECT_EQ(sprite->getOpacity(), 0);
}

TEST_F(EffectNodes, each_play_of_an_effect_starts_with_the_original_size) {
    constexpr int hasScale = 101;
    enum { Doubled, AsItIs };
    describe(1, NodeType::Effect, status(Doubled, step(hasScale, "x='2' y='2'")) + status(AsItIs));
    auto effect = add(1);
    for (int played : {Doubled, Doubled, AsItIs}) {
        effect->Play(played);
        EXPECT_EQ(effect->getScale(), played == Doubled ? 2 : 1);
    }
}

TEST_F(EffectNodes, an_effect_with_several_statuses_shows_the_one_for_its_direction) {
    describe(1, NodeType::Effect, status(Facing::Down) + status(Facing::DownLeft));
    auto effect = add(1);
    effect->facing = Facing::Right;  // this effect has no status for the sides
    effect->MoveTo(1, 9, 9);
    EXPECT_EQ(effect->GetStatus(), -1);
    effect->facing = Facing::DownRight;  // the status for the left, mirrored
    effect->MoveTo(1, 9, 9);
    EXPECT_EQ(effect->GetStatus(), Facing::DownLeft);
    EXPECT_EQ(effect->GetTextureBase()->getScaleX(), -1);
}

TEST_F(EffectNodes, scripts_move_nodes_and_pause_while_these_are_not_shown) {
    enum { MovesByTen, DoesNothing, Unknown = 9 };
    ship("xml/effect/105.xml",
         "<E><c><s Id='0'><Textures/><effects><e t='0' k='1' d='1' x='10' y='0' m='1'/></effects></s>"
         "<s Id='1'><Textures/><effects/></s></c></E>");
    // Effect 2105 isn't in the list of effects, so that its script is 105.xml.
    constexpr int moved = 2, scripted = 2105;
    describe(moved, NodeType::Frames, OnePicture);
    describe(scripted, NodeType::Effect4, "<e Id='0' EffectId='2'/><e Id='1' EffectId='2'/>");
    auto node = add(scripted);
    node->Play(DoesNothing);
    node->Play(MovesByTen);
    ASSERT_EQ(node->children().size(), 1u);
    const Ptr<Node> holder = node->children()[0];
    pass(0.5f);
    const float before = holder->getPositionX();
    node->remove(false);
    pass(0.5f);
    EXPECT_EQ(holder->getPositionX(), before);
    scene->addChild(node);
    pass(0.7f);
    EXPECT_FLOAT_EQ(holder->getPositionX(), 10);
    EXPECT_EQ(ends(), 1);
    EXPECT_EQ(arrivals(), 1);
    node->Play(Unknown);
    EXPECT_EQ(node->GetStatus(), -1);
    EXPECT_TRUE(node->children().empty());
}

// --- Packed effects

// Returns the file of an effect that points to the right. Its three pieces appear at once, after half a
// second, and after a second.
std::string packedEffect() {
    const std::string name = "p.png.pvr.ccz";
    constexpr uint8_t cutOut = 1, statuses = 1, shown = 3;  // numbers of pieces and statuses
    const Point16 corner{0, 0}, size{4, 4};
    std::string file = bytes(uint8_t(name.size())) + name + bytes(cutOut, corner, size) +
                       bytes(statuses, int8_t(Facing::Right), shown);
    for (float time : {0.f, 0.5f, 1.f})
        file += bytes(PreformEntry::Piece{.time = time,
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
    return file;
}

TEST_F(EffectNodes, the_pieces_of_a_packed_effect_appear_at_their_times) {
    describe(1, NodeType::Preform, "");
    ship("xml/node/1.xml.data", packedEffect());
    auto node = add(1);
    node->MoveTo(1, 100, 0);
    EXPECT_EQ(node->GetStatus(), Facing::Right);
    const auto pieces = [&] {
        return node->children().empty() ? 0 : int(node->children()[0]->children().size());
    };
    EXPECT_EQ(pieces(), 1);
    pass(0.4f);
    EXPECT_EQ(pieces(), 1);
    pass(0.2f);
    EXPECT_EQ(pieces(), 2);
    pass(0.6f);
    EXPECT_EQ(pieces(), 0);
    EXPECT_EQ(ends(), 1);
    EXPECT_EQ(arrivals(), 1);
}

TEST_F(EffectNodes, a_packed_effect_that_ends_too_early_is_not_read) {
    describe(1, NodeType::Preform, "");
    const std::string file = packedEffect();
    ship("xml/node/1.xml.data", file.substr(0, file.size() - 9));
    EXPECT_TRUE(add(1)->GetNodeInfo()->entries.empty());
}

}  // namespace
