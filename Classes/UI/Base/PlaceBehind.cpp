#include "Classes/UI/Base/PlaceBehind.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

void placeBehind(D_Control* previous, D_Control* control, float gap) {
    auto* text = dynamic_cast<D_Label*>(previous);
    const float room = previous->getContentSize().width;
    const float length = (text ? text->getFontContentSize().width : room) + uiScaled(gap);
    if (!IsArial()) return control->setPositionX(previous->getPositionX() + length);
    control->setPositionX(previous->getPositionX() + room - length - control->getContentSize().width);
    // Arabic texts begin at the right edge of their labels.
    for (D_Control* each : {previous, control})
        if (auto* label = dynamic_cast<D_Label*>(each)) label->SetHorizontalAlignment(AlignRight);
}

void placeBefore(D_Label* text, D_Control* control, float distance) {
    const float room = text->getContentSize().width, margin = (room - text->getFontContentSize().width) / 2;
    const float outside = margin - uiScaled(distance);
    control->setPositionX(text->getPositionX() +
                          (IsArial() ? room - outside - control->getContentSize().width : outside));
}

void placeFromStart(D_Control* control, float distance) {
    control->setPositionX(xFromStart(control, uiScaled(distance)));
}

float xFromStart(const D_Control* control, float distance) {
    if (!IsArial() || !control->GetCanvas()) return distance;  // no canvas: not in the layout
    return control->GetCanvas()->getContentSize().width - control->getContentSize().width - distance;
}

float onwards(float way) { return IsArial() ? -way : way; }

LayoutPosition::LayoutPosition(const D_Control* control)
    : m_place(control->getPosition()), m_otherX(m_place.x), m_rightToLeft(IsArial()) {
    if (control->GetCanvas())
        m_otherX = control->GetCanvas()->getContentSize().width - control->getContentSize().width - m_place.x;
}

Point LayoutPosition::at() const { return {m_rightToLeft == IsArial() ? m_place.x : m_otherX, m_place.y}; }
