// A running scene without a window, whose frames the test runs one by one.
#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Touch.h"

struct EngineTest : testing::Test {
    using enum engine::TouchDispatcher::Phase;

    EngineTest();
    ~EngineTest() override;

    // Runs `count` frames of `dt` seconds.
    void frame(float dt = 1 / 30.f, int count = 1);
    // Points are from the bottom left of the window. `finger` tells apart touches at the same time.
    void touch(engine::TouchDispatcher::Phase phase, float x, float y, int finger = 0);
    void tap(float x, float y);

    engine::Ptr<engine::Node> before;  // the scene that runs again after the test
    engine::Ptr<engine::Node> scene;   // the test's own scene, which is empty at first
};
