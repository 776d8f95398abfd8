// Nodes that show particles: explosions, fountains, drizzles, smoke, and systems from particle files.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

namespace engine {
class SpriteBatch;
}

class ParticleTool;

// Shows one burst of particles, or two at the same time.
class ExplodeNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    float MoveTo(float, float x, float y) override {
        turnTo(x, y);
        return 0;
    }
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

private:
    bool burstEnded(ParticleTool*);
    ParticleTool* m_bursts[2] = {};  // children, made when they are first needed
    int m_running = 0;
};

// The status is the number of particles, within the limits of the description.
class FountainNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int count) override;

private:
    bool burstEnded(ParticleTool*) {
        reportPlayStop();
        return true;
    }
    ParticleTool* m_burst = nullptr;  // a child
};

// Shows one burst or a series of them, at one point or along a line, some after a delay.
class SimpleParticleNode : public OwnPaceNode {
public:
    SimpleParticleNode() { setScale(1); }  // isn't enlarged
    using OwnPaceNode::Play;
    void Play(int status) override;
    float MoveTo(float, float x, float y) override {
        turnTo(x, y);
        return 0;
    }
    void onEnter() override;
    void onExit() override;

private:
    void runDelay(float dt);
    void repeat(float dt);
    void layLine();
    void AddParticle();
    bool burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // part of the node's description
    // `m_step`: from one burst of a line to the next. `m_offset`: from the first burst to the latest one.
    engine::Point m_step, m_offset;
    int m_stepsLeft = -1;   // bursts left along a line; -1: all at one point
    float m_delay = 0;      // seconds to wait; -1: has waited
    float m_untilNext = 0;  // seconds until the next burst
    bool m_repeats = false;
};

// Shows smoke that rises and fades, as long as the node is shown.
class ChimneyNode : public INode {
public:
    void Play(int status) override;
    void stop() override;
    void onEnter() override;

private:
    struct Puff {
        engine::Sprite* sprite;  // a child of `m_batch`
        float drift;             // how far it moves sideways while it fades
        float alpha = 0;
        bool used = false;
    };
    void smoke(float dt);
    void InitSmoke(engine::Sprite& puff) const;
    Puff& freePuff();

    const ChimneyEntry* m_entry = nullptr;   // part of the node's description
    engine::SpriteBatch* m_batch = nullptr;  // a child
    std::vector<Puff> m_puffs;
    float m_sincePuff = 0;
};

// Shows the particle system of a file.
class ParticleNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override;
    float MoveTo(float, float x, float y) override {
        turnTo(x, y);
        return 0;
    }
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
    void PlayEndCallback() override { reportPlayStop(); }

private:
    void count(float dt);  // counts `m_left` down
    float m_left = -1;     // seconds; -1: endless
};
