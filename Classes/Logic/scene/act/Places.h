// Chooses where fighters are drawn: beside each other, as near as possible to their positions in the battle,
// and rather not behind buildings. A fighter keeps his place as long as possible, so that a crowd doesn't
// move all the time.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/Geometry.h"

class INode;
class NormalMap;
struct NodeInfo;

// Returns a unit's size in a battle, as a factor of its usual size.
float sizeInFight(const NodeInfo& kind);

class Places {
public:
    explicit Places(const NormalMap& map) : m_map(map) {}

    struct Wish {
        engine::Point home;   // the place should be near to this point
        engine::Point drawn;  // the fighter is drawn here now: the place should be near to this point, too
        engine::Point had;    // the fighter's last place
        bool keeps;           // keep the last place if it is still free and near enough
        bool looksAround = true;  // false: a soldier also keeps a crowded place
    };
    // Chooses a place that earlier calls have left free; in a dense crowd, places may overlap. Call it for
    // the most important fighters first.
    engine::Point take(const INode& fighter, const Wish& wish);
    // Whether a building that is wider than `widerThan` cells covers the point.
    bool isInHouse(engine::Point at, int widerThan = 0) const;

private:
    // The part of a unit that should be visible: `half` to each side of its feet, and `height` above them.
    // Other units may hide the lower part, `legs`.
    struct Figure {
        float half, height, legs;
        bool flies = false;  // drawn over all others, so that its legs are never hidden
    };
    struct Taken {
        engine::Point at;
        Figure figure;
    };
    static Figure figureOf(const INode& fighter);
    // Returns the best free place within `reach`, if there is one. `room` 1: fighters don't hide each other's
    // figures. With a smaller `room`, they are placed closer by this factor.
    std::optional<engine::Point> nearest(const Wish& wish, const Figure& figure, float reach,
                                         float room) const;
    bool isFree(engine::Point at, const Figure& figure, float room) const;
    // Penalties for bad places, in map units that a fighter would go to avoid them.
    float penaltyBehindHouse(engine::Point at, const Figure& figure) const;
    float penaltyAcrossWalls(engine::Point home, engine::Point at) const;

    const NormalMap& m_map;
    std::vector<Taken> m_taken;
};
