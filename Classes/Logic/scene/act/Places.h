// Where the fighters of a melee are best seen: each beside the others, as near as that allows to where the battle
// has him, and before a house rather than behind it. Who has a place keeps it while he can, so that a crowd
// stands still.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/Geometry.h"

class INode;
class NormalMap;
struct NodeInfo;

// How much larger than elsewhere somebody is drawn in a fight.
float sizeInFight(const NodeInfo& kind);

class Places {
public:
    explicit Places(const NormalMap& map) : m_map(map) {}

    struct Wish {
        engine::Point home;   // as near to this as lets him be seen,
        engine::Point drawn;  // and to where he is seen now
        engine::Point had;    // his last place
        bool keeps;           // that one, while it is free
        bool looksAround = true;
    };
    // Those who matter most choose first.
    engine::Point take(const INode& fighter, const Wish& wish);
    bool isInHouse(engine::Point at, int widerThan = 0) const;

private:
    // What of somebody is seen: so far to both sides of his feet, so high, and of which his neighbours may
    // hide the lower part.
    struct Figure {
        float half, height, legs;
        bool flies = false;  // before everybody
    };
    struct Taken {
        engine::Point at;
        Figure figure;
    };
    static Figure figureOf(const INode& fighter);
    std::optional<engine::Point> nearest(const Wish& wish, const Figure& figure, float reach,
                                         float room) const;
    bool isFree(engine::Point at, const Figure& figure, float room) const;
    // In map units that he would walk for a better place.
    float hiddenByHouse(engine::Point at, const Figure& figure) const;
    float acrossWalls(engine::Point home, engine::Point at) const;

    const NormalMap& m_map;
    std::vector<Taken> m_taken;
};
