// Between the engine and whatever it runs in: an Android application, a window on a desktop, or a test.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {

class Image;

// What the game is, to the host.
class Application {
public:
    virtual ~Application() = default;
    virtual void launched() = 0;
    virtual void background() = 0;
    virtual void foreground() = 0;
};

// --- Host to engine. hostInit comes with every new surface, which is the calling thread's current one, if
// any: the first starts the application, later ones bring the pictures back.
void hostInit(int width, int height, std::unique_ptr<Application> (*create)());
void hostFrame();  // by the clock
void hostFrame(
    float dt);  // by hand: from the first such frame on every clock moves only by dt and by hostSleep
void hostFrame(float dt, bool drawn);  // one that nobody looks at needn't be drawn
void hostSleep(double ms);
void hostTouch(int phase, int id, float x, float y);  // 0 down, 1 moved, 2 up, 3 cancelled; from the top left
void hostWheel(float x, float y, float notches);      // above 0 away from the hand
void hostKey(int key);                                // 0 back, 1 menu
void hostText(const std::string& utf8);
void hostBackspace();
void hostTilt(float x, float y);
void hostPause();
void hostResume();
void hostEnd();
// The last frame; null without a surface.
Image* hostPicture();

// --- Engine to host.
class Host {
public:
    virtual ~Host() = default;
    virtual void showKeyboard(bool) {}
    virtual float dotsPerInch() { return 160; }
};
void setHost(Host* host);
Host* currentHost();

}  // namespace engine
