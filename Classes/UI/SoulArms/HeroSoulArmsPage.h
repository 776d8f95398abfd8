// The page of the heroes' window for soul arms: the one that the hero wears, or one that he could get.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/PagedText.h"

class BaseFrame;
class D_Canvas;
class Hero;

class HeroSoulArmsPage {
public:
    // `page`: the canvas of this page in the layout of the heroes' window.
    void attach(BaseFrame* frame, D_Canvas* page);
    // Null hides the page.
    void show(const Hero* hero);

private:
    void _refreshSoulArms_Base(const Hero& hero);  // shows a hero without a soul arm
    void _refreshSoulArms_Info(const Hero& hero);  // shows a hero who wears a soul arm
    // Gets the offered soul arm for the player. If the player already has it, gives it to the hero.
    void _SoulArms_GetClick() const;

    D_Canvas* m_page = nullptr;
    uint32_t m_hero = 0;     // the hero's object id
    uint16_t m_offered = 0;  // the soul arm that the hero could get; 0: none
    PagedText m_text;        // the text about the soul arm's skill
};
