// Shows an entry of `HelpFrame` or `GrowthPage`: a picture, what can be won, the battle power that it needs,
// the tries that are left, and a button that opens its screen.
#pragma once

#include <functional>
#include <map>

#include "Classes/Net/TasksRecords.h"

class BaseFrame;
class D_Canvas;
class D_Control;
struct T_GuideHelpInfo;  // an entry (Classes/Data/HomeTables.h)

// The tries that are left, by the id of the entry's name.
std::map<int, int> triesLeft(const MSG_RESP_PLAYERBATTLENUMINFO& m);

// Fills an entry; its button calls `go`. Returns whether the player has enough battle power. If so, the
// caller may show how many tries he has left.
bool showGuideEntry(D_Canvas* item, const T_GuideHelpInfo& entry, BaseFrame* screen,
                    std::function<void()> go);

// The bubble with a text about an entry, which a tap on its picture opens.
class GuideTip {
public:
    void attach(D_Canvas* bubble) { m_bubble = bubble; }  // has to be called first
    // Shows the text beside the picture, or hides it if it is already shown.
    void toggle(D_Control* picture, uint32_t text);
    void hide();

private:
    D_Canvas* m_bubble = nullptr;
    uint32_t m_text = 0;  // id of the text that was shown last
};
