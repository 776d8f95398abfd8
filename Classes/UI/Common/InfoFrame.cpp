#include "Classes/UI/Common/InfoFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Widgets/D_Label.h"

namespace {
enum : uint32_t { TextRibbons = 23, TextAboutRibbons = 116, TextFriendsGiftsWait = 34162 };
}

void InfoFrame::_initUI() {
    FormBase::_initUI();
    find(m_pContentLabel, "ContentLabel");
}

// Opens without the bounce of other windows.
void InfoFrame::Show(E_InfoType type, FormBase* caller) {
    m_eType = type;
    m_caller = caller;
    BaseFrame::Show();
}

void InfoFrame::ShowText(const std::string& title, const std::string& text, FormBase* caller) {
    Show(InfoCaller, caller);
    SetTitle(title);
    m_pContentLabel->SetText(text);
}

void InfoFrame::_initData() {
    switch (m_eType) {
        case InfoHonour:
            SetTitle(GetTextInfo(TextRibbons));
            m_pContentLabel->SetTextId(TextAboutRibbons);
            return;
        case InfoGifts:
            SetTitle("");
            m_pContentLabel->SetTextId(TextFriendsGiftsWait);
            return;
        case InfoCaller: return;
    }
}
