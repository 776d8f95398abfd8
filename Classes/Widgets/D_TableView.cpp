// Begin reading at `updateVisible`: after each step of scrolling it adds the items that have come into sight,
// and removes the others.
#include "Classes/Widgets/D_TableView.h"

#include <algorithm>
#include <cmath>

#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {
constexpr float dragThreshold = 6;         // in units of layouts: a longer single movement counts as a drag
constexpr int priorityWithoutCanvas = -6;  // touch priority of a table without a canvas
constexpr int aheadOfItems = 2;            // how much lower the table's priority is than that of its items

// How far the content, at its drawn size, reaches beyond the view; as a negative number.
Point roomBeyond(Size view, const Node& content) {
    const Size size = content.getContentSize();
    return {view.width - size.width * content.getScaleX(), view.height - size.height * content.getScaleY()};
}
}  // namespace

bool D_TableView::InitWithViewSize(Size size) {
    if (!ScrollView::init(size)) return false;
    setDirection(Down);
    setDelegate(this);
    _updateContentSize();
    return true;
}

D_TableView::~D_TableView() {
    for (const Items* list : {&m_items, &m_free})
        for (D_Canvas* item : *list) item->remove();
}

// --- Items

bool D_TableView::SetItemSize(int width, int height) {
    if (m_itemWidth > 0 && m_itemHeight > 0) return false;
    return width >= 1 && height >= 1 && SetItemSize(Size{float(width), float(height)});
}

bool D_TableView::SetItemSize(Size size) {
    if (size.width <= 0 || size.height <= 0) return false;
    m_itemWidth = size.width;
    m_itemHeight = size.height;
    return true;
}

void D_TableView::SetTableViewVFillOrder(D_TableViewVFillOrder order) {
    m_verticalOrder = order;
    // Item 0 is at the bottom edge from now on, wherever the empty list was.
    if (order == FillBottomUp && m_items.empty()) setContentOffset({});
    _updateContentSize();
}

void D_TableView::SetTableViewHFillOrder(D_TableViewHFillOrder order) {
    m_horizontalOrder = order;
    _updateContentSize();
}

void D_TableView::SetEnabled(bool on) {
    m_enabled = on;
    for (D_Canvas* item : m_items) item->SetEnabled(on);
}

void D_TableView::AppendEvent(int kind, const EventHandler& handler) {
    if (kind != EvtInSight && kind != EvtOutOfSight) return;
    auto& handlers = kind == EvtInSight ? m_inSight : m_outOfSight;
    if (std::find(handlers.begin(), handlers.end(), handler) == handlers.end()) handlers.push_back(handler);
}

// A handler may add more handlers, but none is ever removed. So a loop by index needs no copy of the list.
// Each handler is copied before its call, since the list may move in memory.
void D_TableView::callAll(const std::vector<EventHandler>& handlers, D_Canvas* item) {
    for (size_t i = 0; i < handlers.size(); ++i) {
        EventHandler handler = handlers[i];
        handler(item);
    }
}

D_Canvas* D_TableView::AppendItem(bool toEnd) {
    if (m_itemWidth <= 0 || m_itemHeight <= 0) return nullptr;
    const auto width = float(int(m_itemWidth + 0.5f)),
               height = float(int(m_itemHeight + 0.5f));  // whole pixels
    Ptr<D_Canvas> item = makeControl<D_Canvas>(width, height);
    if (m_owner) {
        m_owner->reloadTexture();
        item->SetCanvas(m_owner);
    }
    item->SetEnabled(m_enabled);
    m_items.push_back(item);
    ReflashOffset(toEnd);
    callAll(m_inSight, item);
    return item;
}

D_Canvas* D_TableView::GetFreeItem() {
    if (m_free.empty()) return nullptr;
    m_items.push_back(std::move(m_free.front()));
    m_free.erase(m_free.begin());
    m_items.back()->SetEnabled(m_enabled);
    D_Canvas* item = m_items.back();
    _updateContentSize();
    return item;
}

// Stores an item for reuse.
Ptr<D_Canvas> D_TableView::takeOut(int index) {
    Ptr<D_Canvas> item = m_items[index];
    m_items.erase(m_items.begin() + index);
    m_free.push_back(item);
    if (item->getParent() == container_) container_->removeChild(item);
    item->releaseTexture();
    callAll(m_outOfSight, item);
    return item;
}

D_Canvas* D_TableView::RemoveItem(int index) {
    if (index < 0 || index >= int(m_items.size())) return nullptr;
    Ptr<D_Canvas> item = takeOut(index);
    constexpr bool reset = false;
    _updateContentSize(reset);
    updateVisible();
    return item;
}

void D_TableView::RemoveAllItem() {
    m_first = m_last = 0;
    Items removed;
    removed.swap(m_items);
    for (D_Canvas* item : removed) {
        m_free.emplace_back(item);
        if (item->getParent() == container_) container_->removeChild(item);
        if (g_TextureAutoRelease) item->releaseTexture();
        callAll(m_outOfSight, item);
    }
}

D_Canvas* D_TableView::GetItem(int index) const {
    return index >= 0 && index < int(m_items.size()) ? m_items[index].get() : nullptr;
}

int D_TableView::GetItemIndex(const D_Canvas* item) const {
    auto at = std::find(m_items.begin(), m_items.end(), item);
    return at == m_items.end() ? -1 : int(at - m_items.begin());
}

// --- Positions

Point D_TableView::_offsetFromIndex(int index) const {
    int last = int(m_items.size()) - 1;
    if (isVertical()) return {0, m_itemHeight * (m_verticalOrder == FillTopDown ? last - index : index)};
    return {m_itemWidth * (m_horizontalOrder == FillLeftRight ? index : last - index), 0};
}

int D_TableView::_indexFromOffset(Point point) const {
    if (m_items.empty()) return -1;
    const Size content = container_->getContentSize();
    if (m_verticalOrder == FillTopDown) point.y = content.height - point.y - m_itemHeight;
    if (m_horizontalOrder == FillRightLeft) point.x = content.width - point.x - m_itemWidth;
    const float place = isVertical() ? point.y / m_itemHeight : point.x / m_itemWidth;
    return int(std::clamp(place, 0.f, float(m_items.size() - 1)));
}

// Moves a point of the content by the length of the view, away from the first item.
Point D_TableView::nextView(Point point) const {
    const Size view = getViewSize();
    if (isVertical())
        point.y += (m_verticalOrder == FillTopDown ? -1 : 1) * view.height / container_->getScaleY();
    else
        point.x += (m_horizontalOrder == FillRightLeft ? -1 : 1) * view.width / container_->getScaleX();
    return point;
}

void D_TableView::scrollViewDidScroll(ScrollView*) { updateVisible(); }

void D_TableView::updateVisible() {
    m_first = m_last = 0;
    if (m_items.empty()) return;
    const Size view = getViewSize();
    Point begin = getContentOffset() * -1;  // where the first item in sight is
    if (isVertical() && m_verticalOrder == FillTopDown)
        begin.y += view.height / container_->getScaleY() - m_itemHeight;
    if (!isVertical() && m_horizontalOrder == FillRightLeft)
        begin.x += view.width / container_->getScaleX() - m_itemWidth;
    show(_indexFromOffset(begin), _indexFromOffset(nextView(begin)));
}

void D_TableView::show(int first, int last) {
    m_first = first;
    m_last = last;
    // Handlers may change the list, so every step checks its size again.
    for (int i = 0; i < int(m_items.size()); ++i)
        if (i < first || i > last) goOutOfSight(m_items[i]);
    for (int i = first; i <= last && i < int(m_items.size()); ++i) comeIntoSight(i);
}

void D_TableView::goOutOfSight(D_Canvas* item) {
    Ptr<D_Canvas> alive(item);
    if (item->getParent() == container_) container_->removeChild(item);
    item->SetShowTextured(false);
    callAll(m_outOfSight, item);
}

void D_TableView::comeIntoSight(int index) {
    Ptr<D_Canvas> item = m_items[index];
    item->setPosition(_offsetFromIndex(index));
    if (item->getParent() != container_) container_->addChild(item);
    item->SetShowTextured(true);
    callAll(m_inSight, item);
}

void D_TableView::_updateContentSize(bool reset) {
    if (m_itemWidth <= 0 || m_itemHeight <= 0) return;
    const auto count = float(m_items.size());
    const Size content =
        isVertical() ? Size{m_itemWidth, m_itemHeight * count} : Size{m_itemWidth * count, m_itemHeight};
    setContentSize(content);
    if (!reset && _checkOutCell()) return;
    const Size view = getViewSize();
    const Point offset = getContentOffset();
    if (direction_ == Down) {
        if (m_verticalOrder == FillTopDown && (reset || view.height > content.height))
            setContentOffset({0, view.height - content.height});
        else if (m_verticalOrder == FillBottomUp && reset)
            setContentOffset(offset);  // only updates which items are in sight
    } else if (direction_ == Across) {
        if (reset || view.width > content.width)
            setContentOffset({m_horizontalOrder == FillLeftRight ? 0 : view.width - content.width, offset.y});
    } else if (reset) {
        setContentOffset(offset);
    }
}

// Called after a removal. Scrolls a list that is longer than its view back if there is empty space at one of
// its ends, and returns whether it has moved. For a shorter list, shows the first item and returns true.
bool D_TableView::_checkOutCell() {
    if (!isLongerThanView()) {
        AdjustViewAtIndex(0);
        return true;
    }
    const Point offset = getContentOffset(), low = minOffset(), high = maxOffset();
    const Point kept{std::clamp(offset.x, low.x, high.x), std::clamp(offset.y, low.y, high.y)};
    if (kept != offset) setContentOffset(kept);
    return kept != offset;
}

void D_TableView::AdjustViewAtIndex(int index, bool animated) {
    if (m_items.empty()) return;
    const Size view = getViewSize();
    const Point begin = _offsetFromIndex(index);
    Point offset = begin * -1;
    if (isVertical() && m_verticalOrder == FillTopDown) offset.y += view.height - m_itemHeight;
    if (!isVertical() && m_horizontalOrder == FillRightLeft) offset.x += view.width - m_itemWidth;
    setContentOffset(offset, animated);
    show(std::max(index, 0), _indexFromOffset(nextView(begin)));
}

void D_TableView::ReflashOffset(bool toEnd) {
    _updateContentSize();
    if (toEnd) {
        // If the first item is at the right or at the top, the last one is in sight at offset 0.
        const Size view = getViewSize(), content = container_->getContentSize();
        const float left = std::min(view.width - content.width, 0.f),
                    lower = std::min(view.height - content.height, 0.f);
        setContentOffset(
            {m_horizontalOrder == FillLeftRight ? left : 0, m_verticalOrder == FillBottomUp ? lower : 0});
    }
    updateVisible();
}

void D_TableView::reloadData() {
    for (D_Canvas* item : Items(m_items)) {
        if (item->getParent() == container_) container_->removeChild(item);
        callAll(m_outOfSight, item);
    }
    _updateContentSize();
    updateVisible();
}

Point D_TableView::minOffset() {
    const Point p = roomBeyond(getViewSize(), *container_);
    if (direction_ == Down) return {0, m_verticalOrder == FillBottomUp ? std::min(p.y, 0.f) : p.y};
    if (direction_ == Across) return {m_horizontalOrder == FillLeftRight ? std::min(p.x, 0.f) : p.x, 0};
    return p;
}

Point D_TableView::maxOffset() {
    const Point p = roomBeyond(getViewSize(), *container_);
    if (direction_ == Down) return {0, m_verticalOrder == FillBottomUp ? 0 : std::max(p.y, 0.f)};
    if (direction_ == Across) return {m_horizontalOrder == FillLeftRight ? 0 : std::max(p.x, 0.f), 0};
    return p;
}

// --- Fonts and pictures

void D_TableView::ReflashFont() {
    for (const Items* list : {&m_items, &m_free})
        for (D_Canvas* item : Items(*list)) item->ReflashFont();
}

void D_TableView::releaseTexture() {
    for (const Items* list : {&m_items, &m_free})
        for (D_Canvas* item : *list) item->releaseTexture();
    if (m_owner) m_owner->releaseTexture();
}

void D_TableView::reloadTexture() {
    if (m_owner) m_owner->reloadTexture();
    for (int i = m_first; i <= m_last && i < int(m_items.size()); ++i) m_items[i]->reloadTexture();
}

void D_TableView::setVisible(bool visible) {
    if (visible) {
        ScrollView::setVisible(true);
        if (m_owner) m_owner->reloadTexture();
        updateVisible();
        reloadTexture();
        return;
    }
    for (D_Canvas* item : Items(m_items)) {
        if (item->getParent() == container_) container_->removeChild(item);
        callAll(m_outOfSight, item);
        if (g_TextureAutoRelease) item->releaseTexture();
    }
    ScrollView::setVisible(false);
}

void D_TableView::onExit() {
    ScrollView::onExit();
    m_clicked = false;
}

// --- Touches

// The list gets touches before its items, so that their handlers can find out whether the finger tapped or
// dragged.
void D_TableView::registerWithTouchDispatcher() {
    D_Canvas* outermost = m_owner ? m_owner->GetMainCanvas() : nullptr;
    const int priority = outermost ? outermost->GetEvtPriority() - aheadOfItems : priorityWithoutCanvas;
    constexpr bool swallows = false;  // the items get the touches, too
    TouchDispatcher::add(this, priority, swallows);
}

bool D_TableView::isShown() const {
    return isVisible() && getParent() && getParent()->isVisible() && m_enabled;
}

bool D_TableView::isLongerThanView() const {
    const Size view = getViewSize(), content = container_->getContentSize();
    return isVertical() ? view.height < content.height : view.width < content.width;
}

bool D_TableView::isDraggedBy(const Touch& finger) const {
    return m_scrolls && (m_wasStopped || !finger.hasOnlyRolled());
}

bool D_TableView::touchBegan(Touch* touch) {
    if (!isShown()) return false;
    if (m_owner) {
        const Rect limit = m_owner->getRectTouch();
        const bool hasLimit = limit.size.width != 0 && limit.size.height != 0;
        if (hasLimit && !limit.contains(toLocal(touch->getLocation()))) return false;
    }
    forgetLostTouches();
    if (touches_.size() > 2 || moved_ || !viewInWorld().contains(touch->getLocation())) return false;
    touches_.push_back(touch);
    if (touches_.size() == 1 && m_scrolls) {
        m_wasStopped = stopGliding();
        touchPoint_ = toLocal(touch->getLocation());
        moved_ = false;
        dragging_ = true;
        scrollDistance_ = m_pulled = {};
        touchLength_ = 0;
    } else if (touches_.size() == 2) {
        const Point a = toLocal(touches_[0]->getLocation()), b = toLocal(touches_[1]->getLocation());
        touchPoint_ = (a + b) * 0.5f;
        touchLength_ = (a - b).length();
        dragging_ = false;
    }
    m_clicked = false;
    return true;
}

void D_TableView::touchMoved(Touch* touch) {
    if (!isShown()) return;
    if (!isLongerThanView()) {
        // A drag moves the items back to where the list begins. While a thumb only taps, they stay in place.
        if (m_items.empty() || !ScrollView::isDraggedBy(*touch)) return;
        const Point first = _offsetFromIndex(0), offset = getContentOffset();
        const bool isAtFirst = isVertical() ? offset.y == first.y : offset.x == first.x;
        if (!isAtFirst) AdjustViewAtIndex(0);
        return;
    }
    if (touches_.size() == 1 && dragging_) {
        drag(*touch);
    } else if (touches_.size() == 2 && !dragging_ && touchLength_ > 0) {
        const Point between = toLocal(touches_[0]->getLocation()) - toLocal(touches_[1]->getLocation());
        setZoomScale(getZoomScale() * between.length() / touchLength_);
    }
}

// Moves the content with the finger, at most as far as its insets allow.
void D_TableView::drag(const Touch& finger) {
    const Point now = toLocal(finger.getLocation());
    Point step = now - touchPoint_;
    const float threshold = uiScaled(dragThreshold);
    if (std::abs(step.x) >= threshold || std::abs(step.y) >= threshold) moved_ = true;
    touchPoint_ = now;
    if (!viewInWorld().contains(finger.getLocation())) return;
    if (direction_ == Across) step.y = 0;
    if (direction_ == Down) step.x = 0;
    const Point before = container_->getPosition(), wanted = before + step;
    const Point place{std::max(minInset_.x, std::min(maxInset_.x, wanted.x)),
                      std::max(minInset_.y, std::min(maxInset_.y, wanted.y))};
    scrollDistance_ = place - before;
    m_pulled = m_pulled + scrollDistance_;
    setContentOffset(place);
}

// A short chat stays at the lower edge until it is dragged.
void D_TableView::backIntoRange() {
    if (isLongerThanView()) ScrollView::backIntoRange();
}

void D_TableView::touchEnded(Touch* touch) {
    if (isShown() && touches_.size() == 1 && !moved_) m_clicked = true;
    // If the thumb has only tapped, its small movement is undone, so that the next tap finds the same card in
    // the same place.
    if (!ScrollView::isDraggedBy(*touch)) {
        scrollDistance_ = {};
        if (m_pulled != Point()) setContentOffset(getContentOffset() - std::exchange(m_pulled, {}));
    }
    ScrollView::touchEnded(touch);
}
