// Shows the levels that a tower has got from its crew: a ball for each quality of heroes with a ring around
// it, and a hint that explains its effect.
//
//     m_balls.attach(this, "CanvasHeroBind", "CanvasPop");
//     m_balls.show(player, tower, false);
//
// The first canvas has the balls: "CanvsGreen", "CanvsBlue" and "CanvsPurple".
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
    // Called when the hint of a quality has opened.
    void onAsked(std::function<void(int quality)> asked) { m_asked = std::move(asked); }

private:
    struct Ball {
        D_Canvas* canvas = nullptr;
        int level = 0;  // the level that was shown last
        uint32_t now = 0, next = 0;
    };
    void explain(size_t quality);

    D_Canvas* m_hint = nullptr;
    std::array<Ball, 3> m_balls;
    std::function<void(int)> m_asked;
};
