#include "Classes/Logic/scene/node/ScriptNodes.h"

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

// --- ScriptNode

Size ScriptNode::getContentSize() const {
    Node* shown = m_inner ? m_inner.get() : m_host.get();
    return shown && m_status != -1 ? shown->getContentSize() : Size();
}

void ScriptNode::Play(int status) {
    if (m_host && status != -1 && status == m_status) return resume();
    clear();
    m_paused = -1;
    Node* host = make(status);
    m_host = host;
    const bool isDescribed = m_info && (m_info->status(status) || m_info->entries.contains(status));
    m_status = isDescribed ? status : -1;
    if (host) addChild(host);
}

void ScriptNode::clear() {
    // Removing the node ends its script.
    if (m_host) m_host->remove();
    m_host = m_inner = nullptr;
}

void ScriptNode::stop() {
    if (m_status == -1) return;
    pause();
    m_paused = std::exchange(m_status, -1);
}

void ScriptNode::ResumeActions() {
    if (m_paused == -1) return;
    m_status = std::exchange(m_paused, -1);
    resume();
}

void ScriptNode::onExit() {
    stop();
    OwnPaceNode::onExit();
}

void ScriptNode::pause() { EffectPlayer2::GetInstance()->Pause(m_host); }
void ScriptNode::resume() { EffectPlayer2::GetInstance()->Resume(m_host); }

Node* ScriptNode::playOn(Node* host, int status) {
    return EffectPlayer2::GetInstance()->Play(host, GetNodeId(), status,
                                              bind(this, &ScriptNode::scriptEnded));
}

INode* ScriptNode::makeInner(int id) {
    INode* inner = id == GetNodeId() ? nullptr : NodeManager::GetInstance()->GetNode(id);
    m_inner = inner;
    if (inner) inner->PlayWithoutMap();
    return inner;
}

namespace {
// Returns a new node that contains `inner`.
Node* holderOf(Node* inner) {
    Node* holder = Node::create();
    if (inner) holder->addChild(inner);
    return holder;
}
}  // namespace

// --- Subclasses of ScriptNode

Node* EffectNode2::make(int status) {
    if (!m_info || !m_info->status(status)) return nullptr;
    return EffectPlayer2::GetInstance()->Play(GetNodeId(), status, bind(this, &EffectNode2::scriptEnded));
}

float EffectNode5::MoveTo(float, float x, float y) {
    Play(facing > 0 ? facing : Facing::towards(x - getPositionX(), y - getPositionY()));
    return 0;
}

Node* EffectNode3::make(int status) {
    const EffectEntry* shown = entry(status);
    if (!shown) return nullptr;
    m_inner = EffectPlayer2::GetInstance()->Play(shown->id, status);
    return playOn(holderOf(m_inner), status);
}

void EffectNode3::pause() {
    ScriptNode::pause();
    EffectPlayer2::GetInstance()->Pause(m_inner);
}

void EffectNode3::resume() {
    ScriptNode::resume();
    EffectPlayer2::GetInstance()->Resume(m_inner);
}

Node* EffectNode4::make(int status) {
    const EffectEntry* shown = entry(status);
    if (!shown) return nullptr;
    INode* made = makeInner(shown->id);
    if (made) made->Play(status);
    return playOn(holderOf(made), status);
}

void EffectNode4::pause() {
    ScriptNode::pause();
    if (inner()) inner()->stop();
}

void EffectNode4::resume() {
    ScriptNode::resume();
    INode* shown = inner();
    if (!shown) return;
    shown->ResumeActions();
    if (shown->GetStatus() == -1) shown->Play(m_status);  // for nodes that don't continue by themselves
}

void EffectNode4::ended() {
    const Ptr<INode> kept(this);  // the first handler may delete this node
    reportPlayStop();
    reportMoveEnd();
}

Node* EffectNode_Action::make(int status) {
    const EffectEntry* shown = entry(status);
    INode* inner = shown ? makeInner(shown->id) : nullptr;
    if (!inner) return nullptr;
    inner->Play(0);
    return playOn(inner, status);
}

void EffectNode_Action::Play(int status) {
    clear();
    ScriptNode::Play(status);
}

void EffectNode_Action::stop() { clear(); }

void EffectNode_Action::onExit() {
    pause();  // doesn't call `stop`, which would remove the shown node
    OwnPaceNode::onExit();
}

float EffectNode_Action::MoveTo(float, float x, float y) {
    if (flightMode == FlightFromWeapon) turnTo(x, y);
    return 0;
}
