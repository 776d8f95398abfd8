// The two choices that open beside a signpost when it is tapped. One signpost's at a time.
#pragma once

#include <array>

#include "Classes/Logic/Object/INode.h"

class NormalMap;

class Signposts {
public:
    enum class Tap {
        Over,    // nothing more happens
        Opened,  // a screen
        Missed,  // the choices, which have closed
    };
    Tap tapped(NormalMap& map, engine::Point at);

    // By the area in which the signpost stands; false for areas that have none.
    bool show(NormalMap& map, int area);
    void close(NormalMap& map);
    INode* choice(int node) const;  // by what it looks like; null while it isn't open

private:
    int m_area = 0;  // 0: none is open
    std::array<engine::Weak<INode>, 2> m_choices;
};
