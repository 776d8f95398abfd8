#include "host/Desktop.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <cstdio>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "host/JavaSide.h"

namespace {

constexpr double frameSeconds = 1 / 30.;

}  // namespace

Desktop::Desktop(const Options& options) : m_options(options) {
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // While the game stands still for the next line, it couldn't follow a signal to end.
    if (options.live) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (!options.headless) return;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // Nobody listens.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 0);
}

std::string Desktop::open() {
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return SDL_GetError();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    m_window = SDL_CreateWindow("Fogwick", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, m_options.width,
                                m_options.height, SDL_WINDOW_OPENGL);
    m_context = m_window ? SDL_GL_CreateContext(m_window) : nullptr;
    if (!m_context) return SDL_GetError();
    SDL_StopTextInput();
    return {};
}

// Of this thread, whatever else the machine does.
static double workedSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// The driver draws on other threads, but takes its orders and pictures on this one.
static double driverSeconds = 0;
static void countDriver(bool begins) { driverSeconds += begins ? -workedSeconds() : workedSeconds(); }

int Desktop::run(std::unique_ptr<engine::Application> (*create)(), JavaSide& java) {
    engine::setHost(this);
    engine::hostInit(m_options.width, m_options.height, create);
    java.reportStart();

    if (m_options.slow > 0) engine::DriversTurn::listener = countDriver;
    double next = double(SDL_GetTicks64());  // when the next frame begins
    const bool waits = m_options.until.has_value();
    bool reached = false, timeUp = false;
    TouchScript touches = m_options.touches;
    for (int frame = 0; !m_closed && !reached && !timeUp; ++frame) {
        SDL_Event event;
        while (m_paused ? SDL_WaitEvent(&event) : SDL_PollEvent(&event)) handle(event);
        if (m_options.live && !touches.follow(std::cin, frame)) break;
        touches.play(frame);
        // Without a window each frame takes the same time, so that a run can be repeated; servers still need
        // theirs.
        const double before = workedSeconds() - driverSeconds;
        if (m_options.headless)
            engine::hostFrame(float(frameSeconds), !m_options.shot.empty() || touches.looksAt(frame));
        else
            engine::hostFrame();
        const double took = (workedSeconds() - driverSeconds - before) * 1000;
        if (m_options.slow > 0 && took > m_options.slow)
            std::fprintf(stderr, "frame %d in state %d: %.1f ms\n", frame, java.gameState(), took);
        SDL_GL_SwapWindow(m_window);
        // Without a window nothing else waits for the driver, and what it is behind with fills the memory.
        if (m_options.headless) glFinish();

        m_closed = m_closed || engine::Director::isEnded() || java.exited();
        reached = waits && java.gameState() == *m_options.until;
        timeUp = m_options.seconds > 0 && (frame + 1) * frameSeconds >= m_options.seconds;
        // Much of the game counts frames, so a late one isn't made up for.
        const double now = double(SDL_GetTicks64());
        next = std::max(next + frameSeconds * 1000, now);
        SDL_Delay(Uint32(next - now));
    }

    int status = 0;
    if (waits && !reached) {
        std::fprintf(stderr, "fogwick: still waiting for game state %d, now in %d\n", *m_options.until,
                     java.gameState());
        status = 1;
    }
    engine::Image* picture = m_options.shot.empty() ? nullptr : engine::hostPicture();
    if (!m_options.shot.empty() && !(picture && picture->savePng(m_options.shot))) {
        std::fprintf(stderr, "fogwick: can't write %s\n", m_options.shot.c_str());
        status = 1;
    }
    pause(true);  // where the game keeps what it hasn't yet
    engine::hostEnd();
    engine::setHost(nullptr);
    return status;
}

void Desktop::handle(const SDL_Event& event) {
    constexpr int mouse = 0;  // fingers count from 1
    auto finger = [&](int phase) {
        engine::hostTouch(phase, int(event.tfinger.fingerId) + 1, event.tfinger.x * float(m_options.width),
                          event.tfinger.y * float(m_options.height));
    };
    switch (event.type) {
        case SDL_QUIT: m_closed = true, m_paused = false; break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                engine::hostTouch(event.type == SDL_MOUSEBUTTONUP ? 2 : 0, mouse, float(event.button.x),
                                  float(event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK)
                engine::hostTouch(1, mouse, float(event.motion.x), float(event.motion.y));
            break;
        case SDL_FINGERDOWN: finger(0); break;
        case SDL_FINGERMOTION: finger(1); break;
        case SDL_FINGERUP: finger(2); break;
        case SDL_TEXTINPUT: engine::hostText(event.text.text); break;
        case SDL_KEYDOWN:
            switch (event.key.keysym.sym) {
                case SDLK_ESCAPE:
                case SDLK_AC_BACK: engine::hostKey(0); break;
                case SDLK_F1:
                case SDLK_MENU: engine::hostKey(1); break;
                case SDLK_BACKSPACE: engine::hostBackspace(); break;
                case SDLK_RETURN: engine::hostText("\n"); break;
                case SDLK_LEFT: swipe(-1, 0); break;
                case SDLK_RIGHT: swipe(1, 0); break;
                case SDLK_UP: swipe(0, -1); break;
                case SDLK_DOWN: swipe(0, 1); break;
                default: break;
            }
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) pause(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) pause(false);
            break;
        default: break;
    }
}

bool Desktop::ask(const std::string& question) {
    constexpr int yes = 1;
    const SDL_MessageBoxButtonData buttons[] = {{SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, "No"},
                                                {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, yes, "Yes"}};
    const SDL_MessageBoxData box{
        SDL_MESSAGEBOX_INFORMATION, nullptr, "Fogwick", question.c_str(), 2, buttons, nullptr};
    int answer = 0;
    return SDL_ShowMessageBox(&box, &answer) == 0 && answer == yes;
}

void Desktop::browse(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) engine::log("browser: %s", SDL_GetError());
}

void Desktop::pause(bool paused) {
    if (m_paused == paused) return;
    m_paused = paused;
    paused ? engine::hostPause() : engine::hostResume();
}

void Desktop::showKeyboard(bool shown) { shown ? SDL_StartTextInput() : SDL_StopTextInput(); }

float Desktop::dotsPerInch() {
    float dpi = 0;
    return !m_options.headless && SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 && dpi > 0
               ? dpi
               : Host::dotsPerInch();
}

void Desktop::swipe(int x, int y) {
    const float middleX = float(m_options.width) / 2, middleY = float(m_options.height) / 2;
    const float length = std::min(middleX, middleY) / 2;
    for (int phase = 0; phase < 3; ++phase) {
        const float way = phase == 0 ? 0 : length;
        engine::hostTouch(phase, 0, middleX + float(x) * way, middleY + float(y) * way);
    }
}
