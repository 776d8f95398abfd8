// A running scene without a window, whose frames are stepped by hand.
#pragma once

#include "engine/scene/Node.h"

struct EngineTest : testing::Test {
    EngineTest();
    ~EngineTest() override;

    // One frame of dt seconds, or several.
    void frame(float dt = 1 / 30.f, int count = 1);
    void touch(int phase, float x, float y, int id = 0);
    void tap(float x, float y);

    engine::Ptr<engine::Node> before;  // runs again afterwards
    engine::Ptr<engine::Node> scene;
};
