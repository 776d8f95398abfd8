// The gifts for the stars of one valley: a box with the next gift, and a pop-up that lists all.
#pragma once

#include <string>

#include "Classes/UI/Base/Effects.h"

class D_Canvas;
struct T_DungenGroup;

class StarGifts {
public:
    static constexpr int Glow = 146;  // the effect around a gift that can be taken
    // The picture of a valley's gift; the first has the index 0.
    static std::string picture(int index, bool taken);

    void attach(D_Canvas* window) { m_window = window; }
    void showNext(const T_DungenGroup& valley);
    void showAll(const T_DungenGroup& valley);
    void hideAll();

private:
    D_Canvas* m_window = nullptr;
    Effects m_glow;
};
