// Three numbers beside a map, one for each of the player's line-ups there; that of the one in use stands out.
#pragma once

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"

class D_Canvas;

class LineupTabs {
public:
    static constexpr int Count = 3;

    // "CanvasNum1" to "CanvasNum3".
    void attach(D_Canvas* canvas, EType_Team kind);
    void refresh();
    // Takes another one into use, or says that nobody stands in it.
    void choose(int team);

private:
    D_Canvas* m_canvas = nullptr;
    EType_Team m_kind{};
};
