// Makes bars for the map, such as those for the health of heroes, and reuses them.
#pragma once

#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/Pool.h"

class ProgressManager {
public:
    static ProgressManager* Instance();

    // Return a bar of this size without a parent. A reused one still has its old pictures and colours.
    D_Progress* Create(float width, float height);
    D_ProgressEx* CreateEx(float width, float height);
    // Remove a bar from its parent, and keep it for a later `Create` or `CreateEx`.
    void Destory(D_Progress* bar) { m_bars.giveBack(bar); }
    void DestoryEx(D_ProgressEx* bar) { m_barsEx.giveBack(bar); }

private:
    Pool<D_Progress> m_bars;
    Pool<D_ProgressEx> m_barsEx;
};
