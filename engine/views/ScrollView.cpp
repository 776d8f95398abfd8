// While a finger drags the content, `touchMoved` moves it; afterwards, and for animated changes, `move` does
// so in each frame.
#include "engine/views/ScrollView.h"

#include "engine/base/Thumb.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

namespace engine {

namespace {

constexpr float animationSeconds = 0.15f;
constexpr float bouncePart = 0.2f;  // of the view: how far a drag moves the content beyond its limits
constexpr float speedLeftAfterSecond = 0.05f;  // the part of its speed that gliding content keeps
// Units a second. Slower content stops, since a tap on a moving list only stops it, and such a slow one seems
// to stand still.
constexpr float slowestGlide = 60;

}  // namespace

ScrollView::ScrollView() {
    setAnchor({0, 0});
    setPlacedByCorner(false);
}

ScrollView* ScrollView::create(Size view, Node* container) {
    auto* scroll = autoreleased(new ScrollView);
    return scroll->init(view, container) ? scroll : nullptr;
}

bool ScrollView::init(Size view, Node* container) {
    setViewSize(view);
    setContainer(container ? container : Node::create());
    setTouchEnabled(true);
    return true;
}

void ScrollView::setContainer(Node* container) {
    if (!container || container == container_) return;
    if (container_) removeChild(container_);
    container_ = container;
    container->setAnchor({0, 0});
    container->setPlacedByCorner(false);
    addChild(container);
}

void ScrollView::setViewSize(Size size) {
    m_view = size;
    Node::setContentSize(size);
    measureInsets();
}

void ScrollView::setContentSize(Size size) {
    if (container_) container_->setContentSize(size);
    measureInsets();
}

Size ScrollView::getContentSize() const { return container_ ? container_->getContentSize() : Size(); }

void ScrollView::setDirection(int direction) { direction_ = direction; }

void ScrollView::setDelegate(ScrollViewDelegate* delegate) {
    m_delegate = delegate;
    m_delegateRef = dynamic_cast<Ref*>(delegate);
}

// --- Offset

Point ScrollView::getContentOffset() const { return container_->getPosition(); }

Point ScrollView::minOffset() {
    Size content = container_->getContentSize();
    return {m_view.width - content.width * container_->getScaleX(),
            m_view.height - content.height * container_->getScaleY()};
}

Point ScrollView::maxOffset() { return {}; }

Point ScrollView::inRange(Point offset) {
    const Point low = minOffset(), high = maxOffset();
    return {std::max(low.x, std::min(high.x, offset.x)), std::max(low.y, std::min(high.y, offset.y))};
}

void ScrollView::tell(void (ScrollViewDelegate::*event)(ScrollView*), bool changed) {
    Ptr<Ref> listener(m_delegateRef.get()), self(this);
    // A delegate that sets offset or zoom in its call isn't called again if that changed nothing: otherwise
    // this would never end.
    if (!listener || (!changed && m_notifying)) return;
    ++m_notifying;
    (m_delegate->*event)(this);
    --m_notifying;
}

void ScrollView::place(Point offset) {
    const bool changed = container_->getPosition() != offset;
    container_->setPosition(offset);
    tell(&ScrollViewDelegate::scrollViewDidScroll, changed);
}

void ScrollView::setContentOffset(Point offset, bool animated) {
    if (animated) return moveContentOffset(offset, animationSeconds);
    m_offsetWay.active = false;
    place(m_bounce ? offset : inRange(offset));
}

void ScrollView::moveContentOffset(Point offset, float seconds) {
    if (seconds <= 0) return setContentOffset(offset);
    begin(m_offsetWay, getContentOffset(), m_bounce ? offset : inRange(offset), seconds);
}

void ScrollView::begin(Way& way, Point from, Point to, float seconds) {
    way = {.active = true, .seconds = seconds, .from = from, .to = to};
    schedule(bind(this, &ScrollView::move));
}

float ScrollView::Way::advance(float dt) {
    elapsed += dt;
    active = elapsed < seconds;
    const float left = active ? 1 - elapsed / seconds : 0;
    return 1 - left * left;  // it slows down towards the end
}

void ScrollView::move(float dt) {
    Ptr<Ref> hold(this);
    if (m_zoomWay.active) {
        const float part = m_zoomWay.advance(dt);
        updateTweenAction(m_zoomWay.from.x + (m_zoomWay.to.x - m_zoomWay.from.x) * part, "zoomScale");
    }
    if (m_offsetWay.active) {
        const float part = m_offsetWay.advance(dt);
        place(part < 1 ? m_offsetWay.from + (m_offsetWay.to - m_offsetWay.from) * part : m_offsetWay.to);
    } else if (m_glideSpeed != Point()) {
        Point wanted = getContentOffset() + m_glideSpeed * dt, allowed = inRange(wanted);
        m_glideSpeed = m_glideSpeed * std::pow(speedLeftAfterSecond, dt);
        if (!m_bounce) {  // the content glides on along an edge that it has reached
            if (wanted.x != allowed.x) m_glideSpeed.x = 0;
            if (wanted.y != allowed.y) m_glideSpeed.y = 0;
            wanted = allowed;
        }
        const bool over = m_glideSpeed.length() < slowestGlide || wanted != allowed;
        if (over) m_glideSpeed = {};
        place(wanted);
        if (over) backIntoRange();
    }
    if (!m_offsetWay.active && !m_zoomWay.active && m_glideSpeed == Point())
        unschedule(bind(this, &ScrollView::move));
}

void ScrollView::backIntoRange() {
    Point offset = getContentOffset(), allowed = inRange(offset);
    if (offset != allowed) moveContentOffset(allowed, animationSeconds);
}

void ScrollView::stopScrolling() {
    m_glideSpeed = {};
    m_offsetWay.active = m_zoomWay.active = false;
    unschedule(bind(this, &ScrollView::move));
}

void ScrollView::measureInsets() {
    if (!container_) return;
    const float part = m_bounce ? bouncePart : 0;
    const Point beyond{m_view.width * part, m_view.height * part};
    maxInset_ = maxOffset() + beyond;
    minInset_ = minOffset() - beyond;
}

// --- Zoom

float ScrollView::getZoomScale() const { return container_->getScale(); }

void ScrollView::setZoomScale(float scale, bool animated) {
    if (animated) return moveZoomScale(scale, animationSeconds);
    zoomAbout(toWorld({m_view.width / 2, m_view.height / 2}), scale);
}

void ScrollView::moveZoomScale(float scale, float seconds) {
    if (seconds <= 0) return setZoomScale(scale);
    m_zoomWay.active = false;
    if (scale != getZoomScale()) begin(m_zoomWay, {getZoomScale(), 0}, {scale, 0}, seconds);
}

void ScrollView::updateTweenAction(float value, const char*) { setZoomScale(value); }

void ScrollView::zoomAbout(Point world, float scale) {
    scale = std::max(m_minScale, std::min(m_maxScale, scale));
    Ptr<Ref> self(this);
    const bool changed = scale != getZoomScale();
    if (changed) {
        Point fixed = container_->toLocal(world);
        container_->setScale(scale);
        measureInsets();
        setContentOffset(getContentOffset() + toLocal(world) - toLocal(container_->toWorld(fixed)));
    }
    tell(&ScrollViewDelegate::scrollViewDidZoom, changed);
}

// --- Touches

// Leaves out the part of a movement that the view's direction doesn't allow.
Point ScrollView::alongDirection(Point step) const {
    return {direction_ == Down ? 0 : step.x, direction_ == Across ? 0 : step.y};
}

bool ScrollView::isDraggedBy(const Touch& finger) const {
    const Size span = finger.getSpan();
    const float way = alongDirection({span.width, span.height}).length();
    return way >= thumb::inWindow(thumb::Roll, Director::winSize());
}

Rect ScrollView::viewInWorld() const { return toWorldTransform().apply(Rect({}, m_view)); }

bool ScrollView::touchBegan(Touch* touch) {
    forgetLostTouches();
    const Rect view = viewInWorld();
    const bool shown = view.size.width > 0 && view.size.height > 0;
    if (touches_.size() >= 2 || !shown || !view.contains(touch->getLocation())) return false;
    touches_.push_back(touch);
    stopScrolling();
    measureInsets();
    if (touches_.size() == 1) {
        touchPoint_ = toLocal(touch->getLocation());
        scrollDistance_ = {};
        touchLength_ = 0;
        dragging_ = true;
        moved_ = false;
    } else {
        Point a = toLocal(touches_[0]->getLocation()), b = toLocal(touches_[1]->getLocation());
        touchPoint_ = (a + b) * 0.5f;
        touchLength_ = (a - b).length();
        dragging_ = false;
    }
    return true;
}

void ScrollView::touchMoved(Touch* touch) {
    if (std::find(touches_.begin(), touches_.end(), touch) == touches_.end()) return;
    if (touches_.size() == 2 && !dragging_) {
        Point a = touches_[0]->getLocation(), b = touches_[1]->getLocation();
        const Point middle = (a + b) * 0.5f, now = toLocal(middle);
        pull(alongDirection(now - std::exchange(touchPoint_, now)));
        float length = (toLocal(a) - toLocal(b)).length();
        if (touchLength_ > 0 && length > 0) zoomAbout(middle, getZoomScale() * length / touchLength_);
        touchLength_ = length;
        return;
    }
    if (!dragging_) return;

    const Point now = toLocal(touch->getLocation()),
                step = alongDirection(now - std::exchange(touchPoint_, now));
    if (!moved_) {
        if (!isDraggedBy(*touch)) return;  // the content doesn't move by this step, since it would jump
        moved_ = true;
        TouchDispatcher::takeFrom(container_, touch, this);
    }
    scrollDistance_ = step;
    pull(step);
}

// Moves the content with the fingers, at most as far as its insets allow.
void ScrollView::pull(Point step) {
    Point wanted = getContentOffset() + step;
    if (m_bounce) {
        // The minimum may be above the maximum if the content is smaller than the view.
        const auto clamp = [](float value, float a, float b) {
            return std::clamp(value, std::min(a, b), std::max(a, b));
        };
        wanted = {clamp(wanted.x, minInset_.x, maxInset_.x), clamp(wanted.y, minInset_.y, maxInset_.y)};
    }
    setContentOffset(wanted);
}

void ScrollView::touchEnded(Touch* touch) {
    const bool couldBeDragged = scrollDistance_ != Point();
    if (touches_.size() == 1 && dragging_ && moved_ && couldBeDragged) {
        const Point at = touch->getLocation();
        m_glideSpeed = alongDirection(toLocal(at + touch->getSpeed()) - toLocal(at));
    }
    forget(touch);
    if (m_glideSpeed != Point())
        schedule(bind(this, &ScrollView::move));
    else if (touches_.empty())
        backIntoRange();
}

void ScrollView::touchCancelled(Touch* touch) {
    forget(touch);
    if (touches_.empty()) backIntoRange();
}

void ScrollView::forgetLostTouches() {
    std::erase_if(touches_, [this](const Touch* touch) { return !TouchDispatcher::follows(this, touch); });
    if (touches_.empty()) dragging_ = moved_ = false;
}

void ScrollView::forget(Touch* touch) {
    std::erase(touches_, touch);
    if (touches_.empty()) dragging_ = moved_ = false;
}

void ScrollView::onExit() {
    touches_.clear();
    dragging_ = moved_ = false;
    stopScrolling();
    Layer::onExit();
}

void ScrollView::drawTree(Renderer& renderer) {
    renderer.pushClip(drawTransform().apply(Rect({}, m_view)), m_fades);
    Layer::drawTree(renderer);
    renderer.popClip();
}

}  // namespace engine
