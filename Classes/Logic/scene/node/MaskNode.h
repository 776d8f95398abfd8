// Shows one node only where another node's picture is, or only where it isn't.
#pragma once

#include "Classes/Logic/scene/node/OwnPaceNode.h"

class MaskNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override;

private:
    // Makes a node and plays its status. Returns null for this node's own id, since a node can't contain
    // itself.
    INode* make(int id, int status);
    bool maskedEnded(INode*) {
        reportPlayStop();
        return true;
    }

    // `m_masked`: the node that is shown; `m_stencil`: the node whose picture is the mask.
    engine::Weak<INode> m_masked, m_stencil;
};
