// A canvas whose controls scroll vertically if they are taller than its view.
#pragma once

#include "Classes/Widgets/ScrollCanvas.h"

// Whether the content can be pulled a little beyond its ends, and whether `ScrollStep` moves it. With
// `BounceAuto`, both are possible if the content is taller than the view.
enum E_Bounce_Type { BounceAuto = 0, BounceOff = 1, BounceOn = 2 };

class D_ScrollViewEx : public ScrollCanvas {
public:
    D_ScrollViewEx(float width, float height);
    ~D_ScrollViewEx() override;
    static D_ScrollViewEx* create(engine::Size size) {
        return makeControl<D_ScrollViewEx>(size.width, size.height);
    }

    void setViewSize(engine::Size size);  // sets the size of the visible part
    engine::Size getViewSize() const;
    void SetBounceType(E_Bounce_Type type);
    // Called after the content has changed: shows its top.
    void ReflashView();

    bool Append(D_Control* control, const std::string& name) override {
        return m_inner->Append(control, name);
    }
    void RemoveControl(D_Control* control) override { m_inner->RemoveControl(control); }
    void RemoveAll() override { m_inner->RemoveAll(); }
    D_Control* GetControl(const std::string& path) const override { return m_inner->GetControl(path); }
    const Controls& controls() const override { return m_inner->controls(); }
    void ReflashFont() override { m_inner->ReflashFont(); }

    void SetEnabled(bool enabled) override;
    void SetShowTextured(bool on) override;
    void releaseTexture() override;
    void reloadTexture() override;
    void setContentSize(engine::Size size) override;  // also sets the size of the content
    void setVisible(bool visible) override;

private:
    engine::Ptr<D_Canvas> m_inner;  // the canvas that is scrolled, with the controls
    E_Bounce_Type m_bounce = BounceAuto;
};
