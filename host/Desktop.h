// Runs the game on a desktop as on a phone: in a window, or without one.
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
    // The window is never closed before the process ends: drivers that are unloaded earlier leave memory that
    // the leak checker reports.
    explicit Desktop(const Options& options);

    // Opens the window. Returns an empty text, or why there is no picture.
    std::string open();
    // Opens a page in the player's own browser.
    static void browse(const std::string& address);
    // Runs the game until it ends, the player closes it, or the options end it. Returns the status of the
    // program.
    int run(std::unique_ptr<engine::Application> (*create)(), JavaSide& java);

    // Returns where a tap has the effect of Enter (`yes`) or Escape, if anywhere. Set by main.cpp.
    std::optional<engine::Point> (*placeOfAnswer)(bool yes) = nullptr;

    void showKeyboard(bool shown) override;
    float dotsPerInch() override;

private:
    // Do what `--until` and `--shot` ask for at the end. If that fails, they print why and return false.
    bool hasArrived(int gameState) const;
    bool takeShot() const;
    void handle(const SDL_Event& event);
    void press(const SDL_Keysym& key);
    bool answer(bool yes);  // false if there is nothing to answer
    void pause(bool paused);
    // Moves a finger across the middle of the game.
    void swipe(int x, int y);
    void fillScreen();

    const Options& m_options;
    engine::Size m_game;  // the game's size, which stays when the window changes
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_closed = false, m_paused = false;
};
