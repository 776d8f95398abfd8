// Begin reading at `frame`: it handles input, calls what is scheduled, steps the actions, and draws the
// scene.
#include "engine/scene/Director.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include "engine/actions/ActionManager.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/net/Http.h"
#include "engine/render/Renderer.h"
#include "engine/render/Viewport.h"
#include "engine/scene/Host.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Scheduler.h"
#include "engine/views/Wheel.h"

namespace engine {

namespace {

Size size{1024, 768};  // the game's
Ptr<Node> running;
std::unique_ptr<Application> application;
Host* host = nullptr;
bool paused = false, ended = false;
double lastFrame = -1;                     // for `hostFrame()`; below 0: the next frame takes no time
std::vector<std::function<void()>> input;  // handled at the start of the next frame
std::vector<Weak<Layer>> tilted;           // the layers that get the device's tilt

// Input that arrives meanwhile waits for the next frame.
void handleInput() {
    for (auto& event : std::exchange(input, {})) event();
}

// Calls the field that receives typed text, if there is one. It stays alive until the call returns.
template <class Change>
void type(Change change) {
    TextInput* field = TextInput::attached();
    if (!field) return;
    const Ptr<Ref> alive(dynamic_cast<Ref*>(field));
    change(*field);
}

bool listensToTilt(const Layer* layer) {
    return std::any_of(tilted.begin(), tilted.end(), [=](const auto& l) { return l.get() == layer; });
}

void tilt(float x, float y) {
    // A copy, since a layer may stop others from listening. Layers that were stopped are then left out.
    for (const auto& layer : std::vector(tilted))
        if (Ptr<Layer> alive = layer.get(); alive && alive->isEntered() && listensToTilt(alive))
            alive->didAccelerate(x, y);
}

void frame(float dt, bool drawn) {
    if (paused) return;
    runMainThreadTasks();
    handleInput();
    Scheduler::tick(dt);
    ActionManager::tick(dt);
    if (running && drawn) {
        Renderer& renderer = Renderer::shared();
        renderer.begin(size);
        constexpr bool parentMoved = false;  // a scene has no parent
        running->visit(renderer, Transform(), parentMoved);
        renderer.end();
    }
    emptyPool();
}

}  // namespace

Size Director::winSize() { return size; }
float Director::dotsPerInch() { return host ? host->dotsPerInch() : Host().dotsPerInch(); }

void Director::runScene(Node* scene) {
    Ptr<Node> next(scene), last = running;  // keeps both scenes alive during the calls
    if (last) last->onExit();
    running = next;
    if (next) next->onEnter();
}

Node* Director::scene() { return running; }

void Director::pause() { paused = true; }
void Director::resume() {
    if (std::exchange(paused, false)) lastFrame = -1;
}
void Director::end() { ended = true; }
bool Director::isEnded() { return ended; }

void Director::listenToTilt(Layer* layer, bool listens) {
    std::erase_if(tilted, [layer](const Weak<Layer>& l) { return !l.get() || l.get() == layer; });
    if (listens) tilted.push_back(layer);
}

void setHost(Host* to) { host = to; }
Host* currentHost() { return host; }

void hostInit(int width, int height, std::unique_ptr<Application> (*create)()) {
    claimMainThread();  // a device may draw each surface on another thread
    Renderer::shared().surfaceCreated();
    const Size surface{float(width), float(height)};
    if (!application) size = surface;
    viewport = Viewport::fit(size, surface);
    if (application) return;
    ended = paused = false;
    lastFrame = -1;
    application = create();
    application->launched();
    emptyPool();
}

void hostWait() {
    using Clock = std::chrono::steady_clock;
    static Clock::time_point next;  // when the next frame begins
    constexpr std::chrono::nanoseconds distance(int64_t(frameSeconds * 1e9));
    next = std::max(next + distance, Clock::now());  // a late frame isn't made up for
    std::this_thread::sleep_until(next);
}

void hostFrame() {
    const double now = Time::now();
    const float dt = lastFrame < 0 ? 0 : float((now - lastFrame) / 1000);
    lastFrame = now;
    constexpr bool drawn = true;
    frame(dt, drawn);
}

void hostFrame(float dt) {
    constexpr bool drawn = true;
    hostFrame(dt, drawn);
}

void hostFrame(float dt, bool drawn) {
    Time::step(double(dt) * 1000);
    lastFrame = Time::now();
    frame(dt, drawn);
}

void hostSleep(double ms) { Time::step(ms); }

void hostTouch(int phase, int id, float x, float y) {
    input.push_back([=] {
        TouchDispatcher::dispatch(TouchDispatcher::Phase(phase), id, {x, size.height - y});
    });
}
void hostWheel(float x, float y, float notches) {
    input.push_back([=] { turnWheel({x, size.height - y}, notches); });
}
void hostKey(int key) {
    input.push_back([=] { KeyDispatcher::dispatch(KeyDispatcher::Key(key)); });
}
void hostText(const std::string& utf8) {
    input.push_back([=] { type([&](TextInput& field) { field.insertText(utf8); }); });
}
void hostBackspace() {
    input.push_back([] { type([](TextInput& field) { field.deleteBackward(); }); });
}
void hostTilt(float x, float y) {
    input.push_back([=] { tilt(x, y); });
}

void hostPause() {
    // Touches that have just arrived begin first, so that they are cancelled like all others; else they would
    // never end.
    runMainThreadTasks();
    handleInput();
    TouchDispatcher::cancelAll();
    if (application) application->background();
}
void hostResume() {
    if (application) application->foreground();
}
Image* hostPicture() { return Renderer::shared().picture(); }

void hostEnd() {
    endFetches();
    Director::runScene(nullptr);
    application.reset();
    emptyPool();
}

}  // namespace engine
