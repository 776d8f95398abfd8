#include "tests/support/SurfaceTest.h"

#include <SDL.h>

#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

using namespace engine;

SurfaceTest::SurfaceTest() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // The version that devices have, so that tests fail if newer functions are used.
    constexpr int overwrite = 0;
    setenv("MESA_GLES_VERSION_OVERRIDE", "2.0", overwrite);
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    // The driver stays loaded for the next test. If it were unloaded, the leak checker would report its
    // memory.
    static const int loaded = SDL_GL_LoadLibrary(nullptr);
    EXPECT_EQ(loaded, 0) << SDL_GetError();
    open();
}

SurfaceTest::~SurfaceTest() {
    close();
    Renderer::shared().surfaceCreated();  // to forget the old surface
}

void SurfaceTest::open() {
    Size size = Director::winSize();
    auto* window = SDL_CreateWindow("test", 0, 0, int(size.width), int(size.height), SDL_WINDOW_OPENGL);
    m_window = window;
    m_context = SDL_GL_CreateContext(window);
    Renderer::shared().surfaceCreated();
    EXPECT_TRUE(Renderer::shared().surface()) << SDL_GetError();
}

void SurfaceTest::close() {
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(static_cast<SDL_Window*>(m_window));
}

void SurfaceTest::loseSurface() {
    close();
    open();
}

Color3 SurfaceTest::pixel(int x, int y) {
    Image* image = Renderer::shared().picture();
    if (!image) {
        ADD_FAILURE() << "no picture was drawn";
        return {};
    }
    const int row = image->getHeight() - 1 - y;  // rows count from the top
    const uint8_t* colour =
        image->pixels() + size_t(row) * image->rowBytes() + size_t(x) * size_t(image->getBytesPerPixel());
    return {colour[0], colour[1], colour[2]};
}
