// In each frame `visit` updates a node's transform, and `drawTree` draws the node and visits its children.
#include "engine/scene/Node.h"

#include <array>
#include <numbers>

#include "engine/actions/Action.h"
#include "engine/actions/ActionManager.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

uint32_t arrivals = 0;  // of children at any parent; see `m_arrival`

void turn(float degrees, float& cosine, float& sine) {
    double radians = degrees * std::numbers::pi / 180;
    cosine = float(std::cos(radians));
    sine = float(std::sin(radians));
}

}  // namespace

Node* Node::create() { return autoreleased(new Node); }

Node::Node() = default;

Node::~Node() {
    for (const auto& entry : m_schedules) entry->removed = true;
    ActionManager::forget(this);
    for (Node* child : m_children) {
        child->m_parent = nullptr;
        child->release();
    }
}

// --- Position

void Node::setPosition(Point position) {
    if (position == m_position) return;
    m_position = position;
    markMoved();
}

void Node::setScale(float x, float y) {
    m_scaleX = x;
    m_scaleY = y;
    markMoved();
}

void Node::setScaleX(float scale) {
    m_scaleX = scale;
    markMoved();
}

void Node::setScaleY(float scale) {
    m_scaleY = scale;
    markMoved();
}

void Node::setRotation(float degrees) {
    setRotationX(degrees);
    setRotationY(degrees);
}

void Node::setRotationX(float degrees) {
    if (degrees == m_rotationX) return;
    m_rotationX = degrees;
    turn(degrees, m_cosX, m_sinX);
    markMoved();
}

void Node::setRotationY(float degrees) {
    if (degrees == m_rotationY) return;
    m_rotationY = degrees;
    turn(degrees, m_cosY, m_sinY);
    markMoved();
}

void Node::setFlipScale(float factor) {
    m_flipScale = factor;
    markMoved();
}

void Node::setAnchor(Point anchor) {
    m_anchor = anchor;
    markMoved();
}

void Node::setPlacedByCorner(bool byCorner) {
    m_byCorner = byCorner;
    markMoved();
}

void Node::setContentSize(Size size) {
    if (size == m_size) return;
    m_size = size;
    markMoved();
}

bool Node::isVisibleInTree() const {
    for (const Node* node = this; node; node = node->m_parent)
        if (!node->m_visible) return false;
    return true;
}

[[gnu::always_inline]] inline Transform Node::localTransform() const {
    float ax = m_anchor.x * m_size.width, ay = m_anchor.y * m_size.height;
    Transform t;
    t.a = m_cosY * m_scaleX;
    t.b = -m_sinY * m_scaleX;
    t.c = m_sinX * m_scaleY;
    t.d = m_cosX * m_scaleY;
    t.tx = m_position.x - t.a * ax - t.c * ay;
    t.ty = m_position.y - t.b * ax - t.d * ay;
    if (m_byCorner) {
        t.tx += ax;
        t.ty += ay;
    }
    if (m_flipScale != 1) {
        float centre = m_size.width / 2 * (1 - m_flipScale);
        t.tx += t.a * centre;
        t.ty += t.b * centre;
        t.a *= m_flipScale;
        t.b *= m_flipScale;
    }
    return t;
}

Transform Node::toParentTransform() const { return localTransform(); }

Transform Node::toWorldTransform() const {
    Transform t = toParentTransform();
    for (const Node* node = m_parent; node; node = node->m_parent) t = node->toParentTransform() * t;
    return t;
}

Point Node::toLocal(Point world) const { return toWorldTransform().inverse().apply(world); }

Rect Node::boundingBox() const { return toParentTransform().apply(Rect({}, m_size)); }

// --- Children

void Node::addChild(Node* child) { addChild(child, child->m_z, child->m_tag); }
void Node::addChild(Node* child, int z) { addChild(child, z, child->m_tag); }

void Node::addChild(Node* child, int z, int tag) {
    Ptr<Node> hold(child);
    if (child->m_parent) child->m_parent->detach(child, false);
    child->m_z = z;
    child->m_tag = tag;
    child->m_arrival = ++arrivals;
    child->m_parent = this;
    child->markMoved();
    child->retain();
    m_children.push_back(child);
    m_unsorted = true;
    if (m_entered) child->onEnter();
}

void Node::reorder(Node* child, int z) {
    if (child->m_z == z) return;
    child->m_z = z;
    child->m_arrival = ++arrivals;
    m_unsorted = true;
}

void Node::detach(Node* child, bool cleanup) {
    Ptr<Node> hold(this);  // a child that leaves may close the whole screen
    if (child->m_entered) child->onExit();
    if (cleanup) child->cleanup();
    auto place = std::find(m_children.begin(), m_children.end(), child);
    if (place == m_children.end()) return;  // onExit has removed it already
    m_children.erase(place);
    child->m_parent = nullptr;
    child->release();
}

void Node::removeChild(Node* child, bool cleanup) {
    if (!child || child->m_parent != this) return;
    Ptr<Node> hold(child);
    detach(child, cleanup);
}

void Node::removeChildren(bool cleanup) {
    // Only the present children: an onExit may add new ones.
    std::vector<Ptr<Node>> now(m_children.begin(), m_children.end());
    for (Node* child : now) removeChild(child, cleanup);
}

void Node::remove(bool cleanup) {
    if (m_parent) m_parent->removeChild(this, cleanup);
}

Node* Node::findChild(int tag) const {
    for (Node* child : m_children)
        if (child->m_tag == tag) return child;
    return nullptr;
}

void Node::sortChildren() {
    if (!m_unsorted) return;
    m_unsorted = false;
    // No two children have the same arrival, so the sort needn't be stable, and takes no memory.
    auto before = [](const Node* a, const Node* b) {
        return a->m_z != b->m_z ? a->m_z < b->m_z : a->m_arrival < b->m_arrival;
    };
    if (!std::is_sorted(m_children.begin(), m_children.end(), before))
        std::sort(m_children.begin(), m_children.end(), before);
}

// --- Life in the scene

namespace {
// A copy of the children, which stay alive while code runs that may change the list. Up to 16 need no memory
// from the heap, since nodes often enter and leave while lists scroll.
class Children {
public:
    explicit Children(const std::vector<Node*>& children) : m_count(children.size()) {
        if (m_count > m_few.size()) m_many.resize(m_count);
        std::copy(children.begin(), children.end(), begin());
    }
    Ptr<Node>* begin() { return m_many.empty() ? m_few.data() : m_many.data(); }
    Ptr<Node>* end() { return begin() + m_count; }

private:
    size_t m_count;
    std::array<Ptr<Node>, 16> m_few;
    std::vector<Ptr<Node>> m_many;
};
}  // namespace

void Node::onEnter() {
    if (!m_entered) {
        m_entered = true;
        for (const auto& entry : m_schedules) entry->paused = false;
    }
    if (m_children.empty()) return;
    for (Node* child : Children(m_children))
        if (m_entered && child->m_parent == this && !child->m_entered) child->onEnter();
}

void Node::onExit() {
    if (m_entered) {
        m_entered = false;
        for (const auto& entry : m_schedules) entry->paused = true;
    }
    if (m_children.empty()) return;
    for (Node* child : Children(m_children))
        if (child->m_parent == this && child->m_entered) child->onExit();
}

// --- Actions and schedules

Action* Node::run(Action* action) {
    ActionManager::add(this, action);
    return action;
}

void Node::stopActions() {
    ActionManager::remove(this, [](const Action&) { return true; });
}
void Node::stopActions(int tag) {
    ActionManager::remove(this, [tag](const Action& action) { return action.getTag() == tag; });
}
void Node::stopAction(Action* action) {
    ActionManager::remove(this, [action](const Action& other) { return &other == action; });
}

Action* Node::findAction(int tag) const {
    for (const auto& action : m_actions)
        if (action && action->getTag() == tag) return action;
    return nullptr;
}

int Node::runningActions() const {
    return int(std::ranges::count_if(m_actions, [](const Action* action) { return action != nullptr; }));
}

Scheduler::Handle Node::findOwn(const Callback<void(float)>& callback) const {
    for (const auto& entry : m_schedules)
        if (!entry->removed && entry->callback == callback) return entry;
    return nullptr;
}

void Node::schedule(const Callback<void(float)>& callback, float interval) {
    if (auto entry = findOwn(callback)) {
        entry->interval = interval;
        return;
    }
    auto entry = Scheduler::add(callback, interval);
    entry->paused = !m_entered;
    std::erase_if(m_schedules, [](const auto& old) { return old->removed; });
    m_schedules.push_back(std::move(entry));
}

void Node::unschedule(const Callback<void(float)>& callback) {
    if (auto entry = findOwn(callback)) entry->removed = true;
}

void Node::unscheduleAll() {
    for (const auto& entry : m_schedules) entry->removed = true;
    m_schedules.clear();
}

void Node::scheduleUpdate() { schedule(bind(static_cast<Ref*>(this), &Ref::update)); }

void Node::cleanup() {
    stopActions();
    unscheduleAll();
    if (m_children.empty()) return;
    for (Node* child : Children(m_children)) child->cleanup();
}

// --- Drawing

void Node::visit(Renderer& renderer, const Transform& parent, bool parentMoved) {
    if (!m_visible) {
        m_moved |= parentMoved;  // its transform will be updated when it is shown
        return;
    }
    if (m_moved || parentMoved) {
        m_drawTransform = parent * localTransform();
        m_drawable = m_drawTransform.isFinite();
        m_moved = true;  // so that `drawTree` also updates the children
    }
    if (m_drawable) {
        constexpr float alphaThreshold = 0;
        constexpr bool inverted = false;
        if (m_mask)
            renderer.drawMasked(m_mask, Transform(), alphaThreshold, inverted, [&] { drawTree(renderer); });
        else
            drawTree(renderer);
    }
    m_moved = false;
}

void Node::setMask(Node* mask) { m_mask = mask; }

void Node::drawTree(Renderer& renderer) {
    if (m_children.empty()) return draw(renderer);
    sortChildren();
    size_t i = 0;
    for (; i < m_children.size() && m_children[i]->m_z < 0; ++i)
        m_children[i]->visit(renderer, m_drawTransform, m_moved);
    draw(renderer);
    for (; i < m_children.size(); ++i) {
        // Thousands of nodes don't fit into the cache, so a later one is loaded while this one is drawn.
        constexpr size_t ahead = 4, cacheLine = 64, readByVisit = 6 * cacheLine;
        if (i + ahead < m_children.size()) {
            const char* next = reinterpret_cast<const char*>(m_children[i + ahead]);
            for (size_t at = 0; at < readByVisit; at += cacheLine) __builtin_prefetch(next + at);
        }
        m_children[i]->visit(renderer, m_drawTransform, m_moved);
    }
}

void Node::numberForTouch(uint32_t& last) {
    m_touchOrder = 0;
    if (!m_visible) return;
    sortChildren();
    size_t i = 0;
    for (; i < m_children.size() && m_children[i]->m_z < 0; ++i) m_children[i]->numberForTouch(last);
    m_touchOrder = ++last;
    for (; i < m_children.size(); ++i) m_children[i]->numberForTouch(last);
    if (isTouchedBeforeContent()) m_touchOrder = ++last;
}

}  // namespace engine
