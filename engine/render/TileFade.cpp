#include "engine/render/TileFade.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

namespace engine {

// What is still shown of each tile, as a mask over the window.
struct TileFade::Tiles : Node {
    int columns, rows;
    float time = 0;  // 0: all tiles are whole; 1: none is left

    Tiles(int columns, int rows) : columns(std::max(1, columns)), rows(std::max(1, rows)) {}

    using Node::draw;
    void draw(Renderer& renderer) override {
        constexpr float shrinking = 0.3f;  // the part of the time in which one tile shrinks
        Size window = Director::winSize(), tile{window.width / float(columns), window.height / float(rows)};
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                // `place` is from 0 at the bottom left, whose tile vanishes first, to 1 at the top right.
                float place = float(column + row) / float(std::max(1, columns + rows - 2));
                // How much of the tile's width and height is left.
                float part = std::clamp((place * (1 - shrinking) + shrinking - time) / shrinking, 0.f, 1.f);
                if (part <= 0) continue;
                float x = (float(column) + 0.5f) * tile.width, y = (float(row) + 0.5f) * tile.height;
                float dx = part * tile.width / 2, dy = part * tile.height / 2;
                renderer.fill({x - dx, y - dy, 2 * dx, 2 * dy});
            }
    }
};

TileFade::TileFade(float seconds, int columns, int rows)
    : FiniteAction(seconds), m_columns(columns), m_rows(rows) {}
TileFade::~TileFade() = default;

TileFade* TileFade::create(float seconds, int columns, int rows) {
    return autoreleased(new TileFade(seconds, columns, rows));
}

void TileFade::start(Node* target) {
    FiniteAction::start(target);
    m_tiles = Ptr<Tiles>::adopt(new Tiles(m_columns, m_rows));
    target->setMask(m_tiles);
}

void TileFade::update(float t) { m_tiles->time = t; }

void TilesOff::start(Node* target) {
    FiniteAction::start(target);
    target->setMask(nullptr);
}

}  // namespace engine
