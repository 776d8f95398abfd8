// A hero as he stands on the left of his pages: his figure, level and stars, where he serves, and the buttons for
// what can be done with him.
#pragma once

#include <cstdint>
#include <functional>

class D_Canvas;
class D_Image;
class Effects;
class FormBase;
class Hero;

class HeroFigurePanel {
public:
    void attach(FormBase* frame, D_Canvas* canvas, Effects* effects);
    // The arrows lead to the next one, in the order of the list.
    void onTurn(std::function<void(uint32_t hero)> turned) { m_turned = std::move(turned); }
    void show(const Hero& hero);
    void setVisible(bool visible);
    void showPosts(bool shown);
    // Nobody else is shown for a second: an answer is on its way.
    void lockArrows();

private:
    Hero* hero() const;
    void showExperience(const Hero& hero);
    void showPromotion(const Hero& hero);
    void fillPosts(const Hero& hero);
    void turn(bool forward);
    void promote();
    void lock(D_Image* picture);
    void goToPost(const std::string& icon);

    FormBase* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    Effects* m_effects = nullptr;
    std::function<void(uint32_t)> m_turned;
    uint32_t m_hero = 0;
};
