#include "Classes/UI/Base/PlaceBehind.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

void placeBehind(D_Label* text, D_Control* control, float gap) {
    const float length = text->getFontContentSize().width + uiScaled(gap);
    if (!IsArial()) return control->setPositionX(text->getPositionX() + length);
    const float end = text->getPositionX() + text->getContentSize().width - length;
    control->setPositionX(end - control->getContentSize().width);
    for (D_Control* each : {static_cast<D_Control*>(text), control})
        if (auto* label = dynamic_cast<D_Label*>(each)) label->SetHorizontalAlignment(AlignRight);
}

void placeFromStart(D_Control* control, float distance) {
    const float left = uiScaled(distance);
    const float rest = control->GetCanvas()->getContentSize().width - control->getContentSize().width;
    control->setPositionX(IsArial() ? rest - left : left);
}
