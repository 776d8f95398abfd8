// The numbers that float over those who are hit or healed: one for each, which grows while more follows, and
// in a crowd no more than can be read. None lies on another, on a bar or on a hero's face.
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
    void step(float dt, const Places& taken);
    void clear();

private:
    enum Kind { Hurt, Heal, Missed };
    struct Number {
        engine::Weak<INode> unit;
        engine::Ptr<D_Label> label;
        Kind kind;
        engine::Point at;            // of his bar, on the map
        engine::Point above, wants;  // from there: where it is seen, and where there is room for it
        float size = 1;
        int64_t sum = 0;
        float silent = 0;  // seconds since the last hit
        float swells = 0;  // how much larger that one has made it

        engine::Rect box(engine::Point from) const;
    };
    bool isCrowded(const INode* unit, Kind kind, engine::Point at) const;
    bool findRoom(Number& number, const Places& taken) const;
    static void write(Number& number, int style);

    std::vector<Number> m_numbers;
};
