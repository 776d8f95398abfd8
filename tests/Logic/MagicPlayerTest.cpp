// Spells that the player casts on the map, from the tap to their end.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Platform/base/Globals.h"
#include "tests/Logic/HillTest.h"

using engine::Point;

namespace {

constexpr Point Middle{4608, 2560};  // middle of the map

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
        listeners.allOver = [this] { ++allOver; };
    }
    ~MagicPlayerTest() override {
        magic->Clear();
        listeners = before;
        ActionPlayer::GetInstance()->ClearActionList();
        GameLogic::Instance()->SetGameState(StateLogin);  // which has no map of its own
        SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
        g_bLowConfig = false;
    }

    MagicPlayer* magic = MagicPlayer::GetInstance();
    MagicPlayer::Listeners& listeners = MagicPlayer::listeners;
    const MagicPlayer::Listeners before = listeners;  // the game's own listeners, restored for the next tests
    NormalMap* field;
    // The spells that have taken effect, and how often the listeners `ends` and `allOver` were called.
    struct Landing {
        engine::Weak<INode> node;
        int skill;
    };
    std::vector<Landing> landed;
    int ended = 0, allOver = 0;
};

TEST_F(MagicPlayerTest, a_spell_takes_effect_when_it_has_landed) {
    constexpr int level = 2, itsSkill = 162, unknownSpell = 99;
    magic->AddMagic(HotPepper, level, Middle);
    magic->AddMagic(unknownSpell, 1, Middle);
    frames(2);
    EXPECT_TRUE(landed.empty());
    seconds(1);
    ASSERT_EQ(landed.size(), 1u);
    EXPECT_EQ(landed[0].skill, itsSkill);
    EXPECT_EQ(landed[0].node->getPosition(), Middle);
    EXPECT_TRUE(magic->IsPlaying());

    seconds(7.5f);
    EXPECT_EQ(ended, 0);
    seconds(2);  // the spell lasts 8.2 s, and each frame counts as 0.03 s
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(allOver, 1);
    EXPECT_FALSE(landed[0].node);
    EXPECT_FALSE(magic->IsPlaying());

    g_bLowConfig = true;  // on weak devices spells land at once
    magic->AddMagic(HotPepper, 1, Middle);
    EXPECT_EQ(landed.size(), 2u);
}

TEST_F(MagicPlayerTest, a_lasting_spell_is_shown_until_its_skill_ends) {
    magic->AddMagic(HailOfPeas, 1, Middle);
    ASSERT_EQ(landed.size(), 1u);
    INode* hail = landed[0].node;
    EXPECT_TRUE(hail->hidden);
    const size_t peas = field->nodes().size() - 1;  // all nodes besides `hail`
    EXPECT_GE(peas, 3u);
    EXPECT_LE(peas, 6u);
    seconds(8);
    EXPECT_EQ(ended, 0);
    EXPECT_GT(field->nodes().size(), 1u);
    constexpr int anyLevel = 0;
    ActionPlayer::GetInstance()->RemoveAttackBuffer(hail, landed[0].skill, anyLevel, hail);
    frames(2);
    EXPECT_EQ(ended, 1);
    seconds(2);
    EXPECT_TRUE(field->nodes().empty());
}

TEST_F(MagicPlayerTest, the_spell_runaway_kettle_follows_a_finger) {
    magic->AddMagic(RunawayKettle, 1, Middle);
    INode* kettle = landed.at(0).node;
    constexpr int farAway = 900;
    EXPECT_FALSE(magic->OnTouchDown(int(Middle.x) + farAway, int(Middle.y)));
    Point at = field->MapPointToScenePoint(Middle);
    int taps = 0;
    field->SetTouchEvent(engine::bind(field, [&taps](int, int, int, INode*) { ++taps; }));
    const Point view = field->GetViewRect().origin;
    down(at);
    frames();
    for (int i = 0; i < 60; ++i) {
        const bool toTheRight = i % 20 < 10;  // the finger draws a zigzag
        at = at + Point{toTheRight ? 25.f : -25.f, 4};
        move(at);
        frames();
    }
    EXPECT_TRUE(kettle->IsMoving());
    EXPECT_LE(kettle->GetMoveState()->path.size(), 45u);
    EXPECT_GE(kettle->GetMoveState()->path.size(), 40u);
    // Meanwhile the map doesn't move, and no unit is sent.
    EXPECT_EQ(field->GetViewRect().origin, view);
    up(at);
    frames();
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
