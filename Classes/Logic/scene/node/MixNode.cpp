#include "Classes/Logic/scene/node/MixNode.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/RoleNode.h"

using namespace engine;

namespace {
constexpr int notAPart = -99;  // tag of child nodes that don't count as parts

// Whether a node is a single picture, which never reports the end of a play.
bool isPicture(INode* node) { return dynamic_cast<StaticNode*>(node); }
}  // namespace

template <class F>
void MixNode::each(F&& f) {
    std::vector<Ptr<INode>> parts(m_parts.begin(), m_parts.end());  // `f` may change `m_parts`
    for (INode* part : parts) f(part);
}

void MixNode::addChild(Node* child) {
    auto* part = dynamic_cast<INode*>(child);
    if (!part || child->getTag() == notAPart) return INode::addChild(child);
    takeFlightMode(*part);
    if (!isPicture(part)) {
        needPlayState().kind = NodePlayState::Composite;
        m_reporting.push_back(part);
    }
    const int index = int(m_parts.size()), z = index, tag = index;
    m_parts.push_back(part);
    INode::addChild(part, z, tag);
    part->SetPlayStopEvent(bind(this, &MixNode::partEnded));
}

void MixNode::takeFlightMode(const INode& part) {
    // The first part with one of these types sets the composite's flight mode. Parts that fly straight ahead
    // set it, too, whatever their type.
    const int type = part.nodeType();
    const bool mayDecide = type == NodeType::Frames || type == NodeType::Revolve ||
                           type == NodeType::AnimatedEffect || type == NodeType::Effect4;
    const bool decides = mayDecide && !m_hasDecider;
    if (decides) m_hasDecider = true;
    const bool fliesAhead = part.flightMode == FlightFromWeapon || part.flightMode == FlightAhead;
    if ((decides && part.flightMode != FlightNone) || fliesAhead) flightMode = part.flightMode;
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
    ++m_finished;
    if (m_finished < int(m_reporting.size())) return true;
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
    const Point way = Point{x, y} - getPosition();
    each([&](INode* part) {
        part->SetMoveEndEvent(bind(this, &MixNode::partArrived));
        part->MoveTo(speedFactor, part->getPositionX() + way.x, part->getPositionY() + way.y);
    });
    return 0;
}

void MixNode::measure() {
    for (INode* part : m_parts) {
        const Size size = part->getContentSize();
        const float halfWidth = std::trunc(size.width * 0.5f), halfHeight = std::trunc(size.height * 0.5f);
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
    const Point at = point - getPosition();
    return at.x > getScaleX() * float(m_box.left) && at.x < getScaleX() * float(m_box.right) &&
           at.y > getScaleY() * float(m_box.bottom) && at.y < getScaleY() * float(m_box.top);
}

Point MixNode::GetTipPoint() {
    if (!m_box.isMeasured()) measure();
    const Point further = NodePointMgr::GetInstance()->GetTipPoint(GetNodeId());
    const float offset = m_info ? m_info->base.offsetX : 0;
    return {-offset / NodeManager::GetInstance()->scaleBase() + further.x, float(m_box.top) + further.y};
}

bool MixNode::GetAttackPoint(int& x, int& y) {
    if (!m_info) return false;
    // Uses the direction of the first part that looks in a direction with an attack point; if there is none,
    // Down.
    int direction = Facing::Down;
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

// --- NodePointMgr

NodePointMgr* NodePointMgr::GetInstance() {
    static NodePointMgr manager;
    return &manager;
}

NodePointMgr::NodePointMgr() {
    constexpr int tips = 1;  // the type of offsets for tips; the file also has points of other types
    auto document = Tinyxml_loader::LoadDescription("xml/act/NodePointInfo.xml");
    for (Row group : Row(document).child())
        if (group.i32("Type") == tips)
            for (Row row : group) m_points[row.i32("NodeId")] = {row.i16("x"), row.i16("y")};
}

Point NodePointMgr::GetTipPoint(int node) const {
    auto point = m_points.find(node);
    return point == m_points.end() ? Point() : Point{float(point->second.x), float(point->second.y)};
}
