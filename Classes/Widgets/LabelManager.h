// Makes labels for the map, such as the numbers of hits, and reuses them.
#pragma once

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/Pool.h"

class LabelManager {
public:
    static LabelManager* Instance();

    // Returns a label without a parent. A reused one still has its old text, colour and opacity.
    D_Label* Create();
    // Removes a label from its parent, and keeps it for a later `Create`.
    void Destory(D_Label* label) { m_labels.giveBack(label); }

private:
    Pool<D_Label> m_labels;
};
