// Nodes that are moved by effect scripts. The script has the id of the node, and the status chooses its
// settings. The classes differ in what is moved.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

class ScriptNode : public OwnPaceNode {
public:
    engine::Size getContentSize() const override;
    using OwnPaceNode::Play;
    // If this status is already playing, it continues if it was paused.
    void Play(int status) override;
    // Pauses the script. It continues when the node returns to the scene; `Play` begins it anew.
    void stop() override;
    void ResumeActions() override;
    void onExit() override;

protected:
    // Makes the node that the script moves, and starts the script. Returns null if there is nothing to show.
    virtual engine::Node* make(int status) = 0;
    virtual void pause();
    virtual void resume();
    virtual void ended() { reportPlayStop(); }  // called when the script has ended
    void clear();                               // removes the node that the script moves
    // For `make`: starts this node's script on `host`, and returns `host`.
    engine::Node* playOn(engine::Node* host, int status);
    // For `make`: makes another node, and sets `m_inner` to it. Null for this node's own id, since it would
    // contain itself for ever.
    INode* makeInner(int id);
    const EffectEntry* entry(int status) const {
        return m_info ? m_info->entry<EffectEntry>(status) : nullptr;
    }

    void scriptEnded(int, engine::Node*) { ended(); }

    // `m_host`: the node that the script moves, a child. `m_inner`: a part of it, or null. The size of this
    // part counts as that of this node.
    engine::Weak<engine::Node> m_host, m_inner;

private:
    int m_paused = -1;  // the status that is paused; -1: none
};

// Shows the script's own pictures.
class EffectNode2 : public ScriptNode {
protected:
    engine::Node* make(int status) override;
};

// As `EffectNode2`; `MoveTo` chooses the status by direction.
class EffectNode5 : public EffectNode2 {
public:
    float MoveTo(float speedFactor, float x, float y) override;
};

// Shows the pictures of another script.
class EffectNode3 : public ScriptNode {
protected:
    engine::Node* make(int status) override;
    void pause() override;
    void resume() override;
};

// Shows another node, which plays the same status.
class EffectNode4 : public ScriptNode {
public:
    float MoveTo(float /*speedFactor*/, float x, float y) override {
        turnOrFace(x, y);
        return 0;
    }

protected:
    engine::Node* make(int status) override;
    void pause() override;
    void resume() override;
    void ended() override;  // reports the end of the play, and that of the move

private:
    INode* inner() const { return static_cast<INode*>(m_inner.get()); }
};

// Shows another node, which plays status 0. Unlike the other classes, `Play` always begins anew, and `stop`
// removes what is shown.
class EffectNode_Action : public ScriptNode {
public:
    using ScriptNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override { resume(); }
    void onExit() override;
    float MoveTo(float speedFactor, float x, float y) override;
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }

protected:
    engine::Node* make(int status) override;
};
