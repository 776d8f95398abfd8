#include "Classes/Widgets/D_ResImage.h"

#include "Classes/Data/ItemTables.h"

std::function<void(int)> g_explainResource;

D_ResImage::D_ResImage(float width, float height) : D_Image(width, height, CtrlResImage) {
    explainWhenTapped();
}

void D_ResImage::explainWhenTapped() {
    SetClickSound(0);  // in a list only a tap counts, not the finger that drags it
    AppendEvent(EvtClick, this, &D_ResImage::explain);
}

void D_ResImage::SetResID(int resource) {
    m_resource = resource;
    if (const auto* info = itemTables().GetPlayerResInfo(uint8_t(resource))) SetImage(ImgFile, info->Icon);
}

void D_ResImage::explain(D_Control*) {
    if (g_explainResource) g_explainResource(m_resource);
}

D_Control* D_ResImage::Clone() {
    auto* copy = makeControl<D_ResImage>(getContentSize().width, getContentSize().height);
    copy->SetSizeMode(GetSizeMode());
    copy->SetResID(m_resource);
    copy->AttributeClone(this);
    return copy;
}
