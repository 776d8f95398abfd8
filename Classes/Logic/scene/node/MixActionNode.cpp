#include "Classes/Logic/scene/node/MixActionNode.h"

#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/Random.h"

using namespace engine;

void MixActionNode::Play(int status, float duration, bool loop) {
    m_duration = duration;
    m_loop = loop;
    const auto* swarm = m_info ? m_info->entry<SwarmEntry>(status) : nullptr;
    m_status = swarm ? status : -1;
    if (!swarm) return;
    m_pending = swarm->NodeNum;
    m_elapsed = 0;
    const auto eitherWay = [] { return 2 * random01() - 1; };  // a random number from -1 to 1
    for (int i = 0; i < swarm->NodeNum; ++i) {
        const float delay = i ? swarm->Interval + eitherWay() * swarm->IntervalVar : 0;
        const int x = int(eitherWay() * float(swarm->w)), y = int(eitherWay() * float(swarm->h));
        m_waiting.push_back({.node = swarm->NodeId, .delay = delay, .x = x, .y = y});
    }
    schedule(bind(this, &MixActionNode::spawn));
}

void MixActionNode::spawn(float dt) {
    m_elapsed += dt / QZ_SAME_NAME::ActionManager::GetInstance()->GetDelayFactor();
    for (size_t i = 0; i < m_waiting.size();) {
        const Item item = m_waiting[i];
        if (item.delay > m_elapsed) {
            ++i;
            continue;
        }
        m_waiting.erase(m_waiting.begin() + long(i));
        show(item);
    }
    if (m_waiting.empty()) unschedule(bind(this, &MixActionNode::spawn));
}

void MixActionNode::show(const Item& item) {
    // A node can't contain itself.
    INode* child = item.node == GetNodeId() ? nullptr : NodeManager::GetInstance()->GetNode(item.node);
    if (!child) {
        --m_pending;
        return;
    }
    child->PlayWithoutMap();
    child->SetPlayStopEvent(bind(this, &MixActionNode::childEnded));
    child->setPosition(float(item.x), float(item.y));
    child->Play(m_status, m_duration, m_loop);
    addChild(child);
}

bool MixActionNode::childEnded(INode* child) {
    child->remove();
    if (--m_pending == 0) PlayEndCallback();
    return true;
}

void MixActionNode::stop() {
    // Nodes that still wait are shown after the next `Play`.
    unschedule(bind(this, &MixActionNode::spawn));
    removeChildren();
}
