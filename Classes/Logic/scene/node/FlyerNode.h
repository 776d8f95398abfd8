// Nodes that reach from one point to another: missiles that fly there, and beams that stretch. `MoveTo` sends
// them, and their move event reports the arrival.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

// Flies straight or in an arc, depending on its status.
class FlyerNode : public INode {
public:
    FlyerNode();
    void Play(int status) override;
    void Play(int status, float, bool loop) override;  // at its own speed
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;
    void MoveEndCallback() override;
    void PlayEndCallback() override { reportPlayStop(); }
    // An interrupted flight counts as arrived.
    void ResumeActions() override {
        if (m_flight) MoveEndCallback();
    }
    engine::Sprite* GetTextureBase() override { return m_other ? m_other->GetTextureBase() : m_sprite; }

private:
    engine::Ptr<engine::Action> m_flight;  // the running flight; null: the node doesn't fly
    engine::Sprite* m_sprite;              // a child
    engine::Weak<INode> m_other;  // flies instead of `m_sprite` if the description names another node
};

// Plays an effect script before it flies.
class DelayFlyerNode : public FlyerNode {
public:
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;

private:
    void wait(float dt);
    engine::Point m_target;
    float m_wait = 0;  // seconds until the node starts to fly
};

// A beam made of copies of another node, which appears at once and stays for a while.
class LineNode : public INode {
public:
    LineNode();
    void Play(int status) override { m_status = status; }
    float MoveTo(float speedFactor, float x, float y) override;
    const std::vector<INode*>* GetNodeList() override { return &m_pieces; }

private:
    void shine(float dt);
    std::vector<INode*> m_pieces;  // also children
    float m_left = 0;              // seconds until the node reports the beam's end
};

// The base of beams that stretch to their target.
class GrowingNode : public INode {
public:
    GrowingNode() { flightMode = FlightToTarget; }
    void MoveEndCallback() override;
    // Interrupted growth counts as arrived.
    void ResumeActions() override {
        if (m_growing) MoveEndCallback();
    }

protected:
    // Both functions return how many seconds the change takes. After that, the node reports its arrival.
    float growBy(engine::FiniteAction* change);
    float growTo(float seconds, float scale);  // lets the beam grow from nothing to `scale` times its length

private:
    bool m_growing = false;
};

// Shows an animated picture as the beam.
class StretchingNode : public GrowingNode {
public:
    StretchingNode();
    void Play(int status) override;
    float MoveTo(float speedFactor, float x, float y) override;
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    engine::Sprite* m_sprite;  // a child
};

// Shows another node as the beam.
class StretchingNode2 : public GrowingNode {
public:
    void Play(int status) override;
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;
    void MoveEndCallback() override;

private:
    engine::Weak<INode> m_beam;
};
