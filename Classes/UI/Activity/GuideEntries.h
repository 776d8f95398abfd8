// What there is to do, as the guide and the page of advice list it: a picture, what may be found there, how
// much battle power it wants, how many tries are left, and the way there.
#pragma once

#include <functional>
#include <map>

#include "Classes/Net/TasksRecords.h"

class BaseFrame;
class D_Canvas;
class D_Control;
struct T_GuideHelpInfo;

// Tries left, by the entry's name.
std::map<int, int> triesLeft(const MSG_RESP_PLAYERBATTLENUMINFO& m);

// Whether he is strong enough; if so, his tries may be counted there.
bool showGuideEntry(D_Canvas* item, const T_GuideHelpInfo& entry, BaseFrame* screen,
                    std::function<void()> go);

// The words behind an entry's picture.
class GuideTip {
public:
    void attach(D_Canvas* bubble) { m_bubble = bubble; }
    // Shows them beside the picture, or hides them if they were shown there.
    void toggle(D_Control* picture, uint32_t text);
    void hide();

private:
    D_Canvas* m_bubble = nullptr;
    uint32_t m_text = 0;
};
