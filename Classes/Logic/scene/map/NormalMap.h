// A map on the screen: its ground and cells, who stands and walks on it, its camera, and the fingers on it.
#pragma once

#include <string>
#include <vector>

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/map/MapGrid.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "Classes/Logic/scene/map/ShadowBase.h"
#include "engine/base/Callback.h"
#include "engine/scene/Layer.h"
#include "engine/views/ScrollView.h"

class AreaBase;
class DataFile;
class IScrollView;
class Row;

class NormalMap : public engine::Layer, public engine::ScrollViewDelegate {
public:
    // The area or -1, the point on the map, and who stands there or null.
    using TouchEvent = engine::Callback<void(int area, int x, int y, INode* node)>;

    NormalMap();
    ~NormalMap() override;

    // Puts this map in the place of the one before; false, and all as it was, for a description that can't be
    // shown.
    bool SetMap(const MapInfo& map, const DataFile* description, bool loadAll);
    // The same under the feet of all who are there: they keep their cells. False also for the map that it is.
    bool ChangeMap(const MapInfo& map, const DataFile* description, bool loadAll);
    int GetMapId() const { return m_map.id; }  // -1 without one
    int GetMapWidth() const { return int(m_size.width); }
    int GetMapHeight() const { return int(m_size.height); }
    MapGrid& grid() { return m_grid; }
    const MapGrid& grid() const { return m_grid; }

    // The ground's pieces: how many there are; makes some more and answers how many are there by now.
    int GetMapCount() const { return int(m_ground.size()); }
    int LoadMap(int count);
    // The ground lies in this light. Who stands on it has his own.
    void SetGroundLight(engine::Color3 light);

    // --- Who is there. Within the frame's walk over the nodes, additions and removals wait for its end.

    // Where it is placed already. A speed above 0 becomes its base speed, in map units a second.
    void AddNode(INode* node, NodeData* data = nullptr, int layer = LayerByPosition, float speed = 0);
    // With its body's first cell at (column, row). False, and it isn't there, when its cells aren't free.
    bool AddNodeToCell(int area, int column, int row, INode* node, NodeData* data);
    // Plays a status of another node once, at a place, and takes it away again.
    INode* PlayOnce(int node, int status, engine::Point at, int layer = LayerByPosition);
    // To other cells of its area. Where they aren't free it is shown there all the same, but holds no cells.
    bool ReplaceNode(INode* node, int column, int row);
    bool ReplaceNodeByData(NodeData* data, int column, int row) {
        return ReplaceNode(GetNodeByData(data), column, row);
    }
    // Also ends its animation and takes its record, shadow and plate from it. False when it isn't there.
    virtual bool RemoveNode(INode* node);
    bool RemoveNodeByData(NodeData* data) { return RemoveNode(GetNodeByData(data)); }
    virtual void ClearNode();
    static INode* GetNodeByData(const NodeData* data) { return data ? data->GetNode() : nullptr; }
    template <class F>
    void ForeachNode(F&& f) {
        for (const auto& node : nodes()) f(node.get());
    }
    std::vector<engine::Ptr<INode>> nodes() const;  // those drawn first come first

    // Its place in the drawing order, by its layer and where it is now.
    void ResetNodeLayer(INode* node, int layer);
    // After somebody who walks has been put elsewhere: order and shadow follow.
    void PlaceNode(INode* node) { placeNode(node, node->getPosition()); }
    void ReorderNode(INode* node, int z);
    // The shadow goes along when its node is moved by hand.
    void ShowNodeShadow(INode* node) { shadowsOf(node).AddShadow(node); }
    void RemoveNodeShadow(INode* node) { shadowsOf(node).RemoveShadow(node); }
    void ReplaceShadow(INode* node) { shadowsOf(node).ReplaceShadow(node, node->getPosition()); }
    // Shadow and plate.
    void RemoveNodeBase(INode* node);

    // The signs and ornaments that the map's description lists.
    void ShowMapNode();
    void RemoveMapNode();
    INode* GetMapNode(int id) const;

    // The cell that a node stands on or jumps to.
    engine::Point GetNodeCellPostion(const INode* node) const;
    // Somewhere on the road around a building.
    virtual engine::Point GetRandomCellByNode(const INode* node) const;
    engine::Point GetRandomPositionByNode(const INode* node) const;
    // Whether a stands on b's ground.
    bool NodesIsOverlapped(const INode* a, const INode* b) const;

    // What a building with this description covers when its body begins at a cell.
    static CellBlock blockOf(const INode* node, int column, int row);
    // The hit test of taps.
    static bool NodeTouched(INode* node, engine::Point map);
    // By the ground under a point, or by whose picture is there. The area, or -1 beside all of them, and the
    // cell.
    INode* GetNodeByPoint(engine::Point map, engine::Point* cell = nullptr, int* area = nullptr) const;
    INode* GetNodeByNodeSize(engine::Point map, engine::Point* cell = nullptr, int* area = nullptr) const;

    // Everything that scrolls.
    engine::Node* GetContentNode() const;
    // The plates under an area's buildings; null for an area that isn't on the map.
    AreaBase* ShowArea(int area);
    // One node that lies on the ground, its origin in the middle of the first area. Another takes its place.
    void AddAreaBase(engine::Node* node);
    void RemoveAreaBase();

    // Never nearer than the map's zoom limit.
    void SetZoomScale(float scale, float seconds);
    // So near that the map is as wide as so many windows.
    float zoomToWindows(float windows) const;
    float GetZoomScale() const;
    // Brings a point of the map to the middle of the window, as far as the map reaches.
    void CameraMoveTo(int x, int y, float seconds);
    void lookAt(engine::Point middle, float zoom, float seconds);
    // The nearest place from which a view of this size shows the land, and only a little of the fog around it. Its
    // lowest part may be hidden by something.
    engine::Point onLand(engine::Point middle, engine::Size view, float hidden = 0) const;
    engine::Rect GetViewRect() const;
    // While locked, neither fingers nor a running glide move the map.
    void SetOffsetStatus(bool locked);
    engine::Point ScenePointToMapPoint(engine::Point window) const;
    engine::Point MapPointToScenePoint(engine::Point map) const;
    // The middle of a cell of the first area, in the window.
    engine::Point GetScenePoint(int column, int row) const;

    // A finger held still taps again and again, on maps that want it.
    void SetTouchEvent(const TouchEvent& event) { m_touched = event; }
    // True: the finger is held for something else than tapping.
    void SetTouchDownEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchDown = event; }
    // On the stage and off it again; and each frame on it, before anybody moves.
    void SetEnterEvent(const engine::Callback<void(NormalMap*)>& event) { m_entered = event; }
    void SetExitEvent(const engine::Callback<void(NormalMap*)>& event) { m_left = event; }
    void SetEnterFrameEvent(const engine::Callback<void(float)>& event) { m_frame = event; }
    void SetAccelerateEvent(const engine::Callback<void(float x, float y)>& event) { m_accelerate = event; }

    void registerWithTouchDispatcher() override { engine::TouchDispatcher::add(this, 1, false); }
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    void scrollViewDidScroll(engine::ScrollView*) override;
    void scrollViewDidZoom(engine::ScrollView*) override;
    void didAccelerate(float x, float y) override { m_accelerate(x, y); }
    void onEnter() override;
    void onExit() override;

protected:
    // Puts a node where it would stand with its body at a cell; whether it may stand there.
    bool standAt(int area, int column, int row, INode* node);
    // The same, with plate and shadow if it may. Without entering the cells it only tries.
    bool _AddNodeToCell2(int area, int column, int row, INode* node, bool enters);
    void AddNodeBase(INode* node);
    // Onto the map, drawn by its drawOrder.
    void _AddNode(INode* node);
    void leaveCells(INode* node);
    // Whether a node hides that point of the ground, as far as its picture reaches.
    bool hidesPoint(const INode* node, engine::Point map) const;
    // Among the ground's pictures, over the plates.
    void addToGround(engine::Node* node) { m_background->addChild(node); }

    // Of fingers that are down together none taps, once one of them has gone anywhere.
    void fingerCame();
    void fingerMoved(const engine::Touch* touch);
    bool isTap(const engine::Touch* touch);
    // True: the scene has taken it.
    bool fingerDown(const engine::Touch* touch);
    void tapped(engine::Point window);
    int fingers() const;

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
        engine::Sprite* picture;
        engine::Rect place;
    };
    struct HeldTouch {
        float live = 0;  // seconds until it taps by itself; 0: never
        float interval = 0, untilTwiceAsFast = 0;
    };
    void clearGround();
    void showImages(const Row& images);
    void planGround(const Row& image, const Row& others);
    void layBlocks(const Row& image);
    void layTiles(const Row& image, const Row& others);
    void coverWindow(const Row& images);
    void cover(const std::string& picture, int z, bool keepsShape);
    void dropGround();
    void MapOptimize();
    bool isPan(const engine::Touch* touch) const;
    void CheckContinueTouch(float dt);
    void repositionSprite(float dt);
    void walk(INode* node, float dt);
    void placeNode(INode* node, engine::Point order);
    int orderAt(engine::Point ground) const;
    int topOrder() const;
    ShadowBase& shadowsOf(const INode* node) const;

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

    engine::Node* m_nodes = nullptr;  // below the scroll view, in front of the background
    ShadowBase *m_lowShadows = nullptr, *m_highShadows = nullptr;
    bool m_updating = false;
    std::vector<engine::Ptr<INode>> m_updated, m_added, m_removed;
    std::map<int, engine::Weak<INode>> m_mapNodes;

    engine::Callback<void(NormalMap*)> m_entered, m_left;
    engine::Callback<void(float)> m_frame;
    engine::Callback<void(float, float)> m_accelerate;
    TouchEvent m_touched;
    engine::Callback<bool(int, int)> m_touchDown;
    bool m_holding = false;
    bool m_panned = false;
    HeldTouch m_heldTouch, m_remaining;
    float m_untilNext = 0;
    engine::Point m_heldAt;  // on the map

    bool m_locked = false;
    engine::Point m_lockedOffset;
    float m_lockedZoom = 1;
};
