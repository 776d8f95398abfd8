// Shows the levels that a tower has got from its crew: a ball for each quality of heroes with a ring around
// it, and a hint that explains its effect.
//
//     m_balls.attach(this, "CanvasHeroBind", "CanvasPop");
//     m_balls.show(player, tower);                          when the window opens
//     m_balls.update(player, tower);                        when the crew has changed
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
    void setText();  // called by the window's `_setText`
    void show(PlayerBase& owner, const Building& tower);
    void update(PlayerBase& owner, const Building& tower);  // lets the rings grow or shrink to a new level
    void hideHint();
    // Sets what happens after the player has opened the hint of a quality.
    void onExplained(std::function<void(int quality)> explained) { m_explained = std::move(explained); }

private:
    struct Ball {
        D_Canvas* canvas = nullptr;
        int level = 0;  // the level that was shown last
        // Texts: what this level and the next one do for the tower.
        uint32_t effectText = 0, nextEffectText = 0;
    };
    void fill(PlayerBase& owner, const Building& tower, bool animated);
    void explain(size_t quality);  // opens the hint of a quality

    D_Canvas* m_hint = nullptr;
    std::array<Ball, 3> m_balls;  // the balls, by the heroes' quality
    std::function<void(int)> m_explained;
};
