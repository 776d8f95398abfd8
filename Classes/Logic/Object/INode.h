// Everything that stands, walks or flies on a map, or is shown like that on a screen.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/Color.h"
#include "engine/scene/Node.h"

namespace engine {
class Sprite;
}
class INode;
class NodeData;
struct NodeInfo;
struct NodePlayState;

using NodeEvent = engine::Callback<bool(INode*)>;

// A node's way to a point, which its map takes it along.
struct NodeMoveState {
    static constexpr int Nowhere = -9999;

    float speedBonus = 0;             // a part on top of 1
    float baseSpeed = 0;              // map units a second; 0: as fast as the status says
    std::vector<engine::Point> path;  // points that follow

    float wait = 0;  // seconds to stand still
    float remainingX = 0, remainingY = 0;
    float velocityX = 0, velocityY = 0;
    float jumpOffset = 0;  // present height above the way
    float jumpHeight = 0;  // 0: walking
    float jumpDuration = 0, jumpElapsed = 0;
    int32_t targetX = Nowhere, targetY = Nowhere;

    // All but what holds for the next points, too.
    void forgetWay() { *this = {speedBonus, baseSpeed, std::move(path)}; }
};

// Who is drawn in front of whom on a map.
enum NodeLayer : int8_t {
    LayerUnderGround = -3,  // with the ground's pictures
    LayerByPosition = 1,    // the lower on the screen, the nearer
    LayerAbove = 2,         // over all of these
    LayerTop = 3,           // over those, too
    LayerAsIs = -99,        // as drawOrder says
};

// Directions as they are seen: Down looks at us. Those to the right are drawn as those to the left, mirrored.
struct Facing {
    enum { Down, DownLeft, Left, UpLeft, Up, UpRight, Right, DownRight };

    static int drawn(int facing) { return facing > 4 ? 8 - facing : facing < 0 ? 0 : facing; }
    static bool mirrored(int facing) { return facing > 4; }
    // One unit that way; none for -1.
    static engine::Point step(int facing);
    // The direction that is nearest to an offset.
    static int towards(float dx, float dy);
    // Degrees that turn what points up towards an offset, of which only whole units count.
    static float rotationTo(float dx, float dy);
};

// How it is sent at somebody; descriptions of nodes name some of these numbers.
enum FlightMode : int8_t {
    FlightNone = 0,        // it stays where it is put
    FlightToTarget = 1,    // moved to whoever it is sent at
    FlightTurret = 2,      // stays, and turns there as a whole
    FlightOwn = 3,         // begins at who sends it, and finds its way by itself
    FlightFromWeapon = 4,  // moved ahead, where its owner looks
    FlightAhead = 5,       // moved ahead, in the direction of the blow
};

class INode : public engine::Node {
public:
    INode();
    ~INode() override;

    // --- What it shows
    virtual void SetNode(const NodeInfo* info) { m_info = info; }
    const NodeInfo* GetNodeInfo() const { return m_info; }
    int GetNodeId() const;
    int nodeType() const;  // a `NodeType`

    // Duration 0 plays at the status's own pace, else the whole play takes so many seconds. Shortening cuts a
    // part of the time between frames.
    virtual void Play(int /*status*/) {}
    virtual void Play(int /*status*/, float /*duration*/) {}
    virtual void Play(int /*status*/, float /*duration*/, bool /*loop*/) {}
    virtual void Play(int /*status*/, float /*duration*/, bool /*loop*/, float /*shortening*/) {}
    virtual void PlayAndStop(int /*status*/, int /*frame*/, bool /*loop*/) {}
    virtual void stop() {}
    virtual void stopAt(int /*frame*/) {}
    int GetStatus() const { return m_status; }
    // From the beginning, though it is shown already.
    void Replay(int status) {
        m_status = -999;
        Play(status);
    }

    // Whoever shows a node without a map lets it run by itself.
    virtual void PlayWithoutMap();

    // --- Where it goes. The seconds that it takes; 0 when nothing moves.
    virtual float MoveTo(float /*speedFactor*/, float /*x*/, float /*y*/) { return 0; }
    virtual float JumpTo(float /*speedFactor*/, float /*x*/, float /*y*/, float /*height*/, int /*status*/) {
        return 0;
    }
    virtual bool IsMoving() const { return false; }
    virtual void MoveEndCallback() {}
    NodeMoveState* GetMoveState() const { return m_move.get(); }
    NodeMoveState& needMoveState();

    // --- Who hears of it
    virtual void SetMoveEndEvent(const NodeEvent& event) { m_moveEnd = event; }
    virtual void SetPlayStopEvent(const NodeEvent& event) { m_playStop = event; }
    virtual void LastFrameCallback() {}
    virtual void PlayEndCallback() {}

    // --- What hangs on it
    virtual void AddTip(engine::Node* tip);
    virtual void RemoveTip(engine::Node* tip);
    virtual engine::Point GetTipPoint();
    virtual bool NodeTouched(engine::Point) { return false; }  // in the parent
    virtual void RunFlashing();
    virtual void StopFlashing();
    virtual bool GetAttackPoint(int& x, int& y);
    virtual engine::Sprite* GetTextureBase() { return nullptr; }
    virtual const std::vector<INode*>* GetNodeList() { return nullptr; }
    virtual void CustomAddNode(engine::Node* node, int z, int tag) { engine::Node::addChild(node, z, tag); }

    // The record of the game that it shows, a GameObject. Both forget each other when one of them goes.
    virtual void SetData(NodeData* data);
    NodeData* GetData() const { return m_data; }

    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;
    // Back in the scene after leaving it.
    virtual void ResumeActions() {}

    // Draws it and what hangs on it so far beside its place, which stays as it is.
    void drawAside(engine::Point offset);
    engine::Point aside() const { return m_aside; }
    engine::Point drawnAt() const { return getPosition() + m_aside; }

    // A sprite of the shadow layer that comes and goes with the node.
    void SetShadow(engine::Node* shadow) { m_shadow = shadow; }
    engine::Node* GetShadow() const { return m_shadow; }
    NodePlayState* GetPlayState() const { return m_play.get(); }
    NodePlayState& needPlayState();

    // --- Its place on a map, kept by whoever puts it there
    int drawOrder = 0;
    int8_t facing = -1, skillFacing = -1;
    int8_t layerKind = LayerByPosition;
    // The cell where its body begins, and where its road does. Area -1: it stands on no cells.
    int8_t column = 0, row = 0, baseColumn = 0, baseRow = 0;
    int8_t area = -1;
    int8_t flightMode = FlightNone;
    bool hidden = false;

protected:
    // Turns the whole node, so that what points up in it points there.
    void turnTo(float x, float y) { setRotation(Facing::rotationTo(x - getPositionX(), y - getPositionY())); }
    // The same; already there, it looks where it faces.
    void turnOrFace(float x, float y);
    void reportMoveEnd() { m_moveEnd(this); }
    void reportPlayStop() { m_playStop(this); }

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
