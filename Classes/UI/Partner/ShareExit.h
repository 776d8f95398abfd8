// The exit buttons of reports in the partner's edition (share_exit.xml): leave, or tell friends first.
#pragma once

#include <functional>

class BaseFrame;
class D_Canvas;

void attachShareExit(BaseFrame* report, D_Canvas* exits, std::function<void()> leave,
                     std::function<void()> share);
