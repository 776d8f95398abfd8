// A tap leads from `touchBegan` over `touchEnded` and `_touchUpEvt` to `fire`, which calls the screen's
// handlers.
#include "Classes/Widgets/D_Control.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Classes/Widgets/ColorUtils.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Thumb.h"
#include "engine/render/NineSlice.h"
#include "engine/scene/Director.h"

using namespace engine;

bool g_bUiInit = true;
bool g_TextureAutoRelease = false;
void (*g_playClick)(int sound) = [](int) {};

D_Control::D_Control(int type) : m_type(type) {
    setAnchor({0.5f, 0.5f});
    setPlacedByCorner(true);
}

D_Control::~D_Control() = default;

// Returns the list that contains the node or is the node itself; null if there is none.
static D_TableView* listOf(Node* node) {
    for (; node; node = node->getParent())
        if (auto* list = dynamic_cast<D_TableView*>(node)) return list;
    return nullptr;
}

// --- Handlers

void D_Control::AppendEvent(int kind, const EventHandler& handler) {
    const bool isForLists = kind == EvtInSight || kind == EvtOutOfSight;  // D_TableView stores these
    if (kind < EvtTouchDown || kind > EvtMovedOut || isForLists) return;
    for (const Event& event : m_events)
        if (event.kind == kind && event.handler == handler) return;
    m_events.push_back({kind, handler});
}

void D_Control::SetEventCheck(const Callback<bool(D_Control*)>& guard) { m_guard = guard; }
void D_Control::SetData(const std::vector<int>& data) { m_data = data; }

// Removes the handlers for touching, clicking and holding, the click sound and the data. A list item gets them
// again each time it is reused: otherwise the handlers would add up.
void D_Control::RemoveAllEvent() {
    std::erase_if(m_events, [](const Event& event) {
        return event.kind == EvtTouchDown || event.kind == EvtClick || event.kind == EvtHeld;
    });
    m_clickSound = -1;
    m_touchActive = false;
    m_data.clear();
}

void D_Control::copyEvents(const D_Control* source, std::initializer_list<int> kinds) {
    for (const Event& event : source->m_events)
        if (std::find(kinds.begin(), kinds.end(), event.kind) != kinds.end())
            AppendEvent(event.kind, event.handler);
}

bool D_Control::hasEvent(int kind) const {
    return std::any_of(m_events.begin(), m_events.end(), [kind](const Event& e) { return e.kind == kind; });
}

void D_Control::fire(int kind) {
    const bool needsTouch = kind == EvtTouchDown || kind == EvtClick;
    Ptr<D_Control> alive(this);
    std::vector<EventHandler> handlers;
    for (const Event& event : m_events)
        if (event.kind == kind) handlers.push_back(event.handler);
    for (const EventHandler& handler : handlers) {
        handler(this);
        if (needsTouch && !m_touchActive) break;
    }
}

bool D_Control::parentVisible() const { return getParent() && getParent()->isVisible(); }

void D_Control::_touchDownEvt() {
    if (IsVisibleEx() && parentVisible() && m_enabled) fire(EvtTouchDown);
}

void D_Control::_touchUpEvt() {
    if (!IsVisibleEx() || !m_enabled || !m_touchable) return;
    if (!mayClick()) return;
    // The control may also have become final while the finger was down.
    if (m_isRepeat || (m_finger && LastTap::isRepeat(*m_finger, *this))) return LastTap::ignored(this);
    if (m_clickSound > 0) g_playClick(m_clickSound);
    LastTap::handle(this, listOf(this), [this] { fire(EvtClick); });
}

bool D_Control::hasSlipped() const { return m_finger && !m_finger->hasOnlyRolled() && IsFinal(); }

bool D_Control::IsFinal() const {
    // Parts with handlers of their own don't count, even while they are grey.
    return m_final || std::ranges::any_of(children(), [](const Node* child) {
               const auto* part = dynamic_cast<const D_Control*>(child);
               return part && part->isVisible() && !part->doesSomething() && part->IsFinal();
           });
}

void D_Control::SetFinal(bool on) {
    if (on && !m_final) markAsNew();
    m_final = on;
}

bool D_Control::isTapped() const {
    if (hasSlipped()) return false;
    for (D_TableView* list = listOf(getParent()); list && m_finger; list = listOf(list->getParent()))
        if (list->isDraggedBy(*m_finger)) return false;
    return true;
}

bool D_Control::mayClick() const {
    const bool needsTap = m_clickSound >= 0;  // see `SetClickSound`
    return !needsTap || isTapped();
}

void D_Control::_touchKeepEvt() {
    if (isVisible() && parentVisible() && m_enabled) fire(EvtHeld);
}

void D_Control::_touchMoveEvt(int kind) {
    if (isVisible() && parentVisible() && m_enabled) fire(kind);
}

void D_Control::_touchUpOutEvt() {
    if (m_enabled && m_touchActive) fire(EvtReleasedOutside);
}

void D_Control::_touchKeepHearbeat(float) {
    // In a list, a finger that comes down may be about to scroll: it has to rest for this time.
    constexpr double restMilliseconds = 300;
    if (!listOf(getParent()) || (isTapped() && m_finger->getRestTime() >= restMilliseconds)) _touchKeepEvt();
}

void D_Control::RestEvent() {
    if (m_touchActive) _touchUpOutEvt();
    m_touchActive = false;
}

// --- Touches

bool D_Control::SetCanvas(D_Canvas* canvas) {
    if (!canvas) return false;
    m_canvas = canvas;
    return true;
}

D_Canvas* D_Control::GetMainCanvas() const {
    D_Canvas* outermost = m_canvas;
    while (outermost && outermost->GetCanvas()) outermost = outermost->GetCanvas();
    return outermost;
}

int D_Control::effectivePriority() const {
    D_Canvas* outermost = GetMainCanvas();
    return outermost ? outermost->GetEvtPriority() + RootComesFirstBy + m_priority : m_priority;
}

bool D_Control::IsVisibleEx() const {
    if (!isVisible()) return false;
    for (D_Canvas* canvas = m_canvas; canvas; canvas = canvas->GetCanvas())
        if (!canvas->isVisible()) return false;
    return true;
}

Rect D_Control::touchArea() const {
    const bool isWhole = m_touchRect.size.width == 0 || m_touchRect.size.height == 0;
    return isWhole ? Rect{0, 0, float(Width()), float(Height())} : m_touchRect;
}

bool D_Control::IsTouchInRect(Touch* touch) { return touchArea().contains(toLocal(touch->getLocation())); }

bool D_Control::IsTouchInRectEx(Touch* touch) {
    // A thumb that rolls over the edge hasn't left the control.
    if (m_touchActive && m_finger == touch && touch->hasOnlyRolled()) return true;
    if (touch->means(this) && isWithinThumb(touch->getLocation())) return true;
    if (!IsTouchInRect(touch)) return false;
    if (m_clipped)
        for (D_Canvas* canvas = m_canvas; canvas; canvas = canvas->GetCanvas())
            if (!canvas->IsTouchInRect(touch)) return false;
    return true;
}

bool D_Control::_isCanTouchBegan(Touch* touch) {
    return IsVisibleEx() && m_enabled && m_touchable && IsTouchInRectEx(touch) && (!m_guard || m_guard(this));
}

bool D_Control::touchBegan(Touch* touch) {
    if (!_isCanTouchBegan(touch)) return false;
    m_touchActive = true;
    m_finger = touch;
    m_isRepeat = LastTap::isRepeat(*touch, *this);
    return true;
}

// Whether a finger at this point can mean the control: one that is smaller than a thumb counts as if it were
// as large as a thumb.
bool D_Control::isWithinThumb(Point at) const {
    const Rect area = placeToTouch();
    const float width = uiScaled(thumb::Width);
    const float across = std::max(width - area.size.width, 0.f), up = std::max(width - area.size.height, 0.f);
    const Rect wide{area.minX() - across / 2, area.minY() - up / 2, area.size.width + across,
                    area.size.height + up};
    return (across > 0 || up > 0) && wide.contains(at);
}

Rect D_Control::placeToTouch() const {
    Rect place = drawTransform().apply(touchArea());
    if (m_clipped)
        for (const D_Canvas* canvas = m_canvas; canvas; canvas = canvas->GetCanvas())
            place = place.intersection(canvas->drawTransform().apply(canvas->touchArea()));
    return place;
}

// Returns how far the point is from the area; 0 inside it.
static float distance(const Rect& place, Point at) {
    return std::hypot(std::max({place.minX() - at.x, at.x - place.maxX(), 0.f}),
                      std::max({place.minY() - at.y, at.y - place.maxY(), 0.f}));
}

// Whether the area is that of a page, or of the shade behind a window. These may have handlers, but are the
// background of other controls.
static bool isPage(const Rect& place) {
    constexpr float smallestPart = 0.25f;  // part of the window's area
    const Size window = Director::winSize();
    return place.size.width * place.size.height > window.width * window.height * smallestPart;
}

float D_Control::distanceTo(const Touch* touch) {
    constexpr float tooFar = std::numeric_limits<float>::infinity();
    const Point at = touch->getLocation();
    const Rect whole = drawTransform().apply(touchArea());
    if (!doesSomething() || distance(whole, at) > uiScaled(thumb::Width) / 2 || isPage(whole)) return tooFar;
    for (const Node* node = getParent(); node; node = node->getParent())
        if (const auto* view = dynamic_cast<const ScrollView*>(node);
            view && !view->viewInWorld().contains(at))
            return tooFar;
    const Rect seen = placeToTouch();
    return seen.size.width > 0 && seen.size.height > 0 ? distance(seen, at) : tooFar;
}

bool D_Control::isGroundUnder(const Touch* touch) {
    return m_touchable && m_enabled && IsVisibleEx() && placeToTouch().contains(touch->getLocation()) &&
           (!doesSomething() || isPage(drawTransform().apply(touchArea())));
}

// A finger that slides cancels its press on a final control. The control springs back, which shows that
// nothing was paid.
void D_Control::touchMoved(Touch* touch) {
    if (m_touchActive && hasSlipped()) touchCancelled(touch);
}

void D_Control::touchEnded(Touch* touch) {
    if (!m_touchActive || !_isCanTouchBegan(touch)) return;
    Ptr<D_Control> alive(this);
    _touchUpEvt();
    m_touchActive = false;
}

// Called when the touch is taken away, for example by a scroll view: the control mustn't stay pressed.
void D_Control::touchCancelled(Touch*) { RestEvent(); }

void D_Control::onEnter() {
    Node::onEnter();
    unschedule(bind(this, &D_Control::_touchKeepHearbeat));
    notePresence();
    listenForTouches();
}

// Registers only controls that take touches or have handlers, since most are labels and pictures. Disabled
// buttons stay registered, so that a tap on them doesn't count for a control beside them.
void D_Control::listenForTouches() {
    if (!isEntered() || (!m_touchable && !doesSomething())) return;
    constexpr bool swallows = true;  // what is behind the control doesn't get its touches
    TouchDispatcher::add(this, effectivePriority(), swallows);
    m_listening = true;
}

void D_Control::SetTouchEnable(bool on) {
    if (on == m_touchable) return;
    m_touchable = on;
    notePresence();
    listenForTouches();
}

void D_Control::SetEnabled(bool enabled) {
    m_enabled = enabled;
    notePresence();
}

// Notes whether the player can tap the control now. One without handlers, such as a page, counts as well,
// since it may contain others.
void D_Control::notePresence() {
    m_presence.note(isEntered() && isVisible() && m_enabled && (m_touchable || !doesSomething()));
}

double D_Control::shownSince() const {
    double since = m_presence.since();
    for (const Node* node = getParent(); node; node = node->getParent())
        if (const auto* holder = dynamic_cast<const D_Control*>(node))
            since = std::max(since, holder->m_presence.since());
    return since;
}

void D_Control::onExit() {
    unschedule(bind(this, &D_Control::_touchKeepHearbeat));
    RestEvent();
    if (std::exchange(m_listening, false)) TouchDispatcher::remove(this);
    Node::onExit();
    notePresence();
}

// --- Position and pictures

void D_Control::TopLeft(float x, float y) {
    if (m_canvas) setPosition(m_canvas->Width() - Width() + x, m_canvas->Height() - Height() + y);
}

void D_Control::TopRight(float x, float y) {
    if (m_canvas) setPosition(x, m_canvas->Height() - Height() + y);
}

void D_Control::SetScaleFixed(double scale) {
    geometry.scale = scale;
    setScale(float(scale));
}

void D_Control::setContentSize(Size size) {
    Node::setContentSize(size);
    if (m_backgroundSprite) m_backgroundSprite->setContentSize(size);
}

void D_Control::setVisible(bool visible) {
    if (visible == isVisible()) return;
    Node::setVisible(visible);
    notePresence();
    if (visible) {
        reloadTexture();
    } else {
        RestEvent();
        if (g_TextureAutoRelease) releaseTexture();
    }
}

void D_Control::resetTexture() {
    if (isVisible())
        reloadTexture();
    else
        releaseTexture();
}

void D_Control::SetBackground(D_CtrlImgType kind, const std::string& file) {
    if (kind == ImgNone || file.empty()) return;
    m_background = {kind, file};
    m_background.resolve();
    releaseBackImg();
    reloadBackImg();
}

void D_Control::ShowBackground(bool show) {
    if (show == m_showBackground) return;
    m_showBackground = show;
    if (show)
        reloadBackImg();
    else
        releaseBackImg();
}

void D_Control::SetGray(bool gray) {
    m_grayBackground = gray;
    if (m_backgroundSprite) ColorUtils::shade(m_backgroundSprite, m_background.name, gray);
}

void D_Control::releaseBackImg() {
    if (m_backgroundSprite) m_backgroundSprite->remove();
    m_backgroundSprite = nullptr;
}

void D_Control::reloadBackImg() {
    if (m_backgroundSprite || m_background.empty() || !m_showBackground || !mayHaveTextures()) return;
    m_backgroundSprite = makeNineSlice(m_background);
    if (!m_backgroundSprite) return;
    m_backgroundSprite->setAnchor({0, 0});
    m_backgroundSprite->setContentSize(Node::getContentSize());
    addChild(m_backgroundSprite, BackgroundZ);
    if (m_grayBackground) SetGray(true);
}

void D_Control::setBackgroundOpacity(uint8_t opacity) {
    if (m_backgroundSprite) m_backgroundSprite->setOpacity(opacity);
}

// --- Copies

void D_Control::copyRotation(const Node* source) {
    float x = source->getRotationX(), y = source->getRotationY();
    if (x != 0 && x == y)
        setRotation(x);
    else if (x != 0)
        setRotationX(x);
    else if (y != 0)
        setRotationY(y);
}

void D_Control::AttributeClone(D_Control* source) {
    SetBackground(source->GetBackgoundImgType(), source->GetBackgroundFile());
    SetZoomEnable(source->m_zoom);
    SetTouchEnable(source->m_touchable);
    SetFinal(source->m_final);
    SetToggle(source->m_toggle);
    setTag(source->getTag());
    setZ(source->getZ());
    setPosition(source->getPosition());
    geometry = source->geometry;
    if (geometry.scale != 1) SetScaleFixed(geometry.scale);
    copyRotation(source);
    const Rect touchRect = source->getRectTouch();
    if (touchRect.size.width != 0 && touchRect.size.height != 0) setRectTouch(touchRect);
}
