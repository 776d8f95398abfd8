/*
 * Hands out bars from two pools, one for each type, and makes a new bar only if none is free.
 */
#include "Classes/Widgets/ProgressManager.h"

ProgressManager* ProgressManager::Instance() {
    static ProgressManager manager;
    return &manager;
}

D_Progress* ProgressManager::Create(float width, float height) {
    if (D_Progress* bar = m_bars.take()) {
        bar->ResetSize(width, height);
        return bar;
    }
    auto* bar = makeControl<D_Progress>(width, height);
    constexpr float frame = 8;  // how much smaller than the bar its layers are, in pixels
    bar->SetInsideDist(frame);
    // `add` lists the bar as in use; otherwise `giveBack` would just remove it from its parent and
    // not keep it.
    return m_bars.add(bar);
}

D_ProgressEx* ProgressManager::CreateEx(float width, float height) {
    if (D_ProgressEx* bar = m_barsEx.take()) {
        bar->ResetSize(width, height);
        return bar;
    }
    return m_barsEx.add(makeControl<D_ProgressEx>(width, height));
}
