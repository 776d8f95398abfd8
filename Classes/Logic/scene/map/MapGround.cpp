#include "Classes/Logic/scene/map/MapGround.h"

#include <algorithm>

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/render/SpriteBatch.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {
constexpr int BehindTilesZ = -4, GroundZ = -3;
}

void MapGround::clear() {
    std::vector<Ptr<Texture>> pictures;
    for (const Block& block : m_blocks) pictures.emplace_back(block.picture->getTexture());
    m_blocks.clear();
    m_plan.clear();
    m_loaded = 0;
    m_tiles = nullptr;
    m_parent.removeChildren();
    for (; !pictures.empty(); pictures.pop_back()) {
        // The number of references to a picture that only the cache and `pictures` use.
        constexpr int unused = 2;
        Texture* picture = pictures.back();
        if (picture && picture->retainCount() == unused) TextureCache::remove(picture);
    }
}

Size MapGround::showImages(const Row& images) {
    Size size;
    for (Row row : images) {
        Sprite* picture = Sprite::create(row.text("FileName"));
        const Point at{float(row.i32("x")), float(row.i32("y"))};
        picture->setAnchor({0, 0});
        picture->setPosition(at);
        m_parent.addChild(picture, GroundZ);
        size.width = std::max(size.width, at.x + picture->getContentSize().width);
        size.height = std::max(size.height, at.y + picture->getContentSize().height);
    }
    return size;
}

// Lists the blocks in rows from the top left. Their file names contain row and column.
void MapGround::planBlocks(const Row& image, float mapHeight) {
    Plan piece;
    piece.scaleX = image.f32("ScaleX");
    piece.scaleY = image.f32("ScaleY");
    piece.covers = {image.i32("BlockWidth") * piece.scaleX, image.i32("BlockHeight") * piece.scaleY};
    // Each block is drawn slightly larger than its place. Otherwise, while the map moves, a black line
    // sometimes flashes up between two of them.
    constexpr float overlap = 1;  // in map units
    piece.scaleX *= 1 + overlap / piece.covers.width;
    piece.scaleY *= 1 + overlap / piece.covers.height;
    for (int row = 0; row < image.i32("height"); ++row)
        for (int column = 0; column < image.i32("width"); ++column) {
            piece.picture = formatText(image.text("FileName"), row, column);
            piece.at = {column * piece.covers.width,
                        std::max(0.f, mapHeight - (row + 1) * piece.covers.height)};
            m_plan.push_back(piece);
            TextureCache::preload(piece.picture);
        }
}

// Lists the tiles line by line from the top corner of the area. Each covers 2 × 2 cells, and shows one of the
// parts of the tile picture, chosen at random.
void MapGround::planTiles(const Row& image, const Row& others, const AreaInfo& area) {
    m_tiles = SpriteBatch::create(image.text("FileName"));
    m_tiles->setPosition(area.PositionX, area.PositionY);
    m_parent.addChild(m_tiles, GroundZ);
    const float width = image.i32("BlockWidth"), height = image.i32("BlockHeight");
    const int side = area.CellX / 2;  // tiles on each side of the area
    const int lines = 2 * side - 1, looks = std::max(1, image.i32("BlockCount"));
    for (int line = 0; line < lines; ++line) {
        const int count = std::min(line + 1, lines - line);
        for (int i = 0; i < count; ++i) {
            Plan tile;
            tile.cut = {float(randomInt() % looks) * width, 0, width, height};
            tile.anchor = {0.5f, 1};
            tile.at = {float((2 * i - count + 1) * area.CellWidth), float((side - line) * area.CellHeight)};
            m_plan.push_back(tile);
        }
    }
    for (Row row : others) {
        Plan piece;
        piece.picture = row.text("FileName");
        piece.anchor = {0, 1};
        piece.at = {float(row.i16("x")), float(row.i16("y"))};
        piece.scaleX = row.f32("ScaleX");
        piece.scaleY = row.f32("ScaleY");
        m_plan.push_back(piece);
    }
}

int MapGround::load(int count, Rect view) {
    for (; count > 0 && m_loaded < m_plan.size(); --count, ++m_loaded) {
        const Plan& piece = m_plan[m_loaded];
        const bool isTile = piece.picture.empty() && m_tiles;
        Sprite* picture =
            isTile ? Sprite::create(m_tiles->getTexture(), piece.cut) : Sprite::create(piece.picture);
        picture->setAnchor(piece.anchor);
        picture->setPosition(piece.at);
        picture->setScale(piece.scaleX, piece.scaleY);
        if (isTile)
            m_tiles->addChild(picture);
        else
            m_parent.addChild(picture, m_tiles ? BehindTilesZ : GroundZ);
        const bool isBlock = piece.covers != Size();
        if (!isBlock) continue;
        m_blocks.push_back({picture, {piece.at, piece.covers}});
        picture->setVisible(m_blocks.back().place.intersects(view));
    }
    return int(m_loaded);
}

std::vector<Sprite*> MapGround::blocks() const {
    std::vector<Sprite*> pictures;
    for (const Block& block : m_blocks) pictures.push_back(block.picture);
    return pictures;
}

void MapGround::hideBeyond(Rect view) {
    for (const Block& block : m_blocks) block.picture->setVisible(block.place.intersects(view));
}
