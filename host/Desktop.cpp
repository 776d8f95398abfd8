// Begin reading at `run`, the main loop. `press` lists the keys.
#include "host/Desktop.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <cstdio>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/render/Viewport.h"
#include "engine/scene/Director.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Touch.h"
#include "engine/text/TextField.h"
#include "host/Fingers.h"
#include "host/JavaSide.h"

namespace {

// The game takes most of the screen, and if possible its shape, so that it fills the screen when the window
// is maximised.
engine::Size sizeForScreen() {
    constexpr float part = 0.85f, longest = 20 / 9.f, shortest = 4 / 3.f;  // as phones and tablets are
    SDL_Rect free{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &free);
    const float width = float(free.w) * part, height = float(free.h) * part;
    const float shape = std::clamp(width / height, shortest, longest);
    return {std::floor(std::min(width, height * shape)), std::floor(std::min(height, width / shape))};
}

// Pastes the clipboard into a text field, which has one line: line breaks become spaces, and those at the end
// are dropped.
void paste() {
    char* copied = SDL_GetClipboardText();
    std::string text = copied;
    SDL_free(copied);
    text.erase(text.find_last_not_of("\r\n") + 1);
    std::ranges::replace(text, '\n', ' ');
    engine::hostText(text);
}

// Whether the key repeats while it is held down. All others count once.
bool repeats(SDL_Keycode key) {
    constexpr SDL_Keycode keys[] = {SDLK_BACKSPACE, SDLK_LEFT, SDLK_RIGHT, SDLK_UP, SDLK_DOWN};
    return std::ranges::find(keys, key) != std::end(keys);
}

void showIcon(SDL_Window* window) {
    const auto bytes = engine::readFile("icon/fogwick.png");
    const engine::Ptr<engine::Image> picture(bytes ? engine::Image::create(*bytes) : nullptr);
    if (!picture || !picture->hasAlpha()) return;
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(picture->pixels(), picture->getWidth(), picture->getHeight(), 32,
                                           int(picture->rowBytes()), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

}  // namespace

Desktop::Desktop(const Options& options) : m_options(options) {
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // While the game waits for the next line of input, SDL's own handlers couldn't react to a signal to end.
    if (options.live) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (!options.headless) return;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // Plays no sound, unless the environment names a driver.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 0);
}

std::string Desktop::open() {
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return SDL_GetError();
    // Without a display, SDL chooses a driver that shows nothing.
    if (const std::string driver = SDL_GetCurrentVideoDriver();
        !m_options.headless && (driver == "offscreen" || driver == "dummy"))
        return "no display can be opened (--headless plays without one)";
    m_game =
        m_options.width ? engine::Size{float(m_options.width), float(m_options.height)} : sizeForScreen();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    m_window = SDL_CreateWindow("Fogwick", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(m_game.width),
                                int(m_game.height), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    m_context = m_window ? SDL_GL_CreateContext(m_window) : nullptr;
    if (!m_context) return SDL_GetError();
    SDL_SetWindowMinimumSize(m_window, 320, 240);
    showIcon(m_window);
    Fingers::useThumbs(m_options.thumbs, m_game);
    SDL_StopTextInput();
    return {};
}

namespace {

// Prints the frames that take the game itself too long. The time of each `DriverScope` doesn't count.
// bench/waiting.cpp reads these lines.
class SlowFrames {
public:
    explicit SlowFrames(double most) : m_most(most) { engine::DriverScope::listener = countDriver; }
    void begin() { m_begun = seconds() - s_driver; }
    void end(int frame, int gameState) const {
        const double took = (seconds() - s_driver - m_begun) * 1000;
        if (took > m_most) std::fprintf(stderr, "frame %d in state %d: %.1f ms\n", frame, gameState, took);
    }

private:
    // The processor time of this thread, whatever else the machine does.
    static double seconds() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    }
    static void countDriver(bool begins) { s_driver += begins ? -seconds() : seconds(); }

    static inline double s_driver = 0;
    double m_most;  // milliseconds; longer frames are printed
    double m_begun = 0;
};

}  // namespace

int Desktop::run(std::unique_ptr<engine::Application> (*create)(), JavaSide& java) {
    engine::setHost(this);
    engine::hostInit(int(m_game.width), int(m_game.height), create);
    java.reportStart();

    std::optional<SlowFrames> slow;
    if (m_options.slow > 0) slow.emplace(m_options.slow);
    bool over = false;
    int waited = 0;  // frames in the state that ends the run
    const int settling = m_options.shot.empty() ? 0 : int(2 / engine::frameSeconds);  // until panels have folded
    TouchScript touches = m_options.touches;
    for (int frame = 0; !over; ++frame) {
        engine::hostWait();
        SDL_Event event;
        while (m_paused ? SDL_WaitEvent(&event) : SDL_PollEvent(&event)) handle(event);
        if (m_options.live && !touches.follow(std::cin, frame)) break;
        touches.play(frame);
        if (slow) slow->begin();
        // Without a window, each frame counts as the same time, so that a run can be repeated. The servers'
        // time is real.
        if (m_options.headless)
            engine::hostFrame(float(engine::frameSeconds), !m_options.shot.empty() || touches.looksAt(frame));
        else
            engine::hostFrame();
        if (slow) slow->end(frame, java.gameState());
        SDL_GL_SwapWindow(m_window);
        // Without a window nothing else waits for the driver, and its unfinished work would fill the memory.
        if (m_options.headless) glFinish();

        const bool timeUp = m_options.seconds > 0 && (frame + 1) * engine::frameSeconds >= m_options.seconds;
        waited = m_options.until == java.gameState() ? waited + 1 : 0;
        over = m_closed || timeUp || engine::Director::isEnded() || java.exited() || waited > settling;
    }

    const bool arrived = hasArrived(java.gameState()), pictured = takeShot();
    pause(true);  // the game saves what isn't saved yet
    engine::hostEnd();
    engine::setHost(nullptr);
    return arrived && pictured ? 0 : 1;
}

bool Desktop::hasArrived(int gameState) const {
    if (!m_options.until || *m_options.until == gameState) return true;
    std::fprintf(stderr, "fogwick: still waiting for game state %d, now in %d\n", *m_options.until,
                 gameState);
    return false;
}

bool Desktop::takeShot() const {
    if (m_options.shot.empty()) return true;
    engine::Image* picture = engine::hostPicture();
    if (picture && picture->savePng(m_options.shot)) return true;
    std::fprintf(stderr, "fogwick: can't write %s\n", m_options.shot.c_str());
    return false;
}

void Desktop::handle(const SDL_Event& event) {
    using engine::TouchDispatcher;
    constexpr int mouse = 0;  // fingers count from 1
    const auto touch = [](int phase, int id, float x, float y) {
        Fingers::touch(phase, id, engine::viewport.toGame({x, y}));
    };
    const auto finger = [&](int phase) {
        int width = 0, height = 0;
        SDL_GetWindowSize(m_window, &width, &height);
        touch(phase, int(event.tfinger.fingerId) + 1, event.tfinger.x * float(width),
              event.tfinger.y * float(height));
    };
    switch (event.type) {
        case SDL_QUIT: m_closed = true, m_paused = false; break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                touch(event.type == SDL_MOUSEBUTTONUP ? TouchDispatcher::Up : TouchDispatcher::Down, mouse,
                      float(event.button.x), float(event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK)
                touch(TouchDispatcher::Moved, mouse, float(event.motion.x), float(event.motion.y));
            break;
        case SDL_MOUSEWHEEL: {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            const engine::Point at = engine::viewport.toGame({float(x), float(y)});
            engine::hostWheel(at.x, at.y, event.wheel.preciseY);
            break;
        }
        case SDL_FINGERDOWN: finger(TouchDispatcher::Down); break;
        case SDL_FINGERMOTION: finger(TouchDispatcher::Moved); break;
        case SDL_FINGERUP: finger(TouchDispatcher::Up); break;
        case SDL_TEXTINPUT: engine::hostText(event.text.text); break;
        case SDL_KEYDOWN:
            if (!event.key.repeat || repeats(event.key.keysym.sym)) press(event.key.keysym);
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) pause(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) pause(false);
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
                engine::viewport =
                    engine::Viewport::fit(m_game, {float(event.window.data1), float(event.window.data2)});
            break;
        default: break;
    }
}

void Desktop::press(const SDL_Keysym& key) {
    // Arrow keys bring into sight what is in their direction, but not while the player types.
    const auto look = [this](int x, int y) {
        if (!dynamic_cast<engine::TextField*>(engine::TextInput::attached())) swipe(-x, -y);
    };
    switch (key.sym) {
        case SDLK_ESCAPE:
            if (!answer(false)) engine::hostKey(engine::KeyDispatcher::Back);
            break;
        case SDLK_AC_BACK: engine::hostKey(engine::KeyDispatcher::Back); break;
        case SDLK_F1:
        case SDLK_MENU: engine::hostKey(engine::KeyDispatcher::Menu); break;
        case SDLK_F11: fillScreen(); break;
        case SDLK_BACKSPACE: engine::hostBackspace(); break;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            if (key.mod & KMOD_ALT)
                fillScreen();
            else if (engine::TextInput::attached())
                engine::hostText("\n");
            else
                answer(true);
            break;
        case SDLK_SPACE:
            if (!engine::TextInput::attached()) answer(true);
            break;
        case SDLK_v:
            if (key.mod & KMOD_CTRL) paste();
            break;
        case SDLK_LEFT: look(-1, 0); break;
        case SDLK_RIGHT: look(1, 0); break;
        case SDLK_UP: look(0, -1); break;
        case SDLK_DOWN: look(0, 1); break;
        default: break;
    }
}

bool Desktop::answer(bool yes) {
    const auto place = placeOfAnswer ? placeOfAnswer(yes) : std::nullopt;
    if (place) Fingers::tap(*place);
    return place.has_value();
}

void Desktop::fillScreen() {
    const bool fills = SDL_GetWindowFlags(m_window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(m_window, fills ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Desktop::browse(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) engine::log("browser: %s", SDL_GetError());
}

void Desktop::pause(bool paused) {
    if (m_paused == paused) return;
    m_paused = paused;
    if (paused)
        engine::hostPause();
    else
        engine::hostResume();
}

void Desktop::showKeyboard(bool shown) { shown ? SDL_StartTextInput() : SDL_StopTextInput(); }

float Desktop::dotsPerInch() {
    float dpi = 0;
    return !m_options.headless && SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 && dpi > 0
               ? dpi
               : Host::dotsPerInch();
}

void Desktop::swipe(int x, int y) {
    const engine::Point middle{m_game.width / 2, m_game.height / 2};
    const engine::Point way = engine::Point{float(x), float(y)} * (std::min(middle.x, middle.y) / 2);
    Fingers::touch(engine::TouchDispatcher::Down, 0, middle);
    Fingers::touch(engine::TouchDispatcher::Moved, 0, middle + way);
    Fingers::touch(engine::TouchDispatcher::Up, 0, middle + way);
}
