// A running scene with real pixels, without a window.
#pragma once

#include "engine/base/Color.h"
#include "tests/support/EngineTest.h"

struct SurfaceTest : EngineTest {
    SurfaceTest();
    ~SurfaceTest() override;

    // Ends the surface as Android does in the background, and begins a new one.
    void loseSurface();
    // What the last frame shows at a place; y counts up.
    engine::Color3 pixel(int x, int y);

private:
    void open();
    void close();
    void* m_window = nullptr;
    void* m_context = nullptr;
};
