// The partner's way out of a report, share_exit.xml: leave it, or show it around first.
#pragma once

#include <functional>

class BaseFrame;
class D_Canvas;

void attachShareExit(BaseFrame* report, D_Canvas* exits, std::function<void()> leave,
                     std::function<void()> share);
