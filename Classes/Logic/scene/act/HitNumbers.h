// The numbers that float over those who are hit or healed: one for each, which grows while more follows, and
// in a crowd no more than can be read.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_Label.h"

class HitNumbers {
public:
    // Positive values heal; see HitStyle. Over the bars that are seen, on the map and from below.
    void show(INode* unit, int value, int style, const std::vector<engine::Point>& bars);
    // Each frame.
    void step(float dt);
    void clear();

private:
    enum Kind { Hurt, Heal, Missed };
    struct Number {
        engine::Weak<INode> unit;
        engine::Ptr<D_Label> label;
        Kind kind;
        engine::Point at;     // on the map, where it doesn't lie upon another
        engine::Point above;  // from its bar, which may have to rise
        int64_t sum = 0;
        float silent = 0;  // seconds since the last hit
        float swells = 0;  // how much larger that one has made it
    };
    bool findRoom(const INode* unit, Kind kind, engine::Point& at) const;
    static void write(Number& number, int style);

    std::vector<Number> m_numbers;
};
