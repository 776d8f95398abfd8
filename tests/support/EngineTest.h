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
    // `phase`: such as `Down`. `id`: tells fingers apart.
    void touch(int phase, float x, float y, int id = 0);
    void tap(float x, float y);

    engine::Ptr<engine::Node> before;  // the scene that runs again after the test
    engine::Ptr<engine::Node> scene;
};
