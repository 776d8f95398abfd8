// Makes bars for the map, and reuses them.
#pragma once

#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/Pool.h"

class ProgressManager {
public:
    static ProgressManager* Instance();

    // Reused bars still have their old pictures.
    D_Progress* Create(float width, float height);
    D_ProgressEx* CreateEx(float width, float height);
    // Remove a bar from the map, and store it for reuse.
    void Destory(D_Progress* bar) { m_bars.giveBack(bar); }
    void DestoryEx(D_ProgressEx* bar) { m_barsEx.giveBack(bar); }

private:
    Pool<D_Progress> m_bars;
    Pool<D_ProgressEx> m_barsEx;
};
