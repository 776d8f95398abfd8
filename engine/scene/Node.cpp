#include "engine/scene/Node.h"

#include <numbers>

#include "engine/actions/ActionManager.h"
#include "engine/scene/Scheduler.h"

namespace engine {

namespace {
uint64_t arrivals = 0;
}

Node::~Node() {
    forgetTime();
    for (Node* child : m_children) {
        child->m_parent = nullptr;
        child->release();
    }
}

// --- Place

void Node::setPosition(Point position) {
    m_position = position;
    m_moved = true;
}

void Node::setScale(float x, float y) {
    m_scaleX = x;
    m_scaleY = y;
    m_moved = true;
}

void Node::setScaleX(float scale) {
    m_scaleX = scale;
    m_moved = true;
}

void Node::setScaleY(float scale) {
    m_scaleY = scale;
    m_moved = true;
}

void Node::setRotation(float degrees) {
    m_rotationX = m_rotationY = degrees;
    m_moved = true;
}

void Node::setRotationX(float degrees) {
    m_rotationX = degrees;
    m_moved = true;
}

void Node::setRotationY(float degrees) {
    m_rotationY = degrees;
    m_moved = true;
}

void Node::setAnchor(Point anchor) {
    m_anchor = anchor;
    m_moved = true;
}

void Node::setPlacedByCorner(bool byCorner) {
    m_byCorner = byCorner;
    m_moved = true;
}

void Node::setContentSize(Size size) {
    m_size = size;
    m_moved = true;
}

const Transform& Node::toParentTransform() const {
    if (!m_moved) return m_transform;
    constexpr float radians = std::numbers::pi_v<float> / 180;
    const Point pivot{m_anchor.x * m_size.width, m_anchor.y * m_size.height};
    Transform t;
    // Plain numbers for the plain case, which is nearly every node.
    const float cosY = m_rotationY == 0 ? 1 : std::cos(m_rotationY * radians);
    const float sinY = m_rotationY == 0 ? 0 : std::sin(m_rotationY * radians);
    const float cosX = m_rotationX == 0 ? 1 : std::cos(m_rotationX * radians);
    const float sinX = m_rotationX == 0 ? 0 : std::sin(m_rotationX * radians);
    t.a = cosY * m_scaleX;
    t.b = -sinY * m_scaleX;
    t.c = sinX * m_scaleY;
    t.d = cosX * m_scaleY;
    t.tx = m_position.x + (m_byCorner ? pivot.x : 0) - t.a * pivot.x - t.c * pivot.y;
    t.ty = m_position.y + (m_byCorner ? pivot.y : 0) - t.b * pivot.x - t.d * pivot.y;
    m_transform = t;
    m_moved = false;
    return m_transform;
}

Transform Node::toWorldTransform() const {
    Transform t = toParentTransform();
    for (const Node* node = m_parent; node; node = node->m_parent) t = node->toParentTransform() * t;
    return t;
}

// A node without size in the world, by a scale of 0, has no inside: its points are nowhere.
Point Node::toLocal(Point world) const {
    const Transform t = toWorldTransform();
    const bool flat = !t.isFinite() || t.determinant() == 0;
    return flat ? Point{NAN, NAN} : t.inverse().apply(world);
}

Point Node::toLocalFromAnchor(Point world) const {
    return toLocal(world) - Point{m_anchor.x * m_size.width, m_anchor.y * m_size.height};
}

Rect Node::boundingBox() const { return toParentTransform().apply(Rect({}, getContentSize())); }

// --- Tree

void Node::setZ(int32_t z) {
    if (m_parent)
        m_parent->reorder(this, z);
    else
        m_z = z;
}

void Node::addChild(Node* child, int32_t z, int32_t tag) {
    child->retain();
    if (child->m_parent) child->m_parent->removeChild(child, false);
    child->m_z = z;
    child->m_tag = tag;
    child->m_parent = this;
    child->m_arrival = ++arrivals;
    m_children.push_back(child);
    m_unsorted = true;
    if (m_entered && !child->m_entered) child->onEnter();
}

void Node::reorder(Node* child, int32_t z) {
    if (child->m_z == z) return;
    child->m_z = z;
    child->m_arrival = ++arrivals;
    m_unsorted = true;
}

void Node::removeChild(Node* child, bool cleanup) {
    if (!child || child->m_parent != this) return;
    Ptr<Node> alive = child;
    if (child->m_entered) child->onExit();
    if (child->m_parent != this) return;  // it left by itself
    m_children.erase(std::find(m_children.begin(), m_children.end(), child));
    child->m_parent = nullptr;
    child->release();
    if (cleanup) child->cleanUp();
}

void Node::removeChildren(bool cleanup) {
    while (!m_children.empty()) removeChild(m_children.back(), cleanup);
}

void Node::remove(bool cleanup) {
    if (m_parent) m_parent->removeChild(this, cleanup);
}

// Most nodes never have schedules or actions, and come and go in thousands.
void Node::forgetTime() {
    if (!std::exchange(m_usesTime, false)) return;
    Scheduler::unscheduleOwn(this);
    ActionManager::stopAll(this);
}

void Node::cleanUp() {
    forgetTime();
    for (Node* child : m_children) child->cleanUp();
}

Node* Node::findChild(int32_t tag) const {
    auto found =
        std::find_if(m_children.begin(), m_children.end(), [tag](Node* c) { return c->m_tag == tag; });
    return found == m_children.end() ? nullptr : *found;
}

void Node::onEnter() {
    m_entered = true;
    // Children may come and go meanwhile, and each enters once.
    std::vector<Ptr<Node>> all(m_children.begin(), m_children.end());
    for (auto& child : all)
        if (child->m_parent == this && !child->m_entered) child->onEnter();
}

void Node::onExit() {
    m_entered = false;
    std::vector<Ptr<Node>> all(m_children.begin(), m_children.end());
    for (auto& child : all)
        if (child->m_parent == this && child->m_entered) child->onExit();
}

void Node::sortChildren() {
    if (!m_unsorted) return;
    m_unsorted = false;
    std::sort(m_children.begin(), m_children.end(), [](const Node* a, const Node* b) {
        return a->m_z != b->m_z ? a->m_z < b->m_z : a->m_arrival < b->m_arrival;
    });
}

void Node::visit(const Transform& parent) {
    if (!m_visible) return;
    const Transform here = parent * toParentTransform();
    if (!here.isFinite()) return;
    sortChildren();
    size_t i = 0;
    for (; i < m_children.size() && m_children[i]->m_z < 0; ++i) m_children[i]->visit(here);
    draw(here);
    for (; i < m_children.size(); ++i) m_children[i]->visit(here);
}

// --- Time

Action* Node::run(Action* action) {
    m_usesTime = true;
    return ActionManager::run(this, action);
}
void Node::stopActions() { ActionManager::stopAll(this); }
void Node::stopActions(int32_t tag) { ActionManager::stop(this, tag); }
Action* Node::findAction(int32_t tag) const { return ActionManager::find(this, tag); }

void Node::schedule(Callback<void(float)> callback, float interval) {
    m_usesTime = true;
    Scheduler::scheduleOwn(this, std::move(callback), interval);
}
void Node::unschedule(const Callback<void(float)>& callback) { Scheduler::unscheduleOwn(this, callback); }
void Node::scheduleUpdate() { schedule(bind(static_cast<Ref*>(this), &Ref::update)); }
void Node::unscheduleUpdate() { unschedule(bind(static_cast<Ref*>(this), &Ref::update)); }

}  // namespace engine
