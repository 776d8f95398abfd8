#include "Classes/Widgets/LabelManager.h"

LabelManager* LabelManager::Instance() {
    static LabelManager manager;
    return &manager;
}

D_Label* LabelManager::Create() {
    if (D_Label* label = m_labels.take()) {
        label->stopActions();
        label->setScale(1);
        return label;
    }
    auto* label = makeControl<D_Label>(300.f, 80.f);
    label->SetBmpFont("font_1.fnt");
    return m_labels.add(label);
}
