// A group of controls: owns them by name and passes showing, enabling, pictures and fonts down to them.
#pragma once

#include <map>
#include <typeinfo>

#include "Classes/Widgets/D_Control.h"

class D_Canvas : public D_Control {
public:
    using Controls = std::vector<engine::Ptr<D_Control>>;

    D_Canvas(float width, float height) : D_Canvas(width, height, CtrlCanvas) {}
    ~D_Canvas() override;

    // The canvas keeps the control. False when the name is taken.
    virtual bool Append(D_Control* control, const std::string& name);
    virtual void RemoveControl(D_Control* control);
    void RemoveControl(const std::string& name) { RemoveControl(GetControl(name)); }
    virtual void RemoveAll();

    // "Panel.Item.Icon" leads through canvases and custom controls; null when something is missing.
    virtual D_Control* GetControl(const std::string& path) const;
    // In the order in which they were added. Copy before calling out.
    virtual const Controls& controls() const { return m_controls; }
    Controls::const_iterator ControlBegin() const { return controls().begin(); }
    Controls::const_iterator ControlEnd() const { return controls().end(); }

    // The control at the path as a T. When it isn't there, a stand-in that takes every call and shows
    // nothing, and a log line: one missing picture shall not bring a screen down.
    template <class T = D_Control>
    T* Find(const std::string& path);

    // What screens do most, by path. Where the layout lacks the control, the log says so and nothing happens.
    void SetText(const std::string& path, const std::string& text);
    void SetText(const std::string& path, uint32_t textId);
    void SetPicture(const std::string& path, const std::string& file);
    void Show(const std::string& path, bool shown = true) { Find(path)->setVisible(shown); }
    // Off: grey, and deaf to touches.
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

    // Copies of those kinds that can be copied.
    void cloneChildren(const D_Canvas* source);

protected:
    D_Canvas(float width, float height, int type);

private:
    void endPress();
    engine::Ptr<D_Control>& missing(const std::string& path, const char* kind);

    Controls m_controls;
    // What was asked for in vain, by path and kind: whoever asked may keep it as long as the canvas.
    std::map<std::string, engine::Ptr<D_Control>> m_standIns;
    bool m_inside = false, m_pressed = false;
};

constexpr const char* standInName = "(stand-in)";

// Overloaded for controls that need more than a size to take every call.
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

// Called with the path of every control that Find asked for in vain. Tests of screens listen here.
extern std::function<void(const D_Canvas* canvas, const std::string& path)> g_missingControl;
