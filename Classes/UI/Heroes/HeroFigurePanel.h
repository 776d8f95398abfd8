// The left side of a hero's pages: his picture, level and stars, his posts, and buttons for what can be done
// with him.
#pragma once

#include <cstdint>
#include <functional>

class D_Canvas;
class Effects;
class FormBase;
class Hero;

class HeroFigurePanel {
public:
    void attach(FormBase* frame, D_Canvas* canvas, Effects* effects);
    // Called when the player taps an arrow, with the id of the previous or next hero.
    void onTurn(std::function<void(uint32_t hero)> turned) { m_turned = std::move(turned); }
    void show(const Hero& hero);
    void setVisible(bool visible);
    void showLowerPart(bool shown);  // shows or hides the hero's experience and posts
    // Disables the arrows to other heroes for a second, while an answer is expected.
    void lockArrows();

private:
    Hero* hero() const;
    void showExperience(const Hero& hero);
    void showPromotion(const Hero& hero);
    void fillPosts(const Hero& hero);  // shows icons of his buildings and line-ups
    void turn(bool forward);
    void promote();     // opens the window for the hero's next star, or for his awakening
    void toggleLock();  // locks or unlocks the hero; a locked hero isn't offered as a teacher

    FormBase* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    Effects* m_effects = nullptr;
    std::function<void(uint32_t)> m_turned;
    uint32_t m_hero = 0;
};
