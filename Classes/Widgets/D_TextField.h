// The typed text inside an edit box. It stores the text itself: the engine only passes on what the keyboard
// sends.
#pragma once

#include <climits>
#include <functional>

#include "engine/scene/Touch.h"
#include "engine/text/TextField.h"

namespace engine {
class Sprite;
}
class D_Label;

class D_TextField : public engine::TextField, public engine::TextFieldDelegate, public engine::TouchDelegate {
public:
    // A font size below 1 makes one line that fills the height, others a block of text. `password`: dots are
    // shown in place of letters.
    D_TextField(float width, float height, float fontSize, bool password);
    ~D_TextField() override;

    void SetText(const std::string& text);
    const std::string& GetText() const { return m_text; }
    void setColor(engine::Color3 color) override;  // sets the colour of the text and the cursor
    // Sets the text that is shown in grey while the field is empty and the player isn't typing in it.
    void SetTip(const std::string& text);
    // Both limits apply, since letters of some languages take several bytes. At first, 512 bytes are allowed.
    void setInputMaxLength(int bytes) { m_mostBytes = bytes; }
    void setMostLetters(int letters) { m_mostLetters = letters; }
    void setDrawableOnly(bool on) { m_drawableOnly = on; }  // only accepts letters that a font has
    void SetNumberOnly(bool on) { m_numberOnly = on; }      // only accepts digits
    bool IsNumberOnly() const { return m_numberOnly; }
    void SetEditEnable(bool on);  // whether the player can type
    // Called after the Enter key, which ends the typing.
    void setFinished(std::function<void()> finished) { m_finished = std::move(finished); }
    void ReflashFont();  // called after the language or the kind of font has changed
    // Has to be called before the field enters the scene.
    void setTouchPriority(int priority) { m_priority = priority; }

    void openKeyboard();
    void closeKeyboard();

    // The engine calls these for the keyboard and for what is typed. What they return is explained in
    // `TextFieldDelegate`.
    bool onTextFieldAttachWithIME(engine::TextField* sender) override;
    bool onTextFieldDetachWithIME(engine::TextField* sender) override;
    bool onTextFieldInsertText(engine::TextField* sender, const char* text, int length) override;
    bool onTextFieldDeleteBackward(engine::TextField* sender, const char* deleted, int length) override;

    void onEnter() override;
    void onExit() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;

private:
    class Elsewhere;                  // closes the keyboard when the player touches something else
    bool isFull(size_t bytes) const;  // whether a character of this size doesn't fit any more
    void makeCursor();
    void turn();                          // aligns all parts in reading direction
    void _reSetText();                    // shows `m_text`, or the end of a long line
    void _resetCursor();                  // places the cursor behind the text
    void _resetTip();                     // shows or hides the tip
    bool isInside(engine::Touch* touch);  // whether the touch is on the edit box around the text

    engine::Ptr<engine::Sprite> m_cursor;  // null for a block of text
    engine::Ptr<D_Label> m_tip;            // null until `SetTip`
    engine::Ptr<Elsewhere> m_elsewhere;
    std::string m_text, m_tipText;
    std::function<void()> m_finished;
    int m_mostBytes = 512, m_mostLetters = INT_MAX, m_priority = 0;
    float m_width, m_height, m_fontSize, m_cursorX = 0;
    size_t m_firstByte = 0;  // where the visible end of a long line begins
    bool m_multiline, m_editable = true, m_numberOnly = false, m_drawableOnly = false;
    bool m_open = false;  // the player is typing in this field
};
