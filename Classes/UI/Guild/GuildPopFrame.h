// Base of small windows that another window opens. When the player closes them, that other window is shown
// again.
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
    // Returns the caller for windows that open in place of this one: this window's own caller, or if there is
    // none, this window.
    FormBase* caller() { return m_caller ? dynamic_cast<FormBase*>(m_caller.get()) : this; }

private:
    using FormBase::Show;
};
