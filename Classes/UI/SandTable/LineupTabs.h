// Three numbered tabs, one for each line-up that the player has for a mode. The line-up in use is
// highlighted.
#pragma once

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"

class D_Canvas;

class LineupTabs {
public:
    static constexpr int Count = 3;

    // `canvas` contains "CanvasNum1" to "CanvasNum3". The screen calls `choose` when the player taps one of
    // them.
    void attach(D_Canvas* canvas, EType_Team kind);
    void refresh();
    // Uses the line-up with this number, from 1, or tells the player that it is empty.
    void choose(int team);

private:
    D_Canvas* m_canvas = nullptr;
    EType_Team m_kind{};
};
