// A group of controls: owns them by name, and applies visibility, enabling, pictures and fonts to all of
// them.
#pragma once

#include <map>
#include <typeinfo>

#include "Classes/Widgets/D_Control.h"

class D_Image;
class D_Label;
class D_ListBox;

class D_Canvas : public D_Control {
public:
    using Controls = std::vector<engine::Ptr<D_Control>>;

    D_Canvas(float width, float height) : D_Canvas(width, height, CtrlCanvas) {}
    ~D_Canvas() override;

    // Adds a control. The canvas then owns the control, and replaces its touch priority by that of the
    // canvas. False if the name is taken.
    virtual bool Append(D_Control* control, const std::string& name);
    virtual void RemoveControl(D_Control* control);
    void RemoveControl(const std::string& name) { RemoveControl(GetControl(name)); }
    virtual void RemoveAll();

    // "Panel.Item.Icon" leads through canvases and custom controls; null when something is missing.
    virtual D_Control* GetControl(const std::string& path) const;
    // In the order in which they were added. Copy the list before you call code that may change it.
    virtual const Controls& controls() const { return m_controls; }
    Controls::const_iterator ControlBegin() const { return controls().begin(); }
    Controls::const_iterator ControlEnd() const { return controls().end(); }

    // Returns the control at the path as a T. If it is missing, logs that and returns a stand-in: an
    // invisible control that accepts every call, so that a missing picture doesn't break a screen.
    template <class T = D_Control>
    T* Find(const std::string& path);

    // What screens do most, by path. If the layout lacks the control, that is logged and nothing happens.
    void SetText(const std::string& path, const std::string& text);
    void SetText(const std::string& path, uint32_t textId);
    void SetPicture(const std::string& path, const std::string& file);
    void Show(const std::string& path, bool shown = true);
    // If `on` is false, the control is grey and takes no touches.
    void Enable(const std::string& path, bool on = true);

    void SetGray(bool gray) override;
    void ReflashFont() override;
    void SetEnabled(bool enabled) override;
    void SetShowTextured(bool on) override;
    void releaseTexture() override;
    void reloadTexture() override;
    D_Control* Clone() override;

    void setVisible(bool visible) override;
    void onExit() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;

    // Adds copies of the source's controls, except lists, custom controls and some others.
    void cloneChildren(const D_Canvas* source);

protected:
    D_Canvas(float width, float height, int type);

private:
    void springBack();                              // gives the canvas its full size again
    void endPress();                                // calls `springBack`, and ends `EvtHeld`
    int swipeOf(const engine::Touch& touch) const;  // `EvtMovedLeft`, `EvtMovedRight`, or 0
    // Logs that a control is missing. Returns its stand-in; null if there is none yet: `Find` then stores
    // one.
    engine::Ptr<D_Control>& missing(const std::string& path, const char* kind);

    Controls m_controls;
    // The stand-ins that `Find` has returned, by path and kind: screens may use them as long as the canvas
    // exists.
    std::map<std::string, engine::Ptr<D_Control>> m_standIns;
    bool m_inside = false;   // the finger that came down on the canvas is on it now
    bool m_pressed = false;  // the canvas is shrunk, since a finger presses it
};

// Whether a control is a canvas or a custom control. Scrolling views, which are canvases as well, don't
// count: paths don't lead into them, and copies don't contain them.
inline bool isContainer(const D_Control* control) {
    return control->GetType() == CtrlCanvas || control->GetType() == CtrlCustom;
}

constexpr const char* standInName = "(stand-in)";

// Overloaded for controls that need more than a size to accept every call.
inline void prepareStandIn(D_Control*) {}

template <class T>
T* D_Canvas::Find(const std::string& path) {
    if (auto* found = dynamic_cast<T*>(GetControl(path))) return found;
    engine::Ptr<D_Control>& kept = missing(path, typeid(T).name());
    if (kept) return static_cast<T*>(kept.get());
    T* standIn;
    if constexpr (std::is_constructible_v<T, float, float>)
        standIn = makeControl<T>(0.f, 0.f);
    else
        standIn = makeControl<T>();
    standIn->m_name = standInName;
    prepareStandIn(standIn);
    kept = standIn;
    return standIn;
}
// For the types that most screens ask for, `Find` is compiled once, in D_Canvas.cpp.
extern template D_Control* D_Canvas::Find(const std::string&);
extern template D_Canvas* D_Canvas::Find(const std::string&);
extern template D_Image* D_Canvas::Find(const std::string&);
extern template D_Label* D_Canvas::Find(const std::string&);
extern template D_ListBox* D_Canvas::Find(const std::string&);

// Called with the path of a control that `Find` didn't find. Tests of screens use it.
extern std::function<void(const D_Canvas* canvas, const std::string& path)> g_missingControl;
