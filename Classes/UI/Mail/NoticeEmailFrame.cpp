#include "Classes/UI/Mail/NoticeEmailFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Label.h"

void NoticeEmailFrame::Show() {
    if (playerMail->hasNotice() && !StepManager::Instance()->IsRunning() &&
        GameLogic::Instance()->GetState() == StateMainCity)
        FormBase::Show();
}

void NoticeEmailFrame::_initUI() {
    FormBase::_initUI();
    if (m_pCloseImg) m_pCloseImg->setVisible(false);
    onClick("CanvasMain.OkBtn", &NoticeEmailFrame::_clickEvt);
}

void NoticeEmailFrame::_setText() {
    constexpr uint32_t textTitle = 31657;
    FormBase::_setText();
    SetTitle(GetTextInfo(textTitle));
}

void NoticeEmailFrame::_initData() {
    FormBase::_initData();
    _showContent();
}

void NoticeEmailFrame::_showContent() {
    constexpr uint32_t textNext = 31658;
    Mail& mail = *playerMail;
    const auto notice = mail.takeNotice();
    if (!notice) return;
    D_Label *content = nullptr, *button = nullptr;
    find(content, "CanvasMain.CanvsTop.InfoCanvs.ContentLabel");
    find(button, "CanvasMain.OkBtn.Label");
    content->SetText(text(notice->text));
    RequestDeleteEmailInfo(notice->id);
    button->SetTextId(mail.hasNotice() ? textNext : Texts::Ok);
}

void NoticeEmailFrame::_clickEvt(D_Control*) {
    if (playerMail->hasNotice())
        _showContent();
    else
        Close(true);
}
