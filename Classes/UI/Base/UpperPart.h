// For windows that are lower when they have less to show: whatever stands above comes down with their upper edge.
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
    std::vector<std::pair<engine::Ptr<D_Control>, float>> m_controls;  // with their resting heights
};
