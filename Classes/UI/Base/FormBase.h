// A pop-up window: stands on the shade, bounces when it opens and has a title and a close button.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class FormBase : public BaseFrame {
public:
    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void SetTitle(const std::string& title);

protected:
    explicit FormBase(std::string layoutFile, bool center = true, bool mutex = true);

    virtual void _closeClickEvt(D_Control* control);
    virtual void _doClose();
};
