/*
 * Stores each control's Y position once and places it from there, so calls of lower don't add up:
 * 10, then 20, lowers by 20.
 */
#include "Classes/UI/Base/UpperPart.h"

#include <algorithm>

#include "Classes/Widgets/D_UI.h"

void UpperPart::attach(const D_Canvas* window, const std::vector<std::string>& atLowerEdge) {
    for (const auto& control : window->controls())
        if (std::ranges::find(atLowerEdge, control->GetName()) == atLowerEdge.end())
            m_controls.emplace_back(control.get(), control->getPositionY());
}

void UpperPart::lower(float by) {
    for (auto& [control, height] : m_controls) control->setPositionY(height - uiScaled(by));
}
