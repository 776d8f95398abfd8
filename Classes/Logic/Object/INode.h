// The base of all figures, buildings and effects that are shown on a map, or on a screen in the same way.
// Classes/Logic/scene/node contains its implementation and all kinds of nodes.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Color.h"
#include "engine/scene/Node.h"

namespace engine {
class Sprite;
}
class INode;
class NodeData;
struct NodeBaseInfo;
struct NodeInfo;
struct NodePlayState;

// Called with the node to which something has happened. The result isn't used.
using NodeEvent = engine::Callback<bool(INode*)>;

// A node's movement along a path. The map updates it.
struct NodeMoveState {
    static constexpr int Nowhere = -9999;  // the coordinates of the target if there is none

    float speedBonus = 0;             // added to 1, which is the normal speed
    float baseSpeed = 0;              // map units a second; 0: the status's own speed
    std::vector<engine::Point> path;  // the next points of the path

    float wait = 0;                        // seconds until it moves on
    float remainingX = 0, remainingY = 0;  // distance to the current point
    float velocityX = 0, velocityY = 0;    // map units a second
    float jumpOffset = 0;                  // current height of a jump
    float jumpHeight = 0;                  // 0: the node walks, and doesn't jump
    float jumpDuration = 0, jumpElapsed = 0;
    int32_t targetX = Nowhere, targetY = Nowhere;

    // Clears the movement to the current point. Speed and the next points are kept.
    void forgetWay();
};

// The order in which nodes are drawn on a map.
enum NodeLayer : int8_t {
    LayerUnderGround = -3,  // together with the pictures of the ground
    LayerByPosition = 1,    // nodes further down on the screen are drawn in front
    LayerAbove = 2,         // in front of all nodes of `LayerByPosition`
    LayerTop = 3,           // in front of `LayerAbove`, too
    LayerAsIs = -99,        // sorted by `drawOrder`
};

// Directions on the screen: a figure with Down looks at the player. Those to the right are drawn as mirrored
// pictures of those to the left.
struct Facing {
    enum { Down, DownLeft, Left, UpLeft, Up, UpRight, Right, DownRight, Count };

    static bool mirrored(int facing) { return facing > Up; }
    // Returns the direction whose pictures show `facing`, perhaps mirrored; Down for -1.
    static int drawn(int facing) {
        if (facing < 0) return Down;
        return mirrored(facing) ? Count - facing : facing;
    }
    // Returns an offset of one unit in a direction; (0, 0) for -1.
    static engine::Point step(int facing);
    // Returns the direction that is nearest to an offset. If there are more or fewer `directions` than the
    // eight above, they are counted in the same order, beginning with Down.
    static int towards(float dx, float dy, int directions = Count);
    // The rotation in degrees with which a picture that points up points in the direction of an offset.
    // Fractions of the offset are ignored.
    static float rotationTo(float dx, float dy);
};

// How an effect moves to its target. The tables of nodes contain some of these numbers.
enum FlightMode : int8_t {
    FlightNone = 0,        // doesn't move
    FlightToTarget = 1,    // moves to the target
    FlightTurret = 2,      // doesn't move, but turns to the target as a whole
    FlightOwn = 3,         // begins at the attacker, and moves by its own code
    FlightFromWeapon = 4,  // moves straight ahead, in the direction in which the attacker looks
    FlightAhead = 5,       // moves straight ahead, in the direction of the attack
};

class INode : public engine::Node {
public:
    INode();
    ~INode() override;

    // --- Picture and animation
    virtual void SetNode(const NodeInfo* info) { m_info = info; }
    const NodeInfo* GetNodeInfo() const { return m_info; }
    NodeBaseInfo footprint() const;  // the cells that it covers; none without a description
    int GetNodeId() const;
    int nodeType() const;  // a `NodeType`

    // Plays the animation of a status. `duration` is its length in seconds; 0: its own length. `shortening`
    // cuts a part of the pauses between frames.
    virtual void Play(int /*status*/) {}
    virtual void Play(int /*status*/, float /*duration*/) {}
    virtual void Play(int /*status*/, float /*duration*/, bool /*loop*/) {}
    virtual void Play(int /*status*/, float /*duration*/, bool /*loop*/, float /*shortening*/) {}
    // Plays the animation once, at its own speed, and then reports its end.
    void playOnce(int status) { Play(status, 0, false); }
    virtual void PlayAndStop(int /*status*/, int /*frame*/, bool /*loop*/) {}  // shows `frame` at the end
    virtual void stop() {}
    virtual void stopAt(int /*frame*/) {}
    int GetStatus() const { return m_status; }  // -1: no status. `ActionType` lists the statuses of figures
    // Plays a status from the beginning, even if it is already playing.
    void Replay(int status) {
        constexpr int unlikeAll = -999;
        m_status = unlikeAll;
        Play(status);
    }

    // For nodes that aren't on a map, which would update them: the node then updates itself.
    virtual void PlayWithoutMap();

    // --- Movement. `MoveTo` and `JumpTo` return how many seconds it takes; 0: the node doesn't move
    virtual float MoveTo(float /*speedFactor*/, float /*x*/, float /*y*/) { return 0; }
    virtual float JumpTo(float /*speedFactor*/, float /*x*/, float /*y*/, float /*height*/, int /*status*/) {
        return 0;
    }
    virtual bool IsMoving() const { return false; }
    virtual void MoveEndCallback() {}                             // called when the node has arrived
    NodeMoveState* GetMoveState() const { return m_move.get(); }  // null until it is needed
    NodeMoveState& needMoveState();                               // creates it if there is none

    // --- Events
    virtual void SetMoveEndEvent(const NodeEvent& event);
    virtual void SetPlayStopEvent(const NodeEvent& event);
    // Called when an animation that isn't repeated reaches the frame before its last, and when it has ended.
    virtual void LastFrameCallback() {}
    virtual void PlayEndCallback() {}

    // --- Tips, touches and parts
    // Tips are shown above the node: health bars, bubbles, labels.
    virtual void AddTip(engine::Node* tip);
    virtual void RemoveTip(engine::Node* tip);
    virtual engine::Point GetTipPoint();  // position of the tips in the node
    // Whether the node's picture covers a point, which is given in the parent's coordinates.
    virtual bool NodeTouched(engine::Point) { return false; }
    // Start and stop the flashing of a selected building or field.
    virtual void RunFlashing();
    virtual void StopFlashing();
    virtual bool GetAttackPoint(int& x, int& y);  // where shots begin; false: not described
    // The node's sprite; null if it has several, or none.
    virtual engine::Sprite* GetTextureBase() { return nullptr; }
    virtual const std::vector<INode*>* GetNodeList() { return nullptr; }  // its parts; null: none
    // Adds a child that doesn't count as a part in `GetNodeList`.
    virtual void CustomAddNode(engine::Node* node, int z, int tag) { engine::Node::addChild(node, z, tag); }

    // The `GameObject` that it shows. When one of them is deleted, the other one clears its pointer.
    virtual void SetData(NodeData* data);
    NodeData* GetData() const { return m_data; }

    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;
    // Called when the node is back in the scene after leaving it.
    virtual void ResumeActions() {}

    // Draws the node and its tips with an offset. Its position doesn't change.
    void drawAside(engine::Point offset);
    engine::Point aside() const { return m_aside; }
    engine::Point drawnAt() const { return getPosition() + m_aside; }

    // The sprite of its shadow, which is shown and removed together with the node.
    void SetShadow(engine::Node* shadow) { m_shadow = shadow; }
    engine::Node* GetShadow() const { return m_shadow; }
    NodePlayState* GetPlayState() const { return m_play.get(); }  // null until it is needed
    NodePlayState& needPlayState();

    // --- Its position on a map, which the map sets
    int drawOrder = 0;  // nodes with a higher number are drawn in front
    // A `Facing`; -1: none. `skillFacing` only counts for the current skill.
    int8_t facing = -1, skillFacing = -1;
    int8_t layerKind = LayerByPosition;  // a `NodeLayer`
    // `column` and `row`: the first cell of the building. `baseColumn` and `baseRow`: the first cell of the
    // building with the path around it.
    int8_t column = 0, row = 0, baseColumn = 0, baseRow = 0;
    int8_t area = -1;                // the area of the map with these cells; -1: the node is on no cells
    int8_t flightMode = FlightNone;  // a `FlightMode`
    bool hidden = false;             // the map doesn't show the node

protected:
    // Rotates the node, so that its upper end points to a position.
    void turnTo(float x, float y) { setRotation(Facing::rotationTo(x - getPositionX(), y - getPositionY())); }
    // As `turnTo`, but a node that is already at this position is rotated to its `facing`.
    void turnOrFace(float x, float y);
    void reportMoveEnd();
    void reportPlayStop();

    int m_status = -1;
    const NodeInfo* m_info = nullptr;
    NodeEvent m_moveEnd, m_playStop;

private:
    void _OnFrame(float dt);

    std::unique_ptr<NodePlayState> m_play;
    std::unique_ptr<NodeMoveState> m_move;
    engine::Weak<engine::Node> m_shadow;
    NodeData* m_data = nullptr;
    engine::Ptr<engine::Action> m_flashing;
    engine::Color3 m_colorBefore;
    engine::Point m_aside;
    bool m_exited = false, m_selfDriven = false;
};
