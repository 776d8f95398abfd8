// A map on the screen: its ground and camera are in NormalMap.cpp, the nodes on it in NormalMapNodes.cpp,
// their movement in NormalMapFrame.cpp, and touches in NormalMapTouches.cpp.
#pragma once

#include <memory>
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
class MapGround;
class Row;

class NormalMap : public engine::Layer, public engine::ScrollViewDelegate {
public:
    // The area or -1, the point on the map, and the node there or null.
    using TouchEvent = engine::Callback<void(int area, int x, int y, INode* node)>;

    NormalMap();
    ~NormalMap() override;

    // Replaces the ground and cells by those of another map. False if its description can't be shown; then
    // nothing changes.
    bool SetMap(const MapInfo& map, const DataFile* description,
                GroundLoading loading = GroundLoading::AtOnce);
    // As `SetMap`, but puts the nodes that were on cells back on them, and moves all others with the main
    // area. Also false if the map is already shown.
    bool ChangeMap(const MapInfo& map, const DataFile* description,
                   GroundLoading loading = GroundLoading::AtOnce);
    int GetMapId() const { return m_map.id; }  // -1: none
    int GetMapWidth() const { return int(m_size.width); }
    int GetMapHeight() const { return int(m_size.height); }
    MapGrid& grid() { return m_grid; }
    const MapGrid& grid() const { return m_grid; }

    // The ground's planned pictures: `GetMapCount` returns how many there are; `LoadMap` adds up to `count`
    // more, and returns how many are loaded.
    int GetMapCount() const;
    int LoadMap(int count);
    // Tints the ground's blocks and the plates under buildings, but not the nodes. `seconds`: how long the light
    // takes to change.
    void SetGroundLight(engine::Color3 light, float seconds = 0);

    // --- Nodes. While a frame updates them, additions and removals wait, except those of `LayerUnderGround`

    // Adds a node at its present position. A speed above 0 becomes its base speed, in map units a second.
    void AddNode(INode* node, NodeData* data = nullptr, int layer = LayerByPosition, float speed = 0);
    // Adds a node whose first cell, without the road, is (column, row). False if its cells aren't free; then
    // it isn't added.
    bool AddNodeToCell(int area, int column, int row, INode* node, NodeData* data);
    // Makes a node, plays one of its statuses once at a point, and removes it.
    INode* PlayOnce(int node, int status, engine::Point at, int layer = LayerByPosition);
    // Moves a node to other cells of its area. False if they aren't free: it is shown there, but takes no
    // cells.
    bool ReplaceNode(INode* node, int column, int row);
    bool ReplaceNodeByData(NodeData* data, int column, int row) {
        return ReplaceNode(GetNodeByData(data), column, row);
    }
    // Removes a node with its shadow and plate, ends its animation and clears its data. False if it isn't on
    // the map.
    virtual bool RemoveNode(INode* node);
    bool RemoveNodeByData(NodeData* data) { return RemoveNode(GetNodeByData(data)); }
    virtual void ClearNode();  // removes all nodes
    static INode* GetNodeByData(const NodeData* data) { return data ? data->GetNode() : nullptr; }
    template <class F>
    void ForeachNode(F&& f) {
        for (const auto& node : nodes()) f(node.get());
    }
    std::vector<engine::Ptr<INode>> nodes() const;

    // Updates the node's drawing order by its position and `layer`, a `NodeLayer`.
    void ResetNodeLayer(INode* node, int layer);
    // Updates drawing order and shadow after a node was moved.
    void PlaceNode(INode* node) { placeNode(node, node->getPosition()); }
    // Draws the node with this order, but doesn't store the order in the node.
    void ReorderNode(INode* node, int z);
    // A node's shadow. `ReplaceShadow` moves it to the node.
    void ShowNodeShadow(INode* node) { shadowsOf(node).AddShadow(node); }
    void RemoveNodeShadow(INode* node) { shadowsOf(node).RemoveShadow(node); }
    void ReplaceShadow(INode* node) { shadowsOf(node).ReplaceShadow(node, node->getPosition()); }
    // Removes a node's shadow, and the paving or grass below it.
    void RemoveNodeBase(INode* node);

    // Show and remove the nodes that the map's description lists.
    void ShowMapNode();
    void RemoveMapNode();
    INode* GetMapNode(int id) const;  // null if the node isn't shown

    // Returns the cell on which a node is, or to which it jumps.
    engine::Point GetNodeCellPostion(const INode* node) const;
    // Return a random cell of the road around a building, and a random point there.
    virtual engine::Point GetRandomCellByNode(const INode* node) const;
    engine::Point GetRandomPositionByNode(const INode* node) const;
    // Whether `a` is on the cells that `b` covers.
    bool NodesIsOverlapped(const INode* a, const INode* b) const;

    // Returns the cells that a node covers, with its road, if its first cell is (column, row).
    static CellBlock blockOf(const INode* node, int column, int row);
    // Whether a tap at a point of the map touches the node's box.
    static bool NodeTouched(INode* node, engine::Point map);
    // Finds the node that covers the cell at a point, or a node that is drawn in front of it there. Sets
    // `cell` to that cell, and `area` to its area. Outside of all areas, `cell` becomes the point itself, and
    // `area` -1. Null if the cell is free.
    INode* GetNodeByPoint(engine::Point map, engine::Point* cell = nullptr, int* area = nullptr) const;
    // Finds a node that covers cells and whose box hides the ground at a point. Sets `cell` to the node's
    // first cell, and `area` to its area. If there is none, returns null and changes neither.
    INode* GetNodeByNodeSize(engine::Point map, engine::Point* cell = nullptr, int* area = nullptr) const;

    // Returns the node that contains all that scrolls.
    engine::Node* GetContentNode() const;
    // Returns the plates under an area's buildings; null for an unknown area.
    AreaBase* ShowArea(int area);
    // Shows a node on the ground, with its origin in the middle of the main area. It replaces the node that
    // was shown by an earlier call.
    void AddAreaBase(engine::Node* node);
    void RemoveAreaBase();

    // Zooms, but not beyond the map's zoom limit.
    void SetZoomScale(float scale, float seconds);
    // Returns the zoom at which the map is as wide as `windows` windows, or the zoom limit if that is less.
    // On long phones, the zoom is computed as for a shorter screen.
    float zoomToWindows(float windows) const;
    float GetZoomScale() const;
    // Moves a point of the map to the middle of the window, as far as the map's edges allow. `lookAt` also
    // zooms.
    void CameraMoveTo(int x, int y, float seconds);
    void lookAt(engine::Point middle, float zoom, float seconds);
    // Returns the nearest middle at which a view of this size shows land, and only a little of the fog around
    // it. `hidden` is the height of a part at the bottom of the view that something covers.
    engine::Point onLand(engine::Point middle, engine::Size view, float hidden = 0) const;
    engine::Rect GetViewRect() const;  // the part of the map in the window
    // While locked, the map neither moves nor zooms.
    void SetOffsetStatus(bool locked);
    engine::Point ScenePointToMapPoint(engine::Point window) const;
    engine::Point MapPointToScenePoint(engine::Point map) const;
    // Returns the position of a cell of the main area in the window.
    engine::Point GetScenePoint(int column, int row) const;

    // Called for taps. On some maps a finger that is held taps again and again, always with the main area and
    // without a node.
    void SetTouchEvent(const TouchEvent& event) { m_touched = event; }
    // Called when a finger touches the map. If the event returns true, this finger doesn't tap while it is
    // held.
    void SetTouchDownEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchDown = event; }
    // Called when the map enters the scene.
    void SetEnterEvent(const engine::Callback<void(NormalMap*)>& event) { m_entered = event; }
    // Called when the map leaves the scene.
    void SetExitEvent(const engine::Callback<void(NormalMap*)>& event) { m_exited = event; }
    // Called each frame, before the map's nodes move.
    void SetEnterFrameEvent(const engine::Callback<void(float)>& event) { m_frame = event; }
    // Called when the device is tilted; `x` and `y` are those of `Layer::didAccelerate`.
    void SetAccelerateEvent(const engine::Callback<void(float x, float y)>& event) { m_accelerate = event; }

    void registerWithTouchDispatcher() override { engine::TouchDispatcher::add(this, 1, false); }
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    void scrollViewDidScroll(engine::ScrollView*) override;
    void scrollViewDidZoom(engine::ScrollView*) override;
    void didAccelerate(float x, float y) override;
    void onEnter() override;
    void onExit() override;

protected:
    // Places a node so that its first cell without the road is (column, row), and returns whether all cells
    // that it covers with its road are free.
    bool standAt(int area, int column, int row, INode* node);
    // As `standAt`, but if the cells are free, it also shows plate and shadow. Without `enters` the cells
    // stay free.
    bool _AddNodeToCell2(int area, int column, int row, INode* node, bool enters = true);
    void AddNodeBase(INode* node);  // shows the node's plate and shadow
    // Adds a node to the map, drawn in the order of its `drawOrder`.
    void _AddNode(INode* node);
    void leaveCells(INode* node);  // frees the cells that the node covers
    // Whether a node hides that point of the ground. The point has to be inside the node's picture.
    bool hidesPoint(const INode* node, engine::Point map) const;
    // Adds a node to the ground, drawn over the plates.
    void addToGround(engine::Node* node) { m_background->addChild(node); }

    // Call these when a finger touches the map, and when it moves or is lifted. If one of several fingers has
    // dragged, none of them taps.
    void fingerCame();
    void fingerMoved(const engine::Touch* touch);
    bool isTap() const { return !m_panned; }
    // Reports a touch to the scene. Returns true if the scene uses it.
    bool fingerDown(const engine::Touch* touch);
    // Reports a tap, with the node at this point.
    void tapped(engine::Point window);
    int fingers() const;  // how many fingers are on the screen
    bool isLocked() const { return m_locked; }

private:
    // A finger that is held taps again and again. All times are in seconds.
    struct HeldTouch {
        float live = 0;  // after this time a finger counts as held; 0: never
        // `interval`: between two of its taps. `untilTwiceAsFast`: until the taps come twice as fast.
        float interval = 0, untilTwiceAsFast = 0;
    };
    // Hides blocks of the ground outside of the window, which needn't be drawn.
    void MapOptimize();
    void clearGround();
    void planGround(const Row& image, const Row& others);
    // Adds pictures in front of and behind the map, which fill the window and don't scroll.
    void coverWindow(const Row& images);
    void cover(const std::string& picture, int z, bool keepsShape);  // adds one of these pictures
    bool isPan(const engine::Touch* touch) const;
    void CheckContinueTouch(float dt);  // lets a finger that is held tap again
    // Called each frame: updates and moves the nodes. `walk` moves one node on its path.
    void repositionSprite(float dt);
    void walk(INode* node, float dt);
    // Updates the drawing order of a node as if it were at `order`, and moves its shadow.
    void placeNode(INode* node, engine::Point order);
    // `orderAt` returns the drawing order of nodes at this point, `topOrder` one that is above all points.
    int orderAt(engine::Point ground) const;
    int topOrder() const;
    static int zOf(const INode* node);  // the z with which the node is drawn among the map's nodes
    ShadowBase& shadowsOf(const INode* node) const;
    // Returns a child of `m_nodes` as an `INode`; null for the layer of shadows among them.
    INode* nodeOf(engine::Node* child) const;

    MapInfo m_map;
    MapGrid m_grid;
    engine::Size m_size;
    std::vector<engine::Ptr<engine::Node>> m_covers;  // pictures of `coverWindow`
    IScrollView* m_scroll = nullptr;                  // a child
    engine::Node* m_background = nullptr;             // a child of the scroll view's container
    std::unique_ptr<MapGround> m_ground;              // the lowest children of `m_background`
    std::map<int, AreaBase*> m_plates;                // children of `m_background`, by area
    engine::Ptr<engine::Node> m_areaBase;             // the node of `AddAreaBase`

    engine::Node* m_nodes = nullptr;  // a sibling of `m_background`, drawn over it
    // Shadows on the ground, and those of nodes that are drawn above all others.
    ShadowBase *m_lowShadows = nullptr, *m_highShadows = nullptr;
    bool m_updating = false;
    // The nodes of a running update, and those to be added and removed after it.
    std::vector<engine::Ptr<INode>> m_updated, m_added, m_removed;
    std::map<int, engine::Weak<INode>> m_mapNodes;  // nodes that `ShowMapNode` has added, by id

    engine::Callback<void(NormalMap*)> m_entered, m_exited;
    engine::Callback<void(float)> m_frame;
    engine::Callback<void(float, float)> m_accelerate;
    TouchEvent m_touched;
    engine::Callback<bool(int, int)> m_touchDown;

    bool m_panned = false;     // one of the fingers that are down has dragged
    bool m_holding = false;    // the finger on the map is held, or will soon count as held
    HeldTouch m_heldTouch;     // the times from the map's description
    HeldTouch m_remaining;     // what is left of the times in `m_heldTouch`
    float m_untilNextTap = 0;  // seconds until the held finger taps again
    engine::Point m_heldAt;    // where the held finger is on the map

    bool m_locked = false;  // whether `SetOffsetStatus` keeps the map at this offset and zoom
    engine::Point m_lockedOffset;
    float m_lockedZoom = 1;
};
