// The base of all controls: a node with a name, a background and handlers for touches. Screens bind handlers;
// the only controls that they define are item slots.
#pragma once

#include <string>
#include <vector>

#include "Classes/Widgets/LastTap.h"
#include "Classes/Widgets/Picture.h"
#include "engine/base/Callback.h"
#include "engine/scene/Node.h"
#include "engine/scene/Touch.h"

class D_Canvas;
class D_Control;

// True while a layout is built or a screen opens: controls then only remember which pictures and texts they
// show.
extern bool g_bUiInit;
extern bool g_TextureAutoRelease;       // hidden controls free their pictures
extern void (*g_playClick)(int sound);  // plays a sound of the sound table; set by `Classes/UI`

// Kinds of controls, as `GetType` returns them.
enum D_CtrlType {
    CtrlPlain = 0,
    CtrlButton = 1,
    CtrlEditBox = 2,
    CtrlLabel = 3,
    CtrlProgress = 4,
    CtrlImage = 5,
    CtrlCanvas = 6,
    CtrlListBox = 7,
    CtrlLabelBMP = 8,
    CtrlCheckBox = 9,
    CtrlTimerImage = 10,
    CtrlProgressEx = 11,
    CtrlScrollView = 12,
    CtrlScrollViewEx = 13,
    CtrlCustom = 15,
    CtrlResImage = 16,
};

// The events for which handlers are called.
enum D_UI_EvtType {
    EvtTouchDown = 3,
    EvtClick = 4,
    EvtHeld = 5,              // every 0.15 s while a canvas is held
    EvtInSight = 6,           // for list items: when created, and on every step of scrolling while in sight
    EvtOutOfSight = 7,        // for list items out of sight, on every step of scrolling
    EvtMovedLeft = 8,         // a finger was lifted at least a fifth of the canvas's width to the left
    EvtMovedRight = 9,        // a finger was lifted at least a fifth of the width to the right
    EvtReleasedOutside = 10,  // also if the control was hidden, or a list has taken the touch over
    EvtMovedIn = 11,          // the finger has returned to the canvas
    EvtMovedOut = 12,         // the finger has left the canvas
};

using EventHandler = engine::Callback<void(D_Control*)>;

constexpr int BackgroundZ = -1;  // Z order of a background: behind the other children of its control

// Creates a control. It is deleted at the end of the frame unless something owns it by then.
template <class T, class... Args>
T* makeControl(Args&&... args) {
    return engine::autoreleased(new T(std::forward<Args>(args)...));
}

class D_Control : public engine::Node, public engine::TouchDelegate {
public:
    explicit D_Control(int type = CtrlPlain);
    ~D_Control() override;

    const std::string& GetName() const { return m_name; }
    int GetType() const { return m_type; }

    // Adds a handler. `kind` is a `D_UI_EvtType`. Binding the same function of the same target twice has no
    // effect. A control is only clicked if its layout or `SetTouchEnable` allows touches.
    virtual void AppendEvent(int kind, const EventHandler& handler);
    template <class T, class C>
    void AppendEvent(int kind, T* target, void (C::*method)(D_Control*)) {
        AppendEvent(kind, engine::bind(target, method));
    }
    // Removes the handlers for touching, clicking and holding the control, its click sound and its data.
    void RemoveAllEvent();
    // Sets the sound of a click; 0: none. After this call, also with 0, only a tap clicks the control, and no
    // longer a finger that drags the list around it. `BaseFrame::onClick` calls it.
    void SetClickSound(int sound) { m_clickSound = int16_t(sound); }
    // A touch is accepted only if `guard` returns true.
    void SetEventCheck(const engine::Callback<bool(D_Control*)>& guard);
    // Ends an active touch, and calls the handlers of `EvtReleasedOutside`.
    void RestEvent();
    // Whether a tap by mistake would pay, attack, end or give away something. That is so after
    // SetFinal(true), or if the control shows a final part, such as a price. A final control ignores drags
    // and most hurried taps (LastTap.h).
    bool IsFinal() const;
    // A control that becomes final counts as new to the player: for instance one of several, which begins the
    // battle when it is tapped again.
    void SetFinal(bool on);
    bool saysFinal() const { return m_final; }
    // Whether the last finger on the control has tapped: it hasn't dragged a list and, if the control is
    // final, hasn't slid.
    bool isTapped() const;
    const engine::Touch* lastFinger() const { return m_finger; }
    // If `on`, a double tap counts once.
    void SetToggle(bool on) { m_toggle = on; }
    bool IsToggle() const { return m_toggle; }

    // A control takes touches if both are on. `SetTouchEnable` is for controls that do something when they
    // are tapped; it is off at first. `SetEnabled` is for controls that can't be used at times; it is on at
    // first.
    virtual void SetEnabled(bool enabled);
    bool IsEnabled() const { return m_enabled; }
    virtual void SetTouchEnable(bool on);
    bool IsTouchEnable() const { return m_touchable; }
    virtual void SetZoomEnable(bool on) { m_zoom = on; }  // whether the control shrinks while it is pressed
    bool IsZoomEnable() const { return m_zoom; }
    // The time (of Time::now) since when the control, with all that contains it, has been there for the
    // player.
    double shownSince() const;
    // Makes the control count as new to the player, for instance when it shows the next result: taps that
    // were meant for the old one are then ignored.
    void markAsNew() { m_presence.renew(); }
    // If `on` is false, the control also takes touches outside the canvases that contain it.
    void SetClipToAncestors(bool on) { m_clipped = on; }
    bool IsClipToAncestors() const { return m_clipped; }

    // Controls with lower numbers get touches first. `effectivePriority` adds the priority of the control's
    // frame. The frame stores it in its outermost canvas, less `RootComesFirstBy`.
    static constexpr int RootComesFirstBy = 4;
    void SetEvtPriority(int priority) { m_priority = priority; }
    int GetEvtPriority() const { return m_priority; }
    int effectivePriority() const;

    virtual bool SetCanvas(D_Canvas* canvas);  // called by `D_Canvas::Append`; false for null
    D_Canvas* GetCanvas() const { return m_canvas; }
    D_Canvas* GetMainCanvas() const;  // the outermost canvas; null if the control is in no canvas

    int Width() const { return int(Node::getContentSize().width); }
    int Height() const { return int(Node::getContentSize().height); }
    // Place the control in a corner of the canvas, moved by `x` and `y`. In spite of its name, `TopLeft` uses
    // the upper right corner, and `TopRight` the upper left one.
    void TopLeft(float x, float y);
    void TopRight(float x, float y);
    void SetScaleFixed(double scale);  // as `setScale`, but the exporter writes it to the layout
    // Numbers that a screen stores in the control: what it shows now (TapFor.h).
    void SetData(const std::vector<int>& data);
    const std::vector<int>& GetData() const { return m_data; }

    virtual bool IsVisibleEx() const;  // whether it is visible with all canvases around it
    virtual bool IsTouchInRect(engine::Touch* touch);
    // Whether the touch is meant for the control: as `IsTouchInRect`, but also for a thumb that came down
    // just beside it, and not for its parts outside of the canvases around it.
    virtual bool IsTouchInRectEx(engine::Touch* touch);
    // The area that takes touches, in the control's own coordinates; if it is empty, the whole control.
    virtual void setRectTouch(const engine::Rect& rect) { m_touchRect = rect; }
    virtual engine::Rect getRectTouch() const { return m_touchRect; }

    virtual void SetBackground(D_CtrlImgType kind, const std::string& file);
    void ShowBackground(bool show);
    virtual void SetGray(bool gray);  // shows background and images in grey, or darker (ColorUtils.h)
    virtual D_CtrlImgType GetBackgoundImgType() const { return m_background.kind; }
    virtual std::string GetBackgroundFile() const { return m_background.name; }

    // --- Pictures and texts: canvases, lists and screens control when they are loaded and freed
    // False for items that are out of sight in their list: their pictures aren't loaded.
    virtual void SetShowTextured(bool on) { m_showTextured = on; }
    // False for what stays loaded while it is hidden, such as labels and the pictures of windows.
    virtual void SetReleaseTexture(bool on) { m_releaseTexture = on; }
    virtual void releaseTexture() { releaseBackImg(); }
    virtual void reloadTexture() { reloadBackImg(); }  // does nothing unless `mayHaveTextures`
    virtual void releaseBackImg();
    virtual void reloadBackImg();
    virtual void resetTexture();   // loads the pictures if the control is visible, else frees them
    virtual void ReflashFont() {}  // called after the language or the kind of font has changed
    bool mayHaveTextures() const { return !g_bUiInit && m_showTextured && IsVisibleEx(); }

    // Returns a copy, or null for kinds that can't be copied.
    virtual D_Control* Clone() { return nullptr; }
    // Copies position, touch area, background and other attributes that all controls have.
    virtual void AttributeClone(D_Control* source);
    // Copies the rotation. If the two axes differ, only x is copied, or only y if x is 0.
    void copyRotation(const engine::Node* source);

    void setContentSize(engine::Size size) override;
    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;

    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    float distanceTo(const engine::Touch* touch) override;
    bool isGroundUnder(const engine::Touch* touch) override;
    // False if the control only keeps touches from what is behind it.
    virtual bool doesSomething() const { return !m_events.empty(); }
    // The area of the window where a finger can touch the control, as it was drawn last, without what its
    // canvases cut off.
    engine::Rect placeToTouch() const;

    // How the layout file placed the control; the exporter writes it back.
    struct Geometry {
        // The width is a part of the parent's height, or the other way round.
        enum Fixed { WidthByHeight = 1, HeightByWidth = 2 };
        // What is a part of the parent's width or height.
        enum Relative : uint8_t {
            RelWidth = 1,
            RelHeight = 2,
            RelX = 4,
            RelRight = 8,
            RelY = 16,
            RelTop = 32
        };
        enum Anchor : uint8_t { FromTop = 1, FromRight = 2 };
        enum Center : uint8_t { Across = 1, Up = 2 };
        enum CutOut : uint8_t { FromLeftEdge = 1, FromRightEdge = 2 };

        int fixed = 0;                                 // a `Fixed`, or 0
        uint8_t relative = 0, anchor = 0, center = 0;  // bits of the enums with these names
        uint8_t ipx = 0;  // the `CutOut` for which the control makes room, if the screen has one
        int offset = 0;   // how far the control has moved for the cut-out
        double scale = 1;
    };
    Geometry geometry;

protected:
    friend class D_Canvas;

    bool _isCanTouchBegan(engine::Touch* touch);  // whether the control takes this touch
    // These call the handlers of an event, unless the control is disabled.
    virtual void _touchDownEvt();
    virtual void _touchUpEvt();  // calls the handlers of a click
    virtual void _touchKeepEvt();
    virtual void _touchUpOutEvt();
    void _touchMoveEvt(int kind);    // moved left, right, in, out
    void _touchKeepHearbeat(float);  // scheduled while a canvas is held
    bool hasEvent(int kind) const;   // whether the control has a handler for the event
    bool mayClick() const;           // false: the finger on the control drags, and won't click it
    void setBackgroundOpacity(uint8_t opacity);
    void copyEvents(const D_Control* source, std::initializer_list<int> kinds);

    bool m_touchActive = false;           // a finger is on the control, and may still click it
    bool m_isRepeat = false;              // this touch belongs to earlier taps, and is ignored (LastTap.h)
    engine::Ptr<engine::Touch> m_finger;  // the last finger on the control, also after it was lifted
    bool m_showTextured = true, m_releaseTexture = true;

private:
    friend class D_ListBox;
    struct Event {
        int kind;
        EventHandler handler;
    };
    // Calls the handlers of an event. They may close the screen, unbind each other or delete this very
    // control. If one of them ends the touch, the remaining handlers of a click or touch aren't called.
    void fire(int kind);
    void listenForTouches();
    void notePresence();
    engine::Rect touchArea() const;
    bool isWithinThumb(engine::Point at) const;
    bool parentVisible() const;  // whether the parent is visible; false without a parent
    bool hasSlipped() const;     // whether the control is final, and the finger has slid too far for a tap

    std::string m_name;
    engine::Weak<D_Canvas> m_canvas;
    std::vector<Event> m_events;
    engine::Callback<bool(D_Control*)> m_guard;
    Picture m_background;
    engine::Ptr<engine::NineSlice> m_backgroundSprite;
    engine::Rect m_touchRect;
    std::vector<int> m_data;
    int m_type;
    int m_priority = -RootComesFirstBy;
    int16_t m_clickSound = -1;  // below 0: not set
    bool m_touchable = false, m_zoom = true, m_enabled = true, m_clipped = true;
    bool m_listening = false;  // the dispatcher offers touches to the control
    bool m_showBackground = true, m_grayBackground = false;
    bool m_final = false, m_toggle = false;
    Presence m_presence;
};
