// Records the sounds of taps.
#pragma once

#include <vector>

#include "Classes/Widgets/D_Control.h"

// The members are static, since `g_playClick` is a plain function.
struct Clicks {
    Clicks() {
        heard.clear();
        g_playClick = [](int sound) { heard.push_back(sound); };
    }
    ~Clicks() { g_playClick = before; }
    void (*before)(int) = g_playClick;
    static inline std::vector<int> heard;
};
