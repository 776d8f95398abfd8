#include "Classes/UI/Base/PlaceBehind.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

void placeBehind(D_Control* before, D_Control* control, float gap) {
    auto* text = dynamic_cast<D_Label*>(before);
    const float room = before->getContentSize().width;
    const float length = (text ? text->getFontContentSize().width : room) + uiScaled(gap);
    if (!IsArial()) return control->setPositionX(before->getPositionX() + length);
    control->setPositionX(before->getPositionX() + room - length - control->getContentSize().width);
    for (D_Control* each : {before, control})
        if (auto* label = dynamic_cast<D_Label*>(each)) label->SetHorizontalAlignment(AlignRight);
}

void placeBefore(D_Label* text, D_Control* control, float distance) {
    const float room = text->getContentSize().width, margin = (room - text->getFontContentSize().width) / 2;
    const float outside = margin - uiScaled(distance);
    control->setPositionX(text->getPositionX() +
                          (IsArial() ? room - outside - control->getContentSize().width : outside));
}

void placeFromStart(D_Control* control, float distance) {
    if (!control->GetCanvas()) return;  // a stand-in
    const float left = uiScaled(distance);
    const float rest = control->GetCanvas()->getContentSize().width - control->getContentSize().width;
    control->setPositionX(IsArial() ? rest - left : left);
}

float restingX(const D_Control* control, float remembered) {
    if (!IsArial() || !control->GetCanvas()) return remembered;
    return control->GetCanvas()->getContentSize().width - control->getContentSize().width - remembered;
}
