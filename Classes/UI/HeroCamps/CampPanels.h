// What the guardian of a folk gives at a level: strength to his heroes, the upper hand over another folk, and
// a skill. The camp's window and its preview show the same three panels, "Info_1" to "Info_3".
#pragma once

#include <array>

#include "Classes/UI/Base/PagedText.h"

class D_Canvas;
struct T_HeroCampLvlInfo;

enum CampPanel { CampStrength = 1, CampSuppression = 2, CampSkill = 3 };

class CampPanels {
public:
    // The canvas that holds them.
    void attach(D_Canvas* canvas);
    void show(CampPanel panel);  // only this one
    void fill(const T_HeroCampLvlInfo& level);

    // Each of the three rises at levels of its own.
    static int levelOf(const T_HeroCampLvlInfo& level, CampPanel panel);
    static uint32_t titleOf(CampPanel panel);

private:
    std::array<D_Canvas*, 3> m_panels{};
    PagedText m_skill;
};
