// A map on which buildings can be moved, and new ones tried out before they are built. One node at a time is
// selected: it can be dragged in steps of two cells, on green tiles where it may stand and red ones elsewhere.
#pragma once

#include "Classes/Logic/scene/map/NodeBase.h"
#include "Classes/Logic/scene/map/NormalMap.h"

class ModifyableMap : public NormalMap {
public:
    ModifyableMap();

    // --- The selected node
    void MoveNodeBegin(INode* node);
    // Settled or not, it is no longer selected. With revert it goes back to where it stood.
    void MoveNodeEnd(bool revert);
    // The same for whatever goes on, trials included. False when that took a move back.
    bool MoveNodeCancel();
    // It has changed its shape where it is: whether it may stand there now.
    bool ResetMoveNode();
    INode* moving() const { return m_node; }
    void HideArrowTip();
    // Another plate under a node, which goes along with it; null takes it away.
    void SetAdditionalBase(INode* node, engine::Node* plate);

    // --- A node that isn't there yet. Column -1: where the player looks. Whether it may stand there.
    // One that keeps its place is there for good as soon as it has found one; any other only tries, until
    // EndTestAddNode takes it away again.
    bool TestAddNodeToCell(int area, int column, int row, INode* node, NodeData* data, bool keep);
    INode* trial() const { return m_trial == Trial::None ? nullptr : m_node.get(); }
    // Null when there is none.
    engine::Ptr<INode> EndTestAddNode();

    // --- What the scene hears
    using FitsEvent = engine::Callback<void(INode* node, bool fits)>;
    void SetMoveNodeBeginEvent(const engine::Callback<void(INode*)>& event) { m_lifted = event; }
    // After every step of a drag: of a node that has been there, and of one that is tried out.
    void SetNodeMovingEvent(const FitsEvent& event) { m_dragged = event; }
    void SetTestAddNodeEvent(const FitsEvent& event) { m_tried = event; }
    // Dropped, or with finished no longer selected. Changed: it comes down on cells, its old ones or others;
    // the scene may refuse new ones.
    using MoveEndEvent = engine::Callback<void(INode* node, bool finished, bool& changed)>;
    void SetMoveNodeEndEvent(const MoveEndEvent& event) { m_dropped = event; }
    // Where the finger is: on the map, and lifted, in the window.
    void SetTouchMoveEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchMoved = event; }
    void SetTouchUpEvent(const engine::Callback<bool(int x, int y)>& event) { m_touchUp = event; }

    bool RemoveNode(INode* node) override;
    void ClearNode() override;
    // Of a node in the air: around the place that it has left.
    engine::Point GetRandomCellByNode(const INode* node) const override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    void onExit() override;

private:
    bool isTouched(engine::Point map) const;
    void grab(engine::Point map);
    void drag(engine::Point map);
    void drop();
    void letGo();
    void tapElsewhere(engine::Point window);
    // On the cells where it is now.
    bool putDown();
    void deselect();
    void showTools();
    void showFits(bool fits);
    void placeAdditionalBase();
    void placeArrows(float);
    engine::Point evenCell(engine::Point map, int* area) const;

    engine::Weak<INode> m_node;
    // In the air: neither plate nor shadow are under it, and its cells are still those that it has left.
    bool m_inAir = false;
    bool m_fits = true;
    CellBlock m_held;
    int m_startColumn = 0, m_startRow = 0;

    enum class Trial { None, Free, Keeps } m_trial = Trial::None;

    static constexpr int NoFinger = -1;
    int m_finger = NoFinger;
    bool m_dragging = false, m_moved = false;
    engine::Point m_grabbed;  // the cell under the finger, even numbers

    engine::Ptr<NodeBase> m_plate;
    engine::Ptr<ChosenLine> m_line;
    engine::Ptr<MoveArrowTip> m_arrows;
    engine::Point m_corner;  // of the selected node's cells, the top one, seen from the node
    engine::Ptr<engine::Node> m_additional;
    engine::Weak<INode> m_additionalOf;

    engine::Callback<void(INode*)> m_lifted;
    FitsEvent m_dragged, m_tried;
    MoveEndEvent m_dropped;
    engine::Callback<bool(int, int)> m_touchMoved, m_touchUp;
};
