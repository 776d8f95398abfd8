// What reaches from one point to another: missiles that fly there, and beams that stretch. Whoever sends one
// calls MoveTo and hears of its arrival.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

// Flies straight or in an arc, as its status says.
class FlyerNode : public INode {
public:
    FlyerNode();
    void Play(int status) override;
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;
    void MoveEndCallback() override;
    void PlayEndCallback() override { reportPlayStop(); }
    // A flight that was interrupted has arrived.
    void ResumeActions() override {
        if (m_flight) MoveEndCallback();
    }
    engine::Sprite* GetTextureBase() override { return m_other ? m_other->GetTextureBase() : m_sprite; }

private:
    engine::Ptr<engine::Action> m_flight;
    engine::Sprite* m_sprite;     // a child
    engine::Weak<INode> m_other;  // some descriptions let another node fly in place of pictures
};

// Shows an effect script first.
class DelayFlyerNode : public FlyerNode {
public:
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;

private:
    void wait(float dt);
    engine::Point m_target;
    float m_wait = 0;
};

// A beam of equal pieces, there at once and for a while.
class LineNode : public INode {
public:
    LineNode();
    void Play(int status) override { m_status = status; }
    float MoveTo(float speedFactor, float x, float y) override;
    const std::vector<INode*>* GetNodeList() override { return &m_pieces; }

private:
    void shine(float dt);
    std::vector<INode*> m_pieces;  // also children
    float m_left = 0;
};

// Grows until it reaches the target.
class GrowingNode : public INode {
public:
    GrowingNode() { flightMode = FlightToTarget; }
    void MoveEndCallback() override;
    // What was interrupted has arrived.
    void ResumeActions() override {
        if (m_growing) MoveEndCallback();
    }

protected:
    // Reports the arrival when the change is done.
    float growBy(engine::FiniteAction* change);
    // From nothing to so many times its length.
    float growTo(float seconds, float scale);

private:
    bool m_growing = false;
};

class StretchingNode : public GrowingNode {
public:
    StretchingNode();
    void Play(int status) override;
    float MoveTo(float speedFactor, float x, float y) override;
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    engine::Sprite* m_sprite;
};

// Another node is the beam.
class StretchingNode2 : public GrowingNode {
public:
    void Play(int status) override;
    void stop() override;
    float MoveTo(float speedFactor, float x, float y) override;
    void MoveEndCallback() override;

private:
    engine::Weak<INode> m_beam;
};
