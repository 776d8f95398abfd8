// Explains habits: what certain pets do for the player when he has all of them.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

class PetAddHelpFrame : public FormBase {
public:
    PetAddHelpFrame() : FormBase("PetAddHelp.xml") {}
    static PetAddHelpFrame* Instance() { return single<PetAddHelpFrame>(); }

    // `caller` is shown again afterwards.
    void Show(FormBase* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    using FormBase::Show;
    PagedText m_text;
};
