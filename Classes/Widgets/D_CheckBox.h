// A box that is ticked or cleared as soon as a finger touches it. It calls no handlers: code that needs its
// state asks `IsChecked`.
#pragma once

#include "Classes/Widgets/D_Control.h"

class D_CheckBox : public D_Control {
public:
    D_CheckBox(float width, float height);

    // Sets the picture that is shown in the box while it is ticked, and its size in pixels.
    void SetFiller(D_CtrlImgType kind, const std::string& file, int width, int height);
    void SetChecked(bool checked);
    bool IsChecked() const { return m_checked; }
    const Picture& GetFiller() const { return m_filler; }
    int GetFillerWidth() const { return m_fillerWidth; }
    int GetFillerHeight() const { return m_fillerHeight; }

    void SetBackground(D_CtrlImgType kind, const std::string& file) override;  // sets the picture of the box
    D_CtrlImgType GetBackgoundImgType() const override { return m_box.kind; }
    std::string GetBackgroundFile() const override { return m_box.name; }
    bool doesSomething() const override { return true; }
    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch*) override {}
    void touchCancelled(engine::Touch*) override {}
    D_Control* Clone() override;

private:
    bool m_checked = false;
    Picture m_box, m_filler;
    int m_fillerWidth = 0, m_fillerHeight = 0;
    engine::Ptr<engine::Sprite> m_boxSprite, m_fillerSprite;
};
