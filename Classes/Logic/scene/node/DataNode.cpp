#include "Classes/Logic/scene/node/DataNode.h"

#include "Classes/Logic/scene/node/FlyerNode.h"
#include "Classes/Logic/scene/node/MixNode.h"
#include "Classes/Logic/scene/node/RoleNode.h"

using namespace engine;

INode* DataNode::inner(int type) {
    Ptr<INode>& node = m_inner[type];
    if (type == NodeType::Composite) {  // consists of a still picture and an animated one
        auto* both = static_cast<MixNode*>(node.get());
        if (!both) node = both = autoreleased(new MixNode);
        for (int part : {NodeType::Picture, NodeType::Frames}) {
            INode* child = inner(part);
            if (child->getParent() == both) continue;
            child->SetNode(m_info);
            both->addChild(child);
        }
        return both;
    }
    if (!node) {
        switch (type) {
            case NodeType::Picture: node = autoreleased(new StaticNode); break;
            case NodeType::Role: node = autoreleased(new RoleNode); break;
            case NodeType::Flyer: node = autoreleased(new FlyerNode); break;
            case NodeType::Stretching: node = autoreleased(new StretchingNode); break;
            default: node = autoreleased(new QZ_SAME_NAME::ActionNode); break;  // animated pictures
        }
        node->setScale(1);  // only the outer node is scaled
    }
    // If the node is still a part of the composite, it is removed there.
    if (auto* both = dynamic_cast<MixNode*>(node->getParent())) both->removePart(node);
    return node;
}

void DataNode::SetCurNode(int id) {
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    if (m_current) m_current->remove();
    m_current = inner(status ? status->kind : uint8_t(NodeType::Frames));
    m_current->SetNode(m_info);
    // Only the outer node is scaled, also for a composite.
    if (m_current->getScaleX() != 1) m_current->setScale(1);
    flightMode = m_current->flightMode;
    m_current->SetMoveEndEvent(bind(this, [this](INode*) {
        reportMoveEnd();
        return true;
    }));
    m_current->SetPlayStopEvent(bind(this, [this](INode*) {
        reportPlayStop();
        return true;
    }));
    m_shown = {m_current};
    needPlayState().kind = NodePlayState::Composite;
    addChild(m_current);
}

void DataNode::Play(int status) {
    m_status = status;
    SetCurNode(status);
    m_current->Play(status);
}

void DataNode::PlayAndStop(int status, int frame, bool loop) {
    m_status = status;
    SetCurNode(status);
    m_current->PlayAndStop(status, frame, loop);
}

// --- Calls that are passed on to the node of the present status

void DataNode::stop() {
    if (m_current) m_current->stop();
}
void DataNode::stopAt(int frame) {
    if (m_current) m_current->stopAt(frame);
}
void DataNode::ResumeActions() {
    if (m_current) m_current->ResumeActions();
}
void DataNode::RunFlashing() {
    if (m_current) m_current->RunFlashing();
}
void DataNode::StopFlashing() {
    if (m_current) m_current->StopFlashing();
}
float DataNode::MoveTo(float speedFactor, float x, float y) {
    return m_current ? m_current->MoveTo(speedFactor, x - getPositionX(), y - getPositionY()) : 0;
}
Size DataNode::getContentSize() const { return m_current ? m_current->getContentSize() : Size(); }
