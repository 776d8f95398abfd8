// The page of the heroes' window for soul arms: the one that the hero wears, or one that he could get.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/PagedText.h"

class BaseFrame;
class D_Canvas;
class Hero;

class HeroSoulArmsPage {
public:
    void attach(BaseFrame* frame, D_Canvas* page);
    // Null hides the page.
    void show(const Hero* hero);

private:
    void _refreshSoulArms_Base(const Hero& hero);
    void _refreshSoulArms_Info(const Hero& hero);
    void _SoulArms_GetClick() const;

    D_Canvas* m_page = nullptr;
    uint32_t m_hero = 0;
    uint16_t m_offered = 0;  // the soul arm that the hero could get; 0: none
    PagedText m_text;
};
