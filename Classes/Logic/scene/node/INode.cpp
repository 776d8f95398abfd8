#include "Classes/Logic/Object/INode.h"

#include <cmath>
#include <numbers>

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/Shine.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr int tipOrder = 100;
constexpr float flashSeconds = 0.8f;
constexpr uint8_t flashLight = 110;
constexpr float degreesPerRadian = 57.295776f;
}  // namespace

float Facing::rotationTo(float dx, float dy) {
    return std::atan2(-std::trunc(dy), std::trunc(dx)) * degreesPerRadian + 90;
}

Point Facing::step(int facing) {
    constexpr Point steps[] = {{0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}};
    return facing >= 0 && facing < 8 ? steps[facing] : Point();
}

int Facing::towards(float dx, float dy, int directions) {
    constexpr float halfTurn = std::numbers::pi_v<float>;
    float angle = std::atan2(dy, dx);
    if (angle < 0) angle += 2 * halfTurn;
    const float halfStep = halfTurn / float(directions);
    const int right = directions - directions / 4;
    const int facing = right - (int(angle / halfStep) + 1) / 2;  // rounded to whole steps
    return facing < 0 ? facing + directions : facing;
}

void NodeMoveState::forgetWay() {
    *this = {.speedBonus = speedBonus, .baseSpeed = baseSpeed, .path = std::move(path)};
}

INode::INode() { setScale(NodeManager::GetInstance()->scaleBase()); }

INode::~INode() { SetData(nullptr); }

int INode::GetNodeId() const { return m_info ? m_info->id : 0; }
NodeBaseInfo INode::footprint() const { return m_info ? m_info->base : NodeBaseInfo(); }
int INode::nodeType() const { return m_info ? m_info->Type : 0; }

NodeMoveState& INode::needMoveState() {
    if (!m_move) m_move = std::make_unique<NodeMoveState>();
    return *m_move;
}

NodePlayState& INode::needPlayState() {
    if (!m_play) m_play = std::make_unique<NodePlayState>();
    return *m_play;
}

void INode::SetMoveEndEvent(const NodeEvent& event) { m_moveEnd = event; }
void INode::SetPlayStopEvent(const NodeEvent& event) { m_playStop = event; }
void INode::reportMoveEnd() { m_moveEnd(this); }
void INode::reportPlayStop() { m_playStop(this); }

void INode::turnOrFace(float x, float y) {
    Point way{std::trunc(x - getPositionX()), std::trunc(y - getPositionY())};
    if (way == Point()) way = Facing::step(facing);
    setRotation(Facing::rotationTo(way.x, way.y));
}

void INode::SetData(NodeData* data) {
    NodeData* old = std::exchange(m_data, data);
    if (old && old != data && old->GetNode() == this) old->SetNode(nullptr);
    if (!data) return;
    // Only one node shows a record. The node before must forget it, since the record may be deleted first.
    if (INode* before = data->GetNode(); before && before != this) before->m_data = nullptr;
    data->SetNode(this);
}

void INode::drawAside(Point offset) {
    if (offset == m_aside || getScale() == 0) return;
    m_aside = offset;
    // In a box of one unit, the anchor moves the picture by the offset, and changes nothing else.
    Node::setContentSize({1, 1});
    setAnchor(offset * (-1 / getScale()));
}

void INode::setVisible(bool visible) {
    if (visible == isVisible()) return;
    Node::setVisible(visible);
    if (m_shadow) m_shadow->setVisible(visible);
}

void INode::onEnter() {
    Node::onEnter();
    if (std::exchange(m_exited, false)) ResumeActions();
    if (m_selfDriven) schedule(bind(this, &INode::_OnFrame));  // leaving the scene may have stopped it
}

void INode::onExit() {
    Node::onExit();
    m_exited = true;
}

void INode::PlayWithoutMap() {
    m_selfDriven = true;
    schedule(bind(this, &INode::_OnFrame));
}

void INode::_OnFrame(float dt) { QZ_SAME_NAME::ActionManager::GetInstance()->UpdateNodeFrame(this, dt); }

// --- Tips

void INode::AddTip(Node* tip) {
    tip->setPlacedByCorner(false);
    tip->setAnchor({0.5f, 0});
    tip->setPosition(GetTipPoint());
    tip->setScale(1 / getScale());  // undoes the node's scale
    CustomAddNode(tip, tipOrder, tip->getTag());
}

void INode::RemoveTip(Node* tip) {
    tip->setScale(tip->getScale() * getScale());
    tip->remove(false);  // it may be added to another node
}

Point INode::GetTipPoint() {
    float offset = m_info ? m_info->base.offsetX : 0;
    return {-offset / NodeManager::GetInstance()->scaleBase(), getContentSize().height * 0.5f};
}

// --- Flashing

void INode::RunFlashing() {
    StopFlashing();
    Sprite* sprite = GetTextureBase();
    if (!sprite || !sprite->isVisible()) return;
    // A selected node is shown in full light, even at night.
    m_colorBefore = sprite->getColor();
    sprite->setColor({});
    const auto shine = Ptr<Shine>::adopt(new Shine);
    shine->setOpacity(0);  // the action below makes the shine visible
    sprite->addChild(shine);
    m_flashing = RepeatForever::create(
        Sequence::create(FadeTo::create(flashSeconds, flashLight), FadeTo::create(flashSeconds, 0)));
    shine->run(m_flashing);
}

void INode::StopFlashing() {
    if (!m_flashing) return;
    Sprite* sprite = GetTextureBase();
    if (Node* shine = m_flashing->getTarget(); sprite && shine && shine->getParent() == sprite) {
        shine->remove();
        sprite->setColor(m_colorBefore);
    }
    m_flashing = nullptr;
}

bool INode::GetAttackPoint(int& x, int& y) {
    if (!m_info) return false;
    auto point = m_info->attackPoints.find(facing);
    if (point == m_info->attackPoints.end()) return false;
    x = point->second.x;
    y = point->second.y;
    return true;
}
