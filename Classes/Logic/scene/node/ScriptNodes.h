// Nodes that effect scripts move. The script has the node's own number, and the status is its settings entry;
// the kinds differ in what is moved.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

class ScriptNode : public OwnPaceNode {
public:
    engine::Size getContentSize() const override;
    using OwnPaceNode::Play;
    // What plays already goes on, if it was paused.
    void Play(int status) override;
    // Until it is played again, or comes back into the scene.
    void stop() override;
    void ResumeActions() override;
    void onExit() override;

protected:
    // What the script moves, not yet in the tree; null shows nothing. An inner part may be named, whose size
    // counts.
    virtual engine::Node* make(int status) = 0;
    virtual void pause();
    virtual void resume();
    virtual void ended() { reportPlayStop(); }
    void clear();
    // Plays the node's own script on it.
    engine::Node* moved(engine::Node* host, int status);
    const EffectEntry* entry(int status) const {
        return m_info ? m_info->entry<EffectEntry>(status) : nullptr;
    }
    INode* makeInner(int id);

    void scriptEnded(int, engine::Node*) { ended(); }

    engine::Weak<engine::Node> m_host, m_inner;

private:
    int m_paused = -1;  // status
};

// The script's own pictures.
class EffectNode2 : public ScriptNode {
protected:
    engine::Node* make(int status) override;
};

// Picks its status by where it is sent.
class EffectNode5 : public EffectNode2 {
public:
    float MoveTo(float speedFactor, float x, float y) override;
};

// Another script's pictures.
class EffectNode3 : public ScriptNode {
protected:
    engine::Node* make(int status) override;
    void pause() override;
    void resume() override;
};

// Another node, which plays the same status.
class EffectNode4 : public ScriptNode {
public:
    float MoveTo(float, float x, float y) override { return turnOrFace(x, y), 0; }

protected:
    engine::Node* make(int status) override;
    void pause() override;
    void resume() override;
    void ended() override;
};

// Another node, which plays its status 0.
class EffectNode_Action : public ScriptNode {
public:
    using ScriptNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override { resume(); }
    void onExit() override;
    float MoveTo(float speedFactor, float x, float y) override;
    // One event serves for both.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

protected:
    engine::Node* make(int status) override;
};
