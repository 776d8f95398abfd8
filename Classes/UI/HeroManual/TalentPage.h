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
    void attach(BaseFrame* frame, const char* canvas);
    void setText();
    void show();
    void showAgain();  // shows the page as the player left it
    void hide();

private:
    enum Source { Talent = 1, Verses = 2, Runes = 3 };

    void select(int32_t skill);
    void turn(int step);
    void showLevel();
    void showSource(Source source);
    const TalentManualInfo* entry() const;  // row of the shown level
    int firstLevel() const;
    int lastLevel() const;

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_ListBox* m_list = nullptr;
    int32_t m_skill = 0;  // the first skill of its family
    int m_level = 0;
    Source m_source = Talent;
    Effects m_chosen;
};
