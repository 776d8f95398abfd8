// Lets windows use the width of phones that are longer than 16:9. A window whose layout has Wide="1" takes
// most of the free width beside it, and divides it among its controls. Large controls grow, too. Small ones
// keep the proportion of the margins at their sides. Equal controls side by side stay together, as tabs and
// cards do; if each takes a part of the extra width, they fill it. Pictures and texts stay with their
// neighbours, at the side where they are; in a button they stay in the middle. Grow="0.5" sets the part of
// the extra width that a control takes, and Side="0.5" the part of the rest that is at its left.
#pragma once

#include <utility>

#include "Classes/Data/Row.h"

class ExtraWidth {
public:
    // The extra width of a window; 0 on screens that aren't longer. All lengths are in pixels.
    static float ofWindow();

    // For a control whose parent is `extra` wider than in its file. `parent` is the element that contains the
    // control and its neighbours.
    ExtraWidth(const Row& element, const Row& parent, float parentWidth, float extra, bool inButton);

    // `of` and `ofPart` compute how much the control grows: from its width in the file, or from its part of the
    // parent's width. `own` returns the result, which `fromLeft` and `fromRight` use.
    float of(float width);
    void ofPart(double part) { m_own = float(m_extra * part); }
    float own() const { return m_own; }

    // Return the control's left edge, given its distance from the parent's left or right edge in the file, and
    // its width after it has grown.
    float fromLeft(float x, float width) const;
    float fromRight(float right, float width) const;

private:
    float leftOf(const Row& element, float width) const;
    bool hasPaneBeside(float width) const;
    // The side at which the control, or its group, stays: from 0, left, to 1, right.
    float side(float x, float width) const;
    float sideOfGroup(float x, float width) const;
    // The left and right end of the row of equal controls that contains this one.
    std::pair<float, float> group(float x, float width) const;
    // The picture at which a text begins or ends, such as the icon of a number; empty if there is none.
    Row pictureAt(float edge, int alignment) const;
    bool isEqual(const Row& neighbour) const;

    Row m_element, m_parent;
    // The parent's width in its file, how much wider it is now, and how much this control grows.
    float m_before, m_extra, m_own = 0;
    bool m_inButton, m_isText = false, m_isCanvas = false;
};

// Whether an element is a button: by its own background or style, or by the background of its first child.
bool isButton(const Row& element);
