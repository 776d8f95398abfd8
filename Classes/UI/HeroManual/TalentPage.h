// The manual's page about talents: what each does at each level, and how heroes get it.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/Effects.h"

class BaseFrame;
class D_Canvas;
class D_ListBox;
struct TalentManualInfo;

class TalentPage {
public:
    void attach(BaseFrame* frame, const char* canvas);  // `canvas`: the page in the frame's layout
    void setText();                                     // sets the texts that are the same for all talents
    void show();
    void showAgain();  // shows the page as the player left it
    void hide();

private:
    // What a talent comes from, in the order of the cells "CanvasItem1" to "CanvasItem3".
    enum Source { Talent = 1, Verses = 2, Runes = 3 };

    void select(int32_t skill);
    void changeLevel(int step);
    void showLevel();
    void showSource(Source source);
    void showValues(Source source, int32_t skill);
    const TalentManualInfo* entry() const;  // row of the shown level
    int firstLevel() const;
    int lastLevel() const;

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_ListBox* m_list = nullptr;
    int32_t m_skill = 0;  // the selected talent, given by the skill of its first level
    int m_level = 0;
    Source m_source = Talent;
    Effects m_glow;  // glow on the selected talent
};
