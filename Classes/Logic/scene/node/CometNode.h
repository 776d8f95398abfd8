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
    // Chooses the entry of a status and makes its head. False if there is no entry or no head.
    bool begin(int status);
    // For screens: begins with status 0. The size of the head then doesn't depend on the scale of this node.
    bool beginOnScreen();
    // Starts `count` particles at the head, which live longer by `extraLife` seconds. Later particles start
    // at the node `followed`; null: they start where the first ones did. Returns null without a head or
    // settings.
    ParticleTool* burst(const ParticleEntry& entry, int count, float extraLife, engine::Node* followed);
    void burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // part of the node's description
    engine::Weak<INode> m_head;
};

// Leaves bursts of particles at intervals.
class CometNode : public TrailNode {
public:
    float MoveTo(float speedFactor, float x, float y) override;

protected:
    void startTrail();
    // Called each frame. Returns how many seconds longer the particles of a new burst live.
    virtual float nextExtraLife(float /*dt*/) { return 0; }

private:
    bool arrived(INode* head);
    void _OnFrame(float dt);
    float m_untilBurst = 0;  // seconds
};

// The whole trail vanishes together, soon after the head has arrived.
class CometNode2 : public CometNode {
public:
    float MoveTo(float speedFactor, float x, float y) override;

protected:
    float nextExtraLife(float dt) override;  // returns the rest of the flight in seconds

private:
    float m_flightLeft = 0;  // seconds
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
    void ClearParticle();  // removes the trail, and reports the end

    engine::Weak<ParticleTool> m_trail;
    float m_fadeLeft = 0;  // seconds until the trail is removed
};

// Flies upwards when it is played.
class CometNode4 : public CometNode3 {
public:
    void Play(int status) override { Play(status, 0, true, 0); }
    void Play(int status, float duration, bool loop) override { Play(status, duration, loop, 0); }
    // Unlike other nodes, it uses the last parameter as the speed factor of the flight.
    void Play(int status, float duration, bool loop, float speedFactor) override;
    float MoveTo(float, float, float) override { return 0; }
};

// Lets a comet run around a circle or a rectangle for ever. `lap` is the time for one round in seconds.
class TrajectoryNode : public CometNode {
public:
    void PlayWidthRadius(float lap, float radius, bool counterClockwise);
    void PlayWidthRect(float lap, float width, float height, bool counterClockwise);
    void onEnter() override;
    void onExit() override;

private:
    void run(engine::Action* loop);
    engine::Ptr<engine::Action> m_loop;  // the action that moves the head in rounds
};

// Runs around a rectangle at the head's own speed. `lap` is ignored.
class TrajectoryNode2 : public CometNode3 {
public:
    enum Corner { TopLeft, TopRight, BottomRight, BottomLeft };  // clockwise, as effects number them
    // `clockwise` is the opposite of the parameter of TrajectoryNode::PlayWidthRect.
    void PlayWidthRect(float lap, float width, float height, bool clockwise, int startCorner);

private:
    bool atCorner(INode* head);
    engine::Point m_route[4];  // the corners, in the order in which the head reaches them
    int m_next = 0;            // index of the corner to which it flies
    bool m_turning = false;    // whether `atCorner` is just sending the head to the next corner
};
