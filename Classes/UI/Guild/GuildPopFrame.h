// A small window that a larger one opens, and that shows it again when it closes.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class GuildPopFrame : public FormBase {
public:
    void Show(FormBase* caller) {
        m_caller = caller;
        FormBase::Show();
    }

protected:
    using FormBase::FormBase;
    void _closeClickEvt(D_Control*) override { closeToCaller(); }
    void closeToCaller() {
        Close(false);
        if (FormBase* caller = std::exchange(m_caller, nullptr)) caller->ShowFrame();
    }
    FormBase* caller() { return m_caller ? m_caller : this; }

private:
    using FormBase::Show;
    FormBase* m_caller = nullptr;
};
