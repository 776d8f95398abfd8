// The gifts for the stars of one valley: a box with the next gift, and a pop-up that lists all.
#pragma once

#include <string>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/InnerPop.h"

class BaseFrame;
class D_Canvas;
struct T_DungenGroup;

class StarGifts {
public:
    static constexpr int Glow = 146;  // the effect around a gift that can be taken
    // The picture of a valley's gift: an open box if it is taken. The first gift has the index 0.
    enum Box { Closed, Open };
    static std::string picture(int index, Box box);

    void attach(BaseFrame* window);  // its layout is DungenMain.xml
    // Shows the box of the highest gift that can be taken. If there is none, shows the box of the next gift
    // in grey.
    void showNext(const T_DungenGroup& valley);
    void showAll(const T_DungenGroup& valley);  // opens the pop-up
    void hideAll() { m_all.hide(); }            // closes it

private:
    D_Canvas* m_window = nullptr;
    InnerPop m_all;
    Effects m_glow;
};
