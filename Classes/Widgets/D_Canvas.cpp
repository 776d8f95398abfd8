#include "Classes/Widgets/D_Canvas.h"

#include <algorithm>
#include <utility>

#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Log.h"

using namespace engine;

namespace {
constexpr float pressedScale = 0.85f;
constexpr float heldBeat = 0.15f;  // seconds between two calls for `EvtHeld`
constexpr float swipePart = 0.2f;  // of the width of the canvas: how far a finger has to move for a swipe

// Whether `cloneChildren` copies controls of this type.
bool isCloneable(int type) {
    switch (D_CtrlType(type)) {
        case CtrlButton:
        case CtrlLabel:
        case CtrlProgress:
        case CtrlImage:
        case CtrlCanvas:
        case CtrlCheckBox:
        case CtrlTimerImage:
        case CtrlProgressEx:
        case CtrlResImage: return true;
        case CtrlPlain:
        case CtrlEditBox:
        case CtrlListBox:
        case CtrlLabelBMP:
        case CtrlScrollView:
        case CtrlScrollViewEx:
        case CtrlCustom: break;
    }
    return false;
}
}  // namespace

std::function<void(const D_Canvas*, const std::string&)> g_missingControl;

template D_Control* D_Canvas::Find(const std::string&);
template D_Canvas* D_Canvas::Find(const std::string&);
template D_Image* D_Canvas::Find(const std::string&);
template D_Label* D_Canvas::Find(const std::string&);
template D_ListBox* D_Canvas::Find(const std::string&);

D_Canvas::D_Canvas(float width, float height, int type) : D_Control(type) { setContentSize({width, height}); }

D_Canvas::~D_Canvas() {
    for (D_Control* control : m_controls) control->remove();
}

bool D_Canvas::Append(D_Control* control, const std::string& name) {
    for (D_Control* other : m_controls)
        if (other->m_name == name) return false;
    if (!control || !control->SetCanvas(this)) return false;
    control->m_name = name;
    m_controls.emplace_back(control);
    control->SetEvtPriority(GetEvtPriority());
    addChild(control);
    return true;
}

D_Control* D_Canvas::GetControl(const std::string& path) const {
    const size_t dot = path.find('.', 1);  // a dot at the beginning is a part of the name
    const std::string_view first = std::string_view(path).substr(0, dot);
    for (D_Control* control : m_controls) {
        if (control->m_name != first) continue;
        if (dot == std::string::npos) return control;
        return isContainer(control) ? static_cast<D_Canvas*>(control)->GetControl(path.substr(dot + 1))
                                    : nullptr;
    }
    return nullptr;
}

Ptr<D_Control>& D_Canvas::missing(const std::string& path, const char* kind) {
    // For a stand-in, the missing canvas has been logged already.
    if (GetName() != standInName) {
        log("layout: canvas \"%s\" has no control \"%s\" of the kind that the screen needs",
            GetName().c_str(), path.c_str());
        if (g_missingControl) g_missingControl(this, path);
    }
    return m_standIns[path + kind];
}

void D_Canvas::RemoveControl(D_Control* control) {
    auto at = std::find(m_controls.begin(), m_controls.end(), control);
    if (at == m_controls.end()) return;
    Ptr<D_Control> removed = std::move(*at);
    m_controls.erase(at);
    removed->remove();
}

void D_Canvas::RemoveAll() {
    Controls removed;
    removed.swap(m_controls);
    for (D_Control* control : removed) control->remove();
}

void D_Canvas::SetText(const std::string& path, const std::string& text) {
    Find<D_Label>(path)->SetText(text);
}
void D_Canvas::SetText(const std::string& path, uint32_t textId) { Find<D_Label>(path)->SetTextId(textId); }

void D_Canvas::SetPicture(const std::string& path, const std::string& file) {
    Find<D_Image>(path)->SetImage(file);
}

void D_Canvas::Show(const std::string& path, bool shown) { Find(path)->setVisible(shown); }

void D_Canvas::Enable(const std::string& path, bool on) {
    D_Control* control = Find(path);
    control->SetTouchEnable(on);
    control->SetGray(!on);
}

void D_Canvas::SetGray(bool gray) {
    D_Control::SetGray(gray);
    for (D_Control* control : m_controls) control->SetGray(gray);
}

void D_Canvas::ReflashFont() {
    for (D_Control* control : Controls(m_controls)) control->ReflashFont();
}

void D_Canvas::SetEnabled(bool enabled) {
    D_Control::SetEnabled(enabled);
    for (D_Control* control : m_controls) control->SetEnabled(enabled);
}

// --- Pictures

void D_Canvas::SetShowTextured(bool on) {
    if (on == m_showTextured) return;
    m_showTextured = on;
    for (D_Control* control : m_controls) control->SetShowTextured(on);
    if (on)
        reloadTexture();
    else if (g_TextureAutoRelease)
        releaseTexture();
}

void D_Canvas::releaseTexture() {
    D_Control::releaseTexture();
    for (D_Control* control : m_controls) control->releaseTexture();
}

void D_Canvas::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Control::reloadTexture();
    for (D_Control* control : m_controls) control->reloadTexture();
}

// The controls of a hidden canvas leave the scene, so that no touch has to be checked against them.
void D_Canvas::setVisible(bool visible) {
    if (visible == isVisible()) return;
    D_Control::setVisible(visible);
    for (D_Control* control : Controls(m_controls)) {
        if (!visible) {
            control->RestEvent();
            if (control->getParent() == this) removeChild(control, false);
        } else if (!control->getParent() || control->getParent() == this) {
            addChild(control);  // also those that were added meanwhile, so that all keep their order
        }
    }
}

// --- Touches

void D_Canvas::onExit() {
    endPress();
    D_Control::onExit();
}

void D_Canvas::springBack() {
    if (std::exchange(m_pressed, false)) setScale(float(geometry.scale));
}

void D_Canvas::endPress() {
    springBack();
    m_inside = false;
    unschedule(bind(this, &D_Canvas::_touchKeepHearbeat));
}

bool D_Canvas::touchBegan(Touch* touch) {
    if (!isEntered() || !D_Control::touchBegan(touch)) return false;
    m_inside = true;
    if (IsZoomEnable() && !m_isRepeat && mayClick()) {
        m_pressed = true;
        setScale(pressedScale * float(geometry.scale));
    }
    Ptr<D_Canvas> alive(this);
    _touchDownEvt();
    if (m_touchActive && hasEvent(EvtHeld)) schedule(bind(this, &D_Canvas::_touchKeepHearbeat), heldBeat);
    return true;
}

void D_Canvas::touchMoved(Touch* touch) {
    D_Control::touchMoved(touch);
    if (!mayClick()) springBack();  // the finger scrolls the list
    bool inside = IsTouchInRectEx(touch);
    if (inside == m_inside) return;
    m_inside = inside;
    _touchMoveEvt(inside ? EvtMovedIn : EvtMovedOut);
}

// Returns the event of the swipe with which the finger was lifted, if the canvas has a handler for it; else
// 0.
int D_Canvas::swipeOf(const Touch& touch) const {
    const float moved = touch.getLocation().x - m_finger->getStartLocation().x;
    const float least = swipePart * getContentSize().width;
    if (hasEvent(EvtMovedRight) && moved >= least) return EvtMovedRight;
    if (hasEvent(EvtMovedLeft) && -moved >= least) return EvtMovedLeft;
    return 0;
}

void D_Canvas::touchEnded(Touch* touch) {
    Ptr<D_Canvas> alive(this);
    endPress();
    if (!m_touchActive) return;
    // (0, 0) means an unknown start: such a touch clicks, wherever it has ended.
    if (m_finger->getStartLocation() != Point{}) {
        if (const int swipe = swipeOf(*touch)) {
            _touchMoveEvt(swipe);
            m_touchActive = false;
        } else if (!IsTouchInRectEx(touch)) {
            return RestEvent();
        }
    }
    // A swipe clicks, too. But its touch isn't active any more, so only the first click handler is called.
    _touchUpEvt();
    m_touchActive = false;
}

void D_Canvas::touchCancelled(Touch*) {
    endPress();
    RestEvent();
}

// --- Copies

void D_Canvas::cloneChildren(const D_Canvas* source) {
    for (D_Control* control : source->m_controls)
        if (isCloneable(control->GetType())) Append(control->Clone(), control->GetName());
}

D_Control* D_Canvas::Clone() {
    auto* copy = makeControl<D_Canvas>(getContentSize().width, getContentSize().height);
    copy->cloneChildren(this);
    copy->AttributeClone(this);
    return copy;
}
