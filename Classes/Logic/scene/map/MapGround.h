// The pictures of a map's ground. A map has a few images, or blocks (pictures of the same size, in rows), or
// tiles (diamonds of a few kinds). Blocks and tiles are first only planned, and loaded by `load`.
#pragma once

#include <string>
#include <vector>

#include "engine/render/Sprite.h"

class Row;
struct AreaInfo;
namespace engine {
class SpriteBatch;
}

class MapGround {
public:
    // The pictures become children of `parent`, which has to live longer than this object.
    explicit MapGround(engine::Node& parent) : m_parent(parent) {}

    // Removes all children of the parent. Also frees the pictures of blocks if nothing else uses them, since
    // they are large.
    void clear();

    // Each of these three functions reads elements of a map's description. Call `clear`, and then one of
    // them.
    engine::Size showImages(const Row& images);  // shows the images at once, and returns the map's size
    void planBlocks(const Row& image, float mapHeight);
    // Plans tiles that cover the area, and the pictures behind them, which `others` lists.
    void planTiles(const Row& image, const Row& others, const AreaInfo& area);

    int count() const { return int(m_plan.size()); }  // number of planned pictures
    // Loads up to `count` more of the planned pictures, and hides blocks outside of `view`. Returns how many
    // are loaded so far.
    int load(int count, engine::Rect view);

    std::vector<engine::Sprite*> blocks() const;
    void hideBeyond(engine::Rect view);  // hides the blocks outside of `view`

private:
    struct Plan {
        std::string picture;  // file name; empty: a part of the map's tile picture
        engine::Rect cut;     // the part of the tile picture
        engine::Point at, anchor;
        float scaleX = 1, scaleY = 1;
        engine::Size covers;  // size of a block on the map; (0, 0) for other pictures
    };
    struct Block {
        engine::Sprite* picture;
        engine::Rect place;  // on the map
    };

    engine::Node& m_parent;
    std::vector<Plan> m_plan;
    size_t m_loaded = 0;  // how many pictures of `m_plan` are loaded
    std::vector<Block> m_blocks;
    engine::SpriteBatch* m_tiles = nullptr;  // contains all tiles
};
