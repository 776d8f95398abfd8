// A pop-up window: stands on the shade, bounces when it opens and has a title and a close button.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Label;

class FormBase : public BaseFrame {
public:
    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void SetTitle(const std::string& title);

protected:
    // Centred and exclusive, as nearly all windows are.
    explicit FormBase(std::string layoutFile, bool center = true, bool mutex = true);

    void _initUI() override;
    virtual void _closeClickEvt(D_Control* control);
    virtual void _doClose();
    // Back to the window in whose place this one stands: it comes back as it was.
    void closeToCaller(bool animated = false);

    engine::Weak<BaseFrame> m_caller;  // that window, if there is one
    D_Label* m_pTitleLabel = nullptr;  // may be missing, like the next
    D_Control* m_pCloseImg = nullptr;
    bool m_bCloseAnim = true;

private:
    void bounce();
};

// The little jump of what opens.
void playBounce(engine::Node* node);
