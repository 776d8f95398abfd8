#include "Classes/Logic/scene/node/MixNode.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/node/FlyerNode.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/RoleNode.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {
constexpr int notAPart = -99;  // tag of children that aren't parts

// Whether a node is a single picture, which never reports the end of a play.
bool isPicture(INode* node) { return dynamic_cast<StaticNode*>(node); }
}  // namespace

// --- MixNode

template <class F>
void MixNode::each(F&& f) {
    std::vector<Ptr<INode>> parts(m_parts.begin(), m_parts.end());  // `f` may change `m_parts`
    for (INode* part : parts) f(part);
}

void MixNode::addChild(Node* child) {
    auto* part = dynamic_cast<INode*>(child);
    if (!part || child->getTag() == notAPart) return INode::addChild(child);
    // The first part of these types decides how the composite flies to a target. Any part that flies straight
    // ahead changes that.
    const int type = part->nodeType();
    const bool mayDecide = type == NodeType::Frames || type == NodeType::Revolve ||
                           type == NodeType::AnimatedEffect || type == NodeType::Effect4;
    const bool decides = mayDecide && !std::exchange(m_decided, true);
    const bool fliesAhead = part->flightMode == FlightFromWeapon || part->flightMode == FlightAhead;
    if ((decides && part->flightMode != FlightNone) || fliesAhead) flightMode = part->flightMode;
    if (!isPicture(part)) {
        needPlayState().kind = NodePlayState::Composite;
        m_reporting.push_back(part);
    }
    int index = int(m_parts.size());
    m_parts.push_back(part);
    INode::addChild(part, index, index);
    part->SetPlayStopEvent(bind(this, &MixNode::partEnded));
}

void MixNode::removePart(Node* child) {
    std::erase(m_parts, child);
    std::erase(m_reporting, child);
    removeChild(child);
}

void MixNode::replacePart(INode* old, INode* part) {
    std::replace(m_parts.begin(), m_parts.end(), old, part);
    std::erase(m_reporting, old);
    if (!isPicture(part)) m_reporting.push_back(part);
    INode::addChild(part, old->getZ(), old->getTag());
    part->SetPlayStopEvent(bind(this, &MixNode::partEnded));
    removeChild(old);
}

void MixNode::playAll(int status, const std::function<void(INode*)>& play) {
    m_status = status;
    m_finished = 0;
    each(play);
    measure();
}

void MixNode::Play(int status) {
    playAll(status, [=](INode* part) { part->Play(status); });
}
void MixNode::Play(int status, float duration) {
    playAll(status, [=](INode* part) { part->Play(status, duration); });
}
void MixNode::Play(int status, float duration, bool loop) {
    playAll(status, [=](INode* part) { part->Play(status, duration, loop); });
}
void MixNode::PlayAndStop(int status, int frame, bool loop) {
    playAll(status, [=](INode* part) {
        if (isPicture(part))
            part->Play(status);
        else
            part->PlayAndStop(status, frame, loop);
    });
}

void MixNode::stop() {
    each([](INode* part) { part->stop(); });
}
void MixNode::stopAt(int frame) {
    each([=](INode* part) { part->stopAt(frame); });
}
void MixNode::ResumeActions() {
    each([](INode* part) { part->ResumeActions(); });
}
void MixNode::RunFlashing() {
    each([](INode* part) { part->RunFlashing(); });
}
void MixNode::StopFlashing() {
    each([](INode* part) { part->StopFlashing(); });
}

bool MixNode::partEnded(INode*) {
    if (++m_finished < int(m_reporting.size())) return true;
    m_finished = 0;
    m_status = -1;
    reportPlayStop();
    return true;
}

bool MixNode::partArrived(INode*) {
    reportMoveEnd();
    return true;
}

float MixNode::MoveTo(float speedFactor, float x, float y) {
    m_status = 0;
    Point way = Point{x, y} - getPosition();
    each([&](INode* part) {
        part->SetMoveEndEvent(bind(this, &MixNode::partArrived));
        part->MoveTo(speedFactor, part->getPositionX() + way.x, part->getPositionY() + way.y);
    });
    return 0;
}

void MixNode::measure() {
    for (INode* part : m_parts) {
        Size size = part->getContentSize();
        float halfWidth = std::trunc(size.width * 0.5f), halfHeight = std::trunc(size.height * 0.5f);
        m_box.left = std::min(m_box.left, int(part->getPositionX() - halfWidth));
        m_box.right = std::max(m_box.right, int(part->getPositionX() + halfWidth));
        m_box.top = std::max(m_box.top, int(part->getPositionY() + halfHeight));
        m_box.bottom = std::min(m_box.bottom, int(part->getPositionY() - halfHeight));
    }
}

Size MixNode::getContentSize() const {
    if (!m_box.isMeasured()) return {};
    return {float(m_box.right - m_box.left), float(m_box.top - m_box.bottom)};
}

bool MixNode::NodeTouched(Point point) {
    if (!m_box.isMeasured()) measure();
    Point at = point - getPosition();
    return at.x > getScaleX() * float(m_box.left) && at.x < getScaleX() * float(m_box.right) &&
           at.y > getScaleY() * float(m_box.bottom) && at.y < getScaleY() * float(m_box.top);
}

Point MixNode::GetTipPoint() {
    if (!m_box.isMeasured()) measure();
    Point place = NodePointMgr::GetInstance()->GetTipPoint(GetNodeId());
    float offset = m_info ? m_info->base.offsetX : 0;
    return {-offset / NodeManager::GetInstance()->scaleBase() + place.x, float(m_box.top) + place.y};
}

bool MixNode::GetAttackPoint(int& x, int& y) {
    if (!m_info) return false;
    int direction = 0;
    for (INode* part : m_parts)
        if (part->facing > 0 && m_info->attackPoints.contains(part->facing)) {
            direction = part->facing;
            break;
        }
    auto point = m_info->attackPoints.find(direction);
    if (point == m_info->attackPoints.end()) return false;
    x = point->second.x;
    y = point->second.y;
    return true;
}

NodePointMgr* NodePointMgr::GetInstance() {
    static NodePointMgr manager;
    return &manager;
}

NodePointMgr::NodePointMgr() {
    constexpr int tips = 1;
    auto document = Tinyxml_loader::LoadDescription("xml/act/NodePointInfo.xml");
    for (Row group : Row(document).child())
        if (group.i32("Type") == tips)
            for (Row row : group) m_points[row.i32("NodeId")] = {row.i16("x"), row.i16("y")};
}

Point NodePointMgr::GetTipPoint(int node) const {
    auto point = m_points.find(node);
    return point == m_points.end() ? Point() : Point{float(point->second.x), float(point->second.y)};
}

// --- DataNode

INode* DataNode::inner(int kind) {
    Ptr<INode>& node = m_inner[kind];
    if (kind == NodeType::Composite) {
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
        switch (kind) {
            case NodeType::Picture: node = autoreleased(new StaticNode); break;
            case NodeType::Role: node = autoreleased(new RoleNode); break;
            case NodeType::Flyer: node = autoreleased(new FlyerNode); break;
            case NodeType::Stretching: node = autoreleased(new StretchingNode); break;
            default: node = autoreleased(new QZ_SAME_NAME::ActionNode); break;  // animated pictures
        }
        node->setScale(1);  // only the outer node is scaled
    }
    if (auto* both = dynamic_cast<MixNode*>(node->getParent())) both->removePart(node);
    return node;
}

void DataNode::SetCurNode(int id) {
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    if (m_current) m_current->remove();
    m_current = inner(status ? status->kind : uint8_t(NodeType::Frames));
    m_current->SetNode(m_info);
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

// --- MixActionNode

void MixActionNode::Play(int status, float duration, bool loop) {
    m_duration = duration;
    m_loop = loop;
    const auto* swarm = m_info ? m_info->entry<SwarmEntry>(status) : nullptr;
    m_status = swarm ? status : -1;
    if (!swarm) return;
    m_pending = swarm->NodeNum;
    m_elapsed = 0;
    auto either = [] { return 2 * random01() - 1; };
    for (int i = 0; i < swarm->NodeNum; ++i) {
        float delay = i ? swarm->Interval + either() * swarm->IntervalVar : 0;
        int x = int(either() * float(swarm->w)), y = int(either() * float(swarm->h));
        m_waiting.push_back({.node = swarm->NodeId, .delay = delay, .x = x, .y = y});
    }
    schedule(bind(this, &MixActionNode::spawn));
}

void MixActionNode::spawn(float dt) {
    m_elapsed += dt / QZ_SAME_NAME::ActionManager::GetInstance()->GetDelayFactor();
    for (size_t i = 0; i < m_waiting.size();) {
        Item item = m_waiting[i];
        if (item.delay > m_elapsed) {
            ++i;
            continue;
        }
        m_waiting.erase(m_waiting.begin() + long(i));
        INode* child = item.node == GetNodeId() ? nullptr : NodeManager::GetInstance()->GetNode(item.node);
        if (!child) {
            --m_pending;
            continue;
        }
        child->PlayWithoutMap();
        child->SetPlayStopEvent(bind(this, &MixActionNode::childEnded));
        child->setPosition(float(item.x), float(item.y));
        child->Play(m_status, m_duration, m_loop);
        addChild(child);
    }
    if (m_waiting.empty()) unschedule(bind(this, &MixActionNode::spawn));
}

bool MixActionNode::childEnded(INode* child) {
    child->remove();
    if (--m_pending == 0) PlayEndCallback();
    return true;
}

void MixActionNode::stop() {
    unschedule(bind(this, &MixActionNode::spawn));
    removeChildren();
}
