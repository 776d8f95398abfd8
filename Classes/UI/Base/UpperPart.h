// For windows that become lower if they show less: moves their controls down with the upper edge, except
// those at the lower edge.
//
//     m_upper.attach(root, {"OkBtn"});        in _initUI; these stay at the lower edge
//     m_upper.lower(missingRows * RowHeight);  in units of layouts
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"

class UpperPart {
public:
    void attach(const D_Canvas* window, const std::vector<std::string>& atLowerEdge);
    void lower(float by);

private:
    std::vector<std::pair<engine::Ptr<D_Control>, float>> m_controls;  // with their Y positions in the layout
};
