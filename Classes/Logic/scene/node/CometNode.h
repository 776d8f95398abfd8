// Missiles with a trail of particles, and things that run round a screen's controls with one.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

class ParticleTool;

// A head, which is another node, and what it leaves behind.
class TrailNode : public INode {
public:
    TrailNode() { flightMode = FlightToTarget; }
    void Play(int status) override { m_status = status; }
    void ResumeActions() override {
        if (m_head) m_head->ResumeActions();
    }

protected:
    // The entry of a status; none shows nothing.
    bool choose(int status);
    void makeHead(int status);
    // Keeps the head's size whatever the node's is.
    void makeHeadForScreen();
    // Particles that begin where the head is.
    ParticleTool* burst(const ParticleEntry& entry, int count, float extraLife, engine::Node* followed);
    bool burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // the description's
    engine::Weak<INode> m_head;
};

// Leaves a burst every so often.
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

// The trail vanishes when the head arrives.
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

// One long trail, which may end after the head.
class CometNode3 : public TrailNode {
public:
    using TrailNode::addChild;
    void addChild(engine::Node* child) override;  // to the head
    float MoveTo(float speedFactor, float x, float y) override;
    // One event serves for both.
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

// Rises when it is played.
class CometNode4 : public CometNode3 {
public:
    void Play(int status) override { Play(status, 0, true, 0); }
    void Play(int status, float duration, bool loop) override { Play(status, duration, loop, 0); }
    void Play(int status, float duration, bool loop, float speedFactor) override;
    float MoveTo(float, float, float) override { return 0; }
};

// Runs round a circle or a rectangle for ever. A lap takes so many seconds.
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

// Runs from corner to corner of a rectangle at the head's own speed. Corners: 0 top left, 1 top right, 2
// bottom right, 3 bottom left.
class TrajectoryNode2 : public CometNode3 {
public:
    void PlayWidthRect(float, float width, float height, bool clockwise, int startCorner);

private:
    bool atCorner(INode* head);
    engine::Point m_route[4];
    int m_next = 0;
    bool m_turning = false;
};
