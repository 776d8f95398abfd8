// Announcements by mail, one after the other. The server forgets each as it is shown.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class NoticeEmailFrame : public FormBase {
public:
    NoticeEmailFrame() : FormBase("NoticeEmail.xml") {}
    static NoticeEmailFrame* Instance() { return single<NoticeEmailFrame>(); }

    // Only in the main city, when there is one and no guide is at work.
    void Show() override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _showContent();
    void _clickEvt(D_Control*);
};
