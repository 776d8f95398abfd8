// How far heroes have taught a tower: a ball for each of their qualities, with a ring around it, and a hint
// that tells what it has learned.
//
//     m_balls.attach(this, "CanvasHeroBind", "CanvasPop");   canvases "CanvsGreen", "CanvsBlue",
//     "CanvsPurple" m_balls.show(player, tower, false);
#pragma once

#include <array>
#include <functional>
#include <string>

class BaseFrame;
class Building;
class BuildingBindHeroExpLevel;
class D_Canvas;
class PlayerBase;

class TowerBalls {
public:
    void attach(BaseFrame* frame, const std::string& panel, const std::string& hint);
    void setText();
    void show(PlayerBase& owner, const Building& tower, bool animated);
    void hideHint();
    // After the hint has opened, with the quality.
    void onAsked(std::function<void(int quality)> asked) { m_asked = std::move(asked); }

private:
    struct Ball {
        D_Canvas* canvas = nullptr;
        int level = 0;  // as it was last shown
        uint32_t now = 0, next = 0;
    };
    void explain(size_t quality);

    D_Canvas* m_hint = nullptr;
    std::array<Ball, 3> m_balls;
    std::function<void(int)> m_asked;
};
