// What a race's guardian gives at a level: combat values for its heroes, an advantage over another race, and
// a skill. The camp's window and its preview show these three panels, "Info_1" to "Info_3".
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "Classes/UI/Base/PagedText.h"

class D_Canvas;
struct T_HeroCampLvlInfo;

enum CampPanel { CampStrength = 1, CampSuppression = 2, CampSkill = 3 };  // numbered as in the layout

class CampPanels {
public:
    // `canvas` holds the panels.
    void attach(D_Canvas* canvas);
    void show(CampPanel panel);  // hides the other panels
    void fill(const T_HeroCampLvlInfo& level);

    // Returns the level of one panel. Each level of the guardian raises one of the three panels.
    static int levelOf(const T_HeroCampLvlInfo& level, CampPanel panel);
    static uint32_t titleOf(CampPanel panel);  // a text id

private:
    D_Canvas* canvasOf(CampPanel panel) const { return m_panels[size_t(panel - CampStrength)]; }

    std::array<D_Canvas*, CampSkill> m_panels{};
    PagedText m_skill;  // the skill's description
};
