#include "Classes/Logic/scene/map/NormalMap.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/IScrollView.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

using namespace engine;

NormalMap::NormalMap() {
    auto scroll = Ptr<IScrollView>::adopt(new IScrollView(Director::winSize()));
    m_scroll = scroll.get();
    addChild(m_scroll);
    m_background = Node::create();
    m_scroll->getContainer()->addChild(m_background);
    m_scroll->setDelegate(this);
    setTouchEnabled(true);
    schedule(bind(this, &NormalMap::CheckContinueTouch));
}

// --- What is shown

bool NormalMap::SetMap(const MapInfo& map, const tinyxml2::XMLDocument* description, bool loadAll) {
    const Row root(description ? description->RootElement() : nullptr);
    const Row images = root.child("Images"), first = images.child();
    MapGrid grid;
    for (Row row : root.child("Areas")) {
        AreaInfo area;
        row.read({{"Id", &area.Id},
                  {"MapBaseType", &area.MapBaseType},
                  {"MapBaseScale", &area.MapBaseScale},
                  {"CellX", &area.CellX},
                  {"CellY", &area.CellY},
                  {"CellWidth", &area.CellWidth},
                  {"CellHeight", &area.CellHeight},
                  {"PositionX", &area.PositionX},
                  {"PositionY", &area.PositionY}});
        if (!grid.addArea(area)) log("map %d: area %d has no cells", map.id, area.Id);
    }
    const Size size{float(first.i32("MapWidth")), float(first.i32("MapHeigth"))};
    const int sceneWidth = first.i32("SceneWidth");
    const bool measured = size.width > 0 && size.height > 0 && sceneWidth > 0;
    if (!grid.GetAreaInfo(0) || (map.kind != MapKind::Images && !measured)) {
        log("map %d: the description lacks area 0 or a size", map.id);
        return false;
    }
    if (map.kind != MapKind::Images && map.kind != MapKind::Blocks) {
        NOT_BUILT("NormalMap::ShowMap_Type2");
        return false;
    }

    m_map = map;
    m_grid = std::move(grid);
    m_pieces.clear();
    m_background->removeChildren();
    m_ground = {};
    m_heldTouch = {};
    if (map.kind == MapKind::Images) {
        showImages(images);
    } else {
        m_size = size;
        const float window = Director::winSize().width / float(sceneWidth);
        m_scroll->setZoomLimit(first.f32("MaxZoom") * window);
        m_scroll->setMaxScale(first.f32("MaxScale") * window);
        m_heldTouch = {first.f32("ContinueTouchLive"), first.f32("ContinueTouchInterval"),
                       first.f32("DoubleTouchInterval")};
        m_ground = {
            std::max(0, first.i32("width")),
            std::max(0, first.i32("height")),
            {first.i32("BlockWidth") * first.f32("ScaleX"), first.i32("BlockHeight") * first.f32("ScaleY")},
            first.f32("ScaleX"),
            first.f32("ScaleY"),
            first.text("FileName")};
        if (loadAll) LoadMap(GetMapCount());
    }

    for (Node* old : m_covers) old->remove();
    m_covers.clear();
    if (int mask = images.i32("MengBanId"); mask > 0)
        cover(formatText("map/MengBan%d.png.pvr.ccz", mask), 1, false);
    if (images.has("background")) cover(images.text("background"), -1, true);

    const Size window = Director::winSize();
    m_scroll->setContentSize(m_size);
    // The map covers the window, however small it is.
    if (m_size.width > 0 && m_size.height > 0)
        m_scroll->setMinScale(std::max(window.width / m_size.width, window.height / m_size.height));
    m_scroll->setZoomScale(m_scroll->getZoomScale());
    m_scroll->setContentOffset(m_scroll->getContentOffset());
    return true;
}

void NormalMap::showImages(const Row& images) {
    m_size = {};
    for (Row row : images) {
        Sprite* picture = Sprite::create(row.text("FileName"));
        const Point at{float(row.i32("x")), float(row.i32("y"))};
        picture->setAnchor({0, 0});
        picture->setPosition(at);
        m_background->addChild(picture);
        m_size.width = std::max(m_size.width, at.x + picture->getContentSize().width);
        m_size.height = std::max(m_size.height, at.y + picture->getContentSize().height);
    }
}

// A picture as large as the window, which doesn't scroll.
void NormalMap::cover(const std::string& file, int z, bool keepsShape) {
    Sprite* picture = Sprite::create(file);
    const Size size = picture->getContentSize(), window = Director::winSize();
    if (size.width <= 0 || size.height <= 0) return;
    const float x = window.width / size.width, y = window.height / size.height;
    picture->setAnchor({0, 0});
    picture->setScale(keepsShape ? std::max(x, y) : x, keepsShape ? std::max(x, y) : y);
    addChild(picture, z);
    m_covers.emplace_back(picture);
}

int NormalMap::LoadMap(int count) {
    const Rect view = GetViewRect();
    for (; count > 0 && int(m_pieces.size()) < GetMapCount(); --count) {
        const int row = int(m_pieces.size()) / m_ground.columns,
                  column = int(m_pieces.size()) % m_ground.columns;
        const Rect place(
            {column * m_ground.block.width, std::max(0.f, m_size.height - (row + 1) * m_ground.block.height)},
            m_ground.block);
        Sprite* picture = Sprite::create(formatText(m_ground.pictures, row, column));
        picture->setAnchor({0, 0});
        picture->setPosition(place.origin);
        picture->setScale(m_ground.scaleX, m_ground.scaleY);
        picture->setVisible(place.intersects(view));
        m_background->addChild(picture);
        m_pieces.push_back({picture, place});
    }
    return int(m_pieces.size());
}

void NormalMap::MapOptimize() {
    const Rect view = GetViewRect();
    for (const Piece& piece : m_pieces) piece.picture->setVisible(piece.place.intersects(view));
}

// --- Camera

void NormalMap::SetZoomScale(float scale, float seconds) {
    m_scroll->moveZoomScale(std::min(scale, m_scroll->getZoomLimit()), seconds);
}

float NormalMap::GetZoomScale() const { return m_scroll->getZoomScale(); }

void NormalMap::CameraMoveTo(int x, int y, float seconds) {
    const Size window = Director::winSize();
    const Point middle{window.width / 2, window.height / 2};
    m_scroll->moveContentOffset(middle - Point{float(x), float(y)} * GetZoomScale(), seconds);
}

Rect NormalMap::GetViewRect() const {
    return {ScenePointToMapPoint({0, 0}), Director::winSize() * (1 / GetZoomScale())};
}

Point NormalMap::ScenePointToMapPoint(Point window) const { return m_scroll->GetTouchePoint(window); }

void NormalMap::SetOffsetStatus(bool locked) {
    if (m_locked && !locked) m_scroll->SotpScroll();
    m_locked = locked;
    m_lockedOffset = m_scroll->getContentOffset();
    m_lockedZoom = GetZoomScale();
    m_scroll->MultiTouchEnable(!locked);
}

void NormalMap::scrollViewDidScroll(ScrollView*) {
    if (m_locked && m_scroll->getContentOffset() != m_lockedOffset)
        m_scroll->setContentOffset(m_lockedOffset);
    else
        MapOptimize();
}

void NormalMap::scrollViewDidZoom(ScrollView*) {
    if (m_locked && GetZoomScale() != m_lockedZoom)
        m_scroll->setZoomScale(m_lockedZoom);
    else
        MapOptimize();
}

// --- Fingers

// A finger that has moved by a hair has still tapped.
bool NormalMap::isPan(Point at) const {
    const float hair = std::max(Director::winSize().width / 64, 5.f);
    return std::abs(int(at.x - m_began.x)) > hair || std::abs(int(at.y - m_began.y)) > hair;
}

bool NormalMap::touchBegan(Touch* touch) {
    m_began = touch->getLocation();
    m_holding = m_heldTouch.live > 0;
    m_left = m_heldTouch;
    const Point at = m_heldAt = ScenePointToMapPoint(m_began);
    m_touchDown(int(at.x), int(at.y));
    return true;
}

void NormalMap::touchMoved(Touch* touch) {
    if (!m_holding) return;
    if (m_left.live <= 0) {
        m_heldAt = ScenePointToMapPoint(touch->getLocation());
    } else if (isPan(touch->getLocation())) {
        m_holding = false;
        SetOffsetStatus(false);
    }
}

void NormalMap::touchEnded(Touch* touch) {
    SetOffsetStatus(false);
    m_holding = false;
    if (isPan(touch->getLocation())) return;
    const Point at = ScenePointToMapPoint(touch->getLocation());
    int area = -1;
    const Point cell = m_grid.GetCellPosition(int(at.x), int(at.y), &area);
    m_touched(area, int(at.x), int(at.y), m_grid.GetNodeByCell(area, int(cell.x), int(cell.y)));
}

void NormalMap::CheckContinueTouch(float dt) {
    if (!m_holding || !m_touched) return;
    if (m_left.live > 0) {
        m_left.live -= dt;
        if (m_left.live > 0) return;
        SetOffsetStatus(true);
        m_untilNext = m_left.interval;
        return;
    }
    if (m_left.untilTwiceAsFast > 0) m_left.untilTwiceAsFast -= dt;
    m_untilNext -= dt;
    if (m_untilNext > 0) return;
    m_untilNext = m_left.untilTwiceAsFast > 0 ? m_left.interval : m_left.interval / 2;
    m_touched(0, int(m_heldAt.x), int(m_heldAt.y), nullptr);
}
