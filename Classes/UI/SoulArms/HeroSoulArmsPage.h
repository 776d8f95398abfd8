// The hero screen's page about his soul arms: those that he wears, or those that he could have.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/PagedText.h"

class BaseFrame;
class D_Canvas;
class Hero;

class HeroSoulArmsPage {
public:
    void attach(BaseFrame* frame, D_Canvas* page);
    // Null hides it.
    void show(const Hero* hero);

private:
    void _refreshSoulArms_Base(const Hero& hero);
    void _refreshSoulArms_Info(const Hero& hero);
    void _SoulArms_GetClick() const;

    D_Canvas* m_page = nullptr;
    uint32_t m_hero = 0;
    uint16_t m_offered = 0;  // that he could have
    PagedText m_text;
};
