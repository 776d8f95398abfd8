// Hides a node, such as a whole map, tile by tile towards the top right, and so shows what is behind it.
#pragma once

#include "engine/actions/Action.h"

namespace engine {

// The node stays hidden until its mask is removed, as by `TilesOff`.
class TileFade : public FiniteAction {
public:
    static TileFade* create(float seconds, int columns, int rows);
    ~TileFade() override;
    void start(Node* target) override;
    void update(float t) override;

private:
    struct Tiles;
    TileFade(float seconds, int columns, int rows);
    int m_columns, m_rows;
    Ptr<Tiles> m_tiles;
};

// Shows the node whole again.
class TilesOff : public FiniteAction {
public:
    static TilesOff* create() { return autoreleased(new TilesOff); }
    void start(Node* target) override;
    void update(float) override {}
};

}  // namespace engine
