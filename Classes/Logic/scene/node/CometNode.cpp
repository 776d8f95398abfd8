#include "Classes/Logic/scene/node/CometNode.h"

#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/ParticleTool.h"
#include "engine/render/Carriers.h"

using namespace engine;

namespace {

void setOpacity(Node& node, uint8_t opacity) {
    if (auto* carrier = dynamic_cast<ColorCarrier*>(&node)) {
        carrier->setOpacityModifyRGB(true);
        carrier->setOpacity(opacity);
    }
    for (Node* child : node.children()) setOpacity(*child, opacity);
}

}  // namespace

// --- TrailNode

bool TrailNode::choose(int status) {
    m_entry = m_info ? m_info->entry<ParticleEntry>(status) : nullptr;
    if (m_entry && (m_entry->settings.empty() || m_entry->node == GetNodeId())) m_entry = nullptr;
    return m_entry;
}

void TrailNode::makeHead(int status) {
    if (m_head) m_head->remove();
    m_head = NodeManager::GetInstance()->GetNode(m_entry->node);
    if (!m_head) return;
    m_head->Play(status);
    m_head->PlayWithoutMap();
    INode::addChild(m_head);
}

void TrailNode::makeHeadForScreen() {
    makeHead(0);
    if (m_head) m_head->setScale(m_head->getScaleX() / getScaleX(), m_head->getScaleY() / getScaleX());
}

ParticleTool* TrailNode::burst(const ParticleEntry& entry, int count, float extraLife, Node* followed) {
    if (!m_head || entry.settings.empty()) return nullptr;
    auto* tool = ParticleTool::create(entry.settings[0], bind(this, &TrailNode::burstEnded));
    tool->setPosition(m_head->getPosition());
    tool->setRotation(m_head->getRotation());
    tool->SetExtraLife(extraLife);
    tool->Follow(followed);
    INode::addChild(tool);
    tool->Play(count);
    return tool;
}

bool TrailNode::burstEnded(ParticleTool* tool) {
    tool->remove();
    return true;
}

// --- CometNode: bursts at intervals

void CometNode::startTrail() {
    m_untilBurst = m_entry->settings[0].IntervalTime;
    schedule(bind(this, &CometNode::_OnFrame));
}

float CometNode::MoveTo(float speedFactor, float x, float y) {
    setScale(1);
    if (choose(m_status)) makeHead(m_status);
    if (!m_entry || !m_head) {
        reportMoveEnd();
        return 0;
    }
    startTrail();
    m_head->SetMoveEndEvent(bind(this, &CometNode::arrived));
    return m_head->MoveTo(speedFactor, x - getPositionX(), y - getPositionY());
}

void CometNode::_OnFrame(float dt) {
    float life = extraLife(dt);
    m_untilBurst -= dt;
    if (m_untilBurst > 0) return;
    m_untilBurst = m_entry->settings[0].IntervalTime;
    if (m_entry->count >= 0) {
        burst(*m_entry, m_entry->count, life, nullptr);
        return;
    }
    // A negative count: all entries of the description at once.
    for (const auto& [id, any] : m_info->entries)
        if (const auto* entry = std::get_if<ParticleEntry>(&any))
            burst(*entry, -(id == 0 ? entry->count : entry->length), life, nullptr);
}

bool CometNode::arrived(INode*) {
    unschedule(bind(this, &CometNode::_OnFrame));
    reportMoveEnd();
    return true;
}

// --- CometNode3: one continuous trail

void CometNode3::addChild(Node* child) {
    if (m_head) m_head->addChild(child);
}

void CometNode3::startTrail() {
    if (m_trail) m_trail->remove();
    m_trail = burst(*m_entry, m_entry->count, 0, m_head);
}

float CometNode3::MoveTo(float speedFactor, float x, float y) {
    setScale(1);
    m_fadeLeft = 0;
    if (choose(m_status)) makeHead(m_status);
    if (!m_entry || !m_head) {
        reportPlayStop();
        return 0;
    }
    m_head->SetMoveEndEvent(bind(this, &CometNode3::arrived));
    float seconds = m_head->MoveTo(speedFactor, x - getPositionX(), y - getPositionY());
    startTrail();
    return seconds;
}

bool CometNode3::arrived(INode*) {
    if (m_entry->removeDelay <= 0) {
        ClearParticle();
        return true;
    }
    if (m_trail) m_trail->Stop();
    m_fadeLeft = float(m_entry->removeDelay) / 1000;
    schedule(bind(this, &CometNode3::fade));
    return true;
}

// Fades the head out while the trail ends.
void CometNode3::fade(float dt) {
    m_fadeLeft -= dt;
    float left = std::max(m_fadeLeft * 1000 / float(m_entry->removeDelay), 0.f);
    if (m_head) setOpacity(*m_head, uint8_t(255 * left));
    if (m_fadeLeft <= 0) ClearParticle();
}

void CometNode3::ClearParticle() {
    unschedule(bind(this, &CometNode3::fade));
    if (m_trail) m_trail->remove();
    reportPlayStop();
}

void CometNode4::Play(int status, float, bool, float speedFactor) {
    m_status = status;
    if (choose(status)) CometNode3::MoveTo(speedFactor, 0, float(m_entry->length));
}

// --- Trajectories

bool TrajectoryNode::begin() {
    m_status = 0;
    if (choose(0)) makeHeadForScreen();
    return m_entry && m_head;
}

void TrajectoryNode::run(Action* loop) {
    m_loop = loop;
    m_head->run(loop);
    startTrail();
}

void TrajectoryNode::PlayWidthRadius(float lap, float radius, bool counterClockwise) {
    if (begin())
        run(RepeatForever::create(CircularAction::create(lap, radius / getScaleX(), 0, counterClockwise)));
}

void TrajectoryNode::PlayWidthRect(float lap, float width, float height, bool counterClockwise) {
    if (!begin() || width + height <= 0) return;
    float half = lap / 2, along = half * width / (width + height), up = half - along;
    float x = width / getScaleX() / 2, y = height / getScaleX() / 2;
    if (!counterClockwise) x = -x;
    m_head->setPosition(-x, -y);
    run(RepeatForever::create(
        Sequence::create({engine::MoveTo::create(along, {x, -y}), engine::MoveTo::create(up, {x, y}),
                          engine::MoveTo::create(along, {-x, y}), engine::MoveTo::create(up, {-x, -y})})));
}

void TrajectoryNode::onEnter() {
    CometNode::onEnter();
    if (!m_loop || !m_head || m_loop->getTarget()) return;
    m_head->run(m_loop);
    startTrail();
}

void TrajectoryNode::onExit() {
    if (m_head) m_head->stopActions();
    CometNode::onExit();
}

void TrajectoryNode2::PlayWidthRect(float, float width, float height, bool clockwise, int startCorner) {
    m_status = 0;
    if (choose(0)) makeHeadForScreen();
    if (!m_entry || !m_head) return;
    float x = width / getScaleX() / 2, y = height / getScaleX() / 2;
    const Point corners[] = {{-x, y}, {x, y}, {x, -y}, {-x, -y}};  // in the order of `Corner`
    for (int i = 0; i < 4; ++i) m_route[i] = corners[(startCorner + (clockwise ? i + 1 : 3 - i)) & 3];
    m_head->SetMoveEndEvent(bind(this, &TrajectoryNode2::atCorner));
    m_head->setPosition(corners[startCorner & 3]);
    m_next = 0;
    m_head->MoveTo(0, m_route[0].x, m_route[0].y);
    startTrail();
}

bool TrajectoryNode2::atCorner(INode* head) {
    if (std::exchange(m_turning, true)) return true;  // a head without speed arrives at once
    m_next = (m_next + 1) % 4;
    head->Play(0);
    head->MoveTo(0, m_route[m_next].x, m_route[m_next].y);
    m_turning = false;
    return true;
}
