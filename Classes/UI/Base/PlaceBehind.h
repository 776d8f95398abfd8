// Places controls beside texts, such as a number after a title. "After" and "before" follow the direction in
// which the player's language is read.
#pragma once

#include "engine/base/Geometry.h"

class D_Control;
class D_Label;

// Places `control` after the last letter of a text, or after a picture. `gap` is in units of layouts.
void placeBehind(D_Control* previous, D_Control* control, float gap);

// Places `control` before a centred text, so that it begins `distance` before the first letter, in units of
// layouts.
void placeBefore(D_Label* text, D_Control* control, float distance);

// Places a control at this distance from the side of its canvas where reading begins, in units of layouts.
void placeFromStart(D_Control* control, float distance);

// The X position of a control at this distance from the side where reading begins; both in pixels.
float xFromStart(const D_Control* control, float distance);

// Turns a distance in reading direction into one along the X axis: negative in Arabic.
float onwards(float way);

// The position that the layout gives to a control which code moves. Create it in `_initUI`. If the player
// changes to a language that is read in the other direction, the position is mirrored, as the layout is.
class LayoutPosition {
public:
    LayoutPosition() = default;
    LayoutPosition(const D_Control* control);

    engine::Point at() const;
    float x() const { return at().x; }
    operator engine::Point() const { return at(); }

private:
    engine::Point m_place;       // the position when this object was made
    float m_otherX = 0;          // X if the layout is mirrored
    bool m_rightToLeft = false;  // whether `m_place` is for a language that is read from right to left
};
