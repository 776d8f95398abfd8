// A window, or a surface without one, in which the game runs as on a device.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Host.h"
#include "host/Options.h"

class JavaSide;
union SDL_Event;
struct SDL_Keysym;
struct SDL_Window;

class Desktop : public engine::Host {
public:
    // The window ends with the process: drivers that are unloaded before leave memory to the leak checker.
    explicit Desktop(const Options& options);

    // Empty, or why there is no picture.
    std::string open();
    // A page in the player's own browser.
    static void browse(const std::string& address);
    // Until the game ends, the player closes it, or the options say so: the status of the program.
    int run(std::unique_ptr<engine::Application> (*create)(), JavaSide& java);

    // Where a tap does what Enter or Escape means; whoever starts the game lends it.
    std::optional<engine::Point> (*placeOfAnswer)(bool yes) = nullptr;

    void showKeyboard(bool shown) override;
    float dotsPerInch() override;

private:
    // What the options have asked of the run; else says that it has failed.
    bool hasArrived(int gameState) const;
    bool takeShot() const;
    void handle(const SDL_Event& event);
    void press(const SDL_Keysym& key);
    bool answer(bool yes);  // false when nobody waits for one
    void pause(bool paused);
    // A finger across the middle of the game, for screens that are paged by swiping.
    void swipe(int x, int y);
    void fillScreen();

    const Options& m_options;
    engine::Size m_game;  // stays; the window may change
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_closed = false, m_paused = false;
};
