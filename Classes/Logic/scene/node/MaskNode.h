// Shows one node only where another node's picture is, or only where it isn't.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

class MaskNode : public OwnPaceNode {
public:
    using OwnPaceNode::Play;
    void Play(int status) override;
    void stop() override;
    void ResumeActions() override;

private:
    INode* make(int id, int status);
    bool maskedEnded(INode*) {
        reportPlayStop();
        return true;
    }

    engine::Weak<INode> m_masked, m_stencil;
};
