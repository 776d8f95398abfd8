// A map on which buildings can be moved, and new ones can be tried out before they are built. One node at a
// time is selected. It can be dragged in steps of two cells; the tiles under it are green where it fits, else
// red. What fingers do is in ModifyableMapTouches.cpp.
#pragma once

#include "Classes/Logic/scene/map/NodeBase.h"
#include "Classes/Logic/scene/map/NormalMap.h"

class ModifyableMap : public NormalMap {
public:
    ModifyableMap();

    // --- The selected node
    // Selects a node, so that the player can drag it.
    void MoveNodeBegin(INode* node);
    // Deselects the node. With `revert` it returns to the cells that it had before.
    void MoveNodeEnd(bool revert);
    // Ends any move or trial. False if a node had to return to its old cells.
    bool MoveNodeCancel();
    // Call this after the selected node has changed its shape. Returns whether it fits where it is.
    bool ResetMoveNode();
    INode* selected() const { return m_node; }  // also a new node that is tried out; null: none
    void HideArrowTip();
    // Draws another plate under a node, which moves with it; null removes the plate.
    void SetAdditionalBase(INode* node, engine::Node* plate);

    // --- Trying out a new node
    // Shows a new node at (column, row); column -1: in the middle of the window. Returns whether it fits
    // there. With `keep` it stays as soon as it has found free cells. Without `keep` it takes no cells, and
    // stays until `EndTestAddNode` removes it.
    bool TestAddNodeToCell(int area, int column, int row, INode* node, NodeData* data = nullptr,
                           bool keep = false);
    // Returns the node that is tried out; null if there is none.
    INode* trial() const { return m_trial == Trial::None ? nullptr : m_node.get(); }
    // Removes the node that is tried out and returns it; null if there is none.
    engine::Ptr<INode> EndTestAddNode();

    // --- Events for the scene
    using FitsEvent = engine::Callback<void(INode* node, bool fits)>;
    // Called when a finger lifts the selected node from the ground.
    void SetMoveNodeBeginEvent(const engine::Callback<void(INode*)>& event) { m_lifted = event; }
    // Called after each step in which an existing node is dragged.
    void SetNodeMovingEvent(const FitsEvent& event) { m_dragged = event; }
    // Called after each step in which a node that is tried out is dragged.
    void SetTestAddNodeEvent(const FitsEvent& event) { m_tried = event; }
    // Called after each drag, except of a node that is tried out without `keep`; and by `MoveNodeEnd`, then
    // with `finished`. `changed`: whether this places the node on cells, which may be its old ones. After a
    // drag, the scene can set it to false to refuse the cells.
    using MoveEndEvent = engine::Callback<void(INode* node, bool finished, bool& changed)>;
    void SetMoveNodeEndEvent(const MoveEndEvent& event) { m_dropped = event; }
    // Called when the only finger on the map moves, with its position on the map. The map ignores the results
    // of this event and of the next one.
    void SetTouchMoveEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchMoved = event; }
    // Called when this finger is lifted or cancelled, with its position in the window, except when it is
    // lifted while a node is tried out without `keep`.
    void SetTouchUpEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchUp = event; }

    bool RemoveNode(INode* node) override;
    void ClearNode() override;
    // For a node that is being dragged, returns a cell around its last place.
    engine::Point GetRandomCellByNode(const INode* node) const override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    void onExit() override;

private:
    // Whether a point of the map is on the selected node's picture or on its cells.
    bool isTouched(engine::Point map) const;
    // Dragging. `grab` does nothing if the point isn't on the selected node.
    void grab(engine::Point map);
    void drag(engine::Point map);
    void drop();
    void endDrag();
    // Deselects the node, and then reports the tap.
    void deselectByTap(engine::Point window);
    // Puts the node down where it is now. False if it doesn't fit.
    bool putDown();
    // Stores the node's present cells, to which it can return later.
    void rememberCells();
    void deselect();
    // Adds the plate, the line and the arrows of the selected node.
    void showTools();
    // Colours the plate, and lifts a node that doesn't fit over all others.
    void showFits(bool fits);
    void placeAdditionalBase();
    void placeArrows(float);
    // Returns the cell in the middle of the window. If the area isn't there, the camera moves to its middle.
    engine::Point cellInView(const AreaInfo& area);
    // Returns the cell at a point, rounded down to even numbers, and sets `area` to its area (null: isn't
    // needed).
    engine::Point evenCell(engine::Point map, int* area) const;
    // Returns the nearest position at which a building's road begins on even cells, so that buildings are
    // aligned. `block`: the cells that the building covers at (column, row).
    static engine::Point inLine(const CellBlock& block, int column, int row);

    // --- The selected node
    engine::Weak<INode> m_node;
    // True while an existing node is lifted: it has no plate or shadow, and its old cells are still taken.
    bool m_inAir = false;
    bool m_fits = true;
    CellBlock m_held;  // the node's cells, with its road, when it was selected or last put down
    int m_startColumn = 0, m_startRow = 0;  // the first cell of `m_held` without the road

    // Whether the selected node is only tried out.
    enum class Trial {
        None,
        OnlyShown,      // the node takes no cells, and stays until `EndTestAddNode` removes it
        StaysIfItFits,  // the node stays on the first free cells on which it is dropped
    } m_trial = Trial::None;

    static constexpr int NoFinger = -1;
    int m_finger = NoFinger;                   // the only finger on the map
    bool m_dragging = false, m_moved = false;  // `m_moved`: this drag has moved the node
    engine::Point m_grabbed;                   // the cell under the finger, as `evenCell` returns it

    engine::Ptr<NodeBase> m_plate;
    engine::Ptr<ChosenLine> m_line;
    engine::Ptr<MoveArrowTip> m_arrows;
    engine::Point m_corner;  // top corner of the selected node's cells, relative to the node

    // --- The plate of `SetAdditionalBase`, and the node to which it belongs
    engine::Ptr<engine::Node> m_additional;
    engine::Weak<INode> m_additionalOf;

    engine::Callback<void(INode*)> m_lifted;
    FitsEvent m_dragged, m_tried;
    MoveEndEvent m_dropped;
    engine::Callback<bool(int, int)> m_touchMoved, m_touchUp;
};
