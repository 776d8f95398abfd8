#include "Classes/UI/Pets/PetAddHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Canvas.h"

enum : uint32_t { TextAboutHabits = 113031 };

void PetAddHelpFrame::Show(FormBase* caller) {
    m_caller = caller;
    FormBase::Show();
}

void PetAddHelpFrame::_initUI() {
    FormBase::_initUI();
    m_text.attach(get<D_Canvas>("MainCanvas"), {.label = "LabelContent", .text = "ScrollLabContent"});
}

void PetAddHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::HowThisWorks));
    m_text.SetText(GetTextInfo(TextAboutHabits));
}
