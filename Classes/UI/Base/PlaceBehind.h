// For what goes on where a text ends: a number behind its title, a sign behind a name.
#pragma once

#include "engine/base/Geometry.h"

class D_Control;
class D_Label;

// In the direction in which the player reads: behind a text's last letter, or behind a picture. The gap is in
// units of layouts.
void placeBehind(D_Control* before, D_Control* control, float gap);

// Before a text that stands in the middle of its room: from so far in front of its first letter.
void placeBefore(D_Label* text, D_Control* control, float distance);

// So far from the side of its canvas at which the player begins to read, in units of layouts.
void placeFromStart(D_Control* control, float distance);

// For a row of controls that code sets up: the X of one so many pixels from that side.
float xFromStart(const D_Control* control, float distance);

// A way in the direction in which the player reads.
float onwards(float way);

// Where the layout has put a control that its screen moves, remembered in _initUI. Should the player choose a
// language that is read the other way, it turns with the layout.
class LayoutPosition {
public:
    LayoutPosition() = default;
    LayoutPosition(const D_Control* control);

    engine::Point at() const;
    float x() const { return at().x; }
    operator engine::Point() const { return at(); }

private:
    engine::Point m_place;
    float m_otherX = 0;  // from the other side of its canvas
    bool m_rightToLeft = false;
};
