// The numbers that float over those who are hit or healed, each in the freest place near him: clear of bars, of
// heroes' faces and of each other where one can help it.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_Label.h"

class HitNumbers {
public:
    using Places = std::vector<engine::Rect>;  // on the map

    // Positive values heal; see HitStyle. Beside what is taken.
    void show(INode* unit, int value, int style, const Places& taken);
    // Each frame.
    void step(float dt);
    void clear();

private:
    struct Number {
        engine::Weak<INode> unit;
        engine::Ptr<D_Label> label;
        bool swells;               // before it fades
        engine::Point at;          // of his bar, on the map
        engine::Point above = {};  // from there
        engine::Point drifts = {};
        float age = 0;  // seconds

        engine::Rect box() const;
    };
    engine::Point freest(Number number, const Places& taken) const;

    std::vector<Number> m_numbers;
};
