// The exit buttons of battle reports in the partner's edition (share_exit.xml): leave, or show friends the
// result first.
#pragma once

#include <functional>

class BaseFrame;
class D_Canvas;

// Sets the texts of the buttons in `exits`, a part of `report`, and what a tap on them calls.
void attachShareExit(BaseFrame* report, D_Canvas* exits, std::function<void()> leave,
                     std::function<void()> share);
