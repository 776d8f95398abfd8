// A field in which the player types.
#pragma once

#include "Classes/Widgets/D_Control.h"
#include "Classes/Widgets/D_TextField.h"
#include "engine/base/Color.h"

class D_Scale9Sprite;

class D_EditBox : public D_Control {
public:
    // The margins are between the edges of the control and its text. A font size below 1 makes one line that
    // fills the height, others a block of text. `password`: dots are shown in place of letters.
    D_EditBox(float width, float height, float marginX = 0, float marginY = 0, float fontSize = 0,
              bool password = false);
    ~D_EditBox() override;

    void SetText(const std::string& text) { m_field->SetText(text); }
    const std::string& GetText() const { return m_field->GetText(); }
    void SetTip(const std::string& text) { m_field->SetTip(text); }  // shown while the field is empty
    // These limit what can be typed; D_TextField.h explains them.
    void setInputMaxLength(int bytes) { m_field->setInputMaxLength(bytes); }
    void setMostLetters(int letters) { m_field->setMostLetters(letters); }
    void setDrawableOnly(bool on) { m_field->setDrawableOnly(on); }
    void SetNumberOnly(bool on) { m_field->SetNumberOnly(on); }
    bool IsNumberOnly() const { return m_field->IsNumberOnly(); }
    void SetEditEnable(bool on) { m_field->SetEditEnable(on); }  // whether the player can type
    void SetColor(engine::Color3 color);
    engine::Color3 GetColor() const;
    engine::Point GetMargin() const { return m_margin; }
    float GetFontSize() const { return m_fontSize; }
    // Sets the name of a button that the Enter key presses. The button has to be in one of the canvases that
    // contain the field.
    void setEnterButton(const std::string& name) { m_enterButton = name; }
    const std::string& getEnterButton() const { return m_enterButton; }
    D_TextField* field() const { return m_field; }

    using D_Control::SetBackground;
    // The background takes touches, unlike that of other controls.
    virtual void SetBackground(const std::string& file);
    void ReflashFont() override { m_field->ReflashFont(); }
    void setVisible(bool visible) override;
    void onEnter() override;
    bool doesSomething() const override { return true; }
    bool touchBegan(engine::Touch*) override { return false; }  // the text field takes the touches
    void touchEnded(engine::Touch*) override {}

private:
    D_Control* enterButton() const;  // the button that the Enter key presses; null if there is none
    void pressEnterButton();

    engine::Ptr<D_TextField> m_field;
    engine::Ptr<D_Scale9Sprite> m_back;
    std::string m_enterButton;  // name of the button that the Enter key presses, or empty
    engine::Point m_margin;
    float m_fontSize;
};
