// Asks the player to accept the user agreement.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Label;

class NoticeVersionFrame : public BaseFrame {
public:
    NoticeVersionFrame() : BaseFrame("NoticeVersion.xml") { m_bCenter = true; }
    static NoticeVersionFrame* Instance() { return single<NoticeVersionFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _acceptClick(D_Control*);
    void _linkClick(D_Control*);  // opens the agreement's page

    D_Label *m_title = nullptr, *m_notice = nullptr, *m_linkLabel = nullptr, *m_acceptLabel = nullptr;
    D_Control* m_underline = nullptr;  // the line under the link
};
