// How large things are for the thumbs that tap them, and what stands too close to whatever costs something.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

// All that takes fingers on a screen, those in front last.
class TouchTargets {
public:
    explicit TouchTargets(const D_Canvas* root);
    const std::vector<D_Control*>& all() const { return m_takers; }
    // In design units, through its middle: with the room around it that is its own, and without what others take.
    // Empty when nobody can hit it.
    engine::Size felt(const D_Control* control) const;
    // What pays or can't be undone, and lies closer than a millimetre. Null: nothing.
    const D_Control* costlyNeighbour(const D_Control* control) const;

private:
    const D_Control* at(engine::Point point) const;
    float reach(const D_Control* control, engine::Point from, engine::Point way) const;

    std::vector<D_Control*> m_takers;
};

class Thumbs {
public:
    // Rows of a list, and pages that show the same, count once.
    void measure(const std::string& screen, const D_Canvas* root);
    // What is too small or too close, and how much there is of it on all screens.
    void report() const;

private:
    struct Thing {
        engine::Size size;      // millimetres, on a phone of 2400 x 1080
        std::string neighbour;  // closer than one, though it pays or can't be undone
        float side() const { return std::min(size.width, size.height); }
    };
    std::map<std::string, Thing> m_things;
};
