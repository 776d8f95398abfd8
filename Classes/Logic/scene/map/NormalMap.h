// A map on the screen: its ground, its cells, its camera, and the fingers on it.
#pragma once

#include <string>
#include <vector>

#include <tinyxml2.h>

#include "Classes/Logic/scene/map/MapGrid.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Callback.h"
#include "engine/scene/Layer.h"
#include "engine/views/ScrollView.h"

class AreaBase;
class IScrollView;
class Row;

class NormalMap : public engine::Layer, public engine::ScrollViewDelegate {
public:
    // The area or -1, the point on the map, and who stands there or null.
    using TouchEvent = engine::Callback<void(int area, int x, int y, INode* node)>;

    NormalMap();

    // Puts this map in the place of the one before; false, and all as it was, for a description that can't be
    // shown.
    bool SetMap(const MapInfo& map, const tinyxml2::XMLDocument* description, bool loadAll);
    int GetMapId() const { return m_map.id; }  // -1 without one
    int GetMapWidth() const { return int(m_size.width); }
    int GetMapHeight() const { return int(m_size.height); }
    MapGrid& grid() { return m_grid; }

    // The ground's pieces: how many there are; makes some more and answers how many are there by now.
    int GetMapCount() const { return int(m_ground.size()); }
    int LoadMap(int count);
    // The plates under an area's buildings; null for an area that isn't on the map.
    AreaBase* ShowArea(int area);
    // One node that lies on the ground, its origin in the middle of the first area. Another takes its place.
    void AddAreaBase(engine::Node* node);
    void RemoveAreaBase();

    // Never nearer than the map's zoom limit.
    void SetZoomScale(float scale, float seconds);
    float GetZoomScale() const;
    // Brings a point of the map to the middle of the window, as far as the map reaches.
    void CameraMoveTo(int x, int y, float seconds);
    engine::Rect GetViewRect() const;
    // While locked, neither fingers nor a running glide move the map.
    void SetOffsetStatus(bool locked);
    engine::Point ScenePointToMapPoint(engine::Point window) const;

    // A finger held still taps again and again, on maps that want it.
    void SetTouchEvent(const TouchEvent& event) { m_touched = event; }
    void SetTouchDownEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchDown = event; }

    void registerWithTouchDispatcher() override { engine::TouchDispatcher::add(this, 1, false); }
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void scrollViewDidScroll(engine::ScrollView*) override;
    void scrollViewDidZoom(engine::ScrollView*) override;

private:
    // A picture of the ground that is made when its turn comes.
    struct GroundPiece {
        std::string picture;  // empty: a tile
        engine::Rect cut;     // of the tiles' picture
        engine::Point at, anchor;
        float scaleX = 1, scaleY = 1;
        engine::Size covers;  // hidden while this is out of view; empty: always there
    };
    struct Piece {
        engine::Node* picture;
        engine::Rect place;
    };
    struct HeldTouch {
        float live = 0;  // seconds until it taps by itself; 0: never
        float interval = 0, untilTwiceAsFast = 0;
    };
    void showImages(const Row& images);
    void layBlocks(const Row& image);
    void layTiles(const Row& image, const Row& others);
    void cover(const std::string& picture, int z, bool keepsShape);
    void MapOptimize();
    void CheckContinueTouch(float dt);
    bool isPan(engine::Point at) const;

    MapInfo m_map;
    MapGrid m_grid;
    engine::Size m_size;
    std::vector<GroundPiece> m_ground;
    size_t m_loaded = 0;
    std::vector<Piece> m_pieces;
    std::vector<engine::Ptr<engine::Node>> m_covers;
    IScrollView* m_scroll = nullptr;       // a child
    engine::Node* m_background = nullptr;  // below it
    engine::Node* m_tiles = nullptr;       // below that, on maps of tiles
    std::map<int, AreaBase*> m_plates;     // there too
    engine::Ptr<engine::Node> m_areaBase;

    TouchEvent m_touched;
    engine::Callback<bool(int, int)> m_touchDown;
    engine::Point m_began;  // in the window
    bool m_holding = false;
    HeldTouch m_heldTouch, m_left;
    float m_untilNext = 0;
    engine::Point m_heldAt;  // on the map

    bool m_locked = false;
    engine::Point m_lockedOffset;
    float m_lockedZoom = 1;
};
