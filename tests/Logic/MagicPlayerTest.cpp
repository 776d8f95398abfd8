// Spells that the player casts on the map, from the tap to their end.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/scene/Host.h"
#include "tests/Logic/HillTest.h"

using engine::Point;

namespace {

enum { HotPepper = 1, Firecracker = 3, Tailwind = 4, HailOfPeas = 6, RunawayKettle = 8 };
constexpr Point Middle{4608, 2560};

struct MagicPlayerTest : HillTest {
    MagicPlayerTest() {
        map->remove(false);
        field = SceneManager::GetInstance()->GetScene(SceneKind::Battle, Maps::HomeHill)->GetMapLayer();
        field->RemoveMapNode();
        GameLogic::Instance()->SetGameState(StateRaid);
        engine::Director::scene()->addChild(field, -1);
        field->CameraMoveTo(int(Middle.x), int(Middle.y), 0);
        frames();
        listeners.lands = [this](INode* node, int skill) { landed.push_back({node, skill}); };
        listeners.ends = [this](INode*, int) { ++ended; };
        listeners.allOver = [this] { ++silences; };
    }
    ~MagicPlayerTest() override {
        magic->Clear();
        listeners = before;
        ActionPlayer::GetInstance()->ClearActionList();
        GameLogic::Instance()->SetGameState(StateLogin);  // which has no map of its own
        SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
        g_bLowConfig = false;
    }
    enum Phase { Down, Moves, Up };
    void finger(Phase phase, Point at) {
        engine::hostTouch(phase, 0, at.x, engine::Director::winSize().height - at.y);
        frames();
    }

    MagicPlayer* magic = MagicPlayer::GetInstance();
    MagicPlayer::Listeners& listeners = MagicPlayer::listeners;
    const MagicPlayer::Listeners before = listeners;  // the game's own listeners, restored for the next tests
    NormalMap* field;
    struct Landing {
        engine::Weak<INode> node;
        int skill;
    };
    std::vector<Landing> landed;
    int ended = 0, silences = 0;
};

TEST_F(MagicPlayerTest, a_spell_takes_effect_when_it_has_landed) {
    magic->AddMagic(HotPepper, 2, Middle);
    magic->AddMagic(99, 1, Middle);
    frames(2);
    EXPECT_TRUE(landed.empty());
    seconds(1);
    ASSERT_EQ(landed.size(), 1u);
    EXPECT_EQ(landed[0].skill, 162);
    EXPECT_EQ(landed[0].node->getPosition(), Middle);
    EXPECT_TRUE(magic->IsPlaying());

    seconds(7.5f);
    EXPECT_EQ(ended, 0);
    seconds(2);  // the spell lasts 8.2 s, and each frame counts as 0.03 s
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(silences, 1);
    EXPECT_FALSE(landed[0].node);
    EXPECT_FALSE(magic->IsPlaying());

    g_bLowConfig = true;
    magic->AddMagic(HotPepper, 1, Middle);
    EXPECT_EQ(landed.size(), 2u);
}

TEST_F(MagicPlayerTest, a_lasting_spell_is_shown_until_its_skill_ends) {
    magic->AddMagic(HailOfPeas, 1, Middle);
    ASSERT_EQ(landed.size(), 1u);
    INode* hail = landed[0].node;
    EXPECT_TRUE(hail->hidden);
    const size_t peas = field->nodes().size() - 1;
    EXPECT_GE(peas, 3u);
    EXPECT_LE(peas, 6u);
    seconds(8);
    EXPECT_EQ(ended, 0);
    EXPECT_GT(field->nodes().size(), 1u);
    ActionPlayer::GetInstance()->RemoveAttackBuffer(hail, landed[0].skill, 0, hail);
    frames(2);
    EXPECT_EQ(ended, 1);
    seconds(2);
    EXPECT_TRUE(field->nodes().empty());
}

TEST_F(MagicPlayerTest, the_spell_runaway_kettle_follows_a_finger) {
    magic->AddMagic(RunawayKettle, 1, Middle);
    INode* kettle = landed.at(0).node;
    EXPECT_FALSE(magic->OnTouchDown(int(Middle.x) + 900, int(Middle.y)));
    Point at = field->MapPointToScenePoint(Middle);
    int taps = 0;
    field->SetTouchEvent(engine::bind(field, [&taps](int, int, int, INode*) { ++taps; }));
    const Point view = field->GetViewRect().origin;
    finger(Down, at);
    for (int i = 0; i < 60; ++i) finger(Moves, at = at + Point{i % 20 < 10 ? 25.f : -25.f, 4});
    EXPECT_TRUE(kettle->IsMoving());
    EXPECT_LE(kettle->GetMoveState()->path.size(), 45u);
    EXPECT_GE(kettle->GetMoveState()->path.size(), 40u);
    // Meanwhile the map doesn't move, and no unit is sent.
    EXPECT_EQ(field->GetViewRect().origin, view);
    finger(Up, at);
    EXPECT_EQ(taps, 0);
    seconds(1);
    EXPECT_GT((kettle->getPosition() - Middle).length(), 50);
}

TEST_F(MagicPlayerTest, videos_show_spells_without_casting_them) {
    magic->AddMagicForReplay(Firecracker, 1, Middle);
    seconds(2);
    EXPECT_TRUE(field->nodes().empty());
    INode* wind = magic->AddMagicNodeForReplay(Tailwind, 1, Middle);
    ASSERT_TRUE(wind);
    EXPECT_FALSE(magic->OnTouchDown(int(Middle.x), int(Middle.y)));
    magic->Clear();
    EXPECT_FALSE(magic->IsPlaying());
    EXPECT_TRUE(landed.empty());
}

}  // namespace
