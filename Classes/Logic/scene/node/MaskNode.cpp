#include "Classes/Logic/scene/node/MaskNode.h"

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/render/ClippingNode.h"

using namespace engine;

namespace {
constexpr float faintest = 0.05f;  // parts of the stencil with less opacity don't count
}

INode* MaskNode::make(int id, int status) {
    INode* node = id == GetNodeId() ? nullptr : NodeManager::GetInstance()->GetNode(id);
    if (!node) return nullptr;
    node->PlayWithoutMap();
    node->Play(status);
    node->setScale(1);  // only the outer node is scaled
    return node;
}

void MaskNode::Play(int status) {
    removeChildren();
    m_masked = m_stencil = nullptr;
    const auto* entry = m_info ? m_info->entry<MaskEntry>(status) : nullptr;
    m_status = entry ? status : -1;
    if (!entry) return;
    m_masked = make(entry->ChildNodeId, status);
    m_stencil = make(entry->StencilNodeId, status);
    if (!m_masked || !m_stencil) return;
    m_masked->SetPlayStopEvent(bind(this, &MaskNode::maskedEnded));
    ClippingNode* window = ClippingNode::create(m_stencil);
    window->setAlphaThreshold(faintest);
    window->setInverted(entry->Inverted == 1);
    window->addChild(m_masked);
    addChild(window);
}

void MaskNode::stop() {
    if (m_masked) m_masked->stop();
    if (m_stencil) m_stencil->stop();
    removeChildren();
}

void MaskNode::ResumeActions() {
    if (m_masked) m_masked->ResumeActions();
    if (m_stencil) m_stencil->ResumeActions();
}
