// Lets windows use the width of phones that are longer than 16:9. A window whose layout has Wide="1" takes
// most of the free width beside it, and divides it among its controls. Large controls grow, too. Small ones
// keep the proportion of the margins at their sides. Equal controls side by side stay together, as tabs and
// cards do; if each takes a part of the extra width, they fill it. Pictures and texts stay with their
// neighbours, at the side where they are; in a button they stay in the middle. Grow="0.5" sets the part of
// the extra width that a control takes, and Side="0.5" the part of the rest that is at its left.
#pragma once

#include <utility>

#include "Classes/Data/Row.h"

// Computes size and position of one control: first `grow` or `growByPart`, then `fromLeft` or `fromRight`.
// All lengths are in pixels.
class ExtraWidth {
public:
    // The extra width of a window; 0 on screens that aren't longer than 16:9.
    static float ofWindow();

    // For a control whose parent is `extra` wider than in its file. `parent` is the element that contains the
    // control and its neighbours.
    ExtraWidth(const Row& element, const Row& parent, float parentWidth, float extra, bool inButton);

    // Computes how much the control grows, and returns it. `width`: its width in the file.
    float grow(float width);
    // Lets the control take `part` of the extra width.
    void growByPart(double part) { m_growth = float(m_extra * part); }
    float growth() const { return m_growth; }  // 0 before these calls

    // Return the control's left edge, given its distance from the parent's left or right edge in the file,
    // and its width after it has grown.
    float fromLeft(float x, float width) const;
    float fromRight(float right, float width) const;

private:
    float leftOf(const Row& element, float width) const;
    bool hasPaneBeside(float width) const;

    // The side at which a control or a row of them stays, given its position in the file: from 0, left, to 1,
    // right.
    float side(float x, float width) const;
    float sideOfRow(float x, float width) const;
    float sideOfText(float x, float width) const;
    float nearerSide(float x, float width, float point) const;

    // The left and right end of the row of equal controls that contains this one.
    std::pair<float, float> rowAround(float x, float width) const;
    bool isEqual(const Row& neighbour) const;
    // The picture at which a text begins or ends, such as the icon of a number; empty if there is none.
    Row pictureAt(float edge, int alignment) const;

    Row m_element, m_parent;
    float m_before;      // the parent's width in its file
    float m_extra;       // how much wider the parent is now than in its file
    float m_growth = 0;  // how much of `m_extra` the control takes
    bool m_inButton;
};

// Whether an element is a button: by its own background or style, or by the background of its first child.
bool isButton(const Row& element);
