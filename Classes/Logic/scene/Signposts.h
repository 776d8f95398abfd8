// The two choices that appear beside a signpost when it is tapped. Only one signpost has them at a time.
#pragma once

#include <array>

#include "Classes/Logic/Object/INode.h"

class NormalMap;

class Signposts {
public:
    enum class Tap {
        Over,    // the tap needs no further handling
        Opened,  // a screen was opened
        Missed,  // the tap hit no choice, or none were shown; now all are closed
    };
    // Handles a tap at a point of the map. If a choice is there, opens what it offers.
    Tap tapped(NormalMap& map, engine::Point at);

    // Shows the choices of the signpost in an area; false if the area has none.
    bool show(NormalMap& map, int area);
    void close(NormalMap& map);
    INode* choice(int node) const;  // `node`: a `HillChoice`; null if it isn't shown

private:
    int m_area = 0;  // area of the signpost whose choices are shown; 0: none are shown
    std::array<engine::Weak<INode>, 2> m_choices;
};
