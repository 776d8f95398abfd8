#include "Classes/UI/Common/InfoHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"

std::function<uint32_t()> InfoHelpFrame::festivalText;

void InfoHelpFrame::Show(FormBase* caller, T_InfoHelpType type) {
    m_pCallFrame = caller;
    m_eType = type;
    FormBase::Show();
}

void InfoHelpFrame::_initUI() {
    FormBase::_initUI();
    D_Canvas* canvas;
    find(canvas, "InfoCanvas");
    m_text.attach(canvas, "LabelContent", "ScrollLabContent", "UpSignImg", "DownSignImg");
}

void InfoHelpFrame::_initData() {
    FormBase::_initData();
    static constexpr struct {
        uint32_t title, text;
    } pages[] = {{Texts::HowThisWorks, 34761},
                 {Texts::Rules, 122009},
                 {Texts::Rules, 34951},
                 {Texts::Rules, 0},
                 {125627, 125622},
                 {Texts::Rules, 125658},
                 {Texts::Help, 115114}};
    if (m_eType > HelpGuildDefence) {
        SetTitle("");
        return;
    }
    SetTitle(GetTextInfo(pages[m_eType].title));
    uint32_t text = pages[m_eType].text;
    if (m_eType == HelpFestival && festivalText) text = festivalText();
    if (text) m_text.SetText(GetTextInfo(text));
}

void InfoHelpFrame::_closeClickEvt(D_Control*) {
    Close(!m_pCallFrame);
    if (FormBase* caller = std::exchange(m_pCallFrame, nullptr)) caller->ShowFrame();
}

void NormalHelpFrame::Show(FormBase* caller, E_NormalHelpType type) {
    m_pCallFrame = caller;
    m_eType = type;
    FormBase::Show();
}

void NormalHelpFrame::_initUI() {
    FormBase::_initUI();
    D_Canvas* canvas;
    find(canvas, "MainCanvas");
    m_text.attach(canvas, "LabelContent", "ScrollLabContent", "UpSignImg", "DownSignImg");
}

void NormalHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Help));
}

void NormalHelpFrame::_initData() {
    FormBase::_initData();
    static constexpr uint32_t texts[] = {0, 2034, 2034, 44220, 115104, 60540};
    m_text.SetText(GetTextInfo(m_eType <= HelpBarracks ? texts[m_eType] : 0));
}

void NormalHelpFrame::_closeClickEvt(D_Control*) {
    Close(true);
    if (m_pCallFrame) m_pCallFrame->ShowFrame();
}
