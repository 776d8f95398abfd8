// A push button with a caption and a picture for each of its states.
#pragma once

#include "Classes/Widgets/D_Control.h"
#include "engine/base/Color.h"

namespace engine {
class Button;
}

class D_Button : public D_Control {
public:
    D_Button(float width, float height, const std::string& caption = {});
    ~D_Button() override;

    void SetImage(const std::string& file);  // sets the picture for all states
    void SetNormalImg(const std::string& file);
    void SetHighlightedImg(const std::string& file);
    void SetDisabledImg(const std::string& file);

    void SetText(const std::string& text);
    std::string GetText() const;
    void SetTextColor(engine::Color3 color);
    void SetFontSize(float size);
    void SetZoomOnTouchDown(bool on);  // whether the button grows while it is pressed

    // Only changes the `engine::Button` inside: `IsEnabled` stays true.
    void SetEnabled(bool enabled) override;
    void setVisible(bool visible) override;
    void onEnter() override;
    // The button inside takes the touches, and calls `down` and `upInside`.
    bool touchBegan(engine::Touch*) override { return false; }
    D_Control* Clone() override;

private:
    void setPicture(int state, const std::string& file);  // `state`: an `engine::Button::State`
    void down(engine::Node*);
    void upInside(engine::Node*);

    engine::Ptr<engine::Button> m_button;
    std::string m_pictures[3];  // files for the states Normal, Highlighted and Disabled
};
