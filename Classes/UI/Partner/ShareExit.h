// The exit buttons of battle reports in the partner's edition (share_exit.xml): leave the report, or share it
// first.
#pragma once

#include <functional>

class BaseFrame;
class D_Canvas;

void attachShareExit(BaseFrame* report, D_Canvas* exits, std::function<void()> leave,
                     std::function<void()> share);
