// Nodes that show particles: explosions, fountains, drizzles, smoke, and systems from particle files.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

namespace engine {
class SpriteBatch;
}

class ParticleTool;

// The base of particle nodes that turn towards their target, and don't move.
class AimedNode : public OwnPaceNode {
public:
    float MoveTo(float /*speedFactor*/, float x, float y) override {
        turnTo(x, y);
        return 0;
    }
};

// Shows one burst of particles, or two at the same time.
class ExplodeNode : public AimedNode {
public:
    using AimedNode::Play;
    void Play(int status) override;
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

private:
    void burstEnded(ParticleTool*);

    ParticleTool* m_bursts[2] = {};  // children, made when they are first needed
    int m_running = 0;               // how many of `m_bursts` haven't ended
};

// Shows one burst with a given number of particles.
class FountainNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    // Here the parameter isn't a status, but the number of particles. The description limits this number.
    void Play(int count) override;

private:
    void burstEnded(ParticleTool*) { reportPlayStop(); }

    ParticleTool* m_burst = nullptr;  // a child, made when it is first needed
};

// Shows one burst or a series of them, at one point or along a line, some after a delay.
class SimpleParticleNode : public AimedNode {
public:
    SimpleParticleNode() { setScale(1); }  // unlike other nodes, it isn't enlarged on maps
    using AimedNode::Play;
    void Play(int status) override;
    void onEnter() override;
    void onExit() override;

private:
    void runDelay(float dt);
    void repeat(float dt);  // adds the next burst of a series when it is due
    void layLine();
    void AddParticle();  // adds a burst
    void burstEnded(ParticleTool* tool);

    const ParticleEntry* m_entry = nullptr;  // part of the node's description
    // `m_step`: from one burst of a line to the next. `m_offset`: from the first burst to the latest one.
    engine::Point m_step, m_offset;
    int m_stepsLeft = -1;      // bursts left along a line; -1: all at one point
    bool m_hasWaited = false;  // whether the delay is over: only the first play is delayed
    float m_delay = 0;         // seconds until the first burst
    float m_untilNext = 0;     // seconds until the next burst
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
        float alpha = 0;         // the puff's opacity, with fractions
        bool used = false;       // false: the puff has faded, and can be used again
    };
    void smoke(float dt);
    void rise(Puff& puff, float dt) const;
    // Places a puff at the chimney, with its first size and opacity.
    void InitSmoke(engine::Sprite& puff) const;
    Puff& freePuff();  // returns an unused puff; makes a new one if all are used

    const ChimneyEntry* m_entry = nullptr;   // part of the node's description
    engine::SpriteBatch* m_batch = nullptr;  // a child
    std::vector<Puff> m_puffs;
    float m_sincePuff = 0;  // seconds since the last puffs began
};

// Shows the particle system of a file.
class ParticleNode : public AimedNode {
public:
    using AimedNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override;  // an endless system begins anew, any other one ends
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
    void PlayEndCallback() override { reportPlayStop(); }

private:
    void count(float dt);  // counts `m_left` down

    static constexpr float Endless = -1;
    float m_left = Endless;  // seconds until the particle system ends
};
