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

bool TrailNode::begin(int status) {
    if (!choose(status)) return false;
    if (m_head) m_head->remove();
    m_head = NodeManager::GetInstance()->GetNode(m_entry->node);
    if (!m_head) return false;
    m_head->Play(status);
    m_head->PlayWithoutMap();
    INode::addChild(m_head);
    return true;
}

bool TrailNode::beginOnScreen() {
    m_status = 0;
    if (!begin(0)) return false;
    // Uses this node's scale in x for both directions. The trajectories below do so, too.
    m_head->setScale(m_head->getScaleX() / getScaleX(), m_head->getScaleY() / getScaleX());
    return true;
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

void TrailNode::burstEnded(ParticleTool* tool) { tool->remove(); }

// --- CometNode: bursts at intervals

void CometNode::startTrail() {
    m_untilBurst = m_entry->settings[0].IntervalTime;
    schedule(bind(this, &CometNode::_OnFrame));
}

float CometNode::MoveTo(float speedFactor, float x, float y) {
    setScale(1);
    if (!begin(m_status)) {
        reportMoveEnd();
        return 0;
    }
    startTrail();
    m_head->SetMoveEndEvent(bind(this, &CometNode::arrived));
    return m_head->MoveTo(speedFactor, x - getPositionX(), y - getPositionY());
}

void CometNode::_OnFrame(float dt) {
    const float extraLife = nextExtraLife(dt);
    m_untilBurst -= dt;
    if (m_untilBurst > 0) return;
    m_untilBurst = m_entry->settings[0].IntervalTime;
    if (m_entry->count >= 0) {
        burst(*m_entry, m_entry->count, extraLife, nullptr);
        return;
    }
    // With a negative count, all entries of the description burst at once. Their numbers of particles are
    // negated, too.
    for (const auto& [id, any] : m_info->entries)
        if (const auto* entry = std::get_if<ParticleEntry>(&any)) {
            const int negated = id == 0 ? entry->count : entry->length;
            burst(*entry, -negated, extraLife, nullptr);
        }
}

bool CometNode::arrived(INode*) {
    unschedule(bind(this, &CometNode::_OnFrame));
    reportMoveEnd();
    return true;
}

float CometNode2::MoveTo(float speedFactor, float x, float y) {
    m_flightLeft = CometNode::MoveTo(speedFactor, x, y);
    return m_flightLeft;
}

float CometNode2::nextExtraLife(float dt) {
    m_flightLeft = std::max(m_flightLeft - dt, 0.f);
    return m_flightLeft;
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
    if (!begin(m_status)) {
        reportPlayStop();
        return 0;
    }
    m_head->SetMoveEndEvent(bind(this, &CometNode3::arrived));
    const float seconds = m_head->MoveTo(speedFactor, x - getPositionX(), y - getPositionY());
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
    const float part = std::max(m_fadeLeft * 1000 / float(m_entry->removeDelay), 0.f);
    if (m_head) setOpacity(*m_head, uint8_t(255 * part));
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

static constexpr float OwnSpeed = 0;  // speed factor, which missiles ignore

void TrajectoryNode::run(Action* loop) {
    m_loop = loop;
    m_head->run(loop);
    startTrail();
}

void TrajectoryNode::PlayWidthRadius(float lap, float radius, bool counterClockwise) {
    constexpr float startAngle = 0;
    if (beginOnScreen())
        run(RepeatForever::create(
            CircularAction::create(lap, radius / getScaleX(), startAngle, counterClockwise)));
}

void TrajectoryNode::PlayWidthRect(float lap, float width, float height, bool counterClockwise) {
    if (!beginOnScreen() || width + height <= 0) return;
    const float half = lap / 2, across = half * width / (width + height), up = half - across;  // seconds
    float x = width / getScaleX() / 2, y = height / getScaleX() / 2;
    if (!counterClockwise) x = -x;
    m_head->setPosition(-x, -y);
    run(RepeatForever::create(
        Sequence::create({engine::MoveTo::create(across, {x, -y}), engine::MoveTo::create(up, {x, y}),
                          engine::MoveTo::create(across, {-x, y}), engine::MoveTo::create(up, {-x, -y})})));
}

void TrajectoryNode::onEnter() {
    CometNode::onEnter();
    if (!m_loop || !m_head || m_loop->getTarget()) return;  // the loop still runs, or hasn't begun
    m_head->run(m_loop);
    startTrail();
}

void TrajectoryNode::onExit() {
    if (m_head) m_head->stopActions();
    CometNode::onExit();
}

void TrajectoryNode2::PlayWidthRect(float, float width, float height, bool clockwise, int startCorner) {
    if (!beginOnScreen()) return;
    const float x = width / getScaleX() / 2, y = height / getScaleX() / 2;
    const Point corners[] = {{-x, y}, {x, y}, {x, -y}, {-x, -y}};  // in the order of `Corner`
    // The route begins at the corner after `startCorner`, and ends at `startCorner`.
    for (int i = 0; i < 4; ++i) m_route[i] = corners[(startCorner + (clockwise ? i + 1 : 3 - i)) & 3];
    m_head->SetMoveEndEvent(bind(this, &TrajectoryNode2::atCorner));
    m_head->setPosition(corners[startCorner & 3]);
    m_next = 0;
    m_head->MoveTo(OwnSpeed, m_route[0].x, m_route[0].y);
    startTrail();
}

bool TrajectoryNode2::atCorner(INode* head) {
    if (m_turning) return true;  // a head without a speed arrives during the call of `MoveTo` below
    m_turning = true;
    m_next = (m_next + 1) % 4;
    head->Play(0);
    head->MoveTo(OwnSpeed, m_route[m_next].x, m_route[m_next].y);
    m_turning = false;
    return true;
}
