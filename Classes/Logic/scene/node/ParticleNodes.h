// Nodes that show particles: explosions, fountains, drizzles, smoke, and systems from particle files.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

namespace engine {
class SpriteBatch;
}

class ParticleTool;

// One burst or two at once.
class ExplodeNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    float MoveTo(float, float x, float y) override { return turnTo(x, y), 0; }
    // One event serves for both.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

private:
    bool burstEnded(ParticleTool*);
    ParticleTool* m_bursts[2] = {};  // children, made when they are first needed
    int m_running = 0;
};

// The status is how many particles fly.
class FountainNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int count) override;

private:
    bool burstEnded(ParticleTool*) { return reportPlayStop(), true; }
    ParticleTool* m_burst = nullptr;  // a child
};

// Bursts: one, or one after the other, in one place or along a line, after a while if so described.
class SimpleParticleNode : public OwnPaceNode {
public:
    SimpleParticleNode() { setScale(1); }
    using OwnPaceNode::Play;
    void Play(int status) override;
    float MoveTo(float, float x, float y) override { return turnTo(x, y), 0; }
    void onEnter() override;
    void onExit() override;

private:
    void runDelay(float dt);
    void repeat(float dt);
    void layLine();
    void AddParticle();
    bool burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // the description's
    engine::Point m_step, m_offset;
    int m_stepsLeft = -1;  // -1: all in one place
    float m_delay = 0;     // seconds; -1: it is over
    float m_untilNext = 0;
    bool m_repeats = false;
};

// Puffs that rise and fade for as long as the node is shown.
class ChimneyNode : public INode {
public:
    void Play(int status) override;
    void stop() override;
    void onEnter() override;

private:
    struct Puff {
        engine::Sprite* sprite;  // in the batch
        float drift;
        float alpha = 0;
        bool used = false;
    };
    void smoke(float dt);
    void InitSmoke(engine::Sprite& puff) const;
    Puff& freePuff();

    const ChimneyEntry* m_entry = nullptr;   // the description's
    engine::SpriteBatch* m_batch = nullptr;  // a child
    std::vector<Puff> m_puffs;
    float m_sincePuff = 0;
};

// A particle file.
class ParticleNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override;
    float MoveTo(float, float x, float y) override { return turnTo(x, y), 0; }
    // One event serves for both.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
    void PlayEndCallback() override { reportPlayStop(); }

private:
    void count(float dt);
    float m_left = -1;  // seconds; -1: endless
};
