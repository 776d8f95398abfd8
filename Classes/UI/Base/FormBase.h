// The base of pop-up windows. Most have a title and a close button, darken the game behind them, and bounce
// when they open.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Label;

class FormBase : public BaseFrame {
public:
    ~FormBase() override;

    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void SetTitle(const std::string& title);

protected:
    // `center`: the window is centred. `mutex`: see `IsMutex`.
    explicit FormBase(std::string layoutFile, bool center = true, bool mutex = true);

    void _initUI() override;
    void openOrUpdate() override;
    // Called for a tap on the close button. Closes the window.
    virtual void _closeClickEvt(D_Control* control);
    // Called when the closing animation has ended, or at once if there is none. Removes the window.
    virtual void _doClose();
    // Whether the window is a question or a message. The window behind it stays in sight, and mostly returns
    // afterwards.
    virtual bool isQuestion();
    // Closes this window, and opens `m_caller` again as it was.
    void closeToCaller(bool animated = false);

    engine::Weak<BaseFrame> m_caller;  // the window to return to; may be null
    D_Label* m_pTitleLabel = nullptr;  // null if the layout lacks it, like `m_pCloseImg`
    D_Control* m_pCloseImg = nullptr;
    bool m_bCloseAnim = true;  // false: always closes at once

private:
    void bounce();
};

// Plays the bounce of a window that opens.
void playBounce(engine::Node* node);
