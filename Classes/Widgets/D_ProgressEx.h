// A bar: a background, and a filling that is cut off at the value.
#pragma once

#include "Classes/Widgets/D_Progress.h"

class D_ProgressEx : public D_Control {
public:
    D_ProgressEx(float width, float height);

    void SetContentImage(D_CtrlImgType kind, const std::string& name);
    // Sets the picture behind the filling. `Clone` doesn't copy it.
    virtual void SetProBackground(D_CtrlImgType kind, const std::string& name);
    // Return the names of the two pictures.
    const std::string& GetContentImage() const { return m_fill.name; }
    const std::string& GetProBackground() const { return m_back.name; }
    // Has no effect until the next `SetContentValue`.
    void SetMaximum(int maximum) { m_maximum = maximum; }
    int GetMaximum() const { return m_maximum; }
    void SetContentValue(int value);
    void ModifyContentValue(int delta) { SetContentValue(m_value + delta); }
    int GetCurrentValue() const { return m_value; }
    void SetDirection(D_ProgressDir direction);
    D_ProgressDir GetDirection() const { return m_direction; }
    void ResetSize(float width, float height);
    D_Control* Clone() override;

private:
    // Adds a sprite that fills the control; null if the picture is missing.
    engine::Ptr<engine::Sprite> place(const Picture& picture, int z);
    void anchorFill();  // places the filling at the edge from which it grows

    Picture m_fill, m_back;
    engine::Ptr<engine::Sprite> m_fillSprite, m_backSprite;
    int m_maximum = 100, m_value = 0;
    D_ProgressDir m_direction = ProgressFromLeft;
};
