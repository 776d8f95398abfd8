// Content of any size that can be dragged in both directions.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "engine/views/ScrollView.h"

class D_ScrollView : public D_Control {
public:
    D_ScrollView(float width, float height);
    ~D_ScrollView() override;

    void setViewSize(engine::Size size);  // size of the visible part
    void setViewContentSize(engine::Size size);
    engine::Size getViewContentSize() const;

    // These act on the content: see D_Canvas.h.
    bool Append(D_Control* control, const std::string& name) { return m_content->Append(control, name); }
    void RemoveControl(D_Control* control) { m_content->RemoveControl(control); }
    void RemoveControl(const std::string& name) { m_content->RemoveControl(name); }
    void RemoveAll() { m_content->RemoveAll(); }
    D_Control* GetControl(const std::string& path) const { return m_content->GetControl(path); }
    const D_Canvas::Controls& controls() const { return m_content->controls(); }
    D_Canvas::Controls::const_iterator ControlBegin() const { return m_content->ControlBegin(); }
    D_Canvas::Controls::const_iterator ControlEnd() const { return m_content->ControlEnd(); }
    D_Canvas* content() const { return m_content; }  // the canvas that is scrolled
    void ReflashFont() override { m_content->ReflashFont(); }

    // Scrolls until a point of the content is in the middle of the view, as far as possible. 0 seconds: at
    // once.
    void CameraMoveTo(engine::Point point, float seconds = 0);
    // Lets two fingers or the wheel zoom the content, between this scale and its original size.
    void SetMinScale(float scale);

    void SetEnabled(bool enabled) override;
    bool SetCanvas(D_Canvas* canvas) override;
    void releaseTexture() override;
    void reloadTexture() override;
    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;

private:
    class View;
    engine::Ptr<View> m_view;
    engine::Ptr<D_Canvas> m_content;
};
