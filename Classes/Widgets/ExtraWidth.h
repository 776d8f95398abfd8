// How windows use the width of a phone that is longer than 16:9. One whose layout says Wide="1" takes most of what
// lies free beside it, and shares it among its controls. The large ones grow as well, and the small ones keep the
// margins at their sides alike. Equal ones that stand side by side stay together, as tabs and cards do; with a part
// of the growth each, they fill it. Pictures and texts stay with their neighbours, on the side where they stand;
// those of a button in its middle. Grow="0.5" says how much of it a control takes instead, and Side="0.5" how much of
// the rest lies at its left.
#pragma once

#include <utility>

#include "Classes/Data/Row.h"

class ExtraWidth {
public:
    // What there is for a window; 0 on all other screens. All lengths are in pixels.
    static float ofWindow();

    // Of a control whose parent is by so much wider than its file says. The row holds it and its neighbours.
    ExtraWidth(const Row& element, const Row& parent, float parentWidth, float extra, bool inButton);

    // A control of this width, or of this part of its parent, grows by own().
    float of(float width);
    void ofPart(double part) { m_own = float(m_extra * part); }
    float own() const { return m_own; }

    // Its left edge, by where the file wants the left or the right one.
    float fromLeft(float x, float width) const;
    float fromRight(float right, float width) const;

private:
    float leftOf(const Row& element, float width) const;
    bool hasPaneBeside(float width) const;
    float side(float x, float width) const;
    float sideOfGroup(float x, float width) const;
    std::pair<float, float> group(float x, float width) const;
    Row pictureAt(float edge, int alignment) const;
    bool isEqual(const Row& neighbour) const;

    Row m_element, m_parent;
    float m_before, m_extra, m_own = 0;
    bool m_inButton, m_isText = false, m_isCanvas = false;
};

// A face of its own, or a picture of one beneath everything.
bool isButton(const Row& element);
