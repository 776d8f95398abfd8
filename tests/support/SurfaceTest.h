// A running scene that is really drawn, but not on the screen.
#pragma once

#include "engine/base/Color.h"
#include "tests/support/EngineTest.h"

struct SurfaceTest : EngineTest {
    SurfaceTest();
    ~SurfaceTest() override;

    // Ends the surface as Android does in the background, and creates a new one.
    void loseSurface();
    // The colour of a pixel in the last frame; y counts up from the bottom.
    engine::Color3 pixel(int x, int y);

private:
    void open();  // creates a surface, and tells the renderer
    void close();
    void* m_window = nullptr;   // an SDL_Window
    void* m_context = nullptr;  // the window's SDL_GLContext
};
