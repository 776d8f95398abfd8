// Shows announcements, one after the other. As soon as one is shown, the server is asked to delete it.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class NoticeEmailFrame : public FormBase {
public:
    NoticeEmailFrame() : FormBase("NoticeEmail.xml") {}
    static NoticeEmailFrame* Instance() { return single<NoticeEmailFrame>(); }

    // Does nothing outside the town, without an announcement, or while a guide runs.
    void Show() override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _showContent();  // shows the next announcement
    void _clickEvt(D_Control*);
};
