// Makes labels for the map, and reuses them.
#pragma once

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/Pool.h"

class LabelManager {
public:
    static LabelManager* Instance();

    D_Label* Create();  // a reused label still has its old text and colour
    // Removes the label from the map, and stores it for reuse.
    void Destory(D_Label* label) { m_labels.giveBack(label); }

private:
    Pool<D_Label> m_labels;
};
