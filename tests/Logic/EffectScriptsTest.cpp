// Effect scripts, which move nodes: their steps, and how they pause and end.
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Host.h"
#include "tests/support/DataTest.h"
#include "tests/support/OwnScene.h"

using namespace engine;

namespace {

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
    constexpr int curves = 12, bounces = 4, unknown = curves;  // EffectTool.cpp lists them
    constexpr float seconds = 2, begin = 0, middle = 1, over = 2.1f;
    for (int curve = 0; curve < curves; ++curve) {
        EXPECT_NEAR(EffectTool::Elastic(curve, seconds, begin), 0, 1e-5) << curve;
        EXPECT_EQ(EffectTool::Elastic(curve, seconds, over), 1) << curve;
    }
    EXPECT_NEAR(EffectTool::Elastic(bounces, seconds, middle), 0.765625f, 1e-5);
    EXPECT_EQ(EffectTool::Elastic(unknown, seconds, middle), 1);
}

}  // namespace
