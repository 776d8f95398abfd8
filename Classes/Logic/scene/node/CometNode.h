// Nodes that fly and leave a trail of particles: missiles, and lights that run around a screen's controls.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

class ParticleTool;

// The base of these nodes: a head, which is another node, and its trail.
class TrailNode : public INode {
public:
    TrailNode() { flightMode = FlightToTarget; }
    void Play(int status) override { m_status = status; }
    void ResumeActions() override {
        if (m_head) m_head->ResumeActions();
    }

protected:
    // Sets `m_entry` to the entry of a status. False if there is none, or if it can't be shown.
    bool choose(int status);
    void makeHead(int status);
    // Makes a head whose size doesn't depend on the scale of this node.
    void makeHeadForScreen();
    // Starts particles at the head.
    ParticleTool* burst(const ParticleEntry& entry, int count, float extraLife, engine::Node* followed);
    bool burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // part of the node's description
    engine::Weak<INode> m_head;
};

// Leaves bursts of particles at intervals.
class CometNode : public TrailNode {
public:
    float MoveTo(float speedFactor, float x, float y) override;

protected:
    void startTrail();
    virtual float extraLife(float /*dt*/) { return 0; }

private:
    bool arrived(INode* head);
    void _OnFrame(float dt);
    float m_untilBurst = 0;
};

// The whole trail vanishes together, soon after the head has arrived.
class CometNode2 : public CometNode {
public:
    float MoveTo(float speedFactor, float x, float y) override {
        return m_left = CometNode::MoveTo(speedFactor, x, y);
    }

protected:
    float extraLife(float dt) override { return m_left = std::max(m_left - dt, 0.f); }

private:
    float m_left = 0;  // seconds to fly
};

// Leaves one continuous trail, which may last longer than the flight.
class CometNode3 : public TrailNode {
public:
    using TrailNode::addChild;
    void addChild(engine::Node* child) override;  // adds it to the head
    float MoveTo(float speedFactor, float x, float y) override;
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

protected:
    void startTrail();

private:
    bool arrived(INode* head);
    void fade(float dt);
    void ClearParticle();

    engine::Weak<ParticleTool> m_trail;
    float m_fadeLeft = 0;
};

// Flies upwards when it is played.
class CometNode4 : public CometNode3 {
public:
    void Play(int status) override { Play(status, 0, true, 0); }
    void Play(int status, float duration, bool loop) override { Play(status, duration, loop, 0); }
    void Play(int status, float duration, bool loop, float speedFactor) override;
    float MoveTo(float, float, float) override { return 0; }
};

// Runs around a circle or a rectangle for ever. `lap` is in seconds.
class TrajectoryNode : public CometNode {
public:
    void PlayWidthRadius(float lap, float radius, bool counterClockwise);
    void PlayWidthRect(float lap, float width, float height, bool counterClockwise);
    void onEnter() override;
    void onExit() override;

private:
    bool begin();
    void run(engine::Action* loop);
    engine::Ptr<engine::Action> m_loop;
};

// Runs around a rectangle at the head's own speed.
class TrajectoryNode2 : public CometNode3 {
public:
    enum Corner { TopLeft, TopRight, BottomRight, BottomLeft };  // clockwise, as effects number them
    void PlayWidthRect(float, float width, float height, bool clockwise, int startCorner);

private:
    bool atCorner(INode* head);
    engine::Point m_route[4];
    int m_next = 0;
    bool m_turning = false;
};
