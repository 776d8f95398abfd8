// Numbers that float over units that are hit or healed. Each is placed where it covers as few bars, heroes'
// faces and other numbers as possible.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_Label.h"

class HitNumbers {
public:
    using Areas = std::vector<engine::Rect>;  // areas of the map

    // Shows a number: positive values are heals. `style` is a `HitStyle`; `taken`: areas that the number
    // shouldn't cover.
    void show(INode* unit, int value, int style, const Areas& taken);
    // Called each frame.
    void step(float dt);
    void clear();

private:
    struct Number {
        engine::Weak<INode> unit;
        engine::Ptr<D_Label> label;
        bool swells;          // it grows and shrinks before it fades
        engine::Point at;     // position of the unit's bars on the map
        engine::Point above;  // offset from `at`
        engine::Point drift;  // how far the number moves while it fades
        float age = 0;        // seconds

        engine::Rect box() const;
        float fadesFrom() const;  // age at which it begins to fade
    };
    engine::Point freest(Number number, const Areas& taken) const;

    std::vector<Number> m_numbers;
};
