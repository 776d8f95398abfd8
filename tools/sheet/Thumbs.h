// Measures how large controls are for the thumbs that tap them, and finds those that are too close to others
// which cost something.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

// All controls of a screen that take touches; those in front come last.
class TouchTargets {
public:
    explicit TouchTargets(const D_Canvas* root);
    const std::vector<D_Control*>& all() const { return m_takers; }
    // The size of the area in which a touch reaches the control, in design units, measured through its
    // middle, or beside it if a button covers the middle. It includes free space around the control, but not
    // what other controls cover. Empty if the control can't be tapped.
    engine::Size felt(const D_Control* control) const;
    // A control less than a millimetre away that pays or can't be undone; null if there is none.
    const D_Control* costlyNeighbour(const D_Control* control) const;

private:
    const D_Control* at(engine::Point point) const;
    float reach(const D_Control* control, engine::Point from, engine::Point way) const;

    std::vector<D_Control*> m_takers;
};

class Thumbs {
public:
    // Measures the controls of a screen. Rows of a list, and pages with the same controls, count once.
    void measure(const std::string& screen, const D_Canvas* root);
    // Prints the controls that are too small, or too close to one that pays or can't be undone, and how many
    // there are on all screens.
    void report() const;

private:
    struct Thing {
        engine::Size size;      // millimetres, on a phone of 2400 x 1080
        std::string neighbour;  // a control less than a millimetre away that pays or can't be undone
        float side() const { return std::min(size.width, size.height); }
    };
    std::map<std::string, Thing> m_things;
};
