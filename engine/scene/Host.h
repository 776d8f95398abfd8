// Connects the engine with the program that runs it, such as an Android application. Director.cpp defines the
// functions.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {

class Image;

// Called at the start, and when the game leaves the screen or returns.
class Application {
public:
    virtual ~Application() = default;
    virtual void launched() = 0;
    virtual void background() = 0;
    virtual void foreground() = 0;
};

// --- Calls from the host to the engine

// Called for each new surface, and when its size has changed. It has to be the calling thread's current one.
// Without a surface everything works, but nothing is shown. The first call starts the application, which keeps
// this size. Later ones scale it to the surface, and load the pictures again if they were lost.
void hostInit(int width, int height, std::unique_ptr<Application> (*create)());

constexpr double frameSeconds = 1 / 30.;  // from one frame to the next
// Called before each frame: waits until it is due. Much of the game counts frames, and would be faster on a
// fast display.
void hostWait();
void hostFrame();  // measures the time by the clock
// A frame of `dt` seconds. From the first such call on, the clocks no longer move by themselves.
void hostFrame(float dt);
void hostFrame(float dt, bool drawn);  // false: runs the frame without drawing it
void hostSleep(double ms);             // moves the clocks without a frame

// Input is handled in the next frame. The numbers are those of TouchDispatcher::Phase and KeyDispatcher::Key.
void hostTouch(int phase, int id, float x, float y);  // 0 down, 1 moved, 2 up, 3 cancelled; from the top left
// `x` and `y` are from the top left. `notches` above 0: the wheel was turned away from the hand.
void hostWheel(float x, float y, float notches);
void hostKey(int key);  // 0 back, 1 menu
void hostText(const std::string& utf8);
void hostBackspace();
void hostTilt(float x, float y);  // see Layer::didAccelerate

void hostPause();   // the game leaves the screen
void hostResume();  // the game returns to the screen
void hostEnd();     // ends the scene and the application
// The last frame; null without a surface.
Image* hostPicture();

// --- Calls from the engine to the host
class Host {
public:
    virtual ~Host() = default;
    virtual void showKeyboard(bool /*shown*/) {}  // false: hides the keyboard
    virtual float dotsPerInch() { return 160; }
};
void setHost(Host* host);
// Null before `setHost`.
Host* currentHost();

}  // namespace engine
