// Effects on screens: how they end, and how they move.
#include "Classes/Data/DataFile.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "engine/scene/Director.h"
#include "tests/support/ScreenTest.h"

using engine::Node;
using engine::Point;
using engine::Ptr;

namespace {

// `kind` is a `Type` of UIEffectPlayer.h. The other values have the order that UIEffectPlayer.cpp lists. Node
// 24001 bursts for 0.66 s.
const char* effects = R"(<E>
    <e id='1' kind='9' w='0' h='0' node='24001' x='3' y='4' size='1' z='0' middle='1' until='0'/>
    <e id='2' kind='8' w='0' h='0' node='24001' x='0' y='0' size='1' z='0' middle='0' until='0' seconds='1.5'/>
    <e id='3' kind='8' w='512' h='768' node='24001' x='10' y='0' size='1' z='0' middle='0' until='1'
       seconds='0' fits='2'/>
    <e id='4' kind='6' w='0' h='0' node='24001' x='0' y='0' size='1' z='0' middle='0' until='0'/>
    <e id='5' kind='3' w='0' h='0' node='24001'/>
    <e id='6' kind='8' w='0'/>
    <e id='7' kind='8' w='0' h='0' node='24001' x='0' y='0' size='1' z='0' middle='0' until='1' seconds='0.5'/>
    <e id='8' kind='9' w='0' h='0' node='24003' x='0' y='0' size='1' z='0' middle='1' until='0'/>
    <e id='9' kind='8' w='0' h='0' node='24003' x='0' y='0' size='1' z='0' middle='1' until='0' seconds='2'/>
</E>)";
enum Effect {
    Burst = 1,
    TimedBurst = 2,     // for 1.5 s
    FillsWindow = 3,    // made for a window that is half as wide; stays until it is stopped
    BurstByPlayer = 4,  // its animation is updated by the player of effects
    WrongTrail = 5,     // a trail whose node isn't one
    Incomplete = 6,
    LastingBurst = 7,  // reports its end after 0.5 s, and stays
    Glint = 8,
    TimedGlints = 9,  // a star that shines again and again, for 2 s
    Missing = 99,
};

struct UIEffectTest : ScreenTest {
    UIEffectTest() {
        const DataFile document(effects);
        player = Ptr<UIEffectPlayer>::adopt(new UIEffectPlayer(&document));
        panel->setContentSize({200, 100});
        engine::Director::scene()->addChild(panel);
    }
    ~UIEffectTest() override { panel->remove(); }

    int play(int effect) { return player->PlayEffect(effect, panel, listen); }
    // The node of the last effect; null: none is shown.
    Node* shown() const { return panel->children().empty() ? nullptr : panel->children().back(); }
    // Plays an effect with parts to be moved, at x = 0, 10, 20 …, and returns its handle.
    int ring(int parts) {
        const int handle = player->PlayEffect(FillsWindow, panel);
        for (int i = 0; i < parts; ++i) {
            Node* part = Node::create();
            part->setPosition(10.f * float(i), 0);
            shown()->addChild(part, 0, FirstPart + i);
        }
        return handle;
    }
    float xOf(int part) const { return shown()->findChild(FirstPart + part)->getPositionX(); }

    static constexpr int FirstPart = 100;  // parts with tags from 100 to 199 move together
    Ptr<UIEffectPlayer> player;
    Ptr<Node> panel = Node::create();
    std::vector<int> ended;  // the handles of effects that have reported their end
    const UIEffectPlayer::Ended listen = [this](int handle) { ended.push_back(handle); };
};

TEST_F(UIEffectTest, effects_end_when_they_have_been_played) {
    const int handle = play(Burst);
    EXPECT_EQ(shown()->getPosition(), (Point{103, 54}));
    seconds(0.5f);
    EXPECT_TRUE(ended.empty());
    seconds(0.3f);
    EXPECT_EQ(ended, std::vector{handle});
    EXPECT_FALSE(shown());
    play(BurstByPlayer);
    seconds(0.8f);
    EXPECT_EQ(ended.size(), 2u);
    play(Glint);
    seconds(1.1f);
    EXPECT_EQ(ended.size(), 3u);
    for (int broken : {Missing, WrongTrail, Incomplete}) EXPECT_EQ(play(broken), -1);
}

TEST_F(UIEffectTest, timed_effects_stop_unless_their_caller_waits_for_them) {
    player->PlayEffect(TimedBurst, panel);
    seconds(1.6f);
    EXPECT_FALSE(shown());
    const int handle = play(TimedBurst);
    seconds(1.6f);
    EXPECT_EQ(ended.size(), 1u);
    EXPECT_TRUE(player->IsPlaying(handle));
    player->StopEffect(handle);
    EXPECT_FALSE(shown());
    EXPECT_EQ(ended.size(), 1u);
    constexpr int unknown = -1;
    // Neither effect is playing, so nothing happens.
    for (int gone : {handle, unknown}) player->StopEffect(gone);
}

TEST_F(UIEffectTest, a_star_is_not_removed_while_it_shines) {
    constexpr int wholeShine = 28, longEnough = 200;  // frames
    std::vector<int> shines;                          // how many frames each of them has lasted
    for (int times = 0; times < 3; ++times) {
        player->PlayEffect(TimedGlints, panel);
        bool wasSeen = false;
        for (int i = 0; i < longEnough && shown(); ++i) {
            const bool isSeen = shown()->isVisible();
            if (isSeen && !wasSeen) shines.push_back(0);
            if (isSeen) ++shines.back();
            wasSeen = isSeen;
            frames();
        }
    }
    EXPECT_GE(shines.size(), 3u);
    for (int shine : shines) EXPECT_GE(shine, wholeShine);
}

TEST_F(UIEffectTest, a_stopped_effect_reports_its_end_unless_it_is_stopped_quietly) {
    player->StopEffect(play(FillsWindow), UIEffectPlayer::Quietly);
    EXPECT_TRUE(ended.empty());
    player->StopEffect(play(FillsWindow));
    EXPECT_EQ(ended.size(), 1u);
}

TEST_F(UIEffectTest, an_effect_that_stays_still_reports_the_end_of_its_time) {
    const int lasting = play(LastingBurst);
    seconds(0.6f);
    EXPECT_EQ(ended, std::vector{lasting});
    EXPECT_TRUE(player->IsPlaying(lasting));
    player->StopEffect(lasting);
}

TEST_F(UIEffectTest, effects_fit_the_window) {
    play(FillsWindow);
    EXPECT_EQ(shown()->getPositionX(), 20);
    EXPECT_EQ(shown()->getScaleX(), 4);
}

TEST_F(UIEffectTest, parts_move_from_slot_to_slot) {
    constexpr int parts = 5, ahead = 3, back = -2;
    const int handle = ring(parts);
    const auto expectMovedBy = [this](int slots) {
        for (int i = 0; i < parts; ++i) EXPECT_FLOAT_EQ(xOf(i), float((i + slots) % parts * 10)) << i;
    };
    EXPECT_TRUE(player->ExchangeLocation(handle, ahead, 0.9f, listen));
    EXPECT_FALSE(player->ExchangeLocation(handle, ahead, 0.9f, listen));  // the parts are moving already
    seconds(0.35f);
    EXPECT_NEAR(xOf(0), 11, 2);
    seconds(0.8f);
    EXPECT_EQ(ended, std::vector{handle});
    expectMovedBy(ahead);

    EXPECT_TRUE(player->ExchangeLocation(handle, back, 0.2f));
    seconds(0.5f);
    expectMovedBy(ahead + back);
    constexpr int unknown = -1;
    EXPECT_FALSE(player->ExchangeLocation(unknown, ahead, 1));
}

TEST_F(UIEffectTest, parts_turn_round_their_middle) {
    const int handle = ring(2);
    Node* part = shown()->findChild(FirstPart + 1);
    constexpr float degrees = 90, duration = 0.5f;
    EXPECT_TRUE(player->RotateEffect(handle, degrees, duration, listen));
    EXPECT_FALSE(player->RotateEffect(handle, degrees, duration));  // the parts are turning already
    seconds(0.6f);
    EXPECT_NEAR(part->getPositionX(), 0, 0.01f);
    EXPECT_NEAR(part->getPositionY(), 10, 0.01f);
    EXPECT_EQ(part->getZ(), -10);
    EXPECT_EQ(ended.size(), 1u);

    // The effects of a screen end with it.
    player->RotateEffect(handle, degrees, duration, listen);
    panel->removeChildren();
    seconds(1);
    EXPECT_EQ(ended.size(), 1u);
}

}  // namespace
